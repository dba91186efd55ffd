/*
 * Checks the geometry of beams on a grid of 20 pixels: how a symbol's bounds turn with its
 * rotation, and how mouse drags on CBeamsView move beams that SaveBeams then writes into a profile
 * in grid cells.
 */
#include "common/windows/profiles/beams_view.h"

#include <gtest/gtest.h>

#include "common/profiles/profile.h"
#include "common/windows/profiles/symbol_outline.h"
#include "tests/common/support/widget_drag.h"

namespace {

TEST(SymbolOutline, TurnsToTheLeftAroundItsFirstCell) {
    // At 90 the two other cells lie above the first, hence the top at -40; 45 is no quarter turn
    // and leaves the row as it is.
    const std::pair<int, QRect> cases[] = {{0, {0, 0, 60, 20}},
                                           {90, {0, -40, 20, 60}},
                                           {180, {-40, 0, 60, 20}},
                                           {270, {0, 0, 20, 60}},
                                           {45, {0, 0, 60, 20}}};
    for (const auto &[rotation, bounds] : cases) {
        EXPECT_EQ(CSymbolOutline({{0, 0}, {1, 0}, {2, 0}}, rotation).Bounds(), bounds) << rotation;
    }
    EXPECT_EQ(CSymbolOutline({{3, 3}}, 90).Bounds(), QRect(0, 0, 20, 20));
}

TEST(BeamsView, DraggedBeamsSnapStayOnTheCanvasAndAreSavedFromTheCorner) {
    CBeamsView view({});
    CProfile profile;
    view.CreateBeams(3, kEllipseShape);
    view.show();
    Drag(&view, {75, 5}, {35, 25});  // a band around the second and the third
    // Moves the selected pair by 4 and 43 pixels, which snaps to 0 and 40, that is two rows down.
    Drag(&view, {40, 20}, {44, 63});
    view.SaveBeams(profile);
    EXPECT_EQ(profile.beams, (std::vector<QPointF>{{0, 0}, {1, 2}, {2, 2}}));
    EXPECT_EQ(profile.beamExtentY, 2);

    Drag(&view, {20, 20}, {20, 5000});
    view.SaveBeams(profile);
    EXPECT_EQ(profile.beams[0], QPointF(0, (view.height() - 70) / 20.0));

    view.LoadBeams(nullptr);
    view.SaveBeams(profile);
    EXPECT_TRUE(profile.beams.empty());
}

}  // namespace
