/*
 * Joins the real trigger, live, release, editing and beat parts of the desk around a built show,
 * with a faked MIDI system and a pages window that draws nothing. A key, a MIDI message, a text or
 * a DMX level goes in through the trigger sources, and its effect can be read from the show's
 * output, from the MIDI that was sent or from the counters of the fake pages. Calls that the show
 * or other code makes to the desk are handed to its own members. Beats and show time move on
 * through Tick.
 */
#pragma once

#include <QMainWindow>

#include "common/devices/device_manager.h"
#include "common/devices/link/device_keys.h"
#include "common/media/beat_detector.h"
#include "common/midi/midi_in_manager.h"
#include "common/midi/midi_out_manager.h"
#include "common/platform/usb_bus.h"
#include "common/serial/rs232_manager.h"
#include "common/windows/shell/error_icons.h"
#include "common/windows/shell/trigger_output.h"
#include "tarvik/shell/frame/main_actions.h"
#include "tarvik/shell/links/device_links.h"
#include "tarvik/shell/links/error_rows.h"
#include "tarvik/shell/links/remote_link.h"
#include "tarvik/shell/playing/beat_clock.h"
#include "tarvik/shell/playing/edit_state.h"
#include "tarvik/shell/playing/live_controls.h"
#include "tarvik/shell/playing/release_commands.h"
#include "tarvik/shell/playing/scene_notices.h"
#include "tarvik/shell/triggers/trigger_dispatcher.h"
#include "tarvik/shell/triggers/trigger_editing.h"
#include "tarvik/shell/triggers/trigger_sources.h"
#include "tarvik/windows/desk_windows.h"
#include "tarvik/windows/pages/page_triggers.h"
#include "tarvik/windows/pages_window.h"
#include "tests/common/support/fake_midi.h"
#include "tests/tarvik/support/show_builder.h"

/// A pages window without a picture.
class CFakePages : public CPagesWindow {
public:
    // Tabs count one above the pages: tab 3 selects page 2, and tabs 0 and 1 both select page 0,
    // while CurrentPage gives back the tab as it came.
    void SetCurrentPage(int tab) override {
        shown = tab;
        GetShow()->pages.SetCurrentPage(std::max(tab - 1, 0));
    }
    int CurrentPage() const override { return shown; }
    void RefreshButtons() override {}
    void RefreshEditor() override {}
    void UpdateTabs() override {}
    // RunCommand takes the reverse of withListed, so a run with withListed true does the same as
    // PressButton.
    void RunButton(CPage &page, CTriggerButtonData &button, bool on, bool withListed) override {
        page.RunCommand(button, on, !withListed);
    }
    void PressButton(CPage &page, CTriggerButtonData &button, bool on) override { page.RunCommand(button, on, false); }
    void EditScene(int) override {}
    void EditEffectScene(int) override {}
    bool KeyPressed(int, bool) override { return false; }
    void StartTimer() override {}
    void FireTrigger(const TriggerEvent &event) override { triggers.Fire(event); }
    void LiveValuesChanged() override { liveChanges++; }
    // Takes the edited scene at the moment of the call, because the desk clears it once the
    // windows have been told.
    void EditModeChanged(bool) override { sceneWhenEditingChanged = GetShow()->Content().editScene; }

    void DmxRecorded() override { recordings++; }

    int shown = 1, liveChanges = 0, recordings = 0;
    CScene *sceneWhenEditingChanged = nullptr;

private:
    CPageTriggers triggers{*this};
};

/// The desk with all that makes it hear and answer, a real show, and stand-ins for MIDI and for the pages window.
class CListeningDesk : public CDesk, public CMainWnd {
public:
    CListeningDesk() {
        windows.Add(pages);
        windows.pages = &pages;
        sources.Connect(midiIn);
        sources.Connect(serial);
        midiIn.OpenDevices();
        midiOut.OpenDevices();
        actions.Offer(Command::DmxMute, [this] { releases.OnDmxMute(); });
        actions.Offer(Command::BeatOnOff, [this] { beats.OnBpm(); });
        actions.Offer(Command::ReleaseScenes, [this] { releases.ReleaseScenes(); });
        state.started = true;
    }

    /// One tick, and what follows it.
    void Tick(int ms = 25) {
        // Beats come before the show, so a step that a beat starts is part of this tick's output.
        // The DMX input comes after the show, so what a DMX level sets off reaches the output one
        // tick later.
        beats.Tick(ms);
        show.Tick(ms);
        sources.Process(input);
        QCoreApplication::processEvents();
    }
    // A press goes straight to the trigger sources, a release through the window as a Qt event.
    // The release is copied because sendEvent wants an event that it may change.
    void Press(int key, QEvent::Type type = QEvent::KeyPress, Qt::KeyboardModifiers modifiers = {}) {
        const QKeyEvent event(type, key, modifiers);
        if (type == QEvent::KeyPress) {
            sources.PressKey(event);
        } else {
            QKeyEvent release(event);
            QCoreApplication::sendEvent(&window, &release);
        }
    }
    // Speaks as the device "Keys". The events run before the return, so work that the receiver
    // queued is done when the caller looks.
    void Midi(const Bytes &message) {
        midi.receivers["Keys"](message);
        QCoreApplication::processEvents();
    }
    /// What went out since the last call.
    std::vector<Bytes> TakeMidi() { return std::exchange(midi.sent["Keys"], {}); }

    void SceneStarted(CPage &page, CScene &scene) override { notices.SceneStarted(page, scene); }
    void SceneEnding(CPage &page, CScene &scene) override { notices.SceneEnding(page, scene); }
    void SceneEnded(CPage &page, CScene &scene) override { notices.SceneEnded(page, scene); }
    void CommandRun(CPage &page, CTriggerButtonData &button, bool on) override { notices.CommandRun(page, button, on); }
    void ViewsOutdated(Views views) override { editing.ViewsOutdated(views); }

    TriggerEditing &Triggers() override { return triggerEditing; }
    TriggerOutput &Feedback() override { return feedback; }
    LiveControls &Live() override { return live; }
    Releases &Release() override { return releases; }
    DeskEditing &Editing() override { return editing; }
    BeatClock &Beats() override { return beats; }
    CDeskWindows &Windows() override { return windows; }

    // Members are built from top to bottom, and the later ones take references to earlier ones, as
    // the trigger sources do to the dispatcher. A new part has to stand below everything it is
    // given.
    ShowBuilder show;
    QMainWindow window;
    FakeMidi midi;
    MidiPortChoices inChoices, outChoices;
    CMidiInManager midiIn{inChoices, nullptr, midi};
    CMidiOutManager midiOut{outChoices, nullptr, midi};
    CRS232Manager serial;
    CBeatDetector detector{{}};
    UniverseBank input{4};
    CDeviceManager devices{DeviceManagerOptions::ForDesk(), TestDeviceKeys(), SystemUsbBus(), nullptr};

    CDeskWindows windows;
    CFakePages pages;
    CMainActions actions{window};
    CErrorIcons errors{show.options.errorFlags, DeskErrorRows()};
    CDeviceLinks links{window, devices, errors};
    CRemoteLink remote{windows, links, actions};
    CTriggerOutput feedback{midiIn, midiOut, serial};
    CTriggerEditing triggerEditing{window};
    CTriggerDispatcher dispatcher{windows, actions};
    CTriggerSources sources{dispatcher, triggerEditing, windows, actions};
    CSceneNotices notices{windows, remote};
    CLiveControls live{windows, remote};
    CReleaseCommands releases{actions};
    CEditState editing{windows, actions, releases};
    CBeatClock beats{detector, actions, window};

private:
    // These two come last, so they are built when the other members exist and are destroyed before
    // them.
    CPublished published{show.show, show.options, *this};
    CPublishedMainWnd publishedWindow{*this};
};
