#pragma once

#include <QObject>
#include <QPointer>
#include <QString>

class CWizardDlg;
class Tarvik;

/// From the constructed main window to the running desk: the wizard opens the interfaces, then all that needs them is
/// built once, in a fixed order.
class CStartRoad : public QObject {
    Q_OBJECT

public:
    CStartRoad(Tarvik &desk, const QString &fileToOpen);

    void ShowWizard();
    void OnWizardOk();
    void OnWizardClose();

private:
    void FinishStartUp(bool interfacesOpened);
    void OpenFirstShow();
    void ShowMainWindow();

    Tarvik &desk;
    const QString fileToOpen;
    QPointer<CWizardDlg> wizard;
};
