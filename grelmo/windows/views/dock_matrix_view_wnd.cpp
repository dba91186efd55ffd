/*
 * Holds the matrix view in a dock and connects it with the project, the stored options and the
 * commands on matrices. Title buttons and the view's context menu lead to those commands, which
 * check locks where they change the project. The camera comes from the options at the start, from
 * the project after loading, and goes back to both through StoreView and StorePlaces. The options
 * dialog works on the live project, so its old state is kept here for a rejection.
 */
#include "grelmo/windows/views/dock_matrix_view_wnd.h"

#include <QDialog>
#include <QMenu>

#include "common/widgets/modal_boxes.h"
#include "common/widgets/program/window_places.h"
#include "grelmo/project/access.h"
#include "grelmo/project/project.h"
#include "grelmo/project/settings/options_store.h"
#include "grelmo/windows/main_wnd.h"
#include "grelmo/windows/selections/selection_commands.h"
#include "grelmo/windows/views/beside_view.h"
#include "grelmo/windows/views/matrix_view.h"

namespace {

// The options keep the camera in whole hundredths: a zoom of 12.346 is stored as 1235 and comes
// back as 12.35.
constexpr double kHundredths = 100;

bool May(LockFeature feature) {
    return GetMainWnd().Lock().CheckLock(feature);
}

/// An open editor holds parts of the matrices.
bool MayChangeMatrices() {
    return GetMainWnd().Matrices() && !GetMainWnd().IsEditorOpen();
}

}  // namespace

CDockMatrixViewWnd::CDockMatrixViewWnd(QWidget *parent)
    : OLDockWidget("View", Text::View, parent), view(new CMatrixView(this)) {
    addMatrixAction = AddTitleAction(Icon32::Add, Text::Add, [] {
        if (MayChangeMatrices() && May(kLockAddButtons)) {
            GetMainWnd().Matrices()->AddMatrix();
        }
    });
    markersAction = AddTitleAction(Icon32::MarkersHidden, Text::Marker, [this] { ShowMarkers(!showsMarkers); });
    optionsAction = AddTitleAction(Icon32::Options, Text::Options, [this] { Options(); });
    outputAction = AddTitleAction(Icon32::OutputClosed, Text::Output, [this] { switchVideoOutput(); });
    renderingAction = AddTitleAction({}, Text::Rendering, [this] { EnableRendering(!GetOptions()->rendering); });
    // Hidden until what they need is there. ShowMarkers uses the tools and Options the dialogs
    // without asking, so SetTools and SetDialogs must come before those buttons can be clicked.
    for (QAction *later : {addMatrixAction, markersAction, optionsAction, outputAction}) {
        later->setVisible(false);
    }
    AddTitleLabel();
    AddTitleButtons();
    setWidget(view);

    const auto &stored = GetOptions()->view;
    view->camera.SetZoom(stored.zoom / kHundredths);
    view->camera.centre = QPointF(stored.x, stored.y) / kHundredths;
    EnableRendering(GetOptions()->rendering);
    // From here on, editors placed beside the view can find it and report what they cover.
    GetMainWnd().matrixView = view;
    connect(view, &CMatrixView::menuWanted, this, &CDockMatrixViewWnd::FillMenu);
}

void CDockMatrixViewWnd::SetTools(ViewTools &viewTools) {
    tools = &viewTools;
    // The view calls the tools while it ticks and paints, so they must be set before that begins
    // and must outlive it.
    view->SetTools(viewTools);
    markersAction->setVisible(true);
}

void CDockMatrixViewWnd::SetDialogs(ViewDialogs &viewDialogs) {
    dialogs = &viewDialogs;
    optionsAction->setVisible(true);
}

void CDockMatrixViewWnd::RefreshView(bool fit) {
    ProjectContent &content = GetProject()->content;
    // The outlines go first, then the camera fits the new layout, and last a position from the
    // project overrides that. The exchange uses the position up, so a later refresh keeps to the
    // fit.
    view->Rebuild();
    view->HideSelectedMatrix();
    view->camera.Fit(content.layout, fit);
    if (std::exchange(content.view.hasPosition, false)) {
        view->camera.SetZoom(content.view.zoom);
        view->camera.centre = {content.view.x, content.view.y};
    }
    addMatrixAction->setVisible(GetMainWnd().Matrices());
    // Needs switchVideoOutput to be set before the refresh, else the button stays hidden.
    outputAction->setVisible(switchVideoOutput && !content.layout.is3D);
}

void CDockMatrixViewWnd::SetVideoOutputIcon(bool isOpen) {
    outputAction->setIcon(CSkinManager::Picture(isOpen ? Icon32::OutputOpen : Icon32::OutputClosed));
}

void CDockMatrixViewWnd::LoadPicture() {
    // If the file cannot be read, SetBackgroundPicture turns shown off in the project.
    if (const ViewBackground background = GetProject()->content.view.background; background.shown) {
        view->SetBackgroundPicture(background.file);
    }
}

void CDockMatrixViewWnd::ProjectClosing() {
    if (optionsDialog) {
        // The finished handler runs inside this call and writes the old look back through
        // GetProject(), so the project must still be there.
        optionsDialog->reject();
    }
}

void CDockMatrixViewWnd::ProjectLoaded(bool isNew) {
    LoadPicture();
    RefreshView(isNew);
}

void CDockMatrixViewWnd::StoreView() {
    // The cover is set aside while the camera is stored and comes back in the queued call, when
    // the event loop runs again. Whoever saves must have read the ViewOptions by then.
    view->MindCover(false);
    ViewOptions &stored = GetProject()->content.view;
    stored.hasPosition = true;
    stored.zoom = float(view->camera.zoom);
    stored.x = float(view->camera.centre.x());
    stored.y = float(view->camera.centre.y());
    // The mark is for this save alone: the next refresh must not go back to this camera.
    QMetaObject::invokeMethod(
        this,
        [this] {
            GetProject()->content.view.hasPosition = false;
            view->MindCover(true);
        },
        Qt::QueuedConnection);
}

void CDockMatrixViewWnd::StorePlaces() {
    auto &stored = GetOptions()->view;
    stored.zoom = qRound(view->camera.zoom * kHundredths);
    stored.x = qRound(view->camera.centre.x() * kHundredths);
    stored.y = qRound(view->camera.centre.y() * kHundredths);
}

void CDockMatrixViewWnd::TimerTick(int elapsedMs) {
    view->Tick(elapsedMs);
}

void CDockMatrixViewWnd::HighlightMatrix(int index) {
    if (index < 0) {
        view->HideSelectedMatrix();
    } else {
        view->ShowSelectedMatrix(index);
    }
}

void CDockMatrixViewWnd::MatrixGone(int) {
    view->Rebuild();
}

void CDockMatrixViewWnd::FillMenu(QMenu *menu) {
    const CProject &project = *GetProject();
    const int index = view->SelectedMatrix();
    const CMatrix *matrix = project.Layout().matrices.At(index);
    // Null while an editor is open, and then the menu offers neither Edit nor Remove.
    MatrixCommands *commands = MayChangeMatrices() ? GetMainWnd().Matrices() : nullptr;
    const auto add = [&](SkinPicture icon, const QString &text, std::optional<LockFeature> lock,
                         std::function<void()> run) {
        // Lock and index are checked when the command is chosen, as both may have changed since
        // the menu was built. The index is a copy, because the view's selected matrix may be
        // another one by then.
        menu->addAction(CSkinManager::Picture(icon), text, this, [lock, run, index] {
            if ((!lock || May(*lock)) && GetProject()->Layout().matrices.IsValid(index)) {
                run();
            }
        });
    };
    add(Icon32::Information, Translate(Text::Information), {}, [this, index] { ShowMatrixInfo(index); });
    if (commands) {
        add(Icon32::Edit, Translate(Text::Edit), kLockEditButtons, [commands, index] { commands->EditMatrix(index); });
    }
    // A volume gets no further than information and editing; the rest is for a single flat matrix.
    if (!matrix || project.Layout().is3D) {
        return;
    }
    // The text names the kind to switch to: a matrix that puts out Rgb offers "Dimmer", otherwise
    // "RGB".
    if (matrix->colorKind == ColorKind::RgbAndDimmer) {
        add(Icon16::Color, Translate(Text::Output) + (matrix->outputKind == OutputKind::Rgb ? " : Dimmer" : " : RGB"),
            {}, [this, index] { SwitchMatrixOutput(index); });
    }
    if (dialogs) {
        add(Icon32::Picture, Translate(Text::Background), kLockEditButtons,
            [this, index] { dialogs->EditBackground(index); });
    }
    // The last matrix cannot be removed, nor can another while the play slots hold items.
    if (commands && project.Layout().matrices.Count() > 1 && !project.playSlots.HasItems()) {
        add(Icon32::Remove, Translate(Text::Remove), kLockAddButtons,
            [commands, index] { commands->RemoveMatrix(index); });
    }
}

void CDockMatrixViewWnd::ShowMatrixInfo(int index) {
    if (dialogs && GetProject()->content.dmxOutput) {
        dialogs->ShowMatrixInfo(index);
        return;
    }
    // The plain box stands in when there is no dialog or no dmxOutput. Without dmxOutput the name
    // comes from the place in the list: index 0 gives "DVI Matrix #1".
    const CMatrix &matrix = *GetProject()->Layout().matrices.At(index);
    const QString name =
        GetProject()->content.dmxOutput ? matrix.name : QStringLiteral("DVI Matrix #%1").arg(index + 1);
    ShowInformation(
        this, Translate(Text::Information),
        name + "\n\n" + Translate(Text::Size) + QStringLiteral(" : %1 x %2").arg(matrix.width).arg(matrix.height));
}

void CDockMatrixViewWnd::SwitchMatrixOutput(int index) {
    OutputKind &kind = GetProject()->Layout().matrices.At(index)->outputKind;
    kind = kind == OutputKind::Rgb ? OutputKind::Dimmer : OutputKind::Rgb;
    // The patch is renewed once the new kind is in place, not before.
    GetProject()->UpdatePatch();
    GetMainWnd().SetModified();
}

void CDockMatrixViewWnd::ShowMarkers(bool on) {
    showsMarkers = on;
    markersAction->setIcon(CSkinManager::Picture(on ? Icon32::MarkersShown : Icon32::MarkersHidden));
    tools->ShowMarkers(on);
    view->update();
}

void CDockMatrixViewWnd::EnableRendering(bool on) {
    GetOptions()->rendering = on;
    renderingAction->setIcon(CSkinManager::Picture(on ? Icon32::RenderingOn : Icon32::RenderingOff));
    view->SetRenderingEnabled(on);
}

void CDockMatrixViewWnd::Options() {
    // While the dialog is open, a further call just brings it to the front. The state to go back
    // to remains the one from when it was made.
    if (!optionsDialog) {
        const ProjectContent &content = GetProject()->content;
        // Copies taken before the dialog exists, so nothing that it changes can reach them.
        const auto restore = [this, look = content.view, cells = content.layout.cells, camera = view->camera,
                              dims = GetOptions()->view.showIntensity] {
            GetProject()->content.view = look;
            if (QRect &picture = GetProject()->content.view.background.rect; picture.isValid()) {
                // The rectangle is in pixels of the view: the old camera tells where it lay on the
                // plane, the current one where that place is now.
                picture = view->camera.PlaneToScreen(camera.ScreenToPlane(picture));  // he may have looked elsewhere
            }
            GetProject()->Layout().SetCells(cells);
            GetMapper().state.showIntensity = GetOptions()->view.showIntensity = dims;
            // The view may hold a picture chosen in the dialog, so the restored file is read
            // again.
            LoadPicture();
        };
        optionsDialog = dialogs->NewOptionsDialog(this);
        // A reference into the options: the handler below writes the last place straight back into
        // it.
        QRect &place = GetOptions()->dialogRects[COptionsStore::ViewOptionsDialog];
        PlaceBesideView(*optionsDialog, place);
        connect(optionsDialog, &QDialog::finished, this, [this, restore, &place](int result) {
            place = CWindowPlaces::PlaceOf(*optionsDialog);
            if (result == QDialog::Accepted) {
                GetMainWnd().SetModified();
            } else {
                restore();
            }
            // Needed after both results, because the dialog has changed look and cells while it
            // was open and a rejection changes them back.
            FollowMatrices();
            GetMapper().ViewsOutdated(View::Selections);
            view->Rebuild();
            // Cleared first, so that the next call makes a new dialog. It is deleted later because
            // this runs inside the dialog's own signal.
            std::exchange(optionsDialog, nullptr)->deleteLater();
        });
    }
    optionsDialog->show();
    optionsDialog->raise();
    optionsDialog->activateWindow();
}
