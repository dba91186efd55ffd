#include "grelmo/patch/patch_result.h"
#include "tests/grelmo/support/small_club.h"

// Whatever is done to the walls of a club, its lamps keep their light.

namespace {

constexpr int kFreeChannel = 5 * kUniverseChannels;

void Patch(CSmallClub &club, int wall, QSize size, int start, const PixelProfile &profile) {
    const Wiring wiring{size.width(), size.height(), 1, start, 0, 511, profile->GetChannelCount()};
    InstallMatrices(club.project, MakeGridLayout(wiring, profile, false), wall);
}

/// Only while nothing plays, so one scene is started anew.
void RemoveWall(CSmallClub &club) {
    const int scene = club.Any(club.project.content.scenes.Count()), removed = club.Any(3);
    const auto lightOfScene = [&] {
        club.project.playback.Clear();
        club.project.choices.StopSelection();
        club.project.choices.RefreshPlaySelection();
        club.Press(scene);
        club.Settle();
        return club.Light();
    };
    ClubLight before;
    for (const auto &[place, light] : lightOfScene()) {
        const auto [wall, column, row] = place;
        if (wall != removed) {
            before[{wall - (wall > removed), column, row}] = light;
        }
    }
    club.project.playback.Clear();
    ASSERT_TRUE(club.project.editing.RemoveMatrix(removed));
    EXPECT_EQ(FirstDifference(before, lightOfScene()), "") << "wall " << removed;
}

}  // namespace

TEST(SmallClub, KeepsItsLightWhateverIsDoneToAWall) {
    using namespace ChannelType;
    const PixelProfile otherLamp = MakeProfile({{White}, {Red}, {Tilt}, {Green}, {Blue}, {Pan}, {Dimmer}});
    const auto statement = [&](CSmallClub &club) {
        club.Settle();
        CMatrixLayout &layout = club.project.Layout();
        const int wall = club.Any(layout.matrices.Count());
        const CMatrix &matrix = *layout.matrices.At(wall);
        const ClubLight before = club.Light();
        const int deed = club.Any(7);
        switch (deed) {
            case 0:
                layout.matrices.At(wall)->viewOffsetX += float(club.Any(40) - 20) * layout.cells.Pitch().x();
                layout.matrices.At(wall)->viewOffsetY += 10;  // over no other
                club.project.choices.UpdateSelections();
                break;
            case 1:
                layout.cells.spacing = {0.15f, 0.1f, 0.1f};
                club.project.choices.UpdateSelections();
                break;
            case 2:
                Patch(club, kNewMatrix, {4, 4}, kFreeChannel, CreateRgbProfile());
                break;
            case 3:
                Patch(club, wall, matrix.Size() + QSize(club.Any(3), club.Any(3)), matrix.GetFirstChannel(),
                      matrix.profile);
                break;
            case 4:
                Patch(club, wall, matrix.Size(), kFreeChannel + club.Any(500), matrix.profile);
                break;
            case 5:
                Patch(club, CSmallClub::kDimmedWall, layout.matrices.At(CSmallClub::kDimmedWall)->Size(),
                      kUniverseChannels, otherLamp);
                break;
            default:
                RemoveWall(club);
                return;
        }
        club.Settle();
        EXPECT_EQ(FirstDifference(before, club.Light()), "") << "deed " << deed << " to wall " << wall;
    };
    HoldsInEachClub(statement, 1);
}

TEST(SmallClub, KeepsTheHeadsOfAWallWhoseTwinGetsOtherAddresses) {
    constexpr int kSteps = 5, kTwin = 3;
    CSmallClub club;
    club.Open(1);
    club.Press(kSteps);
    const CMatrix &wall = *club.project.Layout().matrices.At(CSmallClub::kDimmedWall);
    Patch(club, kNewMatrix, wall.Size(), wall.GetFirstChannel(), wall.profile);
    club.Settle();
    const std::tuple<int, int, int> lamp(CSmallClub::kDimmedWall, 1, 0);
    ASSERT_EQ(club.Light()[lamp].pan, 110);
    Patch(club, kTwin, wall.Size(), kFreeChannel, wall.profile);
    club.Settle();
    EXPECT_EQ(club.Light()[lamp].pan, 110);
    EXPECT_EQ((club.Light()[{kTwin, 1, 0}].pan), 110);
}

TEST(SmallClub, KeepsItsLightWhenStripsArePatchedAgain) {
    constexpr int kWall = 2, kStart = 7 * kUniverseChannels, kLamps = 12;
    HoldsInEachClub([&](CSmallClub &club) {
        if (club.project.Layout().matrices.At(kWall)->patchKind != PatchKind::Strips) {
            CStripPatch drawn({24, 24}, kStart, CreateRgbProfile());
            drawn.AddDefaultStrip(kLamps / 2, QPoint(60, 60));
            drawn.AddDefaultStrip(kLamps / 2, QPoint(93, 127));
            InstallMatrices(club.project, MakeStripLayout(drawn, true), kWall);
            club.AddSelection({{2, 0, 6, 4}}, kWall);
            club.AddSelection({{0, 0, 3, 3}, {5, 5, 4, 3}}, kWall).ConvertToShape(club.project.Layout());
            club.PressAny(12);
        }
        club.Settle();
        std::vector<QRgb> before;
        for (int lamp = 0; lamp < kLamps; ++lamp) {
            before.push_back(club.Sent(kStart + 3 * lamp));
        }

        CStripPatch again = LoadStrips(club.project.Layout(), *club.project.Layout().matrices.At(kWall));
        again.AddDefaultStrip(3, QPoint(club.Any(200), club.Any(200)));
        CMatrixLayout made = MakeStripLayout(again, club.Any(2));
        const QSize needed = made.matrices.At(0)->Size();
        InstallMatrices(club.project, std::move(made), kWall);
        const CMatrix &wall = *club.project.Layout().matrices.At(kWall);
        const auto isUsed = [&wall](float PatchEntry::*place, int cell) {
            return std::any_of(wall.patch.begin(), wall.patch.end(),
                               [=](const PatchEntry &entry) { return int(entry.*place) == cell; });
        };
        EXPECT_TRUE(wall.width == needed.width() || isUsed(&PatchEntry::x, wall.width - 1)) << "an empty column";
        EXPECT_TRUE(wall.height == needed.height() || isUsed(&PatchEntry::y, wall.height - 1)) << "an empty row";
        club.Settle();
        for (int lamp = 0; lamp < kLamps; ++lamp) {
            ASSERT_PRED3(IsNear, club.Sent(kStart + 3 * lamp), before[size_t(lamp)], 2) << "lamp " << lamp;
        }
    });
}
