#include <future>

#include "tests/common/support/media_files.h"
#include "tests/grelmo/program/mapper_program.h"

namespace {

// On the screen, in the default layout.
constexpr QPoint kRedButton(215, 160), kBlueButton(355, 160), kFadeButton(1482, 162);
constexpr QPoint kPlay(597, 804), kRecord(630, 804), kUndo(698, 804), kRemoveBlock(1090, 804), kOpen(597, 844),
    kNewTab(640, 1056), kFirstTab(600, 1056);
// Each block is dropped onto the end of the one before. The music line pushes them down.
constexpr QPoint kRedBlock(790, 945), kFadeBlock(840, 945), kBlueBlock(900, 945), kBelowMusic(20, 47);

struct MapperTimeLine : MapperProgram {
    void DragButton(QPoint from, QPoint to) {
        const QString gesture =
            "mousemove %1 %2 keydown shift mousedown 1 sleep 0.5 keyup shift mousemove %3 %4 sleep 0.3 "
            "mousemove_relative 0 1 sleep 0.3 mouseup 1 sleep 0.3";
        mapper.Display().Tool(gesture.arg(from.x()).arg(from.y()).arg(to.x()).arg(to.y()).split(' '));
    }

    /// What the first pixel goes through on Art-Net from the click on, until it is as `end`: "dark red mixed blue".
    std::string LightsAfter(QPoint click, const QString &end) {
        QStringList lights;
        bool hasClicked = false;
        Arrives(kArtNet, [&](const QByteArray &packet) {
            const int red = quint8(packet[kArtNet.levelsAt]), blue = quint8(packet[kArtNet.levelsAt + 2]);
            const QString light = red && blue ? "mixed" : red ? "red" : blue ? "blue" : "dark";
            if (lights.isEmpty() || lights.last() != light) {
                lights << light;
            }
            if (!std::exchange(hasClicked, true)) {
                clicker = std::async(std::launch::async, [this, click] { mapper.Display().Click(click); });
            }
            return lights.size() > 1 && light == end;
        });
        clicker = {};
        return lights.join(' ').toStdString();
    }

    std::future<void> clicker;  // while the test listens
};

}  // namespace

TEST_F(MapperTimeLine, RedFadesToBlueOverMusicAlsoAfterUndoAndSavingAndPressesAreRecorded) {
    Configure([this](COptionsStore &options) {
        options.wizard = {false, false};
        options.localAddresses.artNet = mapper.Address();
        options.dmx.artNetOut.allUniverses = true;
    });
    WriteProject("Evening.ol4", [](CTestProject &made) {
        made.AddScene("Red", Qt::red);
        made.AddScene("Blue", Qt::blue);
        CTimeLineData &timeLine = made.project.content.timeLines.timeLines[0];
        timeLine.length = 15000;
        timeLine.playFrom = timeLine.loop = false;
    });
    CDisplay &display = mapper.Display();
    const auto playThrough = [&] {
        EXPECT_EQ(LightsAfter(kPlay, "dark"), "dark red mixed blue dark");
        display.Click(kPlay);
    };

    mapper.Start({"Evening.ol4"});
    ASSERT_NE(mapper.WaitForWindow("^Grelmo - Evening"), 0u);
    ASSERT_TRUE(Arrives(kArtNet, [](const QByteArray &) { return true; }));
    DragButton(kRedButton, kRedBlock);
    DragButton(kFadeButton, kFadeBlock);
    DragButton(kBlueButton, kBlueBlock);
    display.Click(kOpen);
    ASSERT_TRUE(mapper.EnterFile("^Open media", MakeMedia("evening.wav", Clicks(10))));
    ASSERT_NE(mapper.WaitForWindow("^Grelmo - Evening"), 0u);
    playThrough();

    display.Click(kBlueBlock + kBelowMusic);
    display.Click(kRemoveBlock);
    EXPECT_EQ(LightsAfter(kPlay, "dark"), "dark red dark");
    display.Click(kPlay);
    display.Click(kUndo);

    display.Click(kNewTab);
    display.Click(kRecord);
    EXPECT_EQ(LightsAfter(kBlueButton, "blue"), "dark blue");
    EXPECT_EQ(LightsAfter(kRedButton, "red"), "blue red");
    EXPECT_EQ(LightsAfter(kPlay, "dark"), "red dark");
    display.Click(kFirstTab);
    display.Key("ctrl+s");
    ASSERT_EQ(mapper.Close(), 0);

    {
        CTestProject saved;
        ASSERT_TRUE(saved.project.files.Open(mapper.Home() + "/Evening.ol4").ok);
        const auto &timeLines = saved.project.content.timeLines.timeLines;
        EXPECT_EQ(timeLines.at(0).tracks.at(0).blocks.at(0).stop, 10000);
        const auto &recorded = timeLines.at(1).tracks.at(0).blocks;
        ASSERT_EQ(recorded.size(), 2u);
        EXPECT_EQ(recorded[0].scene->name + recorded[1].scene->name, "BlueRed");
        EXPECT_EQ(recorded[0].stop, recorded[1].start);
    }

    mapper.Start({"Evening.ol4"});
    ASSERT_NE(mapper.WaitForWindow("^Grelmo - Evening"), 0u);
    playThrough();
    EXPECT_EQ(mapper.Close(), 0);
}
