#include "tests/grelmo/program/mapper_program.h"

namespace {

using Numbers = std::vector<int>;

// In the patch dialog.
constexpr QPoint kColumns(149, 100), kRows(355, 100), kStages(562, 100), kApply(677, 100), kOk(1203, 856);
constexpr QPoint kCustomTab(107, 145), kStripsTab(172, 145), kSnakeWay(868, 373), kPlay(57, 795);
constexpr QPoint kAddStrip(57, 191), kCanvas(82, 226), kMiddleOfNine = kCanvas + QPoint(51, 51);

/// Counted from 1.
Numbers LitChannels(const QByteArray &packet) {
    Numbers channels;
    for (int channel = 0; channel < kUniverseChannels; ++channel) {
        if (packet[kArtNet.levelsAt + channel] != '\0') {
            channels.push_back(channel + 1);
        }
    }
    return channels;
}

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
        ASSERT_NE(mapper.WaitForWindow("^New$"), 0u);
        mapper.Display().Key("Return");
        ASSERT_NE(dialog = mapper.WaitForWindow("^Patch$"), 0u);
    }

    void Enter(QPoint field, int number) {
        ClickInDialog(field);
        mapper.Display().Key("ctrl+a");
        mapper.Display().Type(QString::number(number));
    }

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
    Enter(kColumns, 3);
    Enter(kRows, 2);
    ClickInDialog(kSnakeWay);
    ClickInDialog(kPlay);
    for (int channel = 1; channel <= 16; channel += 3) {
        EXPECT_TRUE(Shines({channel, channel + 1, channel + 2})) << channel;
    }
    ClickInDialog(kOk);
    EXPECT_TRUE(Shines({}));
    EXPECT_EQ(SaveAndReopenInRed("Snake"), std::vector<QPoint>({{0, 0}, {1, 0}, {2, 0}, {2, 1}, {1, 1}, {0, 1}}));
    EXPECT_TRUE(Shines({1, 4, 7, 10, 13, 16}));
    EXPECT_EQ(mapper.Close(), 0);
}

TEST_F(PatchingProgram, AShapeWithAHoleABentStripAndACubeShowAScene) {
    NewProject();
    ClickInDialog(kCustomTab);
    Enter(kColumns, 3);
    Enter(kRows, 3);
    ClickInDialog(kApply);
    ClickInDialog(kSnakeWay);
    ClickInDialog(kMiddleOfNine);
    mapper.Display().Key("Delete");
    ClickInDialog(kOk);
    EXPECT_EQ(SaveAndReopenInRed("Ring").size(), 8u);
    EXPECT_TRUE(Shines({1, 4, 7, 10, 16, 19, 22, 25}));

    NewProject();
    ClickInDialog(kStripsTab);
    ClickInDialog(kAddStrip);
    for (const QPoint &point : {QPoint(110, 110), QPoint(230, 110), QPoint(230, 260)}) {
        ClickInDialog(kCanvas + point);
    }
    ClickInDialog(kCanvas + QPoint(400, 400), kRight);
    ClickInDialog(kOk);
    mapper.WaitForWindow("^Warning");
    mapper.Display().Key("alt+y");
    const std::vector<QPoint> strip = SaveAndReopenInRed("Strip");
    ASSERT_EQ(strip.size(), 10u);
    EXPECT_EQ(std::vector({strip[0], strip[4], strip[9]}), std::vector<QPoint>({{0, 0}, {12, 0}, {12, 15}}));
    EXPECT_TRUE(Shines({1, 4, 7, 10, 13, 16, 19, 22, 25, 28}));

    NewProject();
    for (const QPoint &side : {kColumns, kRows, kStages}) {
        Enter(side, 2);
    }
    ClickInDialog(kOk);
    EXPECT_EQ(SaveAndReopenInRed("Cube").size(), 8u);
    EXPECT_TRUE(Shines({1, 4, 7, 10, 13, 16, 19, 22}));
    EXPECT_EQ(mapper.Close(), 0);
}
