/*
 * Edits the triggers of one channel fader and carries them over to other channels of the same
 * universe. EditChannelTriggers finds or adds the channel's record, runs the editor and hands its
 * choices to SpreadChannelTriggers. That goes through kKinds, a table that says for each kind of
 * trigger how to test, copy and clear it, so the loop itself knows no kind.
 */
#include "tarvik/windows/levels/channel_triggers.h"

#include "common/triggers/trigger_followers.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/settings/app_settings.h"
#include "tarvik/windows/main_wnd.h"

namespace {

constexpr int kLastMidiNumber = 127, kLastMidiChannel = 15;

/// `steps` further on, or as it is where that would be beyond the last.
template <class Number>
void CountOn(Number &number, int steps, int last) {
    // Number 120 with 7 steps gives 127; with 8 it would be 128, so it stays 120. The sum is
    // checked before it is cast back to the narrower type.
    if (number + steps <= last) {
        number = Number(number + steps);
    }
}

// Works on its own copy. Following values go before following channels; with neither, every target
// gets the same message as the source.
CMidiTrigger Follow(CMidiTrigger midi, const TriggerFollowers::Choice &choice, int steps) {
    if (choice.followingValues) {
        CountOn(midi.number, steps, kLastMidiNumber);
    } else if (choice.followingChannels) {
        CountOn(midi.channel, steps, kLastMidiChannel);
    }
    return midi;
}

/// One kind of trigger.
struct Kind {
    TriggerFollowers::Choice TriggerFollowers::*choice;
    bool (*isSet)(const CTriggerSet &source);
    void (*copy)(const CTriggerSet &source, const TriggerFollowers::Choice &choice, int steps, CTriggerSet &target);
    CTriggerSet *(CControlTriggers::*clear)(int universe, int address);
};

const Kind kKinds[] = {
    {&TriggerFollowers::midiIn, [](auto &source) { return source.midiIn.kind != CMidiTrigger::None; },
     [](auto &source, auto &choice, int steps, auto &target) {
         target.midiIn = Follow(source.midiIn, choice, steps);
         target.midiFeedBack = source.midiFeedBack;
     },
     &CControlTriggers::ClearChannelMidiTrigger},
    {&TriggerFollowers::midiOut, [](auto &source) { return source.HasMidiOutput(); },
     [](auto &source, auto &choice, int steps, auto &target) {
         target.midiOut = Follow(source.midiOut, choice, steps);
     },
     &CControlTriggers::ClearChannelMidiOutTrigger},
    {&TriggerFollowers::dmxIn, [](auto &source) { return source.dmxIn.kind != CDmxTrigger::None; },
     [](auto &source, auto &choice, int steps, auto &target) {
         target.dmxIn = source.dmxIn;
         CountOn(target.dmxIn.channel, choice.followingChannels ? steps : 0, kUniverseChannels - 1);
     },
     &CControlTriggers::ClearChannelDmxTrigger},
};

CTriggerSet &FindOrAdd(int universe, int address) {
    CControlTriggers &triggers = GetShow()->triggers;
    CTriggerSet *found = triggers.FindChannelTrigger(universe, address);
    return found ? *found : triggers.AddChannelTrigger(universe, address);
}

}  // namespace

void EditChannelTriggers(int universe, int address, QWidget *parent) {
    // Asked before FindOrAdd, which would add the record. If the editing is cancelled, only a
    // record that was added for it is removed again.
    const bool isNew = !GetShow()->triggers.FindChannelTrigger(universe, address);
    CTriggerSet &set = FindOrAdd(universe, address);
    set.inList = true;
    TriggerEditing &editing = GetMainWnd().Triggers();
    if (editing.EditTrigger(set, parent)) {
        SpreadChannelTriggers(universe, address, editing.Followers());
    } else if (isNew) {
        GetShow()->triggers.RemoveChannelTrigger(universe, address);
    }
}

void SpreadChannelTriggers(int universe, int address, const TriggerFollowers &followers) {
    CControlTriggers &triggers = GetShow()->triggers;
    const CTriggerSet &source = FindOrAdd(universe, address);
    for (const Kind &kind : kKinds) {
        const TriggerFollowers::Choice &choice = followers.*kind.choice;
        QVector<int> further;
        CAppSettings::ParseChannelList(choice.channels, further);
        // Removed before the steps are counted, so the source isn't overwritten or cleared and
        // leaves no gap. Steps go by place in the list, not by address: with source 5 and channels
        // 5, 6, 10 the MIDI number 20 becomes 21 for 6 and 22 for 10.
        further.removeAll(address);
        for (int i = 0; i < further.size(); ++i) {
            if (kind.isSet(source)) {
                kind.copy(source, choice, i + 1, FindOrAdd(universe, further[i]));
            } else {
                (triggers.*kind.clear)(universe, further[i]);
            }
        }
    }
    // Only after the loop, which reads source for each kind. The reference must not be used after
    // this.
    if (!source.HasTrigger()) {
        triggers.RemoveChannelTrigger(universe, address);
    }
    // Once all records are added, changed or removed, so that the flags match the final set.
    triggers.UpdateChannelTriggerFlags();
    GetDesk().state.showChanges.Add();
    GetDesk().state.triggerChanges.Add();
}
