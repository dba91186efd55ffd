#pragma once

#include "grelmo/windows/standalone/panels/sa_key_panel.h"

/// The front of the controller with the colour wheel: five pages of eight keys and the switches of its functions.
/// Beside it stand the same keys as a list, and its parameters.
class COMBRADeviceCtrl : public CSaKeyPanel {
public:
    explicit COMBRADeviceCtrl(CSaSession &session);

protected:
    QRect Place(int position) const override;
    void mousePressEvent(QMouseEvent *event) override;
    void paintEvent(QPaintEvent *event) override;

private:
    CSaKeyPanel *const scenesTab;
};
