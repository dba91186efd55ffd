#include "tarvik/windows/effects/editors/matrix/video_effect_wnd.h"

#include "common/base/texts.h"
#include "common/widgets/editors/video_pane.h"
#include "common/widgets/modal_boxes.h"
#include "common/widgets/pictures/effect_video_player.h"
#include "tarvik/document/show.h"
#include "tarvik/effects/kinds/matrix_video_effect.h"
#include "tarvik/model/access.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/windows/effects/controls/effect_tiles.h"

namespace {

constexpr int kSecondMs = 1000;

}  // namespace

CVideoEffectWnd::CVideoEffectWnd(std::unique_ptr<CEffect> edited)
    : CPictureEffectWnd(std::move(edited)), effect(static_cast<CMatrixVideoEffect &>(Effect())) {
    LayOut({NewIntensitySlider(), NewSaturationSlider()});
    LoadVideo();
}

void CVideoEffectWnd::LoadVideo() {
    video = new CVideoPane(this);
    SetViewer(video, video->Player(), effect.part);
    connect(video, &CVideoPane::stateChanged, this, &CEffectWnd::toolsChanged);
    video->Open(effect.file);
}

void CVideoEffectWnd::OpenFile() {
    static QString folder = QStringLiteral("Media");
    const QString file = AskOpenFile(this, Translate(Text::OpenVideo), folder,
                                     Translate(Text::VideoFiles) + " (" + VideoPatterns() + ')');
    if (file.isEmpty()) {
        return;
    }
    effect.file = file;
    effect.videoLength = 0;
    effect.part = {};
    effect.modified = true;
    LoadVideo();
}

EffectTools CVideoEffectWnd::Tools() const {
    EffectTools tools = CPictureEffectWnd::Tools();
    tools.push_back({EffectTool::Loop, effect.loops});
    return tools;
}

void CVideoEffectWnd::UseTool(EffectTool tool) {
    if (tool != EffectTool::Loop) {
        return CPictureEffectWnd::UseTool(tool);
    }
    effect.loops = !effect.loops;
    effect.modified = true;
}

/// It has one frame, which only stands for the video.
void CVideoEffectWnd::Computed(CEffectRuntime &) {}

int CVideoEffectWnd::Tick(int) {
    if (video->IsStarted() && GetOptions()->dmxEditOutput) {
        WritePicture();
    }
    return video->FollowPosition();
}

void CVideoEffectWnd::WritePicture() {
    const QImage picture = effect.part.Fit(video->Player().Video().GetFrame(), {effect.columns, effect.rows});
    const int cells = std::min(int(effect.cells.size()), picture.width() * picture.height());
    CColorEdit &colors = GetShow()->colors;
    for (int i = 0; i < cells; ++i) {
        const EffectCell &cell = effect.cells[size_t(i)];
        if (cell.enabled) {
            const Rgbw color = effect.ColorOf(picture.pixel(i % picture.width(), i / picture.width()));
            colors.WriteFixtureColor(effect, *cell.fixture, cell.head, color.red, color.green, color.blue, 0);
        }
    }
}

void CVideoEffectWnd::Finish() {
    // The file is open by now, unless the user was very quick.
    CAvVideoManager &file = video->Player().Video();
    if (file.IsOpen() || (effect.videoLength == 0 && !effect.file.isEmpty() && file.Open(effect.file, false))) {
        effect.videoLength = file.GetDuration() * kSecondMs;
    }
    CPictureEffectWnd::Finish();
}
