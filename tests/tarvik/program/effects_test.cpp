/*
 * Patches four RGB pars and a matrix by mouse, plays effects on them, and reads the result from
 * the wire. One test edits offered effects, saves and restarts; the other takes a par away from a
 * playing effect before it becomes a scene. Fixtures are selected by rectangles on the plan, so
 * these fit only the layout that the patching gives. After a restart a new wire is used, which
 * knows nothing of the first run.
 */
#include <gtest/gtest.h>

#include <QTest>

#include "tests/harness/wire.h"
#include "tests/tarvik/document/effect_fixtures.h"
#include "tests/tarvik/program/desk_program.h"

namespace {

// Four pars of three channels; the matrix begins right behind them, at channel 12.
constexpr int kParChannels = 12;

// On the plan, in points of it.
constexpr QRect kPars(33, 40, 120, 100), kFirstPar(33, 40, 56, 48), kMatrix(23, 160, 230, 210);

void PatchAndAcceptEffects(CDeskProgram &desk) {
    desk.Patch("RGB", 4);
    desk.Press("CAddFixturesDlg/Matrix");
    // The tab moves on from the first dimension to the second.
    desk.Enter("CMatrixDlg/Dimensions :", "8\t8");
    for (const char *button : {"CMatrixDlg/Apply", "CMatrixDlg/Ok", "CAddFixturesDlg/Ok", "CAddEffectsDlg/Ok"}) {
        desk.Press(button);
    }
}

void Select(CDeskProgram &desk, const QRect &fixtures) {
    const QPoint plan = desk.Find("CFixturesView").topLeft();
    desk.Display().Drag(plan + fixtures.topLeft(), plan + fixtures.bottomRight());
}

bool ShowsPicture(const CWire &wire, const QByteArray &cells) {
    for (int cell = 0; cell < cells.size(); ++cell) {
        // Cells run row by row, eight to a row, and only the first of their three channels is
        // looked at. Cell 9, the second in the second row, is at 12 + 3 * 9 = 39.
        if (!wire.WaitForLevel(kParChannels + 3 * cell, cells[cell] == '#' ? 255 : 0)) {
            return false;
        }
    }
    return true;
}

/// From red towards white.
bool ShowsGradient(const CWire &wire) {
    // Red stays full while green rises by a quarter of 255 from par to par: 0, 63, 127 and 191,
    // rounded down. White itself would come at a fifth par.
    return wire.WaitForLevel(0, 255) && wire.WaitForLevel(1, 0) && wire.WaitForLevel(4, 63) &&
           wire.WaitForLevel(7, 127) && wire.WaitForLevel(10, 191);
}

}  // namespace

TEST(EffectsOfTheProgram, OfferedEffectsPlayAndAnEditedGradientComesBackFromTheFile) {
    CDeskProgram desk;
    CDisplay &display = desk.Display();
    desk.Configure([&desk](COptionsStore &options) {
        options.dmxMode = CAppSettings::ArtNet;
        options.localAddresses.artNet = desk.Address();
    });
    std::optional<CWire> wire(std::in_place);
    desk.StartDesk();
    PatchAndAcceptEffects(desk);

    desk.Press("CHTabsWnd/Effects");
    Select(desk, kPars);
    desk.Press("CPageWnd/RGB");
    for (int channel = 0; channel < kParChannels; ++channel) {
        const auto wasLit = [&] {
            // The effect moves, so the history is searched for a moment above 200 instead of
            // waiting for a fixed level.
            const std::vector<quint8> levels = wire->History(channel);
            return std::any_of(levels.begin(), levels.end(), [](quint8 level) { return level > 200; });
        };
        ASSERT_TRUE(QTest::qWaitFor(wasLit, 30000)) << channel;
    }
    // The matrix wasn't selected, so its first channel has had no level but 0.
    EXPECT_EQ(wire->History(kParChannels), std::vector<quint8>{0});
    desk.Press("Release all effects");

    Select(desk, kMatrix);
    display.Tool({"keydown", "ctrl"});
    desk.Press("CPageWnd/Text");
    display.Tool({"keyup", "ctrl"});
    desk.Enter("CTextEffectWnd/QLineEdit", "HI");
    desk.Press("CDirectionCtrl");  // in its middle: the text stands still
    const QByteArray letters =
        "#..#.###"
        "#..#..#."
        "####..#."
        "#..#..#."
        "#..#..#."
        "#..#.###"
        "........"
        "........";
    ASSERT_TRUE(ShowsPicture(*wire, letters));
    desk.Press("CEffectButtons/Apply selected");

    desk.Press("CHTabsWnd/Scenes");
    Select(desk, kPars);
    display.Tool({"keydown", "ctrl"});
    desk.Press("tools/Add");
    display.Tool({"keyup", "ctrl"});
    desk.Press("CAddSceneDlg/Ok");
    desk.Press("CEffectsList/Gradient");
    ASSERT_TRUE(wire->WaitForLevel(10, 191));
    desk.Press("fixed colors/#ff0000");
    ASSERT_TRUE(ShowsGradient(*wire));
    EXPECT_TRUE(ShowsPicture(*wire, letters)) << "the text plays on";
    desk.Press("CEffectButtons/Ok");
    desk.Press("CEditSceneWnd/Ok");
    ASSERT_TRUE(wire->WaitForLevel(0, 0)) << "the scene's editor is closed, and nothing plays it";

    display.Key("ctrl+s");
    ASSERT_TRUE(desk.EnterFile("^Save as", desk.Home() + "/Effects.ol3"));
    ASSERT_NE(desk.WaitForWindow("^Tarvik - Effects"), 0u);
    EXPECT_EQ(desk.Close(), 0);

    wire.emplace();
    desk.StartDesk({}, "^Tarvik - Effects");
    ASSERT_TRUE(wire->WaitForLevel(0, 0));
    desk.Press("CPageWnd/Scene 1");
    EXPECT_TRUE(ShowsGradient(*wire));
    desk.Kill();
}

/// Its steps can't be made again from the effect then.
TEST(EffectsOfTheProgram, ASceneOfOneThatLostAFixtureIsTheSameAfterARestart) {
    CDeskProgram desk;
    desk.JoinNetwork();
    desk.WriteShow("Fan.ol3", [](ShowBuilder &builder) {
        auto fan = MakeStillColor({255, 0, 0, 0});
        fan->pegs.push_back({{255, 255, 255, 255}, 1});
        AddEffectScene(builder, std::move(fan)).name = "Fan";
        AddEffectScene(builder, MakeStillColor({0, 0, 90, 0})).name = "Blue";
    });
    std::optional<CWire> wire(std::in_place);
    desk.StartDesk({"Fan.ol3"});
    desk.Patch("RGB", 4);
    desk.Press("CAddFixturesDlg/Ok");
    desk.Press("CAddEffectsDlg/Ok");
    desk.Press("CHTabsWnd/Effects");
    Select(desk, kPars);
    desk.Press("CPageWnd/Fan");
    ASSERT_TRUE(ShowsGradient(*wire));
    // Blue takes the first par away from Fan, which goes on with the other three.
    Select(desk, kFirstPar);
    desk.Press("CPageWnd/Blue");
    ASSERT_TRUE(wire->WaitForLevel(2, 90));

    desk.Press("CHTabsWnd/Scenes");
    desk.Press("tools/Add");
    desk.Press("CAddSceneDlg/Fan");
    desk.Press("CAddSceneDlg/Ok");
    desk.Press("Release all effects");
    desk.Display().Key("ctrl+s");
    EXPECT_EQ(desk.Close(), 0);

    wire.emplace();
    desk.StartDesk({"Fan.ol3"});
    ASSERT_TRUE(wire->WaitForLevel(0, 0));
    desk.Press("CPageWnd/Scene 1");
    // The three pars keep the levels they had in a fan of four. Spread anew over three, the
    // gradient would give them 0, 85 and 170. The first par stays dark, since Fan had lost it when
    // the scene was made.
    EXPECT_TRUE(wire->WaitForLevel(4, 63));
    EXPECT_TRUE(wire->WaitForLevel(7, 127));
    EXPECT_TRUE(wire->WaitForLevel(10, 191));
    EXPECT_TRUE(wire->WaitForLevel(0, 0));
    desk.Kill();
}
