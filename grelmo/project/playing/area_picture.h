#pragma once

#include "grelmo/effects/matrix_selection.h"
#include "grelmo/project/output/frames.h"
#include "grelmo/project/playing/transition_painter.h"
#include "grelmo/project/scenes/matrix_scene.h"

/// Where a part lies in the picture of its area.
QRect PlaceInPicture(const AreaParts &parts, const CMatrixArea &part);

/// How a play item is laid onto the frames in this tick.
struct Composition {
    const CTransition *transition = nullptr;
    bool closing = false;
    QPainter::CompositionMode mode = QPainter::CompositionMode_SourceOver;
};

/// The picture of a play item on one area, or on one stage of a volume: its layers are blended here, dimmed, cut to the
/// shape and laid onto the matrices. Nothing is scaled on the way, and all images are kept from tick to tick.
class CAreaPicture {
public:
    static constexpr int kNoStage = -1;

    CAreaPicture(const AreaParts &parts, QSize size, int stage = kNoStage);

    /// mask: of any size; null cuts nothing. isListed: it is one of the project's shapes.
    void SetShape(const QImage &mask, bool isListed);

    /// Makes the picture from the layers' images. intensity: percent.
    void Paint(const EffectLayers &layers, int intensity);
    void Compose(MatrixImages &targets, bool withIntensity, const Composition &how);

    const QImage &Image(bool withIntensity) const { return withIntensity && isDimmed ? dimmed : image; }
    /// Nothing of what lies below it is seen.
    bool IsOpaque() const;

private:
    void BlendLayers(const EffectLayers &layers);
    void Cut(QImage &picture) const;
    /// What lies under the area.
    const QImage &Gather(const MatrixImages &targets);
    /// What is seen there once the picture lies over it.
    const QImage &Blend(const QImage &under, const QImage &own, QPainter::CompositionMode mode);

    AreaParts parts;
    int stage;
    QImage image, dimmed, below, blended, shapeMask;
    bool isDimmed = false;
    CTransitionPainter transitions;
};

/// Shows an effect that an editor plays, on the first area of the selection; in 3D on every stage.
void ComposePreview(const CEffect &effect, const CMatrixSelection &selection, bool is3D, MatrixImages &targets);
