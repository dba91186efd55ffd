/*
 * Makes the picture of a play item from its layers and lays it onto the matrix images. Paint
 * blends the layers, adds a dimmed copy where the intensity is below full and cuts both to the
 * shape, so it has to run before Compose. Compose puts the picture straight onto the targets or,
 * while a transition is under way, gathers what lies there, has a frame rendered from both and
 * writes that frame back. The targets are painted in place, so an item composed later finds the
 * earlier ones below it. ComposePreview goes round all this and draws an effect's own image.
 */
#include "grelmo/project/playing/area_picture.h"

#include "grelmo/project/scenes/transition.h"

namespace {

/// Whether there is an image to paint on: matrices may be without pixels.
bool HasImage(const MatrixImages &targets, int matrix) {
    // A negative number becomes a huge size_t and fails the size test as well.
    return size_t(matrix) < targets.size() && !targets[size_t(matrix)].isNull();
}

void Spread(const QImage &picture, const AreaParts &parts, QPainter::CompositionMode mode, MatrixImages &targets) {
    for (const CMatrixArea &part : parts) {
        if (HasImage(targets, part.matrix)) {
            QPainter painter(&targets[size_t(part.matrix)]);
            painter.setCompositionMode(mode);
            painter.drawImage(QPoint(part.left, part.top), picture, PlaceInPicture(parts, part));
        }
    }
}

}  // namespace

QRect PlaceInPicture(const AreaParts &parts, const CMatrixArea &part) {
    // An area of one part fills its picture from the origin, wherever it lies on its matrix; only
    // with several parts does each one need its offset.
    return parts.size() > 1 ? part.GetOffsetRect() : QRect(QPoint(), part.GetRect().size());
}

CAreaPicture::CAreaPicture(const AreaParts &parts, QSize size, int stage) : parts(parts), stage(stage) {
    FitImage(image, size);
    image.fill(0);
}

void CAreaPicture::SetShape(const QImage &mask, bool isListed) {
    // The mask gets the size of the picture here, so that Cut can draw it at 0,0 on every Paint
    // without scaling.
    shapeMask = mask.isNull() ? mask : mask.scaled(image.size()).convertToFormat(kImageFormat);
    transitions.SetShape(isListed ? shapeMask : QImage());
}

void CAreaPicture::Paint(const EffectLayers &layers, int intensity) {
    if (image.isNull()) {
        return;
    }
    BlendLayers(layers);
    isDimmed = intensity < kFullIntensity;
    if (isDimmed) {
        // This copy is taken before the cut, so each of the two images needs a cut of its own. The
        // full picture stays beside it, because Compose may ask for either.
        DimImage(image, intensity, dimmed);
        Cut(dimmed);
    }
    Cut(image);
}

bool CAreaPicture::IsOpaque() const {
    const auto *pixels = reinterpret_cast<const QRgb *>(image.constBits());
    return std::all_of(pixels, pixels + qsizetype(image.width()) * image.height(),
                       [](QRgb pixel) { return qAlpha(pixel) == 255; });
}

void CAreaPicture::BlendLayers(const EffectLayers &layers) {
    image.fill(0);
    QPainter painter(&image);
    bool isLowest = true;
    for (const auto &layer : layers) {
        if (layer->type == EffectType::None) {
            continue;
        }
        // The lowest layer that is drawn has nothing to blend with and keeps the painter's
        // SourceOver. Skipped layers don't count: with None, A, B it is A that ignores its mode,
        // and B is blended over A.
        if (!std::exchange(isLowest, false)) {
            painter.setCompositionMode(layer->blendMode);
        }
        painter.drawImage(0, 0, stage == kNoStage ? layer->image : layer->StageImage(stage));
    }
}

void CAreaPicture::Cut(QImage &picture) const {
    if (shapeMask.isNull()) {
        return;
    }
    QPainter painter(&picture);
    // DestinationIn keeps the picture's pixels in proportion to the alpha of the mask: where the
    // mask is transparent, the picture becomes so too.
    painter.setCompositionMode(QPainter::CompositionMode_DestinationIn);
    painter.drawImage(0, 0, shapeMask);
}

void CAreaPicture::Compose(MatrixImages &targets, bool withIntensity, const Composition &how) {
    const QImage &own = Image(withIntensity);
    if (own.isNull() || parts.empty()) {
        return;
    }
    const float progress = how.transition ? how.transition->Progress() : 1;
    // On the way out the share runs backwards: a progress of 0.25 leaves 0.75 of the picture.
    // Without a transition it is 1, or 0 when closing, so the code after these two exits has a
    // transition to dereference.
    const float share = how.closing ? 1 - progress : progress;
    if (share <= 0) {
        return;
    }
    if (share >= 1) {
        Spread(own, parts, how.mode, targets);
        return;
    }
    const QImage &under = Gather(targets);
    // The blend belongs to the picture that comes in. Laying the frame of the transition over the matrices with that
    // mode would blend what lies there with itself.
    const bool isPlain = how.mode == QPainter::CompositionMode_SourceOver;
    const QImage &frame =
        transitions.Render(*how.transition, under, isPlain ? own : Blend(under, own, how.mode), how.closing);
    // The frame already contains what lay below, so it replaces the pixels; blending it in would
    // count them twice.
    Spread(frame, parts, QPainter::CompositionMode_Source, targets);
}

const QImage &CAreaPicture::Gather(const MatrixImages &targets) {
    const int matrix = parts.front().matrix;
    // One part that covers its whole matrix needs no copy. The result then refers to the target
    // itself and changes as soon as that is painted on.
    if (parts.size() == 1 && HasImage(targets, matrix) && targets[size_t(matrix)].rect() == parts.front().GetRect()) {
        return targets[size_t(matrix)];
    }
    FitImage(below, image.size());
    below.fill(0);
    QPainter painter(&below);
    for (const CMatrixArea &part : parts) {
        if (HasImage(targets, part.matrix)) {
            painter.drawImage(PlaceInPicture(parts, part).topLeft(), targets[size_t(part.matrix)], part.GetRect());
        }
    }
    return below;
}

const QImage &CAreaPicture::Blend(const QImage &under, const QImage &own, QPainter::CompositionMode mode) {
    // A copy is painted on, because under may be a target itself and Render still needs it
    // unblended.
    CopyImage(under, blended);
    QPainter painter(&blended);
    painter.setCompositionMode(mode);
    painter.drawImage(0, 0, own);
    // Some modes leave holes, which are dark.
    painter.setCompositionMode(QPainter::CompositionMode_DestinationOver);
    painter.fillRect(blended.rect(), Qt::black);
    return blended;
}

void ComposePreview(const CEffect &effect, const CMatrixSelection &selection, bool is3D, MatrixImages &targets) {
    if (!selection.HasArea()) {
        return;
    }
    if (!is3D && !effect.Is3D()) {
        Spread(effect.image, selection.areaLists.front(), QPainter::CompositionMode_SourceOver, targets);
        return;
    }
    for (int stage = 0; stage < int(targets.size()); ++stage) {
        if (HasImage(targets, stage)) {
            QPainter(&targets[size_t(stage)]).drawImage(0, 0, effect.StageImage(stage));
        }
    }
}
