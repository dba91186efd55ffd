/*
 * Carries out the matrix commands: a dialog yields a new layout, a callback installs it, and
 * ShowChange then refreshes the view, marks the project as modified and saves it. The callback
 * lets the same dialogs serve both the open project and one that is still to be made. Normally it
 * runs after a DMX patch dialog has ended; while IsRescuing() holds it runs from the dialog's
 * accepted signal, since exec() may not return. Each path has to see to it that the layout is used
 * once.
 */
#include "grelmo/windows/matrices/matrix_commands.h"

#include "common/network/artnet_manager.h"
#include "common/widgets/modal_boxes.h"
#include "common/widgets/program/end_signals.h"
#include "common/widgets/program/window_places.h"
#include "grelmo/patch/patch_result.h"
#include "grelmo/project/access.h"
#include "grelmo/project/project.h"
#include "grelmo/project/settings/options_store.h"
#include "grelmo/windows/matrices/matrix_bg_dlg.h"
#include "grelmo/windows/matrices/matrix_info_dlg.h"
#include "grelmo/windows/matrices/view_options_dlg.h"
#include "grelmo/windows/options/options_host.h"
#include "grelmo/windows/patch/dmx_patch_dlg.h"
#include "grelmo/windows/patch/dvi_patch_dlg.h"
#include "grelmo/windows/patch/parts/patch_controls.h"
#include "grelmo/windows/views/beside_view.h"
#include "grelmo/windows/views/matrix_view.h"

namespace {

/// While a dialog waits for the user, nothing may replace the project: a second start of the program could.
class CProjectHold {
public:
    // The switch counts, so holds may be nested as long as each off is paired with an on.
    CProjectHold() { GetMainWnd().EnableFileActions(false); }
    ~CProjectHold() { GetMainWnd().EnableFileActions(true); }
    Q_DISABLE_COPY(CProjectHold)

private:
    CModalGuard modal;
};

/// It would be left without an area.
bool IsOnlyOn(const CMatrixSelection &selection, int matrix) {
    // A selection that uses no matrix at all counts as well. With matrices 0, 1 and 2, one that
    // uses 1 alone gives true for 1, one that uses 1 and 2 gives false.
    bool isElsewhere = false;
    for (int i = 0; i < GetProject()->Layout().matrices.Count(); ++i) {
        isElsewhere |= i != matrix && selection.UsesMatrix(i);
    }
    return !isElsewhere;
}

// Names the matrix and what depends on it, then asks. The index must be valid, since the matrix is
// read for its name.
bool ConfirmRemoval(QWidget &window, int matrix) {
    const ProjectContent &content = GetProject()->content;
    QStringList selections, buttons;
    for (const auto &selection : content.selections) {
        if (IsOnlyOn(*selection, matrix)) {
            selections << selection->name;
        }
    }
    for (const auto &button : content.triggerButtons) {
        // One such entry is enough to list the button, even if its other entries keep their areas.
        if (std::any_of(button->entries.begin(), button->entries.end(),
                        [matrix](const CTriggerEntry &entry) { return IsOnlyOn(entry.selection, matrix); })) {
            buttons << button->name;
        }
    }
    QString things = NameThings(Translate(Text::Matrix), {content.layout.matrices.At(matrix)->name});
    if (!selections.isEmpty()) {
        things += "\n\n" + NameThings(Translate(Text::EmptySelectionsGo), selections);
    }
    if (!buttons.isEmpty()) {
        things += "\n\n" + NameThings(Translate(Text::UsedByTriggerButtons), buttons);
    }
    const CProjectHold hold;
    return AskToRemove(&window, things);
}

}  // namespace

CMatrixCommands::CMatrixCommands(QWidget &mainWindow, CDockMatrixViewWnd &viewDock, NetworkOutputs &outputs)
    : QObject(&viewDock), window(mainWindow), dock(viewDock), networks(outputs) {
    dock.SetDialogs(*this);
}

// A null matrix stands for a new one. The hold covers either dialog and also the call of `use`, as
// both run inside this method.
bool CMatrixCommands::AskMatrices(bool dmxOutput, const CMatrixLayout &layout, const CMatrix *matrix, const Use &use) {
    const CProjectHold hold;
    return dmxOutput ? AskPatch(layout, matrix, use) : AskVideoSize(layout, matrix, use);
}

bool CMatrixCommands::AskPatch(const CMatrixLayout &layout, const CMatrix *matrix, const Use &use) {
    // Only a new matrix needs a free channel; one that is patched already can be edited in a full
    // layout.
    if (!matrix && FirstFreeChannel(layout) >= kAllChannels) {
        ShowError(&window, Translate(Text::Error), Translate(Text::NoFreeChannel));
        return false;
    }
    // Filled only when not rescuing. It carries the result out of the block below, so that `use`
    // runs after the dialog and the busy guard have ended, and doesn't run a second time after a
    // rescue.
    std::optional<CMatrixLayout> made;
    bool isAccepted = false;
    {
        const CBusyGuard busy;
        CDmxPatchDlg dialog(layout, matrix, GetProject()->universes, &window);
        // A reference into the options: the place is written back below after a cancel too.
        QRect &place = GetOptions()->dialogRects[COptionsStore::PatchDialog];
        CWindowPlaces::Restore(dialog, place);
        connect(&dialog, &QDialog::accepted, [&] {
            if (IsRescuing()) {  // the program may never come back from the dialog
                use(dialog.TakeResult());
            } else {
                made = dialog.TakeResult();
            }
        });
        isAccepted = dialog.exec() == QDialog::Accepted;
        place = CWindowPlaces::PlaceOf(dialog);
    }
    if (made) {  // the dialog has put the levels back
        use(std::move(*made));
    }
    return isAccepted;
}

bool CMatrixCommands::AskVideoSize(const CMatrixLayout &layout, const CMatrix *matrix, const Use &use) {
    CDviPatchDlg dialog(matrix ? matrix->Size() : QSize(), &window);
    // Gives false without calling `use` when the pixels don't fit, so the layout stays as it was.
    const auto take = [&] {
        CMatrixLayout made = MakeVideoLayout(dialog.MatrixSize());
        const bool fits = HasRoomFor(made, PixelsBeside(layout, matrix));
        if (fits) {
            use(std::move(made));
        }
        return fits;
    };
    bool isTaken = false;
    // In a rescue the size is taken inside the signal, and isTaken keeps the loop from taking it
    // again. Otherwise the loop does it once exec() has returned.
    connect(&dialog, &QDialog::accepted, [&] { isTaken = IsRescuing() && take(); });
    // The same dialog opens again after the warning, so the user can correct the size he entered.
    // Only a cancel leaves the loop with false.
    while (dialog.exec() == QDialog::Accepted) {
        if (isTaken || take()) {
            return true;
        }
        WarnOfTooManyPixels(&window);
    }
    return false;
}

bool CMatrixCommands::AskFirstMatrix(bool dmxOutput, const MakeProject &make) {
    std::optional<CMatrixLayout> kept;
    // Empties `kept` as it installs, so it may be called once only; after a rescue the `if (kept)`
    // below then doesn't make the project again. It refers to a local variable, so `make` must
    // call it before returning and not store it.
    const auto add = [&kept] { InstallMatrices(*GetProject(), *std::exchange(kept, std::nullopt), kNewMatrix); };
    const auto keep = [&](CMatrixLayout made) {
        kept = std::move(made);
        if (IsRescuing()) {
            make(add);
        }
    };
    const bool isAccepted = AskMatrices(dmxOutput, {}, nullptr, keep);
    // Only here has the hold of AskMatrices ended, so `make` replaces the project with that hold
    // released.
    if (kept) {
        make(add);
    }
    return isAccepted;
}

void CMatrixCommands::AddMatrix() {
    // A volume is patched as a whole, so adding to it means editing it from its first matrix.
    Patch(GetProject()->Layout().is3D ? 0 : kNewMatrix);
}

void CMatrixCommands::EditMatrix(int index) {
    if (GetProject()->Layout().matrices.IsValid(index)) {
        Patch(index);
    }
}

// The index goes two ways: it picks the matrix that the dialog starts from, and it tells
// InstallMatrices where the result belongs.
void CMatrixCommands::Patch(int index) {
    if (GetMainWnd().IsEditorOpen()) {
        return;
    }
    CProject &project = *GetProject();
    const CMatrixLayout &layout = project.Layout();
    const auto install = [&](CMatrixLayout made) { InstallMatrices(project, std::move(made), index); };
    if (AskMatrices(project.content.dmxOutput, layout, layout.matrices.At(index), install)) {
        ShowChange();
    }
}

void CMatrixCommands::RemoveMatrix(int index) {
    CProject &project = *GetProject();
    // The order counts: ConfirmRemoval reads the matrix, so the index is checked before it, and
    // nobody is asked under an open editor.
    if (GetMainWnd().IsEditorOpen() || !project.Layout().matrices.IsValid(index) || !ConfirmRemoval(window, index)) {
        return;
    }
    // A refusal leads to the warning alone; nothing is marked as modified or saved.
    if (project.editing.RemoveMatrix(index)) {
        ShowChange();
    } else {
        ShowWarning(&window, Translate(Text::Warning), Translate(Text::StopAllButtonsFirst));
    }
}

void CMatrixCommands::ShowChange() {
    // A flat view keeps its zoom as long as that shows all of it.
    const CMatrixLayout &layout = GetProject()->Layout();
    dock.RefreshView(layout.is3D);
    if (!layout.is3D) {
        dock.MatrixView().camera.MakeRoomFor(layout);
    }
    GetMapper().ViewsOutdated(View::Scenes | View::Selections | View::Shape);
    GetMainWnd().SetModified();
    GetMainWnd().AutoSave();
}

void CMatrixCommands::ShowMatrixInfo(int matrix) {
    const CModalGuard modal;
    // Null where there is no Art-Net output. The list of nodes is then empty, and each row of the
    // dialog says that no node is linked.
    const CArtNetManager *artNet = networks.ArtNet();
    CMatrixInfoDlg(GetProject()->Layout(), matrix, artNet ? artNet->Nodes() : QVector<CArtNetNode>(), &window).exec();
}

void CMatrixCommands::EditBackground(int matrix) {
    // The dialog holds a reference to a matrix of this project, so the project must not be
    // replaced before it closes.
    const CProjectHold hold;
    const auto changed = [this](bool picture) {
        // Only the picture needs a rebuild; a move of the slider just marks the project as
        // modified.
        if (picture) {
            dock.MatrixView().Rebuild();
        }
        GetMainWnd().SetModified();
    };
    CMatrixBgDlg dialog(*GetProject()->Layout().matrices.At(matrix), changed, &window);
    PlaceBesideView(dialog, {});
    dialog.exec();
}

QDialog *CMatrixCommands::NewOptionsDialog(QWidget *parent) {
    return new CViewOptionsDlg(dock.MatrixView(), parent);
}
