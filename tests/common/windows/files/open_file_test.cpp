/*
 * Runs the code that opens, saves, rescues and leaves a document against real files, with slow,
 * full, hanging and vanishing disks. Numbers is a document small enough to compare as a list, and
 * Evening joins it to a COpenFile, a window and prepared answers for the boxes. A test gives
 * orders or lets the timer of COpenFile work, and then reads the file back with Numbers::In, so
 * what counts is what lies on the disk. Editor, Asker and Holder are open dialogs with unconfirmed
 * contents. The end of the system is played with a real SIGTERM.
 */
#include "common/windows/files/open_file.h"

#include <gtest/gtest.h>
#include <sys/stat.h>

#include <QCloseEvent>
#include <QDialog>
#include <QDir>
#include <QElapsedTimer>
#include <QMainWindow>
#include <QMenu>
#include <QProcess>
#include <QTableWidget>
#include <QTest>
#include <QTextStream>
#include <QWindow>
#include <algorithm>
#include <csignal>
#include <optional>

#include "common/base/texts.h"
#include "common/files/vn_file.h"
#include "common/widgets/bars/entry_dlg.h"
#include "common/widgets/modal_boxes.h"
#include "common/widgets/numbers/live_number_box.h"
#include "common/widgets/program/end_signals.h"
#include "common/widgets/tables/delegates.h"
#include "common/widgets/working_copy.h"
#include "common/windows/shell/projects_folder.h"
#include "common/windows/shell/splash.h"
#include "tests/common/support/full_disk.h"
#include "tests/common/support/slow_disk.h"
#include "tests/harness/folder.h"
#include "tests/tarvik/shell/box_answers.h"

namespace {

using List = QVector<int>;

// Half of kSlowMs is the limit for the longest gap between two ticks: a write that blocked the
// event loop would leave a gap of about 2000 ms, well over 1000, while a free loop ticks about
// every 20.
constexpr int kSlowMs = 2000, kTickMs = 20, kManyNumbers = 20000;
constexpr char kVictim[] = "FILE_TO_SAVE";

/// A document of a few numbers.
struct Numbers : FiledDocument {
    // An empty optional means that the file is missing or can't be read, which differs from a file
    // with an empty list. It looks at the disk alone and never at the state of a document.
    static std::optional<List> In(const QString &path) {
        CVNFile file("2.0");
        List numbers;
        return file.Load(path) && file.ReadIntList("Numbers", numbers) ? std::optional(numbers) : std::nullopt;
    }
    static void Put(const QString &path, const List &numbers) {
        CVNFile file("2.0");
        file.NewDocument();
        file.WriteIntList("Numbers", numbers);
        ASSERT_TRUE(file.Save(path, true));
    }
    void Add(int number) {
        numbers.append(number);
        changes.Add();
    }

    void Write(const QString &path, Wish wish, const CFileSaver::Done &done) override {
        saver.Save(path, {}, done, {}, wish == Wish::Over);
    }
    FileReport SaveAside(const QString &path) override { return saver.SaveAside(path, {}); }
    FileReport Read(const QString &path) override {
        // A name ending in "large.num" plays a document that needs a restart: it isn't read at all
        // and the report says failure. The flag is set anew at each reading, so the next ordinary
        // file clears it.
        needsRestart = path.endsWith("large.num");
        const auto found = needsRestart ? std::nullopt : In(path);
        // After a failed reading the old numbers stay.
        numbers = found.value_or(numbers);
        return {found.has_value(), {}};
    }
    bool Clear(bool) override {
        numbers.clear();
        changes.SetSaved();
        return true;
    }
    void SetFile(const QString &, const QString &) override {}
    CFileSaver &Saver() override { return saver; }
    CChangeCount &Changes() override { return changes; }
    bool IsReady() const override { return true; }
    bool IsHeld() const override { return false; }
    bool IsPlaying() const override { return isPlaying; }
    bool IsUnlocked() override { return !isLocked; }
    QString Companion() const override { return companion; }
    bool NeedsRestart() const override { return needsRestart; }
    bool AskToRestart() override { return true; }

    List numbers;
    QString companion;
    CChangeCount changes;
    bool isPlaying = false, isLocked = false, needsRestart = false;
    // Each call fills a new CVNFile from the numbers of that moment, so later edits don't reach
    // it. The saver stands last among the members, so it is destroyed first, while the numbers
    // that this reads still exist.
    CFileSaver saver{[this](const std::function<void()> &) {
        const auto file = std::make_shared<CVNFile>("2.0");
        file->NewDocument();
        file->WriteIntList("Numbers", numbers);
        return CFileSaver::Document{file, true};
    }};
};

struct Window : QMainWindow {
    void closeEvent(QCloseEvent *event) override { event->setAccepted(mayClose()); }
    // Tests replace this to play the question at closing. Several return "MayClose(), false": the
    // comma runs the question and then keeps the window open, so that the test can go on.
    std::function<bool()> mayClose = [] { return true; };
};

/// It changes the last number at once, and puts it back when it is cancelled.
struct Editor : QDialog {
    // The list may not be empty, since its last number is read and written. before is initialised
    // ahead of the body, so for 1 2 3 and a trial of 33 it holds 3, while the document shows 1 2
    // 33 at once.
    Editor(Numbers &document, int tried) : document(document), before(document.numbers.last()) {
        setWindowTitle("Scene");
        document.numbers.last() = tried;
        document.changes.Add();
        show();
        // This counts no change, yet the file has to follow: tests below cancel a trial that was
        // already saved and expect 1 2 3 on the disk.
        connect(this, &QDialog::rejected, [this] { this->document.numbers.last() = before; });
    }

    Numbers &document;
    const int before;
    CWorkingCopy copy{*this, [] { return true; }, [this] { return accept(), true; }};
};

/// It lies over an editor, and asks again and again at its tick.
struct Asker : QDialog {
    explicit Asker(Numbers &document) : below(document, 33) { show(); }

    Editor below;
    // If AskToReplace gives true, a second dialog follows by exec(), so the end of the system
    // meets one box after another that has nothing to do with the question about the file.
    CWorkingCopy copy{*this, [] { return true; }, [] { return AskToReplace(nullptr, "all") && QDialog().exec(); }};
};

/// It holds a number until its tick.
struct Holder : QDialog {
    Holder(Numbers &document, int number) : document(document), number(number) { show(); }

    Numbers &document;
    const int number;
    // Before this runs the document knows nothing of the number, so a file shows by its contents
    // whether the dialog has been made to give it.
    CWorkingCopy copy{*this, [] { return true; }, [this] { return document.Add(number), accept(), true; }};
};

/// A program that has "a.num" open, with a changed number: 1 2 3. It looks all the time whether it has to save.
struct Evening {
    Evening() {
        // Text n becomes "Tn" and what is filled in for %1, so a box is recognised by its number
        // whatever its wording, and a file name in it can still be checked. The table has to be
        // flushed before LoadTranslations reads it.
        QFile table(folder.filePath("translation.csv"));
        EXPECT_TRUE(table.open(QIODevice::WriteOnly));
        QTextStream lines(&table);
        lines.setCodec("UTF-16LE");
        lines.setGenerateByteOrderMark(true);
        for (int number = 0; number < 1300; ++number) {
            lines << 'T' << number << " %1\r\n";
        }
        lines.flush();
        LoadTranslations(folder.path() + '/');

        // An empty name gives the folder "stick/" itself, which has to exist before Put can write
        // there. As a folder of its own it can be renamed, as if the stick were pulled.
        QDir().mkpath(Path(""));
        Numbers::Put(Path("a.num"), {1, 2});
        Numbers::Put(Path("b.num"), {9});
        file.OpenFirst(Path("a.num"));
        // From here on the disk has 1 2 and the document 1 2 3, with one unsaved change. The
        // expected numbers of the tests start from this difference.
        document.Add(3);
        // The timer is found as a child of COpenFile, so a second timer among its children could
        // be taken in its place. At 20 ms, about ten ticks fit into one LookAround.
        file.findChild<QTimer *>()->setInterval(kTickMs);
        // restart() gives the time since the last tick, so longestTick becomes the longest time
        // that the event loop stood still.
        QObject::connect(&ticker, &QTimer::timeout, [this] { longestTick = std::max(longestTick, clock.restart()); });
        clock.start();
        ticker.start(kTickMs);
    }
    ~Evening() {
        // A save under way has to end before the document and the folder are destroyed.
        file.Wait();
        LoadTranslations(folder.filePath("none/"));
    }

    QString Path(const QString &name) const { return folder.filePath("stick/" + name); }
    bool MayClose() {
        const COpenFile::CDeed deed(file);
        return file.MayLeave();
    }
    /// The texts of the warnings that nobody has to answer, which close.
    static QStringList Warnings() {
        QStringList texts;
        // The first word of a text, such as "T" and its number, is enough to compare. Since each
        // box found is closed, the next call gives only what has come since.
        for (QWidget *box : QApplication::topLevelWidgets()) {
            if (auto *message = qobject_cast<QMessageBox *>(box); message && message->isVisible()) {
                texts += message->text().section(' ', 0, 0);
                message->close();
            }
        }
        return texts;
    }
    static void LookAround() { QTest::qWait(10 * kTickMs); }
    bool IsSaved(const char *name, const List &numbers) {
        // IsSaving is asked first, so the file isn't read while a save writes it. That alone
        // wouldn't do, since nothing is being saved either before a save by itself has begun.
        return QTest::qWaitFor([&] { return !file.IsSaving() && Numbers::In(Path(name)) == numbers; }, 20000);
    }

    const CTestFolder folder;
    Window window;
    QMenu recentMenu;
    Numbers document;
    bool savesByItself = false;
    QString nextStart;
    QStringList recent;
    // It goes on using what it is given, so all of that stands above it and outlives it. A test
    // that sets savesByItself later changes what the next ticks do, and nextStart is read back at
    // the end.
    COpenFile file{window, document, recentMenu, {"num", {"num", "old"}, {}}, {savesByItself, nextStart, recent}};
    CBoxAnswers boxes;
    QTimer ticker;
    QElapsedTimer clock;
    qint64 longestTick = 0;
};

/// As the system does that shuts down.
void TellToEnd() {
    // The static runs this once in the process, before the first signal is raised. Without a
    // handler SIGTERM would end the test program itself.
    static const bool hears = (CloseWindowsOnEndSignals(), true);
    ASSERT_TRUE(hears && raise(SIGTERM) == 0);
}

const QString kCannotBeSaved = QString("T%1").arg(int(Text::AutoSaveFails)),
              kChangedOutside = QString("T%1").arg(int(Text::ChangedOutside));

}  // namespace

TEST(OpenFile, WhatIsBeingTypedIsInTheFileAndTheFieldKeepsTheKeys) {
    Evening it;
    CLiveNumberBox box(&it.window);
    // Each valueChanged adds a number, so the expected list also shows that it came only once: a
    // box that reported each key would give 1 2 3 2 25.
    QObject::connect(&box, qOverload<int>(&QSpinBox::valueChanged), [&it](int number) { it.document.Add(number); });
    it.window.show();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&it.window));
    box.setFocus();
    box.selectAll();
    QTest::keyClicks(&box, "25");
    it.file.Save();
    EXPECT_TRUE(it.IsSaved("a.num", {1, 2, 3, 25}));
    EXPECT_TRUE(box.hasFocus());

    box.selectAll();
    QTest::keyClicks(&box, "26");
    // The count is set back after the keys, so only the number still in the box can make MayClose
    // ask.
    it.document.changes.SetSaved();
    it.boxes.Press(QMessageBox::Yes);
    EXPECT_TRUE(it.MayClose());
    EXPECT_TRUE(it.IsSaved("a.num", {1, 2, 3, 25, 26}));
}

TEST(OpenFile, ATimeThatIsBeingTypedIntoATableIsInTheFileAndTheTableKeepsTheKeys) {
    Evening it;
    QTableWidget table(1, 1, &it.window);
    CTimeBoxDelegate delegate;
    table.setItem(0, 0, new QTableWidgetItem("01m 05s 040"));
    table.setItemDelegate(&delegate);
    QObject::connect(&delegate, &CTimeBoxDelegate::timeChanged,
                     [&it](const QTime &time) { it.document.Add(time.second()); });
    it.window.show();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&it.window));
    table.editItem(table.item(0, 0));
    // The key goes to the editor that editItem has opened. Saving has to close that editor and
    // hand the focus to the table, so that the next keys arrive there.
    QTest::keyClicks(QApplication::focusWidget(), "7");
    it.file.Save();
    EXPECT_TRUE(it.IsSaved("a.num", {1, 2, 3, 7}));
    EXPECT_TRUE(table.hasFocus());
}

TEST(OpenFile, LivesThroughAnEvening) {
    // What happens, what "a.num" has then, and what the next start opens.
    const struct {
        const char *what;
        std::function<void(Evening &)> happens;
        List numbers;
        // Evening has opened "a.num", so a case that ends with another file names it here. An
        // empty name means that the next start has nothing to open.
        const char *next = "a.num";
    } cases[] = {
        {"saved on a slow disk, edited meanwhile",
         [](Evening &it) {
             // The delay lasts as long as this object lives. The save takes 1 2 3 when it begins,
             // so the 4 added meanwhile isn't in the file and has to stay unsaved, even though
             // Wait reports success.
             const CSlowDisk slow(kSlowMs);
             it.file.Save();
             it.document.Add(4);
             EXPECT_TRUE(it.file.Wait());
             EXPECT_TRUE(it.document.changes.HasUnsaved());
             EXPECT_LT(it.longestTick, kSlowMs / 2) << "no tick waits for the disk";
         },
         {1, 2, 3}},
        {"saved by itself, by a slow disk",
         [](Evening &it) {
             const CSlowDisk slow(kSlowMs);
             it.savesByItself = true;
             EXPECT_TRUE(it.IsSaved("a.num", {1, 2, 3}));
             EXPECT_LT(it.longestTick, kSlowMs / 2) << "no tick waits for the disk";
         },
         {1, 2, 3}},
        {"saved on a full disk",
         [](Evening &it) {
             // A failed save may neither damage the old file, which keeps 1 2, nor mark the
             // changes as saved.
             const CFullDisk full(10);
             it.file.Save();
             EXPECT_FALSE(it.file.Wait());
             EXPECT_TRUE(it.document.changes.HasUnsaved());
         },
         {1, 2}},
        {"closed while the disk is full",
         [](Evening &it) {
             const CFullDisk full(10);
             it.boxes.Press(QMessageBox::Yes);
             EXPECT_FALSE(it.MayClose());
         },
         {1, 2}},
        {"closed, and the question answered late",
         [](Evening &it) {
             it.savesByItself = true;
             // Ticks go on while the question is open. None of them may save, or the 3 would be in
             // the file before the user refuses it.
             it.boxes.Then([&it](QDialog &box) {
                 Evening::LookAround();
                 EXPECT_EQ(Numbers::In(it.Path("a.num")), List({1, 2}));
                 static_cast<QMessageBox &>(box).button(QMessageBox::No)->click();
             });
             EXPECT_TRUE(it.MayClose());
         },
         {1, 2}},
        {"another one chosen after a long look, the changes refused",
         [](Evening &it) {
             it.savesByItself = true;
             // The answers are used in this order: No to the changes, then the file dialog. While
             // that is open, the refused 3 must not be saved by a tick. The name goes into the
             // line edit of Qt's own dialog, so a native one wouldn't work here.
             it.boxes.Press(QMessageBox::No).Then([&it](QDialog &dialog) {
                 Evening::LookAround();
                 dialog.findChild<QLineEdit *>("fileNameEdit")->setText(it.Path("b.num"));
                 dialog.accept();
             });
             it.file.Open();
             EXPECT_EQ(it.document.numbers, List({9}));
         },
         {1, 2},
         "b.num"},
        {"another one opened while this one is being saved by itself",
         [](Evening &it) {
             const CSlowDisk slow(kSlowMs);
             it.savesByItself = true;
             it.file.SaveByItself();
             // The save of "a.num" still runs. It has to reach its own file with 1 2 3, and the
             // later Save has to go to "b.num", which grows from 9 to 9 8.
             it.file.OpenNamed(it.Path("b.num"));
             EXPECT_EQ(it.file.Path(), it.Path("b.num"));
             it.document.Add(8);
             it.file.Save();
             EXPECT_TRUE(it.file.Wait());
             EXPECT_EQ(Numbers::In(it.Path("b.num")), List({9, 8}));
             EXPECT_LT(it.longestTick, kSlowMs / 2) << "no tick waits for the disk";
         },
         {1, 2, 3},
         "b.num"},
        {"saved by hand while a slow disk saves it by itself, and an editor opened before that is over",
         [](Evening &it) {
             const CSlowDisk slow(kSlowMs);
             it.savesByItself = true;
             it.file.SaveByItself();
             it.savesByItself = false;
             it.document.Add(4);
             QElapsedTimer sinceKey;
             sinceKey.start();
             // The save by itself is still under way, so both orders can only be kept for later
             // and have to return at once.
             it.file.Save();
             it.file.Save();
             EXPECT_LT(sinceKey.elapsed(), kSlowMs / 2) << "the next key comes late";
             // The trial replaces 4 by 44 before the waiting save takes its content, so 44 gets
             // into the file. Saving by itself is off by now, yet after the cancelling the file
             // has to be put right without another order.
             Editor editor(it.document, 44);
             EXPECT_TRUE(it.IsSaved("a.num", {1, 2, 3, 44}));
             editor.reject();
             EXPECT_TRUE(it.IsSaved("a.num", {1, 2, 3, 4}));
             EXPECT_LT(it.longestTick, kSlowMs / 2) << "no tick waits for the disk";
         },
         {1, 2, 3, 4}},
        {"the same, but left for a new one at once",
         [](Evening &it) {
             const CSlowDisk slow(kSlowMs);
             it.file.Save();
             it.document.Add(4);
             it.file.Save();
             // One save runs and another waits. New has to see both through, so that the 4 arrives
             // in "a.num", and then has nothing left to ask.
             it.file.New();
             EXPECT_EQ(it.boxes.Said(), QStringList());
             EXPECT_FALSE(it.file.IsSaving());
             EXPECT_EQ(it.file.Path(), "");
         },
         {1, 2, 3, 4},
         ""},
        {"saved by hand while the disk is full and it saves by itself, which has been told before",
         [](Evening &it) {
             const CFullDisk full(10);
             it.savesByItself = true;
             Evening::LookAround();
             EXPECT_EQ(Evening::Warnings(), QStringList(kCannotBeSaved));
             // This keeps the saver busy for 2000 ms with a job that doesn't touch the file, so
             // both orders below have to wait.
             it.document.saver.Run([] { return QThread::msleep(kSlowMs), true; }, [](bool) {});
             it.file.SaveByItself();
             it.savesByItself = false;
             // The ticks have warned once and then kept quiet. An order by hand needs an answer of
             // its own, so exactly one more warning is due.
             it.file.Save();
             EXPECT_TRUE(QTest::qWaitFor([&] { return !it.file.IsSaving(); }));
             EXPECT_EQ(Evening::Warnings(), QStringList(kCannotBeSaved));
             EXPECT_TRUE(it.document.changes.HasUnsaved());
         },
         {1, 2}},
        {"saved by hand while it saves by itself, and finds that another program has changed it",
         [](Evening &it) {
             Numbers::Put(it.Path("a.num"), {5});
             it.document.saver.Run([] { return QThread::msleep(kSlowMs), true; }, [](bool) {});
             it.savesByItself = true;
             it.file.SaveByItself();
             it.savesByItself = false;
             it.file.Save();
             EXPECT_TRUE(QTest::qWaitFor([&] { return !it.file.IsSaving(); }));
             EXPECT_EQ(Evening::Warnings(), QStringList(kChangedOutside));
             it.boxes.Press(QMessageBox::Yes);
             it.file.Save();
             EXPECT_TRUE(it.file.Wait());
         },
         {1, 2, 3}},
        {"left for a new one after something has played, and saved by itself by a disk that takes its time",
         [](Evening &it) {
             // The numbers count as saved though the file has only 1 2, so "a.num" shows whether a
             // passing change alone leads to a save. The 8 belongs to the new document and must
             // not end up there.
             it.document.changes.SetSaved();
             it.document.changes.AddPassing();
             const CSlowDisk slow(3500);
             it.savesByItself = true;
             it.file.New();
             it.document.Add(8);
             it.savesByItself = false;
             Evening::LookAround();
             it.file.Wait();
             EXPECT_EQ(it.file.Path(), "");
             EXPECT_EQ(it.boxes.Said(), QStringList());
         },
         {1, 2, 3},
         ""},
        {"one opened that needs a restart, and the way out cancelled late",
         [](Evening &it) {
             Numbers::Put(it.Path("large.num"), {7});
             it.savesByItself = true;
             it.window.mayClose = [&it] {
                 // While the window is asked, the next start already points to the large file.
                 // When the closing is refused it has to go back to "a.num", and neither file may
                 // be written during the wait.
                 EXPECT_EQ(it.nextStart, it.Path("large.num"));
                 Evening::LookAround();
                 return false;
             };
             it.boxes.Press(QMessageBox::No);
             it.file.OpenNamed(it.Path("large.num"));
             EXPECT_EQ(Numbers::In(it.Path("large.num")), List({7}));
             EXPECT_EQ(Numbers::In(it.Path("a.num")), List({1, 2}));
             it.savesByItself = false;
         },
         {1, 2}},
        {"an editor left open, and its trial refused after it was saved by itself",
         [](Evening &it) {
             it.savesByItself = true;
             Editor editor(it.document, 33);
             EXPECT_TRUE(it.IsSaved("a.num", {1, 2, 33}));
             it.boxes.Press(QMessageBox::No);
             EXPECT_TRUE(it.MayClose());
             // The question names the editor by its window title. After No the trial is gone, and
             // "a.num", which already had 33, has to be written again with 3.
             EXPECT_TRUE(it.boxes.Said().first().endsWith("'Scene'"));
         },
         {1, 2, 3}},
        {"the same, cancelled by hand long before",
         [](Evening &it) {
             it.savesByItself = true;
             Editor editor(it.document, 33);
             EXPECT_TRUE(it.IsSaved("a.num", {1, 2, 33}));
             editor.reject();
             EXPECT_TRUE(it.IsSaved("a.num", {1, 2, 3}));
         },
         {1, 2, 3}},
        {"a trial saved at a log-out that others call off, and then cancelled by hand",
         [](Evening &it) {
             Editor editor(it.document, 33);
             it.boxes.Press(QMessageBox::Yes);
             // The session is only asked about, so the editor lives on after its trial was saved.
             // Cancelling it later has to correct the file, though nothing saves by itself here
             // and no answer is prepared.
             EXPECT_TRUE(it.file.MaySessionEnd([] { return true; }));
             EXPECT_EQ(Numbers::In(it.Path("a.num")), List({1, 2, 33}));
             editor.reject();
             EXPECT_TRUE(it.MayClose());
         },
         {1, 2, 3}},
        {"saved by itself, and asked about neither at a log-out nor because something has played since",
         [](Evening &it) {
             it.savesByItself = true;
             EXPECT_TRUE(it.file.MaySessionEnd([] { return true; }));
             it.document.changes.AddPassing();
             EXPECT_TRUE(it.MayClose());
             EXPECT_FALSE(it.document.changes.HasUnsaved());
             EXPECT_EQ(it.boxes.Said(), QStringList());
         },
         {1, 2, 3}},
        {"not asked about what has begun to play while the rest was being saved",
         [](Evening &it) {
             it.savesByItself = true;
             EXPECT_TRUE(it.IsSaved("a.num", {1, 2, 3}));
             it.document.changes.AddPassing();
             const CSlowDisk slow(kSlowMs);
             // The change comes 1000 ms into a save of 2000, too late to be part of it. It stays
             // unsaved, but as a passing one it may neither raise a question nor keep the program
             // from closing.
             QTimer::singleShot(kSlowMs / 2, &it.window, [&it] { it.document.changes.AddPassing(); });
             EXPECT_TRUE(it.MayClose());
             EXPECT_TRUE(it.document.changes.HasUnsaved());
             EXPECT_EQ(it.boxes.Said(), QStringList());
         },
         {1, 2, 3}},
        {"an edit refused, and the rest kept",
         [](Evening &it) {
             Editor editor(it.document, 33);
             it.boxes.Press(QMessageBox::No).Press(QMessageBox::Yes);
             EXPECT_TRUE(it.MayClose());
             EXPECT_TRUE(it.boxes.Said().last().endsWith("'a.num'"));
         },
         {1, 2, 3}},
        {"the stick pulled, and plugged in again",
         [](Evening &it) {
             const QString stick = it.Path(""), pocket = it.folder.filePath("pocket");
             // The second round shows that a save that worked makes the next failure worth a
             // warning again. In each round the first look brings one warning, the second none,
             // and the number is saved once the folder is back.
             for (const int number : {4, 5}) {
                 ASSERT_TRUE(QDir().rename(stick, pocket));
                 it.savesByItself = true;
                 it.document.Add(number);
                 Evening::LookAround();
                 EXPECT_EQ(Evening::Warnings(), QStringList(kCannotBeSaved));
                 Evening::LookAround();
                 ASSERT_TRUE(QDir().rename(pocket, stick));
                 EXPECT_TRUE(QTest::qWaitFor([&] { return !it.document.changes.HasUnsaved(); }));
                 EXPECT_EQ(Evening::Warnings(), QStringList());
             }
         },
         {1, 2, 3, 4, 5}},
        {"changed by another program, and left alone",
         [](Evening &it) {
             Numbers::Put(it.Path("a.num"), {5});
             it.savesByItself = true;
             Evening::LookAround();
             EXPECT_EQ(Evening::Warnings(), QStringList(kChangedOutside));
             it.savesByItself = false;
             it.file.Wait();
             it.file.Save();  // the question's first answer is the harmless one
             EXPECT_FALSE(it.file.Wait());
             EXPECT_TRUE(it.boxes.Said().first().contains(kChangedOutside));
         },
         {5}},
        {"the same, and written over",
         [](Evening &it) {
             Numbers::Put(it.Path("a.num"), {5});
             it.boxes.Press(QMessageBox::Yes);
             it.file.Save();
             EXPECT_TRUE(it.file.Wait());
             it.savesByItself = true;
             it.document.Add(4);
             EXPECT_TRUE(it.IsSaved("a.num", {1, 2, 3, 4}));
         },
         {1, 2, 3, 4}},
        {"copied to the same place by a cloud",
         [](Evening &it) {
             const QString path = it.Path("a.num"), copy = it.Path("copy.num");
             // This leaves a new file with the old content. It must not count as changed by
             // another program, or Save would ask and, without a prepared answer, fail.
             EXPECT_TRUE(QFile::copy(path, copy) && QFile::remove(path) && QFile::rename(copy, path));
             it.file.Save();
             EXPECT_TRUE(it.file.Wait());
         },
         {1, 2, 3}},
        {"left while something plays, without a thought",
         [](Evening &it) {
             it.document.changes.SetSaved();
             it.document.isPlaying = true;
             // No answers are prepared for these three ways out, so each question takes its
             // harmless one and everything stays as it is.
             EXPECT_FALSE(it.MayClose());
             it.file.New();
             it.file.Open();
             EXPECT_EQ(it.boxes.Said().size(), 3);
             EXPECT_EQ(it.document.numbers, List({1, 2, 3}));
             it.boxes.Press(QMessageBox::Yes);
             EXPECT_TRUE(it.MayClose());
         },
         {1, 2}},
        {"started while its stick is away",
         [](Evening &it) {
             // A first file that can't be opened leaves an empty document without a name. The path
             // for the next start isn't touched and still names "a.num".
             it.file.OpenFirst(it.Path("away/a.num"));
             it.file.TellOfFirst();
             EXPECT_EQ(it.boxes.Said().size(), 1);
             EXPECT_EQ(it.document.numbers, List());
             EXPECT_EQ(it.file.Path(), "");
         },
         {1, 2}},
        {"started before its stick is there, and nobody at the computer",
         [](Evening &it) {
             it.document.changes.SetSaved();
             it.file.OpenFirst({});
             it.file.OpenWhenItComes(it.Path("late.num"));
             Evening::LookAround();
             Numbers::Put(it.Path("late.num"), {8});
             EXPECT_TRUE(QTest::qWaitFor([&] { return it.file.Path() == it.Path("late.num"); }));
             EXPECT_EQ(it.document.numbers, List({8}));
         },
         {1, 2},
         "late.num"},
        {"the same while a menu or a dialog is open",
         [](Evening &it) {
             it.document.changes.SetSaved();
             it.file.OpenFirst({});
             it.file.OpenWhenItComes(it.Path("b.num"));
             // "b.num" exists from the beginning, so only what is open on the screen holds it
             // back: a menu, a modal dialog and a CEntryDlg, each for about ten ticks. It has to
             // come by itself once the last one is closed.
             QMenu menu;
             menu.addAction("Edit");
             menu.popup({});
             Evening::LookAround();
             EXPECT_EQ(it.document.numbers, List()) << "its entries are about what is open";
             menu.close();
             QWidget dialog;
             dialog.setWindowModality(Qt::ApplicationModal);
             dialog.show();
             Evening::LookAround();
             EXPECT_EQ(it.document.numbers, List()) << "it may hold a part of what is open";
             dialog.close();
             CEntryDlg options("Options", &it.window);
             options.show();
             Evening::LookAround();
             EXPECT_EQ(it.document.numbers, List()) << "what was entered would go";
             options.close();
             EXPECT_TRUE(QTest::qWaitFor([&] { return it.document.numbers == List({9}); }));
         },
         {1, 2},
         "b.num"},
        {"started while its file is still being copied",
         [](Evening &it) {
             it.document.changes.SetSaved();
             const auto copy = [&it](const QByteArray &content) {
                 QFile file(it.Path("late.num"));
                 EXPECT_TRUE(file.open(QIODevice::WriteOnly) && file.write(content) == content.size());
             };
             copy("The first");
             // The file is there but can't be read yet, and it grows between two looks. That has
             // to pass without a box until a later look finds it whole.
             it.file.OpenFirst(it.Path("late.num"));
             Evening::LookAround();
             copy("The first half");
             Evening::LookAround();
             EXPECT_EQ(it.boxes.Said(), QStringList());
             Numbers::Put(it.Path("late.num"), {8});
             EXPECT_TRUE(QTest::qWaitFor([&] { return it.file.Path() == it.Path("late.num"); }));
             EXPECT_EQ(it.document.numbers, List({8}));
         },
         {1, 2},
         "late.num"},
        {"saved and left while the disk of a late one hangs",
         [](Evening &it) {
             it.document.changes.SetSaved();
             // Opening a FIFO to read blocks until somebody opens it to write, which nobody does
             // here, so looking for the late file hangs. Saving "a.num" must not have to wait for
             // that.
             ASSERT_EQ(mkfifo(QFile::encodeName(it.Path("hangs.num")), 0600), 0);
             it.file.OpenWhenItComes(it.Path("hangs.num"));
             Evening::LookAround();
             it.file.Save();
             EXPECT_TRUE(it.IsSaved("a.num", {1, 2, 3}));
         },
         {1, 2, 3}},
        {"the same, but somebody has begun another one",
         [](Evening &it) {
             it.file.OpenFirst({});
             it.file.OpenWhenItComes(it.Path("b.num"));
             // With this change the empty document has become somebody's work, so the late file
             // may no longer replace it.
             it.document.Add(4);
             Evening::LookAround();
             EXPECT_EQ(it.document.numbers, List({4}));
         },
         {1, 2}},
        {"locked, and a visitor tries every way out",
         [](Evening &it) {
             it.document.isLocked = true;
             it.file.New();
             it.file.Open();
             it.file.OpenNamed(it.Path("b.num"));
             EXPECT_FALSE(it.MayClose());
             EXPECT_EQ(it.document.numbers, List({1, 2, 3}));
             EXPECT_EQ(it.boxes.Said(), QStringList());
         },
         {1, 2}},
        {"left for a new one",
         [](Evening &it) {
             it.boxes.Press(QMessageBox::No);
             it.file.New();
             EXPECT_EQ(it.document.numbers, List());
         },
         {1, 2},
         ""},
        {"saved with dots in its name",
         [](Evening &it) {
             // Taken as a file name this has the suffix "2026", so "num" has to be added and not
             // put in its place.
             it.boxes.Choose(it.Path("Konzert 31.12.2026"));
             it.file.SaveAs();
             EXPECT_TRUE(it.file.Wait());
         },
         {1, 2},
         "Konzert 31.12.2026.num"},
        {"opened without its suffix, as it was once saved",
         [](Evening &it) {
             it.document.changes.SetSaved();
             ASSERT_TRUE(QFile::rename(it.Path("b.num"), it.Path("St. Pauli")));
             it.file.OpenNamed(it.Path("St. Pauli"));
             EXPECT_EQ(it.nextStart, it.Path("St. Pauli"));
             it.file.Save();
             EXPECT_TRUE(it.file.Wait());
             EXPECT_EQ(Numbers::In(it.Path("St. Pauli.num")), List({9}));
         },
         {1, 2},
         "St. Pauli.num"},
        {"another format opened, beside one of that name",
         [](Evening &it) {
             it.document.changes.SetSaved();
             ASSERT_TRUE(QFile::copy(it.Path("b.num"), it.Path("a.old")));
             // Saving would turn "a.old" into "a.num", which belongs to another document. When the
             // user cancels, the save fails, "a.num" keeps 1 2 and the next start stays with
             // "a.old".
             it.file.OpenNamed(it.Path("a.old"));
             it.boxes.Cancel();
             it.file.Save();
             EXPECT_FALSE(it.file.Wait());
         },
         {1, 2},
         "a.old"},
    };
    for (const auto &test : cases) {
        SCOPED_TRACE(test.what);
        Evening evening;
        test.happens(evening);
        EXPECT_EQ(Numbers::In(evening.Path("a.num")), test.numbers);
        EXPECT_EQ(QFileInfo(evening.nextStart).fileName(), test.next);
        // An answer left over means that an expected question never came.
        EXPECT_TRUE(evening.boxes.IsDone());
    }
}

TEST(OpenFile, LiesBesideItselfBeforeAnybodyIsAskedWhenTheSystemEndsTheProgram) {
    // A rescued copy has a mark in its name: "a~.num", or "a~2.num" if that is taken. It goes to
    // the projects folder when the document's own folder is gone or it has no name yet.
    const QString projects = OwnProjectsFolder() + '/';
    const struct {
        const char *what;
        QString rescued;
        std::function<void(Evening &)> before = [](Evening &) {};
        QMessageBox::StandardButton answer = QMessageBox::No;
    } cases[] = {
        {"refused", "a~.num"},
        {"saved", "a~.num", [](Evening &) {}, QMessageBox::Yes},
        {"on a second evening", "a~2.num", [](Evening &it) { Numbers::Put(it.Path("a~.num"), {7}); }},
        {"while a disk hangs", "a~.num",
         [](Evening &it) { it.document.saver.Run([] { return QThread::msleep(kSlowMs), true; }, [](bool) {}); }},
        {"the stick pulled", projects + "a~.num",
         [](Evening &it) { ASSERT_TRUE(QDir().rename(it.Path(""), it.folder.filePath("pocket"))); }},
        {"without a name", projects + "project1~.num",
         [](Evening &it) {
             it.file.OpenFirst({});
             it.document.numbers = {1, 2, 3};
             it.document.changes.Add();
         }},
    };
    for (const auto &test : cases) {
        SCOPED_TRACE(test.what);
        Evening it;
        it.window.mayClose = [&it] { return it.MayClose(), false; };
        it.window.show();
        test.before(it);
        // absoluteFilePath leaves an absolute path as it is, so this serves the copies beside
        // "a.num" and those in the projects folder alike.
        const QString rescued = QDir(it.Path("")).absoluteFilePath(test.rescued);
        const auto answer = [&](QMessageBox::StandardButton button) {
            it.boxes.Then([&it, rescued, button](QDialog &box) {
                // When the box appears the copy has to be complete already, since the program may
                // be ended while nobody answers. The document's own file waits for the answer.
                EXPECT_EQ(Numbers::In(rescued), List({1, 2, 3}));
                EXPECT_NE(Numbers::In(it.Path("a.num")), List({1, 2, 3}));
                static_cast<QMessageBox &>(box).button(button)->click();
            });
            TellToEnd();
            EXPECT_TRUE(QTest::qWaitFor([&] { return it.boxes.IsDone(); }));
        };
        // Cancel keeps both the program and the copy. The second signal has to use the same name
        // again, and after Yes or No the copy goes.
        answer(QMessageBox::Cancel);
        EXPECT_TRUE(QFile::exists(rescued));
        answer(test.answer);
        EXPECT_TRUE(QTest::qWaitFor([&] { return !QFile::exists(rescued); }));
        EXPECT_LT(it.longestTick, kSlowMs / 2);
    }
}

TEST(OpenFile, AtTheSystemsEndEditorsGiveWhatTheyShowAndOneQuestionIsAsked) {
    const struct {
        const char *what;
        std::function<std::unique_ptr<QDialog>(Evening &)> opens;
        List rescued;
    } cases[] = {
        {"nothing is open, and something has only played",
         [](Evening &it) {
             it.document.changes.SetSaved();
             it.document.changes.AddPassing();
             return nullptr;
         },
         {}},
        {"an editor is open",
         [](Evening &it) {
             it.document.changes.SetSaved();
             return std::make_unique<Editor>(it.document, 33);
         },
         {1, 2, 33}},
        {"one asks at its tick, and isn't content with the answer",
         [](Evening &it) { return std::make_unique<Asker>(it.document); },
         {1, 2, 33}},
    };
    for (const auto &test : cases) {
        SCOPED_TRACE(test.what);
        Evening it;
        it.window.mayClose = [&it] { return it.MayClose(); };
        it.window.show();
        QWidget picture;  // for the audience
        picture.setAttribute(Qt::WA_QuitOnClose, false);
        picture.show();
        const std::unique_ptr<QDialog> open = test.opens(it);
        const List numbers = it.document.numbers;
        TellToEnd();
        QStringList said;
        // Said() empties its list, so the texts are gathered until the question about the file has
        // come. It has no prepared answer and is therefore cancelled.
        ASSERT_TRUE(QTest::qWaitFor([&] { return !(said += it.boxes.Said()).filter("'a.num'").isEmpty(); }));
        // File names and editor titles stand in quotes, so a question about 'Scene' besides the
        // one about 'a.num' would make two.
        EXPECT_EQ(said.filter("'").size(), 1);
        // A missing copy counts as an empty list here, which is what the case expects that has
        // only played.
        EXPECT_EQ(Numbers::In(it.Path("a~.num")).value_or(List()), test.rescued);
        EXPECT_TRUE(QTest::qWaitFor([] { return !IsToldToEnd(); })) << "the question was left";
        EXPECT_TRUE(it.window.isVisible() && picture.isVisible());
        EXPECT_EQ(it.document.numbers, numbers);
    }
}

TEST(OpenFile, AtTheSystemsEndItsOwnFileGetsWhatWasConfirmedAndTheOneBesideItTheRest) {
    for (const int diskMs : {0, 3200}) {
        SCOPED_TRACE(diskMs);
        Evening it;
        it.window.mayClose = [&it] { return it.MayClose(), false; };
        it.window.show();
        Holder editor(it.document, 4);
        it.savesByItself = true;
        // The 5 is confirmed, while the 4 is still held by the editor. So the document's own file
        // gets 1 2 3 5 and the copy 1 2 3 5 4, with the held number last because it is added only
        // at the editor's tick.
        it.document.Add(5);
        it.boxes.Then([&](QDialog &box) {
            EXPECT_EQ(Numbers::In(it.Path("a.num")), List({1, 2, 3, 5}));
            if (diskMs == 0) {
                EXPECT_EQ(Numbers::In(it.Path("a~.num")), List({1, 2, 3, 5, 4}));
            }
            Evening::LookAround();
            EXPECT_EQ(Numbers::In(it.Path("a.num")), List({1, 2, 3, 5})) << "nor while the user thinks";
            static_cast<QMessageBox &>(box).button(QMessageBox::Yes)->click();
        });
        const CSlowDisk slow(diskMs);
        TellToEnd();
        ASSERT_TRUE(QTest::qWaitFor([&] { return it.boxes.IsDone() && !IsToldToEnd(); }, 60000));
        EXPECT_EQ(Numbers::In(it.Path("a.num")), List({1, 2, 3, 5, 4}));
        // After Yes "a.num" has everything, so no copy may remain in a folder that could hold one.
        for (const QString &folder : CRescuedFile::Folders(it.Path("a.num"))) {
            EXPECT_EQ(QDir(folder).entryList({"*~*.num"}), QStringList());
        }
    }
}

TEST(OpenFile, AtTheSystemsEndASecondSaveGetsNothingThatAnEditorStillHolds) {
    Evening it;
    it.window.mayClose = [&it] { return it.MayClose(), false; };
    it.window.show();
    Holder editor(it.document, 4);
    const CSlowDisk slow(kSlowMs);
    // The second Save has to wait for the first. It owes the file 1 2 3 5; if it took its content
    // after the editors were made to give theirs, the 4 would get in despite the No.
    it.file.Save();
    it.document.Add(5);
    it.file.Save();
    it.boxes.Press(QMessageBox::No);
    TellToEnd();
    ASSERT_TRUE(QTest::qWaitFor([&] { return it.boxes.IsDone() && !IsToldToEnd(); }, 60000));
    EXPECT_EQ(Numbers::In(it.Path("a.num")), List({1, 2, 3, 5}));
}

TEST(OpenFile, WhatIsRescuedOnceMoreLiesElsewhereWhenItsDiskHangs) {
    Evening it;
    it.file.Rescue();
    EXPECT_EQ(Numbers::In(it.Path("a~.num")), List({1, 2, 3}));
    it.document.Add(4);
    // The folder of the first copy hangs now, so the new one with the 4 has to go to the projects
    // folder. Refusing the changes has to remove it from there too.
    const CSlowDisk hangs(3500, "/stick/");
    it.file.Rescue();
    EXPECT_EQ(Numbers::In(OwnProjectsFolder() + "/a~.num"), List({1, 2, 3, 4}));
    it.boxes.Press(QMessageBox::No);
    EXPECT_TRUE(it.MayClose());
    EXPECT_FALSE(QFile::exists(OwnProjectsFolder() + "/a~.num"));
}

TEST(OpenFile, ASessionThatMayEndOnlyAsksAndAnsweringOnceIsEnough) {
    const struct {
        QMessageBox::StandardButton answer;
        bool mayEnd;
        List saved;
    } cases[] = {
        {QMessageBox::Cancel, false, {1, 2}}, {QMessageBox::No, true, {1, 2}}, {QMessageBox::Yes, true, {1, 2, 3}}};
    for (const auto &[answer, mayEnd, saved] : cases) {
        SCOPED_TRACE(answer);
        Evening it;
        it.window.mayClose = [&it] { return it.MayClose(), false; };
        it.window.show();
        {
            // The editor closes at the end of this block, before the signal. A session that merely
            // may end must take nothing from it, so the 4 is neither in the copy nor in the
            // document.
            Holder editor(it.document, 4);
            const auto mayAsk = [&it] {
                EXPECT_EQ(Numbers::In(it.Path("a~.num")), List({1, 2, 3}));
                return true;
            };
            it.boxes.Press(answer);
            EXPECT_EQ(it.file.MaySessionEnd(mayAsk), mayEnd);
            EXPECT_TRUE(editor.isVisible());
            EXPECT_EQ(it.document.numbers, List({1, 2, 3}));
            EXPECT_EQ(it.boxes.Said().size(), 1);
        }
        if (mayEnd) {
            it.document.changes.AddPassing();  // something plays on
            // The answer given before has to count for the signal as well, even if something has
            // played since. The 500 ms that follow give a second question time to appear.
            TellToEnd();
            EXPECT_TRUE(QTest::qWaitFor([&] { return !QFile::exists(it.Path("a~.num")); }));
            QTest::qWait(500);
            EXPECT_EQ(it.boxes.Said(), QStringList());
        }
        EXPECT_EQ(Numbers::In(it.Path("a.num")), saved);
    }
}

TEST(OpenFile, WhatIsSavedOverARescuedFileStaysWithAllThatBelongsToIt) {
    for (const bool isAtTheQuestion : {true, false}) {
        SCOPED_TRACE(isAtTheQuestion);
        Evening it;
        it.window.mayClose = [&it] { return it.MayClose(), false; };
        it.window.show();
        it.file.OpenFirst({});
        it.document.numbers = {1, 2, 3};
        it.document.changes.Add();
        const QString rescued = OwnProjectsFolder() + "/project1~.num",
                      beside = OwnProjectsFolder() + "/project1~.part";
        // The first answer picks the rescued copy itself as the new name, the second agrees to
        // replace it.
        const auto saveOver = [&] { it.boxes.Choose(rescued).Press(QMessageBox::Yes); };
        if (isAtTheQuestion) {
            it.boxes.Press(QMessageBox::Yes);
            saveOver();
        } else {
            it.boxes.Cancel();
        }
        TellToEnd();
        ASSERT_TRUE(QTest::qWaitFor([&] { return it.boxes.IsDone() && !IsToldToEnd(); }));
        if (!isAtTheQuestion) {
            saveOver();
            it.file.SaveAs();
        }
        ASSERT_TRUE(it.file.Wait());
        // The copy has become the document's own file. The No below refuses the 4, but must not
        // delete the file as it would a copy.
        EXPECT_EQ(it.file.Path(), rescued);
        it.document.Add(4);
        it.boxes.Press(QMessageBox::No);
        EXPECT_TRUE(it.MayClose());
        EXPECT_EQ(Numbers::In(rescued), List({1, 2, 3}));

        // Another file may name what was rescued with this one.
        it.file.OpenFirst({});
        it.document.Add(5);
        it.boxes.Cancel();
        TellToEnd();
        const QString second = OwnProjectsFolder() + "/project2~.num";
        ASSERT_TRUE(QTest::qWaitFor([&] { return it.boxes.IsDone() && !IsToldToEnd(); }));
        ASSERT_TRUE(QFile::exists(second));
        // The document now refers to a file named like its copy. Saving elsewhere has to remove
        // the copy and leave this one.
        it.document.companion = OwnProjectsFolder() + "/project2~.part";
        Numbers::Put(it.document.companion, {6});
        it.boxes.Choose(it.Path("named.num"));
        it.file.SaveAs();
        ASSERT_TRUE(it.file.Wait());
        EXPECT_FALSE(QFile::exists(second));
        // remove() also shows that the file was still there. The projects folder doesn't belong to
        // Evening, so what stayed in it would shift the names expected in the next round.
        EXPECT_TRUE(QFile::remove(it.document.companion));
        EXPECT_TRUE(QFile::remove(rescued));
    }
}

TEST(OpenFile, ARescuedFileGoesOnceItsWorkIsInTheFileOfThatName) {
    const struct {
        // A copy goes when its name without the last mark is the one saved to: "a~2.num" belongs
        // to "a.num", "a~~.num" to "a~.num". The name "project7" was never chosen by anybody, so
        // "party.num" will do. Saved to itself or under an unrelated name, the file stays.
        const char *opened, *saved;
        bool stays;
    } cases[] = {{"a~.num", "a.num", false},   {"a~2.num", "a.num", false}, {"project7~.num", "party.num", false},
                 {"a~.num", "copy.num", true}, {"a~.num", "a~.num", true},  {"b.num", "a.num", true},
                 {"a~~.num", "a~.num", false}};
    for (const auto &[opened, saved, stays] : cases) {
        SCOPED_TRACE(std::string(opened) + " " + saved);
        Evening it;
        it.document.changes.SetSaved();
        Numbers::Put(it.Path(opened), {7});
        it.file.OpenNamed(it.Path(opened));
        EXPECT_TRUE(QFile::exists(it.Path(opened)));
        it.boxes.Choose(it.Path(saved));
        // Replacing is asked about only if the target exists, so the answer is prepared only then.
        if (QFile::exists(it.Path(saved))) {
            it.boxes.Press(QMessageBox::Yes);
        }
        it.file.SaveAs();
        ASSERT_TRUE(it.file.Wait());
        EXPECT_EQ(Numbers::In(it.Path(saved)), List({7}));
        EXPECT_EQ(QFile::exists(it.Path(opened)), stays);
    }
}

TEST(OpenFile, NamesAtTheStartWhatEarlierEveningsLeftBesideIt) {
    Evening it;
    // "a~b.num" has no number after its mark, so it isn't a copy. With "a~3.num" known, two names
    // remain.
    for (const char *name : {"a~.num", "a~2.num", "a~3.num", "a~b.num"}) {
        Numbers::Put(it.Path(name), {7});
    }
    it.recent = QStringList(it.Path("a~3.num"));  // the user knows it
    it.file.TellOfFirst();
    QString text;
    EXPECT_TRUE(QTest::qWaitFor([&text] {
        for (const QWidget *box : QApplication::topLevelWidgets()) {
            const auto *message = qobject_cast<const QMessageBox *>(box);
            text = message && !message->isModal() ? message->text() : text;
        }
        return !text.isEmpty();
    }));
    EXPECT_EQ(text.section('\n', 1), it.Path("a~.num") + '\n' + it.Path("a~2.num"));
    EXPECT_EQ(Evening::Warnings().size(), 1);
}

// What the next test starts and kills.
TEST(OpenFile, DISABLED_IsSavedAgainAndAgain) {
    Evening evening;
    evening.file.OpenFirst(qEnvironmentVariable(kVictim));
    // This never ends by itself. Each round fills the list with a single number, so a file mixed
    // from two saves would show two values.
    for (int round = 0;; ++round) {
        evening.document.numbers = List(kManyNumbers, round);
        evening.file.Save();
        evening.file.Wait();
    }
}

TEST(OpenFile, IsWholeWheneverThePowerGoes) {
    const CTestFolder folder;
    const QString path = folder.filePath("killed.num");
    for (int round = 0; round < 8; ++round) {
        Numbers::Put(path, {1});
        QProcess program;
        program.setProcessChannelMode(QProcess::ForwardedErrorChannel);
        QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
        environment.insert(kVictim, path);
        program.setProcessEnvironment(environment);
        program.start(QCoreApplication::applicationFilePath(),
                      {"--gtest_also_run_disabled_tests", "--gtest_filter=*IsSavedAgainAndAgain"});
        // The file has one number until the first save of the started program is complete, so more
        // than one means that it is saving by now.
        ASSERT_TRUE(QTest::qWaitFor([&] { return Numbers::In(path).value_or(List()).size() > 1; }, 60000));
        // The kill comes 0 to 49 ms later, so it hits the saves at different points.
        QTest::qWait(7 * round);
        program.kill();
        program.waitForFinished();
        const List numbers = Numbers::In(path).value_or(List());
        EXPECT_EQ(numbers.size(), kManyNumbers);
        // value(0) gives 0 for an empty list, where first() would fail. A whole file has 20000
        // numbers, all alike.
        EXPECT_EQ(numbers.count(numbers.value(0)), kManyNumbers);
    }
}

TEST(OpenFile, WhoHasToWaitForASlowDiskIsToldWhy) {
    const struct {
        const char *what;
        std::function<void(Evening &)> happens;
    } cases[] = {
        {"left while it is saved by itself", [](Evening &it) { it.file.SaveByItself(); }},
        {"left after something has played",
         [](Evening &it) {
             it.document.changes.SetSaved();
             it.document.changes.AddPassing();
         }},
    };
    for (const auto &test : cases) {
        SCOPED_TRACE(test.what);
        Evening it;
        const CSlowDisk slow(kSlowMs);
        it.savesByItself = true;
        CloseSplash();  // that of the start
        test.happens(it);
        bool isTold = false;
        // New has to wait for the disk but keep the event loop running, or this look, due after
        // 500 ms, would come too late. It wants a visible splash screen, which is why the one of
        // the start is closed before.
        QTimer::singleShot(kSlowMs / 4, &it.window, [&isTold] {
            const QWindowList windows = QGuiApplication::topLevelWindows();
            isTold = std::any_of(windows.begin(), windows.end(), [](const QWindow *window) {
                return window->type() == Qt::SplashScreen && window->isVisible();
            });
        });
        it.file.New();
        EXPECT_TRUE(isTold);
        EXPECT_TRUE(it.IsSaved("a.num", {1, 2, 3}));
    }
}
