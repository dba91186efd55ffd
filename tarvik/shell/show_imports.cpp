/*
 * The bodies do nothing, and SaveTriggers returns false, which is what the empty braces give.
 */
#include "tarvik/shell/show_imports.h"

void CShowImports::ImportPatch() {}
void CShowImports::ImportScenes() {}
void CShowImports::ImportTimeLines(const QString &, bool) {}
void CShowImports::OpenTriggers() {}
bool CShowImports::SaveTriggers() {
    return {};
}
void CShowImports::ResetTriggers() {}
