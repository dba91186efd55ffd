/*
 * Works out which output channels drive each cell of a grid of fixtures. The constructor derives
 * the cells of a fixture from the profile's beams, and UpdateChannelMap needs them to pick a red,
 * green, blue and dimmer channel for the patch entries. The colour and output kinds follow from
 * what the profile offers. Without a profile the channel map stays as it is and the channel range
 * is 0 to 0. The view functions turn the grid into lengths for drawing.
 */
#include "grelmo/effects/matrix.h"

#include <algorithm>

#include "common/profiles/profile.h"
#include "grelmo/project/layout/matrix_layout.h"
#include "grelmo/project/output/universe_store.h"

namespace {

/// The channels of one type in the profile's mode, without fine halves.
struct TypeChannels {
    // Both vectors grow together, so one index serves both. The channels are borrowed: the profile
    // has to outlive this.
    TypeChannels(const CProfile &profile, int type) {
        for (int offset = 0; offset < profile.GetChannelCount(); ++offset) {
            const CProfileChannel &channel = *profile.GetChannel(offset);
            if (channel.type == type && !channel.lsb) {
                offsets.push_back(offset);
                channels.push_back(&channel);
            }
        }
    }

    int Count() const { return int(offsets.size()); }

    /// Which of them drives the beam at this place of the fixture; -1 for none.
    int FindAt(const CProfile &profile, QPoint place) const {
        const auto isThere = [&](int beam) {
            return beam >= 0 && beam < int(profile.beams.size()) && int(profile.beams[size_t(beam)].x()) == place.x() &&
                   int(profile.beams[size_t(beam)].y()) == place.y();
        };
        for (int i = 0; i < Count(); ++i) {
            const std::vector<int> &beams = channels[size_t(i)]->beams;
            // A channel without a beam list counts as driving all of them.
            if (beams.empty() || std::any_of(beams.begin(), beams.end(), isThere)) {
                return i;
            }
        }
        return -1;
    }

    int ChannelOf(const PatchEntry &entry, int which) const {
        return which < 0 ? -1 : entry.address + offsets[size_t(which)];
    }

    std::vector<int> offsets;
    std::vector<const CProfileChannel *> channels;
};

int AbsoluteChannel(const PatchEntry &entry) {
    return entry.universe * kUniverseChannels + entry.address;
}

// An extent of 3 gives 4 cells, for the coordinates 0 to 3. The range is checked before the cast,
// and an extent that is negative, too long or not a number gives 1.
int BeamGridSide(float extent) {
    return extent >= 0 && extent < kLongestSide ? int(extent) + 1 : 1;
}

}  // namespace

CMatrix::CMatrix(const QString &name, PatchKind kind, QSize size, std::shared_ptr<const CProfile> profile, bool is3D)
    : name(name), patchKind(kind), width(size.width()), height(size.height()), profile(std::move(profile)) {
    ApplyProfileSize(is3D);
}

int CMatrix::GetChannelCount() const {
    return profile ? profile->GetChannelCount() : 0;
}

int CMatrix::GetFirstChannel() const {
    if (!profile) {
        return 0;
    }
    int first = kAllChannels;
    for (const PatchEntry &entry : patch) {
        first = std::min(first, AbsoluteChannel(entry));
    }
    return first;
}

int CMatrix::GetLastChannel() const {
    if (!profile) {
        return 0;
    }
    int last = 0;
    for (const PatchEntry &entry : patch) {
        last = std::max(last, AbsoluteChannel(entry));
    }
    // An entry's address is where its fixture starts: a last start of 100 with 3 channels ends at
    // 102.
    return last + GetChannelCount() - 1;
}

void CMatrix::ApplyProfileSize(bool is3D) {
    cellWidth = cellHeight = 1;
    cellsPerFixture = profile ? profile->GetBeamCount() : 1;
    if (cellsPerFixture < 2) {
        return;
    }
    cellWidth = BeamGridSide(profile->beamExtentX);
    cellHeight = BeamGridSide(profile->beamExtentY);
    // From here on width and height count beams: 8 x 2 fixtures of 4 x 1 beams become 32 x 2. They
    // must still count fixtures before this.
    if (!is3D && patchKind != PatchKind::Strips) {
        width *= cellWidth;
        height *= cellHeight;
    }
}

void CMatrix::UpdateChannelMap(int cellIndex) {
    if (!profile) {
        return;
    }
    const TypeChannels red(*profile, ChannelType::Red), green(*profile, ChannelType::Green),
        blue(*profile, ChannelType::Blue), dimmer(*profile, ChannelType::Dimmer);
    dimmerOffsets = dimmer.offsets;

    // Where beams share channels, a matrix that shows all of them finds each one's by its place.
    const bool allBeams = cellsPerFixture > 1 && cellIndex < 0;
    const int colors = std::min({red.Count(), green.Count(), blue.Count()});
    // With all beams the three counts have to agree, because the index found for red is used for
    // green and blue too. Otherwise each colour needs at least one channel for each beam.
    const bool hasColor = allBeams ? colors > 0 && colors == std::max({red.Count(), green.Count(), blue.Count()})
                                   : colors >= cellsPerFixture;
    const bool hasDimmer = dimmer.Count() >= (allBeams ? 1 : cellsPerFixture);

    int turn = 0;
    for (PatchEntry &entry : patch) {
        // Such an entry keeps the channels it had and takes no turn.
        if (entry.universe < 0 || entry.universe >= kUniverses) {
            continue;
        }
        // With all beams the entries have to come fixture by fixture, their beams in order: with 4
        // cells the sixth entry has turn 5 and gets cell 1.
        const int cell = (allBeams ? turn++ : std::max(0, cellIndex)) % cellsPerFixture;
        const auto choose = [&](const TypeChannels &channels) {
            // With fewer channels than beams the place decides: x = 5 in a fixture 4 cells wide is
            // column 1. Only a matrix with all beams gets that far.
            return channels.Count() >= cellsPerFixture
                       ? cell
                       : channels.FindAt(*profile, {int(entry.x) % cellWidth, int(entry.y) % cellHeight});
        };
        const int color = hasColor ? choose(red) : -1;
        entry.redChannel = red.ChannelOf(entry, color);
        entry.greenChannel = green.ChannelOf(entry, color);
        entry.blueChannel = blue.ChannelOf(entry, color);
        entry.dimmerChannel = dimmer.ChannelOf(entry, hasDimmer ? choose(dimmer) : -1);
    }

    if (hasColor) {
        colorKind = hasDimmer ? ColorKind::RgbAndDimmer : ColorKind::Rgb;
        // A choice of Dimmer survives; any other kind becomes Rgb.
        outputKind = outputKind == OutputKind::Dimmer ? OutputKind::Dimmer : OutputKind::Rgb;
    } else {
        colorKind = hasDimmer ? ColorKind::Dimmer : ColorKind::None;
        outputKind = hasDimmer ? OutputKind::Dimmer : OutputKind::None;
    }
}

float CMatrix::GetViewWidth(const CellGeometry &cells) const {
    // Four cells of size 2 with gaps of 1 make 3 x 1 + 4 x 2 = 11.
    return float(width - 1) * cells.spacing.x() + float(width) * cells.size.x();
}

float CMatrix::GetViewHeight(const CellGeometry &cells) const {
    return float(height - 1) * cells.spacing.y() + float(height) * cells.size.y();
}

void CMatrix::CenterInView(const CellGeometry &cells) {
    viewOffsetX = -GetViewWidth(cells) / 2;
    viewOffsetY = GetViewHeight(cells) / 2;
}

std::shared_ptr<CProfile> CreateRgbProfile() {
    auto profile = std::make_shared<CProfile>();
    profile->fixtPath = QStringLiteral("RGB.op1");
    for (const auto &[type, name] :
         {std::pair{ChannelType::Red, "R"}, {ChannelType::Green, "G"}, {ChannelType::Blue, "B"}}) {
        auto channel = std::make_unique<CProfileChannel>();
        channel->type = type;
        channel->name = name;
        // The count before the append, so the indices become 0, 1 and 2.
        channel->index = profile->GetChannelCount();
        profile->Mode()->Append(std::move(channel));
    }
    profile->UpdateDerived();
    return profile;
}
