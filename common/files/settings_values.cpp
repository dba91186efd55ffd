/*
 * Converts the settings values that need more than a plain row of elements: recent files,
 * language, interfaces, Art-Net input and named switches. Readers and writers come in pairs, so a
 * change of order or separator belongs in both. Texts are escaped for "|" before joining and
 * unescaped after splitting. Parts whose number doesn't fit are passed over.
 */
#include "common/files/settings_values.h"

#include <QHash>
#include <QLocale>

#include "common/base/texts.h"

void ReadLastFiles(const QString &value, bool &openAtStart, QString &path, QStringList &recent) {
    const QStringList fields = value.split('|');
    // The flag and the path must be there; recent files may follow. "1|a|b|c" opens "a" at the
    // start and lists "b" and "c".
    if (fields.size() < 2) {
        return;
    }
    openAtStart = ToFlag(fields[0]);
    path = UnescapeSetting(fields[1]);
    recent.clear();
    for (const QString &field : fields.mid(2, kRecentFiles)) {
        recent += UnescapeSetting(field);
    }
}

QString LastFilesText(bool openAtStart, const QString &path, const QStringList &recent) {
    QStringList fields{FlagText(openAtStart), EscapeSetting(path, "|")};
    for (const QString &file : recent) {
        fields += EscapeSetting(file, "|");
    }
    return fields.join('|');
}

void AddRecentFile(QStringList &recent, const QString &path) {
    const QString first = path;  // may be an entry of the list
    // A file that is opened again moves to the front in place of being listed twice.
    recent.removeAll(first);
    recent.prepend(first);
    // A sixth file pushes the last one out.
    recent = recent.mid(0, kRecentFiles);
}

bool ReadLanguage(const QString &value) {
    const int language = ToInt(value);
    if (language < 0 || language >= kLanguages) {
        return false;
    }
    SetLanguage(language);
    return true;
}

QString CurrentLanguageText() {
    return QString::number(GetLanguage());
}

void SetSystemLanguage() {
    // Qt's language on the left, the number for SetLanguage on the right; a language that isn't
    // listed gets 0.
    static const QHash<int, int> kLanguageColumns{{QLocale::French, 1},  {QLocale::German, 2},   {QLocale::Dutch, 3},
                                                  {QLocale::Spanish, 4}, {QLocale::Italian, 5},  {QLocale::Chinese, 11},
                                                  {QLocale::Korean, 13}, {QLocale::Japanese, 14}};
    SetLanguage(kLanguageColumns.value(QLocale::system().language(), 0));
}

// `ports` may be 4 at most, the size of DeviceConfig::ports, and must be the number that the value
// was written with, or its elements are skipped.
void ReadDeviceConfigs(const QString &value, std::vector<DeviceConfig> &configs, int ports) {
    for (const QString &element : value.split('|')) {
        const QVector<int> numbers = ToIntList(element);
        // The id, the merge flag and four numbers a port: 10 for two ports, 18 for four.
        if (numbers.size() != 2 + 4 * ports || numbers[0] <= 0) {
            continue;
        }
        DeviceConfig &config = configs.emplace_back();
        config.deviceId = numbers[0];
        config.merge = numbers[1] == 1;
        for (int i = 0; i < ports; ++i) {
            // Port 1 starts at number 6, behind the id, the flag and the four numbers of port 0.
            const int *port = &numbers[2 + 4 * i];
            config.ports[size_t(i)] = {port[0], port[1], port[2], port[3]};
        }
    }
}

SettingsValue DeviceConfigsText(const std::vector<DeviceConfig> &configs, int ports) {
    QStringList elements;
    for (const DeviceConfig &config : configs) {
        if (config.deviceId <= 0) {
            continue;
        }
        QVector<int> numbers{config.deviceId, config.merge};
        for (int i = 0; i < ports; ++i) {
            const DeviceConfig::Port &port = config.ports[size_t(i)];
            numbers << port.mode << port.universe << port.channels << port.altUniverse;
        }
        elements += IntListText(numbers);
    }
    // Without an interface that has an id the key is left out of the file.
    if (elements.isEmpty()) {
        return {};
    }
    return elements.join('|');
}

void ReadValue(const QString &value, ArtNetInSettings &in) {
    const auto fields = Fields(value, '|', 6);
    if (!fields) {
        return;
    }
    FieldReader reader(*fields);
    reader.Flag(in.enabled);
    reader.Text(in.shortName);
    reader.Text(in.longName);
    reader.Int(in.subNet, 0, 15);
    reader.Int(in.portCount, 1, ArtNetInSettings::kPorts);
    const QVector<int> universes = ToIntList(fields->last());
    // Read after portCount, which is within 1 to 16 by now, so the copy fits the array. With
    // another number of universes the old ones stay.
    if (universes.size() == in.portCount) {
        std::copy(universes.begin(), universes.end(), in.portUniverse.begin());
    }
}

QString ValueText(const ArtNetInSettings &in) {
    FieldWriter writer('|');
    writer.Flag(in.enabled);
    writer.Text(in.shortName);
    writer.Text(in.longName);
    writer.Int(in.subNet);
    writer.Int(in.portCount);
    // The list has to have the length that the reader expects after limiting portCount: a count of
    // 0 is written with one universe, and is read as 1 with that one.
    const int ports = qBound(1, in.portCount, ArtNetInSettings::kPorts);
    writer.Ints(QVector<int>(in.portUniverse.begin(), in.portUniverse.begin() + ports));
    return writer.Value();
}

void ReadValue(const QString &value, std::vector<NamedSwitch> &switches) {
    const QStringList fields = value.split('|');
    // Name and flag alternate. A last name without a flag is dropped, so an empty text adds
    // nothing.
    for (int i = 0; i + 1 < fields.size(); i += 2) {
        switches.push_back({UnescapeSetting(fields[i]), ToFlag(fields[i + 1])});
    }
}

QString ValueText(const std::vector<NamedSwitch> &switches) {
    QStringList fields;
    for (const NamedSwitch &entry : switches) {
        fields << EscapeSetting(entry.name, "|") << FlagText(entry.on);
    }
    return fields.join('|');
}

bool IsSwitchedOn(const std::vector<NamedSwitch> &switches, const QString &name) {
    const auto found = std::find_if(switches.begin(), switches.end(),
                                    [&name](const NamedSwitch &entry) { return entry.name == name; });
    // The first entry of that name decides; an unknown name counts as on.
    return found == switches.end() || found->on;
}
