#pragma once

#include <QColor>
#include <QHash>
#include <QString>
#include <vector>

#include "common/base/owned_list.h"
#include "common/profiles/channel_types.h"
#include "common/profiles/profile_preset.h"

/// Everything about a channel but its presets.
struct ProfileChannelFields {
    int type = ChannelType::Undefined;
    QString name;
    /// The position in the mode, which is also the offset from the fixture's start address.
    int index = 0;
    /// Counts the channels of one type within a mode; ProfileTables sets it.
    int typeIndex = 0;
    /// The coarse or the fine half of a 16-bit pair.
    bool msb = false;
    bool lsb = false;
    /// The channel acts on several beams; see UpdateMultiBeam.
    bool multiBeam = false;
    /// When false, the channel is never offered for each beam alone.
    bool common = true;
    /// The index of the other half, -1 for none.
    int pairIndex = -1;
    /// The colours at DMX 0 and 255, for white and colour dimmer channels.
    QColor colorMin = Qt::black;
    QColor colorMax = Qt::white;
    /// The beams that the channel drives, counted from 0; empty for all.
    std::vector<int> beams;
    /// The index of the channel that a rotation, index or speed acts on, -1 for none.
    int targetIndex = -1;
    int paramMin = 0;
    int paramMax = 0;

    // Set from the indexes by the profile, and never owned.
    CProfileChannel *pair = nullptr;
    CProfileChannel *target = nullptr;
};

/// One DMX channel of a fixture mode, with its presets. A copy has its own presets, but its links still point into the
/// old mode until the profile resolves them.
///
/// The beam count that some functions ask for is the number of beam positions of the profile, or 1 when it has none.
class CProfileChannel : public ProfileChannelFields {
public:
    OwnedList<CProfilePreset> presets;

    /// Sets everything but the presets back to the default.
    void Reset() { static_cast<ProfileChannelFields &>(*this) = {}; }
    /// Copies everything but the presets.
    void CopyFields(const CProfileChannel &other) { static_cast<ProfileChannelFields &>(*this) = other; }

    bool IsPosition() const { return IsPositionType(type); }
    bool IsDimmer() const { return type == ChannelType::Dimmer; }
    bool IsColorDimmer() const { return type == ChannelType::ColorDimmer; }
    bool IsColorComponent(const ProfilePolicy &policy) const { return IsColorComponentType(type, policy); }
    bool HasParameters() const { return ::HasParameters(type); }
    bool HasColorRange() const { return ::HasColorRange(type); }
    bool HasPresets() const { return ::HasPresets(type); }
    bool IsParameterPreset(const CProfilePreset &preset) const { return ::IsParameterPreset(type, preset.type); }
    /// Sets the parameter range, and the colours where the policy has some, that a new channel of this type gets.
    void SetDefaultParameters(const ProfilePolicy &policy);

    /// Finds out whether the channel acts on several beams, stores and returns it.
    bool UpdateMultiBeam(int beamCount);
    bool IsSingleBeamChannel(int beamCount) const { return beams.size() == 1 && beamCount > 1; }
    /// True when a level of this channel can move to a channel of another profile.
    bool IsSameChannel(const CProfileChannel &other, bool matchOrdinal, int beamCount) const;

    /// The preset whose DMX range holds the value, or null.
    CProfilePreset *FindPresetByValue(int value) const;
    CProfilePreset *FindDefaultPreset() const;
    /// The first preset of a type, or null.
    CProfilePreset *FindPresetOfType(int presetType) const;
    CProfilePreset *AddDimmerPreset(int start, int end, bool isDefault);
    /// Adds a preset where the first gap between the others holds at least eleven levels; null when there is none.
    CProfilePreset *AddPresetInFreeRange(int presetType);
    /// Gives every preset its position as index.
    void NumberPresets();
};

/// The channels of one mode, in DMX order.
using CProfileChannelList = OwnedList<CProfileChannel>;

/// Where each channel of a mode stands, for links whose channel may be gone by now. Modes of a pixel matrix have
/// thousands of channels, so nobody should search them for every link.
QHash<const CProfileChannel *, int> GetChannelPositions(const CProfileChannelList &mode);
