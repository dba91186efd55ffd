/*
 * Checks how live settings, releases, edit mode, recording and beats act on a playing show, mostly
 * without any real window. The tests call the desk's parts directly, let time pass with Tick, and
 * then read the DMX output, the MIDI sent to controllers, the enabled actions or the saved state.
 * The shared scene has a red step followed by a green one, so the red level tells which step is
 * playing.
 */
#include <gtest/gtest.h>

#include <QTest>
#include <QToolBar>

#include "common/widgets/numbers/beat_widgets.h"
#include "tarvik/engine/dmx_thread.h"
#include "tests/tarvik/document/effect_fixtures.h"
#include "tests/tarvik/shell/listening_desk.h"

namespace {

struct LiveDesk : testing::Test {
    LiveDesk() {
        par = &desk.show.AddFixture(GenericProfile::Rgb, 0, 10);
        desk.show.AddStep(scene, 0, 1000, {{*par, {200, 0, 0}}});
        desk.show.AddStep(scene, 0, 1000, {{*par, {0, 200, 0}}});
    }
    quint8 Red() {
        // A tick of no length renders the present state without moving steps or fades on.
        desk.Tick(0);
        return desk.show.Output(0, 10);
    }
    QStringList Enabled() {
        // The actions are brought up to date first, so the names tell what could be released now.
        // They come in the order of the table.
        desk.releases.UpdateReleaseActions();
        QStringList names;
        const std::pair<Command, const char *> commands[] = {{Command::ReleaseScenes, "scenes"},
                                                             {Command::ReleaseEffects, "effects"},
                                                             {Command::ReleaseLive, "live"},
                                                             {Command::ReleaseCommands, "commands"},
                                                             {Command::ReleaseAll, "all"}};
        for (const auto &[command, name] : commands) {
            if (desk.actions[command].isEnabled()) {
                names << name;
            }
        }
        return names;
    }

    CListeningDesk desk;
    CFixture *par;
    CScene &scene = desk.show.AddScene("Red");
};

}  // namespace

TEST_F(LiveDesk, BlackOutAndBeamOnExcludeEachOther) {
    desk.show.Start(scene);
    auto &triggers = desk.show.options.commandTriggers;
    // A note that is switched on sends the low end of its range, but at least 1: that gives 90
    // here and 1 for the range from 0. Switching off sends 0.
    triggers[COptionsStore::BlackOut].midiOut = {0, 1, 90, 127, false, CMidiTrigger::Note};
    triggers[COptionsStore::CommonBlackOut].midiOut = {0, 2, 0, 127, false, CMidiTrigger::Note};
    triggers[COptionsStore::Dimmer].midiOut = {0, 3, 0, 127, false, CMidiTrigger::Controller};
    desk.live.SetBlackOut(true, false);
    EXPECT_EQ(Red(), 0);
    desk.live.SetBeamOn(true, false);
    // Beam on has ended the blackout by itself, and red goes to 255 although the scene asks for
    // 200.
    EXPECT_FALSE(desk.show.show.live.blackOut);
    EXPECT_EQ(Red(), 255);
    desk.live.SetBeamOn(false, false);
    // With true as the second argument the answer goes to the triggers of the common commands, so
    // note 2 sounds instead of note 1.
    desk.live.SetBlackOut(true, true);  // by the live commands window
    desk.live.SetBlackOut(false, true);
    desk.live.SetDimmer(50, false);
    // The dimmer's 50 of 100 becomes 64 of 127, rounded up from 63.5.
    EXPECT_EQ(desk.TakeMidi(), (std::vector<Bytes>{{0x90, 1, 90}, {0x90, 2, 1}, {0x90, 2, 0}, {0xB0, 3, 64}}));
    // One for each of the six calls above.
    EXPECT_EQ(desk.pages.liveChanges, 6);
}

TEST_F(LiveDesk, ControllersHearOfWhatIsReleasedOrGoesWithItsShow) {
    const auto note = [](quint8 number) { return CMidiTrigger{0, number, 0, 127, false, CMidiTrigger::Note}; };
    const auto fader = [](quint8 number) { return CMidiTrigger{0, number, 0, 127, false, CMidiTrigger::Controller}; };
    auto &triggers = desk.show.options.commandTriggers;
    triggers[COptionsStore::BlackOut].midiOut = note(1);
    triggers[COptionsStore::CommonBlackOut].midiOut = note(2);
    triggers[COptionsStore::Dimmer].midiOut = fader(3);
    // What controllers must hear when live settings go back: blackouts off and dimmers at their
    // neutral 64, first for the desk and then for the scene.
    const std::vector<Bytes> reset = {{0x90, 1, 0}, {0xB0, 3, 64}, {0x90, 2, 0}, {0x90, 11, 0}, {0xB0, 12, 64}};
    // Releasing the live commands leaves the scene's note 10 alone, and releasing everything turns
    // it off before the settings. The button's note 13 goes off only with its show. The new show
    // comes last, since the loop starts the scene again for each case and the scene goes with the
    // old show.
    const struct {
        const char *name;
        std::function<void()> act;
        std::vector<Bytes> sent;
    } cases[] = {
        {"live commands", [this] { desk.releases.ReleaseCommands(); }, reset},
        {"all",
         [this] { desk.releases.ReleaseAll(); },
         {{0x90, 10, 0}, reset[0], reset[1], reset[2], reset[3], reset[4]}},
        {"another show", [this] { desk.show.show.NewShow(); }, {{0x90, 10, 0}, {0x90, 13, 0}}},
    };
    scene.triggers[CScene::StartTrigger].midiOut = note(10);
    scene.triggers[CScene::BlackOutTrigger].midiOut = note(11);
    scene.triggers[CScene::DimmerTrigger].midiOut = fader(12);
    CTriggerButtonData &button = desk.show.Page().AddTriggerButton("Button");
    button.triggers.midiOut = note(13);
    // Marks the button as on without running it, so that there is a lamp to turn off.
    desk.show.Page().buttonsOn = {&button};
    for (const auto &c : cases) {
        desk.show.Start(scene);
        desk.live.SetDimmer(30, false);
        desk.live.SetBlackOut(true, false);
        desk.live.SetSceneDimmer(scene, 70);
        desk.live.SetSceneBlackOut(scene, true);
        desk.Tick();
        // Drops what the preparation has sent, so that the comparison holds the messages of the
        // release alone.
        desk.TakeMidi();
        c.act();
        desk.Tick();
        EXPECT_EQ(desk.TakeMidi(), c.sent) << c.name;
    }
}

TEST_F(LiveDesk, SceneSettingsActAtOnceAndAreSaved) {
    // The scene isn't playing yet: the setting is stored and marks the show as changed, but must
    // not start it.
    desk.live.SetSceneDimmer(scene, 0);
    EXPECT_EQ(scene.dimmer, 0);
    EXPECT_TRUE(desk.state.showChanges.HasUnsaved());
    EXPECT_FALSE(desk.show.Page().FindEntry(&scene));
    desk.show.Start(scene);
    EXPECT_EQ(Red(), 0);
    desk.live.SetSceneDimmer(scene, 50);
    // A scene's dimmer is neutral at 50, so the step's 200 comes through unchanged.
    EXPECT_EQ(Red(), 200);
    desk.live.SetScenePause(scene, true);
    // Longer than the 1000 ms of the red step. Red would be gone if the pause didn't hold the
    // scene.
    desk.Tick(1500);
    EXPECT_EQ(Red(), 200);
}

TEST_F(LiveDesk, OnlyItsPauseHaltsAnEffect) {
    CEffectScene &effect = AddEffectScene(desk.show, MakeStillColor({200, 0, 0, 0}));
    effect.fadeOut = 1000;
    CEffectPlayback &playback = desk.show.show.effectPlayback;
    // The effect acts on the selected fixtures, so without this there would be no red to fade.
    desk.show.Select({par});
    // What plays is an instance apart from the effect scene itself. The pointer is null if the
    // effect didn't start.
    const auto start = [&] {
        playback.StartEffectScene(&effect);
        desk.Tick();
        return playback.FindPlayingEffectScene(effect);
    };
    ASSERT_TRUE(start());
    desk.live.SetScenePause(effect, true);
    EXPECT_TRUE(playback.FindPlayingEffectScene(effect)->paused);
    // Stopped while paused, with a fade-out of 1000 ms still to run. The speed set afterwards must
    // not bring the pause back to the fading instance. The 50 ticks make 1250 ms, enough for the
    // fade to end.
    playback.StopEffectScene(effect, false);
    desk.Tick();
    desk.live.SetSceneSpeed(effect, 60);
    for (int i = 0; i < 50; ++i) {
        desk.Tick();
    }
    EXPECT_EQ(Red(), 0) << "another setting doesn't halt its fade-out";

    const CEffectScene *instance = start();
    desk.live.SetSceneSpeed(effect, 50);
    EXPECT_FALSE(effect.paused || instance->paused) << "it has started anew";
}

TEST_F(LiveDesk, WhatThereIsToReleaseCanBeReleased) {
    EXPECT_EQ(Enabled(), QStringList());
    desk.show.Start(scene);
    EXPECT_EQ(Enabled(), QStringList({"scenes", "all"}));
    // Address 20 lies outside the fixture, so this level is independent of the scene and outlasts
    // its release.
    desk.show.show.edit.SetLiveLevel(0, 20, 99);
    EXPECT_EQ(Enabled(), QStringList({"scenes", "live", "all"}));
    desk.releases.ReleaseScenes();
    // Read directly and not through Enabled, which would update the actions first: the release
    // itself has to disable its action, before the next tick.
    EXPECT_FALSE(desk.actions[Command::ReleaseScenes].isEnabled());
    desk.Tick();
    EXPECT_EQ(Enabled(), QStringList({"live", "all"}));

    desk.live.SetDimmer(70, false);
    EXPECT_EQ(Enabled(), QStringList({"live", "commands", "all"}));
    desk.releases.ReleaseAll();
    desk.Tick();
    EXPECT_EQ(Enabled(), QStringList());
    EXPECT_EQ(desk.show.Output(0, 20), 0);

    desk.show.Start(scene);
    desk.editing.SetEditMode(true, false);
    // In edit mode there is nothing to release, even though a scene was just started.
    EXPECT_EQ(Enabled(), QStringList());
}

TEST_F(LiveDesk, WhatPlaysIsSavedByItselfButNobodyIsAskedAboutIt) {
    for (const bool savesByItself : {false, true}) {
        desk.show.options.autoSave = savesByItself;
        desk.state.showChanges.SetSaved();
        desk.show.Start(scene);  // as keys, MIDI and remotes do
        // Starting or stopping a scene counts as a change only when the show saves itself. It
        // never counts as work that the user would be asked about.
        EXPECT_EQ(desk.state.showChanges.HasUnsaved(), savesByItself);
        desk.state.showChanges.SetSaved();
        desk.releases.ReleaseScenes();
        EXPECT_EQ(desk.state.showChanges.HasUnsaved(), savesByItself);
        EXPECT_FALSE(desk.state.showChanges.HasUnsavedWork());
    }
}

TEST_F(LiveDesk, WindowsStillSeeTheEditedSceneWhenEditingEnds) {
    desk.state.showChanges.SetSaved();
    // Ending a mode that isn't on must not mark the show as changed.
    desk.editing.SetEditMode(false, true);  // nothing to end
    EXPECT_FALSE(desk.state.showChanges.HasUnsaved());
    desk.editing.SetEditMode(true, true);
    EXPECT_FALSE(desk.actions[Command::AddScene].isEnabled());
    desk.show.show.Content().editScene = &scene;
    desk.editing.SetEditMode(false, true);
    // The windows are told while the scene is still set, and it is cleared after that. In the
    // other order they couldn't tell which scene was edited.
    EXPECT_EQ(desk.pages.sceneWhenEditingChanged, &scene);
    EXPECT_EQ(desk.show.show.Content().editScene, nullptr);
    EXPECT_TRUE(desk.actions[Command::AddScene].isEnabled());
    EXPECT_TRUE(desk.state.showChanges.HasUnsaved());
}

TEST_F(LiveDesk, ARecordingFillsItsSceneAndMayEndByItself) {
    CDmxThread thread(desk.devices, 4, desk.sources);
    desk.editing.SetInputs(thread, desk.devices);
    desk.show.options.artNetIn.enabled = true;
    desk.show.options.dmxRecording.stopAfterTime = true;
    desk.show.options.dmxRecording.seconds = 1;
    // The content owns the scene that is being recorded. The reference serves to count its steps
    // later.
    CScene &recorded = *(desk.show.show.Content().recordScene = std::make_unique<CScene>("Recorded"));
    desk.editing.StartDmxRecording();
    // Feeds the input and the recorder by hand for 50 passes of 25 ms. That is 1250 ms, so the
    // limit of one second ends the recording inside the loop.
    for (int i = 0; i < 50; ++i) {
        const Levels levels{0, 0, 0, 0, 0, 0, 0, 0, 0, 0, quint8(i / 5)};
        thread.Input().Set(0, levels.data());
        thread.Recorder().Pass(25);
        desk.editing.Tick();
    }
    EXPECT_EQ(desk.pages.recordings, 1);
    // The level changes every five passes, which is every 125 ms. One second therefore holds eight
    // values, or nine if the pass at the limit still counts.
    EXPECT_GE(recorded.steps.Count(), 8);
    EXPECT_LE(recorded.steps.Count(), 9);
    // The recording has already ended by itself, so stopping it must not be reported a second
    // time.
    desk.editing.StopDmxRecording();
    EXPECT_EQ(desk.pages.recordings, 1);
}

TEST_F(LiveDesk, BeatsKeepTheirTempoWhateverTheTicks) {
    CScene &steps = desk.show.AddScene("Steps");
    for (int i = 0; i < 30; ++i) {
        desk.show.AddStep(steps, 0, 100, {{*par, {quint8(i + 1)}}});
    }
    steps.beatMode = BeatMode::NextStep;
    desk.show.Start(steps);
    auto &beat = desk.show.options.beat;
    beat.enabled = true;
    beat.mode = CAppSettings::ManualBeats;
    beat.bpm = 120;
    desk.beats.Start();
    for (int ms = 0, tick = 25; ms < 10000; ms += tick) {
        // Each second consists of one tick of 125 ms and 35 of 25 ms. At 120 beats a minute a beat
        // takes 500 ms, so 10000 ms make 20 steps if a late tick loses none of its time.
        tick = ms % 1000 == 0 ? 125 : 25;  // some come late
        desk.Tick(tick);
    }
    EXPECT_EQ(steps.stepIndex, 20);

    beat.bpm = 0;
    desk.beats.ApplyBpm(true);  // keeps the last one
    desk.Tick(500);
    EXPECT_EQ(steps.stepIndex, 21);
    EXPECT_EQ(desk.actions.ToolBar().findChild<CBeatFrequencyCtrl *>()->value(), 120);

    // A beat now takes 5000 ms, so 2500 ms are half of one. Back at 120 the remaining half is 250
    // ms: after 225 ms nothing has happened, and 25 ms more bring the beat.
    beat.bpm = 12;
    desk.beats.ApplyBpm(true);
    desk.Tick(2500);
    beat.bpm = 120;
    desk.beats.ApplyBpm(true);
    EXPECT_EQ(steps.stepIndex, 21);
    desk.Tick(225);
    EXPECT_EQ(steps.stepIndex, 21) << "half a beat is half a beat in the new tempo";
    desk.Tick(25);
    EXPECT_EQ(steps.stepIndex, 22);
    // Beats now come from presses alone: 5000 ms pass without a step, and one press makes one.
    beat.mode = CAppSettings::PressedBeats;
    desk.Tick(5000);
    desk.beats.PressBeat();
    EXPECT_EQ(steps.stepIndex, 23);
}

TEST_F(LiveDesk, TheBeatWindowTakesOverFromTheToolBar) {
    // Stands in for the real beat window. It brings the three controls that the clock fills in and
    // notes which calls reach it.
    struct Window : CBeatWindow {
        explicit Window(QWidget *parent) : CBeatWindow(parent) {
            controls = {new CSoundLevelCtrl(CSoundLevelCtrl::Tall, this), new CBeatViewerCtrl(this),
                        new CBeatFrequencyCtrl(this)};
        }
        void Refresh() override { refreshes++; }
        void MoveTempoSlider(int bpm) override { slider = bpm; }
        void OnManualBeat() override { taps++; }
        void OnPressBeat() override { GetMainWnd().Beats().OnNewBeat(); }
        int refreshes = 0, slider = 0, taps = 0;
    };
    Window *window = nullptr;
    // The clock builds its window through this function, so the test gets hold of it and can tell
    // when it is made.
    desk.beats.makeWindow = [&window](QWidget *parent) { return window = new Window(parent); };
    auto &options = desk.show.options;
    options.beat.enabled = true;
    options.beat.mode = CAppSettings::ManualBeats;
    desk.beats.Start();
    // Starting the beats doesn't make the window. The controls in the tool bar serve until it is
    // opened.
    EXPECT_EQ(window, nullptr);
    const QAction &controls = *desk.actions.ToolBar().actions().last();
    EXPECT_TRUE(controls.isVisible());

    options.beatTriggers.manual.SetShortCut("F9");
    desk.Press(Qt::Key_F9);
    // The manual beat is handled by the window, so the key has to create it, but without showing
    // it.
    ASSERT_TRUE(window);
    EXPECT_EQ(window->taps, 1);
    EXPECT_FALSE(window->isVisible());

    desk.beats.OnBPMWnd();
    EXPECT_TRUE(window->isVisible());
    EXPECT_FALSE(controls.isVisible());
    EXPECT_TRUE(desk.actions[Command::BeatWindow].isVisible()) << "the menu still has it";
    // The new tempo has to reach both the number and the slider of the open window.
    options.beat.bpm = 90;
    desk.beats.ApplyBpm(true);
    EXPECT_EQ(window->controls.tempo->value(), 90);
    EXPECT_EQ(window->slider, 90);
    window->setGeometry(40, 50, 400, 300);
    desk.beats.StorePlace();  // the program closes
    EXPECT_EQ(options.dialogRects[COptionsStore::BpmDialog], QRect(40, 50, 400, 300));
    // Hiding and the closed signal together play the user's closing of the window. The tool bar
    // gets its controls back, with the tempo that was set in the meantime.
    window->hide();
    emit window->closed();
    EXPECT_TRUE(controls.isVisible());
    EXPECT_EQ(desk.actions.ToolBar().findChild<CBeatFrequencyCtrl *>()->value(), 90);
    EXPECT_FALSE(options.beat.levelDisplay);
}
