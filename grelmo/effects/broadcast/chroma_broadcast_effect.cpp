#include "grelmo/effects/broadcast/chroma_broadcast_effect.h"

#include <QtCore/QCoreApplication>
#include <cstring>
#include <mutex>

#include "grelmo/effects/pixels.h"
#include "grelmo/project/access.h"
#include "grelmo/project/mapper.h"

namespace {

enum Event { kColorsEvent = 1, kStatusEvent = 2 };
/// Stands in the place of the pointer.
enum Status : quintptr { kLive = 1, kNotLive = 2 };

using Colors = std::array<QRgb, 5>;

std::mutex colorsMutex;
Colors broadcastColors{};

void StoreColors(const void *data) {
    Colors colors;
    std::memcpy(colors.data(), data, sizeof colors);
    for (QRgb &color : colors) {
        color = qRgb(qBlue(color), qGreen(color), qRed(color));  // red comes in the lowest byte
    }
    const std::lock_guard lock(colorsMutex);
    broadcastColors = colors;
}

Colors LastColors() {
    const std::lock_guard lock(colorsMutex);
    return broadcastColors;
}

}  // namespace

int ChromaBroadcastCallback(int event, void *data) {
    if (event == kColorsEvent && data) {
        StoreColors(data);
    } else if (event == kStatusEvent && quintptr(data) == kLive) {
        qDebug("Chroma Broadcast is Live");
    } else if (event == kStatusEvent && quintptr(data) == kNotLive) {
        qDebug("Chroma Broadcast is Not Live");
    }
    return 0;
}

EffectIcon CChromaBroadcastEffect::Icon() const {
    return EffectIcon(QImage(QStringLiteral(":/Grelmo/Images/Common/ChromaBroadcast.png")));
}

void CChromaBroadcastEffect::InitName() {
    name = QCoreApplication::translate("CChromaBroadcastEffect", "Chroma Broadcast");
}

void CChromaBroadcastEffect::Init(const EffectArea &area) {
    C2DEffect::Init(area);
    GetMapper().NeedBroadcast();
}

void CChromaBroadcastEffect::Play(int /*elapsedMs*/) {
    const Colors colors = LastColors();
    const Pixels pixels(image);
    for (qsizetype i = 0; i < pixels.Count(); ++i) {
        pixels.data[i] = colors[size_t(i) % colors.size()];
    }
}
