/*
 * Checks how a stored path is turned into a file that exists here. A path that exists as stored is
 * kept; otherwise the Media folder of the current directory is searched by file name, whichever
 * system's separators the path has.
 */
#include "common/media/media_folder.h"

#include <gtest/gtest.h>

#include <QDir>
#include <QTemporaryDir>

TEST(MediaFolder, HoldsWhatAnotherComputerHadElsewhere) {
    const QTemporaryDir folder;
    const QString before = QDir::currentPath();
    ASSERT_TRUE(QDir::setCurrent(folder.path()) && QDir().mkdir("Media"));
    for (const char *name : {"Media/a.b.gif", "Media/a.gif", "Media/here.gif", "here.gif"}) {
        ASSERT_TRUE(QFile(name).open(QIODevice::WriteOnly));
    }
    const QString media = QDir::currentPath() + "/Media/";
    // With a.c.gif missing, a.gif is taken and not a.b.gif. The plain here.gif wins over its
    // namesake in Media.
    const std::pair<QString, QString> cases[] = {
        {"here.gif", "here.gif"},
        {"/gone/a.b.gif", media + "a.b.gif"},
        {"/gone/a.c.gif", media + "a.gif"},
        {"C:\\Shows\\a.gif", media + "a.gif"},
        {"/gone/b.gif", ""},
        {"/gone/", ""},
        {"", ""},
    };
    for (const auto &[stored, found] : cases) {
        EXPECT_EQ(FindMediaFile(stored), found) << qPrintable(stored);
    }
    QDir::setCurrent(before);
}
