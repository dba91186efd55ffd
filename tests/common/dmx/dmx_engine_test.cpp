/*
 * Tests the DMX engine from its inputs to the mailboxes of the interfaces, to the network and to
 * the sink. The fixture puts device records into the manager without anyone serving them, so a
 * test itself plays the interface: it puts input into a mailbox and takes output from it. Most
 * tests let the engine's thread run and wait for a result; the one about going dark calls Pass
 * itself and so needs no clock.
 */
#include <gtest/gtest.h>
#include <QTest>

#include "common/dmx/dmx_engine.h"
#include "common/dmx/output_pause.h"
#include "tests/common/support/no_usb_bus.h"

namespace {

struct Sink : DmxInputSink {
    void UniverseChanged(int universe) override { changed[universe]++; }
    void Buttons(const quint8[3], bool) override { buttons++; }
    void Text(const QString &) override {}

    // Atomic because the engine's thread counts while the test reads.
    std::atomic<int> changed[8] = {}, buttons = 0;
};

DeviceRef MakeDevice(int modeA, int modeB) {
    auto record = std::make_shared<CDeviceRecord>(kUsbDevice);
    record->portCount = 2;
    record->ports[0].mode = modeA;
    record->ports[0].universe = 0;
    record->ports[1].mode = modeB;
    record->ports[1].universe = 1;
    return record;
}

/// Records are served by nobody, so that a test sees what lies in their mailboxes.
class Engine : public testing::Test {
protected:
    Engine() { engine.SetUniverseCount(4); }
    // The thread has to end before the members it works with are destroyed.
    ~Engine() override { engine.Stop(); }

    bool Sends(const DeviceRef &record, int port, quint8 first, quint8 second) {
        return QTest::qWaitFor(
            [&] {
                CDeviceMailbox::Output output;
                // Takes frames out until one fits; the others are lost. A second call therefore
                // needs a frame that was still in the mailbox or came later.
                while (record->mailbox.TakeOutput(output)) {
                    if (output.port == port && output.levels[0] == first && output.levels[1] == second) {
                        return true;
                    }
                }
                return false;
            },
            1000);
    }

    NoBus bus;
    CDeviceManager devices{DeviceManagerOptions::ForDesk(), TestDeviceKeys(), bus, nullptr};
    UniverseBank input{4};
    Sink sink;
    DmxPassSettings settings;  ///< changed before the engine starts
    DmxEngine engine{devices, input, 4, 5, [this] { return settings; }, sink};
};

}  // namespace

TEST(DmxPacing, SendsOnceInItsPeriodOnAverage) {
    const struct {
        int passMs, periodMs, passPeriodMs;
        const char *expected;
    } cases[] = {
        {25, 25, 25, "11111111"},    {25, 40, 25, "01011011"}, {25, 100, 25, "00010001"},
        {200, 100, 200, "11111111"}, {30, 50, 25, "01011010"},
    };
    // The time of the passes adds up, and a frame takes one period off it. With passes of 25 ms
    // and a period of 40: 25 is too little, 50 sends and leaves 10, 35 is too little, 60 sends and
    // leaves 20, 45 sends. Passes of 200 ms with a period of 100 still send just once each.
    for (const auto &test : cases) {
        CDmxPacing pacing;
        std::string sent;
        for (int pass = 0; pass < 8; ++pass) {
            sent += pacing.IsDue(test.passMs, test.periodMs, test.passPeriodMs) ? '1' : '0';
        }
        EXPECT_EQ(sent, test.expected) << test.periodMs;
    }
}

TEST_F(Engine, MergedInputReachesTheInterfaceItself) {
    const DeviceRef record = MakeDevice(kPortOutput, kPortInput);
    record->merge = true;
    devices.InsertOpenDevice(record);
    const quint8 levels[512] = {200, 10};
    engine.Output().Set(0, levels);
    engine.StartOutput();
    engine.start();
    EXPECT_TRUE(Sends(record, 0, 200, 10));

    const char received[] = {20, 30, 40};
    record->mailbox.PutInput(1, received, 3);
    // The higher level wins on each channel: 200 against 20 stays 200, 10 against 30 becomes 30.
    EXPECT_TRUE(Sends(record, 0, 200, 30));
    EXPECT_TRUE(Sends(record, 0, 200, 30)) << "holds until the next input";
    // Merged input goes into the output frame only and isn't reported as a change of its universe.
    EXPECT_EQ(sink.changed[1], 0);
    quint8 frame[512];
    engine.Frame().Get(0, frame);
    EXPECT_EQ(frame[2], 40);

    record->merge = false;
    record->mailbox.PutInput(1, received, 3);
    EXPECT_TRUE(QTest::qWaitFor([&] { return sink.changed[1] == 1; }));
    EXPECT_TRUE(Sends(record, 0, 200, 10));
}

TEST_F(Engine, ShortInputLeavesTheOtherLevels) {
    const DeviceRef record = MakeDevice(kPortInput, kPortOff);
    devices.InsertOpenDevice(record);
    const quint8 before[512] = {1, 2, 3, 4};
    input.Set(0, before);
    engine.StartOutput();
    engine.start();
    record->mailbox.PutInput(0, "\x09\x09", 2);
    EXPECT_TRUE(QTest::qWaitFor([&] { return sink.changed[0] == 1; }));
    quint8 after[512];
    input.Get(0, after);
    EXPECT_EQ(after[1], 9);
    EXPECT_EQ(after[2], 3);
}

TEST_F(Engine, NothingReachesAnInterfaceThatIsBeingConfigured) {
    const DeviceRef record = MakeDevice(kPortOutput, kPortOutput), other = MakeDevice(kPortOutput, kPortOff);
    devices.InsertOpenDevice(record);
    devices.InsertOpenDevice(other);
    engine.StartOutput();
    engine.start();
    EXPECT_TRUE(Sends(record, 0, 0, 0));
    // The empty reference pauses all interfaces, while the record pauses only itself; that is why
    // the other one still gets frames in the first round but not in the second.
    for (const DeviceRef &paused : {record, DeviceRef()}) {
        CDeviceMailbox::Output output;
        COutputPause pause(engine, paused);
        QTest::qWait(30);
        // Nothing was taken out before the pause, so frames that were already waiting must be gone
        // too.
        EXPECT_FALSE(record->mailbox.TakeOutput(output));
        EXPECT_EQ(other->mailbox.TakeOutput(output), paused != nullptr);
        engine.StartOutput();
        QTest::qWait(30);
        EXPECT_FALSE(record->mailbox.TakeOutput(output)) << "starting doesn't end the pause";
        for (const DeviceRef &meanwhile : {record, DeviceRef()}) {
            COutputPause(engine, meanwhile).End();
            QTest::qWait(30);
            EXPECT_FALSE(record->mailbox.TakeOutput(output)) << "nor does the end of another pause";
        }
        pause.End();
        EXPECT_TRUE(Sends(record, 1, 0, 0));
    }
}

TEST_F(Engine, SendsToTheNetworkWhateverTheInterfacesDo) {
    std::atomic<int> frames = 0;
    engine.SetArtNet([&](const UniverseBank &frame, int count, const DmxPassSettings &) {
        quint8 levels[512];
        frame.Get(3, levels);
        // Counts a frame only if all four universes are announced and the last one has its level.
        frames += count == 4 && levels[0] == 50;
    });
    const quint8 levels[512] = {50};
    engine.Output().Set(3, levels);
    settings.artNetPeriodMs = 5;
    engine.start();
    EXPECT_TRUE(QTest::qWaitFor([&] { return frames > 3; }));
    // The function refers to a local counter, so it must be taken from the engine before the test
    // returns.
    engine.SetArtNet(nullptr);
    const int sent = frames;
    QTest::qWait(30);
    EXPECT_EQ(frames, sent);
}

TEST_F(Engine, InterfacesGoDarkForAMomentBeforeTheyGetNothing) {
    const DeviceRef record = MakeDevice(kPortOutput, kPortOff);
    devices.InsertOpenDevice(record);
    const quint8 levels[512] = {50};
    engine.Output().Set(0, levels);
    engine.StartOutput();
    CDeviceMailbox::Output output;
    const auto pass = [&] {
        engine.Pass(25);
        // Gives -1 for no frame at all, to tell it from a dark one, which gives 0.
        return record->mailbox.TakeOutput(output) ? int(output.levels[0]) : -1;
    };
    EXPECT_EQ(pass(), 50);
    settings.devices = false;
    int darkPasses = 0;
    while (pass() == 0) {
        darkPasses++;
    }
    // Two seconds are 80 passes of 25 ms. The 80th already sends nothing and ends the loop, so 79
    // dark ones are counted.
    EXPECT_EQ(darkPasses, 2000 / 25 - 1);
    EXPECT_EQ(pass(), -1);
    settings.devices = true;
    EXPECT_EQ(pass(), 50);
}
