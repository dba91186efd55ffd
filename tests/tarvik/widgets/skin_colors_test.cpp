#include "tarvik/widgets/skin_colors.h"

#include <gtest/gtest.h>

#include <cmath>

#include "common/widgets/program/program_palette.h"

namespace {

constexpr int kDark = 4;  // the look that users see
constexpr double kReadable = 4.5;

double Luminance(const QColor &color) {
    const auto linear = [](double part) {
        return part <= 0.04045 ? part / 12.92 : std::pow((part + 0.055) / 1.055, 2.4);
    };
    return 0.2126 * linear(color.redF()) + 0.7152 * linear(color.greenF()) + 0.0722 * linear(color.blueF());
}

double Contrast(const QColor &a, const QColor &b) {
    const double lighter = std::max(Luminance(a), Luminance(b)), darker = std::min(Luminance(a), Luminance(b));
    return (lighter + 0.05) / (darker + 0.05);
}

}  // namespace

TEST(SkinColors, TextsThatMatterAreReadableInTheDarkLook) {
    const auto color = [](SkinColor name) { return GetSkinColor(kDark, name); };
    // Where the texts of buttons begin, the gradient has left its brightest shade.
    const QColor button = ColorBetween(color(SkinColor::ButtonTop), color(SkinColor::ButtonBottom));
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
        EXPECT_GE(Contrast(row.text, row.ground), kReadable) << row.what;
    }
}
