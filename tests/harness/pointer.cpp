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

void CPointer::HoldKey(const QString &key) {
    Tool({"keydown", key});
}

void CPointer::LetGoKey(const QString &key) {
    Tool({"keyup", key});
}
