/*
 * Draws a grid of cells in 3D with the cable that runs through it, and lets the mouse turn and
 * zoom it. The view fills `order`, a timer posts it to the mailbox for CVolumePainter, and a later
 * tick fetches the image that paintEvent shows. Redraw only marks the picture as outdated, so many
 * changes lead to one order. PlaceOf and CellAt add the same tilt as the painter, which makes
 * places and picks match the picture.
 */
#include "grelmo/windows/patch/parts/volume_view.h"

#include <QMouseEvent>
#include <QPainter>
#include <QtMath>

#include "common/widgets/move_pointer.h"
#include "grelmo/effects/gl/3d_cell_picker.h"
#include "grelmo/effects/gl/gl_canvas.h"
#include "grelmo/widgets/skin_manager.h"

namespace {

const CellGeometry kCells{{0.1f, 0.1f, 0.1f}, {0.15f, 0.15f, 0.15f}};
constexpr float kTilt = 90, kFieldOfView = 45, kCellAlpha = 0.6f, kHalfBar = 0.005f;
constexpr double kNearest = 1, kUsualDistance = 4, kFarthest = 1000, kRoomAround = 1.1;
constexpr double kPixelsPerUnit = 10, kWheelPerUnit = 100;
constexpr int kPollMs = 15;

// Stretches a cube between two points. `along` is half the way, so cube corners at -1 and 1 land
// on the two ends, and kHalfBar sets half the thickness.
void AppendBar(std::vector<float> &vertices, const QVector3D &from, const QVector3D &to) {
    const QVector3D along = (to - from) / 2, middle = from + along;
    // A horizontal vector at right angles to the bar. For a bar along z this would be zero and
    // could not be normalized, so the x axis takes its place.
    const QVector3D across =
        along.x() == 0 && along.y() == 0 ? QVector3D(1, 0, 0) : QVector3D(-along.y(), along.x(), 0).normalized();
    // Crossing in this order keeps the three axes right-handed, so the cube is not mirrored and
    // face culling still removes the proper sides.
    const QVector3D third = QVector3D::crossProduct(along, across).normalized();
    for (const QVector3D &corner : CubeVertices()) {
        const QVector3D vertex = middle + along * corner.x() + (across * corner.y() + third * corner.z()) * kHalfBar;
        vertices.insert(vertices.end(), {vertex.x(), vertex.y(), vertex.z()});
    }
}

}  // namespace

/// One bar for each straight run.
void CVolumePainter::BuildBars(const Order &order) {
    builtPath = order.path;
    bars.color = {0.4f, 0.7f, 0.9f};
    pillars.color = {0.2f, 0.8f, 0.4f};
    for (C3DObject *object : {&bars, &pillars}) {
        object->mesh.EditVertices().clear();
        object->transform.setToIdentity();
        object->transform.rotate(kTilt, 1, 0, 0);
    }
    // Steps that differ by less than kHalfBar join into one bar. With four cells of which the
    // first three lie in line, the first bar goes from 0 to 2; `from = to++` then starts the next
    // at 2 with `to` at 3, so bars meet at the corner cell. A null path or a single cell gives
    // none.
    for (size_t from = 0, to = 1; builtPath && to < builtPath->size(); from = to++) {
        const Path &path = *builtPath;
        const QVector3D step = path[to] - path[from];
        while (to + 1 < path.size() && (path[to + 1] - path[to] - step).length() < kHalfBar) {
            to++;
        }
        // Runs along the volume's z axis go to the pillars, which have their own colour.
        AppendBar((step.x() == 0 && step.y() == 0 ? pillars : bars).mesh.EditVertices(), path[from], path[to]);
    }
}

void CVolumePainter::Draw(CGlCanvas &canvas, const Order &order) {
    const QColor &ground = order.background;
    canvas.glClearColor(float(ground.redF()), float(ground.greenF()), float(ground.blueF()), 1);
    canvas.glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    if (!order.outline) {
        return;
    }
    // Outline and path are compared by pointer, so a change needs a new object. The first outline
    // to get here differs from the null builtOutline, which fills `volume` before it is used
    // below.
    if (std::exchange(builtOutline, order.outline) != order.outline) {
        volume.emplace(*order.outline);
    }
    if (builtPath != order.path) {
        BuildBars(order);
    }
    QImage black(1, 1, QImage::Format_RGB32);
    black.fill(Qt::black);
    for (size_t i = 0; i < volume->stages.size(); ++i) {
        volume->stages[i]->SetTexture(i < order.stages.size() ? order.stages[i] : black);
    }

    canvas.glEnable(GL_DEPTH_TEST);
    canvas.glEnable(GL_CULL_FACE);
    bars.Draw(canvas, order.projection);
    pillars.Draw(canvas, order.projection);
    DrawAxes(canvas, arrow, order.projection, *order.outline, 0);
    // The opaque bars are drawn before the translucent cells, so that they shine through them.
    canvas.glEnable(GL_BLEND);
    canvas.glBlendFunc(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA);
    volume->Draw(canvas, order.projection, {}, kCellAlpha);
    // GL state outlasts this call, so what was enabled here is switched off again.
    for (const GLenum feature : {GL_BLEND, GL_CULL_FACE, GL_DEPTH_TEST}) {
        canvas.glDisable(feature);
    }
}

CVolumeView::CVolumeView(QWidget *parent) : QWidget(parent) {
    setAttribute(Qt::WA_OpaquePaintEvent);
    setFocusPolicy(Qt::ClickFocus);
    setMinimumSize(200, 200);
    order.background = CSkinManager::Color(SkinColor::View);
}

VolumeOutline CVolumeView::MakeOutline(const QSize &size, int stages) {
    return {size, stages, kCells, kTilt};
}

void CVolumeView::SetOutline(VolumeOutline outline) {
    // Read first, because the next line moves the outline away. Extent needs the new one in
    // `order`.
    angles = outline.stages.size() > 1 ? kPlaneXZ : kPlaneXY;
    order.outline = std::make_shared<VolumeOutline>(std::move(outline));
    // Far enough to see all of it.
    const QVector3D half = Extent() / 2;
    const bool isFlat = angles == kPlaneXY;
    // The larger half of the face towards the camera, with a tenth to spare, sets the distance,
    // and half the depth is added for the near side. A flat volume with halves 2, 1 and 0.05 gives
    // 2.2 / tan(22.5°) + 0.05, about 5.36; small ones stay at 4.
    const double seen = std::max(half.x(), isFlat ? half.y() : half.z()) * kRoomAround;
    SetDistance(std::max(kUsualDistance,
                         seen / std::tan(qDegreesToRadians(kFieldOfView / 2)) + (isFlat ? half.z() : half.y())));
}

void CVolumeView::SetAngles(const QPointF &degrees) {
    angles = degrees;
    Redraw();
}

void CVolumeView::SetDistance(double newDistance) {
    distance = qBound(kNearest, newDistance, kFarthest);
    Redraw();
}

// --- Places

QVector3D CVolumeView::Extent() const {
    return order.outline ? kCells.Extent(order.outline->size, int(order.outline->stages.size())) : QVector3D();
}

// Half a cell leads to its middle, and half the extent is taken off so that the volume's middle is
// the origin, about which Camera turns.
QVector3D CVolumeView::CentreOf(const QVector3D &cell) const {
    return cell * kCells.Pitch() + (kCells.size - Extent()) / 2;
}

QMatrix4x4 CVolumeView::Camera() const {
    QMatrix4x4 camera;
    camera.translate(0, 0, float(-distance));
    camera.rotate(float(angles.x()), 0, 1, 0);
    camera.rotate(float(angles.y()), 1, 0, 0);
    return camera;
}

// `reach` is the radius of a sphere round the whole volume plus 1, so the clipping planes hold it
// at any angle. The near plane must stay positive even when the camera is inside that sphere,
// hence the floor of 0.05.
QMatrix4x4 CVolumeView::Projection() const {
    const float reach = Extent().length() / 2 + 1;
    QMatrix4x4 projection;
    projection.perspective(kFieldOfView, float(width()) / float(height()), std::max(0.05f, float(distance) - reach),
                           float(distance) + reach);
    return projection * Camera();
}

QPoint CVolumeView::PlaceOf(const QVector3D &cell) const {
    QMatrix4x4 projection = Projection();
    projection.rotate(kTilt, 1, 0, 0);
    const QVector3D seen = projection.map(CentreOf(cell));
    // From -1..1 to widget pixels, with y turned over: at width 200, x 0 becomes 100, and y 1
    // becomes the top edge.
    return QPointF((1 + seen.x()) * width() / 2, (1 - seen.y()) * height() / 2).toPoint();
}

std::optional<QVector3D> CVolumeView::CellAt(const QPoint &point) const {
    if (!order.outline) {
        return {};
    }
    // The picker works in a mirror image of the volume's frame.
    const QVector3D mirror(1, -1, 1);
    // Takes the volume's frame to the eye's; its inverse gives the eye's place and upright axis in
    // the volume's frame.
    QMatrix4x4 toEye = Camera();
    toEye.rotate(kTilt, 1, 0, 0);
    const QMatrix4x4 fromEye = toEye.inverted();
    C3DCellPicker picker{
        size(), kFieldOfView, fromEye.map(QVector3D()) * mirror, {}, fromEye.mapVector({0, -1, 0}) * mirror, {}};
    const VolumeOutline &outline = *order.outline;
    for (size_t stage = 0; stage < outline.stages.size(); ++stage) {
        // Each cell of the outline becomes a sphere half a cell in radius. Its centre is mirrored
        // like the eye, while the cell stored with it stays as it is and can be returned directly.
        ForEachCell(outline.size, outline.stages[stage], [&](const QPointF &place) {
            const QVector3D cell = QVector3D(place) + QVector3D(0, 0, float(stage));
            picker.spheres.push_back({CentreOf(cell) * mirror, cell, kCells.size.x() / 2});
        });
    }
    const auto hit = picker.Pick(picker.MakeRay(point));
    return hit ? std::optional(hit->cell) : std::nullopt;
}

// --- Pictures

void CVolumeView::Redraw() {
    // A running timer is not started again, since that would put off its tick for as long as
    // changes keep coming.
    isOutdated = true;
    if (!timer.isActive()) {
        timer.start(kPollMs, this);
    }
}

void CVolumeView::timerEvent(QTimerEvent *) {
    // Asked before Take: a picture finished between the two calls then still counts as busy, and
    // the next tick fetches it. In the other order the timer could stop with that picture left
    // behind.
    const bool isBusy = mailbox.IsBusy();
    if (mailbox.Take(shown) || CGlThread::ForViews().IsUnavailable()) {
        update();
    }
    if (isBusy) {
        return;
    }
    // A hidden view skips the exchange and stays outdated; showEvent starts the timer again. After
    // a post the timer runs on, to fetch the result, and stops at the first idle tick with nothing
    // due.
    if (isVisible() && std::exchange(isOutdated, false)) {
        order.projection = Projection();
        mailbox.Post<CVolumePainter>(size() * devicePixelRatioF(), order);
    } else {
        timer.stop();
    }
}

void CVolumeView::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    shown.isNull() ? painter.fillRect(rect(), order.background) : painter.drawImage(rect(), shown);
    painter.drawText(rect(), Qt::AlignCenter,
                     notice.isEmpty() && CGlThread::ForViews().IsUnavailable() ? CGlThread::UnavailableText() : notice);
}

// --- Mouse

void CVolumeView::mousePressEvent(QMouseEvent *event) {
    // A second button does not disturb a drag that is under way.
    if (drag != Drag::None) {
        return;
    }
    pressPoint = lastPoint = event->pos();
    if (event->button() == Qt::RightButton) {
        drag = Drag::Zoom;
        setCursor(Qt::BlankCursor);
    } else if (!Pick(pressPoint)) {
        drag = Drag::Rotate;
    }
}

void CVolumeView::mouseMoveEvent(QMouseEvent *event) {
    // Ten pixels make one unit, so a move of 50 pixels turns by 5 degrees or changes the distance
    // by 5.
    const QPointF way = QPointF(event->pos() - std::exchange(lastPoint, event->pos())) / kPixelsPerUnit;
    if (drag == Drag::Zoom) {
        SetDistance(distance + way.y());
    } else if (drag == Drag::Rotate) {
        SetAngles(angles + way);
    }
}

void CVolumeView::mouseReleaseEvent(QMouseEvent *) {
    if (std::exchange(drag, Drag::None) == Drag::Zoom) {
        // The hidden pointer may have wandered far while zooming, so it returns to where the press
        // was.
        MovePointer(mapToGlobal(pressPoint));
        unsetCursor();
    }
}

void CVolumeView::wheelEvent(QWheelEvent *event) {
    // A usual wheel notch of 120 brings the camera 1.2 closer.
    SetDistance(distance - event->angleDelta().y() / kWheelPerUnit);
}
