/*
 * Checks the frames that CMatrixGenerator::GeneratePattern draws for animated patterns: their
 * number, their order and the colour in each cell. MakeEffect sets up an effect whose colours
 * carry their own index, and ToText writes that index back as one character a cell, so that a
 * picture can be compared as a string. Generate joins these steps for tests that need just the
 * text; the others keep a generator and read its frames directly. The next GeneratePattern call
 * replaces those frames, so they have to be read before it.
 */
#include "tarvik/effects/frames/matrix_generator.h"

#include <gtest/gtest.h>

#include <QtCore/QStringList>
#include <algorithm>

#include "tarvik/effects/kinds/matrix_anim_effect.h"

namespace {

/// A character for each option: r reverse, f fade, c comes back, v vertical.
CMatrixAnimEffect MakeEffect(MatrixPattern pattern, int number, int size, int space = 1, int step = 1,
                             const char *options = "") {
    // The pattern is stored as a plain int, which lets a later test put in a number that is no
    // MatrixPattern at all.
    CMatrixAnimEffect effect;
    effect.pattern = int(pattern);
    effect.number = number;
    effect.size = size;
    effect.space = space;
    effect.step = step;
    // The options are a set: order and repeats make no difference, and the empty default leaves
    // all four switches off.
    const QByteArray set(options);
    effect.reverse = set.contains('r');
    effect.hasFade = set.contains('f');
    effect.comeBack = set.contains('c');
    effect.vertical = set.contains('v');
    // Twenty colours, the red and white of each equal to its index, so a cell that reads 7 shows
    // colour 7. Colour 0 is therefore black and can't be told from an unlit cell.
    for (int i = 0; i < 20; ++i) {
        effect.colors.append({quint8(i), 0, 0, quint8(i)});
    }
    return effect;
}

/// Rows of colour numbers: "012/210".
QString ToText(const Rgbw *frame, const QSize &cells) {
    // Base 36 keeps two-digit colours to one character, 10 becoming a and 19 becoming j, so a
    // character's position in its row is the cell's column.
    QStringList rows;
    for (int y = 0; y < cells.height(); ++y) {
        rows.append(QString());
        for (int x = 0; x < cells.width(); ++x) {
            rows.back() += QString::number(frame[y * cells.width() + x].red, 36);
        }
    }
    return rows.join('/');
}

// Uses a new generator for each call, so nothing from an earlier pattern can reach the texts. A
// returned count that differs from the frames held is reported, but the loop still goes by the
// returned one.
QStringList Generate(const CMatrixAnimEffect &effect, const QSize &cells) {
    CMatrixGenerator generator;
    QStringList frames;
    const int count = generator.GeneratePattern(effect, cells);
    EXPECT_EQ(count, generator.frames.Count());
    for (int i = 0; i < count; ++i) {
        frames.append(ToText(generator.frames[i], cells));
    }
    return frames;
}

using P = MatrixPattern;

}  // namespace

TEST(MatrixGenerator, EveryPatternDrawsItsFrames) {
    // Stack1 with three colours, size 2 and reverse on four cells shows how to read a row. After
    // the empty frame 0, a bar of colour 1 takes four steps, 0001, 0011, 0110, 1100. The bar of
    // colour 2 then takes two, 1102 and 1122, as only two cells are left. That makes 1 + 4 + 2 = 7
    // frames.
    const struct {
        CMatrixAnimEffect effect;
        QSize cells;
        // The full number of frames, while the list below it holds only chosen ones by index.
        // Checkerboard takes number times size, 4 * 1 = 4 and 4 * 2 = 8. Curtain on four cells
        // takes 1 + 4 = 5 with step 1, but 1 + 4 / 2 = 3 with step 2.
        int count;
        std::vector<std::pair<int, const char *>> frames;
    } cases[] = {
        {MakeEffect(P::Circles, 3, 1, 1, 1, "r"), {4, 4}, 3, {{0, "2112/1001/1001/2112"}, {1, "0220/2112/2112/0220"}}},
        {MakeEffect(P::Circles, 3, 1), {3, 3}, 3, {{2, "211/100/100"}}},
        {MakeEffect(P::Circles, 2, 1, 1, 3), {2, 2}, 2, {{0, "00/00"}, {1, "00/00"}}},
        {MakeEffect(P::Rhombus, 2, 1), {5, 4}, 2, {{0, "01110/10001/10001/01110"}, {1, "10001/01110/01110/10001"}}},
        {MakeEffect(P::Headlight, 3, 1, 1, 1, "v"),
         {4, 4},
         40,
         {{0, "0110/0000/0000/0220"}, {10, "0000/2001/2001/0000"}}},
        {MakeEffect(P::Headlight, 2, 1), {4, 4}, 20, {{0, "0110/0000/0000/0110"}, {10, "0000/1001/1001/0000"}}},
        {MakeEffect(P::Headlight, 1, 1), {2, 2}, 20, {{7, "00/00"}}},
        {MakeEffect(P::BorderLines, 3, 2, 1, 1, "r"),
         {6, 6},
         9,
         {{1, "000000/000000/000000/000000/000000/000000"},
          {2, "222222/100001/100001/100001/100001/222222"},
          {8, "001100/001100/222222/222222/001100/001100"}}},
        {MakeEffect(P::Rainbow, 3, 1, 1, 1, "r"), {4, 2}, 3, {{0, "0120/1201"}, {1, "1201/2012"}}},
        {MakeEffect(P::Rainbow, 3, 1, 1, 1, "rv"), {4, 2}, 3, {{0, "0210/1021"}}},
        {MakeEffect(P::Wave, 2, 2, 1, 1, "r"), {4, 1}, 4, {{0, "0011"}, {1, "0110"}}},
        {MakeEffect(P::Wave, 2, 2, 1, 1, "v"), {2, 3}, 4, {{3, "00/00/11"}, {2, "00/11/11"}}},
        {MakeEffect(P::Lines, 3, 1, 1, 1, "r"), {4, 2}, 4, {{0, "1020/1020"}, {1, "0201/0201"}}},
        {MakeEffect(P::Grid, 2, 2, 2, 1, "r"), {4, 4}, 4, {{0, "0000/0000/0011/0011"}, {1, "0000/0110/0110/0000"}}},
        {MakeEffect(P::Grid, 2, 2, 2, 1, "rc"), {4, 1}, 10, {}},
        {MakeEffect(P::Checkerboard, 4, 1, 1, 1, "rf"),
         {2, 2},
         4,
         {{0, "01/10"}, {1, "21/12"}, {2, "23/32"}, {3, "03/30"}}},
        {MakeEffect(P::Checkerboard, 4, 2, 1, 1, "r"),
         {4, 1},
         8,
         {{0, "0011"}, {1, "0211"}, {2, "2211"}, {3, "2213"}, {4, "2233"}, {5, "2033"}, {6, "0033"}, {7, "0031"}}},
        {MakeEffect(P::Stack1, 3, 2, 1, 1, "r"),
         {4, 1},
         7,
         {{0, "0000"}, {1, "0001"}, {2, "0011"}, {3, "0110"}, {4, "1100"}, {5, "1102"}, {6, "1122"}}},
        {MakeEffect(P::Stack1, 3, 2, 1, 1, "v"), {1, 4}, 7, {{1, "1/0/0/0"}, {4, "0/0/1/1"}, {6, "2/2/1/1"}}},
        {MakeEffect(P::Stack1, 3, 2), {6, 1}, 13, {}},
        {MakeEffect(P::Stack2, 3, 1),
         {4, 2},
         13,
         {{0, "0000/0000"}, {1, "1000/0000"}, {6, "0011/1100"}, {8, "0000/1111"}, {9, "2000/1111"}, {12, "2222/1111"}}},
        {MakeEffect(P::Stack2, 3, 1, 1, 1, "r"), {4, 2}, 13, {{1, "0000/0001"}, {12, "1111/2222"}}},
        {MakeEffect(P::Stack2, 3, 1, 2, 1, "v"), {3, 4}, 13, {{2, "110/110/000/000"}, {8, "001/001/001/001"}}},
        {MakeEffect(P::Curtain, 3, 1), {4, 1}, 5, {{0, "0000"}, {1, "1000"}, {2, "1200"}, {3, "1210"}, {4, "1212"}}},
        {MakeEffect(P::Curtain, 3, 1, 1, 2), {4, 1}, 3, {{1, "1210"}, {2, "1212"}}},
        {MakeEffect(P::Curtain, 3, 1, 2, 1, "rv"), {3, 2}, 5, {{1, "000/110"}, {2, "220/110"}, {3, "220/111"}}},
        {MakeEffect(P::Divisions, 2, 1),
         {4, 4},
         3,
         {{0, "0000/0000/0000/0000"}, {1, "0011/0011/1100/1100"}, {2, "0101/1010/0101/1010"}}},
        {MakeEffect(P::Divisions, 2, 1), {5, 1}, 4, {{1, "00011"}, {2, "00110"}}},
        {MakeEffect(P::Ellipse, 12, 1), {4, 4}, 32, {}},
    };
    for (const auto &row : cases) {
        const QStringList frames = Generate(row.effect, row.cells);
        const std::string name = "pattern " + std::to_string(row.effect.pattern);
        // A wrong count ends the test here, before the indices below could reach past the list.
        ASSERT_EQ(frames.size(), row.count) << name;
        // A row without pictures checks the count alone.
        for (const auto &[index, expected] : row.frames) {
            EXPECT_EQ(frames[index], QString::fromLatin1(expected)) << name << ", frame " << index;
        }
    }
}

TEST(MatrixGenerator, FadesMixNeighbouringColors) {
    // The number of reds is the width of a matrix one row high. The colours are black and a red of
    // 100, so a value reads as the percentage of the second colour. Rainbow with size 4 climbs by
    // 100 / 4 = 25 a cell and falls the same way, since the last colour runs on into the first.
    const struct {
        P pattern;
        // For Wave, a fade size of 1 puts one cell of 50 between the colours and 0 gives a hard
        // change. Where each colour is only one cell wide, a fade size of 1 leaves both pure.
        int size, fadeSize;
        std::vector<int> reds;
    } cases[] = {
        {P::Rainbow, 4, 1, {0, 25, 50, 75, 100, 75, 50, 25}}, {P::Wave, 4, 1, {0, 0, 0, 50, 100, 100, 100, 50}},
        {P::Wave, 4, 0, {0, 0, 0, 0, 100, 100, 100, 100}},    {P::Wave, 1, 1, {0, 100, 0, 100, 0, 100, 0, 100}},
        {P::Lines, 4, 2, {0, 50, 100, 50, 0, 0, 50, 100}},    {P::Lines, 4, 1, {100, 100, 100, 100, 0, 100, 100, 100}},
        {P::Lines, 4, 0, {100, 100, 100, 100, 0, 100}},
    };
    for (const auto &row : cases) {
        CMatrixAnimEffect effect = MakeEffect(row.pattern, 2, row.size, 1, 1, "rf");
        // MakeEffect takes no fade size, and its neighbouring colours differ by just 1, too little
        // to show a mixture, so both are replaced before generating.
        effect.fadeSize = row.fadeSize;
        effect.colors = {{0, 0, 0, 0}, {100, 0, 0, 0}};
        CMatrixGenerator generator;
        ASSERT_GT(generator.GeneratePattern(effect, {int(row.reds.size()), 1}), 0);
        std::vector<int> reds;
        for (int cell = 0; cell < generator.frames.Cells(); ++cell) {
            reds.push_back(generator.frames[0][cell].red);
        }
        EXPECT_EQ(reds, row.reds) << int(row.pattern) << " " << row.size << " " << row.fadeSize;
    }
}

TEST(MatrixGenerator, PatternsRunBackwardsAndComeBack) {
    const QSize cells(7, 5);
    // Patterns in `random` are skipped, since the test compares the frames of separate runs. Those
    // in `mirrored` take reverse as a change of side, not of order: Stack1 brings its bars in from
    // the other end instead of playing its frames back to front.
    const std::vector<P> random{P::Fountain, P::Bubbles, P::Tubes}, mirrored{P::Stack1, P::Stack2, P::Curtain};
    const auto isOneOf = [](const std::vector<P> &patterns, P pattern) {
        return std::find(patterns.begin(), patterns.end(), pattern) != patterns.end();
    };
    for (int i = 0; i < kMatrixPatterns; ++i) {
        const P pattern = P(i);
        if (isOneOf(random, pattern)) {
            continue;
        }
        const QStringList frames = Generate(MakeEffect(pattern, 4, 2), cells);
        QStringList backwards = Generate(MakeEffect(pattern, 4, 2, 1, 1, "r"), cells);
        // For the other patterns reverse must give the same frames in opposite order, so the list
        // is turned back before comparing. Divisions stays unturned and has to match as it is,
        // because reverse makes no difference to it.
        if (pattern != P::Divisions && !isOneOf(mirrored, pattern)) {
            std::reverse(backwards.begin(), backwards.end());
        }
        // Compares two truth values: mirrored patterns must differ, and the rest must be equal.
        EXPECT_EQ(frames == backwards, !isOneOf(mirrored, pattern)) << i;

        const QStringList both = Generate(MakeEffect(pattern, 4, 2, 1, 1, "c"), cells);
        // Checkerboard takes no notice of comeBack, so the checks for a doubled run don't apply to
        // it.
        if (pattern == P::Checkerboard) {
            EXPECT_EQ(both, frames);
            continue;
        }
        // There and back makes twice the frames, and Grid adds two more: its 4 frames in the table
        // above become 2 * 4 + 2 = 10.
        EXPECT_EQ(both.size(), 2 * frames.size() + (pattern == P::Grid ? 2 : 0)) << i;
        // A list that reads the same from both ends has a second half that is the first one played
        // backwards.
        QStringList turned = both;
        std::reverse(turned.begin(), turned.end());
        EXPECT_EQ(both, turned) << i;
    }
}

TEST(MatrixGenerator, DropsEnterAtAnEdgeAndCrossTheMatrix) {
    // Cells are numbered row by row in a matrix five wide, so a difference of 5 is one row and of
    // 1 one column. Option vr goes from 15 to 10, which is upwards from the bottom row.
    const struct {
        const char *options;
        int first, next;  // cells along the way of a drop
    } cases[] = {{"v", 0, 5}, {"vr", 15, 10}, {"", 0, 1}, {"r", 4, 3}};
    for (const auto &row : cases) {
        // Four rows of five: with fewer drops than cells at the edge, some are lit and others not.
        CMatrixGenerator generator;
        // The way is the number of cells a drop crosses, so the tests for 4 further down mean
        // vertical. The frames expected are 2 + 6 * 4 = 26 or 2 + 6 * 5 = 32.
        const int way = QByteArray(row.options).contains('v') ? 4 : 5;
        ASSERT_EQ(generator.GeneratePattern(MakeEffect(P::Fountain, 2, 2, 1, 1, row.options), {5, 4}), 2 + 6 * way);
        const CColorFrames &frames = generator.frames;
        // `edge` is how many lanes begin at the entering edge and `side` how far apart their first
        // cells are. With option v they begin at 0, 1, 2, 3 and 4, with no option at 0, 5, 10 and
        // 15.
        const int side = way == 4 ? 1 : 5, edge = way == 4 ? 5 : 4;
        const int step = row.next - row.first;
        int drops = 0;
        for (int i = 0; i < edge; ++i) {
            const int start = row.first + i * side;
            // With two colours a lit cell can only be colour 1, so the sum of the reds is the
            // number of lit lanes.
            drops += frames[0][start].red;
            // Each cell must show what the cell before it showed one frame earlier. In the first
            // lane of vr, cell 10 of frame 1 is compared with cell 15 of frame 0. Both counters
            // start at 1, because the first frame and the first cell have nothing before them.
            for (int frame = 1; frame < frames.Count(); ++frame) {
                for (int passed = 1; passed < way; ++passed) {
                    ASSERT_EQ(frames[frame][start + passed * step], frames[frame - 1][start + (passed - 1) * step]);
                }
            }
        }
        EXPECT_EQ(drops, 1) << row.options;
        // Nineteen of twenty cells are black, so the drop counted at the edge is the only light in
        // the first frame.
        EXPECT_EQ(std::count(frames[0], frames[0] + 20, Rgbw()), 19) << row.options;
        if (way == 4) {
            EXPECT_EQ(ToText(frames[frames.Count() - 1], {5, 4}), "00000/00000/00000/00000");
        }
    }
}

TEST(MatrixGenerator, BubblesAndTubesUseTheirColors) {
    CMatrixGenerator generator;
    // Whole-number division makes this 10 + 62 + 10 = 82 frames.
    EXPECT_EQ(generator.GeneratePattern(MakeEffect(P::Bubbles, 5, 2, 1, 1, "vr"), {10, 10}), 10 + 250 / 4 + 10);
    int lit = 0;
    for (int frame = 0; frame < generator.frames.Count(); ++frame) {
        for (int cell = 0; cell < 100; ++cell) {
            // Number 5 gives the indices 0 to 4; a higher red would be a colour beyond the
            // effect's number.
            EXPECT_LE(generator.frames[frame][cell].red, 4);
            lit += generator.frames[frame][cell].red > 0;
        }
    }
    EXPECT_GT(lit, 100);
    EXPECT_EQ(std::count(generator.frames[0], generator.frames[0] + 100, Rgbw()), 100);  // they come from outside

    EXPECT_EQ(generator.GeneratePattern(MakeEffect(P::Tubes, 3, 2, 1, 1, "v"), {10, 3}), 40);
    for (int frame = 0; frame < 40; ++frame) {
        const QStringList rows = ToText(generator.frames[frame], {10, 3}).split('/');
        // With the vertical option a tube fills its columns from top to bottom, so the outer rows
        // must be alike.
        EXPECT_EQ(rows[0], rows[2]);
        // Colour 0 is the background, so the other characters are lit columns. A row of 0011200000
        // would give 10 - 7 = 3.
        const int bars = 10 - rows[0].count('0');
        EXPECT_TRUE(bars >= 1 && bars <= 6) << bars;
        EXPECT_TRUE(rows[0].contains('2'));  // the second bar covers the first one
    }
}

TEST(MatrixGenerator, TooManyFramesAreOneBlackOne) {
    CMatrixGenerator generator;
    const QSize cells(2, 1);
    // 20 * 150 = 3000 frames still fit, while coming back would need 6000. That leaves a single
    // black frame and raises the overflow flag, so a count of 1 alone doesn't say that the pattern
    // was drawn.
    EXPECT_EQ(generator.GeneratePattern(MakeEffect(P::Circles, 20, 150), cells), 3000);
    EXPECT_EQ(generator.GeneratePattern(MakeEffect(P::Circles, 20, 150, 1, 1, "c"), cells), 1);
    EXPECT_TRUE(generator.frames.HasOverflow());
    EXPECT_EQ(ToText(generator.frames[0], cells), "00");
    CMatrixAnimEffect unknown = MakeEffect(P::Divisions, 2, 2);
    // Patterns run from 0 to kMatrixPatterns - 1, so this is the first number beyond them. The
    // call returns 0 although one frame is held, so the returned value has to be asked, not
    // Count().
    unknown.pattern = kMatrixPatterns;
    EXPECT_EQ(generator.GeneratePattern(unknown, cells), 0);
    EXPECT_EQ(generator.frames.Count(), 1);
    // A normal pattern on the same generator clears the overflow flag again.
    EXPECT_EQ(generator.GeneratePattern(MakeEffect(P::Circles, 2, 2), cells), 4);
    EXPECT_FALSE(generator.frames.HasOverflow());
}

TEST(MatrixGenerator, AnyNumbersGiveFrames) {
    // Fits a 32-bit int, which ends at 2147483647, but the sum of two such values doesn't.
    // Settings added or multiplied as plain ints would overflow.
    constexpr int kBig = 2000000000;
    CMatrixGenerator generator;
    for (int pattern = 0; pattern < kMatrixPatterns; ++pattern) {
        for (const QSize &cells : {QSize(1, 1), QSize(1, 6), QSize(7, 1), QSize(3, 2)}) {
            for (const int number : {-kBig, 0, 1, 20}) {
                for (const int size : {0, 1, 5, kBig}) {
                    for (const int step : {-1, 1, 10, kBig}) {
                        for (const char *options : {"", "fvcr"}) {
                            // `size` serves as the space as well, so both are extreme at once.
                            CMatrixAnimEffect effect = MakeEffect(P(pattern), number, size, size, step, options);
                            // Gives fade sizes of -1, 0, 4 and kBig - 1, so a negative one is
                            // among them.
                            effect.fadeSize = size - 1;
                            // Runs with number 1 have no colours at all, so drawing can't count on
                            // finding one in the list.
                            if (number == 1) {
                                effect.colors.clear();
                            }
                            const int count = generator.GeneratePattern(effect, cells);
                            ASSERT_TRUE(count > 0 && count <= CColorFrames::kMaxFrames) << pattern;
                        }
                    }
                }
            }
        }
    }
    // A matrix without columns has no cell to draw and gives 0 frames, while the 1 by 1 matrix
    // above must still give at least one.
    EXPECT_EQ(generator.GeneratePattern(MakeEffect(P::Circles, 2, 2), {0, 5}), 0);
}
