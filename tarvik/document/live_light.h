#pragma once

#include "tarvik/model/forward.h"

/// Lays black-out, full white, the live colour and the dimmer of the desk over the light of all scenes that play.
/// `levels` are those that the scenes have left in the universe.
void ApplyLiveLight(const CShow &show, int universe, Levels &levels);
