#include "grelmo/effects/matrix_selection.h"

#include <algorithm>
#include <map>

#include "common/base/erase_if.h"
#include "grelmo/effects/effect.h"
#include "grelmo/project/access.h"
#include "grelmo/project/file/project_xml.h"
#include "grelmo/project/layout/matrix_layout.h"
#include "grelmo/project/layout/shapes.h"
#include "grelmo/project/mapper.h"
#include "grelmo/project/trace.h"

namespace {

constexpr int kShapeScale = 1000;  // files hold thousandths of a view unit
/// View units by which an edge may pass another and still count as within: sums of floats differ in their last bits.
constexpr double kEdgeTolerance = 1e-4;

bool IsSameNumber(double a, double b) {
    return std::abs(a - b) * 1e12 <= std::min(std::abs(a), std::abs(b));
}

bool IsSameRect(const QRectF &a, const QRectF &b) {
    return IsSameNumber(a.x(), b.x()) && IsSameNumber(a.y(), b.y()) && IsSameNumber(a.width(), b.width()) &&
           IsSameNumber(a.height(), b.height());
}

QRectF Grown(const QRectF &rect, double by) {
    return rect.adjusted(-by, -by, by, by);
}

QPoint CellsBetween(QPointF from, QPointF to, const CellGeometry &cells) {
    return {cells.Columns(to.x() - from.x()), cells.Rows(to.y() - from.y())};
}

bool IsSound(const CMatrixArea &part) {
    return part.left >= 0 && part.left <= part.right && part.right < kLongestSide && part.top >= 0 &&
           part.top <= part.bottom && part.bottom < kLongestSide;
}

void TraceArea(size_t number, const AreaParts &parts, QSize size) {
    qCDebug(MapperTrace) << "\n--- Multi Area #" << number << "---\n";
    qCDebug(MapperTrace) << "- Global Size :" << size.width() << "," << size.height();
    for (size_t n = 1; n <= parts.size(); ++n) {
        const CMatrixArea &part = parts[n - 1];
        qCDebug(MapperTrace) << "- Offset     #" << n << ":" << part.offset.x() << "," << part.offset.y();
        qCDebug(MapperTrace) << "- Global Pos #" << n << ":" << part.globalPosition.x() << ","
                             << part.globalPosition.y();
        qCDebug(MapperTrace) << "- Sub Size   #" << n << ":" << part.GetRect().width() << ","
                             << part.GetRect().height();
    }
}

/// The four numbers of "VNArea"; empty when it has more or fewer.
QVector<int> ReadArea(const CVNFile &file) {
    QVector<int> numbers;
    file.ReadIntList("VNArea", numbers);
    return numbers.size() == 4 ? numbers : QVector<int>();
}

}  // namespace

bool SelectionAreas::HasSameParts(const SelectionAreas &other) const {
    const auto isSame = [](const CMatrixArea &a, const CMatrixArea &b) {
        return a.matrix == b.matrix && a.GetRect() == b.GetRect();
    };
    return std::equal(areaLists.begin(), areaLists.end(), other.areaLists.begin(), other.areaLists.end(),
                      [isSame](const AreaParts &a, const AreaParts &b) {
                          return std::equal(a.begin(), a.end(), b.begin(), b.end(), isSame);
                      });
}

CMatrixSelection::CMatrixSelection(const QString &name, int newShape)
    : name(name), color(GetMapper().state.newSelection) {
    shape = newShape;
    triggers.Init(false, true, true, true);
}

bool CMatrixSelection::UsesMatrix(int index) const {
    return std::any_of(areaLists.begin(), areaLists.end(), [index](const AreaParts &parts) {
        return std::any_of(parts.begin(), parts.end(),
                           [index](const CMatrixArea &part) { return part.matrix == index; });
    });
}

bool CMatrixSelection::IsSame(const CMatrixSelection &other) const {
    return shape == other.shape &&
           std::equal(areaRects.begin(), areaRects.end(), other.areaRects.begin(), other.areaRects.end(), IsSameRect);
}

bool CMatrixSelection::Overlaps(const CMatrixSelection &other) const {
    return std::find_first_of(areaRects.begin(), areaRects.end(), other.areaRects.begin(), other.areaRects.end(),
                              [](const QRectF &own, const QRectF &theirs) {
                                  return Grown(own, -kEdgeTolerance).intersects(theirs);
                              }) != areaRects.end();
}

bool CMatrixSelection::Covers(const CMatrixSelection &other) const {
    return std::all_of(other.areaRects.begin(), other.areaRects.end(), [this](const QRectF &theirs) {
        return std::any_of(areaRects.begin(), areaRects.end(),
                           [&theirs](const QRectF &own) { return Grown(own, kEdgeTolerance).contains(theirs); });
    });
}

void CMatrixSelection::UpdateGeometry(const CMatrixLayout &layout) {
    for (AreaParts &parts : areaLists) {
        EraseIf(parts,
                [&](const CMatrixArea &part) { return !layout.matrices.IsValid(part.matrix) || !IsSound(part); });
    }
    EraseIf(areaLists, [](const AreaParts &parts) { return parts.empty(); });

    areaSizes.clear();
    areaRects.clear();
    const QPointF origin = layout.Origin();
    for (AreaParts &parts : areaLists) {
        QRectF bounds;
        for (CMatrixArea &part : parts) {
            part.UpdateViewRect(layout);
            bounds |= part.viewRect;
        }
        QSize size(0, 0);
        for (CMatrixArea &part : parts) {
            const QPoint offset = CellsBetween(bounds.topLeft(), part.viewRect.topLeft(), layout.cells);
            part.globalPosition = CellsBetween(origin, part.viewRect.topLeft(), layout.cells);
            part.offset = parts.size() > 1 ? offset : part.globalPosition;
            size = size.expandedTo(part.GetRect().size() + QSize(offset.x(), offset.y()));
        }
        areaSizes.push_back(size);
        areaRects.push_back(bounds);
        if (parts.size() > 1) {
            TraceArea(areaSizes.size(), parts, size);
        }
    }
    MoveShapeRects(layout);
}

void CMatrixSelection::MoveShapeRects(const CMatrixLayout &layout) {
    if (!IsShapeSelection() || shapeCells.empty() || areaRects.empty()) {
        return;
    }
    const CellGeometry &cells = layout.cells;
    const double pitchX = cells.Pitch().x(), pitchY = cells.Pitch().y();
    const QPointF corner = areaRects.front().topLeft();
    shapeRects.clear();
    for (const QRect &rect : shapeCells) {
        shapeRects.emplace_back(corner.x() + pitchX * rect.x(), corner.y() + pitchY * rect.y(),
                                pitchX * (rect.width() - 1) + cells.size.x(),
                                pitchY * (rect.height() - 1) + cells.size.y());
    }
}

void CMatrixSelection::ConvertToShape(const CMatrixLayout &layout) {
    UpdateGeometry(layout);
    shape = kOwnShape;
    shapeRects = areaRects;
    shapeCells.clear();

    std::map<int, QRect> bounds;  // by matrix
    for (const AreaParts &parts : areaLists) {
        for (const CMatrixArea &part : parts) {
            bounds[part.matrix] |= part.GetRect();
        }
    }
    areaLists.assign(1, {});
    for (const auto &[matrix, rect] : bounds) {
        areaLists.front().emplace_back(matrix, rect.left(), rect.right(), rect.top(), rect.bottom());
    }
    UpdateGeometry(layout);
    UpdateShapeCells(layout);
}

void CMatrixSelection::ForgetMatrix(int index, const CMatrixLayout &layout) {
    for (AreaParts &parts : areaLists) {
        EraseIf(parts, [index](const CMatrixArea &part) { return part.matrix == index; });
        for (CMatrixArea &part : parts) {
            part.matrix -= part.matrix > index ? 1 : 0;
        }
    }
    if (!IsShapeSelection()) {
        UpdateGeometry(layout);
        return;
    }
    // Of a drawn shape that stays in its place what lies on the other matrices.
    const std::vector<QRectF> drawn = std::exchange(shapeRects, {});
    shapeCells.clear();
    UpdateGeometry(layout);
    for (const QRectF &rect : drawn) {
        if (const QRectF left = areaRects.empty() ? QRectF() : rect & areaRects.front(); !left.isEmpty()) {
            shapeRects.push_back(left);
        }
    }
    UpdateShapeCells(layout);
}

void CMatrixSelection::UpdateShapeCells(const CMatrixLayout &layout) {
    QRectF bounds;
    for (const QRectF &rect : shapeRects) {
        bounds |= rect;
    }
    const CellGeometry &cells = layout.cells;
    shapeCells.clear();
    for (const QRectF &rect : shapeRects) {
        // A rectangle ends with its last cell, without the gap behind it.
        const QSize size(cells.Columns(rect.width() - cells.size.x()) + 1,
                         cells.Rows(rect.height() - cells.size.y()) + 1);
        shapeCells.emplace_back(CellsBetween(bounds.topLeft(), rect.topLeft(), cells), size);
    }
}

QImage CMatrixSelection::ShapeMask(const CShapes &shapes) const {
    if (!IsShapeSelection()) {
        return shapes.Mask(shape);
    }
    if (shapeCells.empty() || areaSizes.empty() || qint64(areaSizes[0].width()) * areaSizes[0].height() > kMostPixels) {
        return {};
    }
    QImage mask(areaSizes[0], kImageFormat);
    mask.fill(0);
    QPainter painter(&mask);
    for (const QRect &cells : shapeCells) {
        painter.fillRect(cells & mask.rect(), Qt::white);
    }
    return mask;
}

void CMatrixSelection::Load(CProjectXml &file) {
    areaLists.clear();
    file.ForEachIn("VNMatrixRects", "VNMatrixRect", [&] {
        AreaParts &parts = areaLists.emplace_back();
        file.ForEachIn("VNMatrixAreas", "VNMatrixArea", [&] {
            const QVector<int> edges = ReadArea(file);
            parts.emplace_back(0, edges.value(0), edges.value(1), edges.value(2), edges.value(3));
            file.ReadInt("VNMatrix", parts.back().matrix);
        });
    });
    UpdateGeometry(file.Layout());

    shapeRects.clear();
    if (IsShapeSelection()) {
        file.ForEachIn("VNShapeRects", "VNShapeRect", [&] {
            const QVector<int> rect = ReadArea(file);
            const double scale = kShapeScale;
            if (!rect.isEmpty()) {
                shapeRects.emplace_back(rect[0] / scale, rect[1] / scale, rect[2] / scale, rect[3] / scale);
            }
        });
    }
    UpdateShapeCells(file.Layout());
}

void CMatrixSelection::Save(CProjectXml &file) const {
    const ElementRef element = file.CurrentElement();
    const ElementRef areas = file.AddList(element, "VNMatrixRects", int(areaLists.size()));
    for (const AreaParts &parts : areaLists) {
        const ElementRef list =
            file.AddList(file.AddElement(areas, "VNMatrixRect"), "VNMatrixAreas", int(parts.size()));
        for (const CMatrixArea &part : parts) {
            file.AddElement(list, "VNMatrixArea");
            file.WriteInt("VNMatrix", part.matrix);
            file.WriteIntList("VNArea", {part.left, part.right, part.top, part.bottom});
        }
    }
    if (IsShapeSelection()) {
        const ElementRef list = file.AddList(element, "VNShapeRects", int(shapeRects.size()));
        for (const QRectF &rect : shapeRects) {
            file.AddElement(list, "VNShapeRect");
            file.WriteIntList("VNArea",
                              {TruncateScaled(rect.x(), kShapeScale), TruncateScaled(rect.y(), kShapeScale),
                               TruncateScaled(rect.width(), kShapeScale), TruncateScaled(rect.height(), kShapeScale)});
        }
    }
    file.GoTo(element);
}
