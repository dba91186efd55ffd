/*
 * Parses XML in one pass over the bytes that the tree holds, without copying names or values:
 * elements and attributes store offsets into tree.text. Read looks for the next "<" and ReadMarkup
 * picks the method for what follows; each method leaves the cursor behind what it consumed. The
 * index of the open element takes the place of a stack, since each element knows its parent. A
 * failure stores its reason and leaves the cursor near the trouble, where ErrorText finds it.
 * Escapes are only checked while parsing; ResolveEscapes decodes a value later.
 */
#include "common/files/xml/xml_reader.h"

#include <QTextCodec>
#include <algorithm>
#include <array>
#include <cstring>

#include "common/base/text_encoding.h"
#include "common/files/xml/element_tree.h"

namespace {

/// What a hostile file can make the tree grow to.
constexpr size_t kMostElements = 10'000'000;
constexpr size_t kMostAttributes = 20'000'000;
constexpr quint32 kLongestName = 1000;
constexpr int kLongestEscape = 12;

// Bits that can be combined: "a" is both a name start and a name character, "5" only a name
// character, and a line end both a blank and a value stop.
enum CharClass : quint8 { kNameStart = 1, kNameChar = 2, kBlank = 4, kValueStop = 8 };

constexpr std::array<quint8, 256> MakeClasses() {
    std::array<quint8, 256> classes = {};
    for (int c = 0; c < 256; c++) {
        // Bytes from 0x80 on belong to UTF-8 characters of several bytes and are all taken as
        // letters.
        const bool letter = (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_' || c == ':' || c >= 0x80;
        const bool more = (c >= '0' && c <= '9') || c == '-' || c == '.';
        const bool blank = c == ' ' || c == '\t' || c == '\n' || c == '\r';
        // ReadValue halts at these. An ordinary blank isn't among them, as it stands for itself;
        // tabs and line ends have to be replaced later.
        const bool stop = c == '"' || c == '\'' || c == '<' || c == '&' || c == 0 || (blank && c != ' ');
        classes[size_t(c)] = quint8((letter ? kNameStart : 0) | (letter || more ? kNameChar : 0) |
                                    (blank ? kBlank : 0) | (stop ? kValueStop : 0));
    }
    return classes;
}
constexpr std::array<quint8, 256> kClasses = MakeClasses();

inline bool Is(char c, CharClass kind) {
    // The cast matters where char is signed: a byte from 0x80 on would otherwise be a negative
    // index.
    return kClasses[quint8(c)] & kind;
}

/// The character that the text between "&" and ";" stands for; 0 when it is none.
uint EscapedCharacter(std::string_view name) {
    static constexpr std::pair<std::string_view, char> kNames[] = {
        {"quot", '"'}, {"amp", '&'}, {"lt", '<'}, {"gt", '>'}, {"apos", '\''}};
    for (const auto &[known, character] : kNames) {
        if (name == known) {
            return uint(character);
        }
    }
    if (name.size() < 2 || name[0] != '#') {
        return 0;
    }
    bool isNumber = false;
    const bool hexadecimal = name[1] == 'x';
    const std::string_view digits = name.substr(hexadecimal ? 2 : 1);
    const uint code = QByteArray(digits.data(), int(digits.size())).toUInt(&isNumber, hexadecimal ? 16 : 10);
    const bool surrogate = code >= 0xd800 && code < 0xe000;
    // "#65" and "#x41" both give 65. A written 0 gives the same result as an unknown name, so it
    // is refused as well.
    return isNumber && !surrogate && code <= 0x10ffff ? code : 0;
}

/// Text in another encoding, as its mark or declaration says, in UTF-8 without a mark.
QByteArray ToUtf8(const QByteArray &xml) {
    if (QTextCodec::codecForUtfText(xml, nullptr)) {
        return DecodeText(xml, nullptr).toUtf8();
    }
    if (!xml.startsWith("<?xml")) {
        return xml;
    }
    // Without "?>" the declaration is empty, the search below finds nothing and the text is kept
    // as it is.
    const QByteArray declaration = xml.left(std::max(0, xml.indexOf("?>")));
    // Index of the quotation mark in front of the name. A failed search gives -1 + 9 = 8, which
    // the next line recognises as less than 9.
    const int name = declaration.indexOf("encoding=") + int(strlen("encoding="));
    if (name < int(strlen("encoding=")) || name >= declaration.size()) {
        return xml;
    }
    const int nameEnd = declaration.indexOf(declaration[name], name + 1);
    const QByteArray encoding = declaration.mid(name + 1, nameEnd - name - 1).toUpper();
    QTextCodec *const byName = encoding == "UTF-8" ? nullptr : QTextCodec::codecForName(encoding);
    return byName ? byName->toUnicode(xml).toUtf8() : xml;
}

}  // namespace

bool CXmlReader::Read(const QByteArray &xml, std::string_view lastElement) {
    tree.text = ToUtf8(xml);
    if (tree.text.capacity() == 0) {
        tree.text = QByteArray(xml.constData(), xml.size());  // borrowed bytes may lack the closing 0
    }
    last = lastElement;
    begin = tree.text.constData();
    end = begin + tree.text.size();
    cursor = begin;
    // ReadStartTag sets finished at the wanted element, so reading can succeed with elements still
    // open.
    while (!finished) {
        // The byte array ends with a 0, so no scan runs past it.
        while (*cursor != '<') {
            // Tested inside the loop, because the closing 0 isn't a "<" and so gets here. The end
            // is only accepted when there is a root and nothing is left open.
            if (cursor == end) {
                return open || !tree.Root() ? Fail("unexpected end of the text") : true;
            }
            if (!open && !Is(*cursor, kBlank)) {
                return Fail("text outside of the elements");
            }
            cursor++;
        }
        if (!ReadMarkup()) {
            return false;
        }
    }
    return true;
}

bool CXmlReader::ReadMarkup() {
    // The cursor is on a "<", so the byte after it is at worst the closing 0.
    const char next = cursor[1];
    if (next == '/') {
        return ReadEndTag();
    }
    if (next == '?') {
        return SkipPast("?>");
    }
    if (next != '!') {
        return ReadStartTag();
    }
    if (strncmp(cursor, "<!--", 4) == 0) {
        // Steps over the opening first, as its own dashes would otherwise close "<!-->".
        cursor += 4;
        return SkipPast("-->");
    }
    // Character data is only passed over inside an element; elsewhere it is refused below.
    if (open && strncmp(cursor, "<![CDATA[", 9) == 0) {
        return SkipPast("]]>");
    }
    return Fail("document types are not allowed");
}

// Adds the element before its attributes are read, because ReadAttribute hangs the first one on
// elements[open]. An element that closes itself hands open back to its parent at once.
bool CXmlReader::ReadStartTag() {
    if (!open && tree.Root()) {
        return Fail("more than one root element");
    }
    if (tree.elements.size() >= kMostElements) {
        return Fail("too many elements");
    }
    cursor++;
    CElementTree::Element element;
    if (!ReadName(element.name, element.nameLength)) {
        return false;
    }
    element.parent = open;
    open = tree.Add(element);
    for (quint32 previous = 0;;) {
        // Noted before the blanks are skipped, so that a="1"b="2" is refused.
        const bool separated = Is(*cursor, kBlank);
        SkipBlanks();
        if (*cursor == '>') {
            cursor++;
            break;
        }
        if (*cursor == '/' && cursor[1] == '>') {
            cursor += 2;
            open = element.parent;
            break;
        }
        if (!separated) {
            return Fail("blank or end of the tag expected");
        }
        if (!ReadAttribute(previous)) {
            return false;
        }
    }
    // Compared only after the whole tag, so the wanted element has its attributes when reading
    // stops.
    finished = !last.empty() && tree.Text(element.name, element.nameLength) == last;
    return true;
}

bool CXmlReader::ReadEndTag() {
    cursor += 2;
    // Taken before open is tested, so the list needs an entry 0 even when no element is open.
    const CElementTree::Element &element = tree.elements[open];
    const std::string_view name = tree.Text(element.name, element.nameLength);
    // The length is compared first, which keeps memcmp within the text.
    if (!open || size_t(end - cursor) < name.size() || memcmp(cursor, name.data(), name.size()) != 0) {
        return Fail("end tag without its start tag");
    }
    cursor += name.size();
    SkipBlanks();
    // Also refuses a longer name: for an open "a", the tag "</ab>" matches up to the "b" and fails
    // here.
    if (*cursor != '>') {
        return Fail("end tag without its start tag");
    }
    cursor++;
    open = element.parent;
    return true;
}

// Attributes form a list linked by index in the order of the text, with 0 meaning none. `previous`
// is 0 for the first one, which goes to the element instead of to a predecessor.
bool CXmlReader::ReadAttribute(quint32 &previous) {
    if (tree.attributes.size() >= kMostAttributes) {
        return Fail("too many attributes");
    }
    CElementTree::Attribute attribute;
    quint32 nameLength = 0;
    if (!ReadName(attribute.name, nameLength)) {
        return false;
    }
    // ReadName allows 1000 bytes at most, so the length fits.
    attribute.nameLength = quint16(nameLength);
    SkipBlanks();
    if (*cursor != '=') {
        return Fail("\"=\" expected");
    }
    cursor++;
    SkipBlanks();
    quint32 length = 0;
    bool escaped = false;
    if (!ReadValue(attribute.value, length, escaped)) {
        return false;
    }
    attribute.length = length & 0x7fffffff;
    attribute.escaped = escaped;

    // Taken before push_back, when the size is the index that the new attribute will get.
    const quint32 index = quint32(tree.attributes.size());
    tree.attributes.push_back(attribute);
    (previous ? tree.attributes[previous].next : tree.elements[open].firstAttribute) = index;
    previous = index;
    return true;
}

// Yields the raw stretch between the quotation marks and whether it has to go through
// ResolveEscapes. The value "a&amp;b" gives length 7 and escaped; the other kind of quotation mark
// is just passed over.
bool CXmlReader::ReadValue(quint32 &start, quint32 &length, bool &escaped) {
    const char quote = *cursor;
    if (quote != '"' && quote != '\'') {
        return Fail("quotation mark expected");
    }
    const char *const first = ++cursor;
    for (;;) {
        // Ends at the closing 0 at the latest, as 0 is a stop.
        while (!Is(*cursor, kValueStop)) {
            cursor++;
        }
        if (*cursor == quote) {
            break;
        }
        if (*cursor == '<' || *cursor == 0) {
            return Fail("attribute without an end");
        }
        if (*cursor == '&' && !CheckEscape()) {
            return false;
        }
        // What gets here besides quotation marks is "&", a tab or a line end, and each of these
        // reads differently once resolved.
        escaped = escaped || (*cursor != '"' && *cursor != '\'');
        cursor++;
    }
    start = quint32(first - begin);
    length = quint32(cursor - first);
    cursor++;
    return true;
}

bool CXmlReader::CheckEscape() {
    // Looks at 12 bytes including the "&", and at fewer near the end of the text, so a stray "&"
    // doesn't start a long search.
    const char *const semicolon =
        static_cast<const char *>(memchr(cursor, ';', size_t(std::min<qint64>(end - cursor, kLongestEscape))));
    if (!semicolon || !EscapedCharacter({cursor + 1, size_t(semicolon - cursor - 1)})) {
        return Fail("unknown entity");
    }
    return true;
}

bool CXmlReader::ReadName(quint32 &start, quint32 &length) {
    const char *const first = cursor;
    if (!Is(*cursor, kNameStart)) {
        return Fail("name expected");
    }
    while (Is(*cursor, kNameChar)) {
        cursor++;
    }
    start = quint32(first - begin);
    length = quint32(cursor - first);
    return length <= kLongestName || Fail("name too long");
}

// When the closing isn't found, the cursor stays, so the error points to where the markup began
// and not to the end of the text.
bool CXmlReader::SkipPast(const char *closing) {
    const std::string_view rest(cursor, size_t(end - cursor));
    const size_t found = rest.find(closing);
    if (found == std::string_view::npos) {
        return Fail("unexpected end of the text");
    }
    cursor += found + strlen(closing);
    return true;
}

void CXmlReader::SkipBlanks() {
    while (Is(*cursor, kBlank)) {
        cursor++;
    }
}

// Returns false so that callers can return its result directly. Only the pointer is kept, so the
// reason must be a string literal.
bool CXmlReader::Fail(const char *reason) {
    problem = reason;
    return false;
}

// Counts lines only now, which spares the parser from doing so. It needs the tree's bytes still in
// place, as begin and cursor point into them.
QString CXmlReader::ErrorText() const {
    const char *lineStart = begin;
    int line = 1;
    for (const char *c = begin; c < cursor; c++) {
        if (*c == '\n') {
            line++;
            lineStart = c + 1;
        }
    }
    const int column = QString::fromUtf8(lineStart, int(cursor - lineStart)).size() + 1;
    return QStringLiteral("Parse error at line %1, column %2:\n%3.").arg(line).arg(column).arg(QLatin1String(problem));
}

// In "a&#x41;b" the "&" is at 1 and the ";" at 6; the name "#x41" gives "A", and i moves to 6, so
// "b" comes next. Only line ends and tabs that stand in the text as such become blanks: "&#xa;"
// yields a real line end, which lets CXmlWriter's values survive reading.
std::string ResolveEscapes(std::string_view text) {
    std::string value;
    value.reserve(text.size());
    for (size_t i = 0; i < text.size(); i++) {
        const char c = text[i];
        if (c == '&') {
            const size_t semicolon = std::min(text.find(';', i), text.size());
            const uint code = EscapedCharacter(text.substr(i + 1, semicolon - i - 1));
            const QByteArray character = QString::fromUcs4(&code, 1).toUtf8();
            value.append(character.constData(), size_t(character.size()));
            i = semicolon;
        } else if (Is(c, kBlank)) {
            // A line end of two characters is one blank.
            if (c != '\r' || i + 1 == text.size() || text[i + 1] != '\n') {
                value += ' ';
            }
        } else {
            value += c;
        }
    }
    return value;
}
