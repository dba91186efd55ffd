/*
 * Draws one stage of a custom patch on a zoomable grid and turns mouse strokes into edits of that
 * patch, which it holds by reference and so shares with its owner. A press chooses the kind of
 * drag, and the release applies a selection or a move and sets the undo point; adding and removing
 * already change fixtures while the button is down. CellAt and AreaOf convert between points and
 * cells with the same margin and cell size, so painting and hit testing agree. Edits by the mouse
 * or AddRemovePixels end in changed(), by which the owner can follow.
 */
#include "grelmo/windows/patch/custom/custom_view.h"

#include <QMouseEvent>
#include <QPainter>
#include <QtMath>

#include "common/base/erase_if.h"
#include "common/base/texts.h"
#include "common/media/read_picture.h"
#include "common/widgets/frame.h"
#include "common/widgets/popup_menu.h"
#include "common/widgets/readable_color.h"
#include "common/windows/profiles/canvas_grid.h"
#include "grelmo/patch/test_output.h"
#include "grelmo/patch/universe_colors.h"
#include "grelmo/widgets/skin_manager.h"
#include "grelmo/windows/patch/parts/patch_controls.h"

namespace {

// Pixels per cell, indexed by zoom; the initial zoom of 3 gives 21. The thresholds below and the
// font sizes depend on the index too, so an entry inserted here shifts them.
constexpr int kCellSizes[] = {3, 6, 11, 21, 32, 43};
// Row and column numbers appear from cells of 11 pixels, addresses from 21.
constexpr int kZoomOfGridNumbers = 2, kZoomOfAddresses = 3;
constexpr int kMargin = 20;  // holds the numbers of rows and columns
constexpr QRgb kGridLines = 0xBEBEBE;
constexpr int kNone = CCustomPatch::kNone;

}  // namespace

CCustomView::CCustomView(CCustomPatch &edited, const CTestOutput &testOutput, QWidget *parent)
    : QWidget(parent), patch(edited), output(testOutput) {
    // Qt no longer clears the widget, so paintEvent has to fill the whole exposed area itself
    // before it draws.
    setAttribute(Qt::WA_OpaquePaintEvent);
    setFocusPolicy(Qt::ClickFocus);
    Refresh();
}

void CCustomView::Refresh() {
    // The extra pixel holds the closing line: 25 columns at zoom 3 need 25 * 21 + 20 + 1 = 546
    // pixels.
    setMinimumSize(patch.Grid().size() * CellSize() + QSize(kMargin + 1, kMargin + 1));
    // The grid may have shrunk. A band that lies wholly outside becomes an invalid rectangle, and
    // HasBand then says no.
    band &= patch.Grid();
    update();
}

void CCustomView::Zoom(int steps) {
    zoom = std::clamp(zoom + steps, 0, int(std::size(kCellSizes)) - 1);
    Refresh();
}

void CCustomView::SetAddRemoveMode(bool on) {
    addsAndRemoves = on;
    patch.ClearSelection();
    band = {};
    update();
}

void CCustomView::ShowPath(bool on) {
    showsPath = on;
    update();
}

void CCustomView::SetBackground(const QString &file) {
    backgroundFile = file;
    background = QPixmap::fromImage(ReadPicture(file));
    update();
}

void CCustomView::SetTesting(bool on) {
    isTesting = on;
    // An index left from the last test would show its pixel lit before the first step of the next
    // one.
    lit = kNone;
    update();
}

void CCustomView::ShowLit(int column) {
    // The braces evaluate from left to right, so this visits the old column and then the new one.
    // Going from 4 to 7 repaints just these two cells.
    for (const int changed : {std::exchange(lit, column), column}) {
        if (changed != kNone) {
            update(CellRect(patch.Columns()[size_t(changed)].cell));
        }
    }
}

int CCustomView::CellSize() const {
    return kCellSizes[zoom];
}

QRect CCustomView::CellRect(const QPoint &cell) const {
    return AreaOf({cell, cell});
}

QRect CCustomView::AreaOf(const QRect &cells) const {
    // Cell (2, 1) at zoom 3 starts at 2 * 21 + 20 = 62 and 1 * 21 + 20 = 41.
    return {cells.topLeft() * CellSize() + QPoint(kMargin, kMargin), cells.size() * CellSize()};
}

QPoint CCustomView::CellAt(const QPoint &point) const {
    // Rounds down, not toward zero: x = 15 in the margin gives -5 / 21 and so column -1, where
    // integer division would hit column 0.
    const QPointF cell = QPointF(point - QPoint(kMargin, kMargin)) / CellSize();
    return {qFloor(cell.x()), qFloor(cell.y())};
}

// --- Editing

void CCustomView::AddRemovePixels(bool allStages) {
    bool fits = true;
    // A selection goes before a band; with neither, no fixture changes.
    if (patch.HasSelection()) {
        patch.RemoveSelected(allStages);
    } else if (HasBand()) {
        fits = patch.Place(band, allStages);
    }
    band = {};
    patch.AddUndoPoint();
    update();
    emit changed();
    if (!fits) {
        WarnOfNoFreeAddress(this);
    }
}

/// All at once: finding free addresses takes as long for one as for many.
void CCustomView::Brush(QVector<QPoint> cells, bool allStages) {
    // Adding keeps the empty cells and removing the occupied ones, so a stroke that crosses itself
    // doesn't undo its own work. Cells outside the grid drop out first, before At is asked about
    // them.
    EraseIf(cells, [this](const QPoint &cell) {
        return !patch.Grid().contains(cell) || (patch.At(cell) == kNone) != (drag == Drag::Add);
    });
    if (drag == Drag::None || cells.isEmpty()) {
        return;
    }
    if (drag == Drag::Remove) {
        for (const QPoint &cell : cells) {
            patch.Remove(cell, allStages);
        }
    } else if (!patch.Place(cells, allStages)) {
        // Ends the stroke before the warning, or each further move would try again and warn again.
        drag = Drag::None;
        WarnOfNoFreeAddress(this);
    }
    // Elsewhere too, where the path runs, or a snake along Z turns round.
    showsPath || patch.Size().stages > 1 ? update() : update(CellRect(cells.first()) | CellRect(cells.last()));
    emit changed();
}

void CCustomView::ShowContextMenu(const QPoint &globalPos) {
    QMenu *menu = NewPopupMenu(this);
    QAction *entry =
        menu->addAction(CSkinManager::Picture(Icon16::Add),
                        Translate(Text::Add) + " / " + Translate(Text::Remove) + ' ' + Translate(Text::ZAxis));
    // Queued, so that the edit and a warning it may raise wait until the menu has dealt with the
    // click.
    connect(
        entry, &QAction::triggered, this, [this] { AddRemovePixels(true); }, Qt::QueuedConnection);
    PopUpBeside(*menu, globalPos);
}

void CCustomView::mousePressEvent(QMouseEvent *event) {
    // A second button pressed during a drag must not replace its press point or its kind.
    if (isTesting || drag != Drag::None) {
        return;
    }
    if (event->button() == Qt::RightButton) {
        if (patch.Size().stages > 1) {
            ShowContextMenu(event->globalPos());
        }
        return;
    }
    pressPoint = lastPoint = event->pos();
    const int column = patch.At(CellAt(pressPoint));
    if (addsAndRemoves) {
        // The first cell decides for the whole stroke, and Brush filters by this, so it has to be
        // set before the call.
        drag = column == kNone ? Drag::Add : Drag::Remove;
        Brush({CellAt(pressPoint)}, event->modifiers().testFlag(Qt::ShiftModifier));
        return;
    }
    band = {};
    // Pressing a selected fixture takes the whole selection along; anywhere else a band starts,
    // and Ctrl keeps what was selected before.
    drag = column != kNone && patch.Columns()[size_t(column)].selected ? Drag::Move : Drag::Band;
    if (drag == Drag::Band && !event->modifiers().testFlag(Qt::ControlModifier)) {
        patch.ClearSelection();
    }
    update();
}

void CCustomView::mouseMoveEvent(QMouseEvent *event) {
    const QPoint from = std::exchange(lastPoint, event->pos());
    if (drag == Drag::Band || drag == Drag::Move) {
        update();
        return;
    }
    // Mouse events can lie several cells apart, so the brush gets the way from the last position
    // and not just the cell under the mouse.
    Brush(StrokeTo(CellAt(from), CellAt(lastPoint)), event->modifiers().testFlag(Qt::ShiftModifier));
}

void CCustomView::mouseReleaseEvent(QMouseEvent *event) {
    if (event->button() == Qt::RightButton) {
        return;
    }
    const bool toggles = event->modifiers().testFlag(Qt::ControlModifier);
    const bool isClick = lastPoint == pressPoint;
    // Has to be read before drag is reset, as MovedCells returns a null point for any drag but
    // Move.
    const QPoint moved = MovedCells();
    const Drag ended = std::exchange(drag, Drag::None);
    // Ctrl on a selected fixture starts as a move. If it ends without having gone a full cell, it
    // counts as a click that toggles the fixture.
    if (ended == Drag::Band || (ended == Drag::Move && toggles && moved.isNull())) {
        // A click at x = 62 yields an empty QRect whose inclusive right edge is 61, which is cell
        // 1 at zoom 3. The added pixel brings the edge back to 62, in cell 2.
        const QRect pixels = QRectF(pressPoint, lastPoint).normalized().toRect().adjusted(0, 0, 1, 1);
        const QRect cells = QRect(CellAt(pixels.topLeft()), CellAt(pixels.bottomRight())) & patch.Grid();
        patch.Select(cells, toggles);
        // A click selects but leaves no band, so clicking an empty cell doesn't mark it for
        // filling.
        band = isClick ? QRect() : cells;
    } else if (ended == Drag::Move) {
        patch.MoveSelected(moved);
    }
    // One undo point for a whole brush stroke, however many moves it took. Brush has already
    // repainted and emitted changed() on the way.
    patch.AddUndoPoint();
    if (ended != Drag::Band && ended != Drag::Move) {
        return;
    }
    update();
    emit changed();
}

// --- Painting

void CCustomView::paintEvent(QPaintEvent *event) {
    QPainter painter(this);
    const QRect grid = AreaOf(patch.Grid());
    const QRect seen(CellAt(event->rect().topLeft()), CellAt(event->rect().bottomRight()));
    painter.fillRect(event->rect(), CSkinManager::Color(SkinColor::Panel));
    painter.fillRect(QRect(QPoint(), grid.bottomRight()) & event->rect(), CSkinManager::Color(SkinColor::Hover));
    if (!background.isNull()) {
        painter.drawPixmap(grid, background);
    }
    // One cell more on each side, since lines are two pixels wide and reach into the neighbouring
    // cell.
    PaintGrid(painter, seen.adjusted(-1, -1, 1, 1) & patch.Grid());
    PaintPixels(painter, seen);
    // The path is computed from the stored cells, which during a move are still the old places.
    if (showsPath && drag != Drag::Move) {
        PaintPath(painter, event->rect());
    }
    if (drag == Drag::Band) {
        painter.setPen(Qt::white);
        painter.drawRect(QRectF(pressPoint, lastPoint).normalized());
    } else if (HasBand() && !isTesting && !patch.HasSelection()) {
        painter.fillRect(AreaOf(band).adjusted(1, 1, -1, -1), QColor(255, 255, 255, 128));
    }
    DrawFrame(painter, grid.adjusted(0, 0, 1, 1), Qt::black);
}

void CCustomView::PaintGrid(QPainter &painter, const QRect &cells) const {
    if (cells.isEmpty()) {
        return;
    }
    const QRect area = AreaOf(cells);
    const int size = CellSize();
    painter.setPen(CSkinManager::Color(SkinColor::Text));
    painter.setFont(QFont("Arial", 2 * zoom + 2));
    const auto number = [&](const QRect &place, int index, int count) {
        if (zoom >= kZoomOfGridNumbers && index < count) {
            painter.drawText(place, Qt::AlignCenter | Qt::TextWrapAnywhere, QString::number(index + 1));
        }
    };
    // Goes one past the last cell for the closing line. With 25 columns, index 25 gets a line
    // there but no number.
    for (int column = cells.left(); column <= cells.right() + 1; ++column) {
        const int x = kMargin + column * size;
        number({x, 0, size, kMargin}, column, patch.Size().columns);
        painter.fillRect(x - 1, 0, 2, area.bottom() + 1, kGridLines);
    }
    for (int row = cells.top(); row <= cells.bottom() + 1; ++row) {
        const int y = kMargin + row * size;
        number({0, y, kMargin, size}, row, patch.Size().rows);
        painter.fillRect(0, y - 1, area.right() + 1, 2, kGridLines);
    }
}

QColor CCustomView::ColorOf(int column) const {
    const int universe = patch.Columns()[size_t(column)].channel / kUniverseChannels;
    // A test outranks the selection, and the selection outranks the colour of the universe.
    if (isTesting) {
        return CSkinManager::Color(column == lit ? SkinColor::TestLit : SkinColor::TestUnlit);
    }
    if (patch.Columns()[size_t(column)].selected) {
        return patch.Size().stages > 1 ? CSkinManager::Color(SkinColor::Selected) : Qt::white;
    }
    return output.IsShown(universe) ? UniverseColor(universe) : CSkinManager::Color(SkinColor::TestUnlit);
}

void CCustomView::PaintPixels(QPainter &painter, const QRect &cells) const {
    QColor ground;
    painter.setFont(QFont("Arial", 2 * zoom + 1));
    // The selected ones last, where a drag has taken them.
    for (const bool selected : {false, true}) {
        const QPoint moved = selected ? MovedCells() : QPoint();
        // Looks up the cells whose moved image falls into the seen area: after a move by 3
        // columns, seen columns 5 to 9 are filled from 2 to 6.
        const QRect from = cells.translated(-moved) & patch.Grid();
        for (int y = from.top(); y <= from.bottom(); ++y) {
            for (int x = from.left(); x <= from.right(); ++x) {
                const int column = patch.At({x, y});
                if (column == kNone || patch.Columns()[size_t(column)].selected != selected) {
                    continue;
                }
                const QRect place = CellRect(QPoint(x, y) + moved);
                painter.fillRect(place, Qt::black);
                // Font colour and pen are worked out only when the ground changes. It starts as an
                // invalid colour, so the first pixel sets them.
                if (const QColor color = ColorOf(column); color != ground) {
                    ground = color;
                    painter.setPen(ReadableOn(ground, Qt::black));
                }
                // Leaves a black rim of one pixel; at the smallest zoom a single coloured pixel
                // remains of the 3.
                painter.fillRect(place.adjusted(1, 1, -1, -1), ground);
                if (zoom >= kZoomOfAddresses) {
                    painter.drawText(place, Qt::AlignCenter,
                                     QString::number(patch.ChannelOf(column, patch.Stage()) % kUniverseChannels + 1));
                }
            }
        }
    }
}

void CCustomView::PaintPath(QPainter &painter, const QRect &area) const {
    const std::vector<int> order = patch.OnStage(patch.Stage());
    QVector<QLine> lines;
    for (size_t i = 1; i < order.size(); ++i) {
        const QRect from = CellRect(patch.Columns()[size_t(order[i - 1])].cell);
        const QRect to = CellRect(patch.Columns()[size_t(order[i])].cell);
        // Tests the box around both cells, so a line that crosses the area between two unseen
        // fixtures is still drawn.
        if ((from | to).intersects(area)) {
            lines << QLine(from.center(), to.center());
        }
    }
    // Two thin lines: a wide pen takes many times as long.
    painter.setPen(Qt::red);
    painter.drawLines(lines);
    painter.translate(1, 1);
    painter.drawLines(lines);
    // The band and the frame are drawn afterwards with the same painter.
    painter.translate(-1, -1);
}
