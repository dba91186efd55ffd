/*
 * Checks how fixtures are wired and patched into matrices, how selections map to cells, and how an
 * effect step keeps its levels and its image. The wiring cases call WireFixtures directly, while
 * the matrix cases build a project, patch it and read back channels, offsets or pixel order. Cell
 * orders and masks are turned into short strings first, so that a failure prints the whole layout
 * and not one differing number.
 */
#include <gtest/gtest.h>

#include "grelmo/effects/effect_step.h"
#include "grelmo/effects/steps/preset_effect.h"
#include "tests/grelmo/support/test_project.h"

namespace {

using namespace ChannelType;

class Matrices : public testing::Test, public CTestProject {};

QString Order(const std::vector<WiredFixture> &fixtures, bool withStage) {
    QStringList places;
    for (const WiredFixture &fixture : fixtures) {
        places << QString("%1%2%3").arg(fixture.x).arg(fixture.y).arg(withStage ? QString::number(fixture.z) : "");
    }
    return places.join(' ');
}

// The slash is added in the loop header, after a row is done, so the last row ends with one too.
// Any alpha above 0 counts as set.
QString Picture(const QImage &mask) {
    QString rows;
    for (int y = 0; y < mask.height(); ++y, rows += '/') {
        for (int x = 0; x < mask.width(); ++x) {
            rows += qAlpha(mask.pixel(x, y)) ? '#' : '.';
        }
    }
    return rows;
}

}  // namespace

TEST(Wiring, EachWayVisitsTheCellsInItsOrder) {
    // The index is the way itself. Within each group of four the start cell goes 00, 01, 20, 21.
    // Ways 0 to 7 run along rows and 8 to 15 along columns, and the second four of either half
    // turn back at the end of a line.
    const char *orders[kWiringWays] = {
        "00 10 20 01 11 21", "01 11 21 00 10 20", "20 10 00 21 11 01", "21 11 01 20 10 00",
        "00 10 20 21 11 01", "01 11 21 20 10 00", "20 10 00 01 11 21", "21 11 01 00 10 20",
        "00 01 10 11 20 21", "01 00 11 10 21 20", "20 21 10 11 00 01", "21 20 11 10 01 00",
        "00 01 11 10 20 21", "01 00 10 11 21 20", "20 21 11 10 00 01", "21 20 10 11 01 00"};
    Wiring wiring{3, 2};
    for (wiring.xyWay = 0; wiring.xyWay < kWiringWays; ++wiring.xyWay) {
        EXPECT_EQ(Order(WireFixtures(wiring), false), orders[wiring.xyWay]) << wiring.xyWay;
    }

    // Assigning the whole struct also resets xyWay, which the loop left at kWiringWays. Depth now
    // runs fastest, and its snake begins anew with each row: 200 201 is followed by 010 011.
    wiring = {3, 2, 2};
    wiring.zWay = kZSnakeForward;
    EXPECT_EQ(Order(WireFixtures(wiring), true), "000 001 101 100 200 201 010 011 111 110 210 211");
    wiring.zWay = kZBackward;
    EXPECT_EQ(Order(WireFixtures(wiring), true), "001 000 101 100 201 200 011 010 111 110 211 210");
}

TEST(Wiring, NoFixtureCrossesAUniverse) {
    // Channels count on through the universes, 512 to each. Between 8 and 509 there is room for
    // 167 fixtures of 3 channels, so number 166 sits at 8 + 166 * 3 = 506 and 167 moves to 512.
    // With jump set the four stages of a cell stay together: 41 whole groups fit, and number 164
    // already moves on. A width of 0 is laid out like 1.
    const struct {
        int start, first, last, channels, stages;
        bool jump;
        size_t fixture;
        int channel;
    } cases[] = {
        {0, 0, 511, 3, 1, false, 169, 507}, {0, 0, 511, 3, 1, false, 170, 512}, {0, 0, 299, 3, 1, false, 100, 512},
        {0, 10, 511, 3, 1, false, 0, 10},   {510, 0, 511, 3, 1, false, 0, 512}, {0, 4, 511, 4, 1, false, 127, 516},
        {8, 0, 509, 3, 4, true, 164, 512},  {8, 0, 509, 3, 4, false, 166, 506}, {8, 0, 509, 3, 4, false, 167, 512},
        {0, 0, 511, 0, 1, false, 5, 5},
    };
    for (const auto &c : cases) {
        const Wiring wiring{20, 20, c.stages, c.start, c.first, c.last, c.channels, 0, kZForward, c.jump};
        EXPECT_EQ(WireFixtures(wiring).at(c.fixture).channel, c.channel) << &c - cases;
    }
    EXPECT_EQ(WireFixtures({2000, 2000, 2000}).size(), 255u * 170);
}

TEST_F(Matrices, BeamsGetTheirOwnChannelsOrThoseThatTheyShare) {
    // Four beams in a square; each row has a colour, and there is one dimmer for all.
    const std::vector<QPointF> square{{0, 0}, {1, 0}, {0, 1}, {1, 1}};
    const auto rows = MakeProfile(
        {{Dimmer}, {Red, {0, 1}}, {Green, {0, 1}}, {Blue, {0, 1}}, {Red, {2, 3}}, {Green, {2, 3}}, {Blue, {2, 3}}},
        square);
    const CMatrix &shared = AddMatrix({2, 1}, 0, rows);
    EXPECT_EQ(shared.Size(), QSize(4, 2));
    EXPECT_EQ(shared.colorKind, ColorKind::RgbAndDimmer);
    QStringList entries;
    for (const PatchEntry &entry : shared.patch) {
        entries << QString("%1,%2:%3/%4").arg(entry.x).arg(entry.y).arg(entry.blueChannel).arg(entry.dimmerChannel);
    }
    // The profile takes seven channels, so the second fixture starts at 7. Its blue channels are 7
    // + 3 = 10 for the first row and 7 + 6 = 13 for the second, while its four beams share dimmer
    // 7.
    EXPECT_EQ(entries.join(' '), "0,0:3/0 1,0:3/0 0,1:6/0 1,1:6/0 2,0:10/7 3,0:10/7 2,1:13/7 3,1:13/7");
    EXPECT_EQ(shared.GetLastChannel(), 13);
    EXPECT_EQ(FixturesInSelection(project.choices.WholeSelection(), project.Layout()).at(0).size(), 2)
        << "the delay from one to the next counts fixtures";

    // In 3D each beam lies on a matrix of its own.
    project.Clear();
    project.SetModes(true, 0, kZForward);
    const auto lamps = MakeProfile({{Dimmer, {0}}, {Dimmer, {1}}, {Dimmer, {2}}, {Dimmer, {3}}}, square);
    CMatrixLayout &layout = project.Layout();
    // A lamp's four beams fill four stages, so eight stages need two lamps behind each cell. Depth
    // is wired before the next cell, which gives the first cell channel i on stage i.
    for (int i = 0; i < 8; ++i) {
        layout.matrices.Append(std::make_unique<CMatrix>("", PatchKind::Grid, QSize(3, 2), lamps, true));
    }
    Patch3DMatrices(layout, 512);
    for (int i = 0; i < 8; ++i) {
        const CMatrix &stage = *layout.matrices.At(i);
        ASSERT_EQ(stage.patch.size(), 6u);
        EXPECT_EQ(stage.outputKind, OutputKind::Dimmer);
        EXPECT_EQ(stage.patch[0].dimmerChannel, i);
        EXPECT_EQ(stage.patch[0].y, 1);
    }
}

TEST_F(Matrices, SelectionsCountWholeCellsWhateverThePitch) {
    for (const auto &[size, gap] : {std::pair{0.2f, 0.05f}, {0.25f, 0.f}, {0.2f, 0.1f}, {0.07f, 0.f}}) {
        project.Clear();
        project.Layout().cells = {{size, size, size}, {gap, gap, gap}};
        for (int i = 0; i < 40; ++i) {
            AddMatrix({7, 3}, 0);
        }
        const CMatrixSelection &whole = project.choices.WholeSelection();
        ASSERT_EQ(whole.areaSizes, std::vector<QSize>{QSize(280, 3)}) << size << " " << gap;
        for (const CMatrixArea &part : whole.areaLists[0]) {
            EXPECT_EQ(part.offset, QPoint(7 * part.matrix, 0));
        }
        const CMatrixSelection &left = AddSelection({{0, 0, 3, 3}}, 39), &right = AddSelection({{3, 0, 4, 3}}, 39);
        EXPECT_FALSE(left.Overlaps(right));
        EXPECT_TRUE(whole.Overlaps(right) && whole.Covers(right) && !right.Covers(whole));

        // Columns 1 to 2 of row 0 and columns 4 to 6 of rows 1 to 2 have a bounding box that
        // starts at column 1, hence a mask of 6 by 3.
        CMatrixSelection &shape = AddSelection({{1, 0, 2, 1}, {4, 1, 3, 2}}, 13);
        shape.ConvertToShape(project.Layout());
        EXPECT_EQ(Picture(shape.ShapeMask(project.shapes)), "##..../...###/...###/") << size << " " << gap;
    }
}

TEST_F(Matrices, ThePixelTableFollowsTheCableThroughAllParts) {
    AddMatrix({2, 2}, 0);
    CMatrix &second = AddMatrix({2, 2}, 12);
    second.wiringWay = kByColumns + kFromBottom;
    PatchMatrix(second, 12);
    CMatrixSelection selection;
    selection.areaLists = {{{0, 1, 1, 0, 1}, {1, 0, 1, 0, 1}}, {{1, 1, 1, 0, 1}}};
    selection.UpdateGeometry(project.Layout());
    // Area 0 takes column 1 of the first matrix, which becomes column 0, then both columns of the
    // second, whose cable climbs from the bottom: 1,1 comes before 1,0.
    EXPECT_EQ(EffectArea(selection, 0, project.Layout()).PixelTable(),
              (std::vector<QPoint>{{0, 0}, {0, 1}, {1, 1}, {1, 0}, {2, 1}, {2, 0}}));
    EXPECT_EQ(EffectArea(selection, 1, project.Layout()).PixelTable(), (std::vector<QPoint>{{0, 1}, {0, 0}}));
}

TEST(EffectStep, KeepsItsLevelsSortedAndTintsShapes) {
    CEffectStep step;
    // A second value for the same place replaces the first, so 4 wins over 1, while
    // AddMissingLevels leaves the 3 alone. The entries with 255 in front or 512 behind are out of
    // range and dropped.
    step.SetLevel(2, 10, 1);
    step.SetLevel(1, 500, 2);
    step.SetLevel(2, 3, 3);
    step.SetLevel(2, 10, 4);
    step.AddMissingLevels({{2, 3, 0}});
    step.SetLevel(255, 0, 5);
    step.SetLevel(0, 512, 6);
    std::vector<int> levels;
    for (const StepLevel &entry : step.Levels()) {
        levels.push_back(entry.level);
    }
    EXPECT_EQ(levels, (std::vector<int>{2, 3, 4}));

    QImage rightHalf(2, 1, kImageFormat);
    rightHalf.setPixel(0, 0, 0);
    rightHalf.setPixel(1, 0, 0xffffffff);
    step.DrawShape({0, 0, 8, 8}, Qt::blue, {}, {8, 8});
    step.DrawShape({0, 0, 4, 4}, Qt::red, rightHalf, {8, 8});
    EXPECT_EQ(step.image.pixel(1, 3), 0xff0000ff);
    EXPECT_EQ(step.image.pixel(2, 3), 0xffff0000);
    EXPECT_EQ(step.image.pixel(4, 3), 0xff0000ff);
}
