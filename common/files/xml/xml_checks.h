#pragma once

#include <QByteArray>
#include <QString>
#include <optional>

namespace pugi {
class xml_node;
}

// What stands around the parser: pugixml is fast because it forgives, but a damaged show must not open as if it were
// whole, and a hostile one must not fill the memory.

struct XmlFault {
    int offset;  ///< in the text
    const char *reason;

    /// "Parse error at line ..."
    QString Describe(const QByteArray &text) const;
};

/// Text in another encoding, as its mark or declaration says, in UTF-8 without a mark and with a closing 0.
QByteArray XmlToUtf8(const QByteArray &xml);

/// Whether the tree of the text would take more memory than any show does.
bool IsTooLarge(const QByteArray &text);

/// Looks at a document that was parsed in place from `parsed`, a copy of `text`.
std::optional<XmlFault> FindFault(const pugi::xml_node &document, const char *parsed, const QByteArray &text);
