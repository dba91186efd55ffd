/*
 * Works from the root, wherever the cursor stands, and puts the cursor back after a failed search.
 */
#include "tarvik/document/tarvik_file.h"

void CTarvikFile::AddSection(std::string_view name) {
    AddElement(RootElement(), name);
}

bool CTarvikFile::SelectSection(std::string_view name) {
    const ElementRef before = CurrentElement();
    GoTo(RootElement());
    if (SelectElement(name)) {
        return true;
    }
    GoTo(before);
    return false;
}
