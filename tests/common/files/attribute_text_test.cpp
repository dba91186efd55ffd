/*
 * Lists, bytes, flags and packed data are turned into attribute text and back. Reading is lenient:
 * bad parts become zero or are dropped, and no error is raised.
 */
#include "common/files/attribute_text.h"

#include <gtest/gtest.h>

#include "common/files/vn_file.h"

TEST(AttributeText, ReadsListsWithEmptyParts) {
    // A part that is no number counts as 0, so even an empty text gives one 0, while an empty list
    // is written as an empty text.
    const std::pair<const char *, QVector<int>> cases[] = {
        {"", {0}}, {"1||3", {1, 0, 3}}, {"4|-1|12", {4, -1, 12}}, {"|", {0, 0}}, {"x| 7 ", {0, 7}}};
    for (const auto &[text, list] : cases) {
        EXPECT_EQ(TextToIntList(text), list) << text;
    }
    EXPECT_EQ(IntListToText({}), "");
}

TEST(AttributeText, ReadsThreeDigitsForEachByte) {
    // An incomplete group at the end is dropped. Of 300 the low byte remains, 300 - 256 = 44 or
    // 0x2c, and -01 becomes 0xff.
    const std::pair<const char *, QByteArray> cases[] = {{"001255", "\x01\xff"},
                                                         {"0012", "\x01"},
                                                         {"12", ""},
                                                         {"300-01 +7", "\x2c\xff\x07"},
                                                         {"abc065", QByteArray("\0A", 2)}};
    for (const auto &[text, bytes] : cases) {
        EXPECT_EQ(DecimalTextToBytes(text), bytes) << text;
    }
}

TEST(AttributeText, StopsAtTheEndOfTheFlags) {
    // The fifth flag lies beyond the given length of 4 and must keep its 7.
    quint8 flags[5] = {7, 7, 7, 7, 7};
    BitStringToFlags("1x1111111", flags, 4);
    EXPECT_EQ(std::vector<int>(flags, flags + 5), std::vector<int>({1, 0, 1, 1, 7}));
    // A short text changes just the flags it has characters for.
    BitStringToFlags("01", flags, 4);
    EXPECT_EQ(std::vector<int>(flags, flags + 5), std::vector<int>({0, 1, 1, 1, 7}));
    EXPECT_EQ(FlagsToBitString(flags, 5), "01111");
}

TEST(AttributeText, PacksData) {
    EXPECT_EQ(CompressToText(QByteArray()), "00000000");
    const CVNFile file(QStringLiteral("2.0"));
    EXPECT_EQ(file.TextToData("00000000"), QByteArray());
    EXPECT_EQ(file.TextToData("12 not packed"), QByteArray());
    const QByteArray text = CompressToText("abc");
    EXPECT_EQ(text, text.toLower());
    // The line break falls inside the first eight characters and must be skipped.
    EXPECT_EQ(file.TextToData(text.left(7) + "\n " + text.mid(7)), "abc");
}
