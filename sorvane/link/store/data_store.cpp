#include "sorvane/link/store/data_store.h"

#include <QFileInfo>

namespace sorvane {
namespace {

constexpr int kGone = 0;  // as the id of a button

QString NameOf(const ButtonCustom &look) {
    return (look.key.isTrigger ? 'T' : 'S') + look.scene;
}

QStringList SortedNames(const QVector<ButtonCustom> &buttons) {
    QStringList names;
    for (const ButtonCustom &button : buttons) {
        if (button.key.id != kGone) {
            names << NameOf(button);
        }
    }
    names.sort();
    return names;
}

/// Whether two shows surely are the same one, and how many names they share. None of both for different shows.
using Likeness = std::pair<bool, int>;

/// Half of their names tell it. When much has come at once, all earlier names are still there. When much has gone, it
/// may as well be another show that has the usual names.
Likeness LikenessOf(const QStringList &names, const QStringList &earlier) {
    QStringList common;
    std::set_intersection(names.begin(), names.end(), earlier.begin(), earlier.end(), std::back_inserter(common));
    const bool isSure = 2 * common.size() >= std::max(names.size(), earlier.size());
    const bool hasGrown = common.size() == earlier.size();
    return common.isEmpty() || (!isSure && !hasGrown) ? Likeness() : Likeness(isSure, common.size());
}

/// The look of the one button that has another name by now, while its place and all others are as they were. -1 for
/// none.
int IndexOfRenamed(const DeviceCustom::Show &show, const QVector<ButtonCustom> &buttons) {
    QHash<ButtonKey, QString> names;
    for (const ButtonCustom &button : buttons) {
        names[button.key] = button.scene;
    }
    int renamed = -1, count = 0;
    for (int i = 0; i < show.size(); ++i) {
        const ButtonCustom &look = show[i];
        if (look.key.id == kGone) {
            continue;
        }
        count++;
        if (names.value(look.key) != look.scene) {
            if (renamed >= 0 || !names.contains(look.key)) {
                return -1;
            }
            renamed = i;
        }
    }
    return count == buttons.size() ? renamed : -1;
}

/// The buttons as they are now, each with the look of its name. Where a name stands twice, their order tells.
DeviceCustom::Show Followed(const DeviceCustom::Show &show, const QVector<ButtonCustom> &buttons) {
    QHash<QString, QVector<ButtonCustom>> looks;
    for (const ButtonCustom &look : show) {
        looks[NameOf(look)].append(look);
    }
    DeviceCustom::Show followed;
    for (const ButtonCustom &button : buttons) {
        QVector<ButtonCustom> &named = looks[NameOf(button)];
        followed.append(named.isEmpty() ? button : named.takeFirst());
        followed.last().key = button.key;
    }
    for (const QVector<ButtonCustom> &named : qAsConst(looks)) {
        for (ButtonCustom look : named) {
            if (!look.IsPlain()) {
                look.key.id = kGone;  // the scene may come back
                followed.append(look);
            }
        }
    }
    return followed;
}

/// It keeps its look, unless there is one from the time when a scene had the new name before. The name that the user
/// gave it stays behind: another show may have another scene there.
void Rename(DeviceCustom::Show &show, int index, const QVector<ButtonCustom> &buttons) {
    ButtonCustom look = show[index];
    const auto button =
        std::find_if(buttons.begin(), buttons.end(), [&look](const ButtonCustom &one) { return one.key == look.key; });
    const auto isKnown = [&button](const ButtonCustom &one) { return NameOf(one) == NameOf(*button); };
    if (std::none_of(show.begin(), show.end(), isKnown)) {
        look.name = look.scene = button->scene;
        show.append(look);
    }
}

/// By its name, if the button has moved since the key was taken. -1 for none.
int IndexOf(const QVector<ButtonCustom> &looks, const ButtonKey &key, const QString &scene) {
    int found = -1;
    for (int i = 0; i < looks.size(); ++i) {
        if (looks[i].key.isTrigger == key.isTrigger && looks[i].scene == scene) {
            if (looks[i].key == key) {
                return i;
            }
            found = found < 0 ? i : found;
        }
    }
    return found;
}

}  // namespace

const DeviceCustom *CDataStore::FindDevice() const {
    for (const DeviceCustom &device : devices) {
        if (device.serial == PlayedSerial()) {
            return &device;
        }
    }
    return nullptr;
}

DeviceCustom &CDataStore::Device() {
    for (DeviceCustom &device : devices) {
        if (device.serial == PlayedSerial()) {
            return device;
        }
    }
    devices.append(DeviceCustom());
    devices.last().serial = PlayedSerial();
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

void CDataStore::EnterShow(const QVector<ButtonCustom> &buttons) {
    shownButtons = buttons;
    currentShow = -1;
    const DeviceCustom *device = FindDevice();
    const QStringList names = SortedNames(buttons);
    Likeness best;
    for (int i = 0; device && i < device->shows.size(); ++i) {
        if (const Likeness likeness = LikenessOf(names, SortedNames(device->shows[i])); likeness > best) {
            best = likeness;
            currentShow = i;
        }
    }
    if (currentShow < 0) {
        return;
    }
    QVector<DeviceCustom::Show> &shows = Device().shows;
    if (const int renamed = IndexOfRenamed(shows[currentShow], buttons); renamed >= 0) {
        Rename(shows[currentShow], renamed, buttons);
    }
    const DeviceCustom::Show followed = Followed(shows[currentShow], buttons);
    if (!best.first) {  // the smaller show stays beside it: this may be another one that has the same names, too
        currentShow = shows.size();
        shows.append(DeviceCustom::Show());
    }
    shows[currentShow] = followed;
}

QHash<ButtonKey, ButtonCustom> CDataStore::ButtonsSince(const QVector<ButtonCustom> &earlier) const {
    QHash<ButtonKey, ButtonCustom> present;
    if (LikenessOf(SortedNames(shownButtons), SortedNames(earlier)) == Likeness()) {
        return present;
    }
    const int renamed = IndexOfRenamed(earlier, shownButtons);
    for (int i = 0; i < earlier.size(); ++i) {
        const ButtonCustom &then = earlier[i];
        for (const ButtonCustom &button : shownButtons) {
            const bool isIt = i == renamed ? button.key == then.key : NameOf(button) == NameOf(then);
            if (isIt && (button.key == then.key || !present.contains(then.key))) {
                present.insert(then.key, button);
            }
        }
    }
    return present;
}

void CDataStore::Revisit(const QString &peer, const QVector<ButtonCustom> &buttons,
                         const std::function<void()> &write) {
    const QVector<ButtonCustom> played = shownButtons;
    const QString playedStandIn = std::exchange(standIn, peer);
    EnterShow(buttons);
    write();
    standIn = playedStandIn;
    EnterShow(played);
}

ButtonCustom CDataStore::StoredButton(const ButtonKey &key, const QString &reportedName) const {
    ButtonCustom look = ButtonCustom::Plain(key, reportedName);
    const DeviceCustom *device = FindDevice();
    if (device && currentShow >= 0) {
        const DeviceCustom::Show &show = device->shows[currentShow];
        const int index = IndexOf(show, key, reportedName);
        look = index < 0 ? look : show[index];
    } else if (device) {
        for (const ButtonCustom &loose : device->loose) {
            if (loose.key == key && loose.name == reportedName) {
                look = loose;
                look.scene = reportedName;
            }
        }
    }
    return look;
}

ButtonCustom CDataStore::ShownButton(const ButtonKey &key, const QString &reportedName) const {
    ButtonCustom plain = ButtonCustom::Plain(key, reportedName);
    if (!customScenes) {
        return plain;
    }
    const ButtonCustom stored = StoredButton(key, reportedName);
    plain.visible = stored.visible;
    plain.timing = stored.timing;
    return stored.custom ? stored : plain;
}

void CDataStore::SetButton(const ButtonCustom &look) {
    QVector<DeviceCustom::Show> &shows = Device().shows;
    if (currentShow < 0) {
        DeviceCustom::Show show;
        for (const ButtonCustom &button : qAsConst(shownButtons)) {
            show.append(StoredButton(button.key, button.scene));
        }
        currentShow = shows.size();
        shows.append(show);
    }
    DeviceCustom::Show &show = shows[currentShow];
    if (const int index = IndexOf(show, look.key, look.scene); index >= 0) {
        const ButtonKey key = show[index].key;
        show[index] = look;
        show[index].key = key;
    } else {
        show.append(look);
    }
}

}  // namespace sorvane
