#include "common/windows/shell/splash.h"

#include <gtest/gtest.h>

#include <QGuiApplication>

TEST(SplashTest, OpensWithTheFirstMessageAndClosesOnce) {
    CloseSplash();
    ShowSplashMessage("Loading");
    ASSERT_EQ(QGuiApplication::topLevelWindows().size(), 1);
    ShowSplashMessage("Loading more");
    EXPECT_EQ(QGuiApplication::topLevelWindows().size(), 1);
    CloseSplash();
    CloseSplash();
    EXPECT_TRUE(QGuiApplication::topLevelWindows().isEmpty());
}
