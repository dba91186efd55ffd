/*
 * Paints table cells in two layers: the standard delegate draws background and text, then small
 * pictures are added in the columns for properties and triggers. `paint` finds the scene of the
 * row in the model and passes it to the method for that column. The places are fixed distances
 * from the cell's left edge, so pictures line up from row to row.
 */
#include "common/windows/standalone/scenes/sa_scene_delegate.h"

#include <QPainter>

#include "common/base/nth.h"
#include "common/windows/standalone/scenes/sa_scene_model.h"

namespace {

constexpr int kMargin = 4, kIconSize = 16, kIconPitch = 20;
constexpr int kLoopsIconX = 64, kLoopsX = 80, kEndX = 105;

QRect IconAt(const QRect &cell, int x) {
    // Centres the icon in the height of the row: a row of 20 leaves (20 - 16) / 2 = 2 pixels above
    // it.
    return {cell.left() + x, cell.top() + (cell.height() - kIconSize) / 2, kIconSize, kIconSize};
}

}  // namespace

void CSaSceneDelegate::paint(QPainter *painter, const QStyleOptionViewItem &option, const QModelIndex &index) const {
    QStyleOptionViewItem plain = option;
    // Keeps the style from drawing a focus frame around the current cell, since whole rows are
    // marked here.
    plain.state &= ~QStyle::State_HasFocus;
    QStyledItemDelegate::paint(painter, plain, index);
    const bool isSelected = option.state & QStyle::State_Selected;
    if (isSelected) {  // among all those colours, the highlight alone wouldn't tell
        const QRect &cell = option.rect;
        // `bottom()` is the last line of pixels inside the cell, so neither line spills into the
        // next row.
        for (const int y : {cell.top(), cell.bottom()}) {
            painter->fillRect(cell.left(), y, cell.width(), 1, option.palette.highlightedText());
        }
    }
    const SaEntry *scene = scenes.At(index.row());
    if (!scene) {
        return;
    }
    // The view goes on to other cells with the same painter, so the pen and font set from here on
    // must be undone.
    painter->save();
    painter->setPen(isSelected ? option.palette.highlightedText().color()
                               : index.data(Qt::ForegroundRole).value<QColor>());
    if (index.column() == CSaSceneModel::kProperties) {
        PaintProperties(*painter, option.rect, *scene);
    } else if (index.column() == CSaSceneModel::kTriggers) {
        PaintTriggers(*painter, option.rect, *scene);
    }
    painter->restore();
}

void CSaSceneDelegate::PaintProperties(QPainter &painter, const QRect &cell, const SaEntry &scene) const {
    painter.setFont(QFont(QStringLiteral("Arial"), 8));
    painter.drawText(cell.adjusted(kMargin, 0, 0, 0), Qt::AlignVCenter, host.DurationText(scene.fadeInMs, false));
    painter.drawPixmap(IconAt(cell, kLoopsIconX), host.Picture(SaPic::Loops));
    painter.drawText(cell.adjusted(kLoopsX, 0, 0, 0), Qt::AlignVCenter,
                     scene.loops < 1 ? QStringLiteral("oo") : QString::number(scene.loops));
    painter.drawPixmap(IconAt(cell, kEndX), host.Picture(Nth(SaPic::EndStop, int(scene.end))));
}

// Each kind has its own place, so that a column of them can be read at a glance.
void CSaSceneDelegate::PaintTriggers(QPainter &painter, const QRect &cell, const SaEntry &scene) const {
    const CSaTimeTrigger &trigger = *scene.trigger;
    const std::pair<SaPic, bool> kinds[] = {
        {SaPic::ButtonTrigger, trigger.button >= 0},   {SaPic::RemoteTrigger, trigger.remote != 0},
        {SaPic::ContactTrigger, trigger.contact >= 0}, {SaPic::DmxTrigger, trigger.dmxInChannel != 0},
        {SaPic::TimeTrigger, trigger.hasStart},        {SaPic::Restart, trigger.restart},
    };
    int x = kMargin;
    for (const auto &[picture, isSet] : kinds) {
        if (isSet) {
            painter.drawPixmap(IconAt(cell, x), host.Picture(picture));
        }
        // Moves on for kinds that aren't set, too: the contact picture, third in the list, is at 4
        // + 2 * 20 = 44 in every row.
        x += kIconPitch;
    }
    // Drawn last, so that the number lies on top of the button's picture. Buttons count from 0 but
    // are shown from 1, so button 0 reads 1.
    if (trigger.button >= 0) {
        painter.setFont(QFont(QStringLiteral("Arial"), 6));
        painter.drawText(IconAt(cell, kMargin), Qt::AlignCenter, QString::number(trigger.button + 1));
    }
}
