/*
 * Sets up a new fader from a table with one row for each type, in the order of the enum, and gives
 * its triggers the same range.
 */
#include "tarvik/model/custom_channel.h"

#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"

namespace {

struct ChannelKind {
    const char *picture;
    int maximum, value;
};

constexpr ChannelKind kKinds[] = {{"System/Presets/DMX.png", 255, 0},
                                  {"System/Presets/Undef.png", 100, 50},
                                  {"System/Presets/Speed/Speed.png", 100, 50},
                                  {"System/Presets/Dimmer/Dimmer.png", 100, 50}};

// An unknown number gets the row of Dmx, though the channel's own type keeps the number as it
// came.
const ChannelKind &KindOf(int type) {
    return kKinds[type >= CCustomChannel::Dmx && type <= CCustomChannel::Dimmer ? type : CCustomChannel::Dmx];
}

}  // namespace

CCustomChannel::CCustomChannel(int type)
    : type(type),
      picture(QString::fromLatin1(KindOf(type).picture)),
      color(GetDesk().state.newColors.channel),
      maximum(KindOf(type).maximum),
      value(KindOf(type).value) {
    triggers.Init(minimum, maximum);
}
