/*
 * Writes the tree in document order without recursion, following the indices for first child, next
 * sibling and parent, where 0 means none. All output goes through Put, which copies into a buffer
 * that Grow enlarges. Going beyond the limit doesn't stop the writing at once: it sets tooLong,
 * which ends the walk after the current element and empties the result.
 */
#include "common/files/xml/xml_writer.h"

#include <algorithm>
#include <array>
#include <cstring>
#include <iterator>

#include "common/files/xml/element_tree.h"

namespace {

/// Serial devices frame their messages with control characters, and triggers hold such messages.
constexpr const char *kControls[] = {
    "",       "&#x1;",  "&#x2;",  "&#x3;",  "&#x4;",  "&#x5;",  "&#x6;",  "&#x7;",  "&#x8;",  "&#x9;",  "&#xa;",
    "&#xb;",  "&#xc;",  "&#xd;",  "&#xe;",  "&#xf;",  "&#x10;", "&#x11;", "&#x12;", "&#x13;", "&#x14;", "&#x15;",
    "&#x16;", "&#x17;", "&#x18;", "&#x19;", "&#x1a;", "&#x1b;", "&#x1c;", "&#x1d;", "&#x1e;", "&#x1f;",
};

/// What stands for a byte of a value in the text; plain bytes have none.
struct Escapes {
    std::array<const char *, 256> texts = {};

    constexpr Escapes() {
        for (size_t c = 0; c < std::size(kControls); c++) {
            texts[c] = kControls[c];
        }
        texts['"'] = "&quot;";
        texts['&'] = "&amp;";
        texts['<'] = "&lt;";
        texts['>'] = "&gt;";
    }
};
constexpr Escapes kEscapes;

}  // namespace

QByteArray CXmlWriter::Write(int indentation) {
    length = 0;
    tooLong = false;
    // Only a first guess from the size of the text that was read; Grow corrects it.
    Reserve(std::min(size_t(tree.text.size()) * 5 / 8, longest));
    int level = 0;
    quint32 element = tree.Root().index;
    while (element && !tooLong) {
        StartLine(level, indentation);
        if (PutStartTag(element)) {
            element = tree.elements[element].firstChild;
            level++;
            continue;
        }
        // Climbs from a last child, closing each parent on the way, until one has a next sibling.
        // Above the root the index becomes 0, and the walk ends if entry 0 has no next either.
        while (element && !tree.elements[element].next) {
            element = tree.elements[element].parent;
            if (element) {
                StartLine(--level, indentation);
                Put("</");
                Put(tree.Name({element}));
                Put(">\n");
            }
        }
        element = tree.elements[element].next;
    }
    output.resize(tooLong ? 0 : int(length));
    return output;
}

void CXmlWriter::StartLine(int level, int indentation) {
    static constexpr std::string_view kBlanks = "                                ";
    // A negative indentation gives no blanks.
    for (size_t missing = size_t(std::max(0, level * indentation)); missing > 0;) {
        const size_t part = std::min(missing, kBlanks.size());
        Put(kBlanks.substr(0, part));
        missing -= part;
    }
}

bool CXmlWriter::PutStartTag(quint32 index) {
    const CElementTree::Element &element = tree.elements[index];
    Put("<");
    Put(tree.Name({index}));
    for (quint32 i = element.firstAttribute; i; i = tree.attributes[i].next) {
        const CElementTree::Attribute &attribute = tree.attributes[i];
        Put(" ");
        Put(tree.Text(attribute.name, attribute.nameLength));
        Put("=\"");
        // Each value is written before the next is asked for, as they share one spare string.
        PutValue(tree.ValueOf(attribute, spare));
        Put("\"");
    }
    Put(element.firstChild ? ">\n" : "/>\n");
    return element.firstChild != 0;
}

// Copies plain stretches in one piece: for "a<b" it puts "a", then "&lt;", then "b".
void CXmlWriter::PutValue(std::string_view value) {
    size_t plain = 0;
    for (size_t i = 0; i < value.size(); i++) {
        const char *const escape = kEscapes.texts[quint8(value[i])];
        if (escape) {
            Put(value.substr(plain, i - plain));
            Put(escape);
            plain = i + 1;
        }
    }
    Put(value.substr(plain));
}

inline void CXmlWriter::Put(std::string_view part) {
    // length never exceeds the output's size, so the subtraction can't wrap around.
    if (part.size() > size_t(output.size()) - length) {
        Grow(part.size());
    }
    memcpy(target + length, part.data(), part.size());
    length += part.size();
}

void CXmlWriter::Grow(size_t room) {
    if (length + room > longest) {
        tooLong = true;
        length = 0;  // nobody will read what the rest of the element is written over
    }
    // Doubles up to the limit: with 60 bytes written, 10 to come and a limit of 100, it reserves
    // 100. The outer maximum makes the part fit even when it is longer than the limit itself.
    Reserve(std::max(length + room, std::min((length + room) * 2, longest)));
}

void CXmlWriter::Reserve(size_t size) {
    output.resize(int(size));
    // Fetched again after each resize, which may move the bytes.
    target = output.data();
}
