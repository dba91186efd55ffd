/*
 * Shows the ports, firmware version and timing of the chosen interface, and sends ports and timing
 * separately, each by its own button. Both go through Write, which may answer after the tab is
 * gone, so the functions given to it carry copies of the entries. Firmware is only asked for by a
 * signal. The controls are filled from the record and from the version and timing that came with
 * it.
 */
#include "common/windows/options/devices/device_dmx_tab.h"

#include "common/devices/device_manager.h"
#include "common/devices/models/device_catalogue.h"
#include "common/windows/options/devices/port_box.h"
#include "common/windows/options/devices/timing_box.h"

CDeviceDmxTab::CDeviceDmxTab(const DeviceSetup &deviceSetup)
    : CDeviceTab(deviceSetup),
      ports(new CPortBox(setup.devices.Options().maxPorts, setup.universeCount, setup.offersMerge)),
      version(Form::Display()),
      firmwareButton(Form::Button(Text::UpdateFirmware)),
      timing(new CTimingBox) {
    version->setAlignment(Qt::AlignCenter);
    firmwareButton->setMinimumWidth(ports->applyButton->minimumWidth());
    QGroupBox *firmware = Form::Group(Text::Firmware, Form::Row({Form::Label(Text::Version), version, firmwareButton}));
    Form::Stack(this, {ports, firmware, timing});

    connect(ports->applyButton, &QPushButton::clicked, this, &CDeviceDmxTab::UpdateDmxConfig);
    connect(firmwareButton, &QPushButton::clicked, this, &CDeviceDmxTab::firmwareWanted);
    connect(timing->applyButton, &QPushButton::clicked, this, &CDeviceDmxTab::UpdateSpeedConfig);
}

void CDeviceDmxTab::ShowDevice() {
    const DeviceRef &record = device.record;
    const bool isOpen = device.IsOpen();
    ports->ShowPorts(isOpen ? record : nullptr);
    version->setText(device.version);
    // An open interface can be updated only when the comparison gives 1. One that isn't open can
    // be only if it is marked as lost, so that an update can be tried again. Without a record the
    // button is off.
    firmwareButton->setEnabled(isOpen ? CompareFirmwareVersion(*record) == 1 : record && record->lost);
    // Timing is shown only for an open interface.
    timing->ShowTiming(isOpen ? device.timing : std::nullopt);
    timing->setEnabled(isOpen);
}

void CDeviceDmxTab::UpdateDmxConfig() {
    // Takes the entries at the time of the click, so that the record gets what was sent even if
    // the user goes on editing. The callback is copied too, as `setup` belongs to the tab.
    const auto keep = [chosen = ports->Ports(), merge = ports->IsMerged(),
                       tell = setup.portsChanged](CDeviceRecord &record) {
        for (size_t i = 0; i < chosen.size(); ++i) {
            record.ports[i].mode = chosen[i].mode;
            record.ports[i].universe = chosen[i].universe;
            record.ports[i].channelCount = chosen[i].channelCount;
        }
        record.merge = merge;
        // Comes last, because the listener reads the new values from the record.
        tell(record);
    };
    Write([chosen = ports->Ports()](CDeviceLink &link) { return SendPortMode(link, chosen[0], chosen[1]); },
          ConfigFailure(QStringLiteral("DMX")), keep);
}

void CDeviceDmxTab::UpdateSpeedConfig() {
    // Without a complete timing nothing is sent.
    if (const std::optional<DmxTiming> chosen = timing->Timing()) {
        // No function to keep the values is given, since the timing isn't part of the record.
        Write([chosen](CDeviceLink &link) { return WriteDmxTiming(link, *chosen); },
              ConfigFailure(Translate(Text::Speed)));
    }
}
