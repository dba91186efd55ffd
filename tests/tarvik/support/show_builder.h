#pragma once

#include <vector>

#include "common/profiles/profile.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/pages/page.h"
#include "tarvik/model/settings/options_store.h"
#include "tests/common/support/generic_profiles.h"
#include "tests/tarvik/support/recording_desk.h"

/// The levels of one fixture in a step, from its first channel on.
struct FixtureLevels {
    CFixture &fixture;
    std::vector<quint8> levels;
};

/// A whole desk without windows, with a show that is made in a few lines:
///
///     ShowBuilder desk;
///     CFixture &par = desk.AddFixture(GenericProfile::Rgb, 0, 10);
///     CScene &scene = desk.AddScene("Red to blue");
///     desk.AddStep(scene, 0, 1000, {{par, {255, 0, 0}}});
///     desk.AddStep(scene, 500, 1000, {{par, {0, 0, 255}}});
///     desk.Start(scene);
///     desk.Tick(25);
///     EXPECT_EQ(desk.Output(0, 10), 255);
///
/// It is published while it lives, so there can be only one at a time.
class ShowBuilder {
public:
    explicit ShowBuilder(int universeCount = 4);

    CFixtureProfileData &Profile(GenericProfile profile);  // read once for each show
    /// A profile with one channel for each type, in one beam unless more are asked for.
    CFixtureProfileData &AddProfile(const std::vector<int> &channelTypes, int beams = 1);
    /// The same with a fine half behind each channel.
    CFixtureProfileData &AddProfile16Bit(const std::vector<int> &channelTypes);
    CFixtureProfileData &AddProfile(const CProfile &profile);

    CFixture &AddFixture(GenericProfile profile, int universe, int address);
    CFixture &AddFixture(CFixtureProfileData &profile, int universe, int address);
    /// One behind the other, as many to a universe as fit.
    std::vector<CFixture *> AddFixtures(GenericProfile profile, int count, int universe = 0);
    /// Of these fixtures, row by row.
    CMatrix &AddMatrix(const std::vector<CFixture *> &fixtures, int columns);
    void Select(const QVector<CFixture *> &fixtures);  // with all their cells

    CPage &Page(int index = 0);  // made when there are fewer
    CScene &AddScene(const QString &name = "Scene", int page = 0);
    /// Levels above 0 make their channel belong to the scene, as when they are recorded.
    CStepRenderer &AddStep(CScene &scene, int fade, int wait, const std::vector<FixtureLevels> &levels = {});

    bool Start(CScene &scene, StartFlags flags = StartFlag::Latch);
    /// Advances what plays and computes the output, `count` times.
    TickResult Tick(int ms = 25, int count = 1);
    quint8 Output(int universe, int address) const {
        return show.layers.outputLevels[size_t(universe)][size_t(address)];
    }

    CRecordingDesk desk;
    COptionsStore options;
    CShow show;

private:
    CPublished published{show, options, desk};
};
