/*
 * Loads the translations embedded for three programs and checks sample texts, for the last of them
 * in every language. Loading and choosing a language act on global state, which the lookups then
 * read, so the order of the calls matters.
 */
#include <gtest/gtest.h>

#include <QString>

#include "common/base/texts.h"

namespace {

class ShippedTexts : public testing::Test {
protected:
    // The language outlives a test, and later ones in the same process expect English.
    void TearDown() override { SetLanguage(0); }
};

}  // namespace

TEST_F(ShippedTexts, AreEmbeddedInEachProgramInEachLanguage) {
    EXPECT_TRUE(LoadTranslations(QStringLiteral(":/Grelmo/Resources/")));
    EXPECT_EQ(Translate(Text::DynamicEffects), "Dynamic Effects");
    LoadTranslations(QStringLiteral(":/Quorbel/Resources/"));  // has no help
    EXPECT_EQ(Translate(Text::DynamicEffects), "Dynamic Effects");

    ASSERT_TRUE(LoadTranslations(QStringLiteral(":/Tarvik/Resources/")));
    // Both tables are indexed by language number, so their order must match that of the
    // translations.
    const char *const names[kLanguages] = {"English",  "Français",           "Deutsch",  "Nederlands", "Español",
                                           "Italiano", "Português (Brasil)", "Čeština",  "Polski",     "Русский",
                                           "Ελληνικά", "简体中文",           "繁體中文", "한국어",     "日本語"};
    const char *const scene[kLanguages] = {"Scene", "Scène", "Szene", "Scène", "Escena", "Scena", "Cena",  "Scéna",
                                           "Scena", "Сцена", "Σκηνή", "场景",  "場景",   "씬",    "シーン"};
    for (int language = 0; language < kLanguages; ++language) {
        SetLanguage(language);
        EXPECT_EQ(GetLanguageName(language), names[language]);
        EXPECT_EQ(Translate(Text::Scene), scene[language]);
        // The space at the end belongs to the text and is easily lost in translation.
        EXPECT_TRUE(Translate(Text::MergeCommonChannels).endsWith(' ')) << names[language];
        // The command word stays the same in each language; only its explanation may differ.
        EXPECT_TRUE(TranslateHelp(Help::SerialCommands).contains("\nPLAY0\t: ")) << names[language];
    }
}
