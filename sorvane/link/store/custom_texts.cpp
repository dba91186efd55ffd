/*
 * Packs the custom faders and the looks of all devices into one text each, and unpacks them again.
 * Separators nest: '&' between devices, '~' between the parts of a device, '|' between entries and
 * ';' between fields. Fields have no names, so each writer and its reader must keep the same
 * order, and a change to one needs the same change in the other. Readers tell layouts apart by the
 * number of fields or parts.
 */
#include "sorvane/link/store/custom_texts.h"

#include "common/files/settings_text.h"

namespace sorvane {
namespace {

// An icon takes two fields, set and index. A fader thus has minimum, maximum, on, used, two for
// the icon, name and selection, which makes 8.
constexpr int kChannelFields = 8, kZoneFields = 5, kPageFields = 4;
// The least button ends with `custom`: id, zone, name, two for the icon, color, custom.
constexpr int kLeastButtonFields = 7, kSceneFields = 14, kTriggerFields = 9;
// Serial, zones, scenes and triggers are the least; a show adds scenes, triggers and names.
constexpr int kLeastDeviceParts = 4, kShowParts = 3;

/// Joins the fields of one entry.
class CFieldWriter {
public:
    CFieldWriter &operator<<(int number) { return Add(QString::number(number)); }
    CFieldWriter &operator<<(bool flag) { return Add(FlagText(flag)); }
    // Escapes the separators of all four levels, since this text ends up inside each of them.
    CFieldWriter &operator<<(const QString &text) { return Add(EscapeSetting(text, ";|~&")); }
    CFieldWriter &operator<<(const IconRef &icon) { return *this << icon.set << icon.index; }
    CFieldWriter &operator<<(const QColor &color) {
        // Red is the lowest byte: red 255, green 128, blue 0 gives 255 + 128 * 256 = 33023.
        return *this << (color.red() | color.green() << 8 | color.blue() << 16);
    }
    operator QString() const { return fields.join(';'); }

private:
    CFieldWriter &Add(const QString &field) {
        fields << field;
        return *this;
    }

    QStringList fields;
};

/// Takes the fields of one entry in their order. Values stay as they are once the fields have run out.
class CFieldReader {
public:
    explicit CFieldReader(const QString &entry) : fields(entry.split(';')) {}

    int Count() const { return fields.size(); }

    CFieldReader &operator>>(int &number) { return Take(number, ToInt); }
    CFieldReader &operator>>(quint8 &level) { return Take(level, ToInt); }
    CFieldReader &operator>>(bool &flag) { return Take(flag, ToFlag); }
    CFieldReader &operator>>(QString &text) { return Take(text, UnescapeSetting); }
    CFieldReader &operator>>(QColor &color) {
        // Stays -1 if the fields have run out; that and any negative number give white.
        int number = -1;
        *this >> number;
        color = number < 0 ? QColor(Qt::white) : QColor(number & 255, number >> 8 & 255, number >> 16 & 255);
        return *this;
    }
    CFieldReader &operator>>(IconRef &icon) {
        // Read aside, so that both fields are consumed even if the icon is refused and the old one
        // stays.
        IconRef read;
        *this >> read.set >> read.index;
        // Set 0 has 24 + 3 = 27 pictures, so index 26 is valid there, while the other sets end at
        // 23.
        const int count = kIconsPerSet + (read.set == 0 ? kDefaultIcons : 0);
        if (read.set >= 0 && read.set < kIconSets && read.index >= 0 && read.index < count) {
            icon = read;
        }
        return *this;
    }

private:
    template <class Value, class Convert>
    CFieldReader &Take(Value &value, Convert convert) {
        if (next < fields.size()) {
            value = Value(convert(fields[next++]));
        }
        return *this;
    }

    const QStringList fields;
    int next = 0;
};

QString SelectionText(const ChannelSelection &selection) {
    QString text;
    for (const auto &universe : selection) {
        // Always 4 * 512 = 2048 digits, one universe after the other.
        for (size_t channel = 0; channel < kChannels; ++channel) {
            text += universe[channel] ? '1' : '0';
        }
    }
    return text;
}

void ReadSelection(ChannelSelection &selection, const QString &text) {
    // A shorter text leaves the remaining channels as they were, and a longer one is cut. Digit
    // 513 belongs to universe 1, channel 1.
    for (int i = 0; i < std::min(text.size(), kUniverses * kChannels); ++i) {
        selection[size_t(i / kChannels)][size_t(i % kChannels)] = text[i] == '1';
    }
}

QString ButtonText(const ButtonCustom &look) {
    CFieldWriter fields;
    fields << look.key.id << look.key.zone << look.name;
    // The picture of a trigger follows its name, that of a scene comes last. ReadButtons has to
    // follow both layouts.
    if (look.key.isTrigger) {
        return fields << look.picture << look.icon << look.color << look.custom << look.visible;
    }
    const SceneTiming &timing = look.timing;
    return fields << look.icon << look.color << look.custom << look.visible << timing.timed << timing.countdown
                  << timing.autoStop << timing.pie << timing.durationMs << look.picture;
}

void ReadButtons(QVector<ButtonCustom> &buttons, const QString &text, bool areTriggers) {
    for (const QString &entry : text.split('|')) {
        CFieldReader fields(entry);
        // Also skips the single empty entry that split makes of an empty text.
        if (fields.Count() < kLeastButtonFields) {
            continue;
        }
        // The kind isn't in the text but comes from the caller. Plain sets the icon for that kind,
        // which stays if the stored one is refused, and `visible`, which stays true if an entry
        // has only 7 fields.
        ButtonCustom look = ButtonCustom::Plain({areTriggers, 0, 0}, {});
        fields >> look.key.id >> look.key.zone >> look.name;
        // With fewer fields there is no picture, and the fourth field is already the icon's set.
        if (areTriggers && fields.Count() >= kTriggerFields) {
            fields >> look.picture;
        }
        fields >> look.icon >> look.color >> look.custom >> look.visible;
        // Other lengths keep the default timing and an empty picture.
        if (!areTriggers && fields.Count() == kSceneFields) {
            SceneTiming &timing = look.timing;
            fields >> timing.timed >> timing.countdown >> timing.autoStop >> timing.pie >> timing.durationMs >>
                look.picture;
        }
        buttons.append(look);
    }
}

template <size_t count>
QString ZonesText(const std::array<ZoneCustom, count> &looks, bool withPictures) {
    QStringList entries;
    for (const ZoneCustom &look : looks) {
        CFieldWriter fields;
        fields << look.name;
        if (withPictures) {
            fields << look.picture;
        }
        entries << (fields << look.icon << look.custom);
    }
    return entries.join('|');
}

template <size_t count>
void ReadZones(std::array<ZoneCustom, count> &looks, const QString &text, bool withPictures) {
    const auto entries = Fields(text, '|', int(count));
    // Without entries the looks stay as they are. A skipped entry still uses up its index, so
    // later ones keep their zone or page.
    for (size_t i = 0; entries && i < count; ++i) {
        CFieldReader fields(entries->at(int(i)));
        if (fields.Count() != (withPictures ? kZoneFields : kPageFields)) {
            continue;
        }
        fields >> looks[i].name;
        if (withPictures) {
            fields >> looks[i].picture;
        }
        fields >> looks[i].icon >> looks[i].custom;
    }
}

}  // namespace

QString CustomChannelsText(const CDataStore &store) {
    QStringList entries;
    // Unused faders are written too, because only the position tells which fader an entry belongs
    // to.
    for (const auto &page : store.customChannels) {
        for (const CustomChannel &fader : page) {
            entries << (CFieldWriter() << fader.minimum << fader.maximum << fader.on << fader.used << fader.icon
                                       << fader.name << SelectionText(fader.channels));
        }
    }
    return entries.join('|');
}

void ParseCustomChannels(CDataStore &store, const QString &value) {
    const QStringList entries = value.split('|');
    for (int i = 0; i < std::min(entries.size(), kChannelPages * kChannelsPerPage); ++i) {
        CFieldReader fields(entries[i]);
        if (fields.Count() != kChannelFields) {
            continue;
        }
        // Entry 7 is page 7 / 5 = 1, fader 7 % 5 = 2.
        CustomChannel &fader = store.customChannels[size_t(i / kChannelsPerPage)][size_t(i % kChannelsPerPage)];
        QString selection;
        fields >> fader.minimum >> fader.maximum >> fader.on >> fader.used >> fader.icon >> fader.name >> selection;
        ReadSelection(fader.channels, selection);
    }
}

namespace {

/// The scenes and the triggers.
QStringList ButtonsTexts(const QVector<ButtonCustom> &buttons) {
    QStringList scenes, triggers;
    for (const ButtonCustom &look : buttons) {
        (look.key.isTrigger ? triggers : scenes) << ButtonText(look);
    }
    // Two parts even when both are empty, so that the parts behind them keep their places.
    return {scenes.join('|'), triggers.join('|')};
}

/// What the peer calls them, in the same order.
QString NamesText(const QVector<ButtonCustom> &buttons) {
    QStringList names;
    // Scenes first, as ReadShow appends them. A trigger A before a scene B is written as B, A.
    for (const bool areTriggers : {false, true}) {
        for (const ButtonCustom &look : buttons) {
            if (look.key.isTrigger == areTriggers) {
                names << (CFieldWriter() << look.scene);
            }
        }
    }
    return names.join('|');
}

DeviceCustom::Show ReadShow(const QStringList &parts) {
    DeviceCustom::Show show;
    ReadButtons(show, parts[0], false);
    ReadButtons(show, parts[1], true);
    // Names pair with buttons by position alone, so they are requested for exactly the buttons
    // that were read. Without them the show comes back empty and ParseDevices drops it.
    const auto names = Fields(parts[2], '|', show.size());
    for (int i = 0; names && i < show.size(); ++i) {
        show[i].scene = UnescapeSetting(names->at(i));
    }
    return names ? show : DeviceCustom::Show();
}

}  // namespace

QString DevicesText(const QVector<DeviceCustom> &devices) {
    QStringList records;
    for (const DeviceCustom &device : devices) {
        QStringList parts = {CFieldWriter() << device.serial, ZonesText(device.zones, true),
                             ZonesText(device.channelPages, false)};
        // The loose buttons come before the shows and are always written, so a device with two
        // shows has 5 + 2 * 3 = 11 parts.
        parts << ButtonsTexts(device.loose);
        for (const DeviceCustom::Show &show : device.shows) {
            parts << ButtonsTexts(show) << NamesText(show);
        }
        records << parts.join('~');
    }
    return records.join('&');
}

QVector<DeviceCustom> ParseDevices(const QString &value) {
    QVector<DeviceCustom> devices;
    for (const QString &record : value.split('&')) {
        QStringList parts = record.split('~');
        if (parts.size() < kLeastDeviceParts) {
            continue;
        }
        // Must be settled before takeFirst shortens the list. Four parts mean that the scenes
        // follow the zones directly.
        const bool hasChannelPages = parts.size() > kLeastDeviceParts;
        DeviceCustom device;
        device.serial = UnescapeSetting(parts.takeFirst());
        ReadZones(device.zones, parts.takeFirst(), true);
        if (hasChannelPages) {
            ReadZones(device.channelPages, parts.takeFirst(), false);
        }
        ReadButtons(device.loose, parts.takeFirst(), false);
        ReadButtons(device.loose, parts.takeFirst(), true);
        // Takes three parts at a time; one or two left at the end are ignored.
        for (; parts.size() >= kShowParts; parts = parts.mid(kShowParts)) {
            if (const DeviceCustom::Show show = ReadShow(parts); !show.isEmpty()) {
                device.shows.append(show);
            }
        }
        // Serials aren't compared here. If one stands twice, CDataStore finds the first.
        devices.append(device);
    }
    return devices;
}

}  // namespace sorvane
