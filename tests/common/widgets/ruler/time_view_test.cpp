/*
 * Checks the arithmetic between times, pixels and the thumb of a scroll bar, with no widget
 * involved. View() gives a width and a length, 15 minutes if none is named. Shares are counted in
 * thousandths, so at a width of 1000 they equal pixels of the thumb's bar.
 */
#include "common/widgets/ruler/time_view.h"

#include <gtest/gtest.h>

namespace {

CTimeView View(int width, int length = 900000) {
    CTimeView view;
    view.SetWidth(width);
    view.SetLength(length);
    return view;
}

}  // namespace

TEST(TimeView, ShowsEverythingOrLittle) {
    CTimeView view = View(1000);
    EXPECT_EQ(view.Start(), 0);
    EXPECT_GE(view.End(), 900000);
    EXPECT_EQ(view.Step().ms, 60000);
    EXPECT_EQ(view.StepPixels(), 66);
    // Ten steps of 60000 ms at 66 pixels each.
    EXPECT_EQ(view.ToX(600000), 660);
    view.SetZoom(0);
    EXPECT_EQ(view.Step().ms, 1000);
    EXPECT_NEAR(view.End() - view.Start(), 957, 40);
    view.SetZoom(50);
    EXPECT_EQ(view.Zoom(), 50);
    EXPECT_NEAR(view.End(), 450000, 15000);
}

TEST(TimeView, PicksWholeFrames) {
    CTimeView view = View(1000, 20000);
    for (int x = 0; x < 1000; x += 7) {
        EXPECT_EQ(view.TimeAt(x) % 40, 0);
        EXPECT_NEAR(view.ToX(view.TimeAt(x)), x, 3);
    }
}

TEST(TimeView, ThumbStaysOnItsBar) {
    CTimeView view = View(1000);
    view.SetThumbLeft(5000);
    // The left edge stops 60 pixels before the right one, the thumb's smallest width.
    EXPECT_EQ(view.ThumbRight() - view.ThumbLeft(), 60);
    view.MoveThumb(-500);
    EXPECT_EQ(view.ThumbLeft(), 0);
    EXPECT_EQ(view.Start(), 0);
    view.SetThumbRight(529);
    EXPECT_EQ(view.ThumbRight(), 529);
    view.Page(0.9);
    // The smallest width doesn't count towards the page: of 530 pixels 470 remain, and 0.9 of them
    // are 423.
    EXPECT_EQ(view.ThumbLeft(), 423);
    view.Page(5);
    EXPECT_EQ(view.ThumbRight(), 999);
    EXPECT_GE(view.End(), 900000 - 40);
    view.SetWidth(500);
    EXPECT_EQ(view.ThumbRight(), 499);
    EXPECT_NEAR(view.ThumbLeft(), 235, 1);
}

TEST(TimeView, ShowsATimeInTheMiddle) {
    for (const int zoom : {0, 30}) {
        CTimeView view = View(1000);
        view.SetZoom(zoom);
        for (const int ms : {500000, 123456, 899000, 0}) {
            view.Show(ms);
            EXPECT_TRUE(view.Contains(ms)) << zoom << ' ' << ms;
        }
    }
}

TEST(TimeView, TakesUpASavedView) {
    CTimeView view;
    view.Restore(250, 500);  // before it is laid out
    // Narrower than the smallest thumb; the saved shares must outlast it.
    view.SetWidth(20);
    view.SetWidth(1000);
    EXPECT_EQ(view.StartShare(), 250);
    EXPECT_EQ(view.WidthShare(), 500);
    view.Restore(100, 200);
    EXPECT_EQ(view.ThumbLeft(), 100);
    // A saved width of 0 gives the whole length.
    view.Restore(0, 0);
    EXPECT_EQ(view.WidthShare(), 1000);
}

TEST(TimeView, AnEmptyTimeLineIsSound) {
    CTimeView view = View(1000, 0);
    EXPECT_EQ(view.StepPixels(), 0);
    EXPECT_EQ(view.TimeAt(500), 0);
    EXPECT_EQ(view.ToX(1000), 0);
    view.Show(1000);
    // With neither width nor length this just has to return.
    CTimeView().Page(1);
}
