/*
 * Checks that the light of a show's scenes survives patch changes, saving, loading and the setting
 * of levels. RandomShow does pseudo-random work for a seed, GetLight takes a snapshot by scene,
 * step, universe and address, and a later snapshot is compared with what is expected. For patch
 * changes the lamps move in a CPatchCopy, ApplyPatch brings that into the show, and MoveLight
 * makes the same moves in the first snapshot. The snapshot must therefore be taken before
 * ApplyPatch, and the recorded moves must be complete.
 */
#include <gtest/gtest.h>

#include <QTemporaryDir>

#include "common/profiles/channel_types.h"
#include "tarvik/document/patching/apply_patch.h"
#include "tarvik/document/patching/patch_copy.h"
#include "tarvik/document/steps/scene_history.h"
#include "tarvik/document/steps/step_edits.h"
#include "tarvik/model/fixtures/group.h"
#include "tests/tarvik/document/random_show.h"

// Each statement holds for any show, whatever its user has done before.

namespace {

constexpr int kLastAddress = 150;  // there is a crowd up to here
constexpr quint8 kBelow = 77;      // as in RandomShow::GetLight

/// Moves about half of the lamps and says how.
std::vector<ChannelMove> MoveLamps(RandomShow &user, CPatchCopy &patch) {
    std::vector<ChannelMove> moves;
    for (const auto &entry : patch.entries) {
        // Asked for again for each lamp, so a later lamp may take a place that an earlier one has
        // just left. The search below needs the addresses in ascending order; 150 itself stays,
        // 151 goes.
        QVector<int> free = patch.FreeAddresses(0, entry->ChannelCount());
        free.erase(std::upper_bound(free.begin(), free.end(), kLastAddress), free.end());
        if (!free.isEmpty() && user.Chance(50)) {
            // Has to be read before SetAddress, as First() gives the new address afterwards.
            const int from = entry->First();
            entry->SetAddress(free[user.Random(free.size())], 0);
            moves.push_back({0, from, 0, entry->First(), entry->ChannelCount()});
        }
    }
    return moves;
}

void MoveLight(RandomShow::Light &light, const std::vector<ChannelMove> &moves) {
    for (std::vector<Layer> &scene : light) {
        for (Layer &step : scene) {
            // The levels are taken from this copy, since blanking overwrites the sources. Blanking
            // comes first because the old place of one lamp may be the new place of another: with
            // moves of three channels from 0 to 10 and from 20 to 0, channels 0 to 2 are blanked
            // and then get what was at 20 to 22.
            const Levels before = step[0];
            for (const ChannelMove &move : moves) {
                std::fill_n(step[0].begin() + move.fromAddress, move.count, kBelow);
            }
            for (const ChannelMove &move : moves) {
                std::copy_n(before.begin() + move.fromAddress, move.count, step[0].begin() + move.toAddress);
            }
        }
    }
}

/// A lamp gets the same profile once more, goes or comes, and others move.
std::vector<ChannelMove> ChangePatch(RandomShow &user) {
    using namespace ChannelType;
    CPatchCopy patch(user.show.Content());
    const PatchEntries any{patch.entries.At(user.Random(patch.entries.Count()))};
    std::vector<ChannelMove> moves;
    // About 40 of 100 calls give a lamp the duplicate profile, 36 remove and move lamps, and 24
    // add a lamp. Moves are recorded in the second case alone, so after the others the old light
    // has to stay as it was.
    if (user.Chance(40)) {
        CPatchCopy::SetProfile(any, patch.AddProfile(*any[0]->profile));
    } else if (user.Chance(60)) {
        // At least three entries stay, so repeated calls can't empty the patch.
        if (patch.entries.Count() > 3) {
            patch.Remove(any);
        }
        moves = MoveLamps(user, patch);
    } else {
        CFixtureProfileData &profile = user.Chance(50) ? user.desk.AddProfile16Bit({Dimmer, Red, Green, Blue})
                                                       : user.desk.AddProfile({Cyan, Magenta, Yellow, White, Dimmer});
        const int count = profile.GetChannelCount();
        const QVector<int> free = patch.FreeAddresses(0, count);
        patch.PatchRow(profile, "New", free[user.Random(std::min(free.size(), 60))], 1, count);
    }
    ApplyPatch(user.show, patch);
    return moves;
}

/// As its tab does.
void ChooseGroup(RandomShow &user) {
    CShow &show = user.show;
    OwnedList<CGroup> &groups = show.Content().groups;
    // Each call adds a group until there are four; from then on the existing ones are reused.
    if (groups.Count() < 4) {
        user.SelectLamps();
        show.groups.CreateGroup("Group");
    }
    CGroup &group = *groups.At(user.Random(groups.Count()));
    // An empty group is passed over, and the current group stays as it was.
    if (!group.fixtures.isEmpty()) {
        group.RestoreCells();
        show.Content().currentGroup = &group;
    }
}

bool IsMasked(const CScene &scene, int universe, int address) {
    return std::any_of(scene.masks.begin(), scene.masks.end(), [&](const Mask *mask) {
        return std::any_of(mask->channels.begin(), mask->channels.end(), [&](const Mask::Channel &channel) {
            return channel.universe == universe && channel.address == address;
        });
    });
}

/// Sets something of the selected lamps, the same each time that it is called.
std::function<void()> ChooseDeed(RandomShow &user) {
    CShow &show = user.show;
    // Drawn here and not inside the returned function, so that a second call sets the same values
    // as the first.
    const quint8 level = quint8(user.Random(256)), other = quint8(user.Random(256));
    // Relies on at least one selected lamp, so SelectLamps has to come before.
    CFixture &lamp = *show.selection.Fixtures().first();
    const CProfileChannel &channel = *lamp.profile->GetChannel(user.Random(lamp.ChannelCount()));
    switch (user.Random(7)) {
        case 0:
            return [=, &show] { show.colors.SetColor({level, 0, other, 0, level, 0, 0, 0}, Heads::Cell); };
        case 1:
            return [=, &show] { show.colors.RecordColorChannel(1, level, other, Heads::Cell); };
        case 2:
            return [=, &show] { show.panTilt.SetPanTilt({level, other, other, level}, {}, Heads::Cell); };
        case 3:
            return [=, &show] { show.edit.SetChannelLevel(1, level % 20, other); };
        case 4:
            // The level is a local and must be copied. The lamp and the channel are references to
            // objects that exist outside this function, so they may be captured by reference for
            // as long as those objects live.
            return [&, level] { show.edit.SetChannelLevel(0, lamp.Address() + channel.index, level); };
        case 5:
            return [&, level, other] { show.edit.SetFixtureChannelLevel(lamp, channel, level, other); };
        default:
            return [&show] { show.defaults.ApplyDefaultLevels(); };
    }
}

}  // namespace

TEST(SameLight, AfterLampsWereMovedAndRemoved) {
    for (const unsigned seed : RandomShow::Seeds()) {
        RandomShow user(seed);
        user.Work();
        for (int round = 0; round < 2; ++round) {
            RandomShow::Light light = user.GetLight();
            CPatchCopy patch(user.show.Content());
            // MoveLight hears nothing of the removed lamp: its channels keep their levels in the
            // expected light unless a moved lamp lands on them.
            patch.Remove({patch.entries.At(user.Random(patch.entries.Count()))});
            const std::vector<ChannelMove> moves = MoveLamps(user, patch);
            ApplyPatch(user.show, patch);
            MoveLight(light, moves);
            EXPECT_EQ(RandomShow::Difference(light, user.GetLight()), "") << "seed " << seed << ", round " << round;
        }
    }
}

/// In each of the selected steps; undo gives back the rest too.
TEST(SameLight, BesideWhatADeedSets) {
    for (const unsigned seed : RandomShow::Seeds({147})) {
        SCOPED_TRACE(seed);
        RandomShow user(seed);
        user.Work();
        CShow &show = user.show;
        CLevelLayers &layers = show.layers;
        user.SelectLamps();
        // What it sets is seen without a scene.
        const auto deed = ChooseDeed(user);
        deed();
        // Copies, because clearing the live levels or calling the deed again may change the layers
        // themselves.
        const Layer set = layers.liveMarks, levels = layers.liveLevels;
        const bool copiesLive = user.Chance(20);
        if (!copiesLive) {
            layers.ClearLiveLevels();
        }

        CScene &scene = user.EditScene();
        if (seed % 2 == 0) {
            user.SetLevels();  // in another step
        }
        user.SelectSteps(scene, 2);
        // Taken before the scene is changed, to tell the channels it already had from those that
        // join.
        const ChannelMarks held = scene.active;
        const auto light = user.GetLight();
        const int index = user.desk.Page().scenes.IndexOf(&scene);
        const QVector<CStepRenderer *> selected = scene.selectedSteps;
        // Created before the change, so that entry 0 is the state to which Restore goes back
        // below.
        CSceneHistory history(scene);
        copiesLive ? CopyLiveToSelectedSteps(scene) : deed();
        history.Push(CSceneHistory::kSingleChange, {});

        // The second variable has no reference sign of its own and is a copy; a reference into the
        // temporary that GetLight returns would dangle.
        const std::vector<Layer> &before = light[size_t(index)], after = user.GetLight()[size_t(index)];
        for (size_t step = 0; step < after.size(); ++step) {
            const bool isSelected = selected.contains(scene.steps.At(int(step)));
            for (int universe = 0; universe < show.UniverseCount(); ++universe) {
                for (int address = 0; address < kUniverseChannels; ++address) {
                    const auto at = [=](const Layer &layer) { return layer[size_t(universe)][size_t(address)]; };
                    // What has joined, as the rest of a colour does, is dark where it isn't set.
                    const bool joins = !held.Test(universe, address) && scene.active.Test(universe, address);
                    const bool isSet = isSelected && at(set) && scene.active.Test(universe, address) &&
                                       !IsMasked(scene, universe, address);
                    // The first case has to win over the second. A channel that joins with 200 is
                    // expected at 200 in a selected step and at 0 in the other steps, while one
                    // that the scene held and the deed left alone keeps its level.
                    ASSERT_EQ(at(after[step]), isSet   ? at(levels)
                                               : joins ? quint8(0)
                                                       : at(before[step]))
                        << "step " << step + 1 << ", channel " << universe << '.' << address;
                }
            }
        }
        history.Restore(0);
        EXPECT_EQ(RandomShow::Difference(light, user.GetLight()), "");
        user.EndEdit();
    }
}

/// Also after those that came before: nothing that is stored with a show or kept beside it may be out of date.
TEST(SameLight, AfterDeedsInAnyOrder) {
    const QTemporaryDir folder;
    const QString path = folder.filePath("light.ol3");
    for (const unsigned seed : RandomShow::Seeds()) {
        SCOPED_TRACE(seed);
        RandomShow user(seed);
        CShow &show = user.show;
        for (int round = 0; round < 12; ++round) {
            SCOPED_TRACE(round);
            // These rounds only prepare the show for later ones. They may change the light, so
            // they skip the comparison.
            if (user.Chance(35)) {
                ChooseGroup(user);
                user.Chance(50) ? user.WorkInEditor(6) : user.Work(4);
                show.Content().currentGroup = show.Content().allFixturesGroup;
                continue;
            }
            // Taken anew in each compared round, so a difference comes from this round's load or
            // patch change.
            RandomShow::Light light = user.GetLight();
            if (user.Chance(25)) {
                show.saver.Save(path, {}, {});
                // Saving has to be finished before the same file is read.
                ASSERT_TRUE(show.saver.Wait().ok);
                ASSERT_TRUE(show.LoadFromFile(path).ok);
            } else {
                // ChangePatch alters the show first, and its moves then go into the snapshot.
                // After a load there is nothing to move, and the light must be the same as before.
                MoveLight(light, ChangePatch(user));
            }
            ASSERT_EQ(RandomShow::Difference(light, user.GetLight()), "");
        }
    }
}
