#pragma once

#include "tarvik/model/forward.h"

/// What names a DMX channel by its address follows the fixture that had the channel: masks, custom channels, triggers
/// of channels, and levels set by hand. What is there for a fixture that has gone makes room. Blocks may swap or
/// overlap.
void MoveChannelUsers(CShow &show, const std::vector<ChannelMove> &moves);
