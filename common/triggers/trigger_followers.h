#pragma once

#include <QString>

/// The further channels that are to get the triggers of a channel's fader, as the user named them in its dialog.
struct TriggerFollowers {
    struct Choice {
        QString channels;                ///< "1-8+12", from 1
        bool followingValues = false;    ///< each gets the next note or controller
        bool followingChannels = false;  ///< each listens on the next channel
    };

    Choice midiIn, midiOut, dmxIn;
};
