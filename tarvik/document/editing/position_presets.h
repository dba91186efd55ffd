#pragma once

#include <functional>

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
    // How one fixture, in one of the places that an edit reaches, takes its position.
    using ToLayer = std::function<void(CFixture &, const PanTilt &, EditLayer)>;
    using ToEffectScene = std::function<void(CEffectScene &, CFixture &, const PanTilt &)>;
    using ToStep = std::function<void(CStepRenderer &, CFixture &, const PanTilt &)>;
    void Apply(int number, const ToLayer &toLayer, const ToEffectScene &toEffectScene, const ToStep &toStep);

    CShow &show;
};
