/*
 * Clicks on the pages window and checks which scenes play, which trigger buttons are on and what
 * light comes out. The first tests cover scenes, passwords and locks, the next ones the modes of
 * trigger buttons and how buttons act on each other's scenes, then the calendar, and the last ones
 * sliders, live options and painting. Ticks stand for playback time, at 25 each, while the
 * one-second guard of start buttons runs in real time. Many results depend on how presses fall
 * between the ticks, so the counts of ticks are part of what is tested.
 */
#include <QLineEdit>

#include "common/base/password.h"
#include "tarvik/effects/kinds/preset_effect.h"
#include "tarvik/windows/live/live_opt_wnd.h"
#include "tests/tarvik/document/effect_fixtures.h"
#include "tests/tarvik/shell/box_answers.h"
#include "tests/tarvik/windows/pages/pages_fixture.h"

TEST_F(PagesWindow, AClickOnASceneButtonChangesTheLight) {
    CScene &scene = AddRed("Red");
    Open();
    Click(Cell(0));
    EXPECT_TRUE(Plays(scene));
    EXPECT_EQ(desk.Output(0, 0), 255);
    Click(Cell(0));
    // Click has ticked once already. The tests give a release a further tick before they look
    // whether the scene has ended.
    Tick();
    EXPECT_FALSE(Plays(scene));
    EXPECT_EQ(desk.Output(0, 0), 0);
    Click(Cell(0));
    EXPECT_TRUE(Plays(scene));
    Click(Cell(3));
    EXPECT_TRUE(Plays(scene)) << "no button lies there";
    Click(Cell(0), Qt::ControlModifier);
    EXPECT_TRUE(Plays(scene)) << "with Ctrl a press edits";
}

TEST_F(PagesWindow, ClicksWithinOneTickCountOneByOne) {
    AddRed("Red");
    Open();
    // Each pair goes on from the one before: three clicks switch on, two leave the light on, and
    // three switch it off. If clicks within a tick were taken as one, the second pair would end
    // dark.
    for (const auto &[clicks, level] : {std::pair(3, 255), {2, 255}, {3, 0}}) {
        for (int i = 0; i < clicks; ++i) {
            Press(Cell(0));
            Release(Cell(0));
        }
        Tick(2);
        EXPECT_EQ(desk.Output(0, 0), level) << clicks;
    }
}

TEST_F(PagesWindow, ClicksOnAnEffectWithinOneTickCountToo) {
    CEffectScene &effect = AddEffectScene(desk, MakeStillColor({200, 0, 0, 0}));
    Open();
    // Tab 0 shows the effects, so cell 0 is the effect here. It plays on the selected fixture,
    // without which there would be no light to measure.
    window->SetCurrentPage(0);
    desk.Select({red});
    const auto click = [this](int times) {
        for (int i = 0; i < times; ++i) {
            Press(Cell(0));
            Release(Cell(0));
        }
        Tick(3);
        return int(desk.Output(0, 0));
    };
    EXPECT_EQ(click(2), 0);
    EXPECT_EQ(click(3), 200);
    EXPECT_EQ(click(2), 200);
    EXPECT_EQ(click(3), 0);
    effect.triggers[CScene::StartTrigger].autoRelease = true;
    // The release comes before the tick that would start the effect, and must not be lost.
    EXPECT_EQ(click(1), 0) << "a short flash stays on";
}

TEST_F(PagesWindow, AHeldSceneEndsWithTheRelease) {
    CScene &held = AddRed("Flash");
    held.triggers[CScene::StartTrigger].autoRelease = true;
    CScene &plain = AddRed("Stays");
    Open();
    Press(Cell(0));
    Tick();
    EXPECT_TRUE(Plays(held));
    // A trigger may turn the page meanwhile.
    desk.Page(1);
    window->UpdateTabs();
    window->SetCurrentPage(2);
    // The release falls on another page and another cell. It must end the scene that the press
    // held and not look for one under the pointer.
    Release(Cell(5, 8));
    Tick(2);
    EXPECT_FALSE(Plays(held));
    window->SetCurrentPage(1);
    // A plain scene can be clicked as usual afterwards, so nothing of the hold is left over.
    Click(Cell(1));
    EXPECT_TRUE(Plays(plain));
}

TEST_F(PagesWindow, AHeldSceneComesBackWhileItFadesOut) {
    CScene &flash = AddRed("Flash");
    flash.triggers[CScene::StartTrigger].autoRelease = true;
    flash.fadeOut = 1000;
    Open();
    // The second press comes after 20 ticks, with half of the fade done. It must bring back the
    // full level, and the release after it must fade as the first one did.
    for (int i = 0; i < 2; ++i) {
        Press(Cell(0));
        Tick(4);
        EXPECT_EQ(desk.Output(0, 0), 255) << i;
        Release(Cell(0));
        Tick(20);
        EXPECT_NEAR(desk.Output(0, 0), 128, 20) << i;
    }
}

TEST_F(PagesWindow, AHeldSceneThatAnotherOneReleasesFadesOnWhenItIsLetGo) {
    CScene &flash = AddRed("Flash"), &next = desk.AddScene("Next");
    // Lights green and leaves red at 0, so the red level that is measured comes from the flash
    // alone.
    desk.AddStep(next, 0, 1000, {{*red, {0, 9, 0}}});
    flash.triggers[CScene::StartTrigger].autoRelease = true;
    flash.fadeOut = 1000;
    next.release = Release::All;
    Open();
    Press(Cell(0));
    Tick(4);
    desk.Start(next);
    Tick(20);
    Release(Cell(0));
    Tick(2);
    // The fade began when the other scene started, so after 22 ticks, 550 of 1000, about 115 is
    // left. A fade begun anew by the release would still be near 255, and a scene cut off would be
    // at 0.
    EXPECT_NEAR(desk.Output(0, 0), 128, 20);
}

TEST_F(PagesWindow, ALockedDeskPlaysNothing) {
    CScene &scene = AddRed("Red");
    Open();
    mainWnd.locked = {kLockPlayButtons};
    Click(Cell(0));
    EXPECT_FALSE(Plays(scene));
}

TEST_F(PagesWindow, AButtonWithoutAColourIsNotBlack) {
    // An invalid QColor holds black as its numbers, so it must be told apart from a black that was
    // chosen. The names are empty to keep text away from the middle of the cell, where the pixel
    // is taken.
    AddRed("").button.color = QColor();
    AddRed("").button.color = Qt::black;
    Open();
    const QImage page = Grid().grab().toImage();
    EXPECT_GT(page.pixelColor(Cell(0)).lightness(), page.pixelColor(Cell(1)).lightness());
}

TEST_F(PagesWindow, APasswordIsAskedUntilItWasRight) {
    CScene &scene = AddRed("Secret");
    scene.password = ProtectPassword("abc");  // as a saved show has it
    Open();
    CBoxAnswers boxes;
    // The first click takes both answers: the wrong password and then the cancel.
    boxes.Type("wrong").Cancel();
    Click(Cell(0));
    EXPECT_FALSE(Plays(scene));
    boxes.Type("abc");
    Click(Cell(0));
    EXPECT_TRUE(Plays(scene));
    EXPECT_EQ(boxes.Said().size(), 3) << "a wrong one is told";
    Click(Cell(0));
    Tick();
    // No answer is waiting for this click, so the scene starts only if the right password is still
    // remembered after the scene was off.
    Click(Cell(0));
    EXPECT_TRUE(Plays(scene));
}

TEST_F(PagesWindow, ARemotesPressWaitsForThePassword) {
    CScene &scene = AddRed("A");
    CTriggerButtonData &held = AddButton("Held", CTriggerButtonData::AutoRelease, {&scene});
    held.password = "abc";
    Open();
    CBoxAnswers boxes;
    boxes.Type("abc");
    window->RunButton(desk.Page(), held, true, true);
    // The password box is answered while the event loop runs, so the press takes effect after
    // RunButton was called and not within it.
    EXPECT_TRUE(QTest::qWaitFor([&] { return held.unlocked; }));
    EXPECT_TRUE(Plays(scene)) << "a remote presses once more to let it go";
}

TEST_F(PagesWindow, TriggerButtonsStayOnAsTheirModeSays) {
    CScene &a = AddRed("A"), &b = AddRed("B");
    CTriggerButtonData &inTurn = AddButton("In turn", CTriggerButtonData::OnOff, {&a, &b});
    CTriggerButtonData &held = AddButton("Held", CTriggerButtonData::AutoRelease, {&a});
    Open();
    Click(Cell(2));
    EXPECT_TRUE(Plays(a) && Plays(b));
    // It goes off when the last of its scenes has ended.
    Click(Cell(0));
    Tick();
    EXPECT_TRUE(desk.Page().buttonsOn.contains(&inTurn));
    Click(Cell(1));
    Tick();
    EXPECT_FALSE(desk.Page().buttonsOn.contains(&inTurn));
    Click(Cell(2));
    Click(Cell(2));
    Tick();
    EXPECT_FALSE(Plays(a) || Plays(b));

    Press(Cell(3));
    Tick();
    EXPECT_TRUE(Plays(a) && desk.Page().buttonsOn.contains(&held));
    // Released over an empty cell: as with a held scene, what counts is what was pressed.
    Release(Cell(5, 8));
    Tick(2);
    EXPECT_FALSE(Plays(a) || desk.Page().buttonsOn.contains(&held));
}

TEST_F(PagesWindow, ATriggerButtonIsStillOnAfterAnotherPageWasShown) {
    CScene &scene = AddRed("A");
    CTriggerButtonData &button = AddButton("In turn", CTriggerButtonData::OnOff, {&scene});
    desk.Page(1);
    Open();
    Click(Cell(1));
    window->SetCurrentPage(2);
    Tick();
    window->SetCurrentPage(1);
    wired.Take();
    // The press must find the button on as it was left, and so switch it off. Had the change of
    // page lost that, it would start the scene again.
    Click(Cell(1));
    Tick();
    EXPECT_FALSE(Plays(scene) || desk.Page().buttonsOn.contains(&button));
    EXPECT_TRUE(wired.Take().contains("In turn off"));
}

TEST_F(PagesWindow, ATriggerButtonAndAReleaseWithinOneTickCountInTheirOrder) {
    CScene &scene = AddRed("A");
    CTriggerButtonData &button = AddButton("In turn", CTriggerButtonData::OnOff, {&scene});
    Open();
    const auto press = [this] {
        Press(Cell(1));
        Release(Cell(1));
    };
    const auto release = [this] { desk.show.pages.ReleaseScenes(); };
    const struct {
        const char *name;
        // The first is done and ticked before, so that it is settled; the deeds follow without a
        // tick between them.
        std::function<void()> before, deeds;
        bool isOn;
    } cases[] = {
        {"after the release of its scene", [&] { desk.Start(scene); }, [&] { release(), press(); }, true},
        {"after its own release", press, [&] { release(), press(); }, true},
        {"before the release", [] {}, [&] { press(), release(); }, false},
        {"off and on", press, [&] { press(), press(); }, true},
        {"on and off", [] {}, [&] { press(), press(); }, false},
    };
    for (const auto &c : cases) {
        c.before();
        Tick();
        c.deeds();
        Tick(2);
        // Scene and button are compared together, so a button that shines without its scene fails
        // as well.
        EXPECT_EQ(std::pair(Plays(scene), desk.Page().buttonsOn.contains(&button)), std::pair(c.isOn, c.isOn))
            << c.name;
        release();
        Tick();
    }
}

TEST_F(PagesWindow, ATriggerButtonStaysOnWhileItsSceneFlashesAndReleasesItInBothHalves) {
    CScene &scene = AddRed("A");
    scene.beatMode = BeatMode::Toggle;
    CTriggerButtonData &button = AddButton("In turn", CTriggerButtonData::OnOff, {&scene});
    Open();
    // One beat leaves the scene in one half of its flash and two beats in the other. The button
    // stays on in both, also while the scene is dark.
    for (const int beats : {1, 2}) {
        Click(Cell(1));
        Tick();
        for (int beat = 0; beat < beats; ++beat) {
            desk.Page().OnBeat();
            Tick(2);
        }
        EXPECT_TRUE(desk.Page().buttonsOn.contains(&button)) << beats;
        Click(Cell(1));
        Tick(2);
        // A further beat after switching off must not bring the scene back.
        desk.Page().OnBeat();
        Tick(2);
        EXPECT_FALSE(Plays(scene) || desk.Page().buttonsOn.contains(&button)) << beats;
    }
}

TEST_F(PagesWindow, AStartStopButtonStartsOnceInASecondAndHasACornerToStop) {
    CScene &scene = AddRed("A");
    CTriggerButtonData &button = AddButton("Go", CTriggerButtonData::StartStop, {&scene});
    Open();
    const QPoint stopCorner = ButtonOn(1).StopRect().center();
    Click(Cell(1));
    EXPECT_TRUE(Plays(scene));
    Click(stopCorner);
    Tick();
    EXPECT_FALSE(Plays(scene)) << "tapped on and off within the second";
    wired.Take();
    // The button outlasts its scene until the second is over, so this waits in real time; ticks
    // would not help.
    EXPECT_TRUE(QTest::qWaitFor([&] { return desk.Page().buttonsOn.isEmpty(); }, 3000));
    EXPECT_EQ(wired.Take(), QStringList("Go off")) << "the controller's lamp goes out";
    Click(Cell(1));
    // The button goes while it is on.
    EXPECT_TRUE(desk.Page().buttonsOn.contains(&button));
    desk.show.pages.RemoveTriggerButton(0, nullptr);
    // The wait is the test: it is longer than the second, so whatever is due at its end comes when
    // the button no longer exists. The reference to the button must not be used from here on.
    QTest::qWait(1100);
}

TEST_F(PagesWindow, APressThatAnotherButtonHasUndoneCountsAgainWithinTheSecond) {
    CScene &blue = AddRed("Blue"), &other = AddRed("Red");
    for (CScene *scene : {&blue, &other}) {
        scene->fadeOut = 3000;
        // The two scenes use the same channels, so starting one releases the other. With a fade of
        // 3000 the released one is still giving light when the next press comes.
        scene->release = Release::SameChannels;
        AddButton(scene->name, CTriggerButtonData::StartStop, {scene});
    }
    // The cells are 2 for Blue, 3 for Red, 4 for Off, which stops blue, and 5 for Both.
    AddButton("Off", CTriggerButtonData::StartStop, {}).scenes.push_back({0, 0, &desk.Page(), &blue, false});
    CScene &bump = desk.AddScene("Bump", 1);
    desk.AddStep(bump, 0, 50, {{*red, {0, 0, 90}}});
    // Ends by itself after one short step of 50, so the button Both has one scene that is over and
    // one that goes on.
    bump.loops = 1;
    AddButton("Both", CTriggerButtonData::StartStop, {&blue}).scenes.push_back({0, 0, &desk.Page(1), &bump, true});
    Open();
    const struct {
        std::vector<int> presses;
        bool isBlue, isRed;
    } cases[] = {{{2, 3, 2}, true, false}, {{4, 2, 4}, false, false}, {{2, 4, 2, 2}, true, false}};
    for (const auto &c : cases) {
        for (const int cell : c.presses) {
            Click(Cell(cell));
            Tick(2);
        }
        // GoesOn is asked and not Plays, because a scene that is fading out is not over yet.
        EXPECT_EQ(std::pair(desk.Page().GoesOn(blue), desk.Page().GoesOn(other)), std::pair(c.isBlue, c.isRed));
        desk.Page().ReleaseScenes();
        Tick(2);
    }
    for (const int cell : {2, 5}) {
        Click(Cell(cell));
        Tick(4);
        const int place = blue.currentTime;
        Click(Cell(cell));
        Tick();
        // A second start would set the time back to the beginning. For cell 5 this must hold
        // although the bump has ended in the meantime.
        EXPECT_GT(blue.currentTime, place) << "a double click starts it once";
    }
}

TEST_F(PagesWindow, ADoubleClickCountsOnceAlsoWhereTheFirstOneHasEndedTheScene) {
    CScene &flash = AddRed("Flash"), &fast = AddRed("Fast");
    flash.beatMode = BeatMode::Toggle;
    fast.loops = 1;
    fast.speed = 100;
    AddButton("Flash", CTriggerButtonData::StartStop, {&flash});
    AddButton("Fast", CTriggerButtonData::StartStop, {&fast});
    Open();
    desk.Start(flash);
    // The beat puts the flash into its other half before the button is pressed, so the first click
    // has to end a scene that is running but may be dark.
    desk.Page().OnBeat();
    Tick(2);
    wired.Take();
    // On each button the first click leaves its scene ended, and the second comes within the same
    // second. It must not take the ended scene as a reason to start it.
    for (const int cell : {2, 2, 3, 3}) {
        Click(Cell(cell));
        Tick(8);
        EXPECT_FALSE(desk.Page().GoesOn(flash) || Plays(fast)) << cell;
    }
    // Seen from outside, a scene that was started twice and ended twice looks the same, so the
    // starts are counted.
    EXPECT_EQ(wired.Take().count("started Fast"), 1);
}

TEST_F(PagesWindow, AReleasingButtonStopsWhatOthersStarted) {
    CScene &a = AddRed("A"), &b = AddRed("B");
    CTriggerButtonData &first = AddButton("First", CTriggerButtonData::OnOff, {&a});
    AddButton("Second", CTriggerButtonData::OnOff, {&b}).releaseAll = true;
    Open();
    Click(Cell(2));
    wired.Take();
    Click(Cell(3));
    Tick();
    EXPECT_FALSE(Plays(a));
    EXPECT_TRUE(Plays(b));
    // The first button was never pressed again; it goes off because its only scene was released,
    // and the desk hears of it.
    EXPECT_FALSE(desk.Page().buttonsOn.contains(&first));
    EXPECT_TRUE(wired.Take().contains("First off"));
}

TEST_F(PagesWindow, TheStopCornerOfAReleasingButtonStopsAllAndAnotherButtonOnlyItsScenes) {
    CScene &day = AddRed("Day"), &evening = AddRed("Evening");
    CTriggerButtonData &releasing = AddButton("Day", CTriggerButtonData::StartStop, {&day});
    releasing.releaseAll = true;
    // The entry with false switches the Day button off from here. That stops only the scenes of
    // Day, although the button releases all when it is pressed itself, so evening goes on.
    AddButton("Evening", CTriggerButtonData::StartStop, {&evening})
        .buttons.push_back({0, 0, &desk.Page(), &releasing, false});
    wired.state.pagesMode = PagesMode::Buttons;
    Open();
    Click(Cell(2));
    Click(Cell(3));
    Tick();
    EXPECT_TRUE(!Plays(day) && Plays(evening));
    // The stop corner of Day does release all, and so ends a scene that another button started.
    Click(ButtonOn(2).StopRect().center());
    Tick();
    EXPECT_FALSE(Plays(evening));
}

TEST_F(PagesWindow, AnotherPressCallsBackWhatFadesOutForAnotherButton) {
    CScene &service = AddRed("Service"), &sermon = AddRed("Sermon");
    // Makes a button that starts one scene and stops the other, so the two buttons replace each
    // other.
    const auto add = [this](CScene &started, CScene &stopped) {
        started.fadeOut = 3000;
        AddButton(started.name, CTriggerButtonData::OnOff, {&started})
            .scenes.push_back({0, 0, &desk.Page(), &stopped, false});
    };
    add(service, sermon);
    add(sermon, service);
    Open();
    // The third press finds service fading out, about 125 of 3000 after sermon has stopped it. It
    // must call the scene back and not switch the button off.
    for (const int cell : {2, 3, 2}) {
        Click(Cell(cell));
        Tick(4);
    }
    // 200 ticks are 5000, longer than the fade, so a scene that was only fading is over by now.
    Tick(200);
    EXPECT_TRUE(Plays(service));
    EXPECT_FALSE(Plays(sermon));
    Click(Cell(2));
    Tick(200);
    EXPECT_FALSE(Plays(service)) << "and the next one switches off";
}

TEST_F(PagesWindow, WhatFadesOutStaysOffWhenItsOtherButtonIsSwitchedOff) {
    CScene &front = AddRed("Front"), &back = AddRed("Back");
    front.fadeOut = back.fadeOut = 3000;
    AddButton("Front", CTriggerButtonData::OnOff, {&front});
    AddButton("All", CTriggerButtonData::OnOff, {&front, &back});
    Open();
    // Front goes on, All goes on and off again, and then Front is pressed a second time while its
    // scene fades. This press must switch off and not call the scene back, unlike in the test
    // before.
    for (const int cell : {2, 3, 3, 2}) {
        Click(Cell(cell));
        Tick(4);
    }
    Tick(200);
    EXPECT_FALSE(Plays(front) || Plays(back));
    EXPECT_TRUE(desk.Page().buttonsOn.isEmpty());
}

TEST_F(PagesWindow, SchedulesThatFollowEachOtherLeaveNoDarkTime) {
    CScene &day = AddRed("Day"), &night = AddRed("Night");
    const QDateTime midnight(QDate(2026, 5, 4), QTime(0, 0));
    const struct {
        CScene &scene;
        int from, to;  // minutes
    } schedules[] = {{day, 180, 240}, {day, 120, 180}, {night, 60, 130}, {day, 0, 60}};
    for (const auto &schedule : schedules) {
        CTriggerButtonData &button = AddButton("Schedule", CTriggerButtonData::StartStop, {&schedule.scene});
        button.releaseAll = true;
        button.timeTrigger.hasStart = button.timeTrigger.hasEnd = true;
        button.timeTrigger.startDate = button.timeTrigger.endDate = midnight.date();
        button.timeTrigger.startTime = midnight.time().addSecs(60 * schedule.from);
        button.timeTrigger.endTime = midnight.time().addSecs(60 * schedule.to);
    }
    Open();
    auto *calendar = window->findChild<CCalendarTriggers *>();
    for (int minute = 0; minute <= 240; ++minute) {
        calendar->Check(midnight.addSecs(60 * minute));
        Tick();
        // Minute 60 belongs to night already, 120 and 180 to day, and at 240 nothing plays. No
        // minute before that may be dark.
        EXPECT_EQ(Plays(night), minute >= 60 && minute < 120) << minute;
        EXPECT_EQ(Plays(day), !Plays(night) && minute < 240) << minute;
    }
}

TEST_F(PagesWindow, ButtonsRunAtTheirTimeOnAnyPage) {
    CScene &scene = AddRed("Evening");
    CTriggerButtonData &button = AddButton("At night", CTriggerButtonData::StartStop, {&scene});
    // A start by the calendar must not wait for anyone to type it.
    button.password = "against visitors";
    const QDateTime start(QDate(2026, 5, 4), QTime(22, 15));
    button.timeTrigger.hasStart = true;
    button.timeTrigger.startDate = start.date();
    button.timeTrigger.startTime = start.time();
    button.timeTrigger.hasEnd = true;
    button.timeTrigger.endDate = start.date();
    button.timeTrigger.endTime = start.time().addSecs(60);
    desk.Page(1);
    Open();
    window->SetCurrentPage(2);
    auto *calendar = window->findChild<CCalendarTriggers *>();
    calendar->Check(start.addSecs(-1));
    EXPECT_FALSE(Plays(scene));
    // Five seconds late is still within the minute 22:15, so the start counts. At 40 seconds the
    // same minute is checked again and must not start it twice.
    calendar->Check(start.addSecs(5));
    EXPECT_TRUE(Plays(scene));
    EXPECT_EQ(wired.Take().filter("At night").size(), 1);
    calendar->Check(start.addSecs(40));
    EXPECT_EQ(wired.Take().filter("At night").size(), 0) << "once in a minute";
    // 22:16:00 is the end. The notices above showed the button as on, so this must act as a
    // release whatever the button shows.
    calendar->Check(start.addSecs(60));
    Tick();
    EXPECT_FALSE(Plays(scene)) << "a release is no second press, though the button still shines";
}

TEST_F(PagesWindow, EffectsPlayOnTheSelectedFixturesAndTheirSlidersMove) {
    CFixture &lamp = desk.AddFixture(desk.AddProfile({ChannelType::Shutter}), 1, 0);
    CEffectScene &scene = desk.show.effectPlayback.NewEffectScene();
    auto effect = std::make_unique<CPresetEffect>();
    effect->channels.push_back({ChannelType::Shutter, -1});
    CPresetEffect &preset = *effect;
    scene.effects.Append(std::move(effect));
    Open();
    window->SetCurrentPage(0);
    desk.Select({&lamp});
    // The title is clicked because other parts of the button belong to the slider.
    Click(ButtonOn(0).TitleRect().center());
    EXPECT_TRUE(desk.show.effectPlayback.FindPlayingEffectScene(scene));
    // The far point lies three cells to the right, well outside the button, to show that the
    // slider follows a drag beyond its end and stops at 100.
    const QPoint middle = ButtonOn(0).SliderRange().center(), farRight(Cell(3).x(), middle.y());
    Press(middle);
    EXPECT_NEAR(preset.value, 50, 8);
    QTest::mouseMove(&Grid(), middle);
    // Built by hand so that it carries the pressed left button, as a real drag does.
    QMouseEvent far(QEvent::MouseMove, farRight, Qt::LeftButton, Qt::LeftButton, {});
    QApplication::sendEvent(&Grid(), &far);
    EXPECT_EQ(preset.value, 100);
    Release(farRight);
    Tick(2);
    EXPECT_EQ(desk.Output(1, 0), 255);
    EXPECT_TRUE(desk.show.effectPlayback.FindPlayingEffectScene(scene)) << "the slider stops nothing";
}

TEST_F(PagesWindow, TheCornerOpensTheLiveOptions) {
    CScene &first = AddRed("First"), &second = AddRed("Second"), &plain = AddRed("Plain");
    plain.button.displayInfos = false;
    Open();
    const QPoint corner = ButtonOn(0).CornerRect().center();
    Click(corner);
    EXPECT_FALSE(Plays(first));
    auto *options = window->findChild<CLiveOptWnd *>();
    ASSERT_TRUE(options && options->isVisible());
    EXPECT_EQ(options->Scene(), &first);
    // The cell is empty. A click there closes the options, unless they are set to stay on top.
    Click(Cell(3));
    EXPECT_FALSE(options->isVisible());
    desk.options.liveOptionsWindow.onTop = true;
    Click(corner);
    Click(Cell(1));
    EXPECT_TRUE(Plays(second) && options->isVisible());
    // While they stay open they change over to the scene that was clicked last.
    EXPECT_EQ(options->Scene(), &second);
    Click(ButtonOn(2).CornerRect().center());
    EXPECT_TRUE(Plays(plain)) << "no corner is to be seen there";
}

TEST_F(PagesWindow, FlatButtonsShowTheWholeHeightOfTheirNames) {
    CScene &scene = AddRed("HHHH");
    CTriggerButtonData &command = AddButton("HHHH", CTriggerButtonData::OnOff, {});
    CEffectScene &effect = desk.show.effectPlayback.NewEffectScene();
    effect.name = "HHHH";
    struct Case {
        QString &name;
        // References into the show, so clearing a name here changes what the window draws.
        ButtonLook &look;
        int tab;
    };
    const Case cases[] = {
        {scene.name, scene.button, 1}, {command.name, command.button, 1}, {effect.name, effect.button, 0}};
    for (const Case &one : cases) {
        one.look.size = 2;  // two columns, one row
    }
    Open();
    for (const Case &one : cases) {
        window->SetCurrentPage(one.tab);
        const QImage named = Grid().grab().toImage();
        one.name.clear();
        const QImage nameless = Grid().grab().toImage();
        int rows = 0;
        for (int y = 0; y < named.height(); ++y) {
            // Compares the two pictures line by line and counts the lines that differ. Nothing but
            // the name has changed and an H has ink over its full height, so the count is the
            // height of the visible text; a name cut off by the flat button would give fewer.
            rows += memcmp(named.constScanLine(y), nameless.constScanLine(y), size_t(named.bytesPerLine())) != 0;
        }
        EXPECT_GE(rows, 8);
    }
}

namespace {

/// What a widget was asked to paint.
class CPaintedArea : public QObject {
public:
    explicit CPaintedArea(QWidget &widget) { widget.installEventFilter(this); }
    bool eventFilter(QObject *, QEvent *event) override {
        if (event->type() == QEvent::Paint) {
            // Adds up over several paint events until a test empties it.
            region += static_cast<QPaintEvent *>(event)->region();
        }
        // Lets the event go on to the widget, which still has to paint.
        return false;
    }
    QRegion region;
};

}  // namespace

TEST_F(PagesWindow, OnlyWhatChangedIsPainted) {
    for (int i = 0; i < 30; ++i) {
        AddRed(QString::number(i));
    }
    Open();
    CPaintedArea painted(Grid());
    // Asked again and again until one round of 20 ticks and 50 ms passes without painting, which
    // gives the first drawing of the window time to finish.
    const auto staysAsItIs = [&] {
        painted.region = {};
        Tick(20);
        QTest::qWait(50);
        return painted.region.isEmpty();
    };
    EXPECT_TRUE(QTest::qWaitFor(staysAsItIs)) << "nothing plays";
    const auto isPainted = [&painted] { return !painted.region.isEmpty(); };
    Click(Cell(0));
    EXPECT_TRUE(QTest::qWaitFor(isPainted));
    // Of 30 buttons only the clicked one may be painted, and it completely, because its state has
    // changed.
    EXPECT_EQ(painted.region.boundingRect(), ButtonOn(0).rect);
    painted.region = {};
    Tick(20);
    EXPECT_TRUE(QTest::qWaitFor(isPainted));
    // QRegion::contains is already true where the rectangle is touched in part, so no pixel of the
    // name may be painted while the progress moves.
    EXPECT_FALSE(painted.region.contains(QRect(8, 8, 50, 14))) << "the name stands still";
}

TEST_F(PagesWindow, AButtonShowsAtOnceThatItsSceneIsPausedOrDark) {
    CScene &scene = AddRed("HHHH");
    CEffectScene &effect = desk.show.effectPlayback.NewEffectScene();
    effect.name = "HHHH";
    Open();
    // The type is written out because the effect has to be held as a CScene for both to share the
    // loop.
    for (const auto &[shown, tab] : {std::pair<CScene *, int>(&scene, 1), {&effect, 0}}) {
        window->SetCurrentPage(tab);
        for (bool CScene::*state : {&CScene::paused, &CScene::blackOut}) {
            // Taken anew in each round. The paused state stays set, so the second round shows what
            // the black out adds to it.
            const QImage before = Grid().grab().toImage();
            CPaintedArea painted(Grid());
            shown->*state = true;
            Tick();
            // Neither scene was started, so there is no progress that could have caused the
            // painting.
            EXPECT_TRUE(QTest::qWaitFor([&] { return painted.region.contains(ButtonOn(0).BottomRect().center()); }));
            const QImage after = Grid().grab().toImage();
            EXPECT_NE(after.copy(ButtonOn(0).BottomRect()), before.copy(ButtonOn(0).BottomRect()));
            EXPECT_EQ(after.copy(ButtonOn(0).TitleRect()), before.copy(ButtonOn(0).TitleRect())) << "the name stays";
        }
    }
}
