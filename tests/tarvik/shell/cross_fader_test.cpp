/*
 * Moves a cross fader by MIDI between a scene that fades out and one that fades in, and reads the
 * light of both lamps. It runs two fades in a row, first with feedback to a motor and then
 * without.
 */
#include <gtest/gtest.h>

#include <QKeyEvent>

#include "common/base/texts.h"
#include "tarvik/document/fading/fade_side.h"
#include "tarvik/windows/fading/fading_wnd.h"
#include "tests/tarvik/shell/listening_desk.h"

TEST(CrossFader, OneWithAMotorStartsEachFadeAndOneWithoutComesBackTo0First) {
    LoadTranslations(":/Tarvik/Resources/");
    CListeningDesk desk;
    CFadingWnd fading;
    desk.windows.Add(fading);
    CScene &out = desk.show.AddScene("Out"), &in = desk.show.AddScene("In");
    const std::vector<CFixture *> lamps = desk.show.AddFixtures(GenericProfile::Dimmer, 2);
    desk.show.AddStep(out, 0, 1000, {{*lamps[0], {200}}});
    desk.show.AddStep(in, 0, 1000, {{*lamps[1], {200}}});
    fading.AddScene(out, kFadeOut);
    fading.AddScene(in, kFadeIn);
    CTriggerSet &triggers = desk.show.options.commandTriggers[COptionsStore::CursorFading];
    triggers.midiIn = {0, 7, 0, 127, false, CMidiTrigger::Controller};

    const auto lightAt = [&](unsigned char place) {
        desk.Midi({0xB0, 7, place});
        for (int tick = 0; tick < 2; ++tick) {
            desk.Tick();
            fading.TimerTick(25);
        }
        return std::pair(int(desk.show.Output(0, 0)), int(desk.show.Output(0, 1)));
    };
    for (const bool hasMotor : {true, false}) {
        triggers.midiFeedBack = hasMotor;
        for (const bool isFirst : {true, false}) {
            desk.show.Page().ReleaseScenes();
            desk.show.Start(out);
            desk.Tick();
            desk.TakeMidi();
            // Without a motor the fader still stands at 127 after the first fade. A jump to 64
            // must then change nothing until it has been at 0.
            const bool starts = hasMotor || isFirst;
            EXPECT_EQ(lightAt(64), starts ? std::pair(100, 100) : std::pair(200, 0)) << hasMotor << isFirst;
            lightAt(0);
            // 32 is about a quarter of the way: 200 falls to 150 while the other lamp rises to 50.
            EXPECT_EQ(lightAt(32), std::pair(150, 50));
            EXPECT_EQ(lightAt(127), std::pair(0, 200));
            const std::vector<Bytes> sent = desk.TakeMidi();
            // Only a motor is sent back to 0, ready for the next fade.
            EXPECT_EQ(!sent.empty() && sent.back() == Bytes({0xB0, 7, 0}), hasMotor);
        }
        // Puts the fader at 0 by hand, so the first fade without a motor can start.
        lightAt(0);
    }
    desk.windows.Remove(fading);
}
