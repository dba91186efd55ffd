#include "grelmo/effects/gl/2d_matrix.h"

#include "grelmo/effects/gl/gl_canvas.h"
#include "grelmo/effects/gl/shapes.h"
#include "grelmo/effects/matrix.h"

namespace {

constexpr int kFewestGaplessPixels = 25000;

QPointF CentreOfTexel(const QPointF &cell, const QSize &size) {
    return {(cell.x() + 0.5) / size.width(), (cell.y() + 0.5) / size.height()};
}

void AppendWhole(CGlMesh &mesh, const MatrixOutline &outline) {
    const QSize &size = outline.size;
    const QSizeF extent = outline.ViewRect().size();
    const QRectF texture(CentreOfTexel({0, 0}, size), CentreOfTexel(QPoint(size.width() - 1, size.height() - 1), size));
    AppendTexturedRectangle(mesh.EditVertices(), {0, 0, extent.width(), -extent.height()}, texture);
}

}  // namespace

std::vector<QPointF> PatchedCells(const CMatrix &matrix) {
    std::vector<QPointF> cells;
    for (const PatchEntry &entry : matrix.patch) {
        cells.emplace_back(entry.x, entry.y);
    }
    return cells;
}

MatrixOutline::MatrixOutline(const CMatrix &matrix, const CellGeometry &geometry, bool alwaysCells)
    : size(matrix.Size()),
      origin(matrix.viewOffsetX, matrix.viewOffsetY),
      geometry(geometry),
      backgroundFile(matrix.hasBackground ? matrix.backgroundFile : QString()) {
    if (matrix.patchKind == PatchKind::Grid && !alwaysCells) {
        isGapless = qint64(matrix.width) * matrix.height >= kFewestGaplessPixels;
    } else if (matrix.patchKind != PatchKind::Grid || matrix.cellsPerFixture > 1) {
        cells = PatchedCells(matrix);
    }
}

QRectF MatrixOutline::ViewRect() const {
    const QVector3D extent = geometry.Extent(size, 1);
    return {origin.x(), -origin.y(), extent.x(), extent.y()};
}

C2DMatrix::C2DMatrix(const MatrixOutline &outline) : C3DObject(Surface::Texture, kTexturedVertex) {
    transform.translate(QVector3D(outline.origin));
    const QVector3D pitch = outline.geometry.Pitch();
    const QVector3D &side = outline.geometry.size;
    if (outline.isGapless) {
        AppendWhole(mesh, outline);
    } else {
        ForEachCell(outline.size, outline.cells, [&](const QPointF &cell) {
            AppendTexturedRectangle(mesh.EditVertices(),
                                    {cell.x() * pitch.x(), -cell.y() * pitch.y(), side.x(), -side.y()},
                                    {CentreOfTexel(cell, outline.size), QSizeF(0, 0)});
        });
    }
    background = std::make_unique<C2DBackground>(outline);
    if (outline.backgroundFile.isEmpty() || !background->SetTexture(QImage(outline.backgroundFile))) {
        background.reset();
    }
}

void C2DMatrix::Draw(CGlCanvas &canvas, const QMatrix4x4 &projection, float backgroundAlpha) {
    if (background) {
        background->transform = transform;
        canvas.glDisable(GL_DEPTH_TEST);
        background->Draw(canvas, projection, {}, backgroundAlpha);
        canvas.glEnable(GL_DEPTH_TEST);
    }
    C3DObject::Draw(canvas, projection);
}

C2DBackground::C2DBackground(const MatrixOutline &outline) : C3DObject(Surface::AlphaTexture, kTexturedVertex) {
    AppendWhole(mesh, outline);
}
