#pragma once

#include "grelmo/windows/standalone/panels/sa_key_panel.h"

class CSaModes;

/// The front of the interfaces with eight keys: the scenes on ten pages of them, their colours, and the strip of modes.
class OLSADeviceCtrl : public CSaKeyPanel {
public:
    explicit OLSADeviceCtrl(CSaSession &session);

    /// Also without any interface.
    static bool IsPanelOf(const DeviceRef &device);

protected:
    QRect Place(int position) const override;
    void mousePressEvent(QMouseEvent *event) override;
    void paintEvent(QPaintEvent *event) override;

private:
    void ShowModes();
    void EditColor(int position);
    void PaintButton(QPainter &painter, int position) const;
    void PaintList(QPainter &painter, int position) const;

    CSaModes *const modes;
};
