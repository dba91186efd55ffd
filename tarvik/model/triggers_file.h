#pragma once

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

private:
    ElementRef presetsSection, channelsSection;
};
