/*
 * Builds scenes in the running program's editor and checks their colours in the Art-Net packets
 * and in the program's own view. One scene mixes three layers, the other alternates between two
 * steps. Both are played, saved, and played again after a restart, by the same checks. Each check
 * waits for a frame that fits and doesn't judge the first one that comes.
 */
#include <QFileInfo>
#include <set>

#include "tests/grelmo/program/mapper_program.h"

namespace {

// 170 pixels of three channels take 510 of a universe's 512, so no pixel is cut in two.
constexpr int kPixels = 170;

QRgb PixelOf(const QByteArray &packet, int pixel) {
    const QByteArray levels = packet.mid(kArtNet.levelsAt + 3 * pixel, 3);
    return qRgb(quint8(levels[0]), quint8(levels[1]), quint8(levels[2]));
}

/// Whether a frame comes whose pixels all have the text's red, and are otherwise as wanted.
bool MixArrives(const std::function<bool(const std::set<QRgb> &)> &isWanted) {
    return Arrives(kArtNet, [&](const QByteArray &packet) {
        std::set<QRgb> colors;
        // A column has 50 pixels, and those from 12 to 38 in each are left out. Pixel 60 is the
        // tenth of its column and counts, while pixel 65 is the fifteenth and doesn't.
        for (int pixel = 0; pixel < kPixels; ++pixel) {
            // The columns go down, and the text's letters lie in their middle.
            if (pixel % 50 < 12 || pixel % 50 > 38) {
                colors.insert(PixelOf(packet, pixel));
            }
        }
        // The set is sorted by number, and red is the highest part in which these colours differ.
        // The first one thus has the least red, and if that is 255, all have it. The set is never
        // empty, since pixel 0 always counts.
        return qRed(*colors.begin()) == 255 && isWanted(colors);
    });
}

bool FirstPixelBecomes(Qt::GlobalColor color) {
    return Arrives(kArtNet, [=](const QByteArray &packet) { return PixelOf(packet, 0) == QColor(color).rgb(); });
}

struct MapperSceneEditor : MapperProgram {
    /// The last of the controls closes its editor.
    void MakeScene(std::initializer_list<const char *> controls) {
        mapper.WaitForWindow("^Grelmo - ");
        AddAndEdit("CDockScenesWnd");
        for (const char *control : controls) {
            mapper.Press(QString("CEditSceneDlg/") + control);
        }
        ASSERT_TRUE(Until([this] { return !mapper.IsFound("CEditSceneDlg"); }));
    }

    bool ViewIsReddish() {
        const QImage view = mapper.PictureOf("CMatrixView");
        int lit = 0;
        for (int x = 0; x < view.width(); ++x) {
            for (int y = 0; y < view.height(); ++y) {
                // Only red is looked at, so a pixel with blue mixed into it counts too.
                lit += qRed(view.pixel(x, y)) > 250;
            }
        }
        return lit > 10000;
    }

    void PlayBoth() {
        mapper.Press("CScenesWnd/Effect #2");
        EXPECT_TRUE(MixArrives([](const auto &colors) {
            return std::all_of(colors.begin(), colors.end(), [](QRgb color) { return qBlue(color) > 200; });
        })) << "the pattern";
        EXPECT_TRUE(MixArrives([](const auto &colors) { return colors.size() > 3; })) << "the shader";
        EXPECT_TRUE(Until([this] { return ViewIsReddish(); }));
        mapper.Press("CScenesWnd/Effect #3");
        // Each call listens anew, and the next begins only when the last has seen its colour.
        // Blue, red and blue again in this order shows that the steps alternate; a standing colour
        // would fail.
        EXPECT_TRUE(FirstPixelBecomes(Qt::blue) && FirstPixelBecomes(Qt::red) && FirstPixelBecomes(Qt::blue));
        mapper.Press("CDockScenesWnd/Release All");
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
    // A failed ASSERT leaves only MakeScene itself. This wrapper ends the test as well, so nothing
    // is played that was never made.
    ASSERT_NO_FATAL_FAILURE(MakeScene({"OLButtonsWnd/Shapes", "CColorPicker/#0000ff", "Ok", "Add", "OLButtonsWnd/Text",
                                       "CColorChooser/#000000", "CColorPicker/#ff0000", "Ok", "OLButtonsWnd/Plus",
                                       "Add", "OLButtonsWnd/Graphics", "Ok", "OLButtonsWnd/Plus", "Ok"}));
    ASSERT_NO_FATAL_FAILURE(
        MakeScene({"OLButtonsWnd/Steps", "Add", "CColorPicker/#ff0000", "Add", "CColorPicker/#0000ff", "Ok + Close"}));
    PlayBoth();

    const QString file = mapper.Home() + "/Evening.ol4";
    // The file is there from the start, so only its growth shows that the program has saved.
    // Killing it earlier could lose the scenes.
    const qint64 emptySize = QFileInfo(file).size();
    mapper.WaitForWindow("^Grelmo - ");
    mapper.Display().Key("ctrl+s");
    ASSERT_TRUE(Until([&] { return QFileInfo(file).size() > emptySize; }));
    mapper.Kill();

    mapper.Start({"Evening.ol4"});
    ASSERT_NE(mapper.WaitForWindow("^Grelmo - Evening"), 0u);
    // Any packet will do: it shows that the output runs again before a scene is pressed.
    ASSERT_TRUE(Arrives(kArtNet, [](const QByteArray &) { return true; }));
    PlayBoth();
    EXPECT_EQ(mapper.Close(), 0);
}
