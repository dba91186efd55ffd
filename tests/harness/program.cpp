#include "tests/harness/program.h"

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
        if (isProgram && link(QFile::encodeName(source), QFile::encodeName(target)) == 0) {
            continue;
        }
        if (!QFile::copy(source, target)) {
            throw std::runtime_error("Can't copy " + source.toStdString());
        }
    }
}

}  // namespace

CProgramUnderTest::CProgramUnderTest(const QString &product, const QString &programFolder)
    : product(product), network(TestNetwork::AddComputer(&address)) {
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

void CProgramUnderTest::Start(const QStringList &arguments) {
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

QRect CProgramUnderTest::Find(const QString &control, int timeoutMs) {
    const QDeadlineTimer end(timeoutMs);
    do {
        QLocalSocket socket;
        socket.connectToServer(folder.filePath("run/probe"));
        if (!socket.waitForConnected(1000)) {
            QThread::msleep(kLookMs);
            continue;
        }
        socket.write(control.toUtf8() + '\n');
        QByteArray answer;
        while (!answer.endsWith(".\n") && socket.waitForReadyRead(10000)) {
            answer += socket.readAll();
        }
        const QList<QByteArray> numbers = answer.left(answer.indexOf('\n')).split(' ');
        if (numbers.size() == 4) {
            return {numbers[0].toInt(), numbers[1].toInt(), numbers[2].toInt(), numbers[3].toInt()};
        }
        QThread::msleep(kLookMs);
    } while (Runs() && !end.hasExpired());
    return {};
}

void CProgramUnderTest::Press(const QString &control, int button) {
    const QRect area = Find(control);
    ASSERT_FALSE(area.isNull()) << control.toStdString() << " is nowhere on the screen";
    display.Click(area.center(), button);
}

void CProgramUnderTest::PressAt(const QString &control, QPoint inside, int button) {
    const QRect area = Find(control);
    ASSERT_FALSE(area.isNull()) << control.toStdString() << " is nowhere on the screen";
    display.Click(area.topLeft() + inside, button);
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
    enter();
    return Until([&] { return !display.IsShown(titlePattern); }, enter, kPatienceMs);
}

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
        const QString picture = QCoreApplication::applicationDirPath() + "/" + product + "-stays-open.png";
        display.Picture().save(picture);
        ADD_FAILURE() << product.toStdString() << " doesn't close; its screen is in " << picture.toStdString();
        Kill();
        return -1;
    }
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

void CProgramUnderTest::Kill() {
    if (!process) {
        return;
    }
    if (Runs()) {
        process->kill();
        process->waitForFinished();
        process->setProperty("killed", true);
    }
    CheckEnd();
}

bool CProgramUnderTest::Runs() const {
    // Nobody else turns the event loop in which the process object would notice an end.
    return process && process->state() != QProcess::NotRunning && !process->waitForFinished(0);
}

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

void CProgramUnderTest::CheckEnd() {
    const bool crashed = process->exitStatus() == QProcess::CrashExit && !process->property("killed").toBool();
    process.reset();
    const QString output = Output();
    if (crashed || kComplaints.match(output).hasMatch()) {
        ADD_FAILURE() << product.toStdString() << (crashed ? " crashed" : " complains") << ":\n"
                      << output.toStdString();
    }
}
