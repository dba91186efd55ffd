/*
 * Checks records kept beside the pages: time line blocks that point at scenes, channel marks per
 * universe, and trigger documents. The document tests follow one path: load, find the sections,
 * select a section, then select an entry by index, which also yields its place on the desk.
 */
#include <gtest/gtest.h>

#include <QTemporaryDir>

#include "common/triggers/trigger_set.h"
#include "tarvik/model/pages/triggers_file.h"
#include "tarvik/model/timeline/scene_time_block.h"
#include "tests/tarvik/support/show_builder.h"

TEST(TimeLineSet, ForgetsADeletedSceneEverywhere) {
    ShowBuilder desk;
    CScene &gone = desk.AddScene("Gone"), &other = desk.AddScene("Other");
    CTimeBlockData block;
    block.start = 1000;
    block.page = &desk.Page();
    block.scene = &gone;
    CTimeLineTrack track;
    track.blocks = {block, block};
    // Both blocks start as copies; retargeting one shows that only blocks of the deleted scene are
    // cleared.
    track.blocks[1].scene = &other;
    CTimeLineSet set;
    set.timeLines.resize(2);
    for (CTimeLineData &timeLine : set.timeLines) {
        timeLine.tracks = {track};
    }
    EXPECT_EQ(CSceneTimeBlock(set.timeLines[1].tracks[0].blocks[0]).label, desk.Page().name + " - Gone");

    // Clearing empties the page and scene pointers but keeps the block, so its start of 1000
    // survives and its label becomes "EMPTY".
    set.ForgetScene(gone);
    for (const CTimeLineData &timeLine : set.timeLines) {
        const auto &blocks = timeLine.tracks[0].blocks;
        EXPECT_FALSE(blocks[0].page || blocks[0].scene);
        EXPECT_EQ(blocks[1].scene, &other);
        const auto copy = CSceneTimeBlock(blocks[0]).Clone();
        EXPECT_EQ(copy->start, 1000);
        EXPECT_EQ(copy->label, "EMPTY");
    }
}

TEST(ChannelMarks, EndWithTheirUniverse) {
    ChannelMarks marks;
    marks.Set(0, 511);
    marks.Set(1, 511);
    // In one flat array, addresses 512 and 513 of universe 0 would land on 0 and 1 of universe 1,
    // which is checked at the end.
    for (int address : {-1, 512, 513}) {
        marks.Set(0, address);
        EXPECT_FALSE(marks.Test(0, address));
    }
    EXPECT_FALSE(marks.Test(1, 0) || marks.Test(1, 1));
}

TEST(TriggersFile, ComesBackWithItsPlaces) {
    QTemporaryDir folder;
    const QString path = folder.filePath("test.olt");
    CTriggerSet key;
    key.SetShortCut("F2");
    CTriggersFile written;
    written.NewDocument();
    written.CreatePresetsSection();
    written.AddPresetTrigger(1, 39, 3);
    // Goes into the entry added just before, so each place must be added ahead of its key.
    key.Save(written);
    written.CreateChannelsSection();
    written.AddChannelTrigger(2, 511);
    key.Save(written);
    ASSERT_TRUE(written.Save(path, true));

    CTriggersFile read;
    ASSERT_TRUE(read.Load(path));
    read.FindSections();
    CTriggerSet set;
    std::optional<CTriggersFile::PresetPlace> preset;
    ASSERT_TRUE(read.SelectPresetsSection() && read.SelectPresetTrigger(0, preset) && preset);
    // Packs the place into one number: 1 * 10000 + 39 * 100 + 3 = 13903.
    EXPECT_EQ(preset->table * 10000 + preset->channelType * 100 + preset->index, 13903);
    set.Load(read);
    EXPECT_EQ(set.shortCut, "F2");
    std::optional<CTriggersFile::ChannelPlace> channel;
    ASSERT_TRUE(read.SelectChannelsSection() && read.SelectChannelTrigger(0, channel) && channel);
    EXPECT_EQ(channel->universe * 1000 + channel->address, 2511);
    // Steps from the selected trigger back up to its section, where index 1 finds nothing because
    // only one entry was written.
    EXPECT_TRUE(read.SelectElement(".."));
    EXPECT_FALSE(read.SelectChannelTrigger(1, channel));
}

TEST(TriggersFile, EntriesOutsideTheDeskHaveNoPlace) {
    // A missing index counts as 0, so the first case gives table 1, type 1, index 0, or 10100. A
    // missing type or channel gives no place, and neither do channels 0 and 40.
    const struct {
        const char *entry;
        int place;  // table, type and index in one number; -1 for none
    } cases[] = {
        {"PrType='5' PrChan='1'", 10100},
        {"PrChan='1' PrInd='0'", -1},
        {"PrType='0' PrInd='0'", -1},
        {"PrType='0' PrChan='0'", -1},
        {"PrType='0' PrChan='40'", -1},
        {"PrType='0' PrChan='7' PrInd='-1'", -1},
        {"PrType='0' PrChan='7' PrInd='99'", 799},
        {"PrType='0' PrChan='7' PrInd='2000000000'", -1},
    };
    CTriggersFile file;
    ASSERT_TRUE(file.LoadXml("<VNFile/>"));
    file.FindSections();
    EXPECT_FALSE(file.SelectPresetsSection() || file.SelectChannelsSection());
    for (const auto &[entry, expected] : cases) {
        const QByteArray xml =
            QByteArray("<VNFile><PresetsTriggers><PrTrig ") + entry + "/></PresetsTriggers></VNFile>";
        ASSERT_TRUE(file.LoadXml(xml));
        // Has to run again after each load, since the sections belong to the document just read.
        file.FindSections();
        std::optional<CTriggersFile::PresetPlace> place;
        // Selecting succeeds even for an entry outside the desk; only the empty place tells it
        // apart.
        ASSERT_TRUE(file.SelectPresetsSection() && file.SelectPresetTrigger(0, place));
        EXPECT_EQ(place ? place->table * 10000 + place->channelType * 100 + place->index : -1, expected) << entry;
    }
}
