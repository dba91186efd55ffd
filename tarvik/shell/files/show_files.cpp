/*
 * Leads the user's commands for new, open, save and recent files to the show, and saves by itself
 * on a timer. Before a show is replaced, CanReplaceShow and then AskSaveChanges have to agree; the
 * replacement itself runs in ChangeShow under the desk's busy flag. Save writes the triggers first
 * and then starts the saver, whose result arrives later in OnSaved. The change counts and the
 * paths in the desk state are shared by all this, and WaitForFile is the point where a running
 * save is brought to its end before the next step.
 */
#include "tarvik/shell/files/show_files.h"

#include <QApplication>
#include <QFileInfo>
#include <QScopedValueRollback>
#include <QTimer>

#include "common/base/texts.h"
#include "common/devices/device_manager.h"
#include "common/files/settings_values.h"
#include "common/widgets/modal_boxes.h"
#include "common/widgets/working_copy.h"
#include "common/windows/shell/program_commands.h"
#include "common/windows/shell/projects_folder.h"
#include "common/windows/shell/splash.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/fixtures/group.h"
#include "tarvik/model/pages/page.h"
#include "tarvik/model/settings/branding.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/shell/files/trigger_files.h"
#include "tarvik/shell/frame/main_actions.h"
#include "tarvik/shell/ticker.h"
#include "tarvik/windows/desk_window.h"
#include "tarvik/windows/desk_windows.h"
#include "tarvik/windows/fixtures_window.h"

namespace {

const QString kSuffix = QStringLiteral("ol3");
// Half a minute between attempts, so an edit waits about 30 seconds at most for the next one, as
// long as nothing holds that one back.
constexpr int kAutoSavePauseMs = 30'000;

}  // namespace

CShowFiles::CShowFiles(QWidget &mainWindow, CDeskWindows &deskWindows, CDeviceManager &deviceManager,
                       CMainActions &mainActions, CTicker &deskTicker, CTriggerFiles &triggerFiles)
    : window(mainWindow),
      windows(deskWindows),
      devices(deviceManager),
      actions(mainActions),
      ticker(deskTicker),
      triggers(triggerFiles) {
    auto *timer = new QTimer(this);
    connect(timer, &QTimer::timeout, this, [this] {
        if (!GetDesk().state.showPath.isEmpty()) {  // nobody is asked for a name in the middle of an evening
            AutoSave();
        }
    });
    timer->start(kAutoSavePauseMs);
}

// --- What the user asks for

void CShowFiles::OnNew() {
    // The order spares the user a question about saving when an open editor forbids the change
    // anyway.
    if (CanReplaceShow() && AskSaveChanges()) {
        NewShow();
    }
}

void CShowFiles::OnOpen() {
    if (!CanReplaceShow() || !AskSaveChanges()) {
        return;
    }
    const QString path = AskOpenFile(&window, Translate(Text::OpenProject), ProjectsFolder(),
                                     Translate(Text::Projects) + QStringLiteral(" (*.ol1 *.ol2 *.ol3 *.vns *.vnp)"));
    if (!path.isEmpty()) {
        OpenShow(path);
    }
}

void CShowFiles::OnSave() {
    Save(GetDesk().state.showPath, false);
}

void CShowFiles::OnSaveAs() {
    // An empty path makes Save ask for one.
    Save({}, false);
}

void CShowFiles::OpenFromOutside(const QString &path) {
    if (CanReplaceShow() && AskSaveChanges()) {
        OpenShow(path);
    }
}

bool CShowFiles::AskSaveChanges() {
    // Also brings the counts up to date, since a successful save marks its changes only when it is
    // done.
    WaitForFile();  // one that can't be written leaves its changes unsaved
    const DeskState &state = GetDesk().state;
    const auto isSaved = [&state] { return !state.showChanges.HasUnsaved() && !state.triggerChanges.HasUnsaved(); };
    if (isSaved() && !CWorkingCopy::AnyChanged()) {
        return true;
    }
    // The edits in working copies are taken over first, and isSaved is asked again after that,
    // because keeping them can add changes to the show. If KeepAll fails, nothing is written and
    // the answer is no.
    return AskToSave(&window, GetBranding().displayName,
                     [&] { return CWorkingCopy::KeepAll() && (isSaved() || SaveShow()); });
}

bool CShowFiles::CanReplaceShow() {
    const DeskState &state = GetDesk().state;
    // The fixtures window may not exist, and then it holds nothing.
    const bool holdsFixtures = windows.fixtures && windows.fixtures->HasOpenDialog();
    if (state.pagesMode == PagesMode::Buttons && !state.standAloneOpen && !holdsFixtures &&
        !QApplication::activeModalWidget()) {
        return true;
    }
    ShowInformation(&window, GetBranding().displayName, Translate(Text::CloseEditorFirst));
    return false;
}

// --- Opening

void CShowFiles::ChangeShow(const QString &message, const std::function<void()> &change) {
    // A save that is still running is finished first, so the show isn't exchanged while its saver
    // is at work.
    WaitForFile();
    if (!message.isEmpty()) {
        ShowSplashMessage(message);
    }
    {
        const QScopedValueRollback<bool> busy(GetDesk().state.busy, true);
        // Runs to its end here, so callers can read what it filled in by reference. A failed
        // opening also goes through the steps below, and the windows then show whatever the show
        // holds.
        change();
        devices.SwitchSaMode(false);
    }
    CloseSplash();
    GetDesk().state.levelsChanged = GetDesk().state.playingChanged = true;
    windows.ForEach(&CDeskWindow::ShowLoaded);
    emit showChanged();
}

void CShowFiles::NewShow() {
    ChangeShow({}, [this] {
        windows.ForEach(&CDeskWindow::ShowClosing);
        GetShow()->NewShow();
        ShowContent &content = GetShow()->Content();
        content.allFixturesGroup->name = Translate(Text::General);
        content.playingPage->name = Translate(Text::Scenes);
        content.timeLineSet.timeLines.front().name = Translate(Text::New);
    });
    // Marked after ChangeShow, so that naming the parts of the new show doesn't leave it with
    // unsaved changes.
    DeskState &state = GetDesk().state;
    state.showChanges.SetSaved();
    state.triggerChanges.SetSaved();
    state.triggerPath.clear();
    SetShowFile({});
}

namespace {

/// Shows of other formats are saved in the present one, but never over a show that the user didn't choose.
QString PathToSave(const QString &openedPath) {
    const QFileInfo opened(openedPath);
    // Compared without case, so GIG.OL3 counts as the present format and keeps its path.
    if (opened.suffix().compare(kSuffix, Qt::CaseInsensitive) == 0) {
        return openedPath;
    }
    // An opened gig.ol2 will be saved beside it as gig.ol3. If that file exists, the path stays
    // empty, and the next save by the user asks for a name.
    const QString path = QStringLiteral("%1/%2.%3").arg(opened.path(), opened.completeBaseName(), kSuffix);
    return QFileInfo::exists(path) ? QString() : path;
}

}  // namespace

void CShowFiles::OpenShow(const QString &file) {
    // Made absolute, so the path in the state and in the recent files doesn't depend on the
    // working directory.
    const QString path = QFileInfo(file).absoluteFilePath();
    const QString name = QFileInfo(path).fileName();
    DeskState &state = GetDesk().state;
    // Reading sets them, also when it fails.
    const CChangeCount showChanges = state.showChanges, triggerChanges = state.triggerChanges;
    const QString triggerPath = state.triggerPath;

    FileReport report;
    ChangeShow(Translate(Text::OpeningProject).arg(name), [&] {
        // Cleared inside the change, so a show that names no trigger file doesn't inherit that of
        // the show before.
        state.triggerPath.clear();
        report = GetShow()->LoadFromFile(path, [this] { windows.ForEach(&CDeskWindow::ShowClosing); });
    });
    if (report.ok) {
        emit showOpened();
        GetShow()->StartSavedScenes();
        GetDesk().ViewsOutdated(View::Selection);
        state.showChanges.SetSaved();
        state.triggerChanges.SetSaved();
        // The show is saved under the converted path, while the recent files get the one that was
        // really opened.
        SetShowFile(PathToSave(path));
        AddRecentFile(path);
    } else {
        state.showChanges = showChanges;
        state.triggerChanges = triggerChanges;
        state.triggerPath = triggerPath;
        // No name yet means that this was the first show and it failed to open. The desk then goes
        // on as with a new, unnamed one.
        if (shownName.isEmpty()) {
            SetShowFile({});
        }
    }

    if (state.restartRequired) {
        // Remembered also before the desk has started; the question is then left to a later call
        // of ReportUniverseChange. A show refused for its universes gets that question instead of
        // an error message.
        refusedPath = path;
        if (state.started) {
            ReportUniverseChange();
        }
    } else if (!report.ok) {
        Tell(true, Translate(Text::CannotOpen).arg(name) + '\n' + TranslateMessage(report.error));
    } else if (!report.error.isEmpty()) {
        // A show can open and still bring a message, which is then shown as a warning.
        Tell(false, TranslateMessage(report.error));
    }
}

/// A message about the first show waits until the desk runs.
void CShowFiles::Tell(bool isError, const QString &text) {
    const auto show = [this, isError, text] {
        (isError ? ShowError : ShowWarning)(&window, Translate(isError ? Text::Error : Text::Warning), text);
    };
    if (GetDesk().state.started) {
        show();
    } else {
        // Runs from the event loop, once control has returned to it.
        QTimer::singleShot(0, this, show);
    }
}

void CShowFiles::ReportUniverseChange() {
    DeskState &state = GetDesk().state;
    if (!state.restartRequired) {
        return;
    }
    state.restartRequired = false;
    // Taken out and emptied at once, so a later call doesn't come back to a show that was already
    // dealt with, whatever the answer is now.
    const QString refused = std::exchange(refusedPath, {});
    if (!AskToGoOn(&window, Translate(Text::Warning),
                   Translate(Text::NeedsMoreUniverses) + '\n' + Translate(Text::RestartQuestion))) {
        return;  // what is open plays on; the next start has the universes
    }
    if (refused.isEmpty()) {
        window.close();
        return;
    }
    // The next start opens the refused show. Whether to save the open one was asked before: asking again would write it
    // into the other's file.
    const QString path = state.showPath;
    const CChangeCount showChanges = state.showChanges, triggerChanges = state.triggerChanges;
    state.showPath = refused;
    state.showChanges.SetSaved();
    state.triggerChanges.SetSaved();
    // The window can refuse to close. The open show then goes on, and needs its own path and its
    // unsaved changes back.
    if (!window.close()) {
        state.showPath = path;
        state.showChanges = showChanges;
        state.triggerChanges = triggerChanges;
    }
}

// --- Saving

bool CShowFiles::SaveShow() {
    const bool isComplete = Save(GetDesk().state.showPath, false);
    // The wait comes first in the condition, so a write that was started is finished even when the
    // triggers weren't saved.
    return WaitForFile() && isComplete;
}

namespace {

/// Not while they belong into a file whose disk is away.
bool CanSaveTriggersUnasked() {
    const QString &path = GetDesk().state.triggerPath;
    return path.isEmpty() || QFileInfo(path).isFile();
}

bool SaveTriggersWith(const QString &showPath, bool isAutomatic, CTriggerFiles &triggers) {
    const DeskState &state = GetDesk().state;
    // Skipped triggers count as success here. Otherwise AutoSave would take it for a failure and
    // stop saving the show too.
    if (isAutomatic && !CanSaveTriggersUnasked()) {
        return true;
    }
    if (isAutomatic && state.triggerPath.isEmpty()) {
        return triggers.SaveFirstTriggers(showPath);
    }
    // With a.ol3 open, saving to b.ol3 is a rename and saves the triggers under a new name as
    // well. The first save of an unnamed show isn't one. This works because the state keeps the
    // old path until OnSaved.
    const bool isRenamed = !state.showPath.isEmpty() && showPath != state.showPath;
    return isRenamed ? triggers.SaveTriggersAs(showPath) : triggers.SaveTriggers(showPath);
}

}  // namespace

void CShowFiles::AutoSave() {
    const DeskState &state = GetDesk().state;
    const bool hasUnsaved =
        state.showChanges.HasUnsaved() || (state.triggerChanges.HasUnsaved() && CanSaveTriggersUnasked());
    // IsSaving is checked because the timer can also fire inside the event loop of WaitForFile,
    // and a second save must not start from there. Called without a path, Save asks for a name; a
    // cancelled question sets autoSaveFailed, so it isn't repeated until SetShowFile clears it.
    if (GetOptions()->autoSave && !autoSaveFailed && state.started && !state.busy && !GetShow()->saver.IsSaving() &&
        hasUnsaved && !Save(state.showPath, true)) {
        autoSaveFailed = true;
    }
}

/// Starts to write the file. False when the user cancelled, or the triggers aren't saved with it.
bool CShowFiles::Save(const QString &knownPath, bool isAutomatic) {
    WaitForFile();
    DeskState &state = GetDesk().state;
    // Read only after the wait: knownPath can refer to the path in the desk state, which a save
    // that has just ended may have set.
    const QString path = knownPath.isEmpty()
                             ? AskSaveFile(&window, Translate(Text::SaveAs), ProjectsFolder(state.showPath), shownName,
                                           Translate(Text::Projects) + QStringLiteral(" (*.ol3)"), kSuffix)
                             : knownPath;
    if (path.isEmpty()) {
        return false;
    }
    const bool triggersSaved = SaveTriggersWith(path, isAutomatic, triggers);  // first: the show names their file

    if (!isAutomatic) {  // what nobody asked for covers no buttons
        ShowSplashMessage(Translate(Text::SavingProject).arg(QFileInfo(path).fileName()));
    }
    const quint64 changes = state.showChanges.Count();  // what is edited from here on isn't in the file
    GetShow()->saver.Save(
        path, [this] { ticker.Breathe(); },
        [this, path, changes](const FileReport &report) {
            if (report.ok) {
                GetDesk().state.showChanges.SetSaved(changes);
            }
            OnSaved(path, report);
        });
    // Tells only of the triggers. Whether the show itself was written is known in OnSaved, or
    // through WaitForFile.
    return triggersSaved;
}

void CShowFiles::OnSaved(const QString &path, const FileReport &report) {
    CloseSplash();
    if (report.ok) {
        // Set before SetShowFile, which puts the version into the window title.
        GetShow()->Content().showVersion = QString::fromLatin1(kProgramVersion);
        SetShowFile(path);
        AddRecentFile(path);
        return;
    }
    // Stops the automatic saving, so the same error isn't shown every 30 seconds. A later
    // successful save starts it again through SetShowFile.
    autoSaveFailed = true;
    ShowError(&window, Translate(Text::Error), Translate(Text::CannotSave) + '\n' + TranslateMessage(report.error));
}

/// True when the last file was written. The desk plays on meanwhile, however slow the disk is.
bool CShowFiles::WaitForFile() {
    CFileSaver &saver = GetShow()->saver;
    while (saver.IsSaving()) {
        // Timers and drawing go on in this loop, but keys and clicks are held back, so the user
        // can't start another command in the middle of the waiting one. Between events it sleeps
        // instead of spinning.
        QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents | QEventLoop::WaitForMoreEvents);
    }
    return saver.Wait().ok;
}

// --- Names

void CShowFiles::SetShowFile(const QString &path) {
    GetDesk().state.showPath = path;
    // The counter rises only for shows without a path: the first is offered as project1.ol3, the
    // next as project2.ol3.
    shownName =
        path.isEmpty() ? QStringLiteral("project%1.%2").arg(++newShows).arg(kSuffix) : QFileInfo(path).fileName();
    autoSaveFailed = false;
    const QString &version = GetShow()->Content().showVersion;
    window.setWindowTitle(QStringLiteral("%1 - %2 - %3")
                              .arg(GetBranding().displayName, shownName,
                                   version.isEmpty() ? QString::fromLatin1(kProgramVersion) : version));
    FillRecentFiles();
}

// The member hides the free function of the same name, hence the leading colons in the call. The
// menu is built from the list and has to be filled again after it.
void CShowFiles::AddRecentFile(const QString &path) {
    ::AddRecentFile(GetOptions()->lastShow.recent, path);
    FillRecentFiles();
}

void CShowFiles::FillRecentFiles() {
    FillRecentMenu(actions.RecentFiles(), GetOptions()->lastShow.recent, this,
                   [this](const QString &path) { OpenRecentFile(path); });
}

void CShowFiles::OpenRecentFile(const QString &path) {
    // A file that is gone leaves the list before any question is asked, and the open show isn't
    // touched.
    if (!QFileInfo(path).isFile()) {
        GetOptions()->lastShow.recent.removeAll(path);
        FillRecentFiles();
        ShowError(&window, Translate(Text::Error),
                  Translate(Text::CannotOpen).arg(QFileInfo(path).fileName()) + '\n' + Translate(Text::FileNotFound));
    } else if (CanReplaceShow() && AskSaveChanges()) {
        OpenShow(path);
    }
}
