/*
 * Builds shows in memory for the tests: profiles, patched fixtures, matrices, pages, scenes and
 * steps, and plays them without a timer. What it adds belongs to the show's content, and the
 * references it returns point into that. Fixtures need a profile first and steps need fixtures;
 * AddFixture and Page() see to the missing profile or page themselves.
 */
#include "tests/tarvik/support/show_builder.h"

#include <QtGlobal>

#include "common/files/vn_file.h"
#include "common/profiles/profile_xml.h"
#include "tarvik/effects/matrix.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/model/fixtures/group.h"

ShowBuilder::ShowBuilder(int universeCount) {
    show.SetUniverseCount(universeCount);
}

// Reads a generic profile once and then hands out the same one, found by its path and mode 0, so
// that fixtures of a kind share their profile.
CFixtureProfileData &ShowBuilder::Profile(GenericProfile profile) {
    const QString path = GetGenericProfilePath(profile);
    for (const auto &known : show.Content().profiles) {
        if (known->fixtPath == path && known->currentMode == 0) {
            return *known;
        }
    }
    CVNFile file(QStringLiteral("2.0"));
    CProfile read;
    if (!file.LoadXml(GetGenericProfileXml(profile)) || !ReadProfile(file, read)) {
        qFatal("A generic profile can't be read");
    }
    // The path is what the search above goes by; without it the profile would be read and added
    // again at the next call.
    read.fixtPath = path;
    return AddProfile(read);
}

CFixtureProfileData &ShowBuilder::AddProfile(const CProfile &profile) {
    auto data = std::make_unique<CFixtureProfileData>(profile);
    data->Refresh();
    return *show.Content().profiles.Append(std::move(data));
}

CFixtureProfileData &ShowBuilder::AddProfile(const std::vector<int> &channelTypes, int beams) {
    CProfile profile;
    // Beams are listed from two upwards; with one the profile keeps its list as it is.
    for (int i = 0; beams > 1 && i < beams; ++i) {
        profile.beams.emplace_back(i, 0);
    }
    for (int type : channelTypes) {
        auto channel = std::make_unique<CProfileChannel>();
        channel->type = type;
        profile.modes[0].Append(std::move(channel));
    }
    return AddProfile(profile);
}

CFixtureProfileData &ShowBuilder::AddProfile16Bit(const std::vector<int> &channelTypes) {
    CProfile profile;
    profile.fixtPath = QStringLiteral("16 bit");
    for (const int type : channelTypes) {
        for (const bool isFine : {false, true}) {
            CProfileChannel &half = *profile.modes[0].Append(std::make_unique<CProfileChannel>());
            half.type = type;
            half.msb = !isFine;
            half.lsb = isFine;
            // The halves point to each other. For the first type the coarse half sees a count of 1
            // and gets index 1, that of the fine half to come; the fine half sees 2 and gets 2 - 2
            // = 0.
            half.pairIndex = profile.modes[0].Count() - (isFine ? 2 : 0);
        }
    }
    return AddProfile(profile);
}

CFixture &ShowBuilder::AddFixture(GenericProfile profile, int universe, int address) {
    return AddFixture(Profile(profile), universe, address);
}

// The universe must exist in the show and the channels must fit behind the address, as both are
// used as indexes without a check. Where fixtures overlap, the later one takes over the addresses.
CFixture &ShowBuilder::AddFixture(CFixtureProfileData &profile, int universe, int address) {
    ShowContent &content = show.Content();
    FixtureSetup setup;
    setup.universe = universe;
    setup.address = address;
    setup.id = content.fixtures.Count() + 1;
    setup.name = QStringLiteral("Fixture.%1").arg(setup.id);
    setup.profile = &profile;
    CFixture &fixture = *content.fixtures.Append(std::make_unique<CFixture>(setup));
    // One layout for each group there is, so that the fixture's layouts match the groups in
    // number.
    for (int group = 0; group < content.groups.Count(); ++group) {
        fixture.AddGroupLayout({});
    }
    content.allFixturesGroup->AddFixture(fixture);

    // What CShow::UpdatePatch does for the whole show, so that thousands of fixtures can be added one by one.
    content.universeUsed[size_t(universe)] = 1;
    for (int i = 0; i < fixture.ChannelCount(); ++i) {
        content.addressFixtures[size_t(universe)][size_t(address + i)] = &fixture;
        content.addressChannels[size_t(universe)][size_t(address + i)] = profile.GetChannel(i);
    }
    return fixture;
}

std::vector<CFixture *> ShowBuilder::AddFixtures(GenericProfile profile, int count, int universe) {
    std::vector<CFixture *> fixtures;
    const int channels = Profile(profile).GetChannelCount();
    int address = 0;
    for (int i = 0; i < count; ++i, address += channels) {
        // A fixture isn't split between universes. With 512 channels a universe and 3 a fixture,
        // 170 fit, and the next starts at address 0 of the following universe.
        if (address + channels > kUniverseChannels) {
            address = 0;
            ++universe;
        }
        fixtures.push_back(&AddFixture(profile, universe, address));
    }
    return fixtures;
}

// Lays the fixtures out row by row. There must be at least one, they should share the profile of
// the first, and their number should be a multiple of the columns, as the rows are a whole
// division.
CMatrix &ShowBuilder::AddMatrix(const std::vector<CFixture *> &fixtures, int columns) {
    const int count = int(fixtures.size());
    CMatrix &matrix =
        show.patch.AddMatrix(fixtures[0]->profile, show.patch.NextFreeMatrixId(), columns, count / columns, {});
    for (int i = 0; i < count; ++i) {
        // With 4 columns, fixture 5 gets column 1 and row 1.
        const QPoint place(i % columns * CMatrix::kCellSize, i / columns * CMatrix::kCellSize);
        fixtures[size_t(i)]->matrixId = matrix.id;
        matrix.AddFixture(fixtures[size_t(i)], {place, QSize(CMatrix::kCellSize, CMatrix::kCellSize)});
    }
    matrix.UpdateFixtureOrder();
    return matrix;
}

void ShowBuilder::Select(const QVector<CFixture *> &fixtures) {
    for (CFixture *fixture : fixtures) {
        fixture->SelectAllCells(true);
    }
    show.Content().currentGroup->selectedFixtures = fixtures;
}

// Adds pages until the index, counted from 0, exists: Page(1) in a show without pages makes "Page
// 1" and "Page 2".
CPage &ShowBuilder::Page(int index) {
    auto &pages = show.Content().pages;
    while (pages.Count() <= index) {
        pages.Append(std::make_unique<CPage>(QStringLiteral("Page %1").arg(pages.Count() + 1)));
    }
    return *pages.At(index);
}

CScene &ShowBuilder::AddScene(const QString &name, int page) {
    return *Page(page).scenes.Append(std::make_unique<CScene>(name));
}

CStepRenderer &ShowBuilder::AddStep(CScene &scene, int fade, int wait, const std::vector<FixtureLevels> &levels) {
    CStepRenderer &step = *scene.steps.Append(std::make_unique<CStepRenderer>(scene, fade, wait));
    for (const FixtureLevels &entry : levels) {
        CFixtureLevelWriter writer = step.AddWriter(entry.fixture, entry.levels.data(), int(entry.levels.size()));
        for (int i = 0; i < writer.Count(); ++i) {
            // A level of 0 is left unmarked, so {200, 0, 0} marks just the first channel.
            if (writer.Level(i)) {
                writer.MarkChannel(i);
            }
        }
    }
    // Later steps are matched with the first one, so that they agree on their fixtures.
    if (scene.steps.Count() > 1) {
        scene.SyncStepFixtures(&step, scene.steps.At(0));
    }
    scene.ComputeDuration();
    return step;
}

// Looks for the page that holds the scene, since a page does the starting; false if none has it.
bool ShowBuilder::Start(CScene &scene, StartFlags flags) {
    for (const auto &page : show.Content().pages) {
        if (page->scenes.IndexOf(&scene) >= 0) {
            return page->StartScene(&scene, flags);
        }
    }
    return false;
}

// Computes the output after each tick and joins the results, so that an event in an early tick
// isn't lost behind later ones.
TickResult ShowBuilder::Tick(int ms, int count) {
    TickResult all;
    for (int i = 0; i < count; ++i) {
        const TickResult result = show.playback.Tick(ms);
        all.scenesEnded |= result.scenesEnded;
        all.playbackStopped |= result.playbackStopped;
        all.editStepChanged |= result.editStepChanged;
        show.output.ComputeOutput();
    }
    return all;
}
