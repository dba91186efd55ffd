#pragma once

#include <QByteArray>

#include "common/devices/device_record.h"
#include "common/standalone/sa_show.h"

// How stand-alone interfaces want their numbers. The layouts depend on the feature level of the interface.

/// What the layouts depend on, copied from a record so that it may be used beside the windows.
struct SaModel {
    explicit SaModel(const CDeviceRecord &record);

    int featureLevel;
    int typeCode;
    int channelStepRow;
    bool standAlone, hasCard, hasLightSensor;
    bool mergeOnly;
    int portCount;
    std::array<quint8, 4> version;
    bool onlyContacts;  ///< its triggers have no buttons

    int MaxSteps() const { return standAlone ? 4096 : 256; }
};

// Packed values

template <class Bytes>
QByteArray ToByteArray(const Bytes &bytes) {
    return QByteArray(reinterpret_cast<const char *>(bytes.data()), int(bytes.size()));
}

inline constexpr quint16 kNoPackedDate = 0xFFFF;

/// Four bits for the year, so that 16 years from the base year on can be told; kNoPackedDate for all others.
quint16 PackDate(const QDate &date, int baseYear);
/// False, and the date stays, when the value holds none. The base year itself counts as none.
bool UnpackDate(quint16 packed, int baseYear, QDate &date);
quint16 PackTime(const QTime &time);
/// Year after 2000, month, day.
std::array<quint8, 3> SplitDate(const QDate &date);
quint16 PackFlags16(const std::array<bool, 12> &flags);
quint8 PackFlags8(const std::array<bool, 7> &flags);
quint8 WeekdayBit(int dayOfWeek);

bool HasSplitDates(int featureLevel);
int SaBaseYear(int featureLevel);

// Blocks of the commands and of the show image

/// The option flags in one byte, the same in all layouts.
quint8 SaOptionFlags(const SaOptions &options);
/// The longest layout of the options, which the others are cut from.
QByteArray SaOptionsHeader(const SaOptions &options);

/// Some interfaces know a few channel counts only: the counts in options are then raised to these.
QByteArray EncodeSaOptions(const SaModel &model, SaOptions &options);
/// What the layout lacks stays. False for a block that is too short.
bool DecodeSaOptions(const SaModel &model, const QByteArray &block, SaOptions &options);
int SaOptionsLength(int featureLevel);

/// How many buttons start scenes, on all its pages.
int SaButtonCount(int typeCode);
/// Leaves out what the interface can't be started by.
void LimitSaTrigger(const CDeviceRecord &record, SaTrigger &trigger);
/// The chosen months and week days: three bytes, all 0 for a scene that doesn't repeat.
QByteArray SaRepetition(const SaScene &scene);
QByteArray EncodeSaSceneHeader(int featureLevel, const SaScene &scene);
int MostSaLoops(int featureLevel);
QByteArray EncodeSaTrigger(const SaModel &model, const SaTrigger &trigger);
/// 32 bytes, the last one 0.
QByteArray SaSceneName(const QString &name);

struct SaClock {
    QDate date;  ///< not valid when the interface has none
    QTime time;
};
/// Empty when the interface can't be told this date.
QByteArray EncodeSaClock(int featureLevel, const SaClock &clock);
int SaClockLength(int featureLevel);
SaClock DecodeSaClock(int featureLevel, const QByteArray &block);

/// Summer time of 16 years. Interfaces with split dates get it from the current year on.
QByteArray EncodeSummerDates(int featureLevel, const CSummerDates &dates, int currentYear);

// Sizes

/// Memory that a show takes in an interface. No second output: channels2 is 0 or less.
qint64 GetSaMemorySize(const SaModel &model, int channels1, int channels2, const std::vector<int> &stepCounts);
