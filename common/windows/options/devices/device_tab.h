#pragma once

#include <QWidget>

#include "common/devices/device_config.h"
#include "common/windows/devices/firmware_update.h"

class DmxEngine;
class QPushButton;

/// What a program gives to the page of its interfaces.
struct DeviceSetup {
    CDeviceManager &devices;
    DmxEngine &output;
    int universeCount;
    CFirmwareUpdate::Program firmware;
    /// An interface has taken other port settings, and its record has them. May come after the dialog has closed.
    std::function<void(const CDeviceRecord &)> portsChanged;
    std::vector<int> ethernetTypes;  ///< type codes of the interfaces whose network settings can be edited
    bool offersEthernet = true;
    bool offersMerge = true;

    bool HasEthernet(const CDeviceRecord &record) const;
};

/// The interface that the user chose, with those of its answers that its record doesn't keep.
struct ChosenDevice {
    DeviceRef record;  ///< null for none
    QString version = {};
    std::optional<DmxTiming> timing = {};

    bool IsOpen() const { return record && record->IsOpen(); }
};

/// A tab with settings of the chosen interface.
class CDeviceTab : public QWidget {
    Q_OBJECT

public:
    void SetDevice(const ChosenDevice &chosen);

signals:
    void written();  ///< the record may have changed

protected:
    explicit CDeviceTab(const DeviceSetup &deviceSetup) : setup(deviceSetup) {}

    /// Fills the controls.
    virtual void ShowDevice() = 0;

    struct Failure {
        QString title, text;
    };
    /// Of a group of settings with this name.
    static Failure ConfigFailure(const QString &name);

    /// Writes on the interface's thread, while the tab is disabled and the interface gets no levels. `keep` puts the
    /// new values into the record, and only runs when the interface took them; else the user is told. Both happen even
    /// if the dialog has closed meanwhile, so neither function may use the tab.
    void Write(const std::function<bool(CDeviceLink &)> &write, const Failure &failure,
               const std::function<void(CDeviceRecord &)> &keep = {});

    const DeviceSetup setup;
    ChosenDevice device;
};

/// The button that sends a group of settings, as high as the rows that it stands beside.
QPushButton *NewApplyButton();
