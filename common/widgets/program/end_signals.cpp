#include "common/widgets/program/end_signals.h"

#include <sys/socket.h>
#include <unistd.h>

#include <QApplication>
#include <QPixmap>
#include <QPointer>
#include <QScopedValueRollback>
#include <QSessionManager>
#include <QSocketNotifier>
#include <QThread>
#include <QTimer>
#include <algorithm>
#include <csignal>
#include <cstdlib>
#include <vector>

namespace {

constexpr int kAgainMs = 300, kLastWordsMs = 10'000;

int ends[2];  // a signal handler may do little more than write
bool isToldToEnd = false, isSessionAsking = false, isRescuing = false, isScreenGone = false;
WorkAtEnd *work = nullptr;
QtMessageHandler print;

void Rescue() {
    if (!work) {
        return;
    }
    work->SaveFile();
    const QScopedValueRollback<bool> rescuing(isRescuing, true);
    QTimer answer;  // to a dialog that an editor opens at its tick
    answer.callOnTimeout([level = QThread::currentThread()->loopLevel()] {
        QWidget *dialog = QApplication::activeModalWidget();
        if (dialog && QThread::currentThread()->loopLevel() > level) {
            dialog->close();
        }
    });
    answer.start(0);
    work->Rescue();
}

/// A new window, as an editor may open at its tick, ends a process whose screen has gone. Then the others have their
/// turn.
void SpeakLastWords() {
    std::atexit(SpeakLastWords);
    Rescue();
    _exit(EXIT_FAILURE);
}

/// When the screen is gone Qt says so, and ends the process in the middle of what it does.
void OnMessage(QtMsgType type, const QMessageLogContext &context, const QString &message) {
    print(type, context, message);
    if (!message.startsWith(QLatin1String("The X11 connection")) &&
        !message.startsWith(QLatin1String("The Wayland connection"))) {
        return;
    }
    if (QThread::currentThread() == qApp->thread()) {
        isScreenGone = true;
        QCoreApplication::exit();                           // from here on no dialog waits
        QGuiApplication::setOverrideCursor(QPixmap(1, 1));  // nor is another shape loaded from the screen
        SpeakLastWords();
    }
    QThread::msleep(kLastWordsMs);  // the main thread notices, too
    _exit(EXIT_FAILURE);
}

void TellOfSignal(int) {
    const char sign = 1;
    (void)!write(ends[0], &sign, sizeof sign);
}

/// It goes with the main window: closed before, it would be missing the next time.
bool IsForAudience(const QWidget &window) {
    return !window.parentWidget() && !window.testAttribute(Qt::WA_QuitOnClose);
}

/// A floating dock is part of what its window remembers, and goes with it.
bool GoesWithAnother(const QWidget &window) {
    return IsForAudience(window) || (window.parentWidget() && window.parentWidget()->window()->isVisible());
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
    return std::any_of(windows.begin(), windows.end(),
                       [](const QWidget *window) { return window->isVisible() && !IsForAudience(*window); });
}

/// In turns: whoever waits for a dialog goes on first, and that may be the main window, closing already.
void EndProgram() {
    const QPointer<QWidget> dialog = QApplication::activeModalWidget();
    const bool hasDialog = dialog;
    if (!isToldToEnd || !hasDialog) {  // at once, and again with what came of the dialogs
        isToldToEnd = true;
        Rescue();
    }
    if (!hasDialog) {
        CloseWindows();
    } else if (dialog && !dialog->property(kIsWriting).toBool()) {
        dialog->close();
    }
    // A program that was still starting goes on to its next window. What stays was kept open by its user.
    isToldToEnd = hasDialog || !IsAnyOpen();
    if (isToldToEnd) {
        QTimer::singleShot(kAgainMs, qApp, EndProgram);
    }
}

/// Questions run event loops of their own, and another sign may come meanwhile.
void BeginToEnd() {
    QTimer::singleShot(0, qApp, [] {
        if (!isToldToEnd) {
            EndProgram();
        }
    });
}

void OnSessionSaves(QSessionManager &session) {
    const QScopedValueRollback<bool> asking(isSessionAsking);
    const auto mayAsk = [&session] { return isSessionAsking = session.allowsInteraction(); };
    if (!work || work->MaySessionEnd(mayAsk)) {
        session.release();
    } else {
        session.cancel();
    }
}

/// Once all programs have agreed, the session manager sends them what Qt sends itself after the last window.
class CSessionsEnd : public QObject {
public:
    using QObject::QObject;

protected:
    bool eventFilter(QObject *, QEvent *event) override {
        const bool isEnd = event->type() == QEvent::Quit && IsMainWindowOpen();
        if (isEnd) {
            BeginToEnd();
        }
        return isEnd;
    }

private:
    static bool IsMainWindowOpen() {
        const QWidgetList windows = QApplication::topLevelWidgets();
        return std::any_of(windows.begin(), windows.end(), [](const QWidget *window) {
            return window->isVisible() && !window->parentWidget() && window->testAttribute(Qt::WA_QuitOnClose);
        });
    }
};

}  // namespace

void CloseWindowsOnEndSignals() {
    if (socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0, ends) != 0) {
        return;
    }
    auto *notifier = new QSocketNotifier(ends[1], QSocketNotifier::Read, qApp);
    QObject::connect(notifier, &QSocketNotifier::activated, qApp, [] {
        char signs[16];
        (void)!read(ends[1], signs, sizeof signs);
        BeginToEnd();
    });
    struct sigaction action {};
    action.sa_handler = TellOfSignal;
    action.sa_flags = SA_RESTART;
    for (const int signal : {SIGTERM, SIGINT, SIGHUP}) {
        sigaction(signal, &action, nullptr);
    }
    QGuiApplication::setFallbackSessionManagementEnabled(false);  // it would close all windows at the question
    QObject::connect(qApp, &QGuiApplication::commitDataRequest, qApp, OnSessionSaves);
    qApp->installEventFilter(new CSessionsEnd(qApp));
    print = qInstallMessageHandler(OnMessage);
}

void SetWorkAtEnd(WorkAtEnd *newWork) {
    work = newWork;
}

bool IsRescuing() {
    return isRescuing;
}

bool IsScreenGone() {
    return isScreenGone;
}

bool IsToldToEnd() {
    return isToldToEnd || isSessionAsking || isRescuing;
}
