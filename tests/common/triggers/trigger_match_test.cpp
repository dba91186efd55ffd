#include "common/triggers/trigger_match.h"

#include <gtest/gtest.h>

#include <climits>

namespace {

using Input = std::array<quint8, 512>;

CTriggerSet DmxTrigger(int kind, int level, int low, int high, int channel = 3) {
    CTriggerSet set;
    set.dmxIn.kind = kind;
    set.dmxIn.channel = channel;
    set.dmxIn.level = quint8(level);
    set.dmxIn.low = quint8(low);
    set.dmxIn.high = quint8(high);
    return set;
}

/// One level on the trigger's channel.
template <class Function, class... Arguments>
auto Feed(Function function, CTriggerSet &set, int level, Arguments... arguments) {
    Input input{};
    input[size_t(set.dmxIn.channel)] = quint8(level);
    return function(set, DmxEvent(0, input.data()), arguments...);
}

CTriggerSet MidiTrigger(int kind, int low, int high) {
    CTriggerSet set;
    set.midiIn = {0, 7, quint8(low), quint8(high), false, kind};
    return set;
}

TriggerEvent Midi(int kind, int value) {
    return MidiEvent(kind, 0, 7, value);
}

}  // namespace

TEST(TriggerMatch, DmxLevelsBecomeValues) {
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
        CTriggerSet first = c.trigger, second = c.trigger;
        EXPECT_EQ(Feed(GetLevel, first, c.input, 0, KeyLevel::Sets, 255), c.level) << c.input;
        EXPECT_EQ(Feed(GetLevel, second, c.input, 0, KeyLevel::Sets, 100), c.percent) << c.input;
    }
}

TEST(TriggerMatch, EachDmxChangeIsReportedOnce) {
    CTriggerSet trigger = DmxTrigger(CDmxTrigger::Level, 127, 0, 0);
    EXPECT_EQ(Feed(GetTriggerState, trigger, 127), true);
    EXPECT_EQ(Feed(GetTriggerState, trigger, 127), std::nullopt);
    EXPECT_EQ(Feed(GetTriggerState, trigger, 126), false);
}

TEST(TriggerMatch, CommandsNeedTheExactLevel) {
    CTriggerSet dmx = DmxTrigger(CDmxTrigger::Scale, 0, 10, 250);
    EXPECT_FALSE(Feed(RunsCommand, dmx, 10));
    EXPECT_TRUE(Feed(RunsCommand, dmx, 250));
    CTriggerSet midi = MidiTrigger(CMidiTrigger::Controller, 10, 100);
    for (const auto &[value, runs] : {std::pair(10, true), {50, false}, {9, false}, {100, true}}) {
        EXPECT_EQ(RunsCommand(midi, Midi(CMidiTrigger::Controller, value)), runs) << value;
    }
}

TEST(TriggerMatch, NothingIsReadOutsideTheInput) {
    const Input levels{255};
    const struct {
        int channel, universe;
        const quint8 *levels;
    } cases[] = {{512, 0, levels.data()},
                 {-1, 0, levels.data()},
                 {INT_MAX, 0, levels.data()},
                 {0, 1, levels.data()},
                 {0, 0, nullptr}};
    for (const auto &c : cases) {
        CTriggerSet set = DmxTrigger(CDmxTrigger::Level, 1, 0, 0, c.channel);
        set.dmxIn.universe = c.universe;
        const TriggerEvent event = DmxEvent(0, c.levels);
        EXPECT_EQ(GetTriggerState(set, event), std::nullopt);
        EXPECT_FALSE(RunsCommand(set, event));
        EXPECT_EQ(GetLevel(set, event, 0, KeyLevel::Sets), std::nullopt);
        EXPECT_EQ(set.dmxIn.lastLevel, 0);
    }
}

TEST(TriggerMatch, MidiMessagesBecomeValues) {
    CTriggerSet fader = MidiTrigger(CMidiTrigger::Controller, 0, 127);
    EXPECT_EQ(GetLevel(fader, Midi(CMidiTrigger::Controller, 64), 0, KeyLevel::Sets, 255), 128);
    EXPECT_EQ(GetLevel(fader, Midi(CMidiTrigger::Controller, 127), 0, KeyLevel::Sets), 100);
    CTriggerSet note = MidiTrigger(CMidiTrigger::Note, 0, 127);
    note.value = 200;
    EXPECT_EQ(GetLevel(note, Midi(CMidiTrigger::Note, 1), 0, KeyLevel::Sets, 255), 200);
    EXPECT_EQ(GetLevel(note, Midi(CMidiTrigger::Note, 1), 200, KeyLevel::Sets, 255), 0);
    EXPECT_EQ(GetLevel(note, Midi(CMidiTrigger::Note, 0), 0, KeyLevel::Sets, 255), std::nullopt);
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
    TriggerEvent letGo = push;
    letGo.newPress = false;
    letGo.released = true;
    const auto key = [](TriggerEvent::Kind kind) { return KeyEvent(kind, Qt::Key_Q, "Q"); };
    const std::pair<TriggerEvent, TriggerEvent> sources[] = {
        {key(TriggerEvent::KeyPress), key(TriggerEvent::KeyRelease)},
        {Midi(CMidiTrigger::Note, 1), Midi(CMidiTrigger::Note, 0)},
        {push, letGo}};
    const auto play = [&set](const TriggerEvent &event) {
        const PlayChange change = GetPlayChange(set, event);
        return std::string(change.isPress ? "press" : "") + (change.mayStart ? " start" : "") +
               (change.mayStop ? " stop" : "");
    };
    for (const auto &[press, release] : sources) {
        SCOPED_TRACE(press.kind);
        set.autoRelease = false;
        set.onOff = true;
        EXPECT_EQ(play(press) + "," + play(release), "press start stop,");
        set.onOff = false;
        EXPECT_EQ(play(press) + "," + play(release), "press start,");
        EXPECT_EQ(GetSwitchState(set, press, true, Hold::SwitchesOn), false);
        EXPECT_EQ(GetSwitchState(set, release, false, Hold::SwitchesOn), std::nullopt);

        set.autoRelease = true;
        EXPECT_EQ(play(press) + "," + play(release), " start, stop");
        EXPECT_EQ(GetSwitchState(set, press, false, Hold::SwitchesOn), true);
        EXPECT_EQ(GetSwitchState(set, press, true, Hold::SwitchesOn), std::nullopt);
        EXPECT_EQ(GetSwitchState(set, release, true, Hold::SwitchesOn), false);
        EXPECT_EQ(GetSwitchState(set, press, true, Hold::Inverts), false);
        EXPECT_EQ(GetSwitchState(set, release, false, Hold::Inverts), true);
    }

    CTriggerSet fader = MidiTrigger(CMidiTrigger::Controller, 64, 127);
    const PlayChange up = GetPlayChange(fader, Midi(CMidiTrigger::Controller, 64));
    const PlayChange down = GetPlayChange(fader, Midi(CMidiTrigger::Controller, 63));
    EXPECT_TRUE(up.mayStart && !up.mayStop && !down.mayStart && down.mayStop && !up.isPress);
    CTriggerSet program = MidiTrigger(CMidiTrigger::ProgramChange, 0, 0);
    const TriggerEvent change = Midi(CMidiTrigger::ProgramChange, -1);
    EXPECT_TRUE(GetPlayChange(program, change).mayStart && GetPlayChange(program, change).mayStop);
    EXPECT_EQ(GetTriggerState(program, change), std::nullopt) << "it starts scenes only";
}
