#include "common/devices/models/device_catalogue.h"

#include <algorithm>

namespace {

using Version = std::array<quint8, 4>;

constexpr int kAny = -1;
constexpr int kBoth = kDeskDevices | kMapperDevices;
constexpr int kDesk = kDeskDevices;
constexpr int kMapper = kMapperDevices;

constexpr int kWirelessType = 11;
constexpr int kWiredType = 15;  // for interfaces on the network whose firmware line isn't known

struct FirmwareLine {
    int major, minor, fromBuild;
    int typeCode;
    int families;
};

constexpr FirmwareLine kFirmwareLines[] = {
    {1, 0, 0, 1, kDesk},        {1, 1, 0, 10, kDesk},    {2, 0, 0, 2, kDesk},    {2, 1, 2, 17, kBoth},
    {2, 1, 0, 16, kBoth},       {2, 2, 0, 12, kBoth},    {2, 3, 0, 14, kBoth},   {2, 4, 0, 13, kBoth},
    {2, 5, 0, 15, kBoth},       {3, kAny, 0, 3, kDesk},  {4, 0, 0, 4, kDesk},    {4, 1, 0, 6, kDesk},
    {4, 2, 0, 5, kBoth},        {4, 3, 0, 7, kBoth},     {5, kAny, 0, 8, kBoth}, {13, kAny, 0, 18, kBoth},
    {14, kAny, 0, 19, kMapper}, {15, kAny, 0, 9, kBoth},
};

struct Model {
    const char *name;
    int ports;  // kUsbOnly: a second one only when it hangs on USB, and not a free one
    int families;
};
constexpr int kUsbOnly = 0;

constexpr Model kModels[] = {
    {"Marvo DMX", 2, kBoth},
    {"MARVO-E 1024", 2, kBoth},
    {"OLSA 1024", 2, kBoth},
    {"Pellum 1024", 2, kDesk},
    {"OLSA E 1024", 2, kBoth},
    {"OLSA E PRO", 2, kBoth},
    {"KELDA 1024", 2, kBoth},
    {"KELDA-E 1024", 2, kBoth},
    {"KELDA-E 2048", 4, kBoth},
    {"VNSA 1024", 2, kDesk},
    {"Fenro 1024", 2, kBoth},
    {"ZOLT4", 2, kBoth},
    {"ZOLT8", 2, kBoth},
    {"ZOLT16", 2, kBoth},
    {"PRO ZOLT", 2, kBoth},
    {"PROZOLT-E", 2, kBoth},
    {"ZOLT32", 2, kBoth},
    {"ZOLT64", 2, kBoth},
    {"ZOLT128", 2, kBoth},
    {"ZOLT255", 2, kBoth},
    {"TAVRON 128", 2, kBoth},
    {"TAVRON-E 128", 2, kBoth},
    {"TAVRON 255", 2, kBoth},
    {"TAVRON-E 255", 2, kBoth},
    {"OMBRA 1024", 2, kBoth},
    {"Marvo 512", kUsbOnly, kBoth},
    {"MARVO-E 512", kUsbOnly, kBoth},
    {"OLSA 512", kUsbOnly, kBoth},
    {"KELDA-E 512", kUsbOnly, kBoth},
    {"Fenro 512", kUsbOnly, kBoth},
    {"OMBRA 512", kUsbOnly, kBoth},
    {"Pellum 512", 1, kBoth},
    {"VN 128", 1, kBoth},
    {"VN 32", 1, kMapper},
    {"VNSA TRIG", 1, kBoth},
    {"VNSA 512", 1, kDesk},
    {"VNSA WIFI", 1, kDesk},
};

struct PortLayout {
    int code;
    int modeA, modeB;  // kAny: as it is
    int furtherModes;
    bool keepsMerge;
};

constexpr PortLayout kPortLayouts[] = {
    {16, kPortOutput, kPortOff, kPortOff, false}, {17, kAny, kPortOff, kPortOff, false},
    {32, kPortOutput, kPortOutput, kAny, false},  {33, kAny, kAny, kAny, true},
    {34, kPortInput, kPortOutput, kAny, false},   {35, kPortOutput, kPortInput, kAny, true},
    {36, kPortInput, kPortInput, kAny, false},
};
constexpr PortLayout kNoPorts = {0, kPortOff, kPortOff, kAny, false};

constexpr Version kAlways = {0, 0, 0, 0};
constexpr Version kNever = {255, 255, 255, 255};

enum DmxInTrigger { kNoTrigger, kWithFreePort, kWithAnyPort };

// What an interface can do, by type code; versions say since which firmware.
struct Capabilities {
    int typeCode;
    bool separatePorts, answersChecked;
    Version readBack;
    bool standAlone, hasCard;
    bool hasContacts;  // and remote controls
    Version hasContactTypes, hasAreas, hasLightSensor, hasPriority;
    DmxInTrigger dmxInTrigger;
    int channelStepRow;
};

constexpr Capabilities kCapabilities[] = {
    {1, true, false, {2, 0, 1, 1}, false, false, false, kNever, kNever, kNever, kNever, kNoTrigger, 1},
    {2, true, false, {2, 0, 1, 1}, false, false, false, kNever, kNever, kNever, kNever, kNoTrigger, 1},
    {3, true, false, kAlways, false, false, false, kNever, kNever, kNever, kNever, kNoTrigger, 2},
    {4, true, false, kAlways, false, false, false, kNever, kNever, kNever, kNever, kNoTrigger, 2},
    {5, false, true, kAlways, false, false, true, kNever, kNever, kNever, kNever, kNoTrigger, 3},
    {6, true, false, kAlways, false, false, false, kNever, kNever, kNever, kNever, kNoTrigger, 2},
    {7, false, true, kAlways, false, false, true, kNever, kNever, kNever, kNever, kNoTrigger, 3},
    {8, false, true, kNever, false, false, false, kNever, kNever, kNever, kNever, kNoTrigger, 0},
    {9, false, true, kAlways, false, false, true, kNever, kNever, kNever, kNever, kNoTrigger, 4},
    {10, true, false, {1, 1, 2, 0}, true, false, true, kNever, kNever, kNever, kNever, kNoTrigger, 3},
    {11, true, false, kNever, true, false, true, kNever, kNever, kNever, kNever, kNoTrigger, 3},
    {12, false, true, kAlways, true, true, true, kAlways, kNever, kNever, kNever, kWithFreePort, 4},
    {13, false, true, kAlways, true, true, true, kAlways, {2, 4, 0, 1}, {2, 4, 0, 4}, {2, 4, 0, 5}, kWithFreePort, 4},
    {14, false, true, kAlways, true, true, true, kAlways, kAlways, {2, 3, 0, 3}, {2, 3, 0, 4}, kWithFreePort, 4},
    {15, false, true, kAlways, true, true, true, kAlways, kAlways, kAlways, kAlways, kWithFreePort, 4},
    {16, false, true, kAlways, true, false, true, {2, 1, 0, 4}, kNever, {2, 1, 1, 0}, {2, 1, 1, 1}, kWithAnyPort, 3},
    {17, false, true, kAlways, true, false, true, {2, 1, 0, 4}, kNever, {2, 1, 1, 0}, {2, 1, 1, 1}, kWithAnyPort, 3},
    {18, false, true, kAlways, true, true, true, kAlways, kAlways, kAlways, kAlways, kWithFreePort, 4},
    {19, false, true, kAlways, true, true, true, kAlways, kNever, kAlways, kAlways, kWithAnyPort, 4},
};

// Which stand-alone layouts an interface understands: those of the last row that its firmware has reached.
struct FeatureLevel {
    int typeCode;
    Version since;
    int level;
};

constexpr FeatureLevel kFeatureLevels[] = {
    {1, kAlways, 1},        {2, kAlways, 1},        {3, kAlways, 1},        {4, kAlways, 1},
    {5, kAlways, 2},        {6, kAlways, 1},        {7, kAlways, 2},        {8, kAlways, 2},
    {9, kAlways, 13},       {10, kAlways, 3},       {10, {1, 1, 5, 0}, 4},  {11, kAlways, 3},
    {11, {1, 1, 2, 0}, 5},  {12, kAlways, 6},       {12, {2, 2, 1, 0}, 7},  {13, kAlways, 7},
    {13, {2, 4, 0, 1}, 8},  {13, {2, 4, 1, 0}, 9},  {13, {2, 4, 1, 2}, 10}, {14, kAlways, 8},
    {14, {2, 3, 1, 0}, 9},  {14, {2, 3, 1, 2}, 10}, {15, kAlways, 11},      {15, {2, 5, 2, 0}, 12},
    {15, {2, 5, 3, 1}, 13}, {16, kAlways, 14},      {16, {2, 1, 0, 6}, 15}, {17, kAlways, 14},
    {17, {2, 1, 0, 6}, 15}, {18, kAlways, 13},      {19, kAlways, 11},
};

struct CurrentFirmware {
    int typeCode;
    Version from;  // interfaces with at least this version can get the current one
    Version current;
};

constexpr CurrentFirmware kCurrentFirmware[] = {
    {1, kAlways, {1, 0, 0, 6}},       {2, kAlways, {2, 0, 2, 2}},       {3, kAlways, {3, 0, 0, 2}},
    {4, kAlways, {4, 0, 0, 1}},       {5, kAlways, {4, 2, 1, 3}},       {5, {4, 2, 2, 0}, {4, 2, 2, 0}},
    {6, kAlways, {4, 1, 0, 1}},       {7, kAlways, {4, 3, 1, 1}},       {7, {4, 3, 2, 0}, {4, 3, 2, 0}},
    {8, kAlways, {5, 0, 0, 6}},       {9, kAlways, {15, 0, 1, 1}},      {10, kAlways, {1, 1, 5, 7}},
    {11, kAlways, {1, 1, 3, 5}},      {12, kAlways, {2, 2, 1, 2}},      {13, kAlways, {2, 4, 1, 3}},
    {14, kAlways, {2, 3, 1, 3}},      {15, {2, 5, 1, 0}, {2, 5, 2, 3}}, {15, {2, 5, 3, 0}, {2, 5, 4, 0}},
    {16, {2, 0, 0, 9}, {2, 1, 1, 3}}, {17, kAlways, {2, 1, 2, 4}},      {18, kAlways, {13, 0, 1, 0}},
    {19, kAlways, {14, 0, 0, 0}},
};

struct DefaultConfigRow {
    const char *model;
    DefaultDmxConfig config;
};

constexpr DefaultDmxConfig kPlain = {33, 255, 3};
constexpr DefaultDmxConfig kWithAreas = {33, 255, 17};

constexpr DefaultConfigRow kDefaultConfigs[] = {
    {"Marvo 512", kPlain},
    {"Marvo DMX", kPlain},
    {"MARVO-E 512", kPlain},
    {"MARVO-E 1024", kPlain},
    {"OLSA 512", kPlain},
    {"VNSA TRIG", kPlain},
    {"KELDA 1024", kPlain},
    {"KELDA-E 512", kPlain},
    {"Fenro 512", kPlain},
    {"ZOLT4", kPlain},
    {"ZOLT8", kPlain},
    {"ZOLT16", kPlain},
    {"PRO ZOLT", kPlain},
    {"PROZOLT-E", kPlain},
    {"ZOLT32", kPlain},
    {"ZOLT64", kPlain},
    {"ZOLT128", kPlain},
    {"TAVRON 128", kPlain},
    {"TAVRON-E 128", kPlain},
    {"ZOLT255", kPlain},
    {"TAVRON 255", kPlain},
    {"TAVRON-E 255", kPlain},
    {"OMBRA 512", kPlain},
    {"OLSA 1024", kWithAreas},
    {"OLSA E 1024", kWithAreas},
    {"OLSA E PRO", kWithAreas},
    {"KELDA-E 1024", kWithAreas},
    {"KELDA-E 2048", kWithAreas},
    {"Fenro 1024", kWithAreas},
    {"OMBRA 1024", kWithAreas},
    {"Pellum 512", {16, 255, 0}},
    {"VN 128", {16, 63, 0}},
    {"VN 32", {16, 15, 0}},
};

const PortLayout &LayoutOf(const CDeviceRecord &record) {
    const auto found = std::find_if(std::begin(kPortLayouts), std::end(kPortLayouts),
                                    [&](const PortLayout &layout) { return layout.code == record.portCode; });
    return found == std::end(kPortLayouts) ? kNoPorts : *found;
}

int ChannelChoice(int row, int channelCount) {
    if (channelCount >= 512) {
        return 15;
    }
    const auto &counts = kSaChannelTable[row];
    const auto found = std::find(std::begin(counts), std::end(counts), channelCount);
    return found == std::end(counts) ? 15 : int(found - std::begin(counts));
}

}  // namespace

int TypeCodeOf(const Version &version, int kind, DeviceFamily family) {
    if (kind == kWirelessDevice) {
        return kWirelessType;
    }
    for (const FirmwareLine &line : kFirmwareLines) {
        // The desk's own lines are older than network sockets.
        if (!(line.families & family) || (kind == kWiredDevice && line.families == kDesk)) {
            continue;
        }
        if (version[0] == line.major && (line.minor == kAny || version[1] == line.minor) &&
            version[2] >= line.fromBuild) {
            return line.typeCode;
        }
    }
    return kind == kWiredDevice ? kWiredType : 0;
}

bool SetPortsOfModel(CDeviceRecord &record, DeviceFamily family, int maxPorts) {
    const auto model = std::find_if(std::begin(kModels), std::end(kModels), [&](const Model &candidate) {
        return (candidate.families & family) && record.modelName == QLatin1String(candidate.name);
    });
    if (model == std::end(kModels)) {
        return false;
    }

    record.mergeOnly = model->ports == kUsbOnly && record.kind == kUsbDevice;
    const int ports = model->ports != kUsbOnly ? model->ports : record.mergeOnly ? 2 : 1;
    const bool singlePort = record.typeCode == 4 || record.typeCode == 5;
    record.portCount = singlePort ? 1 : std::min(ports, maxPorts);
    for (int port = 0; port < int(record.ports.size()); ++port) {
        record.ports[size_t(port)].mode = port < record.portCount ? kPortOutput : kPortOff;
    }
    return true;
}

void ApplyPortConfig(CDeviceRecord &record) {
    const PortLayout &layout = LayoutOf(record);
    for (size_t port = 0; port < record.ports.size(); ++port) {
        const int mode = port == 0 ? layout.modeA : port == 1 ? layout.modeB : layout.furtherModes;
        if (mode != kAny) {
            record.ports[port].mode = mode;
        }
    }
    if (!layout.keepsMerge) {
        record.merge = false;
    }
}

std::optional<PortMode> FixedPortMode(const CDeviceRecord &record, int port) {
    int mode = port < record.portCount ? kAny : int(kPortOff);
    if (port == 0) {
        mode = record.mergeOnly ? int(kPortOutput) : LayoutOf(record).modeA;
    } else if (port == 1) {
        mode = record.mergeOnly ? kAny : LayoutOf(record).modeB;
    }
    return mode == kAny ? std::nullopt : std::optional(PortMode(mode));
}

bool CanMerge(const CDeviceRecord &record) {
    return record.mergeOnly || LayoutOf(record).keepsMerge;
}

void SetCapabilities(CDeviceRecord &record) {
    const auto row = std::find_if(std::begin(kCapabilities), std::end(kCapabilities),
                                  [&](const Capabilities &candidate) { return candidate.typeCode == record.typeCode; });
    if (row == std::end(kCapabilities)) {
        return;
    }
    const auto since = [&](const Version &version) { return record.version >= version; };

    record.separatePorts = row->separatePorts;
    record.answersChecked = row->answersChecked;
    record.readBack = since(row->readBack);
    record.standAlone = row->standAlone;
    record.hasCard = row->hasCard;
    record.hasContacts = record.hasRemote = row->hasContacts && record.modelName != QLatin1String("VN 32");
    record.hasContactTypes = since(row->hasContactTypes);
    record.hasAreas = since(row->hasAreas) && record.optionCode >= 16 && record.optionCode <= 18;
    record.hasDmxInTrigger =
        row->dmxInTrigger == kWithAnyPort || (row->dmxInTrigger == kWithFreePort && !record.mergeOnly);
    record.hasLightSensor = since(row->hasLightSensor);
    record.hasPriority = since(row->hasPriority);
    for (const FeatureLevel &step : kFeatureLevels) {
        if (step.typeCode == record.typeCode && since(step.since)) {
            record.featureLevel = step.level;
        }
    }
    record.saConfig.memoryModel = row->channelStepRow;
    record.saConfig.maxChannelChoice = ChannelChoice(row->channelStepRow, record.channelCount);
}

const DefaultDmxConfig *DefaultConfigOf(const QString &modelName) {
    for (const DefaultConfigRow &row : kDefaultConfigs) {
        if (modelName == QLatin1String(row.model)) {
            return &row.config;
        }
    }
    return nullptr;
}

int CompareFirmwareVersion(const CDeviceRecord &record) {
    const CurrentFirmware *newest = nullptr;
    for (const CurrentFirmware &row : kCurrentFirmware) {
        if (row.typeCode == record.typeCode && record.version >= row.from) {
            newest = &row;
        }
    }
    if (!newest || record.version == newest->current) {
        return 0;
    }
    return record.version < newest->current ? 1 : 2;
}

bool IsFirmwareAtLeast(const CDeviceRecord &record, int major, int minor, int build, int revision) {
    return record.version >= Version{quint8(major), quint8(minor), quint8(build), quint8(revision)};
}

bool CanWriteSaMemory(const CDeviceRecord &record) {
    if (!record.IsOpen() || !record.standAlone) {
        return true;
    }
    if (record.kind == kFtdiDevice) {
        return IsFirmwareAtLeast(record, 1, 1, 5, 6);
    }
    if (record.kind == kWirelessDevice) {
        return IsFirmwareAtLeast(record, 1, 1, 3, 2);
    }
    return true;
}

int SceneLimit(int typeCode) {
    static constexpr int kLimits[] = {0,   0,   64,  128, 128, 128, 128, 128, 64,  511,
                                      254, 254, 511, 511, 511, 511, 254, 254, 511, 511};
    return typeCode >= 0 && typeCode < int(std::size(kLimits)) ? kLimits[typeCode] : 0;
}

int ContactCount(const CDeviceRecord &record) {
    if (record.modelName == QLatin1String("VNSA TRIG")) {
        return 5;
    }
    switch (record.typeCode) {
        case 12:
        case 13:
        case 15:
        case 18:
        case 19:
            return 7;
        case 14:
            return 5;
        default:
            return 4;
    }
}
