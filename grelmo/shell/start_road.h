#pragma once

#include <QString>

class CDockMatrixViewWnd;
class CDockScenesWnd;
class CWizardDlg;
class Grelmo;

/// From the wizard to the running mapper: everything that costs time or talks to devices, in its order.
class CStartRoad {
public:
    CStartRoad(Grelmo &mapper, const QString &fileToOpen) : mapper(mapper), fileToOpen(fileToOpen) {}

    void ShowWizard();

private:
    void OnWizardOk();
    void OnWizardClose();
    void OfferCommands();
    void BuildDocks();
    void BuildLiveDocks(CDockMatrixViewWnd &view, CDockScenesWnd &scenes);
    void KeepShapes();
    void StartInterfaces();
    void StartInputs();
    QString FirstProject() const;
    void ShowMainWindow();

    Grelmo &mapper;
    const QString fileToOpen;
    CWizardDlg *wizard = nullptr;
};
