/*
 * Checks how effects are read from and written to XML, which defaults they take, and how they
 * choose names, levels and channels. Read creates an effect from the type number in an element and
 * lets it read the rest, and Write puts an effect into a new document and cuts its element out
 * again. A text that passes through both unchanged shows that its attributes are kept. The other
 * tests set the fields of an effect directly and ask for the result.
 */
#include <gtest/gtest.h>

#include "common/profiles/channel_types.h"
#include "common/profiles/preset_types.h"
#include "tarvik/document/effects_file.h"
#include "tarvik/effects/kinds/curve_effect.h"
#include "tarvik/effects/kinds/gradient_effect.h"
#include "tarvik/effects/kinds/pan_tilt_effect.h"
#include "tarvik/effects/kinds/preset_effect.h"
#include "tarvik/effects/kinds/trichro_effect.h"
#include "tarvik/effects/matrix.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tests/tarvik/support/show_builder.h"

namespace {

/// The effect of an element as it stands in files; null when the text can't be read.
std::unique_ptr<CEffect> Read(const QByteArray &element) {
    CEffectsFile file;
    int type = 0;
    // The order matters: the text is loaded, the effect element is selected, and only then can its
    // type be read. The first step that fails ends the chain.
    if (!file.LoadXml("<VNFile Version=\"2.0\">" + element + "</VNFile>") || !file.SelectElement("VNEffect") ||
        !file.ReadInt("VNEType", type)) {
        return nullptr;
    }
    // CreateEffect returns null for a type it doesn't know, and the result is used at once, so the
    // element must have a known type.
    std::unique_ptr<CEffect> effect = CreateEffect(type);
    file.EnterEffect();
    effect->ReadXml(file);
    // ReadXml goes down into the child elements and has to come back up. Otherwise the search for
    // a following effect would start in the wrong place.
    EXPECT_EQ(file.ElementName(), "VNEffect");
    return effect;
}

template <class Effect>
Effect ReadAs(const QByteArray &element) {
    // The cast isn't checked, so Effect must match the VNEType in the text. The object from Read
    // lives until the end of this statement, which is why a copy is returned and not a reference.
    return static_cast<const Effect &>(*Read(element));
}

/// The element that an effect writes, without line ends.
QByteArray Write(const CEffect &effect) {
    CEffectsFile file;
    file.NewDocument();
    file.AddEffect(effect.Type());
    effect.WriteXml(file);
    QByteArray xml = file.GetXml(0).replace("\n", "");
    // The space at the end of the search text keeps a longer element name from matching. The last
    // "</" belongs to the enclosing element, so the cut ends just before it.
    const int start = xml.indexOf("<VNEffect ");
    return xml.mid(start, xml.lastIndexOf("</") - start);
}

}  // namespace

TEST(EffectRecords, AnEffectWritesTheElementThatItWasReadFrom) {
    // The texts are compared character by character, so each must have exactly the attributes that
    // WriteXml writes, in the same order. VNESId stands only in the first one: without it an
    // effect gets the scene id -1, and it must then write no such attribute.
    const QByteArray elements[] = {
        R"(<VNEffect VNEType="1" VNESId="7" VNELen="8000" VNEPhi="5" VNELoopLen="90" VNEChannel="-2" VNEIntensity="80" )"
        R"(VNESaturation="20" VNEFadeTime="0" VNEGradType="1" VNEDirection="3"><VNEParams VNENumber="2">)"
        R"(<VNEPeg VNEPegClr="1|2|3|4" VNEPegPos="29"/><VNEPeg VNEPegClr="255|0|0|9" VNEPegPos="100"/></VNEParams></VNEffect>)",
        R"(<VNEffect VNEType="2" VNELen="0" VNEPhi="0" VNELoopLen="0" VNEChannel="-1" VNEIntensity="100" VNESaturation="0" )"
        R"(VNEFadeTime="1" VNEFade="120" VNEContinue="1" VNETrichroType="7" VNENumber="5" VNESize="3" VNEFadeSize="2" )"
        R"(VNEStep="4" VNESens="1" VNEHasFade="1" VNEComeBack="1"><VNEParams VNENumber="2">)"
        R"(<VNETrichroClr VNEClr="0|0|255|0"/><VNETrichroClr VNEClr="9|8|7|6"/></VNEParams></VNEffect>)",
        R"(<VNEffect VNEType="3" VNELen="10000" VNEPhi="0" VNELoopLen="0" VNEPrecision="2" VNEIntensity="60" VNEMatrix="1">)"
        R"(<VNEParams VNENumber="1"><VNECurveParam VNEType="4" VNEPhi="25" VNEOffset2="40" VNEDirection="6" VNEAmpli="200" )"
        R"(VNEPHase="-3" VNEOffset="100" VNEFade="80" VNERatio="29" VNEFine="1" VNEActivChan="1" VNEChanType="7" )"
        R"(VNEChanNum="2"/></VNEParams></VNEffect>)",
        R"(<VNEffect VNEType="4" VNELen="4800" VNEPhi="10" VNELoopLen="0" VNEShapeType="5" VNEStart="3" VNENbControls="2" )"
        R"(VNENbPtsPerCtrl="6" VNEFade="400" VNEOffsetX="-5" VNEOffsetY="6" VNEOffsetRef="1" VNESens="1">)"
        R"(<VNEParams VNENumber="2"><VNEPanTiltPos VNEPosX="65535" VNEPosY="0"/><VNEPanTiltPos VNEPosX="1" VNEPosY="2"/>)"
        R"(</VNEParams></VNEffect>)",
        R"(<VNEffect VNEType="5" VNELen="0" VNEPhi="0" VNELoopLen="0" VNEPrValue="33" VNEPercentMin="10" VNEPercentMax="90" )"
        R"(VNEDmxMin="5" VNEDmxMax="250" VNEPercent="0" VNECursor="1"><VNEChannels VNENumber="1">)"
        R"(<VNEChannel VNEType1="7" VNEIndex="-1"/></VNEChannels><VNEPresets VNENumber="2">)"
        R"(<VNEPreset VNEType1="21" VNEType2="1" VNEIndex="0"/><VNEPreset VNEType1="31" VNEType2="-1" VNEIndex="-1"/>)"
        R"(</VNEPresets></VNEffect>)",
        R"(<VNEffect VNEType="10" VNELen="0" VNEPhi="0" VNELoopLen="0" VNEChannel="-1" VNEIntensity="100" VNESaturation="0" )"
        R"(VNEFadeTime="1" VNENbRows="4" VNENbCols="9" VNEFade="120" VNEApplySel="1" VNESpace="6" VNEVertical="1" )"
        R"(VNEMatrixType="11" VNENumber="5" VNESize="3" VNEFadeSize="2" VNEStep="4" VNESens="1" VNEHasFade="0" VNEComeBack="1">)"
        R"(<VNEParams VNENumber="1"><VNETrichroClr VNEClr="9|8|7|6"/></VNEParams></VNEffect>)",
        R"(<VNEffect VNEType="11" VNELen="0" VNEPhi="0" VNELoopLen="0" VNEChannel="-1" VNEIntensity="100" VNESaturation="0" )"
        R"(VNEFadeTime="1" VNENbRows="0" VNENbCols="0" VNEFade="40" VNEApplySel="0" VNEFile="gone/fire.gif"/>)",
        R"(<VNEffect VNEType="12" VNELen="0" VNEPhi="0" VNELoopLen="0" VNEChannel="-1" VNEIntensity="100" VNESaturation="0" )"
        R"(VNEFadeTime="1" VNENbRows="0" VNENbCols="0" VNEFade="40" VNEApplySel="0" VNEMediaType="1" VNEFile="fire.png" )"
        R"(VNEArea="1" VNERcArea="10|20|100|50" VNERcDisplay="0|0|320|200"/>)",
        R"(<VNEffect VNEType="13" VNELen="0" VNEPhi="0" VNELoopLen="0" VNEChannel="-1" VNEIntensity="100" VNESaturation="0" )"
        R"(VNEFadeTime="0" VNENbRows="0" VNENbCols="0" VNEFade="40" VNEApplySel="0" VNEText="One two" VNEFontFamily="Serif" )"
        R"(VNEFontPointSize="5" VNEFontWeight="75" VNEFontItalic="1" VNEHOffset="-2" VNEVOffset="3" VNEDirection="4" )"
        R"(VNETextClr="1|2|3|4" VNEBackClr="5|6|7|8"/>)",
        R"(<VNEffect VNEType="14" VNELen="0" VNEPhi="0" VNELoopLen="0" VNEChannel="-1" VNEIntensity="100" VNESaturation="0" )"
        R"(VNEFadeTime="1" VNENbRows="0" VNENbCols="0" VNEFade="40" VNEApplySel="0" VNEFile="fire.avi" VNEVideoLen="9000" )"
        R"(VNELoop="0" VNEArea="1" VNERcArea="1|2|3|4" VNERcDisplay="0|0|320|200"/>)",
    };
    for (const QByteArray &element : elements) {
        const std::unique_ptr<CEffect> effect = Read(element);
        ASSERT_TRUE(effect) << element.constData();
        EXPECT_EQ(Write(*effect), element);
        const std::unique_ptr<CEffect> copy = CloneEffect(effect.get());
        // typeid looks at the real class behind the pointer, so a clone that kept only the base
        // part would fail here. The text below then shows that the written fields were copied too.
        EXPECT_EQ(typeid(*copy), typeid(*effect));
        EXPECT_EQ(Write(*copy), element);
    }
    // Type 6 has no effect class, so the result is null; cloning null gives null as well.
    EXPECT_FALSE(CreateEffect(6));
    EXPECT_FALSE(CloneEffect(nullptr));
}

TEST(EffectRecords, MissingAttributesTakeTheirDefaultsOrTheEntryBefore) {
    const auto rgb = ReadAs<CTrichroEffect>(R"(<VNEffect VNEType="2" VNESize="5"><VNEParams><VNETrichroClr/>)"
                                            R"(<VNETrichroClr VNEClr="1|2|3|4"/><VNETrichroClr/>)"
                                            R"(<VNETrichroClr VNEClr="red"/></VNEParams></VNEffect>)");
    EXPECT_EQ(rgb.sceneId, -1);
    EXPECT_EQ(rgb.fadeSize, 2);
    // The first colour has no value and nothing before it, so it is black. The third has none
    // either and repeats 1, 2, 3, 4. The last has a value that can't be read, and that gives
    // black, not a repeat.
    EXPECT_EQ(rgb.colors, (QVector<Rgbw>{{}, {1, 2, 3, 4}, {1, 2, 3, 4}, {}}));

    const auto curve = ReadAs<CCurveEffect>(R"(<VNEffect VNEType="3"><VNEParams><VNECurveParam/>)"
                                            R"(<VNECurveParam VNERatio="250" VNEChanType="7" VNEChanNum="300"/>)"
                                            R"(<VNECurveParam VNEAmpli="3"/></VNEParams></VNEffect>)");
    ASSERT_EQ(curve.channels.size(), 3u);
    EXPECT_EQ(curve.channels[0].ratio, 0);
    // The second entry names no amplitude and takes the 255 that the first one got by default.
    EXPECT_EQ(curve.channels[1].amplitude, 255);
    // The file holds the ratio in hundredths, so 250 is read as 2.5. The third entry has no ratio
    // and takes it over from the second.
    EXPECT_EQ(curve.channels[2].ratio, 2.5f);
    EXPECT_EQ(curve.channels[2].channelType, 7);
    // The channel number is kept in eight bits: 300 - 256 = 44. The third entry inherits the value
    // after this step.
    EXPECT_EQ(curve.channels[2].channelNumber, 44);

    const auto shape =
        ReadAs<CPanTiltEffect>(R"(<VNEffect VNEType="4" VNENbControls="900"><VNEParams>)"
                               R"(<VNEPanTiltPos VNEPosX="5"/><VNEPanTiltPos VNEPosY="99999"/></VNEParams>)"
                               R"(</VNEffect>)");
    EXPECT_EQ(shape.Name(), "Random");
    // The second point has no X and takes the 5 of the first. Its Y of 99999 is limited to 65535,
    // the largest 16-bit value.
    EXPECT_EQ(shape.shape.controls, (QVector<QPoint>{{5, 0}, {5, 65535}}));
    // The count follows the points that were really read, not the 900 in the attribute.
    EXPECT_EQ(shape.shape.controlCount, 2);

    const auto preset = ReadAs<CPresetEffect>(
        R"(<VNEffect VNEType="5" VNECursor="0" VNEPrValue="80"><VNEChannels><VNEChannel/><VNEChannel VNEType1="7"/>)"
        R"(</VNEChannels><VNEPresets><VNEPreset VNEType1="21"/></VNEPresets></VNEffect>)");
    // With VNECursor at 0 the stored 80 is ignored and the value stays at its default of 50.
    EXPECT_EQ(preset.value, 50);
    // A channel without a type is dropped, while one without an index is kept with -1.
    ASSERT_EQ(preset.channels.size(), 1u);
    EXPECT_EQ(preset.channels[0].index, -1);
    // This preset has neither VNEType2 nor VNEIndex and is dropped. Written out as -1 both are
    // accepted, as the elements above show.
    EXPECT_TRUE(preset.presets.empty());

    for (int type : {1, 2, 3, 4, 5}) {
        // An element with neither attributes nor children must still give an effect, so the
        // readers can't count on a parameter list.
        EXPECT_TRUE(Read("<VNEffect VNEType=\"" + QByteArray::number(type) + "\"/>"));
    }
}

TEST(EffectRecords, NamesAndDefaultsOfNewEffects) {
    const CTrichroEffect rgb(120);
    EXPECT_EQ(rgb.colors.size(), 8);
    EXPECT_EQ(rgb.Name(), "Rainbow");
    CTrichroEffect other;
    other.pattern = 7;
    EXPECT_EQ(other.Name(), "Sequencer");

    const Rgbw black, white{255, 255, 255, 0};
    const CGradientEffect gradient(10000);
    ASSERT_EQ(gradient.pegs.size(), 2u);
    EXPECT_TRUE(gradient.pegs[0].color == black && gradient.pegs[1].color == white);

    CPresetEffect preset;
    EXPECT_EQ(preset.Name(), "Preset");
    preset.presets.push_back({PresetType::Strobe, 0, -1});
    EXPECT_EQ(preset.Name(), "Strobe");
    // A channel takes precedence in the name, even though the preset was added first and is still
    // there.
    preset.channels.push_back({ChannelType::Dimmer, -1});
    EXPECT_EQ(preset.Name(), "Dimmer");

    for (const int size : {0, 8, 25}) {
        QVector<Rgbw> colors(size);
        FillDefaultEffectColors(colors);
        EXPECT_EQ(colors.size(), std::max(size, 20));
        // The list grows to at least 20 colours and doesn't shrink. Only the added places are
        // filled: with 0 or 8 colours index 8 is new and gets its default, while with 25 it was
        // there before and stays black.
        const Rgbw ninth = size <= 8 ? Rgbw{76, 254, 121, 0} : Rgbw();
        EXPECT_EQ(colors[8], ninth);
    }
}

TEST(PresetEffect, TheSliderMovesBetweenTheLimits) {
    CProfilePreset range;
    // In percent the value is a place between the limits, applied to the full channel or to the
    // range of the preset. With limits 20 and 80 a value of 50 is halfway: 255 / 2 gives 127, and
    // the range 100 to 200 gives 150. The limits may also be swapped: from 100 down to 0, a value
    // of 100 lands on 0.
    struct Case {
        bool inPercent;
        int minimum, maximum, value, start, end;
        // Without percent the preset gets the channel level, held inside its range. A value of 10
        // gives 25, which is raised to the start at 30; a value of 90 gives 229, which is cut to
        // the end at 60.
        int channelLevel, presetLevel;
    } const cases[] = {
        {true, 20, 80, 50, 100, 200, 127, 150},  {false, 0, 255, 10, 30, 60, 25, 30},
        {false, 0, 255, 50, 130, 200, 127, 130}, {false, 0, 255, 90, 30, 60, 229, 60},
        {true, 100, 0, 100, 100, 200, 0, 100},
    };
    for (const Case &row : cases) {
        CPresetEffect effect;
        effect.inPercent = row.inPercent;
        // Both pairs of limits get the same numbers, so each row works whichever pair inPercent
        // selects.
        effect.percentMin = effect.dmxMin = row.minimum;
        effect.percentMax = effect.dmxMax = row.maximum;
        effect.value = row.value;
        range.dmxStart = quint8(row.start);
        range.dmxEnd = quint8(row.end);
        EXPECT_EQ(effect.GetChannelLevel(), row.channelLevel) << row.value;
        EXPECT_EQ(effect.GetPresetLevel(range), row.presetLevel) << row.value;
    }
}

TEST(PresetEffect, AChannelIsNotDrivenTwice) {
    CProfileChannel shutter;
    shutter.type = ChannelType::Shutter;
    shutter.typeIndex = 1;
    CPresetEffect effect;
    // An index of -1 fits a channel with any typeIndex. Index 0 doesn't fit this shutter, whose
    // typeIndex is 1, and the third entry has another type.
    effect.channels = {{ChannelType::Shutter, -1}, {ChannelType::Shutter, 0}, {ChannelType::Dimmer, -1}};
    effect.presets = {{PresetType::Strobe, 0, -1}};
    EXPECT_TRUE(effect.AppliesToChannel(shutter, 0));
    EXPECT_FALSE(effect.AppliesToChannel(shutter, 1));
    EXPECT_FALSE(effect.AppliesToChannel(shutter, 2));
    // Once the channel has a preset that the effect drives as well, the entry for the whole
    // channel steps back and only the preset applies. Otherwise both would write a level to the
    // same channel.
    CProfilePreset &strobe = *shutter.presets.Append(std::make_unique<CProfilePreset>());
    strobe.type = PresetType::Strobe;
    EXPECT_FALSE(effect.AppliesToChannel(shutter, 0));
    EXPECT_TRUE(effect.AppliesToPreset(strobe, shutter, 0));
    // The entry in the effect has 0 as its second number, so a strobe of effect type 1 is no
    // longer meant.
    strobe.effectType = 1;
    EXPECT_FALSE(effect.AppliesToPreset(strobe, shutter, 0));
}

// Compatibility isn't a matter of equal type names: a gobo shake suits the gobo wheel, and a gobo
// is accepted even on a dimmer channel, while a prism rotation is refused on the rotation channel
// of a gobo.
TEST(PresetEffect, PresetsSuitOnlyTheirChannels) {
    struct Case {
        int preset, channel;
        bool suits;
    } const cases[] = {
        {PresetType::PrismRotation, ChannelType::PrismRotation, true},
        {PresetType::PrismRotation, ChannelType::GoboRotation, false},
        {PresetType::GoboShake, ChannelType::GoboWheel, true},
        {PresetType::Gobo, ChannelType::Dimmer, true},
    };
    for (const Case &row : cases) {
        CProfileChannel channel;
        channel.type = row.channel;
        CProfilePreset preset;
        preset.type = row.preset;
        EXPECT_EQ(CPresetEffect::IsPresetCompatible(channel, preset), row.suits) << row.preset;
    }
}

TEST(EffectRecords, ARemovedFixtureLeavesAllItsCells) {
    ShowBuilder desk;
    CFixture &first = desk.AddFixture(GenericProfile::Rgb, 0, 0), &second = desk.AddFixture(GenericProfile::Rgb, 0, 3);
    CTrichroEffect effect;
    effect.fixtures = {{&first, true}, {&second, true}};
    // The two cells of the first fixture aren't next to each other, so the removal has to look
    // through the whole list and not stop at the first match.
    effect.cells = {{&first, 0, true}, {&second, 0, true}, {&first, 1, true}};
    EXPECT_TRUE(effect.RemoveFixtures({&first}));
    // The return value tells whether anything was removed, so a second call for the same fixture
    // gives false.
    EXPECT_FALSE(effect.RemoveFixtures({&first}));
    ASSERT_EQ(effect.cells.size(), 1u);
    EXPECT_EQ(effect.cells[0].fixture, &second);
}

TEST(CurveEffect, BuildsItsChannelsFromAProfile) {
    ShowBuilder desk;
    CCurveEffect effect(10000);
    effect.BuildFromProfile(
        &desk.AddProfile({ChannelType::Red, ChannelType::Green, ChannelType::Blue, ChannelType::Dimmer}));
    // Type and number are gathered as pairs, so that the checks can search for a channel without
    // fixing its place. Only red has to come first.
    QVector<QPair<int, int>> channels;
    for (const CurveEntry &entry : effect.channels) {
        channels.append({entry.channelType, entry.channelNumber});
    }
    EXPECT_EQ(channels.first(), qMakePair(int(ChannelType::Red), 0));
    EXPECT_TRUE(channels.contains({ChannelType::Dimmer, 0}));
    EXPECT_TRUE(channels.contains({ChannelType::Blue, 0}));
    const size_t count = effect.channels.size();
    effect.RemoveChannel(-1);
    // The count is one past the last valid index. This and -1 must be ignored, leaving the list as
    // it was.
    effect.RemoveChannel(int(count));
    EXPECT_EQ(effect.channels.size(), count);
    // Building from a profile only lists the channels; none of them is switched on yet.
    EXPECT_FALSE(effect.HasActiveChannel());
}
