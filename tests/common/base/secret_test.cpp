/*
 * Stores a secret with ProtectSecret and reads it back with RevealSecret. The key lies in a file
 * below XDG_CONFIG_HOME, so pointing that variable at another folder plays another user. A text
 * that can't be revealed comes back as it is.
 */
#include "common/base/secret.h"

#include <gtest/gtest.h>

#include <QFile>
#include <QTemporaryDir>

TEST(Secret, OnlyTheSameUserReadsIt) {
    const QTemporaryDir user, other;
    const QByteArray before = qgetenv("XDG_CONFIG_HOME");
    qputenv("XDG_CONFIG_HOME", QFile::encodeName(user.path()));
    const QString key = "Prüfung|;#1";
    const QString stored = ProtectSecret(key);
    EXPECT_FALSE(stored.isEmpty() || stored.contains("fung") || stored.contains('|') || stored.contains(';'));
    EXPECT_EQ(ProtectSecret(key), stored) << "a file changes only when a secret does";
    EXPECT_EQ(RevealSecret(stored), key);
    // In Qt's flags these bits are the rights of the group and of others.
    EXPECT_EQ(QFile::permissions(user.filePath("Tarvik/secrets.key")) & 0x77, 0) << "for its owner alone";

    QString damaged = stored;
    damaged[damaged.size() - 1] = damaged.endsWith('0') ? '1' : '0';
    EXPECT_EQ(RevealSecret(damaged), damaged);

    // Another user's settings keep the text until its owner comes back.
    qputenv("XDG_CONFIG_HOME", QFile::encodeName(other.path()));
    EXPECT_EQ(RevealSecret(stored), stored);
    EXPECT_FALSE(ProtectSecret("makes a key").isEmpty());
    EXPECT_EQ(RevealSecret(stored), stored);
    // A protected text isn't protected twice, even when this user can't read it.
    EXPECT_EQ(ProtectSecret(stored), stored);

    EXPECT_EQ(RevealSecret("in the clear"), "in the clear");
    EXPECT_EQ(ProtectSecret(""), "");
    // No folder can be made below a device, so there is no key to protect with.
    qputenv("XDG_CONFIG_HOME", "/dev/null");
    EXPECT_EQ(ProtectSecret(key), "") << "never in the clear";
    if (before.isNull()) {
        qunsetenv("XDG_CONFIG_HOME");
    } else {
        qputenv("XDG_CONFIG_HOME", before);
    }
}
