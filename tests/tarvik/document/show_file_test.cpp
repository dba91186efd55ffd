/*
 * Saves shows to temporary folders, opens them again and compares what comes back. Shows are
 * turned into lists of text lines, so that a lost or changed value appears in the failure message.
 * Other tests alter the saved XML or move files between folders to see what loading does with
 * missing triggers, pictures and fixtures, or with more universes than the desk has. Loading
 * replaces the content of the show, so pages, scenes and fixtures are fetched again after it.
 */
#include <gtest/gtest.h>

#include <QFile>
#include <QTemporaryDir>

#include "common/base/password.h"
#include "tarvik/document/sections/patch_section.h"
#include "tarvik/document/show_file.h"
#include "tarvik/document/tarvik_file.h"
#include "tarvik/effects/effect_scene.h"
#include "tarvik/model/fixtures/group.h"
#include "tarvik/model/pages/triggers_file.h"
#include "tests/tarvik/document/full_show.h"
#include "tests/tarvik/document/show_text.h"

namespace {

/// Lines that both lists have at the same place.
QStringList Alike(const QStringList &a, const QStringList &b) {
    // Compares line by line at the same place, up to the end of the shorter list. Held against a
    // fresh object, a line in the result is a value still at its default, whose loss a test
    // couldn't notice.
    QStringList alike;
    for (int i = 0; i < a.size() && i < b.size(); ++i) {
        if (a[i] == b[i]) {
            alike += a[i];
        }
    }
    return alike;
}

/// Lines of the first list that the second doesn't have.
QStringList Missing(const QStringList &list, const QStringList &other) {
    // Looks for the text anywhere in the other list, so neither order nor repetition counts here;
    // a test that cares about them has to compare the lists themselves.
    QStringList missing;
    for (const QString &line : list) {
        if (!other.contains(line)) {
            missing += line;
        }
    }
    return missing;
}

FileReport Save(CShow &show, const QString &path) {
    show.saver.Save(path, {}, {});
    // The report comes from Wait, so a test goes on to read the file only after the save has
    // ended.
    return show.saver.Wait();
}

bool SaveAndOpen(CShow &show, const QString &path) {
    // The file isn't opened when saving failed, so an older file of that name can't make the test
    // pass.
    return Save(show, path).ok && show.LoadFromFile(path).ok;
}

QByteArray Content(const QString &path) {
    QFile file(path);
    // A file that can't be opened gives empty content, so a check that something is absent needs a
    // successful save before it.
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

bool Write(const QString &path, const QByteArray &content) {
    QFile file(path);
    // A write that stops early counts as a failure too.
    return file.open(QIODevice::WriteOnly) && file.write(content) == content.size();
}

QStringList SectionsOf(const QString &path) {
    CTarvikFile file;
    QStringList names;
    file.Load(path);
    // An empty name selects the child at that index whatever it is called. The step back with
    // \"..\" is needed, or the next index would be looked up inside that child.
    for (int i = 0; file.SelectElement({}, i); ++i) {
        names += file.ElementName();
        file.SelectElement("..");
    }
    return names;
}

}  // namespace

TEST(ShowFile, KeepsEveryValue) {
    FullShow desk;
    const ShowContent &content = desk.show.Content();
    // Only values that differ from the default show whether they were kept.
    EXPECT_EQ(Alike(DescribeScene(*content.pages.At(0)->scenes.At(0)), DescribeScene(CScene("New"))), QStringList());
    EXPECT_EQ(Alike(DescribeButton(*content.pages.At(1)->buttons.At(0)), DescribeButton(CTriggerButtonData("New"))),
              QStringList());
    EXPECT_EQ(Alike(DescribeEffectScene(*content.effectScenes.At(0)), DescribeEffectScene(CEffectScene("New"))).size(),
              1)
        << "the triggers of the slider, which only preset effects have";
    EXPECT_EQ(Alike(DescribeGroup(*content.groups.At(1)), DescribeGroup(CGroup("New"))), QStringList());
    EXPECT_EQ(Alike(DescribeTimeLine(content.timeLineSet.timeLines[1]), DescribeTimeLine({})), QStringList());
    EXPECT_EQ(Alike(DescribeChannel(*content.customChannels.At(1)), DescribeChannel(CCustomChannel(0))), QStringList());

    const QStringList before = DescribeShow(content);
    ASSERT_TRUE(SaveAndOpen(desk.show, desk.Path("full.ol3")));
    const QStringList after = DescribeShow(desk.show.Content());
    EXPECT_EQ(Missing(before, after), QStringList()) << "lost";
    EXPECT_EQ(Missing(after, before), QStringList()) << "new";
    // The two checks above name the lines that differ; this one also catches lines in another
    // order or number.
    EXPECT_TRUE(before == after);
    EXPECT_EQ(desk.show.Content().showVersion, "1.7.8");

    // What was read must be written alike, too.
    ASSERT_TRUE(SaveAndOpen(desk.show, desk.Path("full.ol3")));
    // Compared with the description from before the first save, so small losses that add up over
    // two rounds would show.
    EXPECT_EQ(Missing(before, DescribeShow(desk.show.Content())), QStringList());
}

/// Their ports get universes of their own as soon as there are more.
TEST(ShowFile, TellsForHowManyUniversesItsNodesWereAlsoWithoutAScene) {
    const QTemporaryDir folder;
    ShowBuilder desk;
    // A node without any scene or live level: the file still has to tell the number of universes.
    desk.show.Content().artNetNodes = QStringList("node");
    ASSERT_TRUE(SaveAndOpen(desk.show, folder.filePath("patched.ol3")));
    EXPECT_EQ(desk.show.Content().savedUniverses, desk.show.UniverseCount());
}

TEST(ShowFile, KeepsLiveLevelsAndWhatPlays) {
    FullShow desk;
    CScene &plain = *desk.show.Content().pages.At(0)->scenes.At(1);
    ASSERT_TRUE(desk.Start(plain));
    desk.Tick();
    desk.show.edit.SetLiveLevel(1, 100, 55);
    // A live level of 0 can't be told from no level by its value, so the file must keep the mark:
    // channel 10 comes back marked and its neighbour 11 doesn't.
    desk.show.edit.SetLiveLevel(0, 10, 0);
    desk.show.Content().triggerPath = desk.Path("desk.olt");
    ASSERT_TRUE(SaveAndOpen(desk.show, desk.Path("live.ol3")));

    EXPECT_EQ(desk.show.Content().savedUniverses, desk.show.UniverseCount());
    EXPECT_EQ(desk.show.layers.liveLevels[1][100], 55);
    EXPECT_EQ(desk.show.layers.liveMarks[1][100], 1);
    EXPECT_EQ(desk.show.layers.liveMarks[0][10], 1);
    EXPECT_EQ(desk.show.layers.liveMarks[0][11], 0);
    EXPECT_EQ(desk.show.Content().triggerPath, desk.Path("desk.olt"));
    // Opening the show and starting its scenes are separate steps; the scene that played during
    // the save is started by this call.
    desk.show.StartSavedScenes();
    ASSERT_EQ(desk.show.Content().playingEntries.size(), 1);
    EXPECT_EQ(desk.show.Content().playingEntries[0]->scene->name, "Plain");
    EXPECT_EQ(desk.show.Content().allFixturesGroup->selectedFixtures.size(), 2);

    // The same file again, now with the option off: it names the scene as before, but nothing may
    // start.
    desk.options.startScenes = false;
    ASSERT_TRUE(desk.show.LoadFromFile(desk.Path("live.ol3")).ok);
    desk.show.StartSavedScenes();
    EXPECT_TRUE(desk.show.Content().playingEntries.isEmpty());
}

TEST(ShowFile, TheTriggersTravelWithItsFolder) {
    FullShow desk;
    const QDir here(desk.Path("")), there(desk.Path("there"));
    ASSERT_TRUE(here.mkpath("there"));
    // One trigger file is named like the show and the other isn't, which decides whether the copy
    // beside the show is preferred.
    for (const char *name : {"show.olt", "keys.olt"}) {
        desk.show.triggers.AddChannelTrigger(0, 1).SetShortCut("A");
        desk.show.Content().triggerPath = here.filePath(name);
        ASSERT_TRUE(desk.show.triggers.BuildFile()->Save(here.filePath(name), true));
        ASSERT_TRUE(Save(desk.show, here.filePath("show.ol3")).ok);
        const auto open = [&] {
            const FileReport report = desk.show.LoadFromFile(there.filePath("show.ol3"));
            EXPECT_TRUE(report.ok);
            // The show opens even when its triggers are missing, so ok says nothing about them.
            // The error text is searched for the name of the trigger file.
            return report.error.contains(name);  // it misses some media, too
        };
        // QFile::copy doesn't overwrite, so the copy from the round before has to go first.
        QFile::remove(there.filePath("show.ol3"));
        ASSERT_TRUE(QFile::copy(here.filePath("show.ol3"), there.filePath("show.ol3")));
        ASSERT_TRUE(QFile::copy(here.filePath(name), there.filePath(name)));
        EXPECT_FALSE(open());
        // Both trigger files exist here. The one named like the show is taken from the new folder,
        // while keys.olt keeps its old path.
        EXPECT_EQ(desk.show.Content().triggerPath, (name[0] == 's' ? there : here).filePath(name)) << "may be shared";

        ASSERT_TRUE(QFile::remove(here.filePath(name)));
        // With the file gone from its old place, the copy in the show's own folder is found,
        // whatever its name.
        EXPECT_FALSE(open());
        EXPECT_EQ(desk.show.Content().triggerPath, there.filePath(name));
        EXPECT_TRUE(desk.show.triggers.FindChannelTrigger(0, 1));
        ASSERT_TRUE(QFile::remove(there.filePath(name)));
        // Now neither place has the file: the show still opens, but the report names what is
        // missing.
        EXPECT_TRUE(open());
    }
}

TEST(ShowFile, ItsPicturesTravelWithItsFolder) {
    ShowBuilder desk;
    ShowContent &made = desk.show.Content();
    made.customChannels.Append(std::make_unique<CCustomChannel>(CCustomChannel::Dmx));
    desk.Page().drawPicture = made.allFixturesGroup->drawImageBack = true;
    desk.AddScene().button.defaultPicture = false;
    // Gathers the four paths afresh on every call, because the pointers into the content from
    // before loading are no use afterwards.
    const auto pictures = [&desk] {
        const ShowContent &content = desk.show.Content();
        CPage &page = *content.pages.At(0);
        return std::vector<QString *>{&page.picture, &page.scenes.At(0)->button.picture,
                                      &content.allFixturesGroup->imageBack, &content.customChannels.At(0)->picture};
    };
    const QTemporaryDir folder;
    // Plain text will do, as the search goes by the file's name and doesn't need an image that can
    // be decoded.
    ASSERT_TRUE(Write(folder.filePath("stage.png"), "a picture"));
    for (QString *picture : pictures()) {
        *picture = "/gone/stage.png";
    }
    ASSERT_TRUE(SaveAndOpen(desk.show, folder.filePath("Tour.ol3")));
    for (const QString *picture : pictures()) {
        // The saved path leads nowhere, so its file name is looked up in the folder of the show.
        EXPECT_EQ(*picture, folder.filePath("stage.png"));
    }
}

TEST(ShowFile, AShowThatCantBeReadLeavesTheOpenOnePlaying) {
    FullShow desk;
    CFixture &far = desk.AddFixture(GenericProfile::Rgb, 3, 200);
    ASSERT_TRUE(Save(desk.show, desk.Path("great.ol3")).ok);
    CTarvikFile great;
    ASSERT_TRUE(great.Load(desk.Path("great.ol3")));
    // The file is read through CTarvikFile to get its XML and is written back unpacked. The id in
    // the pattern makes sure that this one fixture is moved, from universe 3 to 8.
    const QByteArray xml = great.GetXml(0).replace("VNUniverse=\"3\" VNId=\"" + QByteArray::number(far.id) + '"',
                                                   "VNUniverse=\"8\" VNId=\"" + QByteArray::number(far.id) + '"');
    ASSERT_TRUE(Write(desk.Path("great.ol3"), xml));
    // Half of the text leaves elements open, so it can't be parsed.
    ASSERT_TRUE(Write(desk.Path("broken.ol3"), xml.left(xml.size() / 2)));

    CScene &scene = *desk.show.Content().pages.At(0)->scenes.At(1);
    ASSERT_TRUE(desk.Start(scene));
    desk.Tick(25, 4);
    const QStringList before = DescribeShow(desk.show.Content());
    desk.show.Content().triggerPath = "mine.olt";

    for (const char *name : {"missing.ol3", "broken.ol3"}) {
        const FileReport report = desk.show.LoadFromFile(desk.Path(name));
        EXPECT_FALSE(report.ok) << name;
        EXPECT_FALSE(report.error.isEmpty()) << name;
        EXPECT_FALSE(desk.desk.state.restartRequired);
    }
    // Universes count from 0, so a fixture in number 8 needs nine. The show isn't opened; the
    // option is raised to 9 and a restart is asked for, which the unreadable files above must not
    // do.
    EXPECT_FALSE(desk.show.LoadFromFile(desk.Path("great.ol3")).ok);
    EXPECT_TRUE(desk.desk.state.restartRequired);
    EXPECT_EQ(desk.options.nbUniverses, 9);
    EXPECT_EQ(CountUniverses(desk.Path("great.ol3")), 9);

    EXPECT_EQ(DescribeShow(desk.show.Content()), before);
    EXPECT_EQ(desk.show.Content().triggerPath, "mine.olt");
    // The scene started before the failed attempts must still be playing and sending light.
    desk.Tick();
    EXPECT_EQ(desk.show.Content().playingEntries.size(), 1);
    EXPECT_GT(desk.Output(0, 10), 0);
}

TEST(ShowFile, AShowOfTheLightEditionHasNoTriggerFile) {
    FullShow desk;
    desk.show.Content().triggerPath = "last.olt";
    // The smallest file that opens: it has no pages or fixtures, and the show still ends up with
    // one page.
    ASSERT_TRUE(Write(desk.Path("light.ol2"), "<VNFile Version=\"2.0\"/>"));
    ASSERT_TRUE(desk.show.LoadFromFile(desk.Path("light.ol2")).ok);
    // The path belonged to the show before and must not stay with the new one.
    EXPECT_EQ(desk.show.Content().triggerPath, "");
    EXPECT_EQ(desk.show.Content().pages.Count(), 1);
    EXPECT_TRUE(desk.show.Content().fixtures.IsEmpty());
}

TEST(ShowFile, HoldsTheSectionsThatTheShowNeedsAndIsPackedUpTo16Universes) {
    // Seventeen universes have the numbers 0 to 16, so a fixture in 15 is still within the first
    // sixteen and one in 16 is the first beyond.
    ShowBuilder desk(17);
    QTemporaryDir folder;
    const QString path = folder.filePath("show.OL3");
    ASSERT_TRUE(SaveAndOpen(desk.show, path));
    const QStringList written = SectionsOf(path);
    for (const char *name : {"VNMasks", "VNPatch", "VNEffScenes"}) {
        EXPECT_FALSE(written.contains(name)) << name;
    }
    EXPECT_EQ(written.mid(0, 4), QStringList({"VNParams", "VNGroups", "VNPages", "VNFadingButs"}));

    desk.AddFixture(GenericProfile::Rgb, 15, 0);
    ASSERT_TRUE(Save(desk.show, path).ok);
    // A packed file doesn't begin with the XML root. The fixture in universe 16 then makes the
    // next save plain XML.
    EXPECT_FALSE(Content(path).startsWith("<VNFile"));
    desk.AddFixture(GenericProfile::Rgb, 16, 0);
    ASSERT_TRUE(Save(desk.show, path).ok);
    EXPECT_TRUE(Content(path).startsWith("<VNFile"));
}

TEST(ShowFile, StepsNameTheirFixturesOnceAndSkipThoseThatAreGone) {
    ShowBuilder desk;
    QTemporaryDir folder;
    const std::vector<CFixture *> pars = desk.AddFixtures(GenericProfile::Rgb, 3);
    CScene &scene = desk.AddScene();
    for (quint8 i = 0; i < 3; ++i) {
        // The first level is the number of the step, so levels read into the wrong step would
        // show.
        desk.AddStep(scene, 0, 100, {{*pars[0], {i, 1, 2}}, {*pars[1], {i, 3, 4}}, {*pars[2], {i, 5, 6}}});
    }
    // A single channel without a profile, here channel 17 of universe 2. It has no id of its own
    // and is written as -1, universe and channel.
    scene.steps.At(2)->AddWriter(*desk.show.patch.GetChannelFixture(2, 17)).SetLevel(0, 77);
    const QString path = folder.filePath("steps.ol3");
    ASSERT_TRUE(Save(desk.show, path).ok);

    CTarvikFile file;
    ASSERT_TRUE(file.Load(path));
    QStringList ids;
    for (const char *name : {"VNPages", "VNPage", "VNScenes", "VNScene", "VNSteps"}) {
        ASSERT_TRUE(file.SelectElement(name)) << name;
    }
    for (int i = 0; file.SelectElement("VNStep", i); ++i) {
        // Stays in place when the step has no SIds, which is how a step with the same fixtures as
        // the one before it is stored.
        QString text = "same";
        ASSERT_TRUE(file.SelectElement("SData"));
        file.ReadString("SIds", text);
        ids += text;
        // Two steps up, from SData past VNStep to VNSteps, where the next index is counted.
        file.SelectElement("..");
        file.SelectElement("..");
    }
    EXPECT_EQ(ids, QStringList({"1|3|2|3|3|3", "same", "1|3|2|3|3|3|-1|2|17"}));

    // Without fixture 2, its levels belong to nobody; the others keep theirs.
    const QByteArray xml = file.GetXml(0).replace("VNId=\"2\"", "VNId=\"22\"");
    ASSERT_TRUE(Write(path, xml));
    ASSERT_TRUE(desk.show.LoadFromFile(path).ok);
    const CScene &read = *desk.show.Content().pages.At(0)->scenes.At(0);
    ASSERT_EQ(read.steps.Count(), 3);
    for (int i = 0; i < 3; ++i) {
        const auto writers = read.steps.At(i)->Writers();
        // Fixtures 1 and 3 remain in each step, and the third step has the single channel as well.
        ASSERT_EQ(writers.size(), i == 2 ? 3u : 2u);
        EXPECT_EQ(writers[1].Fixture().id, 3);
        EXPECT_EQ(writers[1].Level(0), i);
        // The levels of the missing fixture must be skipped and not handed on: fixture 3 reads its
        // own 6, where a shift would give it the 4 of fixture 2.
        EXPECT_EQ(writers[1].Level(2), 6);
    }
    EXPECT_EQ(read.steps.At(2)->Writers()[2].Level(0), 77);
}

TEST(ShowFile, ProtectsPasswordsThatOlderFilesHoldInTheClear) {
    FullShow desk;
    CScene &scene = *desk.show.Content().pages.At(0)->scenes.At(0);
    CTriggerButtonData &button = *desk.show.Content().pages.At(1)->buttons.At(0);
    // Puts plain text into the fields, as an older file would; saving has to turn it into
    // something that MatchesPassword accepts.
    scene.password = button.password = "open sesame";
    ASSERT_TRUE(SaveAndOpen(desk.show, desk.Path("safe.ol3")));
    CTarvikFile file;
    ASSERT_TRUE(file.Load(desk.Path("safe.ol3")));
    // Searches the XML and not the file itself, since packed content wouldn't show the word in
    // either case.
    EXPECT_FALSE(file.GetXml(0).contains("sesame"));
    EXPECT_TRUE(MatchesPassword("open sesame", desk.show.Content().pages.At(0)->scenes.At(0)->password));
    EXPECT_TRUE(MatchesPassword("open sesame", desk.show.Content().pages.At(1)->buttons.At(0)->password));
}

TEST(ShowFile, The3DPatchPlacesMatrixCellsAndNamesChangesOnce) {
    FullShow desk;
    ShowContent &content = desk.show.Content();
    content.fixtures.At(5)->updated = true;
    // Writing the patch clears the mark of the change: the first document says 1 for the fixture
    // and the second, made from the same content, says 0.
    for (const char *updated : {"1", "0"}) {
        CTarvikFile file;
        file.NewPatch3DDocument();
        Write3DPatch(file, content);
        const QByteArray xml = file.GetXml(0);
        EXPECT_TRUE(xml.contains(QByteArray("VNPosX=\"1\" VNPosY=\"0\" VNUpdated=\"") + updated)) << xml.constData();
        EXPECT_FALSE(xml.contains("VNGroupParams"));
    }
}
