/*
 * Merges the layers of levels into outputLevels, universe by universe. Later layers win: the
 * scenes, the live light over them, levels set by hand, the edited scene, and last the edited
 * mask. Scaling channels and the inversion of pan and tilt then work in place on the merged
 * result. RefreshOutput runs the same merge after an edit and tells the views.
 */
#include "tarvik/document/output.h"

#include <algorithm>

#include "common/base/color_math.h"
#include "tarvik/document/live_light.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/model/scenes/scene.h"
#include "tarvik/model/settings/options_store.h"

namespace {

// As second marks with kEither these change nothing, so the mask's own marks decide alone.
constexpr Levels kNoMarks{};

/// Puts levels over those that are there, wherever `pick` makes 1 of both marks. Everything is read first and nothing
/// branches, so that the compiler takes many channels at once.
template <class Pick>
void Override(Levels &out, const Levels &levels, const Levels &marks, const Levels &otherMarks, Pick pick) {
    Levels merged = out;
    for (size_t i = 0; i < merged.size(); ++i) {
        const quint8 level = levels[i];
        const quint8 before = merged[i];
        merged[i] = pick(marks[i], otherMarks[i]) ? level : before;
    }
    out = merged;
}

// Works on bits, so marks have to be 0 or 1: a 1 and a 2 would give 0 here.
constexpr auto kBoth = [](quint8 mark, quint8 other) { return mark & other; };
constexpr auto kEither = [](quint8 mark, quint8 other) { return mark | other; };

void Invert(Levels &levels, int address, const CProfileChannel *channel) {
    const int index = channel ? address + channel->index : -1;
    if (index >= 0 && index < kUniverseChannels) {
        // On a byte this is 255 - level: 100 becomes 155.
        levels[size_t(index)] = quint8(~levels[size_t(index)]);
    }
}

template <class Channels>
void InvertAll(Levels &levels, int address, const Channels &channels, bool withFine) {
    for (const PanTiltChannel &channel : channels) {
        Invert(levels, address, channel.channel);
        // With both bytes inverted the 16-bit value is mirrored as a whole: 10 and 20 (2580)
        // become 245 and 235 (62955 = 65535 - 2580).
        if (withFine) {
            Invert(levels, address, channel.fine);
        }
    }
}

}  // namespace

void COutput::ComputeOutput() {
    Layer &output = show.layers.outputLevels;
    const DeskState &desk = GetDesk().state;
    // Mute returns before the inversion, so inverted pan and tilt go to 0 too and not to 255.
    if (desk.dmxMute) {
        std::fill(output.begin(), output.end(), Levels{});
        return;
    }

    const ShowContent &content = show.Content();
    const bool masks = desk.pagesMode == PagesMode::Masks && IsEditingSeen();
    const CScene *edited = EditedSceneToShow();
    for (size_t universe = 0; universe < output.size(); ++universe) {
        if (content.universeUsed[universe]) {
            MergeUniverse(universe, edited, masks);
        }
    }
    // Both change the levels in place and so must run once for each merge: a second inversion
    // would undo the first.
    ApplyScalingChannels();
    ApplyPanTiltInversion(output);
}

bool COutput::IsEditingSeen() const {
    const COptionsStore *options = GetOptions();
    // Without an options store, edits are seen.
    return !options || options->dmxEditOutput;
}

const CScene *COutput::EditedSceneToShow() const {
    const ShowContent &content = show.Content();
    const CScene *scene = content.editScene;
    if (!scene || !IsEditingSeen()) {
        return nullptr;
    }
    // An edited effect scene is shown without asking whether it plays.
    if (scene->IsEffectScene()) {
        return scene;
    }
    // A scene that plays, or a recording that does, shows through the scene layer.
    const CPlayback &playback = show.playback;
    return playback.IsScenePlaying(scene) || playback.IsScenePlaying(content.recordScene.get()) ? nullptr : scene;
}

void COutput::MergeUniverse(size_t universe, const CScene *edited, bool masks) {
    const CLevelLayers &layers = show.layers;
    Levels &out = show.layers.outputLevels[universe];
    out = layers.sceneLevels[universe];
    ApplyLiveLight(show, int(universe), out);
    // Comes after ApplyLiveLight, so black out, live colour and dimmer don't touch levels set by
    // hand. Such a level needs its mark and the enable of its channel.
    Override(out, layers.liveLevels[universe], layers.liveMarks[universe], layers.liveEnable[universe], kBoth);
    if (edited) {
        // The channels that the scene has active count beside those marked in the editor, so an
        // active one at 0 also covers what lies below.
        Override(out, layers.sceneEditLevels[universe], layers.sceneEditMarks[universe],
                 edited->active.Marks(int(universe)), kEither);
    }
    if (masks) {
        Override(out, layers.maskLevels[universe], layers.maskMarks[universe], kNoMarks, kEither);
    }
}

void COutput::ApplyScalingChannels() {
    ShowContent &content = show.Content();
    for (const auto &channel : content.customChannels) {
        // 50 is neutral, as for the live dimmer. A channel listed by several faders is scaled by
        // each of them in turn.
        if (channel->type != CCustomChannel::Scaling || channel->value == 50) {
            continue;
        }
        for (const CCustomChannel::Addresses &target : channel->universes) {
            for (const int address : target.addresses) {
                if (content.IsChannel(target.universe, address)) {
                    DimLevel(show.layers.outputLevels[size_t(target.universe)][size_t(address)], channel->value);
                }
            }
        }
    }
}

void COutput::ApplyPanTiltInversion(Layer &levels) const {
    for (const CFixture *fixture : show.Content().invertedFixtures) {
        // The cast turns a negative universe into a huge number, so one test covers both ends.
        if (!fixture->profile || size_t(fixture->Universe()) >= levels.size()) {
            continue;
        }
        Levels &universe = levels[size_t(fixture->Universe())];
        const ProfileTables &tables = fixture->profile->tables;
        for (const PanTiltPair &pair : tables.pairs) {
            if (fixture->invertPan) {
                InvertAll(universe, fixture->Address(), pair.pans, tables.pairs16Bit);
            }
            if (fixture->invertTilt) {
                InvertAll(universe, fixture->Address(), pair.tilts, tables.pairs16Bit);
            }
        }
    }
}

void COutput::RefreshOutput() {
    if (show.playback.playbackStarted || show.effectMarks.effectEditing || continuousOutput) {
        return;
    }
    ComputeOutput();
    GetDesk().ViewsOutdated(View::Output);
}

const Layer &COutput::GetDisplayLevels() const {
    const CLevelLayers &layers = show.layers;
    // Masks mode goes first: a scene that is open for editing doesn't matter then.
    if (GetDesk().state.pagesMode == PagesMode::Masks) {
        return layers.maskLevels;
    }
    return show.Content().editScene ? layers.sceneEditLevels : layers.liveLevels;
}
