#include <gtest/gtest.h>

#include <QCalendarWidget>
#include <QScreen>

#include "common/windows/standalone/tabs/summer_dates_dlg.h"
#include "grelmo/shell/grelmo.h"
#include "grelmo/windows/scenes/editor/scene_editing.h"
#include "tests/common/support/playground.h"
#include "tests/common/support/random_user.h"
#include "tests/grelmo/support/test_project.h"

namespace {

constexpr int kTickMs = 25;
constexpr int kRounds = 2;
constexpr int kDeedsInRound = 70;

struct MapperEvening;

/// A part of the mapper that the user is led to again and again; from there he finds his own way.
struct Place {
    const char *name;
    std::function<void(MapperEvening &)> opening;
    const char *area;     // the class of what he keeps to in the main window
    const char *reaches;  // classes that the opening alone has to show
    int rounds = kRounds;
    int deeds = kDeedsInRound;
};

void PrintTo(const Place &place, std::ostream *out) {
    *out << place.name;
}

struct MapperEvening : testing::TestWithParam<Place> {
    void SetUp() override {
        playground.Reset();
        QImage picture(8, 8, QImage::Format_RGB32);
        picture.fill(Qt::red);
        picture.save("Red.png");
        WriteProject();

        mapper = std::make_unique<Grelmo>(file);
        mapper->options.wizard = {false, false};
        mapper->options.dmx.artNet = false;
        mapper->startRoad.ShowWizard();
        ASSERT_TRUE(QTest::qWaitFor([this] { return mapper->isStarted; }, 60000));
        ASSERT_TRUE(QTest::qWaitFor([this] { return mapper->width() == mapper->screen()->size().width(); }, 60000));
        mapper->ticker.Stop();
        user = std::make_unique<CRandomUser>(*mapper, playground.Path());
        user->meanwhile = [this] { LetTimePass(); };
    }

    void TearDown() override {
        user.reset();
        mapper->options.LockFlag(kLockClose) = false;
        mapper->state.modified = false;
        EXPECT_TRUE(mapper->close());
    }

    /// With a scene for each kind of effect.
    void WriteProject() {
        CTestProject made;
        made.AddMatrix({8, 6}, 0);
        made.AddMatrix({4, 4}, 512);
        for (int type = 0; MakeEffect(EffectType(type)); type++) {
            CMatrixScene &scene = made.Scene(made.AddScene(QStringLiteral("Scene %1").arg(type), Qt::red));
            scene.layers.front() = MakeEffect(EffectType(type));
            scene.triggers.SetShortCut(QString(QChar('A' + type)));
        }
        made.AddTransition(300);
        made.AddSelection({{0, 0, 3, 3}, {4, 2, 2, 2}});
        made.AddSelection({{1, 1, 2, 2}}, 1);
        ASSERT_TRUE(made.project.files.SaveNow(file).ok);
    }

    void LetTimePass() {
        mapper->ticker.Tick(4 * kTickMs);
        const QChar key('A' + user->Random(26));
        if (user->Random(10) == 0) {
            mapper->HandleMessage(QStringLiteral("-") + key);
        }
    }

    const QString file = playground.Path() + "/Project.ol4";
    std::unique_ptr<Grelmo> mapper;
    std::unique_ptr<CRandomUser> user;
    int round = 0;
};

void Stay(MapperEvening &) {}

auto Runs(Command command) {
    return [command](MapperEvening &evening) { evening.mapper->commands[command].trigger(); };
}

void EditNextScene(MapperEvening &evening) {
    const OwnedList<CMatrixScene> &scenes = evening.mapper->project.content.scenes;
    if (scenes.Count() > 0) {
        evening.mapper->ticker.sceneEditing->Open(*scenes.At(evening.round % scenes.Count()));
    }
}

const Place kPlaces[] = {
    {"Anywhere", Stay, "", "CScenesWnd"},
    {"View", Stay, "CDockMatrixViewWnd", "CDockMatrixViewWnd"},
    {"Scenes", Stay, "CDockScenesWnd", "CScenesWnd"},
    {"SceneEditor", EditNextScene, "", "CEditSceneWnd", 14, 25},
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

TEST_P(MapperEvening, NothingThatAUserDoesBreaksTheMapper) {
    const Place &place = GetParam();
    const unsigned seed = EveningSeed(1);
    for (round = 0; round < EveningLength(place.rounds); round++) {
        user->Play(
            qHash(QByteArray(place.name), seed * 1000 + unsigned(round)), place.deeds, [&] { place.opening(*this); },
            place.area);
    }
    EXPECT_EQ(user->Missed(place.reaches), QStringList());
}

INSTANTIATE_TEST_SUITE_P(Places, MapperEvening, testing::ValuesIn(kPlaces), testing::PrintToStringParamName());

// The leak check at the end is the judge.
TEST(Calendars, AKeyBeforeClosingLeavesNothingBehind) {
    CSummerDates dates;
    CSummerDatesDlg dialog(dates, dates, nullptr);
    dialog.show();
    QTest::keyClick(dialog.findChild<QCalendarWidget *>()->findChild<QAbstractItemView *>(), Qt::Key_1);
}
