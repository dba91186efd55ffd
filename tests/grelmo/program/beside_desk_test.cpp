#include <QFile>
#include <algorithm>

#include "tests/grelmo/program/mapper_program.h"
#include "tests/harness/wire.h"
#include "tests/tarvik/program/remote.h"

namespace {

constexpr int kRed = 255, kDark = 0;

/// Mapper and desk on one computer, both with Art-Net and a server for remotes. The mapper plays red, the desk nothing.
struct MapperBesideDesk : MapperProgram {
    MapperBesideDesk() {
        desk.MoveToComputerOf(mapper);
        QFile settings(desk.Folder() + "/Tarvik.ini");
        EXPECT_TRUE(settings.open(QFile::WriteOnly));
        settings.write(QStringLiteral("Wizard=0|0|0|0\nDmxMode=1\nIpConfig=|%1|127.0.0.1|%1\nStartSpServer=1\n")
                           .arg(desk.Address())
                           .toUtf8());
        settings.close();
        WriteRedProject("Red.ol4");
        Configure([this](COptionsStore &options) {
            options.wizard = {false, false};
            options.localAddresses = {{}, mapper.Address(), mapper.Address(), mapper.Address()};
            options.dmx.artNet = options.remoteServer.startsWithProgram = true;
        });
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
