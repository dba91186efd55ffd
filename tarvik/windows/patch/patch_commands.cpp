/*
 * Turns the user's commands into changes of the working patch. The selection says which fixtures
 * are meant and the chooser which profile. The matrix commands meet in AskForPlan, which runs the
 * dialog and hands the plan to a callback, and the profile updates meet in ApplyProfile. Rename,
 * CommonProfile and EditMatrix read the first or last selected entry, so they need a selection
 * that isn't empty. The views aren't refreshed here; that is left to the caller.
 */
#include "tarvik/windows/patch/patch_commands.h"

#include <cmath>

#include "common/base/texts.h"
#include "common/widgets/message_box.h"
#include "common/widgets/modal_boxes.h"
#include "tarvik/document/patching/patch_copy.h"
#include "tarvik/document/patching/patch_selection.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/windows/matrix/matrix_dlg.h"
#include "tarvik/windows/patch/profile_chooser.h"

namespace {

constexpr int kLargestFirstSide = 10;

/// As square as it can be without an empty place.
QSize FindGrid(int count) {
    // Going down from the square root, the first divisor gives the squarest grid: 12 starts at 3
    // and gives 3 by 4. A prime such as 7 finds none and becomes a single row of 7.
    for (int columns = int(std::sqrt(count)); columns >= 2; --columns) {
        if (count % columns == 0) {
            return {columns, count / columns};
        }
    }
    return {count, 1};
}

}  // namespace

// What AskForPlan starts from. For a new matrix, start and freeFrom are the same position. For
// fixtures that exist already, freeFrom lies behind them, so that their own channels aren't taken
// for an obstacle, and they are counted in fixtures instead.
struct CPatchCommands::MatrixRequest {
    QSize grid;
    int start = 0;
    int freeFrom = 0;  // behind the fixtures that it has
    int fixtures = 0;
    const CPatchItem *item = nullptr;  // whose cells it shows
};

CPatchCommands::CPatchCommands(CPatchCopy &workingCopy, CPatchSelection &selected, CProfileChooser &profiles,
                               QWidget &parent)
    : patch(workingCopy), selection(selected), chooser(profiles), window(parent) {}

// Wraps the calls that place fixtures and passes on their result. It only tells the user and takes
// nothing back.
void CPatchCommands::ReportRoom(bool wasEnough) {
    if (!wasEnough) {
        ShowWarning(&window, Translate(Text::Error), Translate(Text::NoSpaceForFixtures));
    }
}

void CPatchCommands::Patch(int position, int count, int offset) {
    selection.Clear();
    // Without a usable profile nothing is patched, but the selection is gone already.
    if (CFixtureProfileData *profile = chooser.PrepareProfile()) {
        ReportRoom(patch.PatchRow(*profile, chooser.Name(), position, count, offset));
    }
}

// --- The selected ones

void CPatchCommands::Copy() {
    // These are pointers into the patch, not copies of the fixtures, so Remove and the matrix
    // commands have to empty the clipboard.
    clipboard = selection.Entries();
}

void CPatchCommands::Paste(int universe) {
    patch.Paste(clipboard, universe);
}

void CPatchCommands::Rename() {
    const QString base = AskText(&window, Translate(Text::Rename), Translate(Text::Name) + " :",
                                 CFixture::BaseName(selection.Entries().first()->name));
    for (CPatchEntry *entry : selection.Entries()) {
        // An empty answer leaves the names alone.
        if (!base.isEmpty()) {
            entry->SetNameFromBase(base);
        }
    }
}

void CPatchCommands::Remove() {
    // The patch needs the entries first. Afterwards the selection and the clipboard may point to
    // removed ones, so both are emptied, even if other fixtures had been copied.
    patch.Remove(selection.Entries());
    selection.Clear();
    clipboard.clear();
}

void CPatchCommands::Invert(bool CPatchEntry::*axis) {
    for (CPatchEntry *entry : selection.Entries()) {
        // Each fixture is flipped by itself, so a mixed selection stays mixed.
        entry->*axis = !(entry->*axis);
    }
}

const CFixtureProfileData *CPatchCommands::CommonProfile() {
    const PatchEntries &entries = selection.Entries();
    const CFixtureProfileData &profile = *entries.first()->profile;
    // Compares by kind, not by pointer: fixtures may hold separate copies of one profile. The
    // first one's copy then stands for all.
    if (!std::all_of(entries.begin(), entries.end(),
                     [&](auto *entry) { return entry->profile->IsSameKind(profile); })) {
        ShowInformation(&window, Translate(Text::ImportProfile), Translate(Text::ProfilesDiffer));
        return nullptr;
    }
    return &profile;
}

// --- Matrices

void CPatchCommands::AskForPlan(CFixtureProfileData &profile, const MatrixRequest &request,
                                const std::function<void(CFixtureProfileData &, const MatrixPlan &)> &use) {
    const int channels = profile.GetChannelCount();
    const CPatchCopy::Room room = patch.CountFreeFixtures(request.freeFrom, channels);
    CMatrixLayout layout(channels, request.start, room.limit, request.grid.width(), request.grid.height());
    // An existing matrix shows its own plan in place of the plain grid.
    if (request.item) {
        layout.SetPlan(CPatchCopy::GetPlan(*request.item));
    }
    // The dialog moves beams in this copy, so the patch's profile stays as it was for the
    // comparison afterwards.
    CProfile beams = profile;
    CMatrixDlg dialog(beams, layout, request.fixtures + room.fixtures, &window);
    QObject::connect(&dialog, &QDialog::finished, [&](int result) {
        // Moved beams are taken over even when the dialog is cancelled; the plan is used only when
        // it is accepted.
        CFixtureProfileData &now = beams.beams != profile.beams ? patch.MoveBeams(profile, beams.beams) : profile;
        if (result == QDialog::Accepted) {
            use(now, layout.Plan());
        }
    });
    dialog.exec();
}

void CPatchCommands::NewMatrix(int position) {
    selection.Clear();
    CFixtureProfileData *profile = chooser.PrepareProfile();
    const int room = patch.CountFreeFixtures(position, chooser.ChannelCount()).fixtures;
    // The largest square that fits, up to the limit: room for 50 fixtures gives 7 by 7, room for
    // 300 gives 10 by 10 instead of 17 by 17.
    const int side = std::min(int(std::sqrt(room)), kLargestFirstSide);
    if (profile && room > 0) {
        AskForPlan(*profile, {{side, side}, position, position}, [this](auto &chosen, const MatrixPlan &plan) {
            ReportRoom(patch.AddMatrix(chosen, chooser.Name(), plan));
        });
    }
}

void CPatchCommands::EditMatrix() {
    // The last selected fixture decides, whatever else is selected.
    if (CPatchItem *item = selection.Entries().last()->item) {
        LayOutAgain(*item);
    } else {
        MakeMatrixOfSelection();
    }
}

void CPatchCommands::MakeMatrixOfSelection() {
    // A temporary item, made to get the first and the end position of the single fixtures.
    const CPatchItem singles{0, 0, false, nullptr, selection.Entries()};
    const PatchEntries &entries = singles.entries;
    CFixtureProfileData *profile = entries.last()->profile;
    // Stricter than CommonProfile: one matrix needs the very same profile object, and a mix ends
    // the command without a message.
    if (!std::all_of(entries.begin(), entries.end(), [profile](auto *entry) { return entry->profile == profile; })) {
        return;
    }
    AskForPlan(*profile, {FindGrid(entries.size()), singles.FirstPosition(), singles.EndPosition(), entries.size()},
               [&](auto &chosen, const MatrixPlan &plan) {
                   // Dropped before the patch regroups the entries that both refer to.
                   selection.Clear();
                   clipboard.clear();
                   // The name comes from the fixtures' own profile, since the chooser may have
                   // another one chosen.
                   ReportRoom(patch.AddMatrix(chosen, CProfile::GetProfileName(chosen.fixtPath), plan, entries));
               });
}

void CPatchCommands::LayOutAgain(CPatchItem &item) {
    // The matrix may grow into the free room behind it: with 12 fixtures and room for 5 more, the
    // dialog is given 17.
    AskForPlan(item.Profile(),
               {{item.columns, item.rows}, item.FirstPosition(), item.EndPosition(), item.entries.size(), &item},
               [&](auto &, const MatrixPlan &plan) {
                   selection.Clear();
                   clipboard.clear();
                   ReportRoom(patch.LayOutMatrix(item, plan));
               });
}

// --- Profiles

void CPatchCommands::ApplyProfile(const PatchEntries &entries) {
    if (CFixtureProfileData *profile = chooser.PrepareProfile()) {
        CPatchCopy::SetProfile(entries, *profile);
        selection.Clear();
    }
}

void CPatchCommands::UpdateSelectedProfiles() {
    const PatchEntries entries = selection.Entries();
    const int channels = chooser.ChannelCount();
    // One fixture of another length refuses the whole update, because the new profile has to fit
    // the channels that each fixture occupies.
    if (!std::all_of(entries.begin(), entries.end(), [=](auto *entry) { return entry->ChannelCount() == channels; })) {
        ShowInformation(&window, Translate(Text::UpdateProfiles), Translate(Text::ChannelCountDiffers));
        return;
    }
    const CModalGuard guard;
    const auto answer =
        CMessageBox(QMessageBox::Question, Translate(Text::UpdateProfiles), Translate(Text::UpdateProfilesQuestion),
                    QMessageBox::Yes | QMessageBox::YesToAll | QMessageBox::No, &window)
            .Run();
    if (answer == QMessageBox::Yes) {
        ApplyProfile(entries);
    } else if (answer == QMessageBox::YesToAll) {
        // Extends the update to fixtures from the first entry's file. If the selection mixes
        // files, those of the others are not looked up.
        ApplyProfile(entries + patch.FindByProfile(entries.first()->profile->fixtPath, channels));
    }
}

void CPatchCommands::OfferProfileUpdate(CPatchEntry &entry) {
    selection.Clear();
    // With this entry as the whole selection, a drop takes the same path as the command.
    selection.Add(entry);
    UpdateSelectedProfiles();
}

void CPatchCommands::AskUpdateProfiles() {
    // With no profile chosen the list stays empty and no question is asked. The lookup also takes
    // the channel count, so that the profile suits the fixtures it finds.
    const PatchEntries entries =
        chooser.Chosen() ? patch.FindByProfile(chooser.Chosen()->fixtPath, chooser.ChannelCount()) : PatchEntries();
    if (!entries.isEmpty() && AskQuestion(&window, Translate(Text::UpdateProfiles),
                                          Translate(Text::UpdateProfilesQuestion)) == QMessageBox::Yes) {
        ApplyProfile(entries);
    }
}
