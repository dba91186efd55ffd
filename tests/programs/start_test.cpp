#include <gtest/gtest.h>

#include "tests/harness/program.h"

/// Every program of the suite comes up with a window on a fresh machine, and closes in order.
class Programs : public testing::TestWithParam<const char *> {};

TEST_P(Programs, StartAndCloseInOrder) {
    CProgramUnderTest program(GetParam());
    for (int start = 0; start < 2; ++start) {
        program.Start();
        ASSERT_NE(program.WaitForWindow(), 0u) << program.Output().toStdString();
        EXPECT_EQ(program.StartAgain({}), 0) << "two would disturb each other";
        EXPECT_EQ(program.Close(), 0);
    }
    program.Start();
    ASSERT_NE(program.WaitForWindow(), 0u) << program.Output().toStdString();
    EXPECT_EQ(program.Terminate(), 0);
}

INSTANTIATE_TEST_SUITE_P(All, Programs, testing::Values(SUITE_PROGRAMS),
                         [](const auto &info) { return std::string(info.param); });
