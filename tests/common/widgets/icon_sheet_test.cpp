/*
 * Checks how icon sheets are cut, into equal tiles or into given pieces, and when a sheet of
 * double size is taken instead. SaveSheet paints each tile so that red tells its column, green its
 * row and blue the tile size; a single pixel thus shows which tile was cut and from which file.
 */
#include "common/widgets/icon_sheet.h"

#include <gtest/gtest.h>

#include <QTemporaryDir>

namespace {

class IconSheetTest : public testing::Test {
protected:
    /// Each tile has a colour of its own, and there are 5 pixels more than fit.
    void SaveSheet(const QString &name, int tile) const {
        QImage sheet(3 * tile + 5, 2 * tile + 5, QImage::Format_RGB32);
        for (int y = 0; y < sheet.height(); ++y) {
            for (int x = 0; x < sheet.width(); ++x) {
                sheet.setPixelColor(x, y, QColor(x / tile * 50, y / tile * 50, tile));
            }
        }
        ASSERT_TRUE(sheet.save(folder.filePath(name)));
    }

    // Each test gets a folder of its own, so no fine sheet is left over from another one.
    QTemporaryDir folder;
};

TEST_F(IconSheetTest, TilesAreCutRowByRow) {
    SaveSheet("a.png", 10);
    const auto tiles = CutTiles(folder.filePath("a.png"), 10, 10, 1);
    ASSERT_EQ(tiles.size(), 6);
    EXPECT_EQ(tiles[4].size(), QSize(10, 10));
    // Tile 4 is the second in the second row; its last pixel would already show a neighbour if the
    // cut were shifted.
    EXPECT_EQ(tiles[4].toImage().pixelColor(9, 9), QColor(50, 50, 10));
    EXPECT_TRUE(CutTiles(folder.filePath("missing.png"), 10, 10).isEmpty());
}

TEST_F(IconSheetTest, FineScreensGetFineTiles) {
    SaveSheet("a.png", 10);
    // Without a fine sheet the plain one has to do.
    EXPECT_EQ(CutTiles(folder.filePath("a.png"), 10, 10, 2).value(0).size(), QSize(10, 10));
    SaveSheet("a@2x.png", 20);
    const auto tiles = CutTiles(folder.filePath("a.png"), 10, 10, 1.5);
    ASSERT_EQ(tiles.size(), 6);
    EXPECT_EQ(tiles[5].size(), QSize(20, 20));
    EXPECT_EQ(tiles[5].devicePixelRatio(), 2);
    EXPECT_EQ(tiles[5].toImage().pixelColor(0, 0), QColor(100, 50, 20));
}

TEST_F(IconSheetTest, APieceOutsideOfTheSheetIsNull) {
    SaveSheet("a.png", 10);
    const auto pieces = CutPieces(folder.filePath("a.png"), {{10, 10, 5, 8}, {30, 0, 10, 10}});
    ASSERT_EQ(pieces.size(), 2);
    EXPECT_EQ(pieces[0].toImage().pixelColor(0, 0), QColor(50, 50, 10));
    // The sheet is 35 wide and the piece would reach to 40. It keeps its place in the list, so the
    // indexes still fit.
    EXPECT_TRUE(pieces[1].isNull());

    SaveSheet("a@2x.png", 20);
    const auto fine = CutPieces(folder.filePath("a.png"), {{10, 10, 5, 8}, {30, 0, 10, 10}}, 2);
    EXPECT_EQ(fine[0].size(), QSize(10, 16));
    EXPECT_EQ(DrawnSize(fine[0]), QSize(5, 8));
    EXPECT_EQ(fine[0].toImage().pixelColor(0, 0), QColor(50, 50, 20));
    EXPECT_TRUE(fine[1].isNull());
}

}  // namespace
