#pragma once

#include <functional>
#include <vector>

#include "grelmo/windows/effects/editor_pane.h"

class CChannelSliders;
class CMatrixScene;

/// Edits, in the scene itself, what it sends on the channels that carry no pixel.
class CEditDmxLevelsWnd : public CEditorPane {
public:
    CEditDmxLevelsWnd(CMatrixScene &scene, const std::function<void()> &levelChanged, QWidget *parent);

    void Restart() override;

private:
    void OnLeave(bool keep) override;
    /// With a level for each channel of its profile.
    QByteArray &LevelsOf(int matrix);

    CMatrixScene &scene;
    const std::vector<QByteArray> savedLevels;
    CChannelSliders *sliders;
};
