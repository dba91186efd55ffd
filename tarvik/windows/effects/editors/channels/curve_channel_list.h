#pragma once

#include "common/widgets/editors/curve_channels.h"
#include "tarvik/model/forward.h"

class CCurveEffect;

/// The channels of a curve effect that one profile has, under the names that it gives them.
class CCurveChannelList : public ICurveChannels {
public:
    explicit CCurveChannelList(CCurveEffect &effect) : effect(effect) {}

    /// After the effect got other channels too. Null lists none.
    void SetProfile(const CFixtureProfileData *profile);

    QVector<Range> Ranges() const override { return ranges; }
    CurveEntry &Entry(int channel) override;
    QString Name(int channel) const override { return names.value(channel); }
    bool &GroupTicked(int group) override;
    bool &GroupFolded(int group) override;

private:
    CCurveEffect &effect;
    QVector<Range> ranges;
    QStringList names;  // for each channel of the effect
};
