#pragma once

#include "tarvik/model/forward.h"

/// Stored positions, called up for the selected fixtures.
class CPositionPresets {
public:
    explicit CPositionPresets(CShow &show) : show(show) {}
    Q_DISABLE_COPY(CPositionPresets)

    CPositionPreset &GetPosPreset(int number);  // from 0; empty presets are added up to it
    void ApplyPosPreset(int number, Heads heads);
    void ApplyHeadPosPreset(int head, int number, Heads heads);

private:
    CShow &show;
};
