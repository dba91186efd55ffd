/*
 * Works the patch dialogs as a user would and checks the DMX channels that light up, the matrices
 * that result and the questions asked on the way. A test queues answers with user.Will and then
 * gives a command whose dialog those answers operate; boxes that open from within a dialog get
 * theirs queued from inside that dialog's own answer. Results are often read from the project's
 * output array, which picked cells, step tests and playing scenes light alike. LitByScene and
 * StepThrough therefore end their own light before they return, so that the next reading starts
 * without it.
 */
#include <QMenu>
#include <QSpinBox>
#include <QTabWidget>
#include <QTemporaryDir>

#include "common/network/artnet_manager.h"
#include "common/profiles/profile_policy.h"
#include "common/widgets/colors/color_label.h"
#include "grelmo/patch/pixel_profiles.h"
#include "grelmo/widgets/buttons/buttons_wnd.h"
#include "grelmo/widgets/sliders/round_slider.h"
#include "grelmo/windows/matrices/matrix_commands.h"
#include "grelmo/windows/matrices/matrix_info_dlg.h"
#include "grelmo/windows/options/options_host.h"
#include "grelmo/windows/patch/custom/custom_view.h"
#include "grelmo/windows/patch/easy/3d_matrix_view.h"
#include "grelmo/windows/patch/parts/profile_chooser.h"
#include "grelmo/windows/patch/parts/universes_clr_ctrl.h"
#include "grelmo/windows/patch/parts/wiring_panel.h"
#include "grelmo/windows/patch/strips/strip_matrix_view.h"
#include "grelmo/windows/patch/strips/strip_shape_dlg.h"
#include "grelmo/windows/views/matrix_view.h"
#include "tests/common/support/dialog_user.h"
#include "tests/common/support/form_user.h"
#include "tests/common/support/widget_drag.h"
#include "tests/grelmo/support/test_project.h"

namespace {

using Numbers = std::vector<int>;

// The values are page indices, passed straight to QTabWidget::setCurrentIndex, so their order must
// be that of the pages in the dialog.
enum Tab { kEasy, kCustom, kStrips };
/// A number of the patch dialog. The same pair of fields says where the patch begins and finds a cell by its address.
struct Field {
    // `pair` names the widget to search in and `name` the one in it that holds the spin box. The
    // name alone is ambiguous for "address", which exists under "start" and under "finder".
    const char *pair, *name;
};
constexpr Field kAddress{"start", "address"}, kUniverse{"start", "universe"}, kFoundAddress{"finder", "address"};
constexpr Field kColumns{"", "columns"}, kRows{"", "rows"}, kStages{"", "stages"}, kStage{"", "stage"};
constexpr Field kCellsOfStrip{"", "cells"};

// Buttons are looked up by this text, so it must match the one in the dialog to the letter.
const QString kAddRemove = "Add / Remove (Press Shift to add / remove Z axis)";
const Answer kAccept = [](QDialog &dialog) { dialog.accept(); };
// Sends the key instead of calling reject(), so that the dialog's own handling of Escape, with the
// question it may ask, is part of the test.
const Answer kEscape = [](QDialog &dialog) { QTest::keyClick(&dialog, Qt::Key_Escape); };

// With a pair, only the part of the dialog with that name is searched; without one, the whole
// dialog is.
QSpinBox &Number(QWidget &dialog, const Field &field) {
    QWidget &around = *field.pair ? Called<QWidget>(dialog, field.pair) : dialog;
    return Control<QSpinBox>(Called<QWidget>(around, field.name));
}

// setValue() doesn't emit editingFinished, which Qt sends when a user presses Return or leaves the
// field. It is emitted by hand for code that acts only then.
void Enter(QSpinBox &field, int value) {
    field.setValue(value);
    emit field.editingFinished();
}

// Each value is entered and finished before the next field is looked up, so a field that depends
// on another has to come after it in the list.
void Enter(QWidget &dialog, std::initializer_list<std::pair<Field, int>> values) {
    for (const auto &[field, value] : values) {
        Enter(Number(dialog, field), value);
    }
}

void ShowTab(QDialog &dialog, Tab tab) {
    Control<QTabWidget>(dialog).setCurrentIndex(tab);
}

void Click(QWidget &widget, const QPoint &point, Qt::MouseButton button = Qt::LeftButton) {
    QTest::mouseClick(&widget, button, {}, point);
}

void Click(OLButtonsWnd &buttons, int index) {
    Click(buttons, buttons.ButtonRect(index).center());
}

// The menu must be open already, so whatever opens it has to return while it is showing. `entry`
// counts the menu's actions from 0, separators included. A failed ASSERT leaves only this
// function; the test itself runs on.
void ChooseInMenu(int entry) {
    auto *menu = qobject_cast<QMenu *>(QApplication::activePopupWidget());
    ASSERT_TRUE(menu);
    menu->actions().at(entry)->trigger();
    // Triggering an action from code doesn't close its menu as a click would. The events posted by
    // both are then handled, so that the caller sees the effect.
    menu->close();
    QApplication::processEvents();
}

// The text is captured by value because the answer runs after this function has returned. A dialog
// that isn't a message box makes the cast to a reference throw std::bad_cast.
Answer Says(const QString &text) {
    return [text](QDialog &box) {
        EXPECT_EQ(dynamic_cast<QMessageBox &>(box).text(), text);
        box.accept();
    };
}

// Stands in for the network side of the commands: there is no Art-Net manager to hand out, and
// restarts and switches do nothing.
struct NoNetworks : NetworkOutputs {
    CArtNetManager *ArtNet() override { return nullptr; }
    void RestartArtNet(bool) override {}
    void RestartSacn() override {}
    void Switched(Connection, bool) override {}
};

// A base of the fixture and not a member, since bases are constructed before members: translations
// and skin are loaded by the time the dock window is built.
struct Skin {
    Skin() {
        LoadTranslations(":/Grelmo/Resources/");
        CSkinManager::Load();
    }
};

struct PatchDialogs : testing::Test, CTestProject, Skin {
    PatchDialogs() {
        // Relative paths such as "Rig.ol4" and "Profiles" now end up in the temporary folder, and
        // no test sees the files of another.
        QDir::setCurrent(folder.path());
        QImage picture(200, 100, QImage::Format_RGB32);
        picture.fill(Qt::darkGreen);
        picture.save(pictureFile);
    }
    // The destructor body runs before the members are destroyed, so the process has left the
    // temporary folder when QTemporaryDir deletes it. Windows doesn't delete a folder that is some
    // process's current directory.
    ~PatchDialogs() override { QDir::setCurrent(QCoreApplication::applicationDirPath()); }

    // `patch` operates the first dialog of a new project and has to end in a patch that is taken,
    // or the ASSERT fails. The project's mode is set before the matrix is added, and the reset
    // comes last. With dmxOutput false it becomes a video project.
    void NewProject(const Answer &patch, bool dmxOutput = true) {
        user.Will({patch});
        ASSERT_TRUE(commands.AskFirstMatrix(dmxOutput, [&](const std::function<void()> &add) {
            project.SetProjectMode(dmxOutput);
            add();
            project.Reset(false, true);
        }));
    }

    /// Through a file; the patch is the same after Ok, and Escape has nothing to ask.
    void ReopenAndLook(const Answer &look) {
        // Taken before saving, so that the same channels can be expected once the file has been
        // loaded and the dialog left with Ok. Only channels are compared: `look` may change other
        // things, such as the picture.
        const Numbers before = LitByScene();
        ASSERT_TRUE(project.files.SaveNow("Rig.ol4").ok && project.files.Open("Rig.ol4").ok);
        // `look` runs first and Ok follows by itself. An answer to a question that Ok raises must
        // therefore be queued inside `look`.
        user.Will({[&](QDialog &dialog) {
            look(dialog);
            dialog.accept();
        }});
        commands.EditMatrix(0);
        Advance(25);
        EXPECT_EQ(LitByScene(), before);
        // Only Escape is queued here; there is no answer for a question about changes.
        user.Will({kEscape});
        commands.EditMatrix(0);
    }

    // Channels count from 0 through all universes in one row, while the dialog shows addresses
    // from 1 within a universe. Channel 512 is thus address 1 of the second universe.
    Numbers Lit() const {
        Numbers channels;
        for (int channel = 0; channel < kAllChannels; ++channel) {
            if (project.universes.output[size_t(channel)] > 0) {
                channels.push_back(channel);
            }
        }
        return channels;
    }

    /// By red on these pixels, or on all.
    Numbers LitByScene(const QRect &pixels = {}) {
        // The pixels are chosen before the scene is added. A default QRect is null and stands for
        // the whole selection; {0, 1, 3, 1} is the second row of a matrix three wide. Each call
        // adds one more scene to the project.
        Choose(pixels.isNull() ? project.choices.WholeSelection() : AddSelection({pixels}));
        project.playback.PlayScene(AddScene("Red", Qt::red));
        Advance(50);
        const Numbers lit = Lit();
        // The release is only queued, so time has to advance once more before the output is dark
        // for the next reading.
        project.playback.QueueReleaseAll();
        Advance(50);
        return lit;
    }

    /// The first channel that each step of a paused test lights.
    Numbers StepThrough(QDialog &dialog, int steps) {
        // Nothing is recorded for the click on Play itself; the first click on Next gives the
        // first entry. A step that lights nothing is entered as -1, which keeps one entry per
        // step. The second click on Play ends the test and must leave the output dark.
        QAbstractButton &play = Button(dialog, "Play"), &next = Button(dialog, "Next");
        play.click();
        Numbers channels;
        for (int step = 0; step < steps; ++step) {
            next.click();
            channels.push_back(Lit().empty() ? -1 : Lit().front());
        }
        play.click();
        EXPECT_EQ(Lit(), Numbers());
        return channels;
    }

    CMatrix &Matrix(int index = 0) { return *project.Layout().matrices.At(index); }

    // Declared before the picture's path, which is built from it: members are initialised in the
    // order of their declaration.
    QTemporaryDir folder;
    const QString pictureFile = folder.filePath("Stage.png");
    CUser user;
    NoNetworks networks;
    CDockMatrixViewWnd dock{nullptr};
    // Comes last because it is given the dock and the networks, which must exist by then.
    CMatrixCommands &commands = *new CMatrixCommands(dock, dock, networks);
};

}  // namespace

TEST_F(PatchDialogs, ACubeIsPickedTestedAndReopened) {
    NewProject([this](QDialog &dialog) {
        // Far more cells than there are addresses. Ok is refused with a message and the dialog
        // stays open, so the sizes can be entered again below.
        Enter(dialog, {{kColumns, 2000}, {kRows, 2000}, {kStages, 2000}});
        user.Will({Says("No more free address available.")});
        dialog.accept();
        Enter(dialog, {{kColumns, 3}, {kRows, 3}, {kStages, 3}});
        CWiringPanel &panel = Control<CWiringPanel>(dialog);
        Click(*panel.xyWays, kSnake);
        Click(*panel.zWays, 2);
        Button(dialog, "Draw fixtures path").click();
        C3DMatrixView &view = Control<C3DMatrixView>(dialog);
        // A cell on the side that each of them shows.
        const std::tuple<QString, QVector3D, int> picks[] = {
            {"XY", {2, 1, 0}, 27}, {"XZ", {1, 2, 2}, 63}, {"YZ", {0, 0, 1}, 3}};
        // The wiring goes through the stages first, 3 cells of 3 channels per column. {0, 0, 1} is
        // the second cell, channel 3. The snake's second row begins at x = 2, after 3 columns: 9 *
        // 3 = 27. {1, 2, 2} is in the column after 7 others, which runs back from the last stage,
        // so 21 * 3 = 63.
        for (const auto &[plane, cell, channel] : picks) {
            Button(dialog, plane).click();
            Click(view, view.PlaceOf(cell));
            EXPECT_EQ(Lit(), Numbers({channel, channel + 1, channel + 2}));
            EXPECT_EQ(Number(dialog, kFoundAddress).value(), channel + 1);
        }
        // Address 5 lies inside the cell that begins at 4. No cell begins there, so the light of
        // the last pick goes out.
        Enter(dialog, {{kFoundAddress, 5}});
        EXPECT_EQ(Lit(), Numbers());

        Click(Called<OLButtonsWnd>(dialog, "generic profiles"), 1);
        Enter(dialog, {{kAddress, 510}});
        // A cell now has four channels, but only 510, 511 and 512 are left in the universe. The
        // first cell moves whole to the next one, channel 512, and the second follows at 516.
        EXPECT_EQ(StepThrough(dialog, 2), Numbers({512, 516})) << "a new profile and start rewire";
        ::Choose(*panel.firstAddress, "11");
        ::Choose(*panel.perUniverse, "6");
        // Six cells fill a universe from address 11, which is index 10. The first six are in the
        // second universe, so the seventh opens the third: 2 * 512 + 10 = 1034.
        EXPECT_EQ(StepThrough(dialog, 7).back(), 1034);
        dialog.accept();
    });
    ASSERT_TRUE(project.Layout().is3D);
    ViewCamera &camera = dock.MatrixView().camera;
    camera.size = {400, 300};
    dock.RefreshView(true);
    // Mapped coordinates run from -1 to 1 across the view, so a corner of the volume that stays
    // below 1 both ways lies inside the picture.
    const QVector3D corner = camera.SpatialProjection().map(project.Layout().cells.Extent({3, 3}, 3) / 2);
    EXPECT_LT(std::max(std::abs(corner.x()), std::abs(corner.y())), 1) << "the view shows all of it";
    // Column 0 takes cells 0 to 2 and column 1 runs back from the last stage, so this pixel is
    // cell 3: 512 + 10 + 3 * 4 = 534. Pure red lights just one of its four channels.
    project.frames.frameImages[2].setPixel(1, 0, qRgb(255, 0, 0));
    project.RenderDmxFrame();
    EXPECT_EQ(Lit(), Numbers({534})) << "the second column runs back from the last stage";

    // Without the folder of profiles, the reopened project still has to show "RGBW".
    QDir("Profiles").removeRecursively();
    ReopenAndLook([](QDialog &dialog) {
        CWiringPanel &panel = Control<CWiringPanel>(dialog);
        EXPECT_EQ(Control<QComboBox>(dialog).currentText(), "RGBW");
        EXPECT_EQ(Number(dialog, kStages).value(), 3);
        EXPECT_EQ(panel.perUniverse->currentText(), "6");
        EXPECT_EQ(panel.xyWays->Selected(), kSnake);
        EXPECT_EQ(panel.zWays->Selected(), 2);
    });

    project.playback.PlayScene(AddScene("Blue", Qt::blue));
    // One stage is asked for, yet the project stays a volume with a single matrix, and the scene
    // that was playing has ended.
    user.Will({[](QDialog &dialog) {
        Enter(dialog, {{kColumns, 2}, {kStages, 1}});
        dialog.accept();
    }});
    commands.AddMatrix();
    Advance(50);
    EXPECT_TRUE(project.Layout().is3D && project.Layout().matrices.Count() == 1);
    EXPECT_EQ(Playing(), "");
}

TEST_F(PatchDialogs, EscapeAsksBeforeAPatchIsLost) {
    NewProject(kAccept);
    // No comes first: the matrix is still 10 wide then, and 7 can only come from the Yes that
    // follows. The other way round, the check on No would find the 7 already there.
    for (const auto answer : {QMessageBox::No, QMessageBox::Yes}) {
        user.Will({[](QDialog &dialog) {
                       Enter(dialog, {{kColumns, 7}});
                       kEscape(dialog);
                   },
                   Press(answer)});
        commands.EditMatrix(0);
        EXPECT_EQ(Matrix().width == 7, answer == QMessageBox::Yes);
    }
}

TEST_F(PatchDialogs, OkTakesTheTabInFrontAndEscapeLosesNoDrawing) {
    const auto drawStrip = [](QDialog &dialog) {
        ShowTab(dialog, kStrips);
        Enter(dialog, {{kCellsOfStrip, 3}});
        Button(dialog, Translate(Text::AddStripHint)).click();
        Click(Control<CStripMatrixView>(dialog), {15, 55});
    };
    const auto press = [](const QString &text) -> Answer {
        return [text](QDialog &box) { Button(box, text).click(); };
    };
    // Both press Yes; the two names tell which question each one answers, the one on keeping the
    // changes or the one on the size.
    const Answer smaller = Press(QMessageBox::Yes), keep = Press(QMessageBox::Yes);
    const struct {
        const char *name;
        std::function<void(QDialog &)> edit;
        Answer leave;
        std::vector<Answer> answers;
        PatchKind kind;
        size_t lit;
    } cases[] = {
        {"another tab in front",
         [&](QDialog &dialog) {
             drawStrip(dialog);
             ShowTab(dialog, kEasy);
         },
         kAccept,
         {},
         PatchKind::Grid,
         100},
        {"an empty one",
         [](QDialog &dialog) {
             Enter(dialog, {{kColumns, 7}});
             ShowTab(dialog, kStrips);
         },
         kAccept,
         {keep},
         PatchKind::Grid,
         70},
        {"Escape",
         [&](QDialog &dialog) {
             drawStrip(dialog);
             ShowTab(dialog, kEasy);
             Enter(dialog, {{kAddress, 31}});
             Click(Called<OLButtonsWnd>(dialog, "generic profiles"), 1);
         },
         kEscape,
         {keep, smaller},
         PatchKind::Strips,
         3},
        {"Cancel with two drawings",
         [&](QDialog &dialog) {
             drawStrip(dialog);
             ShowTab(dialog, kEasy);
             Enter(dialog, {{kColumns, 7}});
         },
         [](QDialog &dialog) { Button(dialog, "Cancel").click(); },
         {keep, press(Translate(Text::EasyPatch))},
         PatchKind::Grid,
         70},
    };
    for (const auto &c : cases) {
        SCOPED_TRACE(c.name);
        // Each case begins without matrices, or the patch of the case before would still be there.
        project.editing.ClearMatrices();
        NewProject([&](QDialog &dialog) {
            c.edit(dialog);
            // Queued from inside the running dialog and just before it is left, so they go to the
            // boxes that leaving opens, in the order of the list.
            for (const Answer &answer : c.answers) {
                user.Will({answer});
            }
            c.leave(dialog);
            EXPECT_FALSE(dialog.isVisible());
        });
        EXPECT_EQ(Matrix().patchKind, c.kind);
        // Red lights one channel per cell, so the count is that of the cells: 10 * 10 for the
        // untouched grid, 7 * 10 with seven columns, 3 for the strip.
        EXPECT_EQ(LitByScene().size(), c.lit);
    }
}

TEST_F(PatchDialogs, UndoTakesBackTheStartAndTheHeadFollows) {
    user.Will({[](QDialog &dialog) {
        for (const Tab tab : {kCustom, kStrips}) {
            ShowTab(dialog, tab);
            QSpinBox &address = Number(dialog, kAddress);
            Enter(address, 31);
            // The closing Undo puts the start back to 1, so that entering 31 on the next page is a
            // change again and there is a step to undo.
            for (const auto &[tool, shown] : {std::pair("Undo", 1), {"Redo", 31}, {"Undo", 1}}) {
                Button(dialog, tool).click();
                EXPECT_EQ(address.value(), shown);
            }
        }
        dialog.reject();
    }});
    // The empty function would throw std::bad_function_call if it were called, so this also shows
    // that a rejected dialog adds nothing.
    EXPECT_FALSE(commands.AskFirstMatrix(true, {}));
}

TEST_F(PatchDialogs, ALargerMatrixSaysWhoseChannelsItTakes) {
    NewProject(kAccept);
    user.Will({kAccept});
    commands.AddMatrix();
    Matrix(1).name = "Bar";
    const auto grow = [](QDialog &dialog) {
        Enter(dialog, {{kColumns, 11}});
        dialog.accept();
    };
    // Cancel comes first, while the matrix is still 10 wide. After Ok the eleventh column reaches
    // into the channels of "Bar", and the last edit below has no answer queued for another
    // question.
    for (const auto answer : {QMessageBox::Cancel, QMessageBox::Ok}) {
        user.Will({[&](QDialog &dialog) {
                       grow(dialog);
                       // After Cancel in the box the dialog is still open and has to be closed
                       // here, or EditMatrix would not return.
                       if (dialog.isVisible()) {
                           dialog.reject();
                       }
                   },
                   [&](QDialog &box) {
                       EXPECT_TRUE(dynamic_cast<QMessageBox &>(box).text().contains("'Bar'"));
                       Press(answer)(box);
                   }});
        commands.EditMatrix(0);
        EXPECT_EQ(Matrix().width, answer == QMessageBox::Ok ? 11 : 10);
    }
    user.Will({kAccept});
    commands.EditMatrix(0);
    EXPECT_EQ(Matrix().width, 11) << "what is shared already isn't asked again";
}

TEST_F(PatchDialogs, TabGoesThroughTheFieldsAsOneReads) {
    NewProject([](QDialog &dialog) {
        // The grid page comes last because Ok takes the page in front, and an empty drawing there
        // would raise a question.
        for (const Tab tab : {kCustom, kStrips, kEasy}) {
            ShowTab(dialog, tab);
            QApplication::processEvents();
            auto *pages = dialog.findChild<QTabWidget *>();
            const auto part = [&](const QWidget *widget) {  // head, pages, what lies below
                return pages->isAncestorOf(widget) ? 1 : widget->mapTo(&dialog, {}).y() < pages->y() ? 0 : 2;
            };
            QWidget *const first = Called<QWidget>(dialog, "start").nextInFocusChain();
            int last = 0, changes = 0;
            for (QWidget *next = first; next->nextInFocusChain() != first; next = next->nextInFocusChain()) {
                // Widgets of hidden pages remain in the focus chain, and one with a focus proxy
                // hands the focus on to another. Neither is a stop of its own.
                if ((next->focusPolicy() & Qt::TabFocus) && next->isVisible() && !next->focusProxy()) {
                    changes += std::exchange(last, part(next)) != last;
                }
            }
            EXPECT_LE(changes, 3) << tab;
        }
        dialog.accept();
    });
}

TEST_F(PatchDialogs, ACustomShapeKeepsItsHoles) {
    NewProject([this](QDialog &dialog) {
        ShowTab(dialog, kCustom);
        Enter(dialog, {{kColumns, 3}, {kRows, 3}});
        Button(dialog, "Apply").click();
        Button(dialog, "New").click();
        CCustomView &view = Control<CCustomView>(dialog);
        // The place is worked out anew on each call, so it is still right after "Zoom in" has
        // changed the size of the cells.
        const auto at = [&view](int x, int y) { return view.CellRect({x, y}).center(); };
        Button(dialog, "Zoom in").click();
        Drag(&view, at(2, 1), at(0, 0));
        Button(dialog, kAddRemove).click();
        Click(view, at(1, 1));
        QTest::keyClick(&view, Qt::Key_Delete);
        Click(view, at(2, 1));
        Drag(&view, at(2, 1), at(2, 2));
        Button(dialog, kAddRemove, 1).click();
        Drag(&view, at(0, 2), at(1, 2));
        Drag(&view, at(0, 1), at(1, 1));
        Button(dialog, "Select").click();
        CWiringPanel &panel = Control<CWiringPanel>(dialog);
        Click(*panel.xyWays, kFromRight);
        Drag(&view, at(1, 1), at(2, 2));
        Button(dialog, "Start at DMX Universe :").click();
        ::Choose(Called<QComboBox>(panel, "start universe"), "2");
        Click(*panel.xyWays, 0);
        EXPECT_EQ(Called<QComboBox>(panel, "start universe").currentText(), "3");
        // Queued before the click, because the click opens the file dialog and only returns when
        // that is done.
        user.Will({TypeAndAccept(pictureFile)});
        Button(Control<QTabWidget>(dialog), "Open").click();
        Button(dialog, "Draw fixtures path").click();
        // Six cells remain, so the seventh step is back at channel 0. Channels 9 and 12 are passed
        // over: the holes do not make the other cells close up.
        EXPECT_EQ(StepThrough(dialog, 7), Numbers({0, 3, 6, 15, 512, 515, 0}));
        dialog.accept();
    });
    // The column x = 0 has cells in the rows 0 and 2 only. The middle row is all holes, as the
    // next check shows.
    EXPECT_EQ(LitByScene({0, 0, 1, 3}), Numbers({6, 15}));
    EXPECT_EQ(LitByScene({0, 1, 3, 1}), Numbers());
    ReopenAndLook([](QDialog &dialog) { EXPECT_FALSE(Number(dialog, kStages).isEnabled()); });
    EXPECT_EQ(Matrix().backgroundFile, pictureFile);

    user.Will({[](QDialog &dialog) {
        Button(dialog, "New").click();
        Button(dialog, "New").click();
        dialog.accept();
    }});
    commands.EditMatrix(0);
    EXPECT_EQ(Matrix().patch.size(), 6u) << "an empty patch counts as Cancel";
}

TEST_F(PatchDialogs, ACustomVolumeIsEditedStageByStage) {
    NewProject([this](QDialog &dialog) {
        ShowTab(dialog, kCustom);
        Enter(dialog, {{kColumns, 3}, {kRows, 1}, {kStages, 171}});
        user.Will({Says("No more free address available.")});
        Button(dialog, "Apply").click();
        Enter(dialog, {{kColumns, 3}, {kRows, 1}, {kStages, 2}});
        Button(dialog, "Apply").click();
        CCustomView &view = Control<CCustomView>(dialog);
        Click(view, view.CellRect({0, 0}).center());
        // The right click has to return with the menu still open, as ChooseInMenu looks for the
        // active popup.
        Click(view, view.CellRect({0, 0}).center(), Qt::RightButton);
        ChooseInMenu(0);
        Click(view, view.CellRect({2, 0}).center());
        Click(view, view.CellRect({2, 0}).center(), Qt::RightButton);
        ChooseInMenu(0);
        Button(dialog, "Undo").click();  // only the last
        Enter(dialog, {{kStage, 2}, {kFoundAddress, 10}});
        Button(dialog, kAddRemove).click();
        Click(*Control<CWiringPanel>(dialog).zWays, 1);
        Button(dialog, "3D View").click();
        // The same channel twice: the test goes round a single cell here.
        EXPECT_EQ(StepThrough(dialog, 2), Numbers({12, 12}));
        dialog.accept();
    });
    EXPECT_EQ(LitByScene(), Numbers({6, 12, 15}));
    ReopenAndLook([this](QDialog &dialog) { EXPECT_EQ(StepThrough(dialog, 2), Numbers({6, 15})); });
}

TEST_F(PatchDialogs, StripsAreDrawnBentAddressedAndReopened) {
    MakeProfile({{ChannelType::Dimmer}, {ChannelType::Dimmer}}, {{0, 0}, {1, 0}})->Save("Bar", kMapperProfiles);
    NewProject([this](QDialog &dialog) {
        ShowTab(dialog, kStrips);
        CStripMatrixView &view = Control<CStripMatrixView>(dialog);
        QAbstractButton &add = Button(dialog, Translate(Text::AddStripHint));
        // 171 cells of 3 channels make 513, one more than a universe holds. The strip is refused,
        // and the button has to be clicked again once the length is 3.
        Enter(dialog, {{kCellsOfStrip, 171}});
        user.Will({Says("Cannot add strip : too many channels for 1 DMX Universe")});
        add.click();
        Enter(dialog, {{kCellsOfStrip, 3}});
        add.click();
        Click(view, {15, 55});
        Button(dialog, "Zoom in").click();
        Drag(&view, {90, 20}, {142, 82});
        Button(dialog, "Zoom out").click();
        add.click();
        Click(view, {15, 55});
        Drag(&view, {55, 55}, {55, 15});
        // Mode and Curve are switched on, then Undo and Redo follow; both settings must have
        // survived the pair.
        for (const char *tool : {"Mode", "Curve", "Undo", "Redo"}) {
            Button(dialog, tool).click();
        }
        EXPECT_TRUE(view.curved && view.picksWholeStrips);
        Drag(&view, {40, 5}, {70, 25});
        Button(dialog, "Duplicate").click();
        QTest::keyClick(&view, Qt::Key_Delete);
        QTest::keyClick(&view, Qt::Key_Z, Qt::ControlModifier);
        Button(dialog, "Set DMX Addresses").click();
        ChooseInMenu(1);
        Click(view, {15, 185});
        Click(view, {15, 55});
        // Addressing ends by itself after the second strip has been clicked.
        EXPECT_FALSE(view.IsAddressing());

        user.Will({TypeAndAccept(folder.filePath("Bar.op1")), Says("Incompatible profile with existing strips.")});
        Button(Control<CProfileChooser>(dialog), "Open").click();
        // The refused profile must not stay in the chooser.
        EXPECT_EQ(Control<QComboBox>(dialog).currentText(), "RGB");
        // Each strip has a universe of its own: three cells at 512, 515 and 518, then the next
        // strip from channel 0 on.
        EXPECT_EQ(StepThrough(dialog, 5), Numbers({512, 515, 518, 0, 3}));
        user.Will({Press(QMessageBox::No)});
        dialog.accept();
    });
    EXPECT_EQ(LitByScene({5, 1, 1, 1}), Numbers({515}));
    // Ok raises the question on the size again for the reopened patch. ReopenAndLook presses Ok
    // right after this, so the answer has to be waiting.
    ReopenAndLook([this](QDialog &) { user.Will({Press(QMessageBox::Yes)}); });
    EXPECT_EQ(Matrix().Size(), QSize(10, 18));
}

TEST_F(PatchDialogs, AProfileThatStripsRefuseStaysThatOfTheOtherPages) {
    MakeProfile({{ChannelType::Dimmer}, {ChannelType::Dimmer}}, {{0, 0}, {1, 0}})->Save("Bar", kMapperProfiles);
    user.Will({[this](QDialog &dialog) {
        // Finds the chooser afresh on each call, so it tells what is shown at that moment.
        const auto shown = [&dialog] { return Control<QComboBox>(dialog).currentText(); };
        ShowTab(dialog, kStrips);
        Enter(dialog, {{kCellsOfStrip, 3}});
        Button(dialog, Translate(Text::AddStripHint)).click();
        Click(Control<CStripMatrixView>(dialog), {15, 55});
        ShowTab(dialog, kEasy);
        user.Will({TypeAndAccept(folder.filePath("Bar.op1"))});
        Button(Control<CProfileChooser>(dialog), "Open").click();
        const QString chosen = shown();
        user.Will({Says("Incompatible profile with existing strips.")});
        // Coming to the strips with the profile chosen on the other page raises the message. The
        // strips go on with another one, and the choice must be back when the first page is.
        ShowTab(dialog, kStrips);
        EXPECT_NE(shown(), chosen);
        ShowTab(dialog, kEasy);
        EXPECT_EQ(shown(), chosen);
        dialog.reject();
    }});
    EXPECT_FALSE(commands.AskFirstMatrix(true, {}));
}

TEST_F(PatchDialogs, StripsTakeShapesOverAPicture) {
    NewProject([this](QDialog &dialog) {
        ShowTab(dialog, kStrips);
        CStripMatrixView &view = Control<CStripMatrixView>(dialog);
        QAbstractButton &picture = Button(Control<QTabWidget>(dialog), "Open");
        user.Will({TypeAndAccept(pictureFile)});
        picture.click();
        Drag(&view, {195, 135}, {599, 20}, Qt::ShiftModifier);
        picture.click();
        Button(dialog, "Shape").click();
        // The shape dialog doesn't block: the click on "Shape" returns while it is open, and the
        // view behind it still takes the drag below.
        CStripShapeDlg &shapes = *dialog.findChild<CStripShapeDlg *>();
        // The enum value serves as the button's index, so the figures must stand in the order of
        // StripShape.
        Click(Called<OLButtonsWnd>(shapes, "figures"), StripShape::Grid);
        Click(Called<OLButtonsWnd>(shapes, "ways"), kFromRight);
        Control<QSpinBox>(Called<QWidget>(shapes, "across")).setValue(50);
        Drag(&view, {105, 125}, {115, 125});
        Button(shapes, "Ok").click();
        user.Will({Press(QMessageBox::Yes)});
        dialog.accept();
    });
    EXPECT_EQ(Matrix().Size(), QSize(60, 31));
    EXPECT_EQ(Matrix().patch.size(), 25u);
    // The first channel belongs to the cell at x = 51, y = 12, and this selection of one pixel
    // lights nothing else.
    EXPECT_EQ(LitByScene({51, 12, 1, 1}), Numbers({0}));

    ReopenAndLook([this](QDialog &dialog) {
        Button(Control<QTabWidget>(dialog), "Open").click();
        ChooseInMenu(1);
        user.Will({Press(QMessageBox::No)});
    });
    EXPECT_FALSE(Matrix().hasBackground);
}

TEST_F(PatchDialogs, AFurtherMatrixBeginsBehindTheOthersAndClosingLeavesNothingLit) {
    project.Reset(false, true);
    // A level that isn't the dialog's own. It adds one to the counts below and must be the only
    // thing still lit once the dialog has closed.
    project.universes.SetLevel(14, 0, 99);
    user.Will({[this](QDialog &dialog) {
        EXPECT_TRUE(GetMainWnd().IsBusy());
        Enter(dialog, {{kAddress, 50}});
        // The addresses below 361 belong to the matrix already there, so 50 isn't taken.
        EXPECT_EQ(Number(dialog, kAddress).value(), 361);
        CUniversesClrArea &universes = Control<CUniversesClrArea>(dialog);
        Click(universes, universes.CellRect(2).center());
        // The 512 channels of the universe clicked, and the level set above.
        EXPECT_EQ(Lit().size(), 513u);
        Enter(dialog, {{kUniverse, 17}});
        ShowTab(dialog, kCustom);
        EXPECT_EQ(Lit().size(), 1u);
        Button(dialog, "Play").click();
        // Universe 17 and address 361 count from 1, so the test lights nothing below index 16 *
        // 512 + 360. The level set above lies lower and doesn't disturb back().
        EXPECT_GE(Lit().back(), 16 * kUniverseChannels + 360);
        // The dialog is left with a universe lit and the step test not stopped, which is when
        // closing has the most to put out.
        Click(universes, universes.CellRect(20).center());
        user.Will({Press(QMessageBox::No)});
        kEscape(dialog);
    }});
    commands.AddMatrix();
    EXPECT_EQ(Lit(), Numbers({14 * kUniverseChannels}));
    EXPECT_FALSE(GetMainWnd().IsBusy() || mapper.state.changes.HasUnsaved());

    dock.MatrixView().camera.SetZoom(1);
    user.Will({kAccept});
    commands.AddMatrix();
    EXPECT_GT(Matrix(1).viewOffsetX, Matrix().viewOffsetX + Matrix().GetViewWidth(project.Layout().cells));
    EXPECT_GT(dock.MatrixView().camera.Visible().right(), Matrix(1).viewOffsetX) << "the view shows it";
    CArtNetNode node(0, QHostAddress("2.0.0.9"), "Truss", "", true);
    node.ports = {CArtNetPort(), CArtNetPort()};
    node.ports[1].universe = 15;
    const CMatrixInfoWnd info(project.Layout(), 1, {node}, nullptr);
    ASSERT_EQ(info.rows.size(), 2u);
    // From 361 to 512 there are 152 channels, room for 50 cells of 3, so the row ends at 510. The
    // other 50 cells are in the next universe, index 15, which the node's second port carries.
    EXPECT_EQ(info.rows[0].addresses + info.rows[0].node, "DMX Addresses [ 361 - 510 ]");
    EXPECT_EQ(info.rows[1].node, "Truss ( IP = 2.0.0.9 - SubNet = 0x00 ) / Port #2");

    project.playback.PlayScene(AddScene("Red", Qt::red));
    // The first removal is confirmed and then refused because a scene is playing. The third answer
    // is for the removal after Clear(). The call with index 5, which doesn't exist, has no answer
    // queued.
    user.Will({Press(QMessageBox::Yes), Says(Translate(Text::StopAllButtonsFirst)), Press(QMessageBox::Yes)});
    commands.RemoveMatrix(0);
    project.playback.Clear();
    commands.RemoveMatrix(0);
    commands.RemoveMatrix(5);
    EXPECT_EQ(Matrix().Size(), QSize(10, 10));

    // Takes the last three channels. A further matrix begins behind the others, so there is no
    // room for it although channels between them are free.
    AddMatrix({1, 1}, kAllChannels - 3);
    user.Will({Says("No free DMX channel.")});
    commands.AddMatrix();
}

TEST_F(PatchDialogs, FixturesWithSeveralBeamsMayBecomeAVolumeInANewProjectOnly) {
    QDir().mkpath(kPixelProfilesFolder);
    MakeProfile({{ChannelType::Dimmer}, {ChannelType::Dimmer}}, {{0, 0}, {1, 0}})
        ->Save(kPixelProfilesFolder + "/Tube", kMapperProfiles);
    NewProject([](QDialog &dialog) {
        ::Choose(Control<QComboBox>(dialog), "Tube");
        Button(dialog, "3D Matrix").click();
        dialog.accept();
    });
    // Button throws if it finds no such button, so the exception shows that an existing project
    // isn't offered the choice.
    ReopenAndLook([](QDialog &dialog) { EXPECT_ANY_THROW(Button(dialog, "3D Matrix")); });
    EXPECT_TRUE(project.Layout().is3D && project.Layout().matrices.Count() == 2);
}

TEST_F(PatchDialogs, TheTabKeyGoesRoundAllFieldsAndBack) {
    NewProject([](QDialog &dialog) {
        QWidget *const name = dialog.focusWidget();
        const auto stops = [&dialog, name](Qt::Key key) {
            constexpr int kMost = 99;
            // The list begins with the first field and ends before the focus returns to it. The
            // limit stops the loop if a key press never leads back there.
            QWidgetList visited;
            name->setFocus();
            do {
                visited << dialog.focusWidget();
                QTest::keyClick(visited.last(), key);
            } while (dialog.focusWidget() != name && visited.size() < kMost);
            return visited;
        };
        for (const Tab tab : {kStrips, kCustom, kEasy}) {
            ShowTab(dialog, tab);
            const QWidgetList there = stops(Qt::Key_Tab);
            QWidgetList back = stops(Qt::Key_Backtab);
            // Backwards from a, the fields a, b, c, d are visited as a, d, c, b. Turning round
            // everything after the first gives the order of the Tab key again.
            std::reverse(back.begin() + 1, back.end());
            EXPECT_EQ(there, back) << "page " << tab;
            const QWidgetList inOrder{name, &Number(dialog, kAddress), &Number(dialog, kColumns),
                                      dialog.findChild<QTabBar *>(), &Number(dialog, kFoundAddress)};
            QVector<int> places;
            for (QWidget *stop : inOrder) {
                places << there.indexOf(stop);
            }
            // indexOf gives -1 for a field that was never visited. With the first place at 0, a -1
            // further on breaks the order, so a missing stop fails as well.
            EXPECT_TRUE(places.first() == 0 && std::is_sorted(places.begin(), places.end())) << "page " << tab;
        }
        dialog.accept();
    });
}

TEST_F(PatchDialogs, VideoMatricesOnlyHaveASize) {
    NewProject(kAccept, false);
    user.Will({[](QDialog &dialog) {
        // Here the name belongs to the spin box itself, so it is fetched directly and not through
        // Number.
        Enter(Called<QSpinBox>(dialog, "columns"), 64);
        dialog.accept();
    }});
    commands.EditMatrix(0);
    EXPECT_EQ(project.frames.frameImages.at(0).size(), QSize(64, 300));
}

TEST_F(PatchDialogs, TheViewsOptionsAndAMatrixsPictureActAtOnce) {
    project.Reset(false, true);
    dock.show();
    ViewCamera &camera = dock.MatrixView().camera;
    // Bound to the project's own rectangle and not to a copy, so the comparison at the end sees
    // where the zoom has moved it.
    const QRect &picture = project.content.view.background.rect = {40, 30, 60, 20};
    const QRectF place = camera.ScreenToPlane(picture);
    Button(dock, "Options").click();
    QDialog &options = *dock.findChild<QDialog *>();
    const CellGeometry &cells = project.Layout().cells;
    // Switching to and fro, or pressing the same button twice, must leave the size of the cells as
    // it was.
    for (const char *type : {"Matrix", "Plane", "Matrix", "Matrix"}) {
        Button(options, type).click();
    }
    EXPECT_FLOAT_EQ(cells.size.x(), 0.2f);
    Enter(Beside<QSpinBox>(options, "Size X"), 1);
    Enter(Beside<QSpinBox>(options, "Space X"), 0);
    Button(options, "Plane").click();
    Button(options, "Matrix").click();
    EXPECT_GT(cells.size.x(), 0.009f);
    // The first answer is for the dialog that the color label opens, the second for the choice of
    // a file.
    user.Will({kAccept, TypeAndAccept(pictureFile)});
    emit Control<CColorLabel>(options).pressed();
    Button(options, "Picture :").click();
    Button(options, "Resize").click();
    EXPECT_TRUE(project.content.view.background.shown && !project.content.view.background.fit);
    camera.SetZoom(camera.zoom * 2);
    // Rejecting takes back the size of the cells and the picture, and nothing counts as unsaved.
    options.reject();
    EXPECT_EQ(picture, camera.PlaneToScreen(place)) << "it stays where it is behind the matrices";
    EXPECT_FLOAT_EQ(cells.size.x(), 0.2f);
    EXPECT_FALSE(project.content.view.background.shown || mapper.state.changes.HasUnsaved());

    user.Will({[this](QDialog &dialog) {
        user.Will({TypeAndAccept(pictureFile)});
        Button(dialog, "Picture :").click();
        Control<CHorizontalSlider>(dialog).SetValue(35, true);
        dialog.reject();
    }});
    // Unlike the options of the view, a matrix's picture and its opacity stay after reject() and
    // count as unsaved. The slider's 35 becomes 0.35.
    commands.EditBackground(0);
    EXPECT_TRUE(Matrix().hasBackground && mapper.state.changes.HasUnsaved());
    EXPECT_FLOAT_EQ(Matrix().backgroundAlpha, 0.35f);
}
