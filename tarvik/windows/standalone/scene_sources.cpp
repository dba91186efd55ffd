#include "tarvik/windows/standalone/scene_sources.h"

#include "common/windows/standalone/sa_host.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/pages/page.h"
#include "tarvik/model/scenes/stand_alone_steps.h"

namespace {

class CSceneSource : public SaLevelSource {
public:
    std::optional<Times> Next() final {
        std::fill(levels.begin(), levels.end(), Levels{});
        const Times times = Render(levels);
        GetShow()->output.ApplyPanTiltInversion(levels);
        return times;
    }

    const quint8 *LevelsOf(int universe) const final {
        return size_t(universe) < levels.size() ? levels[size_t(universe)].data() : nullptr;
    }

private:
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

/// Plays a copy on a page of its own.
class CFrameSource : public CSceneSource {
public:
    explicit CFrameSource(const CScene &original) : scene(original, CScene::PlaySettings | CScene::Steps) {
        scene.blackOut = scene.beamOn = scene.liveColor = false;  // of the moment, not of the scene
        scene.beatMode = BeatMode::None;
        entry.ClearLevels();
        isPlaying = scene.Start(-1, -1, {});
    }

private:
    Times Render(Layer &out) override {
        if (isPlaying) {
            page.ExportScene(entry, kSaTickMs, out);
        } else if (!scene.steps.IsEmpty()) {
            scene.steps.At(0)->RenderTo(out);  // its steps take no time
        }
        return {};
    }

    CScene scene;
    CPage page{QString()};
    CPageScene entry{page, scene};
    bool isPlaying = false;
};

}  // namespace

std::unique_ptr<SaLevelSource> NewStepSource(const CScene &scene) {
    return std::make_unique<CStepSource>(scene);
}

std::unique_ptr<SaLevelSource> NewFrameSource(const CScene &scene) {
    return std::make_unique<CFrameSource>(scene);
}
