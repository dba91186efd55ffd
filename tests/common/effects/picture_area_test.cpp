/*
 * These checks fill a grid of cells from the part of a picture that a rectangle covers in an
 * editor. The picture is fitted into the editor with its shape kept, so bars may remain, and cells
 * over a bar come out transparent. The same table runs for three pixel formats.
 */
#include "common/effects/picture_area.h"

#include <gtest/gtest.h>

#include <QPainter>

TEST(PictureArea, ShowsWhatLayUnderTheSelectionInTheEditor) {
    constexpr QRgb kLeft = 0xffff8000, kRight = 0xff0040ff, kNothing = 0;
    QImage halves(60, 30, QImage::Format_RGB32);
    halves.fill(kRight);
    QPainter(&halves).fillRect(0, 0, 30, 30, QColor(kLeft));
    // In a 120 by 120 editor the 60 by 30 picture is shown 120 by 60, from y 30 to 90, with its
    // colours meeting at x 60.
    const struct {
        PictureArea part;
        QRgb left, right;
    } cases[] = {
        {{false, {0, 0, 5, 5}, {0, 0, 120, 120}}, kLeft, kRight},
        {{true, {50, 50, 0, 25}, {0, 0, 120, 120}}, kLeft, kRight},  // nothing selected
        {{true, {70, 60, 20, 10}, {0, 0, 120, 120}}, kRight, kRight},
        {{true, {50, 60, 20, 10}, {0, 0, 120, 120}}, kLeft, kRight},        // bars above and below
        {{true, {50, 100, 20, 10}, {0, 0, 120, 120}}, kNothing, kNothing},  // in one of them
        {{true, {70, 20, 20, 10}, {0, 0, 160, 60}}, kLeft, kRight},         // bars on both sides
        {{true, {0, 20, 30, 10}, {0, 0, 160, 60}}, kNothing, kLeft},        // from the bar into the picture
        {{true, {130, 20, 30, 10}, {0, 0, 160, 60}}, kRight, kNothing},
    };
    for (const auto format : {QImage::Format_RGB32, QImage::Format_RGB888, QImage::Format_Indexed8}) {
        for (const auto &test : cases) {
            QImage cells(8, 3, QImage::Format_ARGB32_Premultiplied);
            // White is no expected result, so a cell that Sample leaves untouched fails the test.
            cells.fill(Qt::white);
            ASSERT_TRUE(test.part.Sample(halves.convertToFormat(format), cells));
            EXPECT_EQ(cells.pixel(0, 0), test.left) << format << " at " << test.part.area.x();
            EXPECT_EQ(cells.pixel(7, 2), test.right) << format << " at " << test.part.area.x();
        }
    }
}
