#include "common/files/json_text.h"

namespace {

struct ShortEscape {
    char byte;
    char letter;
};
constexpr ShortEscape kShortEscapes[] = {{'\b', 'b'}, {'\t', 't'}, {'\n', 'n'}, {'\f', 'f'},
                                         {'\r', 'r'}, {'"', '"'},  {'/', '/'},  {'\\', '\\'}};

int HexDigit(char c) {
    if (c >= '0' && c <= '9') {
        return c - '0';
    }
    // The middle range holds the upper-case letters: 'B' gives 66 - 65 + 10 = 11, and 'b' gives 98
    // - 97 + 10 = 11.
    return c >= ':' && c <= '`' ? c - 'A' + 10 : quint8(c) - 'a' + 10;
}

/// The next `closing` byte from a position outside of strings, with `opening` ones counted; -1 when the text ends.
int FindClosing(const QByteArray &text, int position, char opening, char closing) {
    // FindNext starts this on the opening bracket itself, which brings the depth to 1; its partner
    // brings it back to 0.
    int depth = 0;
    for (; position >= 0 && position < text.size(); ++position) {
        const char c = text[position];
        if (c == '"') {
            position = text.indexOf('"', position + 1);
            if (position < 0) {
                return -1;
            }
        } else if (c == opening) {
            depth++;
        } else if (c == closing && --depth == 0) {
            return position;
        }
    }
    return -1;
}

int FindNext(const QByteArray &text, int start, char delimiter) {
    for (int i = start; i >= 0 && i < text.size(); ++i) {
        const char c = text[i];
        if (c == delimiter) {
            return i;
        }
        // Brackets opened on the way are skipped with their partners, so this one closes the
        // container in which the search began.
        if (c == ']' || c == '}') {
            return -1;
        }
        if (c == '"') {
            i = text.indexOf('"', i + 1);
        } else if (c == '[') {
            i = FindClosing(text, i, '[', ']');
        } else if (c == '{') {
            i = FindClosing(text, i, '{', '}');
        }
        // Has to return before the loop adds 1, which would turn -1 into 0 and start over.
        if (i < 0) {
            return -1;
        }
    }
    return -1;
}

}  // namespace

void JsonEscapeString(const QByteArray &text, bool escape, QByteArray &output) {
    if (!escape) {
        output += text;
        return;
    }
    for (const char c : text) {
        char letter = 0;
        for (const ShortEscape &known : kShortEscapes) {
            letter = known.byte == c ? known.letter : letter;
        }
        if (letter) {
            output += '\\';
            // A slash is in the table too and goes out as \/.
            output += letter;
        } else if (c >= ' ' && c <= '~') {
            output += c;
        } else {
            output += JsonHexEscape(quint8(c));
        }
    }
}

QByteArray JsonHexEscape(quint8 byte) {
    static constexpr char kDigits[] = "0123456789ABCDEF";
    const char escape[] = {'\\', 'u', '0', '0', kDigits[byte >> 4], kDigits[byte & 15]};
    return {escape, sizeof(escape)};
}

void JsonUnescapeChar(const char *&cursor, const char *end, QByteArray &output) {
    const qint64 left = end - cursor;
    if (left <= 0) {
        return;
    }
    const char c = *cursor;
    if (c >= '0' && c <= '7') {
        if (left < 3) {
            output += '\0';
            return;
        }
        // Takes three octal digits: \101 gives 1 * 64 + 0 * 8 + 1 = 65, an A. The cursor stops on
        // the third, as the caller's loop steps on from there.
        output += char((c - '0') * 64 + (cursor[1] - '0') * 8 + (cursor[2] - '0'));
        cursor += 2;
        return;
    }
    if (c == 'u' || c == 'x') {
        const int digits = c == 'u' ? 4 : 2;
        if (left < digits + 1) {
            output += '\0';
            return;
        }
        cursor += digits - 1;
        output += char(JsonHexByte(cursor));
        return;
    }
    switch (c) {
        case kJsonQuote:
            output += '"';
            return;
        case 'b':
            output += '\b';
            return;
        case 'f':
            output += '\f';
            return;
        case 'n':
            output += '\n';
            return;
        case 'r':
            output += '\r';
            return;
        case 't':
            output += '\t';
            return;
        case 'v':
            output += '\v';
            return;
        default:
            output += c;
    }
}

quint8 JsonHexByte(const char *&cursor) {
    const int high = HexDigit(cursor[0]);
    const int low = HexDigit(cursor[1]);
    cursor++;
    return quint8(high * 16 + low);
}

// In [1,[2,3],4] a search from 1 gives 2, from 3 gives 8, and from 9 gives -1.
int JsonFindNextComma(const QByteArray &text, int start) {
    return FindNext(text, start, ',');
}

// The colon in {"a":1} is inside braces, so an array member like this counts as having none.
int JsonFindNextColon(const QByteArray &text, int start) {
    return FindNext(text, start, ':');
}
