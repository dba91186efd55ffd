#include "grelmo/project/scenes/fixture_moves.h"

#include <map>

#include "common/profiles/profile.h"
#include "grelmo/project/project.h"

namespace {

constexpr quint8 kOpen = 255;
/// Of a cell: strips lie between the cells, and store where their matrix begins in these.
constexpr int kSubdivisions = 10;

using Place = std::pair<int, int>;

int ChannelOf(const PatchEntry &entry) {
    return entry.universe * kUniverseChannels + entry.address;
}

template <class Act>
void ForEachChannel(const CMatrix &matrix, Act act) {
    for (const PatchEntry &entry : matrix.patch) {
        const int end = std::min(ChannelOf(entry) + matrix.GetChannelCount(), kAllChannels);
        for (int channel = std::max(ChannelOf(entry), 0); channel < end; ++channel) {
            act(channel);
        }
    }
}

/// Of a fixture on the whole drawing, from which the matrix may be cut out.
Place PlaceOf(const CMatrix &matrix, const PatchEntry &entry, bool is3D) {
    if (matrix.patchKind == PatchKind::Strips) {
        return {qRound(entry.x * kSubdivisions) + matrix.editOffsetX,
                qRound(entry.y * kSubdivisions) + matrix.editOffsetY};
    }
    if (is3D) {
        return {int(entry.x) * kSubdivisions, (matrix.height - 1 - int(entry.y)) * kSubdivisions};
    }
    return {int(entry.x) / matrix.cellWidth * kSubdivisions, int(entry.y) / matrix.cellHeight * kSubdivisions};
}

/// For each channel of `now` the same one of `before`: the first dimmer is the first dimmer, wherever it stands.
std::vector<int> FindSources(const CMatrix &before, const CMatrix &now) {
    std::vector<int> sources(size_t(now.GetChannelCount()), -1);
    std::map<std::pair<int, bool>, int> passed;  // by type, and fine halves apart
    for (size_t channel = 0; channel < sources.size(); ++channel) {
        const CProfileChannel &wanted = *now.profile->GetChannel(int(channel));
        int left = passed[{wanted.type, wanted.lsb}]++;
        for (int other = 0; other < before.GetChannelCount() && sources[channel] < 0; ++other) {
            const CProfileChannel &found = *before.profile->GetChannel(other);
            if (found.type == wanted.type && found.lsb == wanted.lsb && left-- == 0) {
                sources[channel] = other;
            }
        }
    }
    return sources;
}

}  // namespace

CFixtureMoves::CFixtureMoves(const CMatrixLayout &layout) : layout(layout) {
    int end = 0;
    for (const auto &matrix : layout.matrices) {
        ForEachChannel(*matrix, [&end](int channel) { end = std::max(end, channel + 1); });
    }
    moves.resize(size_t(end));
}

void CFixtureMoves::Replace(int index, const CMatrix &now) {
    const CMatrix *before = layout.matrices.At(index);
    if (!before) {
        return;
    }
    Remove(index);
    ProfileMove &move = profiles.emplace_back(ProfileMove{index, FindSources(*before, now), {}});
    for (int channel = 0; channel < now.GetChannelCount(); ++channel) {
        move.areDimmers.push_back(now.profile->GetChannel(channel)->IsDimmer());
    }

    std::map<Place, int> places;
    for (const PatchEntry &entry : now.patch) {
        places.emplace(PlaceOf(now, entry, layout.is3D), ChannelOf(entry));
    }
    for (const PatchEntry &entry : before->patch) {
        const auto place = places.find(PlaceOf(*before, entry, layout.is3D));
        for (size_t channel = 0; place != places.end() && channel < move.sources.size(); ++channel) {
            const int from = ChannelOf(entry) + move.sources[channel], to = place->second + int(channel);
            if (move.sources[channel] >= 0 && from >= 0 && from < int(moves.size())) {
                moves[size_t(from)].target = to;
            }
        }
    }
}

void CFixtureMoves::Remove(int index) {
    const CMatrix *gone = layout.matrices.At(index);
    ForEachChannel(*gone, [this](int channel) { moves[size_t(channel)] = {false}; });
    // Of a volume all stages are replaced. Another flat matrix may show the same fixtures, which are still there then.
    for (const auto &matrix : layout.matrices) {
        if (matrix.get() != gone && !layout.is3D) {
            ForEachChannel(*matrix, [this](int channel) { moves[size_t(channel)].stays = true; });
        }
    }
}

void CFixtureMoves::Apply(CProject &project) const {
    const auto move = [this](const EffectLayers &layers) {
        for (const auto &layer : layers) {
            if (layer) {
                layer->MoveLevels(moves);
            }
        }
    };
    for (const auto &scene : project.content.scenes) {
        move(scene->layers);
        for (const ProfileMove &profile : profiles) {
            if (size_t(profile.matrix) < scene->staticLevels.size()) {
                profile.Apply(scene->staticLevels[size_t(profile.matrix)]);
            }
        }
    }
    project.playSlots.ForEachItem(
        [&move](const CSceneRenderer &item) { std::for_each(item.Layers().begin(), item.Layers().end(), move); });
}

/// A scene without levels for the matrix stays without. A dimmer that is new is open: the fixtures would go dark.
void CFixtureMoves::ProfileMove::Apply(QByteArray &levels) const {
    if (levels.isEmpty()) {
        return;
    }
    const QByteArray before = std::exchange(levels, {});
    for (size_t channel = 0; channel < sources.size(); ++channel) {
        const int source = sources[channel];
        const char missing = areDimmers[channel] ? char(kOpen) : 0;
        levels.append(source >= 0 && source < before.size() ? before.at(source) : missing);
    }
}
