#pragma once

#include <QWidget>

#include "sorvane/link/control/device_settings.h"

class QComboBox;

namespace sorvane {

class CChoice;
class CZuLineEdit;

/// The mode of a device and, when it is a node, its names and the universes of its ports. Edits them in place.
class CConfigWnd : public QWidget {
    Q_OBJECT

public:
    CConfigWnd(CDeviceSettings &device, QWidget *parent);

signals:
    /// A mode was chosen, which counts from the device's next start.
    void reboot();

private:
    struct Port {
        QWidget *panel;
        QComboBox *artNet, *sacn;
    };

    QLayout *NewModes();
    QWidget *NewPort(size_t index);
    void OnMode(int mode);
    void ReadPort(size_t index);
    void LoadConfig();

    NodeSettings &node;
    CChoice *modes;
    CZuLineEdit *shortName, *longName;
    QComboBox *subnet;
    QWidget *artNetPanel;
    std::vector<Port> ports;
};

}  // namespace sorvane
