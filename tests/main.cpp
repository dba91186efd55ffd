#include <gtest/gtest.h>

#ifdef TESTS_USE_WIDGETS
#include <QApplication>
using Application = QApplication;
#else
#include <QGuiApplication>
using Application = QGuiApplication;
#endif

/// A connection that Qt refuses is a fault of the program, so it fails the test in which it happens.
static void OnMessage(QtMsgType, const QMessageLogContext &, const QString &text) {
    const std::string message = text.toStdString();
    fprintf(stderr, "%s\n", message.c_str());
    if (text.startsWith("QObject::connect") || text.startsWith("QMetaObject::connectSlotsByName")) {
        ADD_FAILURE() << message;
    }
}

int main(int argc, char **argv) {
    testing::InitGoogleTest(&argc, argv);
    qInstallMessageHandler(OnMessage);
    Application application(argc, argv);
    if (testing::UnitTest::GetInstance()->total_test_count() == 0) {
        fprintf(stderr, "This program holds no tests.\n");
        return 1;
    }
    return RUN_ALL_TESTS();
}
