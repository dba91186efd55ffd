/*
 * Drives the fading window through its buttons, slider, key and MIDI triggers and checks what
 * light the desk then puts out. The fixture builds the usual situation once: Red plays and is due
 * to go, Green is due to come. A test changes times or settings, acts on the window, lets time
 * pass with Tick() and reads levels, playing states and list rows. One tick is 25 ms, so 80 ticks
 * are half of a 4 s fade, and 170 ticks (4.25 s) outlast a whole one. Loops that run several cases
 * first stop Green and start Red again, so that each case begins from the same light.
 */
#include "tarvik/windows/fading/fading_wnd.h"

#include <QMessageBox>

#include "common/triggers/fader_memory.h"
#include "common/triggers/trigger_match.h"
#include "tarvik/document/fading/fade_side.h"
#include "tarvik/widgets/sliders/wide_slider.h"
#include "tarvik/windows/fading/fading_buttons_wnd.h"
#include "tarvik/windows/fading/fading_scene_list.h"
#include "tests/common/support/form_user.h"
#include "tests/tarvik/windows/pages/pages_fixture.h"

namespace {

/// Red plays and is listed to fade out, green to fade in; both take 4 s.
class Fading : public PagesWindow {
protected:
    Fading() {
        // Green gives 200 on the second channel, so its level is twice the percentage faded in.
        // Red uses the first channel at 255, which lets both be read apart.
        desk.AddStep(green, 0, 1000, {{*red, {0, 200, 0}}});
        wired.windows.Add(fading);
        fading.resize(1400, 300);
        fading.show();
        fading.AddScene(old, kFadeOut);
        fading.AddScene(green, kFadeIn);
        old.customFadeOut = green.customFadeIn = 4000;
        // The lists are filled before Red starts, and one tick passes so that its light is out
        // before a test begins.
        desk.Start(old);
        Tick();
    }

    // The window names a reason why Green can't be edited as long as it takes part in a fade, so
    // an empty answer means that no fade holds it.
    bool IsFading() { return !fading.WhyNotEdited(green).isEmpty(); }
    CHWideSlider &Slider() { return Control<CHWideSlider>(fading); }
    // Both lists have the same type, so the widget around each, found by its name, tells them
    // apart: 0 is the fading out side, any other value the fading in side.
    CFadingSceneList &List(int side) {
        return Control<CFadingSceneList>(Called<QWidget>(fading, side == 0 ? "fading out" : "fading in"));
    }
    QStringList Names(int side) {
        QStringList names;
        for (int row = 0; row < List(side).model()->rowCount(); ++row) {
            // A row's text has a prefix before " - ", and section 1 is what follows it: "A - Red"
            // gives "Red".
            names += List(side).model()->index(row, 1).data().toString().section(" - ", 1);
        }
        return names;
    }
    // Returns a reference into the desk's own options, so a test that assigns to it changes the
    // settings in use.
    CTriggerSet &Triggers(COptionsStore::Command command) { return desk.options.commandTriggers[size_t(command)]; }
    // Fills both the text and the key code of the event from one name and hands it straight to the
    // window, so that no keyboard focus is needed.
    void PressKey(const char *name) {
        TriggerEvent event;
        event.keyText = name;
        event.key = QKeySequence(name)[0];
        fading.FireTrigger(event);
    }

    CScene &old = AddRed("Red");
    CScene &green = desk.AddScene("Green");
    CFadingWnd fading;
};

}  // namespace

TEST_F(Fading, OneSceneRisesWhileTheOtherFallsAndStops) {
    Button(fading, "Play").click();
    EXPECT_TRUE(IsFading());
    EXPECT_FALSE(List(0).isEnabled());
    // 80 ticks are 2000 of 4000 ms: Red is at 255 / 2 = 127, Green at 200 / 2 = 100, the slider at
    // 50.
    Tick(80);
    EXPECT_NEAR(desk.Output(0, 0), 127, 3);
    EXPECT_NEAR(desk.Output(0, 1), 100, 3);
    EXPECT_EQ(Slider().Value(), 50);

    Button(fading, "Pause").click();
    // 5 s would more than finish the fade, so an unchanged level proves that the pause stops its
    // clock.
    Tick(200);
    EXPECT_NEAR(desk.Output(0, 1), 100, 3);
    Button(fading, "Pause").click();
    // 2050 ms, just over the 2000 ms that were left at the pause.
    Tick(82);
    EXPECT_FALSE(IsFading());
    EXPECT_FALSE(Plays(old));
    EXPECT_EQ(desk.Output(0, 1), 200);
    EXPECT_EQ(Slider().Value(), 0);
}

TEST_F(Fading, EveryWayToItsEndLeavesNoSceneHanging) {
    // The ways to the end are stored as functions, since they must run in the middle of a fade.
    // After "stop" Green is dark too; after the other two it has its full light.
    const struct {
        const char *name;
        std::function<void()> end;
        int greenLevel;
    } cases[] = {
        {"end", [this] { Button(fading, "End").click(); }, 200},
        {"stop", [this] { Button(fading, "Stop").click(); }, 0},
        {"no time", [this] { old.customFadeOut = 0; }, 200},
    };
    for (const auto &way : cases) {
        for (const bool pauses : {false, true}) {
            SCOPED_TRACE(std::string(way.name) + (pauses ? " in a pause" : " at once"));
            // The "no time" case leaves 0 here, so the time is set anew before each run.
            old.customFadeOut = 4000;
            desk.Page().StopScene(green, {});
            desk.Start(old);
            Tick();
            Button(fading, "Play").click();
            if (pauses) {
                Tick(10);
                Button(fading, "Pause").click();
            }
            way.end();
            Tick(3);
            EXPECT_FALSE(IsFading());
            EXPECT_FALSE(Plays(old));
            // A fade ended during its pause must not leave Green paused, or it would stand still
            // with nothing left to release it.
            EXPECT_FALSE(green.paused);
            EXPECT_EQ(desk.Output(0, 1), way.greenLevel);
        }
    }
}

TEST_F(Fading, MovedByHandEachSceneFollowsItsOwnTimes) {
    // The slider spans the longer of the two sides, delay plus time. In the third case that is
    // 5000 ms: 50 % is 2500 ms, so Red is 500 ms into its 3000 ms fade (255 * 5 / 6 = 212) and
    // Green still waits for its 3000 ms; at 80 %, 4000 ms, Red is at 85 and Green fully on. With
    // no times at all, the light simply follows the percentage. The last value of a row goes back
    // down, to show that the hand can reverse.
    const struct {
        int outDelay, outTime, inDelay, inTime;
        std::vector<std::array<int, 3>> light;  // at a percent: red, green
    } cases[] = {
        {0, 0, 0, 0, {{1, 252, 2}, {50, 127, 100}, {99, 3, 198}, {20, 204, 40}}},
        {0, 4000, 0, 4000, {{1, 252, 2}, {50, 127, 100}, {99, 3, 198}, {20, 204, 40}}},
        {2000, 3000, 3000, 0, {{20, 255, 0}, {50, 212, 0}, {80, 85, 200}, {50, 212, 0}}},
        {0, 1000, 1000, 3000, {{25, 0, 0}, {10, 153, 0}, {50, 0, 66}, {99, 0, 197}}},
    };
    for (const auto &c : cases) {
        SCOPED_TRACE(c.outDelay + c.outTime);
        old.fadeOutDelay = c.outDelay;
        old.customFadeOut = c.outTime;
        green.fadeInDelay = c.inDelay;
        green.customFadeIn = c.inTime;
        desk.Page().StopScene(green, {});
        desk.Start(old);
        Tick();
        emit Slider().sliderPressed();
        // Touching the slider at 0 is not yet a fade; it takes a move away from 0.
        Slider().SetValue(0, true);
        EXPECT_FALSE(IsFading());
        for (const auto &[percent, redLevel, greenLevel] : c.light) {
            Slider().SetValue(percent, true);
            // Half a second passes at each place, which would shift the light if the fade also ran
            // by time under the hand.
            Tick(20);
            EXPECT_NEAR(desk.Output(0, 0), redLevel, 3) << percent;
            EXPECT_NEAR(desk.Output(0, 1), greenLevel, 3) << percent;
        }
        Slider().SetValue(100, true);
        Tick(2);
        // At 100 the old scene is gone and Green is let go to run by itself.
        EXPECT_FALSE(Plays(old) || green.paused);
        Tick(170);
        EXPECT_FALSE(IsFading());
        EXPECT_EQ(std::pair(int(desk.Output(0, 0)), int(desk.Output(0, 1))), std::pair(0, 200));
    }
}

TEST_F(Fading, LetGoItRunsOnUnlessItHasNoTime) {
    for (const int ms : {0, 4000}) {
        old.customFadeOut = green.customFadeIn = ms;
        desk.Page().StopScene(green, {});
        desk.Start(old);
        Tick();
        emit Slider().sliderPressed();
        Slider().SetValue(25, true);
        emit Slider().sliderReleased();
        Tick(40);
        // Let go at 25 %, a 4 s fade runs on: 1000 ms plus 40 ticks of 25 ms make 2000 ms, so
        // Green is at 100. Without a time there is no speed to run on with, so it waits at 25 %,
        // which is 50, with "Pause" down until that is clicked.
        EXPECT_NEAR(desk.Output(0, 1), ms == 0 ? 50 : 100, 3);
        EXPECT_EQ(Button(fading, "Pause").isChecked(), ms == 0);
        if (ms == 0) {
            Button(fading, "Pause").click();
        }
        Tick(90);
        EXPECT_FALSE(IsFading());
        EXPECT_EQ(desk.Output(0, 1), 200);
    }
}

TEST_F(Fading, BackAt0AllGoesOnAsBeforeTheTouch) {
    // With a second step at level 100, Red shows by its light where it is in its 2000 ms loop, so
    // a restart or a skip would be noticed.
    desk.AddStep(old, 0, 1000, {{*red, {100, 0, 0}}});
    Triggers(COptionsStore::CursorFading).midiIn = {1, 1, 0, 127, false, CMidiTrigger::Controller};
    const auto byMouse = [this](int percent) { Slider().SetValue(percent, true); };
    const auto byFader = [this](int percent) {
        // Rounds up, so that turning the MIDI value back into a whole percentage gives the same
        // number: 40 becomes 51, and 51 * 100 / 127 is 40 again. 0 stays 0.
        fading.FireTrigger(MidiEvent(CMidiTrigger::Controller, 1, 1, (percent * 127 + 99) / 100));
    };
    const struct {
        int outDelay, outTime, inDelay, inTime;
    } times[] = {{0, 0, 0, 0}, {0, 4000, 0, 4000}, {0, 0, 0, 4000}, {0, 4000, 0, 0}, {1000, 0, 0, 4000}};
    for (const auto &c : times) {
        for (const bool isMouse : {true, false}) {
            SCOPED_TRACE(testing::Message() << c.outDelay << " " << c.outTime << " " << c.inTime << " " << isMouse);
            old.fadeOutDelay = c.outDelay;
            old.customFadeOut = c.outTime;
            green.fadeInDelay = c.inDelay;
            green.customFadeIn = c.inTime;
            desk.Start(old);
            Tick(50);
            // Throws away what was told up to now, so that the later check sees the messages of
            // this touch alone.
            wired.Take();
            const int before = old.currentTime;
            if (isMouse) {
                emit Slider().sliderPressed();
            }
            // The hand turns round at 40 before it goes to 0, and time passes at each place except
            // 0, where Tick(0) checks the state right at the return.
            for (const int percent : {10, 40, 20, 0}) {
                isMouse ? byMouse(percent) : byFader(percent);
                Tick(percent / 5);
            }
            if (isMouse) {
                emit Slider().sliderReleased();
            }
            EXPECT_FALSE(IsFading());
            EXPECT_TRUE(desk.Page().GoesOn(old) && !desk.Page().GoesOn(green));
            const QStringList told = wired.Take();
            // The last word on Red has to be that it started, and on Green that it ended, so that
            // listeners are left with the true state. A missing message gives -1 and fails as
            // well.
            EXPECT_GT(told.lastIndexOf("started Red"), told.lastIndexOf("ending Red"));
            EXPECT_GT(told.lastIndexOf("ending Green"), told.lastIndexOf("started Green"));
            // Red stood still in the hand; it goes on from the very moment of the touch.
            EXPECT_EQ(old.currentTime, before);
            for (int tick = 0; tick < 100; ++tick) {
                // The first step lasts until 1000 ms with 255, the second gives 100. Green must
                // not flash up in any of the 100 ticks.
                const int level = old.currentTime < 1000 ? 255 : 100;
                Tick();
                ASSERT_EQ(std::pair(int(desk.Output(0, 0)), int(desk.Output(0, 1))), std::pair(level, 0)) << tick;
            }
            // 100 ticks are 2500 ms in a loop of 2000 ms: from 1250 Red would arrive at 3750 %
            // 2000 = 1750.
            EXPECT_EQ(old.currentTime, (before + 2500) % 2000);

            // A click on what the hand holds switches it off, or on again where it is dark already.
            byFader(40);
            Tick(2);
            EXPECT_TRUE(IsFading());
            // Depends on the times: with {1000, 0, 0, 4000}, 40 % is 1600 ms, past Red's delay, so
            // it is dark already; with 4000 ms to fade out it is still lit.
            const bool isLit = desk.Output(0, 0) > 0;
            desk.Page().ToggleScene(old, true, true);
            Tick(2);
            EXPECT_EQ(desk.Output(0, 0) > 0, !isLit);
            desk.Page().StopScene(old, {});
            desk.Page().StopScene(green, {});
            Tick(2);
            // The fader has to be back at 0, or the next round could not start a fade with it.
            byFader(0);
        }
    }
}

TEST_F(Fading, BackAt0WhatStoodStandsAndWhatFadedInFadesInOn) {
    // Moves away from 0 and back, then gives Red's level after two more ticks, in which a scene
    // that runs has already gone on a little.
    const auto touch = [this] {
        emit Slider().sliderPressed();
        for (const int percent : {30, 0}) {
            Slider().SetValue(percent, true);
            Tick(2);
        }
        emit Slider().sliderReleased();
        Tick(2);
        return int(desk.Output(0, 0));
    };
    // A scene paused before the touch has to come back paused, not running.
    old.paused = true;
    EXPECT_EQ(touch(), 255);
    EXPECT_TRUE(old.paused);
    desk.Page().StopScene(old, {});
    Tick(2);
    old.fadeIn = 2000;
    desk.Start(old);
    // 1000 of 2000 ms, so about 127. The tolerance covers the ticks after the touch, which add
    // about 6; 20 more ticks lead to three quarters, about 190.
    Tick(40);
    EXPECT_NEAR(touch(), 127, 10);
    Tick(20);
    EXPECT_NEAR(desk.Output(0, 0), 190, 15);
    Tick(30);
    EXPECT_EQ(desk.Output(0, 0), 255);
}

TEST_F(Fading, ASceneThatHoldsItsLastStepStandsUntilItFades) {
    desk.AddStep(old, 0, 1000, {{*red, {100, 0, 0}}});
    old.loops = 1;
    old.jumpMode = Jump::Hold;
    old.fadeOutDelay = 2000;
    for (const bool byHand : {false, true}) {
        desk.Page().StopScene(green, {});
        desk.Start(old);
        // 2250 ms are more than the two steps of 1000 ms, so Red has reached its end and stands
        // paused at 100.
        Tick(90);
        ASSERT_TRUE(old.paused);
        if (byHand) {
            emit Slider().sliderPressed();
            Slider().SetValue(10, true);
        } else {
            Button(fading, "Play").click();
        }
        // 70 ticks are 1750 ms, still inside the delay of 2000 ms. By hand, 10 % of 6000 ms is 600
        // ms, also inside it. A scene set going again would show 255 from its first step.
        for (int tick = 0; tick < 70; ++tick) {
            Tick();
            ASSERT_EQ(desk.Output(0, 0), 100) << byHand << " " << tick;
        }
        Button(fading, "End").click();
        Tick(2);
        EXPECT_EQ(desk.Output(0, 0), 0);
    }
}

TEST_F(Fading, AtItsEndTheChangeIsDecidedWhereverTheFaderGoesThen) {
    CTriggerSet &cursor = Triggers(COptionsStore::CursorFading);
    cursor.midiIn = {1, 1, 0, 127, false, CMidiTrigger::Controller};
    old.customFadeOut = 1000;
    for (const bool hasMotor : {false, true}) {
        cursor.midiFeedBack = hasMotor;
        desk.Page().StopScene(green, {});
        desk.Start(old);
        Tick(2);
        // 127 is the end and decides the change. The moves after it, even to 0 and up again, must
        // neither call Red back nor disturb Green. The same has to hold when the fader gets
        // feedback.
        for (const int value : {40, 127, 126, 60, 0, 30, 0}) {
            fading.FireTrigger(MidiEvent(CMidiTrigger::Controller, 1, 1, value));
            Tick(4);
        }
        Tick(170);
        EXPECT_EQ(std::pair(int(desk.Output(0, 0)), int(desk.Output(0, 1))), std::pair(0, 200)) << hasMotor;
        EXPECT_FALSE(IsFading());
    }

    // One that is paused then stays where it is.
    cursor.midiFeedBack = false;
    desk.Page().StopScene(green, {});
    desk.Start(old);
    Tick(2);
    for (const int value : {40, 127}) {
        fading.FireTrigger(MidiEvent(CMidiTrigger::Controller, 1, 1, value));
        Tick(20);
    }
    Button(fading, "Pause").click();
    Tick(2);
    const int paused = desk.Output(0, 1);
    // Going to 0 would take a fade back before its end; after the end it must leave the paused
    // Green as it is.
    fading.FireTrigger(MidiEvent(CMidiTrigger::Controller, 1, 1, 0));
    Tick(2);
    EXPECT_TRUE(paused > 0 && desk.Output(0, 1) == paused);
    Button(fading, "Pause").click();
    Tick(170);
    EXPECT_EQ(desk.Output(0, 1), 200);

    // One that has run by time until the old light was gone has none to go back to.
    desk.Page().StopScene(green, {});
    desk.Start(old);
    Tick(2);
    Button(fading, "Play").click();
    // 1500 ms are past Red's 1000 ms but not Green's 4000 ms, so Green is the only light, and
    // going back to 0 would leave the stage dark.
    Tick(60);
    for (const int value : {90, 0, 127}) {
        fading.FireTrigger(MidiEvent(CMidiTrigger::Controller, 1, 1, value));
        Tick(4);
        EXPECT_TRUE(Plays(green)) << value;
    }
    Tick(170);
    EXPECT_EQ(desk.Output(0, 1), 200);

    // One whose old light a hand has switched off meanwhile leaves that alone off.
    desk.Page().StopScene(green, {});
    desk.Start(old);
    Tick(2);
    // The first 0 readies the fader, which the block before left at 127. Red is switched off at
    // 40, so the way back ends Green without starting Red again.
    for (const int value : {0, 40, 0}) {
        fading.FireTrigger(MidiEvent(CMidiTrigger::Controller, 1, 1, value));
        Tick(2);
        if (value > 0) {
            desk.Page().StopScene(old, {});
            Tick(2);
        }
    }
    EXPECT_FALSE(IsFading() || Plays(old) || Plays(green));

    // Where some of the old light is left, the hand goes back to that.
    CScene &brief = AddRed("Brief");
    fading.AddScene(brief, kFadeOut);
    old.customFadeOut = 4000;
    green.customFadeIn = 0;
    desk.Start(old);
    desk.Start(brief);
    Tick(2);
    Button(fading, "Play").click();
    // After 500 ms "Brief" is gone but Red is only an eighth down, so there is still old light to
    // return to, unlike in the case above where all of it had ended.
    Tick(20);
    EXPECT_FALSE(Plays(brief));
    for (const int value : {0, 90, 0}) {
        fading.FireTrigger(MidiEvent(CMidiTrigger::Controller, 1, 1, value));
        Tick(4);
    }
    EXPECT_TRUE(!IsFading() && Plays(old) && !Plays(green));
}

TEST_F(Fading, WhatSomebodyElseStartsWhileTheFaderIsUpStaysWhereverTheFaderGoes) {
    Triggers(COptionsStore::CursorFading).midiIn = {1, 1, 0, 127, false, CMidiTrigger::Controller};
    // Green needs a second step so that its time visibly runs.
    desk.AddStep(green, 0, 1000, {{*red, {0, 100, 0}}});
    const auto moveTo = [this](int value) {
        fading.FireTrigger(MidiEvent(CMidiTrigger::Controller, 1, 1, value));
        Tick(4);
    };
    const auto begin = [this](int outTime, int inTime) {
        desk.Page().StopScene(green, {});
        old.customFadeOut = outTime;
        green.customFadeIn = inTime;
        desk.Start(old);
        Tick(2);
    };
    for (const int ms : {0, 4000}) {
        begin(ms, ms);
        moveTo(50);
        // A start from elsewhere takes Green out of the hand: its time advances by 10 * 25 = 250
        // ms although the fader is held, and the way back to 0 no longer ends it.
        desk.Start(green);
        moveTo(55);
        const int before = green.currentTime;
        Tick(10);
        EXPECT_EQ(green.currentTime, before + 250) << ms;
        moveTo(0);
        EXPECT_TRUE(!IsFading() && desk.Page().GoesOn(green)) << ms;
    }

    // "Stop" still stops all.
    begin(4000, 4000);
    moveTo(50);
    desk.Start(green);
    Button(fading, "Stop").click();
    Tick(2);
    EXPECT_FALSE(Plays(old) || Plays(green));
    // Returns the fader to 0, since the next fade can't begin from 50.
    moveTo(0);

    // A block of the time line takes over what plays already.
    begin(4000, 4000);
    moveTo(50);
    // Sets the marks of a scene that a block runs directly, without building a time line.
    green.followsTimeLine = green.startedByBlock = true;
    moveTo(0);
    EXPECT_TRUE(desk.Page().GoesOn(green));

    // Old light that is called back is there to go back to.
    begin(1000, 8000);
    Button(fading, "Play").click();
    // 2000 ms end Red's 1000 ms fade and bring Green to a quarter of its 8000 ms. Red started
    // again before the return makes 0 a place to go back to, so this time Green is the one that
    // ends.
    Tick(80);
    EXPECT_FALSE(Plays(old));
    moveTo(60);
    desk.Start(old);
    moveTo(0);
    EXPECT_TRUE(!IsFading() && desk.Page().GoesOn(old) && !desk.Page().GoesOn(green));
}

TEST_F(Fading, ASceneThatGoesOnByItselfLosesItsMarkAlsoAfterAnotherMoveOfTheHand) {
    const auto moveTo = [this](int percent) {
        emit Slider().sliderPressed();
        Slider().SetValue(percent, true);
        emit Slider().sliderReleased();
        Tick(2);
    };
    moveTo(50);
    desk.Page().StopScene(old, {});
    Tick(2);
    EXPECT_FALSE(IsFading());
    // With Red gone there is no change left to control, but Green is still rising and needs its
    // own fade time until it is full.
    EXPECT_TRUE(green.customFade);
    // A second move with no old scene playing must not make the mark stay for good.
    moveTo(60);
    Tick(170);
    EXPECT_FALSE(green.customFade);
    EXPECT_EQ(desk.Output(0, 1), 200);
}

TEST_F(Fading, ASceneThatButtonsNameLeavesItsListAfterAQuestion) {
    // Red is put in both lists, so that removing it from one can be seen to spare the other.
    fading.AddScene(old, kFadeIn);
    CFadingButton &button = *desk.show.Content().fadingButtons.Append(std::make_unique<CFadingButton>());
    button.name = "Sunset";
    button.fadeOut = button.fadeIn = {{&desk.Page(), &old}};
    List(0).selectAll();
    // "No" comes first, since it must change nothing; "Yes" then empties both the list and the
    // button's fading out side.
    for (const auto answer : {QMessageBox::No, QMessageBox::Yes}) {
        InDialog<QMessageBox>([this] { Button(Called<QWidget>(fading, "fading out"), "Remove").click(); },
                              [answer](QMessageBox &box) {
                                  EXPECT_TRUE(box.text().endsWith("'Sunset'"));
                                  box.button(answer)->click();
                              });
        EXPECT_EQ(button.fadeOut.empty(), answer == QMessageBox::Yes);
        EXPECT_EQ(Names(0).isEmpty(), answer == QMessageBox::Yes);
    }
    EXPECT_EQ(button.fadeIn.size(), 1u) << "it stays in the other list";
}

TEST_F(Fading, ASceneThatIsDeletedLeavesListsButtonsAndTheFade) {
    fading.AddScene(AddRed("Last"), kFadeOut);
    CFadingButton &button = *desk.show.Content().fadingButtons.Append(std::make_unique<CFadingButton>());
    StoreSetup(button);
    Button(fading, "Play").click();
    Button(fading, "Pause").click();
    // Red is deleted while the fade is paused. Green must not wait for a click on "Pause" that has
    // lost its meaning: it goes on by itself and reaches 200.
    desk.show.pages.ForgetScene(old, nullptr, false);
    EXPECT_FALSE(IsFading());
    EXPECT_EQ(Names(0), QStringList{"Last"});
    EXPECT_EQ(button.fadeOut.size(), 1u);
    Tick(170);
    EXPECT_EQ(desk.Output(0, 1), 200);
}

TEST_F(Fading, RowsFollowTheirScenesWhateverTheIdsOfAFileWere) {
    CScene &huge = AddRed("Huge"), &twin = AddRed("Twin", 1);
    // Sets the fields as a loaded file could, without AddScene(): one id is a duplicate of Red's
    // 0, the other is far beyond the number of rows. Only their order may count.
    huge.inFadeOutList = twin.inFadeOutList = true;
    huge.fadeOutId = 2000000000;
    twin.fadeOutId = 0;
    fading.ShowLoaded();
    EXPECT_EQ(Names(0), QStringList({"Red", "Twin", "Huge"}));
    // Moves the first row to the end, so Red lands behind "Huge"; Green is then added after it.
    kFadeOut.Move(0, -1);
    fading.AddScene(green, kFadeOut);
    EXPECT_EQ(Names(0), QStringList({"Twin", "Huge", "Red", "Green"}));
    // Green was checked for fading in. Entering the other list moves its check there, as a scene
    // can't fade both ways at once.
    EXPECT_FALSE(green.checkedIn);

    const QRect box = List(0).visualRect(List(0).model()->index(0, 0));
    QTest::mouseClick(List(0).viewport(), Qt::LeftButton, {}, box.center());
    EXPECT_TRUE(twin.checkedOut && old.checkedOut && !huge.checkedOut);
    Button(fading, "Invert Selection").click();
    // Green stands in both lists, so its check changes sides; Red is in one list only and keeps
    // its own.
    EXPECT_TRUE(green.checkedIn && !green.checkedOut && old.checkedOut);
    // The key press below needs an active window to arrive.
    ASSERT_TRUE(QTest::qWaitForWindowActive(fading.window()));
    List(0).selectRow(0);
    QTest::mouseClick(&List(0), Qt::LeftButton);
    QTest::keyClick(&List(0), Qt::Key_Delete);
    EXPECT_EQ(Names(0), QStringList({"Huge", "Red", "Green"}));
    // The scene removed gets -1, and the rest are numbered by row again, which also does away with
    // the huge id.
    EXPECT_EQ(std::pair(twin.fadeOutId, huge.fadeOutId), std::pair(-1, 0));
}

TEST_F(Fading, AButtonTakesItsChecksAwayAndBringsThemBack) {
    CScene &third = AddRed("Third");
    CFadingButton &button = *desk.show.Content().fadingButtons.Append(std::make_unique<CFadingButton>());
    // Stored before "Third" is added, so the button knows of Red and Green only.
    StoreSetup(button);
    button.triggers.SetShortCut("B");
    button.triggers.rs232In = "go";
    fading.AddScene(third, kFadeIn);
    fading.ShowLoaded();

    TriggerEvent text;
    text.kind = TriggerEvent::Text;
    text.text = "go";
    // The first firing leaves the button's scenes checked, the second takes those checks away.
    // "Third" isn't the button's and keeps its check both times.
    fading.FireTrigger(text);
    EXPECT_TRUE(old.checkedOut && green.checkedIn && third.checkedIn);
    PressKey("B");
    EXPECT_TRUE(!old.checkedOut && !green.checkedIn && third.checkedIn);
    constexpr QSize kCell = CFadingButtonsWnd::kCell;
    const QPoint playIcon(kCell.width() / 10, kCell.height() / 2);
    // A click at the left edge of the first cell plays the button: now exactly its own scenes are
    // checked, so "Third" loses its check, and the fade starts.
    QTest::mouseClick(&Control<CFadingButtonsWnd>(fading), Qt::LeftButton, {}, playIcon);
    EXPECT_TRUE(old.checkedOut && green.checkedIn && !third.checkedIn);
    EXPECT_TRUE(IsFading());
}

TEST_F(Fading, AKeyPlaysAndPausesInTurnAndAFaderKeepsTheFadeInItsHand) {
    Triggers(COptionsStore::PlayFading).SetShortCut("P");
    Triggers(COptionsStore::StopFading).SetShortCut("S");
    CMidiTrigger &fader = Triggers(COptionsStore::CursorFading).midiIn;
    fader.kind = CMidiTrigger::Controller;
    fader.channel = fader.number = 1;
    PressKey("P");
    // No tick lies between the two presses, so the fade is paused before it has moved and its
    // elapsed time stays 0.
    PressKey("P");
    Tick(10);
    EXPECT_EQ(green.fadeInElapsed, 0);
    PressKey("P");
    Tick(10);
    EXPECT_EQ(green.fadeInElapsed, 250);

    // 96 * 100 / 127 is 75 %, so Green is at 150. The light stays there for 100 ticks because the
    // fader has taken the running fade over and holds it.
    fading.FireTrigger(MidiEvent(CMidiTrigger::Controller, 1, 1, 96));
    Tick(100);
    EXPECT_NEAR(desk.Output(0, 1), 150, 5);
    EXPECT_TRUE(Button(fading, "Pause").isChecked());
    PressKey("S");
    Tick();
    EXPECT_FALSE(Plays(green) || Plays(old));

    // Wherever a fade leaves the fader, it has to come back to 0 before it starts the next one.
    const auto moveTo = [&](int value) {
        fading.FireTrigger(MidiEvent(CMidiTrigger::Controller, 1, 1, value));
        Tick(2);
        return IsFading();
    };
    const auto endsAt = [&](int value) {
        desk.Page().StopScene(green, {});
        desk.Start(old);
        Tick(2);
        // All three moves must give false; a true one would end the chain early and fail. Coming
        // down from where the last fade left the fader starts nothing, and only the next move up
        // from 0 does.
        EXPECT_FALSE(moveTo(90) || moveTo(50) || moveTo(0));
        EXPECT_TRUE(moveTo(20));
        moveTo(value);
        Button(fading, "End").click();
        Tick(2);
        EXPECT_TRUE(Plays(green) && !Plays(old));
    };
    endsAt(127);
    endsAt(64);
    endsAt(64);

    // A note has no way back.
    fader.kind = CMidiTrigger::Note;
    // Both presses send the same value with no 0 between them, and each has to start a fade.
    for (int press = 0; press < 2; ++press) {
        desk.Page().StopScene(green, {});
        desk.Start(old);
        Tick(2);
        fading.FireTrigger(MidiEvent(CMidiTrigger::Note, 1, 1, 127));
        Tick(2);
        EXPECT_TRUE(Plays(green)) << press;
        Button(fading, "End").click();
    }
}

TEST_F(Fading, OnlyAFaderThatIsMovedTakesARunningFadeOver) {
    Triggers(COptionsStore::PlayFading).SetShortCut("P");
    Triggers(COptionsStore::CursorFading).midiIn = {1, 1, 0, 127, false, CMidiTrigger::Controller};
    for (const int place : {0, 2, 60, 61, 62, 63}) {
        SCOPED_TRACE(place);
        CFaderMemory faders;
        const auto moveTo = [&](int value) { fading.FireTrigger(faders.Controller(1, 1, value)); };
        // The fader climbs in single steps to its resting place, which may itself start a fade, so
        // "End" clears that before the real check.
        for (int value = 0; value <= place; ++value) {
            moveTo(value);
        }
        Button(fading, "End").click();
        for (const bool isMoved : {false, true}) {
            desk.Page().StopScene(green, {});
            desk.Start(old);
            Tick(2);
            PressKey("P");
            for (int tick = 1; tick <= 170; ++tick) {
                if (!isMoved) {
                    // The value shakes between the place and one above it, as a resting fader may.
                    // That must not count as a move, so the fade runs out by time. Tick 170 is
                    // even, which leaves the fader at its place for the second run.
                    moveTo(place + tick % 2);
                } else if (tick <= 10) {
                    moveTo(place + tick);
                }
                Tick();
            }
            EXPECT_EQ(IsFading(), isMoved);
            // A moved fader holds the fade where it stopped: from 60 it goes to 70, and 70 * 100 /
            // 127 is 55. After a finished fade the slider is at 0.
            EXPECT_EQ(Slider().Value(), isMoved ? (place + 10) * 100 / 127 : 0);
            Button(fading, "End").click();
            Tick(2);
        }
        // Leads the fader down to 0, from where the next place is approached.
        for (int value = place + 10; value >= 0; --value) {
            moveTo(value);
        }
    }
}

TEST_F(Fading, ASceneThatIsFadingOutComesBackOrGoesOnFading) {
    old.fadeOut = green.fadeOut = 4000;
    const StopFlags stop = StopFlag::Fade | StopFlag::Disarm;
    desk.Start(green);
    Tick();
    desk.Page().StopScene(old, stop);
    desk.Page().StopScene(green, stop);
    // After 1000 of 4000 ms both scenes are a quarter down, Red at about 191 and Green at 150.
    Tick(40);
    Button(fading, "Play").click();
    Tick(2);
    // Red goes on from the level it had reached instead of jumping back to 255, while Green turns
    // round and climbs to its full 200.
    EXPECT_NEAR(desk.Output(0, 0), 192, 10);
    Tick(170);
    EXPECT_EQ(desk.Output(0, 0), 0);
    EXPECT_EQ(desk.Output(0, 1), 200);
}
