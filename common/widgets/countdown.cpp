/*
 * Counts down once a second and emits over at the end. From Start to Stop a filter on the whole
 * application gives the full time back on a key, click or wheel. The two flags are shared by all
 * countdowns, so one that ran out can shorten those after it.
 */
#include "common/widgets/countdown.h"

#include <QApplication>

#include "common/base/texts.h"
#include "common/widgets/program/attendance.h"
#include "common/widgets/program/end_signals.h"

namespace {

constexpr int kSecondsAlone = 3;

bool hasRunOut = false;
bool hasRunOutAtEnd = false;  // while the system ends the program

}  // namespace

CCountdown::CCountdown(int seconds) : wholeSeconds(seconds) {
    connect(&timer, &QTimer::timeout, this, &CCountdown::CountDown);
}

void CCountdown::Start() {
    const bool isAlone = IsToldToEnd() ? hasRunOutAtEnd : hasRunOut && !CAttendance::IsAnybodyThere();
    seconds = isAlone ? kSecondsAlone : wholeSeconds;
    mouse = QCursor::pos();
    qApp->installEventFilter(this);
    timer.start(1000);
    ShowTime();
}

void CCountdown::Stop() {
    timer.stop();
    qApp->removeEventFilter(this);
    clear();
}

void CCountdown::ShowTime() {
    setText(Translate(Text::GoesOnByItself).arg(seconds));
}

void CCountdown::CountDown() {
    const QWidget *box = QApplication::activeModalWidget();
    // Time stands still while another modal box or a popup is open.
    if ((box && box != window()) || QApplication::activePopupWidget()) {
        return;  // the other one comes first
    }
    if (std::exchange(mouse, QCursor::pos()) != mouse) {
        // One more, since the decrement follows directly: the user sees the whole time again.
        seconds = wholeSeconds + 1;
    }
    if (--seconds > 0) {
        ShowTime();
        return;
    }
    Stop();
    (IsToldToEnd() ? hasRunOutAtEnd : hasRunOut) = true;
    emit over();
}

bool CCountdown::eventFilter(QObject *, QEvent *event) {
    if (event->type() == QEvent::KeyPress || event->type() == QEvent::MouseButtonPress ||
        event->type() == QEvent::Wheel) {
        seconds = wholeSeconds;
        hasRunOutAtEnd = false;
    }
    // The events are only watched and go on to their receivers.
    return false;
}
