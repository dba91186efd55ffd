#include "common/widgets/text_lines.h"

#include <gtest/gtest.h>

#include <QFont>

TEST(TextLines, ANameThatWasPastedWithLineBreaksTakesNoMoreThanItsLines) {
    EXPECT_EQ(BreakText("First\nsecond\r\nthird ", QFont(), {1000, 1000}), QStringList("First second third"));
}
