#include "common/devices/standalone/sa_codec.h"

#include <QDataStream>
#include <algorithm>

#include "common/base/text_encoding.h"
#include "common/devices/models/device_catalogue.h"

namespace {

constexpr int kLevels = 16;
constexpr int kNameLength = 32;
constexpr quint16 kNoTime = 0x00FF;
constexpr int kMillennium = 2000;

}  // namespace

SaModel::SaModel(const CDeviceRecord &record)
    : featureLevel(record.featureLevel),
      typeCode(record.typeCode),
      channelStepRow(record.saConfig.memoryModel),
      standAlone(record.standAlone),
      hasCard(record.hasCard),
      hasLightSensor(record.hasLightSensor),
      mergeOnly(record.mergeOnly),
      portCount(record.portCount),
      version(record.version),
      onlyContacts(record.modelName == QLatin1String("VNSA TRIG")) {}

// Packed values

quint16 PackDate(const QDate &date, int baseYear) {
    const int year = date.year() - baseYear;
    if (!date.isValid() || year < 0 || year > 15) {
        return kNoPackedDate;
    }
    return quint16(year << 12 | (date.month() - 1) << 8 | (date.day() - 1));
}

bool UnpackDate(quint16 packed, int baseYear, QDate &date) {
    const int year = packed >> 12, month = packed >> 8 & 15, day = packed & 0xFF;
    const QDate unpacked(baseYear + year, month + 1, day + 1);
    if (year == 0 || !unpacked.isValid()) {
        return false;
    }
    date = unpacked;
    return true;
}

quint16 PackTime(const QTime &time) {
    return quint16(time.hour() << 8 | time.minute());
}

std::array<quint8, 3> SplitDate(const QDate &date) {
    return {quint8(date.year() - kMillennium), quint8(date.month()), quint8(date.day())};
}

quint16 PackFlags16(const std::array<bool, 12> &flags) {
    quint16 packed = 0x8000;
    for (size_t i = 0; i < flags.size(); ++i) {
        packed = quint16(packed | flags[i] << i);
    }
    return packed;
}

quint8 PackFlags8(const std::array<bool, 7> &flags) {
    quint8 packed = 0;
    for (size_t i = 0; i < flags.size(); ++i) {
        packed = quint8(packed | flags[i] << i);
    }
    return packed;
}

quint8 WeekdayBit(int dayOfWeek) {
    return dayOfWeek >= 1 && dayOfWeek <= 7 ? quint8(1 << (dayOfWeek - 1)) : 0;
}

bool HasSplitDates(int featureLevel) {
    return featureLevel == 10 || featureLevel == 13;
}

int SaBaseYear(int featureLevel) {
    return featureLevel == 11 || featureLevel == 12 ? 2020 : 2010;
}

// Options

namespace {

enum OptionLayout { kNoOptions, kChannelCodes, kChannelCodesAndStarts, kWide, kNarrow };

struct OptionBlock {
    OptionLayout layout;
    int length;
};

constexpr OptionBlock kOptionBlocks[kLevels] = {
    {kNoOptions, 0},    {kChannelCodes, 5}, {kChannelCodes, 6},
    {kChannelCodes, 5}, {kChannelCodes, 6}, {kChannelCodesAndStarts, 7},
    {kChannelCodes, 6}, {kWide, 11},        {kWide, 19},
    {kWide, 19},        {kWide, 19},        {kWide, 24},
    {kWide, 24},        {kWide, 24},        {kChannelCodes, 6},
    {kNarrow, 8},
};

const OptionBlock &OptionBlockOf(int featureLevel) {
    return kOptionBlocks[featureLevel >= 0 && featureLevel < kLevels ? featureLevel : 0];
}

/// Raises the count to the one that the code stands for.
int ChannelCode(int row, int &count) {
    const auto &counts = kSaChannelTable[std::clamp(row, 0, int(std::size(kSaChannelTable)) - 1)];
    const auto found = std::lower_bound(std::begin(counts), std::end(counts) - 1, count);
    count = *found;
    return int(found - std::begin(counts));
}

int ChannelsOfCode(int row, int code) {
    return kSaChannelTable[std::clamp(row, 0, int(std::size(kSaChannelTable)) - 1)][code & 15];
}

}  // namespace

int SaOptionsLength(int featureLevel) {
    return OptionBlockOf(featureLevel).length;
}

quint8 SaOptionFlags(const SaOptions &options) {
    return quint8((options.portConfig & 3) << 6 | options.summerTime << 5 | options.slave << 4 | options.merge << 3 |
                  options.desynchro << 2 | options.ltp << 1 | int(options.noRelease));
}

namespace {

void SetOptionFlags(quint8 flags, SaOptions &options) {
    options.portConfig = flags >> 6;
    options.summerTime = flags & 0x20;
    options.slave = flags & 0x10;
    options.merge = flags & 8;
    options.desynchro = flags & 4;
    options.ltp = flags & 2;
    options.noRelease = flags & 1;
}

}  // namespace

QByteArray SaOptionsHeader(const SaOptions &options) {
    QByteArray block;
    QDataStream out(&block, QIODevice::WriteOnly);
    out << quint16(options.channels[0]) << quint16(options.channels[1]) << quint16(options.sceneCount);
    out << SaOptionFlags(options) << quint8(options.slaveNumber) << options.displayOff;
    for (const int scene : options.startScenes) {
        out << quint16(options.slave ? 0 : scene);
    }
    out << options.option41 << quint8(options.deviceIndex) << quint8(options.deviceCount) << quint8(0)
        << options.msActive;
    return block;
}

QByteArray EncodeSaOptions(const SaModel &model, SaOptions &options) {
    const OptionBlock &form = OptionBlockOf(model.featureLevel);
    if (form.layout == kNoOptions) {
        return {};
    }
    if (form.layout == kWide) {
        return SaOptionsHeader(options).left(form.length);
    }

    QByteArray block;
    QDataStream out(&block, QIODevice::WriteOnly);
    const quint8 flags = SaOptionFlags(options);
    const int startScene = options.slave ? 0 : options.startScenes[0];
    if (form.layout == kNarrow) {
        out << quint16(options.channels[0]) << quint16(options.channels[1]) << quint8(options.sceneCount)
            << quint8(startScene) << flags << quint8(options.slaveNumber);
        return block;
    }

    const int code1 = ChannelCode(model.channelStepRow, options.channels[0]);
    const int code2 = ChannelCode(model.channelStepRow, options.channels[1]);
    out << quint8(code1 << 4 | code2) << quint8(options.sceneCount);
    if (form.layout == kChannelCodesAndStarts) {
        out << quint8(flags & ~8) << quint8(options.slaveNumber);
        for (size_t i = 0; i < 3; ++i) {
            out << quint8(options.startScenes[i]);
        }
    } else {
        out << quint8(startScene) << flags << quint8(options.slaveNumber) << options.displayOff;
    }
    return block.left(form.length);
}

bool DecodeSaOptions(const SaModel &model, const QByteArray &block, SaOptions &options) {
    const OptionBlock &form = OptionBlockOf(model.featureLevel);
    if (form.layout == kNoOptions || block.size() < form.length) {
        return false;
    }
    const auto byte = [&](int at) { return quint8(block[at]); };
    const auto word = [&](int at) { return byte(at) << 8 | byte(at + 1); };
    options.isBlank = word(0) == 0xFFFF;

    if (form.layout == kWide || form.layout == kNarrow) {
        options.channels = {word(0), word(2)};
        SetOptionFlags(byte(6), options);
        options.slaveNumber = byte(7);
        if (form.layout == kNarrow) {
            options.sceneCount = byte(4);
            options.startScenes[0] = byte(5);
            return true;
        }
        options.sceneCount = word(4);
        options.displayOff = byte(8);
        for (int i = 0; i < kSaAreas && 10 + 2 * i < form.length; ++i) {
            options.startScenes[size_t(i)] = word(9 + 2 * i);
        }
        if (form.length > 19) {
            options.option41 = byte(19);
            options.deviceIndex = byte(20);
            options.deviceCount = byte(21);
            options.msActive = byte(23);
        }
        return true;
    }

    options.channels = {ChannelsOfCode(model.channelStepRow, byte(0) >> 4),
                        ChannelsOfCode(model.channelStepRow, byte(0))};
    options.sceneCount = byte(1);
    if (form.layout == kChannelCodesAndStarts) {
        const bool merge = options.merge;
        SetOptionFlags(byte(2), options);
        options.merge = merge;
        options.slaveNumber = byte(3);
        for (int i = 0; i < 3; ++i) {
            options.startScenes[size_t(i)] = byte(4 + i);
        }
        return true;
    }
    options.startScenes[0] = byte(2);
    SetOptionFlags(byte(3), options);
    options.slaveNumber = byte(4);
    if (form.length > 5) {
        options.displayOff = byte(5);
    }
    return true;
}

// Scenes

int SaButtonCount(int typeCode) {
    if (typeCode == 10) {
        return 10;
    }
    const bool hasButtons = (typeCode >= 12 && typeCode <= 15) || typeCode == 18 || typeCode == 19;
    return hasButtons ? 80 : 0;
}

void LimitSaTrigger(const CDeviceRecord &record, SaTrigger &trigger) {
    if (trigger.button > SaButtonCount(record.typeCode)) {
        trigger.button = 0;
    }
    // Closed contacts are the bits of the number.
    if (!record.hasContacts || trigger.contact >= 1 << ContactCount(record)) {
        trigger.contact = 0;
    }
    if (trigger.contact == 0 || !record.hasContactTypes) {
        trigger.contactType = 0;
    }
    if (!record.hasRemote) {
        trigger.remote = 0;
    }
    if (!record.hasDmxInTrigger) {
        trigger.dmxInput = 0;
    }
    if (!record.hasLightSensor) {
        trigger.startLight = trigger.stopLight = trigger.startSensitivity = trigger.stopSensitivity = 0;
    }
}

QByteArray SaSceneName(const QString &name) {
    return CutUtf8(name, kNameLength - 1).leftJustified(kNameLength, '\0');
}

QByteArray SaRepetition(const SaScene &scene) {
    if (!scene.repeats) {
        return QByteArray(3, '\0');
    }
    const quint16 months = PackFlags16(scene.months);
    return QByteArray(1, char(months >> 8)) + char(months) + char(PackFlags8(scene.weekdays));
}

namespace {

bool HasWideHeader(int featureLevel) {
    return featureLevel == 9 || featureLevel == 10 || featureLevel == 12 || featureLevel == 13;
}

}  // namespace

int MostSaLoops(int featureLevel) {
    return HasWideHeader(featureLevel) ? 0xFFFF : 0xFF;
}

QByteArray EncodeSaSceneHeader(int featureLevel, const SaScene &scene) {
    const SaTrigger &trigger = scene.trigger;
    QByteArray block;
    QDataStream out(&block, QIODevice::WriteOnly);
    if (HasWideHeader(featureLevel)) {
        out << quint16(scene.number) << quint16(scene.fadeIn) << quint16(scene.loops) << quint16(scene.nextScene);
    } else {
        out << quint8(scene.number) << quint16(scene.fadeIn) << quint8(scene.loops) << quint8(scene.nextScene);
    }
    out << quint8(scene.endMode) << quint16(scene.stepCount);
    out.writeRawData(SaRepetition(scene).constData(), 3);

    const quint8 contactType = quint8(trigger.contactType), area = quint8(scene.area);
    const quint8 restart = trigger.restart, noRelease = trigger.noRelease;
    switch (featureLevel) {
        case 5:
            out << area;
            break;
        case 6:
        case 14:
            out << contactType << restart;
            break;
        case 15:
            out << contactType << restart << noRelease;
            break;
        case 7:
        case 8:
        case 9:
        case 10:
        case 11:
        case 12:
        case 13:
            out << contactType << restart << area << noRelease;
            break;
        default:
            break;
    }
    if (featureLevel == 5 || (featureLevel >= 11 && featureLevel <= 13)) {
        block += SaSceneName(scene.name);
    }
    return block;
}

namespace {

quint16 TriggerTime(const QTime &time) {
    return time.isValid() ? PackTime(time) : kNoTime;
}

}  // namespace

QByteArray EncodeSaTrigger(const SaModel &model, const SaTrigger &trigger) {
    const int level = model.featureLevel;
    const bool isSplit = HasSplitDates(level);
    const bool isOld = level <= 5 || level >= 14;
    QByteArray block;
    QDataStream out(&block, QIODevice::WriteOnly);

    if (!isOld) {
        out << quint8(trigger.contact) << quint8(trigger.button);
    } else if (model.onlyContacts) {
        out << quint8(trigger.contact);
    } else {
        out << quint8((trigger.button & 15) << 4 | (trigger.contact & 15));
    }
    out << trigger.dmxInput << quint8(trigger.remote);

    const auto putDate = [&](const QDate &date) {
        if (isSplit) {
            for (const quint8 byte : date.isValid() ? SplitDate(date) : std::array<quint8, 3>()) {
                out << byte;
            }
        } else {
            out << quint16(date.isValid() ? PackDate(date, SaBaseYear(level)) : 0);
        }
    };
    putDate(trigger.startDate);
    out << TriggerTime(trigger.startTime);
    putDate(trigger.endDate);
    out << TriggerTime(trigger.endTime);
    if (level == 1 || level == 3) {
        return block;
    }

    for (const int day : {trigger.dayStart, trigger.dayStop}) {
        out << quint8(isSplit ? day + 1 : std::max(day, 0));
    }
    if (model.hasLightSensor) {
        out << quint16(trigger.startLight) << quint8(trigger.startSensitivity);
        out << quint16(trigger.stopLight) << quint8(trigger.stopSensitivity);
    }
    return block;
}

// Clock

namespace {

int ClockYear(int featureLevel) {
    return featureLevel == 11 || featureLevel == 12 ? 2020 : kMillennium;
}

}  // namespace

int SaClockLength(int featureLevel) {
    return featureLevel >= 10 && featureLevel <= 13 ? 6 : 5;
}

QByteArray EncodeSaClock(int featureLevel, const SaClock &clock) {
    if (!clock.date.isValid() || !clock.time.isValid()) {
        return {};
    }
    QByteArray block;
    QDataStream out(&block, QIODevice::WriteOnly);
    if (SaClockLength(featureLevel) == 6) {
        const int year = clock.date.year() - ClockYear(featureLevel);
        if (year < 0 || year > 255) {
            return {};
        }
        out << quint8(year) << quint8(clock.date.month()) << quint8(clock.date.day()) << PackTime(clock.time)
            << quint8(clock.time.second());
        return block;
    }
    const quint16 date = PackDate(clock.date, SaBaseYear(featureLevel));
    if (date == kNoPackedDate) {
        return {};
    }
    out << date << WeekdayBit(clock.date.dayOfWeek()) << PackTime(clock.time);
    return block;
}

SaClock DecodeSaClock(int featureLevel, const QByteArray &block) {
    SaClock clock;
    if (block.size() < SaClockLength(featureLevel)) {
        return clock;
    }
    const auto byte = [&](int at) { return quint8(block[at]); };
    if (SaClockLength(featureLevel) == 6) {
        clock.date = QDate(ClockYear(featureLevel) + byte(0), byte(1), byte(2));
        clock.time = QTime(byte(3), byte(4), byte(5));
    } else {
        UnpackDate(quint16(byte(0) << 8 | byte(1)), SaBaseYear(featureLevel), clock.date);
        clock.time = QTime(byte(3), byte(4));
    }
    return clock;
}

QByteArray EncodeSummerDates(int featureLevel, const CSummerDates &dates, int currentYear) {
    QByteArray block;
    QDataStream out(&block, QIODevice::WriteOnly);
    const bool isSplit = HasSplitDates(featureLevel);
    const int baseYear = SaBaseYear(featureLevel);
    const int first = isSplit ? CSummerDates::FirstSentYear(currentYear) : baseYear;
    for (int year = first; year < first + CSummerDates::kYearsSent; ++year) {
        for (const QDate &date : {dates.Of(year).start, dates.Of(year).end}) {
            if (!isSplit) {
                out << PackDate(date, baseYear);
                continue;
            }
            for (const quint8 byte : SplitDate(date)) {
                out << byte;
            }
        }
    }
    return block;
}

// Sizes

qint64 GetSaMemorySize(const SaModel &model, int channels1, int channels2, const std::vector<int> &stepCounts) {
    const int type = model.typeCode;
    const int level = model.featureLevel;
    const qint64 stepSize = channels1 + std::max(channels2, 0) + 4;

    struct Rule {
        qint64 base;
        int sceneExtra;
        bool inBlocks;  // each scene takes whole blocks
    };
    constexpr qint64 kTables = 10752;
    Rule rule = {kTables, 16, true};
    qint64 levelSize = stepSize;
    if (type >= 1 && type <= 8) {
        levelSize = stepSize + (channels2 < 1 ? 0 : 4);
        rule = {levelSize + 16, 16, false};
    } else if (type == 9 || type == 15 || type == 19) {
        rule = level == 12 || level == 13 ? Rule{0, 64, false} : Rule{kTables, 16, false};
    } else if (type == 10 || type == 11 || type == 16 || type == 17) {
        rule = {8704, 15, true};
    } else if ((type == 13 || type == 14) && (level == 9 || level == 10)) {
        rule = {0, 32, true};
    } else if (type == 18) {
        rule = {0, 64, false};
    }

    constexpr qint64 kBlock = 512;
    qint64 size = rule.base;
    const size_t count = std::min(stepCounts.size(), size_t(SceneLimit(type)));
    for (size_t i = 0; i < count; ++i) {
        const qint64 scene = levelSize * std::min(stepCounts[i], model.MaxSteps()) + rule.sceneExtra;
        size += rule.inBlocks ? (scene + kBlock - 1) / kBlock * kBlock : scene;
    }
    return size;
}
