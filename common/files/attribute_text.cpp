/*
 * Converts numbers, rectangles, colours, lists, flags and bytes to and from the compact texts of
 * attributes. Damaged input isn't reported: TextToNumber turns it into 0, and the lists and
 * decimal bytes rely on that, so one bad entry doesn't shift those behind it.
 */
#include "common/files/attribute_text.h"

#include <algorithm>
#include <charconv>

namespace {

constexpr int kDigits = 3;

inline bool IsBlank(char c) {
    return c == ' ' || (c >= '\t' && c <= '\r');
}

}  // namespace

qint64 TextToNumber(std::string_view text, qint64 lowest, qint64 highest) {
    while (!text.empty() && IsBlank(text.front())) {
        text.remove_prefix(1);
    }
    while (!text.empty() && IsBlank(text.back())) {
        text.remove_suffix(1);
    }
    // from_chars takes a minus but no plus, so the plus is removed here. "+-5" keeps its plus and
    // thus fails, instead of being read as -5.
    if (text.size() > 1 && text[0] == '+' && text[1] != '-') {
        text.remove_prefix(1);
    }
    qint64 number = 0;
    const char *const end = text.data() + text.size();
    const auto [stopped, failure] = std::from_chars(text.data(), end, number);
    // The whole text must be used up, so "12a" gives 0. A caller can't tell that from a real 0.
    const bool valid = failure == std::errc() && stopped == end && number >= lowest && number <= highest;
    return valid ? number : 0;
}

std::optional<QRect> StoredRect(int left, int top, int width, int height) {
    constexpr int kFarthest = 1'000'000;
    // Checking the smallest and the largest covers all four numbers. A negative width or height
    // passes.
    const auto [lowest, highest] = std::minmax({left, top, width, height});
    return lowest < -kFarthest || highest > kFarthest ? std::nullopt : std::optional(QRect(left, top, width, height));
}

int ColorToInt(const QColor &color) {
    return color.red() | color.green() << 8 | color.blue() << 16;
}

QColor IntToColor(int value) {
    return {value & 0xff, value >> 8 & 0xff, value >> 16 & 0xff};
}

QByteArray IntListToText(const QVector<int> &list) {
    QByteArray text;
    text.reserve(list.size() * 4);
    for (const int number : list) {
        // The longest int, "-2147483648", has 11 characters.
        char digits[12];
        const std::to_chars_result result = std::to_chars(digits, digits + sizeof(digits), number);
        if (!text.isEmpty()) {
            text.append('|');
        }
        text.append(digits, int(result.ptr - digits));
    }
    return text;
}

QVector<int> TextToIntList(std::string_view text) {
    QVector<int> list;
    list.reserve(int(std::count(text.begin(), text.end(), '|')) + 1);
    // The comparison includes the end, so that an empty part behind the last separator counts:
    // "4|" gives 4 and 0. After the last part, start is one past the size, which ends the loop.
    for (size_t start = 0; start <= text.size();) {
        const size_t end = std::min(text.find('|', start), text.size());
        list.append(int(TextToNumber(text.substr(start, end - start))));
        start = end + 1;
    }
    return list;
}

QByteArray BytesToDecimalText(const QByteArray &bytes) {
    QByteArray text(bytes.size() * kDigits, Qt::Uninitialized);
    char *digit = text.data();
    for (const char c : bytes) {
        // A char may be signed; without the cast, 200 would come out as -56.
        const int byte = quint8(c);
        *digit++ = char('0' + byte / 100);
        *digit++ = char('0' + byte / 10 % 10);
        *digit++ = char('0' + byte % 10);
    }
    return text;
}

QByteArray DecimalTextToBytes(std::string_view text) {
    QByteArray bytes(int(text.size() / kDigits), Qt::Uninitialized);
    const char *digits = text.data();
    for (char &byte : bytes) {
        // A character below '0' wraps to a huge unsigned number, so a single comparison with 10
        // detects it as well.
        const uint hundreds = uint(digits[0] - '0');
        const uint tens = uint(digits[1] - '0');
        const uint ones = uint(digits[2] - '0');
        const bool plain = hundreds < 10 && tens < 10 && ones < 10;
        // Groups with other characters take the slow way, which reads " 12" as 12 and "1x2" as 0.
        // Values above 255 keep their low byte: "300" gives 44.
        byte = char(plain ? hundreds * 100 + tens * 10 + ones : uint(TextToNumber({digits, kDigits})));
        digits += kDigits;
    }
    return bytes;
}

QByteArray FlagsToBitString(const quint8 *flags, int count) {
    QByteArray text(count, Qt::Uninitialized);
    // Any flag but 0 becomes '1', so a round trip reduces flags to 0 and 1.
    std::transform(flags, flags + count, text.begin(), [](quint8 flag) { return flag ? '1' : '0'; });
    return text;
}

void BitStringToFlags(std::string_view text, quint8 *flags, int count) {
    // A negative count is taken as 0; as a size_t it would be huge.
    const size_t common = std::min(text.size(), size_t(std::max(0, count)));
    std::transform(text.begin(), text.begin() + common, flags, [](char c) { return quint8(c == '1'); });
}

QByteArray BoolListToBitString(const QVector<bool> &list) {
    QByteArray text(list.size(), Qt::Uninitialized);
    std::transform(list.begin(), list.end(), text.begin(), [](bool flag) { return flag ? '1' : '0'; });
    return text;
}

QVector<bool> BitStringToBoolList(std::string_view text) {
    QVector<bool> list(int(text.size()));
    std::transform(text.begin(), text.end(), list.begin(), [](char c) { return c == '1'; });
    return list;
}

QByteArray CompressToText(const QByteArray &data) {
    return qCompress(data).toHex();
}

QByteArray HexToData(std::string_view text) {
    // Wraps the text without copying it, which is enough because fromHex returns data of its own.
    // The result is still packed if it came from CompressToText.
    return QByteArray::fromHex(QByteArray::fromRawData(text.data(), int(text.size())));
}
