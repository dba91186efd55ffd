/*
 * Writes small tables to a temporary folder, loads them and checks what the lookups give in
 * several languages. The loaded tables and the chosen language are shared by the whole process, so
 * SetUp loads afresh and TearDown goes back to language 0, English. The last test needs no tables
 * and checks that Qt's own texts and locale follow SetLanguage.
 */
#include "common/base/texts.h"

#include <gtest/gtest.h>

#include <QCoreApplication>
#include <QFile>
#include <QLocale>
#include <QTemporaryDir>
#include <QTextCodec>

namespace {

/// Both tables with the given lines, stored as the shipped ones are.
class TextTables : public testing::Test {
protected:
    void SetUp() override {
        const QString names = QStringLiteral("English~Français~Deutsch") + QString(12, QLatin1Char('~'));
        Write("translation.csv", {names, "Two~Deux", "Three~~Drei" + QString(12, QLatin1Char('~')), "",
                                  "%1 s left~~Noch %1 s" + QString(12, QLatin1Char('~'))});
        Write("help.csv", {"a;;b*c \"d\""});
        ASSERT_TRUE(LoadTranslations(folder.path() + QLatin1Char('/')));
    }
    void TearDown() override { SetLanguage(0); }

    void Write(const char *name, const QStringList &lines) {
        QFile file(folder.filePath(QLatin1String(name)));
        ASSERT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(QTextCodec::codecForName("UTF-16LE")->fromUnicode(QChar(0xfeff) + lines.join("\r\n") + "\r\n"));
    }

    QTemporaryDir folder;
};

}  // namespace

TEST_F(TextTables, FallBackToEnglishAndKeepTheirNumbersBehindShortLines) {
    struct Case {
        int language, number;
        const char *text;
    };
    // A short line, an empty column and a language out of range give the English text; an empty
    // line or a number outside the table gives an empty one.
    const Case cases[] = {{0, 1, "Two"},    {1, 1, "Deux"}, {2, 1, "Two"}, {2, 2, "Drei"}, {1, 2, "Three"},
                          {99, 2, "Three"}, {2, 3, ""},     {0, 5, ""},    {0, -1, ""},    {-1, 1, "Two"}};
    for (const Case &c : cases) {
        SetLanguage(c.language);
        EXPECT_EQ(Translate(Text(c.number)), QString(c.text)) << c.language << " " << c.number;
    }
}

TEST_F(TextTables, TranslateTheLinesOfAMessageThatTheyKnow) {
    // "12 s left" fits "%1 s left" and carries its 12 into "Noch %1 s". Lines that fit no entry
    // stay, among them "three %1", which differs from "Three".
    const QString message = "Three\n12 s left\n\n7 of 9\nthree %1";
    EXPECT_EQ(TranslateMessage(message), message);
    SetLanguage(2);
    EXPECT_EQ(TranslateMessage(message), "Drei\nNoch 12 s\n\n7 of 9\nthree %1");
    EXPECT_EQ(TranslateMessage({}), "");
}

TEST_F(TextTables, NameTheLanguages) {
    EXPECT_EQ(GetLanguageName(1), QStringLiteral("Français"));
    EXPECT_EQ(GetLanguageName(15), QString());
    EXPECT_EQ(GetLanguageName(-1), QString());
}

TEST_F(TextTables, LayOutTheHelp) {
    // Each semicolon becomes a line break and the asterisk a tab, while the quotes go.
    EXPECT_EQ(TranslateHelp(Help(0)), QStringLiteral("a\n\nb\tc d"));
}

TEST_F(TextTables, AreEmptyWithoutTheirFiles) {
    // SetUp has loaded both tables, so a failed load must also clear the texts from before.
    EXPECT_FALSE(LoadTranslations(folder.path() + QStringLiteral("/missing/")));
    EXPECT_EQ(Translate(Text(1)), QString());
    EXPECT_EQ(TranslateHelp(Help(0)), QString());
}

TEST(LanguageOfQt, FollowsThatOfTheProgram) {
    const auto cancel = [] { return QCoreApplication::translate("QPlatformTheme", "Cancel"); };
    const auto january = [] { return QLocale().monthName(1); };
    for (int language = 1; language < kLanguages; ++language) {
        SetLanguage(language);
        EXPECT_NE(cancel(), "Cancel") << language;
        EXPECT_NE(january(), "January") << language;
    }
    SetLanguage(0);
    EXPECT_EQ(cancel(), "Cancel");
    EXPECT_EQ(january(), "January");
}
