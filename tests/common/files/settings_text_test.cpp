/*
 * Settings are lines of key and value, and values may hold lists within lists. EscapeSetting hides
 * separators and line ends, Fields splits a value, and UnescapeSetting restores each text. The
 * tests send difficult texts through files in several encodings, read lines written by hand, and
 * check the conversions to numbers, flags, rectangles and dates.
 */
#include "common/files/settings_text.h"

#include <gtest/gtest.h>

#include <QFile>
#include <QTemporaryDir>
#include <QTextCodec>

namespace {

SettingsLines Read(const QString &path, SettingsEncoding encoding) {
    SettingsLines lines;
    EXPECT_TRUE(ReadSettings(path, encoding, [&lines](const QString &key, const QString &value) {
        lines.append({key, value});
    }));
    return lines;
}

/// Every character that can be typed or pasted, and texts that look like escapes.
QStringList NastyTexts() {
    QString all;
    for (int c = 0; c < 0xffff; ++c) {
        // Half a surrogate pair is no character and has no UTF-8 form, so it could not come back
        // from a file.
        if (!QChar::isSurrogate(uint(c)) && !QChar::isNonCharacter(uint(c))) {
            all += QChar(c);
        }
    }
    return {all,      QStringLiteral("😀"),
            "%7C",    "%257C",
            "%%7C",   "%2",
            "%",      "50%|%25;",
            "%0A\n",  "a\\nb",
            "%7|C",   "=x=",
            "\r\n\r", " a ",
            "%7%43",  QString()};
}

}  // namespace

TEST(SettingsText, KeepsEveryCharacterInNestedLists) {
    const QTemporaryDir folder;
    const QString path = folder.filePath(QStringLiteral("desk.ini"));
    const QStringList texts = NastyTexts();
    QStringList inner;
    for (const QString &text : texts) {
        // All separators of both levels are escaped at once, so joining needs no second pass.
        inner += EscapeSetting(text, "|;#&~");
    }
    const QString pairs = inner.join(QLatin1Char(';'));
    SettingsLines lines = {{"List", pairs + QLatin1Char('|') + pairs}};
    for (const QString &text : texts) {
        lines.append({"Text", EscapeSetting(text)});
    }
    // Latin-1 lacks most of these characters. The lines still have to come back equal, so writing
    // must not lose what the codec cannot express.
    for (const char *const locale : {"UTF-8", "ISO-8859-1"}) {
        QTextCodec *const before = QTextCodec::codecForLocale();
        QTextCodec::setCodecForLocale(QTextCodec::codecForName(locale));
        for (const SettingsEncoding encoding : {SettingsEncoding::Utf8, SettingsEncoding::Locale}) {
            ASSERT_TRUE(WriteSettings(path, encoding, lines));
            const SettingsLines read = Read(path, encoding);
            ASSERT_EQ(read, lines);
            // Splitting goes from the outer separator to the inner one, and unescaping comes last.
            // Done earlier, it would bring back separators that belong to a text.
            const std::optional<QStringList> outer = Fields(read[0].second, QLatin1Char('|'), 2);
            ASSERT_TRUE(outer);
            const std::optional<QStringList> fields = Fields(outer->last(), QLatin1Char(';'), texts.size());
            ASSERT_TRUE(fields);
            for (int i = 0; i < texts.size(); ++i) {
                EXPECT_EQ(UnescapeSetting(fields->at(i)), texts[i]) << i;
                EXPECT_EQ(UnescapeSetting(read[i + 1].second), texts[i]) << i;
            }
        }
        // The codec is global and would affect other tests.
        QTextCodec::setCodecForLocale(before);
    }
}

TEST(SettingsText, LeavesOrdinaryTextsAsTheyAre) {
    // None of these is an escape to the reader, not even %7c in small letters or %41, so old
    // values keep their meaning.
    for (const char *const text : {"C:/PROGRA~1/a#1.ol3", "50% + 20%", "%APPDATA%\\x", "Grün=1", "%7c", "%41"}) {
        EXPECT_EQ(EscapeSetting(QString::fromUtf8(text), "|;"), QString::fromUtf8(text));
        EXPECT_EQ(UnescapeSetting(QString::fromUtf8(text)), QString::fromUtf8(text));
    }
}

TEST(SettingsText, ReadsLinesOfOtherProgramsAndEditors) {
    const QTemporaryDir folder;
    const QString path = folder.filePath(QStringLiteral("desk.ini"));
    QFile file(path);
    ASSERT_TRUE(file.open(QIODevice::WriteOnly));
    // The mark at the start is skipped, and so are lines without an equals sign or without a key.
    // The first equals sign divides a line, a blank before it stays part of the key, and a
    // repeated key is reported twice. The last line needs no line end.
    file.write(
        "\xef\xbb\xbf"
        "A=1\r\nno key\n=2\n\nB =x=y\nA=\xc3\xbc");
    file.close();
    const SettingsLines expected = {{"A", "1"}, {"B ", "x=y"}, {"A", "ü"}};
    EXPECT_EQ(Read(path, SettingsEncoding::Utf8), expected);
    EXPECT_FALSE(ReadSettings(path + "x", SettingsEncoding::Utf8, [](const QString &, const QString &) { FAIL(); }));
}

TEST(SettingsText, ReadsValuesByTheirType) {
    // Blanks around a number are allowed. Anything else, also one above the range of int, gives 0.
    const std::pair<const char *, int> numbers[] = {{"12", 12}, {" -3 ", -3}, {"", 0}, {"1x", 0}, {"2147483648", 0}};
    for (const auto &[text, number] : numbers) {
        EXPECT_EQ(ToInt(text), number) << text;
    }
    EXPECT_TRUE(ToFlag("1"));
    EXPECT_FALSE(ToFlag("2") || ToFlag("true") || ToFlag(""));

    // The text holds position and size, while QRect stores the last pixel: 10 + 300 - 1 = 309 and
    // 20 + 200 - 1 = 219.
    EXPECT_EQ(ToRect("10;20;300;200"), QRect(QPoint(10, 20), QPoint(309, 219)));
    EXPECT_EQ(RectText(QRect()), "0;0;0;0");
    EXPECT_EQ(ToRect("0;0;0;0"), QRect());
    EXPECT_FALSE(ToRect("1;2;3"));
    EXPECT_EQ(ToIntList(""), QVector<int>{0});
    EXPECT_EQ(IntListText({100, -200}), "100;-200");
    EXPECT_EQ(ToDate(DateText(QDate(2026, 3, 1))), QDate(2026, 3, 1));
    // February has no 31st, so the date is invalid and not moved into March.
    EXPECT_FALSE(ToDate("31.02.2026").isValid());
}
