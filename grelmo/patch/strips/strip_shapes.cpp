/*
 * Computes centres along a figure and hands them to the cells of the selected strips in turn.
 * Begin adds and selects strips when none are selected, then records their place and applies the
 * figure. Later calls of Apply work from that place and from the patch's current zoom and size.
 * TakePlace has to run before Apply, else the figure would be laid out from the top left corner of
 * the matrix.
 */
#include "grelmo/patch/strips/strip_shapes.h"

#include <QtCore/QtMath>

namespace {

constexpr int kWhole = 100;  // percent
constexpr int kCellsPerGridPoint = 3, kGridBorder = 10;

std::vector<QPointF> PointsAround(QPolygonF corners, int count) {
    // The repeated corner closes the outline. Dividing by `count` keeps the last point one step
    // short of the first: 8 points on a way of 400 lie 50 apart, the last at 350.
    corners << corners.first();
    return PointsAlong(corners, count, LengthOf(corners) / count);
}

}  // namespace

void CStripShapes::TakePlace() {
    QRect bounds;
    for (const CStrip *strip : patch.Selected()) {
        for (const QPoint &corner : strip->cells) {
            bounds |= QRect(corner, QSize(patch.CellSize(), patch.CellSize()));
        }
    }
    place = {QPointF(bounds.topLeft()) / patch.CellSize(), QSizeF(bounds.size()) / patch.CellSize()};
}

bool CStripShapes::Begin(const StripShape &shape, int cellCount) {
    if (patch.Selected().empty()) {
        if (shape.kind == StripShape::Grid ? !AddGridStrips(shape) : !patch.HasRoomFor(cellCount)) {
            return false;
        }
        if (shape.kind != StripShape::Grid) {
            patch.AddDefaultStrip(cellCount).SelectAllCells();
        }
    }
    TakePlace();
    Apply(shape);
    return true;
}

bool CStripShapes::AddGridStrips(const StripShape &shape) {
    const QPoint corner = patch.FindFreeSpot();
    // Strips gather here first, so the patch is unchanged when addresses run out.
    std::vector<CStrip> added;
    int channel = patch.NextFreeAddress(1);
    // Rounds up to the beginning of a universe: with 512 channels each, 600 becomes 1024, while
    // 512 stays.
    channel += (kUniverseChannels - channel % kUniverseChannels) % kUniverseChannels;
    for (int left = shape.columns * shape.rows; left > 0; left -= added.back().Count()) {
        // A fixture with several beams can't be cut: 25 points with 10 beams take 3 strips, and
        // `left` ends at -5.
        const int count = patch.Beams() > 1 ? patch.Beams() : std::min(left, patch.MostCells());
        channel = patch.FitAt(channel, patch.MostCells());
        if (channel >= kAllChannels) {
            return false;
        }
        added.emplace_back(channel, patch.CellSize(), corner, count).SelectAllCells();
        channel += patch.ChannelsOf(count);
    }
    patch.EnsureSize({corner.x() / patch.CellSize() + kCellsPerGridPoint * shape.columns + kGridBorder,
                      corner.y() / patch.CellSize() + kCellsPerGridPoint * shape.rows + kGridBorder});
    patch.strips.insert(patch.strips.end(), added.begin(), added.end());
    return true;
}

std::vector<QPointF> CStripShapes::GridCentres(const StripShape &shape) const {
    const auto spacing = [](int percent, int extent, int count) {
        // 30 percent of 1000 pixels over 5 columns make 4 gaps of 75. A single column has no gap
        // to divide by.
        return count > 1 ? double(percent) * extent / (kWhole * (count - 1)) : 0;
    };
    const double across = spacing(shape.across, patch.Area().width(), shape.columns);
    const double down = spacing(shape.down, patch.Area().height(), shape.rows);
    const QPoint first = (place.topLeft() * patch.CellSize()).toPoint() + QPoint(1, 1) * (patch.CellSize() / 2);
    Wiring wiring;
    wiring.columns = shape.columns;
    wiring.rows = shape.rows;
    wiring.channels = 1;
    wiring.xyWay = shape.way;
    std::vector<QPointF> centres;
    for (const WiredFixture &point : WireFixtures(wiring)) {
        centres.push_back(first + QPointF(point.x * across, point.y * down));
    }
    return centres;
}

std::vector<QPointF> CStripShapes::CentresOf(const StripShape &shape, int count) const {
    const QSize area = patch.Area();
    const QPointF centre = place.center() * patch.CellSize();
    const int shorter = std::min(area.width(), area.height());
    if (shape.kind == StripShape::Grid) {
        return GridCentres(shape);
    }
    if (shape.kind == StripShape::Rectangle) {
        QRectF frame(0, 0, shape.across * area.width() / kWhole, shape.down * area.height() / kWhole);
        frame.moveCenter(centre);
        return PointsAround({{frame.topLeft(), frame.topRight(), frame.bottomRight(), frame.bottomLeft()}}, count);
    }
    if (shape.kind == StripShape::Triangle) {
        // The top corner lies half * sqrt(3) above the base, which is the height of a triangle
        // with equal sides.
        const double side = shape.across * shorter / kWhole, half = side / 2;
        return PointsAround({{centre + QPointF(-half, half), centre + QPointF(0, half - half * std::sqrt(3.0)),
                              centre + QPointF(half, half)}},
                            count);
    }
    const int radius = shape.across * (shorter / 2) / kWhole;
    std::vector<QPointF> centres;
    for (int i = 0; i < count; ++i) {
        // Starts at the right and goes clockwise, as y grows downward: 4 cells lie right, below,
        // left and above.
        const double angle = 2 * M_PI * i / count;
        centres.push_back(centre + QPointF(std::cos(angle), std::sin(angle)) * radius);
    }
    return centres;
}

void CStripShapes::Apply(const StripShape &shape) {
    const std::vector<CStrip *> selected = patch.Selected();
    int count = 0;
    for (const CStrip *strip : selected) {
        count += strip->Count();
    }
    if (count == 0) {
        return;
    }
    const std::vector<QPointF> centres = CentresOf(shape, count);
    auto next = centres.begin();
    for (CStrip *strip : selected) {
        // `next` runs on from strip to strip. It can end early when the last fixture of a grid has
        // cells to spare; those aren't placed.
        for (int cell = 0; cell < strip->Count() && next != centres.end(); ++cell) {
            strip->SetCentre(cell, next++->toPoint());
        }
        strip->KeepInside(patch.Area());
    }
}
