/*
 * Checks when CUserLock asks for the password, with a queue of prepared answers in place of a
 * user.
 */
#include "tarvik/shell/frame/user_lock.h"

#include <gtest/gtest.h>

#include <QWidget>

#include "common/windows/shell/unattended.h"
#include "tests/tarvik/shell/box_answers.h"
#include "tests/tarvik/support/show_builder.h"

TEST(UserLock, AsksForEachFeatureUntilThePasswordWasRight) {
    ShowBuilder desk;
    QWidget window;
    CUserLock lock(window);
    CBoxAnswers boxes;
    desk.options.lockFlags.fill(true);
    EXPECT_TRUE(lock.CheckLock(kLockAddButtons)) << "there is no password";

    desk.options.SetLockPassword("open");
    // The first call takes "wrong" and a Cancel for the message about it, the second the other
    // Cancel, the third "open". That makes three questions and one message; the last "open" is for
    // kLockClose.
    boxes.Type("wrong").Cancel().Cancel().Type("open").Type("open");
    EXPECT_FALSE(lock.CheckLock(kLockAddButtons));
    EXPECT_FALSE(lock.CheckLock(kLockAddButtons));
    EXPECT_TRUE(lock.CheckLock(kLockAddButtons));
    EXPECT_EQ(boxes.Said().size(), 4) << "a wrong password is told, a cancelled question isn't";
    EXPECT_TRUE(lock.CheckLock(kLockAddButtons));
    EXPECT_TRUE(lock.IsLocked(kLockMoveButtons));
    EXPECT_TRUE(lock.CheckLock(kLockClose));
    EXPECT_EQ(boxes.Said().size(), 1);

    {
        // Lets the check pass within this block only, and without unlocking the feature: it is
        // locked again afterwards.
        const CUnattended schedule;
        EXPECT_TRUE(lock.CheckLock(kLockPlayTimeLine)) << "nobody is there to answer";
    }
    EXPECT_TRUE(lock.IsLocked(kLockPlayTimeLine));

    // The second flag of the settings is that of the live panel; the third is no lock.
    desk.options.lockFlags = {false, false, true};
    EXPECT_TRUE(lock.CheckLock(kLockLivePanel));
    EXPECT_TRUE(lock.CheckLock(kLockPresets));
    // Numbers without a lock of their own pass without a question.
    EXPECT_TRUE(lock.CheckLock(0));
    EXPECT_TRUE(lock.CheckLock(18));
    EXPECT_TRUE(boxes.Said().isEmpty());
}
