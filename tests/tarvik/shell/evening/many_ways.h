/*
 * Drives one lighting desk through its inputs (mouse, keys, serial text, MIDI, DMX, a schedule,
 * the time line, the cross-fade controls) so that tests can reach the same light by different
 * routes. WriteShow stores a small show in which a single number ties a look to its key, text,
 * MIDI number and DMX channel, and the methods that switch send just that number. They share one
 * signature, so that the table at the end can hold them as member pointers beside what they are
 * able to do. IsOn and Light read the result, and Pass lets time go by in between.
 */
#pragma once

#include "common/windows/shell/unattended.h"
#include "tarvik/engine/dmx_thread.h"
#include "tarvik/widgets/sliders/wide_slider.h"
#include "tarvik/windows/timeline/time_line_wnd.h"
#include "tests/tarvik/document/effect_fixtures.h"
#include "tests/tarvik/shell/evening/desk_evening.h"

/// A desk whose looks can be switched in all ways that there are. Looks A to D are scenes that share their lamps, E and
/// F one effect, on the first par or on the second.
struct ManyWays : DeskEvening {
    // A look is an index: 0 to 3 are the scenes, 4 and 5 the effect on the first and on the second
    // par. kNone lies below them all, so a test for less than 0 finds it.
    static constexpr int kSceneLooks = 4, kLooks = 6, kNone = -1;

    void SetUp() override {
        DeskEvening::SetUp();
        desk->options.autoSave = false;
        // The cross-fade listens on channel 1, controller 0, which is what PushFading sends. The
        // looks have channel 0 to themselves, so their faders can't move the cross-fade.
        CMidiTrigger &fader = desk->options.commandTriggers[COptionsStore::CursorFading].midiIn;
        fader = {1, 0, 0, 127, false, CMidiTrigger::Controller};
        ShowTool(CToolTabs::Fading);
        fading = user->Find("CFadingWnd");
    }

    void WriteShow() override {
        ShowBuilder made;
        const std::vector<CFixture *> lamps = made.AddFixtures(GenericProfile::Dimmer, kSceneLooks);
        // The two pars get addresses 4 and 7, behind the four dimmers.
        for (int look = kSceneLooks; look < kLooks; ++look) {
            made.AddFixture(GenericProfile::Rgb, 0, AddressOf(look));
        }
        for (int look = 0; look < kSceneLooks; ++look) {
            CScene &scene = made.AddScene(QChar('A' + look));
            std::vector<FixtureLevels> levels;
            for (int lamp = 0; lamp < kSceneLooks; ++lamp) {
                // Each scene leaves its own lamp dark and gives the others a level of its own, so
                // the output tells which scenes are lit. Look 2 gives 160, 160, 0, 160.
                levels.push_back({*lamps[size_t(lamp)], {quint8(lamp == look ? 0 : 60 + 50 * look)}});
            }
            made.AddStep(scene, 0, 1000, levels);
            scene.inFadeInList = scene.inFadeOutList = true;
            SetTriggers(scene, look);
            // The buttons are added in the order of the looks, as TriggerButton and Schedule find
            // them by the look's index. The effect gets none.
            made.Page().AddTriggerButton(scene.name).scenes.push_back({0, look, &made.Page(), &scene, true});
        }
        SetTriggers(AddEffectScene(made, MakeStillColor({200, 0, 0, 0})), kSceneLooks);
        made.show.saver.Save(show, {}, {});
        ASSERT_TRUE(made.show.saver.Wait().ok);
    }

    // Number 2 means key C, text "2", MIDI number 2 and channel 2 of DMX universe 1. The methods
    // that switch count on this match.
    static void SetTriggers(CScene &scene, int number) {
        CTriggerSet &set = scene.triggers[CScene::StartTrigger];
        set.SetShortCut(QChar('A' + number));
        set.rs232In = QString::number(number);
        set.midiIn = {0, quint8(number), 64, 127, false, CMidiTrigger::Note};
        set.dmxIn.kind = CDmxTrigger::Level;
        set.dmxIn.universe = 1;
        set.dmxIn.channel = number;
    }

    // --- The looks

    static bool IsEffect(int look) { return look >= kSceneLooks; }
    // Looks 4 and 5 share the one effect scene and so the number 4; which par is meant depends on
    // the selection alone.
    static int NumberOf(int look) { return std::min(look, kSceneLooks); }
    // Look 4 gives 4 and look 5 gives 7; kLooks gives 10, the end of the used channels. Not for
    // scenes: look 0 would give -8.
    static int AddressOf(int look) { return kSceneLooks + 3 * (look - kSceneLooks); }
    CPage &Page() { return *desk->document.Content().pages.At(0); }
    CScene &SceneOf(int look) {
        return IsEffect(look) ? *desk->document.Content().effectScenes.At(0) : *Page().scenes.At(look);
    }

    /// Selects the par of an effect: that is meant from now on.
    bool IsOn(int look) {
        if (!IsEffect(look)) {
            return Page().GoesOn(SceneOf(look));
        }
        // The selection stays after the call, and the ways that switch an effect act on it. So for
        // an effect, IsOn has to be called with the same look right before the way is.
        SelectIf([look](const CFixture &fixture) { return fixture.Address() == AddressOf(look); });
        return desk->document.effectPlayback.FindPlayingEffectScene(static_cast<CEffectScene &>(SceneOf(look)));
    }

    // The first ten channels of the output: four dimmers, then three channels for each of the two
    // pars.
    std::vector<int> Light() {
        const Levels &output = desk->document.layers.outputLevels[0];
        return {output.begin(), output.begin() + AddressOf(kLooks)};
    }

    // Events are handled after each single tick, so what a tick has queued is done before the next
    // one begins.
    void Pass(int ticks) {
        for (int tick = 0; tick < ticks; ++tick) {
            desk->ticker.Tick(kTickMs);
            QCoreApplication::processEvents(QEventLoop::AllEvents, 1000);  // until none is left
        }
    }

    // Both kinds of changes are marked as saved first, so that none are pending when the other
    // file replaces the show.
    void Open(const QString &file) {
        desk->state.showChanges.SetSaved();
        desk->state.triggerChanges.SetSaved();
        desk->file.OpenFirst(file);
    }

    // --- The ways to switch a look that isn't as it is wanted

    void Click(int look, bool) { ClickAt(IsEffect(look) ? 0 : 1, SceneOf(look).button, {70, 30}); }
    // Like a click, a key, a text or a note carries no wish for on or off, hence the unused bool.
    // The caller has to make sure that the look isn't yet as wanted.
    void Key(int look, bool) { QTest::keyClick(desk.get(), Qt::Key(Qt::Key_A + NumberOf(look))); }
    void Serial(int look, bool) { desk->triggerSources.Text(QString::number(NumberOf(look))); }
    // The trigger is one for notes and controllers, and Fader may have left it at the other kind,
    // so the kind is set before each use.
    void Note(int look, bool) {
        SceneOf(look).triggers[CScene::StartTrigger].midiIn.kind = CMidiTrigger::Note;
        emit desk->midiIn.noteOn(0, uchar(NumberOf(look)), 100);
        emit desk->midiIn.noteOff(0, uchar(NumberOf(look)), 0);
    }
    // The fader goes to the opposite end first, so the value changes on the way to the wanted end
    // wherever it stood before: 0, 127 for on and 127, 0 for off.
    void Fader(int look, bool on) {
        SceneOf(look).triggers[CScene::StartTrigger].midiIn.kind = CMidiTrigger::Controller;
        MoveFader(0, NumberOf(look), {on ? 0 : 127, on ? 127 : 0});
    }
    // Goes through the opposite level, as Fader does. The whole array is sent, with the other
    // looks' channels as they were left, so that only this one changes.
    void Dmx(int look, bool on) {
        for (const int level : {on ? 0 : 255, on ? 255 : 0}) {
            dmx[size_t(NumberOf(look))] = quint8(level);
            desk->dmxThread->Input().Set(1, dmx.data(), int(dmx.size()));
            desk->triggerSources.UniverseChanged(1);
            Pass(1);
        }
    }
    /// Without the network, which takes its time.
    void Remote(int look, bool on) {
        // The flag is up for this call only and gets its former value back on return.
        const QScopedValueRollback<bool> remote(desk->state.remoteMessage, true);
        Page().ToggleScene(SceneOf(look), on, !on);
    }
    // Unlike Click, it aims at different spots of the button for on and for off.
    void TriggerButton(int look, bool on) {
        ClickAt(1, Page().buttons.At(look)->button, on ? QPoint(70, 30) : QPoint(125, 15));
    }
    void Schedule(int look, bool on) {
        const CUnattended nobodyIsThere;
        desk->windows.pages->RunButton(Page(), *Page().buttons.At(look), on, true);
    }
    /// One that also holds what is on already, and plays on.
    void TimeLine(int look, bool on) {
        // What played before is stopped first, so the question of what is on is answered without
        // it.
        Transport().StopPlaying();
        CTimeLineData line;
        line.keepPlaying = true;
        line.playFrom = false;
        for (int i = 0; i < kSceneLooks; ++i) {
            if (i == look || IsOn(i)) {
                CTimeBlockData &block = line.tracks.emplace_back().blocks.emplace_back();
                block.page = &Page();
                block.scene = &SceneOf(i);
                // To bring B while A is on, A's block starts at 0 and B's after two ticks. To end
                // B, its block starts at 0 and lasts two ticks. The four ticks passed below reach
                // beyond both.
                block.start = i == look && on ? 2 * kTickMs : 0;
                block.length = i == look && !on ? 2 * kTickMs : -1;
            }
        }
        // The window is told before its data is replaced and again afterwards, so it doesn't keep
        // hold of time lines that are gone.
        desk->windows.timeLine->ShowClosing();
        desk->document.Content().timeLineSet.timeLines = {line};
        desk->windows.timeLine->ShowLoaded();
        Transport().StartPlaying();
        Pass(4);
    }

    // --- The ways to cross-fade the scenes that are checked

    void Fade(int, bool) {
        // The cross-fades take no look: checkedOut and checkedIn of the scenes have to be set
        // before the call.
        PressFading(Text::End);  // of the last one, here and below
        PressFading(Text::Play);
    }
    void FadeAndEnd(int, bool) {
        Fade(kNone, false);
        Pass(5);
        PressFading(Text::End);
    }
    void FadeByMouse(int, bool) { DragFading({10, 60, 30, 100}); }
    // The fader reaches 127 and then returns to 0. The fade has to count as done at the top, so
    // that the way back undoes nothing.
    void FadeByFader(int, bool) { PushFading({10, 80, 40, 127, 60, 0}); }

    // --- The ways to change nothing

    void Wait(int, bool) {}
    void SaveAndOpen(int, bool) {
        Transport().SetPaused(true);  // else it would jump
        const QString copy = playground.Path() + "/Copy.ol3";
        desk->StoreViews();
        desk->document.saver.Save(copy, {}, {});
        EXPECT_TRUE(desk->document.saver.Wait().ok);
        Open(copy);
    }
    // Turns back at 30 and ends at 0 without having reached the far end, so the light has to be as
    // before. TouchByFader does likewise.
    void TouchByMouse(int, bool) { DragFading({10, 30, 0}); }
    void TouchByFader(int, bool) { PushFading({10, 40, 0}); }

    // --- Hands

    void ClickAt(int tab, const GridButton &button, const QPoint &place) {
        // The tab has to be in front before the click. The place counts from the button's corner:
        // in column 2, row 1 that is two cell widths to the right and one cell height down.
        desk->windows.pages->SetCurrentPage(tab);
        const QPoint corner(button.column * CPageButtons::kCellWidth, button.row * CPageButtons::kCellHeight);
        QTest::mouseClick(desk->findChild<CPageWnd *>(), Qt::LeftButton, {}, corner + place);
    }
    // A tick after each value lets the desk see them one by one.
    void MoveFader(int channel, int number, std::initializer_list<int> places) {
        for (const int place : places) {
            emit desk->midiIn.controlChange(uchar(channel), uchar(number), uchar(place));
            Pass(1);
        }
    }
    // Disabled buttons are passed over and a missing one is no failure, so End may be pressed when
    // no fade is running.
    void PressFading(Text tip) {
        for (auto *button : fading->findChildren<QAbstractButton *>()) {
            if (button->isEnabled() && button->toolTip() == Translate(tip)) {
                button->click();
            }
        }
    }
    void DragFading(std::initializer_list<int> places) {
        PressFading(Text::End);
        auto *slider = fading->findChild<CHWideSlider *>();
        emit slider->sliderPressed();
        for (const int place : places) {
            slider->SetValue(place, true);
            Pass(1);
        }
        emit slider->sliderReleased();
    }
    void PushFading(std::initializer_list<int> places) {
        PressFading(Text::End);
        MoveFader(1, 0, places);
    }
    CTransport &Transport() { return desk->findChild<CTimeLineWnd *>()->Pane().parts.transport; }

    QWidget *fading = nullptr;
    // One channel for each scene and one for the effect. The levels last from call to call, as
    // those of real faders would.
    std::array<quint8, kSceneLooks + 1> dmx{};
};

struct Way {
    enum Does { Switches, SwitchesEffects, CrossFades, ChangesNothing };

    const char *name;
    Does does;  // scenes alone, effects too, those that are checked, or nothing in the end
    // Ways that cross-fade or change nothing are called with kNone and false, and may not use them
    // as an index.
    void (ManyWays::*act)(int look, bool on);
};

/// A new way gets a row.
const Way kWays[] = {
    {"click", Way::SwitchesEffects, &ManyWays::Click},
    {"key", Way::SwitchesEffects, &ManyWays::Key},
    {"text", Way::SwitchesEffects, &ManyWays::Serial},
    {"MIDI note", Way::SwitchesEffects, &ManyWays::Note},
    {"MIDI fader", Way::SwitchesEffects, &ManyWays::Fader},
    {"DMX", Way::SwitchesEffects, &ManyWays::Dmx},
    {"remote", Way::Switches, &ManyWays::Remote},
    {"trigger button", Way::Switches, &ManyWays::TriggerButton},
    {"schedule", Way::Switches, &ManyWays::Schedule},
    {"time line", Way::Switches, &ManyWays::TimeLine},
    {"cross-fade", Way::CrossFades, &ManyWays::Fade},
    {"cross-fade and its end button", Way::CrossFades, &ManyWays::FadeAndEnd},
    {"cross-fade with the mouse", Way::CrossFades, &ManyWays::FadeByMouse},
    {"cross-fade with a fader", Way::CrossFades, &ManyWays::FadeByFader},
    {"waiting", Way::ChangesNothing, &ManyWays::Wait},
    {"saving and opening", Way::ChangesNothing, &ManyWays::SaveAndOpen},
    {"cross-fade with the mouse and back", Way::ChangesNothing, &ManyWays::TouchByMouse},
    {"cross-fade with a fader and back", Way::ChangesNothing, &ManyWays::TouchByFader},
};
