/*
 * Follows one show file through saving under a new name, refused and accepted changes, automatic
 * saving, and a folder that vanishes for a while. The program is worked by mouse and keys, and the
 * file is then read from disk apart from it, so the test sees what was really saved. The stages
 * build on each other: the number of scenes grows from one to three.
 */
#include <gtest/gtest.h>

#include <QDir>

#include "tests/harness/wire.h"
#include "tests/tarvik/program/desk_program.h"

namespace {

// These count both the channels on the wire and the levels within the fixture, which agree because
// it lies at address 0.
enum Channel { kRed, kGreen, kBlue };

/// A desk whose show lies on a stick and has a blue scene.
struct FileJourney : testing::Test {
    void SetUp() override {
        desk.Configure([this](COptionsStore &options) {
            options.dmxMode = CAppSettings::ArtNet;
            options.localAddresses.artNet = desk.Address();
        });
        ASSERT_TRUE(QDir().mkpath(stick));
        desk.WriteShow("stick/Evening.ol3", [](ShowBuilder &show) {
            CFixture &par = show.AddFixture(GenericProfile::Rgb, 0, 0);
            show.AddStep(show.AddScene("Blue"), 0, 1000, {{par, {0, 0, 255}}});
        });
    }

    /// Of the red and the blue channel in the first scene, and how many scenes there are.
    QString Saved() const {
        ShowBuilder saved;
        if (!saved.show.LoadFromFile(file).ok) {
            // Equals no expected text, so a caller that polls just goes on while the file is away.
            return "unreadable";
        }
        const CFixtureLevelWriter &writer = saved.Page().scenes.At(0)->steps.At(0)->Writers()[0];
        return QString("%1 %2, %3").arg(writer.Level(kRed)).arg(writer.Level(kBlue)).arg(saved.Page().scenes.Count());
    }
    void SaveByItself(bool on) {
        desk.Configure([on](COptionsStore &options) { options.autoSave = on; });
    }
    void Ctrl(const QString &control) {
        desk.Display().Tool({"keydown", "ctrl"});
        desk.Press(control);
        desk.Display().Tool({"keyup", "ctrl"});
    }
    void AddScene() {
        Ctrl("tools/Add");
        desk.Press("CAddSceneDlg/Ok");
        desk.Press("CEditSceneWnd/Ok");
    }
    void TryRedInTheBlueScene() {
        // The editor stays open with the red in it, so leaving the program has to ask about it.
        desk.Press("Select All");
        Ctrl("CPageWnd/Blue");
        desk.Press("fixed colors/#ff0000");
    }
    /// With these answers.
    void Leave(const QStringList &answers) {
        desk.WaitForWindow("Konzert");
        desk.Display().Key("alt+F4");
        for (const QString &answer : answers) {
            desk.Press("CMessageBox/" + answer);
        }
        EXPECT_TRUE(Until([this] { return !desk.Runs(); }));
        EXPECT_EQ(desk.Close(), 0);
    }

    // The desk comes first, because the paths below are made from its home.
    CDeskProgram desk;
    const QString stick = desk.Home() + "/stick", file = stick + "/Konzert 31.12.2026.ol3";
};

}  // namespace

TEST_F(FileJourney, TheFileHasAllThatWasWantedAndNothingThatWasRefused) {
    std::optional<CWire> wire(std::in_place);
    desk.StartDesk({"stick/Evening.ol3"}, "Evening");
    ASSERT_TRUE(QDir(stick).mkdir("Archive"));
    desk.Display().Key("shift+ctrl+s");
    desk.DragAndDrop(desk.Find("QFileDialog/Evening.ol3").center(), desk.Find("QFileDialog/Archive").center());
    EXPECT_TRUE(QFile::exists(stick + "/Evening.ol3")) << "a click that slips moves nothing";
    desk.Display().Key("Escape");

    desk.Display().Key("shift+ctrl+s");
    // Typed without an extension. The name has dots of its own, and .2026 must not be taken for
    // one: the title has to end in .ol3.
    ASSERT_TRUE(desk.EnterFile("^Save", "Konzert 31.12.2026"));
    ASSERT_NE(desk.WaitForWindow("Konzert 31.12.2026.ol3"), 0u);

    desk.Press("CPageWnd/Blue");
    ASSERT_TRUE(wire->WaitForLevel(kBlue, 255));
    desk.Display().Key("ctrl+n");
    ASSERT_TRUE(Until([this] { return desk.IsFound("Something is playing. Do you want to stop it?"); }));
    // Return takes the answer that is preselected, which has to be the one that lets the scene
    // play on.
    desk.Display().Key("Return");
    ASSERT_TRUE(Until([this] { return !desk.IsFound("CMessageBox"); }));
    EXPECT_EQ(wire->History(kBlue).back(), 255);
    desk.Press("CPageWnd/Blue");
    ASSERT_TRUE(wire->WaitForLevel(kBlue, 0));

    AddScene();
    TryRedInTheBlueScene();
    ASSERT_TRUE(wire->WaitForLevel(kRed, 255));
    // No refuses the red that was tried, Yes keeps the scene that was added.
    Leave({"No", "Yes"});
    EXPECT_EQ(Saved(), "0 255, 2") << "the scene that was added, without the colour that was tried";

    SaveByItself(true);
    desk.StartDesk({}, "Konzert");
    TryRedInTheBlueScene();
    // With automatic saving the red reaches the file while the editor is still open, so the No
    // that follows has to take it out of the file again.
    ASSERT_TRUE(Until([this] { return Saved().startsWith("255"); }, {}, 1000));
    Leave({"No"});
    EXPECT_EQ(Saved(), "0 255, 2") << "though it had been saved by itself";

    desk.StartDesk({}, "Konzert");
    const QString pocket = desk.Home() + "/pocket";
    // Renaming the folder makes the file's path vanish, as if the stick were pulled out. Once it
    // is back, the third scene must be saved without another change.
    ASSERT_TRUE(QDir().rename(stick, pocket));
    AddScene();
    const QString warning = "'Konzert 31.12.2026.ol3' can't be saved automatically now. The program keeps trying.";
    ASSERT_TRUE(Until([&] { return desk.IsFound(warning); }));
    ASSERT_TRUE(QDir().rename(pocket, stick));
    EXPECT_TRUE(Until([this] { return Saved() == "0 255, 3"; }, {}, 1000));
    EXPECT_EQ(desk.Close(), 0);
}
