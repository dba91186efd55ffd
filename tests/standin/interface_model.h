#pragma once

#include <QByteArray>
#include <array>

/// What one kind of interface is by nature. Its firmware version tells a desk what it can do.
struct InterfaceModel {
    const char *name;
    std::array<quint8, 4> version;
    int ports;
    quint8 bootType;  ///< how its boot code calls it
    bool hasCardSlot;
    int clockBase;  ///< the year that its clock counts from; 0 without a clock
    bool isWireless = false;
};

/// Clocks that count from here know no seconds, and only 16 years.
constexpr int kShortClockBase = 2010;

/// Interfaces on the network. The last four are built for USB, and stand in for what a desk offers with them.
constexpr InterfaceModel kInterfaceModels[] = {
    {"OLSA E PRO", {2, 5, 4, 0}, 2, 10, true, 2000},
    {"KELDA-E 2048", {2, 5, 4, 0}, 4, 10, true, 2000},
    {"KELDA-E 1024", {2, 5, 2, 3}, 2, 9, true, 2020},
    {"KELDA-E 512", {2, 5, 1, 0}, 1, 9, true, 2020},
    {"PROZOLT-E", {2, 5, 0, 9}, 2, 9, true, 2020},
    {"TAVRON-E 255", {13, 0, 1, 0}, 2, 13, true, 2000},
    {"MARVO-E 1024", {15, 0, 1, 1}, 2, 15, false, 0},
    {"VNSA WIFI", {1, 1, 3, 5}, 1, 0, false, kShortClockBase, true},
    {"OLSA 512", {2, 2, 1, 2}, 1, 0, true, kShortClockBase},
    {"OLSA 1024", {2, 4, 1, 3}, 2, 0, true, 2000},
    {"KELDA 1024", {2, 3, 1, 3}, 2, 0, true, 2000},
    {"VNSA TRIG", {2, 1, 1, 3}, 1, 0, false, kShortClockBase},
};

/// The first model when there is none of that name.
const InterfaceModel &FindInterfaceModel(const QByteArray &name);
