#include "common/widgets/program/end_signals.h"

#include <sys/socket.h>
#include <unistd.h>

#include <QApplication>
#include <QPointer>
#include <QScopedValueRollback>
#include <QSocketNotifier>
#include <QTimer>
#include <algorithm>
#include <csignal>
#include <vector>

namespace {

constexpr int kAgainMs = 300;

int ends[2];  // a signal handler may do little more than write
bool isToldToEnd = false;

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

/// A window that stays was kept open by its user.
void EndProgram() {
    const QScopedValueRollback<bool> told(isToldToEnd, true);
    if (QWidget *dialog = QApplication::activeModalWidget()) {
        // Whoever waits for its answer goes on before the rest closes: that may be the main window, closing already.
        if (dialog->property(kIsWriting).toBool() || dialog->close()) {
            QTimer::singleShot(kAgainMs, qApp, EndProgram);
        }
        return;
    }
    CloseWindows();
    const QWidgetList windows = QApplication::topLevelWidgets();
    if (std::none_of(windows.begin(), windows.end(), [](const QWidget *window) { return window->isVisible(); })) {
        // A program that was still starting goes on to its next window.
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
}

bool IsToldToEnd() {
    return isToldToEnd || qApp->isSavingSession();
}
