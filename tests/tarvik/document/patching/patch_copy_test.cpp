/*
 * Checks that a patch can be edited on a copy and then carried over to the show with all that
 * refers to its fixtures. A test takes a copy with Edit, changes its entries, items or profiles,
 * and hands it to ApplyPatch through Apply; until then the show stays as it was. Afterwards the
 * tests look at the model or at the levels that are put out, for scenes, effects, groups, masks,
 * triggers and live levels. The copy is taken from the show as it is at that moment, so a further
 * round of changes after Apply starts with a new Edit.
 */
#include "tarvik/document/patching/patch_copy.h"

#include <gtest/gtest.h>

#include "tarvik/document/patching/apply_patch.h"
#include "tarvik/document/patching/matrix_layout.h"
#include "tarvik/document/patching/patch_selection.h"
#include "tarvik/document/steps/step_edits.h"
#include "tarvik/effects/kinds/matrix_text_effect.h"
#include "tarvik/effects/kinds/trichro_effect.h"
#include "tarvik/effects/matrix.h"
#include "tarvik/model/fixtures/group.h"
#include "tests/tarvik/document/effect_fixtures.h"

namespace {

using List = std::vector<int>;

class Patching : public testing::Test {
protected:
    // Each call destroys the former copy, so pointers to its entries and items are invalid from
    // then on; further changes to the same copy must go through patch.
    CPatchCopy &Edit() { return patch.emplace(content); }
    PatchNews Apply() { return ApplyPatch(desk.show, *patch); }

    template <class Value>
    List Each(Value value) const {
        // std::invoke takes a pointer to a data member as well as one to a member function, so the
        // same helper reads ids and positions.
        List values;
        for (const auto &entry : patch->entries) {
            values.push_back(std::invoke(value, *entry));
        }
        return values;
    }
    static MatrixPlan Plan(int start, int columns, int rows) {
        return CMatrixLayout(3, start, 2 * kUniverseChannels, columns, rows).Plan();
    }
    CMatrix &PatchMatrix(int start, int columns, int rows) {
        // ASSERT_TRUE can't be used here, since it returns without a value and this method has to
        // return a matrix.
        EXPECT_TRUE(Edit().AddMatrix(rgb, "Pixel", Plan(start, columns, rows)));
        Apply();
        return *content.allFixturesGroup->matrices.last();
    }
    List Output(int universe, int first, int count) {
        // Every call moves the show on by one tick before it reads, so two calls in a row do not
        // see the same moment.
        desk.Tick();
        const Levels &levels = desk.show.layers.outputLevels[size_t(universe)];
        return {levels.begin() + first, levels.begin() + first + count};
    }

    // The order of the members matters: content and rgb are taken from desk, which must be built
    // first, and patch is destroyed before the show it was copied from.
    ShowBuilder desk{2};
    ShowContent &content = desk.show.Content();
    CFixtureProfileData &rgb = desk.Profile(GenericProfile::Rgb);
    std::optional<CPatchCopy> patch;
};

TEST_F(Patching, ARowGoesOnInTheNextUniverseAndStopsAtAnotherFixture) {
    desk.AddFixture(rgb, 1, 6).id = 2;
    // From 505 there is room at 505, 508, 512 and 515; the next would begin at 518, where the
    // other fixture lies.
    EXPECT_EQ(Edit().CountFreeFixtures(505, 3).fixtures, 4);
    EXPECT_EQ(patch->CountFreeFixtures(505, 3).limit, 518);
    // False means that not all of them fitted, not that none was patched: four of the five are in
    // the copy. Their ids pass over the 2 that is taken, and the second of the row is named after
    // its id 3.
    EXPECT_FALSE(patch->PatchRow(rgb, "Par", 505, 5, 3));
    EXPECT_EQ(Each(&CPatchEntry::Position), (List{518, 505, 508, 512, 515}));
    EXPECT_EQ(Each(&CPatchEntry::id), (List{2, 1, 3, 4, 5}));
    EXPECT_EQ(patch->entries.At(2)->name, "Par.3");
    EXPECT_EQ(patch->FreeAddresses(0, 3).last(), 502);
    EXPECT_EQ(content.fixtures.Count(), 1) << "the show knows nothing of it yet";

    EXPECT_FALSE(patch->PatchRow(rgb, "Par", 1020, 2, 3)) << "there is no third universe";
    // One of the two before fitted, at 1020 to 1022, and is the sixth entry. A copy behind it
    // would cross the end of the last universe, so the paste adds nothing.
    patch->Paste({patch->entries.At(0)}, 1);
    EXPECT_EQ(patch->entries.Count(), 6) << "no room behind the last one";
}

TEST_F(Patching, AnEffectInASceneFitsTheNewMatrixAndTheNewProfileAtOnce) {
    using namespace ChannelType;
    CFixtureProfileData &turned = desk.AddProfile({Dimmer, Red, Green, Blue});
    // The helper of the class lays out three channels per fixture; these profiles have four.
    const auto plan = [](int columns, int rows) {
        return CMatrixLayout(4, 0, 2 * kUniverseChannels, columns, rows).Plan();
    };
    ASSERT_TRUE(Edit().AddMatrix(desk.AddProfile({Blue, Green, Red, Dimmer}), "Pixel", plan(4, 3)));
    Apply();
    CMatrix &matrix = *content.allFixturesGroup->matrices.last();
    const auto addText = [&](const QString &name) -> CScene & {
        CScene &scene = desk.AddScene(name);
        desk.Select(matrix.Fixtures());
        content.currentGroup->selectedMatrices = {&matrix};
        auto effect = std::make_unique<CMatrixTextEffect>();
        effect->text = "H";
        effect->font.setPointSize(5);
        effect->frameTime = 1000;
        effect->textColor = {200, 100, 0, 0};
        effect->SetMatrix(&matrix);
        desk.show.effectBinding.BindEffect(*effect);
        desk.show.effectSteps.ComputeEffect(std::move(effect), scene, 0);
        for (CFixture *fixture : matrix.Fixtures()) {  // by hand
            // The dimmer is the fourth channel in the first profile and the first in the other, so
            // its index has to be looked up each time.
            const CProfileChannel &dimmer = *fixture->profile->GetChannelOfType(Dimmer, 0);
            scene.steps.At(0)->FindWriter(fixture)->SetLevel(dimmer.index, 255);
        }
        scene.ComputeDuration();
        return scene;
    };
    const auto look = [&](CScene &scene) {
        desk.Start(scene);
        // 80 levels cover the largest matrix below, 5 by 4 fixtures of four channels. The scene is
        // released and a tick passes, so that the next look starts without it.
        const List levels = Output(0, 0, 80);
        desk.Page().ReleaseScenes();
        desk.Tick();
        return levels;
    };

    CScene &scene = addText("Old");
    scene.SelectVisibleStep(0);
    // The clipboard is filled once, before any change, so what is pasted later must have followed
    // every patch up to then.
    CopySelectedSteps(scene);
    const auto layOut = [&](int columns, int rows) {
        return [=] {
            // The item is looked up only when the change runs, because each round works on a new
            // copy; one taken here beforehand would be gone.
            CPatchItem &item = *patch->items.At(0);
            CMatrixLayout layout(4, 0, 2 * kUniverseChannels, item.columns, item.rows);
            layout.SetPlan(CPatchCopy::GetPlan(item));
            layout.Resize(columns, rows, false);
            EXPECT_TRUE(patch->LayOutMatrix(item, layout.Plan()));
        };
    };
    // The changes build on each other: 4 by 3 becomes 3 by 4, 3 by 3 and 5 by 4, and that last
    // matrix then gets the other profile.
    const std::function<void()> changes[] = {layOut(3, 4), layOut(3, 3), layOut(5, 4),
                                             [&] { CPatchCopy::SetProfile(patch->items.At(0)->entries, turned); }};
    for (size_t i = 0; i < std::size(changes); ++i) {
        const List before = look(scene);
        Edit();
        changes[i]();
        Apply();
        const List after = look(scene);
        EXPECT_NE(after, before) << i;
        const List fresh = look(addText("New"));
        // The first 36 levels are the nine fixtures of the 3 by 3 matrix. Fixtures that are added
        // later were never given a dimmer level by hand in the old scene, so only these are
        // compared.
        EXPECT_EQ(List(after.begin(), after.begin() + 36), List(fresh.begin(), fresh.begin() + 36)) << i;
        CScene &pasted = desk.AddScene("Pasted");
        PasteCopiedSteps(pasted, 0);
        pasted.ComputeDuration();
        EXPECT_EQ(look(pasted), after) << i << ", from the clipboard";
        EXPECT_EQ(scene.steps.Count(), 1);
    }
}

TEST_F(Patching, TheLightBesideAnEffectFollowsWhatItsChannelsDo) {
    using namespace ChannelType;
    CFixtureProfileData &former = desk.AddProfile16Bit({Pan, Tilt, Dimmer});
    CFixtureProfileData &next = desk.AddProfile16Bit({Dimmer, Tilt, Pan});
    CFixture &lamp = desk.AddFixture(former, 0, 0);
    desk.Select({&lamp});
    const auto makeEffect = [] {
        auto effect = MakeStillColor({100, 100, 100, 0}, 100000);
        effect->channel = CColorEffect::Dimmers;
        return effect;
    };
    CScene &scene = desk.AddScene();
    auto effect = makeEffect();
    desk.show.effectBinding.BindEffect(*effect);
    desk.show.effectSteps.ComputeEffect(std::move(effect), scene, 0);
    CFixtureLevelWriter writer = *scene.steps.At(0)->FindWriter(&lamp);
    // Each 16-bit channel takes two levels: 0 and 1 are the two halves of pan, 2 is the first half
    // of tilt. After the change, pan begins at 4, so 50 and 7 have to turn up at 4 and 5.
    writer.SetLevel(0, 50);
    writer.SetLevel(1, 7);
    writer.SetLevel(2, 0);  // held there
    CEffectScene &source = AddEffectScene(desk, makeEffect());
    source.SetProfileLevel(former, 0, 60);
    ASSERT_TRUE(desk.show.effectPlayback.StartEffectScene(&source));
    EXPECT_EQ(Output(0, 0, 6), (List{60, 0, 0, 0, 100, 0}));

    Edit();
    CPatchCopy::SetProfile({patch->entries.At(0)}, next);
    Apply();
    EXPECT_EQ(Output(0, 0, 6), (List{100, 0, 0, 0, 60, 0})) << "the one that plays";
    // The background of 77 shows what the step writes: a held 0 replaces it, while the seventh
    // level, behind the six of the lamp, keeps it.
    Layer light(2, Levels{77, 77, 77, 77, 77, 77, 77});
    scene.steps.At(0)->Render(light, false);
    EXPECT_EQ(List(light[0].begin(), light[0].begin() + 7), (List{100, 0, 0, 0, 50, 7, 77}));
}

TEST_F(Patching, AnEffectThatPlaysOnAWholeMatrixPlaysOnItsNewCells) {
    CMatrix &matrix = PatchMatrix(0, 2, 1);
    desk.Select(matrix.Fixtures());
    content.currentGroup->selectedMatrices = {&matrix};
    ASSERT_TRUE(
        desk.show.effectPlayback.StartEffectScene(&AddEffectScene(desk, MakeStillColor({90, 0, 0, 0}, 100000))));
    EXPECT_EQ(Output(0, 0, 9), (List{90, 0, 0, 90, 0, 0, 0, 0, 0}));
    CPatchItem &item = *Edit().items.At(0);
    CMatrixLayout layout(3, 0, 2 * kUniverseChannels, 2, 1);
    // A new layout numbers its cells from the start; SetPlan puts the places and addresses of the
    // item in their stead, so that Resize only adds the third cell, at 6.
    layout.SetPlan(CPatchCopy::GetPlan(item));
    layout.Resize(3, 1, true);
    ASSERT_TRUE(patch->LayOutMatrix(item, layout.Plan()));
    Apply();
    EXPECT_EQ(Output(0, 0, 9), (List{90, 0, 0, 90, 0, 0, 90, 0, 0}));
}

TEST_F(Patching, AMoveStaysInTheUniverseAndCanBeTakenBack) {
    desk.AddFixtures(GenericProfile::Rgb, 3);
    CPatchSelection selection(Edit());
    selection.Add(*patch->entries.At(2));
    selection.Add(*patch->entries.At(1));
    // The two keep their distance and stop where the last one ends at 511, so they begin at 506
    // and 509.
    selection.Move(0, 1000);
    EXPECT_EQ(Each(&CPatchEntry::Position), (List{0, 506, 509}));
    // The way counts from where the move began, not from 506: 3 - 10 is held at 0, which puts the
    // first one on top of the fixture that stays.
    selection.Move(0, -10);
    EXPECT_EQ(Each(&CPatchEntry::Position), (List{0, 0, 3}));
    EXPECT_TRUE(selection.HasConflict());
    selection.MoveToUniverse(1);
    EXPECT_FALSE(selection.HasConflict());
    selection.CancelMove(1);
    EXPECT_EQ(Each(&CPatchEntry::Position), (List{0, 3, 6}));
    EXPECT_TRUE(selection.IsEmpty());
}

TEST_F(Patching, AllThatNamesAFixtureFollowsItToItsNewAddress) {
    CFixture &left = desk.AddFixture(rgb, 0, 0), &right = desk.AddFixture(rgb, 0, 3),
             &gone = desk.AddFixture(rgb, 1, 0);
    CScene &scene = desk.AddScene();
    desk.AddStep(scene, 0, 1000, {{left, {10, 11, 0}}, {right, {20, 21, 22}}, {gone, {90, 91, 92}}});
    Mask &mask = *content.masks.Append(std::make_unique<Mask>(Mask{"Mask", {{0, 1, 7}}}));
    desk.show.triggers.AddChannelTrigger(0, 4);
    CCustomChannel &fader = *content.customChannels.Append(std::make_unique<CCustomChannel>(CCustomChannel::Dmx));
    // Address 0 belongs to the left fixture and has to follow it; nobody is patched at 100, so
    // that one stays and the entry splits in two.
    fader.universes = {{0, {0, 100}}};
    desk.show.edit.SetLiveLevel(0, 2, 99);

    // The left fixture goes to the place of the one that is removed below, so the two overlap in
    // the copy until then. The live level of 99 on its third channel has to go with it.
    Edit().entries.At(0)->SetAddress(0, 1);
    patch->entries.At(1)->SetAddress(0, 0);
    patch->Remove({patch->entries.At(2)});
    Apply();

    desk.Start(scene);
    EXPECT_EQ(Output(0, 0, 6), (List{20, 21, 22, 0, 0, 0}));
    EXPECT_EQ(Output(1, 0, 3), (List{10, 11, 99})) << "not the levels of the one that was there before";
    EXPECT_EQ(std::pair(mask.channels[0].universe, mask.channels[0].address), std::pair(1, 1));
    EXPECT_TRUE(desk.show.triggers.FindChannelTrigger(0, 1));
    ASSERT_EQ(fader.universes.size(), 2u);
    EXPECT_EQ(fader.universes[0].addresses, QVector<int>{100});
    EXPECT_EQ(fader.universes[1].addresses, QVector<int>{0});
}

TEST_F(Patching, NothingIsDeletedUnderWhatPlaysOrIsEdited) {
    CFixture &playing = desk.AddFixture(rgb, 0, 0);
    desk.AddFixture(rgb, 0, 3);
    CScene &scene = desk.AddScene();
    desk.AddStep(scene, 0, 1000, {{playing, {255, 0, 0}}});
    desk.Start(scene);
    desk.Tick();

    // Edit runs before its argument is worked out, as C++17 orders it, so patch is already the new
    // copy here.
    Edit().Remove({patch->entries.At(1)});
    EXPECT_TRUE(CanApplyPatch(desk.show, *patch));
    // The same copy is asked again: the answer depends on the state of the desk at that moment,
    // not only on what was removed.
    desk.desk.state.pagesMode = PagesMode::Effects;
    EXPECT_FALSE(CanApplyPatch(desk.show, *patch));
    desk.desk.state.pagesMode = PagesMode::Buttons;
    patch->Remove({patch->entries.At(0)});
    EXPECT_FALSE(CanApplyPatch(desk.show, *patch));
}

TEST_F(Patching, MatricesAndTheirFixturesGetNumbersOfTheirOwn) {
    desk.AddFixture(rgb, 0, 500).id = 171;
    CFixtureProfileData &panel = Edit().AddProfile(desk.AddProfile({ChannelType::Dimmer}, 9));
    patch->AddProfile(rgb);  // that nobody uses
    patch->PatchRow(panel, "Panel", 400, 1, 1);
    MatrixPlan plan = Plan(0, 2, 1);
    plan.cells[1].position = 400;
    EXPECT_FALSE(patch->AddMatrix(rgb, "Pixel", plan)) << "the panel lies there";
    plan.cells[1].position = 507;
    ASSERT_TRUE(patch->AddMatrix(rgb, "Pixel", plan));
    EXPECT_EQ(Each(&CPatchEntry::id), (List{171, 1, 2, 3})) << "by its address it would be 171 too";

    const int profiles = content.profiles.Count();
    EXPECT_EQ(Apply().fixtures.size(), 3);
    // Two profiles were added to the copy, but only the one that a fixture uses arrives in the
    // show.
    EXPECT_EQ(content.profiles.Count(), profiles + 1);
    ASSERT_EQ(content.matrices.Count(), 2);
    for (const auto &matrix : content.matrices) {
        // If two matrices shared a number, one of them would find the other here.
        EXPECT_EQ(content.allFixturesGroup->FindMatrix(matrix->fixtures.back().fixture->matrixId), matrix.get());
    }
}

TEST_F(Patching, AMatrixThatGrowsKeepsItsLampsAndItsGroups) {
    CMatrix &matrix = PatchMatrix(0, 2, 2);
    const QVector<CFixture *> before = matrix.Fixtures();
    desk.Select({before[0]});
    content.currentGroup->selectedMatrices = {&matrix};
    const CGroup &group = desk.show.groups.CreateGroup("Wall");
    content.currentGroup = content.allFixturesGroup;

    CPatchItem &item = *Edit().items.At(0);
    CMatrixLayout layout(3, 0, kUniverseChannels, 2, 2);
    layout.SetPlan(CPatchCopy::GetPlan(item));
    // Cell 1 leaves a hole at (1, 0), and Resize fills only the new column: three kept cells and
    // two new ones make five. The group was made from the whole matrix, so it has to grow with it.
    layout.RemoveCells({1});
    layout.Resize(3, 2, true);
    ASSERT_TRUE(patch->LayOutMatrix(item, layout.Plan()));
    Apply();

    ASSERT_EQ(matrix.fixtures.size(), 5u);
    EXPECT_EQ(matrix.FindCell(1, 0).fixture, -1);
    EXPECT_EQ(matrix.fixtures[size_t(matrix.FindCell(0, 1).fixture)].fixture, before[2]);
    EXPECT_EQ(before[2]->Address(), 6);
    EXPECT_EQ(group.fixtures.size(), 5);
}

TEST_F(Patching, EffectsKeepTheirPlacesWhenAFixtureGoes) {
    CMatrix &matrix = PatchMatrix(0, 3, 1);
    CFixture &single = desk.AddFixture(rgb, 0, 100);
    const QVector<CFixture *> pixels = matrix.Fixtures();
    const auto addEffect = [this](const QVector<CFixture *> &fixtures) -> CStepRenderer & {
        CScene &scene = desk.AddScene();
        CStepRenderer &step = desk.AddStep(scene, 0, 1000);
        step.effect = scene.effects.Append(std::make_unique<CTrichroEffect>());
        for (CFixture *fixture : fixtures) {
            step.effect->fixtures.push_back({fixture, true});
            step.effect->cells.push_back({fixture, 0, true});
        }
        return step;
    };
    CEffect &onMatrix = *addEffect(pixels).effect;
    onMatrix.SetMatrix(std::make_unique<CMatrix>(matrix));
    const CStepRenderer &elsewhere = addEffect({&single});

    Edit().Remove({patch->BlockAt(0, 0)});
    Apply();
    // The cell of the removed fixture stays as an empty one, so the others keep their index;
    // closing the gap would shift the effect along the matrix. The matrix of the effect does lose
    // that fixture.
    ASSERT_EQ(onMatrix.cells.size(), 3u);
    EXPECT_EQ(onMatrix.cells[0].fixture, nullptr);
    EXPECT_EQ(onMatrix.cells[1].fixture, pixels[1]);
    EXPECT_EQ(onMatrix.Matrix()->fixtures.size(), 2u);
    EXPECT_NE(elsewhere.effect, nullptr) << "it has nothing to do with that fixture";

    Edit().Remove(PatchEntries(patch->items.At(0)->entries));
    Apply();
    EXPECT_TRUE(content.matrices.IsEmpty());
}

TEST_F(Patching, CellsFollowAnotherProfileAndTheShowKeepsItsOwnUntilThen) {
    using namespace ChannelType;
    CFixture &fixture = desk.AddFixture(desk.AddProfile({Dimmer, Dimmer}, 2), 0, 0);
    CGroup &general = *content.allFixturesGroup;
    general.NewSubGroups({{"All", {&fixture}}});
    fixture.FitDefaultPresets();
    fixture.defaultPresetStates = {true, true};

    // The beam moves in the copy only; the profile in the show still has it at (1, 0).
    Edit().MoveBeams(*fixture.profile, {{0, 0}, {0, 1}});
    EXPECT_EQ(fixture.profile->beams[1], QPointF(1, 0));

    CPatchCopy::SetProfile({patch->entries.At(0)}, patch->AddProfile(desk.AddProfile({Dimmer, Smoke}, 3)));
    patch->entries.At(0)->invertPan = true;
    Apply();
    // The new profile has three beams instead of two. The third cell joins the subgroup because
    // the whole fixture was in it, and the preset state stays for the dimmer but is off for the
    // new smoke channel.
    EXPECT_EQ(fixture.selectedCells.size(), 3);
    EXPECT_EQ(general.fixtureCells[0].size(), 3);
    EXPECT_EQ(general.subGroups.At(0)->fixtures[0].cells, QVector<bool>(3, true));
    EXPECT_EQ(fixture.defaultPresetStates, (QVector<bool>{true, false}));
    EXPECT_EQ(content.invertedFixtures, QVector<CFixture *>{&fixture});
}

}  // namespace
