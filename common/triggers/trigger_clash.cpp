/*
 * Compares a changed trigger set with its rivals, part by part, and resets those parts that are
 * new and already taken. The table holds for each part a test and a way to reset it, and one loop
 * applies them all. Parts are independent: a clash of MIDI inputs leaves the shortcut alone.
 */
#include "common/triggers/trigger_clash.h"

#include <algorithm>

#include "common/triggers/trigger_match.h"

namespace {

/// What two commands can't have in common, since both would answer.
struct Part {
    // Must be false where the part isn't set, or all sets without it would clash.
    bool (*isShared)(const CTriggerSet &one, const CTriggerSet &other);
    void (*reset)(CTriggerSet &set, const CTriggerSet &unset);
};

bool IsSame(const CMidiTrigger &one, const CMidiTrigger &other) {
    // The level ranges aren't compared, so two commands on the same controller clash even if their
    // ranges lie apart.
    return one.kind > 0 && one.kind == other.kind && one.channel == other.channel && one.number == other.number;
}

bool IsSame(const QString &one, const QString &other) {
    return !one.isEmpty() && one == other;
}

// Incoming text is tested as if it had arrived, which ignores line ends, whereas outgoing text
// must be exactly equal. A new kind of trigger needs its own entry here.
const Part kParts[] = {
    {[](auto &one, auto &other) { return !one.shortCut.isEmpty() && other.MatchesKey(one.keyCode, one.shortCut); },
     [](auto &set, auto &unset) {
         // Text and key code describe one key and are matched together, so they are reset
         // together.
         set.shortCut = unset.shortCut;
         set.keyCode = unset.keyCode;
     }},
    {[](auto &one, auto &other) { return IsSame(one.midiIn, other.midiIn); },
     [](auto &set, auto &unset) { set.midiIn = unset.midiIn; }},
    {[](auto &one, auto &other) { return IsSame(one.midiOut, other.midiOut); },
     [](auto &set, auto &unset) { set.midiOut = unset.midiOut; }},
    {[](auto &one, auto &other) { return RunsCommand(one, TextEvent(other.rs232In)); },
     [](auto &set, auto &unset) { set.rs232In = unset.rs232In; }},
    {[](auto &one, auto &other) { return IsSame(one.rs232Out, other.rs232Out); },
     [](auto &set, auto &unset) { set.rs232Out = unset.rs232Out; }},
    {[](auto &one, auto &other) {
         // Here the kinds may differ; the same channel of the same universe is enough.
         return one.dmxIn.kind > 0 && other.dmxIn.kind > 0 && one.dmxIn.universe == other.dmxIn.universe &&
                one.dmxIn.channel == other.dmxIn.channel;
     },
     [](auto &set, auto &unset) { set.dmxIn = unset.dmxIn; }},
    {[](auto &one, auto &other) {
         // Codes are compared place by place, and 0 means none. The same number at two different
         // places is no clash.
         for (size_t i = 0; i < one.saTrigger.size(); ++i) {
             if (one.saTrigger[i] != 0 && one.saTrigger[i] == other.saTrigger[i]) {
                 return true;
             }
         }
         return false;
     },
     [](auto &set, auto &unset) { set.saTrigger = unset.saTrigger; }},
};

}  // namespace

bool ResetSharedTriggers(CTriggerSet &set, const CTriggerSet &before, const QVector<CTriggerSet *> &rivals) {
    // Made from the set's options alone, so a part that is reset gets the value of a newly built
    // set.
    const CTriggerSet unset(static_cast<const TriggerOptions &>(set));
    bool isAnyShared = false;
    for (const Part &part : kParts) {
        // The set is recognised by its address, since it would otherwise clash with itself.
        const auto isTaken = [&](const CTriggerSet *rival) { return rival != &set && part.isShared(set, *rival); };
        // A part that matches the earlier state is kept even if a rival has it too: a shortcut "a"
        // that was there before stays, while one just changed to "a" is taken back.
        if (!part.isShared(set, before) && std::any_of(rivals.begin(), rivals.end(), isTaken)) {
            part.reset(set, unset);
            isAnyShared = true;
        }
    }
    return isAnyShared;
}
