/*
 * Checks the functions that compare incoming DMX levels and MIDI values with a trigger and turn
 * them into a switch state, a level up to 255 or a percentage. Each function returns whether there
 * is something to act on and puts the outcome in its last argument. DMX triggers also remember the
 * last level seen, so the order of calls on one trigger matters, and tests that need a fresh start
 * make a new trigger or a copy.
 */
#include "common/triggers/trigger_tests.h"
#include <climits>

#include <gtest/gtest.h>

namespace {

CDmxTrigger DmxTrigger(int kind, int level, int low, int high, int channel = 3) {
    CDmxTrigger trigger;
    trigger.kind = kind;
    trigger.channel = channel;
    trigger.level = static_cast<quint8>(level);
    trigger.low = static_cast<quint8>(low);
    trigger.high = static_cast<quint8>(high);
    return trigger;
}

/// Feeds one level to the trigger's channel.
template <class Test, class Result>
bool Feed(Test test, CDmxTrigger &trigger, int level, Result &result) {
    // The other channels stay at zero. The trigger's channel is used as an index here, so it must
    // lie between 0 and 511.
    std::array<quint8, 512> levels{};
    levels[static_cast<size_t>(trigger.channel)] = static_cast<quint8>(level);
    return test(trigger, DmxInput{0, levels.data()}, result);
}

TEST(TriggerTests, DmxLevelsBecomeValues) {
    struct Case {
        CDmxTrigger trigger;
        int input;
        int level;
        int percent;
    };
    const CDmxTrigger half = DmxTrigger(CDmxTrigger::Level, 127, 0, 0);
    const CDmxTrigger range = DmxTrigger(CDmxTrigger::Scale, 0, 10, 250);
    // Above a threshold the rest of the range is stretched and rounded down: with 127, input 200
    // gives 73 * 255 / 128 = 145 and 73 * 100 / 128 = 57 percent. A scale from 10 to 250 turns 130
    // into 120 * 255 / 240 = 127. The last three cases have no usable span to divide by; where low
    // exceeds high, being below low decides, so 150 gives 0.
    for (const Case &c :
         {Case{half, 128, 1, 0}, Case{half, 200, 145, 57}, Case{half, 254, 253, 99}, Case{half, 255, 255, 100},
          Case{half, 100, 0, 0}, Case{range, 10, 0, 0}, Case{range, 130, 127, 50}, Case{range, 250, 255, 100},
          Case{DmxTrigger(CDmxTrigger::Level, 255, 0, 0), 255, 0, 0},
          Case{DmxTrigger(CDmxTrigger::Scale, 0, 100, 100), 101, 255, 100},
          Case{DmxTrigger(CDmxTrigger::Scale, 0, 200, 100), 150, 0, 0}}) {
        // Each reader gets its own copy, since a level already remembered by the first could look
        // unchanged to the second.
        CDmxTrigger first = c.trigger;
        CDmxTrigger second = c.trigger;
        int level = -1;
        int percent = -1;
        EXPECT_TRUE(Feed(GetDmxTriggerLevel, first, c.input, level));
        EXPECT_TRUE(Feed(GetDmxTriggerPercent, second, c.input, percent));
        EXPECT_EQ(level, c.level) << c.input;
        EXPECT_EQ(percent, c.percent) << c.input;
    }
}

TEST(TriggerTests, EachDmxChangeIsReportedOnce) {
    CDmxTrigger trigger = DmxTrigger(CDmxTrigger::Level, 127, 0, 0);
    bool on = false;
    // The threshold itself counts as on, so 127 switches on and 126 switches off.
    EXPECT_TRUE(Feed(TestDmxTrigger, trigger, 127, on) && on);
    EXPECT_FALSE(Feed(TestDmxTrigger, trigger, 127, on));
    EXPECT_TRUE(Feed(TestDmxTrigger, trigger, 126, on) && !on);
}

TEST(TriggerTests, DmxCommandsNeedTheExactLevel) {
    CDmxTrigger trigger = DmxTrigger(CDmxTrigger::Scale, 0, 10, 250);
    // Starting with true shows that the off level really writes false.
    bool on = true;
    EXPECT_TRUE(Feed(TestDmxCommandTrigger, trigger, 10, on) && !on);
    EXPECT_TRUE(Feed(TestDmxCommandTrigger, trigger, 250, on) && on);
}

TEST(TriggerTests, NothingIsReadOutsideTheInput) {
    // With these levels above the threshold of 1, a stray read would switch the trigger on and be
    // noticed.
    const std::array<quint8, 4> levels{255, 255, 255, 255};
    struct Case {
        int channel;
        int universe;
        DmxInput input;
    };
    for (const Case &c :
         {Case{4, 0, {0, levels.data(), 4}}, Case{-1, 0, {0, levels.data(), 4}},
          Case{INT_MAX, 0, {0, levels.data(), 4}}, Case{0, 1, {0, levels.data(), 4}}, Case{0, 0, {0, nullptr, 512}}}) {
        CDmxTrigger trigger = DmxTrigger(CDmxTrigger::Level, 1, 0, 0, c.channel);
        trigger.universe = c.universe;
        bool on = false;
        int level = 0;
        EXPECT_FALSE(TestDmxTrigger(trigger, c.input, on));
        EXPECT_FALSE(TestDmxCommandTrigger(trigger, c.input, on));
        EXPECT_FALSE(GetDmxTriggerLevel(trigger, c.input, level));
        EXPECT_FALSE(GetDmxTriggerPercent(trigger, c.input, level));
        // Refused input must not be remembered, or a later valid level could be missed as
        // unchanged.
        EXPECT_EQ(trigger.lastLevel, 0);
    }
}

TEST(TriggerTests, MidiMessagesSwitch) {
    struct Case {
        int kind;
        int value;
        bool result;
        bool on;
        bool command;
    };
    // For a note, 1 switches on and 0 off. A controller is on from its low of 10 upwards, so 50
    // switches on, but as a command it is on only at exactly 10. Kind 0 reports nothing.
    for (const Case &c : {Case{0, 1, false, false, false}, Case{1, 1, true, true, true}, Case{1, 0, true, false, false},
                          Case{2, 10, true, true, true}, Case{2, 50, true, true, false}, Case{2, 9, true, false, false},
                          Case{3, -1, false, false, false}}) {
        CMidiTrigger trigger;
        trigger.kind = c.kind;
        trigger.low = 10;
        trigger.high = 100;
        bool on = false;
        EXPECT_EQ(TestMidiTrigger(trigger, c.value, on), c.result);
        EXPECT_EQ(on, c.on);
        on = false;
        EXPECT_EQ(TestMidiCommandTrigger(trigger, c.value, on), c.result);
        EXPECT_EQ(on, c.command);
    }
}

TEST(TriggerTests, MidiMessagesBecomeValues) {
    CMidiTrigger trigger;
    trigger.kind = CMidiTrigger::Controller;
    trigger.low = 0;
    int level = -1;
    EXPECT_TRUE(GetMidiTriggerLevel(trigger, 64, 0, 0, level));
    // 64 * 255 / 127 is 128.5, rounded down.
    EXPECT_EQ(level, 128);
    EXPECT_TRUE(GetMidiTriggerPercent(trigger, 127, 0, 0, level));
    EXPECT_EQ(level, 100);

    trigger.kind = CMidiTrigger::Note;
    // A note toggles: from level 0 it goes to the given 200, and from 200 back to 0. Its release,
    // value 0, reports nothing, so the level stays after the key is let go.
    EXPECT_TRUE(GetMidiTriggerLevel(trigger, 1, 0, 200, level));
    EXPECT_EQ(level, 200);
    EXPECT_TRUE(GetMidiTriggerLevel(trigger, 1, 200, 200, level));
    EXPECT_EQ(level, 0);
    EXPECT_FALSE(GetMidiTriggerLevel(trigger, 0, 0, 200, level));
}

}  // namespace
