#include "grelmo/project/standalone/sa_frame_renderer.h"

#include <QtCore/QScopedValueRollback>

#include "common/standalone/sa_show.h"
#include "grelmo/project/access.h"
#include "grelmo/project/mapper.h"
#include "grelmo/project/project.h"

CSaFrameRenderer::CSaFrameRenderer(CProject &played, Seek seekBlocks, int startMs)
    : project(played), seek(std::move(seekBlocks)), timeMs(startMs) {
    ReleaseAll();
}

CSaFrameRenderer::~CSaFrameRenderer() {
    ReleaseAll();
}

void CSaFrameRenderer::Privately(const std::function<void()> &play) {
    MapperState &state = GetMapper().state;
    const QScopedValueRollback<bool> exact(state.exact, true);
    const QScopedValueRollback<SoundLevels> silence(state.sound, {});
    project.universes.output.swap(levels);
    play();
    project.universes.output.swap(levels);
}

void CSaFrameRenderer::ReleaseAll() {
    Privately([this] {
        seek(-1);
        project.playback.QueueReleaseAll();
        project.playback.UpdatePlayback(0);
    });
}

void CSaFrameRenderer::RenderNext() {
    Privately([this] {
        seek(timeMs);
        project.Tick(kSaTickMs);
    });
    timeMs += kSaTickMs;
}

const quint8 *CSaFrameRenderer::LevelsOf(int universe) const {
    return IsChannel(universe, 0) ? &levels[size_t(universe * kUniverseChannels)] : nullptr;
}
