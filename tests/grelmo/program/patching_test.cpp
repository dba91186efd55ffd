/*
 * Patches matrices in the running program's dialog and checks which channels then shine on
 * Art-Net. The fixture starts the program before each test. A test lays out a new project, saves
 * it and has the file read back twice: by the test, for the places of the pixels, and by the
 * program, with a red scene added. Channels are counted from 1 in what is expected, but from 0 in
 * packets and steps.
 */
#include <csignal>

#include "common/profiles/channel_types.h"
#include "grelmo/effects/steps/step_effect.h"
#include "grelmo/patch/patch_result.h"
#include "tests/grelmo/program/mapper_program.h"

namespace {

using Numbers = std::vector<int>;

// With this button a grid of 3 by 2 runs 0,0 1,0 2,0 and then back 2,1 1,1 0,1, as the first test
// checks.
constexpr char kSnakeWay[] = "OLButtonsWnd/H5";

/// Counted from 1.
Numbers LitChannels(const QByteArray &packet) {
    Numbers channels;
    for (int channel = 0; channel < kUniverseChannels; ++channel) {
        // Any level but 0 counts as lit. Channel 1 is the byte at levelsAt, which is 18 for
        // Art-Net.
        if (packet[kArtNet.levelsAt + channel] != '\0') {
            channels.push_back(channel + 1);
        }
    }
    return channels;
}

// The lists must be equal, so one more lit channel anywhere in the universe fails it as a missing
// one does. An empty list waits for a dark packet.
bool Shines(const Numbers &channels) {
    return Arrives(kArtNet, [&](const QByteArray &packet) { return LitChannels(packet) == channels; });
}

struct PatchingProgram : MapperProgram {
    void SetUp() override {
        Configure([this](COptionsStore &options) {
            options.wizard = {false, false};
            options.localAddresses.artNet = mapper.Address();
            options.dmx.artNetOut.allUniverses = true;
        });
        mapper.Start();
    }

    void NewProject() {
        ASSERT_NE(mapper.WaitForWindow("^Grelmo - "), 0u);
        mapper.Display().Key("ctrl+n");
        ASSERT_TRUE(Until([this] { return IsShown("^New$"); },
                          [this] {
                              if (mapper.IsFound("CMessageBox/Yes")) {  // something plays
                                  mapper.Press("CMessageBox/Yes");
                              }
                          }));
        ASSERT_NE(mapper.WaitForWindow("^New$"), 0u);
        mapper.Display().Key("Return");
        ASSERT_NE(mapper.WaitForWindow("^Patch$"), 0u);
    }

    /// Columns, rows and stages, with tabs between them.
    void EnterSize(const QString &size) { mapper.Enter("CDmxPatchDlg/columns/QSpinBox", size); }

    /// Saves the project, and reads from the file where its pixels lie, in the order of their matrices and channels.
    /// The program then opens it again with a red scene playing.
    std::vector<QPoint> SaveAndReopenInRed(const QString &name) {
        const QString file = mapper.Home() + '/' + name + ".ol4";
        EXPECT_TRUE(Until([this] { return !IsShown("^Patch$"); }));
        mapper.WaitForWindow("^Grelmo - ");
        mapper.Display().Key("ctrl+s");
        EXPECT_TRUE(mapper.EnterFile("^Save as", file));
        EXPECT_TRUE(Until([&file] { return QFile::exists(file); }));

        std::vector<QPoint> pixels;
        // Writes a second file, Red.ol4, and leaves the program's own as it was saved. The scene
        // is added only after the pixels were read.
        WriteProject("Red.ol4", [&](CTestProject &saved) {
            EXPECT_TRUE(saved.project.files.Open(file).ok);
            for (const auto &matrix : saved.project.Layout().matrices) {
                for (const PatchEntry &entry : matrix->patch) {
                    pixels.emplace_back(int(entry.x), int(entry.y));
                }
            }
            saved.project.playback.PlayScene(saved.AddScene("Red", Qt::red));
        });
        EXPECT_EQ(mapper.StartAgain({"Red.ol4"}), 0);
        return pixels;
    }
};

}  // namespace

TEST_F(PatchingProgram, ASnakeIsTestedPixelByPixelAndComesBackFromItsFile) {
    NewProject();
    EnterSize("3\t2");
    Press({kSnakeWay, "CTestPlayBar/Play"});
    // Six pixels of three channels begin at 1, 4, 7, 10, 13 and 16. Play is pressed once, and each
    // turn of the loop waits for the test to reach the next pixel.
    for (int channel = 1; channel <= 16; channel += 3) {
        EXPECT_TRUE(Shines({channel, channel + 1, channel + 2})) << channel;
    }
    mapper.Press("CDmxPatchDlg/Ok");
    EXPECT_TRUE(Shines({}));
    EXPECT_EQ(SaveAndReopenInRed("Snake"), std::vector<QPoint>({{0, 0}, {1, 0}, {2, 0}, {2, 1}, {1, 1}, {0, 1}}));
    // Red lights only the first of each pixel's three channels.
    EXPECT_TRUE(Shines({1, 4, 7, 10, 13, 16}));
    EXPECT_EQ(mapper.Close(), 0);
}

TEST_F(PatchingProgram, AShapeWithAHoleABentStripAndACubeShowAScene) {
    NewProject();
    mapper.Press("CDmxPatchDlg/Custom");
    EnterSize("3\t3");
    // The middle is the fifth of nine pixels on the snake's way, so it begins at 4 * 3 + 1 = 13.
    // The others keep their channels when it is deleted, and 13 is simply missing from what
    // shines.
    Press({"CDmxPatchDlg/Apply", kSnakeWay, "CCustomView/13"});  // the channel of the one in the middle
    mapper.Display().Key("Delete");
    mapper.Press("CDmxPatchDlg/Ok");
    EXPECT_EQ(SaveAndReopenInRed("Ring").size(), 8u);
    EXPECT_TRUE(Shines({1, 4, 7, 10, 16, 19, 22, 25}));

    NewProject();
    Press({"CDmxPatchDlg/Strips", "CStripPatchWnd/Add a new strip with the given number of pixels"});
    for (const QPoint &point : {QPoint(110, 110), QPoint(230, 110), QPoint(230, 260)}) {
        mapper.PressAt("CStripMatrixView", point);
    }
    // Adds no point of its own: the strip's last pixel is expected at the third point above.
    mapper.PressAt("CStripMatrixView", {400, 400}, kRight);
    mapper.Press("CDmxPatchDlg/Ok");
    mapper.WaitForWindow("^Warning");
    mapper.Display().Key("alt+y");
    const std::vector<QPoint> strip = SaveAndReopenInRed("Strip");
    ASSERT_EQ(strip.size(), 10u);
    // Ten units of the view make one of the patch, counted from the first point: the corner lies
    // at (230 - 110) / 10 = 12 and the end at (260 - 110) / 10 = 15.
    EXPECT_EQ(std::vector({strip[0], strip[4], strip[9]}), std::vector<QPoint>({{0, 0}, {12, 0}, {12, 15}}));
    EXPECT_TRUE(Shines({1, 4, 7, 10, 13, 16, 19, 22, 25, 28}));

    NewProject();
    EnterSize("2\t2\t2");
    mapper.Press("CDmxPatchDlg/Ok");
    EXPECT_EQ(SaveAndReopenInRed("Cube").size(), 8u);
    EXPECT_TRUE(Shines({1, 4, 7, 10, 13, 16, 19, 22}));
    EXPECT_EQ(mapper.Close(), 0);
}

TEST_F(PatchingProgram, TheStepsOfASceneGoWithItsHeadsToAnotherAddress) {
    WriteProject("Heads.ol4", [](CTestProject &made) {
        using namespace ChannelType;
        const PixelProfile head = MakeProfile({{Red}, {Green}, {Blue}, {Dimmer}, {Pan}, {Tilt}});
        InstallMatrices(made.project, MakeGridLayout({2, 1, 1, 0, 0, 511, 6}, head, false), 0);
        auto steps = std::make_unique<CStepEffect>();
        CEffectStep &step = *steps->NewStep(0, nullptr);
        // A head has six channels, so these are dimmer and pan of the first head, 3 and 4, and of
        // the second, 6 + 3 and 6 + 4. Counted from 1 they shine as 4, 5, 10 and 11.
        for (const int channel : {3, 4, 9, 10}) {
            step.SetLevel(0, channel, 200);
        }
        const int scene = made.AddScene("Heads", Qt::black);
        made.Scene(scene).layers.front() = std::move(steps);
        made.project.playback.PlayScene(scene);
    });
    ASSERT_NE(mapper.WaitForWindow("^Grelmo - "), 0u);
    EXPECT_EQ(mapper.StartAgain({"Heads.ol4"}), 0);
    EXPECT_TRUE(Shines({4, 5, 10, 11}));
    const QRect view = mapper.Find("CMatrixView");
    // Find gives the place on the screen, while PressAt counts from the control's own corner.
    mapper.PressAt("CMatrixView", view.center() - view.topLeft(), kRight);
    mapper.Press("QMenu/Edit");
    mapper.Enter("start/address/QLineEdit", "101\t");
    mapper.Press("CDmxPatchDlg/Ok");
    // The start moved from 1 to 101, so each lit channel moves by 100. Steps that stayed at their
    // old channels would still shine at 4, 5, 10 and 11.
    EXPECT_TRUE(Shines({104, 105, 110, 111}));

    // Also when an end takes over what the dialog shows, and is called off.
    mapper.PressAt("CMatrixView", view.center() - view.topLeft(), kRight);
    mapper.Press("QMenu/Edit");
    mapper.Enter("start/address/QLineEdit", "201\t");
    mapper.Press("start/address/QLineEdit");  // the keys have arrived
    // Asks the program to end while the dialog is open. Ok is never pressed this time, yet the new
    // address has to hold after the end is called off.
    mapper.Signal(SIGTERM);
    mapper.Press("CMessageBox/Cancel");
    EXPECT_TRUE(Shines({204, 205, 210, 211}));
    EXPECT_EQ(mapper.Close(), 0);
}
