#pragma once

#include "tarvik/model/forward.h"

/// Merges the layers into what leaves the desk. Knows no thread and no interface: the tick hands the result on.
class COutput {
public:
    explicit COutput(CShow &show) : show(show) {}
    Q_DISABLE_COPY(COutput)

    bool continuousOutput = false;  // an interface sends by itself: RefreshOutput has nothing to do

    void ComputeOutput();  // into CLevelLayers::outputLevels
    void RefreshOutput();  // after an edit: shows it at once, unless the next tick does so anyway

    /// Inverts pan and tilt of the fixtures that hang upside down. The stand-alone writers use it on their own levels.
    void ApplyPanTiltInversion(Layer &levels) const;

    /// The layer that level windows show: that of the edited mask or scene, else the live levels.
    const Layer &GetDisplayLevels() const;

private:
    bool IsEditingSeen() const;
    const CScene *EditedSceneToShow() const;  // null when its levels don't reach the output
    void MergeUniverse(size_t universe, const CScene *edited, bool masks);
    void ApplyScalingChannels();

    CShow &show;
};
