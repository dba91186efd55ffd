#pragma once

#include "common/devices/link/device_link.h"
#include "common/devices/standalone/sa_codec.h"

// The memory, clock and card of a stand-alone interface. All of these talk to the interface: call them in work given to
// CDeviceManager::Ask, with a model made before. What an interface can't do fails without a word to it.

// Memory. Erasing, options, tables and scenes go between begin and end.
bool BeginSaMemory(CDeviceLink &link);
bool EndSaMemory(CDeviceLink &link);
bool EraseSaMemory(CDeviceLink &link);
/// Size of the memory in bytes.
std::optional<quint32> ReadSaInfo(CDeviceLink &link);

/// Summer dates go with them.
bool WriteSaOptions(CDeviceLink &link, const SaModel &model, const SaOptions &options, const CSummerDates &dates);
/// What the interface doesn't have is taken from the known options.
std::optional<SaOptions> ReadSaOptions(CDeviceLink &link, const SaModel &model, const SaOptions &known);

// Tables
bool WriteSaPageRanges(CDeviceLink &link, const SaShow &show);
/// One bit for each marked channel of the first output.
bool WriteSaChannelMask(CDeviceLink &link, const SaShow &show);
bool WriteSaChannelPage(CDeviceLink &link, const SaShow &show, int output, bool withMarks);
/// The 16-bit channels of an output, in the tables that the interface knows.
bool WriteSaChannelPairs(CDeviceLink &link, const SaModel &model, const SaShow &show, int output);
bool WriteSaColors(CDeviceLink &link, const SaShow &show);
bool WriteSaButtonModes(CDeviceLink &link, const SaModel &model, const SaShow &show);
bool WriteSaDeviceBytes(CDeviceLink &link, const std::array<quint8, 17> &bytes);
std::optional<std::array<quint8, 17>> ReadSaDeviceBytes(CDeviceLink &link);

// Scenes
bool WriteSaSceneHeader(CDeviceLink &link, const SaModel &model, const SaScene &scene);
bool WriteSaTrigger(CDeviceLink &link, const SaModel &model, const SaScene &scene);
struct SaStep {
    int fade = 0, wait = 0;            ///< ticks
    std::array<QByteArray, 2> levels;  ///< of each output; empty for none
};
bool WriteSaStepData(CDeviceLink &link, const SaScene &scene, int stepNumber, int output, const SaStep &step);

// Clock
/// False also for a date that the interface doesn't know: the older ones end with 2025.
bool WriteSaDateTime(CDeviceLink &link, const SaModel &model, const SaClock &clock);
std::optional<SaClock> ReadSaDateTime(CDeviceLink &link, const SaModel &model);
bool WriteSaSummerDates(CDeviceLink &link, const SaModel &model, bool summerTime, const CSummerDates &dates);

// Built-in animations
bool WriteSaAnimFlags(CDeviceLink &link, const SaShow &show);
bool PlaySaAnim(CDeviceLink &link, int animation, bool play);

// Card
bool HasSdCard(CDeviceLink &link, const SaModel &model);
bool BeginSdWrite(CDeviceLink &link);
bool WriteSdPacket(CDeviceLink &link, const QByteArray &data);
bool EndSdWrite(CDeviceLink &link);
