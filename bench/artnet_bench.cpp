// floor: common_engine common_support
#include "bench/allocations.h"
#include "bench/limits.h"

#include <netinet/in.h>
#include <sys/socket.h>
#include <time.h>
#include <unistd.h>

#include <QCoreApplication>
#include <algorithm>
#include <atomic>
#include <cstring>
#include <thread>

#include "common/dmx/artnet_output.h"
#include "common/network/artnet_manager.h"
#include "tests/common/support/no_usb_bus.h"

namespace {

// Sends frames of 128 universes from a DmxEngine through Art-Net to a loopback address for half a
// minute and holds their pace, losses, allocations and processor time against limits. Receiver
// takes the datagrams on a thread of its own and notes when each frame was complete, while the
// engine's Art-Net callback notes the processor time and allocation count of the engine's thread.
// BareFrameMs sends similar datagrams before and after the run as a yardstick. Its frames reach
// the same Receiver, so they are cleared before the run, and the results are copied before the
// second yardstick.
constexpr int kUniverses = 128;
constexpr double kPeriodMs = 25;
constexpr int kSeconds = 30;

/// A loopback address of this process alone.
QString Address() {
    const qint64 id = QCoreApplication::applicationPid();
    // The second number stays within 1 to 254, so the address is never 127.0.0.1. Process 70000
    // gives 70000 / 256 = 273, 273 % 254 = 19 and 70000 % 256 = 112, thus 127.20.112.1.
    return QStringLiteral("127.%1.%2.1").arg(1 + id / 256 % 254).arg(id % 256);
}

sockaddr_in SocketAddress() {
    sockaddr_in address = {};
    address.sin_family = AF_INET;
    address.sin_port = htons(kArtNetPort);
    address.sin_addr.s_addr = htonl(QHostAddress(Address()).toIPv4Address());
    return address;
}

double ProcessorMs() {
    timespec time;
    // This clock counts the calling thread alone and stands still while it sleeps, so both
    // readings of a difference must come from the same thread.
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

}  // namespace

/// Counts whole frames, and when each one was there.
class Receiver {
public:
    Receiver() : socket(::socket(AF_INET, SOCK_DGRAM, 0)) {
        const int on = 1, room = 1 << 24;  // the system notes the arrival, as this thread may have to wait
        // A tenth of a second. Without this timeout recvmsg could block for good once the
        // datagrams end, and Stop would wait in join forever.
        const timeval wait = {0, 100000};
        const sockaddr_in address = SocketAddress();
        // Has to be set before bind, because the manager has opened the same port already.
        setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &on, sizeof(on));
        setsockopt(socket, SOL_SOCKET, SO_TIMESTAMPNS, &on, sizeof(on));
        setsockopt(socket, SOL_SOCKET, SO_RCVBUF, &room, sizeof(room));
        setsockopt(socket, SOL_SOCKET, SO_RCVTIMEO, &wait, sizeof(wait));
        isBound = bind(socket, reinterpret_cast<const sockaddr *>(&address), sizeof(address)) == 0;
        // 30 * 1000 / 25 = 1200 frames and 100 to spare. Clearing the vector keeps this room, so
        // the thread needn't move the times during the run.
        endsMs.reserve(size_t(kSeconds * 1000 / kPeriodMs) + 100);
        // Comes last, as Run uses the socket with all its options at once.
        thread = std::thread([this] { Run(); });
    }
    ~Receiver() { Stop(); }

    // Joins before it closes, so that the thread never reads from a closed descriptor. A second
    // call, such as the destructor's, finds nothing to join and doesn't close again.
    void Stop() {
        isDone = true;
        if (thread.joinable()) {
            thread.join();
            close(socket);
        }
    }

    bool isBound = false;
    std::vector<double> endsMs;

private:
    /// Its size; also when it arrived.
    ssize_t Take(quint8 *datagram, size_t room, double &atMs) {
        iovec buffer = {datagram, room};
        // The CMSG macros read cmsghdr structures straight from this buffer, so it needs their
        // alignment.
        alignas(cmsghdr) char extra[256];
        msghdr message = {};
        message.msg_iov = &buffer;
        message.msg_iovlen = 1;
        message.msg_control = extra;
        message.msg_controllen = sizeof(extra);
        const ssize_t size = recvmsg(socket, &message, 0);
        // A timeout gives -1. The control data is then left alone and atMs keeps its old value.
        const cmsghdr *part = size > 0 ? CMSG_FIRSTHDR(&message) : nullptr;
        if (part && part->cmsg_type == SCM_TIMESTAMPNS) {
            timespec time;
            // Copied because CMSG_DATA doesn't promise the alignment of a timespec.
            std::memcpy(&time, CMSG_DATA(part), sizeof(time));
            atMs = double(time.tv_sec % 100000) * 1e3 + double(time.tv_nsec) / 1e6;
        }
        return size;
    }

    void Run() {
        quint8 datagram[600];
        int sequence = -1, arrived = 0;
        double atMs = 0;
        while (!isDone) {
            // An Art-Net header of 18 bytes and 512 levels make 530. The buffer is larger, so a
            // longer datagram can't be cut down to that size and pass. Timeouts also end here and
            // lead back to the test of isDone.
            if (Take(datagram, sizeof(datagram), atMs) != 530) {
                continue;
            }
            // Byte 12 is the sequence number, which the universes of one frame must share. 128
            // datagrams with number 7 count from 1 to 128, and the first one with number 8 starts
            // again at 1. If one is lost, the count ends at 127 and the frame isn't noted.
            arrived = datagram[12] == sequence ? arrived + 1 : 1;
            sequence = datagram[12];
            if (arrived == kUniverses) {
                endsMs.push_back(atMs);
            }
        }
    }

    const int socket;
    std::atomic<bool> isDone = false;
    std::thread thread;
};

struct NoInput : DmxInputSink {
    void UniverseChanged(int) override {}
    void Buttons(const quint8 *, bool) override {}
    void Text(const QString &) override {}
};

namespace {

/// The same datagrams at the same pace with nothing around them. Gives the processor time of one frame.
double BareFrameMs(int frames) {
    const int socket = ::socket(AF_INET, SOCK_DGRAM, 0);
    const sockaddr_in to = SocketAddress();
    ArtDmxPacket packet;
    const quint8 levels[512] = {};
    double used = 0;
    // A fresh thread, so that its processor clock holds little more than this loop.
    std::thread([&] {
        const double start = ProcessorMs();
        for (int frame = 0; frame < frames; ++frame) {
            for (int universe = 0; universe < kUniverses; ++universe) {
                packet.Fill(quint8(frame), 0, universe, levels);
                sendto(socket, packet.Data(), size_t(packet.Size()), 0, reinterpret_cast<const sockaddr *>(&to),
                       sizeof(to));
            }
            std::this_thread::sleep_for(std::chrono::milliseconds(int(kPeriodMs)));
        }
        used = ProcessorMs() - start;
    }).join();
    close(socket);
    return used / frames;
}

/// Wakes at the same pace for the time of the benchmark, and tells when.
std::vector<double> BareTimer() {
    using Clock = std::chrono::steady_clock;
    const Clock::time_point start = Clock::now();
    std::vector<double> wakesMs;
    for (int i = 1; i <= kSeconds * 1000 / kPeriodMs; ++i) {
        // Each wake is due at a multiple of 25 ms from the start, the 40th at 1000 ms, so one late
        // wake doesn't push back the next ones. The 1200 wakes also keep the engine running for
        // its 30 seconds.
        std::this_thread::sleep_until(start + std::chrono::milliseconds(i * int(kPeriodMs)));
        wakesMs.push_back(std::chrono::duration<double, std::milli>(Clock::now() - start).count());
    }
    return wakesMs;
}

/// Of the intervals between the times.
double Percentile(const std::vector<double> &timesMs, size_t percent) {
    std::vector<double> intervals;
    for (size_t i = 1; i < timesMs.size(); ++i) {
        intervals.push_back(timesMs[i] - timesMs[i - 1]);
    }
    std::sort(intervals.begin(), intervals.end());
    // Needs at least two times and a percent below 100. 1200 times give 1199 intervals, and the
    // 99th percentile is number 1199 * 99 / 100 = 1187, counted from 0.
    return intervals[intervals.size() * percent / 100];
}

/// 128 universes leave the DMX engine through Art-Net for half a minute.
void ArtNetUniverses(benchmark::State &state) {
    CArtNetManager manager(kUniverses, [] { return ArtNetInputInfo(); });
    if (!manager.Open(Address())) {
        return state.SkipWithError("the Art-Net port can't be opened");
    }
    Receiver receiver;  // after the manager, so that the datagrams come here
    NoBus bus;
    NoInput sink;
    CDeviceManager devices(DeviceManagerOptions::ForDesk(), DeviceKeys(), bus, nullptr);
    UniverseBank input(kUniverses);
    DmxPassSettings settings;
    settings.devices = false;
    settings.artNetByUniverse = true;

    std::atomic<int> sent = 0;
    double firstMs = 0, lastMs = 0;  // of the engine's thread
    qint64 firstAllocation = 0, lastAllocation = 0;
    const auto sender = MakeArtNetSender(manager, [](int) { return true; });
    DmxEngine engine(
        devices, input, kUniverses, int(kPeriodMs), [&settings] { return settings; }, sink);
    engine.SetUniverseCount(kUniverses);
    engine.SetArtNet([&](const UniverseBank &frame, int count, const DmxPassSettings &now) {
        (sent == 0 ? firstMs : lastMs) = ProcessorMs();
        (sent == 0 ? firstAllocation : lastAllocation) = allocations;
        sender(frame, count, now);
        sent++;
    });

    std::vector<double> timer;
    const double bareBefore = BareFrameMs(100);
    // Lets the receiver take the last datagrams of the bare run before its frames are cleared.
    std::this_thread::sleep_for(std::chrono::milliseconds(200));
    receiver.endsMs.clear();
    for (auto _ : state) {
        engine.start(QThread::TimeCriticalPriority);
        timer = BareTimer();
        engine.Stop();
    }
    std::this_thread::sleep_for(std::chrono::milliseconds(200));
    // Copied now, as the second bare run adds frames of its own to the receiver.
    const std::vector<double> ends = receiver.endsMs;
    // The mean of a run before and one after, so that a change in the machine's speed meanwhile
    // counts only by half.
    const double bareMs = (bareBefore + BareFrameMs(100)) / 2;
    receiver.Stop();
    if (!receiver.isBound || ends.size() < 100) {
        return state.SkipWithError("no frames arrived");
    }

    const double median = Percentile(ends, 50);
    // Both readings are taken before a frame is sent, so between the first and the last lie sent -
    // 1 whole frames.
    const double frameMs = (lastMs - firstMs) / (sent - 1);
    LimitFigure(state, "median interval, ms", median, kPeriodMs + 0.5);
    LimitFigure(state, "median interval's distance from 25 ms", std::abs(median - kPeriodMs), 0.5);
    LimitFigure(state, "99th percentile, ms", Percentile(ends, 99), 28);
    // What a busy machine does to a thread that only waits.
    state.counters["figure 99th percentile of a bare timer, ms"] = Percentile(timer, 99);
    LimitFigure(state, "frames lost", sent - double(ends.size()), 0);
    // The counter belongs to the thread, so this holds what the engine's thread allocated from the
    // first frame to the last, and not the receiver's or the timer's share.
    LimitFigure(state, "allocations", double(lastAllocation - firstAllocation), 0);
    LimitFigure(state, "processor time of a frame, ms", frameMs, 2 * bareMs);
    LimitFigure(state, "processor time against a bare loop", frameMs / bareMs, 2);
}

}  // namespace

// The one iteration is the whole half minute. A second would put the pause between two runs among
// the intervals, and set the processor clock of a new thread against the first one's.
BENCHMARK(ArtNetUniverses)->Iterations(1);
