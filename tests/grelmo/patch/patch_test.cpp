/*
 * Checks how fixtures get their DMX addresses, in grids made by rule, in patches edited by hand
 * and in strips drawn on a plane, and what becomes of playing scenes when a matrix is replaced.
 * Patches are turned into a layout, and the tests compare its pixels by channel or ask whether any
 * two colours share one. Reopened sends a layout through a project file, so that saving and
 * loading are covered too. Undo tests compare whole states: changes up to an undo point belong
 * together, while a new start or profile makes a state without one.
 */
#include <gtest/gtest.h>

#include <QTemporaryDir>
#include <random>

#include "common/profiles/channel_types.h"
#include "grelmo/effects/steps/effect_runtime.h"
#include "grelmo/effects/steps/step_effect.h"
#include "grelmo/patch/patch_result.h"
#include "grelmo/patch/strips/strip_addressing.h"
#include "grelmo/patch/strips/strip_drawing.h"
#include "grelmo/patch/strips/strip_shapes.h"
#include "grelmo/patch/test_output.h"
#include "tests/grelmo/support/test_project.h"

namespace {

using Numbers = std::vector<int>;
using Points = std::vector<QPoint>;

/// Every colour of every pixel has a channel of its own, in its fixture's universe.
testing::AssertionResult IsSound(const CMatrixLayout &layout) {
    std::vector<bool> taken(kAllChannels);
    for (const auto &matrix : layout.matrices) {
        for (const PatchEntry &entry : matrix->patch) {
            for (const int channel : {entry.redChannel, entry.greenChannel, entry.blueChannel}) {
                const auto absolute = size_t(entry.universe * kUniverseChannels + channel);
                // The range is checked first, since a channel outside it must not be used as an
                // index.
                if (!IsChannel(entry.universe, channel) || taken[absolute]) {
                    return testing::AssertionFailure() << "universe " << entry.universe << ", channel " << channel;
                }
                taken[absolute] = true;
            }
        }
    }
    return testing::AssertionSuccess();
}

/// Matrix, red channel and pixel of each entry, in the order of the channels.
std::vector<std::tuple<int, int, int, int>> Pixels(const CMatrixLayout &layout) {
    std::vector<std::tuple<int, int, int, int>> pixels;
    for (int i = 0; i < layout.matrices.Count(); ++i) {
        for (const PatchEntry &entry : layout.matrices.At(i)->patch) {
            pixels.emplace_back(entry.universe * kUniverseChannels + entry.redChannel, i, int(entry.x), int(entry.y));
        }
    }
    // Sorted by channel, so that layouts which list their entries in another order still compare
    // as equal.
    std::sort(pixels.begin(), pixels.end());
    return pixels;
}

/// Row by row; -1 for a hole.
Numbers Channels(const CCustomPatch &patch) {
    Numbers channels;
    for (int y = 0; y < patch.Size().rows; ++y) {
        for (int x = 0; x < patch.Size().columns; ++x) {
            const int column = patch.At({x, y});
            channels.push_back(column == CCustomPatch::kNone ? -1 : patch.ChannelOf(column, patch.Stage()));
        }
    }
    return channels;
}

Numbers Channels(const CStripPatch &patch) {
    Numbers channels;
    for (const CStrip &strip : patch.strips) {
        channels.push_back(strip.channel);
    }
    return channels;
}

/// With so many channels.
PixelProfile Pixel(int channels) {
    return MakeProfile(std::vector<TestChannel>(size_t(channels), {ChannelType::Dimmer}));
}

CStripPatch StripsOf(const Numbers &lengths, int start = 0, int channels = 3) {
    CStripPatch patch({80, 56}, start, Pixel(channels));
    for (const int length : lengths) {
        patch.AddDefaultStrip(length);
    }
    // Makes the strips above the state that undo goes back to.
    patch.AddUndoPoint();
    return patch;
}

struct Patching : testing::Test, CTestProject {
    Patching() { QDir::setCurrent(folder.path()); }
    ~Patching() override { QDir::setCurrent(before); }

    /// As the project's only matrices, through a file.
    const CMatrixLayout &Reopened(CMatrixLayout result) {
        // Nothing of the last project may stay, as the matrix must be number 0. The returned
        // layout is the project's own, so the next call replaces it and callers copy what they
        // still need.
        project.Clear();
        project.SetModes(false, 0, kZForward);
        InstallMatrices(project, std::move(result), kNewMatrix);
        EXPECT_TRUE(project.files.SaveNow("Rig.ol4").ok);
        EXPECT_TRUE(project.files.Open("Rig.ol4").ok);
        return project.Layout();
    }

    const QString before = QDir::currentPath();
    QTemporaryDir folder;
    const PixelProfile rgb = CreateRgbProfile();
    const PixelProfile twoBeams = MakeProfile({{ChannelType::Red, {0}},
                                               {ChannelType::Green, {0}},
                                               {ChannelType::Blue, {0}},
                                               {ChannelType::Red, {1}},
                                               {ChannelType::Green, {1}},
                                               {ChannelType::Blue, {1}}},
                                              {{0, 0}, {1, 0}});
};

}  // namespace

TEST_F(Patching, EveryWayIsSoundInTwoAndThreeDimensionsAndTheSameByRuleAndByHand) {
    for (int way = 0; way < kWiringWays; ++way) {
        for (const int start : {2, 510}) {
            SCOPED_TRACE(testing::Message() << "way " << way << " from " << start);
            // The rule names the first and last channel of a universe, the patch the first channel
            // and a number of fixtures. 167 fixtures of 3 channels from channel 10 end on 10 + 501
            // - 1 = 510, so both mean the same.
            const CMatrixLayout flat = MakeGridLayout({19, 20, 1, start, 10, 510, 3, way}, rgb, false);
            CCustomPatch byHand({19, 20}, start, rgb);
            byHand.SetUniverseRange(10, 167);
            ASSERT_EQ(byHand.ApplyWay(way), CCustomPatch::Applied::Yes);
            EXPECT_TRUE(IsSound(flat));
            EXPECT_EQ(Pixels(flat).size(), 380u);
            EXPECT_EQ(Pixels(MakeCustomLayout(byHand, false)), Pixels(flat));

            for (const int zWay : {kZForward, kZBackward, kZSnakeForward, kZSnakeBackward}) {
                // 5 * 6 * 7 = 210 fixtures with two beams each make the 420 pixels expected below.
                CCustomPatch volume({5, 6, 7}, start, twoBeams);
                volume.SetZWay(zWay);
                ASSERT_EQ(volume.ApplyWay(way), CCustomPatch::Applied::Yes);
                for (const CMatrixLayout &made :
                     {MakeGridLayout({5, 6, 7, start, 0, 509, 6, way, zWay, start == 2}, twoBeams, true),
                      MakeCustomLayout(volume, true)}) {
                    EXPECT_TRUE(IsSound(made));
                    EXPECT_EQ(Pixels(made).size(), 420u);
                }
            }
        }
    }
    // 255 * 170 pixels fill all universes to the last fixture. Started at channel 3, the first
    // universe holds only 169, so one fixture is left over. 2000 cubed is 8 billion, more than a
    // 32-bit int can hold, and must still be refused.
    const Wiring full{255, 170}, tooLarge{2000, 2000, 2000}, tooLate{255, 170, 1, 3};
    EXPECT_TRUE(IsComplete(full, WireFixtures(full)));
    EXPECT_FALSE(IsComplete(tooLarge, WireFixtures(tooLarge)));
    EXPECT_FALSE(IsComplete(tooLate, WireFixtures(tooLate)));
}

TEST(CustomPatch, EditsKeepWhatTheyDoNotTouch) {
    CCustomPatch patch({3, 2}, 0, Pixel(1));
    patch.Remove({1, 0}, false);
    patch.Resize({4, 2});
    // The removed cell stays empty and keeps nothing, so its channel 1 is free. The new cells take
    // free channels from the lowest on: 1 in the first row, then 6 in the second.
    EXPECT_EQ(Channels(patch), Numbers({0, -1, 2, 1, 3, 4, 5, 6}));

    patch.Select({2, 0, 2, 1}, false);
    // Two to the left the cell at 0 is taken, and one to the right lies off the edge. One to the
    // left fits, as the selected cells don't stand in their own way, and the channels 2 and 1 go
    // with them.
    EXPECT_FALSE(patch.MoveSelected({-2, 0}));
    EXPECT_FALSE(patch.MoveSelected({1, 0}));
    EXPECT_TRUE(patch.MoveSelected({-1, 0}));
    EXPECT_EQ(Channels(patch), Numbers({0, 2, 1, -1, 3, 4, 5, 6}));

    // The two selected cells want 0 and 1 of universe 0. The cell that had 0 takes the 2 they give
    // up.
    patch.ApplyWay(0, 0);
    EXPECT_EQ(Channels(patch), Numbers({2, 0, 1, -1, 3, 4, 5, 6})) << "who had the address gets the old one";
    // Universe 4 begins at 2048, and from the right the outer cell comes first.
    patch.ApplyWay(kFromRight, 4);
    EXPECT_EQ(Channels(patch), Numbers({2, 2049, 2048, -1, 3, 4, 5, 6}));
    patch.SetStart(510);
    EXPECT_EQ(Channels(patch), Numbers({510, 511, 512, -1, 513, 514, 515, 516})) << "row by row";

    CCustomPatch rows({2, 4}, 0, Pixel(1));
    rows.Select({0, 1, 2, 1}, false);
    rows.Select({0, 3, 2, 1}, false);
    // Without a universe the wiring starts at the lowest channel of the selection, 2. The bottom
    // row takes 2 and 3. The row above it is not selected but would run backwards, so the next
    // selected one runs forwards again with 4 and 5. The row between had 4 and 5 and gets the free
    // 6 and 7.
    rows.ApplyWay(kSnake | kFromBottom);
    EXPECT_EQ(Channels(rows), Numbers({0, 1, 4, 5, 6, 7, 2, 3})) << "the row between counts as a turn";
}

TEST(CustomPatch, PanelsThatWereWiredStayWhereTheyAre) {
    using Applied = CCustomPatch::Applied;
    constexpr int kFixtures = 200;  // each panel takes a universe and a part of the next one
    CCustomPatch patch({20, 30}, 0, Pixel(3));
    const auto wire = [&patch](int panel, int universe, bool mayMove = false) {
        patch.ClearSelection();
        patch.Select({0, 10 * panel, 20, 10}, false);
        return patch.ApplyWay(kByColumns | kSnake, universe, mayMove);
    };
    // A universe holds 170 fixtures, so a panel of 200 at universe 0 also takes the first 30
    // places of universe 1, and the next free one is 2.
    EXPECT_EQ(patch.FreeUniverse(0), 0);
    EXPECT_EQ(wire(0, 0), Applied::Yes);
    EXPECT_EQ(patch.FreeUniverse(1), 2);
    patch.AddUndoPoint();
    const Numbers first = Channels(patch);
    // Universe 1 is partly taken by the first panel. Without leave to move wired fixtures nothing
    // at all may change.
    EXPECT_EQ(wire(1, 1), Applied::WouldMoveWired);
    EXPECT_EQ(Channels(patch), first);
    EXPECT_EQ(wire(1, 2), Applied::Yes);
    EXPECT_TRUE(std::equal(first.begin(), first.begin() + kFixtures, Channels(patch).begin()));
    EXPECT_EQ(patch.FreeUniverse(3), 4);
    EXPECT_EQ(wire(2, 1, true), Applied::Yes);
    patch.AddUndoPoint();

    // None is lost on the way to another start, and with the first one all is as it was.
    const Numbers channels = Channels(patch);
    // The last 32 channels have room for 10 fixtures of 3. The others are only hidden, not
    // removed, and come back when the start allows it.
    patch.SetStart(kAllChannels - 32);
    EXPECT_EQ(patch.Columns().size(), 10u);
    patch.SetStart(700);
    EXPECT_EQ(patch.Columns().size(), 3u * kFixtures);
    patch.SetStart(0);
    EXPECT_EQ(Channels(patch), channels);
    patch.SetUniverseRange(3, 100);
    patch.AddUndoPoint();
    // The first undo takes back the range. The second leads straight to the state with one panel,
    // so trying out starts and coming back has left no state of its own.
    patch.Undo();
    EXPECT_EQ(Channels(patch), channels);
    patch.Undo();
    EXPECT_EQ(Channels(patch), first);
}

TEST(CustomPatch, UndoTakesBackOneCommandAndRedoGivesItBack) {
    using Edit = std::function<void(CCustomPatch &)>;
    const std::pair<const char *, Edit> edits[] = {
        {"new", [](CCustomPatch &patch) { patch.FillOrClear(); }},
        {"start",
         [](CCustomPatch &patch) {
             for (const int start : {600, 1200, 2000}) {  // clicks on the way
                 patch.SetStart(start);
                 patch.AddUndoPoint();
             }
         }},
        {"range", [](CCustomPatch &patch) { patch.SetUniverseRange(6, 20); }},
        {"size",
         [](CCustomPatch &patch) {
             patch.Resize({12, 9, 3});
         }},
        {"stages",
         [](CCustomPatch &patch) {
             patch.Resize({10, 10, 2});
         }},
        {"place",
         [](CCustomPatch &patch) {
             patch.Place({0, 0, 2, 1}, true);
         }},
        {"remove",
         [](CCustomPatch &patch) {
             patch.Remove({4, 4}, false);
         }},
        {"remove several", [](CCustomPatch &patch) { patch.RemoveSelected(true); }},
        {"move",
         [](CCustomPatch &patch) {
             patch.MoveSelected({0, -1});
         }},
        {"wire", [](CCustomPatch &patch) { patch.ApplyWay(kSnake | kFromRight, 7); }},
        {"wire all", [](CCustomPatch &patch) { patch.ClearSelection(), patch.ApplyWay(kByColumns, {}, true); }},
        {"way along Z", [](CCustomPatch &patch) { patch.SetZWay(kZSnakeBackward); }}};
    const auto document = [](const CCustomPatch &patch) {
        std::vector<int> all{patch.Size().columns, patch.Size().rows,  patch.Size().stages, patch.Range().start,
                             patch.Range().first,  patch.Range().last, patch.ZWay(),        patch.FixtureChannels()};
        // The stages of a column are a bit set, too long for an int, so a checksum stands for
        // them.
        for (const CCustomPatch::Column &column : patch.Columns()) {
            const QByteArray stages = QByteArray::fromStdString(column.stages.to_string());
            all.insert(all.end(), {column.cell.x(), column.cell.y(), column.channel, column.isWired,
                                   int(qChecksum(stages, uint(stages.size())))});
        }
        return all;
    };
    for (const auto &[name, edit] : edits) {
        SCOPED_TRACE(name);
        CCustomPatch patch({10, 10, 3}, 100, Pixel(3));
        // Gives each edit something to spoil: two holes, and a lower half wired by hand in
        // universe 3 that a careless renumbering would lose.
        patch.Remove({0, 0}, true);
        patch.Remove({3, 6}, true);
        patch.Select({0, 5, 10, 5}, false);
        ASSERT_EQ(patch.ApplyWay(kSnake, 3), CCustomPatch::Applied::Yes);
        patch.AddUndoPoint();
        std::vector<Numbers> states{document(patch)};
        patch.ClearSelection();
        patch.Select({3, 7, 1, 1}, false);
        edit(patch);
        patch.AddUndoPoint();
        states.push_back(document(patch));
        // The state before and the one after the edit are followed by the profiles with 4, 1 and 3
        // channels; the second 1 changes nothing. That makes five states. Going back to 3 channels
        // must also bring back the addresses the edit had left, as if the others had never been
        // chosen.
        for (const int channels : {4, 1, 1, 3}) {
            patch.SetProfile(Pixel(channels));
            if (document(patch) != states.back()) {
                states.push_back(document(patch));
            }
        }
        EXPECT_EQ(states.size(), 5u);
        EXPECT_EQ(states.back(), states[1]) << "other profiles were only tried";
        for (size_t i = states.size() - 1; i-- > 0;) {
            patch.Undo();
            EXPECT_EQ(document(patch), states[i]) << i;
        }
        for (size_t i = 1; i < states.size(); ++i) {
            patch.Redo();
            EXPECT_EQ(document(patch), states[i]) << i;
        }
    }
}

TEST(CustomPatch, AnotherProfileOrStartNumbersAllRowByRowWithoutGaps) {
    using Applied = CCustomPatch::Applied;
    CCustomPatch patch({4, 2}, 0, Pixel(3));
    patch.Remove({1, 0}, false);
    patch.Select({0, 1, 4, 1}, false);
    ASSERT_EQ(patch.ApplyWay(kFromRight, 2), Applied::Yes);
    patch.AddUndoPoint();
    const Numbers wired = Channels(patch);
    patch.SetProfile(Pixel(4));
    // Numbered anew from the start, four channels apart. The hole takes no channels, and the
    // second row loses its wiring in universe 2.
    EXPECT_EQ(Channels(patch), Numbers({0, -1, 4, 8, 12, 16, 20, 24}));
    patch.SetStart(500);
    EXPECT_EQ(Channels(patch), Numbers({500, -1, 504, 508, 512, 516, 520, 524}));
    // Tried on a copy, as the undo steps below count the deeds of the patch itself.
    EXPECT_EQ(CCustomPatch(patch).ApplyWay(0), Applied::Yes) << "nothing is wired by hand any more";
    patch.Undo();
    patch.Undo();
    EXPECT_EQ(Channels(patch), wired);
}

TEST(CustomPatch, CellsWithoutAnAddressStayEmpty) {
    CCustomPatch patch({2, 2}, kAllChannels - 11, Pixel(3));
    // 11 channels hold three fixtures of 3 channels, so the fourth cell gets none and can't be
    // filled by hand either.
    EXPECT_EQ(patch.OnStage(0).size(), 3u);
    EXPECT_FALSE(patch.Place({1, 1, 1, 1}, false));
    patch.FillOrClear();
    EXPECT_TRUE(patch.IsEmpty());

    CCustomPatch large({100, 100}, 155 * kUniverseChannels, Pixel(3));
    large.SetUniverseRange(0, 90);
    // From universe 155 on there are 100 universes with 90 fixtures each, or 9000. 95 * 95 = 9025
    // would be too many, while 94 * 95 = 8930 fits, so the grid shrinks to this size and stays
    // nearly square.
    EXPECT_EQ(large.Grid().size(), QSize(94, 95));
}

TEST(CustomPatch, AColumnPacksItsStagesAndKeepsThemThroughEveryRelayout) {
    CCustomPatch patch({3, 1, 3}, 0, Pixel(3));
    patch.SetStage(1);
    patch.Remove({0, 0}, false);
    // Each column has a block of 9 channels, at 0, 9 and 18. The first lacks its middle stage, and
    // the others close up inside its block, so its last stage is on 3 and not on 6. Backwards the
    // last stage comes first in each block: 0, 9 and 18. The snakes turn round from column to
    // column, so forwards they give 3, 9 and 24.
    const std::pair<int, Numbers> lastStage[] = {{kZForward, {3, 15, 24}},
                                                 {kZBackward, {0, 9, 18}},
                                                 {kZSnakeForward, {3, 9, 24}},
                                                 {kZSnakeBackward, {0, 15, 18}}};
    patch.SetStage(2);
    for (const auto &[way, channels] : lastStage) {
        patch.SetZWay(way);
        EXPECT_EQ(Channels(patch), channels) << way;
    }
    patch.Remove({1, 0}, true);
    EXPECT_EQ(Channels(patch), Numbers({0, -1, 18})) << "the last column doesn't turn round";

    patch.SetZWay(kZForward);
    patch.SetStart(100);
    patch.SetProfile(Pixel(1));
    patch.Resize({3, 1, 4});
    patch.SetStage(1);
    // The first column still lacks stage 1, so its stages 0, 2 and 3 are on 100, 101 and 102. The
    // third column begins at 104, so its stages 1 and 3 are on 105 and 107.
    EXPECT_EQ(Channels(patch), Numbers({-1, -1, 105}));
    patch.SetStage(3);
    EXPECT_EQ(Channels(patch), Numbers({102, -1, 107}));
}

TEST_F(Patching, AnyRunOfCustomEditsStaysSoundAndReopensAsItWasLeft) {
    // The fixed seed repeats the same edits in each run, so a failure can be found again by the
    // number of the edit.
    std::mt19937 random(7);
    const auto upTo = [&random](int end) { return int(random() % unsigned(end)); };
    for (const int stages : {1, 3}) {
        CCustomPatch patch({12, 11, stages}, 500, twoBeams);
        patch.SetZWay(kZSnakeForward);
        for (int edit = 1; edit <= 120; ++edit) {
            // May reach beyond the patch, since up to 5 cells can start at its last column or row.
            const QRect cells(upTo(12), upTo(11), 1 + upTo(5), 1 + upTo(5));
            patch.SetStage(upTo(stages));
            patch.Select(cells, upTo(2));
            const std::function<void()> edits[] = {[&] { patch.RemoveSelected(upTo(2)); },
                                                   [&] { patch.Place(cells, upTo(2)); },
                                                   [&] { patch.ApplyWay(upTo(kWiringWays)); },
                                                   [&] { patch.ApplyWay(upTo(kWiringWays), upTo(6), upTo(2)); },
                                                   [&] {
                                                       patch.MoveSelected({upTo(3) - 1, upTo(3) - 1});
                                                   },
                                                   [&] {
                                                       patch.Resize({10 + upTo(4), 10 + upTo(4), stages});
                                                   },
                                                   [&] { patch.SetUniverseRange(upTo(20), 10 + upTo(10)); },
                                                   [&] { patch.AddUndoPoint(); },
                                                   [&] { patch.Undo(); },
                                                   [&] { patch.Redo(); },
                                                   [&] { patch.SetStart(upTo(3000)); }};
            edits[upTo(std::size(edits))]();
            const auto make = [&] { return MakeCustomLayout(patch, stages > 1); };
            ASSERT_TRUE(IsSound(make())) << "edit " << edit;
            // Every tenth edit goes on with the patch as loaded from the file, so mistakes in
            // loading add up and show in the edits that follow.
            if (edit % 10 == 0) {
                const auto pixels = Pixels(make());
                CMatrixLayout onPlan = make();
                SetBackground(onPlan, "plan.png");
                const CMatrixLayout &layout = Reopened(std::move(onPlan));
                ASSERT_EQ(Pixels(layout), pixels);
                ASSERT_EQ(layout.matrices.At(0)->backgroundFile, "plan.png");
                patch = LoadCustomPatch(layout, *layout.matrices.At(0));
                ASSERT_EQ(Pixels(make()), pixels);
            }
        }
    }
}

TEST(Strip, CellsFollowASerpentineALineOrACurve) {
    CStrip strip(0, 10, {0, 0}, 7);
    strip.LayOutSerpentine({100, 100});
    // The cells are 20 apart, twice their size, so five fit into the width of 100. The row below
    // runs back.
    EXPECT_EQ(strip.cells, Points({{0, 0}, {20, 0}, {40, 0}, {60, 0}, {80, 0}, {80, 20}, {60, 20}}));
    EXPECT_EQ(strip.Bounds(), QRect(QPoint(-4, -4), QPoint(90, 34)));

    CStrip line(0, 10, {100, 100}, 3);
    ASSERT_TRUE(line.HitTest({97, 97}, false));
    // The dragged end snaps from 205, 5 to 200, 0 and the middle cell falls between the ends. The
    // first flag bends the line: the middle then lies on a quarter circle of radius 100 around
    // 100, 0, at 100 + 70.7. The second flag makes it straight, so the other end moves up to the
    // same height.
    line.MoveCurrentCell({205, 5}, {});
    EXPECT_EQ(line.cells, Points({{200, 0}, {151, 50}, {100, 100}}));
    line.MoveCurrentCell({205, 5}, {true});
    EXPECT_EQ(line.cells[1], QPoint(171, 71));
    line.MoveCurrentCell({205, 5}, {false, true});
    EXPECT_EQ(line.cells, Points({{200, 0}, {150, 0}, {100, 0}}));
    // A cell in the middle has no place of its own: an update puts it back between the ends.
    line.cells[1] = {110, 0};
    line.UpdateCells();
    EXPECT_EQ(line.cells[1], QPoint(150, 0));
}

TEST(StripPatch, AddressesEndWithTheirUniverse) {
    // 128 fixtures of 4 channels fill a universe exactly, so the next strip starts in the second
    // one.
    EXPECT_EQ(Channels(StripsOf({128, 1}, 0, 4)), Numbers({0, 512}));
    EXPECT_EQ(Channels(StripsOf({10, 10}, 482)), Numbers({482, 512})) << "one that ends on the last channel fits";

    CStripPatch patch = StripsOf({10, 160, 20});
    // The strip of 160 would need 640 channels, more than a universe has, and a strip is not
    // split.
    EXPECT_FALSE(patch.SetProfile(Pixel(4)));
    EXPECT_FALSE(patch.SetProfile(MakeProfile({{ChannelType::Red, {0}}, {ChannelType::Red, {1}}}, {{0, 0}, {1, 0}})));
    // The second click on strip 0 takes the first one back, so strip 2 comes first with 60
    // channels. Finish places the rest in order: strip 0 at 60, and strip 1 in the next universe,
    // as 90 + 480 is more than 512.
    CStripAddressing clicks(patch, false);
    for (const int strip : {0, 0, 2}) {
        clicks.AddressStrip(strip);
    }
    clicks.Finish();
    EXPECT_EQ(Channels(patch), Numbers({60, 512, 0}));
    // Here each strip begins a universe: the clicked one the first, then the others in order.
    CStripAddressing perUniverse(patch, true);
    perUniverse.AddressStrip(1);
    perUniverse.Finish();
    EXPECT_EQ(Channels(patch), Numbers({512, 0, 1024}));

    patch.SetStart(5 * kUniverseChannels);
    // A new start drops the clicked order. The strips take 30, 480 and 60 channels, and after the
    // first two only 2 are left in the universe.
    EXPECT_EQ(Channels(patch), Numbers({2560, 2590, 3072})) << "one behind the other";
    EXPECT_TRUE(patch.SetProfile(Pixel(1)));
    EXPECT_EQ(Channels(patch), Numbers({2560, 2570, 2730}));
    patch.Undo();
    EXPECT_EQ(patch.FixtureChannels(), 3);
    EXPECT_EQ(patch.Start(), 5 * kUniverseChannels) << "only the profile has come back";
    patch.Undo();
    EXPECT_EQ(patch.Start(), 0);
    EXPECT_EQ(Channels(patch), Numbers({512, 0, 1024}));
    patch.Redo();
    EXPECT_EQ(Channels(patch), Numbers({2560, 2590, 3072}));
    patch.Undo();
    patch.Undo();
    EXPECT_EQ(Channels(patch), Numbers({60, 512, 0}));

    patch.SetStart(kAllChannels - kUniverseChannels);
    // Only the first two strips fit into the last universe, and there is none after it for the
    // third.
    EXPECT_FALSE(patch.IsAddressable());
    patch.strips[0].SelectAllCells();
    EXPECT_FALSE(patch.DuplicateSelected());
    patch.SetStart(2);
    patch.Undo();
    EXPECT_EQ(Channels(patch), Numbers({60, 512, 0})) << "the clicks on the way to a start are one deed";
}

TEST_F(Patching, AGrowingStripGoesOnInANewOneWhenItIsFull) {
    // 100 pixels take 300 channels. From 200 they end at 500, so the second strip needs the next
    // universe, and the third doesn't fit behind it either. With two beams a strip of 2 pixels is
    // a single fixture of 6 channels, so the strips follow at 200, 206 and 212. The point given
    // twice must not make a strip.
    for (const PixelProfile &profile : {rgb, twoBeams}) {
        const bool hasBeams = profile == twoBeams;
        CStripPatch patch({80, 56}, 200, profile);
        CStripDrawing drawing(patch, hasBeams ? 2 : 100, true);
        for (const QPoint &point : Points{{5, 5}, {5, 5}, {705, 5}, {705, 505}, {5, 505}}) {
            drawing.AddPoint(point);
        }
        drawing.Finish();
        EXPECT_EQ(Channels(patch), hasBeams ? Numbers({200, 206, 212}) : Numbers({200, 512, 1024}));
        EXPECT_EQ(patch.strips[1].cells.front(), QPoint(700, 0));
        EXPECT_EQ(patch.strips[1].cells.back(), QPoint(700, 500));
        EXPECT_TRUE(IsSound(MakeStripLayout(patch, true)));
    }
}

TEST(StripPatch, ShapesRunOnFromStripToStrip) {
    CStripPatch patch({80, 40}, 0, Pixel(3));
    for (const int channel : {0, 6}) {
        patch.strips.emplace_back(channel, 10, QPoint(300, 200), 2).SelectAllCells();
    }
    // Sizes are percent of the drawing of 800 by 400: 50 gives a circle 200 across, and 10 gives a
    // grid 80 wide. The four cells run along the shape in even steps as if they were one strip.
    // The triangle has sides of 200, so they are 600 / 4 = 150 apart: the third passes the top
    // after 50 and goes 100 down the other side.
    const std::pair<StripShape, Points> cases[] = {
        {{StripShape::Circle, 50}, {{400, 200}, {300, 300}, {200, 200}, {300, 100}}},
        {{StripShape::Rectangle, 25, 50}, {{200, 100}, {400, 100}, {400, 300}, {200, 300}}},
        {{StripShape::Triangle, 50}, {{200, 300}, {275, 170}, {350, 213}, {350, 300}}},
        {{StripShape::Grid, 10, 10, 2, 5, kSnake}, {{300, 200}, {380, 200}, {380, 210}, {300, 210}}},
        {{StripShape::Grid, 10, 30, 1, 4}, {{300, 200}, {300, 240}, {300, 280}, {300, 320}}}};
    CStripShapes shapes(patch);
    shapes.TakePlace();
    for (const auto &[shape, cells] : cases) {
        shapes.Apply(shape);
        const Points &first = patch.strips[0].cells, &second = patch.strips[1].cells;
        EXPECT_EQ(Points({first[0], first[1], second[0], second[1]}), cells) << shape.kind;
    }

    patch.ClearSelection();
    EXPECT_FALSE(shapes.Begin({StripShape::Grid, 30, 30, 2000, 2000}, 10));
    // The 200 pixels of the grid don't fit one universe and become strips of 170 and 30. Behind
    // the channels in use there is no room for 170, so they start at 512 and 1024.
    ASSERT_TRUE(shapes.Begin({StripShape::Grid, 30, 30, 20, 10}, 10));
    EXPECT_EQ(Channels(patch), Numbers({0, 6, 512, 1024}));
    EXPECT_EQ(patch.strips[3].Count(), 30);
}

TEST(StripPatch, UndoKeepsTenStatesAndFollowsTheZoom) {
    CStripPatch patch = StripsOf({});
    for (int edit = 0; edit < 11; ++edit) {
        patch.AddDefaultStrip(2);
        patch.AddUndoPoint();
    }
    patch.Zoom(-1);
    // There have been twelve states, with 0 to 11 strips. Ten are kept, those with 2 to 11, so the
    // surplus undos do nothing. The zoom came after all of them and still applies to the cells
    // that come back.
    for (int i = 0; i < 12; ++i) {
        patch.Undo();
    }
    ASSERT_EQ(patch.strips.size(), 2u);
    EXPECT_EQ(patch.strips[0].cells, Points({{50, 60}, {60, 60}}));
    patch.strips[0].SelectAllCells();
    patch.RemoveSelected();
    // An edit after an undo ends what could be redone, so the strip stays removed.
    patch.Redo();
    EXPECT_EQ(patch.strips.size(), 1u);
}

TEST_F(Patching, StripsReopenWhereTheyWereDrawn) {
    for (const bool optimize : {false, true}) {
        CStripPatch patch = StripsOf({9, 4});
        patch.strips[0].Translate({-97, 13});
        // The first strip now has the higher channel. Loading sorts by channel, so the strips come
        // back in the other order: the one at 27 first, behind the 9 * 3 channels the first had.
        patch.strips[0].channel = 600;
        const CMatrixLayout &layout = Reopened(MakeStripLayout(patch, optimize));
        // Optimized, the matrix is cut down to the area the strips use, yet the file must still
        // give back the whole drawing and the place of the strips in it.
        EXPECT_EQ(layout.matrices.At(0)->Size(), optimize ? QSize(18, 4) : QSize(80, 56));
        const CStripPatch loaded = LoadStrips(layout, *layout.matrices.At(0));
        EXPECT_EQ(loaded.Size(), patch.Size());
        ASSERT_EQ(Channels(loaded), Numbers({27, 600}));
        EXPECT_EQ(loaded.strips[0].cells, patch.strips[1].cells);
        EXPECT_EQ(loaded.strips[1].cells, patch.strips[0].cells);

        // Ends two steps further out. The zoom must neither round the cells off their places on
        // the way nor get into the file.
        for (const int steps : {-1, -1, 1, 1, -1, -1}) {
            patch.Zoom(steps);
        }
        const CMatrixLayout &zoomedOut = Reopened(MakeStripLayout(patch, optimize));
        EXPECT_EQ(zoomedOut.matrices.At(0)->Size(), optimize ? QSize(18, 4) : QSize(80, 56));
        const CStripPatch same = LoadStrips(zoomedOut, *zoomedOut.matrices.At(0));
        for (const int strip : {0, 1}) {
            EXPECT_EQ(same.strips[size_t(strip)].cells, loaded.strips[size_t(strip)].cells);
        }
    }
}

TEST_F(Patching, ATestedUniverseGoesOutDarkBeforeItFallsSilent) {
    project.universes.SetLevel(0, 9, 77);
    {
        CTestOutput output(project.universes);
        // Universe 259 doesn't exist, and of the three channels below only the first does. Both
        // must be taken without writing outside the output.
        output.ToggleUniverse(259);
        output.Light(kAllChannels - 1, 3);
        output.ToggleUniverse(7);
        EXPECT_TRUE(project.universes.IsSent(7));
    }
    // Closing the test clears its own light and gives back the 77 that was there before.
    EXPECT_EQ(std::accumulate(project.universes.output.begin(), project.universes.output.end(), 0), 77);
    Advance(500);
    // The dark universe is still sent for a while, so that receivers get the zeros and don't hold
    // their last light.
    EXPECT_TRUE(project.universes.IsSent(7));
    Advance(2000);
    EXPECT_FALSE(project.universes.IsSent(7));
}

TEST_F(Patching, WhatPlaysAfterATestStaysThoughTheDialogCloses) {
    quint8 &moved = project.universes.output[0], &played = project.universes.output[30];
    moved = 255;
    {
        CTestOutput output(project.universes);
        output.Light(60, 3);
        // Ending restores what the test had covered. The swap then stands for a scene that plays
        // on, and the destructor must not restore a second time, or the old 255 would come back.
        output.End();
        EXPECT_EQ(moved, 255);
        std::swap(moved, played);
    }
    EXPECT_EQ(moved, 0);
    EXPECT_EQ(played, 255);
}

TEST_F(Patching, WhatPlaysGoesOnWhenAMatrixGetsAnotherSize) {
    for (const int stages : {1, 2}) {
        const auto patch = [&](QSize size, int replaced) {
            Wiring wiring{size.width(), size.height(), stages};
            InstallMatrices(project, MakeGridLayout(wiring, rgb, stages > 1), replaced);
        };
        project.Clear();
        project.SetModes(stages > 1, 0, kZForward);
        patch({4, 3}, kNewMatrix);
        project.playback.PlayScene(AddScene("Red", Qt::red));
        if (stages == 1) {
            // The green area is the lower right 2 by 2 of 4 by 3 cells. The size of 2 by 2 leaves
            // it no cell at all, yet it must play on and show again once the matrix is 3 by 3.
            PlayOn(AddSelection({{2, 1, 2, 2}}), AddScene("Green", Qt::green));
        }
        Advance(25);
        for (const QSize size : {QSize(6, 5), QSize(2, 2), QSize(3, 3)}) {
            SCOPED_TRACE(testing::Message() << size.width() << " columns, " << stages << " stages");
            patch(size, 0);
            Advance(25);
            for (int stage = 0; stage < stages; ++stage) {
                EXPECT_EQ(Shown(0, 0, stage), 0xff0000u);
                EXPECT_EQ(Shown(size.width() - 1, 0, stage), 0xff0000u);
                EXPECT_EQ(Shown(0, size.height() - 1, stage), 0xff0000u);
            }
            EXPECT_EQ(Sent(0), 0xff0000u);
            EXPECT_EQ(Playing(), stages == 1 ? "Red | Green" : "Red");
        }
        if (stages == 1) {
            EXPECT_EQ(Shown(2, 1), 0x00ff00u);
        }
    }
}

TEST_F(Patching, StepsGoWithTheirHeadsToAnotherAddressAsTheyDoAfterReopening) {
    using namespace ChannelType;
    constexpr int kHeads = 3, kChannels = 6, kDimmer = 3, kPan = 4, kNewStart = 509;
    const PixelProfile head = MakeProfile({{Red}, {Green}, {Blue}, {Dimmer}, {Pan}, {Tilt}});
    const auto patch = [&](int start, int replaced, int way = 0) {
        InstallMatrices(project, MakeGridLayout({kHeads, 1, 1, start, 0, 509, kChannels, way}, head, false), replaced);
    };
    patch(0, kNewMatrix);
    // These dimmer levels are given to the steps made from the movement, so that the test sees
    // both kinds of level move to the new addresses.
    CEffectStep byHand;
    for (int i = 0; i < kHeads; ++i) {
        byHand.SetLevel(0, i * kChannels + kDimmer, quint8(100 + i));
    }
    auto movement = std::make_unique<CPanTiltEffect>();
    movement->length = 1000;
    movement->phi = 60;
    movement->selection = AddSelection({{0, 0, kHeads, 1}});
    movement->fixtures = FixturesInSelection(movement->selection, project.Layout());
    CEffectRuntime runtime;
    runtime.SetEffect(std::move(movement), project.Layout());
    runtime.Generate();
    auto steps = std::make_unique<CStepEffect>();
    steps->InsertPresetSteps(runtime, 0, byHand);
    steps->SelectRow(0);
    steps->SetSelectedLevel({{0, kChannels}}, kPan, 201);  // one head stands still
    Scene(AddScene("Heads", Qt::red)).layers.front() = std::move(steps);

    const auto sent = [this](int channel) { return int(project.universes.output[size_t(channel)]); };
    const auto frames = [&] {
        // Starts the scene afresh, so that two recordings begin at the same point and can be
        // compared frame by frame. 60 ticks are 1.5 s, one and a half rounds of the movement.
        project.playback.StopAllOnSelection();
        Advance(25);
        project.playback.PlayScene(0);
        std::vector<std::vector<quint8>> sentFrames;
        for (int tick = 0; tick < 60; ++tick) {
            Advance(25);
            sentFrames.emplace_back(project.universes.output.begin(), project.universes.output.begin() + 1024);
        }
        return sentFrames;
    };
    // Only leaves the scene playing, so that the heads are moved while their levels are on the
    // output.
    frames();
    patch(kNewStart, 0);
    Advance(25);
    for (int i = 0; i < kHeads; ++i) {
        const int channel = kUniverseChannels + i * kChannels;  // the first universe has no room for one
        EXPECT_EQ(sent(channel + kDimmer), 100 + i);
        EXPECT_GT(sent(channel + kPan), 0);
        // The old addresses must go dark, as no fixture there would take them over.
        EXPECT_EQ(sent(i * kChannels + kDimmer), 0);
        EXPECT_EQ(sent(i * kChannels + kPan), 0);
    }
    const auto moved = frames();
    ASSERT_TRUE(project.files.SaveNow("Heads.ol4").ok);
    ASSERT_TRUE(project.files.Open("Heads.ol4").ok);
    EXPECT_EQ(frames(), moved);

    // Wired from the right, the heads swap their channels, so the output differs but has to be the
    // same after reopening.
    patch(kNewStart, 0, kFromRight);
    const auto turned = frames();
    EXPECT_NE(turned, moved);
    ASSERT_TRUE(project.files.SaveNow("Heads.ol4").ok);
    ASSERT_TRUE(project.files.Open("Heads.ol4").ok);
    EXPECT_EQ(frames(), turned);
}

TEST_F(Patching, AMatrixThatGrowsCoversNoOther) {
    for (int i = 0; i < 4; ++i) {
        InstallMatrices(project, MakeGridLayout({4, 3}, rgb, false), kNewMatrix);
    }
    CMatrixLayout &layout = project.Layout();
    const auto place = [&layout](int i) { return PlaneRectOf(*layout.matrices.At(i), layout.cells); };
    // Moves the fourth matrix below the first, so that growing in width and in height each has a
    // neighbour to push away.
    layout.matrices.At(3)->viewOffsetX = layout.matrices.At(0)->viewOffsetX;
    layout.matrices.At(3)->viewOffsetY -= float(place(0).height() * 1.1);
    const double gap = place(2).left() - place(1).right(), below = place(3).top() - place(1).bottom();

    InstallMatrices(project, MakeGridLayout({5, 3}, rgb, false), 0);
    InstallMatrices(project, MakeGridLayout({20, 9}, rgb, false), 1);
    InstallMatrices(project, MakeGridLayout({4, 12}, rgb, false), 0);
    for (int i = 0; i < 4; ++i) {
        for (int other = 0; other < i; ++other) {
            EXPECT_FALSE(place(i).intersects(place(other))) << i << " and " << other;
        }
    }
    // The neighbours are pushed just far enough to keep the gaps they had. The first two matrices
    // had the same lower edge, so the old distance also holds below the first one.
    EXPECT_NEAR(place(2).left() - place(1).right(), gap, 0.01);
    EXPECT_NEAR(place(3).top() - place(0).bottom(), below, 0.01);
}

TEST_F(Patching, TheGenericProfilesAreBuiltIn) {
    EXPECT_EQ(LoadPixelProfile(GenericProfilePath(1))->GetChannelCount(), 4);
    // A profile that can't be found falls back to three channels, so a project still opens. A path
    // that says RGBW gets a fourth one for white, though the list shows no such file.
    EXPECT_EQ(LoadPixelProfile("Gone.op1")->GetChannelCount(), 3);
    EXPECT_EQ(ListPixelProfiles(), QStringList({GenericProfilePath(0), GenericProfilePath(1)}));
    EXPECT_EQ(LoadPixelProfile("Tavron/RGBW.op1")->GetChannel(3)->type, ChannelType::White);
}
