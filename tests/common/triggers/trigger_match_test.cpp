/*
 * Checks how key presses, controller messages, DMX levels and wall buttons become starts, stops,
 * switch states and values. CFaderMemory turns raw levels into events and remembers where each
 * fader was; functions such as GetTriggerState, GetSwitchState and GetLevel then match an event
 * with a trigger set. The set remembers in turn who holds it, so both must live through a whole
 * sequence and be new for the next. Most tests send the same sequences to a table of targets and
 * feed each answer back as the state that the next event meets.
 */
#include "common/triggers/trigger_match.h"

#include <gtest/gtest.h>

#include <QStringList>
#include <climits>
#include <functional>

#include "common/triggers/fader_memory.h"

namespace {

using Input = std::array<quint8, 512>;

// `level` matters to the kind Level, and `low` and `high` to Scale. The channel counts from 0, and
// its default is the one that Dmx() below fills.
CTriggerSet DmxTrigger(int kind, int level, int low, int high, int channel = 3) {
    CTriggerSet set;
    set.dmxIn.kind = kind;
    set.dmxIn.channel = channel;
    set.dmxIn.level = quint8(level);
    set.dmxIn.low = quint8(low);
    set.dmxIn.high = quint8(high);
    return set;
}

TriggerEvent Dmx(CFaderMemory &faders, int level) {
    Input input{};
    input[3] = quint8(level);
    return faders.Dmx(0, input.data());
}

CTriggerSet MidiTrigger(int kind, int low, int high) {
    CTriggerSet set;
    // The 0 and the 7 are also what Midi() and the calls of Controller send, so each of these
    // messages is meant for this trigger.
    set.midiIn = {0, 7, quint8(low), quint8(high), false, kind};
    return set;
}

TriggerEvent Midi(int kind, int value) {
    return MidiEvent(kind, 0, 7, value);
}

}  // namespace

TEST(TriggerMatch, DmxLevelsBecomeValues) {
    // Above its threshold a level is spread over the whole way: 200 is 73 of 128 steps above 127,
    // which gives 145 of 255 or 57 of 100, rounded down. A range does the same between its ends:
    // 130 is halfway from 10 to 250. A range without width gives the full value above it, and one
    // with its ends exchanged gives 0.
    const CTriggerSet half = DmxTrigger(CDmxTrigger::Level, 127, 0, 0);
    const CTriggerSet range = DmxTrigger(CDmxTrigger::Scale, 0, 10, 250);
    const struct {
        CTriggerSet trigger;
        int input, level, percent;
    } cases[] = {{half, 128, 1, 0},
                 {half, 200, 145, 57},
                 {half, 254, 253, 99},
                 {half, 255, 255, 100},
                 {half, 100, 0, 0},
                 {range, 10, 0, 0},
                 {range, 130, 127, 50},
                 {range, 250, 255, 100},
                 {DmxTrigger(CDmxTrigger::Level, 255, 0, 0), 255, 0, 0},
                 {DmxTrigger(CDmxTrigger::Scale, 0, 100, 100), 101, 255, 100},
                 {DmxTrigger(CDmxTrigger::Scale, 0, 200, 100), 150, 0, 0}};
    for (const auto &c : cases) {
        CFaderMemory faders;
        const TriggerEvent event = Dmx(faders, c.input);
        CTriggerSet trigger = c.trigger;
        EXPECT_EQ(GetLevel(trigger, event, 0, KeyLevel::Sets, 255), c.level) << c.input;
        // The same event can be asked twice and answers both times. That something has moved is
        // part of the event, found by the fader memory when it was made.
        EXPECT_EQ(GetLevel(trigger, event, 0, KeyLevel::Sets, 100), c.percent) << c.input;
        EXPECT_EQ(GetLevel(trigger, Dmx(faders, c.input), 0, KeyLevel::Sets), std::nullopt) << "nothing has moved";
    }
}

namespace {

/// What a trigger can drive, and how it answers an event: "on", "off" or nothing.
struct Target {
    const char *name;
    bool plays;  // else it is a command
    QString (*fire)(CTriggerSet &set, const TriggerEvent &event, bool isOn);
};
QString Name(std::optional<bool> on) {
    return on ? *on ? "on" : "off" : "";
}
const Target kTargets[] = {
    {"scene", true,
     [](auto &set, auto &event, bool isOn) {
         const PlayChange change = GetPlayChange(set, event, isOn);
         // GetPlayChange only says what an event may do. Whether it starts or stops depends on
         // what plays, so the caller's state decides, as it does here.
         return Name(change.mayStart && !isOn ? std::optional(true)
                     : change.mayStop && isOn ? std::optional(false)
                                              : std::nullopt);
     }},
    {"switch", true,
     [](auto &set, auto &event, bool isOn) { return Name(GetSwitchState(set, event, isOn, Hold::SwitchesOn)); }},
    {"switch of a scene", true,
     [](auto &set, auto &event, bool isOn) { return Name(GetSwitchState(set, event, isOn, Hold::Inverts)); }},
    {"held button", false,
     [](auto &set, auto &event, bool isOn) { return Name(GetSwitchState(set, event, isOn, Hold::Always)); }},
    {"fade", false, [](auto &set, auto &event, bool isOn) { return Name(GetRunState(set, event, isOn)); }},
    {"command", false, [](auto &set, auto &event, bool) { return QString(RunsCommand(set, event) ? "on" : ""); }},
};

// Both ends are included: Way(3, 1) is 3, 2, 1. Ways that are joined at the same level therefore
// send it twice.
std::vector<int> Way(int from, int to) {
    std::vector<int> way(size_t(std::abs(to - from)) + 1);
    for (size_t i = 0; i < way.size(); ++i) {
        way[i] = from + (to > from ? int(i) : -int(i));
    }
    return way;
}

std::vector<int> operator+(std::vector<int> one, const std::vector<int> &other) {
    one.insert(one.end(), other.begin(), other.end());
    return one;
}

}  // namespace

TEST(TriggerMatch, AMovementIsOneCommandAndWhatPlaysFollowsTheRange) {
    const struct {
        const char *name;
        std::vector<int> levels;  // of 127
        const char *plays;        // what the scenes and switches do
        int everyMs = 10;
        const char *pauses = plays, *commands = nullptr;  // where they aren't the same, and the same without "off"
    } hands[] = {
        {"button", {127, 0, 127, 0}, "on off on off"},
        {"button that repeats itself", {127, 127, 127, 0, 0}, "on off"},
        {"fader", Way(0, 127) + Way(127, 0) + Way(0, 127), "on off on"},
        {"trembling at the border", Way(0, 64) + std::vector<int>{63, 64, 63, 64, 65, 64, 63}, "on"},
        {"trembling below the border", Way(0, 64) + Way(64, 55) + std::vector<int>{56, 55, 56}, "on off"},
        {"trembling far from the border", {100, 101, 100, 99, 100}, "on"},
        {"pad that only sends its presses", {100, 100, 100}, "on", 300, "on off on", "on on on"},
        {"pad that once has let go", {127, 0, 127, 127}, "on off on", 300, "on off on off", "on on on"},
        {"button that repeats itself before it first lets go", {127, 127, 127, 0, 127}, "on off on", 100},
    };
    const std::pair<const char *, CTriggerSet> sources[] = {
        {"controller", MidiTrigger(CMidiTrigger::Controller, 64, 127)},
        {"DMX level", DmxTrigger(CDmxTrigger::Level, 128, 0, 0)},
        {"DMX range", DmxTrigger(CDmxTrigger::Scale, 0, 128, 255)},
    };
    for (const auto &[source, trigger] : sources) {
        for (const Target &target : kTargets) {
            for (const auto &hand : hands) {
                if (hand.commands && trigger.dmxIn.kind) {
                    continue;  // DMX has levels, and no messages
                }
                // The set is copied for each hand because it keeps who holds it, and a leftover
                // holder would change the first answer of the next sequence.
                CTriggerSet set = trigger;
                CFaderMemory faders;
                bool isOn = false;
                qint64 now = 0;
                QStringList answers;
                for (const int level : hand.levels) {
                    now += hand.everyMs;
                    // Twice the level of a controller, so the border at 64 lies at 128 here, and
                    // 127 becomes the full 255.
                    const TriggerEvent event = set.dmxIn.kind ? Dmx(faders, level == 127 ? 255 : 2 * level)
                                                              : faders.Controller(0, 7, level, now);
                    const QString answer = target.fire(set, event, isOn);
                    if (!answer.isEmpty()) {
                        answers += answer;
                        isOn = answer == "on";
                    }
                }
                const QString name = target.name;
                QStringList expected = QString(target.plays ? hand.plays : hand.pauses).split(' ');
                if (name == "command") {
                    expected.removeAll("off");
                    // Without a list of its own, a command is expected to run at each "on" and to
                    // do nothing at an "off".
                    expected = hand.commands ? QString(hand.commands).split(' ') : expected;
                }
                EXPECT_EQ(answers, expected) << source << ", " << target.name << ", " << hand.name;
            }
        }
    }
}

/// A hand at the mouse switches between the messages of a controller, and a dialog or a pulled plug may end them.
TEST(TriggerMatch, WhatPlaysFollowsEachMessageWhoeverHasSwitchedIt) {
    // These begin at 1000, above any level, so that they can stand among the levels in one list.
    enum Step { On = 1000, Off, Dialog, Unplug };  // the last two say how the next level comes
    const struct {
        const char *name;
        int low, high;
        std::vector<int> steps;
        bool isOn;
    } cases[] = {
        {"a pad plays it again", 64, 127, {100, Off, 100}, true},
        {"a 0 ends it", 64, 127, {On, 0}, false},
        {"a second 0 ends it", 64, 127, {127, 0, On, 0}, false},
        {"a fader in the range plays it again", 64, 127, Way(0, 100) + std::vector<int>{Off} + Way(101, 110), true},
        {"a fader below the range ends it", 64, 127, std::vector<int>{30, On} + Way(29, 0), false},
        {"trembling in the range", 64, 127, {100, Off, 101, 100, 99, 98}, false},
        {"trembling at the border", 64, 127, {64, Off, 63, 64, 65}, false},
        {"trembling at the lower end", 64, 127, {0, On, 1, 0, 1, 0}, true},
        {"0 is in the whole way", 0, 127, {0}, true},
        {"an exact level", 10, 10, {10, Off, 10}, true},
        {"beside an exact level", 10, 10, {10, 11}, false},
        {"nothing starts under a dialog", 64, 127, {Dialog, 127}, false},
        {"what it holds ends under a dialog", 64, 127, {127, Dialog, 0}, false},
        {"what another holds doesn't", 64, 127, {0, On, Dialog, 127, Dialog, 0}, true},
        {"what it holds ends with its port", 64, 127, {127, Unplug, 0}, false},
        {"what another holds doesn't end with the port", 64, 127, {127, 0, On, Unplug, 0}, true},
        {"what another has started anew doesn't either", 64, 127, {127, Off, On, Unplug, 0}, true},
        {"what a pad without releases plays doesn't either", 64, 127, {127, 127, Unplug, 0}, true},
        {"a port starts nothing when it closes", 0, 127, {127, Off, Unplug, 0}, false},
    };
    for (const Target &target : kTargets) {
        for (const auto &given : cases) {
            CTriggerSet set = MidiTrigger(CMidiTrigger::Controller, given.low, given.high);
            CFaderMemory faders;
            bool isOn = false;
            qint64 now = 0;
            int before = Off;
            for (const int step : given.steps) {
                if (step == On || step == Off) {
                    isOn = step == On;
                    // Tells the set that its fader no longer holds what plays, since another hand
                    // has just switched it.
                    TakeFromLevels(set);
                } else if (step < On) {
                    // 300 ms between messages, so two equal levels count as two presses and not as
                    // one button that repeats itself.
                    TriggerEvent event = faders.Controller(0, 7, step, now += 300);
                    event.endsOnly = before == Dialog || before == Unplug;
                    event.portClosed = before == Unplug;
                    const QString answer = target.fire(set, event, isOn);
                    isOn = answer.isEmpty() ? isOn : answer == "on";
                }
                before = step;
            }
            // The sequences run for the other targets too, but what a held button, a fade or a
            // command makes of them isn't compared.
            EXPECT_TRUE(!target.plays || isOn == given.isOn) << target.name << ", " << given.name;
        }
    }
}

TEST(TriggerMatch, WhatTwoHoldEndsWhenTheLastOneLetsGo) {
    CTriggerSet set = MidiTrigger(CMidiTrigger::Controller, 64, 127);
    set.SetShortCut("Q");
    // Two wall buttons in the first and the third place, so they can be held independently of each
    // other.
    set.saTrigger = {5, 0, 6};
    set.autoRelease = true;
    CFaderMemory faders;
    const auto button = [](size_t place, quint8 code, bool isDown) {
        TriggerEvent event;
        event.kind = TriggerEvent::Buttons;
        event.buttons[place] = code;
        event.newPress = isDown;
        event.letGo = !isDown;
        return event;
    };
    const std::vector<std::function<TriggerEvent(bool isDown)>> hands = {
        [](bool isDown) {
            return KeyEvent(isDown ? TriggerEvent::KeyPress : TriggerEvent::KeyRelease, Qt::Key_Q, "Q");
        },
        [&](bool isDown) { return faders.Controller(0, 7, isDown ? 127 : 0); },
        [&](bool isDown) { return button(0, 5, isDown); },
        [&](bool isDown) { return button(2, 6, isDown); },
    };
    // The place of the controller in `hands`.
    constexpr size_t kFader = 1;
    for (const Target &target : kTargets) {
        if (QString(target.name) == "command" || QString(target.name) == "fade") {
            continue;  // a key doesn't hold these
        }
        for (size_t one = 0; one < hands.size(); ++one) {
            for (size_t other = 0; other < hands.size(); ++other) {
                if (one == other || (target.plays && (one == kFader || other == kFader))) {
                    continue;  // a level has its way alone
                }
                SCOPED_TRACE(testing::Message() << target.name << ", " << one << " and " << other);
                EXPECT_EQ(target.fire(set, hands[one](true), false), "on");
                EXPECT_EQ(target.fire(set, hands[other](true), true), "");
                EXPECT_EQ(target.fire(set, hands[one](false), true), "");
                // Only the last release ends it. Each holder is remembered by itself, so it
                // doesn't matter that the one who began has already gone.
                EXPECT_EQ(target.fire(set, hands[other](false), true), "off");
                EXPECT_EQ(target.fire(set, hands[other](false), false), "") << "nobody held it";

                // A click ends it while one holds it: a short press of the other is as short as it is.
                EXPECT_EQ(target.fire(set, hands[one](true), false), "on");
                // EndOf leaves of a press only what may end something, so this hand doesn't become
                // a holder, and its release afterwards does nothing.
                EXPECT_EQ(target.fire(set, EndOf(hands[other](true)), false), "") << "under an editor";
                EXPECT_EQ(target.fire(set, hands[other](false), false), "");
                if (QString(target.name) != "switch of a scene") {
                    EXPECT_EQ(target.fire(set, hands[other](true), false), "on");
                    EXPECT_EQ(target.fire(set, EndOf(hands[other](false)), true), "off");
                }
                // Lets the first hand go without looking at the answer. The set is used again for
                // the next pair, which would otherwise begin with a holder.
                target.fire(set, hands[one](false), false);
            }
        }
    }
}

TEST(TriggerMatch, ExactLevelsAndWholeWaysAreRangesToo) {
    const auto fired = [](const CTriggerSet &set, const std::vector<int> &levels) {
        CFaderMemory faders;
        QStringList answers;
        for (const int level : levels) {
            if (const std::optional<bool> state = GetTriggerState(set, faders.Controller(0, 7, level))) {
                answers += QString("%1 %2").arg(*state ? "on" : "off").arg(level);
            }
        }
        return answers.join(", ");
    };
    const CTriggerSet ten = MidiTrigger(CMidiTrigger::Controller, 10, 10);
    // An exact level in the middle has no room for trembling: 11 already ends what 10 began. At
    // the two ends of the way there is some, so 1 doesn't end what 0 began, nor 126 what 127
    // began.
    EXPECT_EQ(fired(ten, {9, 10, 11, 10, 127}), "on 10, off 11, on 10, off 127") << "the next one is another scene's";
    const CTriggerSet down = MidiTrigger(CMidiTrigger::Controller, 0, 0);
    EXPECT_EQ(fired(down, {0, 1, 0, 1, 127, 0}), "on 0, off 127, on 0");
    const CTriggerSet full = MidiTrigger(CMidiTrigger::Controller, 127, 127);
    EXPECT_EQ(fired(full, {126, 127, 126, 127, 0}), "on 127, off 0");
    const CTriggerSet whole = MidiTrigger(CMidiTrigger::Controller, 0, 127);  // that of a new command
    // When the range is the whole way, 0 still counts as letting go, and a step from 0 to 1 is too
    // small for a start, while 127 or 50 is enough.
    EXPECT_EQ(fired(whole, {0, 1, 0, 127, 64, 0, 50}), "on 127, off 0, on 50");
    // With the lower limit above the upper one, no level fits, so nothing is ever switched.
    EXPECT_EQ(fired(MidiTrigger(CMidiTrigger::Controller, 100, 50), {0, 127, 75, 51, 0}), "");
}

TEST(TriggerMatch, NothingIsReadOutsideTheInput) {
    Input levels;
    // All levels are full, so a level that was read from a wrong place would show up as an answer.
    levels.fill(255);
    const struct {
        int channel, universe;
        // A universe has the channels 0 to 511. 512, -1 and INT_MAX lie outside, the fourth case
        // asks for another universe than the event brings, and the last has no levels at all.
        bool hasLevels;
    } cases[] = {{512, 0, true}, {-1, 0, true}, {INT_MAX, 0, true}, {0, 1, true}, {0, 0, false}};
    for (const auto &c : cases) {
        CTriggerSet set = DmxTrigger(CDmxTrigger::Level, 1, 0, 0, c.channel);
        set.dmxIn.universe = c.universe;
        TriggerEvent event = CFaderMemory().Dmx(0, levels.data());
        if (!c.hasLevels) {
            event.faders = nullptr;
        }
        EXPECT_EQ(GetTriggerState(set, event), std::nullopt);
        EXPECT_EQ(GetLevel(set, event, 0, KeyLevel::Sets), std::nullopt);
    }
}

TEST(TriggerMatch, MidiMessagesBecomeValues) {
    CTriggerSet fader = MidiTrigger(CMidiTrigger::Controller, 0, 127);
    // 64 * 255 / 127 is 128.5, rounded down. Without an upper limit the result is a percentage.
    EXPECT_EQ(GetLevel(fader, Midi(CMidiTrigger::Controller, 64), 0, KeyLevel::Sets, 255), 128);
    EXPECT_EQ(GetLevel(fader, Midi(CMidiTrigger::Controller, 127), 0, KeyLevel::Sets), 100);
    CTriggerSet note = MidiTrigger(CMidiTrigger::Note, 0, 127);
    note.value = 200;
    EXPECT_EQ(GetLevel(note, Midi(CMidiTrigger::Note, 1), 0, KeyLevel::Sets, 255), 200);
    // A note sets the value of the trigger, and sets 0 when that value is already there. Its
    // release changes nothing.
    EXPECT_EQ(GetLevel(note, Midi(CMidiTrigger::Note, 1), 200, KeyLevel::Sets, 255), 0);
    EXPECT_EQ(GetLevel(note, Midi(CMidiTrigger::Note, 0), 0, KeyLevel::Sets, 255), std::nullopt);
}

TEST(TriggerMatch, AValueThatAnotherHandHasSetStaysUntilItsFaderIsMoved) {
    constexpr int kKeySets = 10;
    for (const bool isDmx : {false, true}) {
        for (int place = 60; place < 68; ++place) {  // it may have come to rest anywhere
            SCOPED_TRACE(testing::Message() << (isDmx ? "DMX " : "MIDI ") << place);
            CTriggerSet set =
                isDmx ? DmxTrigger(CDmxTrigger::Scale, 0, 0, 127) : MidiTrigger(CMidiTrigger::Controller, 0, 127);
            CFaderMemory faders;
            int value = 0;
            // Only the memory of the faders hears of this. `move` below also asks the set, and
            // keeps the old value when there is no answer.
            const auto send = [&](int level) { return isDmx ? Dmx(faders, level) : faders.Controller(0, 7, level); };
            const auto move = [&](const std::vector<int> &way) {
                for (const int level : way) {
                    value = GetLevel(set, send(level), value, KeyLevel::Sets, 127).value_or(value);
                }
                return value;
            };
            EXPECT_EQ(move(Way(20, place)), place);
            value = kKeySets;
            // Up to two levels away from where the fader rested is trembling, and leaves the value
            // to the key. The slow way that follows moves by one level at a time, so the distance
            // has to be counted from the resting place and not from the last message.
            EXPECT_EQ(move({place + 1, place, place - 1, place, place + 2, place}), kKeySets) << "it trembles";
            EXPECT_EQ(move(Way(place + 1, place + 5)), place + 5) << "by a slow hand";
            value = kKeySets;
            // The same DMX level again is no movement. The same controller level is a message of
            // its own, and sets the value.
            EXPECT_EQ(move({place + 5}), isDmx ? kKeySets : place + 5) << "a pad always sends the same";

            value = kKeySets;
            EXPECT_EQ(move({place + 6}), kKeySets);
            for (const int level : Way(place + 6, 40)) {
                // The set isn't asked about these levels, but the memory follows the fader to 40.
                // That is why the levels from 39 to 42 are trembling again, and not a long way
                // from the old place.
                send(level);  // while another page is shown
            }
            EXPECT_EQ(move({41, 40, 39, 42}), kKeySets) << "it trembles in its new place";
            EXPECT_EQ(move(Way(42, 45)), 45);
        }
    }
}

TEST(TriggerMatch, AFaderNearItsEndCanStillBePushedThere) {
    for (const auto &[place, end] : {std::pair(2, 0), std::pair(125, 127)}) {
        CTriggerSet set = MidiTrigger(CMidiTrigger::Controller, 0, 127);
        CFaderMemory faders;
        GetLevel(set, faders.Controller(0, 7, place), 0, KeyLevel::Sets, 127);
        // The end opposite to the one the fader is pushed to, so the value can't be right by
        // chance.
        const int keySets = 127 - end;
        EXPECT_EQ(GetLevel(set, faders.Controller(0, 7, (place + end) / 2), keySets, KeyLevel::Sets, 127),
                  std::nullopt);
        // From 2 to 0, or from 125 to 127, is only two levels, which elsewhere counts as
        // trembling. At an end it has to count, as there is no way left to go further.
        EXPECT_EQ(GetLevel(set, faders.Controller(0, 7, end), keySets, KeyLevel::Sets, 127), end);
    }
}

/// Each source in turn does its press, and lets go.
TEST(TriggerMatch, APressAHoldAndAReleaseMeanTheSameFromEverySource) {
    CTriggerSet set = MidiTrigger(CMidiTrigger::Note, 64, 127);
    set.SetShortCut("Q");
    set.saTrigger = {5, 0, 0};
    TriggerEvent push;
    push.kind = TriggerEvent::Buttons;
    push.buttons = {5, 0, 0};
    push.newPress = true;
    TriggerEvent pull = push;
    pull.newPress = false;
    pull.letGo = true;
    const auto key = [](TriggerEvent::Kind kind) { return KeyEvent(kind, Qt::Key_Q, "Q"); };
    const std::pair<TriggerEvent, TriggerEvent> sources[] = {
        {key(TriggerEvent::KeyPress), key(TriggerEvent::KeyRelease)},
        {Midi(CMidiTrigger::Note, 1), Midi(CMidiTrigger::Note, 0)},
        {push, pull}};
    const auto play = [&set](const TriggerEvent &event) {
        const PlayChange change = GetPlayChange(set, event, false);
        return std::string(change.isPress ? "press" : "") + (change.mayStart ? " start" : "") +
               (change.mayStop ? " stop" : "");
    };
    for (const auto &[press, release] : sources) {
        const auto playBoth = [&play, &press = press, &release = release] {
            // The press has to be played before the release, as it leaves its mark in the set.
            // Within one sum the order of the two calls wouldn't be certain.
            const std::string first = play(press);
            return first + "," + play(release);
        };
        SCOPED_TRACE(press.kind);
        set.autoRelease = false;
        set.onOff = true;
        // With `onOff` one press may both start and stop, and the caller picks by what plays. The
        // part after the comma belongs to the release, which does nothing here.
        EXPECT_EQ(playBoth(), "press start stop,");
        set.onOff = false;
        EXPECT_EQ(playBoth(), "press start,");
        EXPECT_EQ(GetSwitchState(set, press, true, Hold::SwitchesOn), false);
        EXPECT_EQ(GetSwitchState(set, release, false, Hold::SwitchesOn), std::nullopt);

        set.autoRelease = true;
        // While it is held there is no press of its own any more: pressing down starts, and
        // letting go stops.
        EXPECT_EQ(playBoth(), " start, stop");
        EXPECT_EQ(GetSwitchState(set, press, false, Hold::SwitchesOn), true);
        EXPECT_EQ(GetSwitchState(set, press, true, Hold::SwitchesOn), std::nullopt);
        EXPECT_EQ(GetSwitchState(set, release, true, Hold::SwitchesOn), false);
        // Holding a switch of a scene turns it over for as long as it lasts: what was on goes off,
        // and comes back with the release.
        EXPECT_EQ(GetSwitchState(set, press, true, Hold::Inverts), false);
        EXPECT_EQ(GetSwitchState(set, release, false, Hold::Inverts), true);
    }

    CTriggerSet program = MidiTrigger(CMidiTrigger::ProgramChange, 0, 0);
    const TriggerEvent change = Midi(CMidiTrigger::ProgramChange, -1);
    // A program change has no release, so one message has to be able to stop what plays. For a
    // value it sets that of the trigger.
    EXPECT_EQ(GetPlayChange(program, change, true).mayStop, true);
    EXPECT_TRUE(RunsCommand(program, change));
    program.value = 70;
    EXPECT_EQ(GetLevel(program, change, 0, KeyLevel::Sets), 70);
}

TEST(TriggerMatch, AKeyOfAScriptIsOnlyTapped) {
    CTriggerSet set;
    set.SetShortCut("Q");
    set.autoRelease = true;
    TriggerEvent tap = KeyEvent(TriggerEvent::KeyPress, Qt::Key_Q, "Q");
    // With `autoRelease` an ordinary press would hold until its release, and a script never sends
    // one. A tap therefore only changes the state over: the first one switches on and the next one
    // off.
    tap.isTapped = true;
    for (const Target &target : kTargets) {
        if (QString(target.name) == "command") {
            // A command doesn't look at whether something is on, so a second tap would run it
            // again instead of ending it.
            continue;
        }
        SCOPED_TRACE(target.name);
        EXPECT_EQ(target.fire(set, tap, false), "on");
        EXPECT_FALSE(HasHolder(set)) << "nobody would ever let go";
        EXPECT_EQ(target.fire(set, tap, true), "off");
    }
}
