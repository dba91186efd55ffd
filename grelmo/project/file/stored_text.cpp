/*
 * Lets a writer fill a new document, made for the open project's layout, and returns its XML.
 */
#include "grelmo/project/file/stored_text.h"

#include "grelmo/project/access.h"
#include "grelmo/project/file/project_xml.h"
#include "grelmo/project/project.h"

QByteArray StoredText(const std::function<void(CProjectXml &)> &write) {
    CProjectXml file(GetProject()->Layout());
    file.NewDocument();
    write(file);
    return file.GetXml(0);
}
