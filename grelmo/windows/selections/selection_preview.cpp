/*
 * Draws a selection as a small map of the matrices, alone or inside a button. Fit finds one
 * transform from the bounds of all matrices, and the areas go through the same transform, so they
 * land where they lie on the matrices. Each area gets its own image, stretched to its size and cut
 * by the selection's shape.
 */
#include "grelmo/windows/selections/selection_preview.h"

#include <QPainter>

#include "common/widgets/readable_color.h"
#include "grelmo/project/access.h"
#include "grelmo/project/project.h"
#include "grelmo/widgets/skin_manager.h"
#include "grelmo/windows/panels/button_panel.h"

namespace {

constexpr int kMargin = 5, kPreviewInset = 15, kNameInset = 9, kNameHeight = 20;

/// From the plane into the middle of the room.
QTransform Fit(const std::vector<QRectF> &rects, const QRectF &room) {
    // Uniting a null rectangle with another gives the other, so the origin doesn't count as part
    // of the plane.
    QRectF all;
    for (const QRectF &rect : rects) {
        all |= rect;
    }
    // The smaller ratio keeps the proportions: a plane of 200 x 100 in a room of 70 x 70 gets 0.35
    // and fills 70 x 35. With nothing to show the scale is 0, which avoids a division by zero.
    const double scale = all.isEmpty() ? 0 : std::min(room.width() / all.width(), room.height() / all.height());
    const QPointF shift = room.center() - all.center() * scale;
    return {scale, 0, 0, scale, shift.x(), shift.y()};
}

QImage AreaImage(const QSize &size, const QPixmap &picture, const QImage &mask) {
    QImage image(size, QImage::Format_ARGB32_Premultiplied);
    image.fill(picture.isNull() ? Qt::white : Qt::black);
    QPainter painter(&image);
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    painter.drawPixmap(image.rect(), picture);
    if (!mask.isNull()) {
        // Keeps the painted pixels as far as the mask is opaque, which is why the image needs an
        // alpha channel.
        painter.setCompositionMode(QPainter::CompositionMode_DestinationIn);
        painter.drawImage(image.rect(), mask);
    }
    return image;
}

}  // namespace

QPixmap ScenePicture(const CMatrixScene &scene) {
    const QImage &own = scene.preview.image;
    return own.isNull() ? CSkinManager::Picture(scene.preview) : QPixmap::fromImage(own);
}

void PaintSelectionPreview(QPainter &painter, const QRect &room, const CMatrixSelection &selection,
                           const QPixmap &picture) {
    CProject &project = *GetProject();
    const QColor &ground = project.content.view.color;
    painter.fillRect(room, ground.isValid() ? ground : CSkinManager::Color(SkinColor::View));

    std::vector<QRectF> matrices;
    for (const AreaParts &parts : project.choices.WholeSelection().areaLists) {  // of a volume only the first stage
        for (const CMatrixArea &part : parts) {
            matrices.push_back(part.viewRect);
        }
    }
    const QTransform toRoom = Fit(matrices, room.adjusted(kMargin, kMargin, -kMargin, -kMargin));
    for (const QRectF &matrix : matrices) {
        painter.fillRect(toRoom.mapRect(matrix).toAlignedRect(), Qt::black);
    }
    const QImage mask = selection.ShapeMask(project.shapes);
    for (const QRectF &area : selection.areaRects) {
        // Fit knows only the matrices, so an area that reaches beyond them is cut at the room.
        const QRect rect = toRoom.mapRect(area).toAlignedRect() & room;
        // A smaller area would show nothing of its picture, and one of no size would give an image
        // that can't be painted on.
        if (rect.width() > 1 && rect.height() > 1) {
            painter.drawImage(rect, AreaImage(rect.size(), picture, mask));
        } else {
            painter.fillRect(rect, Qt::white);
        }
    }
}

void PaintSelectionButton(QPainter &painter, const QRect &rect, const CMatrixSelection &selection,
                          const QPixmap &picture) {
    const bool isCurrent = selection.IsSame(GetProject()->choices.Selection());
    const QRect body = CButtonPanel::BodyOf(rect);
    const QColor ground = isCurrent ? CSkinManager::Color(SkinColor::Selected) : selection.color;
    CButtonPanel::DrawButton(painter, body, ground);

    // A button of 100 x 100 leaves a preview of 70 x 70, or of 70 x 50 above a name.
    QRect preview = rect.adjusted(kPreviewInset, kPreviewInset, -kPreviewInset, -kPreviewInset);
    if (selection.showName) {
        preview.setBottom(preview.bottom() - kNameHeight);
        const QRect words(QPoint(rect.left() + kNameInset, preview.bottom()),
                          QPoint(rect.right() - kNameInset, body.bottom()));
        painter.setPen(ReadableOn(ground, CSkinManager::Color(SkinColor::Text)));
        painter.drawText(words, Qt::AlignCenter,
                         painter.fontMetrics().elidedText(selection.name, Qt::ElideMiddle, words.width()));
    }
    PaintSelectionPreview(painter, preview, selection, picture);
}
