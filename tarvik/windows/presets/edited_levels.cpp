/*
 * Works out which level and which state the preset controls show for a channel. The constructor
 * picks the marks that belong to the edited layer, Holds decides whether that layer speaks for a
 * channel, and Level then reads either the edited levels or the light made up for the universe.
 * State is worked out separately, from the marks, the scene's active channels or the profile
 * channels of an effect scene.
 */
#include "tarvik/windows/presets/edited_levels.h"

#include "common/profiles/profile_channel.h"
#include "tarvik/document/live_light.h"
#include "tarvik/document/show.h"
#include "tarvik/effects/effect_scene.h"
#include "tarvik/model/access.h"
#include "tarvik/model/fixtures/fixture.h"

namespace {

const Layer &MarksOf(const CLevelLayers &layers, EditLayer target) {
    if (target == EditLayer::Mask) {
        return layers.maskMarks;
    }
    return target == EditLayer::Scene ? layers.sceneEditMarks : layers.liveMarks;
}

PresetState OnOrOff(bool on) {
    return on ? PresetState::On : PresetState::Off;
}

}  // namespace

// Members are initialised in the order of their declaration, and each of these uses earlier ones:
// show must stay before target, and both before marks and isPlaying.
CEditedLevels::CEditedLevels()
    : show(*GetShow()),
      target(show.edit.Target()),
      levels(show.output.GetDisplayLevels()),
      marks(MarksOf(show.layers, target)),
      isPlaying(target == EditLayer::Scene && !show.edit.CanRecordIntoScene()) {}

bool CEditedLevels::IsMarked(int universe, int address) const {
    // IsChannel has to be asked first, as it keeps an address that isn't there from being used as
    // an index.
    return show.Content().IsChannel(universe, address) && marks[size_t(universe)][size_t(address)];
}

bool CEditedLevels::Holds(int universe, int address) const {
    // isPlaying can be true only for a scene. So the mask and the live levels go by their marks
    // here, and a playing scene holds nothing.
    if (target != EditLayer::Scene || isPlaying) {
        return !isPlaying && IsMarked(universe, address);
    }
    // The levels of a step are loaded without marks, and an effect shows all of its own.
    const CScene &scene = *show.Content().editScene;
    return scene.IsEffectScene() || show.effectMarks.effectEditing || IsMarked(universe, address) ||
           scene.active.Test(universe, address);
}

bool CEditedLevels::Holds(const CFixture &fixture, const CProfileChannel &channel) const {
    return Holds(fixture.Universe(), fixture.Address() + channel.index);
}

/// As it goes into the output, below what is set by hand.
const Levels &CEditedLevels::LightOf(int universe) const {
    // Keeps the light of one universe, so reading many channels of it costs one calculation. The
    // start value -1 makes the first call fill it. A call for another universe overwrites the
    // light behind the reference returned before.
    if (std::exchange(lightUniverse, universe) != universe) {
        light = show.layers.sceneLevels[size_t(universe)];
        ApplyLiveLight(show, universe, light);
    }
    return light;
}

quint8 CEditedLevels::Level(int universe, int address) const {
    if (!show.Content().IsChannel(universe, address)) {
        return 0;
    }
    // A held level counts even when it is 0; the light is used only where nothing is held.
    return (Holds(universe, address) ? levels[size_t(universe)] : LightOf(universe))[size_t(address)];
}

quint8 CEditedLevels::Level(const CFixture &fixture, const CProfileChannel *channel) const {
    return channel ? Level(fixture.Universe(), fixture.Address() + channel->index) : quint8(0);
}

PresetState CEditedLevels::State(int universe, int address) const {
    const bool isMarked = IsMarked(universe, address);
    if (target == EditLayer::Live) {
        return isMarked ? PresetState::Live : PresetState::Off;
    }
    // editScene is read only when a scene is the target, which the order of the conditions
    // ensures.
    return OnOrOff(isMarked ||
                   (target == EditLayer::Scene && show.Content().editScene->active.Test(universe, address)));
}

PresetState CEditedLevels::State(const CFixture &fixture, const CProfileChannel &channel) const {
    const int universe = fixture.Universe(), address = fixture.Address() + channel.index;
    if (target != EditLayer::Scene) {
        return State(universe, address);
    }
    const CScene &scene = *show.Content().editScene;
    if (scene.IsEffectScene()) {
        // The cast relies on the check above. Asking by profile and channel index gives all
        // fixtures of one profile the same state.
        return OnOrOff(static_cast<const CEffectScene &>(scene).HasProfileChannel(*fixture.profile, channel.index));
    }
    // Only one source counts here: the marks while an effect is edited, otherwise the active
    // channels. The overload by address accepts either.
    return OnOrOff(show.effectMarks.effectEditing ? IsMarked(universe, address) : scene.active.Test(universe, address));
}
