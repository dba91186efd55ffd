#include "common/widgets/program/single_instance.h"

#include <gtest/gtest.h>

#include <QLocalSocket>
#include <QSignalSpy>
#include <QTemporaryDir>
#include <QTest>
#include <QWidget>
#include <future>

namespace {

/// A second start is another process: here a thread, so that the running desk can take the text meanwhile.
bool SecondStart(const QString &key, const QString &text) {
    bool taken = false;
    std::unique_ptr<QThread> start(QThread::create([&] { taken = CSingleInstance(key).SendToRunning(text); }));
    start->start();
    start->wait();
    return taken;
}

struct Instance : testing::Test {
    Instance() { qputenv("XDG_RUNTIME_DIR", QFile::encodeName(folder.path())); }

    const QTemporaryDir folder;
    const QString key = QStringLiteral("Desk-%1").arg(QCoreApplication::applicationPid());
    const QString name = folder.filePath(key);
    CSingleInstance running{key};
    QSignalSpy messages{&running, &CSingleInstance::messageReceived};
};

}  // namespace

TEST_F(Instance, TakesWhatSecondStartsSay) {
    ASSERT_FALSE(running.SendToRunning("first"));
    for (const QString text : {"-F5", "", "/shows/Über.ol3"}) {
        EXPECT_TRUE(SecondStart(key, text));
        ASSERT_TRUE(messages.count() || messages.wait(1000));
        EXPECT_EQ(messages.takeFirst().first().toString(), text);
    }
}

TEST_F(Instance, TakesOverTheNameOfACrashedOne) {
    {
        QLocalServer crashed;
        ASSERT_TRUE(crashed.listen(name));
        // Its socket file stays behind, without anybody who listens.
        ASSERT_TRUE(QFile::copy("/dev/null", crashed.fullServerName() + ".x"));
        crashed.close();
        QFile::rename(crashed.fullServerName() + ".x", name);
    }
    EXPECT_FALSE(running.SendToRunning({}));
    EXPECT_TRUE(SecondStart(key, "hello"));
}

TEST_F(Instance, TakesNoOtherUsersProgramForItsOwn) {
    QLocalServer other;
    ASSERT_TRUE(other.listen(key));  // in the folder that all share
    EXPECT_FALSE(running.SendToRunning({}));
    EXPECT_TRUE(SecondStart(key, "hello"));
}

TEST_F(Instance, ANewStartTakesThePlaceOfOneThatCloses) {
    auto closing = std::make_unique<CSingleInstance>(key);
    ASSERT_FALSE(closing->SendToRunning({}));
    closing->Leave();
    std::future<bool> isTaken = std::async(std::launch::async, SecondStart, key, "/shows/Evening.ol3");
    EXPECT_EQ(isTaken.wait_for(std::chrono::milliseconds(200)), std::future_status::timeout);
    closing.reset();
    EXPECT_FALSE(isTaken.get());
}

TEST_F(Instance, ASecondStartBringsTheOnlyWindowToTheFront) {
    ASSERT_FALSE(running.SendToRunning({}));
    QWidget window, other;
    running.StandFor(window);
    window.showMinimized();
    other.showMaximized();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&other));
    EXPECT_TRUE(SecondStart(key, {}));
    EXPECT_TRUE(QTest::qWaitForWindowActive(&window));
    EXPECT_FALSE(window.isMinimized());
}

TEST_F(Instance, RefusesStrangeLengthsAndWaitsForOpenConnections) {
    ASSERT_FALSE(running.SendToRunning({}));
    QLocalSocket strange;
    strange.connectToServer(name);
    ASSERT_TRUE(strange.waitForConnected(500));
    QCoreApplication::processEvents();               // takes the connection
    strange.write(QByteArray::fromHex("77359400"));  // two billion bytes to follow
    EXPECT_TRUE(QTest::qWaitFor([&] { return strange.state() == QLocalSocket::UnconnectedState; }, 1000));

    QLocalSocket silent;
    silent.connectToServer(name);
    ASSERT_TRUE(silent.waitForConnected(500));
    QCoreApplication::processEvents();  // the same; the destructor waits for that
    EXPECT_EQ(messages.count(), 0);
}
