#include "tests/harness/display.h"

#include <QCoreApplication>
#include <QElapsedTimer>
#include <QFile>
#include <QThread>
#include <QtEndian>
#include <stdexcept>

namespace {

constexpr int kStartMs = 20000;
constexpr int kFirstDisplay = 100;
constexpr int kDisplays = 900;

QString Number(int value) {
    return QString::number(value);
}

}  // namespace

CDisplay::CDisplay(QSize size) {
    // Test programs run side by side: each starts its search somewhere else, and the server's lock file decides.
    const int first = int(QCoreApplication::applicationPid() % kDisplays);
    for (int i = 0; i < kDisplays; ++i) {
        if (StartServer(kFirstDisplay + (first + i) % kDisplays, size)) {
            StartManager();
            return;
        }
    }
    throw std::runtime_error("No X display could be started; is Xvfb installed?");
}

bool CDisplay::StartServer(int number, QSize size) {
    QFile lock(QStringLiteral("/tmp/.X%1-lock").arg(number));
    if (lock.open(QIODevice::ReadOnly)) {
        // A server that was killed leaves its lock behind; the next one takes it over.
        if (QFile::exists("/proc/" + lock.readAll().trimmed())) {
            return false;
        }
        lock.close();
    }
    name = ":" + QByteArray::number(number);
    const QString screen = QStringLiteral("%1x%2x24").arg(size.width()).arg(size.height());
    server.setStandardErrorFile(folder.filePath("server.txt"));
    server.start("Xvfb",
                 {name, "-screen", "0", screen, "-nolisten", "tcp", "-noreset", "-fbdir", folder.path(), "-dpi", "96"});
    if (!server.waitForStarted()) {
        throw std::runtime_error("Xvfb can't be started: " + server.errorString().toStdString());
    }
    QElapsedTimer clock;
    clock.start();
    while (clock.elapsed() < kStartMs && !server.waitForFinished(10)) {
        // Another test may have taken the number a moment earlier: only the lock file tells whose server answers.
        const bool isOurs =
            lock.open(QIODevice::ReadOnly) && lock.readAll().trimmed().toLongLong() == server.processId();
        lock.close();
        if (isOurs && !Tool({"getdisplaygeometry"}).isEmpty()) {
            return true;
        }
    }
    server.kill();
    server.waitForFinished();
    return false;
}

void CDisplay::StartManager() {
    QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
    environment.insert("DISPLAY", name);
    manager.setProcessEnvironment(environment);
    manager.setStandardErrorFile(QProcess::nullDevice());
    // The manager runs the given command once it manages windows.
    manager.start("openbox", {"--sm-disable", "--startup", "echo ready"});
    if (!manager.waitForStarted() || !manager.waitForReadyRead(kStartMs)) {
        throw std::runtime_error("openbox can't be started: " + manager.errorString().toStdString());
    }
}

void CDisplay::RunTool(CChild &tool, const QStringList &arguments, int timeoutMs) const {
    QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
    environment.insert("DISPLAY", name);
    tool.setProcessEnvironment(environment);
    tool.start("xdotool", arguments);
    tool.waitForFinished(timeoutMs);
}

QStringList CDisplay::Slipping(const QStringList &steps) const {
    QStringList slipping;
    QPoint way = slip;
    for (int i = 0; i < steps.size(); ++i) {
        if (steps[i] != "click") {
            slipping << steps[i];
            continue;
        }
        const QString button = steps.value(++i);
        slipping += QStringList{"mousedown", button, "mousemove_relative", "--", Number(way.x()), Number(way.y()),
                                "mouseup",   button};
        way = -way;  // the second press of a double click must be near the first
    }
    return slipping;
}

QByteArray CDisplay::Tool(const QStringList &arguments, int timeoutMs) const {
    CChild tool;
    RunTool(tool, arguments.value(0) == "type" ? arguments : Slipping(arguments), timeoutMs);
    return tool.readAllStandardOutput();
}

QList<qulonglong> CDisplay::Windows(const QString &titlePattern) const {
    // The search breaks off when any window goes while it looks, and then seems to have found nothing.
    constexpr int kTries = 20;
    QList<qulonglong> windows;
    for (int i = 0; i < kTries; ++i) {
        CChild tool;
        RunTool(tool, {"search", "--onlyvisible", "--name", titlePattern}, 10000);
        if (tool.readAllStandardError().contains("X Error")) {
            continue;
        }
        for (const QByteArray &line : tool.readAllStandardOutput().split('\n')) {
            if (!line.isEmpty()) {
                windows.append(line.toULongLong());
            }
        }
        break;
    }
    return windows;
}

void CDisplay::Click(QPoint position, int button) {
    Tool({"mousemove", Number(position.x()), Number(position.y()), "click", Number(button)});
}

void CDisplay::DoubleClick(QPoint position) {
    Tool({"mousemove", Number(position.x()), Number(position.y()), "click", "1", "sleep", "0.05", "click", "1"});
}

void CDisplay::Drag(QPoint from, QPoint to) {
    // Programs tell a drag from a click by the way that the mouse covers, so it stops once on the road.
    const QPoint middle = (from + to) / 2;
    Tool({"mousemove", Number(from.x()), Number(from.y()), "mousedown", "1", "sleep", "0.05", "mousemove",
          Number(middle.x()), Number(middle.y()), "sleep", "0.05", "mousemove", Number(to.x()), Number(to.y()), "sleep",
          "0.05", "mouseup", "1"});
}

void CDisplay::Type(const QString &text) {
    Tool({"type", "--delay", "20", text}, 60000);
}

void CDisplay::Key(const QString &key) {
    Tool({"key", key});
}

void CDisplay::End() {
    server.kill();
    server.waitForFinished();
}

QImage CDisplay::Picture() const {
    // The server keeps its screen in a file: a header of big-endian numbers, the colours, the pixels.
    QFile file(folder.filePath("Xvfb_screen0"));
    if (!file.open(QIODevice::ReadOnly)) {
        return {};
    }
    const QByteArray content = file.readAll();
    const auto field = [&content](int index) { return int(qFromBigEndian<quint32>(content.constData() + 4 * index)); };
    constexpr int kHeaderFields = 25, kColourSize = 12;
    if (content.size() < 4 * kHeaderFields) {
        return {};
    }
    const int headerSize = field(0), width = field(4), height = field(5), lineSize = field(12), colours = field(19);
    const int start = headerSize + colours * kColourSize;
    if (content.size() < start + lineSize * height) {
        return {};
    }
    const auto *pixels = reinterpret_cast<const uchar *>(content.constData()) + start;
    return QImage(pixels, width, height, lineSize, QImage::Format_RGB32).copy();
}
