/*
 * Checks the colour frames that CColorGenerator computes from a CTrichroEffect for a row of cells.
 * Make builds an effect whose colours are told apart by their red value, Play runs the generator
 * on it, and Show turns each frame into a string with one digit for each cell. Expected sequences
 * can so be written as small drawings, one string after the other in time. Blending and extreme
 * numbers are checked on the generator directly.
 */
#include "tarvik/effects/frames/color_generator.h"

#include <gtest/gtest.h>
#include <QtCore/QByteArray>
#include <QtCore/QList>

#include <limits>

#include "tarvik/effects/kinds/trichro_effect.h"

namespace {

/// Colour number n is (n, 0, 0, 0), written as one character.
QByteArray Show(const CColorFrames &frames, int frame) {
    QByteArray text;
    for (int cell = 0; cell < frames.Cells(); ++cell) {
        // One digit is enough for red values up to 9; Make uses 0 to 7.
        text += char('0' + frames[frame][cell].red);
    }
    return text;
}

// The values are single bits, so options can be joined with |, as in Continuous | ComeBack.
enum Option { None = 0, Reverse = 1, ComeBack = 2, Continuous = 4 };

CTrichroEffect Make(int kind, int number, int size, int step = 1, int options = None) {
    CTrichroEffect effect;
    effect.pattern = kind;
    effect.number = number;
    effect.size = size;
    effect.step = step;
    effect.fadeSize = 1;
    effect.reverse = options & Reverse;
    effect.comeBack = options & ComeBack;
    effect.continuous = options & Continuous;
    // There are eight colours whatever number says, so an effect with up to eight finds a colour
    // for each.
    for (int i = 0; i < 8; ++i) {
        effect.colors.append({quint8(i), 0, 0, 0});
    }
    return effect;
}

QList<QByteArray> Play(const CTrichroEffect &effect, int cells) {
    CColorGenerator generator;
    QList<QByteArray> frames;
    // Generate returns how many frames are valid, and the loop reads no further than that.
    const int count = generator.Generate(effect, cells);
    for (int frame = 0; frame < count; ++frame) {
        frames.append(Show(generator.frames, frame));
    }
    return frames;
}

}  // namespace

TEST(ColorGenerator, EachSequenceRunsAsDrawn) {
    // The drawings can be checked by counting. A rainbow repeats after number times size cells and
    // moves step cells a frame, so 2 colours of size 2 with step 1 need 4 frames. A wave that
    // isn't continuous has to cross the row and leave it: 4 cells plus size 2 make 6 frames, the
    // first one still without the new colour.
    struct Case {
        const char *name;
        CTrichroEffect effect;
        int cells;
        QList<QByteArray> frames;
    } const cases[] = {
        {"rainbow", Make(0, 4, 1, 1, Reverse), 8, {"01230123", "12301230", "23012301", "30123012"}},
        {"rainbow, other way", Make(0, 2, 2, 1), 5, {"10011", "11001", "01100", "00110"}},
        {"rainbow, step too long", Make(0, 2, 1, 5), 3, {"000", "000"}},
        {"wave", Make(1, 2, 2, 1), 4, {"0000", "1000", "1100", "0110", "0011", "0001"}},
        {"wave, next colour", Make(1, 3, 2, 1, Reverse), 3, {"001", "022", "220", "100", "000"}},
        {"wave, round and back", Make(1, 2, 2, 2, Continuous | ComeBack), 4, {"1100", "0011", "0011", "1100"}},
        {"half wave", Make(2, 3, 2), 6, {"001100", "021120", "121121", "021120", "001100"}},
        {"wagons", Make(4, 3, 2), 10, {"1111222211", "0110022001", "0110022001", "1111222211"}},
        {"four colours", Make(5, 4, 1, 1, Continuous), 4, {"0101", "2121", "2323", "0303"}},
        {"four colours, sweeping",
         Make(5, 4, 2, 1, Reverse),
         4,
         {"0011", "0211", "2211", "2213", "2233", "2033", "0033", "0031"}},
        {"interleaved", Make(6, 3, 2), 4, {"1010", "0101", "2020", "0202"}},
        {"halving blocks", Make(7, 4, 1), 8, {"00000000", "00001111", "00112233", "01230123"}},
        {"halving blocks, one cell", Make(7, 4, 1), 1, {"0", "0"}},
        {"centre fade", Make(8, 3, 1), 4, {"1111", "2222", "0000"}},
        {"stack from the start", Make(9, 3, 1, 1, Reverse), 3, {"000", "001", "010", "100", "102", "120", "121"}},
        {"stack from the end", Make(9, 2, 2), 4, {"0000", "1000", "1100", "0110", "0011", "1011", "1111"}},
        {"converging bars", Make(10, 3, 1, 1, Reverse), 4, {"1001", "0110", "2002", "0220"}},
        {"alternating bars", Make(11, 2, 1), 4, {"1000", "0001", "0100", "0010"}},
        {"alternating bars, other way", Make(11, 2, 1, 1, Reverse), 4, {"0010", "0100", "0001", "1000"}},
        {"unknown", Make(12, 2, 1), 4, {}},
        {"no cells", Make(0, 2, 1), 0, {}},
    };
    for (const Case &row : cases) {
        // The whole lists are compared, so a surplus frame fails too. The unknown kind and the
        // empty row must give no frame at all.
        EXPECT_EQ(Play(row.effect, row.cells), row.frames) << row.name;
    }
}

TEST(ColorGenerator, ComingBackPlaysTheFramesBackwards) {
    // Kind 3 can't be in this list: it picks its cells at random, so two plays needn't match.
    for (const int kind : {0, 1, 6, 7, 8, 9, 10, 11}) {
        const QList<QByteArray> forward = Play(Make(kind, 4, 2), 12), both = Play(Make(kind, 4, 2, 1, ComeBack), 12);
        ASSERT_EQ(both.size(), 2 * forward.size()) << kind;
        for (int i = 0; i < forward.size(); ++i) {
            EXPECT_EQ(both[i], forward[i]) << kind;
            // With 4 frames forward there are 8 in all: frame 7 equals frame 0, and frame 3 is
            // shown twice in a row at the turn.
            EXPECT_EQ(both[both.size() - 1 - i], forward[i]) << kind;
        }
    }
}

TEST(ColorGenerator, ColorsBlendOverTheFadeSize) {
    CTrichroEffect effect = Make(0, 2, 4, 1, Reverse);
    effect.hasFade = true;
    effect.colors = {{0, 100, 0, 0}, {200, 100, 0, 40}};
    CColorGenerator generator;
    ASSERT_EQ(generator.Generate(effect, 4), 8);
    // Cell 1 is a quarter of the way through a block of 4: red 200 / 4 = 50, white 40 / 4 = 10,
    // and green is 100 in both colours.
    const Rgbw quarter{50, 100, 0, 10};
    EXPECT_EQ(generator.frames[0][1], quarter);

    CTrichroEffect wave = Make(1, 2, 4);
    wave.hasFade = true;
    wave.fadeSize = 2;
    wave.colors = {{}, {200, 0, 0, 0}};
    generator.Generate(wave, 6);
    // In frame 4 the band of four covers cells 0 to 3. A fade over 2 cells changes red by 200 / 2
    // = 100 from cell to cell, up to 200 and down again.
    const int levels[] = {0, 100, 200, 100, 0, 0};
    for (int cell = 0; cell < 6; ++cell) {
        EXPECT_EQ(generator.frames[4][cell].red, levels[cell]) << cell;
    }
}

TEST(ColorGenerator, RandomLightsAsManyCellsAsAsked) {
    for (const QByteArray &frame : Play(Make(3, 2, 3), 10)) {
        // Which cells light up is open, but the exact count shows that no cell is picked twice.
        // Below, a size of 30 is cut to the 4 cells there are.
        EXPECT_EQ(frame.count('1'), 3);
    }
    EXPECT_EQ(Play(Make(3, 2, 30), 4).first(), "1111");
}

TEST(ColorGenerator, DamagedNumbersGiveAPlainResult) {
    // With these limits a plain product such as number times size would overflow an int. The test
    // asks only that Generate returns and keeps to the frame limit.
    const int least = std::numeric_limits<int>::min(), most = std::numeric_limits<int>::max();
    CColorGenerator generator;
    for (int kind = 0; kind < 12; ++kind) {
        for (const int number : {least, 0, 1, most}) {
            for (const int size : {least, 0, most}) {
                for (const int cells : {1, 2, 5}) {
                    CTrichroEffect effect = Make(kind, number, size, size, ComeBack);
                    effect.hasFade = true;
                    effect.fadeSize = size;
                    // Leaves fewer colours than number may ask for, or none, so the generator
                    // can't use number as the bound of the list.
                    effect.colors.resize(number == 1 ? 0 : 1);
                    EXPECT_LE(generator.Generate(effect, cells), CColorFrames::kMaxFrames);
                }
            }
        }
    }
    // A row that is too long still gives one frame, and HasOverflow tells the caller that the
    // result was cut.
    EXPECT_EQ(generator.Generate(Make(1, 2, 1), 5000), 1);
    EXPECT_TRUE(generator.frames.HasOverflow());
}
