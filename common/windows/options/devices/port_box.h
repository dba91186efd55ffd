#pragma once

#include <optional>
#include <vector>

#include "common/devices/device_record.h"
#include "common/widgets/form.h"

class QSpinBox;

/// Edits what the ports of an interface do, as far as the interface leaves a choice. It only reads the record.
class CPortBox : public QGroupBox {
public:
    CPortBox(int portCount, int universeCount, bool offersMerge);

    void ShowPorts(const DeviceRef &orNone);

    /// Mode, universe and number of input channels of each port, as the user wants them.
    std::vector<DevicePort> Ports() const;
    bool IsMerged() const { return merge->isChecked(); }

    QPushButton *const applyButton;

private:
    struct PortRow {
        QComboBox *mode;
        QComboBox *universe;
        QSpinBox *channels;
        int inputChannels;  // kept while the port is an output
    };

    std::optional<PortMode> FixedMode(int port) const;
    void Settle();
    void SettleRow(int port);

    DeviceRef record;
    std::vector<PortRow> rows;
    QCheckBox *merge;
};
