#pragma once

#include <QByteArray>
#include <QExplicitlySharedDataPointer>
#include <QVector>

/// A JSON value: what the remote control programs and the desks tell each other. Copies share their content until one
/// of them is changed. A parsed text is taken apart only where it is looked at, so a message that is only passed on
/// keeps its bytes. Texts are bytes (UTF-8); not for use by two threads at once.
class JsonNode {
public:
    enum Kind : quint8 { Null, String, Number, Boolean, Array, Object };

    JsonNode() : JsonNode(Null) {}
    explicit JsonNode(Kind kind);

    /// Named values, for AppendChild of an object.
    JsonNode(const QByteArray &name, int value) : JsonNode(name, qint64(value)) {}
    JsonNode(const QByteArray &name, quint8 value) : JsonNode(name, qint64(value)) {}
    JsonNode(const QByteArray &name, qint64 value);
    JsonNode(const QByteArray &name, double value);
    JsonNode(const QByteArray &name, bool value);
    /// With `escape` every byte above 0x7E goes out as an escape of its own, which older readers need; without it only
    /// quotes, backslashes and control characters do, and the other side sees the characters.
    JsonNode(const QByteArray &name, const QByteArray &value, bool escape = true);
    /// A text literal is a text, not a flag.
    JsonNode(const QByteArray &name, const char *value) : JsonNode(name, QByteArray(value)) {}

    JsonNode(const JsonNode &other);
    JsonNode(JsonNode &&other) noexcept;
    JsonNode &operator=(const JsonNode &other);
    JsonNode &operator=(JsonNode &&other) noexcept;
    ~JsonNode();

    /// Never fails: a text that is no object or array gives a null node.
    static JsonNode Parse(const QByteArray &text);

    Kind GetKind() const;
    QByteArray GetName() const;
    void SetName(const QByteArray &name);

    /// Adds a child to an array or object; any other kind stays as it is.
    void AppendChild(const JsonNode &child);
    /// The children of an array or object, in their order.
    const QVector<JsonNode> &Children() const;
    /// The first child with that name, or nullptr. It lives as long as this node is unchanged.
    const JsonNode *FindChild(const QByteArray &name) const;

    qint64 ToInt() const;
    double ToDouble() const;
    bool ToBool() const;
    QByteArray ToText() const;

    /// The text of an array or object without any blanks; empty for other kinds. `capacity` is only a hint.
    QByteArray Write(int capacity = 256) const;
    /// The same with line breaks and tabs.
    QByteArray WriteFormatted(int capacity = 2048) const;

private:
    struct Data;
    friend class CJsonReader;
    friend class CJsonWriter;

    QExplicitlySharedDataPointer<Data> data;
};
