/*
 * Runs the real trigger dialog on a listening desk and checks that an input learned in it starts
 * the scene later. A row of the source table presses and lets go while the dialog is open, then
 * presses again after it was accepted. A second test checks which stand-alone limits follow from
 * the open interfaces.
 */
#include "tarvik/shell/triggers/trigger_dialog.h"

#include <gtest/gtest.h>

#include <QTest>
#include <QTimer>

#include "common/windows/triggers/trigger_dlg.h"
#include "tarvik/shell/frame/tool_dialogs.h"
#include "tests/tarvik/shell/listening_desk.h"

namespace {

enum Tab { Shortcuts, Input };

struct Source {
    const char *name;
    Tab tab;
    std::function<void(CListeningDesk &)> press, letGo;
};

// Puts the level on channel 9 of universe 1, apart from the scene's own output in universe 0. The
// notice alone isn't enough: the tick makes the desk process the new input.
void SendDmx(CListeningDesk &desk, quint8 level) {
    Levels levels{};
    levels[9] = level;
    desk.input.Set(1, levels.data());
    desk.sources.UniverseChanged(1);
    desk.Tick();
}

// Sends the code in the first of three places, as an answer to a request; code 0 stands for
// letting go.
void SendButtons(CListeningDesk &desk, quint8 button) {
    const quint8 codes[] = {button, 0, 0};
    desk.sources.Buttons(codes, true);
    desk.Tick();
}

/// The dialog gets the key by itself, the desk's main window otherwise.
void PressKey(CListeningDesk &desk, int key) {
    if (QWidget *dialog = QApplication::activeModalWidget()) {
        QTest::keyClick(dialog, Qt::Key(key));
    } else {
        desk.Press(key);
    }
}

}  // namespace

TEST(TriggerDialog, WhatWasPressedInItStartsTheSceneAfterwards) {
    const auto nothing = [](CListeningDesk &) {};
    const Source sources[] = {
        {"letter", Shortcuts, [](auto &desk) { PressKey(desk, Qt::Key_Q); }, nothing},
        {"function key", Shortcuts, [](auto &desk) { PressKey(desk, Qt::Key_F5); }, nothing},
        {"button of an interface", Shortcuts, [](auto &desk) { SendButtons(desk, 5); },
         [](auto &desk) { SendButtons(desk, 0); }},
        {"note", Input,
         [](auto &desk) {
             desk.Midi({0x93, 60, 100});
         },
         [](auto &desk) {
             desk.Midi({0x83, 60, 0});
         }},
        {"controller", Input,
         [](auto &desk) {
             desk.Midi({0xB0, 7, 100});
         },
         [](auto &desk) {
             desk.Midi({0xB0, 7, 0});
         }},
        {"program", Input,
         [](auto &desk) {
             desk.Midi({0xC0, 9});
         },
         nothing},
        {"serial text", Input, [](auto &desk) { emit desk.serial.message("GO"); }, nothing},
        {"DMX fader", Input, [](auto &desk) { SendDmx(desk, 200); }, [](auto &desk) { SendDmx(desk, 0); }},
    };
    for (const Source &source : sources) {
        SCOPED_TRACE(source.name);
        // A new desk for each source, so that no trigger or held input is left from the row
        // before.
        CListeningDesk desk;
        CFixture &par = desk.show.AddFixture(GenericProfile::Rgb, 0, 10);
        CScene &scene = desk.show.AddScene("Red");
        desk.show.AddStep(scene, 0, 1000, {{par, {255, 0, 0}}});
        desk.triggerEditing.makeDialog = MakeTriggerDialog;
        desk.show.options.triggerDlgTab = source.tab;
        desk.show.options.learnsDmxTriggers = true;

        // EditTrigger doesn't return while the dialog is open, so the presses are queued
        // beforehand and run in the dialog's own event loop.
        QTimer::singleShot(0, [&] {
            auto *dialog = qobject_cast<CTriggerDlg *>(QApplication::activeModalWidget());
            ASSERT_TRUE(dialog);
            source.press(desk);
            source.letGo(desk);
            dialog->accept();
        });
        EXPECT_TRUE(desk.triggerEditing.EditTrigger(scene.triggers[CScene::StartTrigger], nullptr));
        EXPECT_TRUE(desk.state.showChanges.HasUnsaved());
        desk.Tick();
        // The press in the dialog was learned and must not have started the scene as well.
        EXPECT_EQ(desk.show.Output(0, 10), 0);
        source.press(desk);
        // Two ticks, because the output follows what playback reached by one tick.
        desk.Tick();
        desk.Tick();
        EXPECT_EQ(desk.show.Output(0, 10), 255);
    }
}

TEST(TriggerDialog, OffersWhatThePresentInterfacesHave) {
    CListeningDesk desk;
    // A reference to the values of the current show, so it sees what SetStandAloneLimits writes in
    // each round.
    const StandAloneValues &offered = GetShow()->standAlone;
    const struct {
        bool hasAreas, hasRemote;
        int pages, remoteTriggers;
    } interfaces[] = {{true, false, kSaAreas, 0}, {false, true, 1, 10}};
    for (const auto &one : interfaces) {
        const auto record = std::make_shared<CDeviceRecord>(kUsbDevice);
        record->hasAreas = one.hasAreas;
        record->hasRemote = one.hasRemote;
        desk.devices.InsertOpenDevice(record);
        CToolDialogs::SetStandAloneLimits(desk.devices);
        EXPECT_EQ(offered.usesAreas, one.hasAreas);
        EXPECT_EQ(offered.pageCount, one.pages);
        EXPECT_EQ(offered.remoteTriggers, one.remoteTriggers);
        // Takes the interface out again; otherwise the second round would count the areas of the
        // first.
        desk.devices.ClearDeviceLists();
    }
}
