/*
 * Draws a matrix as a grid of coloured cells and turns mouse gestures into changes of its layout.
 * A press picks the gesture, moves feed it, and the release completes a drag or a band. Pixels
 * become places through PlaceAt and PlacesIn, and places become pixels through PlaceRect and
 * AreaOf, so painting and mouse handling share one geometry set by the zoom. The selection holds
 * indices into the layout's cells, while the band holds places, which may be empty. During a
 * preview the colours show only lit and unlit, and presses are ignored.
 */
#include "tarvik/windows/matrix/matrix_wnd.h"

#include <QMouseEvent>
#include <QPainter>
#include <QSet>
#include <QtMath>

#include "common/base/erase_if.h"
#include "common/base/texts.h"
#include "common/widgets/frame.h"
#include "common/widgets/modal_boxes.h"
#include "common/widgets/readable_color.h"
#include "common/windows/profiles/canvas_grid.h"
#include "tarvik/widgets/skin_manager.h"

namespace {

constexpr int kMargin = 20;  // for the numbers of the columns and rows
// Pixels from one place to the next, by zoom level, including the dark line at the top and left of
// each cell.
constexpr int kCellSizes[CMatrixWnd::kZoomLevels] = {3, 6, 11, 21, 43};
constexpr int kZoomWithRulers = 2, kZoomWithTexts = 3;
constexpr int kFirstSplitNumber = 1000;
constexpr QRgb kGridLine = qRgb(190, 190, 190);

// Plain RGB without alpha: QColor ignores the alpha of a QRgb and makes the colour opaque.
constexpr QRgb kColors[CMatrixWnd::kUniverseColors] = {
    0x8AA8E4, 0x4264F4, 0x6842F4, 0xAA42F4, 0xF442DC, 0xF44280, 0xF44242, 0xF46842, 0xF4B642, 0xF4DC42,
    0xF4F642, 0xC8F442, 0x42F442, 0x42F492, 0x42F4D2, 0x42E8F4, 0x42C8F4, 0xC8C8C8, 0xAAAAAA, 0x8C8C8C,
};

}  // namespace

QColor CMatrixWnd::UniverseColor(int n) {
    // Colours repeat after 20 universes, so n = 20 looks like n = 0. A negative n arises for a
    // cell whose universe lies before the start universe of the matrix.
    return n < 0 ? CSkinManager::Color(SkinColor::TestLit) : QColor(kColors[n % kUniverseColors]);
}

CMatrixWnd::CMatrixWnd(CMatrixLayout &shown, QWidget *parent) : QWidget(parent), matrix(shown) {
    Refresh();
}

void CMatrixWnd::Refresh() {
    const QRect last = PlaceRect({matrix.Columns() - 1, matrix.Rows() - 1});
    // One pixel more than the last cell needs, for the closing line of the frame. Ten columns at
    // zoom 3 end at pixel 229, and the width becomes 231.
    setMinimumSize(last.right() + 2, last.bottom() + 2);
    update();
}

void CMatrixWnd::SetMode(Mode newMode) {
    if (std::exchange(mode, newMode) != newMode) {
        ClearSelection();
    }
}

void CMatrixWnd::SetZoom(int level) {
    // The level is an index into kCellSizes and must lie between 0 and 4.
    zoom = level;
    Refresh();
}

void CMatrixWnd::ShowNumbers(bool on) {
    showsNumbers = on;
    update();
}

void CMatrixWnd::ShowPath(bool on) {
    showsPath = on;
    update();
}

void CMatrixWnd::ShowPreview(int litCell) {
    const std::optional<int> former = std::exchange(previewCell, litCell);
    // When a preview starts, or when no cell was or will be lit, everything is repainted. Between
    // two lit cells only those two change, which keeps a running preview cheap.
    if (former.value_or(-1) < 0 || litCell < 0) {
        update();
        return;
    }
    for (const int cell : {*former, litCell}) {
        update(PlaceRect(matrix.Cells()[size_t(cell)].place));
    }
}

void CMatrixWnd::EndPreview() {
    previewCell.reset();
    update();
}

// --- Places

QRect CMatrixWnd::PlaceRect(const QPoint &place) const {
    const int size = kCellSizes[zoom];
    return {kMargin + place.x() * size, kMargin + place.y() * size, size, size};
}

QPoint CMatrixWnd::PlaceAt(const QPoint &point) const {
    // Division in floating point and rounding down matter left of and above the grid: at zoom 3, x
    // = 10 gives -10 / 21 and so column -1, where whole numbers would give column 0.
    const QPointF place = QPointF(point - QPoint(kMargin, kMargin)) / kCellSizes[zoom];
    return {qFloor(place.x()), qFloor(place.y())};
}

QRect CMatrixWnd::PlacesIn(const QRect &area) const {
    // Both corners are inclusive. An area entirely beside the grid gives an invalid rectangle,
    // over which loops from left to right make no pass and for which HasBand is false.
    return QRect(PlaceAt(area.topLeft()), PlaceAt(area.bottomRight())) & QRect(0, 0, matrix.Columns(), matrix.Rows());
}

QRect CMatrixWnd::AreaOf(const QRect &places) const {
    return PlaceRect(places.topLeft()) | PlaceRect(places.bottomRight());
}

// --- Painting

void CMatrixWnd::PaintGrid(QPainter &painter, const QRect &places) const {
    const QSize size = minimumSize();
    const int line = zoom >= kZoomWithRulers ? 2 : 1;
    painter.fillRect(QRect(QPoint(), size), CSkinManager::Color(SkinColor::PanelLight));
    painter.setPen(CSkinManager::Color(SkinColor::Text));
    painter.setFont(QFont(QStringLiteral("Arial"), zoom * 2 + 2));
    const auto paintNumber = [&](const QRect &room, int index) {
        if (zoom >= kZoomWithRulers) {
            painter.drawText(room, Qt::AlignCenter | Qt::TextWrapAnywhere, QString::number(index + 1));
        }
    };
    for (int column = places.left(); column <= places.right(); ++column) {
        const QRect cell = PlaceRect({column, 0});
        // A line of two pixels starts one pixel before the cell, so its second pixel falls on the
        // cell's own edge.
        painter.fillRect(cell.left() + 1 - line, 0, line, size.height(), QColor(kGridLine));
        paintNumber({cell.left(), 0, cell.width(), kMargin}, column);
    }
    for (int row = places.top(); row <= places.bottom(); ++row) {
        const QRect cell = PlaceRect({0, row});
        painter.fillRect(0, cell.top() + 1 - line, size.width(), line, QColor(kGridLine));
        paintNumber({0, cell.top(), kMargin, cell.height()}, row);
    }
}

void CMatrixWnd::PaintCell(QPainter &painter, int cell, const QPoint &place, const QColor &fill) const {
    const QRect box = PlaceRect(place);
    painter.fillRect(box, Qt::black);
    // The black left free at the top and left separates neighbouring cells.
    painter.fillRect(box.adjusted(1, 1, 0, 0), fill);
    if (zoom < kZoomWithTexts) {
        return;
    }
    // A position counts channels through all universes. With 512 channels to a universe, position
    // 600 is address 89 of the universe with index 1.
    const int number =
        showsNumbers ? matrix.FixtureNumber(cell) : matrix.Cells()[size_t(cell)].position % kUniverseChannels + 1;
    QString text = QString::number(number);
    if (number >= kFirstSplitNumber) {
        // Long numbers take two lines to fit the cell: 1234 becomes 12 above 34.
        text.insert(text.size() - 2, '\n');
    }
    painter.setPen(ReadableOn(fill, Qt::black));
    painter.drawText(box, Qt::AlignCenter, text);
}

void CMatrixWnd::PaintCells(QPainter &painter, const QRect &places) const {
    painter.setFont(QFont(QStringLiteral("Arial"), zoom * 2 + 1));
    // A set, since it is asked for every place. It stays empty in a preview, so that selected
    // cells show as lit or unlit too.
    const QSet<int> selected = previewCell ? QSet<int>() : QSet<int>(selection.begin(), selection.end());
    for (int row = places.top(); row <= places.bottom(); ++row) {
        for (int column = places.left(); column <= places.right(); ++column) {
            const int cell = matrix.CellAt({column, row});
            if (cell < 0 || selected.contains(cell)) {
                continue;
            }
            const int universe = matrix.Cells()[size_t(cell)].position / kUniverseChannels;
            PaintCell(painter, cell, {column, row},
                      previewCell ? CSkinManager::Color(cell == previewCell ? SkinColor::TestLit : SkinColor::TestUnlit)
                                  : UniverseColor(universe - matrix.StartUniverse()));
        }
    }
    // Selected cells come last and shifted by the drag, so they cover what they are dragged over.
    // Outside a drag the shift is zero.
    for (const int cell : selected) {
        const QPoint place = matrix.Cells()[size_t(cell)].place + dragged;
        if (places.contains(place)) {
            PaintCell(painter, cell, place, CSkinManager::Color(SkinColor::Selected));
        }
    }
}

void CMatrixWnd::PaintPath(QPainter &painter) const {
    QVector<QLine> steps;
    const QVector<int> order = matrix.BuildOrder();
    const auto centre = [&](int step) { return PlaceRect(matrix.Cells()[size_t(order[step])].place).center(); };
    // Starts at 1 because each line joins a cell to the one before it; one cell or none gives no
    // line.
    for (int step = 1; step < order.size(); ++step) {
        steps.append({centre(step - 1), centre(step)});
    }
    painter.setPen(QPen(Qt::red, zoom >= kZoomWithRulers ? 2 : 1));
    painter.drawLines(steps);
}

void CMatrixWnd::paintEvent(QPaintEvent *event) {
    QPainter painter(this);
    painter.fillRect(event->rect(), CSkinManager::Color(SkinColor::PatchGround));
    // One more on each side: numbers stand in the margins, and lines between two places.
    const QRect places = PlacesIn(event->rect() + (QMargins() + kMargin));
    PaintGrid(painter, places);
    PaintCells(painter, places);
    // During a drag the layout still has the old places, and the path would lead to where the
    // cells no longer appear.
    if (showsPath && gesture != Gesture::Drag) {
        PaintPath(painter);
    }
    if (rubber.isValid()) {
        DrawFrame(painter, rubber, CSkinManager::Color(SkinColor::Current));
    } else if (HasBand() && selection.isEmpty() && !previewCell) {
        // With nothing selected, the veil marks the places that AddRemoveCells would fill.
        QColor veil = CSkinManager::Color(SkinColor::SelectedLight);
        veil.setAlphaF(0.5);
        painter.fillRect(AreaOf(band), veil);
    }
    DrawFrame(painter, AreaOf({0, 0, matrix.Columns(), matrix.Rows()}).adjusted(0, 0, 1, 1), Qt::black);
}

// --- Editing

void CMatrixWnd::ClearSelection() {
    selection.clear();
    band = {};
    update();
    emit selChanged();
}

void CMatrixWnd::AddCells(const QVector<QPoint> &places) {
    const bool hasRoom = matrix.AddCells(places);
    update();
    if (!hasRoom) {
        // Ending the stroke before the message keeps further mouse moves from adding cells and
        // raising it again.
        gesture = Gesture::None;
        ShowInformation(this, Translate(Text::Warning), Translate(Text::NoFreeAddress));
    }
}

void CMatrixWnd::AddRemoveCells() {
    QVector<QPoint> places;
    // Places are gathered only without a selection, column by column. So one of the two calls
    // below gets an empty list, and the band must still be intact here.
    for (int column = band.left(); selection.isEmpty() && column <= band.right(); ++column) {
        for (int row = band.top(); row <= band.bottom(); ++row) {
            places.append({column, row});
        }
    }
    matrix.RemoveCells(selection);
    AddCells(places);
    ClearSelection();
}

/// All at once: finding free addresses takes as long for one as for many.
void CMatrixWnd::Brush(const QVector<QPoint> &places) {
    if (gesture == Gesture::Adding) {
        AddCells(places);
    } else if (gesture == Gesture::Removing) {
        QVector<int> cells;
        for (const QPoint &place : places) {
            if (const int cell = matrix.CellAt(place); cell >= 0) {
                cells.append(cell);
            }
        }
        // Cells are looked up before the first one goes, so no index is used after the layout has
        // changed.
        matrix.RemoveCells(cells);
        update();
    }
}

void CMatrixWnd::mousePressEvent(QMouseEvent *event) {
    if (event->button() == Qt::RightButton || previewCell) {
        return;
    }
    pressed = event->pos();
    band = {};
    const int cell = matrix.CellAt(PlaceAt(pressed));
    const bool toggles = event->modifiers().testFlag(Qt::ControlModifier);
    if (mode == Mode::AddRemove) {
        // The first place decides for the whole stroke: begun on an empty place it only adds,
        // begun on a fixture it only removes.
        gesture = cell < 0 ? Gesture::Adding : Gesture::Removing;
        brushed = PlaceAt(pressed);
        Brush({brushed});
    } else if (selection.contains(cell) && !toggles) {
        gesture = Gesture::Drag;
    } else {
        gesture = Gesture::Band;
        if (!toggles) {
            selection.clear();
        }
    }
    update();
}

void CMatrixWnd::mouseMoveEvent(QMouseEvent *event) {
    if (gesture == Gesture::Band) {
        // The former outline is included, or it would stay visible when the band shrinks.
        update(rubber | SpanBand(pressed, event->pos()));
        rubber = SpanBand(pressed, event->pos());
    } else if (gesture == Gesture::Drag) {
        const QPoint pixels = event->pos() - pressed;
        // Division drops the remainder towards zero: at zoom 3 a move of 20 pixels either way
        // counts as none, 21 as one place.
        const QPoint way(pixels.x() / kCellSizes[zoom], pixels.y() / kCellSizes[zoom]);  // a hand may tremble
        if (std::exchange(dragged, way) != way) {
            update();
        }
    } else {
        const QPoint place = PlaceAt(event->pos());
        // The exchange passes on the previous place and keeps the new one as the start of the next
        // stretch.
        Brush(StrokeTo(std::exchange(brushed, place), place));
    }
}

void CMatrixWnd::mouseReleaseEvent(QMouseEvent *event) {
    const Gesture ended = std::exchange(gesture, Gesture::None);
    if (ended == Gesture::Drag) {
        // The shift is reset as the cells move, otherwise PaintCells would add it to their new
        // places.
        matrix.MoveCells(selection, std::exchange(dragged, {}));
    } else if (ended == Gesture::Band) {
        SelectInBand(event->pos(), event->modifiers().testFlag(Qt::ControlModifier));
    }
    rubber = {};
    update();
    emit selChanged();
}

void CMatrixWnd::SelectInBand(const QPoint &released, bool toggles) {
    // Uniting two rectangles of one pixel makes the direction of the band irrelevant and lets a
    // plain click meet one place.
    band = PlacesIn(QRect(pressed, pressed) | QRect(released, released));
    // Without Ctrl at the press this is empty. With cells 1, 2, 3 selected, a Ctrl band over 3 and
    // 4 leaves 1, 2, 4: new cells are appended, and the earlier ones keep their order.
    const QSet<int> before(selection.begin(), selection.end());
    QSet<int> leaving;
    for (int cell = 0; cell < int(matrix.Cells().size()); ++cell) {
        if (!matrix.Cells()[size_t(cell)].isPlaced || !band.contains(matrix.Cells()[size_t(cell)].place)) {
            continue;
        }
        if (!before.contains(cell)) {
            selection.append(cell);
        } else if (toggles) {
            leaving.insert(cell);
        }
    }
    EraseIf(selection, [&leaving](int cell) { return leaving.contains(cell); });
}
