/*
 * Plays one scene on a selection: Start clones the scene's layers for the areas and makes their
 * pictures, then each tick moves the transition, lays levels, paints and composes onto the
 * project's frames. Share is the link between these steps: it turns transition progress and state
 * into how much of the scene is seen, and the functions that change state or transition read it
 * first so that the light doesn't jump. Empty pictures mean that nothing plays, and isWaiting
 * holds back levels, transition and drawing alike.
 */
#include "grelmo/project/playing/scene_renderer.h"

#include <cmath>

#include "grelmo/effects/awaited_effect.h"
#include "grelmo/project/access.h"
#include "grelmo/project/mapper.h"
#include "grelmo/project/project.h"

namespace {

constexpr int kImagesBesideLayers = 3;   // the picture, and what dimming or a transition add
constexpr double kPixelsPerCopy = 1000;  // what an effect takes up however small its image
constexpr int kLongestWaitMs = 1000;     // for pictures: some never come

/// Whether the same parts of each area lie in its picture as before.
bool HasSameForm(const SelectionAreas &a, const SelectionAreas &b) {
    // The offset of a lone part is not compared, so moving it alone doesn't make the effects start
    // anew.
    const auto isSame = [](const AreaParts &left, const AreaParts &right) {
        return left.size() == right.size() &&
               (left.size() == 1 || std::equal(left.begin(), left.end(), right.begin(),
                                               [](const auto &l, const auto &r) { return l.offset == r.offset; }));
    };
    return a.areaSizes == b.areaSizes && a.HasSameParts(b) &&
           std::equal(a.areaLists.begin(), a.areaLists.end(), b.areaLists.begin(), b.areaLists.end(), isSame);
}

// The first number is 1, which leaves 0 free.
PlayItemId NextId() {
    static PlayItemId last = 0;
    return ++last;
}

}  // namespace

CSceneRenderer::CSceneRenderer(CProject &project, CMatrixScene &scene, const CMatrixSelection &where,
                               const CTransition *source, QPainter::CompositionMode blendMode)
    : id(NextId()), scene(scene), blendMode(blendMode), project(project) {
    selection.CopyAreas(where);
    SpreadOverAll();
    // With no earlier transition the copy is set to its end, so the scene counts as fully in until
    // RestartTransition is called.
    SetTransition(source);
}

bool CSceneRenderer::PlaysOnAll() const {
    return project.Layout().is3D || scene.HasStepEffect();
}

void CSceneRenderer::SpreadOverAll() {
    const CMatrixSelection &whole = project.choices.WholeSelection();
    if (PlaysOnAll() && !selection.HasSameParts(whole)) {
        // CopyAreas comes between reading the shape and putting it back, so the selection keeps
        // its shape on the new areas. Numbers below kNoShape become kNoShape.
        const int shape = std::max(selection.shape, SelectionAreas::kNoShape);
        selection.CopyAreas(whole);
        selection.shape = shape;
    }
}

/// Steps play on the whole wall. They still belong to the selection with its shape, which stops and replaces them.
QImage CSceneRenderer::ShapeMask() const {
    return scene.HasStepEffect() ? QImage() : selection.ShapeMask(project.shapes);
}

template <class Act>
void CSceneRenderer::ForEachLayer(Act act) {
    for (const EffectLayers &area : layers) {
        for (const auto &layer : area) {
            act(*layer);
        }
    }
}

// For example, two layers on one area of 100 x 50 cost (1000 + 5000) * (2 + 3) = 30000; in 3D with
// four matrices, 120000.
double CSceneRenderer::PixelCost() const {
    double pixels = 0;
    for (const QSize &size : selection.areaSizes) {
        pixels += kPixelsPerCopy + double(size.width()) * size.height();
    }
    const int stages = project.Layout().is3D ? project.Layout().matrices.Count() : 1;
    return pixels * stages * double(scene.layers.size() + kImagesBesideLayers);
}

bool CSceneRenderer::Start() {
    // It starts again when the scene's layers were edited while it played.
    ForEachLayer([](CEffect &layer) { layer.Stop(); });
    layers.clear();
    pictures.clear();
    ForgetLevels();
    SpreadOverAll();
    // The old layers and pictures are gone by now, so after a failure Advance and Play find no
    // pictures and do nothing. The cost is taken after SpreadOverAll, which may have enlarged the
    // selection.
    if (scene.layers.empty() || selection.AreaCount() == 0 || PixelCost() > kMostPlayingPixels) {
        return false;
    }
    if (project.Layout().is3D) {
        // In 3D one set of layers serves every stage, while each matrix gets a picture of its own.
        AddLayers(0);
        const QSize size = selection.areaSizes.front();
        for (int stage = 0; stage < project.Layout().matrices.Count(); ++stage) {
            pictures.emplace_back(AreaParts{{stage, 0, size.width() - 1, 0, size.height() - 1}}, size, stage);
        }
    } else {
        const QImage mask = ShapeMask();
        for (int area = 0; area < selection.AreaCount(); ++area) {
            AddLayers(area);
            pictures.emplace_back(selection.areaLists[size_t(area)], selection.areaSizes[size_t(area)]);
            pictures.back().SetShape(mask, !selection.IsShapeSelection());
        }
    }
    isWaiting = !HasPictures();
    waitedMs = 0;
    return true;
}

// Has to be called in the order of the areas, since the place of a list in layers is its area's
// number.
void CSceneRenderer::AddLayers(int area) {
    EffectLayers &copies = layers.emplace_back();
    for (const auto &layer : scene.layers) {
        copies.push_back(CloneEffect(layer.get()));
        copies.back()->Init(EffectArea(selection, area, project.Layout()));
    }
}

void CSceneRenderer::PlayLayers(int elapsedMs) {
    ForEachLayer([elapsedMs](CEffect &layer) {
        if (layer.IsTimeDriven()) {
            layer.Play(elapsedMs);
        }
    });
}

bool CSceneRenderer::HasPictures() {
    bool areThere = true;
    ForEachLayer([&areThere](CEffect &layer) {
        auto *awaited = dynamic_cast<CAwaitedEffect *>(&layer);
        // A layer that isn't a CAwaitedEffect counts as ready, so a scene without any never waits.
        areThere &= !awaited || awaited->HasPicture();
    });
    return areThere;
}

void CSceneRenderer::Advance(int elapsedMs) {
    // Once the wait is over it stays over until the next Start. With ticks of 16 ms it ends at the
    // 63rd, when waitedMs reaches 1008, and the transition takes its first step in that same tick.
    isWaiting = isWaiting && !HasPictures() && (waitedMs += elapsedMs) < kLongestWaitMs;
    if (isWaiting || pictures.empty()) {
        return;
    }
    if (hasTransition) {
        transition.Advance(elapsedMs);
    }
    if (const float share = Share(); share > 0) {
        // Without staticFades the levels are laid in full as soon as the scene is seen at all, and
        // until its share is 0.
        LayLevels(GetMapper().state.staticFades ? share : 1);
    }
}

void CSceneRenderer::LayLevels(float share) {
    if (!staticLevels) {
        staticLevels = FindStaticLevels(scene, selection, ShapeMask(), project);
    }
    LayStaticLevels(*staticLevels, share, project.universes.output);
}

bool CSceneRenderer::Play(int elapsedMs) {
    if (pictures.empty()) {
        return false;
    }
    // Layers move even while the item waits, though nothing is drawn.
    PlayLayers(elapsedMs);
    if (isWaiting) {
        // An item that is closing before it was ever seen is finished at once.
        return state == State::Closing;
    }
    // A still has pictures but no layers, so layers.size() - 1 would wrap around; isStill keeps
    // the loop from running. In 3D the minimum leads every stage to the single list.
    for (size_t i = 0; i < pictures.size() && !isStill; ++i) {
        pictures[i].Paint(layers[std::min(i, layers.size() - 1)], scene.intensity);
    }
    Compose();
    return !hasTransition || transition.ended || (transition.stopped && transition.Progress() >= 1);
}

void CSceneRenderer::Compose() {
    Frames &frames = project.frames;
    const bool showIntensity = GetMapper().state.showIntensity;
    if (scene.intensity < kFullIntensity && !showIntensity) {
        frames.UseOutputImages();
    }
    const Composition how{hasTransition ? &transition : nullptr, state == State::Closing, blendMode};
    for (CAreaPicture &picture : pictures) {
        picture.Compose(frames.frameImages, showIntensity, how);
        // Asks the frames and not this scene's intensity: once they have output images, a scene at
        // full intensity must be drawn there too.
        if (frames.useOutputImages) {
            picture.Compose(frames.outputImages, true, how);
        }
    }
}

void CSceneRenderer::OnNewBeat() {
    ForEachLayer([](CEffect &layer) {
        if (layer.IsBeatDriven()) {
            layer.Step();
        }
    });
}

void CSceneRenderer::Stop() {
    ForEachLayer([](CEffect &layer) { layer.Stop(); });
    if (scene.preview.IsNull() && !isWaiting) {
        UpdateScenePreview();
    }
}

void CSceneRenderer::UpdateScenePreview() {
    if (!pictures.empty()) {
        scene.preview = EffectIcon(pictures.front().Image(GetMapper().state.showIntensity).copy());
    }
}

void CSceneRenderer::Queue() {
    // Must be read before the state changes, as Share returns shareLeft itself for a queued item.
    shareLeft = Share();
    state = State::Queued;
}

std::unique_ptr<CSceneRenderer> CSceneRenderer::MakeStill() const {
    auto still = std::make_unique<CSceneRenderer>(project, scene, selection, nullptr, blendMode);
    still->isStill = true;
    still->pictures = pictures;
    still->staticLevels = staticLevels;
    still->state = state == State::Closing ? state : State::Playing;
    still->transition = transition;
    if (state == State::Queued) {
        // A queued item has lost its direction and keeps only its share, so the still counts as
        // Playing. For example, one queued at share 0.75 with a duration of 2000 gets time 1500.
        still->transition.time = int(std::lround(shareLeft * float(transition.duration)));
    }
    still->transition.Pause();
    still->hasTransition = hasTransition;
    return still;
}

void CSceneRenderer::CloseLike(const CSceneRenderer &other) {
    // Taken while the old transition and state still count. If the other has no transition, the
    // share drops to 0 at once.
    const float share = Share();
    transition.CopyParameters(other.transition);
    hasTransition = other.hasTransition;
    state = State::Closing;
    RestartTransition(share, false);
}

bool CSceneRenderer::HidesAll() const {
    return state == State::Playing && !isStill && Share() >= 1 && blendMode == QPainter::CompositionMode_SourceOver &&
           !pictures.empty() &&
           std::all_of(pictures.begin(), pictures.end(), [](const CAreaPicture &own) { return own.IsOpaque(); });
}

void CSceneRenderer::ForgetShape(int shape) {
    if (selection.shape == shape) {
        selection.shape = SelectionAreas::kNoShape;
        // The levels were found with the shape's mask, so they go along with it.
        ForgetLevels();
        for (CAreaPicture &picture : pictures) {
            picture.SetShape({}, false);
        }
    }
}

bool CSceneRenderer::FollowLayout(const LayoutChange &change) {
    // Kept to compare with the new areas: the effects run on if the form is the same, and start
    // anew if not.
    const SelectionAreas before = selection;
    if (selection.shape != CMatrixSelection::kOwnShape && selection.HasSameParts(change.before)) {
        const int shape = selection.shape;
        selection.CopyAreas(change.now);
        selection.shape = shape;
    } else {
        selection.Follow(change.cells);
    }
    ForgetLevels();
    selection.UpdateGeometry(project.Layout());
    // A still must leave here, because Start would clear the pictures that it was made to keep.
    if (isStill) {
        return true;
    }
    if (!HasSameForm(before, selection)) {
        return Start();
    }
    for (size_t area = 0; area < layers.size(); ++area) {
        for (const auto &layer : layers[area]) {
            layer->FollowLayout(change);
            layer->FollowCable(EffectArea(selection, int(area), project.Layout()));
        }
    }
    return true;
}

float CSceneRenderer::Share() const {
    if (isWaiting || state == State::Queued) {
        return isWaiting ? 0 : shareLeft;
    }
    const float progress = hasTransition ? transition.Progress() : 1;
    // A closing item's progress runs from 0 to 1 as its light goes: at progress 0.25 its share is
    // 0.75.
    return state == State::Closing ? 1 - progress : progress;
}

void CSceneRenderer::SetTransition(const CTransition *source) {
    if (!source) {
        return;
    }
    // The run and progress are saved before the parameters are replaced, then fitted to the new
    // duration: progress 0.5 with a new duration of 4000 gives time 2000. Passing null keeps the
    // present transition; ClearTransition is what removes it.
    const TransitionRun run = transition;
    const float progress = hasTransition ? transition.Progress() : 1;
    transition.CopyParameters(*source);
    transition.time = int(std::lround(progress * float(transition.duration)));
    transition.forward = !hasTransition || run.forward;
    transition.stopped = !hasTransition || run.stopped;
    transition.ended = !hasTransition || run.ended;
    transitionSource = source;
    hasTransition = true;
}

void CSceneRenderer::ClearTransition() {
    transitionSource = nullptr;
    hasTransition = isMovedByTimeLine = false;
}

void CSceneRenderer::ForgetTransition(const CTransition &source) {
    if (transitionSource == &source) {
        // Otherwise a new transition created at the same address would be taken for the source.
        transitionSource = nullptr;
    }
}

void CSceneRenderer::RestartTransition(float share, bool paused) {
    isMovedByTimeLine = false;  // until the time line's next step
    // Depends on the state, so callers set that first. For a closing item, share 0.75 means
    // progress 0.25, which is time 500 of 2000.
    const float progress = state == State::Closing ? 1 - share : share;
    transition.time = int(std::lround(progress * float(transition.duration)));
    transition.Start(true, paused);
}
