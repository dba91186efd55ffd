/*
 * Starts CSingleInstance objects under one key and checks which of them becomes the running one.
 * SendToRunning() answers false where nobody takes the text, and that object then takes what later
 * ones say; it answers true where the text was handed over. So a test first gets false from one
 * object, which makes it the running one, before it sends anything more.
 */
#include "common/widgets/program/single_instance.h"

#include <gtest/gtest.h>
#include <unistd.h>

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
    // The test's event loop stands still here, so the running object has to take the text without
    // it.
    start->wait();
    return taken;
}

// The process number in the key keeps test runs side by side apart. `name` is the path of the
// socket's file, for tests that put something in its place or connect to it directly. Members are
// set in this order, so `key` has to stand before the two that use it.
struct Instance : testing::Test {
    const QString key = QStringLiteral("Desk-%1").arg(QCoreApplication::applicationPid());
    const QString name = QDir::tempPath() + QStringLiteral("/lighting-suite-%1/").arg(getuid()) + key;
    CSingleInstance running{key};
};

}  // namespace

TEST_F(Instance, TakesWhatSecondStartsSay) {
    QSignalSpy messages(&running, &CSingleInstance::messageReceived);
    ASSERT_FALSE(running.SendToRunning("first"));
    for (const QString text : {"-F5", "", "/shows/Über.ol3"}) {
        EXPECT_TRUE(SecondStart(key, text));
        // The signal may have come already, and wait() sees just those still to come, so the count
        // is asked first.
        ASSERT_TRUE(messages.count() || messages.wait(1000));
        EXPECT_EQ(messages.takeFirst().first().toString(), text);
    }
}

TEST_F(Instance, TakesOverTheNameOfACrashedOne) {
    QDir().mkpath(QFileInfo(name).path());
    ASSERT_TRUE(QFile::copy("/dev/null", name));  // its socket's file stays behind, without anybody who listens
    EXPECT_FALSE(running.SendToRunning({}));
    EXPECT_TRUE(SecondStart(key, "hello"));
}

TEST_F(Instance, TakesNoOtherUsersProgramForItsOwn) {
    QLocalServer other;
    ASSERT_TRUE(other.listen(key));  // in the folder that all share
    EXPECT_FALSE(running.SendToRunning({}));
    EXPECT_TRUE(SecondStart(key, "hello"));
}

TEST_F(Instance, IsFoundFromASessionThatBeganLater) {
    ASSERT_FALSE(running.SendToRunning({}));
    const QByteArray before = qgetenv("XDG_RUNTIME_DIR");
    const QTemporaryDir session;
    // A name that depended on the session's folder would now differ, and the second start would
    // find nobody.
    qputenv("XDG_RUNTIME_DIR", QFile::encodeName(session.path()));
    EXPECT_TRUE(SecondStart(key, "hello"));
    qputenv("XDG_RUNTIME_DIR", before);
}

TEST_F(Instance, ANewStartTakesThePlaceOfOneThatCloses) {
    auto closing = std::make_unique<CSingleInstance>(key);
    ASSERT_FALSE(closing->SendToRunning({}));
    closing->Leave();
    std::future<bool> isTaken = std::async(std::launch::async, SecondStart, key, "/shows/Evening.ol3");
    // Still waiting: after Leave() the new start is neither answered nor free to run until the old
    // object is gone. Then it gets false and is the running one itself.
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
    QSignalSpy messages(&running, &CSingleInstance::messageReceived);
    ASSERT_FALSE(running.SendToRunning({}));
    QLocalSocket strange;
    strange.connectToServer(name);
    ASSERT_TRUE(strange.waitForConnected(500));
    QCoreApplication::processEvents();               // takes the connection
    strange.write(QByteArray::fromHex("77359400"));  // two billion bytes to follow
    // The connection must be closed on sight of the length, without waiting for bytes that never
    // come.
    EXPECT_TRUE(QTest::qWaitFor([&] { return strange.state() == QLocalSocket::UnconnectedState; }, 1000));

    QLocalSocket silent;
    silent.connectToServer(name);
    ASSERT_TRUE(silent.waitForConnected(500));
    QCoreApplication::processEvents();  // the same; the destructor waits for that
    EXPECT_EQ(messages.count(), 0);
}
