#include <gtest/gtest.h>
#include <netinet/in.h>
#include <unistd.h>

#include "tests/grelmo/program/mapper_program.h"
#include "tests/harness/network.h"
#include "tests/standin/interface_rack.h"

namespace {

// On the screen.
constexpr QPoint kEthernetOfWizard(711, 604);
constexpr QPoint kOptionsTool(227, 60), kDimmerTool(267, 60), kDimmerAtFull(267, 95), kDimmerAtHalf(267, 282);
constexpr QPoint kArtNetIcon(1857, 60);
constexpr QPoint kBesideScenes(70, 260), kOnlyMenuEntry(110, 278), kFloatScenes(550, 103);
// The colour control beside "Blackout".
constexpr QPoint kEdgeOfControl(160, 350), kCentreOfWheel(264, 248), kRightOfWheel(520, 248);
// In the options dialog.
constexpr QPoint kArtNetPage(47, 225), kBroadcast(335, 438), kAddNode(180, 97);
constexpr QPoint kSacnPage(47, 287), kSacnSwitch(774, 99), kPriority(611, 183);

const QByteArray kRed("\xFF\0\0\xFF\0\0", 6);

constexpr int kPriorityAt = 108;

bool ArtNetIsRed(int timeoutMs = 30000) {
    return Arrives(
        kArtNet, [](const QByteArray &packet) { return packet.mid(kArtNet.levelsAt).startsWith(kRed); }, timeoutMs);
}

bool SacnIsRed(int priority) {
    return Arrives(kSacn, [priority](const QByteArray &packet) {
        return packet.mid(kSacn.levelsAt).startsWith(kRed) && quint8(packet[kPriorityAt]) == priority;
    });
}

void AddColorPickerAndSwitchRedOn(CProgramUnderTest &mapper) {
    CDisplay &screen = mapper.Display();
    mapper.WaitForWindow("^Grelmo - ");
    const auto clickAndSee = [&](QPoint place, MouseButton button, QPoint changing) {
        const QRgb before = screen.Picture().pixel(changing);
        screen.Click(place, button);
        return Until([&] { return screen.Picture().pixel(changing) != before; });
    };
    ASSERT_TRUE(clickAndSee(kBesideScenes, kRight, kOnlyMenuEntry));
    ASSERT_TRUE(clickAndSee(kOnlyMenuEntry, kLeft, kEdgeOfControl));
    screen.Drag(kCentreOfWheel, kRightOfWheel);
    ASSERT_TRUE(clickAndSee(kEdgeOfControl, kLeft, kEdgeOfControl));
}

/// Nothing else on the screen has so much pure red.
bool ViewIsRed(CProgramUnderTest &mapper) {
    constexpr int kLeastPixels = 20000;
    const QImage screen = mapper.Display().Picture().convertToFormat(QImage::Format_RGB32);
    const auto *pixels = reinterpret_cast<const QRgb *>(screen.constBits());
    return std::count(pixels, pixels + screen.width() * screen.height(), qRgb(255, 0, 0)) > kLeastPixels;
}

}  // namespace

TEST_F(MapperProgram, FromAFirstStartRedReachesArtNetSacnAndTheInterfaceAndAgainAfterTheNext) {
    CInterfaceRack rack("10.0.0.255");
    rack.Add(TestNetwork::kTestAddress);
    const auto isPortARed = [&rack] {
        return rack.With(0, [](const CWiredInterface &it) { return it.outputs[0].startsWith(kRed); });
    };

    mapper.Start();
    ASSERT_NE(mapper.WaitForWindow("^Grelmo$"), 0u);
    mapper.Display().Click(kEthernetOfWizard);
    GoThroughWizard();
    ChooseNetworkCard("^ArtNet");
    AddColorPickerAndSwitchRedOn(mapper);
    ASSERT_TRUE(Until(isPortARed));
    EXPECT_TRUE(Until([this] { return ViewIsRed(mapper); }));
    mapper.Display().Key("ctrl+s");
    ASSERT_NE(mapper.WaitForWindow("^Save"), 0u);
    mapper.Display().Type("Evening");
    mapper.Display().Key("Return");
    ASSERT_TRUE(Until([this] { return QFile::exists(mapper.Folder() + "/Projects/Evening.ol4"); }));

    mapper.Display().Click(kOptionsTool);
    ASSERT_NE(dialog = mapper.WaitForWindow("^Options"), 0u);
    ClickInDialog(kArtNetPage);
    ClickInDialog(kBroadcast);
    ASSERT_TRUE(ArtNetIsRed());
    ClickInDialog(kSacnPage);
    ClickInDialog(kPriority);  // or the wheel would leave it alone
    mapper.Display().Key("Escape");
    ClickInDialog(kPriority, kWheelDown, 50);
    ClickInDialog(kSacnSwitch);
    ChooseNetworkCard("^sACN");
    ASSERT_TRUE(SacnIsRed(150));
    mapper.WaitForWindow("^Options");
    mapper.Display().Key("Escape");
    ASSERT_TRUE(Until([this] { return !IsShown("^Options"); }));

    const QString window = QString::number(mapper.WaitForWindow("^Grelmo - "));
    mapper.Display().Click(kDimmerTool);
    mapper.Display().Click(kDimmerAtHalf);
    EXPECT_TRUE(Arrives(kArtNet, [](const QByteArray &packet) {
        return std::abs(quint8(packet[kArtNet.levelsAt]) - 127) <= 5 && packet[kArtNet.levelsAt + 1] == '\0';
    }));
    mapper.Display().Click(kDimmerAtFull);
    mapper.Display().Key("Escape");
    mapper.Display().Click(kFloatScenes);
    ASSERT_NE(mapper.WaitForWindow("^Effects"), 0u);
    mapper.Display().Tool({"windowminimize", "--sync", window});
    EXPECT_TRUE(ArtNetIsRed()) << "while minimised";
    mapper.Display().Tool({"windowactivate", "--sync", window});
    ASSERT_EQ(mapper.Close(), 0);
    EXPECT_FALSE(ArtNetIsRed(200));

    rack.With(0, [](CWiredInterface &it) { return it.outputs = {}; });
    mapper.Start();
    GoThroughWizard();
    EXPECT_TRUE(ArtNetIsRed());
    EXPECT_TRUE(SacnIsRed(150));
    EXPECT_TRUE(Until(isPortARed));
    EXPECT_TRUE(Until([this] { return ViewIsRed(mapper); }));
    EXPECT_TRUE(Until([this] {
        const QColor shown = mapper.Display().Picture().pixelColor(kCentreOfWheel - QPoint(80, 0));
        return shown.red() < shown.blue() / 2;
    })) << "the wheel shows its cyan side: the floating dock is in front";
    EXPECT_EQ(mapper.Close(), 0);
}

TEST_F(MapperProgram, ATakenPortShowsAsAnErrorAndIsTriedAgainAtTheNextStart) {
    WriteRedProject("Evening.ol4");
    Configure([this](COptionsStore &options) {
        options.wizard = {false, false};
        options.localAddresses.artNet = mapper.Address();
        options.dmx.artNetOut.allUniverses = true;
    });
    int taken = -1;
    mapper.OnItsComputer([&taken] {
        taken = socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0);
        const sockaddr_in any{AF_INET, htons(kArtNet.port), {}, {}};
        ASSERT_EQ(bind(taken, reinterpret_cast<const sockaddr *>(&any), sizeof any), 0);
    });
    mapper.Start();
    ChooseNetworkCard("^ArtNet");
    ASSERT_TRUE(Until([this] { return IsShown("^Options"); }, [this] { mapper.Display().Click(kArtNetIcon); }));
    dialog = mapper.WaitForWindow("^Options");
    ClickInDialog(kAddNode);
    EXPECT_NE(mapper.WaitForWindow("^Add virtual node"), 0u) << "the icon opens the page of Art-Net";
    ASSERT_EQ(mapper.Close(), 0);

    close(taken);
    mapper.Start();
    ASSERT_NE(mapper.WaitForWindow("^Grelmo - project1"), 0u);
    EXPECT_EQ(mapper.StartAgain({"Evening.ol4"}), 0);
    EXPECT_TRUE(ArtNetIsRed()) << "the second start has opened its file in the first";
    EXPECT_EQ(mapper.Close(), 0);
}
