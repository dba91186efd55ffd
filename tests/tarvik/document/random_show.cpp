/*
 * Makes a random show from a seed and lets a random user work in it. The constructor patches five
 * lamps and adds three scenes of one step; Work and WorkInEditor then select lamps, open a scene
 * and change its steps through the show's own edit, colour and effect parts. GetLight and
 * Difference turn the result into levels that can be compared. All choices draw from one
 * generator, so a seed repeats its show only while the draws keep their number and order: one more
 * draw shifts everything after it, also for seeds that a test lists by hand.
 */
#include "tests/tarvik/document/random_show.h"

#include <gtest/gtest.h>

#include <numeric>

#include "common/profiles/channel_types.h"
#include "tarvik/document/steps/scene_history.h"
#include "tarvik/document/steps/step_edits.h"
#include "tarvik/effects/effect_manager.h"
#include "tarvik/effects/kinds/curve_effect.h"
#include "tarvik/effects/kinds/gradient_effect.h"
#include "tarvik/effects/kinds/pan_tilt_effect.h"
#include "tarvik/effects/kinds/trichro_effect.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/model/fixtures/group.h"

namespace {

constexpr quint8 kBelow = 77;
// AddBar names the cells 0 to 3 one by one for its master colors, so that list has to change along
// with this number.
constexpr int kCells = 4;

}  // namespace

std::vector<unsigned> RandomShow::Seeds(const std::vector<unsigned> &faulty) {
    // An unset variable counts as 0, so 50 is the least, and SHOWS=10 takes 50 as well. SHOWS=1000
    // gives the seeds 0 to 999, and a listed 866 then simply runs twice.
    std::vector<unsigned> seeds(size_t(std::max(qEnvironmentVariableIntValue("SHOWS"), 50)));
    std::iota(seeds.begin(), seeds.end(), 0U);
    seeds.insert(seeds.end(), faulty.begin(), faulty.end());
    return seeds;
}

RandomShow::RandomShow(unsigned seed) : random(seed) {
    AddLamps();
    for (int i = 0; i < 3; ++i) {
        CScene &scene = desk.AddScene(QStringLiteral("Scene %1").arg(i + 1));
        desk.AddStep(scene, 0, 1000);
    }
}

// Builds a bar of four cells with one beam each. The master channels come first, then the channels
// of cell after cell. A master dimmer lists no beam and a master color lists all four. The bar has
// 12 channels with none of the options and 1 + 3 + 4 * 4 = 20 with all of them.
CFixtureProfileData &RandomShow::AddBar(bool masterDimmer, bool cellDimmers, bool masterColor) {
    using namespace ChannelType;
    CProfile profile;
    const auto add = [&profile](int type, const std::vector<int> &beams) {
        auto channel = std::make_unique<CProfileChannel>();
        channel->type = type;
        channel->beams = beams;
        profile.modes[0].Append(std::move(channel));
    };
    for (int cell = 0; cell < kCells; ++cell) {
        profile.beams.emplace_back(cell, 0);
    }
    if (masterDimmer) {
        add(Dimmer, {});
    }
    for (const int color : {Red, Green, Blue}) {
        if (masterColor) {
            add(color, {0, 1, 2, 3});
        }
    }
    for (int cell = 0; cell < kCells; ++cell) {
        if (cellDimmers) {
            add(Dimmer, {cell});
        }
        for (const int color : {Red, Green, Blue}) {
            add(color, {cell});
        }
    }
    return desk.AddProfile(profile);
}

void RandomShow::AddLamps() {
    using namespace ChannelType;
    CFixtureProfileData &mover = desk.AddProfile({Pan, Tilt, Dimmer, GoboWheel, Zoom, Red, Green, Blue});
    CFixtureProfileData &spot = desk.AddProfile16Bit({Pan, Tilt, Dimmer});
    // The lamps follow each other in universe 0 with gaps of 0 to 3 channels, so none overlap.
    // Even five bars of 20 channels end at 19 + 4 * 23 + 19 = 130, well inside the universe.
    int address = Random(20);
    for (int i = 0; i < 5; ++i) {
        CFixtureProfileData *profile = nullptr;
        switch (Random(5)) {
            case 0:
                profile = &mover;
                break;
            case 1:
                profile = &spot;
                break;
            case 2:
                profile = &desk.Profile(GenericProfile::Rgb);
                break;
            // Draws 3 and 4 both come here, so bars are twice as likely as each other kind.
            default:
                profile = &AddBar(Chance(50), Chance(50), Chance(50));
                break;
        }
        desk.AddFixture(*profile, 0, address);
        address += profile->GetChannelCount() + Random(4);
    }
}

// --- The user

void RandomShow::Work(int deeds) {
    // Each deed opens a scene of its own and closes it again. Of ten draws, five set levels, two
    // add a step and three add an effect.
    while (deeds-- > 0) {
        SelectLamps();
        CScene &scene = EditScene();
        const int deed = Random(10);
        if (deed < 5) {
            SetLevels();
        } else if (deed < 7) {
            AddStep(scene);
        } else {
            AddEffect(scene);
        }
        EndEdit();
    }
}

void RandomShow::WorkInEditor(int deeds) {
    if (Chance(30)) {
        const auto &scenes = desk.Page().scenes;
        const CScene &scene = *scenes.At(Random(scenes.Count()));
        desk.Page().scenes.Append(std::make_unique<CScene>(scene, CScene::PlaySettings | CScene::Steps));
    }
    CScene &scene = EditScene();
    CSceneHistory history(scene);
    // Runs parallel to the history: lights[i] is the light at entry i, beginning with the state in
    // which the scene was opened.
    std::vector<Light> lights{GetLight()};
    while (deeds-- > 0) {
        SelectLamps();
        if (Chance(20)) {
            const int entry = Random(history.Count());
            history.Restore(entry);
            // The edit levels stem from the steps before the jump. SelectSteps fetches them again
            // from the restored ones.
            show.layers.ClearSceneEditLevels();
            EXPECT_EQ(Difference(lights[size_t(entry)], GetLight()), "") << "undo";
            SelectSteps(scene, 1);
            continue;
        }
        Chance(50) ? SetLevels() : EditSteps(scene);
        // Has to come before Push, while the position is still that of the entry being edited.
        // After going back to entry 2 of 5, three lights stay and the new one becomes number 3, as
        // the entries after 2 are given up. A light is added for each Push, even if the deed only
        // copied steps.
        lights.resize(size_t(history.Position()) + 1);
        history.Push(CSceneHistory::kSingleChange, {});
        lights.push_back(GetLight());
        if (Chance(70)) {
            SelectSteps(scene, 1 + Random(3));
        }
    }
    EndEdit();
}

// Cases that leave the steps as they are return at once. The others go on to the end, where the
// scene gets a step if it has none, its duration is computed anew and a step is selected, as the
// old positions may no longer fit.
void RandomShow::EditSteps(CScene &scene) {
    switch (Random(8)) {
        case 0:
            CopySelectedSteps(scene);
            return;
        case 1:
            CopySelectedSteps(scene);
            scene.DeleteSelectedSteps();
            break;
        case 2:
            // For three visible steps this gives -1 to 2, so the place before the first step is
            // drawn too.
            PasteCopiedSteps(scene, Random(scene.GetVisibleStepCount() + 1) - 1);
            break;
        case 3:
            DetachSelectedSteps(scene);
            break;
        case 4:
            // Makes a new mask until there are three, then uses those again. So the list is never
            // empty when one is drawn from it.
            if (show.Content().masks.Count() < 3) {
                Mask &mask = *show.Content().masks.Append(std::make_unique<Mask>());
                for (int i = 0; i < 5; ++i) {
                    mask.channels.push_back({Random(2), Random(60), quint8(Random(256))});
                }
            }
            scene.AddMask(show.Content().masks.At(Random(show.Content().masks.Count())));
            return;
        case 5:
            // Random(0) would divide by zero, so an empty list is handled before anything is
            // drawn.
            scene.RemoveMask(scene.masks.isEmpty() ? nullptr : scene.masks[Random(scene.masks.size())]);
            return;
        default:
            AddEffect(scene);
            break;
    }
    if (scene.steps.IsEmpty()) {
        show.layers.ClearSceneEditLevels();
        scene.AddStep(-1, Chance(50), nullptr);
    }
    scene.ComputeDuration();
    SelectSteps(scene, 1);
}

// Chooses afresh each time: one to three draws, which may hit the same lamp twice. Its cells are
// then drawn again, but it is listed once. UpdateSelectionInfo comes last because show.selection,
// from which SetLevels takes its lamp, has to learn of the lists changed here.
void RandomShow::SelectLamps() {
    CGroup &group = *show.Content().currentGroup;
    group.selectedFixtures.clear();
    for (CFixture *fixture : qAsConst(group.fixtures)) {
        fixture->SelectAllCells(false);
    }
    for (int i = 1 + Random(3); i > 0; --i) {
        CFixture &fixture = *group.fixtures[Random(group.fixtures.size())];
        const bool isWhole = Chance(50);
        for (bool &cell : fixture.selectedCells) {
            cell = isWhole || Chance(50);
        }
        // Keeps a lamp from being selected without any cell, which the draws above allow.
        fixture.selectedCells[Random(fixture.selectedCells.size())] = true;
        if (!group.selectedFixtures.contains(&fixture)) {
            group.selectedFixtures.append(&fixture);
        }
    }
    show.selection.UpdateSelectionInfo();
}

CScene &RandomShow::EditScene() {
    const auto &scenes = desk.Page().scenes;
    CScene &scene = *scenes.At(Random(scenes.Count()));
    // Set before SelectSteps, whose UpdateEditLevels isn't told the scene.
    show.Content().editScene = &scene;
    show.layers.ClearSceneEditLevels();
    SelectSteps(scene, 1);
    return scene;
}

void RandomShow::SelectSteps(CScene &scene, int count) {
    scene.ClearStepSelection();
    // Selects neighbors. With 5 steps and a count of 3 the first is 0, 1 or 2, so all three fit.
    // With 2 steps and a count of 3 it is 0, and both are selected.
    const int steps = scene.GetVisibleStepCount(), first = Random(std::max(steps - count + 1, 1));
    for (int i = first; i < std::min(first + count, steps); ++i) {
        scene.SelectVisibleStep(i);
    }
    show.edit.UpdateEditLevels(true);
}

void RandomShow::EndEdit() {
    // Goes through editScene, so it has to happen before the pointer is cleared, and EditScene
    // must have been called before.
    show.Content().editScene->ClearStepSelection();
    show.Content().editScene = nullptr;
    show.layers.ClearSceneEditLevels();
}

void RandomShow::SetLevels() {
    // Almost a third of the levels are 0, so that channels held at 0 turn up often enough to be
    // told from released ones.
    const auto level = [this] { return quint8(Chance(30) ? 0 : 1 + Random(255)); };
    // Needs SelectLamps first: an empty selection has no first lamp.
    CFixture &fixture = *show.selection.Fixtures().first();
    const CProfileChannel &channel = *fixture.profile->GetChannel(Random(fixture.ChannelCount()));
    switch (Random(5)) {
        case 0:
            show.colors.SetColor({level(), 0, level(), 0, level(), 0, 0, 0}, Heads::Cell);
            break;
        case 1:
            show.panTilt.SetPanTilt({level(), level(), level(), level()}, {}, Heads::Cell);
            break;
        case 2:
            // The lamps all lie in universe 0, so this sets a channel that belongs to no lamp.
            show.edit.SetChannelLevel(1, Random(20), level());
            break;
        case 3:
            show.edit.ReleaseFixtureChannelPair(fixture, channel.index);
            show.edit.FinishRecording();
            break;
        default:
            show.edit.SetFixtureChannelLevel(fixture, channel, level(), level());
            break;
    }
}

void RandomShow::AddStep(CScene &scene) {
    // -1 if the scene shows no step. The new step goes behind the last one: with three visible
    // steps last is 2, and step 3 is the one selected for SetLevels.
    const int last = scene.GetVisibleStepCount() - 1;
    scene.AddStep(last, Chance(50), scene.currentStep);
    scene.ComputeDuration();
    scene.ClearStepSelection();
    scene.SelectVisibleStep(last + 1);
    SetLevels();
}

std::unique_ptr<CEffect> RandomShow::NewEffect() {
    std::unique_ptr<CEffect> effect;
    switch (Random(4)) {
        case 0: {
            auto curves = std::make_unique<CCurveEffect>(200);
            curves->precision = 1;
            curves->channels.resize(2);
            for (auto &channel : curves->channels) {
                constexpr int kTypes[] = {ChannelType::Dimmer, ChannelType::Red, ChannelType::Zoom, ChannelType::Pan};
                channel.active = true;
                channel.channelType = kTypes[Random(4)];
                channel.channelNumber = Random(2);
                channel.fine = Chance(50);
            }
            effect = std::move(curves);
            break;
        }
        case 1: {
            auto path = std::make_unique<CPanTiltEffect>();
            path->shape.controls = {{0, 0}, {60000, 30000}, {20000, 60000}};
            effect = std::move(path);
            break;
        }
        default: {
            auto colors = std::make_unique<CTrichroEffect>(100);
            colors->channel = Random(4) - 2;
            effect = std::move(colors);
            break;
        }
    }
    show.effectBinding.BindEffect(*effect);
    // BindEffect gives the effect its cells from the current selection. Without any there is
    // nothing to play, and callers have to expect null.
    return effect->cells.empty() ? nullptr : std::move(effect);
}

void RandomShow::AddEffect(CScene &scene) {
    // Made before BeginBackdrop, so that leaving early doesn't leave a backdrop open.
    std::unique_ptr<CEffect> effect = NewEffect();
    if (!effect) {
        return;
    }
    const bool replaces = Chance(50);
    show.effectSteps.BeginBackdrop(scene);
    OpenEffect(std::move(effect), scene, replaces);
    // Must get the same replaces as OpenEffect, which has kept the frame of the lamps only if the
    // effect is added to what is there.
    show.effectSteps.ApplyEffectToScene(&scene, replaces, CEffectSteps::Refresh::None, -1, -1);
    show.effectSteps.EndBackdrop();
}

void RandomShow::OpenEffect(std::unique_ptr<CEffect> effect, const CScene &scene, bool replaces) {
    show.effectRuntime.SetEffect(std::move(effect));
    if (!replaces) {
        show.effectSteps.KeepFrameOfLamps(scene);
    }
}

void RandomShow::TryEffects(const CScene &scene, bool replaces) {
    for (int i = 0; i < 3; ++i) {
        SelectLamps();
        std::unique_ptr<CEffect> effect = NewEffect();
        if (!effect || !effect->IsColorEffect()) {
            continue;
        }
        // Each preview starts from cleared filters and a cleared mask, so the channels marked for
        // the one before don't limit it.
        show.effectMarks.ClearFilters();
        show.layers.ClearEffectMask();
        show.effectMarks.ShowBackdrop();
        // Reads the effect, so it has to come before the effect is moved away. The cast relies on
        // the check of IsColorEffect above.
        show.effectMarks.MarkColorEffectChannels(static_cast<const CColorEffect &>(*effect));
        OpenEffect(std::move(effect), scene, replaces);
        show.effectRuntime.Generate();
        CTrichroEffectManager player(show.effectRuntime);
        player.Start(true);
        player.Step(true, 1 + Random(500));
    }
}

// --- The light

RandomShow::Light RandomShow::GetLight() const {
    Light light;
    for (const auto &scene : show.Content().pages.At(0)->scenes) {
        std::vector<Layer> &steps = light.emplace_back();
        // Takes all steps, not only the visible ones, and gives each a fresh layer, so no step
        // shows what an earlier one left.
        for (const auto &step : scene->steps) {
            Layer &layer = steps.emplace_back(size_t(show.UniverseCount()));
            for (Levels &universe : layer) {
                universe.fill(kBelow);
            }
            step->Render(layer, false);
        }
    }
    return light;
}

// Compares the counts first, because the loops index both lights by the size of the first. Scenes
// and steps are numbered from 1, universes and channels from 0. "scene 2, step 1, channel 0.14: 77
// instead of 0" tells that a channel once held at 0 is now left alone.
std::string RandomShow::Difference(const Light &before, const Light &after) {
    const auto text = [](const char *what, size_t a, size_t b) {
        return std::string(what) + ": " + std::to_string(b) + " instead of " + std::to_string(a);
    };
    if (before.size() != after.size()) {
        return text("scenes", before.size(), after.size());
    }
    for (size_t scene = 0; scene < before.size(); ++scene) {
        const std::string where = "scene " + std::to_string(scene + 1);
        if (before[scene].size() != after[scene].size()) {
            return text((where + ", steps").c_str(), before[scene].size(), after[scene].size());
        }
        for (size_t step = 0; step < before[scene].size(); ++step) {
            for (size_t universe = 0; universe < before[scene][step].size(); ++universe) {
                const Levels &a = before[scene][step][universe], &b = after[scene][step][universe];
                const auto differs = std::mismatch(a.begin(), a.end(), b.begin());
                if (differs.first != a.end()) {
                    return text((where + ", step " + std::to_string(step + 1) + ", channel " +
                                 std::to_string(universe) + "." + std::to_string(differs.first - a.begin()))
                                    .c_str(),
                                *differs.first, *differs.second);
                }
            }
        }
    }
    return {};
}
