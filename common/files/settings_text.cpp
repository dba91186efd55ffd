/*
 * Turns settings files into keys and values and back, and single values into text and back.
 * Reading decodes the file, cuts it into lines and splits them at the first "="; writing joins the
 * lines, picks the encoding and replaces the file. Escapes let free text hold line ends and
 * separators: EscapeSetting and UnescapeSetting both ask EscapedAt what an escape is, so they must
 * change together. A value has to be split first and unescaped afterwards.
 */
#include "common/files/settings_text.h"

#include <QFile>
#include <QLocale>
#include <QTextCodec>
#include <cstring>

#include "common/base/safe_file.h"
#include "common/base/text_encoding.h"
#include "common/files/attribute_text.h"

namespace {

constexpr qint64 kLargestFile = 64 * 1024 * 1024;
constexpr char kUtf8Mark[] = "\xef\xbb\xbf";
constexpr char kSeparators[] = "|;#&~";
constexpr QChar kEscape = QLatin1Char('%');
constexpr int kEscapeLength = 3;
const QString kDateFormat = QStringLiteral("dd.MM.yyyy");

bool Contains(const char *characters, QChar c) {
    // strchr also finds the zero that ends the string. Without the range check U+0000, and
    // characters outside Latin-1, which toLatin1() turns into 0, would count as contained.
    return c.unicode() > 0 && c.unicode() < 0x80 && strchr(characters, c.toLatin1());
}

int HexDigit(QChar c) {
    const ushort code = c.unicode();
    if (code >= '0' && code <= '9') {
        return code - '0';
    }
    // Upper case only, as EscapeSetting writes it: "%7c" is plain text.
    return code >= 'A' && code <= 'F' ? code - 'A' + 10 : -1;
}

/// The character of an escape ("%7C") at this place, or -1. Only what EscapeSetting may write counts, so that "50%" or
/// "%APPDATA%" read as they stand.
int EscapedAt(const QString &text, int position) {
    if (text[position] != kEscape || position + kEscapeLength > text.size()) {
        return -1;
    }
    const int high = HexDigit(text[position + 1]);
    const int low = HexDigit(text[position + 2]);
    if (high < 0 || low < 0) {
        return -1;
    }
    // For "%7C" the digits 7 and 12 make 124, which is "|". "%41" would make "A", which
    // EscapeSetting doesn't escape, so it stays as it is.
    const QChar character(high * 16 + low);
    const bool known = character < QLatin1Char(' ') || character == kEscape || Contains(kSeparators, character);
    return known ? character.unicode() : -1;
}

}  // namespace

bool ReadSettings(const QString &path, SettingsEncoding encoding,
                  const std::function<void(const QString &, const QString &)> &take) {
    QFile file(path);
    // A pipe or a device has no size that could be held against the limit.
    if (!file.open(QIODevice::ReadOnly) || file.isSequential() || file.size() > kLargestFile) {
        return false;
    }
    const bool local = encoding == SettingsEncoding::Locale;
    const QString text =
        DecodeText(file.readAll(), local ? QTextCodec::codecForLocale() : QTextCodec::codecForName("UTF-8"));
    for (const QString &line : TextLines(text)) {
        const int equals = line.indexOf(QLatin1Char('='));
        if (equals > 0) {
            take(line.left(equals), line.mid(equals + 1));
        }
    }
    return true;
}

QByteArray SettingsBytes(SettingsEncoding encoding, const SettingsLines &lines) {
    QString text;
    for (const auto &[key, value] : lines) {
        text += key + QLatin1Char('=') + value + QLatin1Char('\n');
    }
    const QByteArray bytes = text.toUtf8();
    if (encoding == SettingsEncoding::Utf8) {
        return bytes;
    }
    const QTextCodec *const codec = QTextCodec::codecForLocale();
    // The text is tested as a whole: one character that the locale lacks turns the entire file
    // into UTF-8.
    return codec->canEncode(text) ? codec->fromUnicode(text) : kUtf8Mark + bytes;
}

bool WriteSettings(const QString &path, SettingsEncoding encoding, const SettingsLines &lines, QString *error) {
    return ReplaceFile(path, SettingsBytes(encoding, lines), error);
}

QString EscapeSetting(const QString &text, const char *separators) {
    QString escaped;
    escaped.reserve(text.size());
    for (int i = 0; i < text.size(); ++i) {
        const QChar c = text[i];
        // A "%" is escaped only where it would read as an escape: "50%" stays, while a typed "%7C"
        // becomes "%257C" and comes back as "%7C".
        if (c >= QLatin1Char(' ') && !Contains(separators, c) && EscapedAt(text, i) < 0) {
            escaped += c;
            continue;
        }
        escaped += kEscape;
        // Padded to two digits, since EscapedAt expects exactly two: a line feed is "A" and
        // becomes "%0A".
        escaped += QString::number(c.unicode(), 16).toUpper().rightJustified(kEscapeLength - 1, QLatin1Char('0'));
    }
    return escaped;
}

QString UnescapeSetting(const QString &text) {
    if (!text.contains(kEscape)) {
        return text;
    }
    QString plain;
    plain.reserve(text.size());
    for (int i = 0; i < text.size(); ++i) {
        const int character = EscapedAt(text, i);
        plain += character < 0 ? text[i] : QChar(character);
        // Skips the two digits; the loop itself steps over the "%".
        i += character < 0 ? 0 : kEscapeLength - 1;
    }
    return plain;
}

int ToInt(const QString &text) {
    return text.toInt();
}

bool ToFlag(const QString &text) {
    return ToInt(text) == 1;
}

std::optional<QStringList> Fields(const QString &text, QChar separator, int count) {
    // Empty parts are kept, so an empty text is one empty element and passes when `count` is 1.
    const QStringList fields = text.split(separator);
    return fields.size() == count ? std::optional<QStringList>(fields) : std::nullopt;
}

QString RectText(const QRect &rect) {
    return IntListText({rect.x(), rect.y(), rect.width(), rect.height()});
}

std::optional<QRect> ToRect(const QString &text) {
    const QVector<int> numbers = ToIntList(text);
    // Parts that aren't numbers have become 0 by now, so this checks just how many there are.
    if (numbers.size() != 4) {
        return {};
    }
    return StoredRect(numbers[0], numbers[1], numbers[2], numbers[3]);
}

QString IntListText(const QVector<int> &list) {
    QStringList parts;
    for (const int number : list) {
        parts += QString::number(number);
    }
    return parts.join(QLatin1Char(';'));
}

QVector<int> ToIntList(const QString &text) {
    QVector<int> list;
    // An empty text has one empty part and gives a list with a single 0.
    for (const QStringRef &part : text.splitRef(QLatin1Char(';'))) {
        list += part.toInt();
    }
    return list;
}

QString DateText(const QDate &date) {
    return QLocale::c().toString(date, kDateFormat);  // whatever digits the system writes
}

QDate ToDate(const QString &text) {
    // Text of another form gives an invalid date.
    return QLocale::c().toDate(text, kDateFormat);
}
