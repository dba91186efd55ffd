#include "common/windows/files/open_file.h"

#include <QAbstractEventDispatcher>
#include <QApplication>
#include <QFileInfo>
#include <QPointer>
#include <QScopedValueRollback>
#include <QThread>
#include <QTimer>
#include <QWidget>
#include <algorithm>
#include <optional>
#include <thread>
#include <utility>

#include "common/base/erase_if.h"
#include "common/base/texts.h"
#include "common/files/settings_values.h"
#include "common/widgets/bars/entry_dlg.h"
#include "common/widgets/modal_boxes.h"
#include "common/widgets/working_copy.h"
#include "common/windows/shell/program_commands.h"
#include "common/windows/shell/projects_folder.h"
#include "common/windows/shell/splash.h"
#include "common/windows/shell/unattended.h"

namespace {

constexpr int kPauseMs = 30'000;
constexpr int kPatienceMs = 3000;  // with a disk, when the system ends the program
constexpr int kLookMs = 10;
constexpr int kAnswerMs = 5 * 60'000;  // other programs may have questions, too
constexpr auto kMeanwhile = QEventLoop::ExcludeUserInputEvents | QEventLoop::WaitForMoreEvents;

/// The program goes on while the disk works.
template <class Task>
auto Await(CFileSaver &worker, Task task) {
    std::optional<decltype(task())> result;
    worker.Run(std::move(task), [&result](const auto &found) { result = found; });
    while (!result) {
        QCoreApplication::processEvents(kMeanwhile);
    }
    return *result;
}

/// Also one that leaves the other windows free.
bool IsEntryOpen() {
    const QWidgetList windows = QApplication::topLevelWidgets();
    return std::any_of(windows.begin(), windows.end(), [](const QWidget *window) {
        return window->isVisible() && qobject_cast<const CEntryDlg *>(window);
    });
}

/// A key takes nobody out of the field that he types in, and many fields tell their value only when they are left. One
/// that lies over a cell of a table even waits until the keyboard is elsewhere.
void FinishTyping() {
    const QPointer<QWidget> field = QApplication::focusWidget();
    if (!field) {
        return;
    }
    field->clearFocus();
    field->window()->setFocus();
    QWidget *heir = field;
    while (heir && !heir->isVisible()) {
        heir = heir->parentWidget();
    }
    if (heir) {
        heir->setFocus();
    }
}

/// Whoever waits within one event gets those that came with it only after a newer one, which may never come.
void HearWhatHasCome() {
    QAbstractEventDispatcher::instance()->wakeUp();
}

}  // namespace

COpenFile::COpenFile(QWidget &mainWindow, FiledDocument &programDocument, QMenu &menu, const Kind &fileKind,
                     const Memory &settings)
    : window(mainWindow),
      document(programDocument),
      recentMenu(menu),
      kind(fileKind),
      memory(settings),
      rescued(document, kind.suffix) {
    auto *timer = new QTimer(this);
    connect(timer, &QTimer::timeout, this, [this] {
        if (!path.isEmpty()) {  // nobody is asked for a name in the middle of an evening
            SaveByItself();
        }
        LookForLateFile();
    });
    timer->start(kPauseMs);
    SetWorkAtEnd(this);
}

COpenFile::~COpenFile() {
    SetWorkAtEnd(nullptr);
}

/// On a thread of its own, since a disk may hang: no save waits for it, and the program ends without it. `use` gets the
/// result on the GUI thread.
template <class Task, class Use>
void COpenFile::Look(Task task, Use use) {
    ++looks;
    std::thread([self = QPointer<COpenFile>(this), task, use] {
        const auto finish = [self, result = task(), use] {
            if (self) {
                --self->looks;
                use(result);
            }
        };
        QMetaObject::invokeMethod(qApp, finish, Qt::QueuedConnection);
    }).detach();
}

// --- Saving

void COpenFile::Save() {
    if (path.isEmpty()) {
        SaveAs();
    } else {
        FinishTyping();
        Write(path, Wish::ByUser);
    }
}

void COpenFile::SaveAs() {
    const CDeed deed(*this);
    FinishTyping();
    if (const QString chosen = AskName(); !chosen.isEmpty()) {
        Write(chosen, Wish::Over);
    }
}

bool COpenFile::IsDue() const {
    const bool isWanted = savesAgain || (memory.savesByItself && document.Changes().HasUnsaved());
    return isWanted || (holdsTrial && !CWorkingCopy::AnyChanged());
}

void COpenFile::SaveByItself() {
    if (!IsDue() || isSaving || deeds > 0 || IsToldToEnd() || !document.IsReady()) {
        return;
    }
    if (!path.isEmpty()) {
        Write(path, Wish::ByItself);
    } else if (!isNameless && !document.IsHeld()) {
        SaveAs();
        isNameless = !isSaving;  // who cancels isn't asked after every edit
    }
}

QString COpenFile::AskName() {
    wasSaved = false;
    const bool isFirst = path.isEmpty() && !kind.firstName.isEmpty();
    return AskSaveFile(&window, Translate(Text::SaveAs), ProjectsFolder(path), isFirst ? kind.firstName : name,
                       QStringLiteral("%1 (*.%2)").arg(Translate(Text::Projects), kind.suffix), kind.suffix);
}

void COpenFile::Write(const QString &target, Wish wish) {
    if (wish != Wish::ByItself && !IsToldToEnd()) {  // then they have done so
        document.KeepEdits();                        // it may ask
    }
    if (wish == Wish::ByUser && isSaving && deeds == 0) {  // no key waits for a slow disk
        savesAgain = true;
        warning.clear();
        ShowSplashMessage(Translate(Text::SavingProject).arg(name));
        return;
    }
    WaitAndTell();
    isSaving = true;
    wasSaved = false;
    const bool isAskedFor = std::exchange(savesAgain, false) || wish != Wish::ByItself;  // else it covers no buttons
    if (isAskedFor && !IsScreenGone()) {
        ShowSplashMessage(Translate(Text::SavingProject).arg(QFileInfo(target).fileName()));
    }
    const bool isTrial = wish == Wish::ByItself && CWorkingCopy::AnyChanged();
    const quint64 changes = document.Changes().Count();  // what is edited from here on isn't in the file
    document.Write(target, wish, [this, target, wish, isTrial, changes](const FileReport &report) {
        isSaving = false;
        wasSaved = report.ok;
        if (report.ok) {
            document.Changes().SetSaved(changes);
            holdsTrial = isTrial;
            takenOver = changes < takenOver ? takenOver : 0;
        }
        OnWritten(target, report, wish);
        const bool isConfirmed = takenOver == 0 && !IsRescuing();  // else it would get what editors held at the end
        if (savesAgain && isConfirmed && !IsScreenGone() && document.IsReady()) {
            Write(path, Wish::ByItself);
        }
    });
}

void COpenFile::OnWritten(const QString &target, const FileReport &report, Wish wish) {
    CloseSplash();
    const CDeed deed(*this);
    const QString reason = TranslateMessage(report.error);
    if (report.ok) {
        Remember(target);
        SetPath(target);
        rescued.Spare(target);
        if (!HasUnsavedWork()) {
            rescued.DropFor(target);
        }
    } else if (report.isTaken) {
        OnTaken(target, wish);
    } else if (wish == Wish::ByItself) {
        Warn(Translate(Text::AutoSaveFails).arg(QFileInfo(target).fileName()), reason);
    } else {
        ShowError(&window, Translate(Text::Error), Translate(Text::CannotSave) + '\n' + reason);
    }
}

/// Somebody else has changed the file since this program has read or written it.
void COpenFile::OnTaken(const QString &target, Wish wish) {
    const QString change = Translate(Text::ChangedOutside).arg(QFileInfo(target).fileName());
    if (wish == Wish::ByItself) {
        holdsTrial = false;
        Warn(change, Translate(Text::SaveItYourself));
    } else if (AskToReplace(&window, change)) {
        Write(target, Wish::Over);
    }
}

/// Once, though it fails at each turn.
void COpenFile::Warn(const QString &text, const QString &details) {
    if (std::exchange(warning, text) != text) {
        PostWarning(text + '\n' + details);
    }
}

bool COpenFile::Wait() {
    HearWhatHasCome();
    while (isSaving) {
        QCoreApplication::processEvents(kMeanwhile);
    }
    return wasSaved;
}

/// For the user, whose keys wait too.
bool COpenFile::WaitAndTell() {
    if (isSaving && !IsToldToEnd() && !IsScreenGone()) {
        ShowSplashMessage(Translate(Text::SavingProject).arg(name));
    }
    return Wait();
}

// --- Before the document goes

bool COpenFile::MayLeave() {
    WaitAndTell();  // what can't be written stays unsaved
    FinishTyping();
    return document.IsUnlocked() &&
           (isAnswered ||
            ((IsToldToEnd() || (MayStopPlaying() && CWorkingCopy::AskAll() && MayDropTrial())) && MayDropChanges()));
}

bool COpenFile::MayStopPlaying() {
    return !document.IsPlaying() || AskBeforeLoss(&window, Translate(Text::StopPlayingQuestion));
}

/// What an editor tried out and has put back was saved by itself meanwhile: the file gets what was kept.
bool COpenFile::MayDropTrial() {
    if (!holdsTrial) {
        return true;
    }
    Write(path, Wish::ByItself);
    return WaitAndTell() || !holdsTrial ||
           AskToGoOn(&window, Translate(Text::Warning), Translate(Text::StillHoldsChanges).arg(name));
}

bool COpenFile::MayDropChanges() {
    if (IsToldToEnd()) {  // what came of the dialogs
        SaveFile();
    } else if (!HasUnsavedWork() && IsDue() && takenOver == 0 && !path.isEmpty() && document.IsReady()) {
        Write(path, Wish::ByItself);  // nobody is asked about what only plays
        WaitAndTell();                // else it would give its name to the next document
    }
    const bool asks = HasToAsk() && !IsAnsweredForSession();
    const auto answer =
        asks ? AskToSave(&window, QCoreApplication::applicationName(), NameThings({}, {name})) : QMessageBox::No;
    if (answer == QMessageBox::Yes) {
        Save();
        return Wait() && !document.HasUnsavedParts();
    }
    if (answer == QMessageBox::No && !savesAgain) {  // else it alone has what a slow disk still owes the user
        rescued.Drop();
    }
    return answer != QMessageBox::Cancel;
}

bool COpenFile::HasUnsaved() const {
    return document.Changes().HasUnsaved() || document.HasUnsavedParts();
}

bool COpenFile::HasUnsavedWork() const {
    return document.Changes().HasUnsavedWork() || document.HasUnsavedParts();
}

bool COpenFile::HasToAsk() const {
    const bool isKept = memory.savesByItself && wasSaved && !path.isEmpty();
    return isKept ? HasUnsavedWork() : HasUnsaved();
}

// --- When the system ends the program

bool COpenFile::MaySessionEnd(const std::function<bool()> &mayAsk) {
    if (deeds == 0) {
        SaveInTime();
    }
    if (HasUnsavedWork()) {
        rescued.Save(path, name, memory.recent);
    }
    // What the user is busy with may be just this question. Then it is asked once the session has ended.
    if (deeds > 0 || !HasToAsk() || !mayAsk() || deeds > 0 || !HasToAsk()) {
        return true;
    }
    const CDeed deed(*this);
    QWidget *front = QApplication::activeModalWidget();
    const auto answer = AskToSave(front ? front : &window, QCoreApplication::applicationName(), NameThings({}, {name}));
    if (answer == QMessageBox::Yes) {
        Save();
        if (!Wait() || document.HasUnsavedParts()) {
            return false;
        }
        holdsTrial = CWorkingCopy::AnyChanged();  // editors stay as they are
    }
    if (answer == QMessageBox::Yes || answer == QMessageBox::No) {
        answeredFor = document.Changes().Count();
        answered.setRemainingTime(kAnswerMs);
    }
    return answer != QMessageBox::Cancel;
}

bool COpenFile::IsAnsweredForSession() const {
    CChangeCount since = document.Changes();
    since.SetSaved(answeredFor);
    return IsToldToEnd() && !answered.hasExpired() && !since.HasUnsavedWork();
}

void COpenFile::SaveFile() {
    const CDeed deed(*this);
    FinishTyping();
    SaveInTime();
}

void COpenFile::SaveInTime() {
    WaitInTime();
    if (!isSaving && IsDue() && !IsAnsweredForSession() && takenOver == 0 && !path.isEmpty() && document.IsReady()) {
        Write(path, Wish::ByItself);
        WaitInTime();
    }
}

void COpenFile::WaitInTime() {
    HearWhatHasCome();
    const QDeadlineTimer patience(kPatienceMs);
    QTimer end;  // or no event might come
    end.start(kPatienceMs);
    while (isSaving && !patience.hasExpired()) {
        if (IsScreenGone()) {
            QThread::msleep(kLookMs);
            QCoreApplication::sendPostedEvents(nullptr, QEvent::MetaCall);  // the worker's answer
        } else {
            QCoreApplication::processEvents(kMeanwhile);
        }
    }
}

void COpenFile::Rescue() {
    const CDeed deed(*this);
    if (HasUnsavedWork() && !IsAnsweredForSession()) {  // before an editor needs the screen
        rescued.Save(path, name, memory.recent);
    }
    if (CWorkingCopy::AnyChanged()) {
        document.KeepEdits();
        CWorkingCopy::KeepAll();
        document.KeepEdits();  // what an editor has got from a dialog of its own
        document.Changes().Add();
        takenOver = document.Changes().Count();
        rescued.Save(path, name, memory.recent);
    }
}

void COpenFile::TellOfRescued(const QStringList &folders) {
    const auto look = [folders, suffix = kind.suffix] { return CRescuedFile::Find(folders, suffix); };
    Look(look, [this](QStringList found) {
        EraseIf(found, [this](const QString &file) { return file == path || memory.recent.contains(file); });
        if (!found.isEmpty()) {
            PostWarning(Translate(Text::UnsavedChangesLieIn) + '\n' + found.join('\n'));
        }
    });
}

bool COpenFile::MayChange() {
    const bool isHeld = document.IsHeld();
    if (isHeld) {
        ShowInformation(&window, QCoreApplication::applicationName(), Translate(Text::CloseEditorFirst));
    }
    return !isHeld;
}

// --- Another document

void COpenFile::New() {
    const CDeed deed(*this);
    if (!MayChange() || !MayLeave()) {
        return;
    }
    // What an end rescues from here on isn't the old file's.
    const QString oldPath = std::exchange(path, {}), oldName = std::exchange(name, "project." + kind.suffix);
    if (!document.Clear(true)) {
        path = oldPath;
        name = oldName;
    } else {
        SetPath({});
        rescued.Begin({});
        memory.nextStart.clear();
        holdsTrial = savesAgain = false;
        takenOver = 0;
    }
}

void COpenFile::Open() {
    const CDeed deed(*this);
    if (!MayChange() || !MayLeave()) {
        return;
    }
    const QString patterns = " (*." + kind.readable.join(QStringLiteral(" *.")) + ')';
    const QString file =
        AskOpenFile(&window, Translate(Text::OpenProject), ProjectsFolder(), Translate(Text::Projects) + patterns);
    if (!file.isEmpty()) {
        OpenAndTell(file);
    }
}

void COpenFile::OpenNamed(const QString &file) {
    if (deeds > 0) {  // another one is on its way
        return;
    }
    const CDeed deed(*this);
    rescued.Spare(file);
    if (!Await(document.Saver(), [file] { return QFileInfo(file).isFile(); })) {
        memory.recent.removeAll(file);
        FillRecentFiles();
        Tell(file, {false, Translate(Text::FileNotFound)});
    } else if (MayChange() && MayLeave()) {
        OpenAndTell(file);
    }
}

void COpenFile::OpenFirst(const QString &file) {
    firstFile = file;
    if (!file.isEmpty()) {
        firstReport = Read(file);
    }
    if (file.isEmpty() || !firstReport.ok) {  // the next start tries it again
        document.Clear(false);
        FillRecentFiles();
        SetPath({});
        OpenWhenItComes(file);  // it may still be being copied
    }
}

void COpenFile::LookForLateFile() {
    if (lateFile.isEmpty() || looks > 0) {
        return;
    }
    const auto look = [file = lateFile] { return CFileSaver::MarkOf(file); };
    Look(look, [this](const QByteArray &mark) {
        if (mark.isEmpty() || mark == triedMark || lateFile.isEmpty() || !IsUntouched()) {
            return;
        }
        const CDeed deed(*this);
        const QString file = lateFile;
        FileReport report;
        {
            const CUnattended unattended;
            report = Read(file);
        }
        CloseSplash();
        if (report.ok || document.NeedsRestart()) {  // what can't be read yet may still be being copied
            Tell(file, report);
            TellOfRescued({QFileInfo(file).path()});
        }
    });
}

/// The document is still as the start made it, and nobody is busy with it.
bool COpenFile::IsUntouched() const {
    return deeds == 0 && document.IsReady() && !document.IsHeld() && !QApplication::activeModalWidget() &&
           !IsEntryOpen() && !QApplication::activePopupWidget() && !document.IsPlaying() && !isSaving && !HasUnsaved();
}

void COpenFile::TellOfFirst() {
    const CDeed deed(*this);
    Tell(firstFile, firstReport);
    TellOfRescued(CRescuedFile::Folders(path));
}

void COpenFile::OpenAndTell(const QString &file) {
    const FileReport report = Read(file);
    CloseSplash();
    Tell(file, report);
}

QByteArray COpenFile::MarkAhead(const QString &file) {
    const auto look = [file] { return CFileSaver::MarkOf(file); };
    return document.IsReady() ? Await(document.Saver(), look) : look();
}

FileReport COpenFile::Read(const QString &file) {
    const QString opened = QFileInfo(file).absoluteFilePath();
    ShowSplashMessage(Translate(Text::OpeningProject).arg(QFileInfo(file).fileName()));
    triedMark = MarkAhead(opened);
    const CChangeCount before = document.Changes();
    const FileReport report = document.Read(opened);
    if (!report.ok) {
        document.Changes() = before;
        return report;
    }
    document.Changes().SetSaved();
    holdsTrial = savesAgain = false;
    takenOver = 0;
    const QString target = PathToSave(opened);
    document.Saver().Know(target, target == opened ? triedMark : QByteArray());
    Remember(opened);
    SetPath(target);
    rescued.Begin(opened);
    return report;
}

void COpenFile::Tell(const QString &file, const FileReport &report) {
    if (!report.ok && document.NeedsRestart()) {
        if (document.AskToRestart()) {
            RestartWith(file);
        }
    } else if (!report.ok) {
        ShowError(&window, Translate(Text::Error),
                  Translate(Text::CannotOpen).arg(QFileInfo(file).fileName()) + '\n' + TranslateMessage(report.error));
    } else if (!report.error.isEmpty()) {
        ShowWarning(&window, Translate(Text::Warning), TranslateMessage(report.error));
    }
}

/// The questions about the open document have been answered.
void COpenFile::RestartWith(const QString &file) {
    const QScopedValueRollback<bool> answered(isAnswered, true);
    const QString before = std::exchange(memory.nextStart, QFileInfo(file).absoluteFilePath());
    if (!window.close()) {
        memory.nextStart = before;
    }
}

// --- Names

/// Other formats are saved in the present one, but never over a file that the user didn't choose.
QString COpenFile::PathToSave(const QString &opened) const {
    const QFileInfo file(opened);
    const QString suffix = file.suffix().toLower();
    if (suffix == kind.suffix) {
        return opened;
    }
    const QString stem = kind.readable.contains(suffix) ? opened.chopped(suffix.size() + 1) : opened;
    const QString target = stem + '.' + kind.suffix;
    return QFileInfo::exists(target) ? QString() : target;
}

void COpenFile::SetPath(const QString &newPath) {
    path = newPath;
    name = path.isEmpty() ? QStringLiteral("project%1.%2").arg(++newDocuments).arg(kind.suffix)
                          : QFileInfo(path).fileName();
    isNameless = false;
    lateFile.clear();
    warning.clear();
    document.SetFile(path, name);
}

void COpenFile::Remember(const QString &file) {
    memory.nextStart = file;
    AddRecentFile(memory.recent, file);
    FillRecentFiles();
}

void COpenFile::FillRecentFiles() {
    FillRecentMenu(recentMenu, memory.recent, this, [this](const QString &file) { OpenNamed(file); });
}
