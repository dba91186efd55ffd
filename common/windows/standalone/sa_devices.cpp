/*
 * Keeps the stand-alone settings of the interfaces in step with the hardware, the show and the
 * user. Start sets up the defaults and watches the host's list; Relist prepares what is new, Read
 * asks a real interface for its settings, and TakeAnswers merges them into the record's saConfig.
 * The count in reads tells when the last answer is in, and KeepOneMaster waits for that, since it
 * compares all configs. Where no interface is listed, defaultConfig stands in for them.
 */
#include "common/windows/standalone/sa_devices.h"

#include "common/base/texts.h"
#include "common/base/universe.h"
#include "common/devices/models/device_catalogue.h"
#include "common/devices/standalone/sa_commands.h"
#include "common/windows/standalone/sa_session.h"

namespace {

constexpr int kDefaultMemoryModel = 3, kLastChannelChoice = 15;
constexpr int kMostContacts = 7;
constexpr int kLeastInputChannels = 2;

/// All that the windows show of an interface, asked for in one go.
struct Answers {
    std::optional<SaOptions> options;
    std::optional<std::array<quint8, 17>> contactFunctions;
    std::optional<quint32> memorySize;
    std::optional<SaClock> clock;
};

// Works on the link and copies of what it must know, not on the record; storing is left to
// TakeAnswers. An interface without contact functions isn't asked for them, and their answer stays
// empty.
Answers ReadSettings(CDeviceLink &link, const SaModel &model, bool hasContactFunctions) {
    Answers answers;
    answers.options = ReadSaOptions(link, model, {});
    if (hasContactFunctions) {
        answers.contactFunctions = ReadSaDeviceBytes(link);
    }
    answers.memorySize = ReadSaInfo(link);
    answers.clock = ReadSaDateTime(link, model);
    return answers;
}

void TakeClock(CSaConfig &config, const std::optional<SaClock> &clock) {
    // A missing answer or an impossible date leaves the last known clock as it was.
    if (clock && clock->date.isValid() && clock->time.isValid()) {
        config.deviceDate = clock->date;
        config.deviceTime = clock->time;
    }
}

void TakeAnswers(CDeviceRecord &record, const Answers &answers) {
    CSaConfig &config = record.saConfig;
    if (answers.options) {
        ReadSaConfig(*answers.options, record.standAlone, record.mergeOnly, config);
    }
    // Comes after ReadSaConfig, so that the mode is the one just read. As an input, the second
    // line takes its count from the interface; one outside 2 to kUniverseChannels, such as 0,
    // becomes a full universe.
    if (answers.options && config.ioMode == CSaDevices::kOutputAndInput) {
        const int count = answers.options->channels[1];
        config.channelCounts[1] =
            count >= kLeastInputChannels && count <= kUniverseChannels ? count : kUniverseChannels;
    }
    if (answers.contactFunctions) {
        config.contactFunctions = *answers.contactFunctions;
        // Memory that was never written is all ones.
        std::replace_if(
            config.contactFunctions.begin(), config.contactFunctions.end(),
            [](quint8 code) { return code >= 1 << kMostContacts; }, 0);
    }
    record.memorySize = answers.memorySize.value_or(record.memorySize);
    TakeClock(config, answers.clock);
}

/// From the first to the last that the show uses, but at least two where there are so many.
std::pair<int, int> UsedRange(const SaHost &host) {
    int first = -1, last = 0;
    for (int universe = 0; universe < host.UniverseCount(); ++universe) {
        if (host.IsUsed(universe)) {
            first = first < 0 ? universe : first;
            last = universe;
        }
    }
    first = std::max(first, 0);
    // A single used universe 3 gives 3 to 4, and none at all gives 0 to 1. The upper end may lie
    // beyond the last universe; ProposeRange lowers it.
    return {first, std::max(last, first + 1)};
}

}  // namespace

QString SaDeviceText(const CDeviceRecord &record, int row) {
    QString state = record.modelName;
    if (!record.IsOpen() && !record.isVirtual) {
        state = Translate(record.lost ? Text::NotResponding : Text::Disconnected);
    }
    return Translate(Text::Device) + QStringLiteral(" #%1 : %2").arg(row + 1).arg(state);
}

// Needs at least one port, as the iterators are read without a check. Ports on 4, 2 and 7 give the
// range 2 to 7.
void FitArtNetRange(CDeviceRecord &record) {
    const auto [first, last] =
        std::minmax_element(record.ports.begin(), record.ports.begin() + record.portCount,
                            [](const DevicePort &a, const DevicePort &b) { return a.saUniverse < b.saUniverse; });
    record.saConfig.artNetFirst = first->saUniverse;
    record.saConfig.artNetLast = last->saUniverse;
}

CSaDevices::CSaDevices(CSaSession &owner) : session(owner), host(owner.host) {
    defaultConfig.memoryModel = kDefaultMemoryModel;
    defaultConfig.maxChannelChoice = kLastChannelChoice;
    defaultConfig.ioMode = kTwoOutputs;
    // A line at -1 has no universe, and Fit gives it no channels.
    defaultConfig.universes = {0, host.UniverseCount() > 1 ? 1 : -1, -1, -1};
}

// The list

void CSaDevices::Start() {
    // Forgets what was prepared, so that Relist prepares each open or virtual interface again.
    known.clear();
    current = nullptr;
    Fit(defaultConfig);
    // Has to precede ProposeRange, which compares with the previous proposal to tell whether a
    // range is the user's own.
    oldRange = std::exchange(usedRange, UsedRange(host));
    ProposeRange(defaultConfig);
    // Without this, a second Start with no Stop between would relist twice for each change.
    QObject::disconnect(listWatch);
    listWatch = QObject::connect(&host.devices, &CDeviceManager::listChanged, &session, [this] { Relist(); });
    Relist();
}

void CSaDevices::Stop() {
    QObject::disconnect(listWatch);
    if (IsSaModeOn()) {
        SwitchSaMode();
    }
    list.clear();
    current = nullptr;
}

// One that returns after a pulled cable keeps what the user has set meanwhile.
void CSaDevices::Relist() {
    list = host.ListDevices();
    bool hasNew = false;
    for (const DeviceRef &record : qAsConst(list)) {
        // A closed interface isn't marked as known, so it is prepared once a later change of the
        // list finds it open.
        if (!known.contains(record) && (record->IsOpen() || record->isVirtual)) {
            known += record;
            Prepare(record);
            hasNew = true;
        }
    }
    if (!list.contains(current)) {
        current = list.value(0);
    }
    // While reads are under way, the last answer calls KeepOneMaster instead.
    if (hasNew && !IsReading()) {  // else the user may have chosen to have none
        KeepOneMaster();
    }
    emit session.changed();
}

void CSaDevices::Prepare(const DeviceRef &record) {
    CSaConfig &config = record->saConfig;
    const int last = host.UniverseCount() - 1;
    for (size_t line = 0; line < size_t(record->portCount); ++line) {
        const DevicePort &port = record->ports[line];
        // The stand-alone universe counts where one is set, else the port's other one. Both are
        // capped to the show: with 4 universes, 6 becomes 3.
        config.universes[line] = std::min(port.saUniverse >= 0 ? port.saUniverse : int(port.universe), last);
    }
    Fit(config);
    if (!record->isVirtual) {
        ProposeRange(config);
        Read(record);
    }
}

/// What the user has chosen stays.
void CSaDevices::ProposeRange(CSaConfig &config) const {
    const CSaConfig untouched;
    const std::pair range(config.artNetFirst, config.artNetLast);
    // With a previous proposal of 0 to 1, a config at 0 to 1 moves to the new one, while 2 to 5
    // stays, apart from the cap below.
    if (range == oldRange || range == std::pair(untouched.artNetFirst, untouched.artNetLast)) {
        std::tie(config.artNetFirst, config.artNetLast) = usedRange;
    }
    const int last = host.UniverseCount() - 1;
    config.artNetFirst = std::min(config.artNetFirst, last);
    config.artNetLast = std::min(config.artNetLast, last);
}

void CSaDevices::Read(const DeviceRef &record) {
    reads++;
    const auto read = [model = SaModel(*record), hasFunctions = record->hasContactTypes](CDeviceLink &link) {
        return ReadSettings(link, model, hasFunctions);
    };
    Ask(record, read, &session, [this, record](const Answers &answers) {
        TakeAnswers(*record, answers);
        Fit(record->saConfig);  // its second line may be an output again
        if (answers.options) {
            session.ownShows.Recognise(record, *answers.options);  // before the user changes it
        }
        // The contact functions just read may claim contacts that start scenes in memory.
        FreeContactsOfScenes();
        // Settled at the last answer, because an interface still being read could turn out to be a
        // master as well.
        if (--reads == 0) {
            KeepOneMaster();
        }
        emit session.changed();
    });
}

void CSaDevices::Choose(int row) {
    current = list.value(row);
    ReadClock();
    emit session.changed();
}

void CSaDevices::ReadClock() {
    if (!current || !current->IsOpen() || !current->standAlone) {
        return;
    }
    const auto read = [model = SaModel(*current)](CDeviceLink &link) { return ReadSaDateTime(link, model); };
    // Holds on to the interface that was asked, since another may be current by the time the clock
    // arrives.
    Ask(current, read, &session, [this, record = current](const std::optional<SaClock> &clock) {
        TakeClock(record->saConfig, clock);
        emit session.changed();
    });
}

bool CSaDevices::IsAnyOpen() const {
    return std::any_of(list.begin(), list.end(), [](const DeviceRef &record) { return record->IsOpen(); });
}

bool CSaDevices::AreAllOld() const {
    // The first test keeps a list without an open interface from counting as old.
    return IsAnyOpen() && std::none_of(list.begin(), list.end(), CDeviceManager::IsStandAloneDevice);
}

bool CSaDevices::AllHaveAreas() const {
    // Looks just at stand-alone interfaces with a card; a list without one gives true.
    return std::none_of(list.begin(), list.end(), [](const DeviceRef &record) {
        return CDeviceManager::IsStandAloneDevice(record) && record->hasCard && !record->hasAreas;
    });
}

bool CSaDevices::HasAreasMode(const DeviceRef &record) const {
    return !record || (record->hasAreas && host.AreaEnds().size() > 1);
}

// The current interface

bool CSaDevices::IsEditable() const {
    // A real interface is locked while reads are under way, because TakeAnswers writes into the
    // same config and would overwrite an edit. A virtual one is never read.
    return !current || current->isVirtual || (current->IsOpen() && !IsReading());
}

bool CSaDevices::HasSettings() const {
    return IsEditable() && Has(&CDeviceRecord::standAlone);
}

int CSaDevices::ContactCodes() const {
    // One bit for each contact: seven give 127, two give 3.
    return (1 << (current ? ContactCount(*current) : kMostContacts)) - 1;
}

void CSaDevices::SetIoMode(int mode) {
    CSaConfig &config = Config();
    if (mode == config.ioMode) {
        return;
    }
    if (mode == kOutputAndInput) {
        config.channelCounts[1] = kUniverseChannels;
    } else if (config.ioMode == kOutputAndInput) {
        const int universe = config.universes[1];
        config.channelCounts[1] = universe < 0 ? 0 : FitChannelCount(config, host.NeededChannels(universe));
    }
    config.ioMode = mode;
    OutdateScenes();
}

void CSaDevices::SetUniverse(int line, int universe) {
    CSaConfig &config = Config();
    config.universes[size_t(line)] = universe;
    config.channelCounts[size_t(line)] = FitChannelCount(config, host.NeededChannels(universe));
    if (current) {
        current->ports[size_t(line)].saUniverse = universe;  // the settings keep it
    }
    if (current && current->isVirtual) {  // the show keeps it
        // Reads the saUniverse of the ports, so it has to follow the assignment above.
        FitArtNetRange(*current);
        host.SetModified();
    }
    OutdateScenes();
}

void CSaDevices::OutdateScenes() {
    allowsConfigOnly = false;
    emit session.changed();
}

void CSaDevices::Fit(CSaConfig &config) const {
    for (size_t line = 0; line < config.universes.size(); ++line) {
        const int universe = config.universes[line];
        // An input keeps the count that TakeAnswers or SetIoMode gave it, whatever its universe
        // needs.
        if (line != 1 || config.ioMode != kOutputAndInput) {
            config.channelCounts[line] = universe < 0 ? 0 : FitChannelCount(config, host.NeededChannels(universe));
        }
    }
}

void CSaDevices::FitChannelCounts() {
    Fit(defaultConfig);
    for (const DeviceRef &record : qAsConst(list)) {
        Fit(record->saConfig);
    }
    OutdateScenes();
}

// All interfaces

std::vector<CSaConfig *> CSaDevices::ConfigsWithSettings() {
    if (list.isEmpty()) {
        return {&defaultConfig};
    }
    std::vector<CSaConfig *> configs;
    for (const DeviceRef &record : qAsConst(list)) {
        if (CDeviceManager::IsStandAloneDevice(record)) {
            configs.push_back(&record->saConfig);
        }
    }
    return configs;
}

void CSaDevices::FreeContactsOfScenes() {
    for (CSaConfig *config : ConfigsWithSettings()) {
        for (const SaEntry &scene : session.scenes.All()) {
            if (*scene.isInMemory && scene.trigger->contact >= 0) {
                // A code is one above the index of its contact, and 0 frees the entry: a scene on
                // contact 2 clears entries with code 3.
                std::replace(config->contactFunctions.begin(), config->contactFunctions.end(),
                             quint8(scene.trigger->contact + 1), quint8(0));
            }
        }
    }
}

// "Latest takes priority" has no master, and doesn't go with several areas.
void CSaDevices::KeepOneMaster() {
    const std::vector<CSaConfig *> configs = ConfigsWithSettings();
    bool hasMaster = false;
    // The first that isn't a slave stays master and turns those after it: slave flags of false,
    // false, true become false, true, true.
    for (CSaConfig *config : configs) {
        config->msLtp = config->msLtp && host.AreaEnds().size() == 1;
        config->slave = config->slave || config->msLtp || hasMaster;
        hasMaster = hasMaster || !config->slave;
    }
    // If all were slaves, the first takes over, unless it has msLtp. The default config of an
    // empty list may stay a slave.
    if (!hasMaster && !list.isEmpty() && !configs.empty() && !configs.front()->msLtp) {
        configs.front()->slave = false;
    }
    // Depends on the slave flags, so it runs once they are settled.
    for (CSaConfig *config : configs) {
        config->msNoRelease = config->msNoRelease && config->slave && (config->msDesynchro || config->msLtp);
    }
}

void CSaDevices::SetSlave(bool isSlave) {
    CSaConfig &config = Config();
    if (isSlave) {
        config.msActive = false;
    } else {
        config.msNoRelease = false;
        // This turns config itself too; the assignment below makes it the master again, so it must
        // stay behind the loop.
        for (CSaConfig *other : ConfigsWithSettings()) {
            other->slave = true;
        }
    }
    config.slave = isSlave;
    session.SetModified();
}

void CSaDevices::SetSync(Sync sync) {
    for (CSaConfig *config : ConfigsWithSettings()) {
        config->msDesynchro = sync == Sync::Desynchronized;
        config->msLtp = sync == Sync::Ltp;
    }
    // Ltp has made all of them slaves, so on leaving it this makes the first one master again.
    // With several areas it takes Ltp back.
    KeepOneMaster();
    session.SetModified();
}

void CSaDevices::SwitchSaMode() {
    // The mode is on for as long as the COutputPause exists. On leaving, the device manager is
    // told before the pause ends.
    if (saMode) {
        host.devices.SwitchSaMode(false);
        saMode.reset();
    } else {
        saMode = std::make_unique<COutputPause>(host.output, nullptr);
    }
    emit session.changed();
}
