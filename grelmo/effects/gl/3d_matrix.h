#pragma once

#include "grelmo/effects/gl/2d_matrix.h"

/// All that a spatial view needs of a volume, as a value that can go to the views' thread.
struct VolumeOutline {
    VolumeOutline() = default;
    /// Full grids.
    VolumeOutline(const QSize &size, int stageCount, const CellGeometry &geometry, float tilt);
    /// A stage for each matrix, all of the first one's size.
    VolumeOutline(const CMatrixLayout &layout, float tilt);

    QSize size{0, 0};
    std::vector<CellList> stages;
    CellGeometry geometry;
    float tilt = 0;  ///< degrees about the x axis
};

/// One layer of a volume: a translucent box for each pixel of its texture, whose first row lies at the highest y. The
/// stages stand along z, centred on the origin.
class C3DStage : public C3DObject {
public:
    C3DStage(const VolumeOutline &volume, int index);
};

/// A volume in a spatial view.
class C3DMatrix {
public:
    explicit C3DMatrix(const VolumeOutline &volume);

    void Draw(CGlCanvas &canvas, const QMatrix4x4 &projection, const QMatrix4x4 &view, float alpha);

    std::vector<std::unique_ptr<C3DStage>> stages;
};

/// An arrow for each axis, at the volume's first corner and `margin` outside of it.
void DrawAxes(CGlCanvas &canvas, C3DObject &arrow, const QMatrix4x4 &projection, const VolumeOutline &outline,
              float margin);
