/*
 * Keeps a scene's steps, its marks of controlled channels and its effects in agreement when
 * fixtures enter, leave or move in the patch, when masks change, and when levels go to other
 * channels. Levels lie in the writers of each step, one for each fixture or single channel record;
 * `active` is kept beside them, and ReleaseChannel and OffsetScene change both. Steps hold plain
 * pointers to the effects that `effects` owns, so these are cleared before an effect goes. Work
 * that rebuilds a step reads from a copy of it.
 */
#include "tarvik/model/scenes/scene_levels.h"

#include <QtCore/QSet>
#include <algorithm>

#include "tarvik/document/show.h"
#include "tarvik/effects/kinds/matrix_video_effect.h"
#include "tarvik/model/access.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/scenes/scene.h"

namespace {

/// The channels of some ranges, one after another, from the first again behind the last.
class CChannelCursor {
public:
    // Flattens the ranges into numbers of universe * kUniverseChannels + address, so that a range
    // runs across the end of a universe without a special case. A range that ends before it starts
    // adds nothing.
    explicit CChannelCursor(const ChannelRanges &ranges) {
        for (const ChannelRange &range : ranges) {
            const int last = range.endUniverse * kUniverseChannels + range.endAddress;
            for (int channel = range.startUniverse * kUniverseChannels + range.startAddress; channel <= last;
                 ++channel) {
                channels.push_back(channel);
            }
        }
    }

    int Universe() const { return channels[place] / kUniverseChannels; }
    int Address() const { return channels[place] % kUniverseChannels; }
    int Count() const { return int(channels.size()); }
    // Needs at least one channel: with none the modulo divides by zero, and Universe() and
    // Address() would read past the vector. OffsetScene checks Count() first.
    void Next() { place = (place + 1) % channels.size(); }

private:
    std::vector<int> channels;
    size_t place = 0;
};

CFixture *PatchedFixture(const ShowContent &content, int universe, int address) {
    if (!content.IsChannel(universe, address)) {
        return nullptr;
    }
    CFixture *fixture = content.addressFixtures[size_t(universe)][size_t(address)];
    return fixture ? fixture : content.channelRecordTable[size_t(universe)][size_t(address)];
}

std::optional<CFixtureLevelWriter> FindWriterOf(CStepRenderer &step, int universe, int address) {
    for (const CFixtureLevelWriter &writer : step.Writers()) {
        if (writer.Fixture().Covers(universe, address)) {
            return writer;
        }
    }
    return std::nullopt;
}

/// Puts single channels with the same levels in the place of the fixtures. The step is built anew: they may be
/// thousands.
void SplitIntoChannels(CStepRenderer &step, const QSet<const CFixture *> &leaving) {
    QSet<const CFixture *> all;
    for (const CFixtureLevelWriter &writer : step.Writers()) {
        all.insert(&writer.Fixture());
    }
    if (!all.intersects(leaving)) {
        return;
    }
    // The levels are read from this copy, since RemoveFixtures takes every writer out of the step
    // before the loop adds them again in their old order.
    const CStepRenderer before(*step.scene, step, nullptr);
    step.RemoveFixtures(all);
    for (const CFixtureLevelWriter &old : before.Writers()) {
        CFixture &fixture = old.Fixture();
        if (!leaving.contains(&fixture)) {
            step.AddWriter(fixture, old.Levels(), old.Count());
            continue;
        }
        // A leaving fixture at address 10 with 3 channels becomes the single channels 10, 11 and
        // 12, each with the one level at its offset. A channel for which the patch gives no record
        // loses its level.
        for (int i = 0; i < old.Count(); ++i) {
            if (CFixture *channel = GetShow()->patch.GetChannelFixture(fixture.Universe(), fixture.Address() + i)) {
                step.AddWriter(*channel, old.Levels() + i, 1);
            }
        }
    }
}

using ChannelOwners = QHash<QPair<int, int>, CFixture *>;  // by universe and address

ChannelOwners FindOwners(const QVector<CFixture *> &fixtures) {
    ChannelOwners owners;
    for (CFixture *fixture : fixtures) {
        for (int i = 0; i < fixture->ChannelCount(); ++i) {
            // Where two fixtures cover the same channel the later one in the list stays, as
            // insert() replaces the value.
            owners.insert({fixture->Universe(), fixture->Address() + i}, fixture);
        }
    }
    return owners;
}

/// The step's single channels that have an owner now give it their levels and go. Steps of older files can have levels
/// of both: what has played stays.
void AdoptChannels(CStepRenderer &step, const ChannelOwners &owners) {
    const CStepRenderer before(*step.scene, step, nullptr);
    QSet<const CFixture *> adopted;
    for (int i = 0; i < int(before.Writers().size()); ++i) {
        const CFixtureLevelWriter single = before.Writers()[size_t(i)];
        const CFixture &channel = single.Fixture();
        CFixture *owner = channel.IsChannelRecord() ? owners.value({channel.Universe(), channel.Address()}) : nullptr;
        if (!owner) {
            continue;
        }
        adopted.insert(&channel);
        const int place = channel.Address() - owner->Address(), former = before.FindWriterIndex(owner);
        quint8 level = single.Level(0);
        if (former >= 0) {
            const quint8 own = before.Writers()[size_t(former)].Level(place);
            // Both had a level for this channel. With priority 0 the higher one wins, else the
            // writer that comes later in the step: a single channel at index 2 with 200 and its
            // owner at index 5 with 80 give 200 in the first case and 80 in the second.
            level = step.scene->priority == 0 ? std::max(level, own) : former > i ? own : level;
        }
        step.FindOrAddWriter(*owner).StoreLevel(place, level);
    }
    if (!adopted.isEmpty()) {
        step.RemoveFixtures(adopted);
    }
}

void OffsetStep(CStepRenderer &step, CChannelCursor source, CChannelCursor target) {
    ShowContent &content = GetShow()->Content();
    // They may overlap: levels that are still to be read must not be overwritten.
    const CStepRenderer before(*step.scene, step, nullptr);
    // Covers only the writers that were there at the start: those added below lie behind them and
    // are not up for removal.
    std::vector<bool> stays(step.Writers().size(), false);
    // Runs once for each target channel while the source starts over: 2 source channels on 5
    // targets give first, second, first, second, first.
    for (int i = target.Count(); i > 0; --i, source.Next(), target.Next()) {
        CFixture *fixture = GetShow()->patch.GetOwner(target.Universe(), target.Address());
        if (!fixture) {
            continue;
        }
        int index = step.FindWriterIndex(fixture);
        if (index < 0) {
            index = int(step.Writers().size());
            step.AddWriter(*fixture);
        } else if (size_t(index) < stays.size()) {
            stays[size_t(index)] = true;
        }
        const CFixture *from = PatchedFixture(content, source.Universe(), source.Address());
        const auto levels = from ? before.FindWriter(from) : std::nullopt;
        if (levels) {
            step.Writers()[size_t(index)].StoreLevel(target.Address() - fixture->Address(),
                                                     levels->Level(source.Address() - from->Address()));
        }
    }
    // Writers without a target channel go. From the last to the first, since removing one shifts
    // the indexes behind it.
    for (int i = int(stays.size()) - 1; i >= 0; --i) {
        if (!stays[size_t(i)]) {
            step.RemoveWriter(i);
        }
    }
}

}  // namespace

CSceneLevels::CSceneLevels() = default;

CSceneLevels::~CSceneLevels() = default;

// --- Fixtures in the steps

void CSceneLevels::AddFixtureToSteps(CFixture &fixture) {
    for (const auto &step : steps) {
        if (!step->FindWriter(&fixture)) {
            step->AddWriter(fixture);
            step->SharePlaces(*steps.At(0));
        }
    }
}

void CSceneLevels::SyncStepFixtures(const CStepRenderer *a, const CStepRenderer *b) {
    SyncStepFixtures(QVector<const CStepRenderer *>{a, b});
}

// The list keeps the order in which the fixtures first appear, and the set sorts out the repeated
// ones. All are collected before a step changes, as the sources may be steps of this scene.
void CSceneLevels::SyncStepFixtures(const QVector<const CStepRenderer *> &sources) {
    std::vector<CFixture *> fixtures;
    QSet<const CFixture *> known;
    for (const CStepRenderer *step : sources) {
        for (size_t i = 0; step && i < step->Writers().size(); ++i) {
            CFixture *fixture = &step->Writers()[i].Fixture();
            if (known.contains(fixture)) {
                continue;
            }
            known.insert(fixture);
            fixtures.push_back(fixture);
        }
    }
    for (const auto &step : steps) {
        step->AddMissingFixtures(fixtures);
        step->SharePlaces(*steps.At(0));
    }
}

void CSceneLevels::UpdateStepFixtures(const QVector<CFixture *> &fixtures, bool unlinkEffects) {
    const QSet<const CFixture *> leaving(fixtures.begin(), fixtures.end());
    for (const auto &step : steps) {
        SplitIntoChannels(*step, leaving);
    }
    if (CMatrixVideoEffect *video = Video()) {
        video->cellWriters.clear();
    }
    // Backwards, because Take() shifts the effects behind the one removed. Steps lose their
    // pointer to an effect that lost a fixture, even when the effect itself lives on with others.
    for (int i = effects.Count() - 1; unlinkEffects && i >= 0; --i) {
        CEffect &effect = *effects.At(i);
        if (!effect.RemoveFixtures(leaving)) {
            continue;
        }
        for (const auto &step : steps) {
            if (step->effect == &effect) {
                step->effect = nullptr;
            }
        }
        if (effect.fixtures.empty()) {
            effects.Take(i);
        }
    }
    // Unlinked steps have a RunLength of 0, so the lengths may differ now.
    if (unlinkEffects) {
        ComputeDuration();
    }
}

void CSceneLevels::AdoptChannelRecords(const QVector<CFixture *> &fixtures) {
    ChannelOwners owners;
    for (const auto &step : steps) {
        const auto writers = step->Writers();
        const bool hasSingles = std::any_of(writers.begin(), writers.end(), [](const CFixtureLevelWriter &writer) {
            return writer.Fixture().IsChannelRecord();
        });
        if (!hasSingles) {
            continue;
        }
        // Built only when a step holds single channels, then kept for the steps after it.
        if (owners.isEmpty()) {
            owners = FindOwners(fixtures);
        }
        AdoptChannels(*step, owners);
    }
}

bool CSceneLevels::UsesNoFixtureOf(const QVector<CFixture *> &fixtures) const {
    const QSet<CFixture *> listed(fixtures.begin(), fixtures.end());
    // Steps in a row from one effect are checked once, by the effect's own fixture list, and
    // NextVisibleStep jumps over the rest of them.
    for (int i = 0; i < steps.Count(); i = NextVisibleStep(i)) {
        const CStepRenderer &step = *steps.At(i);
        if (step.effect) {
            for (const EffectFixture &place : step.effect->fixtures) {
                if (place.fixture && listed.contains(place.fixture)) {
                    return false;
                }
            }
        } else {
            for (const CFixtureLevelWriter &writer : step.Writers()) {
                if (listed.contains(&writer.Fixture())) {
                    return false;
                }
            }
        }
    }
    return true;
}

// --- Channels

void CSceneLevels::ReleaseChannel(int universe, int address) {
    // With the mark still set, a scene with a priority other than 0 would go on writing its 0 over
    // other scenes.
    active.Set(universe, address, false);
    for (const auto &step : steps) {
        if (auto writer = FindWriterOf(*step, universe, address)) {
            writer->StoreLevel(address - writer->Fixture().Address(), 0);
        }
    }
}

void CSceneLevels::ReleaseFixtureChannel(const CFixture &fixture, int channelIndex) {
    active.Set(fixture.Universe(), fixture.Address() + channelIndex, false);
    for (const auto &step : steps) {
        // Goes by the fixture and not by the address: another writer on the same channel keeps its
        // level.
        if (auto writer = step->FindWriter(&fixture)) {
            writer->StoreLevel(channelIndex, 0);
        }
    }
}

void CSceneLevels::Repatch(const std::vector<ChannelMove> &moves) {
    active.Move(moves);
    for (const auto &effect : effects) {
        effect->driven.Move(moves);
    }
    ChannelMarks taken;
    // All destinations are marked before the steps are searched, so the order of the moves does
    // not matter here. Only single channel records are dropped there; fixtures keep their writers.
    for (const ChannelMove &move : moves) {
        for (int i = 0; i < move.count; ++i) {
            taken.Set(move.toUniverse, move.toAddress + i);
        }
    }
    for (const auto &step : steps) {
        QSet<const CFixture *> covered;
        for (const CFixtureLevelWriter &writer : step->Writers()) {
            const CFixture &fixture = writer.Fixture();
            if (fixture.IsChannelRecord() && taken.Test(fixture.Universe(), fixture.Address())) {
                covered.insert(&fixture);
            }
        }
        if (!covered.isEmpty()) {
            step->RemoveFixtures(covered);
        }
    }
    if (CMatrixVideoEffect *video = Video()) {
        video->cellWriters.clear();
    }
}

void CSceneLevels::OffsetScene(const ChannelRanges &source, const ChannelRanges &target) {
    const CChannelCursor from(source), to(target);
    if (from.Count() == 0 || to.Count() == 0) {
        return;
    }
    // Source and target may overlap, so the old marks are read from a copy. Marks outside the
    // target stay cleared.
    const ChannelMarks before = active;
    active.Clear();
    CChannelCursor marked = from, channel = to;
    for (int i = channel.Count(); i > 0; --i, marked.Next(), channel.Next()) {
        active.Set(channel.Universe(), channel.Address(), before.Test(marked.Universe(), marked.Address()));
    }
    for (const auto &step : steps) {
        // Must come before effects.Clear(), which would leave the pointer dangling.
        step->effect = nullptr;
        OffsetStep(*step, from, to);
    }
    effects.Clear();
    ComputeDuration();
}

// --- Masks

void CSceneLevels::AddMask(const Mask *mask) {
    if (!mask || masks.contains(mask)) {
        return;
    }
    masks.append(mask);
    ApplyMask(mask, true);
}

void CSceneLevels::RemoveMask(const Mask *mask) {
    // The mask leaves the list first: RecomputeChannelActive would otherwise still find it and
    // keep its channels marked.
    if (masks.removeAll(mask) > 0) {
        ApplyMask(mask, false);
    }
}

void CSceneLevels::ApplyMask(const Mask *mask, bool set) {
    if (!mask) {
        return;
    }
    for (const Mask::Channel &channel : mask->channels) {
        if (set) {
            active.Set(channel.universe, channel.address);
        } else {
            // Not simply cleared, as another mask or a step's own level may still need the
            // channel.
            RecomputeChannelActive(channel.universe, channel.address);
        }
    }
}

// A channel counts as controlled when a mask of the scene lists it, or when HasLight() is true for
// it in at least one step; otherwise the mark is removed.
void CSceneLevels::RecomputeChannelActive(int universe, int address) {
    const bool masked = std::any_of(masks.begin(), masks.end(), [universe, address](const Mask *mask) {
        return std::any_of(mask->channels.begin(), mask->channels.end(), [=](const Mask::Channel &channel) {
            return channel.universe == universe && channel.address == address;
        });
    });
    const auto hasLevel = [universe, address](const auto &step) {
        const auto writers = step->Writers();
        return std::any_of(writers.begin(), writers.end(), [=](const CFixtureLevelWriter &writer) {
            const CFixture &fixture = writer.Fixture();
            return fixture.Covers(universe, address) && writer.HasLight(address - fixture.Address());
        });
    };
    active.Set(universe, address, masked || std::any_of(steps.begin(), steps.end(), hasLevel));
}

// --- Effects that steps were made from

std::unique_ptr<CEffect> CSceneLevels::TakeEffectIfUnused(const CEffect *effect) {
    const bool used =
        std::any_of(steps.begin(), steps.end(), [effect](const auto &step) { return step->effect == effect; });
    return used ? nullptr : effects.Take(effects.IndexOf(effect));
}

void CSceneLevels::RemovePresetEffects() {
    for (int i = effects.Count() - 1; i >= 0; --i) {
        const CEffect *effect = effects.At(i);
        if (effect->Type() != EffectType::Preset) {
            continue;
        }
        // The steps stay and become plain ones; only their pointer goes, before Take() removes the
        // effect.
        for (const auto &step : steps) {
            if (step->effect == effect) {
                step->effect = nullptr;
            }
        }
        effects.Take(i);
    }
    ComputeDuration();
}

void CSceneLevels::ClearSteps() {
    // Plain pointers to the steps go before the steps, and the steps before the effects that they
    // point to. ComputeDuration is left to the caller.
    currentStep = nullptr;
    selectedSteps.clear();
    steps.Clear();
    effects.Clear();
}

CMatrixVideoEffect *CSceneLevels::Video() const {
    // Only the first effect is looked at, so a video further back in the list would not be found.
    CEffect *effect = effects.At(0);
    return effect && effect->Type() == EffectType::MatrixVideo ? static_cast<CMatrixVideoEffect *>(effect) : nullptr;
}

int CSceneLevels::RunLength(const CStepRenderer &step) {
    return step.effect ? std::max(step.effect->loopLength, 0) : 0;
}

int CSceneLevels::NextVisibleStep(int stepIndex) const {
    const CEffect *effect = steps.At(stepIndex)->effect;
    // Goes at least one step on, even without an effect. Steps made by E, E, E and none lead from
    // 0 to 3, and from 3 to 4, which is the count and no valid index. The index passed in must be
    // valid.
    do {
        ++stepIndex;
    } while (effect && stepIndex < steps.Count() && steps.At(stepIndex)->effect == effect);
    return stepIndex;
}
