#include <gtest/gtest.h>

#include <QTemporaryDir>

#include "tarvik/document/patching/apply_patch.h"
#include "tarvik/document/patching/patch_copy.h"
#include "tests/tarvik/document/random_show.h"

// Each statement holds for any show, whatever its user has done before.

TEST(SameLight, DISABLED_AfterSavingAndOpening) {
    const QTemporaryDir folder;
    const QString path = folder.filePath("light.ol3");
    for (unsigned seed = 0; seed < RandomShow::kShows; ++seed) {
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
TEST(SameLight, DISABLED_AfterAProfilesUpdate) {
    for (unsigned seed = 0; seed < RandomShow::kShows; ++seed) {
        RandomShow user(seed);
        user.Work();
        const auto light = user.GetLight();
        CPatchCopy patch(user.show.Content());
        const PatchEntries changing{patch.entries.At(user.Random(patch.entries.Count()))};
        CPatchCopy::SetProfile(changing, patch.AddProfile(*changing[0]->profile));
        ApplyPatch(user.show, patch);
        EXPECT_EQ(RandomShow::Difference(light, user.GetLight()), "") << "seed " << seed;
    }
}
