/*
 * Checks the tempo window while the test fixture itself plays the main window behind it. The
 * window writes mode and tempo to desk.options.beat and reports through the overridden calls,
 * which count beats and mode changes or pass the tempo back to the slider. The tests tap, type or
 * click and then compare the options with what the widgets show.
 */
#include "tarvik/windows/live/bpm_wnd.h"

#include <gtest/gtest.h>
#include <QPushButton>
#include <QTest>

#include "common/base/texts.h"
#include "common/widgets/numbers/beat_widgets.h"
#include "common/widgets/sliders/step_slider.h"
#include "tarvik/windows/main_wnd.h"
#include "tests/common/support/form_user.h"
#include "tests/tarvik/support/show_builder.h"

namespace {

class BpmWindow : public testing::Test, public CMainWnd, public BeatClock, public TriggerEditing {
protected:
    BeatClock &Beats() override { return *this; }
    TriggerEditing &Triggers() override { return *this; }
    void OnNewBeat() override { beats++; }
    void ApplyBpmMode() override { modeChanges++; }
    void ApplyBpm(bool moveSlider) override {
        if (moveSlider) {
            window->MoveTempoSlider(desk.options.beat.bpm);
        }
    }
    bool EditTriggerOnAlt(CTriggerSet &) override { return isAltHeld; }

    void SetUp() override {
        LoadTranslations(":/Tarvik/Resources/");
        desk.options.beat.mode = CAppSettings::ManualBeats;
        window = std::make_unique<CBPMWnd>();
        window->show();
        tempoSlider = window->findChild<CHSlider *>();
    }
    void Click(QWidget &widget) { QTest::mouseClick(&widget, Qt::LeftButton); }

    ShowBuilder desk;
    // SetUp() creates the window after this has published the fixture as main window. Members are
    // destroyed in reverse order, so the window also goes first.
    CPublishedMainWnd published{*this};
    std::unique_ptr<CBPMWnd> window;
    CHSlider *tempoSlider = nullptr;
    int beats = 0, modeChanges = 0;
    bool isAltHeld = false;
};

}  // namespace

TEST_F(BpmWindow, FourTapsMakeATempo) {
    QAbstractButton &tap = Button(*window, "Beat X4");
    QElapsedTimer clock;
    clock.start();
    for (int i = 0; i < 4; ++i) {
        EXPECT_EQ(tap.text(), QString("Beat X%1").arg(4 - i));
        Click(tap);
        // Three gaps of 300 ms make 3 * 60000 / 900 = 200 BPM, with a tenth of leeway for late
        // timers. No wait follows the fourth tap, as it would stretch the measured time.
        QTest::qWait(i < 3 ? 300 : 0);
    }
    const int expected = int(3 * 60000 / clock.elapsed());
    EXPECT_NEAR(desk.options.beat.bpm, expected, expected / 10);
    EXPECT_EQ(tempoSlider->Value(), qMin(desk.options.beat.bpm, desk.options.beat.maxBpm));
    EXPECT_EQ(tap.text(), "Beat X4");

    const int before = desk.options.beat.bpm;
    for (int i = 0; i < 4; ++i) {
        window->OnManualBeat();  // as four triggers at once do
    }
    // Taps with no time between them may leave the tempo alone or end at 999, but must not produce
    // anything else.
    EXPECT_TRUE(desk.options.beat.bpm == before || desk.options.beat.bpm == 999);
}

TEST_F(BpmWindow, TapsForTheNextSongBeginAnew) {
    window->OnManualBeat();
    window->OnManualBeat();
    // After this pause the count starts again. If the first two taps still counted, the second new
    // one would complete four over about 2400 ms, which is 75 BPM.
    QTest::qWait(2100);
    for (int i = 0; i < 4; ++i) {
        window->OnManualBeat();
        QTest::qWait(i < 3 ? 300 : 0);
    }
    EXPECT_GT(desk.options.beat.bpm, 150);
}

TEST_F(BpmWindow, BeatsByHandEndWithTheNextTempo) {
    window->OnPressBeat();
    EXPECT_EQ(beats, 1);
    EXPECT_EQ(desk.options.beat.mode, CAppSettings::PressedBeats);
    window->controls.tempo->setValue(90);
    EXPECT_EQ(desk.options.beat.mode, CAppSettings::ManualBeats);
    EXPECT_EQ(desk.options.beat.bpm, 90);

    window->OnPressBeat();
    // A click near the right end moves the slider one step, from 90 to 91, and doesn't jump to the
    // pointer.
    QTest::mouseClick(tempoSlider, Qt::LeftButton, {}, {tempoSlider->width() - 5, tempoSlider->height() / 2});
    EXPECT_EQ(desk.options.beat.mode, CAppSettings::ManualBeats);
    EXPECT_EQ(desk.options.beat.bpm, 91);
}

TEST_F(BpmWindow, TheMusicsTempoIsOnlyShown) {
    desk.options.beat.minBpm = 80;
    desk.options.beat.maxBpm = 160;
    // The tempo of 60 lies below the new minimum, so the slider stops at 80 while the option keeps
    // its 60, even when 128 is displayed later.
    window->Refresh();
    EXPECT_EQ(tempoSlider->Value(), 80);
    Button(*window, "Auto").click();
    EXPECT_EQ(desk.options.beat.mode, CAppSettings::AutomaticBeats);
    EXPECT_EQ(modeChanges, 1);
    EXPECT_FALSE(Button(*window, "Beat X4").isEnabled() || tempoSlider->isEnabled());
    window->controls.tempo->SetFrequency(128);
    EXPECT_EQ(desk.options.beat.bpm, 60);
}

TEST_F(BpmWindow, WithAltTheTriggersAreEdited) {
    isAltHeld = true;
    for (QPushButton *button : window->findChildren<QPushButton *>()) {
        Click(*button);
    }
    EXPECT_EQ(beats + modeChanges, 0);
    EXPECT_FALSE(desk.options.beat.enabled);
    EXPECT_TRUE(Button(*window, "Beat X4").isEnabled()) << "no tap has counted";
}
