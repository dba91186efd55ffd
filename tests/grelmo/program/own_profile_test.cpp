/*
 * Takes a lamp's profile through the running program's editor and checks that nothing gets lost on
 * the way. The test writes the file under the desk's policy, adds a channel in the editor and
 * saves under another name, then opens and saves that result once more. What was saved is loaded
 * under the mapper's policy each time.
 */
#include "common/profiles/editing/mode_editor.h"
#include "common/profiles/profile.h"
#include "common/profiles/profile_policy.h"
#include "tests/grelmo/program/mapper_program.h"

namespace {

struct OwnProfileProgram : MapperProgram {
    QString PathOf(const QString &profile) { return mapper.Folder() + "/Profiles/" + profile + ".op1"; }

    void OpenInEditor(const QString &profile) {
        mapper.Display().Key("ctrl+o");
        ASSERT_TRUE(mapper.EnterFile("^Open profile", PathOf(profile)));
    }

    /// Gives what another start would read.
    CProfile SaveFromEditor(const QString &profile) {
        mapper.Display().Key("ctrl+s");
        EXPECT_NE(mapper.WaitForWindow("^Save profile"), 0u);
        // Selects the name that the field already holds, so that the typed path replaces it.
        mapper.Display().Key("ctrl+a");
        mapper.Display().Type(PathOf(profile));
        mapper.Display().Key("Return");
        CProfile saved;
        // The program writes the file in its own time after the Return, so loading is tried again
        // until it succeeds.
        EXPECT_TRUE(Until([&] { return saved.Load(PathOf(profile), kMapperProfiles); }));
        return saved;
    }
};

}  // namespace

TEST_F(OwnProfileProgram, ALampOfTheDeskIsEditedAndComesBack) {
    CProfile lamp;
    CModeEditor editor(*lamp.Mode(), kDeskProfiles);
    editor.Add(0, ChannelType::GoboWheel);
    editor.Add(0, ChannelType::Dimmer);
    // The later checks build on this preset from 0 to 99 on channel 1 and on there being two
    // channels: the shutter added in the editor makes three, as channel 2.
    lamp.GetChannel(1)->AddDimmerPreset(0, 99, false)->type = PresetType::Gobo;
    ASSERT_TRUE(lamp.Save(PathOf("MyPar"), kDeskProfiles));

    Configure([this](COptionsStore &options) {
        options.wizard = {false, false};
        options.localAddresses.artNet = mapper.Address();
    });
    mapper.Start();
    ASSERT_NE(mapper.WaitForWindow("^Grelmo - "), 0u);
    mapper.Press("QMenuBar/Tools");
    mapper.Press("QMenu/Profile");
    ASSERT_NE(mapper.WaitForWindow("^Profile$"), 0u);
    OpenInEditor("MyPar");
    mapper.Press("CChannelsList/Shutter");
    mapper.Press("CChannelsPanel/Add");
    EXPECT_EQ(SaveFromEditor("Tavron/MyPar").GetChannelCount(), 3);

    mapper.WaitForWindow("^Profile$");
    OpenInEditor("Tavron/MyPar");
    const CProfile again = SaveFromEditor("Tavron/Again");
    ASSERT_EQ(again.GetChannelCount(), 3);
    EXPECT_EQ(again.GetChannel(1)->presets.At(0)->dmxEnd, 99);
    EXPECT_EQ(again.GetChannel(2)->type, ChannelType::Shutter);
    mapper.Kill();
}
