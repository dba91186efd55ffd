#include "common/windows/devices/device_scan.h"

#include "common/base/texts.h"
#include "common/widgets/theme.h"

CDeviceScan::CDeviceScan(CDeviceManager &deviceManager, QObject *parent) : QObject(parent), devices(deviceManager) {
    timer.setSingleShot(true);
    connect(&timer, &QTimer::timeout, this, &CDeviceScan::ShowNext);
    connect(&devices, &CDeviceManager::deviceFound, this, &CDeviceScan::OnFound);
    connect(&devices, &CDeviceManager::searchFinished, this, &CDeviceScan::OnSearchFinished);
}

void CDeviceScan::Start(const DeviceSearchPlan &plan) {
    Cancel();
    isRunning = isSearching = true;
    found = false;
    usbLimit = plan.usbLimit;
    devices.StartSearch(plan);
}

void CDeviceScan::Cancel() {
    if (isSearching) {
        devices.CancelSearch();
    }
    isRunning = isSearching = false;
    timer.stop();
    waiting.clear();
}

void CDeviceScan::OnFound(const DeviceRef &record, int position, DeviceFinding finding) {
    if (!isSearching) {
        return;
    }
    const QString problem = Translate(Text::Device) + QStringLiteral(" #%1 - %2.").arg(position + 1);
    switch (finding) {
        case DeviceFinding::Opened:
        case DeviceFinding::Taken:
            waiting += DescribeOpened(*record);
            break;
        case DeviceFinding::Unwanted:
            break;
        case DeviceFinding::Unknown:
            waiting += problem.arg(Translate(Text::BadParameters));
            break;
        case DeviceFinding::Silent:
            waiting += problem.arg(Translate(Text::NotResponding));
            break;
        case DeviceFinding::TooManyUsb:
            waiting += Translate(Text::UsbLimit).arg(usbLimit);
            break;
    }
    if (!timer.isActive()) {
        ShowNext();
    }
}

QString CDeviceScan::DescribeOpened(const CDeviceRecord &record) const {
    QString text = record.modelName + " - " + record.fullSerial;
    if (withFirmware) {
        text += QStringLiteral(" - [ Firmware %1 ]").arg(record.versionText);
    }
    if (record.IsNetwork()) {
        text += QStringLiteral(" - [ IP %1 ]").arg(QHostAddress(record.address.toIPv4Address()).toString());
    }
    return text;
}

void CDeviceScan::OnSearchFinished(bool foundAny) {
    if (!isSearching) {
        return;
    }
    isSearching = false;
    found = foundAny;
    if (!timer.isActive()) {
        ShowNext();
    }
}

void CDeviceScan::ShowNext() {
    if (!waiting.isEmpty()) {
        timer.start(lineMs);
        emit line(waiting.takeFirst());
    } else if (isRunning && !isSearching) {
        isRunning = false;
        emit finished(found);
    }
}
