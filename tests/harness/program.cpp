/*
 * Runs one of the suite's programs as a child process and plays its user. Start makes `process`,
 * and Launch gives it its folders and its screen. To use a control, Look asks the program over a
 * local socket where it lies, and the display's tool moves the pointer there and clicks. Whichever
 * method ends `process` leaves through CheckEnd, which judges the output and frees the object, so
 * Signal, Close, Terminate and LoseScreen need a Start before them.
 */
#include "tests/harness/program.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <sched.h>
#include <unistd.h>

#include <QCoreApplication>
#include <QDir>
#include <QDirIterator>
#include <QElapsedTimer>
#include <QFileInfo>
#include <QLocalSocket>
#include <QThread>
#include <csignal>
#include <stdexcept>
#include <thread>

#include "tests/harness/network.h"

namespace {

constexpr int kLookMs = 50;

/// What a program must never print.
const QRegularExpression kComplaints(
    "^.*(ERROR: \\w+Sanitizer|runtime error:|QObject::connect|QMetaObject::connectSlotsByName|deadlock detected).*$",
    QRegularExpression::MultilineOption);

/// Programs start one another from their folder, and write into it: so every run has its own.
/// Program files are big and never written, so they are linked where the file system allows it.
void CopyProgramFolder(const QString &from, const QString &to) {
    QDirIterator files(from, QDir::Files | QDir::Hidden, QDirIterator::Subdirectories);
    while (files.hasNext()) {
        const QString source = files.next();
        const QString target = to + source.mid(from.size());
        QDir().mkpath(QFileInfo(target).path());
        const bool isProgram = files.fileInfo().isExecutable();
        // A hard link shares its content with the original, so only executable files get one:
        // writing to any other file would change it for later runs too. Between two file systems
        // link fails, and the file is copied below.
        if (isProgram && link(QFile::encodeName(source), QFile::encodeName(target)) == 0) {
            continue;
        }
        if (!QFile::copy(source, target)) {
            throw std::runtime_error("Can't copy " + source.toStdString());
        }
    }
}

}  // namespace

CProgramUnderTest::CProgramUnderTest(const QString &product, const QString &programFolder, QSize screen)
    : product(product), network(TestNetwork::AddComputer(&address)), display(screen) {
    CopyProgramFolder(programFolder.isEmpty() ? SUITE_PROGRAM_DIR : programFolder, Folder());
    for (const char *name : {"home", "tmp", "run"}) {
        QDir(folder.path()).mkdir(name);
    }
    QFile::setPermissions(folder.filePath("run"), QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
}

CProgramUnderTest::~CProgramUnderTest() {
    Kill();
    close(network);
}

void CProgramUnderTest::MoveTo(const CProgramUnderTest &other) {
    close(network);
    // A duplicate of its own, since each object closes its descriptor when it is destroyed.
    // CLOEXEC keeps it out of the programs that are started.
    network = fcntl(other.network, F_DUPFD_CLOEXEC, 0);
    address = other.address;
}

void CProgramUnderTest::Start(const QStringList &arguments) {
    // The former run has to be judged first: the new one writes to the same output.txt, which
    // QProcess empties at the start.
    Kill();
    process = std::make_unique<CChild>(network);
    process->setStandardOutputFile(folder.filePath("output.txt"));
    process->setProperty("probe", folder.filePath("run/probe"));
    Launch(*process, product, arguments);
}

int CProgramUnderTest::StartAgain(const QStringList &arguments, int timeoutMs) {
    return Run(product, arguments, timeoutMs);
}

int CProgramUnderTest::Run(const QString &file, const QStringList &arguments, int timeoutMs) {
    CChild second(network);
    Launch(second, file, arguments);
    return second.waitForFinished(timeoutMs) ? second.exitCode() : -1;
}

void CProgramUnderTest::Launch(CChild &child, const QString &file, const QStringList &arguments) {
    QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
    environment.insert("DISPLAY", display.Name());
    environment.insert("HOME", folder.filePath("home"));
    environment.insert("TMPDIR", folder.filePath("tmp"));
    environment.insert("XDG_RUNTIME_DIR", folder.filePath("run"));
    // With these inherited, Qt could open its windows on the tester's own desktop instead of
    // DISPLAY, and settings could land outside the home folder above.
    for (const char *name : {"QT_QPA_PLATFORM", "WAYLAND_DISPLAY", "XDG_CONFIG_HOME", "XDG_DATA_HOME"}) {
        environment.remove(name);
    }
    environment.insert("SUITE_PROBE", child.property("probe").toString());
    child.setProcessEnvironment(environment);
    child.setWorkingDirectory(folder.filePath("home"));
    child.setProcessChannelMode(QProcess::MergedChannels);
    child.start(Folder() + "/" + file, arguments);
    if (!child.waitForStarted()) {
        throw std::runtime_error("Can't start " + file.toStdString() + ": " + child.errorString().toStdString());
    }
}

void CProgramUnderTest::MoveToComputerOf(const CProgramUnderTest &other) {
    close(network);
    network = fcntl(other.network, F_DUPFD_CLOEXEC, 0);
    address = other.address;
}

// setns moves just the calling thread. The join makes this call wait for the task, which may
// therefore use the caller's variables by reference. When setns fails, the assertion leaves the
// thread's function and the task doesn't run.
void CProgramUnderTest::OnItsComputer(const std::function<void()> &task) const {
    // A thread that has left the test's network can't come back, so it ends here.
    std::thread([&] {
        ASSERT_EQ(setns(network, CLONE_NEWNET), 0);
        task();
    }).join();
}

qulonglong CProgramUnderTest::WaitForWindow(const QString &titlePattern, int timeoutMs) {
    const QString pattern = titlePattern.isEmpty() ? QStringLiteral(".") : titlePattern;
    QElapsedTimer clock;
    clock.start();
    while (clock.elapsed() < timeoutMs && Runs()) {
        const QList<qulonglong> windows = display.Windows(pattern);
        if (!windows.isEmpty()) {
            const qulonglong window = windows.first();
            // Keys typed from now on must find it with the focus.
            display.Tool({"windowactivate", "--sync", QString::number(window)});
            return window;
        }
        QThread::msleep(kLookMs);
    }
    return 0;
}

// Sends the control's name as one line and reads until a line starts with a dot. The reply "100
// 200 80 24 enabled x" and then ". 7" gives a rectangle at (100, 200), 80 wide and 24 high,
// enabled, with 7 clicks taken. Without an answer the Sight has no area, isn't enabled and has -1
// clicks.
CProgramUnderTest::Sight CProgramUnderTest::Look(const QString &control) const {
    QLocalSocket socket;
    socket.connectToServer(folder.filePath("run/probe"));
    if (!socket.waitForConnected(1000)) {
        return {};
    }
    socket.write(control.toUtf8() + '\n');
    QList<QByteArray> lines;
    while (!lines.value(lines.size() - 1).startsWith('.')) {
        if (!socket.canReadLine() && !socket.waitForReadyRead(10000)) {
            return {};
        }
        while (socket.canReadLine()) {
            lines << socket.readLine().trimmed();
        }
    }
    Sight sight;
    sight.clicks = lines.last().mid(2).toInt();
    const QList<QByteArray> words = lines.first().split(' ');
    // When the dot line is the only one, it is the first as well: ". 7" has too few words for an
    // area, but its click count is still returned.
    if (words.size() > 5) {
        sight.area = {words[0].toInt(), words[1].toInt(), words[2].toInt(), words[3].toInt()};
        sight.isEnabled = words[4] == "enabled";
    }
    return sight;
}

// Looks before it asks the clock, so a timeout of 0 means exactly one look, on which IsFound and
// PictureOf rely. The result is null when the time is up or the program has ended.
QRect CProgramUnderTest::Find(const QString &control, int timeoutMs) {
    const QDeadlineTimer end(timeoutMs);
    for (;;) {
        const Sight sight = Look(control);
        if (!sight.area.isNull() || end.hasExpired() || !Runs()) {
            return sight.area;
        }
        QThread::msleep(kLookMs);
    }
}

QPoint CProgramUnderTest::PointIn(const QString &control, double x, double y) {
    const QRect area = Find(control);
    // The last pixel is at width - 1: in a control 101 pixels wide, x = 0.5 gives 50 and x = 1
    // gives 100, which still lies inside.
    return area.topLeft() + QPoint(int(x * (area.width() - 1)), int(y * (area.height() - 1)));
}

QImage CProgramUnderTest::PictureOf(const QString &control) {
    const QRect area = Find(control, 0);
    return area.isNull() ? QImage() : display.Picture().copy(area);
}

QColor CProgramUnderTest::ColorBehind(const QString &text) {
    const QImage picture = PictureOf(text);
    // Over the letters, and away from the pointer that may rest in their middle.
    return picture.isNull() ? QColor() : picture.pixelColor(0, 0);
}

void CProgramUnderTest::Press(const QString &control, int button) {
    Click(control, {}, button);
}

void CProgramUnderTest::PressAt(const QString &control, QPoint inside, int button) {
    Click(control, inside, button);
}

// Needs two looks that agree: one finds the enabled control and moves the mouse there, the next
// clicks only if the area is still the same. If the control shifts from x = 100 to x = 120 between
// them, the mouse follows and a third look decides.
void CProgramUnderTest::Click(const QString &control, std::optional<QPoint> inside, int button) {
    constexpr int kTakenMs = 5000;
    if (testing::Test::HasFatalFailure()) {
        return;  // what comes next would only wait in vain
    }
    const QDeadlineTimer end(kLongestWaitMs);
    QRect area;
    for (;;) {
        const Sight sight = Look(control);
        // A window that has just come may still be moved, so what lies below the mouse is looked at once more.
        if (sight.isEnabled && sight.area == area) {
            display.Tool({"click", QString::number(button)});
            const QDeadlineTimer taken(kTakenMs);
            // `sight.clicks` was read before the click, so a different count means that the
            // program has taken it. When the count stays the same for five seconds, the method
            // returns without a failure.
            while (Runs() && !taken.hasExpired() && Look(control).clicks == sight.clicks) {
                QThread::msleep(10);
            }
            return;
        }
        // This failure is fatal: it leaves Click, and later calls in the same test return at their
        // start. The picture is saved only then, as the message is built just for a failure.
        ASSERT_TRUE(Runs() && !end.hasExpired())
            << control.toStdString() << (sight.area.isNull() ? " is nowhere on the screen; " : " stays disabled; ")
            << SavedPicture();
        if (sight.isEnabled) {
            QPoint point = inside ? sight.area.topLeft() + *inside : sight.area.center();
            // A negative y counts from the bottom edge: y = -5 in a control with its top at 200
            // and a height of 50 gives 200 - 5 + 50 = 245.
            if (inside && inside->y() < 0) {
                point.ry() += sight.area.height();
            }
            display.Tool({"mousemove", QString::number(point.x()), QString::number(point.y())});
        } else {
            QThread::msleep(kLookMs);
        }
        area = sight.isEnabled ? sight.area : QRect();
    }
}

void CProgramUnderTest::Enter(const QString &field, const QString &text) {
    Press(field);
    display.Key("ctrl+a");
    display.Type(text);
}

void CProgramUnderTest::Signal(int signal) const {
    kill(pid_t(process->processId()), signal);
}

void CProgramUnderTest::WhileItIsBusy(const QStringList &presses) {
    Signal(SIGSTOP);
    display.Tool(presses);
    Signal(SIGCONT);
}

void CProgramUnderTest::PressTwiceWhileItIsBusy(const QString &control) {
    // Has to come before the stop, since a stopped program doesn't answer Look.
    const QPoint place = Find(control).center();
    WhileItIsBusy({"mousemove", QString::number(place.x()), QString::number(place.y()), "click", "1", "sleep", "0.05",
                   "click", "1"});
}

void CProgramUnderTest::DragAndDrop(QPoint from, QPoint to) {
    const QStringList gesture{
        QStringLiteral("mousemove %1 %2 keydown shift mousedown 1 sleep 0.5 keyup shift").arg(from.x()).arg(from.y()),
        QStringLiteral("mousemove %1 %2 sleep 0.3").arg(to.x()).arg(to.y()), "mousemove_relative 0 1 sleep 0.3",
        "mouseup 1 sleep 0.3"};
    for (const QString &part : gesture) {
        display.Tool(part.split(' '));
        Look(product);  // a busy program answers once it has followed
    }
}

std::string CProgramUnderTest::SavedPicture() const {
    const QString picture = QCoreApplication::applicationDirPath() + "/" + product + "-failed.png";
    display.Picture().save(picture);
    return "its screen is in " + picture.toStdString();
}

bool CProgramUnderTest::EnterFile(const QString &titlePattern, const QString &file) {
    // Typed into a dialog that is only slow to close, a second answer would change the first, or reach the show.
    constexpr int kPatienceMs = 15000;
    const auto enter = [this, &file] {
        display.Key("ctrl+a");
        display.Type(file);
        display.Key("Return");
    };
    if (WaitForWindow(titlePattern) == 0) {
        return false;
    }
    // Until waits before it acts, so the first answer is given here. It is repeated only when the
    // title is still there after kPatienceMs.
    enter();
    return Until([&] { return !display.IsShown(titlePattern); }, enter, kPatienceMs);
}

// Each turn deals with the window that has the focus. Those open at the start get alt+F4. One that
// appears later gets Tab and space once and is `known` from then on, so if it stays, it gets
// alt+F4 too.
int CProgramUnderTest::Close(int timeoutMs) {
    QElapsedTimer clock;
    clock.start();
    QList<qulonglong> known = display.Windows();
    while (Runs() && clock.elapsed() < timeoutMs) {
        const qulonglong active = display.Tool({"getactivewindow"}).trimmed().toULongLong();
        if (active == 0) {  // a question in front has the focus already
            WaitForWindow({}, 1000);
        } else if (known.contains(active)) {
            display.Key("alt+F4");
        } else {
            // A box that closing has brought up: on to its "No", since its cross would take the closing back.
            known.append(active);
            display.Key("Tab");
            display.Key("space");
        }
        process->waitForFinished(1000);
    }
    if (Runs()) {
        ADD_FAILURE() << product.toStdString() << " doesn't close; " << SavedPicture();
        Kill();
        return -1;
    }
    // CheckEnd destroys the process object, so the exit code has to be read before it.
    const int code = process->exitCode();
    CheckEnd();
    return code;
}

int CProgramUnderTest::Terminate(int timeoutMs) {
    process->terminate();
    if (!process->waitForFinished(timeoutMs)) {
        ADD_FAILURE() << "The program doesn't end: " << Output().toStdString();
        Kill();
        return -1;
    }
    const int code = process->exitCode();
    CheckEnd();
    return code;
}

void CProgramUnderTest::TerminateWithScreen(int laterMs) {
    // With 0 the screen goes before the signal, otherwise `laterMs` after it. LoseScreen ends the
    // display in both cases, so End has to bear a second call.
    if (laterMs == 0) {
        display.End();
    }
    process->terminate();
    QThread::msleep(laterMs);
    LoseScreen();
}

void CProgramUnderTest::LoseScreen() {
    display.End();
    EXPECT_TRUE(process->waitForFinished(kLongestWaitMs));
    Kill();
}

void CProgramUnderTest::Kill() {
    if (!process) {
        return;
    }
    if (Runs()) {
        process->kill();
        process->waitForFinished();
        // QProcess reports a killed program as crashed; this mark tells CheckEnd that the harness
        // did it. A program that had already crashed by itself doesn't get the mark.
        process->setProperty("killed", true);
    }
    CheckEnd();
}

bool CProgramUnderTest::Runs() const {
    // Nobody else turns the event loop in which the process object would notice an end.
    return process && process->state() != QProcess::NotRunning && !process->waitForFinished(0);
}

// Searches everything since the last start, so text printed before the call counts too.
bool CProgramUnderTest::WaitForOutput(const QString &pattern, int timeoutMs) {
    const QRegularExpression expression(pattern);
    QElapsedTimer clock;
    clock.start();
    while (!expression.match(Output()).hasMatch()) {
        if (clock.elapsed() > timeoutMs) {
            return false;
        }
        QThread::msleep(kLookMs);
    }
    return true;
}

QString CProgramUnderTest::Output() const {
    QFile file(folder.filePath("output.txt"));
    return file.open(QIODevice::ReadOnly) ? QString::fromUtf8(file.readAll()) : QString();
}

// The way of ending is read before the reset, as it goes with the object. A killed program isn't a
// crash, but complaints that it had printed still fail the test. With `process` empty afterwards,
// a following Kill does nothing, so no run is judged twice.
void CProgramUnderTest::CheckEnd() {
    const bool crashed = process->exitStatus() == QProcess::CrashExit && !process->property("killed").toBool();
    process.reset();
    const QString output = Output();
    if (crashed || kComplaints.match(output).hasMatch()) {
        ADD_FAILURE() << product.toStdString() << (crashed ? " crashed" : " complains") << ":\n"
                      << output.toStdString();
    }
}
