/*
 * Turns a preset effect into channel levels for its fixtures, one cycle at a time. SetEffect or
 * UpdateFixtures collects the fixtures and the channel tables of their profiles, Generate computes
 * the samples, and only then do the getters, ForEachLevel and Show have something to read. Curve
 * levels are read from the entries of the effect, movements from `positions`. In both cases the
 * place of a fixture in the list decides how far it lags, so the order of that list is part of the
 * result.
 */
#include "grelmo/effects/steps/effect_runtime.h"

#include "common/effects/fixture_spread.h"
#include "common/profiles/profile_policy.h"
#include "grelmo/project/layout/matrix_layout.h"
#include "grelmo/project/output/universe_store.h"

namespace {

// Only a fine channel directly after its coarse one is reported as fine, because a step effect
// joins such a level with the one just before it.
bool IsBehind(const CProfileChannel &fine, const CProfileChannel &coarse) {
    return fine.index == coarse.index + 1;
}

template <class Send>
void SendAxis(const std::vector<PanTiltChannel> &channels, int value, const Send &send) {
    for (const PanTiltChannel &axis : channels) {
        const int lowest = axis.preset ? axis.preset->dmxStart : 0;
        const int highest = axis.preset ? axis.preset->dmxEnd : 255;
        // The high byte is squeezed into the range of the preset: from 10 to 110, a value of 32768
        // has the high byte 128 and gives 10 + 100 * 128 / 255 = 60. The fine byte goes out
        // unscaled.
        send(axis.channel->index, quint8(lowest + (highest - lowest) * (value >> 8) / 255), false);
        if (axis.fine) {
            send(axis.fine->index, quint8(value), IsBehind(*axis.fine, *axis.channel));
        }
    }
}

/// Calls send(channel of the fixture, level, isFine).
template <class Send>
void SendPosition(const ProfileTables &profile, const QPoint &position, const Send &send) {
    for (const std::vector<PanTiltPair> *pairs : {&profile.sharedPairs, &profile.pairs}) {
        for (const PanTiltPair &pair : *pairs) {
            SendAxis(pair.pans, position.x(), send);
            SendAxis(pair.tilts, position.y(), send);
        }
    }
}

// Cuts off towards `from`: a quarter of the way from 100 to 50 is 100 - 12 = 88.
int Between(int from, int to, double fraction) {
    return from + int((to - from) * fraction);
}

}  // namespace

// The tables must be built from the member, not from `source`: they point into the profile, and
// the copy lives as long as they do. Without a mode they stay empty.
CEffectRuntime::ProfileData::ProfileData(const CProfile &source) : profile(source) {
    if (CProfileChannelList *mode = profile.Mode()) {
        tables = ProfileTables::Build(*mode, profile.GetBeamCount(), kMapperProfiles);
    }
}

void CEffectRuntime::SetEffect(std::unique_ptr<CPresetEffect> newEffect, const CMatrixLayout &layout) {
    effect = std::move(newEffect);
    // PanTilt() looks at the effect just stored, so this has to follow the move. Without a
    // pan/tilt effect the generator gets null.
    shapeGenerator.SetShape(PanTilt() ? &PanTilt()->shape : nullptr);
    UpdateFixtures(layout);
}

void CEffectRuntime::UpdateFixtures(const CMatrixLayout &layout) {
    // With a count of 0, ForEachLevel and Show do nothing until the next Generate, so old samples
    // never meet the new fixtures.
    sampleCount = 0;
    fixtures.clear();
    profiles.Clear();
    for (int index = 0; effect && index < effect->fixtures.size(); ++index) {
        const CMatrix *matrix = layout.matrices.At(index);
        if (!matrix || !matrix->profile || effect->fixtures.at(index).isEmpty()) {
            continue;
        }
        // Each ProfileData is allocated by itself, so the pointers to its tables hold while the
        // list grows.
        const ProfileData *data = profiles.Append(std::make_unique<ProfileData>(*matrix->profile));
        for (const PresetFixture &fixture : effect->fixtures.at(index)) {
            fixtures.push_back({fixture, &data->tables});
        }
    }
    CCurveEffect *curve = Curve();
    if (!curve || curve->HasActiveEntry()) {
        return;
    }
    // A matrix that is all pixels has no channel to offer.
    for (const auto &data : profiles) {
        // The first profile that yields entries decides for all matrices; fixtures of other
        // profiles take part where they have a channel of the same type and number.
        curve->BuildFromProfile(data->tables);
        if (!curve->entries.isEmpty()) {
            return;
        }
    }
}

void CEffectRuntime::Generate() {
    if (fixtures.empty()) {
        return;
    }
    if (CCurveEffect *curve = Curve()) {
        curveGenerator.SetIntensity(curve->intensity);
        for (int index = 0; index < curve->entries.size(); ++index) {
            // Selected entries are computed even when inactive, so that an editor can show them;
            // ForEachLevel and Show still pass over them.
            if (curve->entries[index].active || curve->selectedEntries.contains(index)) {
                curveGenerator.Generate(curve->entries[index]);
            }
        }
        sampleCount = kCurveSamples;
        return;
    }
    const CPanTiltEffect &movement = *PanTilt();
    sampleCount = movement.shape.path.size();
    positions.resize(sampleCount);
    for (int sample = 0; sample < sampleCount; ++sample) {
        // Start and direction are settled here, once for all fixtures. With 16 points, a start of
        // 3 and backwards, the points run 3, 2, 1, 0, -1, and WrapFrame brings the last back into
        // the path. 64 bits keep a large start from overflowing.
        const qint64 point = qint64(movement.start) + (movement.backwards ? -sample : sample);
        positions[sample] = movement.shape.path[WrapFrame(point, sampleCount)];
    }
}

void CEffectRuntime::GetCurveLevels(int entry, int fixture, QByteArray &coarse, QByteArray &fine) const {
    GetRowLevels(Curve()->entries.at(entry), fixture, int(fixtures.size()), coarse, fine);
}

QPoint CEffectRuntime::GetPosition(int fixture, int sample) const {
    // Turns percent of the cycle into samples: 25 percent of 200 samples is a shift of 50 from one
    // fixture to the next.
    const int shift = WrapFrame(qint64(effect->phi) * sampleCount / 100, sampleCount);
    return positions[GetLaggingFrame(sample, fixture, shift, sampleCount)];
}

void CEffectRuntime::ForEachLevel(int fixture, const LevelSink &sink) const {
    if (sampleCount == 0) {
        return;
    }
    if (Curve()) {
        ForEachCurveLevel(fixture, sink);
    } else {
        ForEachPositionLevel(fixture, sink);
    }
}

// Delivers entry by entry, with all samples of one before the next, whereas ForEachPositionLevel
// goes sample by sample. A sink must sort by the sample number it is given and not rely on the
// order. Within a sample the coarse level comes before its fine one.
void CEffectRuntime::ForEachCurveLevel(int fixture, const LevelSink &sink) const {
    const Fixture &target = fixtures[size_t(fixture)];
    const QVector<CurveEntry> &entries = Curve()->entries;
    QByteArray coarse, fine;
    for (int index = 0; index < entries.size(); ++index) {
        const CurveEntry &entry = entries[index];
        const CProfileChannel *channel = target.profile->GetChannelOfType(entry.channelType, entry.channelNumber);
        if (!entry.active || !channel) {
            continue;
        }
        GetCurveLevels(index, fixture, coarse, fine);
        for (int sample = 0; sample < kCurveSamples; ++sample) {
            sink(sample, target.address + channel->index, quint8(coarse.at(sample)), false);
            if (entry.fine && channel->pair) {
                sink(sample, target.address + channel->pair->index, quint8(fine.at(sample)),
                     IsBehind(*channel->pair, *channel));
            }
        }
    }
}

void CEffectRuntime::ForEachPositionLevel(int fixture, const LevelSink &sink) const {
    const Fixture &target = fixtures[size_t(fixture)];
    for (int sample = 0; sample < sampleCount; ++sample) {
        SendPosition(*target.profile, GetPosition(fixture, sample), [&](int channel, quint8 level, bool isFine) {
            sink(sample, target.address + channel, level, isFine);
        });
    }
}

// Needs a Generate that gave samples, as the index is wrapped by their count. The last sample
// leads back to the first, so the cycle closes.
QPoint CEffectRuntime::GetPositionBetween(int fixture, int sample, double fraction) const {
    const QPoint from = GetPosition(fixture, sample), to = GetPosition(fixture, (sample + 1) % sampleCount);
    return {Between(from.x(), to.x(), fraction), Between(from.y(), to.y(), fraction)};
}

void CEffectRuntime::Show(int sample, double fraction, CUniverseStore &store) const {
    // Also catches a count of 0, before anything is generated.
    if (sample >= sampleCount) {
        return;
    }
    if (const CCurveEffect *curve = Curve()) {
        for (const CurveEntry &entry : curve->entries) {
            if (entry.active) {
                ShowCurve(entry, sample, fraction, store);
            }
        }
        return;
    }
    for (int index = 0; index < int(fixtures.size()); ++index) {
        const Fixture &target = fixtures[size_t(index)];
        SendPosition(
            *target.profile, GetPositionBetween(index, sample, fraction),
            [&](int channel, quint8 level, bool) { store.SetLevel(target.universe, target.address + channel, level); });
    }
}

void CEffectRuntime::ShowCurve(const CurveEntry &entry, int sample, double fraction, CUniverseStore &store) const {
    const int count = int(fixtures.size());
    const ProfileTables *profile = nullptr;
    const CProfileChannel *channel = nullptr;
    for (int index = 0; index < count; ++index) {
        const Fixture &target = fixtures[size_t(index)];
        // Fixtures of one matrix follow each other and share their tables, so the lookup runs only
        // where the tables change. `profile` starts as null, which makes the first fixture look up
        // as well.
        if (std::exchange(profile, target.profile) != target.profile) {
            channel = profile->GetChannelOfType(entry.channelType, entry.channelNumber);
        }
        // The fixture still counts in `index`, so the lag of those after it does not change.
        if (!channel) {
            continue;
        }
        // Interpolates all 16 bits and splits afterwards: halfway from 4800 to 5200 is 5000, sent
        // as 19 and 136. Splitting first would let the low byte run the wrong way whenever the
        // high byte changes.
        const int level = Between(GetRowLevel(entry, index, count, sample),
                                  GetRowLevel(entry, index, count, (sample + 1) % kCurveSamples), fraction);
        store.SetLevel(target.universe, target.address + channel->index, quint8(level >> 8));
        if (entry.fine && channel->pair) {
            store.SetLevel(target.universe, target.address + channel->pair->index, quint8(level));
        }
    }
}
