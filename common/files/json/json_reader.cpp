/*
 * Reads JSON lazily. Start strips the whole text once and stores it unresolved in the root; a
 * later Resolve cuts one container into children, each with its own slice of the text, and strings
 * and containers among them stay unresolved in turn. Comments are taken out with their offsets and
 * handed down, split by split, to the member they stand in front of. A member that can't be read
 * becomes a null node instead of raising an error.
 */
#include "common/files/json/json_reader.h"

#include <algorithm>

#include "common/files/json_text.h"

namespace {

// 64 brackets may be open at once; the 65th stops the stripper. This also bounds how deep
// CJsonWriter recurses into a parsed text.
constexpr int kDeepest = 64;

/// Copies a text without its blanks and comments.
class CStripper {
public:
    explicit CStripper(const QByteArray &text) : cursor(text.constData()), end(cursor + text.size()) {
        output.reserve(text.size());
    }

    // Stops at the first byte that can't stand outside a string, such as a control character or
    // one above '~'. The output is then cut short, and Start judges what is there.
    void Run() {
        while (cursor < end) {
            const char c = *cursor;
            if (c == ' ' || c == '\t' || c == '\r' || c == '\n') {
                cursor++;
            } else if (c == '"') {
                CopyString();
            } else if (c == '/' || c == '#') {
                if (!TakeComment()) {
                    return;
                }
            } else if (c < ' ' || c > '~' || !CountDepth(c)) {
                return;
            } else {
                output += c;
                cursor++;
            }
        }
    }

    QByteArray output;
    // Each comment with the number of output bytes in front of it: when "one" is the comment
    // behind the comma of [1,2], its position is 3.
    QVector<QPair<int, QByteArray>> comments;

private:
    bool CountDepth(char c) {
        depth += c == '[' || c == '{' ? 1 : 0;
        depth -= c == ']' || c == '}' ? 1 : 0;
        return depth <= kDeepest;
    }

    // A backslash takes the next byte along, so an escaped backslash in front of a quote doesn't
    // hide the end of the string.
    void CopyString() {
        output += *cursor++;
        while (cursor < end) {
            const char c = *cursor++;
            if (c == '\\' && cursor < end) {
                output += c;
                output += *cursor == '"' ? kJsonQuote : *cursor;
                // A raw byte 1 is dropped, since it would later turn into a quote.
                cursor++;
            } else if (c != kJsonQuote) {
                output += c;
            }
            if (c == '"') {
                return;
            }
        }
    }

    bool TakeComment() {
        const QByteArray rest = QByteArray::fromRawData(cursor, int(end - cursor));
        const bool block = rest.startsWith("/*");
        if (!block && !rest.startsWith("//") && !rest.startsWith('#')) {
            return false;
        }
        const int opening = rest.startsWith('#') ? 1 : 2;
        const int closing = block ? rest.indexOf("*/", opening) : rest.indexOf('\n', opening);
        if (block && closing < 0) {
            return false;
        }
        const int length = (closing < 0 ? rest.size() : closing) - opening;
        comments.append({output.size(), QByteArray(cursor + opening, length).trimmed()});
        cursor = closing < 0 ? end : cursor + closing + (block ? 2 : 1);
        return true;
    }

    const char *cursor;
    const char *end;
    int depth = 0;
};

// The size keeps a lone quote from counting as both ends.
bool IsEnclosed(const QByteArray &text, char opening, char closing) {
    return text.size() >= 2 && text[0] == opening && text[text.size() - 1] == closing;
}

/// Digits of one kind from a position; returns the position behind them.
template <typename IsDigit>
int SkipDigits(const QByteArray &text, int position, IsDigit isDigit) {
    while (position < text.size() && isDigit(text[position])) {
        position++;
    }
    return position;
}

// Accepts more than JSON does: .5 and 5. pass, but a lone point fails for want of digits. In
// -1.5e3 the whole part ends at 2, the fraction runs from 3 to 4, and the exponent brings the
// position to 6, the size.
bool IsNumber(const QByteArray &text) {
    const auto decimal = [](char c) { return c >= '0' && c <= '9'; };
    const auto octal = [](char c) { return c >= '0' && c <= '7'; };
    const auto hexadecimal = [&](char c) { return decimal(c) || (c >= 'a' && c <= 'f') || (c >= 'A' && c <= 'F'); };

    const int first = text.startsWith('-') || text.startsWith('+') ? 1 : 0;
    const QByteArray prefix = text.mid(first, 2).toLower();
    if (prefix == "0x") {
        return text.size() > first + 2 && SkipDigits(text, first + 2, hexadecimal) == text.size();
    }
    // A zero with another digit behind it means octal: 017 passes, 08 and 01.5 don't.
    if (prefix.size() == 2 && prefix[0] == '0' && decimal(prefix[1])) {
        return SkipDigits(text, first, octal) == text.size();
    }
    int position = SkipDigits(text, first, decimal);
    int digits = position - first;
    if (text.mid(position, 1) == ".") {
        const int fraction = position + 1;
        position = SkipDigits(text, fraction, decimal);
        digits += position - fraction;
    }
    if (digits > 0 && text.mid(position, 1).toLower() == "e") {
        position++;
        const QByteArray sign = text.mid(position, 1);
        position += sign == "-" || sign == "+" ? 1 : 0;
        const int exponent = position;
        position = SkipDigits(text, exponent, decimal);
        return position > exponent && position == text.size();
    }
    return digits > 0 && position == text.size();
}

/// The characters of a string or name without its quotes; `escaped` tells whether there was an escape.
QByteArray Characters(const QByteArray &quoted, bool &escaped) {
    QByteArray text;
    text.reserve(quoted.size());
    const char *const end = quoted.constData() + quoted.size() - 1;
    for (const char *cursor = quoted.constData() + 1; cursor < end; ++cursor) {
        if (*cursor != '\\') {
            text += *cursor;
            continue;
        }
        // Kept with the text, so that the writer escapes it again.
        escaped = true;
        cursor++;
        JsonUnescapeChar(cursor, end, text);
    }
    return text;
}

}  // namespace

void CJsonReader::Start(const QByteArray &text, JsonNode::Data &node) {
    CStripper stripper(text);
    stripper.Run();
    const QByteArray &stripped = stripper.output;
    const bool isObject = IsEnclosed(stripped, '{', '}');
    // A comment whose position is the full size stands behind the closing bracket; the node then
    // stays null.
    const bool commentBehind = !stripper.comments.isEmpty() && stripper.comments.last().first == stripped.size();
    if ((!isObject && !IsEnclosed(stripped, '[', ']')) || commentBehind) {
        return;
    }
    node.kind = isObject ? JsonNode::Object : JsonNode::Array;
    node.text = stripped;
    node.resolved = false;
    for (const auto &[position, comment] : stripper.comments) {
        // Position 0 is in front of the opening bracket, so the comment is the node's own. The
        // others wait until the members are known.
        if (position == 0) {
            node.comment += (node.comment.isEmpty() ? "" : "\n") + comment;
        } else {
            node.innerComments.append({position, comment});
        }
    }
}

void CJsonReader::Resolve(JsonNode::Data &node) {
    if (node.resolved) {
        return;
    }
    node.resolved = true;
    if (node.IsContainer()) {
        ResolveMembers(node);
    } else {
        node.text = Characters(node.text, node.escapeText);
    }
}

// Cuts at the commas of this level. In {"a":1,"b":[2,3]} the first comma is at 6, so the first
// member runs from 1 to 6; the next search finds none, and the second member runs up to the
// closing brace.
void CJsonReader::ResolveMembers(JsonNode::Data &node) {
    const QByteArray text = node.text;
    const QVector<QPair<int, QByteArray>> comments = node.innerComments;
    node.text.clear();
    node.innerComments.clear();
    if (text.size() < 3) {
        return;
    }
    int nextComment = 0;
    for (int start = 1, comma = 0; comma >= 0; start = comma + 1) {
        comma = JsonFindNextComma(text, start);
        const int end = comma < 0 ? text.size() - 1 : comma;
        const QByteArray member = text.mid(start, end - start);
        const int colon = JsonFindNextColon(member, 0);
        // An object needs a colon in each member, an array allows none. One member that breaks
        // this makes the whole container null and discards the children found so far. A comma in
        // front of a closing brace does it too, as it leaves an empty member.
        if ((colon >= 0) != (node.kind == JsonNode::Object)) {
            MakeNull(node);
            return;
        }
        JsonNode child = Member(member.mid(colon + 1));
        JsonNode::Data &content = *child.data;
        // The name still has its quotes here, so it takes at least two bytes.
        if (colon >= 2) {
            content.name = Characters(member.left(colon), content.escapeName);
        }
        const int valueStart = start + colon + 1;
        // Comments and members are both in text order, so one index serves the whole loop. The
        // bound is at least one past the value's start, so that a comment in front of an empty
        // value is taken as well.
        for (; nextComment < comments.size() && comments[nextComment].first < std::max(end, valueStart + 1);
             nextComment++) {
            const auto &[position, comment] = comments[nextComment];
            if (position <= valueStart) {
                content.comment += (content.comment.isEmpty() ? "" : "\n") + comment;
            } else if (content.IsContainer()) {
                // Counted from the child's own opening bracket: position 2 in [[1]] becomes 1 in
                // [1].
                content.innerComments.append({position - valueStart, comment});
            }
        }
        node.children.append(child);
    }
}

// Numbers and flags need no resolving and keep their spelling, so 0x1F is written as it was read.
JsonNode CJsonReader::Member(const QByteArray &text) {
    JsonNode member(JsonNode::Null);
    JsonNode::Data &content = *member.data;
    content.text = text;
    // The next quote must be the last byte, or two strings side by side would pass for one.
    if (IsEnclosed(text, '"', '"') && text.indexOf('"', 1) == text.size() - 1) {
        content.kind = JsonNode::String;
        content.resolved = false;
    } else if (IsEnclosed(text, '{', '}')) {
        content.kind = JsonNode::Object;
        content.resolved = false;
    } else if (IsEnclosed(text, '[', ']')) {
        content.kind = JsonNode::Array;
        content.resolved = false;
    } else if (text == "true" || text == "false") {
        content.kind = JsonNode::Boolean;
    } else if (IsNumber(text)) {
        content.kind = JsonNode::Number;
    } else {
        MakeNull(content);
    }
    return member;
}

// Leaves name and comment alone, so a null member keeps its place in an object.
void CJsonReader::MakeNull(JsonNode::Data &node) {
    node.kind = JsonNode::Null;
    node.text = "null";
    node.children.clear();
}
