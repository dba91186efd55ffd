/*
 * Plays scenes in a small club and compares the light on its lamps. Each test takes a ClubLight,
 * does something that should lead to the same light or go straight to a new one, and compares; an
 * empty FirstDifference means equal. Choices come from the club's Any, which the time line test
 * starts from a seed, so a failure can be repeated. Settle stands before a comparison wherever a
 * running fade would blur it.
 */
#include <gtest/gtest.h>

#include <QDir>
#include <QTemporaryDir>

#include "grelmo/project/timeline/block_player.h"
#include "tests/grelmo/support/small_club.h"

// Statements about the light that hold whatever was pressed before.

namespace {

/// False when it stopped a scene at once: one that was fading out, or that was started elsewhere without a transition.
bool PressAnyFade(CSmallClub &club) {
    club.ChooseAny();
    // Set after ChooseAny, so the press uses this transition whatever was current before.
    club.project.choices.SetCurrentTransition(club.project.content.transitions.At(1));
    const int scene = club.Any(club.project.content.scenes.Count());
    // Has to be asked before the press, which changes the state. A scene that isn't playing has no
    // item and will fade in, so the answer is true.
    const CSceneRenderer *item = club.project.playback.ItemOf(club.Scene(scene));
    const bool fades = !item || (item->state != CSceneRenderer::State::Closing && item->HasTransition());
    club.Press(scene);
    return fades;
}

/// Heads move on below two other scenes of their selection, but the third one ends that.
ClubLight WithoutMovement(ClubLight light) {
    // The light came by value, so the caller's own keeps its pan. The colors stay in the
    // comparison.
    for (auto &[place, lamp] : light) {
        lamp.pan = 0;
    }
    return light;
}

/// Scenes on one place, some right behind each other or with a fade between. It starts at a time of its own.
std::unique_ptr<CTimeLine> MakeAnyLine(CSmallClub &club, const SelectionAreas &place, int start, int end) {
    constexpr int kFadeMs = 200;
    CTimeLineTrack track;
    // Appends a block at start and moves start to its end, so the next one touches it unless a gap
    // is added. Callers finish with the returned block before they add another.
    const auto add = [&](CTimeBlock::Kind kind, int length) -> CTimeBlockRecord & {
        CTimeBlockRecord &block = track.blocks.emplace_back(kind);
        block.start = start;
        block.length = length;
        start = block.stop = start + length;
        return block;
    };
    int scene = 0;
    while (start < end) {
        // Half the time the same scene comes again, so it also follows itself, with or without a
        // fade between.
        scene = club.Any(2) ? scene : club.Any(5);
        // Lasts 100 to 800 ms. Only its start is held below end, so a block from 2900 may run to
        // 3700.
        CTimeBlockRecord &block = add(CTimeBlock::Scene, 100 * (1 + club.Any(8)));
        block.scene = &club.Scene(scene);
        block.selection.CopyAreas(place);
        if (club.Any(3) == 0) {
            add(CTimeBlock::Transition, kFadeMs).transition = club.project.content.transitions.At(0);
        } else {
            // Any(6) gives 0 to 5, so half the time there is no gap, and otherwise one of 100, 200
            // or 300 ms.
            start += 100 * std::max(0, club.Any(6) - 2);
        }
    }
    return MakeTimeLine(track);
}

}  // namespace

TEST(SmallClub, IsLitByATimeLineAsItsTimeSaysHoweverThatWasReached) {
    // Looks have to fall on the steps of 25 ms. 3000 / 100 gives 30 of them.
    constexpr int kEnd = 3000, kLookEvery = 100;
    CSmallClub club;
    for (unsigned seed = 1; seed <= 25; ++seed) {
        club.Open(seed);
        const OwnedList<CMatrixSelection> &parts = club.project.content.selections;
        TimeLines lines;
        lines.push_back(MakeAnyLine(club, club.project.choices.WholeSelection(), 100, kEnd));
        // Starts at 325 and 250 keep the changes of these lines off the 100 ms raster of the first
        // one, whose place they overlap.
        lines.push_back(MakeAnyLine(club, *parts.At(0), 325, kEnd));
        lines.push_back(MakeAnyLine(club, *parts.At(3), 250, kEnd));
        CBlockPlayer player(club.project);
        std::vector<ClubLight> seen;
        for (int ms = 0; ms < kEnd; ms += 25) {
            // The step reaches from the last time to this one, so the first goes from -25 to 0.
            player.Play(lines, {ms - 25, ms, kEnd, false});
            club.project.Tick(25);
            if (ms % kLookEvery == 0) {
                seen.push_back(club.Light());
            }
        }
        // The jumps share one player, so each starts from where the last one ended, and whatever
        // that left behind would show.
        for (int jump = 0; jump < 30; ++jump) {
            const int look = club.Any(int(seen.size())), ms = look * kLookEvery;
            player.Play(lines, {ms, ms, kEnd, true});
            // Brings the light up to date without letting time pass; look 7 has to show exactly
            // 700 ms.
            club.project.Tick(0);
            ASSERT_EQ(FirstDifference(seen[size_t(look)], club.Light()), "") << "seed " << seed << " at " << ms;
        }
    }
}

TEST(SmallClub, IsLitByACopyOfASceneAsByTheSceneItself) {
    CSmallClub club;
    club.Open(1);
    // Counted before the first copy. Copies go to the end, so the one of scene 0 has this number
    // and the one of scene 1 the next.
    const int scenes = club.project.content.scenes.Count();
    const auto lightOf = [&club](int scene) {
        // Nothing of the scene before may lie below this one.
        club.project.playback.Clear();
        club.Press(scene);
        club.Settle();
        return club.Light();
    };
    for (int scene = 0; scene < scenes; ++scene) {
        // A copy that failed would shift the numbers of those after it, so the test ends here.
        ASSERT_TRUE(club.project.editing.DuplicateScene(scene));
        EXPECT_EQ(FirstDifference(lightOf(scene), lightOf(scenes + scene)), "") << club.Scene(scene).name.toStdString();
    }
}

TEST(SmallClub, IsLitAsBeforeOnceItWasSavedAndOpened) {
    const QTemporaryDir folder;
    const QString before = QDir::currentPath();
    // The file names below are relative and so land in the temporary folder. The current directory
    // belongs to the whole process and is put back at the end.
    QDir::setCurrent(folder.path());
    // In the way of the previews, which take longer than all else and hold no light.
    ASSERT_TRUE(QFile("Projects").open(QIODevice::WriteOnly));
    HoldsInEachClub([](CSmallClub &club) {
        club.Settle();
        const ClubLight saved = club.Light();
        // Opens only if saving went well.
        ASSERT_TRUE(club.project.files.SaveNow("Club.ol4").ok && club.project.files.Open("Club.ol4").ok);
        club.Settle();
        EXPECT_EQ(FirstDifference(saved, club.Light()), "");
    });
    // Also has to come before the folder is deleted, as some systems don't remove a current
    // directory.
    QDir::setCurrent(before);
}

TEST(SmallClub, FadesStraightFromTheOldLightToTheNew) {
    HoldsInEachClub([](CSmallClub &club) {
        // Nothing goes before its successor is in, also while others are still on their way.
        const ClubLight before = WithoutMovement(club.Light());
        if (PressAnyFade(club)) {
            // No time passes, so the new scene is there but has not changed the light yet.
            club.project.Tick(0);
            ASSERT_EQ(FirstDifference(before, WithoutMovement(club.Light())), "");
        }

        club.Settle();
        std::vector<ClubLight> seen{club.Light()};
        PressAnyFade(club);
        // Goes 50 ms past the longest fade, so the last light is the one at rest.
        for (int ms = 0; ms < CSmallClub::kLongestFadeMs + 50; ms += 25) {
            club.Advance(25);
            seen.push_back(club.Light());
        }
        for (const auto &[place, end] : seen.back()) {
            // Adds up each change of color on the way. From 0 to 200 without a turn gives 200, the
            // same as the distance. A lamp that drops from 100 to 0 and returns has gone 200 for a
            // distance of 0 and fails. The slack of 20 is for rounding over all ticks.
            int way = 0;
            const LampLight &start = seen.front().at(place);
            for (size_t tick = 1; tick < seen.size(); ++tick) {
                const LampLight &from = seen[tick - 1].at(place), &to = seen[tick].at(place);
                way += std::abs(to.red - from.red) + std::abs(to.green - from.green) + std::abs(to.blue - from.blue) +
                       std::abs(to.white - from.white);
            }
            const int distance = std::abs(end.red - start.red) + std::abs(end.green - start.green) +
                                 std::abs(end.blue - start.blue) + std::abs(end.white - start.white);
            ASSERT_LE(way, distance + 20) << "wall " << std::get<0>(place);
        }
    });
}

TEST(SmallClub, IsLitAsBeforeOnceASceneWasPressedTwice) {
    HoldsInEachClub([](CSmallClub &club) {
        club.Settle();
        club.ChooseAny();
        const int scene = club.Any(club.project.content.scenes.Count());
        if (club.project.playback.IsScenePlaying(club.Scene(scene))) {
            return;  // it would go and come back on top of all
        }
        const ClubLight before = WithoutMovement(club.Light());
        for (int press = 0; press < 2; ++press) {
            club.Press(scene);
            // The second press has to find the scene fully in, and the comparison has to find it
            // fully out.
            club.Settle();
        }
        EXPECT_EQ(FirstDifference(before, WithoutMovement(club.Light())), "");
    });
}
