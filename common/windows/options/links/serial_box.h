#pragma once

#include <vector>

#include "common/widgets/form.h"

class CRS232Manager;

/// The line settings of the serial ports, and which of the ports are used.
class CSerialBox : public QGroupBox {
public:
    explicit CSerialBox(CRS232Manager &serial);

    /// Opens the ports anew, unless nothing changed. The user is told of those that refuse, also if that only shows
    /// after the dialog has closed.
    void Apply();

private:
    QWidget *NewPortList();

    CRS232Manager &serial;
    QComboBox *baudRates;
    QComboBox *dataSizes;
    QComboBox *parities;
    QComboBox *stopBits;
    std::vector<QCheckBox *> portBoxes;  // in the order of the manager's ports
};
