/*
 * Checks how far a drag has gone when a mouse is set back to the other edge of a widget, and when
 * a pointer can't be moved that way and simply goes on.
 */
#include "common/widgets/sliders/endless_drag.h"

#include <gtest/gtest.h>

#include <QWidget>

TEST(EndlessDrag, AMouseComesInAgainAndAFingerGoesOn) {
    // For the mouse the leap from 99 to 1 adds nothing: 49 pixels up to 99 and 29 from 1 to 30
    // make 78. For a finger the stray 1 is passed over, and 120 - 50 = 70 counts.
    const struct {
        const char *name;
        std::vector<int> way;  // from 50, in a widget that is 100 wide
        int moved;
    } cases[] = {
        {"a mouse", {70, 99, 1, 30}, 78},
        {"a fast one", {70, 99, 1, 60}, 108},
        {"events from before its jump", {70, 99, 103, 110, 1, 30}, 78},
        {"two rounds", {99, 1, 50, 99, 1, 10}, 156},
        {"a finger", {70, 99, 1, 103, 110, 120}, 70},
        {"a finger whose events were late", {70, 99, 103, 1, 110, 120}, 70},
        {"a finger that comes back", {70, 99, 1, 103, 95, 60, 99, 50}, 0},
        {"a pointer that nobody may move", {99, 100, 101, 102, 103, 104, 105, 106, 107, 108}, 58},
    };
    QWidget widget;
    widget.resize(100, 100);
    for (const auto &drag : cases) {
        CEndlessDrag endless(Qt::Horizontal);
        endless.Begin(&widget, {50, 50}, {0, 0});
        double moved = 0;
        for (const int x : drag.way) {
            // An event without an answer leaves the last distance standing.
            if (const auto place = endless.Move({x, 50}, 1, true, {})) {
                moved = place->x();
            }
        }
        EXPECT_EQ(moved, drag.moved) << drag.name;
        endless.End({50, 50});
    }
}
