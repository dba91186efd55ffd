/*
 * Printing and both exports do nothing here, and both lists are empty strings.
 */
#include "tarvik/shell/patch_export.h"

void CPatchExport::PrintPatch() {}
void CPatchExport::ExportPatchText() {}
void CPatchExport::ExportPatchCsv() {}
QString CPatchExport::ToText(const ShowContent &) {
    return {};
}
QString CPatchExport::ToCsv(const ShowContent &) {
    return {};
}
