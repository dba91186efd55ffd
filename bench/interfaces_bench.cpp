// floor: common_engine common_support
#include <QCoreApplication>
#include <algorithm>
#include <chrono>
#include <map>
#include <thread>

#include "bench/limits.h"
#include "common/dmx/dmx_engine.h"
#include "common/platform/thread_priority.h"
#include "tests/common/support/loopback.h"
#include "tests/common/support/no_usb_bus.h"
#include "tests/standin/interface_rack.h"

namespace {

// Each interface has two ports, so the rack takes 24 universes.
constexpr int kInterfaces = 12;
constexpr int kDead = 5;
constexpr int kPorts = 2 * kInterfaces;
constexpr int kPeriodMs = 25;
constexpr int kSeconds = 30;

struct NoInput : DmxInputSink {
    void UniverseChanged(int) override {}
    void Buttons(const quint8[3], bool) override {}
    void Text(const QString &) override {}
};

/// Writes the number of each pass into all universes.
class CCountingEngine : public DmxEngine {
public:
    using DmxEngine::DmxEngine;
    // BeginPass is overridden here and uses a member of this class, so the engine has to stop
    // before this part of the object is destroyed.
    ~CCountingEngine() override { Stop(); }
    int Passes() const { return passes; }

protected:
    // Splits the number of the pass into a high and a low byte: pass 300 writes 1 and 44.
    // Successive passes therefore differ in at least one of the two channels.
    void BeginPass() override {
        passes++;
        quint8 levels[2] = {quint8(passes >> 8), quint8(passes)};
        for (int universe = 0; universe < kPorts; ++universe) {
            Output().Set(universe, levels, 2);
        }
    }

private:
    // Atomic because the benchmark reads the count while the engine is still running.
    std::atomic<int> passes = 0;
};

// Sorts the caller's vector in place. It needs at least one value and a percent below 100: of 1199
// values, the 99th percentile is the one at index 1187.
double Percentile(std::vector<double> &values, size_t percent) {
    std::sort(values.begin(), values.end());
    return values[values.size() * percent / 100];
}

/// How regularly a thread could run that does nothing but wake up: no interface can be served better than that.
std::vector<double> WakeUpOnly() {
    RunBeforeOthers();
    std::vector<double> intervals;
    const auto begin = std::chrono::steady_clock::now();
    auto last = begin;
    for (int i = 1; i < kSeconds * 1000 / kPeriodMs; ++i) {
        // Each deadline is counted from the beginning, not from the last wake-up, so lateness
        // doesn't add up. Waking 3 ms late once gives an interval of 28 ms and then one of 22.
        std::this_thread::sleep_until(begin + i * std::chrono::milliseconds(kPeriodMs));
        const auto now = std::chrono::steady_clock::now();
        intervals.push_back(std::chrono::duration<double, std::milli>(now - last).count());
        last = now;
    }
    return intervals;
}

/// Twelve interfaces on the network, one of them dead, with somebody waiting for its answer.
void LevelsOfTwelveInterfaces(benchmark::State &state) {
    const QString desk = LoopbackAddress();
    CInterfaceRack rack(desk);
    for (int i = 0; i < kInterfaces; ++i) {
        rack.Add(LoopbackAddress(i + 2));
    }
    NoBus bus;
    CDeviceManager devices(DeviceManagerOptions::ForDesk(), TestDeviceKeys(), bus, nullptr);
    devices.OpenNetworkSocket(desk);
    bool isSearching = true;
    // Connected before the search starts, so that its end can't be missed; the loop below sleeps
    // until events arrive and looks at the flag again.
    QObject::connect(&devices, &CDeviceManager::searchFinished, &devices, [&] { isSearching = false; });
    devices.StartSearch({});
    while (isSearching) {
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
    }
    if (devices.OpenList().size() != kInterfaces) {
        state.SkipWithError("Not all interfaces were found.");
        return;
    }
    devices.AssignUniverses(kPorts);
    // The interface dies only now, after the search has counted it and the universes are assigned.
    // Dead from the start, it would fail the check above.
    CableFaults dead;
    dead.isDead = true;
    rack.SetFaults(kDead, dead);
    devices.Tell(devices.OpenList()[kDead], [](CDeviceLink &link) { return ReadDeviceName(link); });

    UniverseBank input(kPorts);
    NoInput sink;
    // Declared after the devices, the bank and the sink, so it is destroyed, and stopped, before
    // them.
    CCountingEngine engine(
        devices, input, kPorts, kPeriodMs, [] { return DmxPassSettings(); }, sink);
    engine.StartOutput();
    int passes = 0;
    std::vector<double> bare;
    for (auto _ : state) {
        // Runs during the same seconds as the engine, so both meet the same load. `bare` may be
        // read only after the join.
        std::thread waker([&bare] { bare = WakeUpOnly(); });
        engine.start();
        const qint64 endUs = CInterfaceRack::NowUs() + kSeconds * 1000000;
        while (CInterfaceRack::NowUs() < endUs) {
            QCoreApplication::processEvents(QEventLoop::AllEvents, 50), QThread::msleep(5);
        }
        // Read before the engine stops: a pass that still slips in may add frames, but doesn't
        // raise the number expected.
        passes = engine.Passes();
        engine.Stop();
        waker.join();
        QThread::msleep(200);  // the last frames are still on their way
    }

    std::vector<double> intervals;
    int lost = 0;
    for (int i = 0; i < kInterfaces; ++i) {
        if (i == kDead) {
            continue;
        }
        std::map<int, int> frames;   // how many of each port
        std::map<int, qint64> last;  // when its last one came
        rack.With(i, [&](CWiredInterface &interface) {
            for (const CWiredInterface::Frame &frame : interface.frames) {
                // The first frame of a port has no predecessor and gives no interval. The
                // intervals of all living interfaces go into one list, turned from microseconds
                // into milliseconds.
                if (const auto before = last.find(frame.port); before != last.end()) {
                    intervals.push_back(double(frame.timeUs - before->second) / 1000);
                }
                last[frame.port] = frame.timeUs;
                frames[frame.port]++;
            }
        });
        for (const auto &[port, count] : frames) {
            // With 1200 passes and 1195 frames, 5 are lost. A surplus on one port counts as 0 and
            // can't hide a loss on another.
            lost += std::max(0, passes - count);
        }
    }
    if (intervals.empty()) {
        state.SkipWithError("No levels arrived.");
        return;
    }
    // A limit only bounds from above, so the distance from the period is what is limited: medians
    // of 24.7 and 25.3 hold, 24.4 and 25.6 don't.
    LimitFigure(state, "median ms from 25", std::abs(Percentile(intervals, 50) - kPeriodMs), 0.5);
    LimitFigure(state, "99th percentile in ms", Percentile(intervals, 99), 28);
    // A figure without a limit is printed for comparison and can't fail.
    state.counters["figure 99th of a bare thread"] = Percentile(bare, 99);
    LimitFigure(state, "frames lost", lost, 0);
}

}  // namespace

BENCHMARK(LevelsOfTwelveInterfaces)->Iterations(1);
