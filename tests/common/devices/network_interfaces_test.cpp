/*
 * Checks how a device manager finds, opens, loses and regains network interfaces, with a rack of
 * simulated ones at the other end of the cable. A test adds interfaces to the rack, searches, then
 * spoils the cable with SetFaults or changes an interface through rack.With, and compares the
 * manager's records with what the interface has noted. The waits run the Qt event loop of the
 * test's thread, so timers, answers and signals are handled there. Tests take found[i] for
 * interface i of the rack, which relies on the list keeping the order of adding. Where two
 * managers share deskAddress, the order in which they open their sockets decides who gets an
 * interface.
 */
#include <QTimer>
#include <map>
#include <thread>

#include "common/devices/late_devices.h"
#include "common/devices/stored_devices.h"
#include "common/dmx/dmx_engine.h"
#include "common/files/settings_values.h"
#include "tests/common/devices/network_interfaces.h"

namespace {

/// Writes and reads all settings, and returns what came out wrong. `disturb` is called where the cable shall fail.
QStringList TalkAboutEverything(CDeviceLink &link, int number, const std::function<void()> &disturb) {
    // Failures are gathered by name instead of asserted, because this runs as a task handed to
    // Ask; the answer handler of the caller turns a list that isn't empty into a failed
    // expectation.
    QStringList wrong;
    const auto expect = [&wrong](const char *what, bool isRight) {
        if (!isRight) {
            wrong += what;
        }
    };
    // Sets the faults anew before the next exchange. A fault that is limited to one time would
    // otherwise hit only the first request and leave the later kinds of request untested.
    disturb();
    expect("write name", WriteDeviceName(link, QString("Left %1").arg(number)));
    disturb();
    // The name comes back without its space: for number 4, "Left 4" is written and "Left4" is
    // expected.
    expect("name", ReadDeviceName(link) == QString("Left%1").arg(number));

    // The values depend on the number, so that an answer meant for another interface can't pass
    // for the right one. Number 4 writes break 4 and mark 94.
    const DmxTiming timing = {quint8(number), quint8(90 + number), 3, 1};
    expect("write timing", WriteDmxTiming(link, timing));
    disturb();
    const std::optional<DmxTiming> timingBack = ReadDmxTiming(link);
    expect("timing", timingBack && timingBack->breakCode == number && timingBack->markCode == timing.markCode &&
                         timingBack->periodCode == 3 && timingBack->mode == 1);

    DeviceNodeConfig node;
    node.shortName = QString("Node %1").arg(number);
    node.longName = QString("The node with number %1").arg(number);
    node.mode = 3;
    node.portValues = {number, 255, 0, 0};
    expect("write node", WriteNodeNames(link, node, link.Record().portCount));
    const std::optional<DeviceNodeConfig> nodeBack = ReadNodeNames(link);
    expect("node", nodeBack && nodeBack->shortName == node.shortName && nodeBack->longName == node.longName &&
                       nodeBack->mode == 3 && nodeBack->portValues == node.portValues);

    // A negative value shows that the sign survives both ways.
    expect("write calibration", WriteRtcCalibration(link, -number));
    expect("calibration", ReadRtcCalibration(link) == -number);
    // The caller has stored the bytes 2 + number and 1, low byte first. Number 4 gives the bytes 6
    // and 1, thus 0x0106, which is 0x0102 + 4.
    expect("light", ReadLightSensor(link) == 0x0102 + number);
    const std::optional<DeviceNetworkConfig> network = ReadNetworkConfig(link);
    expect("address", network && network->ip == link.Record().address.toString() && !network->dhcp);
    expect("version", ReadDeviceInfo(link) == std::array<quint8, 4>{2, 5, 4, 0});
    expect("ports", SendPortMode(link));
    return wrong;
}

}  // namespace

// Mixes five models with one interface that is stuck in its boot code, one with a dead cable and
// twenty foreign senders. The search must list the first six and nothing else.
TEST_F(NetworkInterfaces, AreFoundWhateverTheyAre) {
    const struct {
        const char *model;
        int typeCode, featureLevel, ports;
    } expected[] = {
        {"OLSA E PRO", 15, 13, 2},   {"KELDA-E 1024", 15, 12, 2}, {"KELDA-E 512", 15, 11, 1},
        {"TAVRON-E 255", 18, 13, 2}, {"MARVO-E 1024", 9, 13, 2},
    };
    for (const auto &row : expected) {
        // The count is read before the new one is added, so each interface gets the next free
        // address.
        rack.Add(AddressOf(rack.Count()), FindInterfaceModel(row.model));
    }
    const int booting = rack.Add(AddressOf(rack.Count()));
    rack.With(booting, [](CWiredInterface &interface) { interface.StartBootCode(0); });
    CableFaults dead;
    dead.isDead = true;
    rack.SetFaults(rack.Add(AddressOf(rack.Count())), dead);
    // These come from the addresses 100 to 119, where the rack has no interface. None of them may
    // turn into a record.
    for (int i = 0; i < 20; ++i) {
        CInterfaceRack::SendForeign("hello", LoopbackAddress(100 + i), deskAddress);
    }

    const QList<DeviceRef> found = Search();
    // Five models and the booting one; the dead one doesn't show up. The checks below index up to
    // found[5], so a wrong size has to end the test here.
    ASSERT_EQ(found.size(), 6);
    EXPECT_EQ(found[0]->address.toString(), AddressOf(booting)) << "it can't say who it is";
    EXPECT_TRUE(found[0]->lost);
    for (int i = 0; i < 5; ++i) {
        // The booting one stands first in the list although it was added last, so the models are
        // one place further on: expected[0] belongs to found[1].
        const CDeviceRecord &record = *found[i + 1];
        EXPECT_EQ(record.modelName, expected[i].model);
        EXPECT_EQ(record.serialNumber, i + 1);
        EXPECT_EQ(record.typeCode, expected[i].typeCode) << expected[i].model;
        EXPECT_EQ(record.featureLevel, expected[i].featureLevel) << expected[i].model;
        EXPECT_EQ(record.portCount, expected[i].ports) << expected[i].model;
        EXPECT_TRUE(record.IsOpen());
    }
    ExpectNoComplaints();
}

// Repeats the search under four kinds of loss or delay, each time with a manager that knows
// nothing of the earlier rounds.
TEST_F(NetworkInterfaces, AreFoundOnASlowComputerOrNetwork) {
    Add(3);
    // The fixture's manager must let go of the address, or the manager of each case wouldn't be
    // the first one there.
    devices.CloseNetworkSocket();
    CableFaults deaf, late;
    // Only the first request gets lost, so the interface can be found only if the search calls
    // more than once.
    deaf.loseRequests = 1;
    late.delayMs = 800;
    late.times = 2;
    const struct {
        const char *what;
        std::array<CableFaults, 3> faults;
    } cases[] = {{"one hasn't heard the call", {deaf, {}, {}}},
                 {"nobody has heard the call", {deaf, deaf, deaf}},
                 {"one is late", {late, {}, {}}},
                 {"all are late", {late, late, late}}};
    for (const auto &one : cases) {
        CDeviceManager manager(Options(), TestDeviceKeys(), bus, nullptr);
        ASSERT_TRUE(manager.OpenNetworkSocket(deskAddress));
        for (int i = 0; i < rack.Count(); ++i) {
            rack.SetFaults(i, one.faults[size_t(i)]);
        }
        EXPECT_EQ(Search(manager).size(), rack.Count()) << one.what;
        // Clears the cables before the manager goes out of scope at the end of this pass, so that
        // no leftover loss or delay reaches into the next case.
        for (int i = 0; i < rack.Count(); ++i) {
            rack.SetFaults(i, {});
        }
    }
    ExpectNoComplaints();
}

// Searches directly after closing, while the goodbyes to the interfaces may still be under way,
// and expects the full list each time.
TEST_F(NetworkInterfaces, AreFoundAgainRightAfterTheyWereClosed) {
    Add(2);
    // The one on the USB bus makes the count three, and shows that closing and searching again
    // works for both connections at once.
    bus.Plug(std::make_shared<CFakeInterface>("X16A01B00001"));
    CableFaults dumb;
    dumb.times = 1;
    // Zero copies means that requests arrive but their answers don't.
    dumb.copies = 0;
    for (int round = 0; round < 3; ++round) {
        EXPECT_EQ(Search().size(), 3);
        rack.SetFaults(0, dumb);  // so that its goodbye takes longest
        devices.ClearDeviceLists();
    }
    // The goodbye to the first interface has to get through in the end, even though the answer to
    // it was lost in each round.
    EXPECT_TRUE(
        QTest::qWaitFor([&] { return !rack.With(0, [](CWiredInterface &interface) { return interface.hasDesk; }); }));
    ExpectNoComplaints();
}

// Starts with E00001 wanted but dead, E00002 present but switched off, and a third one that is
// dead and in no list. Then the cables of the first and the third come back one after the other.
TEST_F(NetworkInterfaces, ComeLateAndThoseThatWereSwitchedOffStayUntouched) {
    Add(3);
    CableFaults dead;
    dead.isDead = true;
    rack.SetFaults(0, dead);
    rack.SetFaults(2, dead);
    DeviceConfig config;
    config.deviceId = 1;
    // Gives the second port universe 7, which the test looks for once the interface has turned up.
    config.ports[1] = {kPortOutput, 7, 512, 0};
    const std::vector<NamedSwitch> chosen = {{"E00001", true}, {"E00002", false}};
    const std::vector<DeviceConfig> configs = {config};
    devices.CloseNetworkSocket();
    QString address = deskAddress;
    LinkCard card;
    std::vector<NamedSwitch> inUse = {{"E00001", true}, {"E00002", true}};
    // The object goes on using these variables: the new address assigned at the end is expected to
    // reach it. They are declared before it, so they also outlive it.
    CLateDevices late(devices, {address, card, chosen, configs, inUse});
    QStringList missing;
    QObject::connect(&late, &CLateDevices::missing, [&missing](Connection connection, const QStringList &serials) {
        missing = connection == Connection::Network ? serials : missing;
    });
    QSignalSpy found(&late, &CLateDevices::found);
    // Has to be set before Start. It is short compared with the waits below, so several looks fit
    // into each of them.
    late.lookMs = 100;
    late.Start(10, {false, true});
    EXPECT_FALSE(found.wait(2000));
    EXPECT_EQ(missing, QStringList("E00001")) << "the other one was switched off";
    rack.SetFaults(0, {});
    ASSERT_TRUE(found.wait(10000));
    const QList<DeviceRef> open = devices.OpenList();
    ASSERT_EQ(open.size(), 1);
    // Universe 7 comes from the saved configuration of device 1. The first port was left at its
    // default there and is expected at 0.
    EXPECT_EQ(std::pair(int(open[0]->ports[0].universe), int(open[0]->ports[1].universe)), std::pair(0, 7));
    EXPECT_FALSE(found.wait(1000)) << "nobody is missing any more";
    EXPECT_EQ(missing, QStringList());
    rack.SetFaults(2, {});
    ASSERT_TRUE(found.wait(10000)) << "it is connected for the first time";
    EXPECT_EQ(devices.OpenList().size(), 2);
    // It was reachable the whole time, yet it may not have been greeted, because its switch is
    // off.
    EXPECT_FALSE(rack.With(1, [](CWiredInterface &interface) { return interface.hasDesk; }));
    ExpectNoComplaints();

    address = LoopbackAddress(99);  // the user chooses another card
    EXPECT_TRUE(QTest::qWaitFor([&] { return devices.LocalAddress() == address; }));
}

/// Nobody can tell so early whether it has failed.
TEST_F(NetworkInterfaces, ANewOneStandsInForOneThatAnswersNoMore) {
    Add(2);
    const DeviceRef silent = Search().value(0);
    ASSERT_TRUE(silent);
    // With two ports each, the first interface gets the universes 0 and 1 and the second one 2 and
    // 3.
    devices.AssignUniverses(8);
    QString address = deskAddress;
    LinkCard card;
    const std::vector<NamedSwitch> chosen;
    const std::vector<DeviceConfig> configs;
    std::vector<NamedSwitch> inUse;
    CLateDevices late(devices, {address, card, chosen, configs, inUse});
    late.lookMs = 100;
    late.Start(8, {false, true});
    CableFaults dead;
    dead.isDead = true;
    rack.SetFaults(0, dead);
    // Long enough for the silence to be noticed, but short enough that the record isn't closed
    // yet. The new interface has to arrive in between.
    QTest::qWait(2000);
    QSignalSpy found(&late, &CLateDevices::found);
    Add(1);
    ASSERT_TRUE(found.wait(10000));
    // A precondition rather than a result: if the silent one has been closed by now, the case of
    // this test didn't occur.
    EXPECT_TRUE(silent->IsOpen()) << "too slow a computer for this test";
    const auto &ports = found[0][0].value<DeviceRef>()->ports;
    // The new one takes over the universes of the silent one instead of getting free ones behind
    // the second interface.
    EXPECT_EQ(std::pair(int(ports[0].universe), int(ports[1].universe)), std::pair(0, 1));
}

/// What else it tells meanwhile says that it is there.
TEST_F(NetworkInterfaces, OneWhoseAnswersGetLostWhileItIsOpenedIsAskedAgain) {
    Add(1);
    devices.CloseNetworkSocket();
    QString address = deskAddress;
    LinkCard card;
    std::vector<NamedSwitch> inUse = {{"E00001", true}};
    const std::vector<DeviceConfig> configs;
    CLateDevices late(devices, {address, card, inUse, configs, inUse});
    QSignalSpy found(&late, &CLateDevices::found);
    late.lookMs = 100;
    CableFaults slow, lossy;
    // The delay stretches the opening, so that the wait below can catch the moment after the
    // greeting but before the interface counts as found.
    slow.delayMs = 50;
    lossy.loseRequests = INT_MAX;
    rack.SetFaults(0, slow);
    late.Start(10, {false, true});
    ASSERT_TRUE(QTest::qWaitFor([&] { return rack.With(0, [](CWiredInterface &it) { return it.hasDesk; }); }, 10000));
    // From here on no request arrives any more, while the interface can still send by itself.
    rack.SetFaults(0, lossy);
    // For six seconds the buttons get a new value every 100 ms, so there is something to report
    // each time. These packets alone mustn't complete the opening.
    for (int i = 0; i < 60; ++i) {
        rack.With(0, [i](CWiredInterface &it) { it.SetButtons(quint8(i), 0, 0); });
        QTest::qWait(100);
    }
    EXPECT_EQ(found.size(), 0);
    // With the cable whole again, the interrupted opening has to be taken up without any help.
    rack.SetFaults(0, {});
    EXPECT_TRUE(found.wait(10000));
}

/// Its greeting and goodbye take it away from another computer's desk.
TEST_F(NetworkInterfaces, AStrangerWithoutProperDescriptionIsGreetedOnce) {
    Add(1);
    // Zeroes block 0x31 before anybody looks, so the manager reads nothing useful there when it
    // first meets this interface.
    rack.With(0, [](CWiredInterface &it) { it.settings.SetBlock(0x31, QByteArray(256, '\0')); });
    QString address = deskAddress;
    LinkCard card;
    const std::vector<NamedSwitch> chosen;
    const std::vector<DeviceConfig> configs;
    std::vector<NamedSwitch> inUse;
    CLateDevices late(devices, {address, card, chosen, configs, inUse});
    late.lookMs = 100;
    QSignalSpy refused(&devices, &CDeviceManager::deviceFound);
    late.Start(10, {false, true});
    // The signal shows that the interface has been met and judged. Only after that may the flag be
    // set by hand, or the first goodbye would clear it.
    ASSERT_TRUE(refused.wait(10000));
    rack.With(0, [](CWiredInterface &it) { it.hasDesk = true; });
    // Here the timeout is the success. The flag stands for another computer's desk, and a second
    // greeting with its goodbye would clear it within these four seconds, in which many looks take
    // place.
    EXPECT_FALSE(QTest::qWaitFor([&] { return !rack.With(0, [](CWiredInterface &it) { return it.hasDesk; }); }, 4000));
}

TEST_F(NetworkInterfaces, KeepTheirRowAtNewAddressesAndStrangersAreAskedOnce) {
    constexpr int kOwn = 3;
    Add(kOwn + 1);
    QList<DeviceRef> found = Search();
    ASSERT_EQ(found.size(), kOwn + 1);
    devices.AssignUniverses(8);
    // Takes the fourth record out of the list and closes it. What stays in found are the three own
    // rows, which the checks of areOpen and of the order rely on.
    devices.CloseDevice(found.takeLast());
    QString address = deskAddress;
    LinkCard card;
    // The fourth is switched off, so it counts as a known stranger that nobody wants.
    const std::vector<NamedSwitch> chosen = {{"E00004", false}};
    const std::vector<DeviceConfig> configs;
    std::vector<NamedSwitch> inUse;
    CLateDevices late(devices, {address, card, chosen, configs, inUse});
    late.lookMs = 100;
    late.Start(8, {true, true});
    const auto questions = [&](int number) {
        return rack.With(number, [](CWiredInterface &interface) { return interface.asked; });
    };
    EXPECT_TRUE(QTest::qWaitFor([&] {  // the goodbye
        return !rack.With(kOwn, [](CWiredInterface &interface) { return interface.hasDesk; });
    }));
    // Counted only after the goodbye has arrived, since the packets of closing could raise the
    // number by themselves.
    const int before = questions(kOwn);
    QTest::qWait(2000);
    EXPECT_EQ(questions(kOwn), before) << "it was there all the time";

    CableFaults dead;
    dead.isDead = true;
    for (int i = 0; i < kOwn; ++i) {
        rack.SetFaults(i, dead);
    }
    // True only if all rows are in the asked state; a mixture gives false both ways, so each wait
    // lasts until the last one has followed.
    const auto areOpen = [&](bool open) {
        return std::all_of(found.begin(), found.end(), [open](const DeviceRef &row) { return row->IsOpen() == open; });
    };
    EXPECT_TRUE(QTest::qWaitFor([&] { return areOpen(false); }, 15000));
    // The addresses change while the cables are dead, to 60, 61 and 62, so the manager can't learn
    // of the move from the old connection.
    for (int i = 0; i < kOwn; ++i) {
        rack.With(i, [&](CWiredInterface &interface) { interface.settings.SetAddress(LoopbackAddress(60 + i)); });
    }
    QTest::qWait(50);
    for (int i = 0; i < kOwn; ++i) {
        rack.SetFaults(i, {});
    }
    EXPECT_TRUE(QTest::qWaitFor([&] { return areOpen(true); }, 30000));
    // Compares the records as well as their order: each interface must come back into its old row
    // and not as a new one.
    EXPECT_EQ(devices.OpenList(), found);

    // The network of one fails for good, and it is plugged in by USB.
    rack.SetFaults(1, dead);
    EXPECT_TRUE(QTest::qWaitFor([&] { return !found[1]->IsOpen(); }, 15000));
    // This serial number ends in E00002, the one of interface 1, by which the USB device is to be
    // known as the same interface.
    bus.Plug(std::make_shared<CFakeInterface>("C22A00E00002"));
    // Looks into the manager's list rather than at found[1], because the row may hold another
    // record after the change of connection.
    EXPECT_TRUE(QTest::qWaitFor([&] { return devices.OpenList()[1]->IsOpen(); }));
    ASSERT_EQ(devices.OpenList().size(), kOwn);
    // Row 1 keeps the place behind the two ports of row 0, so its first universe is still 2.
    EXPECT_EQ(devices.OpenList()[1]->ports[0].universe, 2);
    ExpectNoComplaints();
}

// An interface that restarts quickly must get its desk, its input mode and its stream back without
// being reported as lost.
TEST_F(NetworkInterfaces, KnowTheirPortsAgainAfterAMomentWithoutPower) {
    Add(1);
    rack.With(0, [](CWiredInterface &interface) {
        interface.settings.dmx[0] = 33;  // what its ports do is chosen here
        interface.SetInput(1, QByteArray(512, 44));
    });
    const QList<DeviceRef> found = Search();
    ASSERT_EQ(found.size(), 1);
    found[0]->ports[1].mode = kPortInput;
    devices.SetSaMode(found[0], false);
    devices.SetInputStream(found[0], true);
    // All three have to hold at once: the interface knows a desk, sends its input, and has its
    // second port set as an input. One alone could be left over from a setup that is only half
    // done.
    const auto plays = [&] {
        return QTest::qWaitFor([&] {
            return rack.With(
                0, [](CWiredInterface &it) { return it.hasDesk && it.isStreaming && it.settings.IsInput(1); });
        });
    };
    EXPECT_TRUE(plays());
    QSignalSpy errors(&devices, &CDeviceManager::error);
    rack.With(0, [](CWiredInterface &interface) {
        // Two seconds without power fit into the five seconds that qWaitFor waits by default.
        interface.restartMs = 2000;
        interface.Restart(CInterfaceRack::NowUs());
    });
    EXPECT_TRUE(plays());
    EXPECT_EQ(errors.size(), 0) << "nobody missed it";

    const int before = rack.With(0, [](CWiredInterface &interface) { return interface.asked; });
    QTest::qWait(2000);
    // Allows a few questions in two seconds for the ordinary contact, but not a setup that is sent
    // over and over.
    EXPECT_LT(rack.With(0, [](CWiredInterface &interface) { return interface.asked; }), before + 10)
        << "once is enough";
    ExpectNoComplaints();
}

/// LONGER=30 plays for five minutes.
TEST_F(NetworkInterfaces, GetTheirLevelsWithoutAPauseOverABadNetworkAndAreGreetedOverIt) {
    Add(1);
    rack.With(0, [](CWiredInterface &interface) { interface.settings.dmx[0] = 33; });
    const DeviceRef record = Search().value(0);
    ASSERT_TRUE(record);
    record->ports[1].mode = kPortInput;
    devices.SetSaMode(record, false);
    devices.SetInputStream(record, true);
    const auto knowsAll = [&] {
        return QTest::qWaitFor(
            [&] {
                return rack.With(
                    0, [](CWiredInterface &it) { return it.hasDesk && it.isStreaming && it.settings.IsInput(1); });
            },
            10000);
    };
    EXPECT_TRUE(knowsAll());
    // Shared between two threads, hence atomic. The player runs apart from the test's thread, so
    // that the waits and the event loop there don't disturb its pace.
    std::atomic<bool> isPlaying = true;
    // From here until the join only EXPECT may be used. An ASSERT would leave the function with
    // the thread still running, and the destructor of a joinable std::thread ends the whole
    // program.
    std::thread player([&] {
        const std::vector<quint8> levels(512, 3);
        for (; isPlaying; QThread::msleep(25)) {
            record->mailbox.WriteDmxUniverse(0, levels.data());
        }
    });
    CableFaults bad;
    bad.losePercent = 20;
    rack.SetFaults(0, bad);
    rack.With(0, [](CWiredInterface &interface) { interface.isStreaming = false; });  // else its silence is short
    qint64 longestGapUs = 0, last = CInterfaceRack::NowUs();
    // An unset variable reads as 0 and is raised to 1, which gives ten rounds of a second.
    // LONGER=30 gives 300 rounds.
    for (int i = 0; i < 10 * std::max(qEnvironmentVariableIntValue("LONGER"), 1); ++i) {
        rack.With(0, [](CWiredInterface &interface) { interface.SendBare("RESET"); });  // it says that it restarts
        QTest::qWait(1000);
    }
    const qint64 end = CInterfaceRack::NowUs();
    // Takes the frames out while the rack is held. Those from before the measuring give a negative
    // first gap, which the maximum ignores.
    for (const CWiredInterface::Frame &frame :
         rack.With(0, [](CWiredInterface &it) { return std::exchange(it.frames, {}); })) {
        longestGapUs = std::max(longestGapUs, frame.timeUs - last);
        last = frame.timeUs;
    }
    // The time since the last frame counts as well, or levels that stopped for good would go
    // unnoticed. The limit of 250 ms equals ten of the player's 25 ms steps.
    EXPECT_LT(std::max(longestGapUs, end - last), 250000);

    rack.With(0, [](CWiredInterface &interface) {
        interface.restartMs = 1000;
        interface.Restart(CInterfaceRack::NowUs());
    });
    EXPECT_TRUE(knowsAll());
    EXPECT_TRUE(record->IsOpen());
    // The flag has to fall before the join, or the player would never end.
    isPlaying = false;
    player.join();
    ExpectNoComplaints();
}

/// The other one only sees them, until they are free.
TEST_F(NetworkInterfaces, HearOneProgramOfTheirComputer) {
    Add(2);
    // Held by a pointer, because the test ends this program halfway while the other one goes on.
    auto desk = std::make_unique<CDeviceManager>(Options(), TestDeviceKeys(), bus, nullptr);
    // Makes the fixture's manager the second one at the address: it lets go here and comes back
    // only after the desk has taken its interfaces.
    devices.CloseNetworkSocket();
    ASSERT_TRUE(desk->OpenNetworkSocket(deskAddress));
    const QList<DeviceRef> own = Search(*desk);
    ASSERT_EQ(own.size(), 2);
    desk->CloseDevice(own[1]);
    const auto hasDesk = [&](int number) {
        return rack.With(number, [](CWiredInterface &interface) { return interface.hasDesk; });
    };
    // The second interface is free only after the goodbye has arrived. The other manager mustn't
    // look earlier.
    EXPECT_TRUE(QTest::qWaitFor([&] { return !hasDesk(1); }));

    ASSERT_TRUE(devices.OpenNetworkSocket(deskAddress));
    const QList<DeviceRef> found = Search();
    ASSERT_EQ(found.size(), 2);
    // The taken one is listed, but it is neither open nor given levels.
    EXPECT_TRUE(found[0]->wasTaken && !found[0]->TakesLevels());
    EXPECT_EQ(found[0]->displayName, "OLSA E PRO E00001");
    EXPECT_TRUE(found[1]->IsOpen() && !found[1]->wasTaken);
    devices.AssignUniverses(8);
    // The taken one uses up no universes, so the free one starts at 0 although it stands in the
    // second row.
    EXPECT_EQ(found[1]->ports[0].universe, 0) << "as if it were alone";
    std::optional<QString> name;
    desk->Ask(
        own[0], [](CDeviceLink &link) { return ReadDeviceName(link); }, desk.get(),
        [&](const std::optional<QString> &answer) { name = answer.value_or("none"); });
    EXPECT_TRUE(QTest::qWaitFor([&] { return name.has_value(); }));
    EXPECT_EQ(name, QString("Interface1")) << "its answers still come to the desk";
    QTest::qWait(2000);
    EXPECT_TRUE(own[0]->IsOpen() && !found[0]->IsOpen() && hasDesk(0));

    std::vector<NamedSwitch> choices = {{"E00001", true}};
    // Only row 1 is ticked. Row 0 is not, but it belongs to the other program, so its missing tick
    // must not switch off the saved choice.
    KeepChosenDevices(devices, found, choices, [](int row) { return row == 1; });
    EXPECT_TRUE(IsSwitchedOn(choices, "E00001")) << "nobody has unticked it";
    QTest::qWait(500);
    EXPECT_TRUE(hasDesk(0)) << "no goodbye";
    EXPECT_EQ(Search().size(), 2);
    // Ending the desk frees the first interface. The other manager has to take it over by itself,
    // without a new search.
    desk.reset();
    EXPECT_TRUE(QTest::qWaitFor([&] { return devices.OpenList()[0]->IsOpen() && hasDesk(0); }));
    ExpectNoComplaints();
}

/// As after a night without power. The other program of the computer is faster, but never had it.
TEST_F(NetworkInterfaces, OneThatReturnsAtAnotherAddressIsLeftToItsProgram) {
    Add(1);
    DeviceManagerOptions slow = Options();
    // Makes the desk that owns the interface much slower than the other program, which looks every
    // 100 ms and would win any race.
    slow.reopenMs = 6000;
    CDeviceManager desk(slow, TestDeviceKeys(), bus, nullptr);
    devices.CloseNetworkSocket();
    ASSERT_TRUE(desk.OpenNetworkSocket(deskAddress));
    const DeviceRef own = Search(desk).value(0);
    ASSERT_TRUE(own);

    ASSERT_TRUE(devices.OpenNetworkSocket(deskAddress));
    std::vector<NamedSwitch> chosen, inUse;
    // Nothing is ticked, so this program has seen the interface but never had it as its own.
    KeepChosenDevices(devices, Search(), chosen, [](int) { return false; });
    QString address = deskAddress;
    LinkCard card;
    const std::vector<DeviceConfig> configs;
    CLateDevices late(devices, {address, card, chosen, configs, inUse});
    late.lookMs = 100;
    late.Start(8, {false, true});

    CableFaults dead;
    dead.isDead = true;
    rack.SetFaults(0, dead);
    EXPECT_TRUE(QTest::qWaitFor([&] { return !own->IsOpen(); }, 15000));
    rack.With(0, [](CWiredInterface &interface) { interface.settings.SetAddress(LoopbackAddress(60)); });
    QTest::qWait(2000);  // the desk's first look
    rack.SetFaults(0, {});
    EXPECT_TRUE(QTest::qWaitFor([&] { return own->IsOpen(); }, 15000));
    // The other program left it alone, although it could reach the new address long before the
    // desk did.
    EXPECT_EQ(devices.OpenList(), QList<DeviceRef>());
}

TEST_F(NetworkInterfaces, HaveUpToFourPortsForTheMapper) {
    rack.Add(AddressOf(0), FindInterfaceModel("KELDA-E 2048"));
    rack.With(0, [](CWiredInterface &interface) { interface.settings.dmx = {0, 0, 0}; });  // never configured
    devices.CloseNetworkSocket();
    CDeviceManager mapper(DeviceManagerOptions::ForMapper(), TestDeviceKeys(), bus, nullptr);
    ASSERT_TRUE(mapper.OpenNetworkSocket(deskAddress));
    const DeviceRef record = Search(mapper).value(0);
    ASSERT_TRUE(record);
    // Opening alone has to fill the three values that were zero; the test has set neither modes
    // nor universes up to here.
    EXPECT_EQ(rack.With(0, [](CWiredInterface &interface) { return interface.settings.dmx; }),
              (std::array<quint8, 3>{33, 255, 17}));
    for (int port = 0; port < 4; ++port) {
        EXPECT_EQ(record->ports[size_t(port)].mode, kPortOutput);
        // Each port gets its own level, 1 to 4, so a frame that lands on the wrong output shows.
        const std::vector<quint8> levels(512, quint8(port + 1));
        record->mailbox.WriteDmxUniverse(port, levels.data());
    }
    // Waits for exactly four frames, one for each port. If a universe were sent twice before a
    // look, the count would pass four and the wait would fail.
    EXPECT_TRUE(QTest::qWaitFor(
        [&] { return rack.With(0, [](CWiredInterface &interface) { return interface.frames.size(); }) == 4; }));
    EXPECT_EQ(rack.With(0, [](CWiredInterface &interface) { return interface.outputs[3]; }), QByteArray(512, 4));
    ExpectNoComplaints();
}

TEST_F(NetworkInterfaces, KeepTheirSettingsOverBadCables) {
    struct Trouble {
        const char *what;
        CableFaults faults;
        bool echoesLength = false;
    };
    std::vector<Trouble> troubles = {{"none", {}},    {"lost requests", {}}, {"lost answers", {}},
                                     {"doubled", {}}, {"stumps", {}},        {"cut answers", {}},
                                     {"late", {}},    {"slow", {}},          {"old firmware", {}, true}};
    troubles[1].faults.loseRequests = 1;
    troubles[2].faults.copies = 0;
    troubles[3].faults.copies = 2;
    troubles[4].faults.answerBytes = 20;
    troubles[5].faults.answerBytes = 31;
    troubles[6].faults.delayMs = 2100;  // after the request was sent again
    troubles[7].faults.delayMs = 50;
    // These faults hit one time and are set again by each call of disturb. The doubled and the
    // slow cable stay as they are for the whole conversation.
    for (const int once : {2, 4, 5, 6}) {
        troubles[size_t(once)].faults.times = 1;
    }

    Add(int(troubles.size()));
    const QList<DeviceRef> found = Search();
    ASSERT_EQ(found.size(), int(troubles.size()));
    int finished = 0;
    for (int i = 0; i < found.size(); ++i) {
        const Trouble &trouble = troubles[size_t(i)];
        rack.With(i, [&](CWiredInterface &interface) {
            interface.echoesLength = trouble.echoesLength;
            // The low byte differs for each interface, so that the reading of the light sensor
            // also tells whose answer it was.
            const char light[] = {char(2 + i), 1};
            interface.settings.SetBlock(0x91, QByteArray(light, sizeof(light)));
        });
        // Copies the number and the faults, because the task may run after this pass of the loop
        // has ended.
        const auto disturb = [this, i, faults = trouble.faults] { rack.SetFaults(i, faults); };
        // Only queues the conversation, so all nine run side by side and the handlers count them
        // as they finish.
        devices.Ask(
            found[i], [=](CDeviceLink &link) { return TalkAboutEverything(link, i, disturb); }, &devices,
            [&, i](const QStringList &wrong) {
                EXPECT_TRUE(wrong.isEmpty()) << troubles[size_t(i)].what << ": " << wrong.join(", ").toStdString();
                finished++;
            });
    }
    // Strangers talk into it, with the packets of interfaces, too.
    const QByteArray foreign = QByteArray::fromHex("55aa55110055aaff00001e20317745075a5f5a34e5d2af0444b400093e");
    EXPECT_TRUE(QTest::qWaitFor(
        [&] {
            // The condition of the wait also does work: each check sends one more foreign packet,
            // so they fall in between the answers until the last conversation is over.
            CInterfaceRack::SendForeign(foreign, LoopbackAddress(100), deskAddress);
            return finished == found.size();
        },
        60000));
    for (const DeviceRef &record : found) {
        EXPECT_TRUE(record->IsOpen());
    }
    ExpectNoComplaints();
}

TEST_F(NetworkInterfaces, ComeBackByThemselvesWhereverTheyAre) {
    Add(3);
    const QList<DeviceRef> found = Search();
    ASSERT_EQ(found.size(), 3);
    // Writes the levels again at each check, since those sent while the interface is away may be
    // lost. Each call needs a level not used just before, or the old output would already satisfy
    // it.
    const auto shows = [&](int number, quint8 level) {
        const std::vector<quint8> levels(512, level);
        return QTest::qWaitFor(
            [&] {
                found[number]->mailbox.WriteDmxUniverse(1, levels.data());
                return rack.With(number, [](CWiredInterface &interface) { return interface.outputs[1]; }) ==
                       QByteArray(512, char(level));
            },
            20000);
    };
    EXPECT_TRUE(Ask(found[0], [](CDeviceLink &link) { return RebootDevice(link); }));
    EXPECT_TRUE(shows(0, 7)) << "after its restart";
    rack.With(0, [](CWiredInterface &interface) { interface.SendBare("RESET"); });
    // The manager has to echo the message exactly once; a second echo would spoil the comparison.
    EXPECT_TRUE(QTest::qWaitFor(
        [&] { return rack.With(0, [](CWiredInterface &interface) { return interface.resetEchoes; }) == 1; }));
    EXPECT_TRUE(shows(0, 8)) << "after it said that it restarts";

    const QString mask = "255.0.0.0", gateway = "0.0.0.0";
    const struct {
        DeviceNetworkConfig config;
        QString address;
    } applied[] = {
        {{false, AddressOf(1), mask, gateway}, AddressOf(1)},
        {{false, LoopbackAddress(50), mask, gateway}, LoopbackAddress(50)},
        {{true, {}, {}, {}}, LoopbackAddress(50)},
    };
    quint8 level = 9;
    for (const auto &row : applied) {
        SCOPED_TRACE(row.config.ip.toStdString());
        EXPECT_TRUE(Ask(found[1], [&](CDeviceLink &link) { return WriteNetworkConfig(link, row.config); }));
        // The record is closed as soon as the settings are written, even if the address stays the
        // same, and has to open again by itself.
        EXPECT_FALSE(found[1]->IsOpen());
        // The three rows use the levels 9, 10 and 11, so none is satisfied by the output of the
        // row before.
        EXPECT_TRUE(shows(1, level++));
        EXPECT_TRUE(QTest::qWaitFor([&] { return found[1]->address.toString() == row.address; }));
    }

    // The network gives them each other's address while they are without power. A stranger there stays untouched.
    const int stranger = rack.Add(AddressOf(7));
    const auto move = [&](int number, const QString &address) {
        rack.With(number, [&](CWiredInterface &interface) { interface.settings.SetAddress(address); });
    };
    CableFaults dead;
    dead.isDead = true;
    rack.SetFaults(0, dead);
    rack.SetFaults(2, dead);
    EXPECT_TRUE(QTest::qWaitFor([&] { return !found[0]->IsOpen() && !found[2]->IsOpen(); }, 15000));
    // The swap goes through the spare address 60, so that no two interfaces share one: 0 leaves
    // its place, 2 moves in there, and then 0 takes the old place of 2.
    move(0, LoopbackAddress(60));
    QTest::qWait(50);
    move(2, AddressOf(0));
    QTest::qWait(50);
    move(0, AddressOf(2));
    QTest::qWait(50);
    rack.SetFaults(0, {});
    rack.SetFaults(2, {});
    EXPECT_TRUE(QTest::qWaitFor([&] { return found[0]->IsOpen() && found[2]->IsOpen(); }, 30000));
    EXPECT_TRUE(shows(0, 20));
    EXPECT_TRUE(shows(2, 22));
    EXPECT_TRUE(QTest::qWaitFor([&] { return found[2]->address.toString() == AddressOf(0); }));

    // Back again, so fast that neither was missed.
    for (const auto &[number, address] : {std::pair(0, LoopbackAddress(60)), {2, AddressOf(2)}, {0, AddressOf(0)}}) {
        // Swaps back by the same detour, but with the cables whole. The records may still be open
        // at this time, each with the address that now belongs to the other.
        move(number, address);
        QTest::qWait(50);
    }
    EXPECT_TRUE(shows(0, 30));
    EXPECT_TRUE(shows(2, 32));
    EXPECT_FALSE(rack.With(stranger, [](CWiredInterface &interface) { return interface.hasDesk; }));
    // After both swaps these are still the same records in the same order.
    EXPECT_EQ(devices.OpenList(), found);
    ExpectNoComplaints();
}

TEST_F(NetworkInterfaces, AnUnpluggedOneIsToldAndKeepsItsLevels) {
    Add(2);
    const QList<DeviceRef> found = Search();
    ASSERT_EQ(found.size(), 2);
    QSignalSpy errors(&devices, &CDeviceManager::error);
    // Waits for one more error signal and checks both of its arguments: the connection, and true
    // for a loss or false for a return.
    const auto fails = [&](bool hasFailed) {
        const int before = errors.size();
        EXPECT_TRUE(QTest::qWaitFor([&] { return errors.size() > before; }, 15000));
        EXPECT_EQ(errors.last(), (QVariantList{QVariant::fromValue(Connection::Network), hasFailed}));
    };
    const auto frames = [&](int number) {
        return rack.With(number, [](CWiredInterface &interface) { return int(interface.frames.size()); });
    };
    const std::vector<quint8> levels(512, 3);
    QTimer output;
    QObject::connect(&output, &QTimer::timeout, [&] {
        for (const DeviceRef &record : found) {
            // Asks for TakesLevels and not for IsOpen, because the record that gets no answers is
            // closed but has to go on sending.
            if (record->TakesLevels()) {
                record->mailbox.WriteDmxUniverse(0, levels.data());
            }
        }
    });
    output.start(25);

    CableFaults faults;
    faults.copies = 0;  // its levels arrive, its answers don't
    rack.SetFaults(0, faults);
    fails(true);
    EXPECT_FALSE(found[0]->IsOpen());
    const int before = frames(0), beforeOther = frames(1);
    QTest::qWait(1000);
    // At 25 ms a second has room for 40 frames, and 25 of them are enough here. The closed
    // interface must keep up just like the healthy one.
    EXPECT_GE(frames(0) - before, 25);
    EXPECT_GE(frames(1) - beforeOther, 25);

    rack.SetFaults(0, {});
    fails(false);
    EXPECT_TRUE(found[0]->IsOpen());
    // One signal for the loss and one for the return, with no repeats in between.
    EXPECT_EQ(errors.size(), 2);
    ExpectNoComplaints();
}

TEST_F(NetworkInterfaces, SendInputButtonsAndTexts) {
    Add(1);
    rack.With(0, [](CWiredInterface &interface) {
        interface.settings.dmx[0] = 35;  // port B is an input
        interface.SetInput(1, QByteArray(512, 44));
    });
    const QList<DeviceRef> found = Search();
    ASSERT_EQ(found.size(), 1);
    CDeviceMailbox &mailbox = found[0]->mailbox;
    quint8 levels[512] = {}, buttons[3] = {};
    QString text;
    // Gives input that came unasked the time to arrive, so the zero below means something.
    QTest::qWait(100);
    EXPECT_EQ(mailbox.ReadDmxInput(1, levels), 0) << "before it is switched on";

    devices.SetInputStream(found[0], true);
    CableFaults doubled;
    // Each packet arrives twice, which must not disturb the input.
    doubled.copies = 2;
    rack.SetFaults(0, doubled);
    EXPECT_TRUE(QTest::qWaitFor([&] { return mailbox.ReadDmxInput(1, levels) == 512; }));
    EXPECT_EQ(levels[511], 44);
    // The first port is not an input, so nothing is there to read.
    EXPECT_EQ(mailbox.ReadDmxInput(0, levels), 0);
    rack.SetFaults(0, {});

    // Press and release follow each other before anybody reads. The mailbox has to keep both
    // states, not only the last one.
    rack.With(0, [](CWiredInterface &interface) {
        interface.SetButtons(0, 1, 0);
        interface.SetButtons(0, 0, 0);
        interface.SendText("Hello");
    });
    // The text was sent after the buttons, so its arrival is taken as the sign that both of their
    // states are in.
    EXPECT_TRUE(QTest::qWaitFor([&] { return mailbox.ReadText(text); }));
    EXPECT_EQ(text, "Hello");
    EXPECT_TRUE(mailbox.ReadButtons(buttons));
    EXPECT_EQ(buttons[1], 1);
    EXPECT_TRUE(mailbox.ReadButtons(buttons)) << "a short press is one press";
    EXPECT_EQ(buttons[1], 0);

    devices.SetInputStream(found[0], false);
    EXPECT_TRUE(QTest::qWaitFor(
        [&] { return !rack.With(0, [](CWiredInterface &interface) { return interface.isStreaming; }); }));
    ExpectNoComplaints();
}

namespace {

// The engine needs somewhere to report input, but the test below looks only at its output.
struct NoInput : DmxInputSink {
    void UniverseChanged(int) override {}
    void Buttons(const quint8[3], bool) override {}
    void Text(const QString &) override {}
};

/// The number of the tick that fills a frame; -1 when the frame is of several.
int TickOf(const QByteArray &levels) {
    // A tick fills the frame with its high and low byte in turn, so each byte must equal the one
    // two places before. Tick 300 gives 1, 44, 1, 44 and so on; a change to 301 within the frame
    // breaks the pattern.
    for (int i = 2; i < levels.size(); ++i) {
        if (levels[i] != levels[i - 2]) {
            return -1;
        }
    }
    // The bytes are signed in a QByteArray. Without the casts a low byte from 128 up would turn
    // negative and spoil the number. The frame must hold at least two bytes.
    return quint8(levels[0]) << 8 | quint8(levels[1]);
}

}  // namespace

TEST_F(NetworkInterfaces, ADeadOneAmongTwelveDelaysNoOtherByAFrame) {
    // 120 passes of 25 ms make three seconds of output.
    constexpr int kDead = 5, kPeriodMs = 25, kPasses = 120;
    Add(12);
    const QList<DeviceRef> found = Search();
    ASSERT_EQ(found.size(), 12);
    devices.AssignUniverses(24);

    UniverseBank input{24};
    NoInput sink;
    DmxEngine engine(
        devices, input, 24, kPeriodMs, [] { return DmxPassSettings(); }, sink);
    CableFaults dead;
    dead.isDead = true;
    rack.SetFaults(kDead, dead);
    // The question can't be answered, so the dead interface also has a task waiting while the
    // engine sends.
    devices.Tell(found[kDead], [](CDeviceLink &link) { return ReadDeviceName(link); });  // somebody waits for it, too

    engine.StartOutput();
    engine.start();
    std::vector<quint8> levels(24 * 512);
    QElapsedTimer clock;
    clock.start();
    // The program ticks at another pace than the engine.
    for (int tick = 1; clock.elapsed() < kPasses * kPeriodMs; ++tick) {
        // One byte would not do: with pauses of 1.7 ms, three seconds hold far more than 256
        // ticks, and different ones would look alike.
        for (size_t i = 0; i < levels.size(); i += 2) {
            levels[i] = quint8(tick >> 8);
            levels[i + 1] = quint8(tick);
        }
        // All 24 universes get the same tick in one call, so the engine must never send a pass
        // that mixes two.
        engine.Output().SetAll(levels.data(), 24);
        QThread::usleep(1700);
    }

    std::map<int, std::vector<qint64>> arrivals;  // by tick
    for (int i = 0; i < 12; ++i) {
        // The engine is still sending, so the frames are copied out of the rack before they are
        // examined.
        const auto frames = rack.With(i, [](CWiredInterface &interface) { return interface.frames; });
        EXPECT_EQ(frames.empty(), i == kDead);
        for (const CWiredInterface::Frame &frame : frames) {
            arrivals[TickOf(frame.levels)].push_back(frame.timeUs);
        }
    }
    EXPECT_EQ(arrivals.count(-1), 0u) << "frames of several ticks";
    // A pass sends a single tick, so there can't be many more ticks than passes. Two more are
    // allowed for the edges of the measured time.
    EXPECT_LE(arrivals.size(), size_t(kPasses + 2)) << "universes of one pass are of several ticks";
    int good = 0;
    for (auto &[tick, times] : arrivals) {
        const auto [first, last] = std::minmax_element(times.begin(), times.end());
        // Eleven living interfaces with two ports each make 22 frames. A pass is good if they all
        // arrive within one period; the comparison adds 0 or 1.
        good += times.size() == 22 && *last - *first < kPeriodMs * 1000;
    }
    // 90 of the 120 passes have to be good.
    EXPECT_GE(good, kPasses * 3 / 4);

    // No frame has reached it so far, as checked above, so the first one shows that it is served
    // again.
    rack.SetFaults(kDead, {});
    EXPECT_TRUE(QTest::qWaitFor(
        [&] { return !rack.With(kDead, [](CWiredInterface &interface) { return interface.frames.empty(); }); }, 10000));
    engine.Stop();
    ExpectNoComplaints();
}

/// It only answers, and doesn't always say what.
TEST_F(NetworkInterfaces, AWirelessOneIsNotMistakenForAnotherByItsInput) {
    rack.Add(AddressOf(0), FindInterfaceModel("VNSA WIFI"));
    rack.With(0, [](CWiredInterface &interface) {
        interface.settings.dmx[0] = 17;
        interface.SetInput(0, QByteArray(12, 'A').leftJustified(512, '\0'));  // like a serial number
    });
    const DeviceRef record = Search().value(0);
    // The rest makes sense only for a model whose ports are handled separately, so anything else
    // ends the test.
    ASSERT_TRUE(record && record->separatePorts);
    record->ports[0].mode = kPortInput;
    CableFaults slow;
    // Longer than the 25 ms between two requests, so the next request is out before the answer to
    // the last one arrives.
    slow.delayMs = 30;
    rack.SetFaults(0, slow);
    int closed = 0;
    for (int i = 0; i < 200; ++i) {
        record->mailbox.RequestDmxInput(0);
        QTest::qWait(25);
        // Looks after each request and counts, so a record that closes and opens again in between
        // isn't judged by its final state alone.
        closed += !record->IsOpen();
    }
    EXPECT_EQ(closed, 0);
    ExpectNoComplaints();
}
