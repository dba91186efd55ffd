/*
 * Checks what becomes of an effect around its editor: opening, cancelling, applying, turning it
 * into the steps of a scene, and editing it again. Most tests make an effect through the shared
 * fixture, leave the editor with Ok or Cancel, and then look at the scene, the page mode and the
 * output. For a plain scene two editors lie on top of each other, so the first Ok leads back to
 * the scene and the second one closes it. The last tests cover the default effects that are
 * offered for new fixtures.
 */
#include <QTableWidget>
#include <QTimer>

#include "common/widgets/bars/tab_strip.h"
#include "common/widgets/times/duration_edit.h"
#include "tarvik/document/reports.h"
#include "tarvik/effects/kinds/curve_effect.h"
#include "tarvik/effects/kinds/gradient_effect.h"
#include "tarvik/effects/kinds/matrix_anim_effect.h"
#include "tarvik/effects/kinds/matrix_gif_effect.h"
#include "tarvik/effects/kinds/matrix_media_effect.h"
#include "tarvik/effects/kinds/matrix_video_effect.h"
#include "tarvik/effects/kinds/pan_tilt_effect.h"
#include "tarvik/effects/kinds/trichro_effect.h"
#include "tarvik/windows/effects/add_effects_dlg.h"
#include "tarvik/windows/effects/effect_tool_bar.h"
#include "tests/tarvik/windows/effects/effects_fixture.h"

namespace {

// Counted from the start address of a head, so its dimmer is at kHeadAddress + 5.
constexpr int kHeadDimmer = 5;

QStringList Names(const std::vector<DefaultEffectOffer> &offers) {
    QStringList names;
    for (const DefaultEffectOffer &offer : offers) {
        names += offer.name;
    }
    return names;
}

/// Closes the program as far as the editors let it, with "Yes" to each question.
bool LeavesWithYes() {
    QTimer answers;
    // AskAll blocks in the event loop of each message box, so the answers have to come from a
    // timer that fires inside that loop. A box without a Yes button is a mere message and gets Ok.
    // The timer ends with this function.
    QObject::connect(&answers, &QTimer::timeout, [] {
        if (auto *box = qobject_cast<QMessageBox *>(QApplication::activeModalWidget())) {
            QAbstractButton *yes = box->button(QMessageBox::Yes);
            (yes ? yes : box->button(QMessageBox::Ok))->click();
        }
    });
    answers.start(5);
    return CWorkingCopy::AskAll();
}

}  // namespace

// Goes through all kinds twice, once with the fitting fixtures selected and once with none.
// Opening alone must neither mark the effect as modified nor alter what would be saved, and
// leaving with Escape must not ask and must put the light out.
TEST_F(Effects, OpeningAndClosingAnEditorChangesNothingWhateverIsSelected) {
    for (const char *kind :
         {"Gradient", "Sequencer", "Curve", "Pan / Tilt", "Preset", "Matrix", "Animated", "Media", "Text", "Video"}) {
        SCOPED_TRACE(kind);
        const QVector<CFixture *> &own = kind == QString("Pan / Tilt") ? heads : cells;
        Select(own);
        CEffectScene &scene = NewEffect(kind);
        // Values that a choice of the user's would overwrite.
        if (auto *rgb = dynamic_cast<CTrichroEffect *>(&Editor().Effect())) {
            rgb->pattern = 8;
            rgb->fadeSize = 3;
        } else if (auto *fountain = dynamic_cast<CMatrixAnimEffect *>(&Editor().Effect())) {
            fountain->pattern = 2;
        } else if (auto *gradient = dynamic_cast<CGradientEffect *>(&Editor().Effect())) {
            gradient->direction = 3;
        } else if (auto *movement = dynamic_cast<CPanTiltEffect *>(&Editor().Effect())) {
            movement->offsetReference = 1;
        } else if (auto *animation = dynamic_cast<CMatrixGifEffect *>(&Editor().Effect())) {
            animation->file = "away.gif";
        } else if (auto *media = dynamic_cast<CMatrixMediaEffect *>(&Editor().Effect())) {
            media->file = "away.png";
        } else if (auto *video = dynamic_cast<CMatrixVideoEffect *>(&Editor().Effect())) {
            video->file = "away.avi";
        }
        Use("Ok");
        ASSERT_TRUE(scene.FirstEffect());
        EXPECT_EQ(scene.name, scene.FirstEffect()->Name());

        for (const QVector<CFixture *> &selection : {own, {}}) {
            Select(selection);
            Edit(scene);
            Settle();
            EXPECT_FALSE(Editor().Effect().modified);
            // Works on a copy, so that evening out the two values below doesn't touch the effect
            // in the editor.
            const std::unique_ptr<CEffect> shown = CloneEffect(&Editor().Effect());
            // These follow from the fixtures that it is started on.
            shown->length = scene.FirstEffect()->length;
            if (auto *curves = dynamic_cast<CCurveEffect *>(shown.get())) {
                // The effect was made on the matrix, but with nothing selected the editor can't
                // see one, so this flag may differ.
                curves->onMatrix = true;
            }
            EXPECT_EQ(Saved(*shown), Saved(*scene.FirstEffect()));
            QTest::keyClick(window->Editors().Front(), Qt::Key_Escape);
            ASSERT_EQ(wired.state.pagesMode, PagesMode::Buttons);
            Play(25);
            EXPECT_EQ(Output(0, 200), QByteArray(200, 0));
        }
    }
}

// Cancel offers three ways: Escape stays in the editor, No drops the changes and Yes keeps them.
// The settings are remembered as a start for the next effect in each case.
TEST_F(Effects, CancelAsksAndGivesBackTheLevelsButRemembersTheSettings) {
    Select(pars);
    CEffectScene &scene = NewEffect("Sequencer");
    Use("Ok");
    // Set before the editor opens, so that there is a live level to copy; it ends up as one entry
    // in the scene.
    desk.show.edit.SetLiveLevel(0, kHeadAddress + kHeadDimmer, 77);
    Edit(scene);
    Use("Copy Live Levels");
    ASSERT_EQ(scene.profileLevels.size(), 1u);
    Set("Number", 3);
    // Escape answers the question with neither Yes nor No, so the editor must still be open.
    InDialog<QMessageBox>([this] { Use("Cancel"); }, [](QMessageBox &box) { QTest::keyClick(&box, Qt::Key_Escape); });
    EXPECT_EQ(wired.state.pagesMode, PagesMode::Effects);
    Answer(QMessageBox::No, [this] { Use("Cancel"); });
    // The copied levels had gone into the scene itself, so No has to take them back as well; the
    // effect still has its 8 steps.
    EXPECT_TRUE(scene.profileLevels.empty());
    EXPECT_EQ(static_cast<CTrichroEffect *>(scene.FirstEffect())->number, 8);
    // Only the settings are remembered. Fixtures kept there would outlive the selection they came
    // from.
    EXPECT_TRUE(desk.options.effectLibrary[int(EffectType::Rgb)]->fixtures.empty());

    CEffectScene &next = NewEffect("Sequencer");
    // The 3 was refused for the scene, yet the next effect starts with it.
    EXPECT_EQ(TileOf("Number").Value(), 3);
    Set("Number", 4);
    Answer(QMessageBox::Yes, [this] { Use("Cancel"); });
    EXPECT_EQ(static_cast<CTrichroEffect *>(next.FirstEffect())->number, 4);
}

// The editor has two tabs, 0 for the parameters of the scene and 1 for the effect. What is entered
// in one has to survive a visit to the other, and both are applied together.
TEST_F(Effects, ChangesSurviveAVisitToTheParametersAndAreAppliedFromThere) {
    Select(pars);
    CEffectScene &scene = EditNewEffectScene();
    // The lamps can't move, so this kind is refused with a message and no effect editor opens.
    Answer(QMessageBox::Ok, [this] { PressKind("Pan / Tilt"); });
    EXPECT_EQ(wired.state.pagesMode, PagesMode::EffectEditor);
    PressKind("Sequencer");
    Set("Intensity", 40);
    const auto chooseTab = [this](int tab) { emit Control<CTabStrip>(*window).tabChanged(tab); };
    chooseTab(0);
    Beside<QLineEdit>(*window, "Name").setText("Soft");
    Choose(Beside<QComboBox>(*window, "Loops"), "3 Loops");
    Choose(Beside<QComboBox>(*window, "Size"), "1x3");
    Beside<CDurationEdit>(*window, "Fade Out").SetTime(2000);
    Button(*window, "HTP").click();
    Use("Trigger only in current tab");
    EXPECT_FALSE(Beside<QPushButton>(*window, "Cursor").isEnabled());
    Answer(QMessageBox::Ok, [this] { Use("Help"); });
    chooseTab(1);
    EXPECT_EQ(TileOf("Intensity").Value(), 40);
    chooseTab(0);
    // The scene does not play yet, so only the selected fixtures can be chosen as its target.
    EXPECT_FALSE(Button(*window, "Apply all").isEnabled());
    Use("Apply selected");
    // Lets the scene start and take over what was applied.
    Tick();
    EXPECT_EQ(
        std::tuple(scene.name, scene.loops, scene.button.size, scene.fadeOut, scene.priority, scene.playInCurPage),
        std::tuple(QString("Soft"), 3, 7, 2000, 0, false));
    ASSERT_TRUE(Plays(scene));

    // What plays goes on with the new effect, on the same fixtures.
    Edit(scene);
    Set("Intensity", 1);
    // With nothing selected, the lamps can only come from the scene that is already playing.
    Select({});
    Use("Apply all");
    Tick(10);
    EXPECT_TRUE(Plays(scene));
    for (const char level : Output(0, 12)) {
        // One percent of 255 is 2.55, so no level may exceed 2. The check after the loop makes
        // sure that the lamps aren't simply dark.
        EXPECT_LE(quint8(level), 2);
    }
    EXPECT_NE(Output(0, 12), QByteArray(12, 0));
}

// The effect is turned into 8 steps of the scene. Editing it again has to replace these steps, not
// add to them, and must keep the dimmer level that was set by hand.
TEST_F(Effects, AnEffectBecomesStepsAndKeepsTheLevelsBesideItWhenItIsEditedAgain) {
    Select(heads);
    CScene &scene = NewEffectInScene("Pan / Tilt");
    desk.show.edit.SetFixtureChannelLevel(*heads[0], *heads[0]->profile->GetChannel(kHeadDimmer), 200, 0);
    Use("Ok");
    ASSERT_EQ(wired.state.pagesMode, PagesMode::SceneEditor);
    EXPECT_EQ(scene.steps.Count(), 8);
    EXPECT_EQ(scene.name, "Plain");
    Use("Ok");

    window->EditScene(0);
    // Opens the editor for the existing effect directly on top of the scene editor, as PressKind
    // would begin a new one.
    window->Editors().Open(std::make_unique<CEffectsWnd>(scene, EffectType::PanTilt, true));
    Edited<CPanTiltEffect>().pointTime = 80;
    emit Control<CEffectToolBar>(*window).loopLength->timeChanged(9000);
    Use("Ok");
    ASSERT_EQ(scene.steps.Count(), 8);
    ASSERT_EQ(scene.effects.Count(), 1);
    EXPECT_EQ(scene.effects.At(0)->loopLength, 9000);
    for (const auto &step : scene.steps) {
        EXPECT_EQ(step->fade, 80);
        EXPECT_EQ(step->FindWriter(heads[0])->Level(kHeadDimmer), 200);
    }
    // The whole replacement is one step for Undo, which brings back the former time of 600 ms.
    Use("Undo");
    EXPECT_EQ(scene.steps.At(0)->fade, 600);
    Use("Ok");
}

// The colour channels are tried first and given up for the dimmer. The steps made in the end must
// contain the colours the scene had before, for the lamp with the effect as well as for the one
// beside it.
TEST_F(Effects, WhatWasOnlyTriedLeavesNoTraceInTheScene) {
    CFixtureProfileData &profile =
        desk.AddProfile({ChannelType::Dimmer, ChannelType::Red, ChannelType::Green, ChannelType::Blue});
    CFixture &lamp = desk.AddFixture(profile, 0, 200), &other = desk.AddFixture(profile, 0, 210);
    CScene &scene = desk.AddScene("Red");
    desk.AddStep(scene, 0, 1000, {{lamp, {255, 250, 0, 0}}, {other, {255, 0, 0, 240}}});
    Select({&lamp});
    window->SetCurrentPage(1);
    window->RefreshButtons();
    window->EditScene(0);
    PressKind("Sequencer");
    Settle();
    // Lets the effect run on the colours for a while, so that there is something it could leave
    // behind.
    Play(500);
    Choose(*Control<CEffectToolBar>(*window).channels, "Dimmer");
    Settle();
    // The colours begin one channel after the start address, behind the dimmer, and show the scene
    // again.
    EXPECT_EQ(ColorAt(201), (Rgbw{250, 0, 0, 0}));
    EXPECT_EQ(ColorAt(211), (Rgbw{0, 0, 240, 0}));
    Use("Ok");
    Use("Ok");
    ASSERT_GT(scene.steps.Count(), 2);
    for (const auto &step : scene.steps) {
        const CFixtureLevelWriter levels = *step->FindWriter(&lamp), beside = *step->FindWriter(&other);
        // Skips the dimmer, which the effect changes from step to step. The length is given
        // because the text contains zeros and would otherwise end after the first byte.
        EXPECT_EQ(QByteArray(reinterpret_cast<const char *>(levels.Levels()) + 1, 3), QByteArray("\xfa\0\0", 3));
        EXPECT_EQ(beside.Level(3), 240);
    }
}

// A first effect gives three lamps their colours, and a second one runs on their dimmers. While
// the selection changes, each lamp has to end up with the right background: the colour of the
// first effect, nothing, or the colour set by hand.
TEST_F(Effects, ASecondEffectPlaysOverWhatItsOwnLampsHaveInTheFirst) {
    CFixtureProfileData &profile =
        desk.AddProfile({ChannelType::Dimmer, ChannelType::Red, ChannelType::Green, ChannelType::Blue});
    CFixture &lamp = desk.AddFixture(profile, 0, 200), &other = desk.AddFixture(profile, 0, 210),
             &orange = desk.AddFixture(profile, 0, 220);
    Select({&lamp, &other, &orange});
    CScene &scene = NewEffectInScene("Sequencer");
    Choose(*Control<CEffectToolBar>(*window).channels, "RGB");
    Settle();
    Use("Ok");
    const int first = scene.steps.Count();
    // The levels of these lamps start with the dimmer, so the colour is found at 1 to 3.
    const auto colorIn = [&scene](int step, const CFixture &fixture) {
        const quint8 *levels = scene.steps.At(step)->FindWriter(&fixture)->Levels();
        return Rgbw{levels[1], levels[2], levels[3], 0};
    };
    const Rgbw color = colorIn(0, lamp), black;
    ASSERT_NE(color, black);

    // The lamp is chosen last, and one of the others gets a colour by hand that shares a level with the first effect.
    PressKind("Sequencer");
    Select({&other, &orange});
    Choose(*Control<CEffectToolBar>(*window).channels, "Dimmer");
    Settle();
    Select({&orange});
    Rgbw byHand = colorIn(0, orange);
    // Flipping some bits gives a green that surely differs and still fits in a byte, while red and
    // blue remain those of the first effect.
    byHand.green ^= 100;
    // 222 is the green of the lamp at 220: dimmer, red, green.
    desk.show.edit.SetChannelLevel(0, 222, byHand.green);
    Select({&lamp});
    Settle();
    EXPECT_EQ(ColorAt(201), color);
    // This lamp was selected for a while but has neither the effect nor a colour by hand now, so
    // it must be dark again.
    EXPECT_EQ(ColorAt(211), black);
    EXPECT_EQ(ColorAt(221), byHand);
    Use("Ok");
    Use("Ok");
    ASSERT_GT(scene.steps.Count(), first);
    // The steps of the second effect follow those of the first, so the loop begins where the first
    // ended.
    for (int step = first; step < scene.steps.Count(); ++step) {
        EXPECT_EQ(colorIn(step, lamp), color);
        EXPECT_EQ(colorIn(step, other), black);
        EXPECT_EQ(colorIn(step, orange), byHand);
    }
}

// The same rule within one fixture: a bar of two cells, each with dimmer, red, green and blue, has
// only its first cell in the second effect.
TEST_F(Effects, ASecondEffectForSomeCellsLeavesTheOtherCellsDark) {
    CProfile profile;
    for (int cell = 0; cell < 2; ++cell) {
        profile.beams.emplace_back(cell, 0);
        for (const int type : {ChannelType::Dimmer, ChannelType::Red, ChannelType::Green, ChannelType::Blue}) {
            CProfileChannel &channel = *profile.modes[0].Append(std::make_unique<CProfileChannel>());
            channel.type = type;
            channel.beams = {cell};
        }
    }
    CFixture &bar = desk.AddFixture(desk.AddProfile(profile), 0, 200);
    Select({&bar});
    CScene &scene = NewEffectInScene("Sequencer");
    Use("Ok");
    const CStepRenderer &first = *scene.steps.At(0);
    // Copied into an array of its own, because the second effect will add further steps to the
    // scene.
    const QByteArray color(reinterpret_cast<const char *>(first.FindWriter(&bar)->Levels()) + 1, 3);

    PressKind("Sequencer");
    // Changes the cell directly, so the selection has to be told about it afterwards; Select would
    // only take whole fixtures.
    bar.selectedCells[1] = false;
    desk.show.selection.OnSelectionChanged();
    Choose(*Control<CEffectToolBar>(*window).channels, "Dimmer");
    Settle();
    EXPECT_EQ(Output(201, 3), color);
    // The second cell starts at 204 with its dimmer. All four of its channels must be 0, not just
    // the dimmer.
    EXPECT_EQ(Output(204, 4), QByteArray(4, 0));
    Use("Ok");
    Use("Ok");
    const quint8 *levels = scene.steps.At(scene.steps.Count() - 1)->FindWriter(&bar)->Levels();
    EXPECT_EQ(QByteArray(reinterpret_cast<const char *>(levels) + 1, 7), color + QByteArray(4, 0));
}

// The dimmer lamp is put first in the selection, which would suggest the dimmer channel for a new
// effect. An effect that exists keeps its own channel until the user chooses another.
TEST_F(Effects, AnEffectThatWasThereKeepsItsChannelWhateverIsSelectedFirst) {
    CFixture &white = desk.AddFixture(GenericProfile::Dimmer, 0, 300);
    Select(pars);
    CEffectScene &scene = NewEffect("Sequencer");
    Use("Ok");
    // Opens the effect, applies the change, saves, and returns the channel that is then in the
    // scene. The second call works on what the first one saved.
    const auto editForAll = [&](const std::function<void()> &change) {
        Select({&white, red});
        Edit(scene);
        change();
        Settle();
        Use("Ok");
        return static_cast<CColorEffect *>(scene.FirstEffect())->channel;
    };
    EXPECT_EQ(editForAll([] {}), CColorEffect::ColorHeads);
    EXPECT_EQ(editForAll([this] { Choose(*Control<CEffectToolBar>(*window).channels, "Dimmer"); }),
              CColorEffect::Dimmers);

    Select({&white, red});
    Edit(scene);
    emit Control<CTabStrip>(*window).tabChanged(0);
    PressKind("Gradient");
    EXPECT_EQ(Edited<CGradientEffect>().channel, CColorEffect::Dimmers) << "one of another kind";
}

// Ok without fixtures gives a message and keeps the editor open, so nothing is lost; after a
// selection the same Ok goes through.
TEST_F(Effects, AnEffectForASceneWaitsInItsEditorUntilFixturesAreSelected) {
    Select({});
    CScene &scene = NewEffectInScene("Sequencer");
    Answer(QMessageBox::Ok, [this] { Use("Ok"); });
    ASSERT_EQ(wired.state.pagesMode, PagesMode::Effects);
    Select(pars);
    Settle();
    Use("Ok");
    EXPECT_EQ(wired.state.pagesMode, PagesMode::SceneEditor);
    EXPECT_EQ(scene.effects.Count(), 1);
}

// These kinds need a file. Without one, neither Ok nor leaving the program may replace the steps
// that the scene already has.
TEST_F(Effects, WithoutAFileNoEffectTakesThePlaceOfWhatTheSceneHas) {
    Select(cells);
    for (const char *kind : {"Animated", "Media", "Video"}) {
        SCOPED_TRACE(kind);
        CScene &scene = NewEffectInScene("Matrix");
        Use("Ok");
        const int steps = scene.steps.Count();
        PressKind(kind);
        Settle();
        Answer(QMessageBox::Ok, [this] { Use("Ok"); });
        EXPECT_EQ(wired.state.pagesMode, PagesMode::Effects);
        // Makes the effect a changed one, so that leaving has to ask about it. Yes can't be
        // carried out without a file, and so the program stays open.
        Set("Intensity", 40);
        EXPECT_FALSE(LeavesWithYes());
        Answer(QMessageBox::No, [this] { Use("Cancel"); });
        EXPECT_EQ(scene.steps.Count(), steps);

        // One that is only looked at doesn't hold up the scene below it.
        PressKind(kind);
        // The scene itself has changes from the Matrix effect, so there is still something to
        // save, but the untouched effect above it must not stop that.
        EXPECT_TRUE(CWorkingCopy::AnyChanged() && LeavesWithYes());
        EXPECT_EQ(wired.state.pagesMode, PagesMode::Buttons);
        EXPECT_EQ(scene.steps.Count(), steps);
    }
}

// There is deliberately no Settle between the click and Ok, so Ok has to wait for the new frames
// itself. With Loop switched the scene gets twice as many steps as there were frames before.
TEST_F(Effects, OkRightAfterAChangeTakesThatChange) {
    Select(pars);
    CScene &scene = NewEffectInScene("Sequencer");
    const int frames = desk.show.effectRuntime.FrameCount();
    QTest::mouseClick(&TileOf<CEffectCheckBox>("Loop"), Qt::LeftButton);
    Use("Ok");
    EXPECT_EQ(scene.steps.Count(), 2 * frames);
}

// One open effect is moved from four lamps to one and then to the heads. What leaves the selection
// or the chosen channel has to go dark at once.
TEST_F(Effects, TheLightFollowsTheSelectionTheChosenChannelAndTheOutputSwitch) {
    Select(pars);
    NewEffect("Sequencer");
    EXPECT_NE(ColorAt(9), Rgbw());
    Select({pars[0]});
    Settle();
    EXPECT_NE(ColorAt(0), Rgbw());
    EXPECT_EQ(ColorAt(9), Rgbw());

    Select(heads);
    Settle();
    QComboBox &channels = *Control<CEffectToolBar>(*window).channels;
    EXPECT_EQ(channels.currentText(), "Dimmer");
    EXPECT_GT(desk.Output(0, kHeadAddress + kHeadDimmer), 0);
    Choose(channels, "Zoom");
    Settle();
    // After the change to Zoom, the dimmer must not keep its last level.
    EXPECT_EQ(desk.Output(0, kHeadAddress + kHeadDimmer), 0);
    EXPECT_GT(desk.Output(0, kHeadAddress + heads[0]->profile->GetChannelOfType(ChannelType::Zoom, 0)->index), 0);

    desk.options.dmxEditOutput = false;
    // The switch is read when the output is made, so a tick is needed before the levels are gone.
    Play(25);
    EXPECT_EQ(Output(0, 200), QByteArray(200, 0));
}

TEST_F(Effects, AShowMayCloseWhileFramesAreComputed) {
    Select(cells);
    NewEffect("Matrix");
    // Set would wait for the frames; the value is set directly here, so that the computation is
    // still under way when the show closes.
    TileOf("Size").SetValue(4, true);
    wired.windows.ForEach(&CDeskWindow::ShowClosing);
    desk.show.NewShow();
    wired.windows.ForEach(&CDeskWindow::ShowLoaded);
    // Delivers what was posted in the meantime, which must do no harm after the editor and its
    // show are gone.
    QCoreApplication::sendPostedEvents();
    EXPECT_EQ(wired.state.pagesMode, PagesMode::Buttons);
}

// --- Default effects

TEST_F(Effects, DefaultEffectsSuitTheProfilesAndAreOfferedOnce) {
    const auto offered = [](CFixtureProfileData &profile) {
        return Names(OfferDefaultEffects({&profile}, nullptr, true));
    };
    EXPECT_EQ(offered(desk.Profile(GenericProfile::Dimmer)), QStringList{"Dimmer"});
    EXPECT_EQ(offered(desk.AddProfile({ChannelType::Shutter})), QStringList{"Shutter"});
    EXPECT_FALSE(offered(*red->profile).contains("RGBW"));
    EXPECT_TRUE(offered(desk.Profile(GenericProfile::Rgbw)).contains("RGBW"));
    EXPECT_EQ(Names(OfferDefaultEffects({red->profile}, desk.show.Content().matrices.At(0), false)).mid(0, 4),
              QStringList({"Circles", "Wave", "Fountain", "Text"}));

    const PatchNews news{pars, {red->profile}, nullptr};
    const OwnedList<CEffectScene> &scenes = desk.show.Content().effectScenes;
    InDialog<QDialog>([&] { CreateDefaultEffects(news, nullptr); }, [](QDialog &dialog) { dialog.reject(); });
    // Rejecting the dialog creates nothing, so the same offers are there for the second try.
    EXPECT_EQ(scenes.Count(), 0);
    InDialog<QDialog>([&] { CreateDefaultEffects(news, nullptr); },
                      [](QDialog &dialog) {
                          // The offers start ticked, so this click takes one out. Of the six for
                          // this profile, five are made and only the one left out is offered
                          // again.
                          TickOf(dialog, "Rainbow Short").click();
                          dialog.accept();
                      });
    EXPECT_EQ(scenes.Count(), 5);
    EXPECT_EQ(offered(*red->profile), QStringList{"Rainbow Short"});
}

// Starts each default effect on fixtures that suit it, waits for light, and then opens it in its
// editor.
TEST_F(Effects, EveryDefaultEffectPlaysAndOpens) {
    AddDefaultEffects(OfferDefaultEffects({red->profile, heads[0]->profile}, desk.show.Content().matrices.At(0), true),
                      4);
    for (const auto &scene : desk.show.Content().effectScenes) {
        SCOPED_TRACE(scene->name.toStdString());
        const CEffect &effect = *scene->FirstEffect();
        Select(effect.IsMatrixEffect() ? cells : effect.IsColorEffect() ? QVector{red} : heads);
        ASSERT_TRUE(desk.show.effectPlayback.StartEffectScene(scene.get()));
        bool isLit = effect.Type() == EffectType::Preset;  // a closed shutter is dark
        for (int tick = 0; tick < 200 && !isLit; ++tick) {
            // Some effects begin dark, so up to 200 ticks are allowed. The first 200 channels
            // cover the lamps, the matrix and the heads alike.
            desk.Tick();
            isLit = Output(0, 200) != QByteArray(200, 0);
        }
        EXPECT_TRUE(isLit);
        desk.Tick();
        Edit(*scene);
        Settle();
        // Nothing was changed, so Cancel must close the editor without a question.
        Use("Cancel");
        // The scene has to end here, or its light could pass for that of the next one.
        desk.show.effectPlayback.ReleaseEffects();
        desk.Tick(25, 2);
    }
}
