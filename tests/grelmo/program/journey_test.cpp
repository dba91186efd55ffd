#include <gtest/gtest.h>
#include <netinet/in.h>
#include <unistd.h>

#include "tests/grelmo/program/mapper_program.h"
#include "tests/harness/network.h"
#include "tests/standin/interface_rack.h"

namespace {

constexpr char kColorControl[] = "CCustomColorButton", kDimmer[] = "CVSliderWnd/CVerticalSlider";
constexpr QPoint kLowerLeft(5, -5);  // in the panel of the scenes, or below the wheel of a colour control

// Two red pixels. The length is given because the literal contains zero bytes, at which it would
// else end.
const QByteArray kRed("\xFF\0\0\xFF\0\0", 6);

// As the packets are laid out: 38 bytes up to the framing layer, then 2 + 4 bytes and a name of 64
// give 108.
constexpr int kPriorityAt = 108;

bool ArtNetIsRed(int timeoutMs = 30000) {
    return Arrives(
        kArtNet, [](const QByteArray &packet) { return packet.mid(kArtNet.levelsAt).startsWith(kRed); }, timeoutMs);
}

bool SacnIsRed(int priority) {
    return Arrives(kSacn, [priority](const QByteArray &packet) {
        // Colour and priority must be right in the same packet. Without the cast, 150 would read
        // as -106 where char is signed.
        return packet.mid(kSacn.levelsAt).startsWith(kRed) && quint8(packet[kPriorityAt]) == priority;
    });
}

void AddColorPickerAndSwitchRedOn(CProgramUnderTest &mapper) {
    mapper.WaitForWindow("^Grelmo - ");
    mapper.PressAt("CScenesWnd", kLowerLeft, kRight);
    mapper.Press("QMenu/Add Color Picker");
    // The drag ends half a width beyond the right edge, so the colour stops at the rim of the
    // wheel, where red is pure.
    mapper.Display().Drag(mapper.PointIn(kColorControl, 0.4, 0.5), mapper.PointIn(kColorControl, 1.5, 0.5));
    mapper.PressAt(kColorControl, kLowerLeft);
}

/// Nothing else on the screen has so much pure red.
bool ViewIsRed(CProgramUnderTest &mapper) {
    constexpr int kLeastPixels = 20000;
    // This format has four bytes a pixel, so its rows have no padding and can be counted as one
    // array. Its alpha is 255, as in `qRgb`.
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
    mapper.Press("CWizardStartWnd/Ethernet");
    GoThroughWizard();
    ChooseNetworkCard("^ArtNet");
    AddColorPickerAndSwitchRedOn(mapper);
    ASSERT_TRUE(Until(isPortARed));
    EXPECT_TRUE(Until([this] { return ViewIsRed(mapper); }));
    mapper.Display().Key("ctrl+s");
    ASSERT_NE(mapper.WaitForWindow("^Save"), 0u);
    mapper.Display().Type("Evening");
    mapper.Display().Key("Return");
    // The restart below depends on this file, so it has to exist before the test goes on.
    ASSERT_TRUE(Until([this] { return QFile::exists(mapper.Folder() + "/Projects/Evening.ol4"); }));

    Press({"tools/Options", "COptionsDlg/QListWidget/Art-Net", "Broadcast ArtNet packets"});
    ASSERT_TRUE(ArtNetIsRed());
    Press({"COptionsDlg/QListWidget/sACN", "CsACNPage/Priority :"});
    mapper.Display().Type("150");
    mapper.Display().Key("Return");
    mapper.Press("CsACNPage/OFF");
    ChooseNetworkCard("^sACN");
    ASSERT_TRUE(SacnIsRed(150));
    mapper.WaitForWindow("^Options");
    mapper.Display().Key("Escape");
    ASSERT_TRUE(Until([this] { return !IsShown("^Options"); }));

    const QString window = QString::number(mapper.WaitForWindow("^Grelmo - "));
    mapper.Press("tools/Dimmer");
    mapper.Display().Click(mapper.PointIn(kDimmer, 0.5, 0.5));
    EXPECT_TRUE(Arrives(kArtNet, [](const QByteArray &packet) {
        // Half of 255 is about 127; the click may miss by some pixels, hence the 5. Green must
        // stay dark.
        return std::abs(quint8(packet[kArtNet.levelsAt]) - 127) <= 5 && packet[kArtNet.levelsAt + 1] == '\0';
    }));
    // Back to full at the top of the slider, else no later check would find pure red.
    mapper.Display().Click(mapper.PointIn(kDimmer, 0.5, 0));
    mapper.Display().Key("Escape");
    mapper.Press("CDockScenesWnd/Detach");
    ASSERT_NE(mapper.WaitForWindow("^Effects"), 0u);
    mapper.Display().Tool({"windowminimize", "--sync", window});
    EXPECT_TRUE(ArtNetIsRed()) << "while minimised";
    mapper.Display().Tool({"windowactivate", "--sync", window});
    ASSERT_EQ(mapper.Close(), 0);
    // A short wait is enough here, as silence is what is expected.
    EXPECT_FALSE(ArtNetIsRed(200));

    // The rack still holds the red of the first run; uncleared, it would pass for that of the
    // second.
    rack.With(0, [](CWiredInterface &it) { return it.outputs = {}; });
    mapper.Start();
    GoThroughWizard();
    EXPECT_TRUE(ArtNetIsRed());
    EXPECT_TRUE(SacnIsRed(150));
    EXPECT_TRUE(Until(isPortARed));
    EXPECT_TRUE(Until([this] { return ViewIsRed(mapper); }));
    EXPECT_TRUE(Until([this] {
        const QColor shown = mapper.Display().Picture().pixelColor(mapper.PointIn(kColorControl, 0.15, 0.5));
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
        // Opened on the program's computer but held by the test. Close-on-exec keeps the program
        // from inheriting it; else the port would stay taken after the `close` below.
        taken = socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0);
        const sockaddr_in any{AF_INET, htons(kArtNet.port), {}, {}};
        ASSERT_EQ(bind(taken, reinterpret_cast<const sockaddr *>(&any), sizeof any), 0);
    });
    mapper.Start();
    ChooseNetworkCard("^ArtNet");
    Press({"tools/Art-Net", "COptionsDlg/Add virtual node"});
    EXPECT_NE(mapper.WaitForWindow("^Add virtual node"), 0u) << "the icon opens the page of Art-Net";
    ASSERT_EQ(mapper.Close(), 0);

    close(taken);
    mapper.Start();
    ASSERT_NE(mapper.WaitForWindow("^Grelmo - project1"), 0u);
    // This second process hands its file to the running one and ends with 0; the first then plays
    // it.
    EXPECT_EQ(mapper.StartAgain({"Evening.ol4"}), 0);
    EXPECT_TRUE(ArtNetIsRed()) << "the second start has opened its file in the first";
    EXPECT_EQ(mapper.Close(), 0);
}
