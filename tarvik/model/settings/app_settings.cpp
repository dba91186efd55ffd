#include "tarvik/model/settings/app_settings.h"

#include <QtCore/QHash>
#include <QtCore/QLocale>
#include <QtGui/QFont>
#include <QtGui/QGuiApplication>
#include <algorithm>

#include "common/base/texts.h"
#include "common/files/settings_fields.h"
#include "tarvik/model/settings/branding.h"

namespace {

constexpr int kSecond = 1000;
constexpr int kMinute = 60 * kSecond;
constexpr int kLargestPort = 65535;
constexpr int kFastestBeat = 1000;          // beats a minute
constexpr int kLongestRecording = 1000000;  // seconds or steps
constexpr int kDevicePorts = 2;

/// Nothing when no line is to be written.
using SettingsValue = std::optional<QString>;

// --- Values that are more than a row of elements

void ReadGeometry(CAppSettings &s, const QString &value) {
    if (Fields(value, '|', 4)) {
        s.geometry = ToRect(QString(value).replace('|', ';')).value_or(s.geometry);
    }
}

SettingsValue WriteGeometry(const CAppSettings &s) {
    return RectText(s.geometry).replace(';', '|');
}

void ReadLanguage(CAppSettings &s, const QString &value) {
    const int language = ToInt(value);
    if (language < 0 || language >= kLanguages) {
        return;
    }
    SetLanguage(language);
    s.languageFound = true;
}

SettingsValue WriteLanguage(const CAppSettings &) {
    return QString::number(GetLanguage());
}

void ReadLastShow(CAppSettings &s, const QString &value) {
    const QStringList fields = value.split('|');
    if (fields.size() < 2) {
        return;
    }
    s.lastShow.openAtStart = ToFlag(fields[0]);
    s.lastShow.path = UnescapeSetting(fields[1]);
    for (int i = 2; i < fields.size() && s.lastShow.recent.size() < CAppSettings::kRecentShows; ++i) {
        s.lastShow.recent += UnescapeSetting(fields[i]);
    }
}

SettingsValue WriteLastShow(const CAppSettings &s) {
    QStringList fields{FlagText(s.lastShow.openAtStart), EscapeSetting(s.lastShow.path, "|")};
    for (const QString &path : s.lastShow.recent) {
        fields += EscapeSetting(path, "|");
    }
    return fields.join('|');
}

void ReadArtNetIn(CAppSettings &s, const QString &value) {
    const auto fields = Fields(value, '|', 6);
    if (!fields) {
        return;
    }
    ArtNetInSettings &in = s.artNetIn;
    FieldReader reader(*fields);
    reader.Flag(in.enabled);
    reader.Text(in.shortName);
    reader.Text(in.longName);
    reader.Int(in.subNet, 0, 15);
    reader.Int(in.portCount, 1, ArtNetInSettings::kPorts);
    const QVector<int> universes = ToIntList(fields->last());
    if (universes.size() == in.portCount) {
        std::copy(universes.begin(), universes.end(), in.portUniverse.begin());
    }
}

SettingsValue WriteArtNetIn(const CAppSettings &s) {
    const ArtNetInSettings &in = s.artNetIn;
    FieldWriter writer('|');
    writer.Flag(in.enabled);
    writer.Text(in.shortName);
    writer.Text(in.longName);
    writer.Int(in.subNet);
    writer.Int(in.portCount);
    const int ports = qBound(1, in.portCount, ArtNetInSettings::kPorts);
    writer.Ints(QVector<int>(in.portUniverse.begin(), in.portUniverse.begin() + ports));
    return writer.Value();
}

template <std::vector<NamedSwitch> CAppSettings::*list>
void ReadSwitches(CAppSettings &s, const QString &value) {
    const QStringList fields = value.split('|');
    for (int i = 0; i + 1 < fields.size(); i += 2) {
        (s.*list).push_back({UnescapeSetting(fields[i]), ToFlag(fields[i + 1])});
    }
}

template <std::vector<NamedSwitch> CAppSettings::*list>
SettingsValue WriteSwitches(const CAppSettings &s) {
    QStringList fields;
    for (const NamedSwitch &entry : s.*list) {
        fields << EscapeSetting(entry.name, "|") << FlagText(entry.on);
    }
    return fields.join('|');
}

SettingsValue WriteDevicesOpen(const CAppSettings &s) {
    return s.devicesOpen.empty() ? std::nullopt : WriteSwitches<&CAppSettings::devicesOpen>(s);
}

void ReadDeviceConfigs(CAppSettings &s, const QString &value) {
    for (const QString &element : value.split('|')) {
        const QVector<int> numbers = ToIntList(element);
        if (numbers.size() != 2 + 4 * kDevicePorts || numbers[0] <= 0) {
            continue;
        }
        DeviceConfig config;
        config.deviceId = numbers[0];
        config.merge = numbers[1] == 1;
        for (int i = 0; i < kDevicePorts; ++i) {
            const int *port = &numbers[2 + 4 * i];
            config.ports[size_t(i)] = {port[0], port[1], port[2], port[3]};
        }
        s.deviceConfigs.push_back(config);
    }
}

SettingsValue WriteDeviceConfigs(const CAppSettings &s) {
    QStringList elements;
    for (const DeviceConfig &config : s.deviceConfigs) {
        if (config.deviceId <= 0) {
            continue;
        }
        QVector<int> numbers{config.deviceId, config.merge};
        for (int i = 0; i < kDevicePorts; ++i) {
            const DeviceConfig::Port &port = config.ports[size_t(i)];
            numbers << port.mode << port.universe << port.channels << port.altUniverse;
        }
        elements += IntListText(numbers);
    }
    if (elements.isEmpty()) {
        return {};
    }
    return elements.join('|');
}

// --- Arrays: a shorter list leaves the rest as it is

template <class Array, class Read>
void ReadArray(Array &array, const QString &value, Read read) {
    const QStringList elements = value.split('|');
    const size_t count = std::min(array.size(), size_t(elements.size()));
    for (size_t i = 0; i < count; ++i) {
        read(array[i], elements[int(i)]);
    }
}

template <class Array, class Text>
QString WriteArray(const Array &array, Text text) {
    QStringList elements;
    for (const auto &element : array) {
        elements += text(element);
    }
    return elements.join('|');
}

/// Whole numbers; colours are written as signed ones.
template <auto array>
void ReadNumbers(CAppSettings &s, const QString &value) {
    ReadArray(s.*array, value, [](auto &number, const QString &text) {
        number = std::remove_reference_t<decltype(number)>(ToInt(text));
    });
}

template <auto array>
SettingsValue WriteNumbers(const CAppSettings &s) {
    return WriteArray(s.*array, [](auto number) { return QString::number(int(number)); });
}

void ReadPositions(CAppSettings &s, const QString &value) {
    ReadArray(s.positionPresets, value, [](QPoint &position, const QString &text) {
        const int separator = text.indexOf(';');
        if (separator > 0) {
            position = {ToInt(text.left(separator)), ToInt(text.mid(separator + 1))};
        }
    });
}

SettingsValue WritePositions(const CAppSettings &s) {
    return WriteArray(s.positionPresets, [](const QPoint &p) { return IntListText({p.x(), p.y()}); });
}

void ReadOffsets(CAppSettings &s, const QString &value) {
    ReadArray(s.offsetPresets, value, [](CAppSettings::OffsetPreset &offset, const QString &text) {
        const QVector<int> numbers = ToIntList(text);
        if (numbers.size() == 3) {
            offset = {numbers[0], numbers[1], std::max(0, numbers[2])};
        }
    });
}

SettingsValue WriteOffsets(const CAppSettings &s) {
    return WriteArray(s.offsetPresets, [](const CAppSettings::OffsetPreset &offset) {
        return IntListText({offset.pan, offset.tilt, offset.reference});
    });
}

void ReadSummerDates(CAppSettings &s, const QString &value) {
    const QStringList elements = value.split('|');
    for (int i = 0; i < std::min(elements.size(), CSummerDates::kYears); ++i) {
        const QString &element = elements[i];
        const int separator = element.indexOf(';');
        if (separator <= 0) {
            continue;
        }
        CSummerDates::Year &year = s.summerDates.years[size_t(i)];
        year.start = ToDate(element.left(separator));
        if (separator + 1 < element.size()) {
            year.end = ToDate(element.mid(separator + 1));
        }
    }
}

SettingsValue WriteSummerDates(const CAppSettings &s) {
    QStringList elements;
    for (const CSummerDates::Year &year : s.summerDates.years) {
        elements += DateText(year.start) + ';' + DateText(year.end);
    }
    return elements.join('|');
}

/// In the order of the file.
const std::vector<SettingsKey<CAppSettings>> &Keys() {
    using S = CAppSettings;
    static const std::vector<SettingsKey<S>> keys{
        {"Wizard",
         [](auto &s, auto &f) {
             f.Flag(s.wizard.showStartPage);
             f.Flag(s.wizard.showDevicesPage);
             f.Flag(s.wizard.useUsb);
             f.Flag(s.wizard.useEthernet);
         }},
        {"ThemeFont",
         [](auto &s, auto &f) {
             f.Text(s.themeFont.family);
             f.Int(s.themeFont.size, 0, 100);
         }},
        {"Geometry", ReadGeometry, WriteGeometry},
        {"Language", ReadLanguage, WriteLanguage},
        {"NbUniverses", [](auto &s, auto &f) { f.Int(s.nbUniverses, 1, kMaxUniverses); }},
        {"NbChannels", [](auto &s, auto &f) { f.Int(s.nbChannels, 1, kUniverseChannels); }},
        {"DmxMode", [](auto &s, auto &f) { f.Int(s.dmxMode, S::Interfaces, S::InterfacesAndArtNet); }},
        {"NbDmxRows", [](auto &s, auto &f) { f.Int(s.nbDmxRows, 1, kUniverseChannels); }},
        {"StayOnTop", [](auto &s, auto &f) { f.Flag(s.stayOnTop); }},
        {"WChanAuto", [](auto &s, auto &f) { f.Flag(s.whiteAuto); }},
        {"LastShow", ReadLastShow, WriteLastShow},
        {"AutoSave", [](auto &s, auto &f) { f.Flag(s.autoSave); }},
        {"SaTriggers", [](auto &s, auto &f) { f.Flag(s.saTriggers); }},
        {"PTPrecision", [](auto &s, auto &f) { f.Int(s.ptPrecision, 1, 10); }},
        {"2DViewRender", [](auto &s, auto &f) { f.Int(s.viewRender2D, FieldReader::kNoMinimum, 4); }},
        {"BpmOpt",
         [](auto &s, auto &f) {
             f.Flag(s.beat.enabled);
             f.Flag(s.beat.levelDisplay);
             f.Int(s.beat.mode, S::AutomaticBeats, S::PressedBeats);
             f.Int(s.beat.minBpm, 0, kFastestBeat);
             f.Int(s.beat.maxBpm, 0, kFastestBeat);
             f.Int(s.beat.bpm, 0, kFastestBeat);
             f.Int(s.beat.threshold, 0, 100);
             f.Int(s.beat.gain, -9, 9);
         }},
        {"IpConfig",
         [](auto &s, auto &f) {
             f.Text(s.localAddresses.devices);
             f.Text(s.localAddresses.artNet);
             f.Text(s.localAddresses.link3D);
             f.Text(s.localAddresses.remoteServer);
         }},
        {"ArtNetConfig",
         [](auto &s, auto &f) {
             f.Int(s.artNetOut.period, 1, kMinute);
             f.Flag(s.artNetOut.allUniverses);
             f.Flag(s.artNetOut.syncPacket);
             f.Flag(s.artNetOut.noRefresh);
         }},
        {"ArtInConfig", ReadArtNetIn, WriteArtNetIn},
        {"AudioConfig",
         [](auto &s, auto &f) {
             f.Text(s.audioDevices.input);
             f.Text(s.audioDevices.output);
         }},
        {"MidiInConfig", ReadSwitches<&S::midiIn>, WriteSwitches<&S::midiIn>},
        {"MidiOutConfig", ReadSwitches<&S::midiOut>, WriteSwitches<&S::midiOut>},
        {"NetworkConfig",
         [](auto &s, auto &f) {
             f.Int(s.wireless.mode, 0, 2);
             f.Text(s.wireless.apSsid);
             f.Flag(s.wireless.apKeyOn);
             f.Secret(s.wireless.apKey, S::kFirstKey);
             f.Text(s.wireless.spareSsid);
             f.Secret(s.wireless.spareKey, S::kFirstKey);
             f.Text(s.wireless.ssid);
             f.Secret(s.wireless.password, S::kFirstPassword);
             f.Byte(s.wireless.security);
             f.Byte(s.wireless.keyType);
             f.Flag(s.wireless.dhcp);
             f.Text(s.wireless.address);
             f.Text(s.wireless.mask);
             f.Text(s.wireless.gateway);
         }},
        {"SpServerConfig",
         [](auto &s, auto &f) {
             f.Int(s.remoteServer.serverPort, 0, kLargestPort);
             f.Int(s.remoteServer.clientPort, 0, kLargestPort);
         }},
        {"VideoConfig",
         [](auto &s, auto &f) {
             f.Int(s.videoRecording.period, 1, kMinute);
             f.Flag(s.videoRecording.spare);
             f.Flag(s.videoRecording.stopAfterTime);
             f.Int(s.videoRecording.seconds, 0, kLongestRecording);
             f.Flag(s.videoRecording.stopAfterCount);
             f.Int(s.videoRecording.count, 0, kLongestRecording);
         }},
        {"RecordConfig",
         [](auto &s, auto &f) {
             f.Int(s.dmxRecording.period, 1, kMinute);
             f.Flag(s.dmxRecording.timeAsFade);
             f.Flag(s.dmxRecording.waitFirstChange);
             f.Flag(s.dmxRecording.stopAfterTime);
             f.Int(s.dmxRecording.seconds, 0, kLongestRecording);
             f.Flag(s.dmxRecording.stopAfterCount);
             f.Int(s.dmxRecording.count, 0, kLongestRecording);
         }},
        {"ClrPresets", ReadNumbers<&S::colorPresets>, WriteNumbers<&S::colorPresets>},
        {"PosPresets", ReadPositions, WritePositions},
        {"OffsetPresets", ReadOffsets, WriteOffsets},
        {"SaModes", ReadNumbers<&S::saModes>, WriteNumbers<&S::saModes>},
        {"SaColors", ReadNumbers<&S::saColors>, WriteNumbers<&S::saColors>},
        {"SumWinDates", ReadSummerDates, WriteSummerDates},
        {"BpmTriggers", '#',
         [](auto &s, auto &f) {
             f.Own(s.beatTriggers.onOff);
             f.Own(s.beatTriggers.manual);
             f.Own(s.beatTriggers.press);
             f.Own(s.beatTriggers.fader);
         }},
        {"PlayerTypes",
         [](auto &s, auto &f) {
             f.Int(s.playerTypes.sound);
             f.Int(s.playerTypes.video);
         }},
        {"DevicesConfig", ReadDeviceConfigs, WriteDeviceConfigs},
        {"DevicesOpen", ReadSwitches<&S::devicesOpen>, WriteDevicesOpen},
    };
    return keys;
}

}  // namespace

CAppSettings::CAppSettings(const QString &settingsPath) : settingsPath(settingsPath) {
    if (qobject_cast<QGuiApplication *>(QCoreApplication::instance())) {
        themeFont.family = defaultFont.family = QGuiApplication::font().family();
    }
    artNetIn.shortName = ProductName();
    artNetIn.longName = QStringLiteral("%1 - %2").arg(BrandName(), ProductName());
    beatTriggers.onOff.Init(false, false, true, false);
    beatTriggers.manual.Init(true, false, true, false);
    beatTriggers.press.Init(true, false, true, false);
    beatTriggers.fader.Init(beat.minBpm, beat.maxBpm);
    colorPresets.fill(0xFFFFFFFF);
    positionPresets.fill({32767, 32767});
}

bool CAppSettings::Read(const QString &key, const QString &value) {
    return ReadSetting(Keys(), *this, key, value);
}

void CAppSettings::Write(SettingsLines &lines) const {
    AddSettings(Keys(), *this, lines);
}

void CAppSettings::SetDefaultLanguage() {
    static const QHash<int, int> kLanguageColumns{{QLocale::French, 1},  {QLocale::German, 2},   {QLocale::Dutch, 3},
                                                  {QLocale::Spanish, 4}, {QLocale::Italian, 5},  {QLocale::Chinese, 11},
                                                  {QLocale::Korean, 13}, {QLocale::Japanese, 14}};
    SetLanguage(kLanguageColumns.value(QLocale::system().language(), 0));
}

bool CAppSettings::IsDeviceOpen(const QString &name) const {
    const auto found = std::find_if(devicesOpen.begin(), devicesOpen.end(),
                                    [&name](const NamedSwitch &device) { return device.name == name; });
    return found == devicesOpen.end() || found->on;
}

double CAppSettings::BeatPeriod() const {
    return beat.bpm > 0 ? double(kMinute) / beat.bpm : kSecond;
}
