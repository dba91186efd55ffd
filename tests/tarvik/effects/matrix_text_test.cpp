/*
 * Checks the frames that CMatrixGenerator::GenerateText draws for texts that stand still, run
 * sideways, or rise and fall word by word. MakeText builds the effect, and GetFrame turns a frame
 * into a picture of characters; tests of colour read the frames directly. Direction 0 stands
 * still, 1 runs to the left, 2 to the right, 3 upwards and 4 downwards. Texts of size 5 are
 * compared cell by cell, larger ones by counts of lit cells, by rows and by their lack of hue.
 */
#include <gtest/gtest.h>

#include <QtCore/QStringList>

#include "tarvik/effects/frames/matrix_generator.h"
#include "tarvik/effects/kinds/matrix_text_effect.h"

namespace {

CMatrixTextEffect MakeText(const char *text, int size, int direction = 0) {
    CMatrixTextEffect effect;
    effect.text = QString::fromUtf8(text);
    effect.font.setPointSize(size);
    effect.direction = direction;
    return effect;
}

/// "#" where the text is: "#.#/.#."
QString GetFrame(const CMatrixGenerator &generator, int frame, const QSize &cells) {
    QStringList rows;
    for (int y = 0; y < cells.height(); ++y) {
        rows.append(QString());
        for (int x = 0; x < cells.width(); ++x) {
            // Red above 127 counts as text, so a soft edge falls to one side or the other. This
            // works only while the text has a high red and the background a low one.
            rows.back() += generator.frames[frame][y * cells.width() + x].red > 127 ? '#' : '.';
        }
    }
    return rows.join('/');
}

}  // namespace

TEST(MatrixText, AStillTextIsMovedByItsOffsets) {
    CMatrixGenerator generator;
    const QSize cells(8, 6);
    CMatrixTextEffect effect = MakeText("Hi", 5);
    // The text takes six columns and five rows: four columns for the H, a gap and one for the i.
    EXPECT_EQ(generator.GenerateText(effect, cells), 1);
    EXPECT_EQ(GetFrame(generator, 0, cells), "#..#.#../#..#..../####.#../#..#.#../#..#.#../........");
    effect.horizontalOffset = 2;
    // A positive vertical offset lifts the text, so its top row is cut off and two rows are free
    // at the bottom instead of one. The horizontal offset moves it right, where 2 + 6 = 8 columns
    // just fit.
    effect.verticalOffset = 1;
    generator.GenerateText(effect, cells);
    EXPECT_EQ(GetFrame(generator, 0, cells), "..#..#../..####.#/..#..#.#/..#..#.#/......../........");
}

TEST(MatrixText, ATextRunsThroughSideways) {
    CMatrixGenerator generator;
    const QSize cells(20, 10);
    // 40 is twice the width, and the empty text below takes as many frames, so it isn't the length
    // of these short texts that sets the count.
    EXPECT_EQ(generator.GenerateText(MakeText("Hi", 5, 1), cells), 40);
    // Column x of frame f shows column f - 20 + x of the text. Its first column therefore enters
    // at x = 19 in frame 1 and reaches x = 0 in frame 20.
    const QString blank = GetFrame(generator, 0, cells), first = GetFrame(generator, 1, cells),
                  middle = GetFrame(generator, 20, cells);
    EXPECT_FALSE(blank.contains('#'));
    EXPECT_TRUE(first.startsWith("...................#/"));
    EXPECT_TRUE(middle.startsWith("#..#.#..."));
    EXPECT_EQ(generator.GenerateText(MakeText("Hi", 5, 2), cells), 40);
    // Direction 2 plays the same frames from the end, so frame 1 is found at 39 - 1 = 38.
    EXPECT_EQ(GetFrame(generator, 38, cells), first);
    EXPECT_EQ(generator.GenerateText(MakeText("", 5, 1), cells), 40);
    EXPECT_FALSE(GetFrame(generator, 20, cells).contains('#'));
}

TEST(MatrixText, WordsRiseOrFallOneBelowTheOther) {
    CMatrixGenerator generator;
    const QSize cells(1, 4);
    // Three words, the middle one empty, of five pixels each.
    ASSERT_EQ(generator.GenerateText(MakeText("l  i", 5, 3), cells), 15 + 4);
    EXPECT_EQ(GetFrame(generator, 0, cells), "./././.");
    EXPECT_EQ(GetFrame(generator, 2, cells), "././#/#");
    EXPECT_EQ(GetFrame(generator, 8, cells), "#/././.");
    EXPECT_EQ(GetFrame(generator, 15, cells), "./#/#/#");
    ASSERT_EQ(generator.GenerateText(MakeText("l  i", 5, 4), cells), 19);
    // Falling is the rising run played backwards: frame 1 equals the rising frame 18 - 1 = 17,
    // with the last two lines of the i at the top.
    EXPECT_EQ(GetFrame(generator, 1, cells), "#/#/./.");
    EXPECT_EQ(GetFrame(generator, 18, cells), "./././.");
}

TEST(MatrixText, WhiteBelongsToTheNearerColor) {
    CMatrixGenerator generator;
    CMatrixTextEffect effect = MakeText("i", 5);
    effect.textColor = {255, 0, 0, 200};
    generator.GenerateText(effect, {2, 1});
    EXPECT_EQ(generator.frames[0][0], (Rgbw{255, 0, 0, 200}));
    EXPECT_EQ(generator.frames[0][1], Rgbw());
    effect.backColor = {0, 0, 255, 9};
    // With no white in the text, any of the background's 9 that got into the text's cell would
    // show.
    effect.textColor.white = 0;
    effect.horizontalOffset = 1;
    generator.GenerateText(effect, {2, 1});
    EXPECT_EQ(generator.frames[0][0], (Rgbw{0, 0, 255, 9}));
    EXPECT_EQ(generator.frames[0][1], (Rgbw{255, 0, 0, 0}));
}

TEST(MatrixText, LargeTextsTakeTheSystemsFont) {
    CMatrixGenerator generator;
    const QSize cells(40, 30);
    generator.GenerateText(MakeText("I", 20), cells);
    const QString frame = GetFrame(generator, 0, cells);
    EXPECT_GT(frame.count('#'), 20);
    const QStringList rows = frame.split('/');
    EXPECT_FALSE(rows.first().contains('#'));  // in the middle of the height
    EXPECT_TRUE(rows[15].contains('#'));

    for (int cell = 0; cell < cells.width() * cells.height(); ++cell) {
        const Rgbw &color = generator.frames[0][cell];
        ASSERT_TRUE(color.red == color.green && color.green == color.blue) << "white has soft edges, but no hue";
    }

    // Capitals that just fit are shown whole.
    CMatrixTextEffect low = MakeText("HI", 8);
    generator.GenerateText(low, cells);
    const int whole = GetFrame(generator, 0, cells).count('#');
    // The offset is worked out for a height of 8, so it belongs to the matrix of eight rows used
    // next. An equal count of lit cells shows that no part of the letters was cut off.
    low.verticalOffset = CMatrixGenerator::OffsetOfCapitals(low, 8);
    generator.GenerateText(low, {40, 8});
    EXPECT_EQ(GetFrame(generator, 0, {40, 8}).count('#'), whole);

    // Sizes and lengths that no matrix can show.
    const QByteArray endless(100000, 'W');
    // A running text needs frames for its whole length, so this one ends in the overflow frame.
    EXPECT_EQ(generator.GenerateText(MakeText(endless, 6, 1), cells), 1);
    EXPECT_TRUE(generator.frames.HasOverflow());
    // Replacing each pair leaves fifty thousand words of one letter, which makes the text too high
    // instead of too wide.
    EXPECT_EQ(generator.GenerateText(MakeText(QByteArray(endless).replace("WW", "W "), 9, 3), cells), 1);
    EXPECT_EQ(generator.GenerateText(MakeText("W W", 2000000000, 0), cells), 1);
    // A direction beyond the known ones gives one frame, as a still text does.
    EXPECT_EQ(generator.GenerateText(MakeText("W", 5, 99), {1, 1}), 1);
    EXPECT_EQ(generator.GenerateText(MakeText("W", 5), {0, 0}), 0);
}
