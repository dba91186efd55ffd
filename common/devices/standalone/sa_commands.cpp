#include "common/devices/standalone/sa_commands.h"

#include <QtEndian>
#include <algorithm>

#include "common/base/universe.h"

namespace {

constexpr int kEraseTimeoutMs = 20000;

enum SaCommand : quint8 {
    kBegin = 0x10,
    kWriteOptions = 0x20,
    kReadOptions = 0x21,
    kPageRanges = 0x22,
    kChannelMask = 0x30,
    kChannelPage = 0x32,
    kPairPage = 0x40,
    kCoarsePage = 0x42,
    kFinePage = 0x44,
    kSceneHeader = 0x50,
    kTrigger = 0x60,
    kStepData = 0x70,
    kEnd = 0x80,
    kWriteClock = 0xA0,
    kReadClock = 0xA1,
    kSummerDates = 0xA2,
    kReadInfo = 0xB0,
    kErase = 0xC0,
    kColors = 0xD0,
    kButtonModes = 0xE0,
    kWriteDeviceBytes = 0xF0,
    kReadDeviceBytes = 0xF1,
    kAnimFlags = 0xF2,
    kPlayAnim = 0xF4,
};

enum CardCommand : quint8 { kBeginCard = 0x81, kEndCard = 0x82, kCardPacket = 0x83, kReadCardState = 0x84 };

void AppendWord(QByteArray &bytes, int word) {
    bytes += char(word >> 8);
    bytes += char(word);
}

bool Send(CDeviceLink &link, SaCommand command, const QByteArray &payload = {}) {
    return link.SendCommand(kGroupStandAlone, command, payload);
}

bool SendPage(CDeviceLink &link, SaCommand command, int page, const QByteArray &payload) {
    return link.SendCommand(MakeHead(kWriteRequest, kGroupStandAlone, command, quint8(page + 1)), payload);
}

}  // namespace

// Memory

bool BeginSaMemory(CDeviceLink &link) {
    return Send(link, kBegin);
}

bool EndSaMemory(CDeviceLink &link) {
    return Send(link, kEnd);
}

bool EraseSaMemory(CDeviceLink &link) {
    return link.SendCommand(MakeHead(kWriteRequest, kGroupStandAlone, kErase), {}, kEraseTimeoutMs);
}

std::optional<quint32> ReadSaInfo(CDeviceLink &link) {
    const std::optional<DeviceAnswer> answer = link.ReadBlock(kGroupStandAlone, kReadInfo, 4);
    return answer ? std::optional(qFromBigEndian<quint32>(answer->payload.constData())) : std::nullopt;
}

bool WriteSaOptions(CDeviceLink &link, const SaModel &model, const SaOptions &options, const CSummerDates &dates) {
    SaOptions sent = options;
    const QByteArray summer = EncodeSummerDates(model.featureLevel, dates, QDate::currentDate().year());
    const bool hasClock = model.standAlone || SaOptionsLength(model.featureLevel) == 0;
    return Send(link, kWriteOptions,
                EncodeSaOptions(model, sent) + (hasClock ? summer : QByteArray(summer.size(), '\0')));
}

std::optional<SaOptions> ReadSaOptions(CDeviceLink &link, const SaModel &model, const SaOptions &known) {
    const std::optional<DeviceAnswer> answer = link.ReadBlock(kGroupStandAlone, kReadOptions);
    SaOptions options = known;
    if (!answer || !DecodeSaOptions(model, answer->payload, options)) {
        return std::nullopt;
    }
    return options;
}

// Tables

bool WriteSaPageRanges(CDeviceLink &link, const SaShow &show) {
    QByteArray ranges;
    if (show.options.slave) {
        AppendWord(ranges, 0);
        AppendWord(ranges, kSaSlots);
        ranges.append(4 * (kSaAreas - 1), '\0');
    } else {
        for (const SaAreaRange &area : show.areas) {
            AppendWord(ranges, area.first);
            AppendWord(ranges, area.last);
        }
    }
    return Send(link, kPageRanges, ranges);
}

bool WriteSaChannelMask(CDeviceLink &link, const SaShow &show) {
    QByteArray mask(kUniverseChannels / 8, '\0');
    for (int i = 0; i < kUniverseChannels; ++i) {
        if (show.outputs[0].kinds[size_t(i)] & kSaMarkedChannel) {
            mask[i / 8] = char(mask[i / 8] | 1 << i % 8);
        }
    }
    return Send(link, kChannelMask, mask);
}

bool WriteSaChannelPage(CDeviceLink &link, const SaShow &show, int output, bool withMarks) {
    std::array<quint8, kUniverseChannels> kinds = show.outputs[size_t(output)].kinds;
    if (!withMarks) {
        for (quint8 &kind : kinds) {
            kind = kind & ~kSaMarkedChannel;
        }
    }
    return SendPage(link, kChannelPage, output, ToByteArray(kinds));
}

bool WriteSaChannelPairs(CDeviceLink &link, const SaModel &model, const SaShow &show, int output) {
    const SaOutputChannels &channels = show.outputs[size_t(output)];
    if (model.featureLevel >= 6) {
        QByteArray coarse, fine;
        for (size_t i = 0; i < kSaChannelPairs; ++i) {
            AppendWord(coarse, channels.coarse[i]);
            AppendWord(fine, channels.fine[i]);
        }
        return SendPage(link, kCoarsePage, output, coarse) && SendPage(link, kFinePage, output, fine);
    }
    QByteArray pairs;
    for (size_t i = 0; i < kSaChannelPairs / 2; ++i) {
        AppendWord(pairs, channels.coarse[i]);
        AppendWord(pairs, channels.fine[i]);
    }
    return SendPage(link, kPairPage, output, pairs);
}

bool WriteSaColors(CDeviceLink &link, const SaShow &show) {
    QByteArray colors;
    for (const auto &color : show.colors) {
        colors += ToByteArray(color);
    }
    return Send(link, kColors, colors);
}

bool WriteSaButtonModes(CDeviceLink &link, const SaModel &model, const SaShow &show) {
    if (model.featureLevel < 6 || model.featureLevel > 13) {
        return false;
    }
    constexpr int kOldCount = 6, kFlagCount = 8;
    const int count = model.featureLevel == 13 && model.typeCode == 18 ? kFlagCount
                      : model.featureLevel < 8                         ? kOldCount
                                                                       : show.buttonModeCount;
    return Send(link, kButtonModes, ToByteArray(show.buttonModes).left(count));
}

bool WriteSaDeviceBytes(CDeviceLink &link, const std::array<quint8, 17> &bytes) {
    return Send(link, kWriteDeviceBytes, ToByteArray(bytes));
}

std::optional<std::array<quint8, 17>> ReadSaDeviceBytes(CDeviceLink &link) {
    std::array<quint8, 17> bytes;
    const std::optional<DeviceAnswer> answer = link.ReadBlock(kGroupStandAlone, kReadDeviceBytes, int(bytes.size()));
    if (!answer) {
        return std::nullopt;
    }
    std::copy_n(answer->payload.begin(), bytes.size(), bytes.begin());
    return bytes;
}

// Scenes

namespace {

PacketHead SceneHead(SaCommand command, const SaScene &scene) {
    PacketHead head = MakeHead(kWriteRequest, kGroupStandAlone, command);
    head.par[1] = quint8(scene.number >> 8);
    head.par[2] = head.par[6] = quint8(scene.number);
    head.par[9] = quint8(scene.area);
    return head;
}

}  // namespace

bool WriteSaSceneHeader(CDeviceLink &link, const SaModel &model, const SaScene &scene) {
    return link.SendCommand(SceneHead(kSceneHeader, scene), EncodeSaSceneHeader(model.featureLevel, scene));
}

bool WriteSaTrigger(CDeviceLink &link, const SaModel &model, const SaScene &scene) {
    return link.SendCommand(SceneHead(kTrigger, scene), EncodeSaTrigger(model, scene.trigger));
}

bool WriteSaStepData(CDeviceLink &link, const SaScene &scene, int stepNumber, int output, const SaStep &step) {
    const QByteArray &levels = step.levels[size_t(output)];
    if (levels.isEmpty()) {
        return true;
    }
    PacketHead head = SceneHead(kStepData, scene);
    head.port = quint8(output + 1);
    head.par[7] = quint8(stepNumber >> 8);
    head.par[8] = quint8(stepNumber);
    QByteArray payload;
    for (const int time : {step.fade, step.wait}) {
        AppendWord(payload, std::clamp(time, 0, kSaMaxTicks));
    }
    return link.SendCommand(head, payload + levels);
}

// Clock

bool WriteSaDateTime(CDeviceLink &link, const SaModel &model, const SaClock &clock) {
    const QByteArray payload = EncodeSaClock(model.featureLevel, clock);
    return model.standAlone && !payload.isEmpty() && Send(link, kWriteClock, payload);
}

std::optional<SaClock> ReadSaDateTime(CDeviceLink &link, const SaModel &model) {
    if (!model.standAlone) {
        return std::nullopt;
    }
    const std::optional<DeviceAnswer> answer =
        link.ReadBlock(kGroupStandAlone, kReadClock, SaClockLength(model.featureLevel));
    return answer ? std::optional(DecodeSaClock(model.featureLevel, answer->payload)) : std::nullopt;
}

bool WriteSaSummerDates(CDeviceLink &link, const SaModel &model, bool summerTime, const CSummerDates &dates) {
    const QByteArray payload = EncodeSummerDates(model.featureLevel, dates, QDate::currentDate().year());
    return model.standAlone && Send(link, kSummerDates, QByteArray(1, char(summerTime)) + payload);
}

// Built-in animations

bool WriteSaAnimFlags(CDeviceLink &link, const SaShow &show) {
    return Send(link, kAnimFlags, ToByteArray(show.buttonModes).mid(8, 3));
}

bool PlaySaAnim(CDeviceLink &link, int animation, bool play) {
    return Send(link, kPlayAnim, QByteArray(1, char(animation)) + char(play));
}

// Card

bool HasSdCard(CDeviceLink &link, const SaModel &model) {
    if (!model.hasCard) {
        return false;
    }
    const std::optional<DeviceAnswer> answer = link.ReadBlock(kGroupCard, kReadCardState, 1);
    return answer && answer->payload[0] == 1;
}

bool BeginSdWrite(CDeviceLink &link) {
    return link.SendCommand(kGroupCard, kBeginCard);
}

bool WriteSdPacket(CDeviceLink &link, const QByteArray &data) {
    DeviceRequest request = {MakeHead(kWriteRequest, kGroupCard, kCardPacket), data};
    request.cipherPayload = false;
    request.takesAnyAnswer = true;
    return link.SendCommand(request);
}

bool EndSdWrite(CDeviceLink &link) {
    return link.SendCommand(kGroupCard, kEndCard);
}
