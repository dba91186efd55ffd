#include "common/triggers/trigger_match.h"

#include <cstdlib>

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

QStringView WithoutLineEnd(QStringView text) {
    while (text.endsWith(QLatin1Char('\n')) || text.endsWith(QLatin1Char('\r'))) {
        text.chop(1);
    }
    return text;
}

bool HearsText(const CTriggerSet &set, const TriggerEvent &event) {
    const QStringView text = WithoutLineEnd(event.text);
    return !text.isEmpty() && text == WithoutLineEnd(set.rs232In);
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

/// The way of the set's fader; null when the event tells nothing of it.
const FaderMove *FindMove(const CTriggerSet &set, const TriggerEvent &event) {
    if (event.kind == TriggerEvent::Midi) {
        return HearsMidi(set, event) ? &event.controller : nullptr;
    }
    const CDmxTrigger &dmx = set.dmxIn;
    const bool isHeard = event.faders && dmx.kind > 0 && dmx.universe == event.universe && dmx.channel >= 0 &&
                         dmx.channel < kUniverseChannels;
    const FaderMove *move = isHeard ? &(*event.faders)[size_t(dmx.channel)] : nullptr;
    return move && move->now.level != move->before.level ? move : nullptr;  // others of the universe have moved
}

int FullLevel(const TriggerEvent &event) {
    return event.kind == TriggerEvent::DmxInput ? 255 : 127;
}

LevelRange RangeOf(const CTriggerSet &set, const TriggerEvent &event) {
    if (event.kind != TriggerEvent::DmxInput) {
        return {set.midiIn.low, set.midiIn.high};
    }
    return set.dmxIn.kind == CDmxTrigger::Level ? LevelRange{set.dmxIn.level, 255}
                                                : LevelRange{set.dmxIn.low, set.dmxIn.high};
}

/// A fader is in a range for as long as its play touches it. One of a few levels in the middle is meant exactly.
bool IsIn(const LevelRange &range, const FaderPlace &fader, int full) {
    const bool isExact = range.low > 0 && range.high < full && range.high - range.low < kTremble;
    return isExact ? range.low <= fader.level && fader.level <= range.high
                   : range.low <= fader.highest && fader.lowest <= range.high;
}

enum class Counts { Movements, Messages };

/// Whether the fader is in the set's range: told once for each movement into it and out of it, or by each message.
std::optional<bool> GetPlace(const CTriggerSet &set, const TriggerEvent &event, Counts what) {
    const FaderMove *move = FindMove(set, event);
    if (!move) {
        return {};
    }
    const int full = FullLevel(event);
    LevelRange range = RangeOf(set, event);
    if (what == Counts::Movements && range.low == 0 && range.high == full) {
        range.low = kTremble + 1;  // nobody could leave the whole way; what counts is that the fader is up
    }
    const bool isIn = IsIn(range, move->now, full);
    const bool wasIn = !event.newPress && IsIn(range, move->before, full);
    return isIn != wasIn || (what == Counts::Messages && move->IsMeant()) ? std::optional(isIn) : std::nullopt;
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
            return HearsText(set, event) ? std::optional(true) : std::nullopt;
        case TriggerEvent::Buttons:
            return HearsButtons(set, event) ? std::optional(!event.letGo) : std::nullopt;
        case TriggerEvent::DmxInput:
            break;
    }
    return {};
}

// --- Holding

constexpr int kMidiHolder = 2, kDmxHolder = 4;

/// Which of the set's sources it is, as a bit. 0 for what can't be held: what only happens, as a text, an interface's
/// button that is reported again, and a controller's that was pressed anew without ever being let go.
int HolderOf(const TriggerEvent &event) {
    switch (event.kind) {
        case TriggerEvent::KeyPress:
        case TriggerEvent::KeyRelease:
            return event.isTapped ? 0 : 1;
        case TriggerEvent::Midi:
            return IsProgramChange(event) || event.newPress ? 0 : kMidiHolder;
        case TriggerEvent::DmxInput:
            return kDmxHolder;
        case TriggerEvent::Buttons:
            for (size_t i = 0; i < event.buttons.size(); ++i) {
                if (event.buttons[i] != 0 && (event.newPress || event.letGo)) {
                    return 8 << i;
                }
            }
            break;
        case TriggerEvent::Text:
            break;
    }
    return 0;
}

/// Whether the press lasts until it is let go.
bool IsHeld(const CTriggerSet &set, const TriggerEvent &event) {
    return HolderOf(event) != 0 && (set.autoRelease || (event.kind == TriggerEvent::Midi && set.midiIn.autoRelease));
}

/// True for the first who holds it, false when the last one lets go.
std::optional<bool> TakeHold(CTriggerSet &set, const TriggerEvent &event, bool holds, bool isOn) {
    const int holder = HolderOf(event);
    if (holds) {
        // When it was ended by other means, or is pressed anew without having been let go, nobody holds it any more.
        const int others = isOn && holder != 0 ? set.holders : 0;
        set.holders = others | holder;
        return others == 0 ? std::optional(true) : std::nullopt;
    }
    const bool wasHolder = (set.holders & holder) != 0;
    set.holders = set.holders & ~holder;
    return wasHolder && set.holders == 0 ? std::optional(false) : std::nullopt;
}

/// Whether a level wants on what plays, whoever has switched it. What may only end it ends what it holds itself.
std::optional<bool> GetWish(CTriggerSet &set, const TriggerEvent &event, bool isOn) {
    const std::optional<bool> isIn = GetPlace(set, event, Counts::Messages);
    if (!isIn || (*isIn && event.endsOnly)) {
        return {};
    }
    const std::optional<bool> held = TakeHold(set, event, *isIn, isOn);
    return event.endsOnly ? held : isIn;
}

// --- Values

/// Whether the value goes with the fader. A control may round what it is told.
bool IsFollowed(CTriggerSet &set, const FaderMove &move, int full, int current, int levelBefore) {
    // Who pushes it to its end may have had no longer way.
    const bool isAtEnd = move.now.level == 0 || move.now.level == full;
    const int tremble = isAtEnd ? 1 : kTremble;
    std::optional<int> leftAt = set.leftAt;
    const bool wasMovedUnheard = leftAt && std::abs(move.before.level - *leftAt) > kTremble;
    if ((!leftAt || wasMovedUnheard) && std::abs(current - levelBefore) > 1) {
        leftAt = move.before.level;
    }
    const bool isPad = move.now.level == move.before.level;
    if (leftAt && (isPad || std::abs(move.now.level - *leftAt) > tremble || current == kUnknownLevel)) {
        leftAt.reset();
    }
    set.leftAt = leftAt;
    return !leftAt;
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
    event.controller.now.MoveTo(value);
    return event;
}

TriggerEvent TextEvent(const QString &text) {
    TriggerEvent event;
    event.kind = TriggerEvent::Text;
    event.text = text;
    return event;
}

TriggerEvent EndOf(const TriggerEvent &event) {
    TriggerEvent end = event;
    end.endsOnly = true;
    return end;
}

int PositionIn(const LevelRange &range, int level, int scale) {
    if (level <= range.low) {
        return 0;
    }
    return level >= range.high ? scale : (level - range.low) * scale / (range.high - range.low);
}

bool IsLevel(const TriggerEvent &event) {
    return event.kind == TriggerEvent::DmxInput ||
           (event.kind == TriggerEvent::Midi && event.midiKind == CMidiTrigger::Controller);
}

std::optional<bool> GetTriggerState(const CTriggerSet &set, const TriggerEvent &event) {
    const std::optional<bool> state = IsLevel(event) ? GetPlace(set, event, Counts::Movements) : GetPress(set, event);
    return event.endsOnly && state == true ? std::nullopt : state;
}

bool RunsCommand(const CTriggerSet &set, const TriggerEvent &event) {
    return GetTriggerState(set, event) == true;
}

bool HasHolder(const CTriggerSet &set) {
    return set.holders != 0;
}

void TakeFromLevels(CTriggerSet &set) {
    const int controller = set.midiIn.kind == CMidiTrigger::Controller ? kMidiHolder : 0;
    set.holders = set.holders & ~(controller | kDmxHolder);
}

PlayChange GetPlayChange(CTriggerSet &set, const TriggerEvent &event, bool plays) {
    if (IsLevel(event)) {
        const std::optional<bool> wish = GetWish(set, event, plays);
        return {false, wish == true, wish == false};
    }
    const std::optional<bool> state = GetTriggerState(set, event);
    if (state && IsHeld(set, event)) {
        const std::optional<bool> held = TakeHold(set, event, *state, plays);
        return {false, held == true, held == false};
    }
    return state == true ? PlayChange{true, true, set.onOff || event.kind == TriggerEvent::Text} : PlayChange{};
}

std::optional<bool> GetRunState(CTriggerSet &set, const TriggerEvent &event, bool runs) {
    const std::optional<bool> state = GetTriggerState(set, event);
    if (state && IsLevel(event) && HolderOf(event) != 0) {
        return TakeHold(set, event, *state, runs);
    }
    return state == true ? std::optional(!runs) : std::nullopt;
}

std::optional<bool> GetSwitchState(CTriggerSet &set, const TriggerEvent &event, bool isOn, Hold hold) {
    if (IsLevel(event) && hold != Hold::Always) {
        const std::optional<bool> wish = GetWish(set, event, isOn);
        return wish == !isOn ? wish : std::nullopt;
    }
    const std::optional<bool> state = GetTriggerState(set, event);
    const bool isHeld = IsHeld(set, event) || (hold == Hold::Always && HolderOf(event) != 0);
    if (!state || !isHeld) {
        return state == true ? std::optional(!isOn) : std::nullopt;
    }
    const std::optional<bool> held = TakeHold(set, event, *state, isOn || hold == Hold::Inverts);
    return held == !isOn || (held && hold == Hold::Inverts) ? std::optional(!isOn) : std::nullopt;
}

std::optional<int> GetLevel(CTriggerSet &set, const TriggerEvent &event, int current, KeyLevel keys, int highest) {
    if (event.endsOnly && !event.portClosed) {
        return {};
    }
    if (IsLevel(event)) {
        const FaderMove *move = FindMove(set, event);
        const auto levelAt = [&](const FaderPlace &fader) {
            return PositionIn(RangeOf(set, event), fader.level, highest);
        };
        const bool isFollowed = move && IsFollowed(set, *move, FullLevel(event), current, levelAt(move->before));
        return isFollowed ? std::optional(levelAt(move->now)) : std::nullopt;
    }
    const bool isKey = event.kind == TriggerEvent::KeyPress;
    if ((!isKey && event.kind != TriggerEvent::Midi) || !RunsCommand(set, event)) {
        return {};
    }
    const bool isBack = current == set.value && (!isKey || keys == KeyLevel::Toggles);
    return isBack ? 0 : set.value;
}

std::optional<int> GetTempo(CTriggerSet &set, const TriggerEvent &event, int minBpm, int maxBpm) {
    const std::optional<int> level = GetLevel(set, event, kUnknownLevel, KeyLevel::Sets, maxBpm - minBpm);
    return level && IsLevel(event) ? std::optional(minBpm + *level) : level;
}
