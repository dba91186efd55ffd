/*
 * Turns an order, the complete description of one picture, into OpenGL calls. Draw rebuilds its
 * matrices or volume when the order brings other outlines, clears, paints the background picture,
 * and then draws either the volume with its axes or the flat matrices with their marked areas. The
 * drawable objects are kept from one call to the next, and built remembers which outlines they
 * came from.
 */
#include "grelmo/windows/views/view_painter.h"

#include "grelmo/effects/gl/gl_canvas.h"
#include "grelmo/widgets/skin_manager.h"

namespace {

constexpr float kAxesMargin = 0.2f;

QVector3D ToVector(const QColor &color) {
    return {float(color.redF()), float(color.greenF()), float(color.blueF())};
}

// The rect's y grows downwards and OpenGL's upwards, so the centre's y changes sign. Width and
// height are halved because the scale counts from the centre: a rect at (2, 10) sized 4 by 10 is
// moved to (4, -15) and scaled by 2 and 5.
void DrawPlanRect(CGlCanvas &canvas, const ViewCamera &camera, C2DPlan &plan, const QRectF &rect, float depth,
                  float alpha = 1) {
    plan.transform.setToIdentity();
    plan.transform.translate(float(rect.center().x()), float(-rect.center().y()), depth);
    plan.transform.scale(float(rect.width() / 2), float(rect.height() / 2), 1);
    plan.Draw(canvas, camera.FlatProjection(), {}, alpha);
}

}  // namespace

bool CViewPainter::Order::operator==(const Order &other) const {
    const auto fields = [](const Order &o) {
        // Outlines are compared by pointer, so equal contents in a new object still count as a
        // change.
        return std::tie(o.camera, o.background, o.outlines, o.places, o.cellAlpha, o.picture, o.pictureRect,
                        o.pictureOpacity, o.areas, o.rubberBand, o.images);
    };
    return fields(*this) == fields(other);
}

void CViewPainter::Build(const std::shared_ptr<const ViewOutlines> &outlines) {
    // Holding on to the outlines keeps their address from being reused, so the pointer test in
    // Draw stays reliable.
    built = outlines;
    matrices.clear();
    volume.reset();
    for (const MatrixOutline &outline : outlines->matrices) {
        matrices.push_back(std::make_unique<C2DMatrix>(outline));
    }
    if (outlines->volume) {
        volume.emplace(*outlines->volume);
    }
}

void CViewPainter::Draw(CGlCanvas &canvas, const Order &order) {
    if (order.outlines != built) {
        Build(order.outlines);
    }
    const QVector3D ground = ToVector(order.background);
    canvas.glClearColor(ground.x(), ground.y(), ground.z(), 1);
    canvas.glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    canvas.glBlendFunc(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA);
    if (!order.picture.isNull()) {
        // exchange returns the previous key while storing the new one, so the texture is set again
        // just when the image has changed.
        if (std::exchange(pictureKey, order.picture.cacheKey()) != order.picture.cacheKey()) {
            picturePlan.SetTexture(order.picture);
        }
        // Drawn before the depth test is switched on, so it leaves no depth behind that could hide
        // the cells.
        DrawPlanRect(canvas, order.camera, picturePlan, order.pictureRect, 0, order.pictureOpacity);
    }
    canvas.glEnable(GL_DEPTH_TEST);
    if (volume) {
        DrawVolume(canvas, order);
    } else {
        DrawMatrices(canvas, order);
        DrawAreas(canvas, order);
    }
    canvas.glDisable(GL_DEPTH_TEST);
}

void CViewPainter::DrawMatrices(CGlCanvas &canvas, const Order &order) {
    for (size_t i = 0; i < std::min({matrices.size(), order.images.size(), order.places.size()}); ++i) {
        C2DMatrix &matrix = *matrices[i];
        matrix.transform.setToIdentity();
        // Unlike in DrawPlanRect, y is taken as it is: places already count upwards.
        matrix.transform.translate(order.places[i].x(), order.places[i].y());
        matrix.SetTexture(order.images[i]);
        matrix.Draw(canvas, order.camera.FlatProjection(), order.places[i].z());
    }
}

void CViewPainter::DrawAreas(CGlCanvas &canvas, const Order &order) {
    if (!order.rubberBand.isNull()) {
        opaquePlan.color = ToVector(CSkinManager::Color(SkinColor::RubberBand));
        DrawPlanRect(canvas, order.camera, opaquePlan, order.rubberBand, -1);
        return;
    }
    // They show through the lines between the cells; without lines they lie before them as a veil.
    const bool asVeil = !std::all_of(matrices.begin(), matrices.end(), [](const auto &m) { return m->HasLines(); });
    // One matrix without lines is enough to make a veil of all areas. With no matrices all_of is
    // true, and the areas are opaque.
    C2DPlan &plan = asVeil ? clearPlan : opaquePlan;
    plan.color = ToVector(CSkinManager::Color(SkinColor::SelectedArea));
    if (asVeil) {
        canvas.glEnable(GL_BLEND);
    }
    for (const QRectF &area : order.areas) {
        DrawPlanRect(canvas, order.camera, plan, area, asVeil ? 1 : -2);
    }
    canvas.glDisable(GL_BLEND);
}

void CViewPainter::DrawVolume(CGlCanvas &canvas, const Order &order) {
    const QMatrix4x4 projection = order.camera.SpatialProjection();
    for (size_t i = 0; i < std::min(volume->stages.size(), order.images.size()); ++i) {
        volume->stages[i]->SetTexture(order.images[i]);
    }
    canvas.glEnable(GL_CULL_FACE);
    canvas.glEnable(GL_BLEND);
    volume->Draw(canvas, projection, {}, order.cellAlpha);
    canvas.glDisable(GL_BLEND);

    DrawAxes(canvas, arrow, projection, *built->volume, kAxesMargin);
    canvas.glDisable(GL_CULL_FACE);
}
