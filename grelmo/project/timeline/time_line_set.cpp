/*
 * Empties the project's time lines, and clears the pointers to a scene or transition that goes
 * away, so that its blocks stay in place as empty ones.
 */
#include "grelmo/project/timeline/time_line_set.h"

#include "grelmo/project/layout/matrix_layout.h"

void CTimeLineSet::Reset() {
    *this = {};
    // Code that takes the front time line relies on there being one.
    timeLines.emplace_back();
}

void CTimeLineSet::ForgetScene(const CMatrixScene &scene) {
    ForEachBlock([&scene](CTimeBlockRecord &block) { block.scene = block.scene == &scene ? nullptr : block.scene; });
}

void CTimeLineSet::ForgetTransition(const CTransition &transition) {
    ForEachBlock([&transition](CTimeBlockRecord &block) {
        block.transition = block.transition == &transition ? nullptr : block.transition;
    });
}
