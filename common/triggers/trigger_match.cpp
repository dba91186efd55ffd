#include "common/triggers/trigger_match.h"
#include "common/base/universe.h"

namespace {

// --- Whether the set listens to it

bool HearsKey(const CTriggerSet &set, const TriggerEvent &event) {
    const bool isHeard = !set.shortCut.isEmpty() && set.MatchesKey(event.key, event.keyText);
    event.isKeyHeard |= isHeard;
    return isHeard;
}

bool HearsMidi(const CTriggerSet &set, const TriggerEvent &event) {
    const CMidiTrigger &midi = set.midiIn;
    return midi.kind > 0 && midi.kind == event.midiKind && midi.channel == event.midiChannel &&
           midi.number == event.midiNumber;
}

bool HearsButtons(const CTriggerSet &set, const TriggerEvent &event) {
    for (size_t i = 0; i < set.saTrigger.size(); ++i) {
        if (set.saTrigger[i] != 0 && set.saTrigger[i] == event.buttons[i]) {
            return true;
        }
    }
    return false;
}

// --- Levels

/// The range in which a level counts, and what is full.
struct Range {
    int low, high;
};

/// The one place that reads DMX input. Nothing when the trigger's channel hasn't changed since the last time.
std::optional<int> TakeNewLevel(CDmxTrigger &trigger, const TriggerEvent &event) {
    const bool isInput = trigger.kind > 0 && trigger.universe == event.universe && event.levels &&
                         trigger.channel >= 0 && trigger.channel < kUniverseChannels;
    if (!isInput || event.levels[trigger.channel] == trigger.lastLevel) {
        return {};
    }
    trigger.lastLevel = event.levels[trigger.channel];
    return event.levels[trigger.channel];
}

std::optional<int> TakeLevel(CTriggerSet &set, const TriggerEvent &event) {
    if (event.kind == TriggerEvent::DmxInput) {
        return TakeNewLevel(set.dmxIn, event);
    }
    return HearsMidi(set, event) ? std::optional(event.midiValue) : std::nullopt;
}

Range RangeOf(const CTriggerSet &set, const TriggerEvent &event) {
    if (event.kind != TriggerEvent::DmxInput) {
        return {set.midiIn.low, set.midiIn.high};
    }
    return set.dmxIn.kind == CDmxTrigger::Level ? Range{set.dmxIn.level, 255} : Range{set.dmxIn.low, set.dmxIn.high};
}

/// On a scale from 0; 0 below and the whole scale above the range.
int PositionIn(const Range &range, int level, int scale) {
    if (level <= range.low) {
        return 0;
    }
    return level >= range.high ? scale : (level - range.low) * scale / (range.high - range.low);
}

/// Whether the level is exactly the one that runs a command.
bool IsCommandLevel(const CTriggerSet &set, const TriggerEvent &event, int level) {
    if (event.kind != TriggerEvent::DmxInput) {
        return level == set.midiIn.low || level == set.midiIn.high;
    }
    return level == (set.dmxIn.kind == CDmxTrigger::Level ? set.dmxIn.level : set.dmxIn.high);
}

// --- Presses

bool IsProgramChange(const TriggerEvent &event) {
    return event.kind == TriggerEvent::Midi && event.midiKind == CMidiTrigger::ProgramChange;
}

/// True for a press, false for its end.
std::optional<bool> GetPress(const CTriggerSet &set, const TriggerEvent &event) {
    switch (event.kind) {
        case TriggerEvent::KeyPress:
        case TriggerEvent::KeyRelease:
            return HearsKey(set, event) ? std::optional(event.kind == TriggerEvent::KeyPress) : std::nullopt;
        case TriggerEvent::Midi:
            return HearsMidi(set, event) ? std::optional(event.midiValue > 0 || IsProgramChange(event)) : std::nullopt;
        case TriggerEvent::Text:
            return !event.text.isEmpty() && event.text == set.rs232In ? std::optional(true) : std::nullopt;
        case TriggerEvent::Buttons:
            return HearsButtons(set, event) ? std::optional(!event.released) : std::nullopt;
        case TriggerEvent::DmxInput:
            break;
    }
    return {};
}

/// Whether the press lasts until it is let go. What only happens, as a text, can't be held; nor can an interface's
/// button that is reported again.
bool IsHeld(const CTriggerSet &set, const TriggerEvent &event) {
    switch (event.kind) {
        case TriggerEvent::KeyPress:
        case TriggerEvent::KeyRelease:
            return set.autoRelease;
        case TriggerEvent::Midi:
            return event.midiKind == CMidiTrigger::Note && (set.autoRelease || set.midiIn.autoRelease);
        case TriggerEvent::Buttons:
            return set.autoRelease && (event.newPress || event.released);
        case TriggerEvent::Text:
        case TriggerEvent::DmxInput:
            break;
    }
    return false;
}

}  // namespace

TriggerEvent KeyEvent(TriggerEvent::Kind kind, int key, const QString &text) {
    TriggerEvent event;
    event.kind = kind;
    event.key = key;
    event.keyText = text;
    return event;
}

TriggerEvent MidiEvent(int kind, int channel, int number, int value) {
    TriggerEvent event;
    event.kind = TriggerEvent::Midi;
    event.midiKind = kind;
    event.midiChannel = channel;
    event.midiNumber = number;
    event.midiValue = value;
    return event;
}

TriggerEvent TextEvent(const QString &text) {
    TriggerEvent event;
    event.kind = TriggerEvent::Text;
    event.text = text;
    return event;
}

TriggerEvent DmxEvent(int universe, const quint8 *levels, int batch) {
    TriggerEvent event;
    event.kind = TriggerEvent::DmxInput;
    event.universe = universe;
    event.levels = levels;
    event.batch = batch;
    return event;
}

bool IsRelease(const TriggerEvent &event) {
    const bool isNote = event.kind == TriggerEvent::Midi && event.midiKind == CMidiTrigger::Note;
    return event.kind == TriggerEvent::KeyRelease || event.released || (isNote && event.midiValue <= 0);
}

bool IsLevel(const TriggerEvent &event) {
    return event.kind == TriggerEvent::DmxInput ||
           (event.kind == TriggerEvent::Midi && event.midiKind == CMidiTrigger::Controller);
}

std::optional<bool> GetTriggerState(CTriggerSet &set, const TriggerEvent &event) {
    if (!IsLevel(event)) {
        return IsProgramChange(event) ? std::nullopt : GetPress(set, event);
    }
    const std::optional<int> level = TakeLevel(set, event);
    const Range range = RangeOf(set, event);
    return level ? std::optional(range.low <= *level && *level <= range.high) : std::nullopt;
}

PlayChange GetPlayChange(CTriggerSet &set, const TriggerEvent &event) {
    const std::optional<bool> state = IsLevel(event) ? GetTriggerState(set, event) : GetPress(set, event);
    if (!state) {
        return {};
    }
    if (IsLevel(event) || IsHeld(set, event)) {
        return {false, *state, !*state};
    }
    return *state ? PlayChange{true, true, set.onOff || event.kind == TriggerEvent::Text} : PlayChange{};
}

bool RunsCommand(CTriggerSet &set, const TriggerEvent &event) {
    if (!IsLevel(event)) {
        return GetTriggerState(set, event).value_or(false);
    }
    const std::optional<int> level = TakeLevel(set, event);
    return level && IsCommandLevel(set, event, *level);
}

std::optional<bool> GetRunState(CTriggerSet &set, const TriggerEvent &event, bool runs) {
    const std::optional<bool> state = GetTriggerState(set, event);
    if (IsLevel(event)) {
        return state;
    }
    return state.value_or(false) ? std::optional(!runs) : std::nullopt;
}

std::optional<bool> GetSwitchState(CTriggerSet &set, const TriggerEvent &event, bool isOn, Hold hold) {
    const std::optional<bool> state = GetTriggerState(set, event);
    if (!state) {
        return {};
    }
    const bool isHeld = IsHeld(set, event);
    if (IsLevel(event) || (isHeld && hold == Hold::SwitchesOn)) {
        return *state != isOn ? state : std::nullopt;
    }
    return *state || isHeld ? std::optional(!isOn) : std::nullopt;
}

std::optional<int> GetLevel(CTriggerSet &set, const TriggerEvent &event, int current, KeyLevel keys, int highest) {
    if (IsLevel(event)) {
        const std::optional<int> level = TakeLevel(set, event);
        return level ? std::optional(PositionIn(RangeOf(set, event), *level, highest)) : std::nullopt;
    }
    const bool isKey = event.kind == TriggerEvent::KeyPress;
    if ((!isKey && event.kind != TriggerEvent::Midi) || !GetTriggerState(set, event).value_or(false)) {
        return {};
    }
    const bool isBack = current == set.value && (!isKey || keys == KeyLevel::Toggles);
    return isBack ? 0 : set.value;
}

std::optional<int> GetTempo(CTriggerSet &set, const TriggerEvent &event, int minBpm, int maxBpm) {
    const std::optional<int> level = GetLevel(set, event, -1, KeyLevel::Sets);
    return level && IsLevel(event) ? std::optional(minBpm + (maxBpm - minBpm) * *level / 100) : level;
}
