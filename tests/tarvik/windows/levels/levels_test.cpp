/*
 * Drives the fader window and the level monitor by mouse or direct call and compares the widgets
 * with the levels that leave the desk. Both fixtures open their window on the desk that HandDesk
 * provides. A test changes something, calls Tick() where the change has to travel first, and then
 * reads Output() or the widgets. Addresses count from zero in the code, while labels and typed
 * channel ranges count from one.
 */
#include <QLabel>
#include <QScrollArea>
#include <QScrollBar>
#include <QSpinBox>

#include "common/triggers/trigger_match.h"
#include "common/widgets/numbers/get_nb_channels_ctrl.h"
#include "common/widgets/numbers/universe_selector.h"
#include "tarvik/widgets/sliders/dmx_slider.h"
#include "tarvik/widgets/values/tile_buttons.h"
#include "tarvik/windows/levels/channel_triggers.h"
#include "tarvik/windows/levels/cursors_wnd.h"
#include "tarvik/windows/levels/dmx_channels_wnd.h"
#include "tarvik/windows/levels/dmx_levels_dlg.h"
#include "tarvik/windows/levels/dmx_slider_ctrl.h"
#include "tarvik/windows/presets/channel/preset_preview.h"
#include "tarvik/windows/presets/preset_mode_ctrl.h"
#include "tests/common/support/widget_drag.h"
#include "tests/tarvik/windows/presets/hand_desk.h"

namespace {

class Faders : public HandDesk {
protected:
    Faders() { Open(window, window, {900, 380}); }

    template <class Part>
    Part &Of(int address) {
        // Fader() gives null for a channel that is scrolled out of view. Throwing then ends the
        // test with a message instead of a crash, so Move() also proves that its fader could be
        // reached.
        const CDmxSliderCtrl *fader = window.Channels().Fader(address);
        if (!fader) {
            throw std::runtime_error("That fader isn't in sight.");
        }
        return *fader->findChild<Part *>();
    }
    void Move(int address, int level) { Of<CDmxSlider>(address).SetValue(level, true); }
    PresetState State(int address) { return Of<CPresetModeCtrl>(address).State(); }
    CTriggerSet *Triggers(int address) { return desk.show.triggers.FindChannelTrigger(0, address); }

    CCursorsWnd window;
};

class Monitor : public HandDesk {
protected:
    Monitor() { Open(dialog, dialog, {800, 480}); }

    CDMXLevelsDlg dialog{nullptr};
    CDMXLevelsWnd &grid = dialog.Grid();
};

}  // namespace

TEST_F(Faders, SetAndReleaseChannelsWithAndWithoutAFixture) {
    desk.AddFixture(GenericProfile::MovingHead, 0, 1);
    desk.AddFixture(GenericProfile::Rgb, 0, 14);
    Move(0, 10);
    Move(2, 30);  // the fine half stays when the coarse one moves
    // Were channel 2 moved last, its 30 would be there whether or not this move had reset it.
    Move(1, 20);
    QTest::mouseClick(&Of<CVNButton>(15), Qt::LeftButton);
    EXPECT_EQ(Output(0, 3), (Bytes{10, 20, 30}));
    EXPECT_EQ(State(1), PresetState::Live);
    EXPECT_EQ(Of<QLabel>(15).text(), "Green");
    EXPECT_EQ(Of<CPresetPreview>(14).Color(), QColor(Qt::green));

    // Channels 1 and 2 are halves of one value, so releasing 2 clears both, while channel 0 keeps
    // its 10.
    QTest::mouseClick(&Of<CPresetModeCtrl>(2), Qt::LeftButton);
    EXPECT_EQ(Output(0, 3), (Bytes{10, 0, 0}));
    EXPECT_EQ(State(1), PresetState::Off);
    EXPECT_EQ(Of<QSpinBox>(1).value(), 0);

    window.ShowEffectChannels({EffectChannels::Colors});
    Tick();
    EXPECT_EQ(State(15), PresetState::Effect);
    EXPECT_FALSE(Of<CDmxSlider>(15).isEnabled());
    desk.AddFixture(desk.AddProfile16Bit({ChannelType::Dimmer}), 0, 9);
    desk.show.UpdatePatch(true);
    window.ShowEffectChannels({EffectChannels::Dimmers});
    Tick();
    for (const int half : {9, 10}) {
        EXPECT_EQ(State(half), PresetState::Effect);
    }

    desk.show.NewShow();
    Tick();
    EXPECT_EQ(Of<QLabel>(15).text(), "16");
    EXPECT_EQ(Of<CDmxSlider>(0).Value(), 0);
}

TEST_F(Faders, ReachTheLastChannelOfAnotherUniverse) {
    auto &pages = *window.findChild<CGetNbChannelsCtrl *>();
    pages.findChild<QSpinBox *>()->setValue(100);
    pages.Apply();
    EXPECT_EQ(window.Channels().Fader(99), nullptr);
    QScrollBar &bar = *window.findChild<QScrollArea *>()->horizontalScrollBar();
    Tick();
    bar.setValue(bar.maximum());
    Move(99, 1);

    const QPoint rightArrow = PlaceIn(pages, 0.75, 0.9);
    // At 100 channels a page, five steps lead to the page from 500 on. The two extra presses must
    // not run past the end, or Move(511) would throw.
    for (int press = 0; press < 7; ++press) {
        QTest::mouseClick(&pages, Qt::LeftButton, {}, rightArrow);
    }
    emit window.findChild<CSelUniverseCtrl *>()->universeChanged(3);
    Move(511, 200);
    Tick();
    EXPECT_EQ(desk.Output(0, 99), 1);
    EXPECT_EQ(desk.Output(3, 511), 200);
    EXPECT_EQ(Of<CDmxSlider>(511).Label(), "512");
    EXPECT_EQ(desk.options.nbChannels, 100);
}

TEST_F(Faders, FollowTheirTriggersAndPassThemOnToFurtherChannels) {
    const auto edit = [this](int address) { QTest::mouseClick(&Of<CSliderTriggerCtrl>(address), Qt::LeftButton); };
    int edits = 0;
    // The count is 1 and then 2, so both edits are refused: no trigger stays in the show, and the
    // Alt click doesn't move the slider.
    main.editTrigger = [&edits](CTriggerSet &) { return ++edits == 0; };
    edit(0);
    QTest::mouseClick(&Of<CDmxSlider>(0), Qt::LeftButton, Qt::AltModifier);
    EXPECT_EQ(edits, 2);
    EXPECT_EQ(Of<CDmxSlider>(0).Value(), 0);
    EXPECT_EQ(Triggers(0), nullptr);

    // Returning inList makes the edit count only if the set is already listed while it is being
    // edited.
    main.editTrigger = [](CTriggerSet &set) {
        set.midiIn = {0, 125, 0, 127, false, CMidiTrigger::Controller};
        return set.inList;
    };
    // The range 1-4 means addresses 0 to 3, with controllers 125, 126 and 127 for the first three.
    // The fourth would need 128, so it stays on 125 and rises to 255 with the first. A value of 64
    // becomes 64 * 255 / 127 = 128.
    main.followers.midiIn = {"1-4", true, true};
    edit(0);
    EXPECT_TRUE(main.state.triggerChanges.HasUnsaved());
    desk.show.triggers.Fire(MidiEvent(CMidiTrigger::Controller, 0, 125, 127));
    desk.show.triggers.Fire(MidiEvent(CMidiTrigger::Controller, 0, 127, 64));
    EXPECT_EQ(Output(0, 4), (Bytes{255, 0, 128, 255}));  // there is no controller 128
    EXPECT_EQ(Of<CDmxSlider>(2).Value(), 128);
    Move(1, 7);
    Tick();
    EXPECT_EQ(main.sent.value(Triggers(1)), 7);

    // What only sends keeps no record, but is passed on first.
    main.editTrigger = [](CTriggerSet &set) {
        set.midiIn = {};
        set.midiOut = {3, 60, 0, 127, false, CMidiTrigger::Note};
        return true;
    };
    // Address 1 takes over the emptied input and so loses its set. Address 2 gets the output with
    // its channel raised from 3 to 4, and keeps its set because the input from the range above is
    // still there.
    main.followers = {{"2"}, {"3", false, true}, {}};
    edit(0);
    EXPECT_EQ(Triggers(0), nullptr);
    EXPECT_EQ(Triggers(1), nullptr);
    EXPECT_EQ(Triggers(2)->midiOut.channel, 4);
}

TEST_F(Monitor, ShowsWhatLeavesAndWhatDrivesIt) {
    CFixture &par = desk.AddFixture(GenericProfile::Rgb, 0, 0);
    CScene &scene = desk.AddScene();
    desk.AddStep(scene, 0, 1000, {{par, {128, 50, 0}}});
    desk.Start(scene);
    desk.show.edit.SetChannelLevel(0, 1, 255);
    Tick();
    Tick();
    EXPECT_EQ((Bytes{grid.Level(0), grid.Level(1)}), (Bytes{128, 255}));
    // The strip's colour tells the source: one for a level from the scene, another for one set by
    // hand.
    EXPECT_EQ(grid.MarkOf(0).strip, qRgb(80, 255, 120));
    EXPECT_EQ(grid.MarkOf(1).strip, qRgb(238, 136, 136));
    const QImage picture = grid.grab().toImage();
    EXPECT_GT(qGray(picture.pixel(grid.LevelRect(0).bottomLeft())),
              qGray(picture.pixel(grid.LevelRect(0).topLeft())) + 50)
        << "a bar half as high as the cell";

    // The first click crosses out the level set by hand, so the scene's 50 shows through. The
    // second brings 255 back.
    for (const int level : {50, 255}) {
        QTest::mouseClick(&grid, Qt::LeftButton, {}, grid.LevelRect(1).center());
        EXPECT_EQ(Output(1, 1), Bytes{level});
        EXPECT_EQ(grid.MarkOf(1).isCrossed, level == 50);
    }
}

TEST_F(Monitor, ShowsMergedInputForAsLongAsItComes) {
    dialog.OnUniverseMerged(0, {9});
    // The 8 for universe 1 arrives last and must not replace the 9 of the universe on show.
    dialog.OnUniverseMerged(1, {8});
    Tick();
    EXPECT_EQ(grid.Level(0), 9);
    dialog.TimerTick(1000);
    EXPECT_EQ(grid.Level(0), 0);
}
