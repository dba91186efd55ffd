#pragma once

#include <QDateTime>
#include <QString>
#include <array>
#include <vector>

#include "common/base/universe.h"
#include "common/standalone/sa_areas.h"
#include "common/standalone/summer_dates.h"

class CSaTimeTrigger;
struct CSaConfig;

// A show as stand-alone interfaces keep it, in their memory or on a card.

inline constexpr int kSaSlots = 1023;      ///< scene 0 is black, the others are the user's
inline constexpr int kSaTickMs = 40;       ///< unit of all times
inline constexpr int kSaMaxTicks = 64500;  ///< of a step's fade and wait
inline constexpr int kSaChannelPairs = 256;

struct SaOptions {
    bool isBlank = false;              ///< read from an interface that was never written
    std::array<int, 2> channels = {};  ///< of each output; of the input where the second port is one
    int sceneCount = 0;
    int portConfig = 0;  ///< 0 one output, 1 two outputs, 2 one output and one input
    bool merge = false;  ///< the input goes into the output
    bool slave = false;
    int slaveNumber = 0;
    bool desynchro = false;
    bool ltp = false;
    bool noRelease = false;
    bool summerTime = false;
    quint8 displayOff = 0;
    quint8 option41 = 0;  ///< kept as read from the interface
    int deviceIndex = 0;  ///< among those written together
    int deviceCount = 0;
    quint8 msActive = 0;
    std::array<int, kSaAreas> startScenes = {};  ///< 0 none; slaves have none
};

/// What starts a scene. Dates and times that aren't valid count as none.
struct SaTrigger {
    int button = 0;  ///< from 1, as contact and remote; 0 none
    int contact = 0;
    int contactType = 0;
    int remote = 0;
    quint16 dmxInput = 0;  ///< channel, then level in the low byte
    bool restart = false;
    bool noRelease = false;
    QDate startDate, endDate;
    QTime startTime, endTime;
    int dayStart = -1;  ///< day of the month from 0; -1 none
    int dayStop = -1;
    int startLight = 0, stopLight = 0;
    int startSensitivity = 0, stopSensitivity = 0;
};

struct SaScene {
    int number = 0;
    int fadeIn = 0;  ///< ticks
    int loops = 0;
    int nextScene = 0;  ///< 0 none
    int endMode = 0;
    int stepCount = 0;                  ///< frames in an Art-Net show
    bool repeats = false;               ///< on the chosen days
    std::array<bool, 12> months = {};   ///< January first
    std::array<bool, 7> weekdays = {};  ///< Monday first
    int area = 0;
    QString name;
    SaTrigger trigger;
};

struct SaAreaRange {
    int first = 0, last = 0;
};

/// What the interface's own pages and colours have to know about the fixtures of one output.
struct SaOutputChannels {
    /// Addresses from 1 of the 16-bit channels, coarse and fine; 0 after the last pair.
    std::array<quint16, kSaChannelPairs> coarse = {}, fine = {};
    /// 1 dimmer, 2 red ... 8 white, 0 other; bit 7 for marked channels.
    std::array<quint8, kUniverseChannels> kinds = {};
};
inline constexpr quint8 kSaMarkedChannel = 0x80;

struct SaShow {
    SaOptions options;
    std::vector<SaScene> scenes;                       ///< without the black one
    std::array<SaAreaRange, kSaAreas> areas;           ///< scene numbers that belong to each area
    std::array<std::array<quint8, 4>, 8> colors = {};  ///< red, green, blue, white
    /// Modes of the buttons; the bytes 8 to 10 hold the mask and the delay of the built-in animations.
    std::array<quint8, 16> buttonModes = {0, 1, 2, 3, 4, 5, 255};
    int buttonModeCount = 6;                       ///< that interfaces get over the link
    bool hasAnimations = false;                    ///< interfaces with built-in animations get their mask too
    std::array<quint8, 17> contactFunctions = {};  ///< contact that starts each function of the interface
    std::array<SaOutputChannels, 2> outputs;
    CSummerDates summerDates;
};

/// Takes over what the user has set for the interface. Older interfaces know few of these settings.
void ApplySaConfig(const CSaConfig &config, bool hasSettings, int maxChannels, SaOptions &options);
/// The other way round: what the interface was written with. Those with mergeOnly have no free second output.
void ReadSaConfig(const SaOptions &options, bool hasSettings, bool mergeOnly, CSaConfig &config);
/// All that starts and ends the scene.
void SetSaTrigger(const CSaTimeTrigger &trigger, SaScene &scene);
