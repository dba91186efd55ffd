#pragma once

#include "common/files/json/json_data.h"

/// Takes JSON texts apart for JsonNode, one level at a time.
class CJsonReader {
public:
    /// Drops blanks and comments and marks the escaped quotes. Leaves a null node unless the text is one array or
    /// object.
    static void Start(const QByteArray &text, JsonNode::Data &node);

    /// Splits a container into its members, or a string into its characters.
    static void Resolve(JsonNode::Data &node);

private:
    static void ResolveMembers(JsonNode::Data &node);
    static JsonNode Member(const QByteArray &text);
    static void MakeNull(JsonNode::Data &node);
};
