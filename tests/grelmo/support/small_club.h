#pragma once

#include <gtest/gtest.h>

#include <map>
#include <random>
#include <sstream>

#include "tests/grelmo/support/test_project.h"

/// What a lamp shows: its colour and white times its dimmer, and where it points.
struct LampLight {
    int red = 0, green = 0, blue = 0, white = 0, pan = 0;

    bool IsNear(const LampLight &other, int tolerance) const;
};
void PrintTo(const LampLight &light, std::ostream *out);

/// By wall, column and row, wherever it is patched and whatever its profile.
using ClubLight = std::map<std::tuple<int, int, int>, LampLight>;

/// A small club with three walls, one of them of lamps with a dimmer, white and pan, in which somebody has pressed
/// scenes at random. What is said about its light must hold for each seed.
class CSmallClub : public CTestProject {
public:
    CSmallClub();
    /// Another evening: all is as new, but what happens follows from the seed.
    void Open(unsigned seed);

    /// Below `count`.
    int Any(int count) { return int(random() % unsigned(count)); }
    /// Up to `most` presses, each on a selection and with a transition of its own, and most of them before the one
    /// before has come in.
    void PressAny(int most);
    /// Chooses one of the selections, or all walls.
    void ChooseAny();
    void Press(int scene);
    /// Until nothing fades any more.
    void Settle();

    ClubLight Light() const;

    static constexpr int kDimmedWall = 1;
    static constexpr int kLongestFadeMs = 100;

    std::string story;  // all that was pressed

private:
    void AddWalls();
    void AddScenes();
    void AddSelections();

    std::mt19937 random;
};

/// "" or the first lamp of both whose light differs.
std::string FirstDifference(const ClubLight &before, const ClubLight &after, int tolerance = 2);

/// 300 times, each after some presses; stops at the first that breaks the statement, and tells the story of its
/// evening. moments: how many of them an evening has. One that leaves another club behind has one.
template <class Statement>
void HoldsInEachClub(Statement statement, unsigned moments = 5) {
    CSmallClub club;  // one for all: a project draws its shapes anew
    for (unsigned seed = 1; seed <= 270 / moments; ++seed) {
        club.Open(seed);
        for (unsigned moment = 0; moment < moments; ++moment) {
            club.PressAny(moments > 1 ? 5 : 12);
            statement(club);
            ASSERT_FALSE(testing::Test::HasFailure()) << "seed " << seed << ":" << club.story;
        }
    }
}
