/*
 * Builds the output recursively: Put writes one value with its name, and PutChildren calls it
 * again one level deeper. A value that is still unresolved is copied as text, the others are put
 * together from their fields. Comments appear only in the formatted output, which also splits the
 * containers in the shared data on its way.
 */
#include "common/files/json/json_writer.h"

#include <algorithm>

#include "common/files/json/json_reader.h"
#include "common/files/json_text.h"

namespace {

QByteArray NewLine(int depth) {
    return '\n' + QByteArray(depth, '\t');
}

bool NeedsEscape(char c) {
    // Compared as unsigned, because the bytes of UTF-8 characters may be negative as char and
    // would pass for control characters.
    return c == '"' || c == '\\' || quint8(c) < ' ';
}

}  // namespace

void CJsonWriter::Put(const JsonNode &node, int depth, bool named) {
    JsonNode::Data &content = *node.data;
    if (formatted && !content.comment.isEmpty()) {
        PutComment(content.comment, depth);
    }
    if (named) {
        PutString(content.name, content.escapeName);
        output += formatted ? " : " : ":";
    }
    // Has to precede the checks below, since a malformed container turns into null here.
    if (formatted && content.IsContainer()) {
        CJsonReader::Resolve(content);
    }
    if (!content.resolved) {
        const int start = output.size();
        output += content.text;
        std::replace(output.begin() + start, output.end(), kJsonQuote, '"');
    } else if (content.IsContainer()) {
        PutChildren(node, depth);
    } else if (content.kind == JsonNode::String) {
        PutString(content.text, content.escapeText);
    } else {
        output += content.kind == JsonNode::Null ? QByteArray("null") : content.text;
    }
}

void CJsonWriter::PutChildren(const JsonNode &node, int depth) {
    const bool isObject = node.data->kind == JsonNode::Object;
    const QVector<JsonNode> &children = node.data->children;
    // Empty for a container without children, which then closes on the same line.
    const QByteArray newLine = formatted && !children.isEmpty() ? NewLine(depth + 1) : QByteArray();
    output += isObject ? '{' : '[';
    for (int i = 0; i < children.size(); ++i) {
        output += i > 0 ? "," : "";
        output += newLine;
        Put(children[i], depth + 1, isObject);
    }
    if (!newLine.isEmpty()) {
        output += NewLine(depth);
    }
    output += isObject ? '}' : ']';
}

void CJsonWriter::PutComment(const QByteArray &comment, int depth) {
    const QByteArray newLine = NewLine(depth);
    if (!comment.contains('\n')) {
        // The second line break keeps the value out of the comment.
        output += newLine + "//" + comment + newLine;
        return;
    }
    output += newLine + "/*";
    for (QByteArray line : comment.split('\n')) {
        if (line.endsWith('\r')) {
            line.chop(1);
        }
        output += newLine + '\t' + line;
    }
    output += newLine + "*/" + newLine;
}

void CJsonWriter::PutString(const QByteArray &text, bool escape) {
    output += '"';
    if (escape || std::none_of(text.begin(), text.end(), NeedsEscape)) {
        JsonEscapeString(text, escape, output);
    } else {
        // Escapes only what needs it: the bytes of é pass as they are, a quote gets its backslash.
        for (const char c : text) {
            JsonEscapeString(QByteArray(1, c), NeedsEscape(c), output);
        }
    }
    output += '"';
}
