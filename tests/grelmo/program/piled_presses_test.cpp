/*
 * Sends a dialog two closing keys or clicks while the program is too busy to take them, so that
 * the second is still waiting when the first one closes it. The second must neither reach the
 * window behind nor undo what the first kept. At the end the saved project is read to see what was
 * kept.
 */
#include "tests/grelmo/program/mapper_program.h"

namespace {

struct PiledPressesOfMapper : MapperProgram {
    void WaitUntilGone(const QString &dialog) {
        ASSERT_TRUE(Until([&] { return !mapper.IsFound(dialog); })) << mapper.SavedPicture();
    }
};

}  // namespace

TEST_F(PiledPressesOfMapper, CloseAnEditorOnceAndKeepWhatTheFirstKept) {
    Configure([this](COptionsStore &options) {
        options.wizard = {false, false};
        options.localAddresses.artNet = mapper.Address();
    });
    WriteRedProject("Evening.ol4");
    mapper.Start({"Evening.ol4"});
    ASSERT_NE(mapper.WaitForWindow("^Grelmo - Evening"), 0u);
    mapper.Press("CDockMatrixViewWnd/Options");
    ASSERT_NE(mapper.WaitForWindow("^Options$"), 0u);
    mapper.WhileItIsBusy({"key", "Escape", "Escape"});
    WaitUntilGone("CViewOptionsDlg");
    AddAndEdit("CDockTriggersWnd");
    mapper.PressTwiceWhileItIsBusy("CEditTriggerDlg/Ok");
    WaitUntilGone("CEditTriggerDlg");

    for (const char *second : {"Escape", "alt+F4"}) {
        AddAndEdit("CDockScenesWnd");
        for (const char *control : {"CEditSceneDlg/OLButtonsWnd/Shapes", "CEditSceneDlg/Ok"}) {
            mapper.Press(control);
        }
        ASSERT_NE(mapper.WaitForWindow("^Effect #"), 0u);
        mapper.WhileItIsBusy({"key", "Return", second});
        WaitUntilGone("CEditSceneDlg");
        // A question that must not come gives nothing to wait for, so it gets half a second to
        // show up.
        QTest::qWait(500);
        EXPECT_EQ(mapper.Display().Windows().size(), 1) << "there is nothing to ask after " << second;
    }
    mapper.Display().Key("ctrl+s");
    ASSERT_EQ(mapper.Close(), 0);
    CTestProject saved;
    ASSERT_TRUE(saved.project.files.Open(mapper.Home() + "/Evening.ol4").ok);
    const auto &scenes = saved.project.content.scenes;
    const auto isKept = [](const auto &scene) { return scene->name.startsWith("Effect #") && scene->layers.First(); };
    // Each of the two rounds above must have kept one scene with a layer in it.
    EXPECT_EQ(std::count_if(scenes.begin(), scenes.end(), isKept), 2);
}
