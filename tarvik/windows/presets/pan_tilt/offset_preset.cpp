/*
 * Shows the fans kept in the application's options as buttons and copies them to and from Fan.
 * Nothing is cached here: Get, Save and the painting go to the options directly, so all instances
 * work on the same slots.
 */
#include "tarvik/windows/presets/pan_tilt/offset_preset.h"

#include <QPainter>

#include "common/base/texts.h"
#include "common/widgets/modal_boxes.h"
#include "tarvik/model/access.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/widgets/picture_cache.h"

namespace {

constexpr int kButton = 24;

}  // namespace

COffsetPreset::COffsetPreset(int rows, const QSize &minimum, QWidget *parent) : CSlotButtons(kButton, rows, 2, parent) {
    setMinimumSize(minimum);
}

// Slots count from 0 and must lie within the options' array.
Fan COffsetPreset::Get(int slot) {
    const CAppSettings::OffsetPreset &offset = GetOptions()->offsetPresets[size_t(slot)];
    return {offset.pan, offset.tilt, offset.reference};
}

void COffsetPreset::Save(int slot, const Fan &fan) {
    GetOptions()->offsetPresets[size_t(slot)] = {fan.pan, fan.tilt, fan.reference};
}

QString COffsetPreset::Kept(int slot) const {
    const Fan fan = Get(slot);
    // A fan without pan and tilt spreads nothing, so its slot counts as empty whatever its
    // reference. A used slot 0 is labelled with the number 1.
    const bool isEmpty = fan.pan == 0 && fan.tilt == 0;
    return isEmpty ? QString() : NameThings(Translate(Text::Offset), {QString::number(slot + 1)});
}

void COffsetPreset::PaintButton(QPainter &painter, const QRect &area, int slot) const {
    painter.drawPixmap(area.topLeft(), GetFilePicture(QStringLiteral(":/Tarvik/Images/Common/Offset.png")));
    const Fan fan = Get(slot);
    // Leaves two pixels free at the right; pan stands at the top and tilt at the bottom.
    const QRect textArea = area.adjusted(0, 0, -2, 0);
    painter.setPen(Qt::white);
    painter.setFont(QFont(QStringLiteral("Arial"), 7));
    painter.drawText(textArea, Qt::AlignRight | Qt::AlignTop, QString::number(fan.pan));
    painter.drawText(textArea, Qt::AlignRight | Qt::AlignBottom, QString::number(fan.tilt));
}
