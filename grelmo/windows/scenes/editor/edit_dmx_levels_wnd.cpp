/*
 * Shows sliders for the channels of a matrix and writes what they set straight into the scene's
 * static levels. The sliders read through LevelsOf and write through SetLevel, after which the
 * owner's callback runs, so it finds the new level in the scene. Leaving without keeping puts the
 * saved levels back.
 */
#include "grelmo/windows/scenes/editor/edit_dmx_levels_wnd.h"

#include "grelmo/project/access.h"
#include "grelmo/project/project.h"
#include "grelmo/windows/effects/parts/channel_sliders.h"
#include "grelmo/windows/effects/parts/editor_controls.h"

CEditDmxLevelsWnd::CEditDmxLevelsWnd(CMatrixScene &scene, const std::function<void()> &levelChanged, QWidget *parent)
    : CEditorPane(parent), scene(scene), savedLevels(scene.staticLevels) {
    sliders = new CChannelSliders([this](int matrix, int channel) { return LevelsOf(matrix)[size_t(channel)]; },
                                  [this, levelChanged](int matrix, int channel, quint8 level) {
                                      SetLevel(matrix, channel, level);
                                      levelChanged();
                                  },
                                  this);
    SetContent(Editor::Column({sliders}));
    Restart();
}

FixtureLevels CEditDmxLevelsWnd::LevelsOf(int matrix) const {
    return StaticLevelsOf(scene, matrix, GetProject()->Layout());
}

/// From now on the scene says something about this matrix.
void CEditDmxLevelsWnd::SetLevel(int matrix, int channel, quint8 level) {
    FixtureLevels levels = LevelsOf(matrix);
    levels[size_t(channel)] = level;
    // Levels of lower matrices stay; a gap is filled with empty arrays. Setting matrix 2 when one
    // entry exists gives three, with entry 1 empty.
    scene.staticLevels.resize(std::max(scene.staticLevels.size(), size_t(matrix) + 1));
    // Copies as many bytes as the matrix has channels, not the whole buffer.
    scene.staticLevels[size_t(matrix)] = QByteArray(reinterpret_cast<const char *>(levels.data()),
                                                    GetProject()->Layout().matrices.At(matrix)->GetChannelCount());
}

void CEditDmxLevelsWnd::Restart() {
    sliders->Rebuild();
}

void CEditDmxLevelsWnd::OnLeave(bool keep) {
    if (!keep) {
        scene.staticLevels = savedLevels;
    }
}
