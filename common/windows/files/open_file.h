#pragma once

#include <QDeadlineTimer>
#include <QObject>
#include <QStringList>

#include "common/widgets/program/end_signals.h"
#include "common/windows/files/rescued_file.h"

class QMenu;
class QWidget;

/// The life of the open file, the same in each program: its path, what has changed in it, the questions before that is
/// lost, saving, also by itself, opening, the recent files and what the next start opens.
///
/// The path changes only when a deed has succeeded. No tick ever waits for the disk, however slow it is.
class COpenFile : public QObject, public WorkAtEnd {
public:
    struct Kind {
        QString suffix;        // "ol3"
        QStringList readable;  // those of all formats that can be opened
        QString firstName;     // proposed for the first file; empty for the name that a new document has in the title
    };
    /// In the program's settings.
    struct Memory {
        const bool &savesByItself;
        QString &nextStart;  // the file that the next start opens
        QStringList &recent;
    };

    COpenFile(QWidget &window, FiledDocument &document, QMenu &recentMenu, const Kind &kind, const Memory &memory);
    ~COpenFile() override;

    // --- What the user asks for. The savers return while the file is still being written.

    void New();
    void Open();
    /// A recent file, or one that another start of the program names.
    void OpenNamed(const QString &file);
    void Save();
    void SaveAs();
    /// If the user wants it, after an edit: asks for a name once when there is none. It also happens from time to time,
    /// so that a change is in the file within a minute.
    void SaveByItself();

    // --- Start and end

    /// That file, or a new document when there is none or it can't be opened. The event loop doesn't run meanwhile.
    void OpenFirst(const QString &file);
    /// After OpenFirst, for a file whose disk comes later than the program: it is opened then, as at a start, unless
    /// the user has begun something else. One that can't be read is tried again when it has changed.
    void OpenWhenItComes(const QString &file) { lateFile = file; }
    /// How that went, once the program runs.
    void TellOfFirst();
    /// Asks what has to be asked before the document goes. False when it stays. Call it within a CDeed.
    bool MayLeave();
    bool MaySessionEnd(const std::function<bool()> &mayAsk) override;
    void SaveFile() override;
    void Rescue() override;

    // --- For whoever changes the document as a whole

    /// No editor or dialog has hold of it. Else tells the user.
    bool MayChange();
    /// Has the disk find a file that is about to be read, while the program goes on: reading it then takes no time.
    void ReadAhead(const QString &file) { MarkAhead(file); }

    /// Nothing is saved by itself from a question until what was asked for is done or cancelled: as long as one lives.
    class CDeed {
    public:
        explicit CDeed(COpenFile &file) : file(file) { file.deeds++; }
        ~CDeed() { file.deeds--; }
        Q_DISABLE_COPY(CDeed)

    private:
        COpenFile &file;
    };

    /// How a file was read, unless all is well.
    void Tell(const QString &file, const FileReport &report);

    /// Until nothing is being written, while the program goes on. True when the last file was written.
    bool Wait();
    bool IsSaving() const { return isSaving; }
    /// Where it is saved. Empty for a new document, and for one of another format whose name is taken.
    const QString &Path() const { return path; }

private:
    using Wish = FiledDocument::Wish;

    QString AskName();
    void Write(const QString &target, Wish wish);
    void OnWritten(const QString &target, const FileReport &report, Wish wish);
    void OnTaken(const QString &target, Wish wish);
    void Warn(const QString &text, const QString &details);
    bool WaitAndTell();
    template <class Task, class Use>
    void Look(Task task, Use use);
    void LookForLateFile();
    bool IsUntouched() const;
    /// What has to be saved by itself.
    bool IsDue() const;
    bool HasUnsaved() const;
    bool HasUnsavedWork() const;
    /// Not about what has only played since the program has saved the file by itself.
    bool HasToAsk() const;

    bool MayStopPlaying();
    bool MayDropTrial();
    bool MayDropChanges();

    /// When the program is told to end: the user has just said at the session's end what is to become of all this.
    bool IsAnsweredForSession() const;
    /// By itself, if the user wants that. It goes on then, for a disk that hangs.
    void SaveInTime();
    void WaitInTime();
    /// Names what earlier ends have left in these folders.
    void TellOfRescued(const QStringList &folders);

    QByteArray MarkAhead(const QString &file);
    FileReport Read(const QString &file);
    void OpenAndTell(const QString &file);
    void RestartWith(const QString &file);
    QString PathToSave(const QString &opened) const;
    void SetPath(const QString &newPath);
    void Remember(const QString &file);
    void FillRecentFiles();

    QWidget &window;
    FiledDocument &document;
    QMenu &recentMenu;
    const Kind kind;
    const Memory memory;
    CRescuedFile rescued;

    QString path, name;
    int newDocuments = 0;
    int deeds = 0;
    bool isSaving = false, wasSaved = false;
    bool savesAgain = false;  // the user has asked for it while it was being saved
    bool isAnswered = false;  // the questions of the present deed
    bool isNameless = false;  // the user wants no name for it now
    bool holdsTrial = false;  // the file has what an editor only tried out when it was saved by itself
    quint64 takenOver = 0;    // the change with which the document got what editors only showed; 0 once that is saved
    quint64 answeredFor = 0;  // at the session's end
    QDeadlineTimer answered;  // it may be called off all the same: the answer soon counts no longer
    QString warning;          // that the user has read, about saving by itself
    QString firstFile, lateFile;
    int looks = 0;         // at disks, that go on
    QByteArray triedMark;  // of the last file that was read, or couldn't be
    FileReport firstReport{true, {}};
};
