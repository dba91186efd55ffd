#include <QFileInfo>
#include <set>

#include "tests/grelmo/program/mapper_program.h"

namespace {

// On the screen, in the default layout.
constexpr QPoint kAddScene(22, 103), kReleaseAll(62, 103), kMixButton(215, 160), kStepsButton(355, 160);
constexpr QRect kView(600, 130, 900, 500);
// In the editor.
constexpr QPoint kAddLayer(776, 85), kPlusMode(116, 552), kOk(835, 624), kOkClose(753, 624);
constexpr QPoint kShapes(117, 375), kGraphics(277, 375), kText(757, 215), kSteps(757, 375);
constexpr QPoint kBlueOfPattern(757, 86), kBackgroundCell(198, 215), kRedOfText(613, 155);
constexpr QPoint kAddStep(42, 43), kRedOfSteps(663, 97), kBlueOfSteps(781, 97);

constexpr int kPixels = 170;

QRgb PixelOf(const QByteArray &packet, int pixel) {
    const QByteArray levels = packet.mid(kArtNet.levelsAt + 3 * pixel, 3);
    return qRgb(quint8(levels[0]), quint8(levels[1]), quint8(levels[2]));
}

/// Whether a frame comes whose pixels all have the text's red, and are otherwise as wanted.
bool MixArrives(const std::function<bool(const std::set<QRgb> &)> &isWanted) {
    return Arrives(kArtNet, [&](const QByteArray &packet) {
        std::set<QRgb> colors;
        for (int pixel = 0; pixel < kPixels; ++pixel) {
            // The columns go down, and the text's letters lie in their middle.
            if (pixel % 50 < 12 || pixel % 50 > 38) {
                colors.insert(PixelOf(packet, pixel));
            }
        }
        return qRed(*colors.begin()) == 255 && isWanted(colors);
    });
}

bool FirstPixelBecomes(Qt::GlobalColor color) {
    return Arrives(kArtNet, [=](const QByteArray &packet) { return PixelOf(packet, 0) == QColor(color).rgb(); });
}

struct MapperSceneEditor : MapperProgram {
    void MakeScene(const QString &title, std::initializer_list<QPoint> clicks) {
        mapper.WaitForWindow("^Grelmo - ");
        mapper.Display().Tool({"mousemove", QString::number(kAddScene.x()), QString::number(kAddScene.y()), "keydown",
                               "ctrl", "click", "1", "keyup", "ctrl"});
        ASSERT_NE(dialog = mapper.WaitForWindow(title), 0u);
        for (const QPoint &click : clicks) {
            ClickInDialog(click);
        }
        ASSERT_TRUE(Until([&] { return !IsShown(title); }));
    }

    bool ViewIsReddish() {
        const QImage view = mapper.Display().Picture().copy(kView);
        int lit = 0;
        for (int x = 0; x < view.width(); ++x) {
            for (int y = 0; y < view.height(); ++y) {
                lit += qRed(view.pixel(x, y)) > 250;
            }
        }
        return lit > 10000;
    }

    void PlayBoth() {
        mapper.Display().Click(kMixButton);
        EXPECT_TRUE(MixArrives([](const auto &colors) {
            return std::all_of(colors.begin(), colors.end(), [](QRgb color) { return qBlue(color) > 200; });
        })) << "the pattern";
        EXPECT_TRUE(MixArrives([](const auto &colors) { return colors.size() > 3; })) << "the shader";
        EXPECT_TRUE(Until([this] { return ViewIsReddish(); }));
        mapper.Display().Click(kStepsButton);
        EXPECT_TRUE(FirstPixelBecomes(Qt::blue) && FirstPixelBecomes(Qt::red) && FirstPixelBecomes(Qt::blue));
        mapper.Display().Click(kReleaseAll);
        EXPECT_TRUE(FirstPixelBecomes(Qt::black));
    }
};

}  // namespace

TEST_F(MapperSceneEditor, ThreeLayersMixAndStepsAlternateAlsoAfterSavingAndReopening) {
    Configure([this](COptionsStore &options) {
        options.wizard = {false, false};
        options.localAddresses.artNet = mapper.Address();
        options.dmx.artNetOut.allUniverses = true;
    });
    WriteProject("Evening.ol4", [](CTestProject &) {});
    mapper.Start({"Evening.ol4"});
    ASSERT_NO_FATAL_FAILURE(
        MakeScene("^Effect #2", {kShapes, kBlueOfPattern, kOk, kAddLayer, kText, kBackgroundCell, kRedOfText, kOk,
                                 kPlusMode, kAddLayer, kGraphics, kOk, kPlusMode, kOk}));
    ASSERT_NO_FATAL_FAILURE(MakeScene("^Effect #3", {kSteps, kAddStep, kRedOfSteps, kAddStep, kBlueOfSteps, kOkClose}));
    PlayBoth();

    const QString file = mapper.Home() + "/Evening.ol4";
    const qint64 emptySize = QFileInfo(file).size();
    mapper.WaitForWindow("^Grelmo - ");
    mapper.Display().Key("ctrl+s");
    ASSERT_TRUE(Until([&] { return QFileInfo(file).size() > emptySize; }));
    mapper.Kill();

    mapper.Start({"Evening.ol4"});
    ASSERT_NE(mapper.WaitForWindow("^Grelmo - Evening"), 0u);
    ASSERT_TRUE(Arrives(kArtNet, [](const QByteArray &) { return true; }));
    PlayBoth();
    EXPECT_EQ(mapper.Close(), 0);
}
