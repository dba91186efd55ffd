/*
 * Renders a time line tick by tick with the project's own playback, whose slots and playing
 * transition are exchanged for private ones as long as the renderer lives. Each frame passes three
 * stages, seek, order pictures and paint, and each stage waits until the pictures asked for before
 * it are there. The output levels are swapped only around each stage.
 */
#include "grelmo/project/standalone/sa_frame_renderer.h"

#include <QtCore/QScopedValueRollback>

#include "common/standalone/sa_show.h"
#include "grelmo/effects/awaited_effect.h"
#include "grelmo/project/access.h"
#include "grelmo/project/mapper.h"
#include "grelmo/project/project.h"

namespace {

template <class Act>
void ForEachAwaited(const CProject &project, Act act) {
    project.playSlots.ForEachItem([&act](const CSceneRenderer &item) {
        for (const EffectLayers &area : item.Layers()) {
            for (const auto &layer : area) {
                if (auto *awaited = dynamic_cast<CAwaitedEffect *>(layer.get())) {
                    act(*awaited, *layer);
                }
            }
        }
    });
}

}  // namespace

CSaFrameRenderer::CSaFrameRenderer(CProject &played, Seek seekBlocks, int startMs)
    : project(played), seek(std::move(seekBlocks)), timeMs(startMs) {
    Privately([this] {
        seek(-1);
        project.playback.UpdatePlayback(0);  // what was stopped just now goes for good
        ExchangeSlots();
    });
}

CSaFrameRenderer::~CSaFrameRenderer() {
    // What was rendered has to go before the exchange, while it is still in the project's slots.
    ReleaseAll();
    Privately([this] { ExchangeSlots(); });
}

void CSaFrameRenderer::ExchangeSlots() {
    // Swapping undoes itself, so the same call serves the constructor and the destructor.
    std::swap(project.playSlots, resting);
    std::swap(project.choices.playingTransition, restingTransition);
    GetMapper().state.playStateChanged = true;
    GetMapper().ViewsOutdated(View::Scenes | View::Selections | View::Transition);
}

void CSaFrameRenderer::Privately(const std::function<void()> &play) {
    const QScopedValueRollback<SoundLevels> silence(GetMapper().state.sound, {});
    // The project paints into `levels` and gets its own back afterwards. `levels` keeps the frame
    // between calls, for LevelsOf().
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

void CSaFrameRenderer::PlayAhead() {
    ForEachAwaited(project, [](CAwaitedEffect &awaited, const CEffect &effect) {
        if (effect.IsTimeDriven()) {
            awaited.PlayAhead(kSaTickMs);
        }
    });
}

bool CSaFrameRenderer::FetchPictures() {
    bool areThere = true;
    ForEachAwaited(project, [&areThere](CAwaitedEffect &awaited, const CEffect &) {
        // After the first missing picture the others aren't asked in this call.
        areThere = areThere && awaited.FetchPicture();
    });
    return areThere;
}

// Scenes that begin read their files first; then the effects order their pictures; then all is painted.
bool CSaFrameRenderer::RenderNext() {
    const std::function<void()> stages[] = {
        [this] { seek(timeMs); },
        [this] { PlayAhead(); },
        [this] { project.Tick(kSaTickMs); },
    };
    for (; stage < std::size(stages); ++stage) {
        if (!FetchPictures()) {
            // `stage` stays, so the next call goes on here: if the pictures for painting were
            // missing, it neither seeks nor plays ahead again.
            return false;
        }
        Privately(stages[stage]);
    }
    stage = 0;
    timeMs += kSaTickMs;
    return true;
}

const quint8 *CSaFrameRenderer::LevelsOf(int universe) const {
    return IsChannel(universe, 0) ? &levels[size_t(universe * kUniverseChannels)] : nullptr;
}
