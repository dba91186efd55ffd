/*
 * Checks that a stored output device survives when it isn't plugged in, and that OnVolume switches
 * between silence and the last volume.
 */
#include "tarvik/shell/links/audio_choice.h"

#include <gtest/gtest.h>

#include <QMainWindow>

#include "common/media/beat_detector.h"
#include "tarvik/shell/frame/main_actions.h"
#include "tests/tarvik/support/show_builder.h"

TEST(AudioChoice, KeepsVolumeWhileMutedAndDevicesThatAreUnplugged) {
    ShowBuilder desk;
    QMainWindow window;
    CMainActions actions(window);
    CBeatDetector detector{{}};
    CAudioChoice audio(detector, window);
    desk.options.audioDevices.output = "Unplugged";
    desk.options.sound.volume = 80;
    audio.Start(actions);
    EXPECT_EQ(desk.options.audioDevices.output, "Unplugged");
    EXPECT_EQ(desk.show.live.volume, 80);
    audio.OnVolume();
    EXPECT_EQ(desk.show.live.volume, 0);
    audio.OnVolume();
    EXPECT_EQ(desk.show.live.volume, 80);
    audio.OnVolumeChanged(30);
    // After the move to 30, muting and unmuting has to return to 30, not to the earlier 80.
    audio.OnVolume();
    audio.OnVolume();
    EXPECT_EQ(desk.show.live.volume, 30);
}
