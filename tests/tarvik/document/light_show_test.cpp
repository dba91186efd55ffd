/*
 * Checks that shows in the older XML format can be opened and imported. LightShow builds one small
 * document, Write stores it through CVNFile in a temporary folder, and the tests hand the path to
 * LoadFromFile or to the two import calls. The outcome is read from the show's content, partly
 * through the text lines of DescribeShow. Since the tests share the document, a change to it has
 * to be followed in the lines, page names and counts expected below.
 */
#include <gtest/gtest.h>

#include <QFile>

#include "common/files/vn_file.h"
#include "common/profiles/profile_xml.h"
#include "tarvik/document/show_file.h"
#include "tarvik/effects/matrix.h"
#include "tarvik/model/fixtures/group.h"
#include "tests/tarvik/document/full_show.h"
#include "tests/tarvik/document/show_text.h"

namespace {

/// The element "VNProfile" as shows embed it.
QByteArray ProfileXml(GenericProfile profile) {
    const QByteArray xml = GetGenericProfileXml(profile);
    // The start tag is searched without its closing bracket, as attributes may follow it.
    const int start = xml.indexOf("<VNProfile"), end = xml.lastIndexOf("</VNProfile>");
    // The end tag has 12 characters, so the cut includes it: one found at 500 makes the piece end
    // just before 512.
    return xml.mid(start, end + 12 - start);
}

QByteArray LightShow(const QByteArray &fixtureAttributes = QByteArray()) {
    // Level buffers hold three digits per channel, so 000128255 gives 0, 128 and 255 from the
    // lamp's address 10 on. An id of -1 names a channel by universe and address instead. Some
    // parts are meant to be dropped: the level for id 9, which no lamp has, the lamp without a
    // profile, and the last two of the seven area bounds. The extra attributes go into the lamp
    // "Par".
    return R"(<VNFile Version="2.0">
<VNParams VNSceneRectX="1000" VNSceneRectY="600" VNSceneMoveLocked="1" VNSceneDrawGrid="1" VNSceneMagnetGrid="1"
 VNSceneColorBack="255" VNSceneDrawImageBack="1" VNSceneImageMode="2" VNSAAreas="10|20|30|40|50|60|70"/>
<VNPatch>
 <VNFixtures><VNLibrary VNName="a" VNMatrixId="-1">)" +
           ProfileXml(GenericProfile::Rgb) + R"(</VNLibrary>
  <VNFixture VNName="Par" VNAddress="10" VNId="1" VNPosX="30" VNPosY="40" VNInvPan="1" )" +
           fixtureAttributes + R"(/></VNFixtures>
 <VNFixtures><VNLibrary VNMatrixId="0">)" +
           ProfileXml(GenericProfile::Dimmer) + R"(
   <VNMatrix VNMatrixSizeX="2" VNMatrixSizeY="1" VNMatrixPosX="5" VNMatrixPosY="6"/></VNLibrary>
  <VNFixture VNName="Left" VNAddress="100" VNId="2"/><VNFixture VNName="Right" VNAddress="101" VNId="3" VNPosX="20"/>
 </VNFixtures>
 <VNFixtures><VNFixture VNName="no profile" VNId="4"/></VNFixtures>
</VNPatch>
<VNScenes>
 <VNScene VNName="One" VNFade="700" VNLoop="2" VNShortCut="F5" VNPlaySound="1" VNSound="horn.wav"><VNSteps>
  <VNStep VNFade="100" VNWait="900"><VNStepFixts>
   <VNStepFixt VNId="1" VNDmxBuffer="000128255"/><VNStepFixt VNId="-1" VNUniverse="1" VNAddress="17" VNDmxBuffer="077"/>
   <VNStepFixt VNId="9" VNDmxBuffer="001"/></VNStepFixts></VNStep></VNSteps></VNScene>
 <VNScene VNName="Four" VNArea="3"/>
 <VNScene VNName="Damaged" VNArea="2000000000"/>
</VNScenes>
<VNPrograms>
 <VNScene VNName="Program" VNArea="2"><VNActivUniverses><VNActivUniverse VNUniverse="0" VNActivBuffer="0100"/>
  </VNActivUniverses></VNScene>
</VNPrograms>
</VNFile>)";
}

class LightShowTest : public testing::Test {
protected:
    QString Write(const QString &name, const QByteArray &xml) {
        const QString path = folder.filePath(name);
        CVNFile file(QStringLiteral("2.0"));
        // The path is empty if the XML isn't accepted or can't be saved; Save isn't tried after a
        // failed LoadXml.
        return file.LoadXml(xml) && file.Save(path, true) ? path : QString();
    }

    ShowBuilder desk;
    QTemporaryDir folder;
};

}  // namespace

TEST_F(LightShowTest, OpensWithAllThatItHolds) {
    // One desk opens the show four times under different endings. The count of 3 lamps at the end
    // of each round thus also shows that a load replaces the show before it; adding would give 6
    // in the second round.
    for (const char *name : {"a.vns", "a.VNP", "a.ol1", "a.ol2"}) {
        SCOPED_TRACE(name);
        const FileReport report = desk.show.LoadFromFile(Write(name, LightShow()));
        ASSERT_TRUE(report.ok) << report.error.toStdString();
        const QStringList lines = DescribeShow(desk.show.Content());
        for (const char *line : {"Par Address() = 10",
                                 "Par groupLayouts = [(30, 40)1/0]",
                                 "Par invertPan = 1",
                                 "invertedFixtures = [1]",
                                 "Left matrixId = 0",
                                 "matrix groupLayouts = [(5, 6)1/0]",
                                 "matrix rect = (0, 0)(19, 19)",
                                 "matrix rect = (20, 0)(39, 19)",
                                 "One fadeIn = 700",
                                 "One loops = 2",
                                 "One soundFile = \"horn.wav\"",
                                 "One active = [\"0.10\" \"0.11\" \"0.12\" \"1.17\"]",
                                 "One step 1 0 128 255",
                                 "One step 1.17 77",
                                 "Program active = [\"0.1\"]",
                                 "sceneRect = (0, 0)(999, 599)",
                                 "group General drawGrid = 1",
                                 "group General drawImageBack = 0",
                                 "group General imageMode = 2",
                                 "group General backColor = #ff0000",
                                 "fixturesLocked = 1",
                                 "saAreaBounds = [10 20 30 40 50]"}) {
            // A failed line doesn't end the test, so one run names all that are absent, along with
            // the whole description.
            EXPECT_TRUE(lines.contains(line)) << line << "\n" << lines.join('\n').toStdString();
        }
        EXPECT_EQ(desk.show.Content().fixtures.Count(), 3);
    }
}

TEST_F(LightShowTest, AreasBecomePages) {
    ASSERT_TRUE(desk.show.LoadFromFile(Write("a.vns", LightShow())).ok);
    const ShowContent &content = desk.show.Content();
    QStringList pages;
    for (const auto &page : content.pages) {
        QStringList names;
        for (const auto &scene : page->scenes) {
            names += scene->name;
        }
        pages += page->name + ": " + names.join(' ');
    }
    // Areas count from 0, so area 3 becomes "Zone 4", and the empty pages before it are made too.
    // A scene without an area goes to the first page, as does one whose area is far out of range.
    // The entry under VNPrograms lands there as well, although it gives area 2.
    EXPECT_EQ(pages, QStringList({"Scenes: One Damaged Program", "Zone 2: ", "Zone 3: ", "Zone 4: Four"}));
    EXPECT_EQ(content.currentPage, content.pages.At(3));
    EXPECT_EQ(content.playingPage, content.pages.At(0));
}

TEST_F(LightShowTest, NeedsItsUniverses) {
    // Universes count from 0, so a lamp in universe 4 needs five of them.
    const QString path = Write("a.vns", LightShow("VNUniverse=\"4\""));
    desk.AddScene("Mine");
    EXPECT_FALSE(desk.show.LoadFromFile(path).ok);
    // The load is refused, yet it raises the option to the needed number and asks for a restart.
    EXPECT_EQ(desk.options.nbUniverses, 5);
    EXPECT_EQ(CountUniverses(path), 5);
    EXPECT_TRUE(desk.desk.state.restartRequired);
    EXPECT_FALSE(desk.show.import.ImportPatch(path).ok);
    EXPECT_FALSE(desk.show.import.ImportScenes(path).ok);
    // The scene "Mine" is still the only one on its page: neither the refused load nor the refused
    // imports touched the show.
    EXPECT_EQ(desk.show.Content().pages.At(0)->scenes.Count(), 1);
}

TEST_F(LightShowTest, CanBeImported) {
    const QString path = Write("a.vns", LightShow());
    ASSERT_TRUE(desk.show.import.ImportPatch(path).ok);
    EXPECT_EQ(desk.show.Content().fixtures.Count(), 3);
    const ScenesReport report = desk.show.import.ImportScenes(path);
    // The names come in the order of the pages, not of the file: "Four" is last because its area
    // puts it on the fourth page.
    EXPECT_EQ(report.names, QStringList({"One", "Damaged", "Program", "Four"}));
    // The flags go by position in the names above, so "One" and "Four" are taken.
    desk.show.import.FinishImportScenes({true, false, false, true}, false);
    // Both scenes land on the page that is already there; importing makes no page for the area.
    EXPECT_EQ(desk.show.Content().pages.Count(), 1);
    ASSERT_EQ(desk.show.Content().pages.At(0)->scenes.Count(), 2);
    const CScene &scene = *desk.show.Content().pages.At(0)->scenes.At(0);
    // The third level of 000128255, found through the lamp that ImportPatch brought in before.
    EXPECT_EQ(scene.steps.At(0)->FindWriter(desk.show.Content().fixtures.At(0))->Level(2), 255);
}
