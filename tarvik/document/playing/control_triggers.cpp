#include "tarvik/document/playing/control_triggers.h"

#include <algorithm>

#include "common/triggers/trigger_match.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/model/pages/triggers_file.h"

namespace {

constexpr int kHighestLevel = 255;

CTriggerSet NewTriggers() {
    CTriggerSet triggers;
    triggers.Init(0, kHighestLevel);
    return triggers;
}

/// Those of presets are made when somebody looks at them.
bool IsStored(const CTriggerSet &triggers) {
    return triggers.HasTrigger() || triggers.HasMidiOutput();
}

/// What the file says nothing of stays as it was.
void ReadTriggers(const CTriggersFile &file, CTriggerSet &triggers) {
    triggers.Load(file);
    triggers.value = std::clamp(triggers.value, 0, kHighestLevel);
}

/// Calls use(set, channelType, index, triggers) in the order in which triggers fire and are stored.
template <class Tables, class Use>
void ForEachPresetTrigger(Tables &tables, Use use) {
    for (int type = 1; type < kPresetTriggerTypes; ++type) {
        for (int set = 0; set < int(tables.size()); ++set) {
            for (int i = 0; i < tables[size_t(set)][size_t(type)].Count(); ++i) {
                use(set, type, i, *tables[size_t(set)][size_t(type)].At(i));
            }
        }
    }
}

int FindTrigger(const OwnedList<ChannelTrigger> &list, int universe, int address) {
    const auto found = std::find_if(list.begin(), list.end(), [=](const auto &trigger) {
        return trigger->universe == universe && trigger->address == address;
    });
    return found == list.end() ? -1 : int(found - list.begin());
}

/// Takes one part away. The whole trigger goes when nothing else is set.
CTriggerSet *ClearPart(OwnedList<ChannelTrigger> &list, int universe, int address,
                       void (*clear)(CTriggerSet &triggers, const CTriggerSet &empty)) {
    const int index = FindTrigger(list, universe, address);
    if (index < 0) {
        return nullptr;
    }
    CTriggerSet &triggers = list.At(index)->triggers;
    const bool sentBack = triggers.midiIn.kind > 0 && triggers.midiFeedBack;
    clear(triggers, NewTriggers());
    if (triggers.HasTrigger() || triggers.midiOut.kind > 0 || sentBack) {
        return &triggers;
    }
    list.Take(index);
    return nullptr;
}

}  // namespace

// --- What comes in

void CControlTriggers::Fire(const TriggerEvent &event) {
    // One fader may move several levels.
    show.edit.AsOneDeed([&] { Turn(event); });
}

void CControlTriggers::Turn(const TriggerEvent &event) {
    if (usedByPresets.MayHear(event)) {
        ForEachPresetTrigger(presetTriggers, [&event](int set, int type, int index, CTriggerSet &triggers) {
            if (const auto level = GetLevel(triggers, event, kUnknownLevel, KeyLevel::Sets, kHighestLevel)) {
                GetDesk().TurnPreset(set, type, index, *level, event.kind == TriggerEvent::KeyPress);
            }
        });
    }
    if (usedByChannels.MayHear(event)) {
        for (const auto &trigger : show.Content().channelTriggers) {
            // Of what a fader has just set, the output tells in the next tick.
            const int current = IsLevel(event) ? kUnknownLevel : OutputLevel(*trigger);
            if (const auto level = GetLevel(trigger->triggers, event, current, KeyLevel::Toggles, kHighestLevel)) {
                SetTriggeredChannelLevel(*trigger, *level);
            }
        }
    }
}

void CControlTriggers::Used::Add(const CTriggerSet &triggers) {
    midi |= triggers.midiIn.kind > 0;
    dmx |= triggers.dmxIn.kind > 0;
}

/// Input comes in every tick.
bool CControlTriggers::Used::MayHear(const TriggerEvent &event) const {
    return event.kind == TriggerEvent::Midi ? midi : event.kind != TriggerEvent::DmxInput || dmx;
}

int CControlTriggers::OutputLevel(const ChannelTrigger &trigger) const {
    return show.Content().IsChannel(trigger.universe, trigger.address)
               ? show.layers.outputLevels[size_t(trigger.universe)][size_t(trigger.address)]
               : 0;
}

void CControlTriggers::SetTriggeredChannelLevel(const ChannelTrigger &trigger, int level) {
    const ShowContent &content = show.Content();
    if (!content.IsChannel(trigger.universe, trigger.address)) {
        return;
    }
    const size_t universe = size_t(trigger.universe), address = size_t(trigger.address);
    CFixture *fixture = content.addressFixtures[universe][address];
    const CProfileChannel *channel = content.addressChannels[universe][address];
    if (fixture && channel) {
        const int fine = channel->msb && channel->pair ? fixture->Address() + channel->pair->index : -1;
        const quint8 fineLevel =
            content.IsChannel(trigger.universe, fine) ? show.layers.outputLevels[universe][size_t(fine)] : quint8(0);
        show.edit.SetFixtureChannelLevel(*fixture, *channel, quint8(level), fineLevel);
    } else {
        show.edit.SetChannelLevel(trigger.universe, trigger.address, quint8(level));
    }
    GetDesk().ViewsOutdated(View::ChannelValues);
}

// --- The tables

void CControlTriggers::UpdateTriggerFlags() {
    usedByPresets = {};
    ForEachPresetTrigger(presetTriggers,
                         [this](int, int, int, const CTriggerSet &triggers) { usedByPresets.Add(triggers); });
}

void CControlTriggers::UpdateChannelTriggerFlags() {
    usedByChannels = {};
    for (const auto &trigger : show.Content().channelTriggers) {
        usedByChannels.Add(trigger->triggers);
    }
}

CTriggerSet *CControlTriggers::GetPresetTrigger(int channelType, int index, int set) {
    if (channelType < 1 || channelType >= kPresetTriggerTypes || index < 0 || index >= kUniverseChannels || set < 0 ||
        set >= int(presetTriggers.size())) {
        return nullptr;
    }
    OwnedList<CTriggerSet> &list = presetTriggers[size_t(set)][size_t(channelType)];
    while (list.Count() <= index) {
        list.Append(std::make_unique<CTriggerSet>(NewTriggers()));
    }
    return list.At(index);
}

CTriggerSet &CControlTriggers::AddChannelTrigger(int universe, int address) {
    auto trigger = std::make_unique<ChannelTrigger>(ChannelTrigger{universe, address, NewTriggers()});
    trigger->triggers.listIndex = address;
    return show.Content().channelTriggers.Append(std::move(trigger))->triggers;
}

CTriggerSet *CControlTriggers::FindChannelTrigger(int universe, int address) {
    const OwnedList<ChannelTrigger> &list = show.Content().channelTriggers;
    ChannelTrigger *trigger = list.At(FindTrigger(list, universe, address));
    return trigger ? &trigger->triggers : nullptr;
}

void CControlTriggers::RemoveChannelTrigger(int universe, int address) {
    OwnedList<ChannelTrigger> &list = show.Content().channelTriggers;
    list.Take(FindTrigger(list, universe, address));
}

CTriggerSet *CControlTriggers::ClearChannelDmxTrigger(int universe, int address) {
    return ClearPart(show.Content().channelTriggers, universe, address,
                     [](CTriggerSet &triggers, const CTriggerSet &empty) { triggers.dmxIn = empty.dmxIn; });
}

CTriggerSet *CControlTriggers::ClearChannelMidiTrigger(int universe, int address) {
    return ClearPart(show.Content().channelTriggers, universe, address,
                     [](CTriggerSet &triggers, const CTriggerSet &empty) { triggers.midiIn = empty.midiIn; });
}

CTriggerSet *CControlTriggers::ClearChannelMidiOutTrigger(int universe, int address) {
    return ClearPart(show.Content().channelTriggers, universe, address,
                     [](CTriggerSet &triggers, const CTriggerSet &empty) { triggers.midiOut = empty.midiOut; });
}

void CControlTriggers::ResetTriggers() {
    presetTriggers = {};
    show.Content().channelTriggers.Clear();
    usedByChannels = {};
}

bool CControlTriggers::HasAny() const {
    bool hasAny = !show.Content().channelTriggers.IsEmpty();
    ForEachPresetTrigger(presetTriggers,
                         [&hasAny](int, int, int, const CTriggerSet &triggers) { hasAny |= IsStored(triggers); });
    return hasAny;
}

// --- The trigger file

FileReport CControlTriggers::LoadTriggers(const QString &path) {
    FileReport report;
    CTriggersFile file;
    report.ok = file.Load(path, &report.error);
    if (report.ok) {
        TakeTriggers(file);
    }
    return report;
}

void CControlTriggers::TakeTriggers(CTriggersFile &file) {
    ResetTriggers();
    file.FindSections();
    if (file.SelectPresetsSection()) {
        std::optional<CTriggersFile::PresetPlace> place;
        for (int i = 0; file.SelectPresetTrigger(i, place); ++i) {
            if (CTriggerSet *triggers =
                    place ? GetPresetTrigger(place->channelType, place->index, place->table) : nullptr) {
                ReadTriggers(file, *triggers);
            }
            file.SelectElement("..");
        }
        UpdateTriggerFlags();
    }
    if (file.SelectChannelsSection()) {
        std::optional<CTriggersFile::ChannelPlace> place;
        for (int i = 0; file.SelectChannelTrigger(i, place); ++i) {
            if (place) {
                ReadTriggers(file, AddChannelTrigger(place->universe, place->address));
            }
            file.SelectElement("..");
        }
        UpdateChannelTriggerFlags();
    }
}

std::shared_ptr<const CTriggersFile> CControlTriggers::BuildFile() const {
    const auto file = std::make_shared<CTriggersFile>();
    file->NewDocument();
    file->CreatePresetsSection();
    ForEachPresetTrigger(presetTriggers, [&file](int set, int type, int index, const CTriggerSet &triggers) {
        if (IsStored(triggers)) {
            file->AddPresetTrigger(set, type, index);
            triggers.Save(*file);
        }
    });
    const OwnedList<ChannelTrigger> &channels = show.Content().channelTriggers;
    if (!channels.IsEmpty()) {
        file->CreateChannelsSection();
    }
    for (const auto &trigger : channels) {
        file->AddChannelTrigger(trigger->universe, trigger->address);
        trigger->triggers.Save(*file);
    }
    return file;
}
