#pragma once

#include "common/profiles/profile.h"
#include "common/profiles/profile_tables.h"
#include "tarvik/model/forward.h"

/// A profile as the show uses it: with its channels grouped by what they do. All fixtures of one profile and mode share
/// it; the show owns it. Copies must be refreshed before their tables are used.
class CFixtureProfileData : public CProfile {
public:
    CFixtureProfileData() = default;
    explicit CFixtureProfileData(const CProfile &profile) : CProfile(profile) {}
    CFixtureProfileData(const CFixtureProfileData &other) : CProfile(other) {}
    CFixtureProfileData &operator=(const CFixtureProfileData &) = delete;

    /// Brings everything derived up to date, after the profile was read or edited.
    void Refresh();
    /// The channel tables alone.
    void BuildTables();

    const std::vector<ColorHead> &ColorHeads(Heads heads) const {
        return heads == Heads::Shared ? tables.sharedHeads : tables.heads;
    }
    const std::vector<PanTiltPair> &Pairs(Heads heads) const {
        return heads == Heads::Shared ? tables.sharedPairs : tables.pairs;
    }
    CProfileChannel *GetChannelOfType(int type, int n) const { return tables.GetChannelOfType(type, n); }
    bool HasSeveralOfType(int type) const;

    /// For each channel of the mode how its level fades: alone (kSingle), as the fine half of another (kFine), or as
    /// the coarse half, with the index of its fine half. Empty when the mode has no 16-bit pair.
    enum : qint16 { kSingle = -1, kFine = -2 };
    const std::vector<qint16> &FadeTable() const { return fadeTable; }

    ProfileTables tables;

private:
    void BuildFadeTable(const CProfileChannelList &mode);

    std::vector<qint16> fadeTable;
};
