#pragma once

#include <QByteArray>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// A place in a CElementTree: a number, cheap to copy, valid as long as the tree isn't cleared, also after the tree was
/// moved. The empty one stands for "no element".
struct ElementRef {
    quint32 index = 0;

    explicit operator bool() const { return index != 0; }
    bool operator==(ElementRef other) const { return index == other.index; }
    bool operator!=(ElementRef other) const { return index != other.index; }
};

/// Elements with attributes, kept in a few large arrays so that a document with a million elements is built, searched
/// and thrown away quickly. Names and values are UTF-8; a view that the tree returns is valid until it is written to.
class CElementTree {
public:
    /// The longest XML text that is read or written, so that whatever was saved can be opened again. Hours of recorded
    /// levels fit in, and so does its hexadecimal form in a byte array.
    static constexpr int kLongestText = 1000 * 1024 * 1024;

    CElementTree() { Clear(); }

    void Clear();
    ElementRef Root() const { return {elements[0].firstChild}; }

    /// Adds the last child of `parent`; the empty parent takes the root.
    ElementRef Append(ElementRef parent, std::string_view name);

    std::string_view Name(ElementRef element) const;
    ElementRef Parent(ElementRef element) const { return {elements[element.index].parent}; }
    ElementRef Next(ElementRef element) const { return {elements[element.index].next}; }

    /// Child number n among those with the name, or among all for an empty name. Asking for 0, 1, 2... costs no more
    /// than walking from sibling to sibling.
    ElementRef Child(ElementRef parent, std::string_view name, int n);

    /// The text of an attribute. `spare` is only used for the few texts that contain XML escapes.
    std::optional<std::string_view> Value(ElementRef element, std::string_view name, std::string &spare) const;
    void SetValue(ElementRef element, std::string_view name, std::string_view value);

private:
    friend class CXmlReader;
    friend class CXmlWriter;

    struct Element {
        quint32 name = 0;
        quint32 nameLength = 0;
        quint32 parent = 0;
        quint32 firstChild = 0;
        quint32 lastChild = 0;
        quint32 next = 0;
        quint32 firstAttribute = 0;
        // Where the last search among the children stopped.
        quint32 found = 0;
        quint32 foundNumber : 31;
        quint32 foundAnyName : 1;

        Element() : foundNumber(0), foundAnyName(0) {}
    };

    struct Attribute {
        quint32 name = 0;
        quint32 value = 0;
        quint32 next = 0;
        quint32 length : 31;
        quint32 escaped : 1;  ///< the value still has the escapes and line ends of the XML text
        quint16 nameLength = 0;

        Attribute() : length(0), escaped(0) {}
    };

    std::string_view Text(quint32 start, quint32 length) const { return {text.constData() + start, length}; }
    std::string_view ValueOf(const Attribute &attribute, std::string &spare) const;
    quint32 Keep(std::string_view part);
    /// Makes the element the last child of its parent; returns its index.
    quint32 Add(const Element &element);
    quint32 FindAttribute(ElementRef element, std::string_view name) const;

    QByteArray text;                    ///< the document as it was read, followed by what was added
    std::vector<Element> elements;      ///< the first one is the document, parent of the root
    std::vector<Attribute> attributes;  ///< the first one means "none"
};
