/*
 * Keeps rectangles of cells on the matrices and works out from the layout where they lie. The
 * rectangles are what is compared; sizes, offsets and view rectangles are derived, so an edit of
 * the parts needs UpdateGeometry before they are drawn, masked or saved. A shape of its own is
 * held twice, as its exact rectangles and as one area framing them on each matrix, and both must
 * change together. Pictures made for an earlier layout are redrawn cell by cell for the present
 * one.
 */
#include "grelmo/effects/matrix_selection.h"

#include <algorithm>
#include <cmath>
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

// Offset, position and view rectangle are left out, so a part stays the same when its matrix is
// moved.
bool IsSamePart(const CMatrixArea &a, const CMatrixArea &b) {
    return a.matrix == b.matrix && a.GetRect() == b.GetRect();
}

template <class Parts>
bool AreSameParts(const Parts &a, const Parts &b) {
    return std::equal(a.begin(), a.end(), b.begin(), b.end(), IsSamePart);
}

QPoint CellsBetween(QPointF from, QPointF to, const CellGeometry &cells) {
    return {cells.Columns(to.x() - from.x()), cells.Rows(to.y() - from.y())};
}

/// Matrices that lie far apart make an area that nobody could hold as a picture.
bool FitsPicture(const QSize &area) {
    return qint64(area.width()) * area.height() <= kMostPixels;
}

// Rounds, so that the digits a file cuts off don't cost a cell: 2.999 at pitch 1 is 3. The clamp
// comes first because converting a double beyond the range of int is undefined.
int CellAt(double distance, double pitch) {
    return pitch > 0 ? int(std::clamp(std::round(distance / pitch), -1e6, 1e6)) : 0;
}

// Edges are inclusive. The upper limit is the general one, not the matrix's own width, so a part
// may reach beyond a matrix that has shrunk.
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
    return std::equal(areaLists.begin(), areaLists.end(), other.areaLists.begin(), other.areaLists.end(),
                      AreSameParts<AreaParts>);
}

QImage LayoutChange::Carry(const QImage &picture) const {
    const auto isSamePlace = [](const CMatrixArea &a, const CMatrixArea &b) { return a.offset == b.offset; };
    // Both sides need UpdateGeometry first, as sizes are read by index. The offsets are compared
    // last, with one end only, which relies on the equal lengths that HasSameParts has
    // established.
    if (picture.isNull() || before.areaLists.empty() || now.areaLists.empty() || !FitsPicture(before.areaSizes[0]) ||
        !FitsPicture(now.areaSizes[0]) ||
        (before.areaSizes == now.areaSizes && before.HasSameParts(now) && cells.shift.isNull() &&
         std::equal(now.areaLists[0].begin(), now.areaLists[0].end(), before.areaLists[0].begin(), isSamePlace))) {
        return picture;
    }
    QImage &carried = carriedPictures[picture.cacheKey()];
    if (!carried.isNull()) {
        return carried;
    }
    // One pixel has to stand for one cell of the old area, so a picture of another size is
    // stretched first.
    const QImage old = picture.size() == before.areaSizes[0] ? picture : picture.scaled(before.areaSizes[0]);
    carried = QImage(now.areaSizes[0], kImageFormat);
    carried.fill(Qt::black);
    for (const CMatrixArea &part : now.areaLists[0]) {
        const auto was = std::find_if(before.areaLists[0].begin(), before.areaLists[0].end(),
                                      [&part](const CMatrixArea &other) { return other.matrix == part.matrix; });
        if (was == before.areaLists[0].end()) {
            continue;
        }
        const QPoint shift = part.matrix == cells.matrix ? cells.shift : QPoint();
        const QRect from = was->GetOffsetRect(), to = part.GetOffsetRect();
        for (int y = 0; y < to.height(); ++y) {
            // Looks back from the new cell to the old one. With 10 old rows and a shift of 2, row
            // 5 takes row 3, row 0 takes row 0 and row 13 takes row 9.
            const int row = from.top() + std::clamp(y - shift.y(), 0, from.height() - 1);
            const auto *source = reinterpret_cast<const QRgb *>(old.constScanLine(row)) + from.left();
            auto *target = reinterpret_cast<QRgb *>(carried.scanLine(to.top() + y)) + to.left();
            for (int x = 0; x < to.width(); ++x) {
                target[x] = source[std::clamp(x - shift.x(), 0, from.width() - 1)];
            }
        }
    }
    return carried;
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
    return shape == other.shape && HasSameParts(other) &&
           (!IsShapeSelection() || AreSameParts(shapeParts, other.shapeParts));
}

// For an own shape these are its exact rectangles, so a gap within their frame counts as free in
// Overlaps and Covers. Until it has some, the areas stand in.
std::vector<CMatrixArea> CMatrixSelection::Parts() const {
    if (IsShapeSelection() && !shapeParts.empty()) {
        return shapeParts;
    }
    std::vector<CMatrixArea> all;
    for (const AreaParts &parts : areaLists) {
        all.insert(all.end(), parts.begin(), parts.end());
    }
    return all;
}

bool CMatrixSelection::Overlaps(const CMatrixSelection &other) const {
    const std::vector<CMatrixArea> own = Parts(), others = other.Parts();
    return std::find_first_of(own.begin(), own.end(), others.begin(), others.end(),
                              [](const CMatrixArea &a, const CMatrixArea &b) {
                                  return a.matrix == b.matrix && a.GetRect().intersects(b.GetRect());
                              }) != own.end();
}

bool CMatrixSelection::Covers(const CMatrixSelection &other) const {
    const std::vector<CMatrixArea> own = Parts(), others = other.Parts();
    // One rectangle has to hold the whole of theirs: columns 0 to 3 and 4 to 7 together don't
    // cover 2 to 5. An empty selection is covered by any other.
    return std::all_of(others.begin(), others.end(), [&own](const CMatrixArea &theirs) {
        return std::any_of(own.begin(), own.end(), [&theirs](const CMatrixArea &part) {
            return part.matrix == theirs.matrix && part.GetRect().contains(theirs.GetRect());
        });
    });
}

// Applies a change to the shape's rectangles and the areas alike, then drops emptied areas. The
// derived lists may not match by index until UpdateGeometry.
template <class Act>
void CMatrixSelection::ForEachList(Act act) {
    act(shapeParts);
    std::for_each(areaLists.begin(), areaLists.end(), act);
    EraseIf(areaLists, [](const AreaParts &parts) { return parts.empty(); });
}

void CMatrixSelection::UpdateGeometry(const CMatrixLayout &layout) {
    ForEachList([&layout](std::vector<CMatrixArea> &parts) {
        EraseIf(parts,
                [&](const CMatrixArea &part) { return !layout.matrices.IsValid(part.matrix) || !IsSound(part); });
    });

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
        // Needs the finished bounds, since each offset is measured from their corner.
        for (CMatrixArea &part : parts) {
            const QPoint offset = CellsBetween(bounds.topLeft(), part.viewRect.topLeft(), layout.cells);
            part.globalPosition = CellsBetween(origin, part.viewRect.topLeft(), layout.cells);
            // A part alone in its area gets its place among all matrices instead, which ShapeMask
            // has to allow for.
            part.offset = parts.size() > 1 ? offset : part.globalPosition;
            // Parts of 10 by 4 at (0, 0) and 6 by 8 at (12, 0) make an area of 18 by 8.
            size = size.expandedTo(part.GetRect().size() + QSize(offset.x(), offset.y()));
        }
        areaSizes.push_back(size);
        areaRects.push_back(bounds);
        if (parts.size() > 1) {
            TraceArea(areaSizes.size(), parts, size);
        }
    }
    for (CMatrixArea &part : shapeParts) {
        part.UpdateViewRect(layout);
    }
}

void CMatrixSelection::ConvertToShape(const CMatrixLayout &layout) {
    // Has to be taken before the shape changes: once it is kOwnShape, Parts would return
    // rectangles left from an earlier one.
    shapeParts = Parts();
    shape = kOwnShape;
    FrameShape();
    UpdateGeometry(layout);
}

void CMatrixSelection::FrameShape() {
    std::map<int, QRect> bounds;  // by matrix
    for (const CMatrixArea &part : shapeParts) {
        // A new entry starts as a null rectangle, which uniting ignores. Columns 0 to 3 and 8 to 9
        // of one matrix are framed as 0 to 9.
        bounds[part.matrix] |= part.GetRect();
    }
    areaLists.assign(1, {});
    for (const auto &[matrix, rect] : bounds) {
        areaLists.front().emplace_back(matrix, rect);
    }
}

void CMatrixSelection::ForgetMatrix(int index, const CMatrixLayout &layout) {
    // Numbers are shifted first, as UpdateGeometry checks them against a layout that has already
    // lost the matrix.
    RemoveParts(index);
    UpdateGeometry(layout);
}

void CMatrixSelection::RemoveParts(int matrix) {
    ForEachList([matrix](std::vector<CMatrixArea> &parts) {
        // Erased before the renumbering, or the parts of the next matrix would take this number
        // and go too. Without matrix 1, parts on 0, 1 and 2 become parts on 0 and 1.
        EraseIf(parts, [matrix](const CMatrixArea &part) { return part.matrix == matrix; });
        for (CMatrixArea &part : parts) {
            part.matrix -= part.matrix > matrix ? 1 : 0;
        }
    });
}

void CMatrixSelection::Follow(const CellChange &change) {
    // What lies beyond a matrix that has shrunk is there again when it grows.
    const QRect room(0, 0, kLongestSide, kLongestSide);
    ForEachList([&](std::vector<CMatrixArea> &parts) {
        for (CMatrixArea &part : parts) {
            if (part.matrix == change.matrix) {
                const bool isAll = part.GetRect() == change.before;
                // Only shifted parts are cut to the room. A shift of -2 turns columns 0 to 3 into
                // 0 and 1, and leaves nothing of a part on 0 and 1.
                part.SetRect(isAll ? change.now : part.GetRect().translated(change.shift) & room);
            }
        }
        EraseIf(parts, [](const CMatrixArea &part) { return part.GetRect().isEmpty(); });
    });
    // The frames were followed like parts: one that filled its matrix now fills it again, though
    // the rectangles inside may not. They are made anew from the rectangles.
    if (IsShapeSelection() && !shapeParts.empty()) {
        FrameShape();
    }
}

QImage CMatrixSelection::ShapeMask(const CShapes &shapes) const {
    if (!IsShapeSelection()) {
        return shapes.Mask(shape);
    }
    if (shapeParts.empty() || areaSizes.empty() || !FitsPicture(areaSizes[0])) {
        return {};
    }
    QImage mask(areaSizes[0], kImageFormat);
    mask.fill(0);
    QPainter painter(&mask);
    const AreaParts &area = areaLists.front();
    for (const CMatrixArea &seen : shapeParts) {
        for (const CMatrixArea &part : area) {
            if (part.matrix == seen.matrix) {
                // The offset of a lone part is its place among all matrices, while the mask begins
                // at the part itself.
                const QPoint place = area.size() > 1 ? part.offset : QPoint();
                // Moves the rectangle from cells of the matrix to pixels of the area: one from
                // column 6, in a part that starts at 4 with offset 10, is painted from 12.
                painter.fillRect(seen.GetRect().translated(place - part.GetRect().topLeft()), Qt::white);
            }
        }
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
    // FindShapeParts compares with view rectangles and area bounds, so they have to exist by now.
    UpdateGeometry(file.Layout());

    shapeParts.clear();
    if (IsShapeSelection() && !areaLists.empty()) {
        std::vector<QRectF> rects;
        file.ForEachIn("VNShapeRects", "VNShapeRect", [&] {
            const QVector<int> rect = ReadArea(file);
            const double scale = kShapeScale;
            if (!rect.isEmpty()) {
                rects.emplace_back(rect[0] / scale, rect[1] / scale, rect[2] / scale, rect[3] / scale);
            }
        });
        FindShapeParts(rects, file.Layout());
    }
}

/// A file holds them in view units. They begin where the area does.
void CMatrixSelection::FindShapeParts(const std::vector<QRectF> &rects, const CMatrixLayout &layout) {
    QRectF bounds;
    for (const QRectF &rect : rects) {
        bounds |= rect;
    }
    // Pitch leads from one cell to the next, gap included. At pitch 1 and size 0.8, three cells
    // are 2.8 wide: 2.8 less 0.8 makes 2 steps, plus 1.
    const QVector3D pitch = layout.cells.Pitch(), size = layout.cells.size;
    for (const QRectF &rect : rects) {
        for (const CMatrixArea &part : areaLists.front()) {
            // Only the place within the whole shape counts; it is laid on the area's corner and
            // then measured from the part.
            const QPointF place =
                rect.topLeft() - bounds.topLeft() + areaRects.front().topLeft() - part.viewRect.topLeft();
            // A rectangle ends with its last cell, without the gap behind it.
            const QRect cells(
                QPoint(CellAt(place.x(), pitch.x()), CellAt(place.y(), pitch.y())),
                QSize(CellAt(rect.width() - size.x(), pitch.x()) + 1, CellAt(rect.height() - size.y(), pitch.y()) + 1));
            // A rectangle across several matrices leaves a piece on each, in cells of that matrix.
            const QRect seen = cells.translated(part.left, part.top) & part.GetRect();
            if (!seen.isEmpty()) {
                shapeParts.emplace_back(part.matrix, seen).UpdateViewRect(layout);
            }
        }
    }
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
        const ElementRef list = file.AddList(element, "VNShapeRects", int(shapeParts.size()));
        for (const CMatrixArea &part : shapeParts) {
            const QRectF &rect = part.viewRect;
            file.AddElement(list, "VNShapeRect");
            // Comes from the view rectangles, so the geometry has to be up to date. 1.25 is
            // written as 1250.
            file.WriteIntList("VNArea",
                              {TruncateScaled(rect.x(), kShapeScale), TruncateScaled(rect.y(), kShapeScale),
                               TruncateScaled(rect.width(), kShapeScale), TruncateScaled(rect.height(), kShapeScale)});
        }
    }
    file.GoTo(element);
}
