/*
 * Keeps positions in two places behind one row of buttons: the options hold one point per slot,
 * the show holds an entry per fixture. The kind given at construction decides which store
 * Position, Save and Kept work on. Painting reads through Position, so a button shows what its
 * store holds at that moment.
 */
#include "tarvik/windows/presets/pan_tilt/pos_preset.h"

#include <QPainter>
#include <algorithm>

#include "common/base/texts.h"
#include "common/widgets/modal_boxes.h"
#include "tarvik/document/position_preset.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/presets/pan_tilt/pan_tilt_grid_ctrl.h"

namespace {

constexpr int kButton = 20;
constexpr int kGap = 2;
constexpr int kPoint = 3;
constexpr int kMaximum = CPanTiltGridCtrl::kMaximum;
// A slot of the options has no separate mark for being empty: this exact centre counts as free,
// even when it was saved on purpose.
constexpr QPoint kFreeSlot(kMaximum / 2, kMaximum / 2);            // as the settings begin
constexpr QRgb kCommonPoint = 0xFFE63C3C, kOwnPoint = 0xFF5078FF;  // on a white ground and on a dark one

}  // namespace

CPosPreset::CPosPreset(Kind kind, QWidget *parent) : CSlotButtons(kButton, 1, kSlots, parent), kind(kind) {
    setFixedHeight(kButton + kGap);
    setToolTip(Translate(kind == Common ? Text::PositionForAll : Text::PositionOfEach));
}

void CPosPreset::SetCount(int count) {
    // Eight slots need 8 * 22 + 2 = 178 pixels, with a gap at both ends.
    setMinimumWidth(count * (kButton + kGap) + kGap);
    SetColumns(count);
}

// The common kind gives a value for any slot, the centre if it is free; only the other kind can
// return nothing.
std::optional<QPoint> CPosPreset::Position(int slot) const {
    if (kind == Common) {
        return GetOptions()->positionPresets[size_t(slot)];
    }
    const CPositionPreset *preset = GetShow()->Content().posPresets.At(slot);
    if (!preset || preset->entries.empty()) {
        return std::nullopt;
    }
    return QPoint(preset->entries.front().position.pan, preset->entries.front().position.tilt);
}

// `position` matters for the common kind alone. For the other, the preset takes the position from
// the selected fixtures themselves, and the show is marked as changed.
void CPosPreset::Save(int slot, const QPoint &position) {
    if (kind == Common) {
        GetOptions()->positionPresets[size_t(slot)] = position;
        return;
    }
    CPositionPreset &preset = GetShow()->positions.GetPosPreset(slot);
    for (CFixture *fixture : GetShow()->selection.Fixtures()) {
        preset.StorePosition(*fixture);
    }
    GetDesk().state.showChanges.Add();
}

QString CPosPreset::Kept(int slot) const {
    QStringList names;
    if (kind == Common) {
        if (*Position(slot) != kFreeSlot) {
            names += QString::number(slot + 1);
        }
    } else if (const CPositionPreset *preset = GetShow()->Content().posPresets.At(slot)) {
        // Names just the selected fixtures that have an entry, as Save stores for no others.
        for (const CFixture *fixture : GetShow()->selection.Fixtures()) {
            if (preset->Find(fixture)) {
                names += fixture->name;
            }
        }
    }
    return names.isEmpty() ? QString() : NameThings(Translate(Text::Positions), names);
}

void CPosPreset::PaintButton(QPainter &painter, const QRect &area, int slot) const {
    const QColor axes = CSkinManager::Color(SkinColor::GridAxes);
    painter.fillRect(area.left(), area.center().y(), kButton, 2, axes);
    painter.fillRect(area.center().x(), area.top(), 2, kButton, axes);

    const QPoint position = Position(slot).value_or(kFreeSlot);
    const int last = kButton - kPoint - 1;
    // The point stays inside the button: pan 0 gives -1 and is raised to 0, while kMaximum gives
    // 19 and is lowered to 16.
    const int x = std::clamp(position.x() * kButton / kMaximum - 1, 0, last);
    // Widget rows count downwards, so tilt is turned over: 0 lands at the bottom (17, lowered to
    // 16) and kMaximum at the top (-3, raised to 0).
    const int y = std::clamp(last + 1 - position.y() * kButton / kMaximum, 0, last);
    painter.setPen(QColor(kind == Common ? kCommonPoint : kOwnPoint));
    painter.setBrush(painter.pen().color());
    painter.drawEllipse(area.left() + x, area.top() + y, kPoint, kPoint);
}
