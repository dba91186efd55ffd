#include "common/triggers/trigger_match.h"

#include "common/triggers/trigger_tests.h"

namespace {

/// How levels are compared with the set's.
struct LevelTests {
    decltype(&TestMidiTrigger) midi;
    decltype(&TestDmxTrigger) dmx;
};
constexpr LevelTests kWithinRange = {TestMidiTrigger, TestDmxTrigger};
constexpr LevelTests kEndOfRange = {TestMidiCommandTrigger, TestDmxCommandTrigger};

DmxInput InputOf(const TriggerEvent &event) {
    constexpr int kChannels = 512;
    return {event.universe, event.levels, kChannels};
}

bool HearsButtons(const CTriggerSet &set, const TriggerEvent &event) {
    for (size_t i = 0; i < set.saTrigger.size(); i++) {
        if (set.saTrigger[i] != 0 && set.saTrigger[i] == event.buttons[i]) {
            return true;
        }
    }
    return false;
}

std::optional<bool> GetState(CTriggerSet &set, const TriggerEvent &event, const LevelTests &tests) {
    bool on = false;
    switch (event.kind) {
        case TriggerEvent::KeyPress:
        case TriggerEvent::KeyRelease:
            on = event.kind == TriggerEvent::KeyPress;
            return HearsKey(set, event) ? std::optional(on) : std::nullopt;
        case TriggerEvent::Midi:
            return HearsMidi(set, event) && tests.midi(set.midiIn, event.midiValue, on) ? std::optional(on)
                                                                                        : std::nullopt;
        case TriggerEvent::Text:
            return !event.text.isEmpty() && event.text == set.rs232In ? std::optional(true) : std::nullopt;
        case TriggerEvent::DmxInput:
            return set.dmxIn.kind > 0 && tests.dmx(set.dmxIn, InputOf(event), on) ? std::optional(on) : std::nullopt;
        case TriggerEvent::Buttons:
            return HearsButtons(set, event) ? std::optional(!event.released) : std::nullopt;
    }
    return {};
}

bool IsLevel(const TriggerEvent &event) {
    return event.kind == TriggerEvent::DmxInput ||
           (event.kind == TriggerEvent::Midi && event.midiKind == CMidiTrigger::Controller);
}

}  // namespace

bool HearsKey(const CTriggerSet &set, const TriggerEvent &event) {
    return !set.shortCut.isEmpty() && set.MatchesKey(event.key, event.keyText);
}

bool HearsMidi(const CTriggerSet &set, const TriggerEvent &event) {
    const CMidiTrigger &midi = set.midiIn;
    return midi.kind > 0 && midi.kind == event.midiKind && midi.channel == event.midiChannel &&
           midi.number == event.midiNumber;
}

std::optional<bool> GetTriggerState(CTriggerSet &set, const TriggerEvent &event) {
    return GetState(set, event, kWithinRange);
}

bool RunsCommand(CTriggerSet &set, const TriggerEvent &event) {
    return GetState(set, event, kEndOfRange).value_or(false);
}

std::optional<bool> GetRunState(CTriggerSet &set, const TriggerEvent &event, bool runs) {
    const std::optional<bool> state = GetTriggerState(set, event);
    if (IsLevel(event)) {
        return state;
    }
    return state.value_or(false) ? std::optional(!runs) : std::nullopt;
}

std::optional<bool> GetSwitchState(CTriggerSet &set, const TriggerEvent &event, bool isOn, LetGo letGo) {
    const std::optional<bool> state = GetTriggerState(set, event);
    if (!state) {
        return {};
    }
    if (IsLevel(event)) {
        return *state != isOn ? state : std::nullopt;
    }
    if (*state) {
        return !isOn;
    }
    const bool isNote = event.kind == TriggerEvent::Midi;
    if (!set.autoRelease && !(isNote && set.midiIn.autoRelease)) {
        return {};
    }
    if (letGo == LetGo::Toggles || isNote) {
        return !isOn;
    }
    return isOn ? std::optional(false) : std::nullopt;
}

std::optional<int> GetPercent(CTriggerSet &set, const TriggerEvent &event, int current, KeyLevel keys) {
    int percent = 0;
    switch (event.kind) {
        case TriggerEvent::KeyPress:
            percent = keys == KeyLevel::Toggles && current == set.value ? 0 : set.value;
            return HearsKey(set, event) ? std::optional(percent) : std::nullopt;
        case TriggerEvent::Midi:
            return HearsMidi(set, event) &&
                           GetMidiTriggerPercent(set.midiIn, event.midiValue, current, set.value, percent)
                       ? std::optional(percent)
                       : std::nullopt;
        case TriggerEvent::DmxInput:
            return set.dmxIn.kind > 0 && GetDmxTriggerPercent(set.dmxIn, InputOf(event), percent)
                       ? std::optional(percent)
                       : std::nullopt;
        default:
            return {};
    }
}

bool IsPress(const TriggerEvent &event) {
    return event.kind == TriggerEvent::KeyPress ||
           (event.kind == TriggerEvent::Midi && event.midiKind == CMidiTrigger::Note);
}

std::optional<int> GetTempo(CTriggerSet &set, const TriggerEvent &event, int minBpm, int maxBpm) {
    if (IsPress(event)) {
        return GetTriggerState(set, event).value_or(false) ? std::optional(set.value) : std::nullopt;
    }
    const std::optional<int> percent = GetPercent(set, event, -1, KeyLevel::Sets);
    return percent ? std::optional(minBpm + (maxBpm - minBpm) * *percent / 100) : std::nullopt;
}
