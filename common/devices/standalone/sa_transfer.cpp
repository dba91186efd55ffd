/*
 * Sends a stand-alone show to an interface, either as options, tables and steps into its memory or
 * as a finished image in packets to its card. Each transfer lies between a begin and an end
 * command: when the begin fails, nothing is written, and once it has succeeded, the end is sent
 * whatever happened in between. The writes are chained, so the first one that fails stops the
 * rest. Done needs both the writes and the end to succeed.
 */
#include "common/devices/standalone/sa_transfer.h"

#include <QIODevice>
#include <algorithm>

#include "common/devices/models/device_catalogue.h"

namespace {

constexpr int kCardPacketSize = 512;

using Version = std::array<quint8, 4>;

// True for 9, 12 and above; 10 and 11 are written without an erase.
bool IsErasedFirst(int typeCode) {
    return typeCode == 9 || typeCode >= 12;
}

// Options and tables, as each type wants them.
bool WriteSetup(CDeviceLink &link, const SaModel &model, const SaShow &show) {
    const auto writeOutput = [&](int output, bool withMarks) {
        return WriteSaChannelPage(link, show, output, withMarks) && WriteSaChannelPairs(link, model, show, output);
    };
    if (!WriteSaOptions(link, model, show.options, show.summerDates)) {
        return false;
    }
    // Each branch returns, so their order matters: the code at the end sees only types from 12 up,
    // without 16 and 17.
    if (model.typeCode <= 10) {
        return WriteSaChannelMask(link, show) && WriteSaChannelPairs(link, model, show, 0);
    }
    if (model.typeCode == 11) {
        return writeOutput(0, false);
    }

    if (model.typeCode == 16 || model.typeCode == 17) {
        if (!writeOutput(0, model.version >= Version{2, 1, 0, 3})) {
            return false;
        }
        if (model.version < Version{2, 1, 0, 4}) {
            return true;
        }
        return (model.portCount < 2 || writeOutput(1, true)) && WriteSaDeviceBytes(link, show.contactFunctions);
    }

    const bool hasAnimations = show.hasAnimations && model.typeCode == 18;
    return (model.typeCode == 12 || WriteSaPageRanges(link, show)) && writeOutput(0, true) &&
           (model.mergeOnly || writeOutput(1, true)) && WriteSaColors(link, show) &&
           WriteSaButtonModes(link, model, show) && WriteSaDeviceBytes(link, show.contactFunctions) &&
           (!hasAnimations || WriteSaAnimFlags(link, show));
}

bool WriteScene(CDeviceLink &link, const SaModel &model, const SaScene &scene, const std::vector<SaStep> &steps,
                const std::function<void(int step)> &progress) {
    // The header must announce as many steps as really follow, so a copy gets the count: with 120
    // steps and a maximum of 100, both the header and the loop use 100.
    SaScene sent = scene;
    sent.stepCount = std::min(int(steps.size()), model.MaxSteps());
    if (!WriteSaSceneHeader(link, model, sent) || !WriteSaTrigger(link, model, sent)) {
        return false;
    }
    for (int i = 0; i < sent.stepCount; ++i) {
        progress(i);
        for (int output = 0; output < 2; ++output) {
            if (!WriteSaStepData(link, sent, i, output, steps[size_t(i)])) {
                return false;
            }
        }
    }
    return true;
}

}  // namespace

SaResult WriteSaMemory(CDeviceLink &link, const SaModel &model, const SaMemoryJob &job,
                       const std::function<void(int scene, int step)> &progress) {
    if (!BeginSaMemory(link)) {
        return SaResult::NotOpened;
    }
    // A job without steps must not erase, as the scenes in the interface are to stay.
    bool isWritten = (job.steps.empty() || !IsErasedFirst(model.typeCode) || EraseSaMemory(link)) &&
                     WriteSetup(link, model, job.show);

    const size_t limit = model.typeCode >= 2 && model.typeCode <= 19 ? size_t(SceneLimit(model.typeCode)) : kSaSlots;
    // Scenes beyond the limit, or without a list of steps, are left out without an error.
    const size_t count = std::min({job.show.scenes.size(), job.steps.size(), limit});
    for (size_t i = 0; isWritten && i < count; ++i) {
        isWritten = WriteScene(link, model, job.show.scenes[i], job.steps[i], [&](int step) {
            if (progress) {
                progress(int(i), step);
            }
        });
    }
    // Called on a line of its own, so that a failed write can't skip it through short-circuiting.
    const bool isClosed = EndSaMemory(link);
    return isWritten && isClosed ? SaResult::Done : SaResult::Failed;
}

SaResult ResetSaMemory(CDeviceLink &link) {
    if (!BeginSaMemory(link)) {
        return SaResult::NotOpened;
    }
    const bool isErased = EraseSaMemory(link);
    return EndSaMemory(link) && isErased ? SaResult::Done : SaResult::Failed;
}

SaResult WriteSdShow(CDeviceLink &link, const SaModel &model, QIODevice &image,
                     const std::function<void(int packet)> &progress) {
    // The begin comes last, so that no refusal leaves a transfer open that would need an end.
    if (!image.isReadable() || !HasSdCard(link, model) || !BeginSdWrite(link)) {
        return SaResult::NotOpened;
    }
    bool isWritten = true;
    for (int packet = 1; isWritten && !image.atEnd(); ++packet) {
        if (progress) {
            progress(packet);
        }
        // The last packet may be shorter: 1300 bytes go as 512, 512 and 276. An empty read before
        // the end counts as a failure and ends the loop.
        const QByteArray data = image.read(kCardPacketSize);
        isWritten = !data.isEmpty() && WriteSdPacket(link, data);
    }
    return EndSdWrite(link) && isWritten ? SaResult::Done : SaResult::Failed;
}
