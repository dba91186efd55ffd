#pragma once

#include <optional>

#include "tarvik/windows/presets/pan_tilt/slot_buttons.h"

/// A row of stored positions, each drawn as a point in a small field.
class CPosPreset : public CSlotButtons {
    Q_OBJECT

public:
    enum Kind {
        Common,     ///< of the settings: one position for whatever is selected
        OfFixtures  ///< of the show: each fixture has its own
    };
    static constexpr int kSlots = 8;

    CPosPreset(Kind kind, QWidget *parent);

    void SetCount(int count);
    /// Pan and tilt in 16 bits, of the first fixture where they differ. Nothing for a slot without fixtures.
    std::optional<QPoint> Position(int slot) const;
    /// The position, or those that the selected fixtures have now.
    void Save(int slot, const QPoint &position);

protected:
    QString Kept(int slot) const override;
    void PaintButton(QPainter &painter, const QRect &area, int slot) const override;

private:
    const Kind kind;
};
