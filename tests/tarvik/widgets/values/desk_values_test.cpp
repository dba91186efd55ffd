/*
 * Clicks the small value controls at chosen places and checks the value, signal or picture that
 * results. The controls are never shown: QTest delivers the clicks directly and grab() paints them
 * on demand. Tests of controls with a skin load skin 1 first, as the skin is global.
 */
#include <gtest/gtest.h>

#include <QSignalSpy>
#include <QTest>

#include "tarvik/widgets/skin_manager.h"
#include "tarvik/widgets/values/check_marks.h"
#include "tarvik/widgets/values/dip_switch_ctrl.h"
#include "tarvik/widgets/values/direction_ctrl.h"
#include "tarvik/widgets/values/tile_buttons.h"
#include "tests/common/support/widget_drag.h"

TEST(DipSwitch, ShowsAddressesInBothWaysOfCounting) {
    CDipSwitchCtrl control;
    // In the first way the switches show the address itself, in the nine-bit way one less: 512
    // gives 511. The ends are held, so 0 stays 0 and 513 gives 511, the most nine switches can
    // show.
    const struct {
        int address;
        bool nineBit;
        int switches;
    } cases[] = {{0, false, 0},     {0, true, 0},     {1, false, 1},   {1, true, 0},
                 {512, false, 512}, {512, true, 511}, {513, true, 511}};
    for (const auto &c : cases) {
        control.SetNineBit(c.nineBit);
        control.SetAddress(c.address);
        EXPECT_EQ(control.Switches(), c.switches) << c.address;
    }
    // The ways stand one above the other at the right end.
    QTest::mouseClick(&control, Qt::LeftButton, {}, PlaceIn(control, 0.9, 0.2));
    EXPECT_EQ(control.Switches(), 512);
    QTest::mouseClick(&control, Qt::LeftButton, {}, PlaceIn(control, 0.9, 0.8));
    EXPECT_EQ(control.Switches(), 511);
}

TEST(OnOff, FlipsWithEveryClick) {
    COnOffCtrl control;
    QSignalSpy changed(&control, &COnOffCtrl::stateChanged);
    QTest::mouseClick(&control, Qt::LeftButton);
    // The right button flips it back, so the two signals carry true and then false.
    QTest::mouseClick(&control, Qt::RightButton);
    ASSERT_EQ(changed.count(), 2);
    EXPECT_TRUE(changed[0][0].toBool());
    EXPECT_FALSE(changed[1][0].toBool());
}

TEST(CheckMarks, ShowTheirStateAndReactWhenEmpty) {
    CSkinManager::Load(1);
    CStopCheckBox mark(false);
    mark.resize(30, 18);
    // Kept to compare with the picture after the click, which must look different.
    const QImage empty = mark.grab().toImage();
    QSignalSpy checked(&mark, &CMarkCheckBox::checked);
    QTest::mouseClick(&mark, Qt::LeftButton);
    EXPECT_TRUE(mark.IsChecked());
    EXPECT_EQ(checked.count(), 1);
    EXPECT_NE(mark.grab().toImage(), empty);
}

TEST(Directions, EdgesWinOverCorners) {
    CSkinManager::Load(1);
    const struct {
        QPoint press;
        int fourWays, eightWays;
    } cases[] = {{{45, 45}, 0, 0}, {{20, 45}, 1, 1}, {{20, 20}, 7, 2}, {{5, 5}, 7, 7},
                 {{70, 50}, 2, 5}, {{50, 20}, 3, 3}, {{50, 80}, 4, 7}, {{97, 97}, 7, 6}};
    for (const auto &c : cases) {
        CDirectionCtrl four(7);  // none that can be picked there
        CFullDirectionCtrl eight(c.eightWays == 7 ? 7 : 1);
        QTest::mousePress(&four, Qt::LeftButton, {}, c.press);
        QTest::mousePress(&eight, Qt::LeftButton, {}, c.press);
        EXPECT_EQ(four.Value(), c.fourWays) << c.press.x() << " " << c.press.y();
        EXPECT_EQ(eight.Value(), c.eightWays) << c.press.x() << " " << c.press.y();
    }
}
