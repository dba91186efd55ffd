#include "tarvik/windows/standalone/scene_sources.h"

#include <QDeadlineTimer>

#include "common/windows/standalone/sa_host.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/pages/page.h"
#include "tarvik/model/scenes/stand_alone_steps.h"

namespace {

constexpr int kCopySliceMs = 4;

class CSceneSource : public SaLevelSource {
public:
    std::optional<Times> Next() final {
        if (!Prepare()) {
            return std::nullopt;
        }
        std::fill(levels.begin(), levels.end(), Levels{});
        const Times times = Render(levels);
        GetShow()->output.ApplyPanTiltInversion(levels);
        return times;
    }

    const quint8 *LevelsOf(int universe) const final {
        return size_t(universe) < levels.size() ? levels[size_t(universe)].data() : nullptr;
    }

private:
    /// A short piece of what has to be done first; true when all is.
    virtual bool Prepare() { return true; }
    virtual Times Render(Layer &out) = 0;

    Layer levels = Layer(size_t(GetShow()->UniverseCount()));
};

class CStepSource : public CSceneSource {
public:
    explicit CStepSource(const CScene &scene) : steps(scene) {}

private:
    Times Render(Layer &out) override {
        const CStepRenderer *step = steps.Next();
        if (!step) {
            return {};
        }
        step->RenderTo(out);
        return {step->fade, step->wait};
    }

    CStandAloneSteps steps;
};

/// Plays a copy on a page of its own. Its steps only read their effects, so these stay the original's.
class CFrameSource : public CSceneSource {
public:
    explicit CFrameSource(const CScene &played) : original(played), scene(played, CScene::PlaySettings) {
        scene.blackOut = scene.beamOn = scene.liveColor = false;  // of the moment, not of the scene
        scene.beatMode = BeatMode::None;
    }

private:
    bool Prepare() override {
        if (isCopied) {
            return true;
        }
        for (const QDeadlineTimer slice(kCopySliceMs, Qt::PreciseTimer);
             scene.steps.Count() < original.steps.Count();) {
            if (slice.hasExpired()) {
                return false;
            }
            const CStepRenderer &step = *original.steps.At(scene.steps.Count());
            scene.steps.Append(std::make_unique<CStepRenderer>(scene, step, step.effect));
        }
        isPlaying = scene.Start(-1, -1, {});
        return isCopied = true;
    }

    Times Render(Layer &out) override {
        if (isPlaying) {
            page.ExportScene(entry, kSaTickMs, out);
        } else if (!scene.steps.IsEmpty()) {
            scene.steps.At(0)->RenderTo(out);  // its steps take no time
        }
        return {};
    }

    const CScene &original;
    CScene scene;
    CPage page{QString()};
    CPageScene entry{page, scene};
    bool isCopied = false, isPlaying = false;
};

}  // namespace

std::unique_ptr<SaLevelSource> NewStepSource(const CScene &scene) {
    return std::make_unique<CStepSource>(scene);
}

std::unique_ptr<SaLevelSource> NewFrameSource(const CScene &scene) {
    return std::make_unique<CFrameSource>(scene);
}
