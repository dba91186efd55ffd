#pragma once

#include <QByteArray>
#include <QString>
#include <memory>
#include <optional>
#include <string_view>

namespace pugi {
struct xml_node_struct;
}

/// A place in a CElementTree: cheap to copy, valid as long as the tree isn't cleared, also after the tree was moved.
/// The empty one stands for "no element".
struct ElementRef {
    pugi::xml_node_struct *node = nullptr;

    explicit operator bool() const { return node; }
    bool operator==(ElementRef other) const { return node == other.node; }
    bool operator!=(ElementRef other) const { return node != other.node; }
};

/// XML elements with attributes, parsed, held and written by pugixml. Names and values are UTF-8; a view that the tree
/// returns is valid until it is written to.
class CElementTree {
public:
    /// The longest XML text that is read or written, so that whatever was saved can be opened again. Hours of recorded
    /// levels fit in, and so does its hexadecimal form in a byte array.
    static constexpr int kLongestText = 1000 * 1024 * 1024;

    CElementTree();
    ~CElementTree();
    CElementTree(CElementTree &&) noexcept;
    CElementTree &operator=(CElementTree &&) noexcept;

    void Clear();
    /// Replaces the tree by that of the text, or, when `last` isn't empty, of the text up to the start tag of the first
    /// element with that name. Texts between tags, comments and processing instructions are passed over; document types
    /// are refused. On failure the tree is to be thrown away, and `error` is "Parse error at line ...".
    bool Read(const QByteArray &xml, std::string_view last, QString &error);
    /// One element a line, with so many blanks for each level. Empty when Read would refuse the text as too large.
    QByteArray Write(int indentation) const;

    ElementRef Root() const;
    /// Adds the last child of `parent`; the empty parent takes the root.
    ElementRef Append(ElementRef parent, std::string_view name);

    static std::string_view Name(ElementRef element);
    static ElementRef Parent(ElementRef element);
    /// The next sibling with the same name.
    static ElementRef Next(ElementRef element);
    /// Child number n among those with the name, or among all for an empty name. Asking for 0, 1, 2... costs no more
    /// than walking from sibling to sibling.
    ElementRef Child(ElementRef parent, std::string_view name, int n);

    static std::optional<std::string_view> Value(ElementRef element, std::string_view name);
    static void SetValue(ElementRef element, std::string_view name, std::string_view value);

private:
    struct Content;
    std::unique_ptr<Content> content;
};
