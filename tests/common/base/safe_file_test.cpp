/*
 * Checks that ReplaceFile puts the new content in place whole or keeps the old file, and that
 * Unpack and UnpackStart read what qCompress packs. An fsync defined here comes before the
 * system's: it counts the syncs of files and folders and, while isDiskSlow is set, delays them and
 * reports them on stderr. The tests of syncing wait for those counts or that output, since a sync
 * may come after ReplaceFile has returned.
 */
#include "common/base/safe_file.h"

#include <gtest/gtest.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <QDir>
#include <QFile>
#include <QTemporaryDir>
#include <QTest>
#include <atomic>

#include "tests/common/support/full_disk.h"

namespace {

QByteArray Content(const QString &path) {
    QFile file(path);
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray("missing");
}

std::atomic<int> syncedFiles{0}, syncedFolders{0};
std::atomic<bool> isDiskSlow{false};

}  // namespace

/// Stands before that of the system.
extern "C" int fsync(int file) {
    struct stat place = {};
    fstat(file, &place);
    ++(S_ISDIR(place.st_mode) ? syncedFolders : syncedFiles);
    if (isDiskSlow) {
        QTest::qSleep(300);
        fputs(S_ISDIR(place.st_mode) ? "folder synced" : "file synced, ", stderr);
    }
    // Goes to the kernel directly, as a call of fsync would end up in this function again.
    return int(syscall(SYS_fsync, file));
}

TEST(ReplaceFile, TakesThePlaceOfALongerFile) {
    const QTemporaryDir folder;
    const QString path = folder.filePath(QStringLiteral("show.ol3"));
    // The first content is longer so that a rest of it would show: written over it, "short" would
    // give "shortg first content".
    ASSERT_TRUE(ReplaceFile(path, "a long first content"));
    ASSERT_TRUE(ReplaceFile(path, "short"));
    EXPECT_EQ(Content(path), "short");
}

TEST(ReplaceFile, TheNewNameReachesTheDiskToo) {
    const QTemporaryDir folder;
    ASSERT_TRUE(ReplaceFile(folder.filePath(QStringLiteral("show.ol3")), "new"));
    EXPECT_TRUE(QTest::qWaitFor([] { return syncedFiles > 1 && syncedFolders > 0; }));
}

/// The user may pull the stick as soon as the program has gone.
TEST(ReplaceFile, AProgramThatHasSavedEndsWhenItsDiskIsSynced) {
    // Starts the program anew for the child, so that it has its own threads and its slow disk
    // doesn't reach the other tests.
    testing::FLAGS_gtest_death_test_style = "threadsafe";
    const QTemporaryDir folder;
    const auto saveAndEnd = [&folder] {
        isDiskSlow = true;
        exit(ReplaceFile(folder.filePath(QStringLiteral("show.ol3")), "new") ? 0 : 1);
    };
    // The pattern is sought in the child's stderr. With 300 ms for each sync, a program that
    // didn't wait at its end would be gone before "folder synced" is written.
    EXPECT_EXIT(saveAndEnd(), testing::ExitedWithCode(0), "file synced, file synced, folder synced");
}

TEST(ReplaceFile, KeepsTheOldFileWhenTheDiskIsFull) {
    const QTemporaryDir folder;
    const QString path = folder.filePath(QStringLiteral("show.ol3"));
    ASSERT_TRUE(ReplaceFile(path, "old"));
    for (const int size : {1300, 100'000}) {  // the small one is still in the buffer when it seems written
        QString error;
        {
            const CFullDisk disk(1000);
            EXPECT_FALSE(ReplaceFile(path, QByteArray(size, 'x'), &error)) << size;
        }
        // This is the system's text for EFBIG, so the caller is told the real cause.
        EXPECT_TRUE(error.endsWith("File too large")) << error.toStdString();
        EXPECT_EQ(Content(path), "old");
    }
    EXPECT_EQ(QDir(folder.path()).entryList(QDir::Files), QStringList("show.ol3")) << "nothing is left behind";
}

TEST(ReplaceFile, KeepsTheOldFileWhenTheWriterGivesUp) {
    const QTemporaryDir folder;
    const QString path = folder.filePath(QStringLiteral("show.ol3"));
    ASSERT_TRUE(ReplaceFile(path, "old"));
    // The write itself succeeds; the false returned by the writer must be enough to drop the new
    // content.
    const auto giveUp = [](QIODevice &file) {
        file.write("half of it");
        return false;
    };
    QString error;
    EXPECT_FALSE(ReplaceFile(path, giveUp, &error));
    EXPECT_FALSE(error.isEmpty());
    EXPECT_EQ(Content(path), "old");
    EXPECT_FALSE(ReplaceFile(folder.filePath(QStringLiteral("no/such/folder")), "x"));
}

TEST(Unpack, ReadsWhatQtPacks) {
    for (const int size : {0, 1, 5000, 3'000'000}) {
        const QByteArray data(size, 'x');
        EXPECT_EQ(Unpack(qCompress(data), size), data);
        // Data shorter than 4000 bytes comes back whole, while 5000 bytes are cut to their first
        // 4000.
        EXPECT_EQ(UnpackStart(qCompress(data), 4000), data.left(4000));
    }
}

TEST(Unpack, RefusesWhatIsTooLargeOrDamaged) {
    const QByteArray packed = qCompress(QByteArray(100'000, 'x'));
    EXPECT_FALSE(Unpack(packed, 99'999));
    EXPECT_FALSE(Unpack(packed.left(packed.size() / 2), 1'000'000));
    // Shorter than the four bytes of length that qCompress puts before its data.
    EXPECT_FALSE(Unpack("abc", 100));
    EXPECT_FALSE(Unpack("no packed data at all", 100));

    // Those four bytes claim 4,294,967,295 bytes here and none below. Unpack must go by the data
    // and the limit, neither reserving nor refusing memory on the word of the length.
    QByteArray falseLength = packed;
    falseLength.replace(0, 4, "\xff\xff\xff\xff");
    EXPECT_EQ(Unpack(falseLength, 100'000), QByteArray(100'000, 'x')) << "the stored length is only a hint";
    falseLength.replace(0, 4, QByteArray(4, 0));
    EXPECT_EQ(Unpack(falseLength, 100'000), QByteArray(100'000, 'x'));
}
