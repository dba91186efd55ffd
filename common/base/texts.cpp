/*
 * Holds two tables of texts, one for messages and one for help, and looks cells up by line number
 * and language. LoadTranslations fills both; until then Translate gives empty texts. Names from
 * the enums are turned into line numbers, while TranslateMessage goes the other way and finds a
 * line by its English text. The tables and the current language are shared by these functions
 * without a lock.
 */
#include "common/base/texts.h"

#include <QFile>
#include <QRegularExpression>
#include <QStringList>
#include <QTextCodec>
#include <QVector>

#include "common/base/qt_texts.h"
#include "common/base/text_encoding.h"

namespace {

constexpr int kEnglish = 0;

/// One table: kLanguages cells for each line.
class CTextTable {
public:
    bool Load(const QString &path) {
        cells.clear();
        QFile file(path);
        if (!file.open(QIODevice::ReadOnly)) {
            return false;
        }
        for (const QString &line : TextLines(DecodeText(file.readAll(), QTextCodec::codecForLocale()))) {
            AddLine(line);
        }
        return true;
    }

    QString Cell(int line, int language) const {
        if (line < 0 || line >= cells.size() / kLanguages || language < 0 || language >= kLanguages) {
            return {};
        }
        return cells[line * kLanguages + language];
    }

    QString Text(int line, int language) const {
        const QString text = Cell(line, language);
        return text.isEmpty() ? Cell(line, kEnglish) : text;
    }

    /// -1 for none.
    int FindEnglish(const QString &text) const {
        for (int line = 0; line < cells.size() / kLanguages; ++line) {
            if (cells[line * kLanguages + kEnglish] == text) {
                return line;
            }
        }
        return -1;
    }

private:
    /// A short line leaves cells empty, so that the numbers of the lines behind it hold in every language.
    void AddLine(const QString &line) {
        const QVector<QStringRef> parts = line.splitRef(QLatin1Char('~'));
        for (int i = 0; i < kLanguages; ++i) {
            cells.append(i < parts.size() ? parts[i].toString() : QString());
        }
    }

    QVector<QString> cells;
};

CTextTable texts;
CTextTable helpTexts;
int currentLanguage = kEnglish;

}  // namespace

bool LoadTranslations(const QString &folder) {
    // Both are loaded before the results are joined, so a missing first file doesn't keep the
    // second from being read.
    const bool textsRead = texts.Load(folder + QLatin1String("translation.csv"));
    const bool helpRead = helpTexts.Load(folder + QLatin1String("help.csv"));
    return textsRead && helpRead;
}

QString Translate(Text name) {
    return texts.Text(int(name), currentLanguage);
}

QString TranslateMessage(const QString &english) {
    static const QRegularExpression kNumber(QStringLiteral("\\d+"));
    QStringList lines = english.split(QLatin1Char('\n'));
    for (QString &line : lines) {
        // The whole line is tried first, so that a text with a fixed number in it is found as it
        // stands.
        if (const int whole = texts.FindEnglish(line); whole >= 0) {
            line = texts.Text(whole, currentLanguage);
            continue;
        }
        const QRegularExpressionMatch number = kNumber.match(line);
        if (!number.hasMatch()) {
            continue;
        }
        // Just the first number becomes %1: "Port 3 of 4" is looked up as "Port %1 of 4", and the
        // translation gets the 3 back. A pattern that isn't found leaves the line in English.
        QString pattern = line;
        pattern.replace(number.capturedStart(), number.capturedLength(), QStringLiteral("%1"));
        if (const int row = texts.FindEnglish(pattern); row >= 0) {
            line = texts.Text(row, currentLanguage).arg(number.captured());
        }
    }
    return lines.join(QLatin1Char('\n'));
}

QString TranslateHelp(Help name) {
    QString text = helpTexts.Text(int(name), currentLanguage);
    text.replace(QLatin1Char(';'), QLatin1Char('\n'));
    text.replace(QLatin1Char('*'), QLatin1Char('\t'));
    text.remove(QLatin1Char('"'));
    return text;
}

int GetLanguage() {
    return currentLanguage;
}

void SetLanguage(int language) {
    currentLanguage = language;
    SetLanguageOfQt(language);
}

QString GetLanguageName(int language) {
    return texts.Cell(0, language);
}
