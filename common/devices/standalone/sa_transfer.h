#pragma once

#include <functional>

#include "common/devices/standalone/sa_commands.h"

class QIODevice;

// Whole shows on their way into stand-alone interfaces. All of these take seconds to minutes: call them in work given
// to CDeviceManager::Ask, and pass what they tell through CDeviceManager::Relay.

struct SaMemoryJob {
    SaShow show;
    /// For each scene of the show all its steps. Left empty to write the options and tables alone: the scenes that the
    /// interface has then stay.
    std::vector<std::vector<SaStep>> steps;
};

enum class SaResult {
    Done,
    NotOpened,  ///< the interface or its card doesn't let itself be written: nothing has changed
    Failed,     ///< broken off: what it holds now is incomplete
};

/// Tells the scene and step that are being written, both counted from 0.
SaResult WriteSaMemory(CDeviceLink &link, const SaModel &model, const SaMemoryJob &job,
                       const std::function<void(int scene, int step)> &progress = {});
SaResult ResetSaMemory(CDeviceLink &link);
/// Sends a show image to the card in the interface. Tells the number of each packet, from 1 on.
SaResult WriteSdShow(CDeviceLink &link, const SaModel &model, QIODevice &image,
                     const std::function<void(int packet)> &progress = {});
