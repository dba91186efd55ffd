#pragma once

#include <QString>
#include <array>

#include "common/base/connection.h"

// Groups of settings that desk and mapper both have, so that the same windows can edit them.

struct ArtNetOutSettings {
    int period = 25;            // ms between frames
    bool allUniverses = false;  // to everybody, in place of the universes of the detected nodes
    bool syncPacket = false;    // ends every frame
    bool noRefresh = false;     // the nodes stay as they were saved
};

struct ArtNetInSettings {
    static constexpr int kPorts = 16;

    bool enabled = false;
    QString shortName, longName;                                                                 // that others see
    int subNet = 0;                                                                              // 0 to 15
    int portCount = 1;                                                                           // 1 to 16
    std::array<int, kPorts> portUniverse{0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15};  // -1 for none
};

/// Names with a switch each, such as the MIDI ports that are to be opened.
struct NamedSwitch {
    QString name;
    bool on = false;
};

/// What belongs to one interface and is given back to it when it is found again.
struct DeviceConfig {
    struct Port {
        int mode = 0;  // 0 not chosen, 1 input, 2 output
        int universe = 0;
        int channels = 0;
        int altUniverse = 0;
    };
    int deviceId = 0;
    bool merge = false;         // the input is merged into the output
    std::array<Port, 4> ports;  // the desk uses two
};

/// Where a link's address of this computer comes from: its card may have another one tomorrow.
struct LinkCard {
    QString address;  ///< the link's last one; when the settings hold another, the user has chosen it since
    QString chosen;   ///< by the user
    QString card;     ///< the name of the network interface that had it
};

class LinkCards {
public:
    LinkCard &operator[](Connection connection) { return cards[size_t(connection)]; }
    auto begin() { return cards.begin(); }
    auto end() { return cards.end(); }
    auto begin() const { return cards.begin(); }
    auto end() const { return cards.end(); }

private:
    std::array<LinkCard, size_t(Connection::Count)> cards;
};
