#include "common/widgets/program/end_signals.h"

#include <sys/socket.h>
#include <unistd.h>

#include <QApplication>
#include <QPointer>
#include <QScopedValueRollback>
#include <QSocketNotifier>
#include <QThread>
#include <QTimer>
#include <algorithm>
#include <csignal>
#include <vector>

#include "common/widgets/countdown.h"

namespace {

constexpr int kAgainMs = 300, kLastWordsMs = 10'000;

int ends[2];  // a signal handler may do little more than write
bool isToldToEnd = false;
std::function<void()> rescue = [] {};
QtMessageHandler print;

/// When the screen is gone Qt says so, and ends the process in the middle of what it does.
void OnMessage(QtMsgType type, const QMessageLogContext &context, const QString &message) {
    print(type, context, message);
    if (!message.startsWith(QLatin1String("The X11 connection broke"))) {
        return;
    }
    if (QThread::currentThread() == qApp->thread()) {
        rescue();
    } else {
        QThread::msleep(kLastWordsMs);  // that thread notices, too
    }
    _exit(EXIT_FAILURE);
}

void TellOfSignal(int) {
    const char sign = 1;
    (void)!write(ends[0], &sign, sizeof sign);
}

/// A floating dock is part of what its window remembers, and goes with it.
bool GoesWithAnother(const QWidget &window) {
    return window.parentWidget() && window.parentWidget()->window()->isVisible();
}

void CloseWindows() {
    const QWidgetList windows = QApplication::topLevelWidgets();
    for (const QPointer<QWidget> &window : std::vector<QPointer<QWidget>>(windows.begin(), windows.end())) {
        if (window && window->isVisible() && !GoesWithAnother(*window) && !window->close()) {
            return;
        }
    }
}

bool IsAnyOpen() {
    const QWidgetList windows = QApplication::topLevelWidgets();
    return std::any_of(windows.begin(), windows.end(), std::mem_fn(&QWidget::isVisible));
}

/// What stays was kept open by its user, if he is there.
void EndProgram() {
    const QPointer<QWidget> dialog = QApplication::activeModalWidget();
    if (isToldToEnd && dialog && dialog->findChild<CCountdown *>()) {
        return;
    }
    const QScopedValueRollback<bool> told(isToldToEnd, true);
    rescue();
    QTimer others;  // that open when a question has run out, and would wait for ever
    others.callOnTimeout([] {
        if (CCountdown::HasRunOutAtEnd()) {
            EndProgram();
        }
    });
    others.start(kAgainMs);

    bool goesOn = true;
    if (!dialog) {
        CloseWindows();
        goesOn = !IsAnyOpen();  // a program that was still starting goes on to its next window
    } else if (!dialog->property(kIsWriting).toBool()) {
        dialog->close();
        goesOn = !dialog || !dialog->isVisible();
        if (!goesOn && CCountdown::HasRunOutAtEnd()) {
            dialog->hide();
        }
    }
    if (goesOn || CCountdown::HasRunOutAtEnd()) {
        // Whoever waits for the dialog goes on first: that may be the main window, closing already.
        QTimer::singleShot(kAgainMs, qApp, EndProgram);
    }
}

}  // namespace

void CloseWindowsOnEndSignals() {
    if (socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0, ends) != 0) {
        return;
    }
    auto *notifier = new QSocketNotifier(ends[1], QSocketNotifier::Read, qApp);
    QObject::connect(notifier, &QSocketNotifier::activated, qApp, [] {
        char signs[16];
        (void)!read(ends[1], signs, sizeof signs);
        // Questions run event loops of their own, and another signal may come meanwhile.
        QTimer::singleShot(0, qApp, EndProgram);
    });
    struct sigaction action {};
    action.sa_handler = TellOfSignal;
    action.sa_flags = SA_RESTART;
    for (const int signal : {SIGTERM, SIGINT, SIGHUP}) {
        sigaction(signal, &action, nullptr);
    }
    QObject::connect(qApp, &QGuiApplication::commitDataRequest, qApp, [] { rescue(); });
    print = qInstallMessageHandler(OnMessage);
}

void SetRescue(std::function<void()> newRescue) {
    rescue = std::move(newRescue);
}

bool IsToldToEnd() {
    return isToldToEnd || qApp->isSavingSession();
}
