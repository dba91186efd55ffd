#pragma once

#include <QByteArray>
#include <array>

/// What one kind of interface is by nature. Its firmware version tells a desk what it can do.
struct InterfaceModel {
    const char *name;
    std::array<quint8, 4> version;
    int ports;
    quint8 bootType;     ///< how its boot code calls it
    bool hasShowMemory;  ///< it plays shows by itself, and has a clock and a card
    int clockBase;       ///< the year that its clock counts from
    bool isWireless = false;
};

/// Interfaces on the network.
constexpr InterfaceModel kInterfaceModels[] = {
    {"OLSA E PRO", {2, 5, 4, 0}, 2, 10, true, 2000},     {"KELDA-E 2048", {2, 5, 4, 0}, 4, 10, true, 2000},
    {"KELDA-E 1024", {2, 5, 2, 3}, 2, 9, true, 2020},    {"KELDA-E 512", {2, 5, 1, 0}, 1, 9, true, 2020},
    {"PROZOLT-E", {2, 5, 0, 9}, 2, 9, true, 2020},       {"TAVRON-E 255", {13, 0, 1, 0}, 2, 13, true, 2000},
    {"MARVO-E 1024", {15, 0, 1, 1}, 2, 15, false, 2000}, {"VNSA WIFI", {1, 1, 3, 5}, 1, 0, false, 2000, true},
};

/// The first model when there is none of that name.
const InterfaceModel &FindInterfaceModel(const QByteArray &name);
