/*
 * Plays scenes and effects in shows built in memory and checks what the lamps get when such a show
 * is saved, opened, restarted or brought to its end. The builder adds lamps and scenes, Start and
 * Tick let them play, and Output reads the level of one channel. Opening is LoadFromFile, followed
 * by StartSavedScenes as a step of its own. References to scenes and lamps belong to the content
 * they were made in, so once another file is open the tests read only levels and messages.
 */
#include <gtest/gtest.h>

#include <QTemporaryDir>

#include "tarvik/document/show.h"
#include "tarvik/model/fixtures/group.h"
#include "tests/tarvik/document/effect_fixtures.h"

TEST(Show, AFileThatCannotBeReadLeavesTheShowAsItWasAndPlaying) {
    ShowBuilder desk;
    CFixture &fixture = desk.AddFixture(GenericProfile::Dimmer, 0, 0);
    CScene &scene = desk.AddScene();
    desk.AddStep(scene, 0, 1000, {{fixture, {150}}});
    desk.Start(scene);
    desk.Tick(25, 3);
    ASSERT_EQ(desk.Output(0, 0), 150);
    // Comparing addresses shows that the content itself wasn't exchanged; equal levels alone could
    // also come from a rebuilt show.
    const ShowContent *content = &desk.show.Content();

    const FileReport report = desk.show.LoadFromFile("/nowhere/at all.ol3");
    EXPECT_FALSE(report.ok);
    EXPECT_EQ(&desk.show.Content(), content);
    desk.Tick(25, 3);
    EXPECT_EQ(desk.Output(0, 0), 150);
}

TEST(Show, AReopenedShowHasTheLightWithWhichItWasSaved) {
    ShowBuilder desk;
    const std::vector<CFixture *> lamps = desk.AddFixtures(GenericProfile::Rgb, 6);
    const auto addScene = [&](const char *name, quint8 level, int first, int last) -> CScene & {
        CScene &scene = desk.AddScene(name);
        for (int i = first; i <= last; ++i) {
            desk.AddStep(scene, 0, 1000, {{*lamps[size_t(i)], {level}}});
        }
        return scene;
    };
    // The last one that starts is seen, and most of them would release the others.
    CScene &top = addScene("Top", 10, 0, 0), &bottom = addScene("Bottom", 20, 0, 0),
           &middle = addScene("Middle", 30, 0, 0);
    CScene &leaving = addScene("Leaving", 40, 5, 5);
    // Far longer than the three ticks of 25 after its stop, so this scene is still fading out when
    // the show is saved.
    leaving.fadeOut = 60000;
    const auto startEffect = [&](quint8 red, const QVector<CFixture *> &fixtures) -> CEffectScene & {
        CEffectScene &source = AddEffectScene(desk, MakeStillColor({red, 0, 0, 0}, 100000));
        desk.Select(fixtures);
        EXPECT_TRUE(desk.show.effectPlayback.StartEffectScene(&source));
        desk.Tick();
        return source;
    };
    desk.Start(leaving);
    desk.Start(bottom);
    CEffectScene &wide = startEffect(50, {lamps[0], lamps[1], lamps[2], lamps[3]});
    desk.Start(middle);
    desk.Start(top);
    startEffect(60, {lamps[1]});
    // Starting and stopping an effect go by the selection: only lamp 2 leaves the wide effect
    // here, hence the 0 beside the 50 of lamp 3 below.
    desk.Select({lamps[2]});
    desk.show.effectPlayback.StopEffectScene(wide, false);
    desk.Page().StopScene(leaving, StopFlag::Fade);
    // Set only now that all of them play, so the starts above released nothing by it. The file
    // says All, though, and the restart has to bring them back side by side all the same.
    top.release = bottom.release = middle.release = Release::All;
    desk.Tick(25, 3);
    const auto light = [&desk] {
        std::vector<int> levels;
        // Lamp i begins at channel 3 * i, so these are the first channels of lamps 0 to 4. Lamp 0
        // shows the 10 of Top, which started after Middle and Bottom, and lamp 1 the 60 of the
        // later effect.
        for (int i = 0; i < 5; ++i) {
            levels.push_back(desk.Output(0, 3 * i));
        }
        return levels;
    };
    const std::vector<int> before = light();
    EXPECT_EQ(before, std::vector<int>({10, 60, 0, 50, 0}));

    const QTemporaryDir folder;
    desk.show.saver.Save(folder.filePath("evening.ol3"), {}, {});
    ASSERT_TRUE(desk.show.saver.Wait().ok);
    ASSERT_TRUE(desk.show.LoadFromFile(folder.filePath("evening.ol3")).ok);
    // Empties the list of messages, so that the last check sees only what StartSavedScenes
    // started.
    desk.desk.Take();
    desk.show.StartSavedScenes();
    desk.Tick(25, 3);
    EXPECT_EQ(light(), before);
    EXPECT_EQ(desk.Output(0, 15), 0) << "it had been told to leave";
    EXPECT_EQ(desk.desk.Take(),
              QStringList({"started Bottom", "started Effect 1", "started Middle", "started Top", "started Effect 2"}));
}

TEST(Show, ScenesThatPlayedWhenItWasSavedStartAgainIfTheUserWantsIt) {
    // An older file doesn't tell the order: the last of its list starts first.
    for (const auto &[wanted, order] : {std::pair(true, 1), {true, 0}, {false, 1}}) {
        ShowBuilder desk;
        desk.options.startScenes = wanted;
        CFixture &fixture = desk.AddFixture(GenericProfile::Rgb, 0, 0);
        CScene &first = desk.AddScene("First", 0);
        CScene &second = desk.AddScene("Second", 1);
        desk.AddStep(first, 0, 1000, {{fixture, {1, 1, 1}}});
        desk.AddStep(second, 0, 1000, {{fixture, {2, 2, 2}}});
        ShowContent &content = desk.show.Content();
        content.restartScenes.push_back({&desk.Page(0), &first, nullptr, order});
        content.restartScenes.push_back({&desk.Page(1), &second, nullptr, 0});
        content.restoreSelFixtures = {&fixture};

        desk.show.StartSavedScenes();
        EXPECT_EQ(desk.desk.Take(), wanted ? QStringList({"started Second", "started First"}) : QStringList());
        EXPECT_EQ(content.allFixturesGroup->selectedFixtures, QVector<CFixture *>{&fixture});
        EXPECT_TRUE(content.restoreSelFixtures.isEmpty());
        desk.show.StartSavedScenes();
        EXPECT_TRUE(desk.desk.Take().isEmpty());
    }
}

TEST(Playback, TheLastSceneOfAllPagesEndsIt) {
    ShowBuilder desk;
    CFixture &fixture = desk.AddFixture(GenericProfile::Dimmer, 0, 0);
    CScene &first = desk.AddScene("First", 0);
    CScene &second = desk.AddScene("Second", 1);
    for (CScene *scene : {&first, &second}) {
        desk.AddStep(*scene, 0, 1000, {{fixture, {50}}});
        ASSERT_TRUE(desk.Start(*scene));
    }
    desk.Tick();
    desk.Page(0).StopScene(first, {});
    EXPECT_FALSE(desk.Tick().playbackStopped);
    EXPECT_TRUE(desk.show.playback.playbackStarted);
    desk.Page(1).StopScene(second, {});
    const TickResult last = desk.Tick(25, 2);
    EXPECT_TRUE(last.playbackStopped);
    EXPECT_TRUE(last.scenesEnded);
    EXPECT_FALSE(desk.show.playback.playbackStarted);
    // The end is told once, not again in the next tick.
    EXPECT_FALSE(desk.Tick().playbackStopped);
}

TEST(Playback, TellsWhichScenesShareChannelsWithWhatPlays) {
    ShowBuilder desk;
    CFixture &left = desk.AddFixture(GenericProfile::Rgb, 0, 0);
    // Channels 10 to 12, clear of 0 to 2 of the left lamp, so the two scenes share none until the
    // mark set below.
    CFixture &right = desk.AddFixture(GenericProfile::Rgb, 0, 10);
    CScene &playing = desk.AddScene("Playing");
    CScene &edited = desk.AddScene("Edited");
    desk.AddStep(playing, 0, 1000, {{left, {9, 9, 9}}});
    desk.AddStep(edited, 0, 1000, {{right, {9, 9, 9}}});
    CPlayback &playback = desk.show.playback;
    EXPECT_FALSE(playback.IsEditedSceneOutput());
    desk.show.Content().editScene = &edited;
    EXPECT_TRUE(playback.IsEditedSceneOutput());

    // This lists the scene as playing without starting it, so playbackStarted has to be set by
    // hand.
    desk.Page().AddEntry(playing);
    playback.playbackStarted = true;
    EXPECT_TRUE(playback.IsScenePlaying(&playing));
    EXPECT_FALSE(playback.IsScenePlaying(&edited));
    EXPECT_FALSE(playback.IsScenePlaying(nullptr));
    EXPECT_TRUE(playback.IsEditedSceneOutput());
    desk.Select({&left});
    EXPECT_TRUE(playback.SelectionUsedByOtherScene(edited));
    EXPECT_FALSE(playback.SelectionUsedByOtherScene(playing));
    desk.Select({&right});
    EXPECT_FALSE(playback.SelectionUsedByOtherScene(edited));
    // Channel 2 is the last one of the left lamp, which Playing holds.
    edited.active.Set(0, 2);
    EXPECT_TRUE(playback.SceneUsedByOtherScene(edited));
    EXPECT_FALSE(playback.IsEditedSceneOutput());
}

TEST(Show, AnEffectStaysOverASceneWhateverEndsWhileTheyAreSaved) {
    const QTemporaryDir folder;
    const QString path = folder.filePath("playing.ol3");
    // Lets the first pass run. Its save then counts the real breaths, and the loop goes on until
    // the scene has ended once at each of them: with 8 breaths, last runs from 0 to 7.
    int breaths = 1;
    for (int last = 0; last < breaths; ++last) {
        ShowBuilder desk;
        const std::vector<CFixture *> lamps = desk.AddFixtures(GenericProfile::Rgb, 2);
        CScene &ending = desk.AddScene("Ending"), &under = desk.AddScene("Under");
        desk.AddStep(ending, 0, 1000, {{*lamps[1], {1, 1, 1}}});
        desk.AddStep(under, 0, 1000, {{*lamps[0], {200, 1, 1}}});
        desk.Start(ending);
        desk.Start(under);
        desk.Tick();
        desk.Select({lamps[0]});
        auto effect = MakeStillColor({50, 0, 0, 0}, 100000);
        desk.show.effectBinding.BindEffect(*effect);
        ASSERT_TRUE(desk.show.effectPlayback.StartEffectScene(&AddEffectScene(desk, std::move(effect))));
        desk.Tick();
        ASSERT_EQ(desk.Output(0, 0), 50);
        breaths = 0;
        const auto breathe = [&] {
            // With last = 2 this is true at the third breath only, so the scene ends just once in
            // each save.
            if (breaths++ == last) {
                desk.Page().StopScene(ending, StopFlag::Disarm);
                desk.Tick();
            }
        };
        desk.show.saver.Save(path, breathe, {});
        ASSERT_TRUE(desk.show.saver.Wait().ok);
        ASSERT_TRUE(desk.show.LoadFromFile(path).ok);
        desk.show.StartSavedScenes();
        desk.Tick();
        EXPECT_EQ(desk.Output(0, 0), 50) << last << " of " << breaths;
    }
}
