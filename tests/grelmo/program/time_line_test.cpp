/*
 * Builds a time line in the running program by drag and drop and judges it by the Art-Net packets
 * it sends. LightsAfter listens on a second thread, presses a control and returns the sequence of
 * states of the first pixel, such as "dark red mixed blue". The test plays the line, removes a
 * block and undoes that, records presses on a second line, then saves and restarts. The last
 * playback works from the saved file, so it also shows that the undo reached the disk.
 */
#include <atomic>
#include <future>

#include "tests/common/support/media_files.h"
#include "tests/grelmo/program/mapper_program.h"

namespace {

// In the time line. Each block is dropped onto the end of the one before.
constexpr QPoint kRedBlock(12, 14), kFadeBlock(62, 14), kBlueBlock(122, 14);
constexpr QPoint kNextTab(40, 0);  // from a tab's name

struct MapperTimeLine : MapperProgram {
    /// What the first pixel goes through on Art-Net when a control is pressed, until it is as `end`:
    /// "dark red mixed blue".
    std::string LightsAfter(const QString &control, const QString &end) {
        QStringList lights;
        // Atomic because the listener sets it while this thread polls it. `lights` needs no such
        // care: this thread reads it after the wait, when the listener has finished.
        std::atomic<bool> hears{false};
        const std::future<void> listener = std::async(std::launch::async, [&] {
            Arrives(kArtNet, [&](const QByteArray &packet) {
                const int red = quint8(packet[kArtNet.levelsAt]), blue = quint8(packet[kArtNet.levelsAt + 2]);
                // Any level above 0 counts, so (120, 0, 135) is "mixed" and (1, 0, 0) is already
                // "red". Green is not looked at.
                const QString light = red && blue ? "mixed" : red ? "red" : blue ? "blue" : "dark";
                // Packets repeat the same state many times; just the changes are kept.
                if (lights.isEmpty() || lights.last() != light) {
                    lights << light;
                }
                hears = true;
                // Without the size check, a run that starts dark and is to end dark would be over
                // at its first packet.
                return lights.size() > 1 && light == end;
            });
        });
        // The press waits for the first packet, or the state before it would be absent from the
        // list.
        EXPECT_TRUE(Until([&] { return hears.load(); }));
        mapper.Press(control);
        listener.wait();
        return lights.join(' ').toStdString();
    }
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
        // With looping on, the red would come round again and the sequence would not end in the
        // dark.
        timeLine.playFrom = timeLine.loop = false;
    });
    CDisplay &display = mapper.Display();
    const auto playThrough = [&] {
        EXPECT_EQ(LightsAfter("CTransportBar/Play", "dark"), "dark red mixed blue dark");
        mapper.Press("CTransportBar/Stop");
    };

    mapper.Start({"Evening.ol4"});
    ASSERT_NE(mapper.WaitForWindow("^Grelmo - Evening"), 0u);
    ASSERT_TRUE(Arrives(kArtNet, [](const QByteArray &) { return true; }));
    for (const auto &[button, place] : {std::pair("CScenesWnd/Red", kRedBlock),
                                        {"CTransitionsWnd/Fade 1", kFadeBlock},
                                        {"CScenesWnd/Blue", kBlueBlock}}) {
        mapper.DragAndDrop(mapper.Find(button).center(), mapper.Find("CTimeLineCtrl").topLeft() + place);
    }
    mapper.Press("CTransportBar/Open");
    ASSERT_TRUE(mapper.EnterFile("^Open media", MakeMedia("evening.wav", Clicks(10))));
    ASSERT_NE(mapper.WaitForWindow("^Grelmo - Evening"), 0u);
    playThrough();

    Press({"CTimeLineCtrl/Blue", "CBlockBar/Remove"});
    // Without blue the fade has no scene to lead to, so "mixed" drops out along with "blue".
    EXPECT_EQ(LightsAfter("CTransportBar/Play", "dark"), "dark red dark");
    Press({"CTransportBar/Stop", "CTransportBar/Undo"});

    display.Click(mapper.Find("CTabStrip/New").center() + kNextTab);  // the one that adds a time line
    mapper.Press("CTransportBar/Record");
    // Each of these calls begins with the state the previous one ended in, which chains the three:
    // dark, blue, red, dark.
    EXPECT_EQ(LightsAfter("CScenesWnd/Blue", "blue"), "dark blue");
    EXPECT_EQ(LightsAfter("CScenesWnd/Red", "red"), "blue red");
    EXPECT_EQ(LightsAfter("CTransportBar/Stop", "dark"), "red dark");
    // Makes the first time line current again before saving, since the playback after the restart
    // uses the line that is open.
    mapper.Press("CTabStrip/New");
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
        // The second press ends the first block, so the two must meet without gap or overlap.
        EXPECT_EQ(recorded[0].stop, recorded[1].start);
    }

    mapper.Start({"Evening.ol4"});
    ASSERT_NE(mapper.WaitForWindow("^Grelmo - Evening"), 0u);
    playThrough();
    EXPECT_EQ(mapper.Close(), 0);
}
