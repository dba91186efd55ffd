/*
 * Tests taking over a patch, scenes or time lines from the file of another show. A patch and time
 * lines are imported with one call, while scenes need two: ImportScenes() reads the file and
 * returns the names, and FinishImportScenes() then adds the chosen ones. Save() has to run before
 * an import, because it writes the file and leaves a new show to import into. DescribeShow() turns
 * a show into lines of text, and comparing them before and after tells whether anything has
 * changed.
 */
#include <gtest/gtest.h>

#include <QFile>

#include "tarvik/effects/kinds/curve_effect.h"
#include "tarvik/effects/kinds/matrix_video_effect.h"
#include "tarvik/effects/matrix.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/model/fixtures/group.h"
#include "tests/tarvik/document/full_show.h"
#include "tests/tarvik/document/show_text.h"

namespace {

/// Saves the full show and opens an empty one, into which parts of the first are then imported.
class Import : public testing::Test {
protected:
    void Save() {
        desk.show.saver.Save(path, {}, {});
        ASSERT_TRUE(desk.show.saver.Wait().ok);
        desk.show.NewShow();
        // Resets the mark, so that a later HasUnsaved() tells about the import and not about the
        // building of the show.
        desk.desk.state.showChanges.SetSaved();
    }
    ShowContent &Content() { return desk.show.Content(); }
    const QVector<CFixture *> &Fixtures() { return Content().allFixturesGroup->fixtures; }
    CScene &SceneOf(int page, int scene) { return *Content().pages.At(page)->scenes.At(scene); }

    FullShow desk;
    const QString path = desk.Path("other.ol3");
};

}  // namespace

TEST_F(Import, ThePatchGetsNewNumbersAndTakesOverChannels) {
    Save();
    CFixture &own = desk.AddFixture(GenericProfile::Rgb, 3, 0);
    // The numbers of the six imported fixtures have to go on behind this one: 8 stays, and they
    // get 9 to 14.
    own.id = 8;
    desk.show.groups.CreateGroup("Mine");
    CScene &scene = desk.AddScene("Single");
    // Writes channel 11 of universe 0, where nothing is patched yet. The first imported fixture
    // covers channels 10 to 12, so the writer has to move over to it, and 99 becomes its level 1.
    desk.AddStep(scene, 0, 10).AddWriter(*desk.show.patch.GetChannelFixture(0, 11)).SetLevel(0, 99);

    PatchReport report = desk.show.import.ImportPatch(path);
    ASSERT_TRUE(report.ok) << report.error.toStdString();
    EXPECT_TRUE(desk.desk.state.showChanges.HasUnsaved());
    EXPECT_EQ(Fixtures().size(), 7);
    QVector<int> ids;
    for (const auto &fixture : Content().fixtures) {
        ids.append(fixture->id);
    }
    EXPECT_EQ(ids, QVector<int>({8, 9, 10, 11, 12, 13, 14}));
    ASSERT_NE(report.matrix, nullptr);
    ASSERT_EQ(report.matrix->fixtures.size(), 2u);
    EXPECT_EQ(report.matrix->fixtures[0].fixture->matrixId, report.matrix->id);
    EXPECT_EQ(report.matrix->groupLayouts.size(), 2u) << "one for each group of this show";
    EXPECT_EQ(Content().invertedFixtures.size(), 1);
    EXPECT_EQ(Content().addressFixtures[0][11]->name, "Front \"left\" <1>");

    const auto writers = scene.steps.At(0)->Writers();
    ASSERT_EQ(writers.size(), 1u);
    EXPECT_FALSE(writers[0].Fixture().IsChannelRecord());
    EXPECT_EQ(writers[0].Level(1), 99);

    // Elsewhere, the same patch again: its matrix must not be taken for the first one.
    for (const auto &fixture : Content().fixtures) {
        // Moves each fixture out of the way, for example from address 10 to 210, so that the
        // channels used in the file are free for a second import.
        fixture->MoveTo(fixture->Universe(), fixture->Address() + 200);
    }
    // Kept as a number because report is assigned anew below.
    const int firstMatrix = report.matrix->id;
    report = desk.show.import.ImportPatch(path);
    ASSERT_TRUE(report.ok) << report.error.toStdString();
    EXPECT_NE(report.matrix->id, firstMatrix);
    const auto matrices = [this] {
        QStringList lines = DescribeShow(Content()).filter("matrix");
        // Sorted, since the content of the lines counts here and not their order.
        lines.sort();
        return lines;
    };
    const QStringList before = matrices();
    desk.show.saver.Save(path, {}, {});
    ASSERT_TRUE(desk.show.saver.Wait().ok && desk.show.LoadFromFile(path).ok);
    EXPECT_EQ(matrices(), before);
}

TEST_F(Import, APatchOnUsedChannelsChangesNothing) {
    Save();
    struct Case {
        int universe, address;
        bool ok;
    };
    // The other show has fixtures from 10 and 20 of universe 0 and from 100 of universe 1 on.
    for (const Case &place : {Case{0, 8, false}, Case{0, 10, false}, Case{0, 11, true}, Case{1, 98, false}}) {
        SCOPED_TRACE(place.address);
        desk.show.NewShow();
        // Three channel types make a fixture of three channels. From 8 it covers 8 to 10 and from
        // 98 it covers 98 to 100, each time including the first channel of a fixture in the file.
        // From 11 it covers 11 to 13, which includes no such first channel, and there the import
        // is expected to succeed.
        desk.AddFixture(desk.AddProfile({2, 3, 4}), place.universe, place.address);
        const QStringList before = DescribeShow(Content());
        const PatchReport report = desk.show.import.ImportPatch(path);
        EXPECT_EQ(report.ok, place.ok);
        EXPECT_EQ(report.error, place.ok ? "" : "Error : DMX Address already used !!!");
        EXPECT_EQ(DescribeShow(Content()) == before, !place.ok);
        // A refused patch must not leave its profiles behind either; the one of the own fixture
        // stays alone.
        EXPECT_EQ(Content().profiles.Count() == 1, !place.ok);
    }
}

TEST_F(Import, ChosenScenesPlayOnTheFixturesOfThisShow) {
    Save();
    CFixture &wide = desk.AddFixture(GenericProfile::Rgbw, 0, 9);  // covers the other show's first fixture
    desk.show.masks.AddMask("Own");
    const ScenesReport report = desk.show.import.ImportScenes(path);
    ASSERT_TRUE(report.ok) << report.error.toStdString();
    EXPECT_EQ(report.names, QStringList({"Full", "Plain", "On page 2"}));
    // So far the file has just been read: there is no new fixture, no new mask and no unsaved
    // change.
    EXPECT_EQ(Fixtures().size(), 1);
    EXPECT_EQ(Content().masks.Count(), 1);
    EXPECT_FALSE(desk.desk.state.showChanges.HasUnsaved());

    // The flags follow the order of report.names, so Plain is left out. The last argument asks for
    // a new page; with false the scenes go to the page that is already there.
    desk.show.import.FinishImportScenes({true, false, true}, true);
    ASSERT_EQ(Content().pages.Count(), 2);
    EXPECT_EQ(Content().currentPage, Content().pages.At(1));
    EXPECT_EQ(Content().currentPage->name, "New");
    ASSERT_EQ(Content().currentPage->scenes.Count(), 2);
    CScene &full = SceneOf(1, 0);
    EXPECT_EQ(full.name, "Full");
    // The scene was saved with a speed of 60, which the import does not take over.
    EXPECT_EQ(full.speed, 50);
    EXPECT_EQ(full.jumpTarget, nullptr);
    EXPECT_TRUE(full.releaseScenes.isEmpty()) << "the scene that it released wasn't chosen";
    ASSERT_EQ(full.masks.size(), 1);
    // The own mask has index 0 and the two from the file follow it, so the second of them, Stage,
    // is at 2.
    EXPECT_EQ(full.masks[0], Content().masks.At(2));
    // The wide fixture starts at 9, one channel before the one in the file, so the levels move up
    // by one: {4, 0, 6} from channel 10 on become its levels 1 to 3.
    EXPECT_EQ(full.steps.At(1)->FindWriter(&wide)->Level(1), 4);
    EXPECT_EQ(full.steps.At(1)->FindWriter(&wide)->Level(3), 6);

    CScene &second = SceneOf(1, 1);
    ASSERT_TRUE(desk.Start(second));
    desk.Tick(25, 4);
    EXPECT_EQ(desk.Output(0, 10), 4);
    // The moving head in the file starts at 100, so 103 is its fourth channel, for which the
    // second step holds 10.
    EXPECT_EQ(desk.Output(1, 103), 10) << "nothing is patched there";

    // What was imported belongs to this show alone.
    const QStringList before = DescribeShow(Content());
    desk.show.saver.Save(path, {}, {});
    ASSERT_TRUE(desk.show.saver.Wait().ok && desk.show.LoadFromFile(path).ok);
    EXPECT_EQ(DescribeShow(Content()), before);
}

TEST_F(Import, NoChosenSceneAndNoReadableFileChangeNothing) {
    Save();
    const QStringList before = DescribeShow(Content());
    // Reading the names begins an import, and the call without a chosen scene ends it. The call
    // after that has nothing left to work on, even with all flags set.
    ASSERT_TRUE(desk.show.import.ImportScenes(path).ok);
    desk.show.import.FinishImportScenes({false, false, false}, true);
    desk.show.import.FinishImportScenes({true, true, true}, true);  // is over
    const QString missing = desk.Path("missing.ol3");
    // Converting each result to FileReport lets one list hold the reports of all three kinds of
    // import.
    for (const FileReport &report :
         {FileReport(desk.show.import.ImportScenes(missing)), FileReport(desk.show.import.ImportPatch(missing)),
          FileReport(desk.show.import.ImportTimeLines(missing, false))}) {
        EXPECT_FALSE(report.ok);
        EXPECT_FALSE(report.error.isEmpty());
    }
    EXPECT_EQ(DescribeShow(Content()), before);
}

TEST_F(Import, EffectsStayEffectsWhereTheSameFixturesAre) {
    // Adds a scene with one step that belongs to the effect. Fixtures and cells are filled in
    // before the effect is moved into the scene; from then on it is reached through the reference.
    const auto addEffect = [this](const QString &name, std::unique_ptr<CEffect> made, const QVector<int> &fixtures) {
        for (const int index : fixtures) {
            made->fixtures.push_back({Content().fixtures.At(index), true});
            made->cells.push_back({Content().fixtures.At(index), 0, true});
        }
        CScene &scene = desk.AddScene(name);
        CEffect &effect = *scene.effects.Append(std::move(made));
        scene.steps.Append(std::make_unique<CStepRenderer>(scene, 0, 100, effect));
    };
    auto wave = std::make_unique<CCurveEffect>(1000);
    wave->channels.resize(1);
    wave->channels[0].active = true;
    // Taking the type from the first channel of the fixture's own profile makes sure that the wave
    // has a channel to drive.
    wave->channels[0].channelType = Content().fixtures.At(0)->profile->GetChannel(0)->type;
    addEffect("Wave", std::move(wave), {0});
    auto film = std::make_unique<CMatrixVideoEffect>();
    film->SetMatrix(Content().matrices.At(0));
    // Fixtures 4 and 5 are the two cells of the matrix, at addresses 100 and 101 of universe 3.
    addEffect("Film", std::move(film), {4, 5});
    Save();

    // In the first round the patch is imported beforehand, so the fixtures match and both effects
    // survive. In the second, a fixture with another profile stands at address 10 and there is no
    // matrix: the curve scene still has its step on address 10, but neither effect is kept.
    for (const bool samePatch : {true, false}) {
        SCOPED_TRACE(samePatch);
        desk.show.NewShow();
        if (samePatch) {
            ASSERT_TRUE(desk.show.import.ImportPatch(path).ok);
        } else {
            desk.AddFixture(GenericProfile::Rgbw, 0, 10);
        }
        const ScenesReport report = desk.show.import.ImportScenes(path);
        QVector<bool> chosen;
        for (const QString &name : report.names) {
            chosen.append(name == "Wave" || name == "Film");
        }
        desk.show.import.FinishImportScenes(chosen, false);
        const CScene &curves = SceneOf(0, 0), &video = SceneOf(0, 1);
        EXPECT_EQ(curves.steps.At(0)->Writers()[0].Fixture().Address(), 10);
        EXPECT_EQ(curves.steps.At(0)->effect, curves.effects.At(0));
        ASSERT_EQ(curves.effects.Count(), samePatch ? 1 : 0);
        ASSERT_EQ(video.effects.Count(), samePatch ? 1 : 0);
        if (!samePatch) {
            continue;
        }
        EXPECT_EQ(curves.effects.At(0)->fixtures[0].fixture, Content().addressFixtures[0][10]);
        EXPECT_EQ(video.effects.At(0)->Matrix(), Content().matrices.At(0));
        EXPECT_EQ(video.effects.At(0)->cells[1].fixture, Content().addressFixtures[3][101]);
    }
}

TEST_F(Import, TimeLinesGoOnBehindTheOwnOnesOrReplaceThemAndPlayTheScenesOfTheSameNames) {
    Save();
    CTimeLineSet &set = Content().timeLineSet;
    set.timeLines[0].length = 1000;
    // The comma operator drops the result of the first call, so wanted is the second scene of the
    // first page. In the file, the scene of that name is the first on the second page, which is
    // where Other is here. A match by name and a match by place thus lead to different scenes.
    CScene &wanted = (desk.AddScene("First"), desk.AddScene("On page 2")), &other = desk.AddScene("Other", 1);
    const auto sceneOf = [&set](size_t timeLine) { return set.timeLines.at(timeLine).tracks.at(0).blocks.at(0).scene; };

    TimeLineReport report = desk.show.import.ImportTimeLines(path, true);
    ASSERT_TRUE(report.ok);
    EXPECT_EQ(report.missing, QStringList());
    ASSERT_EQ(set.timeLines.size(), 2u);
    // The first time line of the file goes on behind the own one, so the lengths add up.
    EXPECT_EQ(set.timeLines[0].length, 1000 + CTimeLineData().length);
    // Refers into the vector and is used as long as imports append, which keeps both elements. It
    // is no longer used after the import that replaces the time lines.
    const CTimeLineData &finale = set.timeLines[1];
    EXPECT_EQ(finale.name, "Finale");
    EXPECT_EQ(finale.length, 60000);
    EXPECT_FALSE(finale.lock) << "how its window was set stays behind";
    EXPECT_EQ(finale.markers.size(), 2u);
    EXPECT_EQ(sceneOf(1), &wanted);
    EXPECT_EQ(finale.tracks[0].blocks[0].page, Content().pages.At(0));
    EXPECT_EQ(finale.tracks[0].blocks[1].scene, nullptr);

    // The same file once more: everything new is shifted by the 60000 that the time line was long.
    // The film starts at 100 + 60000 = 60100 and the marker from 700 lands at 60700, while the
    // length of the film stays 800.
    ASSERT_TRUE(desk.show.import.ImportTimeLines(path, true).ok);
    ASSERT_EQ(set.timeLines.size(), 2u);
    EXPECT_EQ(finale.length, 120000);
    ASSERT_EQ(finale.tracks.size(), 4u);
    EXPECT_EQ(finale.tracks[2].blocks[1].start, 65000);
    EXPECT_LE(finale.tracks[2].blocks[1].stop, 0) << "it has no end";
    const CTimeBlockData &film = finale.tracks[3].blocks[0];
    EXPECT_EQ(std::tuple(film.start, film.stop, film.length), std::tuple(60100, 60900, 800));
    EXPECT_EQ(finale.markers.at(3).time, 60700);

    // Without a scene of the right name, the search falls back to the place, the first scene of
    // the second page, and the name is reported as missing.
    wanted.name = "Renamed";
    set.currentTab = 1;
    // Buttons that go to markers: those of the same names are elsewhere afterwards, or nowhere.
    set.timeLines[0].markers = {finale.markers[1], finale.markers[0], finale.markers[0]};
    set.timeLines[0].markers[2].name = "Only here";
    std::vector<CTriggerButtonData *> buttons;
    for (int marker = 0; marker < 3; ++marker) {
        buttons.push_back(&desk.Page().AddTriggerButton("Go"));
        std::tie(buttons.back()->timeLineIndex, buttons.back()->markerIndex) = std::pair(0, marker);
    }
    report = desk.show.import.ImportTimeLines(path, false);
    ASSERT_TRUE(report.ok);
    EXPECT_EQ(report.missing, QStringList("On page 2"));
    ASSERT_EQ(set.timeLines.size(), 2u);
    EXPECT_EQ(sceneOf(1), &other) << "it has the same number";
    for (const auto &[button, place] : {std::pair(0, std::pair(1, 1)), {1, {1, 0}}, {2, {-1, -1}}}) {
        EXPECT_EQ(std::pair(buttons[size_t(button)]->timeLineIndex, buttons[size_t(button)]->markerIndex), place)
            << button;
    }
    // The file holds tab 1 and onTop = false, so these two values show that the window settings
    // are not read from it.
    EXPECT_EQ(set.currentTab, 0);
    EXPECT_TRUE(set.onTop);

    QFile empty(desk.Path("empty.ol3"));
    ASSERT_TRUE(empty.open(QIODevice::WriteOnly));
    empty.write("<VNFile/>");
    // Closing writes out what is still buffered, so the import finds the whole text.
    empty.close();
    ASSERT_TRUE(desk.show.import.ImportTimeLines(empty.fileName(), false).ok);
    EXPECT_EQ(set.timeLines.size(), 2u) << "nothing to put in their place";
}

TEST_F(Import, ATriggerButtonGoesOnStartingItsOwnSong) {
    using Place = std::pair<int, int>;  // time line and marker
    using Marker = std::pair<int, const char *>;
    using Song = std::pair<const char *, std::vector<Marker>>;
    // Solo occurs in both songs, so the marker's name alone does not tell which song is meant.
    const Song first{"First", {{0, "Intro"}, {5, "Solo"}}}, second{"Second", {{0, "Intro"}, {9, "Solo"}}};
    // Songs called New count as having no name in the cases below and are matched by their number,
    // so {1, 0} stays {1, 0}.
    const Song empty{"New", {}}, unnamed{"Third", {{0, ""}, {4, "Solo"}, {5, ""}, {9, ""}}};
    // Place {0, 3} is the third Chorus. It leads to the third one again, which is at index 2 when
    // Solo is gone, or to the last one left when there are fewer.
    const Song chorus{"Fourth", {{0, "Chorus"}, {3, "Solo"}, {5, "Chorus"}, {9, "Chorus"}}};
    // A named marker is looked up in the song of the same name, or else in the one with the same
    // number. The renamed song therefore keeps its button, although the first song has a Solo too.
    // A marker that its song has lost is taken from another song, which gives {0, 1}; if no song
    // has it, the button gets {-1, -1}.
    const struct {
        const char *name;
        std::vector<Song> before;
        Place button;
        std::vector<Song> now;
        // Markers without a name go by time and then by number. Place {1, 2} lies at 5 seconds: it
        // follows the marker at that time, or else stays with the unnamed one at index 2. Other
        // songs are not searched for them, and {1, 3} finds nothing where two markers are left.
        Place expected;
    } cases[] = {
        {"the same songs", {first, second}, {1, 1}, {first, second}, {1, 1}},
        {"in another order", {first, second}, {1, 1}, {second, first}, {0, 1}},
        {"none has a name",
         {empty, {"New", second.second}},
         {1, 0},
         {{"New", first.second}, {"New", second.second}},
         {1, 0}},
        {"only one had none",
         {first, {"New", second.second}},
         {1, 0},
         {{"New", first.second}, {"New", second.second}},
         {1, 0}},
        {"renamed", {first, second}, {1, 1}, {first, {"2nd", second.second}}, {1, 1}},
        {"its marker has moved elsewhere", {first, second}, {1, 1}, {first, {"Second", {{0, "Intro"}}}}, {0, 1}},
        {"it is gone", {first, second}, {1, 1}, {{"First", {{0, "Intro"}}}, empty}, {-1, -1}},
        {"the third of a name", {chorus}, {0, 3}, {{"Fourth", {{0, "Chorus"}, {1, "Chorus"}, {2, "Chorus"}}}}, {0, 2}},
        {"fewer of a name", {chorus}, {0, 3}, {{"Fourth", {{0, "Chorus"}, {3, "Solo"}, {5, "Chorus"}}}}, {0, 2}},
        {"the time", {first, unnamed}, {1, 2}, {{"First", {{5, ""}}}, {"Third", {{0, ""}, {2, ""}, {5, ""}}}}, {1, 2}},
        {"the number",
         {first, unnamed},
         {1, 2},
         {{"First", {{5, ""}}}, {"Third", {{0, ""}, {1, "Solo"}, {6, ""}}}},
         {1, 2}},
        {"its song is gone", {first, unnamed}, {1, 2}, {{"First", {{0, ""}, {1, ""}}}}, {-1, -1}},
        {"no such number", {first, unnamed}, {1, 3}, {first, {"Third", {{0, ""}, {6, ""}}}}, {-1, -1}},
    };
    const auto setSongs = [this](const std::vector<Song> &songs) {
        std::vector<CTimeLineData> &timeLines = Content().timeLineSet.timeLines;
        timeLines.clear();
        for (const auto &[name, markers] : songs) {
            // The reference holds while just the markers of this time line grow; the next
            // emplace_back() on timeLines may end it.
            CTimeLineData &timeLine = timeLines.emplace_back();
            timeLine.name = name;
            for (const auto &[seconds, label] : markers) {
                CTimeMarkerData &marker = timeLine.markers.emplace_back();
                // The table counts in seconds: 5 becomes 5000.
                marker.time = seconds * 1000;
                marker.name = label;
            }
        }
    };
    for (const auto &c : cases) {
        // The songs of now have to be in place before Save(), which writes them to the file and
        // starts a new show. That show then gets the songs of before and the button, and the
        // import replaces those songs with the saved ones.
        setSongs(c.now);
        Save();
        setSongs(c.before);
        CTriggerButtonData &button = desk.Page().AddTriggerButton("Go");
        std::tie(button.timeLineIndex, button.markerIndex) = c.button;
        ASSERT_TRUE(desk.show.import.ImportTimeLines(path, false).ok);
        EXPECT_EQ(Place(button.timeLineIndex, button.markerIndex), c.expected) << c.name;
    }
}
