/*
 * Writes and reads trigger entries through the file's current element. For writing, a section has
 * to be created first; each added entry then becomes the element that takes its numbers. For
 * reading, FindSections comes first, then a section is selected and its entries are gone through
 * by number until a select call returns false.
 */
#include "tarvik/model/pages/triggers_file.h"

#include "tarvik/model/forward.h"

namespace {

constexpr char kPresets[] = "PresetsTriggers";
constexpr char kChannels[] = "ChannelsTriggers";
constexpr int kChannelTypes = 39;
/// No fixture has more channels of one type than a universe has channels.
constexpr int kControls = kUniverseChannels;

}  // namespace

void CTriggersFile::CreatePresetsSection() {
    presetsSection = AddElement(RootElement(), kPresets);
}

void CTriggersFile::CreateChannelsSection() {
    channelsSection = AddElement(RootElement(), kChannels);
}

void CTriggersFile::AddPresetTrigger(int table, int channelType, int index) {
    AddElement(presetsSection, "PrTrig");
    WriteInt("PrType", table);
    WriteInt("PrChan", channelType);
    WriteInt("PrInd", index);
}

void CTriggersFile::AddChannelTrigger(int universe, int address) {
    AddElement(channelsSection, "ChTrig");
    WriteInt("ChUniv", universe);
    WriteInt("ChAddr", address);
}

void CTriggersFile::FindSections() {
    // Each search starts at the root again, since a section that was found becomes the current
    // element. A missing section leaves an empty reference.
    const auto find = [this](const char *name) {
        GoTo(RootElement());
        return SelectElement(name) ? CurrentElement() : ElementRef();
    };
    presetsSection = find(kPresets);
    channelsSection = find(kChannels);
    GoTo(RootElement());
}

bool CTriggersFile::SelectPresetTrigger(int n, std::optional<PresetPlace> &place) {
    place.reset();
    if (!SelectElement("PrTrig", n)) {
        return false;
    }
    PresetPlace read;
    // PrType and PrChan must both be there, while a missing PrInd alone doesn't rule the entry
    // out.
    const bool complete = ReadInt("PrType", read.table) && ReadInt("PrChan", read.channelType);
    ReadInt("PrInd", read.index);
    read.table = read.table != 0;
    if (complete && read.channelType >= 1 && read.channelType <= kChannelTypes && read.index >= 0 &&
        read.index < kControls) {
        place = read;
    }
    return true;
}

bool CTriggersFile::SelectChannelTrigger(int n, std::optional<ChannelPlace> &place) {
    place.reset();
    if (!SelectElement("ChTrig", n)) {
        return false;
    }
    ChannelPlace read;
    if (ReadInt("ChUniv", read.universe) && ReadInt("ChAddr", read.address) && read.universe >= 0 &&
        read.universe < kMaxUniverses && read.address >= 0 && read.address < kUniverseChannels) {
        place = read;
    }
    // An unusable entry still gives true, so that a loop over n goes on to the next one.
    return true;
}
