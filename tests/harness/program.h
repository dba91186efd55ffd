#pragma once

#include <QDeadlineTimer>
#include <QRegularExpression>
#include <QTest>

#include <functional>
#include <memory>
#include <optional>

#include "tests/harness/child.h"
#include "tests/harness/display.h"
#include "tests/harness/folder.h"

/// Does it again and again until it has worked: a control may still wait for its interface.
inline bool Until(const std::function<bool()> &hasWorked, const std::function<void()> &action = {}, int pauseMs = 100) {
    for (const QDeadlineTimer end(kLongestWaitMs); !end.hasExpired();) {
        if (QTest::qWaitFor(hasWorked, pauseMs)) {
            return true;
        }
        if (action) {
            action();
        }
    }
    return false;
}

/// One of the suite's programs as its user has it: a computer of its own with a screen, a network card,
/// a home folder and a fresh copy of the program folder. Starting, closing and starting again keeps all of these.
/// When it crashes, or prints what the sanitizers or Qt complain about, the running test fails.
class CProgramUnderTest {
public:
    /// `product` is the name of the program file: "Tarvik". Without a folder, the one where this build puts programs.
    explicit CProgramUnderTest(const QString &product, const QString &programFolder = {}, QSize screen = {1920, 1080});
    ~CProgramUnderTest();

    /// From its next start on it runs on the other one's computer, with a screen and a program folder of its own.
    void MoveTo(const CProgramUnderTest &other);

    void Start(const QStringList &arguments = {});
    /// Starts it once more beside the one that runs. Returns the exit code, or -1 when it doesn't end by itself.
    int StartAgain(const QStringList &arguments, int timeoutMs = kLongestWaitMs);
    /// The same for another file of its folder.
    int Run(const QString &file, const QStringList &arguments = {}, int timeoutMs = kLongestWaitMs);

    /// From its next start on it runs beside another one.
    void MoveToComputerOf(const CProgramUnderTest &other);
    /// Runs a task as another program on the same computer would: sockets that it opens hang on the same network card.
    void OnItsComputer(const std::function<void()> &task) const;

    /// Waits until a visible window's title matches the pattern, gives it the focus and returns its number;
    /// 0 when none came. Without a pattern it takes any window that has a title.
    qulonglong WaitForWindow(const QString &titlePattern = {}, int timeoutMs = kLongestWaitMs);

    /// Where a control is on the screen; waits for it. It is called by what a user reads on it, or by its object name
    /// or class: "Save", "Patch/Next", "EditStepsWnd/QTableView[2,0]". tests/probe/probe.cpp tells more.
    QRect Find(const QString &control, int timeoutMs = kLongestWaitMs);
    bool IsFound(const QString &control) { return !Find(control, 0).isNull(); }
    /// A point of the screen in a control that is one picture: (0, 0) is its top left corner, (1, 1) the bottom right.
    QPoint PointIn(const QString &control, double x, double y);
    /// How a control looks now; null when it is nowhere.
    QImage PictureOf(const QString &control);
    /// The colour on which a text is painted: of a button that is lit or not. Invalid when there is no such text.
    QColor ColorBehind(const QString &text);
    /// Clicks the middle of a control, or a point in it, for those that paint several buttons themselves. Waits until
    /// it is enabled, and afterwards until the program has done what the click asks for, or shows a box.
    void Press(const QString &control, int button = 1);
    void PressAt(const QString &control, QPoint inside, int button = 1);
    /// Types over what is in a field.
    void Enter(const QString &field, const QString &text);
    /// SIGSTOP lets it sleep like its computer, until SIGCONT.
    void Signal(int signal) const;
    /// What xdotool does while the program is busy for a moment: keys and clicks wait, and come all at once.
    void WhileItIsBusy(const QStringList &presses);
    /// The same for two clicks on a control.
    void PressTwiceWhileItIsBusy(const QString &control);
    /// Drags something between two points of the screen to where it can be dropped. Shift, held while it is pressed,
    /// tells buttons that they are not to play.
    void DragAndDrop(QPoint from, QPoint to);

    /// Answers the file dialog that has such a title. A busy one may take a folder on the way for the answer, and
    /// stays.
    bool EnterFile(const QString &titlePattern, const QString &file);

    /// Closes one window after the other as a user would, saving nothing, until the program has ended. Returns its exit
    /// code, or -1 (and fails the test) when it is still there after the timeout.
    int Close(int timeoutMs = kLongestWaitMs);

    /// Asks the program to end as the system does when it shuts down, and returns its exit code, or -1 (and fails the
    /// test) when it is still there after the timeout.
    int Terminate(int timeoutMs = kLongestWaitMs);

    /// The same when the screen goes first, or so much later. The program can only end, and no other starts there.
    void TerminateWithScreen(int laterMs);
    /// The screen goes, and nobody has told the program.
    void LoseScreen();

    /// Ends the program at once, as a power cut would.
    void Kill();

    bool Runs() const;
    /// Waits until the program has printed a text that matches.
    bool WaitForOutput(const QString &pattern, int timeoutMs = kLongestWaitMs);
    /// Everything that it has printed since its last start.
    QString Output() const;
    /// For the message of a failure: keeps a picture of the screen, and says where.
    std::string SavedPicture() const;

    CDisplay &Display() { return display; }
    QString Folder() const { return folder.path() + "/program"; }
    QString Home() const { return folder.path() + "/home"; }  ///< where it is started
    QString Address() const { return address; }

private:
    /// The front one of the controls with such a name, and how many clicks the program had taken by then.
    struct Sight {
        QRect area;
        bool isEnabled = false;
        int clicks = -1;
    };
    Sight Look(const QString &control) const;
    void Click(const QString &control, std::optional<QPoint> inside, int button);

    void Launch(CChild &child, const QString &file, const QStringList &arguments);
    void CheckEnd();

    QString product;
    QString address;
    int network;
    CTestFolder folder;
    CDisplay display;
    std::unique_ptr<CChild> process;
};
