#pragma once

#include <QObject>
#include <QRect>

#include "common/windows/shell/software_update.h"

class CDeviceManager;

/// The commands that open a dialog or another program.
class CToolDialogs : public QObject {
    Q_OBJECT

public:
    CToolDialogs(QWidget &window, CDownloadManager &downloads, CDeviceManager &devices);

    void About();
    void OpenManual(int index);  // 0 the user manual
    void UpdateSoftware() { update.Start(); }

    /// What the connected interfaces let the stand-alone windows offer.
    static void SetStandAloneLimits(const CDeviceManager &devices);

private:
    QWidget &window;
    CSoftwareUpdate update;
    CDeviceManager &devices;
    QRect aboutPlace;  // of its last closing
};
