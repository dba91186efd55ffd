#pragma once

#include <QObject>
#include <QRect>

#include "common/windows/shell/software_update.h"

class CDeviceManager;
class CStandAloneDlg;
class QAction;

/// The commands that open a dialog or another program.
class CToolDialogs : public QObject {
    Q_OBJECT

public:
    CToolDialogs(QWidget &window, CDownloadManager &downloads, CDeviceManager &devices);

    void About();
    void OpenManual(int index);  // 0 the user manual
    void UpdateSoftware() { update.Start(); }

    /// Opens the stand-alone window, or closes it. The action is checked for as long as it is open.
    void StandAlone(QAction &action);
    void CloseStandAlone();

    /// What the connected interfaces let the stand-alone windows offer.
    static void SetStandAloneLimits(const CDeviceManager &devices);

private:
    QWidget &window;
    CSoftwareUpdate update;
    CDeviceManager &devices;
    QRect aboutPlace;                      // of its last closing
    CStandAloneDlg *standAlone = nullptr;  // from its first use on
};
