#pragma once

#include "grelmo/project/access.h"
#include "grelmo/project/mapper.h"

/// An effect goes on without the picture that it has asked for. That is nothing to speak of while the show plays;
/// whoever wants exact frames has to know.
inline void ReportLatePicture() {
    if (GetMapper().state.exact) {
        GetMapper().EffectFailed(QStringLiteral("Stand Alone"),
                                 QStringLiteral("An effect took too long for a picture. The show that is being "
                                                "written differs from the time line: write it again."));
    }
}
