/*
 * Takes a show through the life of its file: writing, saving aside, reading and clearing, each
 * with regard to the separate trigger file that the show names in its content. Writing first finds
 * a place for the triggers, then hands show and triggers to the show's saver in one call, and the
 * outcome comes back through a callback. Reading and clearing run inside ChangeShow, which raises
 * the desk's busy flag and afterwards has the windows show the new content. The remaining methods
 * answer questions about the show from the desk state, the windows and the lock.
 */
#include "tarvik/shell/files/filed_show.h"

#include <QApplication>
#include <QFileInfo>
#include <QScopedValueRollback>

#include "common/base/texts.h"
#include "common/devices/device_manager.h"
#include "common/files/in_time.h"
#include "common/widgets/modal_boxes.h"
#include "common/widgets/program/end_signals.h"
#include "common/windows/shell/splash.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/fixtures/group.h"
#include "tarvik/model/pages/page.h"
#include "tarvik/model/pages/triggers_file.h"
#include "tarvik/model/settings/branding.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/shell/files/trigger_files.h"
#include "tarvik/shell/ticker.h"
#include "tarvik/windows/desk_window.h"
#include "tarvik/windows/desk_windows.h"
#include "tarvik/windows/fixtures_window.h"
#include "tarvik/windows/main_wnd.h"
#include "tarvik/windows/time_line_window.h"

// The change runs before this returns, so what it fills by reference, such as the report in Read,
// can be used right after the call. Whether it succeeded isn't known here: the windows are
// refreshed and showChanged is emitted after a failed reading too.
void CFiledShow::ChangeShow(const QString &message, const std::function<void()> &change) {
    if (!message.isEmpty()) {
        ShowSplashMessage(message);
    }
    {
        // The rollback restores the former value instead of setting false, so a nested call
        // doesn't end the busy state of the outer one. The block ends before the windows are told,
        // so IsReady no longer fails because of this change when ShowLoaded runs.
        const QScopedValueRollback<bool> busy(GetDesk().state.busy, true);
        change();
        devices.SwitchSaMode(false);
    }
    CloseSplash();
    GetDesk().state.levelsChanged = GetDesk().state.playingChanged = true;
    windows.ForEach(&CDeskWindow::ShowLoaded);
    emit showChanged();
}

// --- Writing

void CFiledShow::KeepEdits() {
    windows.ForEach(&CDeskWindow::KeepEdits);
}

void CFiledShow::Write(const QString &path, Wish wish, const CFileSaver::Done &done) {
    // The callback holds copies of path, wish and done, so it doesn't depend on the caller's
    // references still being there when the place is found.
    triggers.FindPlace(path, wish != Wish::ByItself, [this, path, wish, done](const QString &triggerPath) {
        WriteWith(triggerPath, path, wish == Wish::Over, done);
    });
}

/// Without a path the triggers stay where they are.
void CFiledShow::WriteWith(const QString &triggerPath, const QString &path, bool isSure, const CFileSaver::Done &done) {
    CFileSaver::Companion companion;
    // The new name is in the content only while Save is called. On return the old one is put back,
    // and the callback sets the new one again after a success, so a failed write leaves the show
    // naming its former trigger file.
    const QScopedValueRollback<QString> named(GetShow()->Content().triggerPath);
    if (!triggerPath.isEmpty()) {
        companion = {GetShow()->triggers.BuildFile(), triggerPath};
        GetShow()->Content().triggerPath = triggerPath;  // the show names it
    }
    // Counted before the save starts: trigger edits made while the file is being written come
    // after this count, and marking it as saved leaves them unsaved.
    const quint64 changes = GetDesk().state.triggerChanges.Count();
    GetShow()->saver.Save(
        path, [this] { ticker.Breathe(); },
        [triggerPath, changes, done](const FileReport &report) {
            ShowContent &content = GetShow()->Content();
            if (report.ok) {
                content.showVersion = QString::fromLatin1(kProgramVersion);
            }
            if (report.ok && !triggerPath.isEmpty()) {
                content.triggerPath = triggerPath;
                GetDesk().state.triggerChanges.SetSaved(changes);
            }
            done(report);
        },
        companion, isSure);
}

FileReport CFiledShow::SaveAside(const QString &path) {
    QString &triggerPath = GetShow()->Content().triggerPath;
    CFileSaver::Companion companion;
    const QScopedValueRollback<QString> named(triggerPath);
    // The lambda gets its own copy of the path, because triggerPath refers to the show's field,
    // which is overwritten below. No answer in time counts as a missing file, and while rescuing
    // the question isn't asked at all.
    const auto isThere = [file = triggerPath] { return QFileInfo::exists(file); };
    // A dialog tells of its trigger only after it has closed.
    const bool isAway = GetShow()->triggers.HasAny() && (IsRescuing() || !InTime(isThere).value_or(false));
    if (isAway || GetDesk().state.triggerChanges.HasUnsaved()) {
        // For a path of /tmp/gig.v2.ol3 the triggers go to /tmp/gig.v2.olt, as completeBaseName
        // drops just the last suffix. The rollback above gives the show its former name back on
        // return.
        triggerPath = QFileInfo(path).path() + '/' + QFileInfo(path).completeBaseName() + ".olt";
        companion = {GetShow()->triggers.BuildFile(), triggerPath};
    }
    return Saver().SaveAside(
        path, [this] { ticker.Breathe(); }, companion);
}

// --- Reading and clearing

FileReport CFiledShow::Read(const QString &path) {
    FileReport report;
    ChangeShow({},
               [&] { report = GetShow()->LoadFromFile(path, [this] { windows.ForEach(&CDeskWindow::ShowClosing); }); });
    if (!report.ok) {
        return report;
    }
    // ChangeShow has already emitted showChanged, so listeners hear that one first, and this one
    // only for a show that was really read.
    emit showOpened();
    if (GetShow()->live.paused) {  // it halted what played until now
        GetMainWnd().Live().SetPause(false);
    }
    GetShow()->StartSavedScenes();
    GetDesk().ViewsOutdated(View::Selection);
    // Comes last, so that trigger changes counted while the show was loaded and its scenes were
    // started don't pass for edits of the user.
    GetDesk().state.triggerChanges.SetSaved();
    return report;
}

bool CFiledShow::Clear(bool) {
    // The windows let go of the old content before NewShow replaces it. The names can be set only
    // afterwards, on the groups, pages and time lines of the new show.
    ChangeShow({}, [this] {
        GetMainWnd().Live().ResetLiveCommands();
        windows.ForEach(&CDeskWindow::ShowClosing);
        GetShow()->NewShow();
        ShowContent &content = GetShow()->Content();
        content.allFixturesGroup->name = Translate(Text::General);
        content.playingPage->name = Translate(Text::Scenes);
        content.timeLineSet.timeLines.front().name = Translate(Text::New);
    });
    DeskState &state = GetDesk().state;
    state.showChanges.SetSaved();
    state.triggerChanges.SetSaved();
    return true;
}

void CFiledShow::SetFile(const QString &path, const QString &name) {
    GetDesk().state.showPath = path;
    const QString &version = GetShow()->Content().showVersion;
    // One arg call with three values fills the places in a single pass, so a file name that
    // contains %3 stays as it is. A show without a version gets that of the program.
    window.setWindowTitle(
        QStringLiteral("%1 - %2 - %3")
            .arg(GetBranding().displayName, name, version.isEmpty() ? QString::fromLatin1(kProgramVersion) : version));
}

// --- How it is

CFileSaver &CFiledShow::Saver() {
    return GetShow()->saver;
}

CChangeCount &CFiledShow::Changes() {
    return GetDesk().state.showChanges;
}

// Trigger edits have a count of their own, so Changes alone doesn't tell of them.
bool CFiledShow::HasUnsavedParts() const {
    return GetDesk().state.triggerChanges.HasUnsaved();
}

QString CFiledShow::Companion() const {
    return GetShow()->Content().triggerPath;
}

bool CFiledShow::IsReady() const {
    return GetDesk().state.started && !GetDesk().state.busy;
}

bool CFiledShow::IsHeld() const {
    const DeskState &state = GetDesk().state;
    return state.pagesMode != PagesMode::Buttons || state.standAloneOpen || QApplication::activeModalWidget() ||
           (windows.fixtures && windows.fixtures->HasOpenDialog());
}

// The time line window may be missing; then only the playing entries count.
bool CFiledShow::IsPlaying() const {
    return !GetShow()->Content().playingEntries.isEmpty() || (windows.timeLine && windows.timeLine->IsPlaying());
}

/// A locked live panel guards the desktop behind it. The password is the same, so one question will do.
bool CFiledShow::IsUnlocked() {
    const bool isPanelLocked = GetOptions()->windowParams.livePanel && lock.IsLocked(kLockLivePanel);
    return lock.CheckLock(isPanelLocked ? kLockLivePanel : kLockClose);
}

bool CFiledShow::NeedsRestart() const {
    return GetDesk().state.restartRequired;
}

bool CFiledShow::AskToRestart() {
    // Cleared before the question, so a refusal isn't followed by the same question until
    // something sets the flag again.
    GetDesk().state.restartRequired = false;  // what is open plays on, and the next start has the universes
    return AskToGoOn(&window, Translate(Text::Warning),
                     Translate(Text::NeedsMoreUniverses) + '\n' + Translate(Text::RestartQuestion));
}
