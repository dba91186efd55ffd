/*
 * Plays a random evening in real time: two complete programs share six simulated interfaces on
 * loopback while cables, power, addresses and the programs themselves fail and return. Each round
 * lets one or two things happen, records what the interfaces receive meanwhile, runs the closures
 * that undo them, waits and looks again. The level in a frame tells which program and universe
 * sent it, so comparing the looks shows who feeds an interface. Settings outlive the programs, so
 * a restarted one goes on from what it stored.
 */
#include <QRandomGenerator>
#include <set>

#include "common/devices/late_devices.h"
#include "common/devices/stored_devices.h"
#include "common/dmx/dmx_engine.h"
#include "common/files/settings_values.h"
#include "common/platform/thread_priority.h"
#include "tests/common/devices/network_interfaces.h"

namespace {

constexpr int kUniverses = 16, kInterfaces = 6, kPeriodMs = 25;
// Program 0 sends levels 1 to 16 and program 1 sends 101 to 116, so dividing by 100 gives the
// program. This needs fewer than 100 universes and levels that fit a quint8.
constexpr int kLevelsOfProgram = 100;  // its universes have levels of their own
constexpr int kReturnMs = 12000;       // until all that was lost is back
constexpr int kLongestGapMs = 200;

struct NoSink : DmxInputSink {
    void UniverseChanged(int) override {}
    void Buttons(const quint8[3], bool) override {}
    void Text(const QString &) override {}
};

/// What a program keeps from one start to the next.
struct Settings {
    QString address = LoopbackAddress();
    LinkCard card;
    std::vector<NamedSwitch> chosen, inUse;
    std::vector<DeviceConfig> configs;
};

/// One of two on a computer. All levels of a universe tell which it is, and whose.
class Program {
public:
    Program(int number, Settings &stored, UsbBus &bus)
        : settings(stored),
          devices(Options(), TestDeviceKeys(), bus, nullptr),
          late(devices, {settings.address, settings.card, settings.chosen, settings.configs, settings.inUse}),
          engine(
              devices, input, kUniverses, kPeriodMs, [] { return DmxPassSettings(); }, sink) {
        late.lookMs = Options().reopenMs;
        // One level fills all channels of a universe, so a single channel is enough to recognize
        // it: universe 2 of program 1 gets 100 * 1 + 2 + 1 = 103.
        std::vector<quint8> levels;
        for (int universe = 0; universe < kUniverses; ++universe) {
            levels.insert(levels.end(), kUniverseChannels, quint8(kLevelsOfProgram * number + universe + 1));
        }
        engine.SetDmxFrame(levels.data(), kUniverses);
        EXPECT_TRUE(devices.OpenNetworkSocket(settings.address));
    }
    ~Program() { engine.Stop(); }

    void Start(bool withWizard) {
        const auto isOn = [this](const QString &serial) { return IsSwitchedOn(settings.chosen, serial); };
        DeviceSearchPlan plan;
        if (!withWizard) {
            plan.isWanted = isOn;
        }
        QSignalSpy finished(&devices, &CDeviceManager::searchFinished);
        devices.StartSearch(plan);
        EXPECT_TRUE(finished.wait(60000));
        const QList<DeviceRef> records = devices.OpenList();
        for (const DeviceRef &record : records) {
            ApplyPortSettings(*record, settings.configs, kUniverses);
        }
        devices.AssignUniverses(kUniverses);
        // The rows index the list taken above. The switch is checked here again because a search
        // with the wizard had no filter.
        KeepChosenDevices(devices, records, settings.chosen,
                          [&](int row) { return !records[row]->wasTaken && isOn(records[row]->serialText); });
        StorePortSettings(devices, settings.configs);
        late.Start(kUniverses, {false, true});
        engine.StartOutput();
        engine.start();
    }

    void LoseNetwork() { devices.CloseNetworkSocket(); }

private:
    static DeviceManagerOptions Options() {
        DeviceManagerOptions options = DeviceManagerOptions::ForDesk();
        options.reopenMs = 2000;
        return options;
    }

    Settings &settings;
    // The order matters: late and engine are built from devices, and engine also from input and
    // sink, so they must come after these.
    CDeviceManager devices;
    CLateDevices late;
    UniverseBank input{kUniverses};
    NoSink sink;
    DmxEngine engine;
};

/// What an interface got for a while.
struct Light {
    std::set<int> levels[2];  ///< of its ports
    qint64 longestGapMs = 0;

    // Judged by the lowest level on the first port: 103 / 100 gives 1 and 16 / 100 gives 0.
    // Without a frame there it is -1, which matches neither program.
    int Program() const { return levels[0].empty() ? -1 : *levels[0].begin() / kLevelsOfProgram; }
    // Each port must have heard exactly one level, so a silent port fails too. The two ports may
    // differ, as {3} and {4} do.
    bool IsOfOneProgram() const { return levels[0].size() == 1 && levels[1].size() == 1; }
    QString Text() const {
        QString text;
        for (const std::set<int> &ofPort : levels) {
            for (const int level : ofPort) {
                text += QString::number(level) + ' ';
            }
            text += "| ";
        }
        return text + QString("gap %1 ms").arg(longestGapMs);
    }
};

/// How late this machine is by itself.
class CMetronome {
public:
    ~CMetronome() {
        isOver = true;
        thread.join();
    }
    // Reading also resets it, so each value covers the time since the last call.
    int TakeWorstMs() { return worstMs.exchange(0); }

private:
    void Run() {
        RunBeforeOthers();
        // Measures the whole time between two wakings: a sleep of 25 ms that ends 15 ms late
        // counts as 40.
        for (qint64 last = CInterfaceRack::NowUs(), now = last; !isOver; last = now) {
            QThread::msleep(kPeriodMs);
            now = CInterfaceRack::NowUs();
            worstMs = std::max(int(worstMs), int((now - last) / 1000));
        }
    }

    std::atomic<int> worstMs = 0;
    std::atomic<bool> isOver = false;
    // Declared last, as the thread starts at once and uses both atomics, which must exist by then.
    std::thread thread{[this] { Run(); }};
};

class InterfaceEvening : public testing::Test {
protected:
    InterfaceEvening() {
        for (int i = 0; i < kInterfaces; ++i) {
            rack.Add(LoopbackAddress(i + 2));
            if (Random(3) == 0) {  // else it belongs to whoever comes first
                settings[Random(2)].chosen.push_back({SerialOf(i), false});
            }
        }
    }

    // The choices here all come from one generator, so a seed repeats them only while the order
    // and number of calls stay the same.
    int Random(int count) { return random.bounded(count); }

    static QString SerialOf(int i) { return QString("E%1").arg(i + 1, 5, 10, QChar('0')); }
    bool HaveBothHadIt(int i) const {
        return std::all_of(std::begin(settings), std::end(settings), [serial = SerialOf(i)](const Settings &of) {
            return std::any_of(of.inUse.begin(), of.inUse.end(),
                               [&serial](const NamedSwitch &known) { return known.name == serial; });
        });
    }

    void StartProgram(int number) {
        programs[number] = std::make_unique<Program>(number, settings[number], bus);
        programs[number]->Start(Random(2) == 0);
    }

    // Waits with the event loop running, then sorts what each interface received. The frames are
    // moved out of the rack, and those that piled up before this look are dropped by their time.
    std::vector<Light> Look(int ms) {
        const qint64 begin = CInterfaceRack::NowUs();
        QTest::qWait(ms);
        const qint64 end = CInterfaceRack::NowUs();
        std::vector<Light> lights;
        for (int i = 0; i < kInterfaces; ++i) {
            Light &light = lights.emplace_back();
            // Counting from the start of the look makes silence visible: a port without frames in
            // a look of 1000 ms has a gap of at least 1000.
            qint64 last[2] = {begin, begin};
            const auto take = [&](int port, qint64 timeUs) {
                light.longestGapMs = std::max(light.longestGapMs, (timeUs - last[port]) / 1000);
                last[port] = timeUs;
            };
            for (const auto &frame : rack.With(i, [](auto &it) { return std::exchange(it.frames, {}); })) {
                if (frame.timeUs >= begin) {
                    light.levels[frame.port].insert(quint8(frame.levels[0]));
                    take(frame.port, frame.timeUs);
                }
            }
            // Closes the last gap, which no frame ended. If a frame came after the end, the
            // difference is negative and the maximum stays.
            take(0, end);
            take(1, end);
        }
        return lights;
    }

    /// One thing that happens, and how it ends after a while.
    void Do() {
        const int i = Random(kInterfaces), program = Random(2), kind = Random(6);
        CableFaults faults;
        faults.isDead = kind < 3;
        faults.losePercent = 5;
        if (kind >= 4) {
            // A program is hit at most once a round, as is an interface below, so no two undoings
            // concern the same one. A second hit is skipped.
            if (!restarted.insert(program).second) {
                return;
            }
            story += QString(kind == 4 ? "program %1 crashes; " : "program %1 ends; ").arg(program);
            if (kind == 4) {
                programs[program]->LoseNetwork();  // no goodbye
            }
            programs[program].reset();
            ends.push_back([=] { StartProgram(program); });
            return;
        }
        if (!touched.insert(i).second) {
            return;
        }
        static constexpr const char *kTexts[] = {"the cable of %1 is out; ", "%1 has no power; ", "%1 moves; ",
                                                 "%1 loses packets; "};
        story += QString(kTexts[kind]).arg(i);
        if (kind == 2) {
            moved.insert(i);
        }
        rack.SetFaults(i, faults);
        // Runs after Do has returned, so it captures copies. The faults stay on while the
        // interface changes its address and restarts, and are lifted only after the pause.
        ends.push_back([=] {
            rack.With(i, [&](CWiredInterface &interface) {
                if (kind == 2) {
                    interface.settings.SetAddress(LoopbackAddress(nextAddress++));
                }
                if (kind == 1 || kind == 2) {
                    interface.Restart(CInterfaceRack::NowUs());
                }
            });
            QTest::qWait(50);  // it takes its address
            rack.SetFaults(i, {});
        });
    }

    CFakeUsbBus bus;
    CInterfaceRack rack{LoopbackAddress()};
    QRandomGenerator random{quint32(std::max(qEnvironmentVariableIntValue("SEED"), 1))};
    Settings settings[2];
    // Declared after the bus and the settings that the programs refer to, so that the programs are
    // destroyed first.
    std::unique_ptr<Program> programs[2];
    // Each move takes the next number. Starting at 20 keeps clear of the first addresses, 2 to 7.
    int nextAddress = 20;

    // Of the round
    QString story;
    std::set<int> touched, moved, restarted;
    std::vector<std::function<void()>> ends;
};

}  // namespace

/// Cables, power, addresses and two programs come and go, for half a minute in each round. So it only plays when asked
/// to: LONGER=5 for ten rounds, SEED=7 for another evening, and TRACE=1 tells it.
TEST_F(InterfaceEvening, EachOneHearsOneProgramAndIsntDisturbedByWhatHappensToOthers) {
    if (!qEnvironmentVariableIsSet("LONGER")) {
        GTEST_SKIP();
    }
    StartProgram(0);
    StartProgram(1);
    CMetronome metronome;
    std::vector<Light> before = Look(1000);
    // A LONGER of 0, or one that is no number, still plays two rounds. A round with a failure is
    // the last.
    for (int round = 0; round < 2 * std::max(qEnvironmentVariableIntValue("LONGER"), 1) && !HasFailure(); ++round) {
        story.clear();
        touched.clear();
        moved.clear();
        restarted.clear();
        ends.clear();
        Do();
        Do();
        constexpr int kLasts[] = {300, 1500, 4000, 8000, 13000};
        // Drops the delays from before this look, so that the next reading covers the look alone.
        metronome.TakeWorstMs();
        const std::vector<Light> during = Look(kLasts[Random(5)]);
        // If the metronome itself once took 65 ms, the limit becomes 265 ms, so a slow machine
        // isn't blamed on the programs.
        const int mostMs = kLongestGapMs + metronome.TakeWorstMs();
        for (const auto &end : ends) {
            end();
        }
        QTest::qWait(kReturnMs);
        const std::vector<Light> after = Look(1000);
        if (qEnvironmentVariableIntValue("TRACE") > 0) {
            printf("%s\n", qPrintable(story));
        }
        for (size_t i = 0; i < kInterfaces; ++i) {
            const std::string what = story.toStdString() + "\ninterface " + std::to_string(i) + " had " +
                                     before[i].Text().toStdString() + ", then " + during[i].Text().toStdString() +
                                     ", and has " + after[i].Text().toStdString();
            EXPECT_TRUE(after[i].IsOfOneProgram()) << what;
            // An interface whose program went down may end up with either one, so steady levels
            // are all that is asked of it.
            if (restarted.count(before[i].Program())) {
                continue;
            }
            if (!touched.count(int(i))) {
                EXPECT_TRUE(during[i].longestGapMs < mostMs && during[i].IsOfOneProgram()) << what;
            }
            // A new start finds what is free just then, and who had it once takes it, too. At a new address it is new
            // to who has never asked it.
            const bool isSought = moved.count(int(i)) || HaveBothHadIt(int(i));
            // An untouched interface must keep its exact levels, thus its universes as well as its
            // program. One whose cable was out must return to them only if no program restarted
            // and at most one program ever had it in use.
            if (!touched.count(int(i)) || (restarted.empty() && !isSought)) {
                EXPECT_EQ(after[i].levels[0], before[i].levels[0]) << what;
                EXPECT_EQ(after[i].levels[1], before[i].levels[1]) << what;
            }
        }
        // The next round compares with this state, since an interface may rightly have changed
        // hands.
        before = after;
    }
}
