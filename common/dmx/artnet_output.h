#pragma once

#include <functional>

#include "common/dmx/dmx_engine.h"

class CArtNetManager;

/// Sends the frames of a DMX engine to Art-Net: to the ports of the known nodes, or by universe to all.
/// The manager must outlive the sender, which `DmxEngine::SetArtNet` takes.
DmxEngine::ArtNetSender MakeArtNetSender(CArtNetManager &manager, std::function<bool(int universe)> isUsed);
