/*
 * Draws a volume as layers of translucent boxes, and an arrow for each axis at its corner. The
 * outline holds the grid size and one cell list for each stage; every stage builds its mesh from
 * it once and places itself around the common centre. Stages are drawn in the order of their
 * index, which matters because the boxes are blended.
 */
#include "grelmo/effects/gl/3d_matrix.h"

#include <algorithm>

#include "grelmo/effects/gl/shapes.h"
#include "grelmo/project/layout/matrix_layout.h"

// A negative count would become a huge number as size_t, so it counts as none.
VolumeOutline::VolumeOutline(const QSize &size, int stageCount, const CellGeometry &geometry, float tilt)
    : size(size), stages(size_t(std::max(stageCount, 0))), geometry(geometry), tilt(tilt) {}

VolumeOutline::VolumeOutline(const CMatrixLayout &layout, float tilt) : geometry(layout.cells), tilt(tilt) {
    for (const auto &matrix : layout.matrices) {
        // Read inside the loop, so that a layout without matrices keeps size 0 and has no first
        // one to ask for.
        size = layout.matrices.At(0)->Size();
        stages.push_back(matrix->patchKind == PatchKind::Custom ? CellList(PatchedCells(*matrix)) : std::nullopt);
    }
}

C3DStage::C3DStage(const VolumeOutline &volume, int index) : C3DObject(Surface::TranspTexture, kTexturedVertex) {
    const QVector3D pitch = volume.geometry.Pitch();
    const QVector3D half = volume.geometry.size / 2;
    std::vector<float> &vertices = mesh.EditVertices();
    // Boxes shine through only those that are drawn after them.
    CellList cells = volume.stages[size_t(index)];
    if (cells) {
        // Brings a list into the order in which a full grid is visited, column by column.
        std::sort(cells->begin(), cells->end(),
                  [](const QPointF &a, const QPointF &b) { return std::pair(a.x(), a.y()) < std::pair(b.x(), b.y()); });
    }
    ForEachCell(volume.size, cells, [&](const QPointF &cell) {
        const float s = float(cell.x() + 0.5) / float(volume.size.width());
        // Turned over because the first row of the texture lies at t = 0: of 4 rows, row 0 takes t
        // = 0.875 and row 3 takes 0.125.
        const float t = 1 - float(cell.y() + 0.5) / float(volume.size.height());
        const QVector3D centre = QVector3D(cell) * pitch + half;
        for (const QVector3D &corner : CubeVertices()) {
            const QVector3D vertex = centre + corner * half;
            vertices.insert(vertices.end(), {vertex.x(), vertex.y(), vertex.z(), s, t});
        }
    });
    // The rotation is set first and so acts last: the stage is moved to its place about the
    // origin, then tilted with the others around the centre of the volume.
    transform.rotate(volume.tilt, 1, 0, 0);
    transform.translate(QVector3D(0, 0, float(index) * pitch.z()) -
                        volume.geometry.Extent(volume.size, int(volume.stages.size())) / 2);
}

C3DMatrix::C3DMatrix(const VolumeOutline &volume) {
    for (size_t index = 0; index < volume.stages.size(); ++index) {
        stages.push_back(std::make_unique<C3DStage>(volume, int(index)));
    }
}

void C3DMatrix::Draw(CGlCanvas &canvas, const QMatrix4x4 &projection, const QMatrix4x4 &view, float alpha) {
    for (const auto &stage : stages) {
        stage->Draw(canvas, projection, view, alpha);
    }
}

void DrawAxes(CGlCanvas &canvas, C3DObject &arrow, const QMatrix4x4 &projection, const VolumeOutline &outline,
              float margin) {
    const QVector3D cells(float(outline.size.width()), float(outline.size.height()), float(outline.stages.size()));
    // With 4 cells of pitch 1 and a margin of 0.5 the arrows start at -2 - 0.5 = -2.5 on that
    // axis.
    const QVector3D corner = -cells * outline.geometry.Pitch() / 2 - QVector3D(margin, margin, margin);
    // Each axis has its own direction as colour.
    const std::pair<QVector3D, QVector3D> axes[] = {{{1, 0, 0}, {0, 0, -90}}, {{0, 1, 0}, {}}, {{0, 0, 1}, {90, 0, 0}}};
    for (const auto &[axis, turn] : axes) {
        arrow.color = axis;
        // One arrow serves for all three axes, so the last place must be cleared. Its colour and
        // transform stay changed afterwards.
        arrow.transform.setToIdentity();
        arrow.transform.rotate(outline.tilt, 1, 0, 0);
        arrow.transform.translate(corner);
        arrow.transform.scale(0.1f);
        // Follows the scaling, so the shift is 0.1 of 0.1, or 0.01 in the units of the volume.
        arrow.transform.translate(axis * 0.1f);
        // The turns take y to x and y to z, and leave the second axis alone, so the mesh of the
        // arrow has to point along y.
        RotateAboutAxes(arrow.transform, turn);
        arrow.Draw(canvas, projection);
    }
}
