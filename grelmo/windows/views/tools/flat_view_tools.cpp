/*
 * Passes a press in the flat view to the picture handles or the rubber band, and its moves and
 * release to the same one. HitOverlay lets the handles take it; failing that, BeginBand starts a
 * band. Drag and Release keep no note of the choice but ask whether a handle is held. The markers
 * take no press: they bend the points of a band and are painted.
 */
#include "grelmo/windows/views/tools/flat_view_tools.h"

#include <QFileInfo>
#include <QGuiApplication>
#include <QMenu>
#include <QMouseEvent>

#include "common/base/texts.h"
#include "grelmo/project/access.h"
#include "grelmo/project/project.h"
#include "grelmo/widgets/skin_manager.h"
#include "grelmo/windows/selections/selection_commands.h"

CFlatViewTools::CFlatViewTools(CMatrixView &view)
    : QObject(&view), view(view), markers(view.camera), handles(view.camera) {
    connect(&view, &CMatrixView::selectionStopped, this, AnnounceSelection);
}

bool CFlatViewTools::HasMarkers() const {
    return showsMarkers && !GetProject()->Layout().is3D;
}

bool CFlatViewTools::HitOverlay(const QPoint &point) {
    return handles.Press(point);
}

QPoint CFlatViewTools::Snap(const QPoint &point) const {
    return HasMarkers() ? markers.SnapToMarkers(point) : point;
}

bool CFlatViewTools::BeginBand(const QPoint &point) {
    band.Begin(view.camera.ScreenToPlane(point), QGuiApplication::keyboardModifiers().testFlag(Qt::ControlModifier));
    // Lets the marked cells show while the band is drawn; Release turns this off again.
    view.highlight = true;
    return true;
}

void CFlatViewTools::Drag(const QMouseEvent &event) {
    const bool keepsAspect = event.modifiers().testFlag(Qt::ShiftModifier);
    if (handles.IsHeld()) {
        // An empty size leaves the aspect free.
        handles.DragHandle(event.pos(), keepsAspect ? view.PictureSize() : QSize());
        view.update();
    } else {
        band.MoveTo(view.camera.ScreenToPlane(Snap(event.pos())), keepsAspect);
    }
}

void CFlatViewTools::Release() {
    if (handles.IsHeld()) {
        handles.Release();
    } else {
        view.highlight = false;
        band.End();
    }
}

void CFlatViewTools::Paint(QPainter &painter) const {
    if (HasMarkers()) {
        markers.DrawMarkers(painter);
    }
    if (handles.AreShown()) {
        handles.DrawHandles(painter);
    }
}

void CFlatViewTools::FillMenu(QMenu &menu) {
    CCurrentChoices &choices = GetProject()->choices;
    // Compares addresses, not contents: the entry is left out when the current selection is the
    // project's whole selection itself.
    if (!HasMarkers() || &choices.Selection() == &choices.WholeSelection()) {
        return;
    }
    menu.addSeparator();
    menu.addAction(CSkinManager::Picture(Icon32::MarkersHidden), Translate(Text::AddMarker), this, [this] {
        // Reads the selection when the entry is clicked, not when the menu is filled.
        markers.AddMarkers(GetProject()->choices.Selection());
        view.update();
    });
}

void CFlatViewTools::ShowMarkers(bool on) {
    showsMarkers = on;
    // Switching on or off drops the area borders, so the next start has just the centre lines.
    markers.ClearMarkers();
}

void CFlatViewTools::EnableBackgroundPicture(bool on) {
    const CProject &project = *GetProject();
    handles.Show(on && !project.Layout().is3D && QFileInfo::exists(project.content.view.background.file));
    view.update();
}

void CFlatViewTools::FollowCamera() {
    if (view.isVisible()) {  // before that its size says nothing
        handles.FollowCamera();
    }
}

void CFlatViewTools::ProjectLoaded(bool) {
    markers.ClearMarkers();
    handles.Show(false);
    // Otherwise a new project whose rectangle equals the last one's would get the old place in the
    // plane.
    handles.ForgetPlace();
}

void CFlatViewTools::MatrixGone(int) {
    // A border doesn't know its matrix, so all of them go.
    markers.ClearMarkers();
}
