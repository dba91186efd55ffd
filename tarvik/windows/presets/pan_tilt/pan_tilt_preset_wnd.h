#pragma once

#include "common/profiles/profile_tables.h"
#include "tarvik/windows/presets/preset_fader.h"

class CScrollPresetList;

/// The fader of one pan or tilt channel. Where only a range of the channel moves the head, its presets stand beside it;
/// the one that holds the level is chosen, and the fader runs over that one alone.
class CPanTiltPresetWnd : public CPresetFader {
    Q_OBJECT

public:
    /// `axisName` is the caption of a channel without presets.
    CPanTiltPresetWnd(const PanTiltChannel &channel, const QString &axisName, bool has16Bit, const TriggerPlace &place,
                      QWidget *parent);

    /// A DMX level; without a signal.
    void SetValue(int level);
    /// The same for a position from 0 to 255.
    void SetPosition(quint8 position);
    /// From 0 to 255; 0 for a level outside the range that moves the head.
    quint8 Position() const;
    /// False for a level outside that range, such as one that lets the head spin.
    bool IsPositioning() const;

private:
    void OnPresetChanged(int index);
    void Choose(const CProfilePreset *preset, int level);

    const CProfileChannel &channel;
    const CProfilePreset *range;  // null for the whole channel
    const CProfilePreset *chosen = nullptr;
    CScrollPresetList *picker = nullptr;
};
