#pragma once

#include "tarvik/model/forward.h"

/// Single channels of the selected fixtures, set by a slider or by one of the channel's presets.
class CPresetEdit {
public:
    explicit CPresetEdit(CShow &show) : show(show) {}
    Q_DISABLE_COPY(CPresetEdit)

    void SetChannelPresetValue(const CProfileChannel &channel, quint8 value);

    /// The same channel of every profile in the selection. With `sameOrdinal` only that one among the channels of its
    /// type; with `fine` its fine channel.
    void SetCommonPresetValue(const CProfileChannel &like, const CProfilePreset *preset, quint8 level, bool sameOrdinal,
                              bool fine);

private:
    CShow &show;
};
