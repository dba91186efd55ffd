#pragma once

#include "tarvik/effects/effect.h"

/// Channels or presets of the fixtures that one slider moves between two limits.
class CPresetEffect : public CEffect {
public:
    struct ChannelEntry {
        int type = 0;
        int index = -1;  // which channel of that type, -1 for all
    };
    struct PresetEntry {
        int kind = 0;
        int effectType = -1;
        int index = -1;  // which channel of its type, -1 for any
    };

    CPresetEffect();

    int value = 0;  // percent of the way between the limits
    int percentMin = 0, percentMax = 100;
    int dmxMin = 0, dmxMax = 255;
    bool inPercent = true;  // which pair of limits holds
    bool hasCursor = true;
    std::vector<ChannelEntry> channels;
    std::vector<PresetEntry> presets;

    /// What the slider's present position sends to a channel, or to a channel through one of its presets.
    quint8 GetChannelLevel() const;
    quint8 GetPresetLevel(const CProfilePreset &preset) const;

    bool AppliesToChannel(const CProfileChannel &channel, int entry) const;
    bool AppliesToPreset(const CProfilePreset &preset, const CProfileChannel &channel, int entry) const;
    bool IsChannelFree(const CProfileChannel &channel) const;  // no preset entry drives it already
    static bool IsPresetCompatible(const CProfileChannel &channel, const CProfilePreset &preset);

    bool HasChannelEntry(const CProfileChannel &channel) const;
    bool HasPresetEntry(const CProfilePreset &preset, int channelIndex) const;
    bool HasPresetEntry(int kind, int effectType, int channelIndex) const;

    QString Name() const override;
    void ReadXml(CEffectsFile &file) override;
    void WriteXml(CEffectsFile &file) const override;
};
