#pragma once

#include <QVector>

#include "common/profiles/profile_channel.h"

struct ProfilePolicy;

/// Channels that are only added together. A group goes by the type of one of its members.
struct ChannelGroupType {
    int type;
    const char *name;
    const char *icon;
    std::vector<int> members;
};
/// Null for a type that stands for itself.
const ChannelGroupType *FindChannelGroup(int type);
/// The members of a group, or the type itself.
std::vector<int> GetMemberTypes(int type);
bool IsRgbType(int type);

/// Changes the channels of a mode whose links are resolved. After each call all positions, links and 16-bit pairs are
/// right again. Removed channels live as long as the editor, so that no new one is mistaken for them meanwhile.
class CModeEditor {
public:
    /// A fixture lies within one universe.

    CModeEditor(CProfileChannelList &mode, const ProfilePolicy &policy) : mode(mode), policy(policy) {}

    /// A new channel, or a group of them, linked to the channels that it works with.
    void Add(int position, int type);
    /// The copy is no half of a pair, and keeps the targets that lie in this mode.
    void InsertCopy(int position, const CProfileChannel &original);
    /// Takes the chosen channels out of another mode and appends them, with the links between them.
    void Import(CProfileChannelList &source, const QVector<bool> &chosen);
    /// `position` counts the channels as they stand before the move.
    void Move(int index, int position);
    /// A coarse half takes its fine half along.
    void Remove(int index);
    /// For both halves of a pair.
    void SetType(int index, int type);
    void SetSixteenBit(int index, bool on);
    /// So many cells of red, green and blue take the place of those that are there.
    void SetRgbCells(int cells);

    /// Guesses from the types which channel drives which beam. Returns the number of beams that this takes.
    int AssignBeamsByType();

private:
    std::unique_ptr<CProfileChannel> NewChannel(int type) const;
    void LinkTargets(int index);
    void LinkSpeed(int index);

    CProfileChannelList &mode;
    const ProfilePolicy &policy;
    CProfileChannelList removed;
};

/// The type of the wheel or prism that channels, or presets, of a type turn; Undefined for all others.
int GetTargetOfChannelType(int channelType);
int GetTargetOfPresetType(int presetType);
/// The position of the first channel of a type that is no fine half, or -1.
int FindChannelOfType(const CProfileChannelList &mode, int type);
