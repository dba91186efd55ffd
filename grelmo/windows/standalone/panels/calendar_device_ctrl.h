#pragma once

#include "grelmo/windows/standalone/panels/sa_key_panel.h"

/// The 80 slots that switch the calendar of an interface, eight at a time. A slot holds up to five scenes, and a scene
/// may lie on any number of them.
class CCalendarDeviceCtrl : public CSaKeyPanel {
public:
    explicit CCalendarDeviceCtrl(CSaSession &session);

protected:
    QRect Place(int position) const override;
    void DropOn(int slot) override;
    void FillMenu(QMenu &menu, int slot) override;
    void paintEvent(QPaintEvent *event) override;

private:
    QStringList NamesOn(int slot) const;
    void EmptySlot(int slot);
};
