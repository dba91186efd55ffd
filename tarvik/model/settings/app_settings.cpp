/*
 * Turns the program's settings into keyed lines of text and back, from one table whose rows tie a
 * key to the fields behind it. Read and Write go through the same table, so both directions share
 * the keys and the order of the fields. The constructor sets the start values that need more than
 * an initialiser in the class; Read then replaces those that the file names. The length of a beat
 * isn't stored but worked out from the tempo on request.
 */
#include "tarvik/model/settings/app_settings.h"

#include <QtCore/QHash>
#include <QtCore/QLocale>
#include <QtGui/QFont>
#include <QtGui/QGuiApplication>
#include <algorithm>

#include "common/base/texts.h"
#include "common/files/settings_values.h"
#include "common/standalone/summer_dates_setting.h"
#include "tarvik/model/settings/branding.h"

namespace {

// Times are in milliseconds, so kMinute is 60000. It is both the upper limit of the recording
// periods and the dividend in BeatPeriod.
constexpr int kSecond = 1000;
constexpr int kMinute = 60 * kSecond;
constexpr int kLargestPort = 65535;
constexpr int kFastestBeat = 1000;          // beats a minute
constexpr int kLongestRecording = 1000000;  // seconds or steps
constexpr int kDevicePorts = 2;
// The class states its own limit on recent shows beside the constant of the shared code; the build
// stops if one is changed alone.
static_assert(CAppSettings::kRecentShows == kRecentFiles);

// --- Values that are more than a row of elements

void ReadGeometry(CAppSettings &s, const QString &value) {
    // The text has to split into four at '|' before it is converted. ToRect gets ';' in place of
    // '|', and when it finds no rectangle, value_or keeps the present one.
    if (Fields(value, '|', 4)) {
        s.geometry = ToRect(QString(value).replace('|', ';')).value_or(s.geometry);
    }
}

// Mirror of ReadGeometry: "10;20;800;600" is stored as "10|20|800|600".
SettingsValue WriteGeometry(const CAppSettings &s) {
    return RectText(s.geometry).replace(';', '|');
}

// --- Arrays: a shorter list leaves the rest as it is

void ReadPositions(CAppSettings &s, const QString &value) {
    ReadArray(s.positionPresets, value, [](QPoint &position, const QString &text) {
        const int separator = text.indexOf(';');
        // Needs at least one character before the ';': "100;200" becomes the point (100, 200),
        // while ";200" or a text without ';' leaves that preset alone.
        if (separator > 0) {
            position = {ToInt(text.left(separator)), ToInt(text.mid(separator + 1))};
        }
    });
}

SettingsValue WritePositions(const CAppSettings &s) {
    return ArrayText(s.positionPresets, [](const QPoint &p) { return IntListText({p.x(), p.y()}); });
}

void ReadOffsets(CAppSettings &s, const QString &value) {
    ReadArray(s.offsetPresets, value, [](CAppSettings::OffsetPreset &offset, const QString &text) {
        const QVector<int> numbers = ToIntList(text);
        // An entry counts only with exactly three numbers, else the preset stays. A negative
        // reference is raised to 0: 10, -5, -3 gives pan 10, tilt -5, reference 0.
        if (numbers.size() == 3) {
            offset = {numbers[0], numbers[1], std::max(0, numbers[2])};
        }
    });
}

SettingsValue WriteOffsets(const CAppSettings &s) {
    return ArrayText(s.offsetPresets, [](const CAppSettings::OffsetPreset &offset) {
        return IntListText({offset.pan, offset.tilt, offset.reference});
    });
}

/// In the order of the file.
const std::vector<SettingsKey<CAppSettings>> &Keys() {
    using S = CAppSettings;
    // Built at the first call and then shared. A row with one lambda uses it for both directions,
    // since f is generic and either reads or writes the field it is given. The fields have no
    // names in the text, so their order in a lambda is the stored format: adding or moving one in
    // the middle would shift the values of files already written.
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
        LanguageKey<S>(),
        {"NbUniverses", [](auto &s, auto &f) { f.Int(s.nbUniverses, 1, kMaxUniverses); }},
        {"NbChannels", [](auto &s, auto &f) { f.Int(s.nbChannels, 1, kUniverseChannels); }},
        {"DmxMode", [](auto &s, auto &f) { f.Int(s.dmxMode, S::Interfaces, S::InterfacesAndArtNet); }},
        {"NbDmxRows", [](auto &s, auto &f) { f.Int(s.nbDmxRows, 1, kUniverseChannels); }},
        {"StayOnTop", [](auto &s, auto &f) { f.Flag(s.stayOnTop); }},
        {"WChanAuto", [](auto &s, auto &f) { f.Flag(s.whiteAuto); }},
        LastFilesKey<S>(),
        {"AutoSave", [](auto &s, auto &f) { f.Flag(s.autoSave); }},
        {"SaTriggers", [](auto &s, auto &f) { f.Flag(s.saTriggers); }},
        {"PTPrecision", [](auto &s, auto &f) { f.Int(s.ptPrecision, 1, 10); }},
        {"2DViewRender", [](auto &s, auto &f) { f.Int(s.viewRender2D, FieldReader::kNoMinimum, 4); }},
        {"BpmOpt",
         [](auto &s, auto &f) {
             // The mode runs from 0 to 3 over BeatSource, so a source added to the enum after
             // PressedBeats needs a new upper limit here.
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
        LinkCardsKey<S>(),
        {"ArtNetConfig", [](auto &s, auto &f) { ArtNetOutFields(s.artNetOut, f); }},
        ValueKey<S, &S::artNetIn>("ArtInConfig"),
        {"AudioConfig",
         [](auto &s, auto &f) {
             f.Text(s.audioDevices.input);
             f.Text(s.audioDevices.output);
         }},
        ValueKey<S, &S::midiIn>("MidiInConfig"),
        ValueKey<S, &S::midiOut>("MidiOutConfig"),
        {"NetworkConfig",
         [](auto &s, auto &f) {
             f.Int(s.wireless.mode, 0, 2);
             f.Text(s.wireless.apSsid);
             f.Flag(s.wireless.apKeyOn);
             f.Secret(s.wireless.apKey, S::kFirstKey);
             // The spare name and key are used for nothing else, yet have to stay in the row: ssid
             // and the fields after it are found by their place.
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
        ValueKey<S, &S::colorPresets>("ClrPresets"),
        {"PosPresets", ReadPositions, WritePositions},
        {"OffsetPresets", ReadOffsets, WriteOffsets},
        ValueKey<S, &S::saModes>("SaModes"),
        ValueKey<S, &S::saColors>("SaColors"),
        ValueKey<S, &S::summerDates>("SumWinDates"),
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
        {"DevicesConfig", [](S &s, const QString &value) { ReadDeviceConfigs(value, s.deviceConfigs, kDevicePorts); },
         [](const S &s) { return DeviceConfigsText(s.deviceConfigs, kDevicePorts); }},
        {"DevicesOpen", [](S &s, const QString &value) { ReadValue(value, s.devicesOpen); },
         [](const S &s) { return s.devicesOpen.empty() ? SettingsValue() : ValueText(s.devicesOpen); }},
        {"DevicesInUse", [](S &s, const QString &value) { ReadValue(value, s.devicesInUse); },
         [](const S &s) { return s.devicesInUse.empty() ? SettingsValue() : ValueText(s.devicesInUse); }},
        {"SerialPorts", [](S &s, const QString &value) { ReadValue(value, s.serialPorts); },
         [](const S &s) { return s.serialPorts.empty() ? SettingsValue() : ValueText(s.serialPorts); }},
    };
    return keys;
}

}  // namespace

CAppSettings::CAppSettings(const QString &settingsPath) : settingsPath(settingsPath) {
    // The font can be asked for only when a QGuiApplication exists. The cast gives null for a
    // plain QCoreApplication or none at all, and both families then stay empty.
    if (qobject_cast<QGuiApplication *>(QCoreApplication::instance())) {
        themeFont.family = defaultFont.family = QGuiApplication::font().family();
    }
    artNetIn.shortName = ProductName();
    artNetIn.longName = QStringLiteral("%1 - %2").arg(BrandName(), ProductName());
    beatTriggers.onOff.Init(false, false, true, false);
    beatTriggers.manual.Init(true, false, true, false);
    beatTriggers.press.Init(true, false, true, false);
    // The members' initialisers have run by now, so the range taken from beat is 0 to 200.
    beatTriggers.fader.Init(beat.minBpm, beat.maxBpm);
    // QRgb is a plain integer and the array has no initialiser, so without this the presets would
    // hold indeterminate values. They start as opaque white.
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
    SetSystemLanguage();
}

bool CAppSettings::IsDeviceOpen(const QString &name) const {
    return IsSwitchedOn(devicesOpen, name);
}

// At 120 beats a minute this gives 60000 / 120 = 500 ms. The cast keeps fractions: 90 gives about
// 666.7, not 666. A bpm of 0, which the table allows, would divide by zero, so it counts as one
// beat a second.
double CAppSettings::BeatPeriod() const {
    return beat.bpm > 0 ? double(kMinute) / beat.bpm : kSecond;
}
