/*
 * Checks XML text around a pugixml parse and turns each problem into an offset plus a reason.
 * XmlToUtf8 prepares the bytes, and IsTooLarge judges them by counting characters, so it needs no
 * tree. FindFault needs the parsed document, the buffer it was parsed in and the unchanged text:
 * node pointers minus the buffer's start give offsets that are then looked up in the text.
 * Describe turns such an offset into line and column.
 */
#include "common/files/xml/xml_checks.h"

#include <QRegularExpression>
#include <QTextCodec>
#include <algorithm>
#include <charconv>
#include <cstring>
#include <pugixml.hpp>
#include <string_view>
#include <vector>

#include "common/base/text_encoding.h"

namespace {

constexpr int kMostElements = 10'000'000;
constexpr int kMostAttributes = 20'000'000;
// The root has depth 0, so 256 levels pass and the 257th is refused.
constexpr int kDeepest = 256;
constexpr int kLongestDeclaration = 200;
constexpr size_t kLongestEscape = 12;

using Fault = std::optional<XmlFault>;

/// `text` begins behind the "&".
bool IsEscape(std::string_view text) {
    // The ";" must be among the first 12 characters behind the "&"; otherwise the name stays empty
    // and is refused.
    const size_t end = text.substr(0, kLongestEscape).find(';');
    const std::string_view name = text.substr(0, end == std::string_view::npos ? 0 : end);
    if (name.size() < 2 || name[0] != '#') {
        return name == "quot" || name == "amp" || name == "lt" || name == "gt" || name == "apos";
    }
    const bool isHexadecimal = name[1] == 'x';
    uint code = 0;
    const auto read =
        std::from_chars(name.begin() + (isHexadecimal ? 2 : 1), name.end(), code, isHexadecimal ? 16 : 10);
    // A number too large for uint leaves code at 0, and so does "#x" without digits; both fail the
    // test for code > 0. Comparing the end pointer refuses trailing characters, as in "#12a".
    return read.ptr == name.end() && code > 0 && code <= QChar::LastValidCodePoint && !QChar::isSurrogate(code);
}

// Plain ASCII is skipped, and only runs of other bytes are decoded, each with a fresh state. A
// sequence cut off by an ASCII byte therefore shows up as remaining characters. The offset is that
// of the run, not of the exact byte. A 0 counts as not plain, so it is found here too.
Fault FindWrongByte(const QByteArray &text) {
    const auto isPlain = [](char byte) { return static_cast<signed char>(byte) > 0; };
    const QTextCodec *const utf8 = QTextCodec::codecForName("UTF-8");
    for (const char *end = text.begin(); end != text.end();) {
        const char *const start = std::find_if_not(end, text.end(), isPlain);
        end = std::find_if(start, text.end(), isPlain);
        QTextCodec::ConverterState state;
        const QString letters = utf8->toUnicode(start, int(end - start), &state);
        if (state.invalidChars > 0 || state.remainingChars > 0 || letters.contains(QChar(0))) {
            return XmlFault{int(start - text.begin()), "no valid UTF-8"};
        }
    }
    return {};
}

class CNodeCheck : public pugi::xml_tree_walker {
public:
    CNodeCheck(const char *parsed, const QByteArray &text)
        : parsed(parsed), text(text.constData(), size_t(text.size())) {}

    bool for_each(pugi::xml_node &node) override {
        if (node.type() == pugi::node_doctype) {
            // The value begins behind the keyword, so the search goes back to the "<" that opens
            // the declaration.
            return Fail(text.rfind('<', OffsetOf(node.value())), "document types are not allowed");
        }
        if (node.type() != pugi::node_element) {
            return depth() > 0 || Fail(OffsetOf(node.value()), "text outside of the elements");
        }
        // Anything but an element at this depth has already ended the walk, so a previous sibling
        // is another root.
        if (depth() == 0 && node.previous_sibling()) {
            return Fail(OffsetOf(node.name()), "more than one root element");
        }
        if (depth() >= kDeepest) {
            return Fail(OffsetOf(node.name()), "elements are nested too deeply");
        }
        return CheckAttributes(node);
    }

    Fault fault;

private:
    size_t OffsetOf(const char *place) const { return size_t(place - parsed); }

    // Returning false ends the traversal, so the first fault is the one kept. The offset is capped
    // because a failed search yields npos.
    bool Fail(size_t offset, const char *reason) {
        fault = {int(std::min(offset, text.size())), reason};
        return false;
    }

    bool CheckAttributes(const pugi::xml_node &element) {
        names.clear();
        for (auto attribute = element.first_attribute(); attribute; attribute = attribute.next_attribute()) {
            names.emplace_back(attribute.name());
            if (!CheckValue(OffsetOf(attribute.value()))) {
                return false;
            }
        }
        // Sorting puts equal names side by side, which avoids comparing each pair. The views point
        // into the parsed buffer, so their data still gives an offset.
        std::sort(names.begin(), names.end());
        const auto twice = std::adjacent_find(names.begin(), names.end());
        return twice == names.end() || Fail(OffsetOf(twice->data()), "attribute given twice");
    }

    /// As it stands in the text, behind its quotation mark.
    bool CheckValue(size_t start) {
        // Read from the unchanged text, since parsing in place resolves escapes and overwrites
        // quotation marks. The character before the value tells which quotation mark ends it.
        const std::string_view value = text.substr(start, text.find(text[start - 1], start) - start);
        if (const size_t at = value.find('<'); at != std::string_view::npos) {
            return Fail(start + at, "attribute without an end");
        }
        for (size_t at = value.find('&'); at != std::string_view::npos; at = value.find('&', at + 1)) {
            if (!IsEscape(value.substr(at + 1))) {
                return Fail(start + at, "unknown entity");
            }
        }
        return true;
    }

    const char *const parsed;
    const std::string_view text;
    std::vector<std::string_view> names;
};

}  // namespace

QString XmlFault::Describe(const QByteArray &text) const {
    const QByteArray before = text.left(offset);
    const int column = QString::fromUtf8(before.mid(before.lastIndexOf('\n') + 1)).size() + 1;
    return QStringLiteral("Parse error at line %1, column %2:\n%3.")
        .arg(before.count('\n') + 1)
        .arg(column)
        .arg(QLatin1String(reason));
}

QByteArray XmlToUtf8(const QByteArray &xml) {
    if (QTextCodec::codecForUtfText(xml, nullptr)) {
        return xml.startsWith("\xef\xbb\xbf") ? xml.mid(3) : DecodeText(xml, nullptr).toUtf8();
    }
    if (xml.startsWith("<?xml")) {
        static const QRegularExpression kEncoding(QStringLiteral(R"(^[^>]*\sencoding\s*=\s*["']([\w.-]+))"));
        const QString name = kEncoding.match(QString::fromLatin1(xml.left(kLongestDeclaration))).captured(1);
        const QTextCodec *const codec = QTextCodec::codecForName(name.toLatin1());
        if (codec && codec->name() != "UTF-8") {
            return codec->toUnicode(xml).toUtf8();
        }
    }
    // Borrowed bytes have no capacity and may lack the closing 0, so they are copied.
    const bool isBorrowed = xml.capacity() == 0;
    return isBorrowed ? QByteArray(xml.constData(), xml.size()) : xml;
}

bool IsTooLarge(const QByteArray &text) {
    // An element that isn't empty counts twice, which leaves room for the text in it.
    return text.size() > kMostElements && (text.count('<') > kMostElements || text.count('=') > kMostAttributes);
}

std::optional<XmlFault> FindFault(const pugi::xml_node &document, const char *parsed, const QByteArray &text) {
    // The bytes are checked first, so that wrong UTF-8 is reported even when the parse produced no
    // nodes.
    if (const Fault fault = FindWrongByte(text)) {
        return fault;
    }
    if (!document.first_child()) {
        return XmlFault{text.size(), "unexpected end of the text"};
    }
    CNodeCheck check(parsed, text);
    pugi::xml_node(document).traverse(check);
    return check.fault;
}
