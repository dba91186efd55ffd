// What making a show needs of files that are still being written. The weak functions give way to the real ones by
// themselves; when all are there, this file and the linker option in tests/CMakeLists.txt go.

#include "tarvik/document/show.h"
#include "tarvik/document/show_file.h"

#define UNFINISHED __attribute__((weak))

UNFINISHED void CControlTriggers::UpdateChannelTriggerFlags() {}
UNFINISHED FileReport ReadShowFile(const QString &, ShowContent &) {
    return {};
}
UNFINISHED void WriteShow(CTarvikFile &, CShow &, const std::function<void()> &) {}
UNFINISHED CShowImport::CShowImport(CShow &show) : show(show) {}
UNFINISHED CShowImport::~CShowImport() {}
