#pragma once

#include <vector>

#include "common/devices/device_config.h"
#include "common/widgets/form.h"

class QButtonGroup;

/// Edits what an interface does on the network by itself, and for a node its names and the universes of its ports.
class CNodeBox : public QGroupBox {
public:
    explicit CNodeBox(int portLists);

    void ShowConfig(const DeviceNodeConfig &config, int portCount);
    DeviceNodeConfig Config() const;

    QPushButton *const applyButton;
    QPushButton *const rebootButton;

private:
    QLayout *NewModeButtons();
    void ShowModeRows();
    void FillUniverses(int port, int mode);

    DeviceNodeConfig shown;
    int ports = 0;  // that the interface has
    QGridLayout *grid;
    QButtonGroup *modes;
    QLineEdit *shortName;
    QLineEdit *longName;
    QComboBox *subNet;
    std::vector<QComboBox *> universes;
};
