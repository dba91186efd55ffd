#include "common/files/xml/xml_writer.h"

#include <algorithm>
#include <array>
#include <cstring>

#include "common/files/xml/element_tree.h"

namespace {

/// What stands for a byte of a value in the text; plain bytes have none.
struct Escapes {
    std::array<const char *, 256> texts = {};

    constexpr Escapes() {
        for (size_t c = 0; c < 0x20; c++) {
            texts[c] = "";
        }
        texts['\t'] = "&#x9;";
        texts['\n'] = "&#xa;";
        texts['\r'] = "&#xd;";
        texts['"'] = "&quot;";
        texts['&'] = "&amp;";
        texts['<'] = "&lt;";
        texts['>'] = "&gt;";
    }
};
constexpr Escapes kEscapes;

constexpr size_t kLargestText = 0x7fffff00;

}  // namespace

QByteArray CXmlWriter::Write(int indentation) {
    length = 0;
    Grow(size_t(tree.text.size()) * 5 / 8);
    int level = 0;
    quint32 element = tree.Root().index;
    while (element) {
        StartLine(level, indentation);
        if (PutStartTag(element)) {
            element = tree.elements[element].firstChild;
            level++;
            continue;
        }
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
    output.resize(int(length));
    return output;
}

void CXmlWriter::StartLine(int level, int indentation) {
    static constexpr std::string_view kBlanks = "                                ";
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
        PutValue(tree.ValueOf(attribute, spare));
        Put("\"");
    }
    Put(element.firstChild ? ">\n" : "/>\n");
    return element.firstChild != 0;
}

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
    if (part.size() > size_t(output.size()) - length) {
        Grow(part.size());
    }
    memcpy(target + length, part.data(), part.size());
    length += part.size();
}

void CXmlWriter::Grow(size_t room) {
    if (length + room > kLargestText) {
        qBadAlloc();
    }
    output.resize(int(std::min((length + room) * 2, kLargestText)));
    target = output.data();
}
