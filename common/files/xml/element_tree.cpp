/*
 * Keeps an XML document in pugixml's tree and hands out its elements as small references that
 * point straight at the nodes. Read turns the bytes into UTF-8 and parses them in place, either up
 * to the start tag of a wanted element or whole; Write prints the tree back. References, and the
 * views that Name and Value return, point into the current content, so they end when Clear or Read
 * replaces it. Child remembers where its last search below a parent stopped, which keeps counting
 * loops over long lists fast.
 */
#include "common/files/xml/element_tree.h"

#include <QVarLengthArray>
#include <cstring>
#include <pugixml.hpp>
#include <unordered_map>

#include "common/files/xml/xml_checks.h"

namespace {

/// So many siblings are counted faster than their place is looked up.
constexpr int kShortList = 8;

/// A name with the closing 0 that pugixml needs.
class CName {
public:
    explicit CName(std::string_view name) {
        letters.append(name.data(), int(name.size()));
        letters.append('\0');
    }
    operator const char *() const { return letters.constData(); }

private:
    QVarLengthArray<char, 64> letters;
};

// A stored name that is shorter already differs at its closing 0, so the index behind it is never
// read. "VNDay" against "VN" agrees in two letters, then fails because a "D" follows.
bool IsSame(const char *stored, std::string_view name) {
    return std::strncmp(stored, name.data(), name.size()) == 0 && stored[name.size()] == 0;
}

pugi::xml_node NodeOf(ElementRef element) {
    return pugi::xml_node(element.node);
}

// Text, comments and the document node itself give the empty reference, so the root element has no
// parent here.
ElementRef RefOf(pugi::xml_node node) {
    return {node.type() == pugi::node_element ? node.internal_object() : nullptr};
}

pugi::xml_attribute FindAttribute(ElementRef element, std::string_view name) {
    pugi::xml_attribute attribute = NodeOf(element).first_attribute();
    while (attribute && !IsSame(attribute.name(), name)) {
        attribute = attribute.next_attribute();
    }
    return attribute;
}

/// Where the start tag of the first element with the name has ended, at the latest; -1 when the text doesn't show it.
int EndOfStart(const QByteArray &text, std::string_view name) {
    const QByteArray tag = '<' + QByteArray(name.data(), int(name.size()));
    for (int at = text.indexOf(tag); at >= 0; at = text.indexOf(tag, at + 1)) {
        // The next character must end the name: a search for "VNMode" passes over "VNModes".
        if (std::strchr(" \t\r\n/>", text.constData()[at + tag.size()])) {
            // Attribute values can't hold a bare "<", so the next one lies behind the whole start
            // tag.
            return text.indexOf('<', at + 1);
        }
    }
    return -1;
}

pugi::xml_node LastElement(pugi::xml_node node) {
    while (node.last_child().type() == pugi::node_element) {
        node = node.last_child();
    }
    return node;
}

struct TextWriter : pugi::xml_writer {
    void write(const void *data, size_t size) override {
        // Once set it stays set, so that no later, smaller piece is appended after a gap.
        isTooLong = isTooLong || size > size_t(CElementTree::kLongestText - text.size());
        if (!isTooLong) {
            text.append(static_cast<const char *>(data), int(size));
        }
    }

    QByteArray text;
    bool isTooLong = false;
};

}  // namespace

struct CElementTree::Content {
    /// Where the last search among an element's children stopped.
    struct Search {
        pugi::xml_node child;
        // How many matching siblings stand before child, which is its index.
        int number = 0;
        bool anyName = false;
    };

    /// `isCut`: elements may still be open at the end of the text.
    std::optional<XmlFault> Parse(const QByteArray &text, bool isCut) {
        if (IsTooLarge(text)) {
            return XmlFault{0, "too many elements or attributes"};
        }
        // With its closing 0, since the parser gives up the last byte for one.
        parsed = QByteArray(text.constData(), text.size() + 1);
        constexpr unsigned kOptions = pugi::parse_default | pugi::parse_doctype | pugi::parse_fragment;
        const pugi::xml_parse_result result =
            document.load_buffer_inplace(parsed.data(), size_t(parsed.size()), kOptions, pugi::encoding_utf8);
        // Elements left open are reported at the end of the text. A mismatch further up is a real
        // fault, even in a cut text.
        const bool staysOpen = result.status == pugi::status_end_element_mismatch && result.offset >= text.size() - 1;
        if (!result && !(isCut && staysOpen)) {
            return XmlFault{int(result.offset), result.description()};
        }
        return FindFault(document, parsed.constData(), text);
    }

    QByteArray parsed;  ///< what was read; the document's names and values lie in it
    // Declared after parsed, so it is destroyed before the bytes that it points into.
    pugi::xml_document document;
    // The remembered places stay right because nodes are only added at the end of a parent, never
    // removed or renamed.
    std::unordered_map<pugi::xml_node_struct *, Search> searches;  ///< by parent
};

CElementTree::CElementTree() : content(std::make_unique<Content>()) {}
CElementTree::~CElementTree() = default;
// Only the pointer moves and the nodes stay where they are, so references remain valid for the new
// owner.
CElementTree::CElementTree(CElementTree &&) noexcept = default;
CElementTree &CElementTree::operator=(CElementTree &&) noexcept = default;

void CElementTree::Clear() {
    content = std::make_unique<Content>();
}

// The former document is gone even when reading fails.
bool CElementTree::Read(const QByteArray &xml, std::string_view last, QString &error) {
    Clear();
    const QByteArray text = XmlToUtf8(xml);
    const int end = last.empty() ? -1 : EndOfStart(text, last);
    // The name may have been found inside a comment. Then the last open element is another one,
    // and the whole text is parsed instead.
    if (end >= 0 && !content->Parse(text.left(end), true) && IsSame(LastElement(content->document).name(), last)) {
        return true;
    }
    const std::optional<XmlFault> fault = content->Parse(text, false);
    if (fault) {
        error = fault->Describe(text);
    }
    return !fault;
}

QByteArray CElementTree::Write(int indentation) const {
    TextWriter writer;
    // Prints the root element alone; a doctype or comment beside it isn't written.
    NodeOf(Root()).print(writer, QByteArray(indentation, ' ').constData(), pugi::format_indent, pugi::encoding_utf8);
    if (writer.isTooLong || IsTooLarge(writer.text)) {
        return {};
    }
    writer.text.replace(" />\n", "/>\n");
    return writer.text;
}

ElementRef CElementTree::Root() const {
    return RefOf(content->document.document_element());
}

// For the empty parent the element is added at the top level. Root returns the first one there, so
// a second would not be written.
ElementRef CElementTree::Append(ElementRef parent, std::string_view name) {
    return RefOf((parent ? NodeOf(parent) : content->document.root()).append_child(CName(name)));
}

std::string_view CElementTree::Name(ElementRef element) {
    return NodeOf(element).name();
}

ElementRef CElementTree::Parent(ElementRef element) {
    return RefOf(NodeOf(element).parent());
}

ElementRef CElementTree::Next(ElementRef element) {
    return RefOf(NodeOf(element).next_sibling(NodeOf(element).name()));
}

ElementRef CElementTree::Child(ElementRef parent, std::string_view name, int n) {
    const bool anyName = name.empty();
    const auto counts = [&](pugi::xml_node child) { return anyName ? bool(RefOf(child)) : IsSame(child.name(), name); };
    Content::Search search{NodeOf(parent).first_child(), 0, anyName};
    // A new entry has no child, which matches nothing below, so the search then starts at the
    // first sibling.
    Content::Search *const before = n >= kShortList ? &content->searches[parent.node] : nullptr;
    // After a search for number 20, one for 21 goes on from there, while one for 15 starts anew.
    // The remembered child must match the name too, since its number counts only siblings of that
    // name.
    if (before && before->number <= n && before->anyName == anyName && counts(before->child)) {
        search = *before;
    }
    for (; search.child; search.child = search.child.next_sibling()) {
        if (!counts(search.child)) {
            continue;
        }
        if (search.number == n) {
            break;
        }
        search.number++;
    }
    // A search past the end stores nothing, so the last hit remains.
    if (before && search.child) {
        *before = search;
    }
    return RefOf(search.child);
}

// No value means that the attribute is absent; an attribute with empty text gives an empty view.
std::optional<std::string_view> CElementTree::Value(ElementRef element, std::string_view name) {
    const pugi::xml_attribute attribute = FindAttribute(element, name);
    return attribute ? std::optional<std::string_view>(attribute.value()) : std::nullopt;
}

void CElementTree::SetValue(ElementRef element, std::string_view name, std::string_view value) {
    pugi::xml_attribute attribute = FindAttribute(element, name);
    if (!attribute) {
        attribute = NodeOf(element).append_attribute(CName(name));
    }
    attribute.set_value(value.data(), value.size());
}
