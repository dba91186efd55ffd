/*
 * Shows a row or column of colour cells, of which the first few are in use. A press either selects
 * a cell or, in edit mode, asks for a new colour for it; with buttons at both ends, the number of
 * cells in use can change too. The buttons are treated as cells just before the first and just
 * after the last, so painting and hit test share CellRect.
 */
#include "grelmo/widgets/colors/color_chooser.h"

#include <QMouseEvent>

#include "common/widgets/frame.h"
#include "grelmo/widgets/colors/color_dlg.h"
#include "grelmo/widgets/skin_manager.h"

namespace {

constexpr int kRemoveButton = -1, kFrame = 4;

}  // namespace

CColorChooser::CColorChooser(int cells, int count, bool vertical, bool editMode, QWidget *parent)
    : QWidget(parent),
      colors(cells, Qt::white),
      vertical(vertical),
      editMode(editMode),
      cellSize(HasButtons() ? 32 : 60),
      spacing(HasButtons() ? 10 : 20),
      count(std::min(count, cells)),
      maximum(cells) {
    // Two more places are for the buttons, and the last spacing is taken off. Five cells with
    // buttons take (5 + 2) * (32 + 10) - 10 = 284 pixels.
    const QSize inRow((cells + (HasButtons() ? 2 : 0)) * (cellSize + spacing) - spacing, cellSize);
    setFixedSize(vertical ? inRow.transposed() : inRow);
}

void CColorChooser::SetColor(int cell, const QColor &color) {
    if (cell >= 0 && cell < colors.size()) {
        colors[cell] = color;
        update();
    }
}

// Colours beyond the count are kept and come back when it grows. If the selected cell drops out,
// cell 0 takes over and is reported.
void CColorChooser::SetNbColors(int newCount) {
    count = std::min(newCount, colors.size());
    if (selected >= count) {
        selected = 0;
        emit selColorChanged(Color(selected));
    }
    update();
}

// Limits only the two buttons; the present count stays, and SetNbColors doesn't look at the range.
void CColorChooser::SetRange(int newMinimum, int newMaximum) {
    minimum = newMinimum;
    maximum = std::min(newMaximum, colors.size());
}

QRect CColorChooser::CellRect(int cell) const {
    const int along = (cell + (HasButtons() ? 1 : 0)) * (cellSize + spacing);
    // A vertical chooser counts from the bottom up.
    return {vertical ? QPoint(0, height() - cellSize - along) : QPoint(along, 0), QSize(cellSize, cellSize)};
}

void CColorChooser::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    if (HasButtons()) {
        painter.drawPixmap(CellRect(kRemoveButton), CSkinManager::Picture(Icon32::Minus));
        painter.drawPixmap(CellRect(colors.size()), CSkinManager::Picture(Icon32::Plus));
    }
    for (int cell = 0; cell < colors.size(); ++cell) {
        // Cells out of use get just a frame.
        if (cell < count) {
            painter.fillRect(CellRect(cell), colors[cell]);
        }
        const SkinColor frame = cell == selected && !editMode ? SkinColor::SelectionFrame : SkinColor::Frame;
        DrawFrame(painter, CellRect(cell), CSkinManager::Color(frame), kFrame);
    }
}

void CColorChooser::mousePressEvent(QMouseEvent *event) {
    const auto hits = [&](int cell) { return CellRect(cell).contains(event->pos()); };
    // Without buttons, both of these places lie outside the widget, so no press can hit them.
    if (hits(colors.size()) && count < maximum) {
        ChangeCount(count + 1);
    } else if (hits(kRemoveButton) && count > minimum) {
        ChangeCount(count - 1);
    }
    for (int cell = 0; cell < count; ++cell) {
        if (hits(cell)) {
            PressCell(cell);
            return;
        }
    }
}

void CColorChooser::ChangeCount(int newCount) {
    count = newCount;
    // Receivers hear of the new count before a change of selection that may follow from it.
    emit nbColorChanged(count);
    SetNbColors(count);
}

void CColorChooser::PressCell(int cell) {
    if (!editMode) {
        selected = cell;
        update();
        // Sent also when the cell was selected already.
        emit selColorChanged(Color(cell));
    } else if (const std::optional<QColor> chosen = AskColor(this, Color(cell))) {
        // SetColor is silent, so the user's choice is reported separately; a dialog left without a
        // choice does neither.
        SetColor(cell, *chosen);
        emit colorChanged(cell, *chosen);
    }
}
