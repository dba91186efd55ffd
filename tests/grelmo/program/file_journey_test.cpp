/*
 * Drives the mapper through saving, refusing and saving by itself, and after each stage reads the
 * project back from the disk. The fixture makes a project with a blue scene in a folder that plays
 * the stick. The test saves it under a second name, and from then on `Saved` opens that file and
 * gives the colour and the scene count as one string. Each start goes on from the file and the
 * options that the run before has left, so the stages can't be reordered.
 */
#include "grelmo/effects/basic/color_effect.h"
#include "tests/grelmo/program/mapper_program.h"

namespace {

/// A mapper whose project lies on a stick and has a blue scene.
struct MapperFileJourney : MapperProgram {
    void SetUp() override {
        Configure([this](COptionsStore &options) {
            options.wizard = {false, false};
            options.localAddresses.artNet = mapper.Address();
            options.dmx.artNetOut.allUniverses = true;
        });
        ASSERT_TRUE(QDir().mkpath(stick));
        WriteProject("stick/Evening.ol4", [](CTestProject &made) { made.AddScene("Blue", Qt::blue); });
    }

    /// The colour of that scene, and how many scenes there are.
    QString Saved() const {
        CTestProject saved;
        // This value equals none of the expected ones, so a test that polls `Saved` simply goes on
        // while the file can't be opened.
        if (!saved.project.files.Open(file).ok) {
            return "unreadable";
        }
        const auto &scenes = saved.project.content.scenes;
        const auto blue = std::find_if(scenes.begin(), scenes.end(), [](auto &scene) { return scene->name == "Blue"; });
        const auto &effect = static_cast<const CColorEffect &>(*(*blue)->layers.front());
        return QString("%1, %2").arg(effect.color.name()).arg(scenes.Count());
    }
    void SaveByItself(bool on) {
        Configure([on](COptionsStore &options) { options.autoSave = on; });
    }
    void AddScene() {
        mapper.WaitForWindow("^Grelmo - ");
        AddAndEdit("CDockScenesWnd");
        Press({"CEditSceneDlg/OLButtonsWnd/Shapes", "CEditSceneDlg/Ok", "CEditSceneDlg/Ok"});
        // The next click has to find the dialog gone.
        ASSERT_TRUE(Until([this] { return !mapper.IsFound("CEditSceneDlg"); }));
    }
    void TryRedInTheBlueScene() {
        mapper.WaitForWindow("^Grelmo - ");
        // With Ctrl held, the click opens the scene for editing; a plain click plays it.
        mapper.Display().Tool({"keydown", "ctrl"});
        mapper.Press("CScenesWnd/Blue");
        mapper.Display().Tool({"keyup", "ctrl"});
        Press({"CEditSceneDlg/CColorPicker/#ff0000", "CEditSceneDlg/Ok"});
    }
    /// With these answers.
    void Leave(const QStringList &answers) {
        mapper.WaitForWindow("^Grelmo - ");
        mapper.Display().Key("alt+F4");
        for (const QString &answer : answers) {
            mapper.Press("CMessageBox/" + answer);
        }
        // The program has to end by itself after the last answer; `Close` then only gives its exit
        // code.
        EXPECT_TRUE(Until([this] { return !mapper.Runs(); }));
        EXPECT_EQ(mapper.Close(), 0);
    }

    static bool IsBlue(int timeoutMs = 30000) {
        // The length 3 is needed, as the literal begins with a zero byte and would else count as
        // empty.
        return Arrives(
            kArtNet,
            [](const QByteArray &packet) { return packet.mid(kArtNet.levelsAt, 3) == QByteArray("\0\0\xFF", 3); },
            timeoutMs);
    }

    // `file` is built from `stick`, so it has to come after it. The name has dots of its own, and
    // the extension must still be added to what is typed.
    const QString stick = mapper.Home() + "/stick", file = stick + "/Konzert 31.12.2026.ol4";
};

}  // namespace

TEST_F(MapperFileJourney, TheFileHasAllThatWasWantedAndNothingThatWasRefused) {
    mapper.Start({"stick/Evening.ol4"});
    ASSERT_NE(mapper.WaitForWindow("^Grelmo - Evening"), 0u);
    mapper.Display().Key("shift+ctrl+s");
    ASSERT_TRUE(mapper.EnterFile("^Save", "Konzert 31.12.2026"));
    ASSERT_NE(mapper.WaitForWindow("^Grelmo - Konzert 31.12.2026"), 0u);

    mapper.Press("CScenesWnd/Blue");
    ASSERT_TRUE(IsBlue());
    mapper.Display().Key("ctrl+n");
    ASSERT_TRUE(Until([this] { return mapper.IsFound("Something is playing. Do you want to stop it?"); }));
    // Return takes the box's default answer, which must leave the scene playing.
    mapper.Display().Key("Return");
    ASSERT_TRUE(Until([this] { return !mapper.IsFound("CMessageBox"); }));
    EXPECT_TRUE(IsBlue());
    mapper.Press("CDockScenesWnd/Release All");

    AddScene();
    // Taken before leaving: still 2 scenes, as the added one hasn't been saved yet.
    const QString before = Saved();
    TryRedInTheBlueScene();
    // The colour is refused and the project saved, so the count goes from 2 to 3 and blue stays.
    Leave({"No", "Yes"});
    EXPECT_EQ(before, "#0000ff, 2");
    EXPECT_EQ(Saved(), "#0000ff, 3") << "the scene that was added, without the colour that was tried";

    SaveByItself(true);
    mapper.Start();
    TryRedInTheBlueScene();
    // Red has to be in the file first, else the "No" below would have nothing to take back.
    ASSERT_TRUE(Until([this] { return Saved().startsWith("#ff0000"); }, {}, 1000));
    Leave({"No"});
    EXPECT_EQ(Saved(), "#0000ff, 3") << "though it had been saved by itself";

    mapper.Start();
    ASSERT_NE(mapper.WaitForWindow("^Grelmo - Konzert"), 0u);
    const QString pocket = mapper.Home() + "/pocket";
    // Renaming the folder is pulling out the stick; the file's path is gone while the program
    // runs.
    ASSERT_TRUE(QDir().rename(stick, pocket));
    AddScene();
    const QString warning = "'Konzert 31.12.2026.ol4' can't be saved automatically now. The program keeps trying.";
    ASSERT_TRUE(Until([&] { return mapper.IsFound(warning); }));
    ASSERT_TRUE(QDir().rename(pocket, stick));
    // Nobody saves here: once the path is back, the next try must write the fourth scene.
    EXPECT_TRUE(Until([this] { return Saved() == "#0000ff, 4"; }, {}, 1000));
    EXPECT_EQ(mapper.Close(), 0);
}
