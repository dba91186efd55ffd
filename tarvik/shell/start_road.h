#pragma once

#include <QPointer>
#include <QString>

class CToolsWnd;
class CWizardDlg;
class Tarvik;

/// From the constructed main window to the running desk: once the interfaces are open, all that needs them is built, in
/// a fixed order.
class CStartRoad {
public:
    CStartRoad(Tarvik &desk, const QString &fileToOpen) : desk(desk), fileToOpen(fileToOpen) {}

    /// From the event loop, so that a close during the wizard ends a loop that runs.
    void ShowWizard();

private:
    void OnWizardOk();
    void OnWizardClose();
    void FinishStartUp(bool interfacesOpened);
    void BuildWindows();
    CToolsWnd *BuildTools();
    void BuildMonitor();
    void StartOutput(bool interfacesOpened);
    void StartInputs();
    /// Empty for a new one.
    QString FirstShow() const;
    void OpenFirstShow();
    void StartLinks();
    void ShowMainWindow();

    Tarvik &desk;
    const QString fileToOpen;
    QPointer<CWizardDlg> wizard;
};
