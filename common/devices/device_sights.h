#pragma once

#include <QString>
#include <array>
#include <map>

/// What searches know of an interface that they came across.
struct DeviceSight {
    bool isNew = false;  ///< nobody has tried it yet
    QString serialText;  ///< of who answered there; empty while it could not be asked
};

/// By kind, then by its place on the bus or its address. Whoever leaves is forgotten, and new when it is back.
using DeviceSights = std::array<std::map<QString, DeviceSight>, 4>;
