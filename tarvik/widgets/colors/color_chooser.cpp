/*
 * Shows a row or two of colour cells and keeps track of which are selected. Storage is made once
 * for the maximum; a separate count says how many cells are drawn and can be clicked. CellRect is
 * the one source of the layout for both painting and hit testing, so the two agree.
 */
#include "tarvik/widgets/colors/color_chooser.h"

#include <QMouseEvent>
#include <QPainter>

#include "common/widgets/colors/display_color.h"
#include "common/widgets/frame.h"
#include "tarvik/widgets/skin_manager.h"

namespace {

constexpr int kOneRow = 10;  // more colours take two
constexpr int kStep = 21;
constexpr int kRowStep = 26;
constexpr int kMargin = 5;
constexpr QSize kCell(16, 21);

}  // namespace

CColorChooser::CColorChooser(bool whiteEnabled, int maximum, int count, QWidget *parent)
    : QWidget(parent),
      whiteEnabled(whiteEnabled),
      colors(maximum, Rgbw{255, 255, 255, 0}),
      count(qBound(0, count, maximum)) {
    UpdateSize();
}

// Depends on the maximum, not on the count, so cells don't move when the count changes. A maximum
// of 10 gives 10 columns, 12 gives 6, and 13 is rounded up to 7.
int CColorChooser::Columns() const {
    return colors.size() > kOneRow ? (colors.size() + 1) / 2 : colors.size();
}

void CColorChooser::UpdateSize() {
    // With a maximum of 12, 6 colours in use fit one row, 31 pixels high; the seventh adds a row
    // and makes it 57.
    const int rows = count > Columns() ? 2 : 1;
    setFixedSize(Columns() * kStep + kMargin, rows * kRowStep + kMargin);
}

QRect CColorChooser::CellRect(int i) const {
    // With 6 columns, cell 7 is in column 1 of row 1: x = 5 + 21 = 26, y = 5 + 26 = 31.
    return QRect(QPoint(kMargin + i % Columns() * kStep, kMargin + i / Columns() * kRowStep), kCell);
}

void CColorChooser::SetWhiteEnabled(bool on) {
    whiteEnabled = on;
    update();
}

void CColorChooser::SetNbColors(int n) {
    count = qBound(0, n, colors.size());
    // Cells that are no longer in use must leave the selection. If none remains, the first is
    // selected and reported; otherwise no signal is sent.
    selection.erase(std::remove_if(selection.begin(), selection.end(), [this](int i) { return i >= count; }),
                    selection.end());
    UpdateSize();
    update();
    if (selection.isEmpty()) {
        selection = {0};
        emit selChanged(0);
    }
}

void CColorChooser::SetColor(int i, const Rgbw &color) {
    // The limit is the maximum, so a colour that isn't in use yet can be set ahead of time.
    if (i >= 0 && i < colors.size()) {
        colors[i] = color;
        update();
    }
}

void CColorChooser::SetSelectedColor(const Rgbw &color) {
    for (const int i : qAsConst(selection)) {
        SetColor(i, color);
    }
}

void CColorChooser::mousePressEvent(QMouseEvent *event) {
    for (int i = 0; i < count; ++i) {
        if (!CellRect(i).contains(event->pos())) {
            continue;
        }
        // Without Ctrl the click replaces the selection. Clearing happens after a cell was hit, so
        // a click beside the cells leaves the selection as it was.
        if (!(event->modifiers() & Qt::ControlModifier)) {
            selection.clear();
        }
        selection.append(i);
        update();
        emit selChanged(i);
        return;
    }
}

void CColorChooser::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    for (int i = 0; i < count; ++i) {
        DrawBox(painter, CellRect(i), DisplayColor(colors[i], whiteEnabled), CSkinManager::Color(SkinColor::Frame));
    }
    painter.setPen(QPen(Qt::black, 2, Qt::DashLine));
    for (const int i : selection) {
        // A count of 0 still leaves index 0 selected, and no cell is drawn for it.
        if (i < count) {
            // The pen is 2 wide and centred on the outline; shrinking by 1 on each side keeps the
            // dashes within the cell.
            painter.drawRect(CellRect(i).adjusted(1, 1, -1, -1));
        }
    }
}
