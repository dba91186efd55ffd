#include "sorvane/link/store/data_store.h"

#include <QFileInfo>

namespace sorvane {

const DeviceCustom *CDataStore::FindDevice() const {
    for (const DeviceCustom &device : devices) {
        if (device.serial == serial) {
            return &device;
        }
    }
    return nullptr;
}

DeviceCustom &CDataStore::Device() {
    for (DeviceCustom &device : devices) {
        if (device.serial == serial) {
            return device;
        }
    }
    devices.append(DeviceCustom());
    devices.last().serial = serial;
    return devices.last();
}

ZoneCustom CDataStore::GetZone(int zone) const {
    const DeviceCustom *device = FindDevice();
    return device && zone >= 0 && zone < kZones ? device->zones[size_t(zone)] : ZoneCustom();
}

void CDataStore::SetZone(int zone, const ZoneCustom &look) {
    if (zone >= 0 && zone < kZones) {
        Device().zones[size_t(zone)] = look;
    }
}

QString CDataStore::ZonePicture(int zone) const {
    const ZoneCustom look = GetZone(zone);
    return !mergeAreas && Applies(look) && QFileInfo::exists(look.picture) ? look.picture : QString();
}

ZoneCustom CDataStore::GetChannelPage(int page) const {
    const DeviceCustom *device = FindDevice();
    return device && page >= 0 && page < kChannelPages ? device->channelPages[size_t(page)] : ZoneCustom();
}

void CDataStore::SetChannelPage(int page, const ZoneCustom &look) {
    if (page >= 0 && page < kChannelPages) {
        Device().channelPages[size_t(page)] = look;
    }
}

ButtonCustom CDataStore::StoredButton(const ButtonKey &key, const QString &reportedName) const {
    if (const DeviceCustom *device = FindDevice()) {
        for (const ButtonCustom &look : device->buttons) {
            if (look.key == key) {
                return look;
            }
        }
    }
    return ButtonCustom::Plain(key, reportedName);
}

ButtonCustom CDataStore::ShownButton(const ButtonKey &key, const QString &reportedName) const {
    ButtonCustom plain = ButtonCustom::Plain(key, reportedName);
    if (!customScenes) {
        return plain;
    }
    const ButtonCustom stored = StoredButton(key, reportedName);
    plain.visible = stored.visible;
    return stored.custom ? stored : plain;
}

void CDataStore::SetButton(const ButtonCustom &look) {
    QVector<ButtonCustom> &buttons = Device().buttons;
    for (ButtonCustom &stored : buttons) {
        if (stored.key == look.key) {
            stored = look;
            return;
        }
    }
    buttons.append(look);
}

}  // namespace sorvane
