/*
 * Turns the open show and a configuration into an SaPlan: the data to write, the layout of the
 * image, the scenes that go in, and texts on what is lost or why it can't be written. CPlanner
 * does this in fixed steps for the memory, a card or Art-Net, and SaPlan's own methods then answer
 * questions about size, name and universes. A refusal doesn't end the planning, so the other
 * fields are filled in all the same.
 */
#include "common/windows/standalone/writing/sa_plan.h"

#include <QHash>

#include "common/base/erase_if.h"
#include "common/base/texts.h"
#include "common/base/universe.h"
#include "common/devices/models/device_catalogue.h"
#include "common/devices/standalone/sa_codec.h"
#include "common/windows/standalone/sa_session.h"

namespace {

constexpr int kMostImageSteps = 4096, kMostFrames = 65535, kMostArtNetUniverses = 8;
constexpr int kSceneHeaderBytes = 32, kStepHeaderBytes = 4;
constexpr qint64 kLargestImage = 0xFFFFFFFF;  // its offsets, and the file system of cards
constexpr int kLastAddress = 2 * kUniverseChannels - 1;
constexpr int kControllerType = 18;
constexpr int kCalendarYears = 16;  // of interfaces that pack their dates

enum EndCode { kEndStops, kEndGoesOn, kEndHolds };

QString LimitText(Text text, int limit) {
    return Translate(text).replace(QLatin1String("XXX"), QString::number(limit));
}

// Serves for one call of Plan, which moves the result out. Numbers and areas are filled by
// ChooseScenes and read by the steps after it.
class CPlanner {
public:
    // For the memory a record is required, as it is read without a check. For the other targets a
    // record without an image of its own counts as none, and the default configuration applies.
    CPlanner(CSaSession &session, const DeviceRef &record, SaTarget target)
        : session(session),
          target(target),
          device(target == SaTarget::Memory || HasOwnImage(record) ? record.get() : nullptr),
          config(device ? device->saConfig : session.devices.DefaultConfig()),
          isController(record && record->typeCode == kControllerType),
          hasAreasMode(session.devices.HasAreasMode(device ? record : nullptr)) {}

    // The order matters. PlanOptions sets the feature level that Describe needs for loops, dates
    // and ends. ChooseScenes must number every scene before the first is described, since a scene
    // may lead to a later one. PlanModes comes after PlanAreas because it may replace the start
    // scene set there.
    SaPlan Plan() {
        PlanOptions();
        target == SaTarget::ArtNet ? PlanUniverses() : PlanOutputs();
        ChooseScenes();
        for (const SaEntry &scene : plan.scenes) {
            plan.show.scenes.push_back(Describe(scene));
        }
        PlanAreas();
        PlanModes();
        // The size depends on steps and outputs, so it is known only now.
        if (target != SaTarget::Memory && plan.FileSize() > kLargestImage) {
            plan.refusal = Translate(Text::ShowTooLargeForCard);
        }
        return std::move(plan);
    }

private:
    static bool HasOwnImage(const DeviceRef &record) {
        return CDeviceManager::IsStandAloneDevice(record) && record->hasCard;
    }

    void PlanOptions() {
        const bool isMemory = target == SaTarget::Memory;
        SaShow &show = plan.show;
        // An image isn't bound to the channel count of one interface, so it gets a full universe.
        ApplySaConfig(config, !device || device->standAlone, isMemory ? int(device->channelCount) : kUniverseChannels,
                      show.options);
        show.contactFunctions = config.contactFunctions;
        show.summerDates = session.devices.summerDates;
        for (size_t i = 0; i < show.colors.size(); ++i) {
            const QRgb bytes = session.host.ButtonColors()[i];
            // The lowest byte goes first: 0x11223344 is stored as 44, 33, 22, 11.
            show.colors[i] = {quint8(bytes), quint8(bytes >> 8), quint8(bytes >> 16), quint8(bytes >> 24)};
        }
        // Without a real interface the feature level stays as SaPlan has it by default.
        if (device && !device->isVirtual) {
            plan.image.featureLevel = device->featureLevel;
        }
    }

    void PlanOutputs() {
        const std::array<int, 2> &channels = plan.show.options.channels;
        if (config.universes[0] < 0 || channels[0] <= 0) {
            plan.refusal = Translate(Text::NoChannelsOnFirstUniverse);
        }
        // Without a device the second port is taken to exist. With one it must have more than one
        // port and not need it for merging.
        const bool hasFreePort = !device || (device->portCount > 1 && !device->mergeOnly);
        const bool hasSecond = hasFreePort && config.ioMode == CSaDevices::kTwoOutputs && channels[1] > 0;
        // The second universe and its channels are dropped together, so that Plays and FileSize
        // agree on whether it exists.
        plan.universes = {config.universes[0], hasSecond ? config.universes[1] : -1};
        plan.image.outputs = {channels[0], hasSecond ? channels[1] : 0};
    }

    void PlanUniverses() {
        // Both ends count: 2 to 11 makes 10 universes, of which the clamp below keeps 8, that is 2
        // to 9. A reversed range is refused, but still leaves a count of 1 for the sizes.
        const int count = config.artNetLast - config.artNetFirst + 1;
        if (count < 1) {
            plan.refusal = Translate(Text::ArtNetRangeReversed);
        } else if (count > kMostArtNetUniverses) {
            plan.losses += Translate(Text::OnlyFirstUniverses).arg(kMostArtNetUniverses);
        }
        plan.image.firstUniverse = config.artNetFirst;
        plan.image.universeCount = std::clamp(count, 1, kMostArtNetUniverses);
    }

    // A slave plays the scenes that its master names by their numbers, so it has them all, in its only area.
    int AreaOf(const SaEntry &scene) const { return config.slave ? 0 : scene.area; }

    void ChooseScenes() {
        SaList scenes = session.scenes.InMemory();
        // The smallest limit wins, and 0 from the interface or the host means that it sets none:
        // with 0 and 50 the result is 50, if the slots allow that many.
        int limit = kSaSlots - 1;
        for (const int own :
             {target == SaTarget::Memory ? SceneLimit(device->typeCode) : 0, session.host.MostScenes()}) {
            limit = own > 0 ? std::min(own, limit) : limit;
        }
        if (int(scenes.size()) > limit) {
            // The text goes into both lists: as a loss of the configuration and as one of the
            // whole plan.
            plan.configLosses += LimitText(Text::ScenesLimited, limit);
            plan.losses += plan.configLosses;
            scenes.resize(size_t(limit));
        }
        for (const SaEntry *scene : scenes) {
            plan.scenes.push_back(*scene);
            // The size is read after push_back, so numbers start at 1 and 0 is left to mean no
            // scene.
            numbers[scene->id] = int(plan.scenes.size());
            // An area gets its place when its first scene appears; that place, not the area's own
            // number, is what the interface is told.
            if (!areas.contains(AreaOf(*scene))) {
                areas += AreaOf(*scene);
            }
        }
        plan.show.options.sceneCount = int(scenes.size());
    }

    // Cuts a scene down to what the target can hold and reports each cut through Lose. Links are
    // written as numbers.
    SaScene Describe(const SaEntry &entry) {
        SaScene scene;
        scene.number = numbers.value(entry.id);
        scene.name = entry.name;
        scene.area = areas.indexOf(AreaOf(entry));
        // Fades are whole ticks, so a remainder below one tick is lost without a notice.
        scene.fadeIn = std::min(entry.fadeInMs / kSaTickMs, kSaMaxTicks);
        const bool isMemory = target == SaTarget::Memory;
        scene.loops = isMemory ? std::min(entry.loops, MostSaLoops(plan.image.featureLevel)) : entry.loops;
        // A target that was cut off has no entry in numbers, and value() then gives 0.
        scene.nextScene = entry.end == SaEnd::Target ? numbers.value(entry.target) : 0;
        scene.endMode = EndCodeOf(entry.end);
        SetSaTrigger(*entry.trigger, scene);
        if (isMemory) {
            LimitSaTrigger(*device, scene.trigger);
        }

        const bool hasFrames = target == SaTarget::ArtNet;
        // Art-Net stores one frame per tick of a pass, and at least one even if the pass is
        // shorter; other targets store the steps themselves.
        const int count = hasFrames ? std::max(entry.passMs / kSaTickMs, 1) : entry.stepCount;
        // A known interface sets its own limit on steps, also for a card; kMostImageSteps stands
        // in when there is none.
        const int limit = hasFrames ? kMostFrames : device ? SaModel(*device).MaxSteps() : kMostImageSteps;
        scene.stepCount = std::min(count, limit);
        if (count > limit) {
            plan.Lose(entry, LimitText(Text::StepsLimited, limit));
        }
        if (!entry.loss.isEmpty()) {
            plan.Lose(entry, entry.loss);
        }
        if (scene.loops < entry.loops) {
            plan.Lose(entry, Translate(Text::LoopsLimited).arg(scene.loops));
        }
        // A missing target is reported only if the scene would have gone there: always with
        // SaEnd::Target, but with SaEnd::NextScene only when it has loops.
        const bool goesOn = entry.end == SaEnd::Target || (entry.end == SaEnd::NextScene && entry.loops > 0);
        if (goesOn && entry.target && !numbers.contains(entry.target)) {
            plan.Lose(entry, Translate(Text::NextSceneNotHeld));
        }
        FitDates(entry, scene.trigger);
        return scene;
    }

    // A start date that doesn't fit is reported and left as it is, and the end date is then not
    // looked at. An end date alone is pulled back to the last day that can be packed: with a base
    // year of 2010, 1 January 2026 less one day gives 31 December 2025.
    void FitDates(const SaEntry &entry, SaTrigger &trigger) {
        if (trigger.startDate.isValid() && !HoldsDate(trigger.startDate)) {
            plan.Lose(entry, Translate(Text::StartDateNotHeld));
        } else if (trigger.endDate.isValid() && !HoldsDate(trigger.endDate)) {
            trigger.endDate = QDate(SaBaseYear(plan.image.featureLevel) + kCalendarYears, 1, 1).addDays(-1);
            plan.Lose(entry, Translate(Text::EndDateNotHeld));
        }
    }

    // Split dates hold any date; packed ones are tried out with PackDate itself.
    bool HoldsDate(const QDate &date) const {
        const int level = plan.image.featureLevel;
        return HasSplitDates(level) || PackDate(date, SaBaseYear(level)) != kNoPackedDate;
    }

    // Feature levels 1 and 3 can't hold, so there a scene set to hold stops instead.
    int EndCodeOf(SaEnd end) const {
        const int level = plan.image.featureLevel;
        const bool canHold = level != 1 && level != 3;
        return end == SaEnd::NextScene ? kEndGoesOn : end == SaEnd::Hold && canHold ? kEndHolds : kEndStops;
    }

    // Areas without scenes are left out: their channels go to the next one.
    void PlanAreas() {
        const std::vector<int> ends = session.host.AreaEnds();
        int first = 0;
        for (int i = 0; i < areas.size(); ++i) {
            // Each area starts where the one before ended, and the last runs to kLastAddress. With
            // ends 99, 199 and 299 and scenes in areas 0, 2 and 3, area 0 gets 0 to 99, area 2
            // gets 100 to 299, and area 3 the rest. An area beyond the host's ends also runs to
            // the last address.
            const int last =
                i + 1 < areas.size() && areas[i] < int(ends.size()) ? ends[size_t(areas[i])] : kLastAddress;
            plan.show.areas[size_t(i)] = {first, last};
            first = last + 1;
            const SaEntry *start = session.scenes.DefaultScene(areas[i]);
            // The start scene may have been cut off by the limit; value() then gives 0, as for
            // none.
            plan.show.options.startScenes[size_t(i)] = start ? numbers.value(start->id) : 0;
        }
    }

    void PlanModes() {
        std::vector<quint8> modes = session.host.Modes();
        const size_t slotCount = modes.size();
        const quint8 lastKnown = session.devices.AllHaveAreas() ? kScheduleMode : kDimmerMode;
        // The areas mode needs its own check, because it may lie below lastKnown and still be
        // missing on this interface.
        EraseIf(modes, [=](quint8 mode) { return mode > lastKnown || (mode == kAreasMode && !hasAreasMode); });

        // Without a way to choose a scene, it has to begin with one.
        int &firstScene = plan.show.options.startScenes[0];
        const bool choosesScenes = std::any_of(modes.begin(), modes.end(), [](quint8 it) { return it <= kPagesMode; });
        if (!choosesScenes && firstScene == 0 && !plan.scenes.empty()) {
            firstScene = 1;
        }

        // Dropped modes leave their slots empty at the end, and one more empty slot closes the
        // row: four modes of which one is dropped become three and two times kNoMode. buttonModes
        // must have room for that extra slot.
        modes.resize(slotCount + 1, kNoMode);
        if (isController) {
            modes = {1, 1, 1, 1};
        }
        plan.show.buttonModes = {};
        std::copy(modes.begin(), modes.end(), plan.show.buttonModes.begin());
        // This counts the host's slots, not the modes that are left in them.
        plan.show.buttonModeCount = int(slotCount);
    }

    CSaSession &session;
    const SaTarget target;
    const CDeviceRecord *const device;  // null with the default configuration
    const CSaConfig &config;
    const bool isController, hasAreasMode;
    SaPlan plan;
    QHash<SaSceneId, int> numbers;
    QVector<int> areas;  // those that have scenes
};

}  // namespace

SaPlan PlanSaShow(CSaSession &session, const DeviceRef &device, SaTarget target) {
    return CPlanner(session, device, target).Plan();
}

// The same text is kept once, so two scenes with equal names and the same loss share one line.
void SaPlan::Lose(const SaEntry &scene, const QString &why) {
    const QString loss = QStringLiteral("'%1' : %2").arg(scene.name, why);
    if (!losses.contains(loss)) {
        losses += loss;
    }
}

bool SaPlan::HasSchedules() const {
    return std::any_of(show.scenes.begin(), show.scenes.end(),
                       [](const SaScene &scene) { return scene.trigger.startDate.isValid(); });
}

// Frames cover one unbroken range of universes, while steps belong to the one or two listed
// outputs.
bool SaPlan::Plays(int universe) const {
    const int nth = universe - image.firstUniverse;
    return HasFrames() ? nth >= 0 && nth < image.universeCount
                       : std::find(universes.begin(), universes.end(), universe) != universes.end();
}

qint64 SaPlan::StepCount() const {
    qint64 count = 0;
    for (const SaScene &scene : show.scenes) {
        count += scene.stepCount;
    }
    return count;
}

// Examples are "artnetshow.sdq" and, with split dates, "sdcardshowv2.sdq".
QString SaPlan::FileName() const {
    return QStringLiteral("%1show%2.sdq")
        .arg(HasFrames() ? "artnet" : "sdcard", HasSplitDates(image.featureLevel) ? "v2" : "");
}

// An image with steps carries an extra black scene of one step, an Art-Net image none. Two scenes
// of 10 and 5 steps with 512 channels on one output take 3 * 32 = 96 bytes for scenes and 16 * 516
// = 8256 for steps, on top of the header. This must match what the image writer produces, as the
// limit for cards is checked against it.
qint64 SaPlan::FileSize() const {
    const int blackScenes = HasFrames() ? 0 : 1;
    const qint64 stepBytes =
        HasFrames() ? image.universeCount * kUniverseChannels : kStepHeaderBytes + image.outputs[0] + image.outputs[1];
    return CSaImageWriter::HeaderSize(image.featureLevel) +
           (qint64(show.scenes.size()) + blackScenes) * kSceneHeaderBytes + (StepCount() + blackScenes) * stepBytes;
}

// The steps are passed scene by scene, not as the sum from StepCount, so that the model can reckon
// with each scene.
qint64 SaPlan::MemoryUse(const CDeviceRecord &device) const {
    std::vector<int> stepCounts;
    for (const SaScene &scene : show.scenes) {
        stepCounts.push_back(scene.stepCount);
    }
    return GetSaMemorySize(SaModel(device), image.outputs[0], image.outputs[1], stepCounts);
}
