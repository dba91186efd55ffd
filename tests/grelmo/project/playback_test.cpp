/*
 * Drives a whole project through its playback: scenes are started, faded, covered and stopped on
 * lamp matrices, and the tests check the light that results. The fixture prepares two matrices and
 * three scenes. A test acts through playback, choices or editing, lets time pass with Advance, and
 * then compares the picture (Shown), the levels on the channels (Sent), the items in their slots
 * (Playing) or what the controller mapper was told (Take). Slots and light change in a tick, so an
 * Advance has to stand between an action and a check of either. Take also empties its record, so
 * the next call returns only what came later.
 */
#include <gtest/gtest.h>

#include <QTemporaryDir>
#include <QTest>
#include <numeric>
#include <random>

#include "grelmo/effects/basic/color_effect.h"
#include "grelmo/effects/patterns/2d_matrix_effect.h"
#include "grelmo/effects/pictures/picture_effect.h"
#include "grelmo/effects/steps/step_effect.h"
#include "grelmo/project/file/project_xml.h"
#include "grelmo/project/timeline/time_blocks.h"
#include "tests/grelmo/support/test_project.h"

namespace {

// No alpha here, as Sent and Shown are compared without it. An image's own pixel() carries 0xff on
// top.
constexpr QRgb kRed = 0xff0000, kGreen = 0x00ff00, kBlue = 0x0000ff;
constexpr int kLamp = 512;  // the first fixture of the second matrix: dimmer, red, green, blue

/// Two matrices of 8 x 4 side by side, and three scenes.
class Playback : public testing::Test, public CTestProject {
protected:
    // The first matrix uses three channels for a lamp and the second uses four. Lamp n therefore
    // begins at channel 3 * n on the first and at kLamp + 4 * n on the second, with its red one
    // channel later.
    Playback() {
        using namespace ChannelType;
        AddMatrix({8, 4}, 0);
        AddMatrix({8, 4}, kLamp, MakeProfile({{Dimmer}, {Red}, {Green}, {Blue}}));
    }

    /// A selection of the first matrix's corners alone.
    CMatrixSelection &AddCorners() {
        // Two areas on one matrix, top left and bottom right. Lamps 2 to 5 of the first row lie
        // between them, and tests use those to see that nothing spills out. After the conversion
        // the selection holds its areas as shapeParts.
        CMatrixSelection &corners = AddSelection({{0, 0, 2, 2}, {6, 2, 2, 2}});
        corners.ConvertToShape(project.Layout());
        return corners;
    }
    // Reads universe 1, where the second matrix starts, in steps of four channels. DimmerOf(7) is
    // channel 28 of that universe.
    int DimmerOf(int fixture = 0) const { return project.universes.GetLevel(1, 4 * fixture); }

    CPlayback &playback = project.playback;
    CCurrentChoices &choices = project.choices;
    // These members are initialised before the constructor's body runs, so this selection and the
    // three scenes exist before a matrix does. It has to grow with each AddMatrix.
    CMatrixSelection &whole = choices.WholeSelection();
    // The order matters: the scenes get the indexes 0, 1 and 2, and tests that append more scenes
    // count on from 3.
    const int red = AddScene("R", Qt::red), green = AddScene("G", Qt::green), blue = AddScene("B", Qt::blue);
};

// The picture is as large as one matrix and has no alpha, so it covers with plain green. The
// effect keeps only the path, so the folder must live as long as the effect may still load from
// it.
std::unique_ptr<CPictureEffect> MakeGreenPicture(const QTemporaryDir &folder) {
    QImage picture(8, 4, QImage::Format_RGB32);
    picture.fill(Qt::green);
    auto effect = std::make_unique<CPictureEffect>();
    effect->file = folder.filePath("green.png");
    EXPECT_TRUE(picture.save(effect->file));
    return effect;
}

}  // namespace

TEST(NewProject, HasAMatrixWiredByColumns) {
    CTestProject test;
    test.project.Reset(true, true);
    // The second call must not pile another set of scenes and transitions onto the first.
    test.project.Reset(false, false);
    EXPECT_EQ(test.project.content.scenes.Count(), 1);
    EXPECT_EQ(test.project.content.transitions.Count(), 15);
    // Lamp 170 is the first that no longer fits into universe 0: 170 lamps of three channels take
    // 510 of its 512, so it opens universe 1 at channel 0. Its place follows from columns of 50
    // lamps: 3 * 50 + 20 = 170.
    const PatchEntry &entry = test.project.Layout().matrices.At(0)->patch.at(170);
    EXPECT_EQ(std::tuple(entry.universe, entry.redChannel, entry.x, entry.y), std::tuple(1, 0, 3.f, 20.f));
    const UsedUniverses &used = test.project.universes.used;
    // The distance to the first unused universe is the number of used ones in front, here
    // universes 0 to 14.
    EXPECT_EQ(std::find(used.begin(), used.end(), false) - used.begin(), 15);
}

TEST(NewProject, KeepsTheCellsOfScenesThatAreKept) {
    CTestProject test;
    test.AddScene("Kept", Qt::red);
    // The kept scene sits in the very first cell, the likeliest one to be handed out again, so the
    // scene that Reset adds has to find another.
    test.Scene(0).look.column = test.Scene(0).look.row = 0;
    test.project.Reset(false, true);
    EXPECT_TRUE(ButtonCellsFree(test.Scene(1).look, test.Scene(0).look));
}

TEST_F(Playback, PixelsReachTheirChannels) {
    // Cell (2, 1) is lamp 1 * 8 + 2 = 10, which starts at channel 30. Cell (1, 0) of the second
    // matrix is lamp 1: its dimmer is at kLamp + 4 and its red at kLamp + 5.
    PlayOn(AddSelection({{2, 1, 1, 1}}), AddScene("", QColor(200, 100, 51)));
    PlayOn(AddSelection({{1, 0, 1, 1}}, 1), AddScene("", QColor(10, 20, 31)));
    Advance(25);
    EXPECT_EQ(Sent(3 * 10), 0xc86433u);
    EXPECT_EQ(Sent(kLamp + 5), 0x0a141fu);
    // Seven channels are lit: three colours on each matrix and the one dimmer. The count proves
    // that no neighbour was touched.
    EXPECT_EQ(std::count(project.universes.output.begin(), project.universes.output.end(), 0), kAllChannels - 7)
        << "and one dimmer is open";

    // From here on the lamp's level goes to its dimmer alone. The colour channels were lit before,
    // so they have to be cleared once they drop out of the patch.
    project.Layout().matrices.At(1)->outputKind = OutputKind::Dimmer;
    project.UpdatePatch();
    Advance(25);
    EXPECT_EQ(DimmerOf(1), 20);
    EXPECT_EQ(Sent(kLamp + 5), 0u) << "the colours are no longer sent, and must not stay";

    // The master dimmer is a percentage: 200, 100 and 51 become 100, 50 and 25. It acts on the
    // matrix image and on the output, while Shown still gives the undimmed colour.
    project.masterDimmer = 50;
    Advance(25);
    EXPECT_EQ(Sent(3 * 10), 0x643219u);
    EXPECT_EQ(project.GetMatrixImage(0).pixel(2, 1), 0xff643219u);
    EXPECT_EQ(Shown(2, 1), 0xc86433u);
}

TEST_F(Playback, AVolumeCountsRowsFromTheBottomAndAlwaysPlaysWhole) {
    project.editing.ClearMatrices();
    AddVolume({2, 3}, 2);
    // The pixel is set by hand and sent without a scene. Two stages share each cell, so lamp 0 is
    // the top left of stage 0 and lamp 1, at channel 3, the same cell of stage 1.
    project.frames.frameImages[1].setPixel(0, 0, 0xffff0000);
    project.RenderDmxFrame();
    EXPECT_EQ(Sent(3), kRed);  // the cable starts at the top left and runs through the stages first

    // Only one cell is selected, yet the last of the 2 * 3 * 2 = 12 lamps must light up, since a
    // volume ignores the areas.
    PlayOn(AddSelection({{0, 0, 1, 1}}), blue);
    Advance(25);
    EXPECT_EQ(Sent(3 * 11), kBlue);
}

TEST_F(Playback, ASlotKeepsTheNewestTwo) {
    playback.PlayScene(red);
    playback.PlayScene(green);
    playback.PlayScene(blue);
    // The mapper hears at once, before a tick. The third scene pushes out the oldest, whose end is
    // told ahead of the new start.
    EXPECT_EQ(mapper.Take(), "+R +G -R +B");
    Advance(25);
    EXPECT_EQ(Playing(), "G B");
    EXPECT_EQ(Shown(7, 3, 1), kBlue);

    // Raising changes the order within the slot only. Green is then on top, and pressing it stops
    // it and uncovers blue.
    EXPECT_TRUE(playback.RaiseScene(*playback.ItemOf(Scene(green))));
    Advance(25);
    EXPECT_EQ(Shown(0, 0), kGreen);
    EXPECT_TRUE(playback.PressScene(green));
    Advance(25);
    EXPECT_EQ(Shown(0, 0), kBlue);
}

TEST_F(Playback, AStopFindsItsItemAfterSlotsHaveMovedOrGone) {
    CMatrixSelection &a = AddSelection({{0, 0, 1, 1}}), &b = AddSelection({{1, 0, 1, 1}}),
                     &c = AddSelection({{2, 0, 1, 1}});
    PlayOn(a, red);
    PlayOn(b, green);
    PlayOn(c, blue);
    Choose(a);
    // Stopping red empties the first slot, so the slots of b and c may move up before the next
    // stop looks for its item. No tick runs between these calls, which is why an item can't be
    // found by a remembered position.
    playback.StopScene(red);
    Choose(c);
    playback.StopScene(blue);
    PlayOn(b, red);
    Advance(25);
    EXPECT_EQ(Playing(), "G R");

    // The release is only queued here and carried out in the next tick, so it also takes the blue
    // scene that is started after it.
    playback.QueueReleaseAll();
    PlayOn(a, blue);
    Advance(25);
    EXPECT_EQ(project.playSlots.Count(), 0);
    EXPECT_TRUE(IsDark());
}

// Green covers red completely, but as the newest slot it may soon be stopped again, so red is kept
// below it. Only when blue comes on top of green does red's slot go.
TEST_F(Playback, ASlotGoesWhenAnOlderOneThanTheNewestCoversIt) {
    PlayOn(AddSelection({{1, 1, 2, 2}}), red);
    PlayOn(AddSelection({{0, 0, 4, 4}}), green);
    Advance(25);
    EXPECT_EQ(Playing(), "R | G");
    PlayOn(whole, blue);
    Advance(25);
    EXPECT_EQ(Playing(), "G | B");
    EXPECT_EQ(mapper.Take(), "+R +G +B -R");

    choices.SetCurrentTransition(&AddTransition(1000));
    CMatrixSelection &corner = AddSelection({{0, 0, 1, 1}});
    PlayOn(corner, red);
    Advance(1000);
    PlayOn(AddSelection({{0, 0, 8, 4}}), green);
    Advance(100);
    // This makes green the second newest, which would normally end red below it. Green is only
    // about 125 of 1000 ms in, so some 87 percent of red is still seen, about 223 of 255, and red
    // has to stay.
    PlayOn(AddSelection({{7, 0, 1, 1}}), blue);
    Advance(25);
    EXPECT_GT(qRed(Shown(0, 0)), 200) << "what is to cover it is still coming in";
}

TEST_F(Playback, WhatIsSeenThroughAnotherSceneStays) {
    // Each case lays something over blue that doesn't hide it: a shape with open edges, a picture
    // with alpha 0, or a scene that adds its light. Blue's slot must then survive although newer
    // slots follow.
    constexpr int kCircle = 1;
    const int logo = AddScene("Logo", QColor(0, 255, 0, 0));
    CMatrixSelection &corner = AddSelection({{7, 3, 1, 1}}, 1);
    const struct {
        const char *name;
        std::function<void()> cover;
        QRgb seen = kBlue;
    } cases[] = {
        {"a shape", [&] { choices.SetSelectionShape(kCircle), PlayOn(whole, red); }},
        {"a transparent picture",
         [&] {
             PlayOn(AddSelection({{0, 0, 8, 4}}), logo);
         }},
        {"a blended scene",
         [&] {
             choices.SetBlendMode(QPainter::CompositionMode_Plus);
             PlayOn(AddSelection({{0, 0, 8, 4}}), red);
             // SetBlendMode also changes what already plays on the current selection. The corner
             // is chosen first, so that going back to SourceOver leaves the red scene with Plus.
             Choose(corner);
             choices.SetBlendMode(QPainter::CompositionMode_SourceOver);
         },
         kBlue | kRed},
    };
    for (const auto &c : cases) {
        SCOPED_TRACE(c.name);
        PlayOn(whole, blue);
        Advance(25);
        c.cover();
        Advance(25);
        // The corner lies on the other matrix. Its slot makes the covering one no longer the
        // newest, which is when slots below it are tested for removal.
        PlayOn(corner, green);
        PlayOn(corner, red);
        Advance(50);
        EXPECT_EQ(Shown(0, 0), c.seen);
        playback.Clear();
        choices.SetSelectionShape(CMatrixSelection::kNoShape);
    }

    // Only two remain on one selection. The third pushes the lowest out, but not at once.
    Choose(whole);
    choices.SetCurrentTransition(&AddTransition(1000));
    // The transparent scenes let blue be seen all the time. Blue stays whole while the third one
    // comes in and begins its own 1000 ms only after that, so it is near half, 0x80, about 525 ms
    // later.
    for (const int scene : {blue, logo, logo}) {
        playback.PlayScene(scene);
        Advance(1000);
        EXPECT_EQ(Shown(0, 0), kBlue);
    }
    Advance(525);
    EXPECT_PRED3(IsNear, Shown(0, 0), 0x000080, 9);
    Advance(600);
    EXPECT_EQ(Shown(0, 0), 0u);
}

TEST_F(Playback, APartComesBackFromUnderTheWholeWall) {
    CMatrixSelection &part = AddSelection({{0, 0, 2, 2}}), &corner = AddSelection({{7, 3, 1, 1}});
    PlayOn(part, red);
    Advance(25);
    Choose(whole);
    // Each press toggles: blue on, green on, green off, blue off. The red part must outlast both
    // covers.
    for (const int scene : {blue, green, green, blue}) {
        playback.PressScene(scene);
        Advance(50);
    }
    EXPECT_EQ(Shown(0, 0), kRed) << "two scenes have come and gone above it";

    const PlayItemId block = playback.PlaySceneOnSelection(blue, whole, false)->id;
    Advance(50);
    // The corner makes the blue block no longer the newest slot. A cover set by a user would now
    // end red for good, but a time line's block goes again at its end, so red has to be kept below
    // it.
    const PlayItemId other = playback.PlaySceneOnSelection(green, corner, false)->id;
    Advance(50);
    playback.RemoveItem(block);
    playback.RemoveItem(other);
    Advance(50);
    EXPECT_EQ(Shown(0, 0), kRed) << "blocks of a time line have come and gone above it";
}

// A scene with steps plays on the whole wall, whatever part or shape was current at its start. Its
// button must therefore find it again after another selection and shape have been chosen, or it
// could only start it once more.
TEST_F(Playback, AButtonEndsTheStepsThatItStartedWhateverIsChosen) {
    Scene(blue).layers[0] = std::make_unique<CStepEffect>();
    CMatrixSelection &part = AddSelection({{0, 0, 1, 1}});
    Choose(part);
    EXPECT_TRUE(playback.PressScene(blue));
    Choose(AddCorners());
    choices.SetSelectionShape(1);
    EXPECT_TRUE(playback.IsScenePlaying(Scene(blue)));
    EXPECT_TRUE(playback.SwitchScene(blue, false));
    Advance(50);
    EXPECT_EQ(Playing(), "");

    const CSceneRenderer *block = playback.PlaySceneOnSelection(blue, part, false);
    EXPECT_EQ(block->Selection().shape, CMatrixSelection::kNoShape) << "the shape is for something else";
    // Both selections lead to the same whole wall for steps, so the second call finds the running
    // item instead of starting another.
    EXPECT_EQ(playback.PlaySceneOnSelection(blue, AddCorners(), false), block);
}

// Red has been leaving for 300 ms when its transition is reversed. Running back takes the same 300
// ms, so 400 ms are enough. By hand, progress 0 is the point where red was still whole. The mapper
// was told of the stop and has to hear that the scene plays again.
TEST_F(Playback, AFadingSceneComesBackWhenItsTransitionIsTurnedRound) {
    choices.SetCurrentTransition(&AddTransition(1000));
    playback.PressScene(red);
    Advance(1000);
    for (const bool byHand : {false, true}) {
        playback.PressScene(red);
        Advance(300);
        if (byHand) {
            choices.playingTransition->Pause();
            choices.playingTransition->SetProgress(0);
        } else {
            choices.playingTransition->Start(false, false);
        }
        Advance(400);
        EXPECT_EQ(Shown(0, 0), kRed);
        // Red is whole again at this point, without a trace of the fade, so the second round
        // begins like the first.
        EXPECT_EQ(Playing(), "R");
        EXPECT_TRUE(mapper.Take().endsWith("-R +R"));
    }
}

// Two scenes are part of the way through when the current transition is replaced. The new one
// takes 100 s, so one tick moves it by only 0.025 percent, and a larger change in the picture
// would be a jump caused by the exchange.
TEST_F(Playback, AnotherTransitionLeavesEachSceneWhereItIs) {
    choices.SetCurrentTransition(&AddTransition(1000));
    playback.PressScene(red);
    Advance(1000);
    playback.PressScene(green);
    Advance(250);
    playback.PressScene(red);
    Advance(250);
    const QRgb before = Shown(0, 0);
    choices.SetCurrentTransition(&AddTransition(100'000));
    Advance(25);
    EXPECT_PRED3(IsNear, Shown(0, 0), before, 3);

    choices.SetCurrentTransition(nullptr);
    choices.SetCurrentTransition(&AddTransition(500));
    EXPECT_TRUE(choices.playingTransition->ended) << "the scene is in, and Pause is for the next one";
}

// Asked for a scene that already plays on that selection, a time line takes over the running item
// if it is on top and stays. If it lies below another or is fading out, a new item is started, as
// the old one would stay hidden or disappear.
TEST_F(Playback, ATimeLineTakesOverOnlyWhatIsNotOnItsWayOut) {
    choices.SetCurrentTransition(&AddTransition(1000));
    playback.PressScene(red);
    playback.PressScene(blue);
    Advance(1000);
    const PlayItemId upper = playback.ItemOf(Scene(blue))->id;
    const PlayItemId block = playback.PlaySceneOnSelection(red, whole, false)->id;
    Advance(25);
    EXPECT_EQ(Shown(0, 0), kRed) << "it lay below the other one";
    playback.RemoveItem(block);
    // With the block gone blue is on top again, so the same id comes back and nothing is
    // restarted.
    EXPECT_EQ(playback.PlaySceneOnSelection(blue, whole, false)->id, upper);

    playback.PressScene(blue);
    // Blue is half gone here. Taking over that item would leave the wall dark 500 ms later.
    Advance(500);
    playback.PlaySceneOnSelection(blue, whole, false);
    Advance(1000);
    EXPECT_EQ(Shown(0, 0), kBlue) << "it was just fading out";
}

TEST_F(Playback, EachStageOfAVolumeGetsItsLevels) {
    project.editing.ClearMatrices();
    project.SetModes(true, 0, kZForward);
    const auto lamp =
        MakeProfile({{ChannelType::Dimmer}, {ChannelType::Red}, {ChannelType::Green}, {ChannelType::Blue}});
    // Three stages of one lamp with four channels each, so stage n has its dimmer at channel 4 * n
    // and its colours behind it.
    for (int stage = 0; stage < 3; ++stage) {
        project.Layout().matrices.Append(std::make_unique<CMatrix>("Stage", PatchKind::Grid, QSize(1, 1), lamp, true));
    }
    Patch3DMatrices(project.Layout(), 0);
    project.UpdateMatrices();
    // A transparent layer below a colour: white below white, which must not darken from tick to tick.
    auto white = std::make_unique<CColorEffect>();
    white->color = QColor(200, 200, 200);
    Scene(red).layers[0] = std::make_unique<CColorEffect>();
    static_cast<CColorEffect &>(*Scene(red).layers[0]).color = QColor(0, 0, 0, 0);
    // Layers multiply unless told otherwise. If the last frame were still there underneath, 200
    // would become 200 * 200 / 255 = 157 in the next tick and go on falling, so the frame must
    // start afresh each time.
    Scene(red).layers.push_back(std::move(white));
    playback.PlayScene(red);
    Advance(250);
    for (int stage = 0; stage < 3; ++stage) {
        EXPECT_EQ(project.universes.GetLevel(0, 4 * stage), 255);
        EXPECT_EQ(Sent(4 * stage + 1), 0xc8c8c8u);
    }
}

TEST_F(Playback, LampsOnControllersFollowWhatIsChosen) {
    CMatrixSelection &left = AddSelection({{0, 0, 4, 4}}), &right = AddSelection({{4, 0, 4, 4}});
    CTransition &fade = AddTransition(100);
    // The order counts in this comparison. When the choice moves from left to right, left's lamps
    // leave the list and right's are added behind those of the transition.
    const auto areLit = [this](const QVector<const CTriggerSet *> &lamps) { return mapper.lamps == lamps; };
    Choose(left);
    choices.SetCurrentTransition(&fade);
    EXPECT_TRUE(areLit({&left.triggers, &fade.triggers}));
    // The work selection isn't a saved one, but it has the same cells as right, so right's lamps
    // are the ones that light.
    choices.WorkSelection().CopyAreas(right);  // drawn by hand, on the same cells
    Choose(choices.WorkSelection());
    EXPECT_TRUE(areLit({&fade.triggers, &right.triggers}));
    // The list holds pointers into the selections and transitions, so removing one has to take its
    // lamps out as well.
    project.editing.RemoveSelection(1);
    project.editing.RemoveTransition(0);
    EXPECT_TRUE(areLit({}));
}

// Red plays in two slots, on the corner and on the whole wall. It ends for the mapper only when
// its last item goes, so two removals give a single message.
TEST_F(Playback, OfEachSceneThatEndsTheProgramHearsOnce) {
    CMatrixSelection &corner = AddSelection({{0, 0, 1, 1}});
    const auto removeEach = [this] {  // as a time line does at its end
        project.playSlots.ForEachItem([this](const CSceneRenderer &item) { playback.RemoveItem(item.id); });
    };
    const struct {
        const char *name;
        std::function<void()> act;
        const char *told;
    } cases[] = {
        {"release all", [this] { playback.QueueReleaseAll(); }, "-R"},
        {"another project", [this] { playback.Clear(); }, "-R"},
        {"one by one", removeEach, "-R"},
        {"one by one, then started anew", [&] { removeEach(), playback.PlayScene(red); }, "+R"},
        {"stopped, then released", [this] { playback.StopAllOnSelection(), playback.QueueReleaseAll(); }, "-R -R"},
        {"stopped, then started anew", [this] { playback.PressScene(red), playback.PressScene(red); }, "-R +R"},
        {"one by one, after they were restored",
         [&] { playback.Clear(), playback.RestoreSlot(corner, {red}), Advance(25), mapper.Take(), removeEach(); },
         "-R"},
    };
    for (const auto &c : cases) {
        playback.Clear();
        PlayOn(corner, red);
        PlayOn(whole, red);
        Advance(25);
        // Throws away the messages of the clean-up and of the start, so that only those of the
        // action are compared.
        mapper.Take();
        c.act();
        Advance(50);
        EXPECT_EQ(mapper.Take(), c.told) << c.name;
    }
}

// Red fades out on the left and plays on the right, where green covers it. Blue, started last,
// makes green an older cover, so red's right item is dropped. Only the fading one is then left,
// and the end of red must be told once, not again when the fade is over.
TEST_F(Playback, TheLampOfACoveredSceneGoesOutThoughItStillFadesElsewhere) {
    CMatrixSelection &left = AddSelection({{0, 0, 1, 1}}), &right = AddSelection({{4, 0, 1, 1}});
    playback.PlaySceneOn(red, left, nullptr);
    playback.StopItem(*project.playSlots.FindItem(Scene(red), left), &AddTransition(1000));
    playback.PlaySceneOn(red, right, nullptr);
    playback.PlaySceneOn(green, AddSelection({{4, 0, 4, 4}}), nullptr);
    Advance(25);
    playback.PlaySceneOn(blue, left, nullptr);
    mapper.Take();
    Advance(1100);
    EXPECT_EQ(mapper.Take(), "-R");
}

// Worked through: 250 of 1000 ms give 25 percent, 0x40. The slower transition goes on from there,
// and 500 of 2000 ms add another 25, giving 0x80. The stop runs back at the same pace, down to
// 0x40 after 500 ms and to dark after 1000.
TEST_F(Playback, ScenesFadeInAndOutInTrueTime) {
    CTransition &fade = AddTransition(1000);
    choices.SetCurrentTransition(&fade);
    playback.PlayScene(red);
    Advance(250);
    EXPECT_PRED3(IsNear, Sent(0), 0x400000, 2);

    // A slower one takes over at the same point; a stop turns round there.
    choices.SetCurrentTransition(&AddTransition(2000));
    Advance(500);
    EXPECT_PRED3(IsNear, Sent(0), 0x800000, 2);
    playback.StopScene(red);
    Advance(500);
    EXPECT_PRED3(IsNear, Sent(0), 0x400000, 2);
    EXPECT_EQ(Playing(), "(R)");
    Advance(500);
    EXPECT_TRUE(IsDark());
    // The light is gone in one tick and the slot is cleared away in the next.
    Advance(25);
    EXPECT_EQ(project.playSlots.Count(), 0);
    EXPECT_EQ(choices.playingTransition, nullptr);
}

TEST_F(Playback, ScenesTakeOverFromTheLightThatIsThere) {
    // Each of the 32 lamps has one channel at 255, so the full sum is 8160.
    constexpr int kFadeMs = 1000, kFull = 255 * 8 * 4;
    const auto press = [this](int scene) { return [this, scene] { playback.PressScene(scene); }; };
    // Each colour fills one of three channels, so while one takes over from another their sum stays on the first wall.
    const struct {
        const char *name;
        std::vector<std::pair<int, std::function<void()>>> presses;  // after so many ms
        int end;
    } cases[] = {
        {"a third", {{200, press(green)}, {200, press(blue)}}, kFull},
        {"back to the first", {{200, press(green)}, {200, press(red)}}, kFull},
        {"back and forth", {{200, press(green)}, {100, press(red)}, {100, press(green)}, {50, press(red)}}, kFull},
        {"many",
         {{200, press(green)}, {75, press(blue)}, {25, press(red)}, {50, press(green)}, {25, press(blue)}},
         kFull},
        {"all in one tick", {{200, press(green)}, {200, press(blue)}, {0, press(red)}, {0, press(green)}}, kFull},
        {"then all go", {{200, press(green)}, {100, press(blue)}, {100, press(blue)}, {200, press(green)}}, 0},
        {"a flash while the last goes", {{100, press(red)}, {200, press(blue)}, {200, press(blue)}}, 0},
        {"lower one goes",
         {{200, press(green)}, {200, press(blue)}, {100, [this] { playback.StopScene(green); }}},
         kFull},
    };
    // The rule has to hold for mixing colours and for transitions that move an edge over the wall,
    // since these build up the picture in different ways.
    for (const CTransition &way :
         {CTransition("", TransitionFamily::Fade, 0), CTransition("", TransitionFamily::Move, 0),
          CTransition("", TransitionFamily::Lines, 2)}) {
        for (const auto &c : cases) {
            SCOPED_TRACE(testing::Message() << c.name << ", family " << int(way.family));
            CTransition &transition = AddTransition(kFadeMs, way.family, way.kind);
            Choose(whole);
            // Red comes in as a cut, so the first tick already finds the full sum that before
            // starts with.
            choices.SetCurrentTransition(nullptr);
            playback.PressScene(red);
            choices.SetCurrentTransition(&transition);
            int before = kFull, steepest = 0;
            const auto tick = [&] {
                Advance(25);
                const LevelBank &levels = project.universes.output;
                const int light = std::accumulate(levels.begin(), levels.begin() + kLamp, 0);
                // exchange returns the old sum and stores the new one, so this is the fall since
                // the last tick. A rise gives a negative number and is ignored.
                steepest = std::max(steepest, std::exchange(before, light) - light);
            };
            tick();
            for (const auto &[wait, act] : c.presses) {
                for (int ms = 0; ms < wait; ms += 25) {
                    tick();
                }
                act();
            }
            for (int ms = 0; ms < kFadeMs + 50; ms += 25) {
                tick();
            }
            // A plain fade to dark falls by 8160 * 25 / 1000 = 204 in a tick. The limit is ten
            // times that, 2040, so only a real jump in the light fails.
            EXPECT_LT(steepest, kFull / 4);
            EXPECT_EQ(before, c.end);
            playback.Clear();
        }
    }
}

// The part is pressed while something lies over it in various ways. Blue has to begin from the
// light that is seen there at that moment, not from what its own slot held below the cover.
TEST_F(Playback, ASceneFadesInFromWhatIsSeenAtItsPlace) {
    CMatrixSelection &part = AddSelection({{0, 0, 4, 4}});
    CTransition &fade = AddTransition(1000);
    const auto play = [&](CMatrixSelection &where, int scene, bool fades) {
        choices.SetCurrentTransition(fades ? &fade : nullptr);
        Choose(where);
        choices.FollowSlotTransition();
        playback.PressScene(scene);
    };
    const struct {
        const char *name;
        std::function<void()> before;
        const char *playing;
    } cases[] = {
        {"covered", [&] { play(part, red, false), play(whole, green, false); }, "G | B"},
        {"being covered", [&] { play(part, red, false), Advance(25), play(whole, green, true), Advance(400); },
         "R | G | B"},
        {"uncovered again",
         [&] {
             play(part, red, false), play(whole, green, false), Advance(25);
             choices.SetCurrentTransition(&fade);
             playback.StopScene(green), Advance(400);
         },
         "R B"},
        {"was covered itself", [&] { play(part, blue, false), play(part, red, false), play(whole, green, false); },
         "R | G | B"},
    };
    for (const auto &c : cases) {
        SCOPED_TRACE(c.name);
        c.before();
        Advance(25);
        QRgb before = Shown(0, 0);
        play(part, blue, true);
        for (int ms = 0; ms < 1000; ms += 25) {
            Advance(25);
            // One tick of the fade moves a channel by about 6 of 255, so a tolerance of 20 lets
            // the fade pass and catches a jump.
            ASSERT_PRED3(IsNear, Shown(0, 0), before, 20) << ms;
            before = Shown(0, 0);
        }
        EXPECT_EQ(Shown(0, 0), kBlue);
        Advance(25);
        EXPECT_EQ(Playing(), c.playing);
        playback.Clear();
    }

    // A time line keeps what it has started before.
    playback.PlaySceneOnSelection(red, part, false);
    const PlayItemId cover = playback.PlaySceneOnSelection(green, whole, false)->id;
    const PlayItemId upper = playback.PlaySceneOnSelection(blue, part, false)->id;
    // Id 0 belongs to no item, so the first round removes nothing. The next two take the layers
    // off from above and bring back green, then red, which the time line kept although it was
    // covered.
    for (const auto &[id, seen] : {std::pair{PlayItemId(0), kBlue}, {upper, kGreen}, {cover, kRed}}) {
        playback.RemoveItem(id);
        Advance(25);
        EXPECT_EQ(Shown(0, 0), seen);
    }
}

// Green is halted at 600 of 1000 ms, which mixes 40 percent red, 0x66, with 60 percent green,
// 0x99. Another scene then comes and goes above it. Afterwards green has to be whole, not stuck at
// the point where it was halted.
TEST_F(Playback, AHaltedSceneIsWholeWhenTheOneAboveItGoes) {
    CTransition &fade = AddTransition(1000);
    const auto halt = [this] { choices.playingTransition->Pause(); };
    const auto run = [this](bool forward) { choices.playingTransition->Start(forward, false); };
    const struct {
        const char *name;
        std::function<void()> leave, comeBack;
        QRgb end = kGreen;
    } cases[] = {
        {"the upper one is in", [&] { playback.PressScene(blue), Advance(1025); }, [&] { playback.PressScene(blue); }},
        {"it is still coming in", [&] { playback.PressScene(blue), Advance(300); }, [&] { playback.PressScene(blue); }},
        {"it goes backwards", [&] { playback.PressScene(blue), Advance(300); }, [&] { run(false); }},
        {"both had to wait",
         [&] {
             // Progress 0 takes green out of the picture, and with the transitions paused blue
             // can't begin either, so red alone is seen. Once released, both have to run, which
             // 2050 ms allow for two fades of 1000.
             choices.playingTransition->SetProgress(0);
             playback.transitionsPaused = true;
             playback.PressScene(blue), Advance(100);
             EXPECT_EQ(Shown(0, 0), kRed);
             playback.transitionsPaused = false;
             run(true), Advance(2050);
         },
         [&] { playback.PressScene(blue); }},
        {"it was fading out",
         [&] {
             run(true), Advance(1000);
             playback.PressScene(green), Advance(400), halt();
             playback.PressScene(blue), Advance(1050);
         },
         [&] { playback.PressScene(blue); }, 0},
    };
    for (const auto &c : cases) {
        SCOPED_TRACE(c.name);
        choices.SetCurrentTransition(nullptr);
        playback.PressScene(red);
        choices.SetCurrentTransition(&fade);
        playback.PressScene(green);
        Advance(600);
        halt();
        Advance(1000);
        EXPECT_PRED3(IsNear, Shown(0, 0), 0x669900, 3);
        c.leave();
        c.comeBack();
        Advance(1050);
        EXPECT_EQ(Shown(0, 0), c.end);
        playback.Clear();
    }
}

// Red is stopped 500 ms before green, and each counts from its own stop. After 1025 ms red is gone
// while green is only a little past the middle.
TEST_F(Playback, EachSceneFadesOutInItsOwnTime) {
    choices.SetCurrentTransition(&AddTransition(1000));
    playback.PlayScene(red);
    playback.PlayScene(green);
    Advance(1000);
    playback.StopScene(red);
    Advance(500);
    playback.StopScene(green);
    Advance(25);
    EXPECT_EQ(Playing(), "(R) (G)");
    Advance(500);
    EXPECT_EQ(Playing(), "(G)");
    EXPECT_FALSE(playback.PlayScene(green)) << "a press during the fade ends it";
    Advance(25);
    EXPECT_TRUE(IsDark());
}

TEST_F(Playback, ATransitionWithoutDurationIsACut) {
    mapper.state.staticFades = true;
    // Static levels are stored for each matrix in turn. The first entry is empty, and the second
    // sets the first channel of the second matrix, which is the dimmer of its lamp 0.
    Scene(red).staticLevels = {{}, QByteArray(1, 100)};
    choices.SetCurrentTransition(&AddTransition(0));
    playback.PlayScene(red);
    // Several ticks are checked because a duration of 0 must count as finished in the first one
    // and stay so.
    for (int tick = 0; tick < 3; ++tick) {
        Advance(25);
        EXPECT_EQ(Sent(0), kRed);
        EXPECT_EQ(DimmerOf(), 100);
    }
    playback.StopScene(red);
    Advance(25);
    EXPECT_TRUE(IsDark());
}

// An intensity of 50 gives 255 / 2 = 127, 0x7f. Half way through the fade half of that, 0x40, lies
// over half of the blue, 0x80. The intensity must not make the blue below leave faster, nor touch
// lamps outside the shape.
TEST_F(Playback, ADimmedSceneLeavesTheOthersAlone) {
    for (const bool showIntensity : {true, false}) {
        mapper.state.showIntensity = showIntensity;
        choices.SetCurrentTransition(nullptr);
        Scene(red).intensity = 50;
        PlayOn(whole, blue);
        Choose(AddCorners());
        choices.SetCurrentTransition(&AddTransition(1000));
        playback.PlayScene(red);
        playback.PlaySceneOn(green, AddSelection({{7, 0, 1, 1}}), nullptr);
        Advance(500);
        EXPECT_PRED3(IsNear, Sent(0), 0x400080, 2) << "half way, not at double speed";
        // Also in the tick that reaches the end, and after it.
        for (int tick = 0; tick < 25; ++tick) {
            Advance(25);
            ASSERT_EQ(Sent(3 * 4), kBlue) << "around the shape, tick " << tick;
            ASSERT_EQ(Sent(3 * 7), kGreen);
        }
        EXPECT_EQ(Sent(0), 0x7f0000u);
        // The setting decides only whether the picture on screen is dimmed too. The output is
        // dimmed in both cases.
        EXPECT_EQ(Shown(0, 0), showIntensity ? 0x7f0000u : kRed);
        playback.QueueReleaseAll();
        Advance(25);
        EXPECT_TRUE(IsDark());
    }
}

// Alpha 128 lets half of the blue through, 127. The logo adds 200 * 0.5 = 100 and, at intensity
// 50, only 50 of that, 0x32. So the intensity dims what the logo gives and not how much it hides.
// The same has to come out for one layer and for two.
TEST_F(Playback, ADimmedLogoLetsTheSceneBehindItThrough) {
    const QColor glass(0, 200, 0, 128);
    const int logo = AddScene("Logo", Qt::transparent), alone = AddScene("One layer", glass);
    auto layer = std::make_unique<CColorEffect>();
    layer->color = glass;
    layer->blendMode = QPainter::CompositionMode_SourceOver;
    Scene(logo).layers.push_back(std::move(layer));
    Scene(logo).intensity = Scene(alone).intensity = 50;
    for (const bool showIntensity : {true, false}) {
        mapper.state.showIntensity = showIntensity;
        for (const int scene : {logo, alone}) {
            PlayOn(whole, blue);
            PlayOn(AddSelection({{0, 0, 8, 4}}), scene);
            Advance(500);
            EXPECT_PRED3(IsNear, Sent(0), 0x00327fu, 2);
            playback.Clear();
        }
    }
}

TEST_F(Playback, AShapeWithoutAPictureShowsWhatLiesBelow) {
    // A scene whose only layer is empty draws nothing, and that must count as transparent rather
    // than black.
    Scene(red).layers[0] = nullptr;
    PlayOn(whole, blue);
    PlayOn(AddCorners(), red);
    Advance(25);
    EXPECT_EQ(Shown(0, 0), kBlue);
}

TEST_F(Playback, LayersAndItemsBlend) {
    auto yellow = std::make_unique<CColorEffect>();
    yellow->color = Qt::yellow;
    const int cyan = AddScene("C", Qt::cyan);
    // Cyan times yellow leaves green, so this scene is green although it is named after cyan.
    Scene(cyan).layers.push_back(std::move(yellow));  // multiplied: green

    choices.SetBlendMode(QPainter::CompositionMode_Difference);
    playback.PlayScene(red);
    EXPECT_EQ(playback.ItemOf(Scene(red))->blendMode, QPainter::CompositionMode_SourceOver) << "nothing below it";
    playback.PlayScene(cyan);
    Advance(25);
    // The difference of red and green is 255 in both channels. Multiplying them, as below, leaves
    // 0.
    EXPECT_EQ(Shown(0, 0), kRed | kGreen);
    choices.SetBlendMode(QPainter::CompositionMode_Multiply);
    Advance(25);
    EXPECT_EQ(Shown(0, 0), 0u);
    playback.StopScene(red);
    Advance(25);
    EXPECT_EQ(Shown(0, 0), kGreen) << "the lowest is drawn plainly";
}

// The fade runs between the picture without the new scene and the finished blend. Plus ends at 100
// + 60 = 160 and is at 130 half way. Multiply ends at 100 * 60 / 255 = 24 and is at 62.
// DestinationOut erases to 0 and is at 50. Fading the scene's colour first and blending it
// afterwards would give other values for some modes.
TEST_F(Playback, ATransitionLeadsToTheBlendedPicture) {
    const int gray = AddScene("", QColor(100, 100, 100)), dim = AddScene("", QColor(60, 0, 0));
    const struct {
        QPainter::CompositionMode mode;
        QRgb halfWay, end;
    } cases[] = {
        {QPainter::CompositionMode_Plus, 0x826464, 0xa06464},
        {QPainter::CompositionMode_Multiply, 0x3e3232, 0x180000},
        {QPainter::CompositionMode_DestinationOut, 0x323232, 0},
    };
    // On one whole matrix, on a part of it and on both.
    for (CMatrixSelection *where : {&AddSelection({{0, 0, 8, 4}}), &AddSelection({{0, 0, 2, 2}}), &whole}) {
        for (const auto &c : cases) {
            SCOPED_TRACE(testing::Message() << where->areaSizes[0].width() << " wide, mode " << c.mode);
            choices.SetCurrentTransition(nullptr);
            PlayOn(*where, gray);
            Advance(25);
            choices.SetBlendMode(c.mode);
            choices.SetCurrentTransition(&AddTransition(1000));
            playback.PlayScene(dim);
            Advance(25);
            EXPECT_PRED3(IsNear, Shown(0, 0), 0x646464, 5) << "it has hardly begun";
            Advance(475);
            EXPECT_PRED3(IsNear, Shown(0, 0), c.halfWay, 2);
            Advance(500);
            EXPECT_PRED3(IsNear, Shown(0, 0), c.end, 2);
            playback.Clear();
            choices.SetBlendMode(QPainter::CompositionMode_SourceOver);
        }
    }
}

// Red is 900 of 1000 ms into its fade when the transition is taken away. Without one a scene is
// drawn whole, so a leaving scene has to end at once instead.
TEST_F(Playback, ASceneThatIsFadingOutGoesWithItsTransition) {
    choices.SetCurrentTransition(&AddTransition(1000));
    playback.PlayScene(red);
    Advance(1000);
    playback.StopScene(red);
    Advance(900);
    choices.SetCurrentTransition(nullptr);
    Advance(25);
    EXPECT_EQ(Shown(0, 0), 0u) << "it must not flash up";
    Advance(25);
    EXPECT_EQ(Playing(), "");
}

TEST_F(Playback, WhatPlaysFollowsTheMatrices) {
    CMatrixSelection &corners = AddCorners();
    PlayOn(whole, red);
    AddMatrix({2, 2}, 1024);
    Advance(25);
    EXPECT_EQ(Sent(1024), kRed) << "it plays on all matrices";
    // Moving a matrix and changing the spacing alters where the cells lie in the view.
    // UpdateSelections has to carry that over to what plays, or the item would no longer match the
    // whole wall and its button.
    project.Layout().matrices.At(1)->viewOffsetY -= 1;
    project.Layout().cells.spacing.setX(0.15f);
    choices.UpdateSelections();
    Advance(25);
    EXPECT_EQ(Shown(7, 3, 1), kRed);
    EXPECT_TRUE(playback.PressScene(red)) << "its button still stops it";
    Advance(25);
    EXPECT_TRUE(IsDark());

    ASSERT_EQ(corners.shapeParts.size(), 2u);
    // The parts start in columns 0 and 6. With the new spacing of 0.15 one column takes 0.35, so
    // they have to lie 2.1 apart.
    EXPECT_NEAR(corners.shapeParts[1].viewRect.x() - corners.shapeParts[0].viewRect.x(), 6 * 0.35, 1e-4)
        << "a file would lose the shape";
}

TEST_F(Playback, APatternAlongTheCableTurnsRoundWithIt) {
    // Wires the matrix one way, starts a rainbow, rewires it and lets three beats pass. The result
    // has to be the same as if the final wiring had been there from the start. Clearing the
    // project makes the rainbow scene 0 in each call.
    const auto shown = [this](int before, int now) {
        project.Clear();
        CMatrix &matrix = AddMatrix({4, 1}, 0);
        const auto wire = [&](int way) {
            matrix.wiringWay = way;
            PatchMatrix(matrix, 0);
            project.UpdateMatrices();
        };
        wire(before);
        auto rainbow = std::make_unique<C2DMatrixEffect>();
        rainbow->pattern = {int(FlatPattern::Rainbow), 4, 1, 1, 0, false, false};
        rainbow->beatMode = BeatMode::Beat;
        Scene(AddScene("Rainbow", Qt::red)).layers.front() = std::move(rainbow);
        project.playback.PlayScene(0);
        Advance(25);
        wire(now);
        for (int beat = 0; beat < 3; ++beat) {
            project.playback.OnNewBeat();
            Advance(25);
        }
        return std::vector{Shown(0, 0), Shown(1, 0), Shown(2, 0), Shown(3, 0)};
    };
    EXPECT_EQ(shown(0, kFromRight), shown(kFromRight, kFromRight));
    // Shows that the two ways do differ, as the comparison above would prove nothing otherwise.
    EXPECT_NE(shown(0, 0), shown(0, kFromRight));
}

// Each change of cell size moves the matrix in the view, and 200 of them would add up small
// rounding errors. Even 78.4999 would be cut to 7849, so the way back to the default cells must
// give the exact place again.
TEST_F(Playback, MatricesKeepTheirPlacesWhileTheCellsAreResized) {
    CMatrixLayout &layout = project.Layout();
    CMatrix &far = AddMatrix({2, 2}, 1024);
    far.viewOffsetX = 78.5f;
    for (int step = 0; step < 200; ++step) {
        CellGeometry cells = layout.cells;
        cells.size.setX(0.2f + 0.01f * float(step % 30));
        layout.SetCells(cells);
    }
    layout.SetCells({});
    EXPECT_EQ(TruncateScaled(far.viewOffsetX, 100), 7850) << "in the file it would lie on another cell";
}

TEST_F(Playback, PaintedStepsOutliveAMatrixThatWasDraggedFarAway) {
    auto steps = std::make_unique<CStepEffect>();
    steps->NewStep(0, nullptr)->DrawShape({0, 0, 2, 2}, Qt::blue, {}, whole.areaSizes[0]);
    // This reference stays valid after the move below: the unique_ptr hands on the same effect, so
    // the step and its image don't change their address.
    const QImage &painted = steps->Steps().At(0)->image;
    const QRgb before = painted.pixel(0, 0);
    Scene(red).layers[0] = std::move(steps);
    CMatrix &dragged = *project.Layout().matrices.At(1);
    const float place = dragged.viewOffsetX;
    // The first round takes the matrix 100000 units away, the second brings it back. Neither may
    // resize or redraw the painted image.
    for (const float way : {1e5f, 0.f}) {
        dragged.viewOffsetX = place + way;
        dragged.viewOffsetY = -way;
        choices.UpdateSelections();
        EXPECT_EQ(painted.pixel(0, 0), before);
    }
}

TEST_F(Playback, StaticLevelsStayInTheirSelectionAndFade) {
    mapper.state.staticFades = true;
    Scene(red).staticLevels = {{}, QByteArray(4, char(255))};
    Scene(green).staticLevels = {{}, QByteArray(1, 100)};
    // Two lamps are selected, so lamp 2 has to stay dark. The four bytes would turn lamp 0 white,
    // but the scene's red pixel decides its colour channels.
    PlayOn(AddSelection({{0, 0, 2, 1}}, 1), red);
    Advance(25);
    EXPECT_EQ(std::tuple(DimmerOf(0), DimmerOf(1), DimmerOf(2)), std::tuple(255, 255, 0));
    EXPECT_EQ(Sent(kLamp + 1), kRed) << "pixels win over static levels";

    choices.SetCurrentTransition(&AddTransition(1000));
    playback.PlayScene(green);
    Advance(500);
    // Each scene gives half of its level: 255 / 2 rounded to 128, plus 100 / 2.
    EXPECT_EQ(DimmerOf(), 128 + 50);
    Advance(500);
    EXPECT_EQ(DimmerOf(), 100);
    Scene(blue).staticLevels = Scene(green).staticLevels;
    playback.PlayScene(blue);
    // Both scenes hold the same level, so their shares have to add up to 100 in each tick of the
    // fade, with no dip from rounding.
    for (int tick = 0; tick < 40; ++tick) {
        Advance(25);
        EXPECT_EQ(DimmerOf(), 100);
    }

    mapper.state.staticFades = false;
    // Stopping all of a selection is a cut even with a transition of 1000 ms chosen, so one tick
    // is enough.
    playback.StopAllOnSelection();
    Advance(25);
    EXPECT_TRUE(IsDark());
}

TEST_F(Playback, StepsWriteOverStaticLevels) {
    mapper.state.staticFades = true;
    auto steps = std::make_unique<CStepEffect>();
    // Channel 4 of the second matrix is the dimmer of lamp 1. The static level on channel 0 has to
    // remain beside it, so steps replace only the channels that they set.
    steps->NewStep(0, nullptr)->SetLevel(1, 4, 200);
    Scene(blue).layers[0] = std::move(steps);
    Scene(blue).staticLevels = {{}, QByteArray(1, 100)};
    playback.PlayScene(blue);
    Advance(75);
    EXPECT_EQ(std::tuple(DimmerOf(0), DimmerOf(1)), std::tuple(100, 200));
}

TEST_F(Playback, StepsPlayOnTheWholeWallWhateverShapeIsChosen) {
    constexpr int kCircle = 1;
    const QSize size = whole.areaSizes[0];
    auto steps = std::make_unique<CStepEffect>();
    steps->NewStep(0, nullptr)->DrawShape({QPoint(), size}, Qt::blue, {}, size);
    Scene(blue).layers[0] = std::move(steps);
    CMatrixSelection &part = AddSelection({{0, 0, 4, 4}});
    part.shape = kCircle;
    choices.SetSelectionShape(kCircle);
    for (CMatrixSelection *where : {&part, &AddCorners(), &whole}) {
        PlayOn(*where, blue);
        Advance(75);
        EXPECT_EQ(Shown(0, 0), kBlue);
        EXPECT_EQ(Shown(7, 3, 1), kBlue);
        EXPECT_EQ(DimmerOf(7), 255);
        // The last round is left playing, so that the stop below has something to find.
        if (where != &whole) {
            playback.Clear();
        }
    }
    playback.StopAllOnSelection();
    Advance(25);
    EXPECT_TRUE(IsDark()) << "it was started in the shape that is still chosen";
}

// The shape is chosen after the start and the matrix added after that. The running item has to
// take in the new matrix, giving three areas, without picking up the shape on the way.
TEST_F(Playback, StepsKeepTheirShapeWhenAMatrixIsAdded) {
    auto steps = std::make_unique<CStepEffect>();
    steps->NewStep(0, nullptr);
    Scene(blue).layers[0] = std::move(steps);
    playback.PlayScene(blue);
    choices.SetSelectionShape(1);
    AddMatrix({4, 4}, 2 * kLamp);
    const CMatrixSelection &played = *project.playSlots.At(0)->Selection();
    EXPECT_EQ(played.shape, CMatrixSelection::kNoShape) << "the shape is for what starts from now on";
    EXPECT_EQ(played.areaLists.front().size(), 3u);
}

TEST_F(Playback, ALiveColourOnlyReachesItsControlOnTheCurrentSelection) {
    project.content.scenes.Append(CMatrixScene::MakeColorControl());
    project.content.scenes.Append(CMatrixScene::MakeColorControl());
    // The controls have the indexes 3 and 4. Scene 3 plays on two cells, and the second of them is
    // the current selection.
    PlayOn(AddSelection({{0, 0, 1, 1}}), 3);
    PlayOn(AddSelection({{1, 0, 1, 1}}), 3);
    // Scene 4 isn't playing yet, so this reaches nothing and it starts in white later on.
    choices.SetLiveColor(Scene(4), Qt::red);
    choices.SetLiveColor(Scene(3), Qt::blue);
    playback.PlayScene(4);
    // Scene 3 lies below scene 4 now and can't be seen, but it still has to take the colour, which
    // shows after scene 4 is stopped.
    choices.SetLiveColor(Scene(3), Qt::green);
    Advance(25);
    EXPECT_EQ(Shown(0, 0), 0xffffffu);
    EXPECT_EQ(Shown(1, 0), 0xffffffu);
    playback.StopScene(4);
    Advance(25);
    EXPECT_EQ(Shown(1, 0), kGreen);
}

TEST_F(Playback, ALiveColourReachesTheVolumeWhateverShapeIsChosen) {
    project.Clear();
    AddVolume({2, 2}, 2);
    project.content.scenes.Append(CMatrixScene::MakeColorControl());
    playback.PlayScene(0);
    // The shape is chosen after the start and means nothing to a volume. The search for the
    // playing control has to disregard it, or the colour would find no item.
    choices.SetSelectionShape(1);
    ASSERT_TRUE(playback.IsScenePlaying(Scene(0)));
    choices.SetLiveColor(Scene(0), Qt::green);
    Advance(25);
    EXPECT_EQ(Shown(0, 0, 1), kGreen);
}

// Red lies whole below two scenes that are still fading in. If the upper ones went first, red
// would be seen for a tick, so all have to go together.
TEST_F(Playback, NothingFlashesUpWhenAllOfASelectionIsStopped) {
    playback.PlayScene(red);
    choices.SetCurrentTransition(&AddTransition(1000));
    for (const int scene : {green, blue}) {
        playback.PlayScene(scene);
        Advance(500);
    }
    playback.StopAllOnSelection();
    Advance(25);
    EXPECT_EQ(Shown(0, 0), 0u);
}

TEST_F(Playback, ATimeLineCanStartASceneInTheTickInWhichItStoppedIt) {
    const CMatrixSelection &part = AddSelection({{0, 0, 1, 1}});
    const PlayItemId first = playback.PlaySceneOnSelection(red, part, false)->id;
    EXPECT_FALSE(playback.IsScenePlaying(Scene(red))) << "the buttons stay with the user's selection";
    Advance(25);
    EXPECT_TRUE(playback.RemoveItem(first));
    // The first item is stopped but no tick has passed. The scene needs a new item with an id of
    // its own, so that the pending end of the first doesn't take it along and an old id can't
    // remove it.
    const PlayItemId second = playback.PlaySceneOnSelection(red, part, false)->id;
    Advance(50);
    EXPECT_EQ(Shown(0, 0), kRed);
    EXPECT_FALSE(playback.RemoveItem(first));
    EXPECT_NE(project.playSlots.FindPlayItem(second), nullptr);
}

TEST_F(Playback, ASceneComesInWhenAllItsPicturesAreThere) {
    const QTemporaryDir folder;
    auto effect = MakeGreenPicture(folder);
    effect->blendMode = QPainter::CompositionMode_SourceOver;
    Scene(blue).layers.push_back(std::move(effect));
    for (const bool stopsFirst : {false, true}) {
        const PlayItemId before = playback.PlaySceneOnSelection(red, whole, false)->id;
        Advance(25);
        if (stopsFirst) {
            playback.RemoveItem(before);
        }
        playback.PlaySceneOnSelection(blue, whole, false);
        // The wait lets Qt's event loop run, so the picture can arrive. Tick(0) redraws without
        // moving time, and each redraw on the way is checked, not only the last.
        EXPECT_TRUE(QTest::qWaitFor([this] {
            project.Tick(0);
            EXPECT_TRUE(Shown(0, 0) == kRed || Shown(0, 0) == kGreen) << "neither dark nor the layer below it alone";
            return Shown(0, 0) == kGreen;
        }));
        playback.Clear();
    }
}

TEST_F(Playback, AWallThatIsMovedStaysLitUntilTheNewPictureIsThere) {
    const QTemporaryDir folder;
    Scene(blue).layers[0] = MakeGreenPicture(folder);
    playback.PlayScene(blue);
    // The tick has to come before the check, which the comma ensures. Both matrices are looked at,
    // as the picture has to be there on the one that is moved too.
    const auto isLit = [this] { return project.Tick(0), Shown(0, 0) == kGreen && Sent(kLamp + 1) == kGreen; };
    ASSERT_TRUE(QTest::qWaitFor(isLit));
    for (int move = 0; move < 3; ++move) {
        project.Layout().matrices.At(1)->viewOffsetY -= 1;
        choices.UpdateSelections();
        // Two ticks without the event loop in between, so no new picture can have arrived. What
        // was there before the move has to keep the light on.
        EXPECT_TRUE(isLit() && isLit());
    }
    // When the new picture is there, the item that bridged the time has to go and leave one.
    EXPECT_TRUE(QTest::qWaitFor([&] { return isLit() && project.playSlots.At(0)->items.Count() == 1; }));
}

TEST_F(Playback, ASceneOutlivesItsShape) {
    const int shape = project.shapes.Append(QImage(1, 1, QImage::Format_ARGB32_Premultiplied));
    choices.SetSelectionShape(shape);
    playback.PlayScene(red);
    Advance(25);
    ASSERT_TRUE(project.editing.RemoveCustomShape(shape));
    // The item was started in a shape whose index is no longer valid. It has to be matched with
    // the current selection again, which has lost the same shape.
    EXPECT_TRUE(playback.IsScenePlaying(Scene(red))) << "its button would start it again";
    Advance(25);
    EXPECT_EQ(Shown(0, 0), kRed);
}

TEST_F(Playback, SceneBlocksPlayThroughTheTransitionsThatTouchThem) {
    CTimeLineTrack track;
    for (const auto &[kind, start, stop] : {std::tuple{CTimeBlock::Scene, 0, 5000},
                                            {CTimeBlock::Transition, 5000, 7000},
                                            {CTimeBlock::Scene, 7000, 9000}}) {
        // This reference holds only until the next emplace_back, which may move the blocks. The
        // pointers and selections are therefore set by index after the loop.
        CTimeBlockRecord &block = track.blocks.emplace_back(kind);
        block.start = start;
        block.stop = stop;
    }
    track.blocks[0].scene = &Scene(red);
    track.blocks[0].selection.CopyAreas(whole);
    track.blocks[1].transition = &AddTransition(2000);
    const std::unique_ptr<CTimeLine> line = MakeTimeLine(track);
    // The first scene ends at 5000 but touches the transition, so it plays on to 7000, which
    // itself is outside. The last one begins at 5000 instead of 7000 in the same way.
    EXPECT_FALSE(line->blocks[0]->IsOutside(6999));
    EXPECT_TRUE(line->blocks[0]->IsOutside(7000));
    EXPECT_TRUE(line->blocks[2]->IsOutside(4999));
    EXPECT_FALSE(line->blocks[2]->IsOutside(5000));

    const CTimeLine copy(*line);
    EXPECT_TRUE(copy.blocks[0]->IsOutside(6000)) << "a copy doesn't point into the original";
    EXPECT_EQ(copy.blocks[0]->label + copy.blocks[2]->label, "REMPTY");
    EXPECT_TRUE(MakeTrack(copy).blocks[0].selection.IsSame(whole));
}

TEST_F(Playback, RemovingLeavesEveryReferenceRight) {
    ProjectContent &content = project.content;
    AddMatrix({2, 2}, 1024);
    CTransition &gone = AddTransition(100), &kept = AddTransition(200);
    AddSelection({{0, 0, 1, 1}}, 0);
    CMatrixSelection &onLast = AddSelection({{1, 1, 1, 1}}, 2);
    Scene(blue).staticLevels = {"a", "b", "c"};
    CTriggerButtonData &button = *content.triggerButtons.Append(std::make_unique<CTriggerButtonData>());
    // Entry 0 refers to things that will be removed. Entry 1 mixes a transition that goes with one
    // that stays, and its selection lies on the last matrix, whose index falls from 2 to 1.
    button.AddEntry(*content.selections.At(0)).scene = &Scene(red);
    button.AddEntry(onLast).scene = &Scene(blue);
    button.entries[1].fadeIn = &gone;
    button.entries[1].fadeOut = &kept;
    auto &blocks = content.timeLines.timeLines[0].tracks.emplace_back().blocks;
    blocks.emplace_back().scene = &Scene(red);
    blocks[0].selection.CopyAreas(onLast);
    blocks.emplace_back(CTimeBlock::Transition).transition = &gone;

    choices.SetCurrentTransition(&gone);
    PlayOn(*content.selections.At(0), blue);
    // Blue is playing on the first matrix, so neither may be removed yet.
    EXPECT_FALSE(project.editing.RemoveScene(blue));
    EXPECT_FALSE(project.editing.RemoveMatrix(0));
    EXPECT_TRUE(project.editing.RemoveScene(red));
    project.editing.RemoveTransition(0);
    Advance(100);
    EXPECT_EQ(Shown(0, 0), kBlue);
    // Red was scene 0, so blue has moved from 2 to 1 while it was playing, and the running item
    // has to be found by its new index.
    EXPECT_TRUE(playback.StopScene(blue - 1));
    Advance(150);
    EXPECT_TRUE(project.editing.RemoveMatrix(0));
    EXPECT_EQ(mapper.Take(), "+B gone R gone Way -B gone matrix 0");

    EXPECT_EQ(choices.Transition(), nullptr);
    EXPECT_EQ(&choices.Selection(), &whole);
    EXPECT_TRUE(!button.entries[0].scene && !button.entries[1].fadeIn && button.entries[1].fadeOut == &kept);
    EXPECT_TRUE(!blocks[0].scene && !blocks[1].transition);
    EXPECT_FALSE(button.entries[0].selection.HasArea()) << "nothing is left of it";
    ASSERT_EQ(content.selections.Count(), 1);
    // The static levels lose the entry of the removed matrix and the rest move up with their
    // matrices.
    EXPECT_EQ(Scene(1).staticLevels, (std::vector<QByteArray>{"b", "c"}));
    EXPECT_FALSE(project.universes.used[0]);
    for (CMatrixSelection *selection : {&onLast, &button.entries[1].selection, &blocks[0].selection}) {
        PlayOn(*selection, 0);
        Advance(25);
        // Cell (1, 1) of the last matrix is its lamp 3, at channel 9. The channels keep their
        // universe, only the matrix index has changed. Scene 0 is green by now.
        EXPECT_EQ(Sent(1024 + 9), kGreen);
        playback.Clear();
    }
}

TEST_F(Playback, SelectionsKeepWhatARemovedMatrixLeavesOfThem) {
    AddMatrix({4, 2}, 1024);
    CMatrixSelection &both = AddSelection({{0, 0, 1, 1}}, 0);
    both.areaLists.push_back({{1, 1, 2, 0, 0}});
    both.UpdateGeometry(project.Layout());
    CMatrixSelection &drawn = AddSelection({{1, 0, 1, 1}}, 0);
    drawn.areaLists.push_back({{1, 2, 3, 1, 1}});
    drawn.ConvertToShape(project.Layout());
    // What has to be left: the part on another matrix keeps its rectangle when the part on the
    // first matrix goes.
    const QRect left = drawn.shapeParts[1].GetRect();
    AddSelection({{0, 0, 1, 1}}, 0);
    CTriggerButtonData &button = *project.content.triggerButtons.Append(std::make_unique<CTriggerButtonData>());
    button.AddEntry(both).scene = &Scene(blue);
    button.AddEntry(*project.content.selections.At(2)).scene = &Scene(blue);

    ASSERT_TRUE(project.editing.RemoveMatrix(0));
    // The third selection lay on the first matrix alone and is removed altogether. The other two
    // keep the rest of their cells.
    ASSERT_EQ(project.content.selections.Count(), 2);
    EXPECT_EQ(both.areaLists.size(), 1u);
    ASSERT_EQ(drawn.shapeParts.size(), 1u);
    EXPECT_EQ(drawn.shapeParts[0].GetRect(), left);
    EXPECT_TRUE(button.entries[0].selection.IsSame(both));
    EXPECT_FALSE(playback.PlaySceneOn(blue, button.entries[1].selection, nullptr)) << "nowhere, not everywhere";
}

TEST_F(Playback, RandomStartsAndStopsLeaveNothingBehind) {
    // The fixed seed makes a failure come up again in the next run.
    std::mt19937 random(7);
    const auto any = [&random](int count) { return int(random() % unsigned(count)); };
    ProjectContent &content = project.content;
    Scene(red).staticLevels = {{}, QByteArray(4, 77)};
    Scene(green).intensity = 30;
    AddCorners();
    AddSelection({{0, 0, 8, 4}}, 1);
    AddSelection({{1, 1, 2, 2}, {4, 0, 3, 3}}, 1);
    // One index past the last scene is included on purpose, so playback has to cope with a scene
    // that doesn't exist.
    const auto scene = [&] { return any(content.scenes.Count() + 1); };
    const auto selection = [&]() -> CMatrixSelection & {
        // There are three saved selections, so the index 3 finds none and stands for the whole
        // wall.
        CMatrixSelection *chosen = content.selections.At(any(4));
        return chosen ? *chosen : whole;
    };
    // The index past the end gives nullptr, which means a cut. With no transitions yet it is the
    // only result.
    const auto transition = [&] { return content.transitions.At(any(content.transitions.Count() + 1)); };
    const auto item = [&]() -> CSceneRenderer * {
        const CPlaySlot *slot = project.playSlots.At(any(3));
        return slot ? slot->items.At(any(2)) : nullptr;
    };
    const std::function<void()> actions[] = {
        [&] { playback.PressScene(scene(), any(2)); },
        [&] { playback.SwitchScene(scene(), any(2)); },
        [&] { playback.PlayScene(scene()); },
        [&] { playback.PlaySceneOn(scene(), selection(), transition()); },
        [&] { playback.PlaySceneOnSelection(scene(), selection(), any(2)); },
        [&] {
            if (CSceneRenderer *chosen = item()) {
                playback.StopItem(*chosen, transition());
            }
        },
        [&] {
            if (CSceneRenderer *chosen = item(); chosen && !chosen->IsStill()) {
                playback.RaiseScene(*chosen);
            }
        },
        [&] { Choose(selection()); },
        [&] {
            if (const CSceneRenderer *chosen = item()) {
                choices.WorkSelection().CopyAreas(chosen->Selection());
                Choose(choices.WorkSelection());
            }
        },
        [&] { choices.SetCurrentTransition(transition()); },
        [&] { choices.SetBlendMode(QPainter::CompositionMode(any(24))); },
        [&] { AddTransition(any(3) * 100, TransitionFamily(any(6)), any(4)).reverse = any(2); },
        [&] { project.editing.RemoveTransition(any(6)); },
        [&] { project.editing.DuplicateScene(any(9)); },
        [&] { project.editing.RemoveScene(3); },
        [&] { mapper.state.staticFades = any(2), mapper.state.showIntensity = any(2); },
        [&] { Advance(25 * any(4)); },
    };
    for (int round = 0; round < 40; ++round) {
        for (int i = 0; i < 100; ++i) {
            actions[any(std::size(actions))]();
            const CTransition *playing = choices.playingTransition;
            // Sets the pointer to nullptr if some item owns that transition. What is left over
            // would point to a transition whose item is gone.
            project.playSlots.ForEachItem(
                [&](const CSceneRenderer &live) { playing = playing == &live.transition ? nullptr : playing; });
            ASSERT_EQ(playing, nullptr) << "it belongs to no item";
        }
        // No release-all: what fades out already has to end by itself.
        project.playSlots.ForEachItem([&](CSceneRenderer &live) {
            if (live.state == CSceneRenderer::State::Playing) {
                playback.StopItem(live, transition());
            }
        });
        // Longer than the longest transition of 200 ms, with time left for the ticks that clear
        // away the slots.
        Advance(250);
        ASSERT_EQ(Playing(), "") << round;
        ASSERT_EQ(project.playSlots.Count(), 0);
        ASSERT_TRUE(IsDark()) << round;
    }
}
