// What making a show needs of files that are still being written. The weak functions give way to the real ones by
// themselves; when all are there, this file and the linker option in tests/CMakeLists.txt go.

#include "tarvik/document/show.h"

#define UNFINISHED __attribute__((weak))

UNFINISHED void CEffectMarks::ClearFilters() {}
