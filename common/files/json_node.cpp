/*
 * Gives typed access to a JSON value whose content is shared between copies. Parse only stores the
 * stripped text; the accessors let CJsonReader take it apart on demand, which changes the shared
 * data even from const methods. SetName and AppendChild detach first, because the explicitly
 * shared pointer doesn't do so by itself. Both ways of writing hand the node to a CJsonWriter.
 */
#include "common/files/json_node.h"

#include <charconv>
#include <cmath>
#include <limits>

#include "common/files/json/json_data.h"
#include "common/files/json/json_reader.h"
#include "common/files/json/json_writer.h"

namespace {

/// The number that a text begins with, 0 when it begins with none.
double LeadingNumber(const QByteArray &text) {
    const char *start = text.constData();
    const char *const end = start + text.size();
    // std::from_chars accepts no leading blanks, plus sign or 0x, so these are handled here: "
    // 0x1F" gives 31, and "12 dB" gives 12.
    while (start < end && (*start == ' ' || (*start >= '\t' && *start <= '\r'))) {
        start++;
    }
    const bool negative = start < end && *start == '-';
    start += start < end && (*start == '-' || *start == '+') ? 1 : 0;
    const bool hexadecimal = end - start > 2 && start[0] == '0' && (start[1] == 'x' || start[1] == 'X');
    double number = 0;
    std::from_chars(hexadecimal ? start + 2 : start, end, number,
                    hexadecimal ? std::chars_format::hex : std::chars_format::general);
    return negative ? -number : number;
}

}  // namespace

JsonNode::JsonNode(Kind kind) : data(new Data) {
    data->kind = kind;
}

JsonNode::JsonNode(const QByteArray &name, qint64 value) : JsonNode(Number) {
    SetName(name);
    data->text = QByteArray::number(value);
}

JsonNode::JsonNode(const QByteArray &name, double value) : JsonNode(Number) {
    SetName(name);
    // JSON has no infinity or NaN, so they become 0. With 15 digits 0.1 stays short, but the sum
    // of 0.1 and 0.2 goes out as 0.3.
    data->text = QByteArray::number(std::isfinite(value) ? value : 0, 'g', std::numeric_limits<double>::digits10);
}

JsonNode::JsonNode(const QByteArray &name, bool value) : JsonNode(Boolean) {
    SetName(name);
    data->text = value ? "true" : "false";
}

JsonNode::JsonNode(const QByteArray &name, const QByteArray &value, bool escape) : JsonNode(String) {
    SetName(name);
    data->text = value;
    data->escapeText = escape;
}

// Defaulted here because Data is incomplete in the header.
JsonNode::JsonNode(const JsonNode &other) = default;
JsonNode::JsonNode(JsonNode &&other) noexcept = default;
JsonNode &JsonNode::operator=(const JsonNode &other) = default;
JsonNode &JsonNode::operator=(JsonNode &&other) noexcept = default;
JsonNode::~JsonNode() = default;

JsonNode JsonNode::Parse(const QByteArray &text) {
    JsonNode node;
    CJsonReader::Start(text, *node.data);
    return node;
}

JsonNode::Kind JsonNode::GetKind() const {
    return data->kind;
}

QByteArray JsonNode::GetName() const {
    return data->name;
}

void JsonNode::SetName(const QByteArray &name) {
    data.detach();
    data->name = name;
    data->escapeName = true;
}

void JsonNode::AppendChild(const JsonNode &child) {
    if (!data->IsContainer()) {
        return;
    }
    // A child added to an unresolved container would be left out by Write, which copies the old
    // text.
    CJsonReader::Resolve(*data);
    const JsonNode added = child;  // keeps a node that is added to itself apart from its copy
    data.detach();
    data->children.append(added);
}

const QVector<JsonNode> &JsonNode::Children() const {
    CJsonReader::Resolve(*data);
    return data->children;
}

const JsonNode *JsonNode::FindChild(const QByteArray &name) const {
    for (const JsonNode &child : Children()) {
        // Names are unescaped when the parent is split, so the values of the children can stay
        // unresolved.
        if (child.data->name == name) {
            return &child;
        }
    }
    return nullptr;
}

qint64 JsonNode::ToInt() const {
    // Just below 2 to the power of 63, as converting a double beyond the range of qint64 is
    // undefined. NaN is checked separately because clamp lets it through. Whole numbers above 2 to
    // the power of 53 may lose their last digits in the double.
    constexpr double kLimit = 9.2e18;
    const double number = ToDouble();
    return std::isnan(number) ? 0 : qint64(std::clamp(number, -kLimit, kLimit));
}

double JsonNode::ToDouble() const {
    CJsonReader::Resolve(*data);
    switch (data->kind) {
        case Number:
        case String:
            return LeadingNumber(data->text);
        case Boolean:
            return ToBool() ? 1 : 0;
        default:
            return 0;
    }
}

bool JsonNode::ToBool() const {
    constexpr double kSmallestTrue = 0.00001;
    if (data->kind == Number) {
        return std::abs(ToDouble()) >= kSmallestTrue;
    }
    return data->kind == Boolean && data->text == "true";
}

QByteArray JsonNode::ToText() const {
    CJsonReader::Resolve(*data);
    return data->text;
}

QByteArray JsonNode::Write(int capacity) const {
    if (!data->IsContainer()) {
        return {};
    }
    CJsonWriter writer(capacity, false);
    writer.Put(*this, 0, false);
    return writer.output;
}

QByteArray JsonNode::WriteFormatted(int capacity) const {
    if (!data->IsContainer()) {
        return {};
    }
    // A malformed container inside comes out as null here, while Write copies its text as long as
    // it is unresolved.
    CJsonWriter writer(capacity, true);
    writer.Put(*this, 0, false);
    return writer.output;
}
