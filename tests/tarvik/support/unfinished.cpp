// What making a show needs of files that are still being written. The weak functions give way to the real ones by
// themselves; when all are there, this file and the linker option in tests/CMakeLists.txt go.

#include "tarvik/document/show.h"
#include "tarvik/effects/matrix.h"

#define UNFINISHED __attribute__((weak))

UNFINISHED void CControlTriggers::UpdateChannelTriggerFlags() {}
UNFINISHED void CEffectMarks::ClearFilters() {}
UNFINISHED CShowImport::CShowImport(CShow &show) : show(show) {}
UNFINISHED CShowImport::~CShowImport() {}

UNFINISHED CMatrix::CMatrix(CFixtureProfileData *profile, int id, int columns, int rows)
    : id(id), columns(columns), rows(rows), profile(profile) {}
UNFINISHED void CMatrix::AddFixture(CFixture *fixture, const QRect &rect) {
    fixtures.push_back({fixture, rect, 0});
}
UNFINISHED void CMatrix::RemoveFixture(const CFixture *) {
    fixtures.pop_back();
}
