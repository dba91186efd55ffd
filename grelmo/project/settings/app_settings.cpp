/*
 * Turns the program's settings into keyed lines and back, with one table for both directions. An
 * entry either lists its fields once in a lambda, or brings a reader and a writer where lists,
 * escapes or corrections ask for more. The constructor sets defaults first; Read then takes one
 * key at a time, so a key that doesn't come up leaves its default in place. Write goes through the
 * same table, so a setting without an entry there is neither read nor written.
 */
#include "grelmo/project/settings/app_settings.h"

#include "common/base/texts.h"
#include "common/files/settings_values.h"
#include "common/standalone/summer_dates_setting.h"
#include "grelmo/project/output/universe_store.h"
#include "grelmo/project/settings/branding.h"

namespace {

using S = CAppSettings;

constexpr int kLongestPeriodMs = 60000;
constexpr int kLargestPort = 65535;
constexpr int kFastestBeat = 1000;  // beats a minute
constexpr int kLastBeatSource = 7;
constexpr int kHighestHz = 22050;
constexpr int kDevicePorts = 4;
constexpr int kLastSacnUniverse = 63998;
// The alpha byte is 0. Qt's qRgb(255, 255, 255) gives 0xFFFFFFFF, so the two are different numbers
// although both are white.
constexpr QRgb kWhitePreset = 0x00FFFFFF;

// The flag comes first, then any number of addresses. Splitting gives at least one field even for
// an empty text, so first() has something to return. The old addresses are cleared, or a second
// reading would add to them.
void ReadUnicast(S &s, const QString &value) {
    const QStringList fields = value.split('|');
    s.unicast.on = ToFlag(fields.first());
    s.unicast.addresses.clear();
    for (const QString &address : fields.mid(1)) {
        s.unicast.addresses += UnescapeSetting(address);
    }
}

// Addresses are escaped before they are joined, because ReadUnicast splits first and unescapes
// afterwards: a bare '|' inside an address would become two addresses.
SettingsValue WriteUnicast(const S &s) {
    QStringList fields{FlagText(s.unicast.on)};
    for (const QString &address : s.unicast.addresses) {
        fields += EscapeSetting(address, "|");
    }
    return fields.join('|');
}

void ReadArtNetIn(S &s, const QString &value) {
    ReadValue(value, s.dmx.artNetIn);
    // Corrects what has just been read, so a universe of -1 in the file becomes 0 before others
    // see it.
    for (int &universe : s.dmx.artNetIn.portUniverse) {
        universe = std::max(universe, 0);
    }
}

void ReadSacnSource(S &s, const QString &value) {
    // A text that is no valid UUID gives a null one. The present identifier is kept then, so that
    // the source never loses its identity to a damaged line.
    if (const QUuid source(value); !source.isNull()) {
        s.sacnSource = source;
    }
}

// The list is a template argument, so each use in the table is a plain function with the same
// signature as ReadUnicast. It empties the list first: what the line doesn't name must not remain
// from before.
template <std::vector<NamedSwitch> S::*list>
void ReplaceSwitches(S &s, const QString &value) {
    (s.*list).clear();
    ReadValue(value, s.*list);
}

// Replaces the whole list as well. The number of ports passed here has to be the one that the
// table's writer passes to DeviceConfigsText.
void ReplaceDeviceConfigs(S &s, const QString &value) {
    s.deviceConfigs.clear();
    ReadDeviceConfigs(value, s.deviceConfigs, kDevicePorts);
}

/// In the order of the file.
const std::vector<SettingsKey<S>> &Keys() {
    // Built at the first call and kept. The lambdas capture nothing and get the settings passed
    // in, so one table does for every CAppSettings.
    static const std::vector<SettingsKey<S>> keys{
        {"Geometry", [](auto &s, auto &f) { f.Rect(s.geometry); }},
        LanguageKey<S>(),
        {"Wizard",
         [](auto &s, auto &f) {
             // Fields are given without names, so their order alone tells them apart. Swapping two
             // of them, or putting a new one in between, would read existing files into the wrong
             // members; this goes for the other field lists too.
             f.Flag(s.wizard.showStartPage);
             f.Flag(s.wizard.showDevicesPage);
             f.Flag(s.wizard.useUsb);
             f.Flag(s.wizard.useEthernet);
             f.Flag(s.wizard.useInternet);
         }},
        {"Unicast", ReadUnicast, WriteUnicast},
        LastFilesKey<S>(),
        {"AutoSave", [](auto &s, auto &f) { f.Flag(s.autoSave); }},
        {"LowRate", [](auto &s, auto &f) { f.Flag(s.lowRate); }},
        {"DmxMode",
         [](auto &s, auto &f) {
             f.Flag(s.dmx.devices);
             f.Flag(s.dmx.artNet);
             f.Flag(s.dmx.sacn);
         }},
        {"ArtNetConfig", [](auto &s, auto &f) { ArtNetOutFields(s.dmx.artNetOut, f); }},
        {"ArtInConfig", ReadArtNetIn, [](const S &s) -> SettingsValue { return ValueText(s.dmx.artNetIn); }},
        {"sACNConfig",
         [](auto &s, auto &f) {
             f.Int(s.dmx.sacnOut.period, 1, kLongestPeriodMs);
             f.Int(s.dmx.sacnOut.priority, 0, SacnOutSettings::kHighestPriority);
             f.Flag(s.dmx.sacnOut.preview);
             f.Text(s.dmx.sacnOut.unicastAddress);
         }},
        {"sACNMulticast", [](auto &s, auto &f) { f.Flag(s.dmx.sacnOut.multicast); }},
        {"sACNCid", ReadSacnSource, [](const S &s) -> SettingsValue { return s.sacnSource.toString(); }},
        {"sACNInConfig",
         [](auto &s, auto &f) {
             f.Flag(s.dmx.sacnIn.enabled);
             f.Flag(s.dmx.sacnIn.multicast);
             // sACN numbers its universes from 1 to 63999; this range holds as many, counted from
             // 0.
             f.Int(s.dmx.sacnIn.sacnUniverse, 0, kLastSacnUniverse);
             // The program's own universe has no upper limit here, unlike the sACN one above.
             f.Int(s.dmx.sacnIn.universe, 0, FieldReader::kNoMaximum);
         }},
        {"IpConfig",
         [](auto &s, auto &f) {
             f.Text(s.localAddresses.devices);
             f.Text(s.localAddresses.artNet);
             f.Text(s.localAddresses.sacn);
             f.Text(s.localAddresses.remoteServer);
         }},
        LinkCardsKey<S>(),
        {"SpServerConfig",
         [](auto &s, auto &f) {
             // Port 0 is outside the range: for a socket it means that the system picks a free
             // port, which the other side couldn't know.
             f.Int(s.remoteServer.serverPort, 1, kLargestPort);
             f.Int(s.remoteServer.clientPort, 1, kLargestPort);
         }},
        {"StartSpServer", [](auto &s, auto &f) { f.Flag(s.remoteServer.startsWithProgram); }},
        {"Relay",
         [](auto &s, auto &f) {
             f.Text(s.remoteServer.relayAddress);
             f.Text(s.remoteServer.relaySerial);
         }},
        {"AudioConfig",
         [](auto &s, auto &f) {
             f.Text(s.audioDevices.input);
             f.Text(s.audioDevices.output);
         }},
        {"MidiInConfig", ReplaceSwitches<&S::midiIn>, [](const S &s) -> SettingsValue { return ValueText(s.midiIn); }},
        {"MidiOutConfig", ReplaceSwitches<&S::midiOut>,
         [](const S &s) -> SettingsValue { return ValueText(s.midiOut); }},
        {"RS232",
         [](auto &s, auto &f) {
             f.Int(s.rs232.baudRate);
             f.Int(s.rs232.byteSize);
             f.Int(s.rs232.parity);
             f.Int(s.rs232.stopBits);
         }},
        {"BpmOpt",
         [](auto &s, auto &f) {
             f.Flag(s.beat.enabled);
             f.Flag(s.beat.showsOptions);
             f.Int(s.beat.source, 0, kLastBeatSource);
             f.Int(s.beat.minBpm, 0, kFastestBeat);
             f.Int(s.beat.maxBpm, 0, kFastestBeat);
             f.Int(s.beat.lowHz, 0, kHighestHz);
             f.Int(s.beat.highHz, 0, kHighestHz);
             f.Int(s.beat.bpm, 0, kFastestBeat);
             f.Int(s.beat.threshold, 0, 100);
             f.Int(s.beat.gain, -9, 9);
         }},
        {"BpmTriggers", '#',
         [](auto &s, auto &f) {
             // Each trigger is handed over as a whole with Own, not as a single flag or number,
             // and this entry gives a '#' along with its fields.
             f.Own(s.beatTriggers.onOff);
             f.Own(s.beatTriggers.tap);
             f.Own(s.beatTriggers.slider);
         }},
        {"PlayerTypes",
         [](auto &s, auto &f) {
             f.Int(s.playerTypes.sound, 1, 3);
             f.Int(s.playerTypes.video, 1, 2);
         }},
        {"PTPrecision", [](auto &s, auto &f) { f.Int(s.ptPrecision, 1, 10); }},
        {"NbDmxRows", [](auto &s, auto &f) { f.Int(s.nbDmxRows, 1, 16); }},
        {"NbChannels", [](auto &s, auto &f) { f.Int(s.nbChannels, 1, kUniverseChannels); }},
        {"ClrPickDisplay",
         [](auto &s, auto &f) {
             // Ends at ColorPalette, while lastMode may also be WhitePalette. GetColorPickerMode
             // relies on this: it falls back on lastColorMode just when the white palette can't be
             // shown.
             f.Int(s.colorPicker.lastColorMode, S::ColorCircle, S::ColorPalette);
             f.Int(s.colorPicker.lastMode, S::ColorCircle, S::WhitePalette);
         }},
        ValueKey<S, &S::colorPresets>("ClrPresets"),
        {"SaTriggers", [](auto &s, auto &f) { f.Flag(s.dmx.saTriggers); }},
        ValueKey<S, &S::summerDates>("SumWinDates"),
        {"DevicesOpen", ReplaceSwitches<&S::devicesOpen>,
         [](const S &s) { return s.devicesOpen.empty() ? SettingsValue() : ValueText(s.devicesOpen); }},
        {"DevicesInUse", ReplaceSwitches<&S::devicesInUse>,
         [](const S &s) { return s.devicesInUse.empty() ? SettingsValue() : ValueText(s.devicesInUse); }},
        {"SerialPorts", ReplaceSwitches<&S::serialPorts>,
         [](const S &s) { return s.serialPorts.empty() ? SettingsValue() : ValueText(s.serialPorts); }},
        {"DevicesConfig", ReplaceDeviceConfigs,
         [](const S &s) { return DeviceConfigsText(s.deviceConfigs, kDevicePorts); }},
    };
    return keys;
}

}  // namespace

CTriggerSet CommandTrigger() {
    TriggerOptions options;
    options.hasOutput = options.fullRange = true;
    return CTriggerSet(options);
}

CAppSettings::CAppSettings() {
    dmx.artNetIn.shortName = ProductName();
    dmx.artNetIn.longName = QStringLiteral("%1 - %2").arg(BrandName(), ProductName());
    beatTriggers.onOff = beatTriggers.tap = CommandTrigger();
    // No setting has been read at this point, so the slider starts with the default range of the
    // beat.
    beatTriggers.slider.Init(beat.minBpm, beat.maxBpm);
    colorPresets.fill(kWhitePreset);
}

bool CAppSettings::Read(const QString &key, const QString &value) {
    return ReadSetting(Keys(), *this, key, value);
}

// For DevicesOpen, DevicesInUse and SerialPorts an empty list gives an empty SettingsValue instead
// of a text; the MIDI lists give their text in either case.
void CAppSettings::Write(SettingsLines &lines) const {
    AddSettings(Keys(), *this, lines);
}

bool CAppSettings::IsDeviceOpen(const QString &serial) const {
    return IsSwitchedOn(devicesOpen, serial);
}

int CAppSettings::GetColorPickerMode(bool color, bool white, bool hotWhite) const {
    if (!color) {
        return WhitePalette;
    }
    // The white palette needs both whites. With colour and white but no hot white, a last mode of
    // WhitePalette gives lastColorMode; nothing stored changes, so the palette is back as soon as
    // both whites are there.
    return colorPicker.lastMode == WhitePalette && !(white && hotWhite) ? colorPicker.lastColorMode
                                                                        : colorPicker.lastMode;
}
