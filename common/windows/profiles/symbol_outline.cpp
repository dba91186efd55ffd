#include "common/windows/profiles/symbol_outline.h"

namespace {

QPointF Turn(const QPointF &beam, int rotation) {
    switch (rotation) {
        case 90:
            return {beam.y(), -beam.x()};
        case 180:
            return -beam;
        case 270:
            return {-beam.y(), beam.x()};
        default:
            return beam;
    }
}

}  // namespace

QPainterPath GetCellPath(int shape, qreal edge) {
    const qreal near = edge / 3, far = 2 * edge / 3;
    QPainterPath path;
    if (shape == kEllipseShape) {
        path.addEllipse(0, 0, edge, edge);
    } else if (shape == kOctagonShape) {
        path.addPolygon(QVector<QPointF>{
            {0, near}, {near, 0}, {far, 0}, {edge, near}, {edge, far}, {far, edge}, {near, edge}, {0, far}});
    } else if (shape == kTriangleShape) {
        path.addPolygon(QVector<QPointF>{{0, edge}, {edge / 2, 0}, {edge, edge}});
    } else {
        path.addRect(0, 0, edge, edge);
    }
    path.closeSubpath();
    return path;
}

CSymbolOutline::CSymbolOutline(const std::vector<QPointF> &beams, int rotation) {
    if (beams.size() < 2) {
        corners.emplace_back();
    } else {
        for (const QPointF &beam : beams) {
            const QPointF corner = Turn(beam, rotation) * kSymbolCell;
            corners.emplace_back(int(corner.x()), int(corner.y()));
        }
    }
    for (int cell = 0; cell < CellCount(); ++cell) {
        bounds |= CellRect(cell);
    }
}
