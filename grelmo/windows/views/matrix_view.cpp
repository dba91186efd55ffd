/*
 * Shows the matrices from images that a painter renders elsewhere, and turns mouse and keys into
 * camera moves, matrix moves and work for the tools. Each tick may gather camera, frames and look
 * into an order, which goes to the mailbox if it differs from the last one posted; a later tick
 * takes the finished image and paintEvent draws it. A mouse press decides what the drag does until
 * the release. The pad and the arrow keys share one held direction, which pans the view or steps a
 * matrix.
 */
#include "grelmo/windows/views/matrix_view.h"

#include <QMenu>
#include <QMouseEvent>
#include <QPainter>

#include "common/media/read_picture.h"
#include "common/widgets/move_pointer.h"
#include "common/widgets/popup_menu.h"
#include "grelmo/project/access.h"
#include "grelmo/project/project.h"
#include "grelmo/widgets/skin_manager.h"
#include "grelmo/windows/main_wnd.h"
#include "grelmo/windows/selections/selection_commands.h"
#include "grelmo/windows/views/beside_view.h"

namespace {

constexpr double kPanStep = 0.2;  // in each tick
// A drag of 50 pixels changes zoom or angles by 5; a wheel turn of 120 changes the zoom by 1.2.
constexpr double kPixelsPerUnit = 10, kWheelPerUnit = 100;
constexpr float kVolumeTilt = 90;

// Qt numbers the arrow keys in a row as Left, Up, Right, Down, so the table must keep that order.
NavigationTile ArrowOf(int key) {
    constexpr NavigationTile kArrows[] = {NavigationTile::Left, NavigationTile::Up, NavigationTile::Right,
                                          NavigationTile::Down};
    return key >= Qt::Key_Left && key <= Qt::Key_Down ? kArrows[key - Qt::Key_Left] : NavigationTile::None;
}

std::shared_ptr<const ViewOutlines> MakeOutlines(const ProjectContent &content) {
    auto outlines = std::make_shared<ViewOutlines>();
    const CMatrixLayout &layout = content.layout;
    // A volume gets a single outline. A 3D layout without matrices falls through and gives an
    // empty list.
    if (layout.is3D && !layout.matrices.IsEmpty()) {
        outlines->volume.emplace(layout, kVolumeTilt);
        return outlines;
    }
    for (const auto &matrix : layout.matrices) {
        outlines->matrices.emplace_back(*matrix, layout.cells, content.view.separateCells);
    }
    return outlines;
}

/// Towards 0, in thousandths, so that matrices meet cell to cell.
double SnapToPitch(double value, float pitch) {
    // With a pitch of 0.5 the step is 500: 1.27 becomes 1270 / 500 = 2 steps, so 1.0, and -1.27
    // becomes -1.0. The least step of 1 keeps a tiny pitch from dividing by zero.
    const qint64 step = std::max(1, qRound(pitch * 1000));
    return double(qRound64(value * 1000) / step * step) / 1000;
}

bool HasOwnSelection(CProject &project) {
    // Compares addresses, not contents: without a choice of the user, Selection() is the whole
    // selection itself.
    return &project.choices.Selection() != &project.choices.WholeSelection();
}

}  // namespace

CMatrixView::CMatrixView(QWidget *parent) : QWidget(parent) {
    // Qt does not clear the widget then, so paintEvent has to fill all of it.
    setAttribute(Qt::WA_OpaquePaintEvent);
    setMinimumSize(120, 120);
}

void CMatrixView::Rebuild() {
    // Just dropped here; the next order builds them from the project as it is then. Orders that
    // hold the old outlines keep them alive.
    outlines.reset();
    movesMatrix = false;  // it may be another one now
}

// Collects what one picture needs, so that the painter need not look into the project. Needs a
// project and the tools.
CViewPainter::Order CMatrixView::MakeOrder() {
    CProject &project = *GetProject();
    const ViewOptions &look = project.content.view;
    if (!outlines) {
        outlines = MakeOutlines(project.content);
    }
    // The tools catch up with the camera before their band is read below.
    tools->FollowCamera();
    CViewPainter::Order order;
    order.camera = camera;
    order.background = look.color.isValid() ? look.color : CSkinManager::Color(SkinColor::View);
    order.outlines = outlines;
    order.cellAlpha = look.cellAlpha;
    for (const auto &matrix : project.Layout().matrices) {
        order.places.emplace_back(matrix->viewOffsetX, matrix->viewOffsetY, matrix->backgroundAlpha);
    }
    // Copies of their own: shared ones would make the next tick allocate.
    const Frames &frames = project.frames;
    for (size_t i = 0; i < frames.frameImages.size(); ++i) {
        order.images.push_back(frames.frameImages[i].copy());
        // The marks go onto the copy, so the project's frames stay as they were rendered.
        if (highlight && i < frames.highlightImages.size()) {
            QPainter(&order.images.back()).drawImage(0, 0, frames.highlightImages[i]);
        }
    }
    if (look.background.shown) {
        const QRectF place = look.background.rect;
        order.picture = picture;
        order.pictureOpacity = look.background.opacity;
        // The picture's place is kept in pixels of the view, so the current camera turns its
        // corners into points of the plane.
        order.pictureRect = look.background.fit ? camera.Visible()
                                                : QRectF(camera.ScreenToPlane(place.topLeft()),
                                                         camera.ScreenToPlane(place.bottomRight()));
    }
    // The chosen areas are left out while a matrix is dragged.
    if (drag != Drag::Matrix && HasOwnSelection(project)) {
        order.areas = project.choices.Selection().areaRects;
    }
    order.rubberBand = tools->Band();
    return order;
}

void CMatrixView::Tick(int elapsedMs) {
    // A held direction pans in each tick, unless the pad is moving a matrix: StepMatrix then acts
    // on presses.
    if (!movesMatrix) {
        camera.centre -= pad.Direction() * kPanStep;
    }
    // Before the return below, so that the recorder is served even when the view is hidden or
    // rendering is off.
    recorder.Tick(elapsedMs, [this] { return MakeOrder(); });
    if (!isRendering || !isVisible() || window()->isMinimized()) {
        return;
    }
    // Without a rendering thread no image comes, and the repaint is for the text that says so.
    if (mailbox.Take(shown) || (shown.isNull() && CGlThread::ForViews().IsUnavailable())) {
        update();
    }
    // One order at a time. What changes meanwhile is not lost, as the next free tick builds its
    // order from the latest state.
    if (mailbox.IsBusy()) {
        return;
    }
    if (CViewPainter::Order order = MakeOrder(); !(order == posted)) {
        posted = std::move(order);
        // In device pixels: a 400 x 300 view at a ratio of 2 asks for 800 x 600.
        mailbox.Post<CViewPainter>(size() * devicePixelRatioF(), posted);
    }
}

bool CMatrixView::SetBackgroundPicture(const QString &path) {
    ViewBackground &background = GetProject()->content.view.background;
    picture = ReadPicture(path);
    // On failure the view has no picture and the project shows none, but the old file name stays.
    background.shown = !picture.isNull();
    if (background.shown) {
        background.file = path;
    }
    return background.shown;
}

void CMatrixView::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    if (shown.isNull()) {
        painter.fillRect(rect(), CSkinManager::Color(SkinColor::View));
    } else {
        painter.drawImage(rect(), shown);
    }
    if (CGlThread::ForViews().IsUnavailable()) {
        painter.drawText(rect(), Qt::AlignCenter, CGlThread::UnavailableText());
    }
    tools->Paint(painter);
    pad.Paint(painter, size());
}

void CMatrixView::resizeEvent(QResizeEvent *) {
    camera.size = size();
    MindCover(true);
}

void CMatrixView::SetCover(const QRect &globalPlace) {
    // Kept in global coordinates; MindCover turns it into the view's own.
    cover = globalPlace;
    MindCover(true);
}

void CMatrixView::MindCover(bool on) {
    // For a view at (100, 50) on the screen, a cover at (500, 50) lies at (400, 0) here. With on
    // false the view counts as uncovered.
    const QRect part = on ? PartBeside(rect(), cover.translated(-mapToGlobal(QPoint()))) : QRect();
    if (std::exchange(camera.uncovered, part) != part) {
        tools->FollowCamera();
    }
}

void CMatrixView::ShowSelectedMatrix(int index) {
    MatrixImages &marks = GetProject()->frames.highlightImages;
    for (size_t i = 0; i < marks.size(); ++i) {
        // An index outside the list, such as -1, clears the marks of all matrices.
        marks[i].fill(int(i) == index ? Qt::red : Qt::transparent);
    }
    highlight = true;
}

bool CMatrixView::HitMatrix(const QPointF &point) {
    const CMatrixLayout &layout = GetProject()->Layout();
    selected = -1;
    for (int i = 0; i < layout.matrices.Count(); ++i) {
        const CMatrix &matrix = *layout.matrices.At(i);
        if (PlaneRectOf(matrix, layout.cells).contains(point)) {
            // The search goes on, so of overlapping matrices the last in the list wins. Its place
            // now is where DragMatrix will measure from.
            selected = i;
            placeAtPress = {matrix.viewOffsetX, matrix.viewOffsetY};
        }
    }
    ShowSelectedMatrix(selected);
    // ShowSelectedMatrix has switched the highlight on, so a miss must switch it off afterwards.
    highlight = selected >= 0;
    return highlight;
}

void CMatrixView::mousePressEvent(QMouseEvent *event) {
    // A second mouse button during a drag must not change what the drag does.
    if (drag != Drag::None) {
        return;
    }
    setFocus();
    update();
    pressPoint = lastPoint = event->pos();
    if (tools->HitOverlay(pressPoint)) {
        drag = Drag::Tool;
    } else if (pad.Press(size(), pressPoint)) {
        PressPad();
    } else if (!GetProject()->Layout().is3D) {
        PressFlat(*event);
    } else if (event->button() == Qt::RightButton) {
        // A volume is handled as a whole, and matrix 0 stands for it in the menu's commands.
        selected = 0;
        ShowContextMenu(event->globalPos());
    } else {
        drag = Drag::Rotate;
    }
}

void CMatrixView::PressFlat(const QMouseEvent &event) {
    movesMatrix = highlight = false;
    // Snapped before the hit test and the band, so both start from the same point.
    pressPoint = tools->Snap(pressPoint);
    if (event.modifiers().testFlag(Qt::ShiftModifier)) {
        drag = HitMatrix(camera.ScreenToPlane(pressPoint)) ? Drag::Matrix : Drag::None;
    } else if (event.button() != Qt::RightButton) {
        drag = tools->BeginBand(pressPoint) ? Drag::Tool : Drag::None;
    } else if (HitMatrix(camera.ScreenToPlane(pressPoint))) {
        ShowContextMenu(event.globalPos());
    } else {
        // The right button beside the matrices zooms. The pointer is hidden, and the release puts
        // it back where it was pressed.
        drag = Drag::Zoom;
        setCursor(Qt::BlankCursor);
    }
}

void CMatrixView::PressPad() {
    CProject &project = *GetProject();
    if (pad.held == NavigationTile::Center) {
        camera.Fit(project.Layout(), false);
    }
    if (pad.Direction().isNull()) {
        return;
    }
    // The stages of a volume have no places of their own.
    if (!movesMatrix && !project.Layout().is3D && HasOwnSelection(project) &&
        project.choices.GetSelectionFirstMatrix() >= 0) {
        // The first press with a selection of its own turns the pad from panning to moving that
        // selection's first matrix. The index is read before StopSelection ends the selection.
        // Later presses go on with the same matrix until Rebuild or a press on the flat view.
        movesMatrix = true;
        selected = project.choices.GetSelectionFirstMatrix();
        ShowSelectedMatrix(selected);
        project.choices.StopSelection();
        emit selectionStopped();
    }
    StepMatrix();
}

void CMatrixView::StepMatrix() {
    CProject &project = *GetProject();
    if (const CMatrix *matrix = project.Layout().matrices.At(selected); matrix && movesMatrix) {
        const QVector3D pitch = project.Layout().cells.Pitch();
        // One pitch for each press or key event, so the matrix moves by whole cells from where it
        // is.
        SetMatrixPosition({matrix->viewOffsetX + pad.Direction().x() * pitch.x(),
                           matrix->viewOffsetY + pad.Direction().y() * pitch.y()});
        FollowMatrices();
    }
}

void CMatrixView::DragMatrix(const QPointF &point) {
    // Measured from the press, not from the last move, so rounding does not add up. With a pitch
    // of 0.5 and a start at (1, 1), a way of (1.3, -0.6) leads to x = 2.3, snapped to 2.0, and y =
    // 1.6, snapped to 1.5. The minus is there because offset and plane count y in opposite
    // directions.
    const QPointF way = point - camera.ScreenToPlane(pressPoint);
    const QVector3D pitch = GetProject()->Layout().cells.Pitch();
    SetMatrixPosition(
        {SnapToPitch(placeAtPress.x() + way.x(), pitch.x()), SnapToPitch(placeAtPress.y() - way.y(), pitch.y())});
}

void CMatrixView::SetMatrixPosition(const QPointF &place) {
    if (CMatrix *matrix = GetProject()->Layout().matrices.At(selected)) {
        matrix->viewOffsetX = float(place.x());
        matrix->viewOffsetY = float(place.y());
        GetMainWnd().SetModified();
    }
}

void CMatrixView::mouseMoveEvent(QMouseEvent *event) {
    // The way since the last event; the exchange stores the new point in the same step.
    const QPointF way = QPointF(event->pos() - std::exchange(lastPoint, event->pos())) / kPixelsPerUnit;
    if (drag == Drag::Tool) {
        tools->Drag(*event);
    } else if (drag == Drag::Matrix) {
        DragMatrix(camera.ScreenToPlane(event->pos()));
    } else if (drag == Drag::Zoom) {
        camera.SetZoom(camera.zoom + way.y());
    } else if (drag == Drag::Rotate) {
        camera.angles += way;
    }
}

void CMatrixView::mouseReleaseEvent(QMouseEvent *) {
    pad.held = NavigationTile::None;
    update();
    // Cleared before the branches, so the view is ready for a new drag whatever they call.
    const Drag ended = std::exchange(drag, Drag::None);
    if (ended == Drag::Tool) {
        tools->Release();
    } else if (ended == Drag::Matrix) {
        highlight = false;
        // Other windows follow at the end of the drag, not with each move.
        FollowMatrices();
    } else if (ended == Drag::Zoom) {
        MovePointer(mapToGlobal(pressPoint));
        unsetCursor();
    }
}

void CMatrixView::wheelEvent(QWheelEvent *event) {
    camera.SetZoom(camera.zoom - event->angleDelta().y() / kWheelPerUnit);
}

void CMatrixView::keyPressEvent(QKeyEvent *event) {
    if (ArrowOf(event->key()) == NavigationTile::None) {
        // Other keys go to the base class, which lets the parent have them.
        QWidget::keyPressEvent(event);
        return;
    }
    pad.held = ArrowOf(event->key());
    // Moves a matrix if the pad has taken one; otherwise this does nothing and Tick pans while the
    // key is held.
    StepMatrix();
}

void CMatrixView::keyReleaseEvent(QKeyEvent *event) {
    if (ArrowOf(event->key()) == NavigationTile::None) {
        QWidget::keyReleaseEvent(event);
        return;
    }
    pad.held = NavigationTile::None;
    update();
}

void CMatrixView::focusOutEvent(QFocusEvent *) {
    // The key's release will go elsewhere.
    pad.held = NavigationTile::None;
    update();
}

void CMatrixView::ShowContextMenu(const QPoint &globalPos) {
    QMenu *menu = NewPopupMenu(this);
    // The dock fills in its commands during this signal, so they come before those of the tools.
    // The mark on the matrix goes when the menu hides.
    emit menuWanted(menu);
    tools->FillMenu(*menu);
    connect(menu, &QMenu::aboutToHide, this, &CMatrixView::HideSelectedMatrix);
    PopUpBeside(*menu, globalPos);
}
