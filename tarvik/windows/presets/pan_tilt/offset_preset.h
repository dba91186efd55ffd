#pragma once

#include "tarvik/document/editing/pan_tilt_edit.h"
#include "tarvik/windows/presets/pan_tilt/slot_buttons.h"

/// Two columns of buttons for the fans that the settings keep.
class COffsetPreset : public CSlotButtons {
    Q_OBJECT

public:
    explicit COffsetPreset(QWidget *parent = nullptr) : COffsetPreset(5, {78, 180}, parent) {}

    static Fan Get(int slot);
    static void Save(int slot, const Fan &fan);

protected:
    COffsetPreset(int rows, const QSize &minimum, QWidget *parent);

    QString Kept(int slot) const override;
    void PaintButton(QPainter &painter, const QRect &area, int slot) const override;
};

/// The first eight of them, for the editor of pan/tilt effects.
class CPTOffsetPreset : public COffsetPreset {
public:
    explicit CPTOffsetPreset(QWidget *parent = nullptr) : COffsetPreset(4, {63, 121}, parent) {}
};
