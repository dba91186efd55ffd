#pragma once

#include <QByteArray>
#include <QString>
#include <string>
#include <string_view>

class CElementTree;

/// Reads an XML text into an empty tree, which takes over its bytes. It keeps elements and attributes; texts between
/// tags, comments and processing instructions are passed over. Document types are refused, and with them every entity
/// but the five that XML itself knows.
class CXmlReader {
public:
    explicit CXmlReader(CElementTree &tree) : tree(tree) {}

    /// Reads the whole text, or, when `last` isn't empty, only to the start tag of the first element with that name. On
    /// failure the tree holds some of the elements, and ErrorText tells what is wrong.
    bool Read(const QByteArray &xml, std::string_view last = {});

    /// "Parse error at line ..."
    QString ErrorText() const;

private:
    bool ReadMarkup();
    bool ReadStartTag();
    bool ReadEndTag();
    bool ReadAttribute(quint32 &previous);
    bool ReadValue(quint32 &start, quint32 &length, bool &escaped);
    bool CheckEscape();
    bool ReadName(quint32 &start, quint32 &length);
    bool SkipPast(const char *closing);
    void SkipBlanks();
    bool Fail(const char *reason);

    CElementTree &tree;
    std::string_view last;
    bool finished = false;
    quint32 open = 0;  ///< the element whose content is being read
    const char *begin = nullptr;
    const char *end = nullptr;
    const char *cursor = nullptr;
    const char *problem = nullptr;
};

/// The value that the text of an attribute stands for: escapes resolved, line ends and tabs turned into blanks.
std::string ResolveEscapes(std::string_view text);
