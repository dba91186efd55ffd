/*
 * Starts each program of SUITE_PROGRAMS, checks that a further start beside it returns 0 and that
 * closing and terminating both end with 0, then watches the X screen saver beside two programs.
 * The list comes in at the end as the parameter of Programs, while Awake names its two itself.
 */
#include <gtest/gtest.h>
#include <xcb/screensaver.h>

#include <cstdlib>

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

TEST(Awake, TheScreenIsAsLongAsDeskOrMapperRun) {
    for (const char *product : {"Tarvik", "Grelmo"}) {
        CProgramUnderTest program(product);
        program.Start();
        ASSERT_NE(program.WaitForWindow(), 0u) << program.Output().toStdString();
        const std::unique_ptr<xcb_connection_t, decltype(&xcb_disconnect)> screen(
            xcb_connect(program.Display().Name(), nullptr), &xcb_disconnect);
        const auto isAsleep = [&screen] {
            const auto root = xcb_setup_roots_iterator(xcb_get_setup(screen.get())).data->root;
            const std::unique_ptr<xcb_screensaver_query_info_reply_t, decltype(&std::free)> reply(
                xcb_screensaver_query_info_reply(screen.get(), xcb_screensaver_query_info(screen.get(), root), nullptr),
                &std::free);
            return reply && reply->state == XCB_SCREENSAVER_STATE_ON;
        };
        // The timeout is one second, so three seconds awake show that the program holds the saver
        // off. The request may lie in the queue until the first query in isAsleep waits for its
        // reply.
        xcb_set_screen_saver(screen.get(), 1, 0, XCB_BLANKING_DEFAULT, XCB_EXPOSURES_DEFAULT);
        EXPECT_FALSE(QTest::qWaitFor(isAsleep, 3000)) << product;
        // A killed program can't give anything back, so the saver must return without its help.
        program.Kill();
        EXPECT_TRUE(QTest::qWaitFor(isAsleep, 20000)) << product;
    }
}

INSTANTIATE_TEST_SUITE_P(All, Programs, testing::Values(SUITE_PROGRAMS),
                         [](const auto &info) { return std::string(info.param); });
