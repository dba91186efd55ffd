#pragma once

#include "common/widgets/ruler/time_scale.h"
#include "common/windows/timeline/editing/line_editor.h"
#include "common/windows/timeline/editing/media_blocks.h"
#include "common/windows/timeline/playing/time_line_media.h"
#include "common/windows/timeline/playing/transport.h"
#include "common/windows/timeline/time_line_host.h"
#include "common/windows/timeline/time_line_look.h"

/// What one shown time line is made of: the bars, the lines and their headers all work on these. Each member only uses
/// those above it.
struct TimeLineParts {
    TimeLineParts(TimeLineHost &host, TimeLineBlocks &blocks, const TimeLineLook &look)
        : host(host), blocks(blocks), look(look) {}

    /// Whether an edit may go on: not while the time line runs, and only past the user lock. A trigger may start the
    /// time line while the password is asked for.
    bool MayEdit() const { return transport.IsEditable() && host.Allow(TimeLineRight::Edit) && transport.IsEditable(); }
    /// Whether the length and the times of blocks can't be typed.
    bool AreTimesLocked() const {
        return editor.options.lock || (look.traits.markerLockHoldsTimes && editor.options.lockMarker);
    }

    TimeLineHost &host;
    TimeLineBlocks &blocks;
    const TimeLineLook &look;

    CTimeScaleCtrl scale;
    CMediaLibrary library;
    CLineEditor editor{scale, host};
    CMediaBlocks mediaBlocks{scale, editor, library, host};
    CTimeLineMedia media{scale, editor, library, host, look};
    CTransport transport{scale, editor, media, host, blocks};
};
