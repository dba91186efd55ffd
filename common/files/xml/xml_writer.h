#pragma once

#include <QByteArray>
#include <string>
#include <string_view>

class CElementTree;

/// Turns a tree into XML text: one element a line, without a declaration. Characters that XML can't hold are left out.
class CXmlWriter {
public:
    explicit CXmlWriter(const CElementTree &tree) : tree(tree) {}

    /// `indentation` is the number of blanks for each level.
    QByteArray Write(int indentation);

private:
    void StartLine(int level, int indentation);
    /// True when the element stays open for its children.
    bool PutStartTag(quint32 element);
    void PutValue(std::string_view value);
    void Put(std::string_view part);
    void Grow(size_t room);

    const CElementTree &tree;
    QByteArray output;
    char *target = nullptr;  ///< where the output's bytes lie
    size_t length = 0;
    std::string spare;
};
