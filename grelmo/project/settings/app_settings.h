#pragma once

#include <QRect>
#include <QRgb>
#include <QStringList>
#include <QUuid>

#include "common/base/connection.h"
#include "common/files/settings_text.h"
#include "common/standalone/summer_dates.h"
#include "common/triggers/trigger_set.h"
#include "grelmo/project/settings/dmx_settings.h"

/// The settings of start-up, outputs, networks, devices and beats, as plain values that anybody reads and changes;
/// nothing announces a change. GUI thread only: the DMX thread gets a copy of `dmx` with each frame. COptionsStore
/// reads and writes the file.
class CAppSettings {
public:
    CAppSettings();
    Q_DISABLE_COPY(CAppSettings)

    /// Takes one line of the file. False when the key isn't one of these; a value in the wrong form changes nothing.
    bool Read(const QString &key, const QString &value);
    void Write(SettingsLines &lines) const;

    bool IsDeviceOpen(const QString &serial) const;  // true for one that isn't known yet

    enum ColorPickerMode { ColorCircle, ColorPalette, WhitePalette };
    /// With which the colour window opens for a fixture that has these channels.
    int GetColorPickerMode(bool color, bool white, bool hotWhite) const;

    // --- Start-up
    struct {
        bool showStartPage = true, showDevicesPage = true, useUsb = false, useEthernet = false;
        bool useInternet = false;  // only kept: this program reaches no interfaces there
    } wizard;
    struct {
        bool on = false;
        QStringList addresses;
    } unicast;  // Ethernet interfaces are asked at these addresses, in place of a call to all
    struct {
        bool openAtStart = true;
        QString path;
        QStringList recent;
    } lastShow;
    QRect geometry;  // of the main window
    bool autoSave = false;

    // --- Output, input and network
    DmxSettings dmx;
    bool lowRate = false;  // holds from the next start
    QUuid sacnSource = QUuid::createUuid();
    struct {
        QString devices, artNet, sacn, remoteServer;
    } localAddresses;     // of this computer
    LinkCards linkCards;  // that have these addresses
    struct {
        int serverPort = 8093, clientPort = 8094;
        bool startsWithProgram = false;
        QString relayAddress, relaySerial;  // empty for none
    } remoteServer;
    std::vector<DeviceConfig> deviceConfigs;
    std::vector<NamedSwitch> devicesOpen;
    std::vector<NamedSwitch> devicesInUse;  // now or last time; on for those on the network
    std::vector<NamedSwitch> midiIn, midiOut;
    std::vector<NamedSwitch> serialPorts;  // that are switched off
    struct {
        int baudRate = 9600, byteSize = 8;
        int parity = 0;    // none, odd, even, mark, space
        int stopBits = 0;  // one, one and a half, two
    } rs232;

    // --- Sound, video and beats
    struct {
        QString input, output;
    } audioDevices;
    struct {
        int sound = 3, video = 1;
    } playerTypes;
    struct {
        bool enabled = false;
        bool showsOptions = true;
        int source = 1;  // a BpmMode
        int minBpm = 0, maxBpm = 200;
        int lowHz = 100, highHz = 860;
        int bpm = 60;
        int threshold = 50;  // percent
        int gain = 0;        // -9 to 9
    } beat;
    struct {
        CTriggerSet onOff, tap, slider;
    } beatTriggers;

    // --- Controls. Colours are stored ones: red in the lowest byte, white in the highest.
    int ptPrecision = 8;  // 1 to 10
    int nbDmxRows = 16;   // of the levels monitor
    int nbChannels = 64;  // faders on one page
    struct {
        int lastColorMode = ColorCircle, lastMode = ColorCircle;
    } colorPicker;
    std::array<QRgb, 10> colorPresets;
    CSummerDates summerDates;

    // --- While the program runs; not stored
    bool languageFound = false;   // the file named one, which is current now
    ConnectionErrors errorFlags;  // shown by the main window
    int beatPeriodMs = 1000;
};

/// The set of a command, such as the time line's Play.
CTriggerSet CommandTrigger();
