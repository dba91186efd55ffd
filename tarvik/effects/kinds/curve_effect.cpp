/*
 * Keeps a list of fixture channels, with a curve for each, and stores it in the effects file. The
 * list can come from a fixture profile, through BuildFromProfile and AddChannel, or from the file
 * through ReadXml. AddChannel tells entries apart by their channel type and their number among the
 * channels of that type, not by a pointer into the profile.
 */
#include "tarvik/effects/kinds/curve_effect.h"

#include <algorithm>

#include "tarvik/document/effects_file.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"

CCurveEffect::CCurveEffect() : CEffect(EffectType::Curve) {}

// Precision 4 falls into the default case of GetPointCount, so a new effect has kCurveSamples
// points.
CCurveEffect::CCurveEffect(int length) : CCurveEffect() {
    this->length = length;
    precision = 4;
}

// Leaves out regenerateAll, collectsProfile and collectedProfile, which start in the copy at true,
// false and null. A field added to the class has to be listed here too, or copies get its default.
CCurveEffect::CCurveEffect(const CCurveEffect &other)
    : CEffect(other),
      precision(other.precision),
      intensity(other.intensity),
      onMatrix(other.onMatrix),
      channels(other.channels),
      selectedChannels(other.selectedChannels),
      groupSwitches(other.groupSwitches),
      groupStates(other.groupStates) {}

QString CCurveEffect::Name() const {
    return QStringLiteral("Curve");
}

int CCurveEffect::GetPointCount() const {
    switch (precision) {
        case 1:
            return 25;
        case 2:
            return 50;
        case 3:
            return 100;
        default:
            return kCurveSamples;
    }
}

bool CCurveEffect::HasActiveChannel() const {
    return std::any_of(channels.begin(), channels.end(), [](const Channel &channel) { return channel.active; });
}

void CCurveEffect::AddChannel(const CProfileChannel &channel, int &occurrence) {
    // The count goes up even if the channel turns out to be known. With entry 0 of a type present,
    // the first call adds nothing, and the second still gets number 1.
    const quint8 number = quint8(occurrence++);
    if (std::any_of(channels.begin(), channels.end(), [&channel, number](const Channel &known) {
            return known.channelType == channel.type && known.channelNumber == number;
        })) {
        return;
    }
    Channel added;
    added.channelType = channel.type;
    added.channelNumber = number;
    added.fine = channel.msb;
    channels.push_back(std::move(added));
}

void CCurveEffect::RemoveChannel(int index) {
    if (index >= 0 && size_t(index) < channels.size()) {
        channels.erase(channels.begin() + index);
    }
}

void CCurveEffect::ClearChannels() {
    channels.clear();
    selectedChannels = {0};
}

void CCurveEffect::BuildFromProfile(const CFixtureProfileData *profile) {
    if (!profile) {
        return;
    }
    ClearChannels();
    std::array<int, ChannelType::Count> occurrences{};
    // Accepts null, so the loops below can pass the channels of a head unchecked. The range test
    // keeps the type a valid index into occurrences.
    const auto add = [this, &occurrences](const CProfileChannel *channel) {
        if (channel && channel->type >= 0 && channel->type < ChannelType::Count) {
            AddChannel(*channel, occurrences[size_t(channel->type)]);
        }
    };
    for (const Heads heads : {Heads::Shared, Heads::Cell}) {
        const std::vector<ColorHead> &all = profile->ColorHeads(heads);
        // Goes by component and not by head: two heads give both first components, then both
        // second and both third ones, then the whites. This order decides the numbers that
        // AddChannel hands out within a type.
        for (size_t component = 0; component < 3; ++component) {
            for (const ColorHead &head : all) {
                add(head.color[component].channel);
            }
        }
        for (const ColorHead &head : all) {
            add(head.white.channel);
        }
    }
    for (const Heads heads : {Heads::Shared, Heads::Cell}) {
        for (const PanTiltPair &pair : profile->Pairs(heads)) {
            for (const PanTiltChannel &pan : pair.pans) {
                add(pan.channel);
            }
        }
        for (const PanTiltPair &pair : profile->Pairs(heads)) {
            for (const PanTiltChannel &tilt : pair.tilts) {
                add(tilt.channel);
            }
        }
    }
    for (const ChannelSlot &slot : profile->tables.others) {
        if (!slot.channel->lsb) {
            add(slot.channel);
        }
    }
}

void CCurveEffect::ReadXml(CEffectsFile &file) {
    CEffect::ReadXml(file);
    file.ReadInt("VNEPrecision", precision);
    file.ReadInt("VNEIntensity", intensity);
    file.ReadBool("VNEMatrix", onMatrix);
    if (!file.SelectElement("VNEParams")) {
        return;
    }
    for (int i = 0; file.SelectElement("VNECurveParam", i); ++i) {
        // What the first entry leaves out of its channel is 0.
        CurveEntry before;
        before.ratio = 0;
        if (!channels.empty()) {
            // Copies the CurveEntry part alone; the outputs of the entry before stay behind.
            before = channels.back();
        }
        Channel read;
        read.Read(file, &before);
        channels.push_back(std::move(read));
        file.SelectElement("..");
    }
    file.SelectElement("..");
}

void CCurveEffect::WriteXml(CEffectsFile &file) const {
    CEffect::WriteXml(file);
    file.WriteInt("VNEPrecision", precision);
    file.WriteInt("VNEIntensity", intensity);
    file.WriteBool("VNEMatrix", onMatrix);
    file.AddEffectElement("VNEParams", int(channels.size()));
    for (const Channel &channel : channels) {
        file.AddEffectParam("VNECurveParam");
        channel.Write(file, true);
    }
    file.SelectEffect();
}
