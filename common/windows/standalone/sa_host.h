#pragma once

#include <QColor>
#include <QPixmap>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "common/base/universe.h"
#include "common/devices/device_record.h"
#include "common/files/file_report.h"
#include "common/standalone/sa_show.h"
#include "common/triggers/sa_time_trigger.h"

class CDeviceManager;
class DmxEngine;

/// A program's own scene object. The shared windows only compare it and hand it back.
using SaSceneId = const void *;

/// What follows when a scene has played its loops.
enum class SaEnd { Stop, Hold, NextScene, Target };

/// A scene that an interface could play, as its program describes it. The pointers lead into the program's scene, and
/// are what the windows edit.
struct SaEntry {
    SaSceneId id = nullptr;
    CSaTimeTrigger *trigger = nullptr;
    bool *isInMemory = nullptr;
    int *position = nullptr;  ///< orders the scenes of an area; -1 behind all others

    QString name;
    int area = 0;
    int index = 0;  ///< in the program's list of its area; gives the colour
    int stepCount = 0;
    int passMs = 0;    ///< an Art-Net show holds one pass
    int lengthMs = 0;  ///< of all its loops
    int fadeInMs = 0;
    int loops = 0;  ///< 0 endless
    SaEnd end = SaEnd::Stop;
    SaSceneId target = nullptr;
    QString loss;  ///< what of it no interface can hold, as a sentence; told with every write
};

/// Renders one scene for a write, step by step or frame by frame, and keeps it away from the outputs.
class SaLevelSource {
public:
    struct Times {
        int fadeMs = 0, waitMs = 0;  ///< frames have none
    };

    virtual ~SaLevelSource() = default;
    /// Renders the next one. Must not wait: nothing means "not ready", and it is asked again a moment later.
    virtual std::optional<Times> Next() = 0;
    /// 512 levels of what was rendered last; null for a universe that doesn't exist.
    virtual const quint8 *LevelsOf(int universe) const = 0;
};

enum class SaPic {
    // Tabs
    ConfigTab,
    ClockTab,
    OptionsTab,
    RolesTab,
    // Triggers of a scene
    ButtonTrigger,
    RemoteTrigger,
    ContactTrigger,
    DmxTrigger,
    TimeTrigger,
    Restart,
    FallingLight,
    RisingLight,
    ReadLight,
    // Its settings; the four ends in the order of SaEnd
    Loops,
    EndStop,
    EndHold,
    EndNextScene,
    EndTarget,
    // Menus
    Copy,
    Paste,
    Remove,
    // Clock and calendar
    ReadClock,
    SummerTime,
    Plus,
    Minus,
    ZoomIn,
    ZoomOut,
    // Modes, in the order of their codes
    ScenesMode,
    PagesMode,
    ColorsMode,
    SpeedMode,
    DimmerMode,
    AreasMode,
    ScheduleMode,
    AddMode,
    // The buttons below the window; the five ways to write in the order of SaWriteChoice
    Write,
    WriteConfig,
    WriteMemory,
    WriteInternalCard,
    WriteCard,
    WriteArtNet,
    ResetMemory,
    ModeOff,
    ModeOn,
    Count
};

/// Codes of what the mode key of an interface walks through.
enum SaMode : quint8 {
    kScenesMode,
    kPagesMode,
    kColorsMode,
    kSpeedMode,
    kDimmerMode,
    kAreasMode,
    kScheduleMode,
    kNoMode = 255
};

using SaButtonColors = std::array<QRgb, 8>;  ///< red in the lowest byte, white in the highest

/// What a program gives to the stand-alone windows. GUI thread only.
class SaHost {
public:
    struct Traits {
        int lineCount = 2;  ///< DMX lines that the configuration tab shows: 2 or 4
        bool isCompact = false;
        bool fillsMemory = true;  ///< else interfaces get scenes on cards alone
        bool offersMerge = true;
        bool offersDimmerChannels = true;
        bool keepsPositionsOutside = false;  ///< one table orders all scenes, also those outside the memory
    };

    SaHost(CDeviceManager &devices, DmxEngine &output, const Traits &traits)
        : devices(devices), output(output), traits(traits) {}
    virtual ~SaHost() = default;

    CDeviceManager &devices;
    DmxEngine &output;
    const Traits traits;

    // The show
    /// Those that last at least one step, area by area.
    virtual std::vector<SaEntry> ListScenes() = 0;
    virtual QString DurationText(int ms, bool longForm) const = 0;
    virtual SaSceneId DefaultScene(int area) const = 0;
    virtual void SetDefaultScene(int area, SaSceneId scene) = 0;
    virtual bool UsesAreas() const { return false; }
    /// The last address of each area, from 0 to 1023.
    virtual std::vector<int> AreaEnds() const { return {2 * kUniverseChannels - 1}; }
    virtual int UniverseCount() const = 0;
    /// How many channels a line that plays this universe should store.
    virtual int NeededChannels(int universe) const = 0;
    /// Whether the show has levels for it.
    virtual bool IsUsed(int universe) const { return NeededChannels(universe) > 0; }
    virtual void SetModified() = 0;
    /// Of the scenes that one write takes, beside the limit of each interface; 0 for none.
    virtual int MostScenes() const { return 0; }

    // The settings
    /// Real ones, or virtual ones where there are none. Call CSaDevices::Relist after adding or removing these.
    virtual QList<DeviceRef> ListDevices() const = 0;
    /// One code for each slot of the strip, kNoMode for an empty one.
    virtual std::vector<quint8> Modes() const = 0;
    virtual void SetModes(const std::vector<quint8> &modes) = 0;
    virtual SaButtonColors &ButtonColors() = 0;
    virtual CSummerDates &DefaultSummerDates() = 0;

    // Writing
    /// The last word on a show that is about to be written. `universes` are those of its two outputs, -1 for none and
    /// in an Art-Net show; no device for the default configuration.
    virtual void CompleteShow(const DeviceRef &device, const std::array<int, 2> &universes, SaShow &show) = 0;
    /// Steps, or frames of kSaTickMs. Only one source lives at a time.
    virtual std::unique_ptr<SaLevelSource> Render(const SaEntry &scene, bool asFrames) = 0;
    virtual QString BackupName(const QString &date) const = 0;
    /// Must leave the path, the name and the modified flag of the open show alone.
    virtual void SaveBackup(const QString &path, const std::function<void(const FileReport &)> &done) = 0;

    // The look
    virtual QPixmap Picture(SaPic role) const = 0;
    virtual QColor CalendarRowColor() const = 0;
};
