/*
 * Lays out a fixed number of colour cells in a grid, paints them and turns the mouse into signals
 * or a drag. Painting and hit testing both take their geometry from CellRect. A press remembers
 * its cell in pressed, from which a later move starts the drag. Saving changes nothing here: the
 * owner is asked and answers with SetColor.
 */
#include "common/widgets/colors/color_preset_bar.h"

#include <QMouseEvent>
#include <QPainter>

#include "common/base/texts.h"
#include "common/widgets/colors/color_drag.h"
#include "common/widgets/colors/display_color.h"
#include "common/widgets/frame.h"
#include "common/widgets/modal_boxes.h"
#include "common/widgets/popup_menu.h"
#include "common/widgets/theme_icon.h"

namespace {

/// As the settings of all programs begin.
bool IsFree(const Rgbw &cell) {
    // The white part doesn't count.
    return cell.red == 255 && cell.green == 255 && cell.blue == 255;
}

}  // namespace

CColorPresetBar::CColorPresetBar(int count, int maxColumns, const ColorCellLook &look, bool canSave, bool showWhite,
                                 QWidget *parent)
    : QWidget(parent),
      columns(qBound(1, count, maxColumns)),
      look(look),
      canSave(canSave),
      showWhite(showWhite),
      colors(count, Rgbw{255, 255, 255, 255}) {
    // Rounded up, so that a last row may be partly filled: 10 cells in 4 columns take 13 / 4 = 3
    // rows.
    const int rows = (count + columns - 1) / columns;
    const int step = look.size + look.gap;
    // No gap follows the last cell. With the default look 4 columns are 4 * 26 - 5 + 10 = 109
    // pixels wide.
    setFixedSize(columns * step - look.gap + 2 * look.margin, rows * step - look.gap + 2 * look.margin);
    OfferTip(this, Text::Colors);
}

void CColorPresetBar::SetColors(const QVector<Rgbw> &newColors) {
    // Surplus colours are dropped; cells without a new one keep theirs.
    std::copy_n(newColors.begin(), qMin(newColors.size(), colors.size()), colors.begin());
    update();
}

void CColorPresetBar::SetColor(int cell, const Rgbw &color) {
    if (cell >= 0 && cell < colors.size()) {
        colors[cell] = color;
        update();
    }
}

void CColorPresetBar::SetShowWhite(bool on) {
    showWhite = on;
    update();
}

QRect CColorPresetBar::CellRect(int cell) const {
    const int step = look.size + look.gap;
    return QRect(look.margin + cell % columns * step, look.margin + cell / columns * step, look.size, look.size);
}

int CColorPresetBar::CellAt(const QPoint &point) const {
    for (int i = 0; i < colors.size(); ++i) {
        if (CellRect(i).contains(point)) {
            return i;
        }
    }
    return -1;
}

void CColorPresetBar::mousePressEvent(QMouseEvent *event) {
    pressed = CellAt(event->pos());
    if (pressed < 0) {
        return;
    }
    if (!canSave || event->button() != Qt::RightButton) {
        // The cell stays in pressed, since the same press may still become a drag.
        emit colorPicked(pressed);
        return;
    }
    QMenu *menu = NewPopupMenu(this);
    // The cell is captured by value because pressed is reset before the user chooses.
    menu->addAction(Theme().Picture(Pic::Save, 16), Translate(Text::Save), this, [this, cell = pressed] {
        if (IsFree(colors[cell]) ||
            AskToReplace(this, NameThings(Translate(Text::Color), {QString::number(cell + 1)}))) {
            emit saveRequested(cell);
        }
    });
    pressed = -1;
    PopUpBeside(*menu, event->globalPos());
}

void CColorPresetBar::mouseMoveEvent(QMouseEvent *) {
    if (pressed < 0 || dragFormat.isEmpty()) {
        return;
    }
    const Rgbw &color = colors[pressed];
    // Cleared first, as DragColor returns only after the drop and one press is to start one drag.
    pressed = -1;
    DragColor(this, dragFormat, QColor(color.red, color.green, color.blue));
}

void CColorPresetBar::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    for (int i = 0; i < colors.size(); ++i) {
        DrawBox(painter, CellRect(i), DisplayColor(colors[i], showWhite), Theme().Color(Col::CellFrame));
    }
}
