#pragma once

#include "tarvik/windows/desk_window.h"

class CFixtureProfileData;
class CProfileChannel;

/// Channels of the selected fixtures that the effect which is being edited drives.
struct EffectChannels {
    enum Kind { Colors, Positions, Dimmers, ColorDimmers, OtherChannel, OfType };

    /// For CColorEffect::channel.
    static EffectChannels OfColorTarget(int target);

    bool Covers(const CFixtureProfileData &profile, const CProfileChannel &channel) const;
    bool operator==(const EffectChannels &other) const { return kind == other.kind && number == other.number; }

    Kind kind = Colors;
    int number = 0;  ///< OtherChannel: the place in ProfileTables::others. OfType: a ChannelType
};

/// A window in which levels are set by hand, as the editors speak to it: the presets and the channel faders. Tell all
/// of CDeskWindows::LevelsWindows. They follow levels and edit marks by themselves, through ViewsOutdated.
class CLevelsWindow : public CDeskWindow {
public:
    virtual bool IsShown() const = 0;
    /// Off while an editor plays what it edits.
    virtual void SetEditable(bool on) = 0;
    /// The controls of these channels show "Fx" and can't be used, beside those that do so already.
    virtual void ShowEffectChannels(const EffectChannels &channels) = 0;
    /// All controls are free again. DeskEditing::RefreshPresetControls and the end of the edit mode do this too.
    virtual void ClearEffectChannels() = 0;
};
