/*
 * Takes passwords through storing and checking: ProtectPassword makes a salted digest, and
 * MatchesPassword compares an entered text with it, or with a stored text that is still plain.
 */
#include "common/base/password.h"

#include <gtest/gtest.h>

TEST(Password, OnlyADigestIsKept) {
    const QString password = "Prüfung|;#1";
    const QString stored = ProtectPassword(password);
    EXPECT_TRUE(IsProtectedPassword(stored));
    EXPECT_FALSE(stored.contains(password) || stored.contains('|') || stored.contains(';'));
    EXPECT_NE(stored, ProtectPassword(password)) << "salted";
    EXPECT_TRUE(MatchesPassword(password, stored));
    EXPECT_FALSE(MatchesPassword("Prufung|;#1", stored));
    // The digest itself must not open what it protects, or reading the settings would be enough.
    EXPECT_FALSE(MatchesPassword(stored, stored));
}

TEST(Password, OneFromAnEarlierVersionStillMatches) {
    EXPECT_FALSE(IsProtectedPassword("1234"));
    EXPECT_TRUE(MatchesPassword("1234", "1234"));
    EXPECT_FALSE(MatchesPassword("", "1234"));
    EXPECT_TRUE(ProtectPassword("").isEmpty());
    EXPECT_TRUE(MatchesPassword("", ""));
}
