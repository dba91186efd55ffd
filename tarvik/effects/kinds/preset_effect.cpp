/*
 * Decides which channels and presets of a fixture the effect drives, and at what level. The
 * entries in channels address whole channels, those in presets address value ranges within them,
 * and two tables of types settle which of the two gets a channel that both could claim. One
 * percentage, value, is turned into a level by GetChannelLevel or GetPresetLevel, between either
 * percent or DMX limits. An index of -1 in an entry stands for any channel of the type.
 */
#include "tarvik/effects/kinds/preset_effect.h"

#include <algorithm>

#include "common/profiles/preset_types.h"
#include "common/profiles/profile_channel.h"
#include "common/profiles/profile_policy.h"
#include "tarvik/document/effects_file.h"

namespace {

// In the first table below, type is a preset kind and others are channel types; in the second it
// is the other way round. The two don't mirror each other: GoboShake can sit on a GoboWheel
// channel, yet GoboWheel has no row in the second table.
struct KindRow {
    int type;
    std::vector<int> others;
};

/// The channel types that can have a preset of a kind. A kind that isn't here lives on any channel.
const KindRow kChannelTypesOfPresets[] = {
    {PresetType::ColorWheelRotation, {ChannelType::ColorWheel, ChannelType::ColorWheelRotation}},
    {PresetType::Dimmer, {ChannelType::Dimmer}},
    {PresetType::DimmerPulse, {ChannelType::Dimmer}},
    {PresetType::GoboRotation, {ChannelType::GoboWheel, ChannelType::GoboRotation, ChannelType::GoboWheelRotation}},
    {PresetType::GoboIndex, {ChannelType::GoboWheel, ChannelType::GoboRotation, ChannelType::GoboIndex}},
    {PresetType::GoboShake, {ChannelType::GoboWheel, ChannelType::GoboRotation, ChannelType::GoboShake}},
    {PresetType::GoboWheelRotation, {ChannelType::GoboWheel, ChannelType::GoboWheelRotation}},
    {PresetType::Iris, {ChannelType::Iris}},
    {PresetType::IrisPulse, {ChannelType::Iris}},
    {PresetType::Zoom, {ChannelType::Zoom}},
    {PresetType::ZoomPulse, {ChannelType::Zoom}},
    {PresetType::ShutterOpen, {ChannelType::Shutter}},
    {PresetType::ShutterClosed, {ChannelType::Shutter}},
    {PresetType::Strobe, {ChannelType::Shutter}},
    {PresetType::Flash, {ChannelType::Shutter}},
    {PresetType::BlackoutMoving, {ChannelType::Shutter}},
    {PresetType::Focus, {ChannelType::Focus}},
    {PresetType::Frost, {ChannelType::Frost}},
    {PresetType::FrostPulse, {ChannelType::Frost}},
    {PresetType::Speed, {ChannelType::Speed}},
    {PresetType::SpeedTracking, {ChannelType::Speed}},
    {PresetType::Prism, {ChannelType::Prism}},
    {PresetType::PrismRotation, {ChannelType::Prism, ChannelType::PrismRotation}},
    {PresetType::PrismIndex, {ChannelType::Prism, ChannelType::PrismIndex}},
    {PresetType::Smoke, {ChannelType::Smoke}},
};

/// The kinds of presets that drive a whole channel of a type.
const KindRow kPresetsOfChannelTypes[] = {
    {ChannelType::ColorWheelRotation, {PresetType::ColorWheelRotation}},
    {ChannelType::Dimmer, {PresetType::Dimmer, PresetType::DimmerPulse}},
    {ChannelType::GoboRotation,
     {PresetType::GoboRotation, PresetType::GoboWheelRotation, PresetType::GoboIndex, PresetType::GoboShake}},
    {ChannelType::GoboIndex,
     {PresetType::GoboRotation, PresetType::GoboWheelRotation, PresetType::GoboIndex, PresetType::GoboShake}},
    {ChannelType::GoboShake,
     {PresetType::GoboRotation, PresetType::GoboWheelRotation, PresetType::GoboIndex, PresetType::GoboShake}},
    {ChannelType::GoboWheelRotation,
     {PresetType::GoboRotation, PresetType::GoboWheelRotation, PresetType::GoboIndex, PresetType::GoboShake}},
    {ChannelType::Iris, {PresetType::Iris, PresetType::IrisPulse}},
    {ChannelType::Zoom, {PresetType::Zoom, PresetType::ZoomPulse}},
    {ChannelType::Shutter,
     {PresetType::ShutterOpen, PresetType::ShutterClosed, PresetType::Strobe, PresetType::Flash,
      PresetType::BlackoutMoving}},
    {ChannelType::Focus, {PresetType::Focus}},
    {ChannelType::Frost, {PresetType::FrostPulse}},
    {ChannelType::Speed, {PresetType::Speed, PresetType::SpeedTracking}},
    {ChannelType::Prism, {PresetType::Prism, PresetType::PrismRotation, PresetType::PrismIndex}},
    {ChannelType::PrismRotation, {PresetType::Prism, PresetType::PrismRotation, PresetType::PrismIndex}},
    {ChannelType::PrismIndex, {PresetType::Prism, PresetType::PrismRotation, PresetType::PrismIndex}},
    {ChannelType::Smoke, {PresetType::Smoke}},
};

// Null means that the type has no row, which both callers take as no restriction. Otherwise the
// result points into the static table, so it stays valid.
template <size_t size>
const std::vector<int> *FindRow(const KindRow (&rows)[size], int type) {
    const auto found =
        std::find_if(std::begin(rows), std::end(rows), [type](const KindRow &row) { return row.type == type; });
    return found == std::end(rows) ? nullptr : &found->others;
}

bool Contains(const std::vector<int> &list, int value) {
    return std::find(list.begin(), list.end(), value) != list.end();
}

// Multiplies before it divides, in 64 bits, and drops the fraction: 50 percent of 0 to 255 is 127.
// The limits may be reversed: from 255 to 0, 50 percent is 128.
qint64 Between(int minimum, int maximum, qint64 percent) {
    return minimum + (qint64(maximum) - minimum) * percent / 100;
}

}  // namespace

CPresetEffect::CPresetEffect() : CEffect(EffectType::Preset) {}

// In percent mode the value is first placed between the percent limits and the result scaled to
// 255: 25 between 20 and 80 is 35, which gives 89. In DMX mode it goes straight between the DMX
// limits. The cast to quint8 doesn't clamp, so the percent limits have to lie within 0 to 100 and
// the DMX limits within 0 to 255.
quint8 CPresetEffect::GetChannelLevel() const {
    return quint8(inPercent ? Between(percentMin, percentMax, value) * 255 / 100 : Between(dmxMin, dmxMax, value));
}

// In percent mode the percentage is taken within the preset's own range: 50 percent of a preset
// from 128 to 255 gives 191. In DMX mode the limits are absolute levels and the preset's range
// clips the result: 127 becomes 128 for the same preset.
quint8 CPresetEffect::GetPresetLevel(const CProfilePreset &preset) const {
    if (inPercent) {
        return quint8(Between(preset.dmxStart, preset.dmxEnd, Between(percentMin, percentMax, value)));
    }
    return quint8(std::min<qint64>(preset.dmxEnd, std::max<qint64>(preset.dmxStart, Between(dmxMin, dmxMax, value))));
}

// The entry has to be a valid index of channels; it isn't checked. Even a channel that matches is
// refused when IsChannelFree leaves it to the preset entries.
bool CPresetEffect::AppliesToChannel(const CProfileChannel &channel, int entry) const {
    const ChannelEntry &wanted = channels[size_t(entry)];
    return channel.type == wanted.type && (wanted.index == -1 || wanted.index == channel.typeIndex) &&
           IsChannelFree(channel);
}

// An effect type of -1 in the profile's preset matches whatever the entry asks for. The last test
// keeps presets off channels whose type can't carry their kind, such as a Strobe on a Dimmer
// channel. As above, entry has to be a valid index, here of presets.
bool CPresetEffect::AppliesToPreset(const CProfilePreset &preset, const CProfileChannel &channel, int entry) const {
    const PresetEntry &wanted = presets[size_t(entry)];
    return preset.type == wanted.kind && (preset.effectType == -1 || preset.effectType == wanted.effectType) &&
           (wanted.index == -1 || wanted.index == channel.typeIndex) && IsPresetCompatible(channel, preset);
}

// A channel is left to its presets if it has some and the effect has an entry of a kind listed for
// its type. With a Shutter channel entry and a Strobe preset entry, a Shutter channel with presets
// is thus not driven as a whole, while one without presets is.
bool CPresetEffect::IsChannelFree(const CProfileChannel &channel) const {
    const std::vector<int> *kinds = FindRow(kPresetsOfChannelTypes, channel.type);
    return channel.presets.IsEmpty() || !kinds ||
           std::none_of(presets.begin(), presets.end(),
                        [kinds](const PresetEntry &entry) { return Contains(*kinds, entry.kind); });
}

bool CPresetEffect::IsPresetCompatible(const CProfileChannel &channel, const CProfilePreset &preset) {
    const std::vector<int> *types = FindRow(kChannelTypesOfPresets, preset.type);
    return !types || Contains(*types, channel.type);
}

// Asks for type and index alone; unlike AppliesToChannel it doesn't consider whether a preset
// entry claims the channel.
bool CPresetEffect::HasChannelEntry(const CProfileChannel &channel) const {
    return std::any_of(channels.begin(), channels.end(), [&channel](const ChannelEntry &entry) {
        return entry.type == channel.type && (entry.index == -1 || entry.index == channel.typeIndex);
    });
}

bool CPresetEffect::HasPresetEntry(const CProfilePreset &preset, int channelIndex) const {
    return HasPresetEntry(preset.type, preset.effectType, channelIndex);
}

// The effect type has to be equal here. A preset with -1, which AppliesToPreset accepts whatever
// effect type the entry has, is found only through an entry that has -1 as well.
bool CPresetEffect::HasPresetEntry(int kind, int effectType, int channelIndex) const {
    return std::any_of(presets.begin(), presets.end(), [=](const PresetEntry &entry) {
        return entry.kind == kind && entry.effectType == effectType &&
               (entry.index == -1 || entry.index == channelIndex);
    });
}

// The first channel entry names the effect; presets count only when there are no channel entries.
QString CPresetEffect::Name() const {
    if (!channels.empty()) {
        return GetChannelTypeName(channels.front().type, kDeskProfiles);
    }
    return presets.empty() ? QStringLiteral("Preset") : GetPresetTypeName(presets.front().kind);
}

void CPresetEffect::ReadXml(CEffectsFile &file) {
    CEffect::ReadXml(file);
    file.ReadInt("VNEPrValue", value);
    file.ReadInt("VNEPercentMin", percentMin);
    file.ReadInt("VNEPercentMax", percentMax);
    file.ReadInt("VNEDmxMin", dmxMin);
    file.ReadInt("VNEDmxMax", dmxMax);
    file.ReadBool("VNEPercent", inPercent);
    file.ReadBool("VNECursor", hasCursor);
    // Without a cursor the value from the file gives way to 50, the middle between the limits, so
    // hasCursor has to be read before this.
    if (!hasCursor) {
        value = 50;
    }
    if (file.SelectElement("VNEChannels")) {
        for (int i = 0; file.SelectElement("VNEChannel", i); ++i) {
            ChannelEntry entry;
            file.ReadInt("VNEIndex", entry.index);
            // An entry without a type is dropped, but its element is still left below, so that the
            // next index is looked up in the right parent.
            if (file.ReadInt("VNEType1", entry.type)) {
                channels.push_back(entry);
            }
            file.SelectElement("..");
        }
        file.SelectElement("..");
    }
    if (file.SelectElement("VNEPresets")) {
        for (int i = 0; file.SelectElement("VNEPreset", i); ++i) {
            PresetEntry entry;
            file.ReadInt("VNEIndex", entry.index);
            // Both types must be present. The index may be missing and then keeps the default of
            // PresetEntry.
            if (file.ReadInt("VNEType1", entry.kind) && file.ReadInt("VNEType2", entry.effectType)) {
                presets.push_back(entry);
            }
            file.SelectElement("..");
        }
        file.SelectElement("..");
    }
}

void CPresetEffect::WriteXml(CEffectsFile &file) const {
    CEffect::WriteXml(file);
    file.WriteInt("VNEPrValue", value);
    file.WriteInt("VNEPercentMin", percentMin);
    file.WriteInt("VNEPercentMax", percentMax);
    file.WriteInt("VNEDmxMin", dmxMin);
    file.WriteInt("VNEDmxMax", dmxMax);
    file.WriteBool("VNEPercent", inPercent);
    file.WriteBool("VNECursor", hasCursor);
    // Both containers are written even when they are empty; ReadXml then finds no entries in them.
    file.AddEffectElement("VNEChannels", int(channels.size()));
    for (const ChannelEntry &entry : channels) {
        file.AddEffectParam("VNEChannel");
        file.WriteInt("VNEType1", entry.type);
        file.WriteInt("VNEIndex", entry.index);
    }
    // On reading, this element is looked for beside VNEChannels, not inside it.
    file.AddEffectElement("VNEPresets", int(presets.size()));
    for (const PresetEntry &entry : presets) {
        file.AddEffectParam("VNEPreset");
        file.WriteInt("VNEType1", entry.kind);
        file.WriteInt("VNEType2", entry.effectType);
        file.WriteInt("VNEIndex", entry.index);
    }
    file.SelectEffect();
}
