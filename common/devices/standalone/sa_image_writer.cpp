#include "common/devices/standalone/sa_image_writer.h"

#include <QDataStream>
#include <algorithm>
#include <functional>
#include <limits>
#include <numeric>
#include <random>

#include "common/base/universe.h"
#include "common/devices/standalone/sa_codec.h"

namespace {

constexpr int kImageKey = 3;
constexpr int kParts = 64;
constexpr int kSceneHeaderSize = 32;
constexpr int kStepHeaderSize = 4;
constexpr int kButtons = 80, kContacts = 127, kOldRemotes = 10, kRemotes = 20;
constexpr int kContactFunctionsSize = 32;
constexpr quint16 kNoTime = 0xFFFF;

}  // namespace

using SceneTable = std::vector<const SaScene *>;  // by scene number, null for none

CSaImageWriter::CSaImageWriter(QIODevice &device, const DeviceKeys &keys, const SaImagePlan &imagePlan,
                               quint32 orderSeed)
    : out(device), cipher(keys.key[kImageKey]), plan(imagePlan), seed(orderSeed) {}

int CSaImageWriter::HeaderSize(int featureLevel) {
    return HasSplitDates(featureLevel) ? 63152 : 60848;
}

// Bytes

void CSaImageWriter::WriteBlock(const QByteArray &block) {
    const int start = pending.size();
    pending += block;
    pending.append((Aes128::kBlock - block.size() % Aes128::kBlock) % Aes128::kBlock, '\0');
    cipher.Encrypt(pending.data() + start, pending.size() - start);
}

void CSaImageWriter::Flush() {
    isWhole = isWhole && out.write(pending) == pending.size();
    pending.resize(0);
}

// The levels are cut into 64 parts. What no part holds follows as it is.
void CSaImageWriter::WriteLevels(const quint8 *levels, int count) {
    const int size = std::max(count / kParts, 1);
    const int parts = std::min(count, kParts);
    const char *from = reinterpret_cast<const char *>(levels);
    for (int i = 0; i < parts; ++i) {
        pending.append(from + order[size_t(i)] * size, size);
    }
    pending.append(from + parts * size, count - parts * size);
}

namespace {

template <class T>
QByteArray Column(const std::vector<const SaScene *> &byNumber, T none,
                  const std::function<T(const SaScene &)> &value) {
    QByteArray column;
    QDataStream stream(&column, QIODevice::WriteOnly);
    stream.setByteOrder(QDataStream::LittleEndian);
    for (const SaScene *scene : byNumber) {
        stream << (scene ? value(*scene) : none);
    }
    return column;
}

QByteArray Words(const std::vector<int> &values) {
    QByteArray block;
    QDataStream stream(&block, QIODevice::WriteOnly);
    stream.setByteOrder(QDataStream::LittleEndian);
    for (const int value : values) {
        stream << quint16(value);
    }
    return block;
}

// For each area the scene that each key starts. Key 0 is none.
QByteArray KeyTable(const std::vector<SaScene> &scenes, int keys, int SaTrigger::*key) {
    std::vector<int> table(size_t(kSaAreas * (keys + 1)));
    for (const SaScene &scene : scenes) {
        const int pressed = scene.trigger.*key;
        if (pressed > 0 && pressed <= keys && scene.area >= 0 && scene.area < kSaAreas) {
            table[size_t(scene.area * (keys + 1) + pressed)] = scene.number;
        }
    }
    return Words(table);
}

QByteArray DateColumn(const SceneTable &byNumber, bool isSplit, int baseYear, QDate SaTrigger::*date) {
    if (!isSplit) {
        return Column<quint16>(byNumber, kNoPackedDate,
                               [&](const SaScene &scene) { return PackDate(scene.trigger.*date, baseYear); });
    }
    QByteArray column;
    for (const SaScene *scene : byNumber) {
        const QDate day = scene ? scene->trigger.*date : QDate();
        for (const quint8 byte : day.isValid() ? SplitDate(day) : std::array<quint8, 3>{0xFF, 0xFF, 0xFF}) {
            column += char(byte);
        }
    }
    return column;
}

quint16 TimeOrNone(const QTime &time) {
    return time.isValid() ? PackTime(time) : kNoTime;
}

template <class T>
QByteArray NumberColumn(const SceneTable &byNumber, int SaTrigger::*number) {
    return Column<T>(byNumber, 0, [&](const SaScene &scene) { return T(scene.trigger.*number); });
}

}  // namespace

// Header

// The first positions are mixed among themselves, as the shorter output has only these.
void CSaImageWriter::DrawOrder(const SaOptions &options) {
    const auto [low, high] = std::minmax(options.channels[0], options.channels[1]);
    const int count = std::clamp(high, 0, kParts);
    const int first = options.channels[1] > 0 ? std::clamp(low, 0, kParts) : count;
    std::iota(order.begin(), order.end(), 0);
    std::mt19937 random(seed);
    std::shuffle(order.begin(), order.begin() + first, random);
    std::shuffle(order.begin() + first, order.begin() + count, random);

    QByteArray places(kParts, '\0');
    for (int i = 0; i < count; ++i) {
        places[order[size_t(i)]] = char(i);
    }
    WriteBlock(places);
}

void CSaImageWriter::WriteOptions(const SaOptions &options) {
    QByteArray header = SaOptionsHeader(options).leftJustified(32, '\0');
    if (IsArtNet()) {
        header[22] = char(plan.universeCount);
        header[24] = char(plan.firstUniverse);
    }
    WriteBlock(header);
}

bool CSaImageWriter::WriteOffsets(const SaShow &show) {
    qint64 stepSize = kUniverseChannels * plan.universeCount;
    if (!IsArtNet()) {
        stepSize = std::accumulate(plan.outputs.begin(), plan.outputs.end(), kStepHeaderSize);
    }

    std::vector<quint32> offsets(kSaSlots);
    qint64 offset = HeaderSize(plan.featureLevel);
    offsets[0] = quint32(offset);
    if (!IsArtNet()) {
        offset += kSceneHeaderSize + stepSize;
    }
    for (const SaScene &scene : show.scenes) {
        if (scene.number < 1 || scene.number >= kSaSlots || offset > std::numeric_limits<quint32>::max()) {
            return false;
        }
        offsets[size_t(scene.number)] = quint32(offset);
        offset += kSceneHeaderSize + stepSize * scene.stepCount;
    }

    QByteArray block;
    QDataStream stream(&block, QIODevice::WriteOnly);
    stream.setByteOrder(QDataStream::LittleEndian);
    for (const quint32 entry : offsets) {
        stream << entry;
    }
    WriteBlock(block);
    return true;
}

void CSaImageWriter::WriteAreas(const SaShow &show) {
    std::vector<int> ranges, used(2 * kSaAreas);
    for (const SaAreaRange &area : show.areas) {
        ranges.insert(ranges.end(), {area.first, area.last});
    }
    if (show.options.slave) {
        ranges.assign(2 * kSaAreas, 0);
        ranges[1] = kSaSlots;
    }
    for (const SaScene &scene : show.scenes) {
        if (scene.area < 0 || scene.area >= kSaAreas) {
            continue;
        }
        int *const range = &used[size_t(2 * scene.area)];
        if (range[0] == 0) {
            range[0] = scene.number;
        }
        range[1] = scene.number;
    }
    WriteBlock(Words(ranges));
    WriteBlock(Words(used));
}

void CSaImageWriter::WriteSummerDates(const CSummerDates &dates) {
    QByteArray block = EncodeSummerDates(plan.featureLevel, dates, QDate::currentDate().year());
    if (!HasSplitDates(plan.featureLevel)) {
        for (int i = 0; i + 1 < block.size(); i += 2) {
            std::swap(block.data()[i], block.data()[i + 1]);
        }
    }
    WriteBlock(block);
}

void CSaImageWriter::WriteOutputs(const SaShow &show) {
    for (const auto pairs : {&SaOutputChannels::coarse, &SaOutputChannels::fine}) {
        for (const SaOutputChannels &output : show.outputs) {
            WriteBlock(Words({(output.*pairs).begin(), (output.*pairs).end()}));
        }
    }
    for (const SaOutputChannels &output : show.outputs) {
        WriteBlock(ToByteArray(output.kinds));
    }
}

void CSaImageWriter::WriteTriggers(const SceneTable &byNumber) {
    const bool isSplit = HasSplitDates(plan.featureLevel);
    const int baseYear = SaBaseYear(plan.featureLevel);
    WriteBlock(
        Column<quint16>(byNumber, kNoTime, [](const SaScene &scene) { return TimeOrNone(scene.trigger.startTime); }));
    WriteBlock(Column<quint16>(byNumber, kNoTime, [](const SaScene &scene) {
        const bool endsByLight = scene.trigger.startLight != 0 || scene.trigger.stopLight != 0;
        return endsByLight ? kNoTime : TimeOrNone(scene.trigger.endTime);
    }));
    WriteBlock(DateColumn(byNumber, isSplit, baseYear, &SaTrigger::startDate));
    WriteBlock(DateColumn(byNumber, isSplit, baseYear, &SaTrigger::endDate));

    const auto day = [&](int value) { return isSplit ? value + 1 : std::max(value, 0); };
    WriteBlock(Column<quint16>(byNumber, 0, [&](const SaScene &scene) {
        return quint16(day(scene.trigger.dayStart) | day(scene.trigger.dayStop) << 8);
    }));
    WriteBlock(NumberColumn<quint16>(byNumber, &SaTrigger::startLight));
    WriteBlock(NumberColumn<quint16>(byNumber, &SaTrigger::stopLight));
    WriteBlock(NumberColumn<quint8>(byNumber, &SaTrigger::startSensitivity));
    WriteBlock(NumberColumn<quint8>(byNumber, &SaTrigger::stopSensitivity));
}

bool CSaImageWriter::WriteHeader(const SaShow &show) {
    SceneTable byNumber(kSaSlots);
    for (const SaScene &scene : show.scenes) {
        if (scene.number > 0 && scene.number < kSaSlots) {
            byNumber[size_t(scene.number)] = &scene;
        }
    }

    SaOptions options = show.options;
    if (IsArtNet()) {
        options.channels = {kUniverseChannels, kUniverseChannels};
    }
    DrawOrder(options);
    WriteOptions(options);
    WriteBlock(ToByteArray(show.buttonModes));
    if (!WriteOffsets(show)) {
        return isWhole = false;
    }
    WriteAreas(show);
    WriteBlock(KeyTable(show.scenes, kOldRemotes, &SaTrigger::remote));
    WriteBlock(KeyTable(show.scenes, kButtons, &SaTrigger::button));
    WriteBlock(KeyTable(show.scenes, kContacts, &SaTrigger::contact));
    WriteBlock(ToByteArray(show.contactFunctions).leftJustified(kContactFunctionsSize, '\0'));
    WriteBlock(Column<quint16>(byNumber, 0, [](const SaScene &scene) { return scene.trigger.dmxInput; }));
    WriteSummerDates(show.summerDates);

    QByteArray colors;
    for (const auto &color : show.colors) {
        colors += ToByteArray(color);
    }
    WriteBlock(colors);
    WriteOutputs(show);
    WriteTriggers(byNumber);
    for (const SaScene *scene : byNumber) {
        WriteBlock(SaSceneName(scene ? scene->name : QString()));
    }
    if (HasSplitDates(plan.featureLevel)) {
        WriteBlock(KeyTable(show.scenes, kRemotes, &SaTrigger::remote));
    }
    Flush();
    if (IsArtNet()) {
        return isWhole;
    }

    SaScene black;
    black.stepCount = 1;
    static constexpr std::array<quint8, kUniverseChannels> kBlack = {};
    return WriteScene(black) && WriteStep(0, 0, {kBlack.data(), kBlack.data(), kBlack.data(), kBlack.data()});
}

// Scenes

bool CSaImageWriter::WriteScene(const SaScene &scene) {
    const SaTrigger &trigger = scene.trigger;
    QByteArray header;
    QDataStream stream(&header, QIODevice::WriteOnly);
    stream << quint16(scene.number) << quint16(scene.fadeIn) << quint8(scene.loops) << quint8(scene.nextScene);
    stream << quint8(scene.endMode) << quint16(scene.stepCount);
    stream.writeRawData(SaRepetition(scene).constData(), 3);
    stream << quint8(trigger.contactType) << quint8(trigger.restart) << quint8(scene.area) << quint8(trigger.noRelease);
    stream << quint16(scene.loops) << quint16(scene.nextScene);
    WriteBlock(header);
    Flush();
    return isWhole;
}

bool CSaImageWriter::WriteStep(int fade, int wait, const std::array<const quint8 *, 4> &levels) {
    for (const int time : {fade, wait}) {
        const int ticks = std::clamp(time, 0, kSaMaxTicks);
        pending += char(ticks >> 8);
        pending += char(ticks);
    }
    for (size_t i = 0; i < levels.size(); ++i) {
        if (plan.outputs[i] > 0) {
            WriteLevels(levels[i], std::min(plan.outputs[i], kUniverseChannels));
        }
    }
    Flush();
    return isWhole;
}

bool CSaImageWriter::WriteUniverse(const quint8 *levels) {
    WriteLevels(levels, kUniverseChannels);
    Flush();
    return isWhole;
}
