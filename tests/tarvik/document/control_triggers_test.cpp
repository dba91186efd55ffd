/*
 * Fires key, MIDI and DMX events at the triggers of a show and checks which channels change and
 * which presets are asked for. A test adds triggers, fires events, then reads the output through
 * Level and the requests through Turned. Triggers with a MIDI or DMX part need their flags updated
 * before they react, which the tests do by hand; loading a file does it by itself. The last three
 * tests save or load trigger files in a temporary folder.
 */
#include <gtest/gtest.h>

#include <QFile>
#include <QTemporaryDir>

#include "common/triggers/fader_memory.h"
#include "common/triggers/trigger_match.h"
#include "tarvik/model/pages/triggers_file.h"
#include "tests/tarvik/support/show_builder.h"

namespace {

constexpr int kGobo = 10;  // any channel type

// With `low` at 0 the tests expect data of 1 to fire a note and data of 0 not to.
CMidiTrigger Midi(int kind, quint8 number) {
    CMidiTrigger trigger;
    trigger.kind = kind;
    trigger.number = number;
    trigger.low = 0;
    return trigger;
}

CDmxTrigger Threshold(int universe, int channel, quint8 level) {
    CDmxTrigger trigger;
    trigger.kind = CDmxTrigger::Level;
    trigger.universe = universe;
    trigger.channel = channel;
    trigger.level = level;
    return trigger;
}

class ControlTriggers : public testing::Test {
protected:
    // The tick comes first, so the output includes what the triggers have just set.
    int Level(int universe, int address) {
        desk.Tick();
        return desk.Output(universe, address);
    }
    // Goes the way of real input: the level is put into the input layer, and the fader memory
    // makes the event from it. The memory lasts for the whole test, so it can tell a repeated
    // level from a new one.
    void Input(quint8 level) {
        desk.show.layers.inputLevels[1][7] = level;
        triggers.Fire(faders.Dmx(1, desk.show.layers.inputLevels[1].data()));
    }
    // Takes the requests away from the desk, so the next call only shows what was asked since.
    QStringList Turned() { return desk.desk.Take().filter("preset"); }

    ShowBuilder desk;
    CFaderMemory faders;
    // Refers into `desk`, and `path` is made from `folder`; members are set up in the order of
    // their declaration, so that order matters.
    CControlTriggers &triggers = desk.show.triggers;
    QTemporaryDir folder;
    const QString path = folder.filePath("desk.olt");
};

}  // namespace

TEST_F(ControlTriggers, AKeyTogglesChannelsAndAsksForPresets) {
    CFixture &head = desk.AddFixture(GenericProfile::MovingHead, 0, 100);
    triggers.AddChannelTrigger(0, 3).SetShortCut("A");
    // The head starts at 100, so this is address 105. Its value isn't set, and a full 255 is
    // expected below.
    triggers.AddChannelTrigger(0, head.Address() + 5).SetShortCut("unknown key");
    triggers.FindChannelTrigger(0, 3)->value = 200;
    triggers.GetPresetTrigger(kGobo, 2, 1)->SetShortCut("A");
    const int key = triggers.FindChannelTrigger(0, 3)->keyCode;

    triggers.Fire(KeyEvent(TriggerEvent::KeyPress, key, "A"));
    EXPECT_EQ(Level(0, 3), 200);
    // The text begins with the last argument of GetPresetTrigger: what is (kGobo, 2, 1) there
    // reads "1 10 2" here.
    EXPECT_EQ(Turned(), QStringList("preset 1 10 2: 255 in turn"));
    triggers.Fire(KeyEvent(TriggerEvent::KeyPress, key, "A"));
    EXPECT_EQ(Level(0, 3), 0);

    // Both events carry the code 1 and differ only in their text, so it must be the text that
    // finds the trigger.
    triggers.Fire(KeyEvent(TriggerEvent::KeyPress, 1, "another key"));
    EXPECT_EQ(Level(0, 105), 0);
    triggers.Fire(KeyEvent(TriggerEvent::KeyPress, 1, "unknown key"));
    EXPECT_EQ(Level(0, 105), 255);
    triggers.Fire(KeyEvent(TriggerEvent::KeyPress, 0, ""));
    EXPECT_EQ(Level(0, 105), 255) << "triggers without a key don't fire";
}

TEST_F(ControlTriggers, MidiNotesToggleAndControllersScale) {
    triggers.AddChannelTrigger(0, 3).midiIn = Midi(CMidiTrigger::Note, 60);
    triggers.FindChannelTrigger(0, 3)->value = 200;
    triggers.AddChannelTrigger(2, 511).midiIn = Midi(CMidiTrigger::Controller, 7);
    triggers.Fire(MidiEvent(CMidiTrigger::Note, 0, 60, 1));
    EXPECT_EQ(Level(0, 3), 0) << "before the flags are updated nothing is looked at";

    triggers.UpdateChannelTriggerFlags();
    // Note number, its data and the level expected afterwards: 60 switches on, its data of 0
    // changes nothing, 61 is another note, and 60 again switches off.
    const std::vector<std::array<int, 3>> notes = {{60, 1, 200}, {60, 0, 200}, {61, 1, 200}, {60, 1, 0}};
    for (const auto &[number, data, level] : notes) {
        triggers.Fire(MidiEvent(CMidiTrigger::Note, 0, number, data));
        EXPECT_EQ(Level(0, 3), level) << number << ' ' << data;
    }
    triggers.Fire(MidiEvent(CMidiTrigger::Controller, 0, 7, 64));
    // MIDI data end at 127 and levels at 255: 64 * 255 / 127 is 128.5, of which 128 is left.
    EXPECT_EQ(Level(2, 511), 128);
    triggers.Fire(MidiEvent(CMidiTrigger::Controller, 1, 7, 0));
    EXPECT_EQ(Level(2, 511), 128) << "another MIDI channel";
}

TEST_F(ControlTriggers, DmxInputFiresOncePerChange) {
    triggers.AddChannelTrigger(0, 3).dmxIn = Threshold(1, 7, 100);
    triggers.GetPresetTrigger(kGobo, 0, 0)->dmxIn = Threshold(1, 7, 100);
    triggers.UpdateChannelTriggerFlags();
    triggers.UpdateTriggerFlags();
    Input(101);
    // Fits a range above the threshold that is stretched to a full level: (101 - 100) * 255 / (255
    // - 100) is 1.6, of which 1 is left, and 255 stays 255.
    EXPECT_EQ(Level(0, 3), 1);
    EXPECT_EQ(Turned(), QStringList("preset 0 10 0: 1"));
    Input(101);
    EXPECT_EQ(Turned(), QStringList());
    Input(255);
    EXPECT_EQ(Level(0, 3), 255);
}

TEST_F(ControlTriggers, ClearingAPartRemovesTheTriggerWhenNothingIsLeft) {
    CTriggerSet &only = triggers.AddChannelTrigger(0, 1);
    only.dmxIn = Threshold(0, 1, 2);
    // Null means that no trigger is left, whether its last part has just gone or there was none
    // before. `only` must not be used from here on.
    EXPECT_EQ(triggers.ClearChannelDmxTrigger(0, 1), nullptr);
    EXPECT_EQ(triggers.FindChannelTrigger(0, 1), nullptr);
    EXPECT_EQ(triggers.ClearChannelDmxTrigger(0, 1), nullptr);

    CTriggerSet &both = triggers.AddChannelTrigger(0, 1);
    both.midiIn = Midi(CMidiTrigger::Note, 1);
    both.midiOut = Midi(CMidiTrigger::Note, 2);
    EXPECT_EQ(triggers.ClearChannelMidiTrigger(0, 1), &both);
    EXPECT_EQ(both.midiIn.kind, 0);
    EXPECT_EQ(triggers.ClearChannelMidiOutTrigger(0, 1), nullptr);

    CTriggerSet &key = triggers.AddChannelTrigger(0, 1);
    key.SetShortCut("K");
    key.dmxIn = Threshold(0, 1, 2);
    ASSERT_EQ(triggers.ClearChannelDmxTrigger(0, 1), &key) << "the key is still set";
    // A cleared part goes back to a level of 127, not to 0.
    EXPECT_EQ(key.dmxIn.level, 127);
}

TEST_F(ControlTriggers, AFileKeepsThemAndTakesThePlaceOfTheOthers) {
    triggers.GetPresetTrigger(kGobo, 3, 1)->SetShortCut("no key");
    triggers.GetPresetTrigger(39, 0, 0)->midiOut = Midi(CMidiTrigger::Note, 5);
    CTriggerSet &first = triggers.AddChannelTrigger(3, 511);
    first.value = 77;
    first.midiIn = Midi(CMidiTrigger::Controller, 9);
    first.midiFeedBack = true;
    // A second trigger on the same channel, not a change to the first: both come back from the
    // file, and FindChannelTrigger gives the first.
    triggers.AddChannelTrigger(3, 511).dmxIn = Threshold(2, 8, 9);
    ASSERT_TRUE(triggers.BuildFile()->Save(path, true));

    desk.show.NewShow();
    EXPECT_EQ(triggers.GetPresetTrigger(kGobo, 3, 1)->shortCut, "") << "the old show's keys don't light the new one";
    // Neither this trigger nor the next is in the file, so loading has to remove both.
    triggers.GetPresetTrigger(kGobo, 4, 1)->SetShortCut("another set");
    triggers.AddChannelTrigger(0, 0);
    ASSERT_TRUE(triggers.LoadTriggers(path).ok);

    const CTriggerSet &preset = *triggers.GetPresetTrigger(kGobo, 3, 1);
    EXPECT_EQ(preset.shortCut, "no key");
    EXPECT_EQ(preset.keyCode, -1);
    EXPECT_EQ(triggers.GetPresetTrigger(kGobo, 4, 1)->shortCut, "");
    EXPECT_FALSE(triggers.GetPresetTrigger(kGobo, 0, 1)->HasTrigger());
    EXPECT_EQ(triggers.GetPresetTrigger(39, 0, 0)->midiOut.number, 5);
    ASSERT_EQ(desk.show.Content().channelTriggers.Count(), 2);
    const CTriggerSet &read = *triggers.FindChannelTrigger(3, 511);
    EXPECT_EQ(read.value, 77);
    EXPECT_EQ(read.midiIn.number, 9);
    EXPECT_TRUE(read.midiFeedBack);
    triggers.Fire(MidiEvent(CMidiTrigger::Controller, 0, 9, 127));
    EXPECT_EQ(Level(3, 511), 255) << "the flags are up to date";
}

TEST_F(ControlTriggers, AFileThatCantBeReadChangesNothing) {
    triggers.AddChannelTrigger(0, 1);
    // The file doesn't exist yet; the next attempt finds one that breaks off after two opening
    // tags.
    EXPECT_FALSE(triggers.LoadTriggers(path).ok);
    QFile file(path);
    ASSERT_TRUE(file.open(QIODevice::WriteOnly));
    file.write("<VNFile><PresetsTriggers>");
    file.close();
    const FileReport report = triggers.LoadTriggers(path);
    EXPECT_FALSE(report.ok);
    EXPECT_FALSE(report.error.isEmpty());
    EXPECT_NE(triggers.FindChannelTrigger(0, 1), nullptr);
    EXPECT_FALSE(triggers.BuildFile()->Save(folder.filePath("no folder/desk.olt"), true));
}

TEST_F(ControlTriggers, ImpossiblePlacesInAFileAreLeftOut) {
    QFile file(path);
    ASSERT_TRUE(file.open(QIODevice::WriteOnly));
    // Left out are the channel types 40 and 0, the indices 2000000000 and -1, the universe -1, the
    // address 512 and a missing address. Universe 100 is kept.
    file.write(R"(<VNFile Version="2.0"><PresetsTriggers>
        <PrTrig PrType="5" PrChan="10" PrInd="1" VNShortCut="x"/>
        <PrTrig PrType="0" PrChan="40" PrInd="1"/><PrTrig PrType="0" PrChan="0" PrInd="1"/>
        <PrTrig PrType="0" PrChan="10" PrInd="2000000000"/><PrTrig PrType="0" PrChan="10" PrInd="-1"/>
        </PresetsTriggers><ChannelsTriggers>
        <ChTrig ChUniv="-1" ChAddr="0"/><ChTrig ChUniv="0" ChAddr="512"/><ChTrig ChUniv="0"/>
        <ChTrig ChUniv="100" ChAddr="0" VNShortCut="x" VNSliderValue="9999"/>
        </ChannelsTriggers></VNFile>)");
    file.close();
    ASSERT_TRUE(triggers.LoadTriggers(path).ok);
    // The list is filled from 0 up to the loaded index 1, which makes two. An index of two billion
    // would fill it the same way, hence the limit.
    EXPECT_EQ(triggers.presetTriggers[1][10].Count(), 2);
    EXPECT_EQ(triggers.presetTriggers[0][10].Count(), 0);
    ASSERT_EQ(desk.show.Content().channelTriggers.Count(), 1);
    // The 9999 of the file is cut to the highest level.
    EXPECT_EQ(triggers.FindChannelTrigger(100, 0)->value, 255);
    triggers.Fire(KeyEvent(TriggerEvent::KeyPress, 0, "x"));  // a universe that this desk doesn't have
    EXPECT_EQ(Turned(), QStringList("preset 1 10 1: 255 in turn"));
}
