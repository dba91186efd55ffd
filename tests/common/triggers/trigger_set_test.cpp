/*
 * Pins down how a CTriggerSet is turned into XML attributes and into one settings line split by
 * semicolons, and how it is read back, including from short, old and malformed text. Attributes
 * and FromAttributes wrap a set in a small CVNFile, so that tests can compare or supply bare
 * attribute text. A new set behaves as a button's; after Init it stands for a value with a range,
 * and several expectations depend on which of the two is loaded. The last tests cover key
 * matching, copying and the key name tables.
 */
#include "common/triggers/trigger_set.h"

#include <gtest/gtest.h>

#include "common/files/vn_file.h"
#include "common/triggers/key_names.h"

namespace {

/// What the set writes into an element.
std::string Attributes(const CTriggerSet &set) {
    CVNFile file("2.0");
    file.NewDocument();
    file.AddElement("E");
    set.Save(file);
    const QByteArray xml = file.GetXml(0);
    // The search includes the space after E, so the set must write at least one attribute for the
    // cut to start in the right place.
    const int start = xml.indexOf("<E ") + 3;
    return xml.mid(start, xml.indexOf("/>", start) - start).trimmed().toStdString();
}

// Load fills the set passed in, so its earlier state matters: pass one that went through Init to
// load a value, or one with preset fields to see which of them the text overrides. A failed parse
// is only recorded, because gtest's ASSERT macros don't compile in a function that returns a
// value.
CTriggerSet FromAttributes(const QByteArray &attributes, CTriggerSet set = {}) {
    CVNFile file("2.0");
    EXPECT_TRUE(file.LoadXml("<VNFile " + attributes + "/>"));
    set.Load(file);
    return set;
}

TEST(TriggerSet, DefaultsWriteOnlyWhatMustStand) {
    EXPECT_EQ(Attributes(CTriggerSet()), "VNAutoRelease=\"0\" VNOnOff=\"1\"");
    CTriggerSet value;
    value.Init(0, 100);
    EXPECT_EQ(Attributes(value), "VNSliderValue=\"100\"");
    // Six separators make seven fields. The full line in the next test has ten, so unused fields
    // at the end are left off.
    EXPECT_EQ(CTriggerSet().ToSettingsText(), "0;1;0;;;;");
    EXPECT_FALSE(value.HasTrigger());
}

TEST(TriggerSet, EveryTypedCharacterSurvives) {
    QString text = "a;b|c#d%1%3B\\;\\\\&~=<\">' \t";
    // 0xD83D and 0xDE00 are the two halves of one surrogate pair and must stay adjacent in this
    // order.
    for (ushort character : {0x20AC, 0x00E4, 0xD83D, 0xDE00, 0x0621, 0x3042}) {
        text += QChar(character);
    }
    // XML 1.0 forbids most characters below 0x20, even as references, so this range passes only if
    // Save encodes them itself.
    for (int character = 1; character < 0x100; ++character) {
        text += QChar(character);
    }
    CTriggerSet set;
    set.SetShortCut(";");
    set.rs232In = text;
    set.rs232Out = "#" + text + "\r\n";
    set.autoRelease = true;
    set.saTrigger = {1, 0, 255};

    const QString line = set.ToSettingsText();
    EXPECT_FALSE(line.contains('#') || line.contains('\n'));
    // Ten fields need nine separators; a semicolon typed into the shortcut or the texts must not
    // add to them.
    EXPECT_EQ(line.count(';'), 9);
    CTriggerSet fromLine;
    fromLine.FromSettingsText(line);

    CVNFile file("2.0");
    file.NewDocument();
    set.Save(file);
    CVNFile reread("2.0");
    ASSERT_TRUE(reread.LoadXml(file.GetXml(1)));
    CTriggerSet fromFile;
    fromFile.Load(reread);
    for (const CTriggerSet *read : {&fromLine, &fromFile}) {
        EXPECT_EQ(read->shortCut, set.shortCut);
        EXPECT_EQ(read->rs232In, set.rs232In);
        EXPECT_EQ(read->rs232Out, set.rs232Out);
        EXPECT_EQ(read->saTrigger, set.saTrigger);
        EXPECT_TRUE(read->autoRelease);
    }
}

TEST(TriggerSet, AFaderKeepsItsWholeRangeAndTheValueOfItsKeyAcrossARestart) {
    CTriggerSet fader;
    fader.Init(0, 100);
    fader.SetShortCut("D");
    fader.value = 50;
    CTriggerSet restarted;
    restarted.Init(0, 100);
    // This line carries no value, so the 100 from before the call has to stay.
    restarted.FromSettingsText("0;1;0;D;;;");  // as earlier versions wrote it
    EXPECT_EQ(restarted.value, 100);
    restarted.FromSettingsText(fader.ToSettingsText());
    EXPECT_EQ(restarted.value, 50);
    // A button's MIDI threshold starts at 64. Reading empty trigger fields must not bring it back,
    // or the fader would lose the lower part of its range.
    EXPECT_EQ(std::tuple(restarted.midiIn.low, restarted.midiOut.low, restarted.dmxIn.low), std::tuple(0, 0, 0));
}

TEST(TriggerSet, OldAndDamagedSettingsAreRead) {
    CTriggerSet set;
    // Six fields are one too few, so the line is refused as a whole and even Space isn't taken
    // over.
    set.FromSettingsText("1;0;1;Space;;");
    EXPECT_FALSE(set.HasTrigger());
    // The four-part MIDI text has no channel: kind 1, number 60, range 0 to 127. DMX channel 9 is
    // counted from zero and shown as C10. Five SA parts instead of three leave zeros, and the
    // surplus last field is ignored.
    set.FromSettingsText("1;0;1;Space;1|60|0|127;2|0|9|0|10|250;1|2;1|2|3|4|5;in;out;later");
    EXPECT_EQ(set.keyCode, Qt::Key_Space);
    EXPECT_EQ(set.GetText(), "[ Space / N60 / C10-(10-250) ]");
    EXPECT_EQ(set.midiOut.number, 3);
    EXPECT_EQ(set.saTrigger, (std::array<quint8, 3>{}));
    EXPECT_EQ(set.rs232Out, "out");
}

TEST(TriggerSet, MidiTextsOfAllAgesAreRead) {
    struct Case {
        const char *text;
        const char *description;
        int channel;
        int low;
        bool autoRelease;
    };
    // Six parts are kind, channel, number, low, high and auto release. Five lack the last, which
    // then keeps its earlier value, and four also lack the channel, which becomes 0. Fewer parts
    // reset the trigger, auto release included. In the last case channel 257 reads as 1 and the
    // unknown kind gives no description.
    for (const Case &c : {Case{"2|1|7|0|127", "C7", 1, 0, true}, Case{"1|60|3|127", "N60", 0, 3, true},
                          Case{"3|1|5|0|127|0", "P5", 1, 0, false}, Case{"1|2|3", "", 0, 64, false},
                          Case{"x", "", 0, 64, false}, Case{"77|257|5|0|127|1", "", 1, 0, true}}) {
        CTriggerSet set;
        set.midiIn.autoRelease = true;
        set = FromAttributes(QByteArray("VNMidiTrigger='") + c.text + "'", set);
        EXPECT_EQ(set.midiIn.GetText(), c.description) << c.text;
        EXPECT_EQ(set.midiIn.channel, c.channel) << c.text;
        EXPECT_EQ(set.midiIn.low, c.low) << c.text;
        EXPECT_EQ(set.midiIn.autoRelease, c.autoRelease) << c.text;
    }
}

TEST(TriggerSet, DmxInputsOutsideAUniverseAreRefused) {
    EXPECT_EQ(FromAttributes("VNDmxTrigger='1|0|9|200|0|0'").GetText(), "[ C10-200 ]");
    // Channels run from 0 to 511. The largest int is included because adding one to it for display
    // would overflow.
    for (const char *text : {"1|0|512|200|0|0", "1|0|-1|200|0|0", "1|-1|0|200|0|0", "1|0|2147483647|0|0|0", "1|0"}) {
        const CTriggerSet set = FromAttributes(QByteArray("VNDmxTrigger='") + text + "'");
        EXPECT_FALSE(set.HasTrigger()) << text;
        EXPECT_EQ(set.GetText(), "[...]") << text;
    }
}

TEST(TriggerSet, FeedbackIsStoredWithoutAnOutput) {
    CTriggerSet set;
    set.ParseMidiTrigger("1|0|60|0|127|0");
    set.midiFeedBack = true;
    const std::string attributes = Attributes(set);
    EXPECT_NE(attributes.find("VNMidiOutTrigger=\"0|0|68|64|127\""), std::string::npos) << attributes;
    // Loading and saving again must give the same text, so the feedback setting survives although
    // the output has no kind.
    EXPECT_EQ(Attributes(FromAttributes(QByteArray::fromStdString(attributes))), attributes);
}

TEST(TriggerSet, ValuesIgnoreWhatBelongsToButtons) {
    CTriggerSet value;
    value.Init(0, 255);
    value = FromAttributes("VNSliderValue='200' VNRS232Trigger='x' VNOnOff='0' VNSATrigger='1|2|3'", value);
    EXPECT_EQ(value.value, 200);
    EXPECT_TRUE(value.onOff);
    EXPECT_FALSE(value.HasTrigger());
    // The reverse holds for a button's set: it ignores the slider value and keeps its initial 100.
    EXPECT_EQ(FromAttributes("VNSliderValue='200'").value, 100);
}

TEST(TriggerSet, KeysMatchByCodeOrText) {
    CTriggerSet set;
    EXPECT_TRUE(set.MatchesKey(0, ""));
    EXPECT_FALSE(set.MatchesKey(Qt::Key_A, "a"));
    set.SetShortCut("F5");
    EXPECT_TRUE(set.MatchesKey(Qt::Key_F5, ""));
    // A named key is compared by its code alone; text that happens to equal the name doesn't
    // count.
    EXPECT_FALSE(set.MatchesKey(Qt::Key_F6, "F5"));
    set.SetShortCut("a");
    // A typed character is compared by text, without regard to case.
    EXPECT_TRUE(set.MatchesKey(Qt::Key_A, "a"));
    EXPECT_TRUE(set.MatchesKey(Qt::Key_A, "A"));
    EXPECT_FALSE(set.MatchesKey(Qt::Key_B, "B"));
}

TEST(TriggerSet, ACopyKeepsItsOwnHolders) {
    CTriggerSet source;
    source.Init(0, 100);
    source.holders = 9;
    source.rs232In = "x";
    CTriggerSet target;
    target.holders = 5;
    target.Copy(source);
    EXPECT_EQ(target.rs232In, "x");
    EXPECT_EQ(target.holders, 5);
    // Copy takes over the triggers but not the range mode, so a button's set stays one even when
    // the source is a fader.
    EXPECT_FALSE(target.fullRange);
    EXPECT_EQ(CTriggerSet(source).holders, 0);
}

TEST(KeyNames, ShortcutsAndLaunchKeysDiffer) {
    EXPECT_EQ(ShortcutKeys().Names().size(), 14);
    EXPECT_EQ(ShortcutKeys().Code("F12"), Qt::Key_F12);
    // Enter means the main key, Qt::Key_Return, not the keypad's Qt::Key_Enter.
    EXPECT_EQ(ShortcutKeys().Code("Enter"), Qt::Key_Return);
    EXPECT_EQ(ShortcutKeys().Code("A"), std::nullopt);
    EXPECT_EQ(LaunchKeys().Names().size(), 48);
    EXPECT_EQ(LaunchKeys().Code("Z"), 90);
    EXPECT_EQ(LaunchKeys().Code("f5"), std::nullopt);
}

}  // namespace
