#pragma once

#include <optional>

#include "common/files/vn_file.h"

/// A file of triggers, ".olt": one section for the controls of the presets window, one for single DMX channels. The
/// trigger sets are written to and read from the elements that this class makes current.
class CTriggersFile : public CVNFile {
public:
    CTriggersFile() : CVNFile(QStringLiteral("2.0")) {}

    void CreatePresetsSection();
    void CreateChannelsSection();
    void AddPresetTrigger(int table, int channelType, int index);
    void AddChannelTrigger(int universe, int address);

    void FindSections();  // after loading
    bool SelectPresetsSection() { return GoTo(presetsSection); }
    bool SelectChannelsSection() { return GoTo(channelsSection); }

    /// Which control a trigger belongs to.
    struct PresetPlace {
        int table = 0;  // 0 or 1
        int channelType = 0;
        int index = 0;  // among the controls for that type
    };
    struct ChannelPlace {
        int universe = 0, address = 0;
    };
    /// Go to entry n of their section, which is the current element; false behind the last one. `place` is empty for an
    /// entry that names no possible control. Come back with SelectElement("..").
    bool SelectPresetTrigger(int n, std::optional<PresetPlace> &place);
    bool SelectChannelTrigger(int n, std::optional<ChannelPlace> &place);

private:
    ElementRef presetsSection, channelsSection;
};
