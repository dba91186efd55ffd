#include <gtest/gtest.h>

#include <QTest>

#include "tests/tarvik/program/desk_program.h"
#include "tests/tarvik/program/wire.h"

namespace {

constexpr int kParChannels = 12;

// In the maximised desk.
constexpr QPoint kAddFixtures{14, 133}, kAddScene{152, 60}, kReleaseEffects{283, 60};
constexpr QPoint kEffectsTab{754, 101}, kScenesTab{815, 101}, kTextEffect{795, 322};
constexpr QPoint kAbovePars{120, 440}, kBelowPars{240, 540}, kAboveMatrix{110, 560}, kBelowMatrix{340, 770};
constexpr QPoint kWords{930, 203}, kStandsStill{1096, 400}, kApplySelected{1174, 1064};
constexpr QPoint kGradient{746, 646}, kRedSwatch{1345, 1063}, kOk{1210, 1064};
// In the dialog of the patch.
constexpr QPoint kRgbProfile{60, 220}, kCount{190, 513}, kMatrix{75, 550}, kPatch{210, 550};

void Enter(CDisplay &display, const QString &text) {
    display.Key("ctrl+a");
    display.Type(text);
}

void PatchAndAcceptEffects(CDeskProgram &desk) {
    desk.Display().Click(kAddFixtures);
    desk.ClickIn("^Add profile", kRgbProfile);
    desk.ClickIn("^Add profile", kCount);
    Enter(desk.Display(), "4");
    desk.ClickIn("^Add profile", kPatch);
    desk.ClickIn("^Add profile", kMatrix);
    ASSERT_NE(desk.WaitForWindow("^Matrix"), 0u);
    Enter(desk.Display(), "8\t8\t ");
    desk.CloseDialog("^Matrix", "Return");
    desk.CloseDialog("^Add profile", "Return");
    desk.CloseDialog("^Effects", "Return");
    desk.WaitForWindow("^Tarvik - ");
}

bool ShowsPicture(const CWire &wire, const QByteArray &cells) {
    for (int cell = 0; cell < cells.size(); ++cell) {
        if (!wire.WaitForLevel(kParChannels + 3 * cell, cells[cell] == '#' ? 255 : 0)) {
            return false;
        }
    }
    return true;
}

/// From red towards white.
bool ShowsGradient(const CWire &wire) {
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

    display.Click(kEffectsTab);
    display.Drag(kAbovePars, kBelowPars);
    display.Click(CDeskProgram::kFirstButton);
    for (int channel = 0; channel < kParChannels; ++channel) {
        const auto wasLit = [&] {
            const std::vector<quint8> levels = wire->History(channel);
            return std::any_of(levels.begin(), levels.end(), [](quint8 level) { return level > 200; });
        };
        ASSERT_TRUE(QTest::qWaitFor(wasLit, 30000)) << channel;
    }
    EXPECT_EQ(wire->History(kParChannels), std::vector<quint8>{0});
    display.Click(kReleaseEffects);

    // Ctrl is held until the editor's preview shows that the desk has seen it.
    display.Drag(kAboveMatrix, kBelowMatrix);
    display.Tool({"keydown", "ctrl"});
    display.Click(kTextEffect);
    ASSERT_TRUE(QTest::qWaitFor([&] { return wire->History(kParChannels).size() > 1; }, 30000));
    display.Tool({"keyup", "ctrl"});
    display.Click(kWords);
    Enter(display, "HI");
    display.Click(kStandsStill);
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
    display.Click(kApplySelected);

    display.Click(kScenesTab);
    display.Drag(kAbovePars, kBelowPars);
    display.Tool({"keydown", "ctrl"});
    display.Click(kAddScene);
    desk.WaitForWindow("^Add a new scene");
    display.Tool({"keyup", "ctrl"});
    desk.CloseDialog("^Add a new scene", "Return");
    desk.WaitForWindow("^Tarvik - ");
    display.Click(kGradient);
    ASSERT_TRUE(wire->WaitForLevel(10, 191));
    display.Click(kRedSwatch);
    ASSERT_TRUE(ShowsGradient(*wire));
    EXPECT_TRUE(ShowsPicture(*wire, letters)) << "the text plays on";
    display.Click(kOk);
    display.Click(kOk);
    ASSERT_TRUE(wire->WaitForLevel(0, 0)) << "the scene's editor is closed, and nothing plays it";

    display.Key("ctrl+s");
    ASSERT_NE(desk.WaitForWindow("^project1"), 0u);
    Enter(display, desk.Home() + "/Effects.ol3");
    display.Key("Return");
    ASSERT_NE(desk.WaitForWindow("^Tarvik - Effects"), 0u);
    EXPECT_EQ(desk.Close(), 0);

    wire.emplace();
    desk.StartDesk({}, "^Tarvik - Effects");
    ASSERT_TRUE(wire->WaitForLevel(0, 0));
    display.Click(CDeskProgram::kFirstButton);
    EXPECT_TRUE(ShowsGradient(*wire));
    desk.Kill();
}
