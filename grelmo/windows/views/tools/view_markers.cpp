/*
 * Supplies guide lines in the plane and converts them to pixels for drawing and snapping. All
 * computes the centre lines from the present layout and appends the stored borders. Drawing and
 * snapping both use that list and OnScreen, so the mouse snaps to the lines where they are seen,
 * whatever the camera does.
 */
#include "grelmo/windows/views/tools/view_markers.h"

#include <QPainter>

#include "grelmo/project/access.h"
#include "grelmo/project/project.h"
#include "grelmo/windows/views/view_camera.h"

namespace {

constexpr QRgb kCentreColor = qRgb(0, 160, 230), kBorderColor = qRgb(0, 230, 160);
constexpr int kSnapPixels = 14;

QLineF Upright(const QRectF &matrix, double x) {
    return {x, matrix.top(), x, matrix.bottom()};
}

QLineF Lying(const QRectF &matrix, double y) {
    return {matrix.left(), y, matrix.right(), y};
}

void Snap(int &coordinate, int line) {
    if (std::abs(coordinate - line) <= kSnapPixels) {
        // With a line at 100, coordinates from 86 to 100 become 99, and those from 101 to 114
        // become 101. A point on the line itself goes to the lower side.
        coordinate = coordinate > line ? line + 1 : line - 1;
    }
}

}  // namespace

void CViewMarkers::AddMarkers(const CMatrixSelection &selection) {
    const CMatrixLayout &layout = GetProject()->Layout();
    for (const AreaParts &parts : selection.areaLists) {
        for (const CMatrixArea &part : parts) {
            // Parts whose matrix can't be found are passed over.
            if (const CMatrix *matrix = layout.matrices.At(part.matrix)) {
                const QRectF whole = PlaneRectOf(*matrix, layout.cells), &area = part.viewRect;
                // Each line runs across the whole matrix, not just along the area. Plain
                // coordinates are stored, without the matrix; adding an area twice stores its
                // lines twice.
                borders.insert(borders.end(), {{Lying(whole, area.top()), Qt::Horizontal, kBorderColor},
                                               {Lying(whole, area.bottom()), Qt::Horizontal, kBorderColor},
                                               {Upright(whole, area.left()), Qt::Vertical, kBorderColor},
                                               {Upright(whole, area.right()), Qt::Vertical, kBorderColor}});
            }
        }
    }
}

std::vector<CViewMarkers::Marker> CViewMarkers::All() const {
    const CMatrixLayout &layout = GetProject()->Layout();
    std::vector<Marker> all;
    // Centre lines are made afresh at each call, so they follow a matrix that moves.
    for (const auto &matrix : layout.matrices) {
        const QRectF whole = PlaneRectOf(*matrix, layout.cells);
        all.push_back({Upright(whole, whole.center().x()), Qt::Vertical, kCentreColor});
        all.push_back({Lying(whole, whole.center().y()), Qt::Horizontal, kCentreColor});
    }
    all.insert(all.end(), borders.begin(), borders.end());
    return all;
}

QLine CViewMarkers::OnScreen(const Marker &marker) const {
    // Both ends of an upright line get the same x, and both ends of a lying one the same y, so
    // SnapToMarkers needs to look at one end only.
    return QLineF(camera.PlaneToScreen(marker.line.p1()), camera.PlaneToScreen(marker.line.p2())).toLine();
}

QPoint CViewMarkers::SnapToMarkers(QPoint point) const {
    // A point that has snapped is tested against the remaining lines too. With upright lines at
    // 100 and then 110, x = 105 becomes 101 and then 109: the later line wins.
    for (const Marker &marker : All()) {
        if (marker.orientation == Qt::Vertical) {
            Snap(point.rx(), OnScreen(marker).x1());
        } else {
            Snap(point.ry(), OnScreen(marker).y1());
        }
    }
    return point;
}

void CViewMarkers::DrawMarkers(QPainter &painter) const {
    for (const Marker &marker : All()) {
        painter.setPen(QPen(QColor(marker.color), 1, Qt::DashLine));
        painter.drawLine(OnScreen(marker));
    }
}
