/*
 * Runs the real CDmxThread and looks at its two ends: what arrives in an interface's mailbox or at
 * the Art-Net callback, and what the sink is told about input. Settings and levels reach the
 * thread through HandOver, so a test fills in the options before that call. Because the thread
 * works on its own time, results are waited for, and the counters that it raises are atomic.
 */
#include "tarvik/engine/dmx_thread.h"

#include <gtest/gtest.h>

#include <QTest>

#include "common/network/artnet_manager.h"
#include "tarvik/model/settings/options_store.h"
#include "tests/common/support/no_usb_bus.h"

namespace {

struct Sink : DmxInputSink {
    void UniverseChanged(int universe) override { changed[universe]++; }
    void Buttons(const quint8[3], bool) override {}
    void Text(const QString &) override {}

    std::atomic<int> changed[4] = {};
};

struct Thread : testing::Test {
    Thread() {
        record->ports[0].mode = kPortOutput;
        record->ports[0].universe = 0;
        devices.InsertOpenDevice(record);
        levels[0][0] = 99;
    }
    // Stops the thread while the sink, the devices and the Art-Net manager that it uses still
    // exist.
    ~Thread() override { thread.Stop(); }

    /// Whether the thread comes to serve these, and no others.
    bool Serves(int dmxMode, bool interfaces, bool nodes) {
        options.dmxMode = dmxMode;
        thread.HandOver(levels, {1, 1, 0, 0}, options, false);
        // One attempt: empties the mailbox and the counter, lets some passes go by and looks at
        // what came in since. Without the emptying, output from the mode before would count for
        // this one. A change may need a while to take hold, so the attempt is repeated for up to
        // 20 seconds.
        const auto doesSo = [&] {
            CDeviceMailbox::Output output;
            while (record->mailbox.TakeOutput(output)) {
            }
            artNetFrames = 0;
            QTest::qWait(100);  // some passes
            const bool hasLevels = record->mailbox.TakeOutput(output) && output.levels[0] == 99;
            return hasLevels == interfaces && (artNetFrames > 0) == nodes;
        };
        return QTest::qWaitFor(doesSo, 20000);
    }

    // The order matters: the thread is declared last, after the objects it refers to, and the bus
    // before the device manager that is given it.
    NoBus bus;
    CDeviceManager devices{DeviceManagerOptions::ForDesk(), TestDeviceKeys(), bus, nullptr};
    DeviceRef record = std::make_shared<CDeviceRecord>(kUsbDevice);
    COptionsStore options{QString()};
    Layer levels = Layer(4);
    Sink sink;
    CArtNetManager artNet{4, [] { return ArtNetInputInfo(); }};
    std::atomic<int> artNetFrames{0};
    CDmxThread thread{devices, 4, sink};
};

}  // namespace

TEST_F(Thread, ServesInterfacesUntilANodeIsFoundThenFollowsTheOutputMode) {
    thread.SetArtNetManager(&artNet);
    thread.SetArtNet([this](const UniverseBank &, int, const DmxPassSettings &) { artNetFrames++; });
    thread.StartOutput();
    thread.start();

    EXPECT_TRUE(Serves(CAppSettings::ArtNet, true, false));
    thread.OnArtNodeDetected();  // none is listed yet
    EXPECT_TRUE(Serves(CAppSettings::ArtNet, true, false));

    // A node has to be both listed and announced. The call above, with an empty list, left the
    // interfaces in use even in Art-Net mode.
    artNet.AddNode(CArtNetNode(0, QHostAddress("127.0.0.1"), "Node", "Node", true));
    thread.OnArtNodeDetected();
    EXPECT_TRUE(Serves(CAppSettings::ArtNet, false, true));
    EXPECT_TRUE(Serves(CAppSettings::Interfaces, true, false));
    EXPECT_TRUE(Serves(CAppSettings::InterfacesAndArtNet, true, true));

    // Once Art-Net is lost, the same mode falls back to the interfaces, though the node was listed
    // before.
    thread.OnArtNetLost();
    EXPECT_TRUE(Serves(CAppSettings::ArtNet, true, false));
}

TEST_F(Thread, ArtNetInputReachesItsUniverseAndIsReportedOnce) {
    options.artNetIn.enabled = true;
    options.artNetIn.subNet = 2;
    options.artNetIn.portCount = 6;
    options.artNetIn.portUniverse[5] = 3;
    options.artNetIn.portUniverse[6] = 2;
    thread.SetArtNetManager(&artNet);
    thread.HandOver(levels, {}, options, false);

    // Sent before the thread runs, so both messages wait for its first pass and are reported as
    // one change. Ports count from 0: with a count of 6, port 5 is the last one and leads to
    // universe 3.
    emit artNet.artDmx(2, 5, 512);
    emit artNet.artDmx(2, 5, 512);
    emit artNet.artDmx(1, 5, 512);   // another sub-net
    emit artNet.artDmx(2, 99, 512);  // no such port
    emit artNet.artDmx(2, 6, 512);   // beyond the count
    thread.start();
    EXPECT_TRUE(QTest::qWaitFor([this] { return sink.changed[3] == 1; }));
    // Gives a second report the time to turn up, which a check made at once would miss.
    QTest::qWait(60);
    EXPECT_EQ(sink.changed[3], 1);
    EXPECT_EQ(sink.changed[2], 0);

    RecordPlan plan;
    plan.ranges = {{3, 0, 511}};
    thread.Recorder().Start(plan);
    emit artNet.artDmx(2, 5, 512);
    QTest::qWait(60);
    EXPECT_EQ(sink.changed[3], 1) << "what is recorded fires no triggers";
}
