#include "tests/harness/pointer.h"

#include <QCoreApplication>
#include <QProcess>
#include <QWindow>
#include <stdexcept>

namespace {

/// Returns once the program has seen what the tool did. A press goes to the window manager first, which may be slow in
/// handing it on; so does the wish to move a window, and both arrive in their order.
void Tool(QStringList arguments) {
    QWindow last;
    last.create();
    arguments << QStringList{"windowmove", QString::number(last.winId()), "1", "1"};
    QProcess tool;
    tool.start(QStringLiteral("xdotool"), arguments);
    while (tool.state() != QProcess::NotRunning) {
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
    }
    if (tool.error() != QProcess::UnknownError || tool.exitCode() != 0) {
        throw std::runtime_error("xdotool " + arguments.join(' ').toStdString() + " failed");
    }
    while (last.position() != QPoint(1, 1)) {
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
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
    Tool(way);
}

void CPointer::HoldKey(const QString &key) {
    Tool({"keydown", key});
}

void CPointer::LetGoKey(const QString &key) {
    Tool({"keyup", key});
}
