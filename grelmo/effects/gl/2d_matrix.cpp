/*
 * Shows a matrix flat, as textured rectangles over an optional background picture. The outline
 * copies what is needed from the matrix and decides between one rectangle for the whole grid and
 * one for each cell. The whole rectangle is built once in the constructor; cells are laid out
 * during a draw, whenever the mapping to screen pixels has changed, so that their edges fall on
 * whole pixels.
 */
#include "grelmo/effects/gl/2d_matrix.h"

#include <cmath>

#include "common/media/read_picture.h"
#include "grelmo/effects/gl/gl_canvas.h"
#include "grelmo/effects/gl/shapes.h"
#include "grelmo/effects/matrix.h"

namespace {

constexpr int kFewestGaplessPixels = 25000;
constexpr double kSmallestCellWithLine = 4;  // pixels

QPointF CentreOfTexel(const QPointF &cell, const QSize &size) {
    // Half a texel is added to hit the middle: column 2 of 4 gives 2.5 / 4 = 0.625.
    return {(cell.x() + 0.5) / size.width(), (cell.y() + 0.5) / size.height()};
}

void AppendWhole(CGlMesh &mesh, const MatrixOutline &outline) {
    const QSize &size = outline.size;
    const QSizeF extent = outline.ViewRect().size();
    const QRectF texture(CentreOfTexel({0, 0}, size), CentreOfTexel(QPoint(size.width() - 1, size.height() - 1), size));
    // The height is negative because y points upwards here and the matrix extends down from its
    // origin.
    AppendTexturedRectangle(mesh.EditVertices(), {0, 0, extent.width(), -extent.height()}, texture);
}

/// The columns or rows of a matrix on the pixels of a picture.
struct PixelAxis {
    PixelAxis(float scale, float offset, float pitch, float gap) : scale(scale), offset(offset), pitch(pitch) {
        // Below this size, or without a gap, the line stays 0 and neighbouring cells touch.
        // Otherwise it is at least one pixel wide.
        if (gap > 0 && std::abs(pitch * scale) >= kSmallestCellWithLine) {
            line = std::max(1.f, std::round(std::abs(gap * scale)));
        }
    }

    // Rounds in pixels, then goes back to object units. With scale 2, offset 0 and pitch 5.2,
    // cells begin at pixels 0, 10 and 21; a line of 1 leaves them 9 and 10 pixels wide.
    double Begin(double cell) const { return (std::round(cell * pitch * scale + offset) - offset) / scale; }
    /// All lines have the same width; what is left over goes into the cells.
    double End(double cell) const { return Begin(cell + 1) - std::copysign(line / scale, pitch); }

    double scale, offset, pitch;
    double line = 0;
};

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
        // A grid of 200 by 125 just reaches the limit. The product is taken in 64 bits so that it
        // can't overflow an int.
        isGapless = qint64(matrix.width) * matrix.height >= kFewestGaplessPixels;
    } else if (matrix.patchKind != PatchKind::Grid || matrix.cellsPerFixture > 1) {
        cells = PatchedCells(matrix);
    }
}

QRectF MatrixOutline::ViewRect() const {
    const QVector3D extent = geometry.Extent(size, 1);
    // The origin has y upwards and the result y downwards, hence the sign.
    return {origin.x(), -origin.y(), extent.x(), extent.y()};
}

C2DMatrix::C2DMatrix(const MatrixOutline &outline) : C3DObject(Surface::Texture, kTexturedVertex), outline(outline) {
    transform.translate(QVector3D(outline.origin));
    if (outline.isGapless) {
        AppendWhole(mesh, outline);
    }
    background = std::make_unique<C2DBackground>(outline);
    // Without a file name nothing is read. A picture that can't be read comes back null,
    // SetTexture refuses it, and the matrix is drawn without a background.
    if (outline.backgroundFile.isEmpty() || !background->SetTexture(ReadPicture(outline.backgroundFile))) {
        background.reset();
    }
}

void C2DMatrix::FitCells(const QMatrix4x4 &toPixels) {
    fitted = toPixels;
    const QVector3D pitch = outline.geometry.Pitch(), &gap = outline.geometry.spacing;
    // Just the scale and shift of each axis are read, so the mapping must have neither rotation
    // nor perspective.
    const PixelAxis x(toPixels(0, 0), toPixels(0, 3), pitch.x(), gap.x());
    // Rows go downwards, so their pitch is negative; the line is then taken off towards the start
    // of the cell all the same.
    const PixelAxis y(toPixels(1, 1), toPixels(1, 3), -pitch.y(), gap.y());
    hasLines = x.line > 0 || y.line > 0;
    std::vector<float> &vertices = mesh.EditVertices();
    vertices.clear();
    ForEachCell(outline.size, outline.cells, [&](const QPointF &cell) {
        const QPointF corner(x.Begin(cell.x()), y.Begin(cell.y()));
        // The texture rectangle has no extent, so all corners show the same texel and the cell
        // gets one even colour.
        AppendTexturedRectangle(vertices, {corner, QPointF(x.End(cell.x()), y.End(cell.y()))},
                                {CentreOfTexel(cell, outline.size), QSizeF(0, 0)});
    });
}

void C2DMatrix::Draw(CGlCanvas &canvas, const QMatrix4x4 &projection, float backgroundAlpha) {
    if (background) {
        background->transform = transform;
        // With the test off no depth is written either, so the background can't hide the cells
        // drawn after it.
        canvas.glDisable(GL_DEPTH_TEST);
        background->Draw(canvas, projection, {}, backgroundAlpha);
        canvas.glEnable(GL_DEPTH_TEST);
    }
    if (!outline.isGapless) {
        QMatrix4x4 toPixels;
        // The last step added acts first on a point: 1 is added, then half the canvas size
        // multiplies. At a width of 800, -1, 0 and 1 become pixels 0, 400 and 800.
        toPixels.scale(float(canvas.Size().width()) / 2, float(canvas.Size().height()) / 2);
        toPixels.translate(1, 1);
        toPixels *= projection * transform;
        if (toPixels != fitted) {
            FitCells(toPixels);
        }
    }
    C3DObject::Draw(canvas, projection);
}

C2DBackground::C2DBackground(const MatrixOutline &outline) : C3DObject(Surface::AlphaTexture, kTexturedVertex) {
    AppendWhole(mesh, outline);
}
