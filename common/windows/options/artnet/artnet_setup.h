#pragma once

#include <functional>

#include "common/files/settings_records.h"

class CArtNetManager;

/// What a program gives to its Art-Net page. The settings are edited in place.
struct ArtNetSetup {
    QString &address;  ///< of the computer's network interface
    ArtNetOutSettings &output;
    ArtNetInSettings &input;
    int universeCount;

    std::function<CArtNetManager *()> manager;  ///< null until Art-Net was first started
    std::function<void()> addressChosen;        ///< the next start has to use it
    /// Opens Art-Net anew, which makes the manager, and looks for nodes. May ask the user for another address.
    std::function<void()> reconnect;
    std::function<void()> inputSwitched;
    std::function<void()> nodesChanged;  ///< they are saved with the show

    bool portsInOneLine = false;     ///< the list of ports names their universes, in place of two fields below it
    bool addsLikeShownNode = false;  ///< a new virtual node starts with the values of the node that is shown
};
