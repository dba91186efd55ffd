#include "tarvik/windows/standalone/scene_sources.h"

#include <QDeadlineTimer>
#include <limits>
#include <optional>

#include "common/effects/play_speed.h"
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

/// Renders a copy, which has what was set for the scene and nothing of the moment. Its steps only read their effects,
/// so these stay the original's.
class CCopySource : public CSceneSource {
protected:
    explicit CCopySource(const CScene &played) : scene(played, CScene::PlaySettings), original(played) {
        scene.blackOut = scene.beamOn = scene.liveColor = false;
        scene.beatMode = BeatMode::None;
    }

    CScene scene;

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
        Begin();
        return isCopied = true;
    }
    virtual void Begin() = 0;

    const CScene &original;
    bool isCopied = false;
};

class CStepSource : public CCopySource {
public:
    explicit CStepSource(const CScene &played) : CCopySource(played) {}

private:
    void Begin() override { steps.emplace(scene); }

    Times Render(Layer &out) override {
        const CStepRenderer *step = steps->Next();
        if (!step) {
            return {};
        }
        step->Render(out, true);
        // An effect ends in the middle of a step when its time is over.
        const int excess = steps->ExcessMs(), heldLess = std::min(excess, step->wait);
        return {Advance(step->fade - (excess - heldLess)), Advance(step->wait - heldLess)};
    }

    /// How long this takes at the scene's speed. What is cut off one step belongs to the next.
    int Advance(int ms) {
        position += ms;
        const int before = std::exchange(played, PlayedMs(scene, position));
        return played - before;
    }

    std::optional<CStandAloneSteps> steps;
    int position = 0, played = 0;  // in ms, of the scene and of the interface
};

/// Plays the copy on a page of its own.
class CFrameSource : public CCopySource {
public:
    explicit CFrameSource(const CScene &played) : CCopySource(played) {}

private:
    void Begin() override { isPlaying = scene.Start(-1, -1, {}); }

    Times Render(Layer &out) override {
        if (isPlaying) {
            page.ExportScene(entry, kSaTickMs, out);
        } else if (!scene.steps.IsEmpty()) {
            scene.steps.At(0)->RenderTo(out);  // its steps take no time
        }
        return {};
    }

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

int PlayedMs(const CScene &scene, int ms) {
    constexpr qint64 kLongMs = 100000;
    return int(
        std::min<qint64>(ms * kLongMs * 100 / ScaleFinely(kLongMs, scene.speed), std::numeric_limits<int>::max()));
}
