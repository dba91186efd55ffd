#pragma once

#include <QString>
#include <array>
#include <map>

/// What a search has done about an interface that it came across.
enum class DeviceSight {
    Unseen,
    New,      ///< nothing yet
    Held,     ///< tried, but another program had it
    Settled,  ///< looked at: it is taken, or left alone
};

/// By kind, then by its place on the bus or its address. Whoever leaves is forgotten, and new when it is back.
using DeviceSights = std::array<std::map<QString, DeviceSight>, 4>;
