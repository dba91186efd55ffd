#include "common/profiles/profile_tables.h"

#include <gtest/gtest.h>

#include <QStringList>

#include "common/profiles/profile.h"
#include "common/profiles/profile_policy.h"

namespace {

/// Channels as "type:beam+beam"; a trailing "'" makes one the fine half of the channel before it.
CProfileChannelList MakeMode(const QString &description) {
    CProfileChannelList mode;
    for (QString word : description.split(' ', Qt::SkipEmptyParts)) {
        CProfileChannel *channel = mode.Append(std::make_unique<CProfileChannel>());
        if (word.endsWith('\'')) {
            word.chop(1);
            channel->lsb = mode.At(mode.Count() - 2)->msb = true;
            channel->pairIndex = mode.Count() - 2;
            mode.At(mode.Count() - 2)->pairIndex = mode.Count() - 1;
        }
        channel->type = word.section(':', 0, 0).toInt();
        for (const QString &beam : word.section(':', 1).split('+', Qt::SkipEmptyParts)) {
            channel->beams.push_back(beam.toInt());
        }
    }
    ResolveLinks(mode);
    return mode;
}

QString Indexes(const ChannelSlot &slot) {
    if (!slot.channel) {
        return "-";
    }
    return QString::number(slot.channel->index) + (slot.fine ? QStringLiteral("'%1").arg(slot.fine->index) : QString());
}

QString Heads(const std::vector<ColorHead> &heads) {
    QStringList texts;
    for (const ColorHead &head : heads) {
        QStringList channels;
        for (const ChannelSlot &slot :
             {head.color[0], head.color[1], head.color[2], head.white, head.hotWhite, head.uv}) {
            channels << Indexes(slot);
        }
        while (channels.size() > 1 && channels.last() == "-") {
            channels.removeLast();
        }
        texts << channels.join(',');
    }
    return texts.join(' ');
}

QString Pairs(const std::vector<PanTiltPair> &pairs) {
    QStringList texts;
    for (const PanTiltPair &pair : pairs) {
        QStringList pans;
        QStringList tilts;
        for (const PanTiltChannel &pan : pair.pans) {
            pans << Indexes(pan);
        }
        for (const PanTiltChannel &tilt : pair.tilts) {
            tilts << Indexes(tilt);
        }
        texts << pans.join(',') + '/' + tilts.join(',');
    }
    return texts.join(' ');
}

/// Heads, shared heads, pairs, shared pairs, others, dimmers.
std::string Describe(const ProfileTables &tables) {
    QStringList others;
    for (const ChannelSlot &slot : tables.others) {
        others << Indexes(slot);
    }
    QStringList dimmers;
    for (const DimmerChannel &dimmer : tables.dimmers) {
        dimmers << QString::number(dimmer.channel->index);
    }
    return QStringList{Heads(tables.heads),       Heads(tables.sharedHeads), Pairs(tables.pairs),
                       Pairs(tables.sharedPairs), others.join(' '),          dimmers.join(' ')}
        .join('|')
        .toStdString();
}

TEST(ProfileTables, ChannelsAreGrouped) {
    struct Case {
        const char *what;
        const char *mode;
        int beams;
        const ProfilePolicy &policy;
        const char *expected;
    };
    const Case cases[] = {
        {"a simple head", "1 2 25 26 27 7", 1, kDeskProfiles, "2,3,4||0/1||5|5"},
        {"16-bit channels", "1 1' 2 2' 25 25' 26 27", 1, kDeskProfiles, "4'5,6,7||0'1/2'3|||"},
        {"a second pan joins the pair", "1 1 2", 1, kDeskProfiles, "||0,1/2|||"},
        {"pans without a tilt are others", "1 1", 1, kDeskProfiles, "||||0 1|"},
        {"four cells and one master", "7 25:0 26:0 27:0 25:1 26:1 27:1", 2, kDeskProfiles, "1,2,3 4,5,6||||0|0"},
        {"only shared heads", "25 26 27", 4, kDeskProfiles, "0,1,2|||||"},
        {"cells and shared heads", "25:0 26:0 27:0 25 26 27", 2, kDeskProfiles, "0,1,2|3,4,5||||"},
        {"a second colour model is dropped", "25 26 27 28 29 30", 1, kDeskProfiles, "0,1,2|||||"},
        {"white of the head", "25 26 27 31", 1, kDeskProfiles, "0,1,2,3|||||"},
        {"more whites than heads", "25 26 27 31 31", 1, kMapperProfiles, "0,1,2|||||"},
        {"white of another beam", "25:0+1 26:0+1 27:0+1 31:0+2", 3, kDeskProfiles, "0,1,2|||||"},
        {"all kinds of white", "25 26 27 31 39 40", 1, kMapperProfiles, "0,1,2,3,4,5|||||"},
        {"kinds that the desk doesn't know", "25 26 27 39", 1, kDeskProfiles, "0,1,2||||3|"},
        {"whites beside cyan on the desk", "28 29 30 31", 1, kDeskProfiles, "0,1,2|||||"},
        {"whites beside cyan in the mapper", "28 29 30 31 31", 1, kMapperProfiles, "0,1,2,3 -,-,-,4|||||"},
        {"whites alone in the mapper", "31 39", 1, kMapperProfiles, "-,-,-,0,1|||||"},
        {"unknown types are others", "-7 4000 0", 1, kDeskProfiles, "||||0 1 2|"},
    };
    for (const Case &c : cases) {
        CProfileChannelList mode = MakeMode(c.mode);
        EXPECT_EQ(Describe(ProfileTables::Build(mode, c.beams, c.policy)), c.expected) << c.what;
        EXPECT_EQ(Describe(ProfileTables::Build(mode, c.beams, c.policy)), c.expected) << c.what << ", a second time";
    }
}

TEST(ProfileTables, FlagsTellWhatAllHeadsHave) {
    CProfileChannelList full = MakeMode("1 1' 2 2' 25 25' 26 26' 27 27' 31 31'");
    const ProfileTables tables = ProfileTables::Build(full, 1, kDeskProfiles);
    EXPECT_TRUE(tables.heads16Bit && tables.pairs16Bit && tables.headsHaveWhite);
    CProfileChannelList partial = MakeMode("1 1' 2 25 25' 26 26' 27 27' 31");
    const ProfileTables others = ProfileTables::Build(partial, 1, kDeskProfiles);
    EXPECT_TRUE(!others.heads16Bit && !others.pairs16Bit && others.headsHaveWhite);
    CProfileChannelList whites = MakeMode("28 28' 29 29' 30 30' 31 31' 31 31'");
    EXPECT_TRUE(ProfileTables::Build(whites, 1, kMapperProfiles).heads16Bit);
}

TEST(ProfileTables, ChannelsAreFoundByType) {
    CProfileChannelList mode = MakeMode("1 1 2 28 29 30 15 15 31");
    const ProfileTables tables = ProfileTables::Build(mode, 1, kDeskProfiles);
    struct Case {
        int type;
        int n;
        int expected;
    };
    for (const Case &c : {Case{1, 1, 1}, Case{1, 2, -1}, Case{2, 0, 2}, Case{25, 0, 3}, Case{30, 0, 5}, Case{30, 1, -1},
                          Case{15, 1, 7}, Case{15, 2, -1}, Case{31, 0, -1}, Case{7, 0, -1}, Case{15, -1, -1}}) {
        EXPECT_EQ(mode.IndexOf(tables.GetChannelOfType(c.type, c.n)), c.expected) << c.type << ' ' << c.n;
    }
    EXPECT_TRUE(HasSeveralOfType(mode, ChannelType::Shutter));
    EXPECT_FALSE(HasSeveralOfType(mode, ChannelType::Tilt));
}

TEST(ProfileTables, MissingPresetsAreAdded) {
    CProfileChannelList mode = MakeMode("1 2 7 7");
    mode.At(0)->AddDimmerPreset(100, 255, false);
    mode.At(3)->AddDimmerPreset(0, 255, false)->type = PresetType::Undefined;
    const ProfileTables tables = ProfileTables::Build(mode, 1, kDeskProfiles);
    const CProfilePreset *pan = tables.pairs.at(0).pans.at(0).preset;
    ASSERT_NE(pan, nullptr);
    EXPECT_EQ(pan->type, PresetType::Pan);
    EXPECT_EQ(pan->dmxEnd, 99);
    EXPECT_EQ(tables.pairs[0].tilts.at(0).preset, nullptr);
    ASSERT_EQ(tables.dimmers.size(), 1U);
    EXPECT_EQ(tables.dimmers[0].preset->dmxEnd, 255);
    EXPECT_EQ(mode.At(3)->typeIndex, 1);
}

TEST(ProfileTables, BeamsOutsideTheProfileAreDropped) {
    CProfileChannelList mode = MakeMode("7:-3+0+1+5+2000000000");
    ProfileTables::Build(mode, 2, kDeskProfiles);
    EXPECT_EQ(mode.At(0)->beams, (std::vector<int>{0, 1}));
}

}  // namespace
