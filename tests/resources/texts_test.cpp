#include <gtest/gtest.h>

#include <QString>

#include "common/base/texts.h"

namespace {

class ShippedTexts : public testing::Test {
protected:
    void TearDown() override { SetLanguage(0); }
};

constexpr int kScene = 28;
constexpr int kMergeChannels = 678;
constexpr int kLastText = 751;
constexpr int kSerialCommands = 24;

}  // namespace

TEST_F(ShippedTexts, AreEmbeddedInEachProgramInEachLanguage) {
    EXPECT_TRUE(LoadTranslations(QStringLiteral(":/Grelmo/Resources/")));
    EXPECT_EQ(Translate(kLastText), "Dynamic Effects");
    LoadTranslations(QStringLiteral(":/Quorbel/Resources/"));  // has no help
    EXPECT_EQ(Translate(kLastText), "Dynamic Effects");

    ASSERT_TRUE(LoadTranslations(QStringLiteral(":/Tarvik/Resources/")));
    const char *const names[kLanguages] = {"English",  "Français",           "Deutsch",  "Nederlands", "Español",
                                           "Italiano", "Português (Brasil)", "Čeština",  "Polski",     "Русский",
                                           "Ελληνικά", "简体中文",           "繁體中文", "한국어",     "日本語"};
    const char *const scene[kLanguages] = {"Scene", "Scène", "Szene", "Scène", "Escena", "Scena", "Cena",  "Scéna",
                                           "Scena", "Сцена", "Σκηνή", "场景",  "場景",   "씬",    "シーン"};
    for (int language = 0; language < kLanguages; language++) {
        SetLanguage(language);
        EXPECT_EQ(GetLanguageName(language), names[language]);
        EXPECT_EQ(Translate(kScene), scene[language]);
        EXPECT_TRUE(Translate(kMergeChannels).endsWith(' ')) << names[language];
        EXPECT_TRUE(TranslateHelp(kSerialCommands).contains("\nPLAY0\t: ")) << names[language];
    }
}
