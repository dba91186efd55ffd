/*
 * Declares the pane for static levels, which edits the scene directly and therefore holds two
 * earlier states of it.
 */
#pragma once

#include <functional>
#include <vector>

#include "grelmo/project/playing/static_levels.h"
#include "grelmo/project/scenes/matrix_scene.h"
#include "grelmo/windows/effects/editor_pane.h"

class CChannelSliders;

/// Edits, in the scene itself, what it sends on the channels that carry no pixel.
class CEditDmxLevelsWnd : public CEditorPane {
public:
    CEditDmxLevelsWnd(CMatrixScene &scene, const std::function<void()> &levelChanged, QWidget *parent);

    bool IsChanged() const override { return scene.staticLevels != remembered; }
    void Remember() override { remembered = scene.staticLevels; }
    void Complete() override { savedLevels = scene.staticLevels; }
    void Restart() override;

private:
    void OnLeave(bool keep) override;
    FixtureLevels LevelsOf(int matrix) const;
    void SetLevel(int matrix, int channel, quint8 level);

    CMatrixScene &scene;
    // What leaving without keeping goes back to; Complete moves it forward.
    std::vector<QByteArray> savedLevels;
    // What IsChanged compares with. Remember sets it, and the scene itself stays as it is.
    std::vector<QByteArray> remembered;
    CChannelSliders *sliders;
};
