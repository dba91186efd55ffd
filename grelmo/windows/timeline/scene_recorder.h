#pragma once

#include "grelmo/project/timeline/time_blocks.h"

class CLineEditor;
struct TimeLineParts;

/// Writes one start or stop of a scene onto a time line, at its cursor and with the project's current transition. The
/// new blocks count as playing: the time line leaves alone what the user is playing himself.
class CSceneRecorder {
public:
    CSceneRecorder(TimeLineParts &parts, CProject &project);

    void RecordStart(CMatrixScene &scene);
    void RecordStop(const CMatrixScene &scene);

private:
    struct Found {
        CSceneTimeBlock *block = nullptr;
        CTimeLine *line = nullptr;
    };

    void RecordStartOn(CMatrixScene &scene, const CMatrixSelection &where);
    template <class Matches>
    Found Find(Matches matches) const;
    bool IsShowing(const CSceneTimeBlock &block) const;
    CTimeLine &LayOver(CMatrixScene &below, CSceneTimeBlock &block, CTimeLine &line) const;
    CTimeLine &FreeLine(int ms, const CMatrixScene &scene) const;
    void End(CSceneTimeBlock &block) const;
    int AddTransition(CTimeLine &line) const;
    CTimeBlock &AddScene(CTimeLine &line, CMatrixScene &scene, const SelectionAreas &areas, int start) const;

    CLineEditor &editor;
    CProject &project;
    const int now, limit;
};
