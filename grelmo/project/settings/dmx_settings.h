#pragma once

#include <QtCore/QString>

#include "common/files/settings_records.h"

struct SacnOutSettings {
    static constexpr int kHighestPriority = 200;

    int period = 25;  // ms between frames
    int priority = 100;
    bool preview = false;
    bool multicast = true;  // else all universes go to the address
    QString unicastAddress = QStringLiteral("2.0.0.11");
};

struct SacnInSettings {
    bool enabled = false;
    bool multicast = true;
    int sacnUniverse = 0;  // that is taken, from 0
    int universe = 0;      // where it goes in the program
};

/// The part of the mapper's settings that its DMX thread follows.
struct DmxSettings {
    bool devices = true, artNet = true, sacn = false;  // the outputs
    bool saTriggers = false;                           // buttons and texts of the interfaces fire triggers
    ArtNetOutSettings artNetOut;
    ArtNetInSettings artNetIn;
    SacnOutSettings sacnOut;
    SacnInSettings sacnIn;
};
