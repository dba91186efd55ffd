/*
 * Carries out the File menu's work on the program's single project. What would lose the project
 * passes AskSaveChanges first, then goes through Replace or ReadFile, which let the windows go of
 * the old content and take in the new, and ends in SetPath for name, title and recent files.
 * Imports skip that question, since they only add. Saves meet in StartSave, which returns while
 * the file is being written; the outcome arrives later in OnSaved, and WaitForFile is for those
 * who need it at once. The mapper's change counter decides throughout whether anything is unsaved.
 */
#include "grelmo/shell/files/project_commands.h"

#include <QFileInfo>
#include <QMenu>
#include <QScopedValueRollback>
#include <QTimer>

#include "common/base/texts.h"
#include "common/files/settings_values.h"
#include "common/widgets/message_box.h"
#include "common/widgets/modal_boxes.h"
#include "common/widgets/working_copy.h"
#include "common/windows/shell/program_commands.h"
#include "common/windows/shell/splash.h"
#include "grelmo/project/access.h"
#include "grelmo/project/layout/wiring.h"
#include "grelmo/project/project.h"
#include "grelmo/project/settings/branding.h"
#include "grelmo/project/settings/options_store.h"
#include "grelmo/shell/frame/main_actions.h"
#include "grelmo/shell/tick_runner.h"
#include "grelmo/windows/main_wnd.h"
#include "grelmo/windows/project/import_dlg.h"
#include "grelmo/windows/project/project_dialogs.h"
#include "grelmo/windows/project/project_settings_dlg.h"

namespace {

// The timer repeats, so a try that is skipped comes round again half a minute later.
constexpr int kAutoSavePauseMs = 30'000;

// The counter itself, not a copy: ReadFile assigns to it as a whole and Replace rolls it back.
CChangeCount &Changes() {
    return GetMapper().state.changes;
}

/// An editor holds parts of the project.
bool IsRefused() {
    return GetMainWnd().IsEditorOpen();
}

// Lists to be kept are swapped into locals, so that Clear() finds them empty and can't delete
// their contents, and are moved back afterwards. For a list that isn't kept the local stays empty,
// and moving it back leaves the project without any.
void EmptyProject(CProject &project, bool keepsScenes, bool keepsTransitions) {
    ProjectContent &content = project.content;
    project.playback.Clear();  // while the lists still have what plays
    OwnedList<CMatrixScene> scenes;
    OwnedList<CTransition> transitions;
    if (keepsScenes) {
        std::swap(scenes, content.scenes);
    }
    if (keepsTransitions) {
        std::swap(transitions, content.transitions);
    }
    project.Clear();
    content.scenes = std::move(scenes);
    content.transitions = std::move(transitions);
    content.view.background = {};
    project.SetModes(false, 0, kZForward);
}

}  // namespace

CProjectCommands::CProjectCommands(QWidget &mainWindow, CMainActions &mainActions, CTickRunner &tickRunner)
    : window(mainWindow), commands(mainActions), ticker(tickRunner) {
    auto *timer = new QTimer(this);
    connect(timer, &QTimer::timeout, this, [this] {
        if (!path.isEmpty() && !GetMainWnd().IsBusy()) {  // nobody is asked for a name in the middle of an evening
            AutoSave();
        }
    });
    timer->start(kAutoSavePauseMs);
}

bool CProjectCommands::AskSaveChanges() {
    WaitForFile();  // one that can't be written leaves its changes unsaved
    // The counter doesn't speak for edits that an editor still holds in its working copy, so both
    // are asked.
    if (!Changes().HasUnsaved() && !CWorkingCopy::AnyChanged()) {
        return true;
    }
    const CModalGuard guard;
    const QMessageBox::StandardButton answer =
        CMessageBox(QMessageBox::Question, ProductName(), Translate(Text::SaveChangesQuestion),
                    QMessageBox::Yes | QMessageBox::No | QMessageBox::Cancel, &window)
            .Run();
    if (answer != QMessageBox::Yes) {
        return answer == QMessageBox::No;
    }
    // Unsaved changes are looked for again after KeepAll(), so that what the working copies hand
    // over is saved too. Without a path StartSave asks for one; cancelling there, or a write that
    // fails, makes the whole answer false, and the caller stops.
    return CWorkingCopy::KeepAll() && (!Changes().HasUnsaved() || (StartSave(path, false) && WaitForFile()));
}

// --- Another project

/// The windows let go of the project, and show what is there afterwards.
void CProjectCommands::Replace(const std::function<void()> &change) {
    const CBusyGuard busy;
    // Puts the counter back when this method is left, so that nothing done while emptying, filling
    // and reloading counts as an edit by the user.
    const QScopedValueRollback<CChangeCount> untouched(Changes());
    CMapperWindows &windows = GetMainWnd().Windows();
    windows.ForEach(&CMapperWindow::ProjectClosing);
    change();
    windows.ForEach(&CMapperWindow::ProjectLoaded, true);
}

void CProjectCommands::New() {
    if (IsRefused() || !AskSaveChanges()) {
        return;
    }
    const CModalGuard guard;
    CProjectSettingsDlg choices(bool(askFirstMatrix), &window);
    if (choices.exec() != QDialog::Accepted) {
        return;
    }
    // Without askFirstMatrix this is a function that does nothing, but still a function. So the
    // test below is true only when the user was asked and cancelled.
    const auto addMatrix = askFirstMatrix ? askFirstMatrix(choices.HasDmxOutput()) : [] {};
    if (!addMatrix) {
        return;
    }
    // All questions are behind us here: until this point a cancel leaves the old project
    // untouched.
    Replace([&] {
        CProject &project = *GetProject();
        EmptyProject(project, choices.KeepsScenes(), choices.KeepsTransitions());
        project.SetProjectMode(choices.HasDmxOutput());
        addMatrix();
        project.Reset(false, !choices.KeepsTransitions());
    });
    // The order matters: the new project first counts as saved, and a matrix chosen by the user
    // then makes one unsaved change. The other way round that change would be forgotten.
    Changes().SetSaved();
    if (askFirstMatrix) {
        Changes().Add();  // he has patched it
    }
    SetPath({});
}

// No file and a file that fails take the same way, as an empty report isn't ok. The splash that
// ReadFile shows stays up here, unlike in OpenFile.
FileReport CProjectCommands::OpenFirst(const QString &file) {
    const FileReport report = file.isEmpty() ? FileReport() : ReadFile(file);
    if (!report.ok) {
        Replace([] { GetProject()->Reset(true, true); });
        SetPath({});
    }
    return report;
}

void CProjectCommands::Open() {
    if (IsRefused() || !AskSaveChanges()) {
        return;
    }
    if (const QString file = AskProjectToOpen(&window); !file.isEmpty()) {
        OpenFile(file);
    }
}

// Unlike Open(), says why nothing happens while an editor is open.
void CProjectCommands::OpenInPlace(const QString &file) {
    if (IsRefused()) {
        ShowInformation(&window, ProductName(), Translate(Text::CloseEditorFirst));
    } else if (AskSaveChanges()) {
        OpenFile(file);
    }
}

// A file that is gone is dropped from the list before the user is told, and without a question
// about unsaved changes, as the open project stays.
void CProjectCommands::OpenRecent(const QString &file) {
    if (QFileInfo(file).isFile()) {
        OpenInPlace(file);
        return;
    }
    GetOptions()->lastShow.recent.removeAll(file);
    FillRecentFiles();
    ReportUnreadable(file, Translate(Text::FileNotFound));
}

void CProjectCommands::OpenFile(const QString &file) {
    const FileReport report = ReadFile(file);
    CloseSplash();
    Tell(file, report);
}

// Open() gets the farewell of the windows as a callback, so that it runs from within the opening
// and not before. When opening fails, path and title stay as they were and no ProjectLoaded goes
// out from here.
FileReport CProjectCommands::ReadFile(const QString &file) {
    const QFileInfo info(file);
    ShowSplashMessage(Translate(Text::OpeningProject).arg(info.fileName()));
    const CBusyGuard busy;
    const CChangeCount before = Changes();
    CMapperWindows &windows = GetMainWnd().Windows();
    const FileReport report = GetProject()->files.Open(info.absoluteFilePath(),
                                                       [&windows] { windows.ForEach(&CMapperWindow::ProjectClosing); });
    if (!report.ok) {
        // Without this, a failed attempt could change whether the old project counts as unsaved.
        Changes() = before;
        return report;
    }
    if (fileOpened) {
        fileOpened();
    }
    windows.ForEach(&CMapperWindow::ProjectLoaded, false);
    // After the windows have loaded, so that whatever they count while doing so is taken as saved.
    Changes().SetSaved();
    SetPath(info.absoluteFilePath());
    return report;
}

// A report can be ok and still carry a text: then it is a warning, and the project is open all the
// same.
void CProjectCommands::Tell(const QString &file, const FileReport &report) {
    if (!report.ok) {
        ReportUnreadable(file, report.error);
    } else if (!report.error.isEmpty()) {
        ShowWarning(&window, Translate(Text::Warning), TranslateMessage(report.error));
    }
}

void CProjectCommands::ReportUnreadable(const QString &file, const QString &error) {
    ShowError(&window, Translate(Text::Error),
              Translate(Text::CannotOpen).arg(QFileInfo(file).fileName()) + '\n' + TranslateMessage(error));
}

void CProjectCommands::Import() {
    // An open editor gives the same empty name as a cancelled dialog, so both end at the next
    // test.
    const QString file = IsRefused() ? QString() : AskProjectToOpen(&window);
    if (file.isEmpty()) {
        return;
    }
    CProjectFiles &files = GetProject()->files;
    ShowSplashMessage(Translate(Text::ImportingScenes).arg(QFileInfo(file).fileName()));
    const ImportReport report = files.ImportScenes(file);
    CloseSplash();
    Tell(file, report);
    if (!report.ok) {
        return;
    }
    const CModalGuard guard;
    CImportDlg choices(report.scenes, report.transitions, &window);
    if (choices.exec() != QDialog::Accepted) {
        // An import that was read has to be finished also on cancel; empty choices take nothing
        // over.
        files.FinishImportScenes({}, {});
        return;
    }
    files.FinishImportScenes(choices.ChosenScenes(), choices.ChosenTransitions());
    Changes().Add();
    GetMapper().StoreViews();
    GetMainWnd().Windows().ForEach(&CMapperWindow::ProjectLoaded, false);
}

void CProjectCommands::ImportTimeLine() {
    const QString file = IsRefused() ? QString() : AskProjectToOpen(&window);
    if (file.isEmpty()) {
        return;
    }
    GetMapper().StoreViews();
    const TimeLineReport report = GetProject()->files.ImportTimeLines(file, false);
    Tell(file, report);
    if (!report.ok) {
        return;
    }
    Changes().Add();
    GetMainWnd().Windows().ForEach(&CMapperWindow::ProjectLoaded, false);
    if (!report.missing.isEmpty()) {
        ShowInformation(&window, Translate(Text::Import),
                        Translate(Text::OthersPlayInstead).arg(report.missing.join(", ")));
    }
}

// --- Saving

void CProjectCommands::Save() {
    StartSave(path, false);
}

void CProjectCommands::SaveAs() {
    // The empty path forces the question for a name. The present path is given up only in OnSaved,
    // once the new file is written.
    StartSave({}, false);
}

void CProjectCommands::AutoSave() {
    // A running save is left alone, since StartSave would wait for it. A project without a path is
    // skipped while an editor is open, because it would bring up the question for a name.
    if (GetOptions()->autoSave && Changes().HasUnsaved() && !GetProject()->files.IsSaving() && !autoSaveFailed &&
        !(path.isEmpty() && IsRefused()) && !StartSave(path, true)) {
        autoSaveFailed = true;  // who cancels the question for a name isn't asked after every edit
    }
}

void CProjectCommands::EditorsClosed() {
    // An automatic save under an open editor marks everything as saved, though the editor may yet
    // take its trial back. Counting a change now gets the file written again; the exchange makes
    // sure that this happens once.
    if (std::exchange(hasSavedTrial, false)) {
        Changes().Add();
    }
}

/// Asks for a path when none is known. False when the user cancels.
bool CProjectCommands::StartSave(const QString &knownPath, bool isAutomatic) {
    QString file = knownPath;
    if (file.isEmpty()) {
        file = AskProjectToSave(&window, path, path.isEmpty() ? QStringLiteral("Project") : GetProject()->name);
    }
    if (file.isEmpty()) {
        return false;
    }
    // Two saves never overlap, and the count taken below already includes what the previous one
    // marked as saved.
    WaitForFile();
    // Set anew by each save: one by hand clears it, as the windows are told to keep their edits
    // first.
    hasSavedTrial = isAutomatic && CWorkingCopy::AnyChanged();
    if (!isAutomatic) {
        GetMainWnd().Windows().ForEach(&CMapperWindow::KeepEdits);
    }
    // If the count is 12 here and an edit follows during the writing, SetSaved(12) leaves that
    // edit unsaved.
    const quint64 changes = Changes().Count();  // what is edited from here on isn't in the file
    // The first callback lets the ticker run while saving, the second gets the result. The second
    // holds copies of file and count, since this method may have returned by then.
    GetProject()->files.Save(
        file, [this] { ticker.Breathe(); },
        [this, file, changes](const FileReport &report) {
            if (report.ok) {
                Changes().SetSaved(changes);
            }
            OnSaved(file, report);
        });
    return true;
}

// Only success takes over the path, so a failed "save as" keeps the old one. SetPath also lets
// auto-save work again; a failure stops it until then.
void CProjectCommands::OnSaved(const QString &file, const FileReport &report) {
    wasSaved = report.ok;
    if (report.ok) {
        SetPath(file);
        return;
    }
    autoSaveFailed = true;
    ShowError(&window, Translate(Text::Error), Translate(Text::CannotSave) + '\n' + TranslateMessage(report.error));
}

/// True when the last file was written. The show goes on meanwhile, however slow the disk is.
bool CProjectCommands::WaitForFile() {
    // User input is held back, so no click can start another command in the middle of this one.
    // The loop sleeps until an event comes instead of spinning. Before any save the result is
    // false, which AskSaveChanges ignores in its first call.
    while (GetProject()->files.IsSaving()) {
        QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents | QEventLoop::WaitForMoreEvents);
    }
    return wasSaved;
}

// --- Names

void CProjectCommands::SetPath(const QString &file) {
    path = file;
    autoSaveFailed = false;
    // A reference into the project, so the project must already be the new one when this is
    // called. Projects without a file become project1, project2 and so on for as long as the
    // program runs.
    QString &name = GetProject()->name;
    if (path.isEmpty()) {
        name = QStringLiteral("project%1").arg(++newProjects);
    } else {
        AddRecentFile(GetOptions()->lastShow.recent, path);
    }
    window.setWindowTitle(QStringLiteral("%1 - %2 - Version %3").arg(ProductName(), name, GetBranding().version));
    FillRecentFiles();
}

void CProjectCommands::FillRecentFiles() {
    FillRecentMenu(commands.RecentFiles(), GetOptions()->lastShow.recent, this,
                   [this](const QString &file) { OpenRecent(file); });
    // After the menu is filled, because EnableFileActions looks at whether it is empty.
    commands.EnableFileActions(!IsRefused());
}
