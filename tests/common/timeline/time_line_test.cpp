/*
 * Checks the data behind a time line: how blocks are ordered, where they end and when they play,
 * how a filter is stored, and how edits are undone. Blocks come from MakeBlock, with a stop given
 * directly; only UpdateEnds works a stop out from lengths and neighbours. The undo tests pass the
 * whole state through copies, so they compare pointers as well as values to see that a restored
 * state refers to itself. The last test looks for the smallest common shift that gives moved
 * blocks a place.
 */
#include <gtest/gtest.h>

#include <QPair>
#include <QVector>

#include "common/timeline/audio_filter.h"
#include "common/timeline/free_place.h"
#include "common/timeline/undo.h"

namespace {

// Only `stop` is set, not the length, so a test that calls UpdateEnds has to fill in the length
// itself. A stop of 0 or -1 stands for a block without an end.
std::unique_ptr<CMediaTimeBlock> MakeBlock(int start, int stop, const QString &file = "a.mp3") {
    TimeBlockData data;
    data.start = start;
    data.stop = stop;
    data.media.file = file;
    return std::make_unique<CMediaTimeBlock>(data);
}

std::unique_ptr<CTimeLine> MakeLine(const std::vector<QPair<int, int>> &blocks) {
    auto line = std::make_unique<CTimeLine>("Music", kSoundTrack);
    for (const auto &[start, stop] : blocks) {
        line->blocks.push_back(MakeBlock(start, stop));
    }
    return line;
}

}  // namespace

TEST(TimeMarker, ShowsItsNameOrItsTime) {
    // 123456789 ms are 123456 s and 789 ms, and 123456 is 34 * 3600 + 17 * 60 + 36.
    CTimeMarker marker(123456789);
    EXPECT_EQ(marker.GetLabel(), "34h 17m 36s 789");
    marker.name = "Chorus";
    EXPECT_EQ(marker.GetLabel(), "Chorus");
}

TEST(TimeLine, FindsTheBlockThatEndedLast) {
    const struct {
        std::vector<QPair<int, int>> blocks;
        bool allBefore;
        int found;  // -1 for none
    } cases[] = {
        {{}, true, -1},
        {{{0, 400}, {500, 900}, {600, 700}}, true, 1},
        {{{0, 900}, {500, 900}}, true, 0},
        {{{0, 400}, {500, 1000}}, false, -1},  // still plays
        {{{0, 400}, {950, -1}}, false, -1},    // never ends
        {{{0, 400}, {1000, 2000}}, false, -1},
    };
    for (const auto &[blocks, allBefore, found] : cases) {
        SCOPED_TRACE(int(&allBefore - &cases[0].allBefore));
        const auto line = MakeLine(blocks);
        // Starts with the wrong answer, so the check fails if the call leaves it untouched.
        bool all = !allBefore;
        CTimeBlock *const last = line->LastBlockBefore(1000, all);
        EXPECT_EQ(all, allBefore);
        // What counts is the latest stop and not the latest start: of {500, 900} and {600, 700}
        // the first is found. With equal stops the earlier place in the line wins. One block that
        // hasn't ended before 1000, even one that stops exactly there, means that none is found.
        EXPECT_EQ(last, found < 0 ? nullptr : line->blocks[size_t(found)].get());
    }
}

TEST(TimeLine, SortsBlocksThatStartTogetherInTheirOrder) {
    const auto line = MakeLine({{300, 1}, {100, 2}, {200, 3}, {100, 4}});
    line->SortBlocks();
    QVector<int> order;
    for (const auto &block : line->blocks) {
        // The stops serve as labels here. The two blocks that start at 100 must come out as 2 and
        // 4, the order they had, so the sort has to be stable.
        order += block->stop;
    }
    EXPECT_EQ(order, (QVector<int>{2, 4, 3, 1}));
}

TEST(TimeBlock, PlaysFromStartToStopOrForEver) {
    const auto ending = MakeBlock(1000, 2000), endless = MakeBlock(1000, 0);
    EXPECT_FALSE(ending->IsActiveAt(999));
    EXPECT_TRUE(ending->IsActiveAt(1000));
    EXPECT_FALSE(ending->IsActiveAt(2000));
    EXPECT_TRUE(ending->IsOutside(2000));
    EXPECT_TRUE(endless->IsActiveAt(1000000));
    EXPECT_FALSE(endless->IsActiveAt(1500, 1500));  // the time line ends there
    EXPECT_FALSE(endless->IsOutside(1000000));
}

TEST(TimeLine, ABlockEndsByItselfOrWhereTheNextOneStarts) {
    struct Case {
        int start, length, natural, end;
    };
    const Case cases[] = {
        {5000, -1, 3000, 8000},    // as long as its file
        {0, 10000, 500, 5000},     // cut
        {9000, -1, -1, 12000},     // endless, until the next
        {12000, 4000, -1, 16000},  // two that start together leave each other alone
        {12000, 1000, -1, 13000},  //
        {20000, -1, -1, -1},       // the last
    };
    CTimeLine line("Music", kSoundTrack);
    for (const Case &given : cases) {
        // The stop of 1 is a leftover that UpdateEnds has to replace.
        auto block = MakeBlock(given.start, 1);
        block->length = given.length;
        block->media.length = given.natural;
        line.blocks.push_back(std::move(block));
    }
    line.UpdateEnds();
    for (size_t i = 0; i < std::size(cases); ++i) {
        // The blocks aren't in order of their starts, and UpdateEnds leaves their places alone:
        // the second one starts at 0 and is cut at 5000, by the block before it in the vector.
        EXPECT_EQ(line.blocks[i]->stop, cases[i].end) << i;
    }
    // The block at 9000 may move back to 40 ms after the start of the one at 5000, cutting that
    // one short, and may last until the next start at 12000.
    EXPECT_EQ(line.EarliestStart(*line.blocks[2]), 5040);
    EXPECT_EQ(line.LatestEnd(*line.blocks[2], 60000), 12000);
    // The last block has no end, so the line lasts as long as the caller allows.
    EXPECT_EQ(line.End(60000), 60000);
}

TEST(AudioFilter, ComesBackAsItWasStoredAndOrdersABand) {
    // What is stored is the middle of a band and half its width: 4000 to 16000 becomes a shift of
    // 10000 and a width of 6000. A high pass from 16000 is stored as 20000 with 4000 to either
    // side, and a low pass lies around 0.
    const std::tuple<AudioFilter, int, int, AudioFilter> cases[] = {
        {{AudioFilter::LowPass, 4000, 0}, 4000, 0, {AudioFilter::LowPass, 4000, 0}},
        {{AudioFilter::HighPass, 16000, 0}, 4000, 20000, {AudioFilter::HighPass, 16000, 0}},
        {{AudioFilter::BandPass, 16000, 4000}, 6000, 10000, {AudioFilter::BandPass, 16000, 4000}},
        {{AudioFilter::BandPass, 4000, 16000}, 6000, 10000, {AudioFilter::BandPass, 16000, 4000}},
    };
    for (const auto &[given, width, shift, shown] : cases) {
        TimeMedia media;
        given.StoreIn(media);
        EXPECT_EQ(std::pair(media.filterWidth, media.filterShift), std::pair(width, shift));
        const AudioFilter read = AudioFilter::Of(media);
        EXPECT_EQ(std::tie(read.kind, read.frequency, read.bandStart),
                  std::tie(shown.kind, shown.frequency, shown.bandStart));
    }
}

namespace {

/// What a window holds.
struct Shown : TimeLineState {
    void AddTo(CTimeLineUndo &undo) const { undo.Add(CopyTimeLine(markers, lines, events, settings)); }
    // Copies the state instead of taking it over, since the undo list keeps its own for the next
    // time. A failed ASSERT leaves only this method, not the test.
    void Take(const CTimeLineUndo::Step &step) {
        ASSERT_TRUE(step.state);
        const TimeLineState &state = *step.state;
        static_cast<TimeLineState &>(*this) = CopyTimeLine(state.markers, state.lines, state.events, state.settings);
    }
};

}  // namespace

TEST(TimeLineUndo, RestoredBlocksAndEventsNameWhatIsShownNow) {
    Shown shown;
    shown.markers.push_back(std::make_unique<CTimeMarker>(500));
    shown.lines.push_back(MakeLine({{0, 100}}));
    shown.lines.push_back(MakeLine({{0, 100}, {500, 900}}));
    shown.lines[1]->display = 2;
    CTimeBlock *const linked = shown.lines[1]->blocks[1].get();
    linked->marker = shown.markers[0].get();
    linked->playing = true;
    const auto deleted = MakeBlock(0, 1);
    // The middle event names a block that is on no line. It has to be dropped by the copy, which
    // is why two events are expected below.
    shown.events = {{linked, false}, {deleted.get(), true}, {linked, true}};

    CTimeLineUndo undo;
    shown.AddTo(undo);
    // This frees the blocks and the marker, so the stored copy can't lean on them.
    shown.lines.clear();
    shown.markers.clear();
    shown.events.clear();
    shown.AddTo(undo);

    for (int i = 0; i < 2; ++i) {  // a point can be restored again
        shown.Take(undo.Undo());
        ASSERT_EQ(shown.lines.size(), 2u);
        EXPECT_EQ(shown.lines[1]->display, 2);
        CTimeBlock *const block = shown.lines[1]->blocks[1].get();
        EXPECT_EQ(block->start, 500);
        EXPECT_FALSE(block->playing);
        // The marker must be the one in the restored state, not the one the block was first linked
        // to.
        EXPECT_EQ(block->marker, shown.markers[0].get());
        EXPECT_EQ(shown.lines[1]->blocks[0]->marker, nullptr);
        ASSERT_EQ(shown.events.size(), 2u);
        EXPECT_EQ(shown.events[0].block, block);
        EXPECT_FALSE(shown.events[0].stop);
        EXPECT_EQ(shown.events[1].block, block);
        EXPECT_TRUE(shown.events[1].stop);
        shown.Take(undo.Redo());
        EXPECT_TRUE(shown.lines.empty() && shown.events.empty());
    }
}

TEST(TimeLineUndo, KeepsTwentyStatesAndForgetsWhatWasUndoneAtANewEdit) {
    Shown shown;
    CTimeLineUndo undo;
    EXPECT_FALSE(undo.CanUndo() || undo.CanRedo());
    for (int i = 0; i <= 25; ++i) {
        shown.markers.push_back(std::make_unique<CTimeMarker>(i));
        shown.AddTo(undo);
    }
    int steps = 0;
    for (; undo.CanUndo(); ++steps) {
        shown.Take(undo.Undo());
    }
    // 26 states are added, with 1 to 26 markers. The last 20 stay, those with 7 to 26, and from
    // the newest there are 19 steps back to the one with 7.
    EXPECT_EQ(steps, 19);
    EXPECT_EQ(shown.markers.size(), 7u);
    EXPECT_FALSE(undo.Undo().state);

    shown.Take(undo.Redo());
    shown.markers.clear();
    shown.AddTo(undo);
    EXPECT_FALSE(undo.CanRedo());
    shown.Take(undo.Undo());
    // The redo led to 8 markers, and the edit after it was stored as a state with none. One step
    // back is therefore 8 again, and the states with 9 and more are gone.
    EXPECT_EQ(shown.markers.size(), 8u);
}

TEST(FreePlace, BlocksGiveWayTogetherAndNoneHidesAnother) {
    struct Case {
        std::vector<int> starts;  // of the moving blocks
        int shift;
    };
    // Starts need 40 ms between them and must lie from 0 to 40 ms before the end. For {1000}, both
    // 1000 and 1040 are taken, so 960 is nearest. For {-1000, 0}, a shift of 1000 or 1040 puts the
    // second block on a taken start, and 1080 gives 80 and 1080. {59000, 61000} goes back until
    // the second is at 59960.
    const Case cases[] = {
        {{5000}, 0},        {{1000}, -40},           {{990}, -30},        {{1080}, 0},
        {{-500, 700}, 500}, {{59000, 61000}, -1040}, {{1000, 3000}, -40}, {{-1000, 0}, 1080},
    };
    CTimeLine line("Scenes", kSceneTrack);
    for (const int start : {1000, 1040, 3040}) {
        line.blocks.push_back(MakeBlock(start, 100));
    }
    for (const Case &given : cases) {
        std::vector<std::unique_ptr<CMediaTimeBlock>> blocks;
        std::vector<MovingBlock> moving;
        for (const int start : given.starts) {
            blocks.push_back(MakeBlock(start, 100));
            moving.push_back({&line, blocks.back().get(), start});
        }
        EXPECT_EQ(ShiftToFreePlace(moving, 60000, kTimeStepMs), given.shift) << given.starts[0];
    }
}
