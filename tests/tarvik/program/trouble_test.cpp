/*
 * Starts the desk program while something it needs is damaged, taken or gone, and checks that a
 * box tells the user and the desk goes on. The tests prepare the trouble, start the desk, leave
 * the boxes in the order in which they come up and expect Close to return 0. Where light is
 * checked, the proof is what the interface rack receives, not what the window shows.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <QDir>
#include <QFile>

#include "tests/harness/network.h"
#include "tests/harness/wire.h"
#include "tests/standin/interface_rack.h"
#include "tests/tarvik/program/desk_program.h"

namespace {

constexpr quint16 kArtNetPort = 6454, kRemotePort = 8093;

/// A desk whose show lights a lamp on an interface.
struct TroubledProgram : testing::Test {
    TroubledProgram() {
        rack.Add(TestNetwork::kTestAddress);
        desk.WriteFadingShow("Evening.ol3");
        desk.Configure([this](COptionsStore &options) {
            options.wizard.useEthernet = true;
            options.localAddresses.devices = desk.Address();
        });
    }

    /// Waits for a box, leaves it and expects no second one like it.
    void LeaveBox(const QString &title) {
        desk.CloseDialog(title, "Escape");
        // Half a second gives a repeated box time to come up; checked at once, its absence would
        // prove nothing.
        QThread::msleep(500);
        EXPECT_FALSE(desk.Display().IsShown(title)) << title.toStdString();
    }
    void ExpectThatItPlays() {
        desk.WaitForWindow("^Tarvik - ");
        desk.Press("CPageWnd/Red");
        EXPECT_TRUE(Until([this] {
            // An output that has received nothing is empty and doesn't start with the byte, so
            // Until simply goes on asking.
            return rack.With(
                0, [](const CWiredInterface &it) { return it.outputs[0].startsWith(char(CDeskProgram::kRed)); });
        }));
    }

    CDeskProgram desk;
    CInterfaceRack rack{"10.0.0.255"};
};

}  // namespace

TEST_F(TroubledProgram, ADamagedShowIsToldAndTheDeskStarts) {
    QFile file(desk.Home() + "/Broken.ol3");
    ASSERT_TRUE(file.open(QFile::WriteOnly));
    // 78 9C opens a zlib stream, but plain words follow instead of compressed data.
    file.write("\x78\x9c This was a show once.");
    file.close();
    desk.Start({"Broken.ol3"});
    LeaveBox("^Error");
    EXPECT_NE(desk.WaitForWindow("^Tarvik - project1"), 0u);
    EXPECT_EQ(desk.Close(), 0);
}

TEST_F(TroubledProgram, TakenPortsAndMissingNetworksLeaveTheInterfacesPlaying) {
    const auto connectAll = [this](const QString &address) {
        desk.Configure([&address](COptionsStore &options) {
            options.dmxMode = CAppSettings::InterfacesAndArtNet;
            options.startSpServer = true;
            options.localAddresses.artNet = options.localAddresses.remoteServer = address;
        });
    };
    std::vector<int> taken;
    // The descriptors stay open until the desk has closed, so both ports are occupied for the
    // whole first run.
    desk.OnItsComputer([&taken] { taken = {TakePort(kArtNetPort), TakePort(kRemotePort)}; });
    connectAll(desk.Address());
    desk.Start({"Evening.ol3"});
    LeaveBox("^ArtNet");
    LeaveBox("^Start Smartphones server");
    ExpectThatItPlays();
    EXPECT_EQ(desk.Close(), 0);
    // Freed here, so that the second run meets only the strange address.
    for (const int descriptor : taken) {
        close(descriptor);
    }

    // The address of another evening: the card that is there stands for it, and nobody is asked.
    connectAll(QStringLiteral("203.0.113.7"));
    desk.StartDesk({"Evening.ol3"}, "Evening");
    ExpectThatItPlays();
    EXPECT_EQ(desk.Close(), 0);
}

TEST_F(TroubledProgram, FoldersThatAreGoneAreToldAndTheShowPlaysOn) {
    QDir(desk.Home()).mkdir("Stick");
    ASSERT_TRUE(QFile::rename(desk.Home() + "/Evening.ol3", desk.Home() + "/Stick/Evening.ol3"));
    desk.StartDesk({"Stick/Evening.ol3"}, "Evening");
    // The show is open by now; renaming takes its folder away before ctrl+s wants to write there.
    ASSERT_TRUE(QFile::rename(desk.Home() + "/Stick", desk.Home() + "/Pulled"));
    desk.Display().Key("ctrl+s");
    LeaveBox("^Error");
    ExpectThatItPlays();

    ASSERT_TRUE(QFile::rename(desk.Folder(), desk.Folder() + "-pulled"));
    desk.Display().Key("alt+F4");
    desk.Press("QMessageBox/Yes");  // it plays
    desk.Press("QMessageBox/No");   // the show isn't saved
    LeaveBox("^Error");             // nor are the settings
    EXPECT_EQ(desk.Close(), 0);
}
