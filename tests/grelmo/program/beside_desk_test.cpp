#include <QFile>
#include <algorithm>
#include <set>

#include "tests/grelmo/program/mapper_program.h"
#include "tests/harness/network.h"
#include "tests/harness/wire.h"
#include "tests/standin/interface_rack.h"
#include "tests/tarvik/program/remote.h"

namespace {

constexpr int kRed = 255, kDark = 0;

/// Mapper and desk on one computer, both with Art-Net and a server for remotes. The mapper plays red, the desk nothing.
struct MapperBesideDesk : MapperProgram {
    MapperBesideDesk() {
        desk.MoveToComputerOf(mapper);
        ConfigureDesk("Wizard=0|0|0|0\nDmxMode=1\nIpConfig=|%1|127.0.0.1|%1\nStartSpServer=1\n");
        WriteRedProject("Red.ol4");
        Configure([this](COptionsStore &options) {
            options.wizard = {false, false};
            options.localAddresses = {{}, mapper.Address(), mapper.Address(), mapper.Address()};
            options.dmx.artNet = options.remoteServer.startsWithProgram = true;
        });
    }

    void ConfigureDesk(const QString &lines) {
        QFile settings(desk.Folder() + "/Tarvik.ini");
        EXPECT_TRUE(settings.open(QFile::WriteOnly));
        settings.write(lines.arg(desk.Address()).toUtf8());
    }

    /// Whether the node gets frames with all of these levels from now on.
    bool Gets(std::initializer_list<int> levels) {
        const size_t before = node.Recorded().size();
        return Until([&] {
            const auto frames = node.Recorded();
            return std::all_of(levels.begin(), levels.end(), [&](int level) {
                return std::any_of(frames.begin() + long(before), frames.end(),
                                   [level](const CWire::Frame &frame) { return frame.Level(0) == level; });
            });
        });
    }
    static void RefreshNodes(CProgramUnderTest &program, std::initializer_list<const char *> way) {
        for (const char *control : way) {
            program.Press(control);
        }
        program.Press("COptionsDlg/Refresh Art-Net Nodes");
        program.Press("COptionsDlg/Ok");
    }

    CProgramUnderTest desk{"Tarvik"};
    CWire node;  // it answers the address that has asked, so only one program hears it
};

}  // namespace

TEST_F(MapperBesideDesk, SharesTheNodesAndLeavesTheDeskItsRemotes) {
    node.Record();
    desk.Start();
    ASSERT_NE(desk.WaitForWindow("^Tarvik - "), 0u) << desk.Output().toStdString();
    EXPECT_TRUE(Gets({kDark}));
    mapper.Start({"Red.ol4"});
    ASSERT_NE(mapper.WaitForWindow("^Grelmo - Red"), 0u) << mapper.Output().toStdString();
    EXPECT_TRUE(Gets({kRed, kDark}));
    ASSERT_NE(mapper.WaitForWindow("^Warning"), 0u) << "the desk has the port";
    mapper.Press("QMessageBox/OK");
    CRemote remote(mapper.Address());
    remote.Say(R"({"typ":25})");
    EXPECT_TRUE(remote.Hears("10002")) << "the desk's number";

    RefreshNodes(desk, {"QMenuBar/Options", "QMenu/Options", "COptionsDlg/QListWidget/Art-Net"});
    EXPECT_TRUE(Gets({kRed, kDark}));
    RefreshNodes(mapper, {"tools/Options", "COptionsDlg/QListWidget/Art-Net"});
    EXPECT_TRUE(Gets({kRed, kDark}));
    EXPECT_EQ(desk.Close(), 0);
    RefreshNodes(mapper, {"tools/Options", "COptionsDlg/QListWidget/Art-Net"});
    EXPECT_TRUE(Gets({kRed}));
    EXPECT_EQ(mapper.Close(), 0);
}

/// Who comes second goes through his wizard, which lists the interface.
TEST_F(MapperBesideDesk, LeavesAnInterfaceToWhoeverHasIt) {
    CInterfaceRack rack("10.0.0.255");
    rack.Add(TestNetwork::kTestAddress);
    ConfigureDesk("Wizard=0|0|0|1\nDmxMode=0\nIpConfig=%1|%1|127.0.0.1|%1\n");
    Configure([this](COptionsStore &options) {
        options.wizard.showDevicesPage = options.wizard.useEthernet = true;
        options.localAddresses.devices = mapper.Address();
        options.dmx.artNet = options.remoteServer.startsWithProgram = false;
    });
    /// The levels that it gets from now on.
    const auto levels = [&rack] {
        rack.With(0, [](CWiredInterface &interface) { interface.frames.clear(); });
        QTest::qWait(3000);
        std::set<int> levels;
        for (const CWiredInterface::Frame &frame : rack.With(0, [](CWiredInterface &it) { return it.frames; })) {
            levels.insert(quint8(frame.levels[0]));
        }
        return levels;
    };
    const auto hasDesk = [&rack] { return rack.With(0, [](CWiredInterface &interface) { return interface.hasDesk; }); };
    desk.Start();
    ASSERT_TRUE(Until(hasDesk)) << desk.Output().toStdString();
    mapper.Start({"Red.ol4"});
    GoThroughWizard();
    EXPECT_EQ(levels(), std::set<int>{kDark});
    EXPECT_TRUE(hasDesk());
    EXPECT_EQ(mapper.Close(), 0);
    EXPECT_EQ(desk.Close(), 0);

    mapper.Start({"Red.ol4"});
    GoThroughWizard();
    EXPECT_TRUE(Until([&rack] {
        return rack.With(
            0, [](CWiredInterface &it) { return !it.frames.empty() && quint8(it.frames.back().levels[0]) == kRed; });
    })) << "its project plays";
    EXPECT_EQ(levels(), std::set<int>{kRed});
    desk.Start();
    ASSERT_NE(desk.WaitForWindow("^Tarvik - "), 0u) << desk.Output().toStdString();
    EXPECT_EQ(levels(), std::set<int>{kRed});
    EXPECT_EQ(desk.Close(), 0);
    EXPECT_EQ(levels(), std::set<int>{kRed}) << "no goodbye";
    EXPECT_EQ(mapper.Close(), 0);
}
