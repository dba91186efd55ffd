#pragma once

#include <QIODevice>
#include <memory>

#include "common/devices/link/aes128.h"
#include "common/devices/link/device_keys.h"
#include "common/standalone/sa_show.h"

/// For whom an image is.
struct SaImagePlan {
    int featureLevel = 13;            ///< of the interface; the newest one when it isn't known
    std::array<int, 4> outputs = {};  ///< levels that a step holds for each output
    int firstUniverse = 0;
    int universeCount = 0;  ///< above 0 for an Art-Net show, whose scenes are frames of so many whole universes
};

/// Writes a stand-alone show for a card: first the header, then each scene with all its steps or frames, in the order
/// of the show.
///
/// Every call tells whether the image is still whole: after one failed write all others fail. Write to a device of
/// ReplaceFile, so that no cut show remains.
class CSaImageWriter {
public:
    /// The seed decides in which order levels are stored.
    CSaImageWriter(QIODevice &out, const DeviceKeys &keys, const SaImagePlan &plan, quint32 seed);

    /// False also for a show that is too long for an image.
    bool WriteHeader(const SaShow &show);
    bool WriteScene(const SaScene &scene);
    /// Times in ticks; 512 levels of each output that has any.
    bool WriteStep(int fade, int wait, const std::array<const quint8 *, 4> &levels);
    /// Once for each universe of a frame.
    bool WriteUniverse(const quint8 *levels);

    static int HeaderSize(int featureLevel);

private:
    bool IsArtNet() const { return plan.universeCount > 0; }
    void WriteBlock(const QByteArray &block);
    void WriteLevels(const quint8 *levels, int count);
    void Flush();
    void DrawOrder(const SaOptions &options);
    void WriteOptions(const SaOptions &options);
    void WriteOutputs(const SaShow &show);
    void WriteSummerDates(const CSummerDates &dates);
    bool WriteOffsets(const SaShow &show);
    void WriteAreas(const SaShow &show);
    void WriteTriggers(const std::vector<const SaScene *> &byNumber);

    QIODevice &out;
    const Aes128 cipher;
    const SaImagePlan plan;
    const quint32 seed;
    std::array<int, 64> order = {};  ///< which part of the levels is stored at each place
    QByteArray pending;
    bool isWhole = true;
};
