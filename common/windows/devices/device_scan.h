#pragma once

#include <QStringList>
#include <QTimer>

#include "common/devices/device_manager.h"

/// Searches for interfaces when the program starts, and tells in lines what it finds. The search goes on meanwhile, but
/// each line stays long enough to be read.
class CDeviceScan : public QObject {
    Q_OBJECT

public:
    explicit CDeviceScan(CDeviceManager &devices, QObject *parent = nullptr);

    void Start(const DeviceSearchPlan &plan);
    void Cancel();  ///< without a signal
    bool IsRunning() const { return isRunning; }

    bool withFirmware = true;  ///< in the lines
    int lineMs = 1000;

signals:
    void line(const QString &text);
    void finished(bool found);  ///< the last line has had its time

private:
    void OnFound(const DeviceRef &record, int position, DeviceFinding finding);
    void OnSearchFinished(bool foundAny);
    QString DescribeOpened(const CDeviceRecord &record) const;
    void ShowNext();

    CDeviceManager &devices;
    QStringList waiting;
    QTimer timer;  // runs while a line has its time
    int usbLimit = 0;
    bool isRunning = false, isSearching = false, found = false;
};
