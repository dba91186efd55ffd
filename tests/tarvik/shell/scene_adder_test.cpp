/*
 * Checks how a scene is made from what the desk puts out at the moment: live levels and running
 * effects, each with a box to tick. The fixture sets one live level and starts two effects on one
 * four-channel fixture; Add queues the ticks and opens the dialog, and LevelsOf renders the new
 * scene for comparison.
 */
#include "tarvik/shell/frame/scene_adder.h"

#include <gtest/gtest.h>

#include "common/base/texts.h"
#include "tarvik/effects/kinds/preset_effect.h"
#include "tarvik/windows/desk_windows.h"
#include "tests/common/support/form_user.h"
#include "tests/tarvik/document/effect_fixtures.h"
#include "tests/tarvik/shell/box_answers.h"

namespace {

struct SceneAdder : testing::Test {
    SceneAdder() {
        LoadTranslations(":/Tarvik/Resources/");
        // Channel 2 is the fixture's green, as it starts at address 0 with shutter, red, green and
        // blue.
        desk.show.edit.SetLiveLevel(0, 2, 66);
        auto slider = std::make_unique<CPresetEffect>();
        slider->channels = {{ChannelType::Shutter}};
        slider->value = 100;
        StartEffect(std::move(slider));
        CEffectScene &started = *desk.show.Content().effectScenes.At(0);
        // The running copy is changed, not its source. 40 percent of 255 is 102, so a level of 102
        // in the scene shows that the present value was taken, where 100 would give 255.
        static_cast<CPresetEffect &>(*started.FirstEffect()).value = 40;  // the slider moved since
        desk.show.effectSteps.RenderPresetEffect(started, true);
        StartEffect(MakeStillColor({0, 0, 99, 0}));
    }
    void StartEffect(std::unique_ptr<CEffect> effect) {
        CEffectScene &source = AddEffectScene(desk, std::move(effect));
        desk.Select({&par});
        ASSERT_TRUE(desk.show.effectPlayback.StartEffectScene(&source));
        desk.Tick(25, 2);
    }
    /// With these boxes ticked, and no others.
    void Add(const QStringList &ticked) {
        // The answer has to be queued first, because AddScene opens the dialog itself.
        boxes.Then([ticked](QDialog &dialog) {
            for (QCheckBox *box : dialog.findChildren<QCheckBox *>()) {
                box->setChecked(ticked.contains(box->text()));
            }
            dialog.accept();
        });
        adder.AddScene();
    }
    ShowBuilder desk;
    CFixture &par = desk.AddFixture(
        desk.AddProfile({ChannelType::Shutter, ChannelType::Red, ChannelType::Green, ChannelType::Blue}), 0, 0);
    OwnedList<CScene> &scenes = desk.Page().scenes;
    QWidget window;
    CDeskWindows windows;
    CSceneAdder adder{window, windows};
    CBoxAnswers boxes;
};

/// Of its only step; -1 for a channel that isn't the scene's.
std::vector<int> LevelsOf(const CScene &scene) {
    std::vector<int> levels(4, -1);
    Layer layer(4, Levels{});
    scene.steps.At(0)->RenderTo(layer);
    for (int i = 0; i < 4; ++i) {
        // A channel at level 0 and one that isn't in the scene render alike; only the active mask
        // tells them apart.
        if (scene.active.Test(0, i)) {
            levels[size_t(i)] = layer[0][size_t(i)];
        }
    }
    return levels;
}

using Four = std::vector<int>;

}  // namespace

TEST_F(SceneAdder, TakesWhatTheUserTicked) {
    ASSERT_EQ(desk.show.Content().runningEffectScenes.Count(), 2);
    const QString live = "Add Live Levels", preset = "Effect 1", color = "Effect 2";
    Add({});
    Add({live});
    Add({preset});
    Add({live, preset});
    Add({live, preset, color});
    ASSERT_EQ(scenes.Count(), 5);
    EXPECT_EQ(scenes.At(4)->name, "Scene 5");
    EXPECT_EQ(LevelsOf(*scenes.At(0)), Four({-1, -1, -1, -1}));
    // Live levels bring in the colors, even those at 0, but leave the shutter to its effect.
    EXPECT_EQ(LevelsOf(*scenes.At(1)), Four({-1, 0, 66, 0}));
    EXPECT_EQ(LevelsOf(*scenes.At(2)), Four({102, -1, -1, -1}));
    EXPECT_EQ(LevelsOf(*scenes.At(3)), Four({102, 0, 66, 0}));
    // The color effect adds its blue of 99, and its green of 0 doesn't take away the live 66.
    EXPECT_EQ(LevelsOf(*scenes.At(4)), Four({102, 0, 66, 99}));

    desk.show.edit.SetChannelLevel(1, 5, 44);
    Add({live, color});
    Layer light(4, Levels{});
    scenes.At(5)->steps.At(0)->RenderTo(light);
    EXPECT_EQ(light[1][5], 44) << "a channel without a fixture";
}

TEST_F(SceneAdder, AddsNothingWhileASceneIsEdited) {
    desk.desk.state.pagesMode = PagesMode::SceneEditor;
    // No answers are queued for these two calls: they must return without adding anything.
    adder.AddScene();
    adder.AddTrigger();
    EXPECT_EQ(scenes.Count(), 0);
    EXPECT_EQ(desk.Page().buttons.Count(), 0);
    desk.desk.state.pagesMode = PagesMode::Buttons;
    adder.AddTrigger();
    EXPECT_EQ(desk.Page().buttons.Count(), 1);
    boxes.Cancel();
    adder.AddScene();
    EXPECT_EQ(scenes.Count(), 0);
}
