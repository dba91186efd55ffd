/*
 * Lets a simulated user loose on one part of the desk after another and expects the desk to
 * survive whatever he does. Each entry in the table of places names how to get there, which area
 * he keeps to and which windows must have appeared. The test plays its rounds with a seed made
 * from place and round, restarts the desk in between and asks at the end what was missed. A small
 * separate test clicks the marker bar while there are no markers.
 */
#include <gtest/gtest.h>

#include <QTabWidget>
#include <QToolButton>

#include "tests/tarvik/shell/evening/desk_evening.h"

namespace {

constexpr int kRounds = 2;
constexpr int kDeedsInRound = 70;

/// A part of the desk that the user is led to again and again; from there he finds his own way.
struct Place {
    const char *name;
    std::function<void(DeskEvening &)> opening;
    const char *area;     // the class of what he keeps to in the main window
    const char *reaches;  // classes that the opening alone has to show
    // Effects has a round for each kind of step effect, with fewer deeds in each.
    int rounds = kRounds;
    int deeds = kDeedsInRound;
};

// GoogleTest finds this by its name and uses the result in the name of the test. So a place's name
// must be unique and made of letters and digits, without spaces.
void PrintTo(const Place &place, std::ostream *out) {
    *out << place.name;
}

struct Evenings : DeskEvening, testing::WithParamInterface<Place> {};

auto Runs(Command command) {
    // The command is captured by value, as the function is called long after this one has
    // returned.
    return [command](DeskEvening &evening) { evening.Run(command); };
}

auto ShowsTool(CToolTabs::Tool tool) {
    return [tool](DeskEvening &evening) { evening.ShowTool(tool); };
}

/// The patch dialog, with one of its tabs.
auto AddsFixtures(int tab) {
    return [tab](DeskEvening &evening) {
        for (QAction *action : evening.user->Find("CFixturesWnd")->findChildren<QAction *>()) {
            if (action->text() == Translate(Text::Add)) {
                action->trigger();
                // One press is enough; a second action with the same text would open the dialog
                // again.
                break;
            }
        }
        // Without the dialog the tab is left alone, and the check for missed windows at the end of
        // the test reports it.
        if (QWidget *dialog = evening.user->Find("CAddFixturesDlg")) {
            dialog->findChild<QTabWidget *>()->setCurrentIndex(tab);
        }
    };
}

const Place kPlaces[] = {
    {"Anywhere", [](DeskEvening &) {}, "", "CPageWnd"},
    {"Fixtures", [](DeskEvening &) {}, "CFixturesWnd", "CFixturesWnd"},
    {"Patch", AddsFixtures(0), "CFixturesWnd", "CPatchWnd"},
    {"Profile", AddsFixtures(1), "CFixturesWnd", "CProfileTab"},
    {"Presets", ShowsTool(CToolTabs::Presets), "CPresetsWnd", "CPresetsWnd"},
    {"Faders", ShowsTool(CToolTabs::Cursors), "CCursorsWnd", "CCursorsWnd"},
    {"LiveCommands", ShowsTool(CToolTabs::Commands), "CLiveCommandsWnd", "CLiveCommandsWnd"},
    {"Fading", ShowsTool(CToolTabs::Fading), "CFadingWnd", "CFadingWnd"},
    {"TimeLine", ShowsTool(CToolTabs::TimeLine), "CTimeLineWnd", "CTimeLineWnd"},
    {"SceneEditor", EditScene, "CPagesWnd", "CEditSceneWnd"},
    {"Effects", AddEffect, "CPagesWnd", "CGradientEffectWnd", int(kStepEffectKinds.size()), 25},
    {"TriggerButtons", AddTriggerButton, "CPagesWnd", "CEditTriggerWnd"},
    {"Options", Runs(Command::Options), "", "COptionsDlg"},
    {"StandAlone", Runs(Command::StandAlone), "", "CStandAloneWnd"},
};

}  // namespace

TEST_P(Evenings, NothingThatAUserDoesBreaksTheDesk) {
    const Place &place = GetParam();
    const unsigned seed = EveningSeed(1);
    Select(false);
    // The counter is the fixture's own, so that an opening such as AddEffect can go by it.
    for (round = 0; round < EveningLength(place.rounds); ++round) {
        // The same seed, place and round give the same deeds, so a failure can be repeated. Seed 1
        // counts from 1000 and seed 2 from 2000, which keeps their rounds apart up to a thousand.
        user->Play(
            qHash(QByteArray(place.name), seed * 1000 + unsigned(round)), place.deeds, [&] { place.opening(*this); },
            place.area);
        // With two rounds to a place, the desk is restarted after the second, the fourth and so
        // on. For the effects this comes once all kinds have had their turn.
        if ((round + 1) % place.rounds == 0) {
            KillAndRestart();
        }
    }
    EXPECT_EQ(user->Missed(place.reaches), QStringList());
}

INSTANTIATE_TEST_SUITE_P(Places, Evenings, testing::ValuesIn(kPlaces), testing::PrintToStringParamName());

// The sanitizers are the judge.
TEST_F(DeskEvening, TheMarkerBarJumpsWithoutMarkers) {
    int clicks = 0;
    for (auto *button : user->Find("CMarkerBar")->findChildren<QToolButton *>()) {
        if (button->toolTip() == Translate(Text::Previous) || button->toolTip() == Translate(Text::Next)) {
            button->click();
            clicks++;
        }
    }
    // Shows that both buttons were found. Without this the test would pass even if it had clicked
    // nothing.
    EXPECT_EQ(clicks, 2);
}
