/*
 * Decides which channels of a fixture an effect occupies: OfColorTarget turns the target of a
 * colour effect into a kind, and Covers tests a single profile channel against it.
 */
#include "tarvik/windows/levels_window.h"

#include "common/profiles/profile_policy.h"
#include "tarvik/effects/kinds/color_effect.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/model/fixtures/head_levels.h"

EffectChannels EffectChannels::OfColorTarget(int target) {
    switch (target) {
        case CColorEffect::ColorHeads:
            return {Colors};
        case CColorEffect::Dimmers:
            return {Dimmers};
        case CColorEffect::ColorDimmers:
            return {ColorDimmers};
        default:
            // A target that is none of the named ones is itself the place in the profile's other
            // channels.
            return {OtherChannel, target};
    }
}

bool EffectChannels::Covers(const CFixtureProfileData &profile, const CProfileChannel &channel) const {
    const std::vector<ChannelSlot> &others = profile.tables.others;
    switch (kind) {
        case Colors:
            return channel.IsColorComponent(kDeskProfiles);
        case Positions:
            return channel.IsPosition();
        case Dimmers:
            return IsCellDimmer(profile.tables, channel);
        case ColorDimmers:
            return channel.IsColorDimmer() && !channel.multiBeam;
        case OtherChannel:
            // The cast rejects negative numbers along with those too large. Channels are compared
            // by address, so the channel must belong to this very profile object.
            return size_t(number) < others.size() && others[size_t(number)].channel == &channel;
        case OfType:
            return channel.type == number;
    }
    return false;
}
