/*
 * Builds a folder of real pictures and decoys and checks which thumbs the grid makes of it, how it
 * lays them out and what a press on one reports.
 */
#include "common/widgets/pictures/file_grid.h"

#include <gtest/gtest.h>

#include <QDir>
#include <QSignalSpy>
#include <QTemporaryDir>
#include <QTest>

TEST(FileGrid, OneFileIsChosenByName) {
    QTemporaryDir folder;
    for (const char *name : {"b.png", "A.png", "c.png", "d.txt", "e.png"}) {
        QPixmap picture(8, 8);
        picture.fill(Qt::green);
        ASSERT_TRUE(picture.save(folder.filePath(name), "PNG"));
    }
    // A folder that matches *.png must get no thumb, which leaves four.
    QDir(folder.path()).mkdir("f.png");

    ThumbLook look;
    look.columns = 3;
    CFileGrid grid(folder.path(), "*.png", look);
    grid.show();
    const auto thumbs = grid.findChildren<CFileThumb *>();
    ASSERT_EQ(thumbs.size(), 4);
    EXPECT_EQ(thumbs[0]->File(), folder.filePath("A.png"));
    EXPECT_EQ(thumbs[3]->x(), thumbs[0]->x()) << "the fourth begins the second row";
    EXPECT_EQ(thumbs[0]->grab().toImage().pixelColor(32, 42), QColor(Qt::green));

    QSignalSpy chosen(&grid, &CFileGrid::selChanged);
    QTest::mousePress(thumbs[1], Qt::LeftButton);
    // A press on the thumb that is already selected reports nothing, so three presses give two
    // signals.
    QTest::mousePress(thumbs[1], Qt::LeftButton);
    QTest::mousePress(thumbs[2], Qt::LeftButton);
    ASSERT_EQ(chosen.count(), 2);
    EXPECT_EQ(chosen[0][0].toString(), folder.filePath("b.png"));
    EXPECT_FALSE(thumbs[1]->IsSelected());
    EXPECT_TRUE(thumbs[2]->IsSelected());
    grid.ClearSelection();
    EXPECT_FALSE(thumbs[2]->IsSelected());
    // Clearing forgets the selection, so the same thumb counts as new and is reported again.
    QTest::mousePress(thumbs[2], Qt::LeftButton);
    EXPECT_EQ(chosen.count(), 3);
}

TEST(FileGrid, AMissingFolderIsEmpty) {
    EXPECT_TRUE(CFileGrid("/no/such/folder", "*.gif", {}).findChildren<CFileThumb *>().isEmpty());
}
