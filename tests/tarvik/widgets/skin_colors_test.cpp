/*
 * Compares text colours of the dark skin with the grounds they are drawn on and demands enough
 * contrast for each pair. Colours are read by skin number, so no skin has to be loaded first.
 */
#include "tarvik/widgets/skin_colors.h"

#include <gtest/gtest.h>

#include "common/widgets/program/program_palette.h"
#include "common/widgets/readable_color.h"

namespace {

constexpr int kDark = 4;  // the look that users see
constexpr double kReadable = 4.5;

}  // namespace

TEST(SkinColors, TextsThatMatterAreReadableInTheDarkLook) {
    const auto color = [](SkinColor name) { return GetSkinColor(kDark, name); };
    // Where the texts of buttons begin, the gradient has left its brightest shade.
    const QColor button = ColorBetween(color(SkinColor::ButtonTop), color(SkinColor::ButtonBottom));
    // The state colours are measured on the blended ground, plain button text on the top shade
    // itself.
    const struct {
        const char *what;
        QColor text, ground;
    } rows[] = {
        {"plain", color(SkinColor::Text), color(SkinColor::PanelLight)},
        {"button", color(SkinColor::Text), color(SkinColor::ButtonTop)},
        {"recorded", color(SkinColor::StateOn), button},
        {"live", color(SkinColor::StateLive), button},
        {"effect", color(SkinColor::StateEffect), button},
        {"bar without output", color(SkinColor::Text), color(SkinColor::Alarm)},
        {"fixture", Qt::black, color(SkinColor::Cell)},
        {"selected fixture", Qt::black, color(SkinColor::Selected)},
        {"address", color(SkinColor::PatchNumbers), color(SkinColor::PatchGround)},
        {"tab", color(SkinColor::CurrentTabText), color(SkinColor::CurrentTabFar)},
        {"other tab", color(SkinColor::TabText), color(SkinColor::Tab)},
    };
    for (const auto &row : rows) {
        // The row's name is printed on failure; a new text colour needs its own row to be checked.
        EXPECT_GE(Contrast(row.text, row.ground), kReadable) << row.what;
    }
}
