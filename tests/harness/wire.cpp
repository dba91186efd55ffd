/*
 * Plays an Art-Net node in a thread of its own: Run answers polls and stores the levels that
 * arrive, while the test's thread asks for them. `lock` guards `levels`, `frames` and `recorded`,
 * which both threads use. `frames` takes a frame only when it differs from the one before,
 * `recorded` takes each one once Record was called.
 */
#include "tests/harness/wire.h"

#include <gtest/gtest.h>
#include <netinet/in.h>
#include <sys/socket.h>

#include <QElapsedTimer>
#include <QNetworkDatagram>
#include <QTest>
#include <QUdpSocket>
#include <algorithm>

namespace {

constexpr quint16 kPort = 6454;
constexpr int kHeader = 18, kChannels = 512, kReplySize = 239;

// The lengths are given because the texts hold zero bytes, at the first of which a QByteArray
// would otherwise end.
const QByteArray kPoll("Art-Net\0\x00\x20", 10), kReply("Art-Net\0\x00\x21", 10), kLevels("Art-Net\0\x00\x50", 10);

/// One output, which plays the first universe.
QByteArray PollReply() {
    QByteArray reply = kReply + QByteArray("\x0A\0\0\x01\x36\x19", 6);
    reply = reply.leftJustified(26, '\0') + QByteArray("Node").leftJustified(146, '\0');
    reply += QByteArray("\0\x01\x80\0\0\0\0\0\0\0\x80", 11);
    return reply.leftJustified(kReplySize, '\0');
}

}  // namespace

// `thread` is the last member, so all that Run uses exists before it starts.
CWire::CWire(bool answers) : answersPolls(answers), thread([this] { Run(); }) {}

CWire::~CWire() {
    isEnding = true;
    thread.join();
}

void CWire::Run() {
    QUdpSocket socket;
    EXPECT_TRUE(socket.bind(QHostAddress::AnyIPv4, kPort)) << socket.errorString().toStdString();
    while (!isEnding) {
        // The short wait lets the loop see `isEnding` soon, for which the destructor waits in its
        // join.
        if (!socket.hasPendingDatagrams() && !socket.waitForReadyRead(50)) {
            continue;
        }
        const QNetworkDatagram datagram = socket.receiveDatagram();
        const QByteArray data = datagram.data();
        if (data.startsWith(kPoll) && answersPolls) {
            socket.writeDatagram(PollReply(), datagram.senderAddress(), kPort);
        } else if (data.startsWith(kLevels) && data.size() > kHeader) {
            const std::lock_guard guard(lock);
            if (isRecording) {
                recorded.push_back({std::chrono::steady_clock::now(), data.mid(kHeader)});
            }
            if (levels != data.mid(kHeader)) {
                levels = data.mid(kHeader);
                frames.push_back(levels);
            }
        }
    }
}

bool CWire::WaitForLevel(int channel, quint8 level, int timeoutMs) const {
    QElapsedTimer clock;
    clock.start();
    while (clock.elapsed() < timeoutMs) {
        {
            const std::lock_guard guard(lock);
            if (levels.size() > channel && quint8(levels[channel]) == level) {
                return true;
            }
        }
        QTest::qSleep(10);
    }
    return false;
}

// A frame is also stored when only another channel has changed, so repeats are dropped here: 0, 5,
// 5, 0 gives 0, 5, 0.
std::vector<quint8> CWire::History(int channel) const {
    const std::lock_guard guard(lock);
    std::vector<quint8> history;
    for (const QByteArray &frame : frames) {
        const quint8 level = quint8(frame[channel]);
        if (history.empty() || history.back() != level) {
            history.push_back(level);
        }
    }
    return history;
}

bool CWire::HasPassedOn(quint8 level, int first, int next) const {
    const std::lock_guard guard(lock);
    const auto passes = [&](const QByteArray &before, const QByteArray &after) {
        return quint8(before[first]) == level && quint8(after[next]) == level;
    };
    return std::adjacent_find(frames.begin(), frames.end(), passes) != frames.end();
}

std::vector<CWire::Frame> CWire::Recorded() const {
    const std::lock_guard guard(lock);
    return recorded;
}

bool CWire::StaysDark(const std::function<void()> &deeds) const {
    const auto last = [this] {
        const std::lock_guard guard(lock);
        return !recorded.empty() && recorded.back().IsDark() ? recorded.size() : 0;
    };
    if (!QTest::qWaitFor(last, kLongestWaitMs)) {
        return false;
    }
    // The number of frames so far, from which the check starts. If a bright frame has come since
    // the wait, this is 0 and the check fails on that frame. The lock is free during the deeds, so
    // that Run can store what comes.
    const size_t dark = last();
    deeds();
    const std::lock_guard guard(lock);
    return std::all_of(recorded.begin() + long(dark), recorded.end(), std::mem_fn(&Frame::IsDark));
}

void CWire::Send(const QString &address, int universe, int channel, quint8 level) {
    // 10 + 4 + 1 + 3 bytes make the 18 of kHeader, after which Run expects the channels.
    QByteArray packet = kLevels + QByteArray("\0\x0E\0\0", 4) + char(universe) + QByteArray("\0\x02\0", 3);
    QByteArray channels(kChannels, '\0');
    channels[channel] = char(level);
    QUdpSocket().writeDatagram(packet + channels, QHostAddress(address), kPort);
}

int TakePort(quint16 port) {
    const int descriptor = socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0);
    sockaddr_in place{};
    place.sin_family = AF_INET;
    place.sin_port = htons(port);
    EXPECT_EQ(bind(descriptor, reinterpret_cast<const sockaddr *>(&place), sizeof place), 0);
    return descriptor;
}
