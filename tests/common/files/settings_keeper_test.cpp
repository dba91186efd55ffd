/*
 * A keeper calls the given function again and again, and that function hands over path and
 * content. Keep writes the file when the content differs from what it wrote last.
 */
#include "common/files/settings_keeper.h"

#include <gtest/gtest.h>

#include <QFile>
#include <QTemporaryDir>
#include <QTest>

namespace {

QByteArray ContentOf(const QString &path) {
    QFile file(path);
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

}  // namespace

TEST(SettingsKeeper, WhatWasSetIsOnTheDiskSoonAndWrittenOnce) {
    const QTemporaryDir folder;
    const QString path = folder.filePath("settings.ini");
    QByteArray settings = "volume=1\n";
    CSettingsKeeper keeper;
    // The settings are captured by reference, so a later assignment is noticed without another
    // call.
    keeper.Start([&] { keeper.Keep(path, settings); });
    ASSERT_TRUE(QTest::qWaitFor([&] { return ContentOf(path) == settings; }));
    settings = "volume=2\n";
    ASSERT_TRUE(QTest::qWaitFor([&] { return ContentOf(path) == settings; }));

    // Settings that stay as they are cost no more than a look.
    ASSERT_TRUE(QFile::remove(path));
    keeper.Keep(path, settings);
    keeper.Stop();
    EXPECT_FALSE(QFile::exists(path));
}
