/*
 * Loads the four skins in turn and checks that their pictures, colours, margins and style sheets
 * are there and fit together. CSkinManager holds one current skin for the whole program, so each
 * test loads the skin it needs before asking for anything. The picture tests run once for each
 * skin, one of them over a table of numbers, while the others compare single values, measure
 * contrast, or watch for the signal after a change.
 */
#include "tarvik/widgets/skin_manager.h"

#include <gtest/gtest.h>

#include <QApplication>
#include <QFile>
#include <QImage>
#include <QPalette>
#include <QSignalSpy>
#include <algorithm>

#include "common/widgets/icon_sheet.h"
#include "common/widgets/readable_color.h"
#include "tarvik/widgets/skin_theme.h"

namespace {

// True when at least one pixel has an alpha above 40 of 255, so a nearly transparent picture
// counts as empty. A null pixmap has no rows and gives false.
bool ShowsSomething(const QPixmap &pixmap) {
    // This format makes each line an array of QRgb, which the cast below relies on.
    const QImage image = pixmap.toImage().convertToFormat(QImage::Format_ARGB32);
    for (int y = 0; y < image.height(); ++y) {
        const auto *line = reinterpret_cast<const QRgb *>(image.constScanLine(y));
        if (std::any_of(line, line + image.width(), [](QRgb pixel) { return qAlpha(pixel) > 40; })) {
            return true;
        }
    }
    return false;
}

// Both ends belong to it; {142, 142} is a single number.
struct Range {
    int first;
    int last;
};

// One family of pictures: how to get number n, and which numbers must show something.
struct List {
    const char *name;
    std::function<QPixmap(int)> picture;
    QSize size;  // empty: each has its own
    std::vector<Range> used;
};

// The enum type picks the overload of Picture(), so one template serves all the enum families. The
// cast also lets numbers without an enumerator through, such as -1.
template <class Name>
QPixmap Numbered(int n) {
    return CSkinManager::Picture(Name(n));
}

/// Every number that a window of the desk asks for.
const std::vector<List> &Lists() {
    // Gaps between ranges are left untested, such as 34 to 38 in the first list. A number newly
    // used by a window has to be added here to be checked.
    static const std::vector<List> lists = {
        {"16",
         Numbered<Icon16>,
         {16, 16},
         {{0, 33},
          {39, 58},
          {60, 64},
          {67, 69},
          {75, 78},
          {80, 87},
          {90, 99},
          {101, 139},
          {142, 142},
          {145, 145},
          {147, 147},
          {149, 152}}},
        {"24",
         Numbered<Icon24>,
         {24, 24},
         {{0, 7}, {10, 18}, {20, 23}, {25, 70}, {76, 79}, {95, 99}, {101, 109}, {113, 113}, {115, 116}}},
        {"32",
         Numbered<Icon32>,
         {32, 32},
         {{0, 41},
          {45, 103},
          {106, 108},
          {110, 130},
          {132, 133},
          {136, 138},
          {140, 145},
          {150, 155},
          {160, 161},
          {163, 163}}},
        {"48", Numbered<Icon48>, {48, 48}, {{0, 18}}},
        {"49", Numbered<Icon49>, {49, 49}, {{0, 17}, {20, 27}}},
        {"52", Numbered<Icon52>, {52, 52}, {{0, 3}}},
        {"64", Numbered<Icon64>, {64, 64}, {{0, 4}, {6, 7}, {9, 11}}},
        {"96", Numbered<Icon96>, {96, 96}, {{1, 1}, {3, 3}}},
        {"128", Numbered<Icon128>, {128, 64}, {{0, 5}}},
        {"options", Numbered<OptionsIcon>, {64, 48}, {{0, 6}}},
        {"directions", Numbered<DirectionTile>, {100, 100}, {{0, 13}}},
        {"fixtures", CSkinManager::FixtureSymbol, {200, 200}, {{0, 6}, {8, 11}, {16, 18}, {24, 32}, {40, 45}}},
        {"buttons", Numbered<ButtonPiece>, {}, {{0, 12}}},
        {"sliders", Numbered<SliderPiece>, {}, {{0, 47}}},
        {"common", Numbered<CommonPicture>, {}, {{0, 29}}}};
    return lists;
}

// The test parameter is the skin's number, loaded before each test.
class SkinTest : public testing::TestWithParam<int> {
protected:
    void SetUp() override { CSkinManager::Load(GetParam()); }
};

TEST_P(SkinTest, EveryPictureThatIsAskedForShowsSomething) {
    for (const List &list : Lists()) {
        for (const Range &range : list.used) {
            for (int n = range.first; n <= range.last; ++n) {
                const QPixmap picture = list.picture(n);
                EXPECT_TRUE(ShowsSomething(picture)) << list.name << " " << n;
                EXPECT_TRUE(list.size.isEmpty() || DrawnSize(picture) == list.size) << list.name << " " << n;
            }
        }
        // Numbers outside a list must give a null pixmap and not a neighbour's picture; the
        // largest number used is 163.
        EXPECT_TRUE(list.picture(-1).isNull()) << list.name;
        EXPECT_TRUE(list.picture(1000).isNull()) << list.name;
    }
}

TEST_P(SkinTest, ChannelIconsLieInTheSkinsFolder) {
    EXPECT_EQ(CSkinManager::ChannelsFolder(), QString(":/Tarvik/Images/Skin%1/Channels/").arg(GetParam()));
    for (const char *name : {"Undef", "Pan", "Reset", "Red", "XY", "RGB", "CMY", "RGBW", "HSV", "Micro", "CW", "CCW",
                             "Rotary", "Index", "Shake"}) {
        EXPECT_TRUE(ShowsSomething(QPixmap(CSkinManager::ChannelsFolder() + name + ".png"))) << name;
    }
}

TEST_P(SkinTest, SharedWidgetsHaveAllTheirColorsAndPictures) {
    // `Count` serves as the end, so a role added before it is tested without a change here.
    for (int role = 0; role < int(Col::Count); ++role) {
        EXPECT_TRUE(GetSkinTheme().Color(Col(role)).isValid()) << role;
    }
    for (int role = 0; role < int(Pic::Count); ++role) {
        EXPECT_TRUE(ShowsSomething(GetSkinTheme().Picture(Pic(role), 0))) << role;
    }
    EXPECT_EQ(DrawnSize(GetSkinTheme().Picture(Pic::Ok, 24)), QSize(24, 24));
}

// The end is left out: skins 1 to 4.
INSTANTIATE_TEST_SUITE_P(Skins, SkinTest, testing::Range(1, 5));

TEST(SkinManagerTest, ColorsAndSizesChangeWithTheSkin) {
    struct Skin {
        int number;
        const char *chosen;
        int margin;
        const char *edit;
    };
    // Skins 2 and 4 share the chosen colour and the edit style; the margin, 8 against 5, tells
    // them apart.
    for (const Skin &skin : {Skin{1, "#e67846", 5, "QLineEdit { background: white }"},
                             Skin{2, "#415aeb", 8, "QLineEdit { background: rgb(35, 35, 35) }"},
                             Skin{3, "#ff0000", 5, "QLineEdit { background: rgb(30, 30, 30) }"},
                             Skin{4, "#415aeb", 5, "QLineEdit { background: rgb(35, 35, 35) }"}}) {
        CSkinManager::Load(skin.number);
        EXPECT_EQ(CSkinManager::Skin(), skin.number);
        EXPECT_EQ(CSkinManager::Color(SkinColor::Current).name(), skin.chosen);
        EXPECT_EQ(CSkinManager::MediumMargin(), skin.margin);
        EXPECT_EQ(CSkinManager::StyleSheet(SkinSheet::LineEditActive), skin.edit);
    }
}

TEST(SkinManagerTest, TextsCanBeReadOnWhatLiesBehindThem) {
    const std::pair<Col, Col> pairs[] = {{Col::Text, Col::Panel},
                                         {Col::TabText, Col::TabNear},
                                         {Col::TabCurrentText, Col::TabCurrentNear},
                                         {Col::UniverseText, Col::UniverseCellTop},
                                         {Col::UniverseText, Col::UniverseCellBottom},
                                         {Col::RulerTicks, Col::RulerLowerTop}};
    for (int skin = 1; skin <= 4; ++skin) {
        CSkinManager::Load(skin);
        for (const auto &[text, ground] : pairs) {
            EXPECT_GE(Contrast(GetSkinTheme().Color(text), GetSkinTheme().Color(ground)), 3)
                << skin << " " << int(text) << " " << int(ground);
        }
        // The application's palette is checked as well, since plain Qt widgets take their colours
        // from it.
        const QPalette palette = QApplication::palette();
        EXPECT_GE(Contrast(palette.color(QPalette::ButtonText), palette.color(QPalette::Button)), 3) << skin;
        EXPECT_GE(Contrast(palette.color(QPalette::Text), palette.color(QPalette::Base)), 3) << skin;
    }
}

TEST(SkinManagerTest, AnUnknownSkinIsTheLightOne) {
    for (const int skin : {0, 5, -3}) {
        // Starting from 4 shows that the unknown number changes the skin to 1 and is not just
        // ignored.
        CSkinManager::Load(4);
        CSkinManager::Load(skin);
        EXPECT_EQ(CSkinManager::Skin(), 1);
    }
}

TEST(SkinManagerTest, WidgetsHearOfANewSkin) {
    // The spy must be connected before the load; one load gives one signal.
    QSignalSpy heard(&GetSkinTheme(), &CTheme::changed);
    CSkinManager::Load(3);
    EXPECT_EQ(heard.count(), 1);
}

/// The strip of level colours has the right ones at both ends.
TEST(SkinManagerTest, PiecesAreCutWhereTheyWereDrawn) {
    for (const int skin : {1, 2}) {
        CSkinManager::Load(skin);
        EXPECT_EQ(CSkinManager::Picture(SliderPiece::LevelWhite).size(), QSize(20, 10));
        // Column 17 is near the right end of the 20, where a shifted cut could show another
        // colour.
        EXPECT_EQ(CSkinManager::Picture(SliderPiece::LevelWhite).toImage().pixelColor(17, 5), QColor(Qt::white));
        // The handle is 46 high in skin 2 and 20 in skin 1, so one set of cuts does not fit both.
        EXPECT_EQ(CSkinManager::Picture(SliderPiece::ValueHandle).height(), skin == 2 ? 46 : 20);
    }
}

}  // namespace
