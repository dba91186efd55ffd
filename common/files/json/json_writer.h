#pragma once

#include "common/files/json/json_data.h"

/// Writes the text of a JsonNode, in one line or laid out with tabs.
class CJsonWriter {
public:
    CJsonWriter(int capacity, bool formatted) : formatted(formatted) { output.reserve(capacity); }

    /// `named` is true for the members of an object.
    void Put(const JsonNode &node, int depth, bool named);

    QByteArray output;

private:
    void PutChildren(const JsonNode &node, int depth);
    void PutComment(const QByteArray &comment, int depth);
    void PutString(const QByteArray &text, bool escape);

    const bool formatted;
};
