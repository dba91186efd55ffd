#include "tarvik/windows/presets/edited_levels.h"

#include "common/profiles/profile_channel.h"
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

CEditedLevels::CEditedLevels()
    : show(*GetShow()),
      target(show.edit.Target()),
      levels(show.output.GetDisplayLevels()),
      marks(MarksOf(show.layers, target)) {}

bool CEditedLevels::IsMarked(int universe, int address) const {
    return show.Content().IsChannel(universe, address) && marks[size_t(universe)][size_t(address)];
}

quint8 CEditedLevels::Level(int universe, int address) const {
    // The levels of a step are loaded without marks.
    const bool counts =
        target == EditLayer::Scene ? show.Content().IsChannel(universe, address) : IsMarked(universe, address);
    return counts ? levels[size_t(universe)][size_t(address)] : quint8(0);
}

quint8 CEditedLevels::Level(const CFixture &fixture, const CProfileChannel *channel) const {
    return channel ? Level(fixture.Universe(), fixture.Address() + channel->index) : quint8(0);
}

PresetState CEditedLevels::State(int universe, int address) const {
    const bool isMarked = IsMarked(universe, address);
    if (target == EditLayer::Live) {
        return isMarked ? PresetState::Live : PresetState::Off;
    }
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
        return OnOrOff(static_cast<const CEffectScene &>(scene).HasProfileChannel(*fixture.profile, channel.index));
    }
    return OnOrOff(show.effectMarks.effectEditing ? IsMarked(universe, address) : scene.active.Test(universe, address));
}
