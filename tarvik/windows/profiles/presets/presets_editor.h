#pragma once

#include "common/profiles/profile_channel.h"

class CProfile;
struct PresetEntry;

/// Changes the presets of a copy of a channel, and keeps their DMX ranges in order. Of their links it keeps only the
/// indexes right.
class CPresetsEditor {
public:
    CPresetsEditor(const CProfile &profile, const CProfileChannel &original);

    const CProfile &Profile() const { return profile; }
    const CProfileChannel &Channel() const { return channel; }
    int Count() const { return channel.presets.Count(); }
    CProfilePreset &At(int index) const { return *channel.presets.At(index); }

    // A preset gets its range from its neighbours. False, and nothing changes, when they have no level to spare.
    bool Add(int position, const PresetEntry &entry);
    bool InsertCopy(int position, const CProfilePreset &original);
    /// `position` counts the others.
    bool Move(int index, int position);

    /// Name and range stay.
    void Restyle(int index, const PresetEntry &entry);
    void Remove(int index);
    void SetDefaultPreset(int index, bool on);

    // These push the neighbours as far as each keeps one level. New presets get the width that was made last.
    void SetStart(int index, int level);
    void SetEnd(int index, int level);
    void SetDefaultLevel(int index, int level);

private:
    bool Insert(int position, CProfilePreset preset);
    bool TakeRange(CProfilePreset &preset, CProfilePreset *below, CProfilePreset *above) const;
    void ChooseTarget(CProfilePreset &preset) const;

    const CProfile &profile;
    CProfileChannel channel;
    int lastWidth = -1;  // end minus start
};
