/*
 * FindMediaFile looks for a file whose stored path comes from another computer. A path that exists
 * is taken as it is. Otherwise the end of the path and the file name are tried in the show's
 * folder and in the folders below the current directory. The test therefore changes that
 * directory, and an empty result means that nothing was found.
 */
#include "common/files/media_folder.h"

#include <gtest/gtest.h>

#include <QDir>
#include <QTemporaryDir>

TEST(MediaFolder, HoldsWhatAnotherComputerHadElsewhere) {
    const QTemporaryDir folder;
    const QString before = QDir::currentPath();
    ASSERT_TRUE(QDir::setCurrent(folder.path()) && QDir().mkdir("Media"));
    ASSERT_TRUE(QDir().mkpath("show/Media") && QDir().mkdir("System"));
    for (const char *name : {"Media/a.b.gif", "Media/a.gif", "Media/here.gif", "here.gif", "show/mine.gif",
                             "show/Media/a.gif", "System/ours.gif"}) {
        // Opening for writing creates the empty file.
        ASSERT_TRUE(QFile(name).open(QIODevice::WriteOnly));
    }
    const QString media = QDir::currentPath() + "/Media/";
    // The file here.gif exists twice, and the stored path wins over Media. For a.c.gif the name is
    // shortened to a.gif, whereas a.b.gif is found in full.
    const std::pair<QString, QString> cases[] = {
        {"here.gif", "here.gif"},
        {"/gone/a.b.gif", media + "a.b.gif"},
        {"/gone/a.c.gif", media + "a.gif"},
        {"C:\\Shows\\a.gif", media + "a.gif"},
        {"/gone/b.gif", ""},
        {"/gone/", ""},
        {"C:\\Desk\\System\\ours.gif", "System/ours.gif"},
        {"", ""},
    };
    for (const auto &[stored, found] : cases) {
        EXPECT_EQ(FindMediaFile(stored), found) << qPrintable(stored);
    }
    const QString show = QDir::currentPath() + "/show";
    EXPECT_EQ(FindMediaFile("/gone/mine.gif", show), show + "/mine.gif");
    EXPECT_EQ(FindMediaFile("/gone/a.gif", show), show + "/Media/a.gif") << "the show's own comes first";
    // The full name in the common folder beats the shortened a.gif in the show's own.
    EXPECT_EQ(FindMediaFile("/gone/a.b.gif", show), media + "a.b.gif");

    ASSERT_TRUE(QDir().mkpath("show/pictures/old") && QDir().mkdir("films"));
    for (const char *name : {"show/pictures/a.gif", "show/pictures/old/a.gif", "films/a.gif"}) {
        ASSERT_TRUE(QFile(name).open(QIODevice::WriteOnly));
    }
    // A match of folder and name goes before the plain name in the show's Media folder.
    EXPECT_EQ(FindMediaFile("/gone/show/pictures/a.gif", show), show + "/pictures/a.gif");
    EXPECT_EQ(FindMediaFile("D:\\gone\\show\\pictures\\old\\a.gif", show), show + "/pictures/old/a.gif");
    EXPECT_EQ(FindMediaFile("/gone/films/a.gif", show), QDir::currentPath() + "/films/a.gif");
    // The current directory belongs to the whole process, so later tests would otherwise start in
    // a removed folder.
    QDir::setCurrent(before);
}
