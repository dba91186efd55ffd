/*
 * Derives a profile's channel groups and 16-bit fade table from its current mode; both are emptied
 * first, so without a mode none remain.
 */
#include "tarvik/model/fixture_profile_data.h"

#include "common/profiles/profile_policy.h"
#include "tarvik/model/fixture.h"

void CFixtureProfileData::Refresh() {
    UpdateDerived();
    BuildTables();
}

void CFixtureProfileData::BuildTables() {
    tables = {};
    fadeTable.clear();
    if (CProfileChannelList *mode = Mode()) {
        tables = ProfileTables::Build(*mode, GetBeamCount(), kDeskProfiles);
        BuildFadeTable(*mode);
    }
    CFixture::PatchChanged();
}

bool CFixtureProfileData::HasSeveralOfType(int type) const {
    const CProfileChannelList *mode = Mode();
    return mode && ::HasSeveralOfType(*mode, type);
}

void CFixtureProfileData::BuildFadeTable(const CProfileChannelList &mode) {
    std::vector<qint16> table;
    bool hasPairs = false;
    for (const auto &channel : mode) {
        // A coarse channel 0, its fine half 1 and a plain channel 2 give the table 1, kFine,
        // kSingle.
        const bool coarse = channel->msb && channel->pair;
        const qint16 alone = channel->lsb ? kFine : kSingle;
        table.push_back(coarse ? qint16(channel->pair->index) : alone);
        hasPairs |= coarse || channel->lsb;
    }
    if (hasPairs)
        fadeTable = std::move(table);
}
