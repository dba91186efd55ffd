/*
 * Feeds keys, MIDI, serial text, DMX levels and interface buttons into the trigger sources of a
 * listening desk and checks what starts, stops and is answered. The Hearing fixture holds one
 * scene whose trigger set the tests rewrite; input goes in through the desk, IsLit() ticks and
 * reads the DMX output, and TakeMidi() hands over the messages sent since it was last called. The
 * later tests open trigger dialogs, let controllers echo their messages and put commands beside
 * scenes. Where a trigger isn't set to release by itself, a second press stops the scene, so
 * several tests compare the state before and after.
 */
#include "tarvik/shell/triggers/trigger_sources.h"

#include <gtest/gtest.h>

#include <QMessageBox>
#include <QSpinBox>
#include <QTest>
#include <QTimer>

#include "tests/tarvik/shell/listening_desk.h"

namespace {

/// A scene that lights a channel, and answers its trigger with note 20.
struct Hearing : testing::Test {
    Hearing() {
        CFixture &par = desk.show.AddFixture(GenericProfile::Rgb, 0, 10);
        desk.show.AddStep(scene, 0, 1000, {{par, {255, 0, 0}}});
        set.midiOut.kind = CMidiTrigger::Note;
        set.midiOut.number = 20;
        set.midiOut.low = 90;
    }

    // Ticks twice before it looks, so that a start or stop just made has reached the output. It
    // therefore moves the show on and isn't a mere query.
    bool IsLit() {
        desk.Tick();
        desk.Tick();
        return desk.show.Output(0, 10) == 255;
    }
    void SendDmx(quint8 level) {
        Levels levels{};
        levels[9] = level;
        desk.input.Set(1, levels.data());
        desk.sources.UniverseChanged(1);
        desk.Tick();
    }
    // Gives the three codes an interface reports at once. With onRequest they answer a poll, so
    // unchanged codes mean that a button is still held; without it the interface spoke by itself
    // and the same codes are a new press.
    void SendButtons(quint8 first, quint8 second, quint8 third, bool onRequest = true) {
        const quint8 codes[] = {first, second, third};
        desk.sources.Buttons(codes, onRequest);
        desk.Tick();
    }

    // The order of these three matters: the scene is made in the desk's show and the set is part
    // of the scene.
    CListeningDesk desk;
    CScene &scene = desk.show.AddScene("Red");
    CTriggerSet &set = scene.triggers[CScene::StartTrigger];
};

// One way to trigger: assign writes it into a clean set, press must start the scene and letGo must
// stop it, be it by a release or by a second press.
struct Source {
    const char *name;
    std::function<void(CTriggerSet &)> assign;
    std::function<void(Hearing &)> press, letGo;
};

// The answers follow from midiOut: note 20 with its low value 90 as velocity when the scene
// starts, and velocity 0 when it ends.
const Bytes kLampOn = {0x90, 20, 90}, kLampOff = {0x90, 20, 0};

}  // namespace

TEST_F(Hearing, EachSourceStartsAndStopsASceneAndIsAnswered) {
    const Source sources[] = {
        {"held key",
         [](CTriggerSet &set) {
             set.SetShortCut("q");
             set.autoRelease = true;
         },
         [](Hearing &test) { test.desk.Press(Qt::Key_Q); },
         [](Hearing &test) { test.desk.Press(Qt::Key_Q, QEvent::KeyRelease); }},
        {"function key pressed twice", [](CTriggerSet &set) { set.SetShortCut("F5"); },
         [](Hearing &test) { test.desk.Press(Qt::Key_F5); }, [](Hearing &test) { test.desk.Press(Qt::Key_F5); }},
        {"key of a second start", [](CTriggerSet &set) { set.SetShortCut("Q"); },
         [](Hearing &test) { test.desk.sources.PressNamedKey("Q"); },
         [](Hearing &test) { test.desk.sources.PressNamedKey("Q"); }},
        {"held note", [](CTriggerSet &set) { set.midiIn = {3, 60, 64, 127, true, CMidiTrigger::Note}; },
         [](Hearing &test) {
             test.desk.Midi({0x93, 60, 100});
         },
         [](Hearing &test) {
             test.desk.Midi({0x83, 60, 0});
         }},
        {"controller", [](CTriggerSet &set) { set.midiIn = {0, 7, 10, 100, false, CMidiTrigger::Controller}; },
         [](Hearing &test) {
             test.desk.Midi({0xB0, 7, 64});
         },
         [](Hearing &test) {
             test.desk.Midi({0xB0, 7, 5});
         }},
        {"program change", [](CTriggerSet &set) { set.midiIn = {0, 9, 64, 127, false, CMidiTrigger::ProgramChange}; },
         [](Hearing &test) {
             test.desk.Midi({0xC0, 9});
         },
         [](Hearing &test) {
             test.desk.Midi({0xC0, 9});
         }},
        {"serial text that was stored with its end", [](CTriggerSet &set) { set.rs232In = "GO\r\n"; },
         [](Hearing &test) { emit test.desk.serial.message("GO"); },
         [](Hearing &test) { emit test.desk.serial.message("GO"); }},
        {"text of an interface", [](CTriggerSet &set) { set.rs232In = "GO"; },
         [](Hearing &test) { test.desk.sources.Text("GO\r\n"); }, [](Hearing &test) { test.desk.sources.Text("GO"); }},
        {"DMX input",
         [](CTriggerSet &set) {
             set.dmxIn.kind = CDmxTrigger::Level;
             set.dmxIn.universe = 1;
             set.dmxIn.channel = 9;
         },
         [](Hearing &test) { test.SendDmx(127); }, [](Hearing &test) { test.SendDmx(100); }},
        {"held button of an interface",
         [](CTriggerSet &set) {
             set.saTrigger = {0, 5, 0};
             set.autoRelease = true;
         },
         [](Hearing &test) { test.SendButtons(0, 5, 0); }, [](Hearing &test) { test.SendButtons(0, 0, 0); }},
    };
    // Keeps the set with nothing but its MIDI answer. Each round starts from this copy, or the
    // trigger of the row before would still fire.
    const CTriggerSet unset = set;
    for (const Source &source : sources) {
        SCOPED_TRACE(source.name);
        set = unset;
        source.assign(set);
        source.press(*this);
        EXPECT_TRUE(IsLit());
        EXPECT_EQ(desk.TakeMidi(), std::vector<Bytes>{kLampOn});
        source.letGo(*this);
        EXPECT_FALSE(IsLit());
        // The start message was taken above, so this list holds the answer to the stop alone.
        EXPECT_EQ(desk.TakeMidi(), std::vector<Bytes>{kLampOff});
    }
}

TEST_F(Hearing, ALetterIsItsOwnAndElseTheLatinOneInItsPlace) {
    constexpr quint32 kPlaceOfA = 38, kPlaceOfI = 31;
    const struct {
        const char *trigger, *typed;
        quint32 place;
        bool fires;
    } cases[] = {
        {"a", "A", kPlaceOfA, true},  {"A", "a", kPlaceOfA, true},  {"i", "i", kPlaceOfI, true},
        {"i", "ı", kPlaceOfI, false}, {"ı", "i", kPlaceOfI, false}, {"ı", "ı", kPlaceOfI, true},
        {"σ", "ς", 0, false},         {"ς", "ς", 0, true},          {"ς", "σ", 0, false},
        {"ф", "ф", kPlaceOfA, true},  {"a", "ф", kPlaceOfA, true},  {"i", "ф", kPlaceOfA, false},
    };
    for (const auto &given : cases) {
        set.SetShortCut(given.trigger);
        const QString typed(given.typed);
        const bool wasLit = IsLit();
        desk.sources.PressKey({QEvent::KeyPress, typed[0].toUpper().unicode(), {}, given.place, 0, 0, typed});
        EXPECT_EQ(IsLit() != wasLit, given.fires) << given.typed << " for " << given.trigger;
    }
}

TEST_F(Hearing, AKeyOfTheNumberPadIsTheSameWithAndWithoutNumLock) {
    constexpr auto kOnPad = Qt::KeypadModifier, kElsewhere = Qt::NoModifier;
    CScene &other = desk.show.AddScene("Other");
    const struct {
        const char *trigger, *otherTrigger;
        Qt::Key key;
        Qt::KeyboardModifier place;
        bool fires;
    } cases[] = {
        {"7", "", Qt::Key_Home, kOnPad, true},      {"7", "", Qt::Key_Home, kElsewhere, false},
        {"7", "Home", Qt::Key_Home, kOnPad, false}, {"Home", "", Qt::Key_7, kOnPad, true},
        {"Home", "", Qt::Key_7, kElsewhere, false}, {"Home", "7", Qt::Key_7, kOnPad, false},
        {".", "", Qt::Key_Delete, kOnPad, false},
    };
    for (const auto &given : cases) {
        set.SetShortCut(given.trigger);
        other.triggers[CScene::StartTrigger].SetShortCut(given.otherTrigger);
        // A hit toggles the scene, which may be lit from the row before, so a change of state is
        // what shows that it fired.
        const bool wasLit = IsLit();
        desk.sources.PressKey({QEvent::KeyPress, given.key, given.place});
        EXPECT_EQ(IsLit() != wasLit, given.fires) << given.trigger << " by " << given.key;
    }
}

TEST_F(Hearing, ANumberThatIsTypedWithoutNumLockPlaysNothing) {
    // A child of the window on the stack: it is destroyed before the window, which then no longer
    // tries to delete it.
    QSpinBox field(&desk.window);
    desk.window.show();
    desk.window.activateWindow();
    field.setFocus();
    // Focus arrives by way of the event loop. Without this wait the key could come before the
    // field has it, and the test would prove nothing.
    ASSERT_TRUE(QTest::qWaitFor([&field] { return QApplication::focusWidget() == &field; }));
    set.SetShortCut("0");
    // Insert with the keypad modifier is the 0 of the pad without NumLock. While a number field
    // has the focus the key belongs to the field; once the focus is gone the same key starts the
    // scene.
    desk.Press(Qt::Key_Insert, QEvent::KeyPress, Qt::KeypadModifier);
    EXPECT_FALSE(IsLit());
    field.clearFocus();
    desk.Press(Qt::Key_Insert, QEvent::KeyPress, Qt::KeypadModifier);
    EXPECT_TRUE(IsLit());
}

TEST_F(Hearing, AHeldLetterOfAnotherScriptPlaysItsOwnSceneAloneUntilItIsLetGo) {
    set.SetShortCut("ф");
    set.autoRelease = true;
    CScene &latin = desk.show.AddScene("Latin");
    latin.triggers[CScene::StartTrigger].SetShortCut("a");
    // Scan code 38 is the place of A, where the Latin scene has its trigger. The scene with ф
    // itself takes the key, so the fallback to the place must not start the other one too.
    QKeyEvent key(QEvent::KeyPress, QChar(u'Ф').unicode(), {}, 38, 0, 0, "ф");
    desk.sources.PressKey(key);
    EXPECT_TRUE(IsLit());
    EXPECT_FALSE(desk.show.Page().GoesOn(latin));
    QKeyEvent release(QEvent::KeyRelease, key.key(), {}, 38, 0, 0, "ф");
    // Sent to the window, as the system does with a release, not to the sources directly.
    QCoreApplication::sendEvent(&desk.window, &release);
    EXPECT_FALSE(IsLit());
}

TEST_F(Hearing, HeldKeysAndButtonsCountOnce) {
    set.SetShortCut("Q");
    desk.Press(Qt::Key_Q);
    // The last argument marks an automatic repeat. Were it taken for a press, it would toggle the
    // scene off again.
    const QKeyEvent repeated(QEvent::KeyPress, Qt::Key_Q, Qt::NoModifier, "q", true);
    desk.sources.PressKey(repeated);
    EXPECT_TRUE(IsLit());
    desk.Press(Qt::Key_Q);
    EXPECT_FALSE(IsLit());

    set.saTrigger = {5, 0, 0};
    SendButtons(5, 0, 0);
    SendButtons(5, 0, 0);  // the interface was asked again
    EXPECT_TRUE(IsLit());
    SendButtons(0, 0, 0);
    // Letting go changes nothing, since this trigger has no automatic release.
    EXPECT_TRUE(IsLit());
    SendButtons(5, 0, 0, false);
    EXPECT_FALSE(IsLit());
    SendButtons(5, 0, 0, false);  // this one speaks by itself: it was pressed again
    EXPECT_TRUE(IsLit());
}

TEST_F(Hearing, InputOfOneTickFiresOnceAndAfterIt) {
    set.dmxIn.kind = CDmxTrigger::Level;
    set.dmxIn.universe = 1;
    set.dmxIn.channel = 9;
    Levels levels{};
    levels[9] = 200;
    desk.input.Set(1, levels.data());
    desk.sources.UniverseChanged(1);
    desk.sources.UniverseChanged(1);
    // Numbers outside the universes must be passed over without harm to the valid notice before
    // them.
    desk.sources.UniverseChanged(-1);
    desk.sources.UniverseChanged(500);
    // Process copies the levels into the show at once but leaves the firing to the event loop, so
    // the scene has no entry on the page until processEvents() has run.
    desk.sources.Process(desk.input);
    EXPECT_EQ(desk.show.show.layers.inputLevels[1][9], 200);
    EXPECT_FALSE(desk.show.Page().FindEntry(&scene));  // a question would hold up the tick
    QCoreApplication::processEvents();
    EXPECT_TRUE(desk.show.Page().FindEntry(&scene));
    // Two notices for the same universe make one start, and so one answer.
    EXPECT_EQ(desk.TakeMidi().size(), 1u);
}

TEST_F(Hearing, CtrlRunsCommandsUnlessASceneIsEdited) {
    set.SetShortCut("E");
    desk.Press(Qt::Key_E);
    ASSERT_TRUE(IsLit());
    desk.releases.UpdateReleaseActions();
    // In the scene editor Ctrl+E must leave the running scene alone, and the plain E trigger must
    // not answer to it either. Back in the buttons mode the same keys end the scene.
    desk.state.pagesMode = PagesMode::SceneEditor;
    desk.Press(Qt::Key_E, QEvent::KeyPress, Qt::ControlModifier);
    EXPECT_TRUE(IsLit());
    desk.state.pagesMode = PagesMode::Buttons;
    desk.Press(Qt::Key_E, QEvent::KeyPress, Qt::ControlModifier);
    EXPECT_FALSE(IsLit());
}

TEST_F(Hearing, AnOpenTriggerDialogLearnsInsteadOfFiring) {
    // Stands in for the real dialog. Run() is the time in which it is open: it sends input that
    // would otherwise fire the scene, and Learn() notes what arrives instead.
    struct Dialog : TriggerDialog {
        explicit Dialog(Hearing &test) : test(test) {}
        bool Run() override {
            test.desk.Midi({0x90, 60, 100});
            test.desk.Press(Qt::Key_Q);
            test.desk.sources.Text("GO");
            test.SendDmx(127);
            EXPECT_TRUE(test.desk.triggerEditing.EditTriggerOnAlt(test.set));  // no second one
            return true;
        }
        void Learn(const TriggerEvent &event) override { learned.append(event.kind); }
        Hearing &test;
        QVector<int> learned;
        ~Dialog() override {
            // Checked when the dialog is destroyed, after Run() has returned. The key isn't in the
            // list: it doesn't start the scene, but it isn't handed to Learn() either.
            EXPECT_EQ(learned, QVector<int>({TriggerEvent::Midi, TriggerEvent::Text, TriggerEvent::DmxInput}));
        }
    };
    set.SetShortCut("Q");
    set.midiIn = {0, 60, 64, 127, false, CMidiTrigger::Note};
    desk.triggerEditing.makeDialog = [this](CTriggerSet &, QWidget *) { return std::make_unique<Dialog>(*this); };
    EXPECT_TRUE(desk.triggerEditing.EditTrigger(set, nullptr));
    EXPECT_TRUE(desk.state.showChanges.HasUnsaved());
    EXPECT_FALSE(IsLit());
    // With the dialog closed, the same key fires again.
    desk.Press(Qt::Key_Q);
    EXPECT_TRUE(IsLit());
}

TEST_F(Hearing, NothingSharesItsTriggerWithACommand) {
    // Plays a user who enters F1 and note 60, whatever the set held before.
    struct Dialog : TriggerDialog {
        explicit Dialog(CTriggerSet &set) : set(set) {}
        bool Run() override {
            set.SetShortCut("F1");
            set.midiIn = {0, 60, 64, 127, false, CMidiTrigger::Note};
            return true;
        }
        void Learn(const TriggerEvent &) override {}
        CTriggerSet &set;
    };
    desk.triggerEditing.makeDialog = [](CTriggerSet &set, QWidget *) { return std::make_unique<Dialog>(set); };
    auto &commands = desk.show.options.commandTriggers;
    CTriggerSet &otherScene = desk.show.AddScene("Blue").triggers[CScene::StartTrigger];
    CTriggerSet &release = commands[COptionsStore::ReleaseAll], &fading = commands[COptionsStore::StopFading];
    const struct {
        const char *name;
        CTriggerSet &owner, &edited;
        bool isTaken;
    } cases[] = {{"command and scene", set, release, true},
                 {"scene and command", release, set, true},
                 {"commands of two windows", fading, release, true},
                 {"two scenes", otherScene, set, false}};
    for (const auto &row : cases) {
        SCOPED_TRACE(row.name);
        // Clears the key and the note of all four sets, because the dialog of the round before has
        // written into one of them.
        for (CTriggerSet *one : {&set, &otherScene, &release, &fading}) {
            one->SetShortCut({});
            one->midiIn.kind = CMidiTrigger::None;
        }
        row.owner.SetShortCut("F1");
        bool isWarned = false;
        // Fires again and again in whatever event loop is running, including that of the message
        // box, and closes the box so that EditTrigger can return. It is declared after isWarned,
        // which its handler writes, and so ends first.
        QTimer answers;
        QObject::connect(&answers, &QTimer::timeout, [&isWarned] {
            if (auto *box = qobject_cast<QMessageBox *>(QApplication::activeModalWidget())) {
                isWarned = true;
                box->accept();
            }
        });
        answers.start(0);
        EXPECT_TRUE(desk.triggerEditing.EditTrigger(row.edited, nullptr));
        QCoreApplication::processEvents();
        EXPECT_EQ(isWarned, row.isTaken);
        // When the key is taken, the edited set loses the key but keeps its new note: the conflict
        // removes just the part that clashes.
        EXPECT_EQ(row.edited.shortCut, row.isTaken ? "" : "F1");
        EXPECT_EQ(row.edited.midiIn.kind, CMidiTrigger::Note);
    }
    release.SetShortCut("F1");  // from a show in which they shared it already
    set.SetShortCut("F1");
    set.midiIn.kind = CMidiTrigger::None;
    EXPECT_TRUE(desk.triggerEditing.EditTrigger(set, nullptr));
    // The key was shared before the edit and the dialog didn't change it, so it is kept.
    EXPECT_EQ(set.shortCut, "F1");
}

TEST_F(Hearing, AFaderThatTremblesLeavesTheMouseItsWay) {
    set.midiIn = {0, 7, 64, 127, false, CMidiTrigger::Controller};
    desk.show.AddScene("Second", 1);
    desk.show.Page(1).triggers.midiIn = {0, 8, 64, 127, false, CMidiTrigger::Controller};
    const auto tremble = [this](uchar number) {
        // The four values all lie within 64 to 127. The fader enters its range once, so this is
        // one press and not four.
        for (const uchar value : {100, 101, 100, 99}) {
            desk.Midi({0xB0, number, value});
        }
    };
    tremble(7);
    EXPECT_TRUE(IsLit());
    // The scene is ended here as if by mouse. The fader hasn't left its range since, so more
    // trembling must not start it again.
    desk.show.Page().ToggleScene(scene, false, true);
    tremble(7);
    EXPECT_FALSE(IsLit());
    tremble(8);
    // The shown page counts from 1 and Page() from 0, so Page(1) is shown as 2.
    EXPECT_EQ(desk.pages.shown, 2);
    desk.pages.SetCurrentPage(1);
    tremble(8);
    EXPECT_EQ(desk.pages.shown, 1);
}

TEST_F(Hearing, AContactAndAButtonLetGoOfTheirOwn) {
    CFixture &other = desk.show.AddFixture(GenericProfile::Rgb, 0, 20);
    CScene &switched = desk.show.AddScene("Blue");
    desk.show.AddStep(switched, 0, 1000, {{other, {255, 0, 0}}});
    switched.triggers[CScene::StartTrigger].saTrigger = {3, 0, 0};
    set.saTrigger = {0, 0, 5};
    set.autoRelease = true;
    const auto isOtherLit = [this] { return desk.show.Output(0, 20) == 255; };
    SendButtons(0, 0, 5);
    EXPECT_TRUE(IsLit());
    // The first place now reports 3 while the third still holds 5. The new code starts its own
    // scene and must neither release nor repeat the held one.
    SendButtons(3, 0, 5);
    EXPECT_TRUE(IsLit() && isOtherLit());
    SendButtons(0, 0, 0);
    EXPECT_FALSE(IsLit());
    // All codes are gone, but only the first scene has automatic release; the other one stays.
    EXPECT_TRUE(isOtherLit());
}

/// A controller that sends back what it gets, as some do.
TEST_F(Hearing, AControllerIsToldWhatItDoesntKnow) {
    CTriggerSet &dimmer = desk.show.options.commandTriggers[COptionsStore::Dimmer];
    dimmer.midiIn = {0, 7, 0, 127, false, CMidiTrigger::Controller};
    dimmer.midiFeedBack = true;
    const CLiveCommands &live = desk.show.show.live;
    // 62 and 63 are neighbours and 1 and 126 lie next to the ends. There are more controller
    // values than whole percents, so rounding there and back could shift the dimmer.
    for (const int value : {100, 62, 63, 1, 126}) {
        desk.Midi({0xB0, 7, uchar(value)});
        const int percent = live.dimmer;
        EXPECT_EQ(desk.TakeMidi(), std::vector<Bytes>()) << "the hand knows " << value;
        // Moves the dimmer away and back from the program's side, so that the controller has to be
        // told. Its echo must lead to the same percent, and must not call forth another message,
        // or the two would answer each other without end.
        desk.live.SetDimmer(30, false);
        desk.live.SetDimmer(percent, false);
        for (const Bytes &message : desk.TakeMidi()) {
            desk.Midi(message);
        }
        EXPECT_EQ(live.dimmer, percent) << value;
        EXPECT_EQ(desk.TakeMidi(), std::vector<Bytes>());
    }

    CTriggerSet &release = desk.show.options.commandTriggers[COptionsStore::ReleaseAll];
    release.midiIn = {0, 60, 64, 127, false, CMidiTrigger::Note};
    release.midiFeedBack = true;
    desk.Midi({0x90, 60, 100});
    desk.Midi({0x80, 60, 0});
    QTest::qWait(300);
    const std::vector<Bytes> lamp = desk.TakeMidi();
    ASSERT_FALSE(lamp.empty());
    // The last message counts, as it decides how the lamp is left.
    EXPECT_EQ(lamp.back(), Bytes({0x90, 60, 0})) << "its lamp goes out";
}

TEST_F(Hearing, ALampThatComesBackPressesNothing) {
    // Plays a controller that returns each lamp message as input. Several rounds give an endless
    // exchange the chance to show itself.
    const auto returnLamps = [this] {
        for (int round = 0; round < 5; ++round) {
            desk.Tick();
            for (const Bytes &lamp : desk.TakeMidi()) {
                desk.Midi(lamp);
            }
        }
    };
    const auto send = [&](const Bytes &press) {
        desk.Midi(press);
        returnLamps();
    };
    const struct {
        CMidiTrigger::Kind kind;
        uchar status;
        bool staysLit;  // a note switches, a level holds
    } cases[] = {{CMidiTrigger::Note, 0x90, true}, {CMidiTrigger::Controller, 0xB0, false}};
    for (const auto &test : cases) {
        SCOPED_TRACE(int(test.status));
        // The range is 127 alone, so a lamp switched on with 127 looks just like a press when it
        // comes back.
        set.midiIn = {0, 60, 127, 127, false, test.kind};
        set.midiFeedBack = true;
        send({test.status, 60, 127});
        EXPECT_TRUE(IsLit());
        // The pause parts the returned lamps from the next press of the hand.
        QTest::qWait(60);
        send({test.status, 60, 0});
        EXPECT_EQ(IsLit(), test.staysLit);
        QTest::qWait(60);
        send({test.status, 60, 127});
        // The second 127 toggles the note's scene off, while the controller, which went off with
        // 0, is on again.
        EXPECT_EQ(IsLit(), !test.staysLit);
        QTest::qWait(60);
        send({test.status, 60, 0});
        EXPECT_FALSE(IsLit());

        // Started by the program this time, so the returned lamp is the first thing heard. If it
        // counted as a held pad, the real press after it would be no new one.
        desk.show.Page().ToggleScene(scene, true, false);
        returnLamps();
        QTest::qWait(60);
        send({test.status, 60, 127});
        send({test.status, 60, 0});
        EXPECT_FALSE(IsLit()) << "its lamp doesn't hold the pad";
    }
}

TEST_F(Hearing, CommandsOfTheSettingsComeLast) {
    set.SetShortCut("Q");
    auto &options = desk.show.options;
    options.commandTriggers[COptionsStore::ReleaseAll].SetShortCut("Q");
    desk.Press(Qt::Key_Q);
    // One key starts the scene and then releases it. In the other order the scene would stay on.
    EXPECT_EQ(desk.TakeMidi(), (std::vector<Bytes>{kLampOn, kLampOff}));
    EXPECT_FALSE(IsLit());

    options.commandTriggers[COptionsStore::DmxMute].midiIn = {0, 1, 64, 127, false, CMidiTrigger::Controller};
    // The command follows the range 64 to 127 and doesn't toggle: 101 after 100 leaves the mute
    // on, and 2 after 3 leaves it off.
    const std::pair<int, bool> mutes[] = {{100, true}, {101, true}, {3, false}, {2, false}};
    for (const auto &[value, isMute] : mutes) {
        desk.Midi({0xB0, 1, uchar(value)});
        EXPECT_EQ(desk.state.dmxMute, isMute) << value;
        EXPECT_EQ(desk.actions[Command::DmxMute].isChecked(), isMute) << value;
    }

    options.beat.minBpm = 80;
    options.beat.maxBpm = 180;
    options.beatTriggers.fader.midiIn = {0, 2, 0, 127, false, CMidiTrigger::Controller};
    desk.beats.Start();
    desk.Midi({0xB0, 2, 64});
    // 64 of 127 is about half of the way from 80 to 180: 80 + 50 = 130.
    EXPECT_EQ(options.beat.bpm, 130);
}
