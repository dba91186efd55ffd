/*
 * Checks how BreakText treats white space in names: line breaks become single spaces, while a run
 * of 400 spaces still splits the text.
 */
#include "common/widgets/text_lines.h"

#include <gtest/gtest.h>

#include <QFont>

TEST(TextLines, ANameThatWasPastedWithLineBreaksTakesNoMoreThanItsLines) {
    EXPECT_EQ(BreakText("First\nsecond\r\nthird ", QFont(), {1000, 1000}), QStringList("First second third"));
    const QStringList twoWords = {"Red", "spots"};
    EXPECT_EQ(BreakText("Red" + QString(400, ' ') + "spots", QFont(), {1000, 1000}), twoWords) << "the user's own way";
}
