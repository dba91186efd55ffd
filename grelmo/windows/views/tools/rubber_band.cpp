/*
 * Turns a dragged rectangle into the cells beneath it, marks them, and makes them the current
 * selection at the end. Begin stores the start and the areas to keep; each MoveTo builds the
 * selection anew from these and the present band, then repaints the marks. Until End, the result
 * stays in `drawn`, and the project's work selection is merely read.
 */
#include "grelmo/windows/views/tools/rubber_band.h"

#include <QPainter>
#include <cmath>

#include "grelmo/project/access.h"
#include "grelmo/project/project.h"
#include "grelmo/widgets/skin_manager.h"
#include "grelmo/windows/selections/selection_commands.h"

namespace {

/// The first and the last of a row of cells that reach into the range; the first lies behind the last for none.
std::pair<int, int> CellsWithin(double from, double to, double size, double pitch, int count) {
    // Cell i reaches from i * pitch to i * pitch + size, and touching an edge doesn't count. With
    // size 8 and pitch 10, a range from 18 to 35 gives cells 2 to 3. A range within the gap from
    // 18 to 20 gives 2 and 1, thus none. Clamping before the cast keeps far-off values within int.
    return {int(std::clamp(std::floor((from - size) / pitch) + 1, 0.0, double(count))),
            int(std::clamp(std::ceil(to / pitch) - 1, -1.0, count - 1.0))};
}

AreaParts PartsUnder(const QRectF &band, const CMatrixLayout &layout) {
    const QVector3D size = layout.cells.size, pitch = layout.cells.Pitch();
    AreaParts parts;
    // A press without a move has an empty band and finds no cells.
    for (int i = 0; i < layout.matrices.Count() && !band.isEmpty(); ++i) {
        const CMatrix &matrix = *layout.matrices.At(i);
        // Moves the band so that the matrix's upper left corner is the origin, as CellsWithin
        // expects.
        const QRectF rect = band.translated(-PlaneRectOf(matrix, layout.cells).topLeft());
        const auto [left, right] = CellsWithin(rect.left(), rect.right(), size.x(), pitch.x(), matrix.Size().width());
        const auto [top, bottom] = CellsWithin(rect.top(), rect.bottom(), size.y(), pitch.y(), matrix.Size().height());
        if (left <= right && top <= bottom) {
            parts.emplace_back(i, left, right, top, bottom);
        }
    }
    return parts;
}

}  // namespace

void CRubberBand::Begin(const QPointF &point, bool adds) {
    CCurrentChoices &choices = GetProject()->choices;
    earlier = adds ? choices.WorkSelection().areaLists : std::vector<AreaParts>();
    drawn.shape = choices.GetSelectionShape();
    start = point;
    // Clears old marks and shows the kept areas even before the mouse moves.
    MoveTo(point, false);
}

void CRubberBand::MoveTo(const QPointF &point, bool keepsShapeAspect) {
    const CProject &project = *GetProject();
    band = QRectF(start, point).normalized();
    if (const QSize shape = project.shapes.At(drawn.shape).size(); keepsShapeAspect && !shape.isEmpty()) {
        // The height follows the width: a shape of 40 by 20 makes a band 100 wide 50 high.
        band.setHeight(band.width() * shape.height() / shape.width());
    }
    // Starts from the kept areas each time, or every move would add another area.
    drawn.areaLists = earlier;
    drawn.areaLists.push_back(PartsUnder(band, project.Layout()));
    // Needs the complete lists, and must come before MarkCells, which reads the area sizes.
    drawn.UpdateGeometry(project.Layout());
    MarkCells();
}

void CRubberBand::MarkCells() {
    CProject &project = *GetProject();
    MatrixImages &marks = project.frames.highlightImages;
    // All images are wiped, since a shrinking band may have left a matrix.
    for (QImage &image : marks) {
        image.fill(Qt::transparent);
    }
    const QImage mask = drawn.ShapeMask(project.shapes);
    for (size_t area = 0; area < drawn.areaLists.size(); ++area) {
        QImage mark(drawn.areaSizes[area], QImage::Format_ARGB32_Premultiplied);
        mark.fill(CSkinManager::Color(SkinColor::Queued));
        if (!mask.isNull()) {
            QPainter painter(&mark);
            // Keeps the colour just where the mask is opaque. Without a mask the whole rectangle
            // stays marked.
            painter.setCompositionMode(QPainter::CompositionMode_DestinationIn);
            painter.drawImage(mark.rect(), mask);
        }
        const AreaParts &parts = drawn.areaLists[area];
        for (const CMatrixArea &part : parts) {
            // An area across several matrices is cut up, each part taking its own section of the
            // mark; a single part takes it whole.
            QPainter(&marks[size_t(part.matrix)])
                .drawImage(part.GetRect().topLeft(), mark, parts.size() > 1 ? part.GetOffsetRect() : mark.rect());
        }
    }
}

void CRubberBand::End() {
    band = {};
    CMatrixSelection &work = GetProject()->choices.WorkSelection();
    // The areas are copied into the project's own selection before it is made current.
    work.CopyAreas(drawn);
    if (work.HasArea()) {
        ChooseSelection(work);
    } else {
        ChooseWholeSelection();
    }
}
