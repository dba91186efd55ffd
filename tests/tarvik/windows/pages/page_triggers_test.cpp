/*
 * Fires key, MIDI, DMX, serial text and button events at the page triggers and checks what they do
 * to tabs, scenes, trigger buttons, effects and the desk's global switches. A test first gives a
 * trigger set its inputs, then fires events, and then looks at the playback, the DMX output or the
 * calls that were written down. Playback takes a press up with the next desk tick, so a test
 * decides by its ticks which events fall together. The fader memory lives as long as a test, so
 * the order in which levels are sent counts.
 */
#include "tarvik/windows/pages/page_triggers.h"

#include <gtest/gtest.h>

#include <QWidget>

#include "common/triggers/fader_memory.h"
#include "common/triggers/trigger_match.h"
#include "tarvik/effects/effect_scene.h"
#include "tarvik/effects/kinds/preset_effect.h"
#include "tarvik/windows/main_wnd.h"
#include "tarvik/windows/pages/buttons/command_buttons.h"
#include "tarvik/windows/pages_window.h"
#include "tests/tarvik/document/effect_fixtures.h"

namespace {

// Keeps the shown tab and moves the show to the page behind it, without drawing anything. Button
// presses go on to CCommandButtons, so the modes of a button are tested along with the triggers,
// while the refreshing and editing calls do nothing.
class CTabs : public CPagesWindow {
public:
    void SetCurrentPage(int tab) override {
        shown = tab;
        // Tab 0 holds the effects and tab 1 the first page, so tab 2 gives page index 1. Tab 0 has
        // no page of its own; the max keeps its index from becoming -1 and makes page 0 current.
        GetShow()->pages.SetCurrentPage(std::max(tab - 1, 0));
    }
    int CurrentPage() const override { return shown; }
    void RefreshButtons() override {}
    void RefreshEditor() override {}
    void UpdateTabs() override {}
    void RunButton(CPage &, CTriggerButtonData &, bool, bool) override {}
    void PressButton(CPage &page, CTriggerButtonData &button, bool on) override { commands.Press(page, button, on); }
    void EditScene(int) override {}
    void EditEffectScene(int) override {}
    bool KeyPressed(int, bool) override { return false; }
    void StartTimer() override {}

    int shown = 1;

private:
    QWidget window;
    CCommandButtons commands{window};
};

/// Writes down what it is asked to do.
class CLiveLog : public CMainWnd, public LiveControls {
public:
    LiveControls &Live() override { return *this; }
    void SetBlackOut(bool on, bool) override {
        log << QStringLiteral("black out %1").arg(on);
        // The state is stored as well as logged, so that the show agrees with the log when the
        // next event is handled.
        GetShow()->live.blackOut = on;
    }
    void SetDimmer(int percent, bool) override {
        log << QStringLiteral("dimmer %1").arg(percent);
        GetShow()->live.dimmer = percent;
    }
    void SetScenePause(CScene &scene, bool on) override {
        log << QStringLiteral("pause %1").arg(on);
        scene.paused = on;
    }
    void SetSceneSpeed(CScene &scene, int percent) override {
        log << QStringLiteral("speed %1").arg(percent);
        scene.speed = percent;
    }
    QStringList log;
};

TriggerEvent Key(const char *name, TriggerEvent::Kind kind = TriggerEvent::KeyPress) {
    TriggerEvent event;
    event.kind = kind;
    event.keyText = name;
    return event;
}

// Goes past the fader memory, unlike the events of faders.Controller, so it carries nothing over
// from an earlier value. The 0 and 7 are the same two numbers with which the tests begin their
// midiIn.
TriggerEvent Midi(int kind, int value) {
    return MidiEvent(kind, 0, 7, value);
}

TriggerEvent SerialText(const char *text) {
    TriggerEvent event;
    event.kind = TriggerEvent::Text;
    event.text = text;
    return event;
}

// Fills the first of the three bytes, so code 5 equals the saTrigger that Listen sets. A first
// press, a repeat and a release of the same button differ in the flags alone: (5, true), (5,
// false) and (5, false, true).
TriggerEvent Buttons(quint8 code, bool newPress, bool letGo = false) {
    TriggerEvent event;
    event.kind = TriggerEvent::Buttons;
    event.buttons = {code, 0, 0};
    event.newPress = newPress;
    event.letGo = letGo;
    return event;
}

const TriggerEvent::Kind kRelease = TriggerEvent::KeyRelease;

// A desk with one RGB fixture and two red scenes, the first on page index 0 and the second on page
// index 1. The members depend on their order: the fixture and the scenes are made in desk,
// published needs live, and triggers needs tabs.
struct PageTriggers : testing::Test {
    PageTriggers() {
        for (CScene *scene : {&first, &second}) {
            desk.AddStep(*scene, 0, 1000, {{par, {255, 0, 0}}});
        }
        // Tests start with the first page current, which leaves the second scene on a hidden one.
        desk.show.pages.SetCurrentPage(0);
    }
    // Writes the level into the show's input before it hands the whole universe to the fader
    // memory, which reads it from there. Each call counts the batch up, so two calls are never
    // taken for one delivery. Index 9 is the channel that Listen names.
    TriggerEvent Dmx(quint8 level, int universe = 1) {
        desk.show.layers.inputLevels[size_t(universe)][9] = level;
        return faders.Dmx(universe, desk.show.layers.inputLevels[size_t(universe)].data(), ++batch);
    }
    // Gives one set an input of several kinds at once, so that a table of events can try them on
    // the same scene: key Q, the text GO, button code 5 and a level on channel 9 of universe 1.
    static void Listen(CTriggerSet &set) {
        set.SetShortCut("Q");
        set.rs232In = "GO";
        set.saTrigger = {5, 0, 0};
        set.dmxIn.kind = CDmxTrigger::Level;
        set.dmxIn.universe = 1;
        set.dmxIn.channel = 9;
    }
    // Ticks before it looks, because a fired trigger shows in the playback only then. It is
    // therefore no mere question: each call moves the playback on by a tick.
    bool Plays(const CScene &scene) {
        desk.Tick();
        return desk.show.playback.IsScenePlaying(&scene);
    }

    ShowBuilder desk;
    CFaderMemory faders;
    CLiveLog live;
    CPublishedMainWnd published{live};
    CTabs tabs;
    CPageTriggers triggers{tabs};
    CFixture &par = desk.AddFixture(GenericProfile::Rgb, 0, 0);
    CScene &first = desk.AddScene("First", 0), &second = desk.AddScene("Second", 1);
    int batch = 0;
};

}  // namespace

TEST_F(PageTriggers, ATabAndASceneOnItShareAKey) {
    desk.Page(1).triggers.SetShortCut("Q");
    second.triggers[CScene::StartTrigger].SetShortCut("Q");
    // With this flag off a scene is deaf while its page is hidden, as the next test shows. It can
    // start here only because the same key event turns to its tab first and reaches the scenes
    // afterwards.
    second.playInCurPage = false;
    triggers.Fire(Key("Q"));
    EXPECT_EQ(tabs.shown, 2);
    EXPECT_TRUE(Plays(second));

    // The range is 64 to 127. The controller value 3 lies below it and the program change is of
    // another kind, so both leave tab 2 shown; 64 is the lower limit and already counts.
    desk.show.Content().effectsTriggerSet.midiIn = {0, 7, 64, 127, false, CMidiTrigger::Controller};
    triggers.Fire(Midi(CMidiTrigger::Controller, 3));
    triggers.Fire(Midi(CMidiTrigger::ProgramChange, -1));
    EXPECT_EQ(tabs.shown, 2);
    triggers.Fire(Midi(CMidiTrigger::Controller, 64));
    EXPECT_EQ(tabs.shown, 0);
}

TEST_F(PageTriggers, ScenesOfHiddenPagesAndBehindEditorsMayBeDeaf) {
    Listen(second.triggers[CScene::StartTrigger]);
    second.playInCurPage = false;
    triggers.Fire(Key("Q"));
    EXPECT_FALSE(Plays(second));
    second.playInCurPage = true;
    // The scene may now be heard from a hidden page, yet an open scene editor still keeps the key
    // from it. Only the mode changes between this press and the last one, which starts the scene.
    desk.desk.state.pagesMode = PagesMode::SceneEditor;
    triggers.Fire(Key("Q"));
    EXPECT_FALSE(Plays(second));
    desk.desk.state.pagesMode = PagesMode::Buttons;
    triggers.Fire(Key("Q"));
    EXPECT_TRUE(Plays(second));
}

TEST_F(PageTriggers, HowAPressStartsAndStops) {
    struct Case {
        const char *name;
        bool autoRelease, onOff;
        // Plays is asked after each event, so there is a tick between any two events of a row.
        std::vector<std::pair<TriggerEvent, bool>> events;  // and whether the scene plays then
    };
    // With autoRelease a release ends the scene, even where onOff is set too, and a repeated press
    // while it is held changes nothing. Text has no release, so under autoRelease the second GO
    // switches off. A DMX level needs neither flag: 200 and 201 keep the scene on and 5 ends it.
    // For buttons under autoRelease, a repeat without newPress ends the scene just as letGo does.
    const Case cases[] = {
        {"start only", false, false, {{Key("Q"), true}, {Key("Q", kRelease), true}, {Key("Q"), true}}},
        {"on and off", false, true, {{Key("Q"), true}, {Key("Q", kRelease), true}, {Key("Q"), false}}},
        {"held", true, true, {{Key("W"), false}, {Key("Q"), true}, {Key("Q"), true}, {Key("Q", kRelease), false}}},
        {"text", true, false, {{SerialText(""), false}, {SerialText("GO"), true}, {SerialText("GO"), false}}},
        {"DMX", false, false, {{Dmx(200), true}, {Dmx(201), true}, {Dmx(5), false}}},
        {"held button",
         true,
         true,
         {{Buttons(5, true), true}, {Buttons(5, true), true}, {Buttons(5, false, true), false}}},
        {"button that repeats", true, true, {{Buttons(5, true), true}, {Buttons(5, false), false}}},
        {"button", false, true, {{Buttons(4, true), false}, {Buttons(5, true), true}, {Buttons(5, false, true), true}}},
    };
    CTriggerSet &set = first.triggers[CScene::StartTrigger];
    for (const Case &row : cases) {
        Listen(set);
        set.autoRelease = row.autoRelease;
        set.onOff = row.onOff;
        int step = 0;
        for (const auto &[event, plays] : row.events) {
            if (event.kind == TriggerEvent::DmxInput) {
                // The DMX event is made anew when its turn comes, because Dmx also changes the
                // show's input and the fader memory. Those in the table were made before the first
                // row ran and serve here only to tell the kind. The levels must match the ones in
                // the table, step by step.
                const int levels[] = {200, 201, 5};
                triggers.Fire(Dmx(quint8(levels[step])));
            } else {
                triggers.Fire(event);
            }
            EXPECT_EQ(Plays(first), plays) << row.name << ", event " << step;
            step++;
        }
        // Ends the scene and lets a tick pass, so that the next row starts with it off.
        desk.Page().ReleaseScenes();
        desk.Tick();
    }
}

TEST_F(PageTriggers, SwitchesAndLevelsOfAScene) {
    CTriggerSet &pause = first.triggers[CScene::PauseTrigger], &speed = first.triggers[CScene::SpeedTrigger];
    pause.SetShortCut("P");
    pause.autoRelease = true;
    speed.SetShortCut("S");
    speed.value = 70;
    // A controller over the full range 0 to 127 becomes a percentage: 127 gives 100, and 64 gives
    // 64 * 100 / 127, cut to 50.
    speed.midiIn = {0, 7, 0, 127, false, CMidiTrigger::Controller};
    for (const TriggerEvent &event : {Key("P"), Key("P", kRelease), Key("S"), Key("S"), Key("S", kRelease),
                                      Midi(CMidiTrigger::Controller, 127), Midi(CMidiTrigger::Controller, 64)}) {
        triggers.Fire(event);
    }
    // Seven events give six entries, as the release of S does nothing. The first S sets its value
    // of 70 and the second goes to 0, while P follows press and release because of autoRelease.
    EXPECT_EQ(live.log, QStringList({"pause 1", "pause 0", "speed 70", "speed 0", "speed 100", "speed 50"}));
}

TEST_F(PageTriggers, GlobalSwitchesFollowTheInput) {
    auto &options = desk.options.commandTriggers;
    Listen(options[COptionsStore::BlackOut]);
    options[COptionsStore::Dimmer].SetShortCut("D");
    options[COptionsStore::Dimmer].value = 30;
    // The switch lies between 126 and 127. The first 126 changes nothing, 127 switches on, 130 is
    // still on and gives no second entry, and the last 126 switches off.
    for (const int level : {126, 127, 130, 126}) {
        triggers.Fire(Dmx(quint8(level)));
    }
    triggers.Fire(Key("D"));
    triggers.Fire(Key("D"));  // has no second value
    EXPECT_EQ(live.log, QStringList({"black out 1", "black out 0", "dimmer 30", "dimmer 30"}));
}

TEST_F(PageTriggers, ButtonsOfHiddenPagesKeepTheirState) {
    CTriggerButtonData &button = desk.Page(1).AddTriggerButton("Go");
    button.triggers.SetShortCut("G");
    button.triggers.midiIn = {0, 7, 64, 127, false, CMidiTrigger::Note};
    // Drops the notices that came from setting up, so that the first press is compared with its
    // own alone.
    desk.desk.Take();
    const auto press = [&](int mode, const std::vector<TriggerEvent> &events) {
        button.mode = mode;
        // Forgets that the button is on, so each call starts from off whatever the mode before it
        // left behind.
        desk.Page(1).buttonsOn.clear();
        for (const TriggerEvent &event : events) {
            triggers.Fire(event);
        }
        return desk.desk.Take().join(", ");
    };
    EXPECT_EQ(press(CTriggerButtonData::StartStop, {Key("G"), Key("G", kRelease)}), "Go on");
    EXPECT_EQ(press(CTriggerButtonData::OnOff, {Key("G"), Key("G", kRelease), Key("G")}), "Go on, Go off");
    // The second release finds the button off and gives no second notice.
    EXPECT_EQ(press(CTriggerButtonData::AutoRelease, {Key("G"), Key("G", kRelease), Key("G", kRelease)}),
              "Go on, Go off");
    // A note of value 1 switches on although the range begins at 64, so for notes the range does
    // not limit how hard the key is struck; 0 counts as letting go.
    EXPECT_EQ(press(CTriggerButtonData::AutoRelease, {Midi(CMidiTrigger::Note, 1), Midi(CMidiTrigger::Note, 0)}),
              "Go on, Go off");
    EXPECT_EQ(press(CTriggerButtonData::StartStop, {Midi(CMidiTrigger::Note, 0)}), "");

    button.triggers.midiIn.kind = CMidiTrigger::Controller;
    std::vector<TriggerEvent> upAndDown;
    // The fader goes 0, 2, 4 up to 126 and back down to 2, so it enters the range 64 to 127 once
    // and leaves it once. The events are made in that order through the fader memory and then
    // fired for both modes.
    for (int level = 0; level < 254; level += 2) {
        upAndDown.push_back(faders.Controller(0, 7, level < 128 ? level : 254 - level));
    }
    // Entering the range counts as one press, however many values follow inside it. Leaving it is
    // no press for OnOff, but it is the release for AutoRelease.
    EXPECT_EQ(press(CTriggerButtonData::OnOff, upAndDown), "Go on");
    EXPECT_EQ(press(CTriggerButtonData::AutoRelease, upAndDown), "Go on, Go off");
}

TEST_F(PageTriggers, EffectsPlayOnTheSelection) {
    auto effect = std::make_unique<CPresetEffect>();
    // Taken before the effect is moved into the scene. The move hands over the ownership and
    // leaves the object where it is, so the reference stays good.
    CPresetEffect &preset = *effect;
    preset.channels = {{ChannelType::Shutter}};
    preset.value = 100;
    CFixture &strobe = desk.AddFixture(desk.AddProfile({ChannelType::Shutter}), 1, 0);
    CEffectScene &scene = desk.show.effectPlayback.NewEffectScene();
    scene.effects.Append(std::move(effect));
    scene.triggers[CScene::StartTrigger].SetShortCut("E");
    scene.levelTriggers.SetShortCut("L");
    scene.levelTriggers.value = 40;
    desk.Select({&strobe});
    triggers.Fire(Key("E"));
    desk.Tick();
    EXPECT_TRUE(desk.show.effectPlayback.FindPlayingEffectScene(scene));
    triggers.Fire(Key("L"));
    desk.Tick(25, 2);
    // 40 percent of 255 is 102. The next press of L sets the effect back to 0 while it goes on
    // playing.
    EXPECT_EQ(desk.Output(1, 0), 102);
    triggers.Fire(Key("L"));
    EXPECT_EQ(preset.value, 0);
    triggers.Fire(Key("E"));
    desk.Tick();
    EXPECT_FALSE(desk.show.effectPlayback.FindPlayingEffectScene(scene));
}

TEST_F(PageTriggers, PressesOfAnEffectsKeyWithinOneTickCountOneByOne) {
    CEffectScene &effect = AddEffectScene(desk, MakeStillColor({200, 0, 0, 0}));
    CTriggerSet &set = effect.triggers[CScene::StartTrigger];
    set.SetShortCut("E");
    set.rs232In = "GO";
    desk.Select({&par});
    // Fires all presses before the first tick, so they meet the same state of the playback and
    // have to be counted one by one. The three ticks afterwards give the output time to follow.
    const auto fire = [this](const TriggerEvent &press, int times) {
        for (int i = 0; i < times; ++i) {
            triggers.Fire(press);
            triggers.Fire(Key("E", kRelease));
        }
        desk.Tick(25, 3);
        return int(desk.Output(par.Universe(), par.Address()));
    };
    for (const TriggerEvent &press : {Key("E"), SerialText("GO")}) {
        // Each line goes on from the state the one before it left: off, two presses leave it off,
        // three switch on, two leave it on, three switch off. The last one ends dark, so the text
        // starts from the same place as the key.
        EXPECT_EQ(fire(press, 2), 0);
        EXPECT_EQ(fire(press, 3), 200);
        EXPECT_EQ(fire(press, 2), 200);
        EXPECT_EQ(fire(press, 3), 0);
    }
    set.autoRelease = true;
    // Press and release fall before the same tick, and the release must still win.
    EXPECT_EQ(fire(Key("E"), 1), 0) << "a short flash stays on";
}

TEST_F(PageTriggers, AnEffectAlsoStartsOnASecondSelectionByWhateverHoldsIt) {
    CFixture &other = desk.AddFixture(GenericProfile::Rgb, 0, 3);
    CEffectScene &effect = AddEffectScene(desk, MakeStillColor({200, 0, 0, 0}));
    effect.fadeOut = 1000;
    CTriggerSet &set = effect.triggers[CScene::StartTrigger];
    Listen(set);
    set.autoRelease = true;
    set.midiIn = {0, 7, 1, 127, false, CMidiTrigger::Controller};
    // Gives the red levels of both fixtures after three ticks, the first fixture at address 0 and
    // the other at 3.
    const auto light = [this] {
        desk.Tick(25, 3);
        return std::pair(int(desk.Output(0, 0)), int(desk.Output(0, 3)));
    };
    const auto controller = [this](int value) { triggers.Fire(faders.Controller(0, 7, value)); };
    const struct {
        const char *name;
        // The fader sends two values in its press, both in the range 1 to 127, so a fader that
        // moves on must not start the effect a second time.
        std::function<void()> press, letGo;
    } cases[] = {
        {"fader", [&] { controller(20), controller(90); }, [&] { controller(0); }},
        {"DMX", [&] { triggers.Fire(Dmx(255)); }, [&] { triggers.Fire(Dmx(0)); }},
        {"key", [&] { triggers.Fire(Key("Q")); }, [&] { triggers.Fire(Key("Q", kRelease)); }},
    };
    for (const auto &c : cases) {
        SCOPED_TRACE(c.name);
        desk.Select({&par});
        c.press();
        EXPECT_EQ(light(), std::pair(200, 0));
        desk.Select({&other});
        // There is no tick between letting go and the new press. The first fixture must keep its
        // light while the other one joins it, so the effect plays on both selections.
        c.letGo();
        c.press();
        EXPECT_EQ(light(), std::pair(200, 200));
        c.letGo();
        // Ten ticks of 25 are 250 of the fade of 1000, so the effect is still fading when the
        // press calls it back. The notices are emptied first, so the one that is counted comes
        // from this press.
        desk.Tick(25, 10);
        desk.desk.Take();
        c.press();
        EXPECT_EQ(light(), std::pair(200, 200));
        EXPECT_EQ(desk.desk.Take().size(), 1) << "it comes back once, however the fader goes on";
        c.letGo();
        // Letting go alone would leave 1000 of fading. ReleaseEffects has both fixtures dark
        // within the three ticks of light, and the next input starts from there.
        desk.show.effectPlayback.ReleaseEffects();
        EXPECT_EQ(light(), std::pair(0, 0));
    }

    desk.Select({&par});
    controller(40);
    EXPECT_EQ(light(), std::pair(200, 0));
    desk.Select({&other});
    // Unlike in the loop, the fader does not go to 0 between 40 and 90. Without leaving its range
    // there is no new press, so the newly selected fixture stays dark.
    controller(90);
    EXPECT_EQ(light(), std::pair(200, 0)) << "a fader that is up only moves on";
}

TEST_F(PageTriggers, AFlashComesBackWhileItFadesOut) {
    CEffectScene &effect = AddEffectScene(desk, MakeStillColor({255, 0, 0, 0}));
    effect.playInCurPage = true;
    desk.Select({&par});
    // A scene and an effect go through the same steps. The cast gives both list entries one type,
    // which the list needs.
    for (CScene *flash : {&first, static_cast<CScene *>(&effect)}) {
        flash->fadeOut = 1000;
        CTriggerSet &set = flash->triggers[CScene::StartTrigger];
        set.SetShortCut("F");
        set.autoRelease = true;
        const auto tick = [this](int count) {
            desk.Tick(25, count);
            return int(desk.Output(0, 0));
        };
        triggers.Fire(Key("F"));
        EXPECT_EQ(tick(4), 255);
        triggers.Fire(Key("F", kRelease));
        // 20 ticks of 25 are 500, half of the fade of 1000, so about 128 of 255 is left.
        EXPECT_NEAR(tick(20), 128, 20);
        triggers.Fire(Key("F"));
        // 60 ticks are 1500, longer than the whole fade. The full level shows that the old fade
        // was given up and does not end the scene later.
        EXPECT_EQ(tick(60), 255);
        triggers.Fire(Key("F", kRelease));
        EXPECT_NEAR(tick(20), 128, 20);
        // 20 and 30 ticks make 1250, which is past the end of the fade.
        EXPECT_EQ(tick(30), 0);
        // Takes the key away again, so that F reaches only the effect in the second round.
        set.SetShortCut({});
    }
}
