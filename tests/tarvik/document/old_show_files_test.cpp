/*
 * Writes small show files in the older format into a temporary folder, loads them, and compares
 * the resulting show with the text that DescribeShow makes of it. The helpers build the XML for
 * the common shapes (a matrix with fixtures, a profile with one mode, a page with two scenes), and
 * each case adds the attributes it is about. One loop then wraps the XML in a root element, loads
 * it into a fresh show and looks for the expected lines. A new old-format rule is therefore
 * covered by one more entry in the table.
 */
#include <gtest/gtest.h>

#include <QFile>

#include "tarvik/model/fixtures/group.h"
#include "tests/tarvik/document/full_show.h"
#include "tests/tarvik/document/show_text.h"

namespace {

// The three places take the id of the matrix, the elements inside its library, and the fixtures
// that follow the library. Cases without a matrix pass -1 and an empty string.
constexpr char kFixture[] =
    R"(<VNPatch><VNFixtures><VNLibrary VNMatrixId="%1">%2</VNLibrary>%3</VNFixtures></VNPatch>)";

// The three values go in with one call of arg(), which replaces the places in a single pass. With
// chained calls, a "%1" inside an earlier value would be replaced too.
QByteArray Patch(const char *matrixId, const char *matrix, const char *fixtures) {
    return QString(kFixture).arg(matrixId, matrix, fixtures).toUtf8();
}

/// Fixtures of one profile that only say which channels they have.
QByteArray OneMode(const char *channels, const char *fixture) {
    // The profile path is fixed, so two results joined in one patch describe the same profile with
    // different channels. The case with F and G expects these to become modes 0 and 1 of A.op1.
    return QStringLiteral(
               "<VNFixtures><VNLibrary><VNProfile><VNProperties VNFixtPath=\"A.op1\"/><VNModes><VNMode>%1"
               "</VNMode></VNModes></VNProfile></VNLibrary><VNFixture VNName=\"%2\"/></VNFixtures>")
        .arg(channels, fixture)
        .toUtf8();
}

// The attributes go to S, the scene at index 0. T at index 1 is there as a target, so VNJump="1"
// ends at T, and of the release list "0|1|9" just T remains.
QByteArray Scene(const char *attributes) {
    return QByteArray("<VNPages><VNPage VNName=\"P\"><VNScenes><VNScene VNName=\"S\" ") + attributes +
           "/><VNScene VNName=\"T\"/></VNScenes></VNPage></VNPages>";
}

/// What older programs wrote, and what becomes of it.
struct Case {
    // Shown by SCOPED_TRACE when an expectation fails, as the cases share the same lines of code.
    const char *title;
    QByteArray xml;  // below the root
    // Each must equal a whole line of the description. Further lines in the description are no
    // failure, so a case names just what it is about.
    std::vector<const char *> lines;
};

}  // namespace

TEST(OldShowFiles, AreReadAsTheyWereMeant) {
    // Some results are worked out from several values. A zoom of 150 becomes the scale 1.5 in both
    // groups. In "1;2;50|3;4|5;6;70" the middle position has no zoom and is dropped, the others
    // get 0.5 and 0.7, the latter printed with the rounding of a float. A level list with two
    // numbers for three entries is ignored as a whole, so the entries get 50. Where the list fits,
    // the level stays with its entry: the 4 remains at P/S although the entry before it is
    // dropped.
    const std::vector<Case> cases = {
        {"one zoom for all groups",
         Patch("-1", "", R"(<VNFixture VNName="F" VNPosition="1;2|3;4" VNZoom="150" VNDrawType="2"/>)"),
         {"F groupLayouts = [(1, 2)1.5/2 (3, 4)1.5/2]"}},
        {"one draw mode for all groups",
         Patch("-1", "", R"(<VNFixture VNName="F" VNGroupPos="1;2;50|3;4|5;6;70" VNDrawType="3"/>)"),
         {"F groupLayouts = [(1, 2)0.5/3 (5, 6)0.6999999881/3]"}},
        {"picture and colour count only with their switches",
         Patch("-1", "", R"(<VNFixture VNName="F" VNClrName="255" VNPicture="a.png"/>)"),
         {"F nameColor = #000000", "F picture = \"\"", "F defaultPicture = 1"}},
        {"positions of a matrix",
         Patch("3", R"(<VNMatrix VNMatrixSizeX="2" VNMatrixSizeY="1" VNPosition="5;6|7;8" VNDrawType="1"/>)",
               R"(<VNFixture VNName="F" VNId="4" VNGroupParams="20;0;100;0"/>)"),
         {"matrix groupLayouts = [(5, 6)1/1 (7, 8)1/1]", "F matrixId = 3", "matrix rect = (20, 0)(39, 19)"}},
        {"a matrix without size",
         Patch("3", R"(<VNMatrix VNMatrixSizeX="2"/>)", R"(<VNFixture VNName="F"/>)"),
         {"F matrixId = -1"}},
        {"two modes of a profile",
         "<VNPatch>" + OneMode("<VNChannel/>", "F") + OneMode("<VNChannel/><VNChannel/>", "G") + "</VNPatch>",
         {"F A.op1 mode 0, 1 channels, 1 beams", "G A.op1 mode 1, 2 channels, 1 beams"}},
        {"jump to a scene", Scene(R"(VNJump="1")"), {"S jumpMode = 3", "S jumpTarget = \"T\""}},
        {"jump to the next scene", Scene(R"(VNJump="-1" VNAutoJump="1")"), {"S jumpMode = 2", "S jumpTarget = -"}},
        {"release list",
         Scene(R"(VNReleaseMode="5" VNReleaseList="0|1|9")"),
         {"S release = 4", "S releaseScenes = [\"T\"]"}},
        {"empty release list", Scene(R"(VNReleaseMode="5" VNReleaseList="0")"), {"S release = 0"}},
        {"release others", Scene(R"(VNReleaseMode="3")"), {"S release = 2"}},
        {"a colour with three parts", Scene(R"(VNColor="1|2|3")"), {"S color = 0 0 0 0"}},
        {"no colour of the button", Scene(""), {"S color = none", "S speed = 50"}},
        {"areas of a device", R"(<VNParams VNSAAreas="100|200"/>)", {"saAreaBounds = [100 200 -1 -1 -1]"}},
        {"a time line outside of a time show",
         R"(<VNTimeLines VNTName="Old" VNTLZoomPos="5"><VNTimeLine Type="2"><VNTimeBlocks><VNTimeBlock VNTBFile="a"/>
            </VNTimeBlocks></VNTimeLine><VNTimeMarkers><VNTimeMarker VNTMTime="7"/></VNTimeMarkers></VNTimeLines>)",
         {"time line name = \"Old\"", "time line length = 900000", "time line viewStart = -1", "time line display = 1",
          "time line file = \"a\"", "time line time = 7", "onTop = 1"}},
        {"a time show without time lines",
         R"(<VNTimeShow VNTLRcVideo="10|20|640"/>)",
         {"time line name = \"New\"", "time line playFrom = 1", "videoRect = (0, 0)(-1, -1)"}},
        {"a block of a scene that is gone",
         Scene("") + R"(<VNTimeShow><VNTimeLines><VNTimeLine><VNTimeBlocks>
            <VNTimeBlock VNTBStart="5" VNTBPage="0" VNTBScene="99"/></VNTimeBlocks></VNTimeLine></VNTimeLines></VNTimeShow>)",
         {"time line start = 5", "time line scene = -", "time line page = -"}},
        {"a list of levels that doesn't fit",
         Scene("") + R"(<VNCommands><VNCustomChannels><VNCustomChannel VNCustomType="2" VNPages="0|7|0" VNScenes="1|0|0"
            VNStart="1|1|1" VNStop="1|1|1" VNLevel="3|4"/></VNCustomChannels></VNCommands>)",
         {"channel scene P/T 0 0 50", "channel scene P/S 0 0 50", "channel value = 50"}},
        {"a channel target that is gone",
         Scene("") + R"(<VNCommands><VNCustomChannels><VNCustomChannel VNName="no type"/>
            <VNCustomChannel VNCustomType="3" VNPages="7|0" VNScenes="0|0" VNStart="0|1" VNStop="1|0" VNLevel="3|4"/>
            </VNCustomChannels></VNCommands>)",
         {"channel type = 3", "channel scene P/S 1 0 4"}},
        {"nothing at all", "", {"name = \"Scenes\"", "group General name = \"General\""}},
    };
    for (const Case &old : cases) {
        SCOPED_TRACE(old.title);
        // A new show for each case, so that nothing loaded by one case can satisfy the lines of
        // the next.
        ShowBuilder desk;
        QTemporaryDir folder;
        QFile file(folder.filePath("old.ol3"));
        // A failed ASSERT leaves the whole test, so the cases behind it don't run. The EXPECT on
        // the lines below lets the others go on.
        ASSERT_TRUE(file.open(QIODevice::WriteOnly));
        file.write("<VNFile Version=\"2.0\">" + old.xml + "</VNFile>");
        // Closing writes out what QFile still buffers. Without it the loader could find an
        // incomplete file.
        file.close();
        const FileReport report = desk.show.LoadFromFile(file.fileName());
        ASSERT_TRUE(report.ok) << report.error.toStdString();
        const QStringList lines = DescribeShow(desk.show.Content());
        for (const char *line : old.lines) {
            EXPECT_TRUE(lines.contains(line)) << line << "\n" << lines.join('\n').toStdString();
        }
    }
}
