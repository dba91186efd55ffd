/*
 * Checks the scene editor from its keys and buttons down to the levels that the desk puts out. The
 * fixture prepares a scene of three steps for one lamp, and Edit opens it through a Control click
 * on its button. The tests then change it and compare a text of the scene, the XML of the whole
 * show or the output. The output follows only with Tick, so a tick has to come between a change
 * and a look at the levels. The undo table starts with one row for the state at opening, and each
 * deed adds another.
 */
#include "tarvik/windows/scenes/edit_scene_wnd.h"

#include <QHeaderView>
#include <QInputDialog>
#include <QMessageBox>
#include <QSpinBox>
#include <QTableWidget>

#include "common/base/password.h"
#include "common/files/vn_file.h"
#include "common/triggers/fader_memory.h"
#include "common/triggers/trigger_match.h"
#include "common/widgets/times/clock_edit.h"
#include "common/widgets/times/duration_edit.h"
#include "tarvik/document/patching/apply_patch.h"
#include "tarvik/document/patching/patch_copy.h"
#include "tarvik/document/show_file.h"
#include "tarvik/document/steps/scene_history.h"
#include "tarvik/engine/recorded_steps.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/windows/masks/masks_wnd.h"
#include "tarvik/windows/pages/editors/editor_stack.h"
#include "tarvik/windows/scenes/record_dmx_dlg.h"
#include "tarvik/windows/scenes/steps_table.h"
#include "tarvik/windows/scenes/undo_table.h"
#include "tests/common/support/form_user.h"
#include "tests/tarvik/document/effect_fixtures.h"
#include "tests/tarvik/windows/pages/pages_fixture.h"

namespace {

/// Times, effects, levels, channels and masks.
QString Describe(const CScene &scene) {
    QString text;
    for (const auto &step : scene.steps) {
        text += QString("%1+%2 e%3").arg(step->fade).arg(step->wait).arg(scene.effects.IndexOf(step->effect));
        for (const CFixtureLevelWriter &writer : step->Writers()) {
            for (int i = 0; i < writer.Count(); ++i) {
                // The address is the fixture's present one, so the text changes when a fixture
                // moves even if its levels don't.
                text += QString(" %1=%2").arg(writer.Fixture().Address() + i).arg(writer.Level(i));
            }
        }
        text += '\n';
    }
    // Marks which of the first twelve channels the scene holds. A scene can hold a channel that no
    // step sets, and the steps alone wouldn't show that.
    for (int address = 0; address < 12; ++address) {
        text += scene.active.Test(0, address) ? 'x' : '.';
    }
    return text + QString(" %1 effects %2 masks").arg(scene.effects.Count()).arg(scene.masks.size());
}

class SceneEditor : public PagesWindow {
protected:
    // The steps have fades of 100, 200 and 300 ms, one second of hold and red at 10, 20 and 30, so
    // a red level at the output tells which step is shown. The lamp is selected because SetGreen
    // works on the selection.
    SceneEditor() {
        for (int i = 1; i <= 3; ++i) {
            desk.AddStep(scene, 100 * i, 1000, {{*red, {quint8(10 * i), 0, 0}}});
        }
        desk.Select({red});
    }

    // Can be called again after the editor was closed; the window is opened only the first time.
    // The assertion ends this method alone, the calling test goes on.
    void Edit() {
        if (!window) {
            Open();
        }
        Click(Cell(0), Qt::ControlModifier);
        ASSERT_EQ(wired.state.pagesMode, PagesMode::SceneEditor);
    }
    // Needs an open editor, as the front one is used without a check.
    CPageEditor &Editor() { return *window->Editors().Front(); }
    CStepsTable &Steps() { return Control<CStepsTable>(*window); }
    // Counts the state at opening too, so it is 1 as long as nothing was changed.
    int UndoEntries() { return Control<CUndoTable>(*window).rowCount(); }
    QString CellText(int row, int column) { return Steps().model()->index(row, column).data().toString(); }
    void Key(Qt::Key key) { QTest::keyClick(&Steps(), key); }
    void Ctrl(Qt::Key key) { QTest::keyClick(&Steps(), key, Qt::ControlModifier); }
    void SetGreen(quint8 level) { desk.show.colors.SetColorChannel(1, level, 0, Heads::Cell); }
    // Answers the question about saving with No, which gives the changes up. The action is passed
    // in because the box holds it until it is answered.
    void Discard(const std::function<void()> &cancel) {
        InDialog<QMessageBox>(cancel, [](QMessageBox &box) { box.button(QMessageBox::No)->click(); });
    }
    void Discard() {
        Discard([this] { Button(*window, "Cancel").click(); });
    }
    /// Steps of one effect behind those that are there.
    void AddRun(int count, int loopLength, EffectType type = EffectType::Rgb) {
        // The scene owns the effect, and each step of the run only points to it. The steps have no
        // fade and last 40 ms.
        CEffect *effect = scene.effects.Append(CreateEffect(int(type)));
        effect->loopLength = loopLength;
        for (int i = 0; i < count; ++i) {
            desk.AddStep(scene, 0, 40, {{*red, {0, 0, 99}}}).effect = effect;
        }
    }

    // Made before the body of the constructor runs, though it stands below it, so the steps can be
    // added there.
    CScene &scene = desk.AddScene("Edited");
};

}  // namespace

// While the editor is open it stands in for the grid of buttons: the page can't be changed, and
// Return closes it and keeps the changes. With the edit lock set it must not open at all.
TEST_F(SceneEditor, TakesThePlaceOfTheButtonsAndGivesItBack) {
    CScene &neighbour = AddRed("Neighbour");
    desk.AddScene("Elsewhere", 1);
    Open();
    mainWnd.locked = {kLockEditButtons};
    Click(Cell(0), Qt::ControlModifier);
    EXPECT_FALSE(window->Editors().Front());
    mainWnd.locked = {};

    Edit();
    EXPECT_FALSE(Plays(scene));
    EXPECT_FALSE(Grid().isVisible());
    window->SetCurrentPage(2);
    // The page that was asked for above is refused as long as a scene is being edited.
    EXPECT_EQ(desk.show.Content().currentPage, &desk.Page(0));
    InDialog<QDialog>([this] { Button(*window, "...").click(); },
                      [](QDialog &dialog) {
                          Choose(Control<QComboBox>(dialog), "2x1");
                          dialog.accept();
                      });
    // The button's new size of two cells pushes the neighbour on to column 2, and keeping the
    // scene saves the show once.
    Key(Qt::Key_Return);

    EXPECT_EQ(wired.state.pagesMode, PagesMode::Buttons);
    EXPECT_FALSE(wired.state.editMode);
    EXPECT_TRUE(Grid().isVisible());
    EXPECT_EQ(scene.button.size, 2);
    EXPECT_EQ(neighbour.button.column, 2);
    EXPECT_EQ(mainWnd.autoSaves, 1);
}

// Return has two meanings. The first one ends the entry of the time and mustn't reach the editor;
// only the second, with nothing left to end, closes it.
TEST_F(SceneEditor, ReturnEndsWhatIsTypedAndOnlyThenTheEditor) {
    Edit();
    ASSERT_TRUE(QTest::qWaitForWindowActive(window->window()));
    // Typed to whatever has the focus, as a user would, so that it shows where each Return goes.
    const auto press = [](const char *keys) { QTest::keyClicks(QApplication::focusWidget(), keys); };
    Control<CMSMsTimeEdit>(*window).setFocus(Qt::TabFocusReason);
    press("2\r");
    EXPECT_EQ(wired.state.pagesMode, PagesMode::SceneEditor);
    press("\r");
    EXPECT_EQ(wired.state.pagesMode, PagesMode::Buttons);
    // The 2 went into the minutes.
    EXPECT_EQ(scene.fadeIn, 2 * 60 * 1000);
}

// Each change is followed by a text of the scene, and undo and redo have to pass through these
// texts one by one in both directions. The changes mix levels, new steps, the clipboard and
// effects, since each of them touches other parts of the scene.
TEST_F(SceneEditor, UndoAndRedoPassThroughEveryStateThatTheSceneHad) {
    AddRun(4, 0);
    Edit();
    QStringList states{Describe(scene)};
    const std::function<void()> changes[] = {
        [this] {
            SetGreen(1);
            SetGreen(2);  // the same entry
        },
        [this] { Ctrl(Qt::Key_M); },
        [this] { SetGreen(3); },
        [this] {
            Steps().ShowRow(4);
            Ctrl(Qt::Key_X);
        },
        [this] { Ctrl(Qt::Key_V); },
        [this] { Ctrl(Qt::Key_V); },
        [this] {
            Steps().ShowRow(1);
            Button(*window, "Show the steps").click();
        },
        [this] { Key(Qt::Key_Delete); },
    };
    for (const auto &change : changes) {
        change();
        // A change that left the text as it was would make the comparisons below prove nothing.
        ASSERT_NE(Describe(scene), states.last());
        states += Describe(scene);
    }
    EXPECT_EQ(scene.effects.Count(), 1);
    // One entry for each change and one for the start; the two greens in the first change count
    // once.
    ASSERT_EQ(UndoEntries(), states.size());
    for (int i = states.size() - 2; i >= 0; --i) {
        Ctrl(Qt::Key_Z);
        EXPECT_EQ(Describe(scene), states[i]) << i;
    }
    for (int i = 1; i < states.size(); ++i) {
        Ctrl(Qt::Key_Y);
        EXPECT_EQ(Describe(scene), states[i]) << i;
    }

    // A click in the table goes straight to that state. The new step then drops the entries undone
    // by it, so that the start, the green and the step remain.
    Control<CUndoTable>(*window).setCurrentCell(1, 0, QItemSelectionModel::ClearAndSelect);
    EXPECT_EQ(Describe(scene), states[1]);
    Ctrl(Qt::Key_M);
    EXPECT_EQ(UndoEntries(), 3);
    // The history keeps a step once, however many states share it. To the seven steps at the start
    // come only the one with the green level and the new one.
    EXPECT_EQ(desk.show.Content().editHistory->StoredSteps(), 7 + 2);
}

// Each deed must make exactly one entry, and undo and redo must restore the whole show and not
// just the steps. So the XML that would be saved is compared. The deeds follow each other on one
// scene, and each is chosen so that it could wrongly be joined to the one before.
TEST_F(SceneEditor, EachDeedIsOneEntryAndUndoAndRedoGiveTheWholeShowBack) {
    CFixture &second = desk.AddFixture(GenericProfile::Rgb, 0, 3), &third = desk.AddFixture(GenericProfile::Rgb, 0, 6);
    CFixture &head = desk.AddFixture(GenericProfile::MovingHead, 0, 20);
    desk.AddFixture(GenericProfile::Rgb, 1, 20);
    AddRun(4, 0);
    desk.show.masks.AddMask("Mask");
    // The mask, the saved position, the default preset and the live level are there for the deeds
    // further down, which would otherwise change nothing.
    desk.show.Content().masks.At(0)->channels = {{0, 7, 90}};
    desk.show.Content().posPresets.Append(std::make_unique<CPositionPreset>())->entries = {{&head, {20000, 30000}}};
    head.FitDefaultPresets();
    head.defaultPresetStates[2] = true;
    head.defaultPresetValues[2] = 33;
    desk.show.edit.SetLiveLevel(0, 8, 44);
    Edit();
    desk.Select({red, &head});

    CShow &show = desk.show;
    // Sets a channel of one given fixture, whatever is selected.
    const auto set = [&show](CFixture &fixture, int channel, quint8 level) {
        show.edit.SetFixtureChannelLevel(fixture, *fixture.profile->GetChannel(channel), level, 0);
    };
    const std::pair<const char *, std::function<void()>> deeds[] = {
        {"red of a lamp",
         [&] {
             set(*red, 0, 50);
             set(*red, 0, 60);
         }},
        {"of the next one", [&] { set(second, 0, 60); }},
        {"of the third", [&] { set(third, 0, 60); }},
        {"the channel before it", [&] { show.edit.SetChannelLevel(0, 5, 60); }},
        {"a preset on a channel with the same number",
         [&] { show.presets.SetChannelPresetValue(*head.profile->GetChannel(5), 70); }},
        {"a channel without a fixture", [&] { show.edit.SetChannelLevel(1, 5, 60); }},
        {"two lamps with one fader",
         [&] {
             // Two positions of one fader, each of which moves both lamps. AsOneDeed holds the two
             // lamps together, and the second position joins the first.
             for (const quint8 level : {quint8(80), quint8(90)}) {
                 show.edit.AsOneDeed([&] {
                     set(second, 1, level);
                     set(third, 1, level);
                 });
             }
         }},
        {"a colour", [&] { SetGreen(11); }},
        {"the colour again, with another press",
         [&] {
             // A press of the mouse ends the deed before it. Without it the green 12 would be
             // added to the entry of the green 11.
             QTest::mouseClick(&Editor(), Qt::LeftButton, {}, {1, 1});
             SetGreen(12);
             set(*red, 2, 13);  // the same press moves it too
             Tick();
         }},
        {"and again after a rest",
         [&] {
             // A rest separates as well: after these ticks the same channel starts a new entry
             // without any press.
             Tick(50);
             set(*red, 2, 14);
         }},
        {"off", [&] { show.colors.ReleaseColorChannel(1, Heads::Cell); }},
        {"a channel off",
         [&] {
             // The press keeps this release apart from that of the colour above.
             QTest::mouseClick(&Editor(), Qt::LeftButton, {}, {1, 1});
             show.edit.ReleaseChannel(0, 0);
             show.edit.FinishRecording();
             Tick();
         }},
        {"a position",
         [&] {
             show.panTilt.SetPanTilt({100, 0, 100, 0}, {}, Heads::Cell);
         }},
        {"a saved position after a selection",
         [&] {
             // The deed before also moved the pan and tilt. The change of the selection between
             // them is what makes two entries.
             wired.ViewsOutdated(View::Selection);
             show.positions.ApplyPosPreset(0, Heads::Cell);
         }},
        {"default levels", [&] { show.defaults.ApplyDefaultLevels(); }},
        {"drawn cells",
         [&] {
             show.colors.SetFixtureColor(*red, 0, {1, 0, 2, 0, 3, 0, 0, 0});
             show.colors.SetFixtureColor(second, 0, {1, 0, 2, 0, 3, 0, 0, 0});
             // Ends the drawing, so both lamps become one entry however many cells were drawn.
             show.colors.FinishDrawing();
         }},
        {"default presets", [&] { show.defaults.ApplyDefaultPresets(head); }},
        {"a mask",
         [&] {
             // The box that switches the mask on for the scene is on the second tab, and the steps
             // needed by the next deeds are on the first.
             Editor().TabChosen(1);
             Control<QCheckBox>(*window).click();
             Editor().TabChosen(0);
         }},
        {"a new step", [&] { Ctrl(Qt::Key_M); }},
        {"live levels", [&] { Button(*window, "Copy Live Levels").click(); }},
        {"cut",
         [&] {
             Steps().ShowRow(2);
             Ctrl(Qt::Key_X);
         }},
        {"paste", [&] { Ctrl(Qt::Key_V); }},
        {"an effect to steps",
         [&] {
             Steps().ShowRow(4);
             Button(*window, "Show the steps").click();
         }},
        {"deleted steps",
         [&] {
             Ctrl(Qt::Key_A);
             Key(Qt::Key_Delete);
         }},
    };
    // Builds the file in memory and takes its XML, so nothing that is saved with a show can escape
    // the comparison.
    const auto document = [&show] { return BuildShowDocument(show, [] {}).file->GetXml(0); };
    QVector<QByteArray> documents{document()};
    for (const auto &[name, act] : deeds) {
        SCOPED_TRACE(name);
        // Counted anew for each deed, as undo and redo leave the entry in the table.
        const int entries = UndoEntries();
        act();
        const QByteArray before = documents.last(), after = document();
        EXPECT_NE(after, before);
        EXPECT_EQ(UndoEntries(), entries + 1);
        Ctrl(Qt::Key_Z);
        EXPECT_EQ(document(), before);
        Ctrl(Qt::Key_Y);
        EXPECT_EQ(document(), after);
        documents += after;
    }
    // After the deeds were tested one at a time, all of them are undone in a row, back to the show
    // at the start.
    for (int i = documents.size() - 2; i >= 0; --i) {
        Ctrl(Qt::Key_Z);
        EXPECT_EQ(document(), documents[i]) << i;
    }
    Steps().ShowRow(2);
    SetGreen(99);
    Ctrl(Qt::Key_Z);
    EXPECT_EQ(Steps().CurrentRow(), 2) << "the next level is meant for the same step";
}

// A scene holds the channels that its steps ever set, and a held channel without a level is dark.
// When the last step goes, by Delete or by cutting, these marks have to go with it. Otherwise the
// new empty step would put out 0 instead of the live 77.
TEST_F(SceneEditor, AfterTheLastStepWentNothingThatWasSetBeforeIsHeldDark) {
    CFixture &dimmer = desk.AddFixture(GenericProfile::Dimmer, 0, 3);
    for (int address = 0; address < 4; ++address) {
        desk.show.edit.SetLiveLevel(0, address, 77);
    }
    for (const Qt::Key remove : {Qt::Key_Delete, Qt::Key_X}) {
        // The editor is closed at the end of each round. The second round starts with the single
        // empty step that the first one left.
        Edit();
        desk.Select({red, &dimmer});
        SetGreen(50);
        desk.show.edit.SetFixtureChannelLevel(dimmer, *dimmer.profile->GetChannel(0), 50, 0);
        Ctrl(Qt::Key_A);
        QTest::keyClick(&Steps(), remove, remove == Qt::Key_X ? Qt::ControlModifier : Qt::NoModifier);
        Ctrl(Qt::Key_M);
        ASSERT_EQ(scene.steps.Count(), 1);
        // The output is looked at while the editor still shows the new step.
        Tick();
        for (int address = 0; address < 4; ++address) {
            EXPECT_EQ(desk.Output(0, address), 77) << address;
            EXPECT_FALSE(scene.active.Test(0, address)) << address;
        }
        Button(*window, "Ok").click();
    }
}

// The undo list drops its oldest entries, so Cancel can't rely on it to get back to the start.
// Forty changes are made to push that start out of the list, and the name and the loops, which
// make no entry here, are changed as well.
TEST_F(SceneEditor, CancelGivesBackTheSceneAfterMoreChangesThanUndoKeepsEvenWhileItPlays) {
    AddRun(2, 500);
    AddRed("Neighbour");
    const QString before = Describe(scene);
    Edit();
    for (int i = 0; i < 20; ++i) {  // two entries each
        Ctrl(Qt::Key_M);
        SetGreen(quint8(i + 1));
    }
    // The list stays at its limit although there were more changes.
    EXPECT_EQ(UndoEntries(), CSceneHistory::kMostEntries);
    Choose(Beside<QComboBox>(*window, "Loops"), "3 Loops");
    Beside<QLineEdit>(*window, "Name / Color").setText("Other");
    Button(*window, "Play").click();
    Tick();
    // The last green that was set, so the scene plays with the edits in it.
    EXPECT_EQ(desk.Output(0, 1), 20);
    for (const char *leave : {"Cancel", "Next"}) {
        // Closing the box without a button is neither yes nor no. The editor has to stay with the
        // same scene and all its entries.
        InDialog<QMessageBox>([&] { Button(*window, leave).click(); }, [](QMessageBox &box) { box.close(); });
        EXPECT_EQ(desk.show.Content().editScene, &scene) << leave;
        EXPECT_EQ(UndoEntries(), CSceneHistory::kMostEntries) << "the question is no answer";
    }
    Discard();

    EXPECT_EQ(Describe(scene), before);
    EXPECT_EQ(scene.name, "Edited");
    EXPECT_EQ(scene.loops, 0);
    Tick(10);
    // The scene goes on playing after Cancel, now with the first step as it was: red 10 and no
    // green.
    EXPECT_EQ(std::pair(desk.Output(0, 0), desk.Output(0, 1)), std::pair(quint8(10), quint8(0)));

    // Nothing is asked when nothing was changed.
    Edit();
    // No answer is given here, so a question would keep the test waiting.
    Button(*window, "Cancel").click();
    EXPECT_EQ(wired.state.pagesMode, PagesMode::Buttons);
}

// KeepEdits stands for a save of the show while the editor is open. What is shown goes into the
// scene, and from then on Cancel goes back to this state and no longer to the one at opening.
TEST_F(SceneEditor, ASaveTakesWhatItShowsAndCancelGoesBackToThat) {
    Edit();
    SetGreen(1);
    Beside<QLineEdit>(*window, "Name / Color").setText("Saved");
    Editor().KeepEdits();
    EXPECT_EQ(scene.name, "Saved");
    const QString saved = Describe(scene);
    EXPECT_EQ(UndoEntries(), 2) << "it can still be undone";
    // Undo reaches behind the save, which makes the scene differ from what was saved. Cancel
    // therefore asks and brings the green level back.
    Ctrl(Qt::Key_Z);
    ASSERT_NE(Describe(scene), saved);
    Beside<QLineEdit>(*window, "Name / Color").setText("Other");
    Discard();
    EXPECT_EQ(scene.name, "Saved");
    EXPECT_EQ(Describe(scene), saved);

    Edit();
    SetGreen(3);
    Editor().KeepEdits();
    Button(*window, "Cancel").click();
    EXPECT_EQ(wired.state.pagesMode, PagesMode::Buttons) << "all is saved, so nothing is asked";
}

// Steps that aren't in the scene at the moment, those in the clipboard, in the undo list and in
// the copy kept for Cancel, have to follow changes of the patch too. The twin lies in the show all
// the time and gets these changes the usual way, so it tells what the edited scene should look
// like.
TEST_F(SceneEditor, UndoAndTheClipboardFollowFixturesAndMasksThatGoOrMove) {
    CFixture &other = desk.AddFixture(GenericProfile::Rgb, 0, 3);
    desk.AddStep(scene, 0, 500, {{other, {7, 0, 0}}});
    desk.show.masks.AddMask("Mask");
    scene.AddMask(desk.show.Content().masks.At(0));
    // What is done to the show is done to this one too.
    CScene &twin = *desk.Page().scenes.Append(std::make_unique<CScene>(scene, CScene::Steps));
    Edit();
    Ctrl(Qt::Key_A);
    // Now the scene has no steps of its own, and the changes below can only reach the kept ones.
    Ctrl(Qt::Key_X);

    desk.show.masks.RemoveMask(0);
    desk.show.patch.DeleteFixtures({red}, true, true);
    other.MoveTo(0, 8);
    // Moves three channels in the first universe from address 3 to 8, along with the fixture moved
    // above.
    desk.show.patch.RepatchScenes({{0, 3, 0, 8, 3}});
    desk.show.UpdatePatch(false);
    Ctrl(Qt::Key_V);
    Tick();
    // One undo for the paste and one for the cut.
    Ctrl(Qt::Key_Z);
    Ctrl(Qt::Key_Z);
    EXPECT_EQ(Describe(scene), Describe(twin));
    Discard();
    // The same holds for the copy that Cancel uses, which was made before the mask and the lamp
    // went.
    EXPECT_EQ(Describe(scene), Describe(twin));
}

// A new profile makes the older undo entries useless, so the list starts again. The edits stay and
// can still be given up as a whole.
TEST_F(SceneEditor, CancelTakesBackWhatWasEditedBeforeAProfilesUpdate) {
    auto effect = MakeStillColor({0, 0, 99, 0});
    desk.show.effectBinding.BindEffect(*effect);
    desk.show.effectSteps.ComputeEffect(std::move(effect), scene, scene.steps.Count());
    // Renders the first step over levels of 77 without the desk, so a channel that the step leaves
    // alone would show as 77.
    const auto light = [this] {
        Layer levels(1, Levels{77, 77, 77});
        scene.steps.At(0)->Render(levels, false);
        return std::vector<int>(levels[0].begin(), levels[0].begin() + 3);
    };
    const std::vector<int> before = light();
    Edit();
    SetGreen(1);
    ASSERT_NE(light(), before);

    CPatchCopy patch(desk.show.Content());
    // Gives the lamp a copy of its own profile. The channels are the same, but the profile is
    // another object, which is what the kept steps have to cope with.
    CPatchCopy::SetProfile({patch.entries.At(0)}, patch.AddProfile(*red->profile));
    ApplyPatch(desk.show, patch);
    Editor().PatchChanged();
    // Only the row for the present state is left, although the green level is still in it.
    EXPECT_EQ(UndoEntries(), 1);
    EXPECT_NE(light(), before);
    Discard();
    EXPECT_EQ(light(), before);
    Edit();
    Button(*window, "Cancel").click();
    EXPECT_EQ(wired.state.pagesMode, PagesMode::Buttons) << "nothing is edited, so nothing is asked";
}

// Each run of an effect takes one row however many steps it has, so the 23 steps show as 5 rows.
// The last column adds up the time: 1000 for the first row, whose fade isn't counted, then 200 +
// 1000 gives 2200, and 3500 + 400 + 5000 gives the 8900 of the last one.
TEST_F(SceneEditor, RowsAndTimes) {
    AddRun(10, 0);
    AddRun(10, 5000, EffectType::Curve);
    Edit();
    ASSERT_EQ(Steps().RowCount(), 5);
    EXPECT_EQ(
        QStringList({CellText(0, 2), CellText(1, 2), CellText(3, 0), CellText(3, 1), CellText(4, 1), CellText(4, 2)}),
        QStringList({"00m 01s 000", "00m 02s 200", "Sequencer", "00m 00s 400", "00m 05s 000", "00m 08s 900"}));
    // Rows of effects are twice as high as those of plain steps, which are 20.
    EXPECT_EQ(Steps().rowHeight(3), 40);
    Ctrl(Qt::Key_A);
    EXPECT_EQ(scene.selectedSteps.size(), 23);
    // The first step of the last run: three plain steps and the ten of the other run come before
    // it.
    EXPECT_EQ(scene.currentStep, scene.steps.At(13));

    // All that is typed into a cell is one undo entry.
    Steps().ShowRow(1);
    Key(Qt::Key_F2);
    CClockEdit &cell = Control<CClockEdit>(*window);
    cell.SetMSecs(2000);
    cell.SetMSecs(3000);
    // Return is meant for the cell only, so the editor must still be open afterwards.
    QTest::keyClick(&Control<QSpinBox>(cell), Qt::Key_Return);
    EXPECT_EQ(scene.steps.At(1)->fade, 3000);
    // 1000 for the first step, then the new fade of 3000 and the hold of 1000.
    EXPECT_EQ(CellText(1, 2), "00m 05s 000");
    ASSERT_EQ(wired.state.pagesMode, PagesMode::SceneEditor);
    EXPECT_EQ(UndoEntries(), 2);

    Steps().ShowRow(0);
    // Adds the third row to the first, leaving out the one between, which must keep its time.
    Steps().selectionModel()->select(Steps().model()->index(2, 0),
                                     QItemSelectionModel::Select | QItemSelectionModel::Rows);
    InDialog<QDialog>([this] { Button(*window, "Time").click(); },
                      [](QDialog &dialog) {
                          EXPECT_EQ(Beside<CDurationEdit>(dialog, "Hold time").GetTime(), 1000);
                          Beside<CDurationEdit>(dialog, "Fade time").SetTime(0);
                          Beside<CDurationEdit>(dialog, "Hold time").SetTime(0);
                          dialog.accept();
                      });
    // A step that lasts no time at all isn't possible. With both times at 0 its hold becomes 40
    // ms.
    EXPECT_EQ(std::tuple(scene.steps.At(0)->wait, scene.steps.At(1)->wait, scene.steps.At(2)->wait),
              std::tuple(40, 1000, 40));
    Ctrl(Qt::Key_Z);
    Ctrl(Qt::Key_Z);
    EXPECT_EQ(Steps().rowHeight(4), 40);
    // The heights have to move with their rows. After the first step is deleted the effect stands
    // in row 2, and the new step pushes it back to row 3.
    Steps().ShowRow(0);
    Key(Qt::Key_Delete);
    EXPECT_EQ(std::pair(Steps().rowHeight(1), Steps().rowHeight(2)), std::pair(20, 40));
    Ctrl(Qt::Key_M);
    EXPECT_EQ(std::pair(Steps().rowHeight(2), Steps().rowHeight(3)), std::pair(20, 40));
}

// While the scene plays, its steps can't be changed and the selected row follows the playing step.
// The other scene on the desk must keep its level of 77 before, during and after the editing.
TEST_F(SceneEditor, PlayingLocksTheStepsAndOthersPlayOn) {
    CFixture &other = desk.AddFixture(GenericProfile::Rgb, 0, 3);
    CScene &background = desk.AddScene("Background");
    desk.AddStep(background, 0, 1000, {{other, {77, 0, 0}}});
    desk.Start(background);
    Edit();
    Steps().ShowRow(1);
    Tick();
    // Without playing, the editor puts out the step of the current row, here the second with red
    // 20.
    EXPECT_EQ(std::pair(desk.Output(0, 0), desk.Output(0, 3)), std::pair(quint8(20), quint8(77)));

    Button(*window, "Play").click();
    Key(Qt::Key_Delete);
    Ctrl(Qt::Key_X);
    EXPECT_EQ(scene.steps.Count(), 3);
    Tick(60);
    EXPECT_EQ(Steps().CurrentRow(), 2);
    Button(*window, "Stop").click();
    Tick();
    // After Stop the step where it stopped is the selected one, so editing goes on there.
    EXPECT_EQ(scene.selectedSteps, QVector({scene.steps.At(2)}));

    desk.Start(scene);  // by a remote control
    Tick();
    // A start from outside the editor has to lock the table just as the Play button does.
    EXPECT_FALSE(Steps().isEnabled());
    Button(*window, "Ok").click();
    Tick();
    EXPECT_TRUE(Plays(scene));
    EXPECT_EQ(desk.Output(0, 3), 77);
}

// A scene that played when the editor opened plays again when it is left, even if it was stopped
// for the editing. It must not if something else ended it meanwhile: a scene that releases the
// others, a stop by remote control, its fader or a release of all scenes.
TEST_F(SceneEditor, ASceneThatPlayedPlaysOnAfterItWasStoppedToChangeIt) {
    CScene &other = AddRed("Other", 0);
    other.fadeIn = scene.fadeIn = 500;
    CTriggerSet &fader = scene.triggers[CScene::StartTrigger];
    fader.midiIn = {0, 7, 64, 127, false, CMidiTrigger::Controller};
    CFaderMemory faders;
    // The answer isn't used, as the scene is started by hand below. The call only lets the trigger
    // and the memory learn where the fader stands.
    const auto moveFader = [&](int level) { GetPlayChange(fader, faders.Controller(0, 7, level), Plays(scene)); };
    const struct {
        const char *leave;
        std::function<void()> meanwhile;
        bool playsOn;
    } cases[] = {
        {"Ok", [] {}, true},
        {"Cancel", [] {}, true},
        {"Next", [] {}, true},
        {"Ok",
         [&] {
             other.release = Release::All;
             desk.Start(other);
         },
         false},
        {"Ok",
         [&] {
             Button(*window, "Play").click();
             desk.Page().StopScene(scene, StopFlag::Disarm);  // by a remote control
         },
         false},
        {"Ok", [&] { moveFader(0); }, false},
        {"Ok", [&] { window->Editors().Front()->ScenesReleased(); }, false},
    };
    for (const auto &test : cases) {
        // Down and up again, so that each case begins with the fader raised, wherever the one
        // before left it.
        moveFader(0);
        moveFader(127);
        desk.Start(scene);
        // Long enough for the fade-in of 500 ms to be over, so the levels are full when the editor
        // opens.
        Tick(40);
        Edit();
        Button(*window, "Stop").click();
        Tick(10);
        test.meanwhile();
        Tick(10);
        Button(*window, test.leave).click();
        for (int tick = 0; test.playsOn && tick < 40; ++tick) {
            Tick();
            // The darkest step has red 10. A scene that started afresh would fade in from 0 and
            // fall below that in the first ticks.
            ASSERT_GE(desk.Output(0, 0), 10) << test.leave << " leaves it dark for a moment";
        }
        Tick();
        EXPECT_EQ(Plays(scene), test.playsOn) << test.leave;
        // Next has opened the editor for the other scene, which has to be closed before the next
        // case.
        if (window->Editors().Front()) {
            Button(*window, "Cancel").click();
        }
        desk.Page().ReleaseScenes();
        Tick();
    }
}

// The scene started last lies on top and decides the level. Coming back from the editor mustn't
// count as a new start, with or without a trial run in it, so the 255 of the other scene has to
// stay in all four combinations.
TEST_F(SceneEditor, ASceneThatPlayedBelowAnotherIsBelowItAgain) {
    CScene &other = AddRed("Other");
    const auto editFor = [this](const char *leave, bool tries) {
        Edit();
        Button(*window, "Stop").click();
        Tick(5);
        if (tries) {
            Button(*window, "Play").click();
            Tick(5);
        }
        Button(*window, leave).click();
        Tick(10);
    };
    desk.Start(scene);
    desk.Start(other);
    Tick(2);
    for (const char *leave : {"Ok", "Cancel"}) {
        for (const bool tries : {false, true}) {
            editFor(leave, tries);
            EXPECT_TRUE(Plays(scene));
            EXPECT_EQ(desk.Output(0, 0), 255) << leave << tries;
        }
    }
    // Now the order is turned round by starting the edited scene last. It has to come back on top,
    // where its red is at most 30.
    desk.Page().StopScene(other, {});
    Tick(2);
    desk.Start(other);
    desk.Page().StopScene(scene, {});
    Tick(2);
    desk.Start(scene);
    Tick(2);
    editFor("Ok", false);
    EXPECT_LE(desk.Output(0, 0), 30) << "it lay on top";
}

// Two scenes bear the same name, so a jump found again by its name could end at the wrong one. The
// password is stored protected and can't be shown, so an untouched field has to leave it alone.
TEST_F(SceneEditor, ThePasswordChangesOnlyWhenTypedAndAJumpNamesItsScene) {
    AddRed("Twin");
    CScene &second = AddRed("Twin");
    scene.password = ProtectPassword("old");
    scene.loops = 2;
    scene.jumpMode = Jump::Target;
    scene.jumpTarget = &second;
    Edit();
    // Some other setting is changed, so that the editor really writes the scene back when it
    // closes.
    Choose(Beside<QComboBox>(*window, "Beat Mode"), "Restart on Beat");
    Key(Qt::Key_Return);
    EXPECT_TRUE(MatchesPassword("old", scene.password));
    EXPECT_EQ(scene.jumpTarget, &second);
    EXPECT_EQ(scene.beatMode, BeatMode::RestartOnBeat);

    Edit();
    QTest::keyClicks(&Beside<QLineEdit>(*window, "Password"), "n*w");
    Choose(Beside<QComboBox>(*window, "Loops"), "Always loop");
    // The scene is the first on its page, so Previous goes round to the last one. Yes saves the
    // changes on the way.
    InDialog<QMessageBox>([this] { Button(*window, "Previous").click(); },
                          [](QMessageBox &box) { box.button(QMessageBox::Yes)->click(); });
    EXPECT_EQ(desk.show.Content().editScene, &second);
    // A scene that loops without end never comes to its jump, so the jump is given up.
    EXPECT_EQ(scene.jumpMode, Jump::Stop);
    EXPECT_FALSE(scene.password.contains("n*w"));
    Key(Qt::Key_Escape);

    // A plain click asks for the password before it starts the scene, and only the newly typed one
    // may open it.
    InDialog<QInputDialog>([this] { Click(Cell(0)); },
                           [](QInputDialog &box) {
                               box.setTextValue("n*w");
                               box.accept();
                           });
    EXPECT_TRUE(Plays(scene));
}

// The live level belongs to a lamp that the scene didn't have. It is copied into the current step
// only and leaves the red there as it was. The following step knows the lamp too now, but at 0.
TEST_F(SceneEditor, LiveLevelsJoinThoseThatTheStepHasFromEarlierEdits) {
    CFixture &other = desk.AddFixture(GenericProfile::Rgb, 0, 3);
    desk.Select({&other});
    SetGreen(200);
    Edit();
    Steps().ShowRow(1);
    Button(*window, "Copy Live Levels").click();
    const auto level = [this](int step, CFixture *fixture, int channel) {
        return int(scene.steps.At(step)->FindWriter(fixture)->Level(channel));
    };
    EXPECT_EQ(std::pair(level(1, red, 0), level(1, &other, 1)), std::pair(20, 200));
    EXPECT_EQ(std::pair(level(2, red, 0), level(2, &other, 1)), std::pair(30, 0));
}

// On the tab of the masks the levels go into the mask, and the keys for steps do nothing. Removing
// a mask must free just the channels that the mask brought, not those that this or another scene
// held on its own.
TEST_F(SceneEditor, LevelsGoIntoTheMaskWhileItsTabIsShown) {
    CScene &bystander = AddRed("Bystander");
    bystander.active.Set(0, 1);  // holds green at 0
    for (const int component : {1, 2}) {
        scene.active.Set(0, component);  // of its colour
    }
    Edit();
    const QString before = Describe(scene);
    Editor().TabChosen(1);
    EXPECT_EQ(wired.state.pagesMode, PagesMode::Masks);
    const auto addMask = [this] {
        // The name that is offered is taken as it is.
        InDialog<QInputDialog>([this] { Button(*window, "Add").click(); }, [](QInputDialog &box) { box.accept(); });
    };
    addMask();
    const Mask &mask = *desk.show.Content().masks.At(0);
    EXPECT_EQ(mask.name, "Mask 1");
    SetGreen(55);
    // Sent to the window and not to the table, since the keys would otherwise reach the steps by
    // way of the window.
    for (const Qt::Key key : {Qt::Key_A, Qt::Key_X}) {
        QTest::keyClick(window.get(), key, Qt::ControlModifier);
    }
    EXPECT_EQ(Describe(scene), before);
    EXPECT_EQ(scene.selectedSteps.size(), 1);
    addMask();  // and is the one that is edited now
    const auto expectGreen = [this](int green) {
        // Red 10 comes from the first step throughout, so only the mask can change the second
        // value.
        Tick();
        EXPECT_EQ(std::pair(int(desk.Output(0, 0)), int(desk.Output(0, 1))), std::pair(10, green));
    };
    // The box switches the first mask on, off and on again for this scene.
    for (const int green : {55, 0, 55}) {
        Control<QCheckBox>(*window).click();
        expectGreen(green);
    }
    Editor().TabChosen(0);
    expectGreen(55);

    Editor().TabChosen(1);
    Control<QTableWidget>(Control<CMasksWnd>(*window)).selectRow(0);
    const auto remove = [this] { Button(*window, "Remove").click(); };
    // Return presses the button that is preselected, and that has to be the one that keeps the
    // mask.
    InDialog<QMessageBox>(remove, [](QMessageBox &box) { QTest::keyClick(&box, Qt::Key_Return); });
    EXPECT_EQ(desk.show.Content().masks.Count(), 2) << "who doesn't read the question keeps it";
    InDialog<QMessageBox>(remove, [](QMessageBox &box) { box.button(QMessageBox::Yes)->click(); });
    EXPECT_EQ(Describe(scene), before);
    // Still held by the scene itself, as set at the start, and therefore dark.
    expectGreen(0);
    EXPECT_TRUE(bystander.active.Test(0, 1));
    EXPECT_EQ(desk.show.Content().currentMask, desk.show.Content().masks.At(0));
}

// The recording is fed in by hand, as no input is connected. It ends without the Record button,
// after which it can be played in the dialog and is put behind the current row when the dialog is
// accepted.
TEST_F(SceneEditor, ARecordingThatEndsByItselfCanBePlayedAndIsInsertedBehindTheRow) {
    desk.AddFixture(GenericProfile::Rgb, 1, 0);
    // Recording needs an input, so the desk is told that it has one.
    wired.state.dmxInputAvailable = true;
    Edit();
    InDialog<CRecordDmxDlg>(
        [this] { Button(*window, "Record").click(); },
        [this](CRecordDmxDlg &dialog) {
            EXPECT_FALSE(Button(dialog, "Play").isEnabled());
            // Both clicks turn the setting over, and the options read below show that the dialog
            // stores them.
            Called<QCheckBox>(dialog, "stops after time").click();
            Called<QCheckBox>(dialog, "stops after steps").click();
            Button(dialog, "Record").click();
            EXPECT_FALSE(Button(dialog, "Record").isEnabled());
            // One step sets two channels of the first universe, the other a channel of the second.
            // The lamp added there makes that channel part of the show.
            AddRecordedSteps(*desk.show.Content().recordScene, {{0, 200, 0, {0, 5}}, {1, 200, 0, {6}}}, false);
            // Tells the windows that the recording is over, which makes Record available again.
            wired.windows.ForEach(&CDeskWindow::DmxRecorded);
            EXPECT_TRUE(Button(dialog, "Record").isEnabled());
            Button(dialog, "Play").click();
            Tick(12);
            EXPECT_EQ(std::pair(desk.Output(0, 1), desk.Output(1, 0)), std::pair(quint8(5), quint8(6)));
            dialog.accept();
        });
    EXPECT_FALSE(desk.options.dmxRecording.stopAfterTime);
    EXPECT_TRUE(desk.options.dmxRecording.stopAfterCount);
    ASSERT_EQ(scene.steps.Count(), 5);
    // The first row was current, so the recorded steps start at index 1.
    EXPECT_EQ(scene.steps.At(1)->FindWriter(red)->Level(1), 5);
    EXPECT_TRUE(scene.active.Test(1, 0));

    // The next dialog drops the recording, which hasn't had a tick to end in.
    InDialog<CRecordDmxDlg>([this] { Button(*window, "Record").click(); }, [](QDialog &dialog) { dialog.reject(); });
    Tick();
    // The accepted recording is one entry, and the cancelled one adds none.
    EXPECT_EQ(UndoEntries(), 2);
}
