#pragma once

#include "tarvik/model/forward.h"

/// Which channels the effect that is being edited drives. The controls of those change nothing meanwhile.
class CEffectMarks {
public:
    explicit CEffectMarks(CShow &show) : show(show) {}
    Q_DISABLE_COPY(CEffectMarks)

    bool effectEditing = false;  // an effect of a scene is being edited: its steps aren't written
    bool drivesColor = false, drivesDimmer = false, drivesColorDimmer = false, drivesPanTilt = false;

    void ClearFilters();  // the editing ended

    void MarkColorEffectChannels(const CColorEffect &effect);
    void MarkPanTiltEffectChannels();
    void ShowBackdrop();  // in the levels of the edited scene: what lies under the effect
    void SelectEffectChannelType(int channelType);
    void ResetEffectEdit();  // drops the effect that is being edited

private:
    CShow &show;
};
