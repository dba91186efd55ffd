/*
 * Lets a random user work in a whole mapper, one test for each entry of kPlaces. In every round
 * the user is led to the place by its opening and plays a number of deeds, and after each full set
 * of rounds the mapper is killed and started again. At the end the classes that the place names
 * must have been seen. A separate test closes a calendar dialog right after a key.
 */
#include <QCalendarWidget>

#include "common/windows/standalone/tabs/summer_dates_dlg.h"
#include "grelmo/windows/scenes/dock_scenes_wnd.h"
#include "grelmo/windows/scenes/scenes_wnd.h"
#include "grelmo/windows/timeline/dock_time_line_wnd.h"
#include "tests/grelmo/shell/evening/mapper_evening.h"

namespace {

constexpr int kRounds = 2;
constexpr int kDeedsInRound = 70;

/// A part of the mapper that the user is led to again and again; from there he finds his own way.
struct Place {
    const char *name;
    std::function<void(MapperEvening &)> opening;
    const char *area;     // the class of what he keeps to in the main window
    const char *reaches;  // classes that the opening alone has to show
    // An entry may set its own numbers: the scene editor has 14 rounds of 25 deeds instead of 2 of
    // 70, so it gets to more scenes.
    int rounds = kRounds;
    int deeds = kDeedsInRound;
};

// gtest takes the test names from this, so a name has to be unique and made of letters, digits and
// underscores.
void PrintTo(const Place &place, std::ostream *out) {
    *out << place.name;
}

struct Evenings : MapperEvening, testing::WithParamInterface<Place> {};

void Stay(MapperEvening &) {}

auto Runs(Command command) {
    // The mapper is looked up when the opening runs, as a restart replaces it.
    return [command](MapperEvening &evening) { evening.mapper->commands[command].trigger(); };
}

void EditNextScene(MapperEvening &evening) {
    const OwnedList<CMatrixScene> &scenes = evening.mapper->project.content.scenes;
    // The user may have deleted every scene, and the remainder below can't be taken by 0.
    if (scenes.Count() > 0) {
        static_cast<CDockTimeLineWnd *>(evening.user->Find("CDockTimeLineWnd"))
            ->StopAll();  // no scene is edited under it
        auto *dock = static_cast<CDockScenesWnd *>(evening.user->Find("CDockScenesWnd"));
        dock->Panel().editScene(evening.round % scenes.Count());
    }
}

const Place kPlaces[] = {
    {"Anywhere", Stay, "", "CScenesWnd"},
    {"View", Stay, "CDockMatrixViewWnd", "CDockMatrixViewWnd"},
    {"Scenes", Stay, "CDockScenesWnd", "CScenesWnd"},
    {"SceneEditor", EditNextScene, "", "CEditSceneDlg", 14, 25},
    {"Transitions", Stay, "CDockTransitionsWnd", "CTransitionsWnd"},
    {"Selections", Stay, "CDockSelectionsWnd", "CDockSelectionsWnd"},
    {"TriggerButtons", Stay, "CDockTriggersWnd", "CDockTriggersWnd"},
    {"TimeLine", Stay, "CDockTimeLineWnd", "CDockTimeLineWnd"},
    {"Patch", Runs(Command::AddMatrix), "", "CDmxPatchDlg"},
    {"Profile", Runs(Command::EditProfile), "", "CEditProfileDlg"},
    {"Options", Runs(Command::Options), "", "COptionsDlg"},
    {"StandAlone", Runs(Command::StandAlone), "", "CStandAloneWnd"},
};

}  // namespace

TEST_P(Evenings, NothingThatAUserDoesBreaksTheMapper) {
    const Place &place = GetParam();
    const unsigned seed = EveningSeed(1);
    // Counts in the fixture's member, because EditNextScene picks its scene by it.
    for (round = 0; round < EveningLength(place.rounds); ++round) {
        user->Play(
            qHash(QByteArray(place.name), seed * 1000 + unsigned(round)), place.deeds, [&] { place.opening(*this); },
            place.area);
        // With 2 rounds this is after the second, and after the fourth if the evening is longer.
        if ((round + 1) % place.rounds == 0) {
            KillAndRestart();
        }
    }
    EXPECT_EQ(user->Missed(place.reaches), QStringList());
}

INSTANTIATE_TEST_SUITE_P(Places, Evenings, testing::ValuesIn(kPlaces), testing::PrintToStringParamName());

// The leak check at the end is the judge.
TEST(Calendars, AKeyBeforeClosingLeavesNothingBehind) {
    CSummerDates dates;
    CSummerDatesDlg dialog(dates, dates, nullptr);
    dialog.show();
    // A digit in the calendar's inner view opens Qt's small editor for typing a date, and the
    // dialog is destroyed while that is still waiting.
    QTest::keyClick(dialog.findChild<QCalendarWidget *>()->findChild<QAbstractItemView *>(), Qt::Key_1);
}
