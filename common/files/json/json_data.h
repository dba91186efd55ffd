#pragma once

#include <QPair>
#include <QSharedData>
#include <QVector>

#include "common/files/json_node.h"

/// The content that copies of a JsonNode share.
struct JsonNode::Data : QSharedData {
    Kind kind = Null;
    QByteArray name;
    bool escapeName = false;

    /// The value as text. A string or container that was parsed and never looked at has its JSON text here, in which
    /// the byte 1 stands for an escaped quote.
    QByteArray text;
    bool escapeText = false;
    bool resolved = true;

    QByteArray comment;
    /// Comments within an unresolved container, with their places in its text.
    QVector<QPair<int, QByteArray>> innerComments;

    QVector<JsonNode> children;

    bool IsContainer() const { return kind == Array || kind == Object; }
};
