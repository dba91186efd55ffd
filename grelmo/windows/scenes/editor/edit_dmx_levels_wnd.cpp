#include "grelmo/windows/scenes/editor/edit_dmx_levels_wnd.h"

#include "grelmo/project/access.h"
#include "grelmo/project/project.h"
#include "grelmo/windows/effects/parts/channel_sliders.h"
#include "grelmo/windows/effects/parts/editor_controls.h"

CEditDmxLevelsWnd::CEditDmxLevelsWnd(CMatrixScene &scene, const std::function<void()> &levelChanged, QWidget *parent)
    : CEditorPane(parent), scene(scene), savedLevels(scene.staticLevels) {
    sliders = new CChannelSliders([this](int matrix, int channel) { return quint8(LevelsOf(matrix).at(channel)); },
                                  [this, levelChanged](int matrix, int channel, quint8 level) {
                                      LevelsOf(matrix)[channel] = char(level);
                                      levelChanged();
                                  },
                                  this);
    SetContent(Editor::Column({sliders}));
    Restart();
}

QByteArray &CEditDmxLevelsWnd::LevelsOf(int matrix) {
    scene.ResizeLevelBuffer(matrix, GetProject()->Layout().matrices.At(matrix)->GetChannelCount());
    return scene.staticLevels[size_t(matrix)];
}

void CEditDmxLevelsWnd::Restart() {
    sliders->Rebuild();
}

void CEditDmxLevelsWnd::OnLeave(bool keep) {
    if (!keep) {
        scene.staticLevels = savedLevels;
    }
}
