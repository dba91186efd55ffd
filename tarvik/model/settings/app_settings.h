#pragma once

#include <QtCore/QPoint>
#include <QtCore/QRect>
#include <QtCore/QStringList>
#include <QtCore/QVector>
#include <QtGui/QRgb>
#include <array>

#include "common/base/color_math.h"
#include "common/base/connection.h"
#include "common/files/settings_records.h"
#include "common/files/settings_text.h"
#include "common/standalone/summer_dates.h"
#include "common/triggers/trigger_set.h"
#include "tarvik/model/forward.h"

/// The program's settings, as plain values that anybody reads and changes. Only the GUI thread does: the DMX thread
/// gets copies. The windows apply fonts, places and the language. COptionsStore reads and writes the file.
class CAppSettings {
public:
    explicit CAppSettings(const QString &settingsPath);
    Q_DISABLE_COPY(CAppSettings)

    /// Takes one line of the file. False when the key isn't one of these; a value in the wrong form changes nothing.
    bool Read(const QString &key, const QString &value);
    void Write(SettingsLines &lines) const;
    /// That of the system, when the file names none.
    void SetDefaultLanguage();

    bool IsDeviceOpen(const QString &name) const;  // true for one that isn't known yet

    // --- Texts of channel lists and colours

    /// "1-8+12" adds 0 to 7 and 11. What can't be read adds nothing.
    static void ParseChannelList(const QString &text, QVector<int> &channels);
    static QString ChannelListToText(const QVector<int> &channels);
    static QString ColorToText(const Rgbw &color);  // "255|0|0|0"
    static Rgbw TextToColor(const QString &text);

    // --- Start-up

    struct {
        bool showStartPage = true, showDevicesPage = true, useUsb = false, useEthernet = false;
    } wizard;
    struct {
        bool openAtStart = true;
        QString path;
        QStringList recent;  // at most kRecentShows are read
    } lastShow;
    static constexpr int kRecentShows = 5;
    struct Font {
        QString family;
        int size = 9;  // points; fits the desk's low rows
    };
    Font themeFont;
    Font defaultFont;  // of the platform's family; not stored
    QRect geometry;    // of the main window
    bool stayOnTop = false;
    bool autoSave = false;

    // --- Universes and views

    int nbUniverses = 4;  // 1 to 128; holds from the next start
    int nbChannels = 64;  // faders on one page
    int nbDmxRows = 16;
    int ptPrecision = 8;     // 1 to 10
    int viewRender2D = 2;    // 1 to 4
    bool whiteAuto = false;  // colour presets set white too; key "WChanAuto"
    int whiteMode = 0;       // how effects make white: 0 as they are, else a WhiteMode; not stored

    // --- Output, input and network

    enum DmxMode { Interfaces, ArtNet, InterfacesAndArtNet };
    int dmxMode = Interfaces;
    bool saTriggers = false;  // buttons of the interfaces are triggers
    ArtNetOutSettings artNetOut;
    ArtNetInSettings artNetIn;
    struct {
        QString devices, artNet, link3D = QStringLiteral("127.0.0.1"), remoteServer;
    } localAddresses;     // of this computer; key "IpConfig"
    LinkCards linkCards;  // that have these addresses
    struct {
        int serverPort = 8093, clientPort = 8094;
    } remoteServer;
    static constexpr QLatin1String kFirstKey{"5082617394"}, kFirstPassword{"zqw"};
    struct {
        int mode = 0;  // 0 access point, 2 joins a network
        QString apSsid = QStringLiteral("ssid");
        bool apKeyOn = true;
        QString apKey = kFirstKey;
        QString spareSsid = QStringLiteral("ssid"), spareKey = kFirstKey;  // only kept
        QString ssid = QStringLiteral("ssid"), password = kFirstPassword;
        quint8 security = 2, keyType = 1;
        bool dhcp = true;
        QString address = QStringLiteral("192.168.0.2"), mask = QStringLiteral("255.255.255.0"),
                gateway = QStringLiteral("192.168.0.1");
    } wireless;  // of the interfaces; key "NetworkConfig"
    std::vector<DeviceConfig> deviceConfigs;
    std::vector<NamedSwitch> devicesOpen;
    std::vector<NamedSwitch> devicesInUse;  // now or last time; on for those on the network
    std::vector<NamedSwitch> midiIn, midiOut;
    std::vector<NamedSwitch> serialPorts;  // that are switched off

    // --- Sound, video and beats

    struct {
        QString input, output;
    } audioDevices;
    struct {
        int sound = 3, video = 1;
    } playerTypes;
    struct {
        int period = 40;    // ms between two frames
        bool spare = true;  // only kept
        bool stopAfterTime = false;
        int seconds = 60;
        bool stopAfterCount = false;
        int count = 100;
    } videoRecording;
    struct {
        int period = 40;         // ms, the shortest step
        bool timeAsFade = true;  // steps fade for their time, else they wait
        bool waitFirstChange = false;
        bool stopAfterTime = false;
        int seconds = 60;
        bool stopAfterCount = false;
        int count = 100;
    } dmxRecording;
    struct ChannelRange {
        int first = 0, last = 511;
    };
    std::array<ChannelRange, 128> recordedChannels;  // by universe; not stored

    enum BeatSource { AutomaticBeats, ThresholdBeats, ManualBeats, PressedBeats };
    struct {
        bool enabled = false;
        bool levelDisplay = false;
        int mode = AutomaticBeats;
        int minBpm = 0, maxBpm = 200, bpm = 60;
        int threshold = 50;  // percent
        int gain = 0;        // -9 to 9
    } beat;
    double BeatPeriod() const;  // ms
    struct {
        CTriggerSet onOff, manual, press, fader;
    } beatTriggers;

    // --- Presets and stand-alone devices

    std::array<QRgb, 16> colorPresets;
    std::array<QPoint, 10> positionPresets;  // 0 to 65535
    struct OffsetPreset {
        int pan = 0, tilt = 0, reference = 0;
    };
    std::array<OffsetPreset, 10> offsetPresets;
    std::array<quint8, 6> saModes{0, 1, 2, 3, 4, 5};
    std::array<QRgb, 8> saColors{0xFF0000FF, 0xFFFF00FF, 0xFFFF0000, 0xFFFFFF00,
                                 0xFF00FF00, 0xFF00FFFF, 0xFFFFFFFF, 0xFF8CE6FF};
    CSummerDates summerDates;

    // --- While the program runs; not stored

    const QString settingsPath;
    bool languageFound = false;     // the file named one, which is current now
    ConnectionErrors errorFlags;    // shown by the main window
    bool triggerInputFlag = false;  // a check box of the trigger dialog
    bool restartArtNet = false, restart3DLink = false, restartRemoteServer = false;  // on a new address
};
