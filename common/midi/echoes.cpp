/*
 * Recognises messages that come back on an input after the program sent them. Expect notes each
 * with its time; Take looks for an equal recent one and removes it. The score habit, from -2 to 2,
 * decides whether the match counts as an echo: matches raise it, and messages to all outputs that
 * stay unreturned lower it. Times mustn't run backwards between calls, because GiveUp drops
 * entries from the front up to the first one that is young enough.
 */
#include "common/midi/echoes.h"

#include <algorithm>

namespace {

constexpr qint64 kSlowestMs = 50, kUsualMs = 20, kFastestMs = 3;
constexpr qint64 kBusyMs = 1000;  // what has returned may wait that long for a busy program
constexpr int kSureHabit = 2;

}  // namespace

void CEchoes::Expect(const MidiEvent &event, bool isForAll, qint64 ms) {
    GiveUp(ms - kBusyMs);
    if (!isForAll) {
        habit = 0;  // the output that has just opened may be the loop's
    }
    sent.push_back({event, isForAll, ms});
}

bool CEchoes::Take(const MidiEvent &event, qint64 ms) {
    GiveUp(ms - kSlowestMs);
    // An input known to return messages gets 50 ms, any other 20 ms.
    const qint64 since = ms - (habit > 0 ? kSlowestMs : kUsualMs);
    const auto own = std::find_if(sent.begin(), sent.end(), [&](const Sent &message) {
        const MidiEvent &other = message.event;
        return message.ms >= since && message.ms <= ms && other.kind == event.kind && other.a == event.a &&
               other.b == event.b && other.c == event.c;
    });
    if (own == sent.end()) {
        return false;
    }
    // Judged before habit changes. At -1, a match after 3 ms counts as an echo and one after 10 ms
    // doesn't, but either lifts habit to 0, so the next match counts.
    const bool isLoop = habit >= 0 || ms - own->ms <= kFastestMs;  // no longer a quiet controller
    sent.erase(own);
    habit = std::min(habit + 1, kSureHabit);
    return isLoop;
}

void CEchoes::GiveUp(qint64 beforeMs) {
    const auto end =
        std::find_if(sent.begin(), sent.end(), [&](const Sent &message) { return message.ms >= beforeMs; });
    for (auto message = sent.begin(); message != end; ++message) {
        // The flag counts as 1 or 0: a message that went to some outputs only proves nothing when
        // it stays away.
        habit = std::max(habit - message->isForAll, -kSureHabit);
    }
    sent.erase(sent.begin(), end);
}
