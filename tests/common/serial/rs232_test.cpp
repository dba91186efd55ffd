/*
 * Runs CRS232Manager on pseudo-terminals, so that real ports are opened and read without any
 * hardware. FakePorts stands between the manager and the system: it lists the port numbers and
 * opens the device end of a Line, while the test sends and receives at the other end. Pull, PutIn
 * and Replug change the set of lines under a lock while the manager is running. Results arrive as
 * signals, so the tests wait with qWaitFor, which keeps the event loop going.
 */
#include <gtest/gtest.h>
#include <pty.h>
#include <termios.h>
#include <unistd.h>

#include <QFile>
#include <QSignalSpy>
#include <QTest>
#include <atomic>
#include <map>
#include <mutex>

#include "common/serial/rs232_manager.h"
#include "common/serial/serial_text.h"

/// A serial line whose other end the test holds.
class Line {
public:
    Line() {
        char name[256];
        EXPECT_EQ(openpty(&end, &device, name, nullptr, nullptr), 0);
        path = name;
        // Raw mode turns off echo, line buffering and the translation of line ends, which would
        // otherwise change the bytes under test.
        termios raw = {};
        cfmakeraw(&raw);
        EXPECT_EQ(tcsetattr(device, TCSANOW, &raw), 0);
    }
    ~Line() {
        ::close(end);
        ::close(device);
    }
    void Send(const QByteArray &data) { EXPECT_EQ(::write(end, data.constData(), size_t(data.size())), data.size()); }
    // Does a single read, which waits until something arrives and returns at most size bytes, so
    // Receive(16) returns the three bytes of "go\n".
    QByteArray Receive(int size) {
        QByteArray data(size, '\0');
        return data.left(int(::read(end, data.data(), size_t(size))));
    }

    QString path;
    // The test keeps its own descriptor of the device, so the line isn't hung up when the manager
    // closes its port. As the destructor closes both, a Line must not be copied; the map builds it
    // in place.
    int end = -1, device = -1;
};

/// Real ports with numbers of the test's choice, and a socket that the computer doesn't have.
class FakePorts : public SerialPorts {
public:
    QVector<int> List() override {
        const std::lock_guard guard(lock);
        QVector<int> numbers{13};
        for (const auto &[number, line] : lines) {
            numbers += number;
        }
        return numbers;
    }
    std::unique_ptr<SerialPort> Open(int number, const SerialSettings &settings) override {
        const std::lock_guard guard(lock);
        // The count comes first because lines[number] would create a line for an unknown number.
        return lines.count(number) && number != busy ? OpenSerialPort(lines[number].path, settings) : nullptr;
    }
    void Pull(int number) {
        const std::lock_guard guard(lock);
        // Destroying the Line closes the test's end, which hangs up a port that the manager still
        // has open, much as a pulled adapter does.
        lines.erase(number);
    }
    void PutIn(int number) {
        const std::lock_guard guard(lock);
        lines[number];
    }
    // Both changes happen under one lock, so the manager can't see a moment at which neither
    // number is there.
    void Replug(int number, int newNumber) {
        const std::lock_guard guard(lock);
        lines.erase(number);
        lines[newNumber];
    }
    std::mutex lock;
    std::map<int, Line> lines;
    std::atomic<int> busy{0};  // with another program
};

class Rs232 : public testing::Test {
protected:
    void SetUp() override {
        system.lines[3];
        system.lines[12];
        QObject::connect(&manager, &CRS232Manager::message, [this](const QString &text) { messages << text; });
        QObject::connect(&manager, &CRS232Manager::portsChanged, [this] { changes++; });
        manager.ports = {{3}, {12}};
    }
    void Start() {
        // Start is called repeatedly within a test, so the count begins anew and the wait ends at
        // the signal from this start.
        changes = 0;
        manager.Start();
        ASSERT_TRUE(QTest::qWaitFor([this] { return changes == 1; }));
    }

    // Declared before the manager, which refers to it and therefore has to be destroyed first.
    FakePorts system;
    CRS232Manager manager{nullptr, system};
    QStringList messages;
    int changes = 0;
};

TEST(SerialText, IsTheSameWhereverTheReadsCutIt) {
    // The length is given because the text contains a zero byte, at which the array would
    // otherwise end.
    const QByteArray sent = QByteArray("Licht 1\r\n\nCafé\rA\0B", 19);
    // The two cuts pass through every position, so some fall between \r and \n and some within the
    // two bytes of é. Neither may produce an extra text or a broken letter.
    for (int first = 0; first <= sent.size(); ++first) {
        for (int second = first; second <= sent.size(); ++second) {
            CSerialText text;
            QStringList whole = text.Take(sent.left(first));
            whole += text.Take(sent.mid(first, second - first));
            whole += text.Take(sent.mid(second));
            EXPECT_EQ(whole, QStringList({"Licht 1", "Café", "A"})) << first << ' ' << second;
            EXPECT_TRUE(text.IsWaiting());
            EXPECT_EQ(text.TakeRest(), "B");
            EXPECT_FALSE(text.IsWaiting());
        }
    }
}

TEST_F(Rs232, ATextEndsAtItsLineEndOrAfterAPause) {
    Start();
    ASSERT_EQ(manager.ports.size(), 3);
    EXPECT_TRUE(manager.ports[0].open);
    EXPECT_FALSE(manager.ports[2].open);
    EXPECT_FALSE(manager.HasLost()) << "it isn't there";
    system.lines[12].Send("stop");
    system.lines[3].Send("Go");
    // This pause is too short to end a text, so "Go" and " 1" arrive as one. "stop" was sent first
    // but has no line end, so it's reported only after a longer pause, behind "Go 1".
    QTest::qWait(15);
    system.lines[3].Send(" 1\n");
    ASSERT_TRUE(QTest::qWaitFor([this] { return messages.size() == 2; }));
    EXPECT_EQ(messages, QStringList({"Go 1", "stop"}));
}

TEST_F(Rs232, APulledAdapterIsToldAndWorksWhenItReturns) {
    Start();
    // Runs twice to show that a port which came back can be lost and found again.
    for (int times = 0; times < 2; ++times) {
        system.Pull(3);
        ASSERT_TRUE(QTest::qWaitFor([this] { return manager.HasLost(); }));
        EXPECT_FALSE(manager.ports[0].open);
        EXPECT_TRUE(manager.ports[1].open);
        system.PutIn(3);
        ASSERT_TRUE(QTest::qWaitFor([this] { return !manager.HasLost(); }));
        system.lines[3].Send("back\n");
        ASSERT_TRUE(QTest::qWaitFor([this] { return messages.size() == 1; }));
        EXPECT_EQ(messages.takeFirst(), "back");
    }
    system.Pull(3);
    ASSERT_TRUE(QTest::qWaitFor([this] { return manager.HasLost(); }));
    manager.ports[0].enabled = false;
    Start();
    EXPECT_FALSE(manager.HasLost()) << "the user does without it";

    system.PutIn(3);
    // Carries the choices through Switches and Take, as if they were saved and loaded, with the
    // port list emptied in between.
    const std::vector<NamedSwitch> settings = manager.Switches();
    manager.ports.clear();
    manager.Take(settings);
    Start();
    EXPECT_EQ(manager.ports[0].number, 3);
    EXPECT_FALSE(manager.ports[0].open) << "also the next time";
}

TEST_F(Rs232, AnAdapterWorksWheneverItComes) {
    Start();
    const auto hears = [this](int number) {
        system.lines[number].Send("go\n");
        // Empties messages while checking it, so that the next call doesn't take an old text for a
        // new one.
        return QTest::qWaitFor([this] { return !std::exchange(messages, {}).isEmpty(); });
    };
    const auto isListed = [this] { return QTest::qWaitFor([this] { return manager.ports.size() == 4; }); };
    // Set before the line appears, or the manager could open the port before it counts as busy.
    system.busy = 101;
    system.PutIn(101);
    ASSERT_TRUE(isListed());
    EXPECT_TRUE(manager.HasLost());
    system.busy = 0;
    ASSERT_TRUE(QTest::qWaitFor([this] { return !manager.HasLost(); }));
    EXPECT_TRUE(hears(101));

    changes = 0;
    system.Replug(101, 102);  // a loose plug: the old number wasn't free yet
    ASSERT_TRUE(QTest::qWaitFor([this] { return changes > 0; }));
    EXPECT_TRUE(hears(102));
    EXPECT_FALSE(manager.HasLost());
    // Still four ports: 3, 12, 13 and 102, which has taken the place of 101 in the list.
    EXPECT_TRUE(isListed());
}

TEST_F(Rs232, WritesToEveryOpenPort) {
    manager.ports[1].enabled = false;
    Start();
    manager.Write("go\n");
    EXPECT_EQ(system.lines[3].Receive(16), "go\n");
    system.lines[12].Send("unheard");

    manager.Stop();
    EXPECT_FALSE(manager.IsOpen());
    manager.ports[1].enabled = true;
    manager.ports[0].enabled = false;
    Start();
    manager.Write("on\n");
    EXPECT_EQ(system.lines[12].Receive(16), "on\n");
    // A plain Stop keeps the list with its enabled flags, as used above. With true the list is
    // emptied as well.
    manager.Stop(true);
    EXPECT_TRUE(manager.ports.isEmpty());
}

TEST_F(Rs232, RefusedSettingsKeepThePortClosed) {
    struct {
        SerialSettings settings;
        bool opens;
    } const cases[] = {
        {{9600, 8, 0, 0}, true},  {{9600, 8, 0, 1}, false}, {{9600, 4, 0, 0}, false},
        {{9600, 8, 5, 0}, false}, {{0, 8, 0, 0}, false},
    };
    // The accepted row comes first, so the refused row after it also shows that a restart closes
    // the port that was open.
    for (const auto &row : cases) {
        manager.settings = row.settings;
        Start();
        EXPECT_EQ(manager.IsOpen(), row.opens) << row.settings.baud << row.settings.dataBits;
    }
    manager.settings = {19200, 8, 0, 2};
    Start();
    termios line = {};
    // Settings belong to the terminal, not to a descriptor, so the test's own descriptor shows
    // what the manager has set.
    ASSERT_EQ(tcgetattr(system.lines[3].device, &line), 0);
    EXPECT_EQ(cfgetospeed(&line), speed_t(B19200));
    EXPECT_TRUE(line.c_cflag & CSTOPB);
}

TEST(SerialPortNumber, OneNumberForEachDevice) {
    // Each kind of device has its own range: ttyS0 gives 1, ttyUSB0 gives 101 and ttyACM1 gives
    // 202. ttyS100 would reach 101 and clash with ttyUSB0, so it gets 0, as unknown names do.
    const std::pair<const char *, int> cases[] = {{"ttyS0", 1},   {"ttyS2", 3}, {"ttyUSB0", 101}, {"ttyACM1", 202},
                                                  {"ttyS100", 0}, {"ttyS", 0},  {"ttyS-1", 0},    {"rfcomm0", 0}};
    for (const auto &[name, number] : cases) {
        EXPECT_EQ(SerialPortNumber(name), number) << name;
    }
}

TEST(SystemSerialPorts, AMachineWithoutPortsStarts) {
    struct : SerialPorts {
        QVector<int> List() override { return {}; }
        std::unique_ptr<SerialPort> Open(int, const SerialSettings &) override { return nullptr; }
    } none;
    CRS232Manager manager(nullptr, none);
    QSignalSpy changes(&manager, &CRS232Manager::portsChanged);
    manager.Start();
    // The signal comes even when the list is empty, so whoever waits for the end of a start isn't
    // left waiting.
    EXPECT_TRUE(changes.wait());
    manager.Write("x");
    manager.Stop();
    EXPECT_TRUE(changes.wait());
    EXPECT_FALSE(manager.IsOpen() || manager.HasLost());
    SystemSerialPorts().List();
}
