/*
 * Keeps, by serial number, the show each interface is taken to hold, and compares it with what the
 * interface reports. The comparison sees no more than the number of scenes and the channels of the
 * two outputs, so a match is likeness, not proof.
 */
#include "common/windows/standalone/writing/sa_own_shows.h"

#include <algorithm>

#include "common/devices/standalone/sa_codec.h"
#include "common/windows/standalone/sa_session.h"

namespace {

/// How many scenes and channels an interface tells of once it has got these settings.
std::pair<int, std::array<int, 2>> StoredSize(const CDeviceRecord &record, SaOptions options) {
    // The options go through the codec and back, because the interface reports what its format can
    // store, which need not equal what was asked for.
    const SaModel model(record);
    SaOptions stored;
    DecodeSaOptions(model, EncodeSaOptions(model, options), stored);
    return {stored.sceneCount, stored.channels};
}

}  // namespace

bool CSaOwnShows::Recognise(const DeviceRef &record, const SaOptions &inside) {
    const auto isInside = [&](const SaShow &show) {
        return StoredSize(*record, show.options) == std::pair(inside.sceneCount, inside.channels);
    };
    const auto own = shows.find(record->serialNumber);
    if (own != shows.end() && isInside(own->second)) {
        return true;
    }
    // The remembered show is tried first, as the open one may have changed since; a fresh plan is
    // the second chance.
    const SaShow planned = PlanSaShow(session, record, SaTarget::Memory).show;
    const bool isOwn = isInside(planned);
    isOwn ? Remember(*record, planned) : void(shows.erase(record->serialNumber));
    return isOwn;
}

void CSaOwnShows::KeepScenes(const CDeviceRecord &record, SaShow &settings) const {
    const auto own = shows.find(record.serialNumber);
    if (own == shows.end() || !session.host.traits.fillsMemory) {
        return;
    }
    const SaShow &inside = own->second;
    const auto isSame = [](const SaScene &a, const SaScene &b) { return a.name == b.name && a.area == b.area; };
    // If names or areas differ in any place, the settings would describe scenes that aren't
    // inside, so the stored count, start scenes and areas replace the planned ones.
    if (!std::equal(inside.scenes.begin(), inside.scenes.end(), settings.scenes.begin(), settings.scenes.end(),
                    isSame)) {
        settings.options.sceneCount = inside.options.sceneCount;
        settings.options.startScenes = inside.options.startScenes;
        settings.areas = inside.areas;
    }
}
