/*
 * Checks that saving gives way to playback and writes only what belongs to the show. Save and
 * BuildShowDocument call a function again and again while they collect the content, and the tests
 * tick or count in it. The result of the writing comes later through the event loop, or from Wait.
 */
#include <gtest/gtest.h>

#include <QCoreApplication>
#include <QTest>

#include "common/files/vn_file.h"
#include "tarvik/document/show_file.h"
#include "tests/tarvik/document/effect_fixtures.h"
#include "tests/tarvik/document/full_show.h"

TEST(SavingShow, TheShowPlaysOnWhileItIsSaved) {
    FullShow desk;
    CPage &page = desk.Page(0);
    CScene &scene = *page.scenes.At(1);
    scene.loops = 1;
    ASSERT_TRUE(desk.Start(scene));
    int ticks = 0, reports = 0;
    FileReport report;
    desk.show.saver.Save(
        desk.Path("playing.ol3"),
        [&] {
            EXPECT_TRUE(desk.show.AreScenesLocked());
            // Takes the playing scene out at the first breath, in the middle of the save. Its
            // entry may go, but the scene itself has to stay in the list that is being written.
            page.RemoveSceneLinks(scene, false);
            desk.Tick();
            ++ticks;
        },
        [&](const FileReport &written) {
            report = written;
            ++reports;
        });
    EXPECT_GT(ticks, page.scenes.Count() + 5) << "between scenes, steps and sections";
    EXPECT_EQ(page.scenes.Count(), 2) << "no scene goes while it is written";
    EXPECT_TRUE(desk.show.Content().playingEntries.isEmpty()) << "but it may end";
    EXPECT_FALSE(desk.show.AreScenesLocked());
    EXPECT_TRUE(QTest::qWaitFor([&] { return reports > 0; }));
    EXPECT_TRUE(report.ok) << report.error.toStdString();
    EXPECT_TRUE(desk.show.saver.Wait().ok);
    // Gives a second report the chance to arrive, so that the count below would show it.
    QCoreApplication::processEvents();
    EXPECT_EQ(reports, 1);
    EXPECT_TRUE(desk.show.LoadFromFile(desk.Path("playing.ol3")).ok);
}

TEST(SavingShow, ManyFixturesAndAnEffectOnThemHoldNoTickUp) {
    constexpr int kFixtures = 1000;
    // 170 lamps of three channels fit into a universe of 512, so 1000 of them need six.
    ShowBuilder desk(6);
    const std::vector<CFixture *> fixtures = desk.AddFixtures(GenericProfile::Rgb, kFixtures);
    desk.Select({fixtures.begin(), fixtures.end()});
    auto effect = MakeStillColor({1, 2, 3, 0}, 100000);
    desk.show.effectBinding.BindEffect(*effect);
    // Cloned first, since the next line gives the original away.
    CEffectScene &source = AddEffectScene(desk, CloneEffect(effect.get()));
    desk.show.effectSteps.ComputeEffect(std::move(effect), desk.AddScene(), 0);
    ASSERT_TRUE(desk.show.effectPlayback.StartEffectScene(&source));
    desk.Tick();
    int breaths = 0;
    BuildShowDocument(desk.show, [&] { ++breaths; });
    EXPECT_GT(breaths, 6 * kFixtures) << "once for each fixture, wherever it is listed";
}

TEST(SavingShow, AUniverseThatASceneHasLeftIsForgotten) {
    ShowBuilder desk;
    ChannelMarks &active = desk.AddScene("Moved", 0).active;
    const auto content = [&] { return BuildShowDocument(desk.show, [] {}).file->GetXml(0); };
    const QByteArray before = content();
    active.Set(3, 7);
    EXPECT_NE(content(), before);
    // The mark is gone, but the bytes are equal only if no empty entry for universe 3 is written.
    active.Set(3, 7, false);
    EXPECT_EQ(content(), before) << "else the show differs from the one that is opened again";
}
