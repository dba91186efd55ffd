/*
 * Lays out, paints and hit-tests a grid of square buttons, while the derived class supplies their
 * contents. Painting and mouse presses both go through ButtonRect, so what is drawn and what
 * reacts stay the same area. The values live elsewhere: a press or a confirmed save only emits a
 * signal with the slot.
 */
#include "tarvik/windows/presets/pan_tilt/slot_buttons.h"

#include <QMouseEvent>
#include <QPainter>

#include "common/base/texts.h"
#include "common/widgets/frame.h"
#include "common/widgets/modal_boxes.h"
#include "common/widgets/popup_menu.h"
#include "tarvik/widgets/skin_manager.h"

CSlotButtons::CSlotButtons(int size, int rows, int columns, QWidget *parent)
    : QWidget(parent), buttonSize(size), rows(rows), columns(columns) {}

void CSlotButtons::SetColumns(int count) {
    columns = count;
    update();
}

QRect CSlotButtons::ButtonRect(int slot) const {
    const auto place = [this](int room, int count, int index) {
        // Eight buttons of 20 in a width of 178 leave (178 - 160) / 9 = 2 for the gap, so slot 1
        // starts at 2 + 22 = 24. What the division drops stays at the far end.
        const int gap = (room - count * buttonSize) / (count + 1);
        return gap + index * (gap + buttonSize);
    };
    // Slots run down a column first: with two rows, slot 3 is the lower one of the second column.
    return {place(width(), columns, slot / rows), place(height(), rows, slot % rows), buttonSize, buttonSize};
}

void CSlotButtons::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    for (int slot = 0; slot < rows * columns; ++slot) {
        const QRect area = ButtonRect(slot);
        DrawBox(painter, area.adjusted(-1, -1, 1, 1), CSkinManager::Color(SkinColor::Grid),
                CSkinManager::Color(SkinColor::Frame));
        PaintButton(painter, area, slot);
    }
}

// A press in a gap does nothing; any button but the right one picks.
void CSlotButtons::mousePressEvent(QMouseEvent *event) {
    for (int slot = 0; slot < rows * columns; ++slot) {
        if (!ButtonRect(slot).contains(event->pos())) {
            continue;
        }
        if (event->button() == Qt::RightButton) {
            OfferSave(slot, event->globalPos());
        } else {
            emit picked(slot);
        }
        return;
    }
}

void CSlotButtons::OfferSave(int slot, const QPoint &place) {
    QMenu *menu = NewPopupMenu(this);
    menu->addAction(CSkinManager::Picture(Icon16::Save), Translate(Text::Save), this, [this, slot] {
        const QString kept = Kept(slot);
        // An empty slot is saved into without a question. The repaint comes after the signal, so
        // that it shows what the owner has stored by then.
        if (kept.isEmpty() || AskToReplace(this, kept)) {
            emit saveRequested(slot);
            update();
        }
    });
    PopUpBeside(*menu, place);
}
