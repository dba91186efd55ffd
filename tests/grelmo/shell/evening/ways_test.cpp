/*
 * Random sequences of scene switches are played on one running program, and the light that it
 * sends out is compared between two runs. WriteWall saves a project in which each scene answers to
 * its own key, note, DMX channel, button and time block, and SetUp starts the program with it.
 * FindDifference passes a list of deeds through Do, first as plain clicks, then by the drawn Way
 * and Road, and stops at the first deed that differs. Both runs begin with ReleaseAll, since
 * playing scenes, a pause, the fader and the levels would carry over.
 */
#include "grelmo/effects/steps/step_effect.h"
#include "grelmo/engine/dmx_thread.h"
#include "grelmo/widgets/sliders/round_slider.h"
#include "grelmo/windows/scenes/dock_scenes_wnd.h"
#include "grelmo/windows/scenes/scenes_wnd.h"
#include "grelmo/windows/selections/selection_commands.h"
#include "grelmo/windows/timeline/dock_time_line_wnd.h"
#include "grelmo/windows/transitions/dock_play_transition_wnd.h"
#include "grelmo/windows/triggers/dock_triggers_wnd.h"
#include "tests/grelmo/shell/evening/mapper_evening.h"

// Who wishes a scene on, off or over another one gets the same light by whichever way. Scenes are switched by chance:
// first all with clicks and fades that run by themselves, then in all ways that the mapper has.

namespace {

constexpr int kSequences = 30, kWishes = 8;
// Tick goes in steps of 25 ms, so this fade takes 16 of them and half of it 8.
constexpr int kFadeMs = 400;
constexpr int kBlockMs = 1000;  // the time line has a block for each scene, and then nothing
constexpr int kFader = 7, kUniverse = 253;

// The index here is also the scene's place in the project, its F key, MIDI note, DMX channel,
// trigger button and time block. The steps have to stay last, as WriteWall gives its step effect
// to the last scene.
const struct {
    const char *name;
    QColor color;
    bool isOnPart;  // else it plays on the whole wall
} kScenes[] = {{"Amber", {255, 120, 0}, false},
               {"Blue", {0, 0, 255}, false},
               {"White", {255, 255, 255}, false},
               {"Green", {0, 200, 0}, true},
               {"Steps", {90, 90, 0}, true}};
constexpr int kSceneCount = int(std::size(kScenes));

/// Of a pixel in the part, one beside it, and one in the shape that the steps draw over both.
using Light = std::array<QRgb, 3>;

bool IsSame(const Light &a, const Light &b, int tolerance) {
    return std::equal(a.begin(), a.end(), b.begin(), [=](QRgb x, QRgb y) { return IsNear(x, y, tolerance); });
}

struct Way;
struct Road;
// The test fills in the first three, and Do writes the rest. The pointers lead into the static
// tables kWays and kRoads, so they stay valid when a list of deeds is copied.
struct Deed {
    int scene;
    const Way *way;
    const Road *road;
    Light halfWay{}, end{};  // what it has led to
    bool isOn = false;
};

struct Ways : MapperEvening {
    void SetUp() override {
        playground.Reset();
        WriteWall();
        Start(file);
        // The full MIDI range covers the whole slider, so MoveFader reaches its ends with 0 and
        // 127.
        mapper->options.transitionTriggers.slider.midiIn = {0, kFader, 0, 127, false, CMidiTrigger::Controller};
        Take(scenes, "Effects"), Take(buttons, "Triggers"), Take(timeLines, "Timeline"), Take(transitions, "Slider");
        slider = static_cast<CCustomHSlider *>(transitions->findChild<CPrecisionSlider *>());
    }
    template <class Dock>
    void Take(Dock *&dock, const char *name) {
        // The cast checks nothing, so the name has to belong to a dock of just this type.
        dock = static_cast<Dock *>(mapper->findChild<QDockWidget *>(name));
    }

    // The order of the loop is what ties a scene to its triggers: button i, block i, note i and
    // channel i all lead to scene i.
    void WriteWall() {
        CTestProject made;
        // The part is the left half, columns 0 to 5 of 12. Look reads pixel 0 inside it and pixel
        // 11 beside it.
        made.AddMatrix({12, 4}, 0);
        CTransition &fade = made.AddTransition(kFadeMs);
        CMatrixSelection &part = made.AddSelection({{0, 0, 6, 4}});
        made.project.content.timeLines.timeLines.resize(1);
        CTimeLineData &timeLine = made.project.content.timeLines.timeLines[0];
        // The last block ends at 4500 ms. The rest leaves room to play from 5000 ms on, where the
        // time line runs but shows nothing.
        timeLine.length = 100 * kBlockMs;
        timeLine.playFrom = false;
        timeLine.keepPlaying = true;
        timeLine.tracks.resize(1);
        for (int i = 0; i < kSceneCount; ++i) {
            CMatrixScene &scene = made.Scene(made.AddScene(kScenes[i].name, kScenes[i].color));
            scene.triggers.SetShortCut(QStringLiteral("F%1").arg(i + 1));
            scene.triggers.midiIn = {0, quint8(i), 1, 127, false, CMidiTrigger::Note};
            // The levels sent are 0 and 255, one on each side of the threshold of 127.
            scene.triggers.dmxIn = {kUniverse, i, 127, 127, 255, CDmxTrigger::Level};
            const CMatrixSelection &where = kScenes[i].isOnPart ? part : made.project.choices.WholeSelection();
            CTriggerEntry &entry =
                made.project.content.triggerButtons.Append(std::make_unique<CTriggerButtonData>())->AddEntry(where);
            entry.type = CTriggerEntry::Type::StartAndStop;
            entry.scene = &scene;
            entry.fadeIn = entry.fadeOut = &fade;
            CTimeBlockRecord &block = timeLine.tracks[0].blocks.emplace_back(CTimeBlock::Scene);
            block.start = i * kBlockMs;
            block.length = kBlockMs / 2;
            block.scene = &scene;
            block.selection.CopyAreas(where);
        }
        auto steps = std::make_unique<CStepEffect>();
        // The shape covers columns 3 to 8. Within the part that leaves columns 3 to 5, so pixel 4
        // shows the step and pixel 0 doesn't.
        steps->NewStep(0, nullptr)->DrawShape({3, 0, 6, 4}, kScenes[kSceneCount - 1].color, {}, {12, 4});
        made.Scene(kSceneCount - 1).layers[0] = std::move(steps);
        ASSERT_TRUE(made.project.files.SaveNow(file).ok);
    }

    CPlayback &Playback() { return mapper->project.playback; }
    // Rounds up to whole steps: 60 ms become three ticks, 75 ms. Events are handled once, after
    // the last tick.
    void Tick(int ms = 25) {
        for (; ms > 0; ms -= 25) {
            mapper->ticker.Tick(25);
        }
        QCoreApplication::processEvents();
    }
    // Reads three bytes per pixel of the first row: pixel 4 begins at byte 12, pixel 11 at byte
    // 33.
    Light Look() const {
        const quint8 *sent = mapper->project.universes.output.data();
        const auto at = [sent](int pixel) { return qRgb(sent[3 * pixel], sent[3 * pixel + 1], sent[3 * pixel + 2]); };
        return {at(0), at(11), at(4)};
    }
    // Sends the levels of all scenes together, so the channels that nobody moves keep theirs. The
    // tick lets the change take effect.
    void SendDmx() {
        mapper->dmxThread->Input().Set(kUniverse, levels.data(), kSceneCount);
        mapper->triggerInputs.UniverseChanged(kUniverse);
        Tick();
    }
    void PlayTimeLine(int from, int ms) {
        timeLines->CurrentTab()->Transport().StartPlaying();
        timeLines->CurrentTab()->Transport().SetPosition(from);
        Tick(ms);
    }

    // Pause is a toggle. Pressed without a pause, it would begin one.
    void EndPause() {
        if (Playback().transitionsPaused) {
            transitions->Pause();
        }
    }
    // Brings the program back to the same start before a run. The release is only queued, so a
    // tick has to carry it out before the rest is reset.
    void ReleaseAll() {
        Playback().QueueReleaseAll();
        Tick();
        EndPause();
        mapper->project.choices.SetCurrentTransition(mapper->project.content.transitions.At(0));
        SendFader(0);
        levels = {};
        SendDmx();
    }

    // --- How a scene comes or goes. Who pushes the transition on does nothing when it is over already.

    bool IsOnItsWay() const {
        // There may be no transition at all, or one that has ended or has just got to its end.
        const CTransition *playing = mapper->project.choices.playingTransition;
        return playing && !playing->ended && playing->Progress() < 1;
    }
    void Wait() {}
    void Pause() { transitions->Pause(); }
    void PressArrow() {
        if (IsOnItsWay()) {
            goal > 0 ? transitions->Play() : transitions->PlayBack();
        }
    }
    // The wait is as long as a whole fade, so a pause that doesn't hold would be over before the
    // arrow is pressed.
    void PauseAndPressArrow() {
        Pause();
        Tick(kFadeMs);
        PressArrow();
    }
    void DragSlider() {
        if (!IsOnItsWay()) {
            return;
        }
        // The middle of the handle moves between two points that lie half the height inside the
        // ends. With a width of 220 and a height of 20, the value 50 is at 10 + 200 * 50 / 100 =
        // 110.
        const int inset = slider->height() / 2, length = slider->width() - 2 * inset;
        QPoint hand(inset + length * slider->Value() / 100, inset);
        QTest::mousePress(slider, Qt::LeftButton, {}, hand);
        // The first tick comes between the press and the first move. Each move covers a quarter of
        // the way, and the loop also ends when the slider lets go by itself.
        for (Tick(); slider->IsDragging() && slider->Value() != goal; Tick()) {
            hand.rx() += goal > 0 ? length / 4 : -length / 4;
            QMouseEvent move(QEvent::MouseMove, hand, slider->mapToGlobal(hand), Qt::NoButton, Qt::LeftButton, {});
            QCoreApplication::sendEvent(slider, &move);
        }
        QTest::mouseRelease(slider, Qt::LeftButton, {}, hand);
    }
    void SendFader(int level) {
        // A level that is already there is not sent again, but time passes all the same.
        if (std::exchange(fader, level) != level) {
            emit mapper->midiIn.controlChange(0, kFader, uchar(level));
        }
        Tick();
    }
    void MoveFader() {
        const int to = goal > 0 ? 127 : 0;
        if (fader == to) {
            return DragSlider();  // it can't be moved there
        }
        // From 0 to 127 this takes eight messages, seven of 16 and one of 15. The fader stays
        // where it is if the transition ends sooner.
        while (IsOnItsWay() && fader != to) {
            SendFader(fader + std::clamp(to - fader, -16, 16));
        }
    }
    void PauseAndPlayTimeLine() {
        Pause();
        PlayTimeLine(kSceneCount * kBlockMs, 25);
    }
    void TrembleAndStopTimeLine() {
        Tick(kFadeMs);
        // Flipping the lowest bit twice goes from 0 to 1 and back, or from 127 to 126 and back, so
        // the fader ends where it was.
        SendFader(fader ^ 1);
        SendFader(fader ^ 1);
        timeLines->StopAll();
    }

    // Defined below the tables, because both need the complete kWays and kRoads.
    void Do(Deed &deed, bool plainly);
    std::string FindDifference(std::vector<Deed> deeds);

    CDockScenesWnd *scenes = nullptr;
    CDockTriggersWnd *buttons = nullptr;
    CDockTimeLineWnd *timeLines = nullptr;
    CDockPlayTransitionWnd *transitions = nullptr;
    CCustomHSlider *slider = nullptr;
    int goal = 0;  // the end of the slider that the transition leads to
    int fader = 0;
    std::array<quint8, kSceneCount> levels{};
};

/// What switches a scene.
const struct Way {
    const char *name;
    // Ways that toggle leave out the wish and just press; Do makes sure that a press leads to the
    // same.
    void (*run)(Ways &ways, int scene, bool on);
    bool raises = true;  // else it stops a scene that plays below another, or leaves it there
    // When this is false, FindDifference leaves out the light half way and compares the end alone.
    bool fades = true;
    bool isForPart = true;  // else what it hides elsewhere would come back later, but not after a click
} kWays[] = {
    {"click",
     [](Ways &ways, int scene, bool) {
         CScenesWnd &panel = ways.scenes->Panel();
         QTest::mouseClick(&panel, Qt::LeftButton, {}, panel.ButtonRect(scene).center());
     }},
    {"key", [](Ways &ways, int scene, bool) { QTest::keyClick(ways.mapper.get(), Qt::Key(Qt::Key_F1 + scene)); }},
    {"MIDI",
     [](Ways &ways, int scene, bool) {
         emit ways.mapper->midiIn.noteOn(0, uchar(scene), 100);
         emit ways.mapper->midiIn.noteOff(0, uchar(scene), 0);
     }},
    {"DMX",
     [](Ways &ways, int scene, bool on) {
         // The opposite level goes first, so the threshold is crossed even if the channel already
         // stood at the wanted level.
         for (const bool up : {!on, on}) {
             ways.levels[size_t(scene)] = up ? 255 : 0;
             ways.SendDmx();
         }
     },
     false},
    {"remote", [](Ways &ways, int scene, bool on) { ways.scenes->OnRemoteScene(scene + 1, on); }, false},
    {"trigger button", [](Ways &ways, int scene, bool) { ways.buttons->player.ActivateTriggerButton(scene, true); },
     false},
    {"schedule",
     [](Ways &ways, int scene, bool on) {
         ways.buttons->player.ActivateTriggerButton(scene, on, CTriggerButtonPlayer::By::Calendar);
     }},
    {"time line",  // stopped in the scene's block, or behind it
     [](Ways &ways, int scene, bool on) {
         // A block fills the first half of its second: 250 ms in, the scene plays, and after 750
         // ms it is over. For scene 2 these are 2250 and 2750 ms.
         ways.PlayTimeLine(scene * kBlockMs, on ? kBlockMs / 4 : kBlockMs * 3 / 4);
         ways.timeLines->StopAll();
     },
     true, false, false},
};

/// How it comes or goes then.
const struct Road {
    const char *name;
    // Runs before the scene is switched. The light half way is compared only if this is Wait, as a
    // held transition hasn't begun by then.
    void (Ways::*before)();
    void (Ways::*halfWay)();
} kRoads[] = {
    {"by itself", &Ways::Wait, &Ways::Wait},
    {"held, then dragged", &Ways::Pause, &Ways::DragSlider},
    {"held, then by fader", &Ways::Pause, &Ways::MoveFader},
    {"held, then by arrow", &Ways::Pause, &Ways::PressArrow},
    {"dragged from half way on", &Ways::Wait, &Ways::DragSlider},
    {"halted half way, then by arrow", &Ways::Wait, &Ways::PauseAndPressArrow},
    {"held under a time line while the fader trembles", &Ways::PauseAndPlayTimeLine, &Ways::TrembleAndStopTimeLine},
};

// Carries out one deed and notes its light half way and at the end. A plain one is a click that
// fades by itself.
void Ways::Do(Deed &deed, bool plainly) {
    CProject &project = mapper->project;
    CMatrixSelection &where =
        kScenes[deed.scene].isOnPart ? *project.content.selections.At(0) : project.choices.WholeSelection();
    if (&project.choices.Selection() != &where) {
        ChooseSelection(where);
    }
    const CSceneRenderer *item = Playback().ItemOf(*project.content.scenes.At(deed.scene));
    const bool isCovered = item && !project.playSlots.IsOnTop(*item);
    // Says whether the way does here what a click would do. If not, for instance a remote command
    // for a covered scene, a click takes its place but the road is kept.
    const bool isSame = (deed.way->raises || !isCovered) && (deed.way->isForPart || !kScenes[deed.scene].isOnPart);
    const Way &way = plainly || !isSame ? kWays[0] : *deed.way;
    const Road &road = plainly ? kRoads[0] : *deed.road;
    (this->*road.before)();
    // A scene that doesn't play or lies below another is wished on; one on top is wished off.
    way.run(*this, deed.scene, !item || isCovered);
    Tick();
    // Has to be read after the tick that starts the transition and before it gets far: the handle
    // is still near the end that it leaves, so the other end is the goal.
    goal = slider->Value() < 50 ? 100 : 0;
    Tick(kFadeMs / 2);
    deed.halfWay = Look();
    (this->*road.halfWay)();
    // Twice the length of a fade, so one that was let go half way is over as well.
    Tick(2 * kFadeMs);
    deed.end = Look();
    deed.isOn = Playback().IsScenePlaying(*project.content.scenes.At(deed.scene));
    EndPause();  // this one hasn't waited
}

/// Tells the deeds up to the first one that differs, the light that it has led to, and that after a click.
std::string Ways::FindDifference(std::vector<Deed> deeds) {
    // A copy, so that deed i and its plain counterpart share an index, and the caller's list stays
    // free of results.
    std::vector<Deed> plain = deeds;
    ReleaseAll();
    for (Deed &deed : plain) {
        Do(deed, true);
    }
    ReleaseAll();
    std::ostringstream told;
    for (size_t i = 0; i < deeds.size(); ++i) {
        Deed &deed = deeds[i];
        Do(deed, false);
        told << "\n" << kScenes[deed.scene].name << " by " << deed.way->name << ", " << deed.road->name;
        // In one tick a full colour changes by 255 / 16, about 16. A way that starts a tick sooner
        // or later than a click thus stays within 25.
        const bool isCut =
            deed.way->fades && deed.road->before == &Ways::Wait && !IsSame(deed.halfWay, plain[i].halfWay, 25);
        if (isCut || deed.isOn != plain[i].isOn || !IsSame(deed.end, plain[i].end, 2)) {
            told << (isCut ? " (half way)" : "") << std::hex;
            for (const Deed *side : {&deed, &plain[i]}) {
                told << (side == &deed ? ": " : ", by click: ") << (side->isOn ? "on," : "off,");
                for (const QRgb pixel : isCut ? side->halfWay : side->end) {
                    told << " " << (pixel & RGB_MASK);
                }
            }
            return told.str();
        }
    }
    return {};
}

}  // namespace

TEST_F(Ways, GiveTheSameLight) {
    const unsigned first = EveningSeed(89);
    for (unsigned seed = first; seed < first + unsigned(EveningLength(kSequences)); ++seed) {
        // A seed gives the same deeds again as long as the tables and the order of the draws stay
        // as they are.
        std::mt19937 random(seed);
        const auto any = [&random](const auto &table) { return &table[random() % std::size(table)]; };
        std::vector<Deed> deeds;
        for (int i = 0; i < kWishes; ++i) {
            const int scene = int(any(kScenes) - kScenes);
            const Way *way = any(kWays);
            deeds.push_back({scene, way, any(kRoads)});
        }
        // Every fourth seed cuts instead of fading: 92 cuts, 93 to 95 fade.
        mapper->project.content.transitions.At(0)->duration = seed % 4 == 0 ? 0 : kFadeMs;
        std::string difference = FindDifference(deeds);
        // Leaves out one deed at a time and keeps the shorter list if it still differs. Going from
        // the last to the first, an erased deed doesn't shift those still to be tried. Without a
        // difference the loop doesn't run.
        for (size_t i = difference.empty() ? 0 : deeds.size(); i-- > 0;) {  // which of them does it take?
            std::vector<Deed> fewer = deeds;
            fewer.erase(fewer.begin() + long(i));
            if (const std::string still = FindDifference(fewer); !still.empty()) {
                deeds = fewer;
                difference = still;
            }
        }
        EXPECT_TRUE(difference.empty()) << "SEED=" << seed << difference;
    }
}
