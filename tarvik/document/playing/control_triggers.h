#pragma once

#include <array>
#include <memory>

#include "common/base/owned_list.h"
#include "common/triggers/trigger_set.h"
#include "tarvik/document/reports.h"

class CTriggersFile;
struct ChannelTrigger;
struct TriggerEvent;

constexpr int kPresetTriggerTypes = 40;  // channel types 0 to 39; the lists of type 0 stay empty

/// Keys, MIDI messages and DMX input that turn a preset control or a DMX slider. They go with the show, which names the
/// trigger file that keeps them.
class CControlTriggers {
public:
    explicit CControlTriggers(CShow &show) : show(show) {}
    Q_DISABLE_COPY(CControlTriggers)

    /// [set][channel type], by index of the control.
    std::array<std::array<OwnedList<CTriggerSet>, kPresetTriggerTypes>, 2> presetTriggers;

    void Fire(const TriggerEvent &event);

    /// After every change of a trigger: which kinds of input have to be looked at.
    void UpdateTriggerFlags();
    void UpdateChannelTriggerFlags();

    CTriggerSet *GetPresetTrigger(int channelType, int index, int set);  // made on demand; null for an impossible place

    CTriggerSet &AddChannelTrigger(int universe, int address);
    CTriggerSet *FindChannelTrigger(int universe, int address);
    void RemoveChannelTrigger(int universe, int address);
    // Null when nothing is left and the trigger was removed.
    CTriggerSet *ClearChannelDmxTrigger(int universe, int address);
    CTriggerSet *ClearChannelMidiTrigger(int universe, int address);
    CTriggerSet *ClearChannelMidiOutTrigger(int universe, int address);
    void ResetTriggers();
    bool HasAny() const;

    FileReport LoadTriggers(const QString &path);  // a file that can't be read changes nothing
    void TakeTriggers(CTriggersFile &file);
    std::shared_ptr<const CTriggersFile> BuildFile() const;

private:
    void Turn(const TriggerEvent &event);
    int OutputLevel(const ChannelTrigger &trigger) const;
    void SetTriggeredChannelLevel(const ChannelTrigger &trigger, int level);

    CShow &show;
    struct Used {
        bool midi = false, dmx = false;

        void Add(const CTriggerSet &triggers);
        bool MayHear(const TriggerEvent &event) const;
    };
    Used usedByPresets, usedByChannels;
};
