/*
 * Checks how pictures get from a file to the screen: cached until forgotten, tinted with the
 * skin's colour, or made from a preset. Each test starts with skin 1 and a 40 by 40 file whose
 * right half is black, and forgets the path at the end so that nothing of it stays cached.
 */
#include "tarvik/widgets/picture_cache.h"

#include <gtest/gtest.h>

#include <QFile>
#include <QImage>
#include <QTemporaryDir>

#include "common/profiles/profile_preset.h"
#include "tarvik/widgets/skin_manager.h"

namespace {

class PictureCacheTest : public testing::Test {
protected:
    void SetUp() override {
        CSkinManager::Load(1);
        SavePicture(Qt::black);
    }
    void TearDown() override { ForgetPicture(path); }

    /// The left half is transparent.
    void SavePicture(const QColor &color) const {
        QImage image(40, 40, QImage::Format_ARGB32);
        image.fill(Qt::transparent);
        // Pixel i goes to column 20 + i % 20 and row i / 20, so 800 pixels fill 20 columns of 40
        // rows; the last, 799, lands on (39, 39).
        for (int i = 0; i < 800; ++i) {
            image.setPixelColor(20 + i % 20, i / 20, color);
        }
        ASSERT_TRUE(image.save(path));
    }

    static QColor At(const QPixmap &picture, int x, int y) { return picture.toImage().pixelColor(x, y); }

    QTemporaryDir folder;
    // Must follow `folder`, from which it is initialised.
    const QString path = folder.filePath("button.png");
};

TEST_F(PictureCacheTest, AFileIsReadOnceUntilItIsForgotten) {
    EXPECT_EQ(At(GetFilePicture(path), 30, 5), QColor(Qt::black));
    SavePicture(Qt::red);
    // The file is red by now, so black proves that the cache answered.
    EXPECT_EQ(At(GetFilePicture(path), 30, 5), QColor(Qt::black));
    ForgetPicture(path);
    EXPECT_EQ(At(GetFilePicture(path), 30, 5), QColor(Qt::red));
    EXPECT_TRUE(GetFilePicture(folder.filePath("missing.png")).isNull());
    EXPECT_TRUE(GetFilePicture({}).isNull());
}

TEST_F(PictureCacheTest, AnActivePictureHasTheSkinsColorOverWhatIsDrawn) {
    const QPixmap light = GetActivePicture(GetFilePicture(path));
    EXPECT_EQ(At(light, 5, 5).alpha(), 0);
    // The colour lies half opaque over black, which leaves half its red; 1 allows for rounding.
    EXPECT_NEAR(At(light, 30, 5).red(), CSkinManager::Color(SkinColor::Selected).red() / 2, 1);
    CSkinManager::Load(4);
    EXPECT_NEAR(At(GetActivePicture(GetFilePicture(path)), 30, 5).blue(),
                CSkinManager::Color(SkinColor::Selected).blue() / 2, 1);
    // Tinting leaves the cached picture itself black.
    EXPECT_EQ(At(GetFilePicture(path), 30, 5), QColor(Qt::black));
}

TEST_F(PictureCacheTest, PresetsShowTheirColorsOrTheirFile) {
    CProfilePreset preset;
    preset.colors = {Qt::red, Qt::blue, Qt::white, Qt::white};
    preset.type = PresetType::Color;
    EXPECT_EQ(At(GetPresetPixmap(preset, 24), 18, 12), QColor(Qt::red));
    preset.type = PresetType::HalfColor;
    preset.effectType = 2;
    EXPECT_EQ(At(GetPresetPixmap(preset, 24), 6, 12), QColor(Qt::red));
    EXPECT_EQ(At(GetPresetPixmap(preset, 24), 18, 12), QColor(Qt::blue));

    preset.type = PresetType::Gobo;
    preset.picture = path;
    // A plain gobo keeps its file's size, not the 24 asked for; with function 2 the picture has
    // the size asked for.
    EXPECT_EQ(GetPresetPixmap(preset, 24).size(), QSize(40, 40));
    preset.function = 2;
    const QPixmap marked = GetPresetPixmap(preset, 96);
    EXPECT_EQ(marked.size(), QSize(96, 96));
    preset.function = 4;
    EXPECT_NE(marked.toImage(), GetPresetPixmap(preset, 96).toImage());
}

}  // namespace
