#pragma once

#include <QDialog>

#include "common/windows/standalone/sa_session.h"
#include "tarvik/windows/desk_window.h"
#include "tarvik/windows/standalone/desk_sa_host.h"

class QScrollArea;

/// The floating window in which shows are written into stand-alone interfaces. The desk stays in use beside it, but
/// deletes no scene and opens no other show. QDialog::finished tells that it has closed.
class CStandAloneDlg : public QDialog, public CDeskWindow {
public:
    CStandAloneDlg(CDeviceManager &devices, DmxEngine &output, QWidget *mainWindow);
    ~CStandAloneDlg() override;

    void Start();
    void done(int result) override;

    void ShowClosing() override { session.ownShows.Forget(); }
    void SceneRenamed(CScene &scene) override;
    void SceneGone(CScene &scene) override;
    void StepsEdited(int kind, const QString &name) override;
    void PatchChanged() override;

private:
    void changeEvent(QEvent *event) override;
    void ReloadSoon();

    CDeskSaHost host;
    CSaSession session{host};
    std::unique_ptr<QScrollArea> content;  // goes before the session that it shows
    bool isOpen = false, isReloadDue = false;
};
