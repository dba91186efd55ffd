#pragma once

#include <QVector>

class CFixtureProfileData;
class CProfileChannel;
class CProfilePreset;

/// The channels that one control sets: a single one, or those of one type that several cells or profiles have.
struct ChannelGroup {
    const CFixtureProfileData *profile = nullptr;  ///< null for channels of several
    QVector<const CProfileChannel *> channels;
    QVector<const CProfilePreset *> presets;  ///< of merged channels: those that at least two of them have
    bool isMerged = false;
    bool matchesOrdinal = false;  ///< see CProfileChannel::IsSameChannel
    bool has16Bit = false;
};

QVector<const CProfilePreset *> GetPresets(const CProfileChannel &channel);

/// The controls that the channels outside colour and pan/tilt heads get. Of several profiles, only the types that all
/// have get one.
QVector<ChannelGroup> GetChannelGroups(const QVector<CFixtureProfileData *> &profiles);
