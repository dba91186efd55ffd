// What making a show needs of files that are still being written. The weak functions give way to the real ones by
// themselves; when all are there, this file and the linker option in tests/CMakeLists.txt go.

#include "common/timeline/blocks.h"
#include "tarvik/document/sections/commands_section.h"
#include "tarvik/document/sections/light_show.h"
#include "tarvik/document/sections/time_show_section.h"
#include "tarvik/document/show.h"

#define UNFINISHED __attribute__((weak))

UNFINISHED void CControlTriggers::UpdateChannelTriggerFlags() {}
UNFINISHED void CEffectMarks::ClearFilters() {}
UNFINISHED FileReport CControlTriggers::LoadTriggers(const QString &) {
    return {};
}
UNFINISHED void WriteTimeShow(CTarvikFile &, const ShowContent &) {}
UNFINISHED void ReadTimeShow(CTarvikFile &, ShowContent &) {}
UNFINISHED void WriteCommands(CTarvikFile &, const ShowContent &) {}
UNFINISHED void ReadCommands(CTarvikFile &, ShowContent &) {}
UNFINISHED bool ReadLightPatch(CTarvikFile &, ShowContent &) {
    return true;
}
UNFINISHED void ReadLightScenes(CTarvikFile &, ShowContent &) {}
UNFINISHED void ReadLightParams(CTarvikFile &, ShowContent &) {}
UNFINISHED CShowImport::CShowImport(CShow &show) : show(show) {}
UNFINISHED CShowImport::~CShowImport() {}

UNFINISHED CTimeMarker::CTimeMarker(int time, int x) : x(x) {
    this->time = time;
}
UNFINISHED void CTimeLineSet::ForgetScene(const CScene &scene) {
    for (CTimeLineData &timeLine : timeLines)
        for (CTimeLineTrack &track : timeLine.tracks)
            for (CTimeBlockData &block : track.blocks)
                if (block.scene == &scene)
                    block = {};
}
