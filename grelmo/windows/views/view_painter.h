#pragma once

#include "grelmo/effects/gl/2d_matrix.h"
#include "grelmo/effects/gl/3d_matrix.h"
#include "grelmo/effects/gl/shapes.h"
#include "grelmo/project/output/frames.h"
#include "grelmo/windows/views/view_camera.h"

/// The cells of all matrices, or of the volume. Never changed: another one takes its place.
struct ViewOutlines {
    std::vector<MatrixOutline> matrices;
    std::optional<VolumeOutline> volume;
};

/// Draws the matrix view, on the views' thread; see CGlMailbox. Its objects last as long as the outlines do.
class CViewPainter {
public:
    struct Order {
        bool operator==(const Order &other) const;

        ViewCamera camera;
        QColor background;
        std::shared_ptr<const ViewOutlines> outlines;
        MatrixImages images;
        std::vector<QVector3D> places;  // of each matrix: x, y, and the alpha of its background
        float cellAlpha = 1;
        QImage picture;  // behind everything; may be null
        QRectF pictureRect;
        float pictureOpacity = 1;
        std::vector<QRectF> areas;  // of the current selection
        QRectF rubberBand;
    };

    void Draw(CGlCanvas &canvas, const Order &order);

private:
    void Build(const std::shared_ptr<const ViewOutlines> &outlines);
    void DrawMatrices(CGlCanvas &canvas, const Order &order);
    void DrawAreas(CGlCanvas &canvas, const Order &order);
    void DrawVolume(CGlCanvas &canvas, const Order &order);

    std::shared_ptr<const ViewOutlines> built;
    std::vector<std::unique_ptr<C2DMatrix>> matrices;
    std::optional<C3DMatrix> volume;
    C2DPlan opaquePlan{Surface::Color}, clearPlan{Surface::TranspColor}, picturePlan{Surface::AlphaTexture};
    C3DArrow arrow;
    qint64 pictureKey = 0;
};
