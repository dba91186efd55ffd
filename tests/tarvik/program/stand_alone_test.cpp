#include <gtest/gtest.h>

#include <QDir>
#include <QTest>

#include "tests/harness/network.h"
#include "tests/standin/interface_rack.h"
#include "tests/standin/show_image.h"
#include "tests/tarvik/program/desk_program.h"

namespace {

enum Block { kSceneHead = 0x50, kTrigger = 0x60, kStep = 0x70 };

// On the screen.
constexpr QPoint kNetworkChoiceOfWizard(676, 494), kStandAloneButton(535, 60);
// In the stand-alone window.
constexpr QPoint kFirstScene(86, 207), kSceneDown(68, 453), kButtonOne(552, 280), kWrite(574, 691);
constexpr QPoint kStartSchedule(744, 358), kRepeat(744, 461), kDailyHour(856, 600);
constexpr QPoint kClockTab(691, 19), kSetCurrentTime(1061, 109);
// In the dialog that asks where to write.
constexpr QPoint kExternalCard(186, 304), kOk(380, 449);

const QString kWindow = "^Stand alone mode", kQuestion = "^Save in Memory";

struct StandAloneProgram : testing::Test {
    static bool Soon(const std::function<bool()> &isSo) { return QTest::qWaitFor(isSo, 60000); }
    bool IsShown(const QString &title) { return desk.Display().IsShown(title); }
    void DragScene(const QPoint &from, const QPoint &to) {
        const QString window = QString::number(desk.WaitForWindow(kWindow));
        QStringList words;
        for (int i = 0; i <= 4; ++i) {
            const QPoint point = from + (to - from) * i / 4;
            words << "mousemove"
                  << "--window" << window << QString::number(point.x()) << QString::number(point.y());
            words << (i == 0 ? QStringList{"mousedown", "1"} : QStringList{"sleep", "0.2"});
        }
        desk.Display().Tool(words << "mouseup"
                                  << "1");
    }
    /// With the first steps of a new user, since his settings don't exist or have the wizard on.
    void OpenStandAloneWindow() {
        desk.Start({"Club.ol3"});
        ASSERT_NE(desk.WaitForWindow("^Tarvik"), 0u);
        desk.Display().Click(kNetworkChoiceOfWizard);
        ASSERT_TRUE(Until([this] { return IsShown("^Tarvik - "); }, [this] { desk.Display().Key("Return"); }, 2000));
        desk.WaitForWindow("^Tarvik - ");
        desk.Display().Click(kStandAloneButton);
    }
    bool AskWhereToWrite() {
        return Until([this] { return IsShown(kQuestion); }, [this] { desk.ClickIn(kWindow, kWrite); }, 2000);
    }
    /// The box that says where the show is now. The progress before it has the same title and ignores the key.
    bool CloseSuccess(const QString &title) {
        return Until([&] { return !IsShown(title); }, [this] { desk.Display().Key("Return"); }, 2000);
    }
    void WriteCard(ShowImage &image) {
        const QString path = desk.Home() + "/sdcardshowv2.sdq";
        QFile::remove(path);
        ASSERT_TRUE(AskWhereToWrite());
        desk.ClickIn(kQuestion, kExternalCard);
        desk.ClickIn(kQuestion, kOk);
        ASSERT_NE(desk.WaitForWindow("^Select a SD Card drive"), 0u);
        desk.Display().Type(desk.Home());
        ASSERT_TRUE(Until([this] { return !IsShown("^Select a SD"); }, [this] { desk.Display().Key("Return"); }, 2000));
        ASSERT_TRUE(Soon([&] { return QFile::exists(path); }));
        ASSERT_TRUE(CloseSuccess("^Save on external"));
        image = ShowImage::ReadFile(path);
        ASSERT_EQ(image.fault, "");
    }
    template <class Look>
    auto Interface(Look look) {
        return rack.With(0, look);
    }
    CShowMemory Memory() {
        return Interface([](const CWiredInterface &it) { return it.memory; });
    }

    CDeskProgram desk;
    CInterfaceRack rack{"10.0.0.255"};
};

}  // namespace

TEST_F(StandAloneProgram, TwoScenesGoIntoAnInterfaceAndOntoACard) {
    ASSERT_TRUE(QFile::remove(desk.Folder() + "/Tarvik.ini"));
    desk.WriteShow("Club.ol3", [](ShowBuilder &show) {
        CFixture &par = show.AddFixture(GenericProfile::Rgb, 0, 0);
        CScene &red = show.AddScene("Red"), &chase = show.AddScene("Chase");
        show.AddStep(red, 0, 1000, {{par, {200, 0, 0}}});
        show.AddStep(chase, 0, 400, {{par, {1, 2, 3}}});
        show.AddStep(chase, 80, 400, {{par, {4, 5, 6}}});
        red.triggers[CScene::StartTrigger].SetShortCut("F5");
    });
    rack.Add(TestNetwork::kTestAddress);
    ASSERT_NO_FATAL_FAILURE(OpenStandAloneWindow());

    desk.ClickIn(kWindow, kSceneDown);
    DragScene(kFirstScene, kButtonOne);
    ASSERT_TRUE(AskWhereToWrite());
    desk.ClickIn(kQuestion, kOk);
    ASSERT_TRUE(Soon([this] { return !Memory().Block(kStep, 1, 2, 1).isEmpty(); }));
    ASSERT_TRUE(CloseSuccess(kQuestion));
    EXPECT_TRUE(Memory().Block(kSceneHead, 0, 1).contains("Red") && Memory().Block(kSceneHead, 0, 2).contains("Chase"));
    EXPECT_EQ(Memory().Block(kStep, 1, 2, 1).left(8).toHex(), "0002000a04050600");
    EXPECT_EQ(Memory().Block(kTrigger, 0, 2).left(2).toHex(), "0001");

    desk.WaitForWindow(kWindow);
    desk.Display().Key("F5");
    EXPECT_TRUE(Soon([this] { return Interface([](auto &it) { return it.outputs[0].startsWith(char(200)); }); }));

    for (const QPoint &place : {kStartSchedule, kRepeat, kDailyHour}) {
        desk.ClickIn(kWindow, place);
    }
    desk.Display().Key("ctrl+a");
    desk.Display().Type("20\t0");
    desk.ClickIn(kWindow, kClockTab);
    desk.ClickIn(kWindow, kSetCurrentTime);
    EXPECT_TRUE(Soon([this] { return Memory().Clock(CInterfaceRack::NowUs() / 1000).date() == QDate::currentDate(); }));

    ShowImage image;
    ASSERT_NO_FATAL_FAILURE(WriteCard(image));
    const auto summary = [](const ShowImage &it) {
        const ShowImage::Scene &chase = it.scenes.at(1);
        return std::tuple(it.scenes.at(0).name, chase.name, chase.startTime, chase.weekDays, it.buttons[0][1],
                          chase.steps.at(1).levels.at(0).left(4).toHex());
    };
    const auto expected = std::tuple("Red", "Chase", QTime(20, 0), 0x7F, 2, "04050600");
    EXPECT_EQ(summary(image), expected);
    EXPECT_EQ(Interface([](auto &it) { return it.complaints.join(", "); }), "");

    ShowBuilder reopened;
    const QStringList backups = QDir(desk.Home()).entryList({"Club_backup_*.ol3"});
    ASSERT_TRUE(reopened.show.LoadFromFile(desk.Home() + '/' + backups.value(0)).ok);
    const CScene &saved = *reopened.Page().scenes.At(1);
    EXPECT_TRUE(saved.memory && saved.timeTrigger.button == 0 && saved.timeTrigger.startTime == QTime(20, 0));
    EXPECT_TRUE(IsShown("^Tarvik - Club.ol3"));

    desk.WaitForWindow(kWindow);
    desk.Display().Key("ctrl+s");
    ASSERT_EQ(desk.Close(), 0);
    ASSERT_NO_FATAL_FAILURE(OpenStandAloneWindow());
    ASSERT_NO_FATAL_FAILURE(WriteCard(image));
    EXPECT_EQ(summary(image), expected);
    EXPECT_EQ(desk.Close(), 0);
}
