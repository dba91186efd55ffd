#pragma once

#include <QColor>
#include <QString>
#include <QVector>
#include <array>
#include <bitset>

// What the user gives a look of his own: zones, pages, buttons and faders.

namespace sorvane {

constexpr int kZones = 5;
constexpr int kUniverses = 4, kChannels = 512;
constexpr int kChannelPages = 4, kChannelsPerPage = 5;
constexpr int kIconSets = 6, kIconsPerSet = 24;

/// A picture of the icon library.
struct IconRef {
    int set = 0, index = 0;

    bool operator==(const IconRef &other) const { return set == other.set && index == other.index; }
};

/// The first set begins with these three, before the pictures of its row.
constexpr IconRef kSceneIcon{0, 0}, kTriggerIcon{0, 1}, kZoneIcon{0, 2};
constexpr int kDefaultIcons = 3;
constexpr IconRef kFaderIcon{5, 0};

using ChannelSelection = std::array<std::bitset<kChannels>, kUniverses>;

/// A fader that drives a chosen set of DMX channels.
struct CustomChannel {
    quint8 minimum = 0, maximum = 255;
    bool on = false, used = false;
    IconRef icon = kFaderIcon;
    QString name;
    ChannelSelection channels;
};

/// The look of a zone, or of a page of custom channels, which has no picture.
struct ZoneCustom {
    IconRef icon = kZoneIcon;
    QString name, picture;
    bool custom = false;  ///< the look applies
};

/// How a scene shows the time that it has left.
struct SceneTiming {
    bool timed = false;
    bool countdown = false;  ///< in seconds, during the last minute
    bool autoStop = false;
    bool pie = false;  ///< instead of a draining tile
    int durationMs = 0;
};

/// Names a scene or a trigger of a peer.
struct ButtonKey {
    bool isTrigger = false;
    int zone = 0, id = 0;

    bool operator==(const ButtonKey &other) const {
        return isTrigger == other.isTrigger && zone == other.zone && id == other.id;
    }
};

inline uint qHash(const ButtonKey &key, uint seed = 0) {
    return ::qHash(qMakePair(key.id, key.zone), seed) ^ uint(key.isTrigger);
}

struct ButtonCustom {
    /// As a button looks that nobody has edited.
    static ButtonCustom Plain(const ButtonKey &key, const QString &name) {
        ButtonCustom look;
        look.key = key;
        look.icon = key.isTrigger ? kTriggerIcon : kSceneIcon;
        look.name = look.scene = name;
        return look;
    }
    bool IsPlain() const { return visible && !custom && !timing.timed; }

    ButtonKey key;
    QString scene;  ///< as the peer names it
    IconRef icon;
    QString name, picture;
    QColor color = Qt::white;
    bool visible = true;
    bool custom = false;  ///< without it only `visible` and `timing` apply
    SceneTiming timing;
};

/// All looks for the peer with this serial.
struct DeviceCustom {
    /// All buttons of a show, since their names are what it is known by. Those that it has no more have the id 0.
    using Show = QVector<ButtonCustom>;

    QString serial;
    std::array<ZoneCustom, kZones> zones;
    std::array<ZoneCustom, kChannelPages> channelPages;
    QVector<Show> shows;          ///< in which the user has given a look to a button
    QVector<ButtonCustom> loose;  ///< of an earlier version, which didn't know the names of their scenes
};

}  // namespace sorvane
