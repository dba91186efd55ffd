/*
 * Patches fixtures in the running desk by pressing its buttons, and reads the result from the
 * network and from the saved file. The first test sends the output over Art-Net to a wire that
 * records each channel, lights the fixtures in turn, saves, and starts the desk again to see that
 * the patch is still there. The second never starts the desk: it loads the profiles from the
 * program folder and compares them with the table of default effects.
 */
#include <gtest/gtest.h>

#include <QDir>
#include <QTest>

#include "common/profiles/profile_policy.h"
#include "tarvik/effects/default_effects.h"
#include "tarvik/effects/matrix.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/model/fixtures/group.h"
#include "tests/harness/wire.h"
#include "tests/tarvik/program/desk_program.h"

namespace {

/// Plays the selected fixtures in the dialog for their numbers, until each has been seen at full and dark again.
void ExpectLitInTurn(CDeskProgram &desk, const CWire &wire, const std::vector<int> &addresses) {
    desk.Press("Select All");
    desk.Press("CCustomToolBar/Assign IDs");
    desk.Press("CAssignIdsDlg/Play");
    for (const int address : addresses) {
        for (int channel = address; channel < address + 3; ++channel) {
            // Dark, full and dark again leave at least three entries, as in 0, 255, 0, so a size
            // above 2 means the fixture has had its turn and is over it.
            EXPECT_TRUE(QTest::qWaitFor([&] { return wire.History(channel).size() > 2; }, 30000)) << channel;
            const std::vector<quint8> history = wire.History(channel);
            EXPECT_EQ(*std::max_element(history.begin(), history.end()), 255) << channel;
        }
    }
    for (size_t i = 1; i < addresses.size(); ++i) {  // a busy desk may pass over one in a round
        // Order is checked between neighbours: for 0, 3, 6, 9 the light goes from 0 to 3, from 3
        // to 6 and from 6 to 9.
        const auto inTurn = [&] { return wire.HasPassedOn(255, addresses[i - 1], addresses[i]); };
        EXPECT_TRUE(QTest::qWaitFor(inTurn, 30000)) << addresses[i];
    }
    desk.CloseDialog("^Assign IDs", "Escape");
    for (const int address : addresses) {
        EXPECT_TRUE(wire.WaitForLevel(address, 0));
    }
}

TEST(PatchingProgram, ANewUserMakesLightAndFindsHisPatchAgain) {
    CDeskProgram desk;
    CDisplay &display = desk.Display();
    desk.Configure([&desk](COptionsStore &options) {
        options.dmxMode = CAppSettings::ArtNet;
        options.localAddresses.artNet = desk.Address();
    });
    std::optional<CWire> wire(std::in_place);
    desk.StartDesk();

    desk.Patch("RGB", 4);
    desk.Press("CAddFixturesDlg/Ok");
    desk.Press("CAddEffectsDlg/Cancel");
    ExpectLitInTurn(desk, *wire, {0, 3, 6, 9});
    // Four fixtures of three channels fill 0 to 11, so channel 12 must never have changed.
    EXPECT_EQ(wire->History(12), std::vector<quint8>{0});

    desk.Press("CCustomToolBar/Add");
    desk.Press("CAddFixturesDlg/RGB");
    desk.Press("First DMX channel :");
    // The dialog counts channels from 1, so 101 becomes address 100. The 4 by 2 matrix then takes
    // eight fixtures, the last at 100 + 7 * 3 = 121.
    display.Type("101");
    display.Key("Return");
    desk.Press("CAddFixturesDlg/Matrix");
    desk.Enter("CMatrixDlg/Dimensions :", "4\t2");
    for (const char *button : {"CMatrixDlg/Apply", "CMatrixDlg/Ok", "CAddFixturesDlg/Ok", "CAddEffectsDlg/Cancel"}) {
        desk.Press(button);
    }

    const QString path = desk.Home() + "/Patch.ol3";
    desk.WaitForWindow("^Tarvik - ");
    display.Key("ctrl+s");
    ASSERT_TRUE(desk.EnterFile("^Save as", path));
    ASSERT_NE(desk.WaitForWindow("^Tarvik - Patch"), 0u);
    EXPECT_EQ(desk.Close(), 0);

    const std::vector<int> addresses{0, 3, 6, 9, 100, 103, 106, 109, 112, 115, 118, 121};
    {
        ShowBuilder saved;
        ASSERT_TRUE(saved.show.LoadFromFile(path).ok);
        std::vector<int> found;
        for (const CFixture *fixture : saved.show.Content().allFixturesGroup->fixtures) {
            found.push_back(fixture->Address());
        }
        EXPECT_EQ(found, addresses);
        const CMatrix *matrix = saved.show.Content().matrices.At(0);
        ASSERT_TRUE(matrix);
        EXPECT_EQ(QSize(matrix->columns, matrix->rows), QSize(4, 2));
    }

    // Replacing the wire empties its history. Otherwise the levels of the first run would satisfy
    // the checks of the second.
    wire.emplace();
    // No file is named here, so the desk has to find the last show by itself.
    desk.StartDesk({}, "^Tarvik - Patch");
    ExpectLitInTurn(desk, *wire, addresses);
    desk.Kill();
}

TEST(PatchingProgram, TheShippedProfilesAreWholeAndServeEveryDefaultEffect) {
    const CDeskProgram desk;
    const QDir folder(desk.Folder());
    QSet<QPair<int, int>> presets;
    const QFileInfoList files = QDir(folder.filePath("Profiles")).entryInfoList(QDir::Files);
    EXPECT_GE(files.size(), 10);
    for (const QFileInfo &file : files) {
        CFixtureProfileData profile;
        ASSERT_TRUE(profile.Load(file.filePath(), kDeskProfiles)) << file.fileName().toStdString();
        profile.Refresh();
        EXPECT_TRUE(folder.exists(profile.object3D)) << profile.object3D.toStdString();
        // A profile with several beams needs one head for each of them.
        if (profile.beams.size() > 1) {
            EXPECT_EQ(profile.tables.heads.size(), profile.beams.size());
        }
        for (const auto &channel : *profile.Mode()) {
            for (const auto &preset : channel->presets) {
                EXPECT_TRUE(folder.exists(preset->picture)) << preset->picture.toStdString();
                // The pairs are gathered over all profiles, so a default effect is served as soon
                // as one preset of any profile has its type and effect type.
                presets.insert({preset->type, preset->effectType});
            }
        }
    }
    for (const DefaultPresetEffect &effect : kDefaultPresetEffects) {
        EXPECT_TRUE(presets.contains({effect.presetType, effect.effectType})) << effect.name;
    }
    EXPECT_FALSE(QDir(folder.filePath("Media")).entryList({"*.gif"}).isEmpty());
}

}  // namespace
