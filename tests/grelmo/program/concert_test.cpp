#include "tests/grelmo/program/mapper_program.h"
#include "tests/harness/operator.h"
#include "tests/harness/wire.h"

namespace {

constexpr quint8 kLight = 200;  // the red that all scenes have; the green tells which one is seen
constexpr int kFadeMs = 1200, kBlockMs = 1500;
const QString kKeys = "asdfgh";  // each is a scene's
constexpr int kFlash = 6;        // the scene that plays as long as its key is held

/// The wall in strips of ten rows, from the top. Its pixels are wired by columns, so all begin in the first universe.
enum Part { kFloor, kBar, kStage, kTimeLine, kParts };
constexpr int kRows = 10;

constexpr int RedOf(Part part) {
    return 3 * kRows * part;
}
constexpr int GreenOf(Part part) {
    return RedOf(part) + 1;
}
constexpr quint8 Green(int scene) {
    return quint8(30 * (scene + 1));
}

void FillProject(CTestProject &club) {
    ProjectContent &content = club.project.content;
    content.scenes.At(0)->triggers.SetShortCut("b");
    const auto add = [&club](const QString &key, int green) -> CMatrixScene & {
        CMatrixScene &scene = club.Scene(club.AddScene(key, QColor(kLight, green, 0)));
        scene.triggers.SetShortCut(key);
        return scene;
    };
    for (int scene = 0; scene < kKeys.size(); ++scene) {
        add(kKeys.mid(scene, 1), Green(scene));
    }
    add("k", Green(kFlash)).triggers.autoRelease = true;
    CTransition &fade = club.AddTransition(kFadeMs);
    fade.triggers.SetShortCut("p");

    std::vector<CMatrixSelection *> parts;
    for (int part = 0; part < kParts; ++part) {
        parts.push_back(&club.AddSelection({{0, part * kRows, 50, kRows}}));
        parts.back()->triggers.SetShortCut(QString::number(part + 1));
    }
    club.AddSelection({{0, 0, 50, 50}}).triggers.SetShortCut("0");

    CTriggerButtonData &button = *content.triggerButtons.Append(std::make_unique<CTriggerButtonData>("Stage"));
    button.triggers.SetShortCut("x");
    CTriggerEntry &entry = button.AddEntry(*parts[kStage]);
    entry.type = CTriggerEntry::Type::StartAndStop;
    entry.scene = &add("y", 0);
    entry.fadeIn = entry.fadeOut = &fade;

    CTimeLineData &timeLine = content.timeLines.timeLines[0];
    timeLine.length = 2 * kBlockMs;
    timeLine.keepPlaying = true;  // else its stop would release all other scenes too
    timeLine.tracks.resize(1);
    for (const int start : {0, kBlockMs}) {
        CTimeBlockRecord &block = timeLine.tracks[0].blocks.emplace_back();
        block.start = start;
        block.length = kBlockMs;
        block.stop = block.start + kBlockMs;
        block.scene = &add("Block", 0);
        block.selection.CopyAreas(*parts[kTimeLine]);
    }
}

/// He knows what plays on the floor and at the bar: the last two scenes that he has started there, the upper one seen.
class CMapperOperator : public COperator {
public:
    CMapperOperator(CDisplay &keyboard, const CWire &theWire) : COperator(keyboard), wire(theWire) {}

    void Choose(Part part) {
        display.Key(QString::number(part + 1));
        playing = &parts[part];
    }
    /// Until something plays there, and from then on never the upper scene, which would go out.
    void TakeOver(int presses) {
        while (playing->empty()) {
            Press(1);
        }
        staysLit = true;
        Press(presses);
        staysLit = false;
    }
    void Flash(const std::function<void()> &meanwhile) {
        display.Tool({"keydown", "k"});
        Start(kFlash);
        meanwhile();
        display.Tool({"keyup", "k"});
        playing->erase(std::remove(playing->begin(), playing->end(), kFlash), playing->end());
    }
    /// All in: on its way, the green of one scene can be that of another for a moment.
    bool SeesHisScenes() const {
        return std::all_of(std::begin(kPlayed), std::end(kPlayed), [this](Part part) {
            const std::vector<int> &scenes = parts[part];
            return wire.WaitForLevel(RedOf(part), scenes.empty() ? 0 : kLight) &&
                   wire.WaitForLevel(GreenOf(part), scenes.empty() ? 0 : Green(scenes.back()));
        });
    }

private:
    static constexpr Part kPlayed[] = {kFloor, kBar};

    QString Next() override {
        int scene = Dice(kKeys.size());
        if (playing->empty() || playing->back() != scene) {
            Start(scene);
        } else if (staysLit) {
            scene = (scene + 1) % kKeys.size();
            Start(scene);
        } else {
            playing->pop_back();
        }
        return kKeys.mid(scene, 1);
    }
    void Start(int scene) {
        playing->erase(std::remove(playing->begin(), playing->end(), scene), playing->end());
        playing->push_back(scene);
        if (playing->size() > 2) {
            playing->erase(playing->begin());
        }
    }

    const CWire &wire;
    std::array<std::vector<int>, kParts> parts;
    std::vector<int> *playing = &parts[kFloor];
    bool staysLit = false;
};

}  // namespace

TEST_F(MapperProgram, AsInAClubEachPressCountsAndNoLightFlickers) {
    WriteProject("Club.ol4", FillProject);
    Configure([this](COptionsStore &options) {
        options.wizard = {false, false};
        options.localAddresses.artNet = mapper.Address();
        options.timeLineTriggers.play.SetShortCut("t");
        options.timeLineTriggers.stop.SetShortCut("z");
        options.beatTriggers.tap.SetShortCut("m");
        options.beat.enabled = true;
    });
    CWire wire;
    mapper.Start({"Club.ol4"});
    ASSERT_NE(mapper.WaitForWindow("^Grelmo - Club"), 0u) << mapper.Output().toStdString();
    ASSERT_TRUE(wire.WaitForLevel(0, 0));
    wire.Record();
    CDisplay &display = mapper.Display();
    CMapperOperator user(display, wire);
    const auto frames = [&wire] { return wire.Recorded().size(); };

    for (int song = 0; song < COperator::Songs(); ++song) {
        SCOPED_TRACE(song);
        for (const Part part : {kFloor, kBar}) {
            user.Choose(part);
            user.Press(10 + user.Dice(10));
            user.Hold();
            EXPECT_TRUE(user.SeesHisScenes());
            user.Flash([&] { EXPECT_TRUE(wire.WaitForLevel(GreenOf(part), Green(kFlash))); });
            EXPECT_TRUE(user.SeesHisScenes());
        }

        // The next scene before the last one is in, beside a time line and a button that fades its own.
        display.Key("p");
        user.TakeOver(1);
        EXPECT_TRUE(user.SeesHisScenes());
        const size_t before = frames();
        display.Key("t");
        display.Key("x");
        user.TakeOver(10 + user.Dice(10));
        user.Tap("m");
        EXPECT_TRUE(wire.WaitForLevel(RedOf(kStage), kLight));
        EXPECT_TRUE(user.SeesHisScenes());
        const std::vector<CWire::Frame> recorded = wire.Recorded();
        bool hasTimeLine = false;
        for (size_t i = before; i < recorded.size(); ++i) {
            ASSERT_NEAR(recorded[i].Level(RedOf(kBar)), kLight, 5) << "at frame " << i - before;
            hasTimeLine |= recorded[i].Level(RedOf(kTimeLine)) > 0;
            ASSERT_EQ(recorded[i].Level(RedOf(kTimeLine)), hasTimeLine ? kLight : 0) << "at frame " << i - before;
        }
        EXPECT_TRUE(hasTimeLine);
        display.Key("p");

        display.Key("0");
        display.Key("z");
        display.Key("b");
        EXPECT_TRUE(wire.StaysDark([] { QThread::msleep(1000); }));
        display.Key("b");
        EXPECT_TRUE(user.SeesHisScenes());
        display.Key("x");
        EXPECT_TRUE(wire.WaitForLevel(RedOf(kStage), 0));
    }
    EXPECT_EQ(mapper.Close(), 0);
}
