/*
 * Turns the scene's first effect into steps and keeps account of the fixtures and channels that it
 * occupies. Start binds the effect to the current group and computes the steps, Regenerate
 * computes them again for the existing binding, and StartSteps plays those that are there.
 * `boundFixtures` and `usedChannels` let a scene give up fixtures to another one in
 * DropSharedFixtures. Separately, the scene stores levels by DMX address or by profile and mode;
 * the functions for colours and pan/tilt split their values into channels and end in
 * SetProfileLevel.
 */
#include "tarvik/effects/effect_scene.h"

#include <algorithm>

#include "common/base/erase_if.h"
#include "tarvik/document/show.h"
#include "tarvik/effects/kinds/matrix_video_effect.h"
#include "tarvik/model/access.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/model/fixtures/head_levels.h"

CEffectScene::CEffectScene(const QString &name) : CScene(name) {
    levelTriggers.Init(0, 100);
}

// `parts` is a bit mask. The stored levels are copied in any case, the triggers just with the play
// settings; without kBinding the copy starts bound to no fixture and with no used channels.
CEffectScene::CEffectScene(const CEffectScene &other, int parts)
    : CScene(other, parts), dmxLevels(other.dmxLevels), profileLevels(other.profileLevels) {
    levelTriggers.Init(0, 100);
    if (parts & PlaySettings) {
        levelTriggers = other.levelTriggers;
    }
    if (!(parts & kBinding)) {
        return;
    }
    boundFixtures = other.boundFixtures;
    usedChannels = other.usedChannels;
}

CEffect *CEffectScene::FirstEffect() const {
    return effects.At(0);
}

bool CEffectScene::IsPresetEffect() const {
    return FirstEffect() && FirstEffect()->Type() == EffectType::Preset;
}

bool CEffectScene::Start(int stepIndex, int position, StartFlags flags) {
    CEffect *effect = FirstEffect();
    const CGroup *group = GetShow()->Content().currentGroup;
    // These checks and the one for the matrix come before any change, so a refused start leaves
    // the scene as it was.
    if (!effect || !group || group->selectedFixtures.isEmpty()) {
        return false;
    }
    // Two selected matrices count as none: a matrix effect then refuses to start, and another one
    // runs without a matrix.
    CMatrix *matrix = group->selectedMatrices.size() == 1 ? group->selectedMatrices.first() : nullptr;
    if (!matrix && effect->IsMatrixEffect()) {
        return false;
    }
    // BindEffect gets nothing but the effect, so the matrix has to be set on it beforehand.
    effect->SetMatrix(matrix);
    GetShow()->effectBinding.BindEffect(*effect);
    // If nothing could be bound, the earlier steps and `boundFixtures` stay in place.
    if (effect->cells.empty()) {
        return false;
    }

    QSet<const CFixture *> driven;  // there may be many thousands
    for (const EffectFixture &entry : effect->fixtures) {
        driven.insert(entry.fixture);
    }
    boundFixtures.clear();
    // Keeps those fixtures of the group that the effect really drives, each with the cells
    // selected at this moment.
    for (CFixture *fixture : group->selectedFixtures) {
        if (driven.contains(fixture)) {
            boundFixtures.insert(fixture, fixture->selectedCells);
        }
    }
    ComputeSteps();
    return CScene::Start(stepIndex, position, flags);
}

// Doesn't look at the current group. A matrix effect may have lost its matrix meanwhile, as it
// does when its last fixture is removed, and then there is nothing to compute from.
bool CEffectScene::Regenerate(int step, int position) {
    const CEffect *effect = FirstEffect();
    if (!effect || effect->cells.empty() || (effect->IsMatrixEffect() && !effect->Matrix())) {
        return false;
    }
    ComputeSteps();
    return CScene::Start(step, position, {});
}

bool CEffectScene::StartSteps(int step, int position) {
    return CScene::Start(step, position, {});
}

// The effect leaves the list and its ownership passes to ComputeEffect together with the scene, so
// a pointer from FirstEffect() should not be held across this call. The old steps and active marks
// go first, or channels that the new steps don't touch would stay marked. The duration comes last
// because it depends on the new steps.
void CEffectScene::ComputeSteps() {
    std::unique_ptr<CEffect> effect = effects.Take(0);
    ClearSteps();
    active.Clear();
    GetShow()->effectSteps.ComputeEffect(std::move(effect), *this, 0);
    ComputeDuration();
}

void CEffectScene::Repatch(const std::vector<ChannelMove> &moves) {
    // The marks have to move with the fixtures, or DropSharedFixtures would compare old addresses.
    usedChannels.Move(moves);
    CScene::Repatch(moves);
}

void CEffectScene::AssignGroup(const CGroup &group) {
    assignedFixtures = group.selectedFixtures;
}

bool CEffectScene::IsBoundTo(const CFixture *fixture) const {
    // The cast just matches the key type; the lookup changes nothing.
    return boundFixtures.contains(const_cast<CFixture *>(fixture));
}

// Goes by channels, not by fixtures: a colour scene and a pan/tilt scene on the same fixtures
// share nothing unless both use one of their channels. With four bound fixtures, four shared ones
// give true and leave this scene untouched for the caller to deal with; three shared ones are
// dropped here and give false.
bool CEffectScene::DropSharedFixtures(const CEffectScene &other) {
    QSet<const CFixture *> shared;
    for (const CFixture *fixture : other.assignedFixtures) {
        for (int i = 0; i < fixture->ChannelCount(); ++i) {
            const int address = fixture->Address() + i;
            // A fixture may reach past the end of its universe; those channels are skipped.
            if (address >= kUniverseChannels || !usedChannels.Test(fixture->Universe(), address) ||
                !other.usedChannels.Test(fixture->Universe(), address)) {
                continue;
            }
            shared.insert(fixture);
            break;
        }
    }
    if (shared.isEmpty() || boundFixtures.empty()) {
        return false;
    }
    // The other scene's fixtures may include some that this one isn't bound to, so the size of
    // `shared` alone would prove nothing.
    const auto bound = std::count_if(shared.begin(), shared.end(), [this](const auto *one) { return IsBoundTo(one); });
    if (bound == boundFixtures.size()) {
        return true;  // its steps, which may be thousands, go with it
    }
    DropFixtures(shared);
    return false;
}

void CEffectScene::DropFixtures(const QSet<const CFixture *> &leaving) {
    for (const CFixture *fixture : leaving) {
        boundFixtures.remove(const_cast<CFixture *>(fixture));
        for (int i = 0; i < fixture->ChannelCount(); ++i) {
            active.Set(fixture->Universe(), fixture->Address() + i, false);
            usedChannels.Set(fixture->Universe(), fixture->Address() + i, false);
        }
    }
    for (const auto &step : steps) {
        step->RemoveFixtures(leaving);
        // The loop begins with step 0, so that one has already lost the fixtures when later steps
        // are handed it.
        step->SharePlaces(*steps.At(0));
    }
    if (CMatrixVideoEffect *video = Video()) {
        video->cellWriters.clear();
    }
    for (const auto &effect : effects) {
        effect->RemoveFixtures(leaving);  // or they would light up when its steps are made again
    }
}

// --- Levels that lie over the steps

void CEffectScene::SetDmxLevel(int universe, int address, quint8 level) {
    levelsModified = true;
    // There is one entry for each address: setting the same channel to 100 and then to 200 leaves
    // a single entry with 200.
    for (Mask::Channel &channel : dmxLevels) {
        if (channel.universe != universe || channel.address != address) {
            continue;
        }
        channel.level = level;
        return;
    }
    dmxLevels.push_back({universe, address, level});
}

void CEffectScene::RemoveDmxLevel(int universe, int address) {
    EraseIf(dmxLevels, [universe, address](const Mask::Channel &channel) {
        return channel.universe == universe && channel.address == address;
    });
}

// The mode is part of the key, so a profile has separate levels in each mode, and fixtures with
// the same profile and mode share theirs. The pointer goes stale as soon as `profileLevels` grows.
CEffectScene::ProfileLevels *CEffectScene::FindProfileEntry(const CFixtureProfileData &profile) {
    const auto found = std::find_if(profileLevels.begin(), profileLevels.end(), [&profile](const ProfileLevels &entry) {
        return entry.profile == profile.fixtPath && entry.mode == profile.currentMode;
    });
    return found == profileLevels.end() ? nullptr : &*found;
}

void CEffectScene::SetProfileLevel(const CFixtureProfileData &profile, int channel, quint8 level) {
    levelsModified = true;
    ProfileLevels *entry = FindProfileEntry(profile);
    if (!entry) {
        profileLevels.push_back({profile.fixtPath, profile.currentMode, {}});
        entry = &profileLevels.back();
    }
    for (ProfileLevels::Level &stored : entry->levels) {
        if (stored.channel != channel) {
            continue;
        }
        stored.level = level;
        return;
    }
    entry->levels.push_back({channel, level});
}

void CEffectScene::RemoveProfileLevel(const CFixtureProfileData &profile, int channel) {
    // An entry whose last level goes stays in the list, empty.
    if (ProfileLevels *entry = FindProfileEntry(profile)) {
        EraseIf(entry->levels, [channel](const ProfileLevels::Level &stored) { return stored.channel == channel; });
    }
}

bool CEffectScene::HasProfileChannel(const CFixtureProfileData &profile, int channel) const {
    // The search is non-const because it hands out a writable entry; here it is just read.
    const ProfileLevels *entry = const_cast<CEffectScene *>(this)->FindProfileEntry(profile);
    return entry && std::any_of(entry->levels.begin(), entry->levels.end(),
                                [channel](const ProfileLevels::Level &stored) { return stored.channel == channel; });
}

// The fixture decides whether the channel is used at all, but the level is stored for its profile
// and mode, and so holds for others of that kind as well.
bool CEffectScene::SetFixtureLevel(const CFixture &fixture, const CProfileChannel &channel, quint8 level) {
    if (!fixture.UsesChannel(channel)) {
        return false;
    }
    SetProfileLevel(*fixture.profile, channel.index, level);
    return true;
}

void CEffectScene::SetHeadColor(const CFixture &fixture, int head, const HeadColor &color, Heads heads) {
    const auto &all = fixture.profile->ColorHeads(heads);
    // The index counts within the list that `heads` selects; one outside it is ignored.
    if (head < 0 || size_t(head) >= all.size()) {
        return;
    }
    SpreadColor(
        fixture.profile->tables, all[size_t(head)], color,
        [this, &fixture](const CProfileChannel &channel, quint8 level) { SetFixtureLevel(fixture, channel, level); });
}

void CEffectScene::SetAllColor(const CFixture &fixture, const HeadColor &color, Heads heads) {
    for (const ColorHead &head : fixture.profile->ColorHeads(heads)) {
        // The channel of the first colour speaks for the whole head: if the fixture uses it, the
        // others are written without being asked about. SetHeadColor asks for each channel
        // instead.
        if (head.color[0].channel && fixture.UsesChannel(*head.color[0].channel)) {
            SpreadColor(fixture.profile->tables, head, color,
                        [this, &fixture](const CProfileChannel &channel, quint8 level) {
                            SetProfileLevel(*fixture.profile, channel.index, level);
                        });
        }
    }
}

void CEffectScene::SetHeadPanTilt(const CFixture &fixture, int head, const PanTilt &position, Heads heads) {
    const auto &all = fixture.profile->Pairs(heads);
    if (head < 0 || size_t(head) >= all.size()) {
        return;
    }
    // The first callback answers which channels the fixture uses, so the second one writes without
    // a check of its own.
    SpreadPanTilt(
        fixture.profile->tables, all[size_t(head)], position,
        [&fixture](const CProfileChannel &channel) { return fixture.UsesChannel(channel); },
        [this, &fixture](const CProfileChannel &channel, quint8 level) {
            SetProfileLevel(*fixture.profile, channel.index, level);
        });
}

void CEffectScene::SetAllPanTilt(const CFixture &fixture, const PanTilt &position, Heads heads) {
    for (size_t head = 0; head < fixture.profile->Pairs(heads).size(); ++head) {
        // Goes through the function for a single head, so the test for used channels applies here
        // too.
        SetHeadPanTilt(fixture, int(head), position, heads);
    }
}
