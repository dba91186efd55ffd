/*
 * Drives the colour widgets through clicks, sliders and direct calls and checks the colours they
 * end up with. The picker must keep its controls in agreement and store colours in the published
 * options; the chooser and the viewer are tested for their selection. The last two tests need no
 * widget: one reads back drawn pixels, the other compares feedback levels as text.
 */
#include <gtest/gtest.h>

#include <QSignalSpy>
#include <QTest>

#include "common/widgets/colors/color_preset_bar.h"
#include "common/widgets/sliders/spin_slider.h"
#include "tarvik/widgets/colors/color_chooser.h"
#include "tarvik/widgets/colors/color_feedback.h"
#include "tarvik/widgets/colors/color_picker.h"
#include "tarvik/widgets/colors/color_viewer.h"
#include "tarvik/widgets/colors/preset_swatch.h"
#include "tarvik/widgets/colors/saved_colors.h"
#include "tests/tarvik/support/show_builder.h"

// GoogleTest calls this to print a colour in a failure. The casts make the bytes numbers; without
// them they would come out as characters.
void PrintTo(const Rgbw &color, std::ostream *out) {
    *out << int(color.red) << ' ' << int(color.green) << ' ' << int(color.blue) << ' ' << int(color.white);
}

TEST(ColorPicker, SlidersWheelAndPresetsShowOneColor) {
    for (const bool white : {false, true}) {
        CColorPicker picker(false, white);
        QVector<Rgbw> reported;
        QObject::connect(&picker, &CColorPicker::colorChanged, [&](const Rgbw &color) { reported << color; });
        const auto slider = [&picker](const char *name) { return picker.findChild<CSliderCtrl *>(name); };
        ASSERT_EQ(slider("white") != nullptr, white);
        picker.SetColor({10, 20, 30, 40}, true);
        EXPECT_EQ(reported.size(), 0);
        EXPECT_EQ(slider("blue")->Value(), 30);

        slider("green")->SetValue(200);
        // Without a white slider the 40 given above is dropped and reported as 0.
        EXPECT_EQ(reported, QVector<Rgbw>({{10, 200, 30, quint8(white ? 40 : 0)}}));
        auto *fixed = picker.findChild<CColorPresetBar *>("fixed colors");
        QTest::mouseClick(fixed, Qt::LeftButton, {}, fixed->CellRect(0).center());
        EXPECT_EQ(picker.Color(), (Rgbw{255, 0, 0, 0}));
        EXPECT_EQ(slider("red")->Value(), 255);
        // One click moves several sliders but adds a single report to the one from green.
        EXPECT_EQ(reported.size(), 2);
    }
}

TEST(ColorPicker, SavesColorsInTheSettings) {
    // GetOptions() reaches this desk's options, so it must outlive both pickers.
    ShowBuilder desk;
    {
        CColorPicker picker(false, true);
        picker.SetColor({1, 2, 3, 200}, true);
        emit picker.findChild<CColorPresetBar *>("saved colors")->saveRequested(3);
    }
    EXPECT_EQ(GetSavedColor(3), (Rgbw{1, 2, 3, 200}));
    EXPECT_EQ(GetSavedColor(4), (Rgbw{255, 255, 255, 255}));
    // One byte each, white highest: 200 is 0xC8, then blue 3, green 2, and red 1 lowest.
    EXPECT_EQ(GetOptions()->colorPresets[3], 0xC8030201) << "as the settings file has it";
    CColorPicker next(false, true);
    EXPECT_EQ(next.findChild<CColorPresetBar *>("saved colors")->Colors()[3], (Rgbw{1, 2, 3, 200}));
}

TEST(ColorChooser, SelectsSeveralAndKeepsOne) {
    CColorChooser chooser(false, 12, 7);
    // Seven colours take two rows of 26 pixels and 5 more, which makes 57; six fit in one row, 31.
    EXPECT_EQ(chooser.height(), 57);
    const auto click = [&](int cell, Qt::KeyboardModifiers keys = {}) {
        QTest::mouseClick(&chooser, Qt::LeftButton, keys, chooser.CellRect(cell).center());
    };
    click(2);
    click(6, Qt::ControlModifier);  // in the second row
    EXPECT_EQ(chooser.Selection(), QVector<int>({2, 6}));
    click(7);  // beyond the last
    chooser.SetSelectedColor({1, 2, 3, 0});
    EXPECT_EQ(chooser.Colors()[2], (Rgbw{1, 2, 3, 0}));
    EXPECT_EQ(chooser.Colors()[6], (Rgbw{1, 2, 3, 0}));
    EXPECT_EQ(chooser.Colors()[0], (Rgbw{255, 255, 255, 0}));

    QSignalSpy changed(&chooser, &CColorChooser::selChanged);
    chooser.SetNbColors(6);
    EXPECT_EQ(chooser.height(), 31);
    EXPECT_EQ(chooser.Selection(), QVector<int>({2}));
    EXPECT_EQ(changed.count(), 0);
    // Cell 2 goes as well, so the selection falls back to cell 0, and this time it is reported.
    chooser.SetNbColors(0);
    EXPECT_EQ(chooser.Selection(), QVector<int>({0}));
    EXPECT_EQ(changed.count(), 1);
}

TEST(ColorViewer, SelectsByColorAndByClick) {
    CColorViewer viewer;
    viewer.resize(180, 22);  // a swatch every 25 pixels
    viewer.SelectColor(Qt::cyan);
    EXPECT_EQ(viewer.GetSelectedColor(), QColor(Qt::cyan));
    QTest::mouseClick(&viewer, Qt::LeftButton, {}, QPoint(2, 10));
    EXPECT_EQ(viewer.GetSelectedColor(), QColor(Qt::cyan));
    QTest::mouseClick(&viewer, Qt::LeftButton, {}, QPoint(60, 10));
    EXPECT_EQ(viewer.GetSelectedColor(), QColor(Qt::red));
    // A colour without a swatch does not leave red chosen but selects green.
    viewer.SelectColor(QColor(1, 2, 3));
    EXPECT_EQ(viewer.GetSelectedColor(), QColor(Qt::green));
}

TEST(PresetSwatch, FillsItsPartsWithoutGaps) {
    const std::array<QColor, 4> colors{Qt::red, Qt::green, Qt::blue, Qt::yellow};
    // Types 2 and -2 must give the same halves, and 0 and 5 show none of the colours. Type 3 has
    // red at x = 2, green at 3 to 5 and blue from 6.
    const struct {
        int type;
        bool round;
        const char *row;  // the colours along a line in the upper half, by their first letters
        const char *lower;
    } cases[] = {{1, false, "rrrrrr", "rrrrrr"}, {2, false, "rrrggg", "rrrggg"}, {-2, true, "rrrggg", "rrrggg"},
                 {3, true, "rgggbb", "rgggbb"},  {4, false, "rrrggg", "bbbyyy"}, {5, false, "......", "......"},
                 {0, true, "......", "......"}};
    for (const auto &c : cases) {
        QImage picture(10, 10, QImage::Format_RGB32);
        picture.fill(Qt::white);
        {
            QPainter painter(&picture);
            DrawColorPreset(painter, picture.rect(), Qt::black, c.type, colors, c.round);
        }
        // The rows on both sides of the middle of 10 pixels, where a gap between upper and lower
        // parts would show.
        for (const int y : {4, 5}) {
            std::string row;
            for (int x = 2; x < 8; ++x) {
                const QColor color = picture.pixelColor(x, y);
                // The match is exact, so a blended pixel at a seam becomes a dot and fails the
                // case.
                row += color == Qt::red      ? 'r'
                       : color == Qt::green  ? 'g'
                       : color == Qt::blue   ? 'b'
                       : color == Qt::yellow ? 'y'
                                             : '.';
            }
            EXPECT_EQ(row, y == 4 ? c.row : c.lower) << c.type;
        }
    }
}

TEST(ColorFeedback, SendsWhatTheFixturesHave) {
    const Rgbw first{1, 2, 3, 4}, second{5, 6, 7, 8};
    const auto text = [](const QVector<ColorFeedback> &levels) {
        QStringList parts;
        for (const ColorFeedback &level : levels) {
            parts << QString("%1/%2=%3").arg(level.channelType).arg(level.set).arg(level.level);
        }
        return parts.join(' ');
    };
    // Types 25 to 27 carry red, green and blue; with both flags on, the second colour follows as
    // set 1 and white as type 31.
    EXPECT_EQ(text(GetColorFeedback(first, second, false, false)), "25/0=1 26/0=2 27/0=3");
    EXPECT_EQ(text(GetColorFeedback(first, second, true, true)),
              "25/0=1 26/0=2 27/0=3 25/1=5 26/1=6 27/1=7 31/0=4 31/1=8");
    EXPECT_EQ(text(GetComponentFeedback(1, 9, 10, true)), "26/0=9 26/1=10");
    EXPECT_EQ(text(GetComponentFeedback(4, 9, 10, true)), "");
}
