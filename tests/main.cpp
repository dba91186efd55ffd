#include <gtest/gtest.h>

#ifdef TESTS_USE_WIDGETS
#include "common/widgets/program/steady_clicks.h"
#include "tests/harness/slipping_hand.h"
using Application = QApplication;
#else
#include <QGuiApplication>
using Application = QGuiApplication;
#endif

#ifdef TESTS_USE_SCREEN
#include "tests/harness/display.h"
#endif

#include "tests/harness/network.h"

namespace {

/// A connection that Qt refuses is a fault of the program, so it fails the test in which it happens.
void OnMessage(QtMsgType type, const QMessageLogContext &, const QString &text) {
    const std::string message = text.toStdString();
    fprintf(stderr, "%s\n", message.c_str());
    if (text.startsWith("QObject::connect") || text.startsWith("QMetaObject::connectSlotsByName")) {
        ADD_FAILURE() << message;
    }
    if (type == QtFatalMsg) {
        abort();
    }
}

}  // namespace

int main(int argc, char **argv) {
    testing::InitGoogleTest(&argc, argv);
    if (testing::UnitTest::GetInstance()->total_test_count() == 0) {
        fprintf(stderr, "This program holds no tests.\n");
        return 1;
    }
    TestNetwork::Enter();
#ifdef TESTS_USE_SCREEN
    // Windows want a screen where nobody else takes the focus, and OpenGL wants one at all.
    // With QT_QPA_PLATFORM=xcb they show on the user's own.
    std::unique_ptr<CDisplay> display;
    if (!qEnvironmentVariableIsSet("QT_QPA_PLATFORM")) {
        display = std::make_unique<CDisplay>();
        qputenv("DISPLAY", display->Name());
        qputenv("QT_QPA_PLATFORM", "xcb");
    }
#else
    if (!qEnvironmentVariableIsSet("QT_QPA_PLATFORM")) {
        qputenv("QT_QPA_PLATFORM", "offscreen");
    }
#endif
    // Looking for a session bus forks while threads run. With the sanitizers' memory functions the child can wait for a
    // lock that nobody holds any more, and the program waits for the child before it shows a window.
    qputenv("DBUS_SESSION_BUS_ADDRESS", "disabled:");
    qputenv("LC_ALL", "C.UTF-8");  // a date is written the same on every machine
    qInstallMessageHandler(OnMessage);
    Application::setAttribute(Qt::AA_UseHighDpiPixmaps);  // as the programs do
    Application application(argc, argv);
#ifdef TESTS_USE_WIDGETS
    const CSteadyClicks steadyClicks(&application);
    const CSlippingHand slippingHand(&application);
#endif
    return RUN_ALL_TESTS();
}
