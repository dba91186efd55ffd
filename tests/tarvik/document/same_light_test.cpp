/*
 * Lets random users work in random shows and checks that something which shouldn't change the
 * light doesn't: saving and opening, a profile's update, or effects that were only tried. Each
 * test takes the light as plain levels, does its deed and compares, so the levels remain valid
 * when the content is exchanged. The seed in the message is enough to repeat a failure.
 */
#include <gtest/gtest.h>

#include <QTemporaryDir>

#include "tarvik/document/patching/apply_patch.h"
#include "tarvik/document/patching/patch_copy.h"
#include "tarvik/document/steps/scene_history.h"
#include "tarvik/document/steps/step_edits.h"
#include "tests/tarvik/document/random_show.h"

// Each statement holds for any show, whatever its user has done before.

TEST(SameLight, AfterSavingAndOpening) {
    const QTemporaryDir folder;
    const QString path = folder.filePath("light.ol3");
    for (const unsigned seed : RandomShow::Seeds()) {
        RandomShow user(seed);
        user.Work();
        const auto light = user.GetLight();
        user.show.saver.Save(path, {}, {});
        ASSERT_TRUE(user.show.saver.Wait().ok);
        ASSERT_TRUE(user.show.LoadFromFile(path).ok);
        EXPECT_EQ(RandomShow::Difference(light, user.GetLight()), "") << "seed " << seed;
    }
}

/// To one that has the same channels.
TEST(SameLight, AfterAProfilesUpdate) {
    for (const unsigned seed : RandomShow::Seeds({866, 1278})) {
        RandomShow user(seed);
        user.Work();
        const auto light = user.GetLight();
        CPatchCopy patch(user.show.Content());
        // Only this one lamp gets the new profile, a copy of its own, even if other lamps share
        // the old one.
        const PatchEntries changing{patch.entries.At(user.Random(patch.entries.Count()))};
        CPatchCopy::SetProfile(changing, patch.AddProfile(*changing[0]->profile));
        ApplyPatch(user.show, patch);
        EXPECT_EQ(RandomShow::Difference(light, user.GetLight()), "") << "seed " << seed;
    }
}

// Plays the same seed twice, once with previews and once without, and expects the same light.
TEST(SameLight, AfterEffectsThatWereOnlyTried) {
    for (const unsigned seed : RandomShow::Seeds()) {
        const auto work = [seed](bool tries) {
            RandomShow user(seed);
            user.Work();
            CScene &scene = user.EditScene();
            // Drawn before the previews, so that both runs get the same answer.
            const bool replaces = user.Chance(50);
            user.show.effectSteps.BeginBackdrop(scene);
            if (tries) {
                user.TryEffects(scene, replaces);
            }
            // The previews have used up random numbers. Starting the generator again lets both
            // runs draw the same lamps, effect and levels from here on.
            user.Reseed(seed);
            user.SelectLamps();
            user.show.effectMarks.ClearFilters();
            user.show.layers.ClearEffectMask();
            user.show.effectMarks.ShowBackdrop();
            if (std::unique_ptr<CEffect> effect = user.NewEffect()) {
                user.OpenEffect(std::move(effect), scene, replaces);
                user.SetLevels();
                user.show.effectSteps.ApplyEffectToScene(&scene, replaces, CEffectSteps::Refresh::None, -1, -1);
            }
            user.show.effectSteps.EndBackdrop();
            user.EndEdit();
            return user.GetLight();
        };
        EXPECT_EQ(RandomShow::Difference(work(false), work(true)), "") << "seed " << seed;
    }
}

/// What is edited follows, and so does what Cancel goes back to, and the clipboard.
TEST(SameLight, AfterAProfilesUpdateWhileASceneIsEdited) {
    const QTemporaryDir folder;
    const QString path = folder.filePath("light.ol3");
    for (const unsigned seed : RandomShow::Seeds()) {
        SCOPED_TRACE(seed);
        RandomShow user(seed);
        user.Work();
        CScene &scene = user.EditScene();
        const auto opening = user.GetLight();
        // Optional, so that it can be ended before the show is loaded.
        std::optional<CSceneHistory> history(scene);
        for (int i = 0; i < 3; ++i) {
            user.SelectLamps();
            user.Chance(50) ? user.AddEffect(scene) : user.SetLevels();
            history->Push(CSceneHistory::kSingleChange, {});
        }
        // Copied before the update, so the clipboard holds steps made with the old profile when
        // they are pasted after it.
        CopySelectedSteps(scene);
        const auto edited = user.GetLight();
        CPatchCopy patch(user.show.Content());
        const PatchEntries changing{patch.entries.At(user.Random(patch.entries.Count()))};
        CPatchCopy::SetProfile(changing, patch.AddProfile(*changing[0]->profile));
        ApplyPatch(user.show, patch);
        EXPECT_EQ(RandomShow::Difference(edited, user.GetLight()), "") << "edited";
        // Goes back to steps that were recorded before the update, so the history has to have
        // followed the new profile as well.
        history->RestoreOpening();
        EXPECT_EQ(RandomShow::Difference(opening, user.GetLight()), "") << "opening";

        PasteCopiedSteps(scene, 0);
        const auto pasted = user.GetLight();
        // The edit and the history both refer to a scene of the content that loading replaces, so
        // they end first.
        user.EndEdit();
        history.reset();
        user.show.saver.Save(path, {}, {});
        ASSERT_TRUE(user.show.saver.Wait().ok);
        ASSERT_TRUE(user.show.LoadFromFile(path).ok);
        EXPECT_EQ(RandomShow::Difference(pasted, user.GetLight()), "") << "pasted";
    }
}
