/*
 * Draws a title button, a grid of numbered cells and two paging buttons, and turns presses into
 * another page, another current universe or a signal. The rectangles are worked out once in the
 * constructor and serve both painting and hit testing. Cell i stands for universe first + i, while
 * current is kept apart from first and may lie on another page. The button in held is drawn as
 * pressed until the mouse is released.
 */
#include "common/widgets/numbers/universe_selector.h"

#include <QMouseEvent>
#include <QPainter>

#include "common/base/texts.h"
#include "common/widgets/frame.h"
#include "common/widgets/theme.h"

namespace {

constexpr QRect kTitle(0, 0, 108, 30);
constexpr int kColumns = 4;
constexpr int kCellSize = 24;
constexpr int kCellStep = 26;
constexpr QPoint kFirstCell(3, 32);
constexpr int kPageButtonHeight = 26;

/// Can just be read.
QColor Faded(const QColor &text, const QColor &ground) {
    // One part text to two parts ground: 255 on 0 gives 85.
    const auto mix = [](int shown, int hidden) { return (shown + 2 * hidden) / 3; };
    return {mix(text.red(), ground.red()), mix(text.green(), ground.green()), mix(text.blue(), ground.blue())};
}

}  // namespace

// usable is capped at total, so no universe beyond the total can be chosen.
CSelUniverseCtrl::CSelUniverseCtrl(bool large, int usable, int total, QWidget *parent)
    : QWidget(parent), usable(qMin(usable, total)), total(total), cells(large ? 32 : 16) {
    for (int i = 0; i < cells.size(); ++i) {
        // Cell 5 is in column 1 of row 1, at (3 + 26, 32 + 26) = (29, 58). The step of 26 leaves 2
        // pixels between cells of 24.
        cells[i] = QRect(kFirstCell + kCellStep * QPoint(i % kColumns, i / kColumns), QSize(kCellSize, kCellSize));
    }
    // 16 cells make 4 rows, so the paging buttons start at 32 + 104 = 136; 32 cells give 240. The
    // count has to stay a multiple of kColumns, or the last row would reach into the buttons.
    const int bottom = kFirstCell.y() + kCellStep * cells.size() / kColumns;
    const int half = kTitle.width() / 2;
    previousRect = QRect(0, bottom, half, kPageButtonHeight);
    nextRect = QRect(half, bottom, half, kPageButtonHeight);
    setFixedSize(kTitle.width(), bottom + kPageButtonHeight);
    Retranslate();
    // Retranslate() ends in update(), so this also repaints in the colours of a changed theme.
    connect(&Theme(), &CTheme::changed, this, &CSelUniverseCtrl::Retranslate);
}

void CSelUniverseCtrl::Retranslate() {
    title = Translate(Text::Universe);
    update();
}

void CSelUniverseCtrl::SetCurrent(int universe) {
    current = universe;
    update();
}

void CSelUniverseCtrl::SetFirst(int universe) {
    // The limit is the last universe, not the last full page. Cells may thus run past total; they
    // are drawn faded and can't be chosen.
    first = qBound(0, universe, total - 1);
    update();
}

void CSelUniverseCtrl::TurnPage(bool forwards) {
    const int page = cells.size();
    if (forwards) {
        // With 64 universes on pages of 16, 32 goes on to 48, and 48 wraps to 0.
        SetFirst(first < total - page ? first + page : 0);
    } else {
        // From 0 it goes back to the last full page, 48 of 64. A start of 5 gives -11, which
        // SetFirst() raises to 0.
        SetFirst(first == 0 ? total - page : first - page);
    }
}

CSelUniverseCtrl::Button CSelUniverseCtrl::ButtonAt(const QPoint &point) const {
    return kTitle.contains(point)         ? Title
           : previousRect.contains(point) ? Previous
           : nextRect.contains(point)     ? Next
                                          : NoButton;
}

void CSelUniverseCtrl::mousePressEvent(QMouseEvent *event) {
    held = ButtonAt(event->pos());
    update();
    if (held == Previous || held == Next) {
        TurnPage(held == Next);
    }
    // Paging is done by now and the title waits for the release, so neither goes on to the cells.
    if (held != NoButton) {
        return;
    }
    for (int i = 0; i < cells.size(); ++i) {
        const int universe = first + i;
        if (cells[i].contains(event->pos()) && universe != current && universe < usable) {
            // The new universe is set before the signal, so a receiver that asks Current() gets
            // it.
            SetCurrent(universe);
            emit universeChanged(universe);
            return;
        }
    }
}

void CSelUniverseCtrl::mouseReleaseEvent(QMouseEvent *event) {
    held = NoButton;
    update();
    if (ButtonAt(event->pos()) == Title) {
        emit buttonPressed();
    }
}

void CSelUniverseCtrl::paintEvent(QPaintEvent *) {
    const CTheme &theme = Theme();
    QPainter painter(this);
    painter.fillRect(rect(), theme.Color(Col::UniverseBack));

    DrawSelectorButton(painter, kTitle, held == Title);
    painter.drawPixmap(7, 7, theme.Picture(Pic::Universe, 16));
    painter.setPen(theme.Color(Col::UniverseText));
    painter.drawText(kTitle.adjusted(30, 0, 0, 0), Qt::AlignLeft | Qt::AlignVCenter, title);

    painter.setFont(QFont(QStringLiteral("Arial"), 8));
    for (int i = 0; i < cells.size(); ++i) {
        PaintCell(painter, i);
    }

    const QPoint toIcon(-8, -7);
    DrawSelectorButton(painter, previousRect, held == Previous);
    painter.drawPixmap(previousRect.center() + toIcon, theme.Picture(Pic::PageLeft, 16));
    DrawSelectorButton(painter, nextRect, held == Next);
    painter.drawPixmap(nextRect.center() + toIcon, theme.Picture(Pic::PageRight, 16));

    // The outline comes last because the buttons reach the widget's edges and would paint over it.
    DrawFrame(painter, rect(), theme.Color(Col::UniverseFrame));
}

void DrawSelectorButton(QPainter &painter, const QRect &rect, bool isHeld) {
    const CTheme &theme = Theme();
    QLinearGradient gradient(rect.topLeft(), rect.bottomLeft());
    gradient.setColorAt(0, theme.Color(Col::UniverseCellTop));
    // Only the lower end of the gradient tells a held button from the others.
    gradient.setColorAt(1, theme.Color(isHeld ? Col::UniversePressed : Col::UniverseCellBottom));
    DrawBox(painter, rect, gradient, theme.Color(Col::UniverseFrame));
}

// A cell from usable on keeps the faded text and gets no ground of its own. The current one is
// either filled or framed 2 pixels thick, depending on the theme's FilledUniverse.
void CSelUniverseCtrl::PaintCell(QPainter &painter, int cell) const {
    const CTheme &theme = Theme();
    const QRect &rect = cells[cell];
    const int universe = first + cell;
    QColor text = Faded(theme.Color(Col::UniverseText), theme.Color(Col::UniverseBack));
    QColor frame = theme.Color(Col::UniverseFrame);
    int thickness = 1;
    if (universe < usable) {
        const bool filled = universe == current && theme.Metric(Met::FilledUniverse);
        QLinearGradient gradient(rect.topLeft(), rect.bottomRight());
        gradient.setColorAt(0, theme.Color(filled ? Col::UniverseCurrent : Col::UniverseCellTop));
        gradient.setColorAt(1, theme.Color(filled ? Col::UniverseCurrent : Col::UniverseCellBottom));
        painter.fillRect(rect, gradient);
        text = theme.Color(Col::UniverseText);
        if (universe == current && !filled) {
            frame = theme.Color(Col::UniverseCurrent);
            thickness = 2;
        }
    }
    painter.setPen(text);
    painter.drawText(rect, Qt::AlignCenter, QString::number(universe + 1));
    DrawFrame(painter, rect, frame, thickness);
}
