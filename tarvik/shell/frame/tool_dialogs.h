#pragma once

#include <QObject>
#include <QRect>

class CDeviceManager;
class CDownloadManager;

/// The commands that open a dialog or another program.
class CToolDialogs : public QObject {
    Q_OBJECT

public:
    CToolDialogs(QWidget &window, CDownloadManager &downloads, CDeviceManager &devices);

    void About();
    void ShowIP();
    void OpenManual(int index);  // 0 the user manual
    void StartSorvane();
    void UpdateSoftware();

    /// What the connected interfaces let the stand-alone windows offer.
    static void SetStandAloneLimits(const CDeviceManager &devices);

private:
    void EndUpdate(const QString &message);

    QWidget &window;
    CDownloadManager &downloads;
    CDeviceManager &devices;
    QRect aboutPlace;  // of its last closing
};
