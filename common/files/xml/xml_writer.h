#pragma once

#include <QByteArray>
#include <string>
#include <string_view>

#include "common/files/xml/element_tree.h"

/// Turns a tree into XML text: one element a line, without a declaration.
class CXmlWriter {
public:
    explicit CXmlWriter(const CElementTree &tree, size_t longest = CElementTree::kLongestText)
        : tree(tree), longest(longest) {}

    /// `indentation` is the number of blanks for each level. A text that would be too long is empty.
    QByteArray Write(int indentation);

private:
    void StartLine(int level, int indentation);
    /// True when the element stays open for its children.
    bool PutStartTag(quint32 element);
    void PutValue(std::string_view value);
    void Put(std::string_view part);
    void Grow(size_t room);
    void Reserve(size_t size);

    const CElementTree &tree;
    const size_t longest;
    bool tooLong = false;
    QByteArray output;
    char *target = nullptr;  ///< where the output's bytes lie
    size_t length = 0;
    std::string spare;
};
