#include "tests/harness/pointer.h"

#include <QCoreApplication>
#include <QElapsedTimer>
#include <QProcess>
#include <QThread>
#include <stdexcept>

namespace {

constexpr int kSettleMs = 30;

void Tool(const QStringList &arguments) {
    if (QProcess::execute(QStringLiteral("xdotool"), arguments) != 0) {
        throw std::runtime_error("xdotool " + arguments.join(' ').toStdString() + " failed");
    }
    QElapsedTimer timer;
    timer.start();
    while (timer.elapsed() < kSettleMs) {
        QCoreApplication::processEvents();
        QThread::msleep(2);
    }
}

}  // namespace

void CPointer::MoveTo(const QPoint &global) {
    Tool({"mousemove", QString::number(global.x()), QString::number(global.y())});
}

void CPointer::MoveBy(const QPoint &way) {
    Tool({"mousemove_relative", "--", QString::number(way.x()), QString::number(way.y())});
}

void CPointer::Press() {
    Tool({"mousedown", "1"});
}

void CPointer::Release() {
    Tool({"mouseup", "1"});
}

void CPointer::DragTo(const QPoint &global) {
    QStringList way{"mousedown", "1"};
    for (const QPoint &point : {global - QPoint(5, 5), global, global}) {
        way << QStringList{"sleep", "0.1", "mousemove", QString::number(point.x()), QString::number(point.y())};
    }
    way << QStringList{"sleep", "0.1", "mouseup", "1"};
    QProcess tool;
    tool.start(QStringLiteral("xdotool"), way);
    while (tool.state() != QProcess::NotRunning) {
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents, kSettleMs);
    }
    Tool({"sleep", "0"});
}

void CPointer::HoldKey(const QString &key) {
    Tool({"keydown", key});
}

void CPointer::LetGoKey(const QString &key) {
    Tool({"keyup", key});
}
