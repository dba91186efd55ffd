#pragma once

#include <QStringList>

#include "common/devices/standalone/sa_image_writer.h"
#include "common/windows/standalone/sa_host.h"

class CSaSession;

enum class SaTarget {
    Memory,  ///< of an interface
    Card,    ///< an image of steps
    ArtNet,  ///< an image of whole frames
};

/// What one write puts into one interface or file: all but the levels.
struct SaPlan {
    SaShow show;
    std::vector<SaEntry> scenes;  ///< beside those of the show
    SaImagePlan image;
    std::array<int, 2> universes = {-1, -1};  ///< of the outputs; none for frames
    QString refusal;                          ///< why nothing can be written
    QStringList losses;                       ///< what doesn't fit and is left out
    QStringList configLosses;                 ///< those of them that a write without levels has too

    bool HasFrames() const { return image.universeCount > 0; }
    bool HasSchedules() const;
    bool Plays(int universe) const;
    void Lose(const SaEntry &scene, const QString &why);
    qint64 StepCount() const;
    QString FileName() const;
    qint64 FileSize() const;
    qint64 MemoryUse(const CDeviceRecord &device) const;
};

/// The scenes of the memory, numbered, and cut to what the target holds. An image for no interface, or for one without
/// a card, is made with the default configuration. The numbers of the interface among others, and SaHost::CompleteShow,
/// are left to the writer.
SaPlan PlanSaShow(CSaSession &session, const DeviceRef &device, SaTarget target);
