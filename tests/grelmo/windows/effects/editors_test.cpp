/*
 * Drives the effect editors as a user would, with clicks, keys and answered dialogs, and checks
 * what ends up in the project and on the output channels. The Editors fixture puts a dock, its
 * editing object and a main window around a project; a test lays out matrices, opens a scene,
 * works the controls and compares the layer in the scene with the effect in the editor. The show's
 * time moves when Tick advances it in steps of 25 ms, while TickUntil also lets pending events and
 * file reading go on. A modal dialog blocks the press that opens it, so its answer must be armed
 * beforehand. The lookups go to the newest dialog on each call and need one to exist.
 */
#include <QCheckBox>
#include <QDir>
#include <QFileDialog>
#include <QFontComboBox>
#include <QLineEdit>
#include <QMessageBox>
#include <QScrollArea>
#include <QScrollBar>
#include <QSpinBox>
#include <QTabWidget>
#include <QTemporaryDir>
#include <QThread>
#include <QTimer>

#include "common/profiles/profile.h"
#include "common/widgets/editors/curve_channels.h"
#include "common/widgets/editors/gradient_ctrl.h"
#include "common/widgets/editors/pan_tilt_grid.h"
#include "common/widgets/pictures/direction_pad.h"
#include "common/widgets/pictures/file_thumb.h"
#include "common/widgets/pictures/select_area.h"
#include "common/widgets/times/clock_edit.h"
#include "common/widgets/times/duration_edit.h"
#include "common/widgets/working_copy.h"
#include "grelmo/effects/basic/color_effect.h"
#include "grelmo/effects/objects/3d_object_effect.h"
#include "grelmo/effects/objects/particles_effect.h"
#include "grelmo/effects/patterns/2d_matrix_effect.h"
#include "grelmo/effects/patterns/3d_matrix_effect.h"
#include "grelmo/effects/pictures/gif_effect.h"
#include "grelmo/effects/pictures/gradient_effect.h"
#include "grelmo/effects/pictures/text_effect.h"
#include "grelmo/effects/pictures/video_effect.h"
#include "grelmo/effects/shaders/shader_effect.h"
#include "grelmo/effects/steps/curve_effect.h"
#include "grelmo/effects/steps/pan_tilt_effect.h"
#include "grelmo/effects/steps/step_effect.h"
#include "grelmo/project/settings/options_store.h"
#include "grelmo/widgets/buttons/buttons_wnd.h"
#include "grelmo/widgets/buttons/icon_buttons.h"
#include "grelmo/widgets/colors/color_chooser.h"
#include "grelmo/widgets/colors/color_picker.h"
#include "grelmo/widgets/entries/vector_box.h"
#include "grelmo/widgets/pictures/picture_wnd.h"
#include "grelmo/widgets/sliders/v_slider_ctrl.h"
#include "grelmo/widgets/sliders/video_slider.h"
#include "grelmo/widgets/tabs_wnd.h"
#include "grelmo/windows/effects/drawn/effect_view.h"
#include "grelmo/windows/effects/drawn/key_frame_table.h"
#include "grelmo/windows/effects/effect_wnd.h"
#include "grelmo/windows/effects/parts/direction_ctrl.h"
#include "grelmo/windows/effects/steps/steps_table.h"
#include "grelmo/windows/main_wnd.h"
#include "grelmo/windows/scenes/editor/edit_scene_dlg.h"
#include "grelmo/windows/scenes/editor/scene_editing.h"
#include "grelmo/windows/scenes/scenes_wnd.h"
#include "grelmo/windows/selections/picture_color_wnd.h"
#include "grelmo/windows/selections/selection_commands.h"
#include "tests/common/support/form_user.h"
#include "tests/common/support/media_files.h"
#include "tests/common/support/widget_drag.h"
#include "tests/grelmo/support/effects.h"

namespace {

// The upper limit of a wait, not its usual length: the waits end as soon as their condition holds,
// so a large value costs time only when a test fails.
constexpr int kPatienceMs = 30000;
// These have no alpha byte. A colour from QColor::rgb() carries 0xFF there and must be masked with
// 0xFFFFFF before it is compared with one of them.
constexpr QRgb kRed = 0xFF0000, kGreen = 0x00FF00, kBlue = 0x0000FF;

// The values double as button positions in the grid of effect kinds, from kColor = 0 to
// kStepsOrSpace = 9, so their order must follow that grid. The last one stands for two kinds of
// editor, and the layout or the layer decides which one opens.
enum Kind { kColor, kPicture, kGif, kVideo, kText, kShapes, kGraphics, kParticles, kObjects, kStepsOrSpace };

// QTest takes a null point to mean the middle of the widget. That is handy as a default, but it
// also means that (0, 0) can't be clicked; tests that need an empty corner use (1, 1).
void Click(QWidget &widget, const QPoint &point = {}, Qt::KeyboardModifiers keys = {}) {
    QTest::mouseClick(&widget, Qt::LeftButton, keys, point);
}

/// Does it in the next dialog that waits for the user.
void Answer(const std::function<void(QDialog &)> &act) {
    // Call this before the action that opens the dialog, since that action doesn't return until
    // the dialog ends. Each call needs a dialog of its own: the timer belongs to the application
    // and keeps polling until it finds one, so an unused answer would go to a later dialog, even
    // in another test.
    auto *timer = new QTimer(qApp);
    // The loop level is noted while arming. A dialog that runs its own event loop raises it, say
    // from 0 to 1, and only then can accept or a click end that loop. The action is copied,
    // because this function has returned long before it runs.
    timer->callOnTimeout([timer, act, level = QThread::currentThread()->loopLevel()] {
        auto *dialog = qobject_cast<QDialog *>(QApplication::activeModalWidget());
        // One that is just opening can't end yet, and the screen may make it too small for its buttons at first.
        if (dialog && QThread::currentThread()->loopLevel() > level &&
            dialog->width() >= dialog->minimumSizeHint().width()) {
            // Stopped before the action, which may process events itself; otherwise the next
            // timeout could answer the same dialog a second time.
            timer->stop();
            timer->deleteLater();
            act(*dialog);
        }
    });
    timer->start(5);
}

void AnswerYes() {
    // The cast is unchecked, so the next dialog must be a message box that has a Yes button; for a
    // missing button, button() returns null.
    Answer([](QDialog &box) { Click(*static_cast<QMessageBox &>(box).button(QMessageBox::Yes)); });
}

void AnswerFile(const QString &path) {
    // The path goes into the first line edit found, which exists in Qt's own file dialog but not
    // in a native one of the platform. The path is captured by value because the caller's string
    // may be gone by then.
    Answer([path](QDialog &dialog) {
        dialog.findChild<QLineEdit *>()->setText(path);
        dialog.accept();
    });
}

void AnswerColor(const QColor &color) {
    Answer([color](QDialog &dialog) {
        Control<CColorPicker>(dialog).SetColor(color, true);
        dialog.accept();
    });
}

/// Tells the windows as the program does.
class CWindowsMapper : public CMapper {
public:
    // Passes a change of the layout on to the windows registered with the main window. The fixture
    // registers the dock and the scene editing there, so tests that move a matrix reach them this
    // way.
    void LayoutChanged(const LayoutChange &change) override {
        GetMainWnd().Windows().ForEach(&CMapperWindow::LayoutChanged, change);
    }
};

/// The dock with its editor, as the main window wires and ticks them.
class Editors : public testing::Test, public CEffectProject {
protected:
    // The working directory changes to the temporary folder before the dock is built, so relative
    // paths such as System/Tavron/Anim lead into that folder and not into the real one.
    Editors() {
        LoadTranslations(":/Grelmo/Resources/");
        CSkinManager::Load();
        QDir::setCurrent(folder.path());
        dock = std::make_unique<CDockScenesWnd>(nullptr);
        editing = new CSceneEditing(*dock);
        mainWindow.Windows().Add(*dock);
        mainWindow.Windows().Add(*editing);
    }
    // This body runs before the members are destroyed, so the process has left the temporary
    // folder by the time QTemporaryDir removes it. Windows refuses to remove a directory that is
    // the current one of a process.
    ~Editors() override { QDir::setCurrent(folderBefore); }

    /// Four heads whose channels are pan, tilt, dimmer, red, green, blue and shutter.
    void AddHeads() {
        using namespace ChannelType;
        // The heads take seven channels each from channel 0 on, so head 0 has channels 0 to 6 and
        // head 3 has 21 to 27.
        AddMatrix({4, 1}, 0, MakeProfile({{Pan}, {Tilt}, {Dimmer}, {Red}, {Green}, {Blue}, {Shutter}}));
    }
    // Offsets within one head; a channel is head * kHeadChannels + offset. The shutter of the last
    // head is 3 * 7 + 6 = 27. kPixel is the red channel, the first of the three that carry the
    // colour.
    static constexpr int kPan = 0, kDimmer = 2, kPixel = 3, kShutter = 6, kHeadChannels = 7;

    void Edit(int scene) {
        // A scene that already has a layer opens in that layer's editor, so tests press Cancel
        // first when they want the page with the layers and the grid of kinds.
        dock->Panel().editScene(scene);
        // The dialog is looked up anew at each poll, because another one may take its place while
        // opening. A failed ASSERT only leaves this function, and the calling test goes on.
        ASSERT_TRUE(QTest::qWaitFor([this] { return Dialog().isVisible(); }, kPatienceMs));
        ASSERT_TRUE(QTest::qWaitForWindowExposed(&Dialog(), kPatienceMs));
    }
    /// In a new scene, whose number it returns.
    int EditNew(Kind kind) {
        // A test that needs a particular layout must add its matrices before this call; otherwise
        // it gets one of 12 by 8 pixels.
        if (project.Layout().matrices.IsEmpty()) {
            AddMatrix({12, 8}, 0);
        }
        dock->Panel().AddScene();
        // The scene just added is the last one, so its number is the count less one. A new scene
        // shows the grid of kinds at once, which is why the click can follow directly.
        const int scene = project.content.scenes.Count() - 1;
        Edit(scene);
        ClickInGrid(kind);
        return scene;
    }
    /// A movement in a new scene; then all heads are chosen again.
    const CStepEffect &EditCircleOfFirstTwo() {
        // The rectangle covers columns 0 and 1, the first two heads. The movement must stay on
        // them although the whole selection is chosen again at the end; ExpectFirstTwoMove checks
        // just that.
        CMatrixSelection &firstTwo = AddSelection({QRect(0, 0, 2, 1)});
        EditNew(kStepsOrSpace);
        Choose(firstTwo);
        dock->RefreshScenes();
        Press("Pan / Tilt");
        // Circle opens a dialog that asks for a number, so the click on "3" is armed before the
        // press.
        Answer([](QDialog &dialog) { Click(Button(dialog, "3")); });
        Press("Circle");
        Press("Ok");
        Choose(project.choices.WholeSelection());
        dock->RefreshScenes();
        // This refers to the effect inside the open editor and must not be used after that editor
        // has closed.
        return Edited<CStepEffect>();
    }
    static void ExpectFirstTwoMove(const CStepEffect &effect) {
        // GetLevel returns whether the step sets the channel at all; the level itself doesn't
        // matter here. In the first step the pan channels 0 and 7 must be set, and 14 and 21 must
        // not.
        for (int head = 0; head < 4; ++head) {
            quint8 level = 0;
            EXPECT_EQ(effect.Steps().At(0)->GetLevel(0, head * kHeadChannels + kPan, level), head < 2) << head;
        }
    }
    // Qt appends new children at the end, so the last direct child dialog is the newest. There
    // must be at least one, as last() has no answer for an empty list.
    QDialog &Dialog() { return *dock->findChildren<QDialog *>(QString(), Qt::FindDirectChildrenOnly).last(); }
    bool IsOpen() const { return dock->Panel().isEditing; }

    template <class Widget>
    Widget &The(int nth = 0) {
        // Returns the widget with the given number among those of its type, 0 being the first. A
        // page with several grids or sliders needs the number or a lookup by name.
        return Control<Widget>(Dialog(), nth);
    }
    template <class Effect = CEffect>
    const Effect &Edited() {
        // Both casts are unchecked: an effect editor must be showing, not the page of layers, and
        // Effect must match its kind. This is the effect as the editor holds it, which can differ
        // from the layer in the scene until the edit is taken over.
        return static_cast<const Effect &>(static_cast<CEffectWnd &>(The<CEditorPane>()).Effect());
    }
    QLineEdit &LayerName() { return Called<QLineEdit>(Dialog(), "layer name"); }
    QLineEdit &SceneName() { return Called<QLineEdit>(Dialog(), "scene name"); }
    void Press(const QString &words, int nth = 0) { Click(Button(Dialog(), words, nth)); }
    void ClickInGrid(int button) { ClickInGrid(button, The<OLButtonsWnd>()); }
    void ClickInGrid(int button, const char *name) { ClickInGrid(button, Called<OLButtonsWnd>(Dialog(), name)); }
    static void ClickInGrid(int button, OLButtonsWnd &grid) { Click(grid, grid.ButtonRect(button).center()); }
    void ClickArrow(Direction direction) {
        const QRect arrow = The<CDirectionPad>().ZoneOf(int(direction));
        // A direction without an arrow has no valid zone, and clicking its centre would hit some
        // other place of the pad.
        ASSERT_TRUE(arrow.isValid());
        Click(The<CDirectionPad>(), arrow.center());
    }
    CVSliderCtrl &Slider(const QString &caption, int nth = 0) {
        // A slider is known by the tooltip of its label, and those without a label are passed
        // over. Hidden ones don't count, so the page with the slider must be open; nth tells apart
        // sliders with equal captions.
        return Visible<CVSliderCtrl>(
            Dialog(),
            [&](const CVSliderCtrl &slider) {
                const QLabel *label = slider.findChild<QLabel *>();
                return label && label->toolTip() == caption;
            },
            nth);
    }
    // Goes through the spin box, so the slider reacts as to a typed number. QSpinBox limits the
    // value to its range and signals nothing if it already has that value.
    static void Set(CVSliderCtrl &slider, int value) { slider.findChild<QSpinBox *>()->setValue(value); }
    void Pick(QRgb color) { The<CColorPicker>().SetColor(color, true); }
    void ClickStep(int row, Qt::KeyboardModifiers keys = {}) {
        // Clicks the cell of the hold time. With Ctrl on a row that holds a movement or a curve,
        // this also opens the editor of that group in place.
        Click(The<CStepsTable>(), The<CStepsTable>().CellRect(row, CStepsTable::kHold).center(), keys);
    }

    void Tick(int ms = 25) {
        // Whole steps of 25 ms are played, so Tick(100) makes four and a length in between is
        // rounded up. While the editor has a preview it takes the step; otherwise the project
        // does, and never both, or time would run twice as fast.
        for (int done = 0; done < ms; done += 25) {
            if (!editing->PlayPreview(25)) {
                project.Tick(25);
            }
        }
    }
    bool TickUntil(const std::function<bool()> &holds) {
        // The comma plays one step before each check. qWaitFor handles events between the polls,
        // which lets results from file readers arrive; the show's time and the clock therefore run
        // independently here.
        return QTest::qWaitFor([&] { return Tick(), holds(); }, kPatienceMs);
    }
    int Level(int channel) const { return project.universes.output[size_t(channel)]; }

    QString WritePicture() {
        // The left 20 columns are red and the right 20 blue, so on the matrix of 12 by 8 its first
        // column shows red and its last one blue.
        QImage picture(40, 20, QImage::Format_RGB32);
        picture.fill(QColor(kRed));
        // The temporary painter ends with this statement, so it no longer holds the image when
        // that is saved.
        QPainter(&picture).fillRect(20, 0, 20, 20, QColor(kBlue));
        picture.save(folder.filePath("halves.png"));
        return folder.filePath("halves.png");
    }

    /// It must fit the window as it opens.
    void CheckFit(const QString &name) {
        // Pending layout requests must be carried out first, or the sizes compared would be those
        // from before the page changed. Equal sizes mean that the content fills the area and needs
        // no scrolling.
        QApplication::processEvents();
        const QScrollArea &area = *Dialog().findChild<QScrollArea *>(QString(), Qt::FindDirectChildrenOnly);
        EXPECT_EQ(area.widget()->size(), area.size()) << name.toStdString();
        KeepPicture(Dialog(), name);
    }

    /// For a person to look at, in the folder that EDITOR_PICTURES names.
    void KeepPicture(QWidget &window, const QString &name) {
        if (!qEnvironmentVariableIsSet("EDITOR_PICTURES")) {
            return;
        }
        // Plays 30 steps of 25 ms, 750 ms in all, so that a file can arrive and an animation gets
        // going. This also moves the effect on, and so happens only when pictures are wanted.
        for (int tick = 0; tick < 30; ++tick) {
            Tick();
            QTest::qWait(25);
        }
        window.grab().save(qEnvironmentVariable("EDITOR_PICTURES") + "/" + name + ".png");
    }

    // Members are destroyed in reverse order: the dock goes first, while the main window, the
    // options and the mapper it may use still exist. folderBefore is read on construction, before
    // the constructor's body changes the directory.
    CWindowsMapper mapper;
    CPublished publishedMapper{project, mapper};
    const QString folderBefore = QDir::currentPath();
    const QTemporaryDir folder;
    COptionsStore options{folder.path()};
    CPublishedOptions publishedOptions{options};
    CMainWnd mainWindow;
    CPublishedMainWnd publishedWindow{mainWindow};
    std::unique_ptr<CDockScenesWnd> dock;
    CSceneEditing *editing;
};

}  // namespace

TEST_F(Editors, OpeningAndConfirmingChangesNothingButEverySliderDoesAndCancelTakesThatBack) {
    AddMatrix({12, 8}, 0);
    const int scene = AddScene("Scene", Qt::red);
    // The loop runs over the numbers of EffectType, so a kind is covered only if it lies between
    // Color and Gradient.
    for (int type = int(EffectType::Color); type <= int(EffectType::Gradient); ++type) {
        SCOPED_TRACE(type);
        auto &layer = Scene(scene).layers.front() = MakeEffect(EffectType(type));
        layer->name = "Mine";
        layer->blendMode = QPainter::CompositionMode_Screen;
        if (auto *gradient = dynamic_cast<CGradientEffect *>(layer.get())) {
            // Values that the controls can hardly show as they are: a peg at an uneven position, a
            // pattern larger than the matrix, a font that isn't installed. An editor that rounds
            // or replaces them while opening would alter the layer without any edit.
            gradient->pegs = {{Qt::red, 0}, {Qt::green, 0.29, false}, {Qt::red, 1}};
        } else if (auto *flat = dynamic_cast<C2DMatrixEffect *>(layer.get())) {
            flat->pattern = {int(FlatPattern::Lines), 3, 40, 50, 30};  // larger than this matrix
        } else if (auto *text = dynamic_cast<CTextEffect *>(layer.get())) {
            text->font = QFont("No such family", 9, QFont::Bold);
            text->offset = 3;
        }
        const QString before = Saved(*layer);
        Edit(scene);
        Tick(100);
        CheckFit(QString("kind%1").arg(type));
        Press("Ok + Close");
        ASSERT_FALSE(IsOpen());
        // The layer is read from the scene again instead of through the reference from above,
        // since confirming may have put another object in its place.
        EXPECT_EQ(Saved(*Scene(scene).layers.front()), before);

        Edit(scene);
        for (CVSliderCtrl *slider : The<CEditorPane>().findChildren<CVSliderCtrl *>()) {
            if (slider->isEnabled() && slider->findChild<QLabel *>()) {  // those of pickers have none
                const QString old = Saved(Edited());
                const CVerticalSlider &fader = slider->Slider();
                // A value that surely differs: the maximum, or one less if the slider is there
                // already. An unchanged value would send no signal and the comparison below would
                // fail.
                Set(*slider, fader.Value() == fader.Maximum() ? fader.Maximum() - 1 : fader.Maximum());
                Tick();
                EXPECT_NE(Saved(Edited()), old) << slider->findChild<QLabel *>()->toolTip().toStdString();
            }
        }
        // Ok takes the changed effect into the scene and returns to the layers; Cancel there must
        // then undo even that accepted edit.
        Press("Ok");
        Press("Cancel");
        ASSERT_FALSE(IsOpen());
        EXPECT_EQ(Saved(*Scene(scene).layers.front()), before);
    }
}

TEST_F(Editors, LayersAreAddedBlendedNamedAndRemoved) {
    AddMatrix({12, 8}, 0);
    const int scene = AddScene("Scene", kRed);
    Edit(scene);
    Pick(0xFFFF00);
    Tick();
    EXPECT_EQ(Sent(0), 0xFFFF00) << "the editor's effect plays";
    Press("Cancel");
    Tick();
    EXPECT_EQ(Sent(0), kRed) << "and then the scene again";

    // The second press adds nothing while the new layer has no effect yet, so one layer becomes
    // two, not three.
    Press("Add");
    Press("Add");
    ASSERT_EQ(Scene(scene).layers.size(), 2u);
    LayerName().setText({});
    QTest::keyClicks(&LayerName(), "Words");
    ClickInGrid(kText);
    QLineEdit &words = Called<QLineEdit>(Dialog(), "words");
    // A single space leaves no letters to see, and the second colour of the chooser is then set to
    // blue. The layer thus becomes a plain blue area whose blending can be reckoned exactly.
    words.selectAll();
    QTest::keyClicks(&words, " ");
    Click(The<CColorChooser>(), The<CColorChooser>().CellRect(1).center());
    Pick(kBlue);
    Press("Ok");
    EXPECT_EQ(Scene(scene).layers[1]->name, "Words");
    Tick();
    // Red 0xFF0000 times blue 0x0000FF leaves no channel above zero, so black is right. Adding the
    // two gives 0xFF00FF.
    EXPECT_EQ(Sent(0), 0x000000) << "multiplied";
    ClickInGrid(9, "blend modes");
    Tick();
    EXPECT_EQ(Sent(0), 0xFF00FF) << "added";
    CheckFit("layers");

    // After this button the typed letters replace the name: "Words" becomes "Top", not "WordsTop".
    Click(Part<CKeyBoardButton>(*LayerName().parentWidget()));
    QTest::keyClicks(&LayerName(), "Top");
    ClickInGrid(kShapes);
    // Another kind of effect in a layer that has one is a replacement, which asks when Ok is
    // pressed. Name and blend mode belong to the layer and must outlive it.
    AnswerYes();
    Press("Ok");
    const CEffect &top = *Scene(scene).layers[1];
    EXPECT_EQ(top.type, EffectType::Matrix2D);
    EXPECT_EQ(top.name, "Top");
    EXPECT_EQ(top.blendMode, QPainter::CompositionMode_Plus);

    emit The<CTabStrip>().tabDropped(0, 1);
    EXPECT_EQ(Scene(scene).layers[0]->name, "Top");
    AnswerYes();
    Press("Remove");
    ASSERT_EQ(Scene(scene).layers.size(), 1u);
    Set(Slider("Intensity"), 20);
    // One Cancel takes back everything since the scene was opened: the added layer, the new order,
    // the removal and the intensity.
    Press("Cancel");
    EXPECT_EQ(Scene(scene).layers.front()->type, EffectType::Color);
    EXPECT_EQ(Scene(scene).intensity, 100);
}

TEST_F(Editors, ALayerWithoutANameOfItsOwnIsCalledAsItsEffect) {
    AddMatrix({12, 8}, 0);
    const int scene = AddScene("Scene", kRed);
    Edit(scene);
    Press("Cancel");
    QStringList names;
    // Shapes come twice with text in between. The third name must equal the first, which shows
    // that a name made from the effect is renewed with each replacement and doesn't count as the
    // user's own.
    for (const auto kind : {kShapes, kText, kShapes}) {
        ClickInGrid(kind);
        AnswerYes();
        Press("Ok");
        names << Scene(scene).layers[0]->name;
    }
    EXPECT_NE(names[0], names[1]);
    EXPECT_EQ(names[0], names[2]);
}

TEST_F(Editors, ReturnAndAnotherSceneKeepWhatWasDone) {
    AddMatrix({2, 2}, 0);
    const int first = AddScene("First", kRed), second = AddScene("Second", kRed);
    const auto sentBy = [this](int scene) {
        project.playback.PlayScene(scene);
        Tick();
        return Sent(0);
    };
    Edit(first);
    Press("Cancel");
    QTest::keyClicks(&SceneName(), " one");
    AnswerColor(Qt::cyan);
    Press("Color");
    ClickInGrid(kColor);
    Pick(kGreen);
    // The first scene's editor is still open with green picked. Opening another scene must keep
    // that, just as Return keeps the blue of the second one.
    Edit(second);
    ClickInGrid(kColor);
    Pick(kBlue);
    QTest::keyClick(&Dialog(), Qt::Key_Return);
    ASSERT_FALSE(IsOpen());
    EXPECT_EQ(Scene(first).name, "First one");
    EXPECT_EQ(Scene(first).look.color, QColor(Qt::cyan));
    EXPECT_EQ(sentBy(first), kGreen);
    EXPECT_EQ(sentBy(second), kBlue);
}

TEST_F(Editors, EscapeLeavesOnlyWhatIsShownAndLosesNothingUnasked) {
    AddMatrix({2, 2}, 0);
    const int scene = AddScene("Scene", kRed);
    const auto leave = [this](QMessageBox::StandardButton answer) {
        // The question is armed for one Escape only. The button must exist in the box that this
        // Escape brings up.
        Answer([answer](QDialog &box) { Click(*static_cast<QMessageBox &>(box).button(answer)); });
        QTest::keyClick(&Dialog(), Qt::Key_Escape);
    };
    const auto colorOfLayer = [&] {
        return static_cast<const CColorEffect &>(*Scene(scene).layers.front()).color.rgb() & 0xFFFFFF;
    };
    Edit(scene);
    Pick(kGreen);
    // No drops the green and shows the layers again. The layer is still red, so the next visit
    // starts from there.
    leave(QMessageBox::No);
    EXPECT_EQ(colorOfLayer(), kRed);
    ClickInGrid(kColor);
    Pick(kBlue);
    leave(QMessageBox::Yes);
    EXPECT_EQ(colorOfLayer(), kBlue);
    ASSERT_TRUE(IsOpen()) << "the layers show again";

    // Rejecting the question itself means neither yes nor no, and the dialog has to stay open.
    Answer([](QDialog &box) { box.reject(); });
    Dialog().close();
    ASSERT_TRUE(IsOpen());
    leave(QMessageBox::Yes);
    EXPECT_FALSE(IsOpen());
    EXPECT_EQ(colorOfLayer(), kBlue);

    Edit(scene);
    // No answer is armed here. The first Escape leaves the editor and the second the page of
    // layers; a question would stop the test in its event loop.
    QTest::keyClick(&Dialog(), Qt::Key_Escape);
    QTest::keyClick(&Dialog(), Qt::Key_Escape);
    EXPECT_FALSE(IsOpen()) << "nothing has changed, so nothing is asked";
}

TEST_F(Editors, ASaveTakesWhatTheEditorShowsAndCancelGoesBackToThat) {
    AddMatrix({2, 2}, 0);
    const int scene = AddScene("Scene", kRed);
    Edit(scene);
    Pick(kGreen);
    // Does what saving the project does to an open editor: the green shown is taken into the scene
    // and becomes the state that Cancel returns to. The blue and the "!" come later and are lost,
    // while red is no longer reachable.
    editing->KeepEdits();
    Pick(kBlue);
    Press("Ok");
    QTest::keyClicks(&SceneName(), "!");
    Press("Cancel");
    ASSERT_FALSE(IsOpen());
    EXPECT_EQ(Scene(scene).name, "Scene");
    project.playback.PlayScene(scene);
    Tick();
    EXPECT_EQ(Sent(0), kGreen);
}

TEST_F(Editors, ASaveLeavesTheEditorOfAnEffectAsItIs) {
    AddHeads();
    const int scene = EditNew(kStepsOrSpace);
    const auto saved = [&]() -> const CStepEffect & {
        return static_cast<const CStepEffect &>(*Scene(scene).layers.front());
    };
    Press("Add");
    Press("Add");
    editing->KeepEdits();
    EXPECT_EQ(saved().Steps().Count(), 2);
    // The table gets its keys as part of an active window, so the undo below waits for that.
    ASSERT_TRUE(QTest::qWaitForWindowActive(&Dialog(), kPatienceMs));
    // Two steps were added and saved. Undo takes back the second one, which works only if saving
    // left the editor and its history alone.
    QTest::keyClick(&The<CStepsTable>(), Qt::Key_Z, Qt::ControlModifier);
    EXPECT_EQ(Edited<CStepEffect>().Steps().Count(), 1) << "it can still be undone";

    // A movement that is being edited is in the file, and once only.
    Press("Pan / Tilt");
    // Row 0 is not enough to look at: the plain steps and the movement must together give the same
    // two rows after both saves. If a save inserted the movement anew each time, the second round
    // would find three.
    for (const int ms : {3000, 4000}) {
        The<CClockEdit>().SetMSecs(ms);
        editing->KeepEdits();
        ASSERT_EQ(saved().GetRowCount(), 2);
        EXPECT_EQ(saved().GetRowStep(1)->group->length, ms);
    }
    Press("Ok");
    EXPECT_EQ(Edited<CStepEffect>().GetRowCount(), 2);

    EditNew(kText);
    QLineEdit &words = Called<QLineEdit>(Dialog(), "words");
    words.setFocus();
    words.selectAll();
    // The focus is looked up again for the second part. If saving rebuilt the page, the focus or
    // the cursor would be lost and the text wouldn't read "Hello there".
    for (const char *typed : {"Hello", " there"}) {
        ASSERT_TRUE(QApplication::focusWidget());
        QTest::keyClicks(QApplication::focusWidget(), typed);
        editing->KeepEdits();
    }
    EXPECT_EQ(Edited<CTextEffect>().text, "Hello there");
}

TEST_F(Editors, WhoeverClosesTheProgramAndSavesIsDoneWithAWindowInTheEditorToo) {
    AddHeads();
    const int scene = EditNew(kStepsOrSpace);
    Press("Pan / Tilt");
    The<CClockEdit>().SetMSecs(3000);
    // One answer is armed for AskAll, so the scene and the movement being edited within it must be
    // settled by a single question.
    AnswerYes();
    EXPECT_TRUE(CWorkingCopy::AskAll());
    EXPECT_FALSE(CWorkingCopy::AnyChanged());
    const auto &saved = static_cast<const CStepEffect &>(*Scene(scene).layers.front());
    ASSERT_EQ(saved.GetRowCount(), 1);
    EXPECT_EQ(saved.GetRowStep(0)->group->length, 3000);
}

TEST_F(Editors, ALookAtAnotherKindOfEffectChangesNothingAndReplacingAsks) {
    AddMatrix({12, 8}, 0);
    const int scene = AddScene("Scene", kRed), other = AddScene("Other", kRed);
    Scene(scene).SetPreviewFromFirstLayer();
    const EffectIcon icon = Scene(scene).preview;
    const QString before = Saved(*Scene(scene).layers.front());
    const auto look = [&](Kind kind) {
        Edit(scene);
        Press("Cancel");
        ClickInGrid(kind);
    };
    const auto answer = [](QMessageBox::StandardButton button) {
        Answer([button](QDialog &box) { Click(*static_cast<QMessageBox &>(box).button(button)); });
    };
    // Three ways to leave without pressing Ok. replacing below takes them by index and adds the
    // two Ok buttons, so their order matters only there.
    const std::function<void()> waysOut[] = {[&] { editing->KeepEdits(); }, [&] { Edit(other); },
                                             [&] { QTest::keyClick(&Dialog(), Qt::Key_Return); }};
    for (const auto &leave : waysOut) {
        for (const Kind kind : {kVideo, kShapes}) {
            look(kind);
            // No answer is armed: another kind that was merely looked at is no change, so no way
            // out may ask or touch the layer.
            leave();
            EXPECT_EQ(Saved(*Scene(scene).layers.front()), before);
            // KeepEdits leaves the dialog open and Edit(other) opens one for the other scene; only
            // Return has closed it.
            if (IsOpen()) {
                Dialog().reject();
            }
        }
    }

    look(kVideo);
    // A video without a file can't be accepted. Ok brings a message, and after it the video editor
    // is still there.
    answer(QMessageBox::Ok);
    Press("Ok");
    EXPECT_EQ(Edited().type, EffectType::Video) << "it has no file yet";
    Press("Cancel");
    ClickInGrid(kShapes);
    // Moving a slider turns the look into an edit, so from here on each way out would replace the
    // red layer and has to ask first.
    Set(Slider("Size"), 3);
    const QString drawn = Saved(Edited());
    const std::function<void()> replacing[] = {waysOut[0], waysOut[1], waysOut[2], [&] { Press("Ok"); },
                                               [&] { Press("Ok + Close"); }};
    for (const auto &replace : replacing) {
        answer(QMessageBox::No);
        replace();
        ASSERT_TRUE(IsOpen());
        EXPECT_EQ(Saved(Edited()), drawn);
        EXPECT_EQ(Saved(*Scene(scene).layers.front()), before);
    }
    // This time the replacement is confirmed, and the scene's preview picture must follow the new
    // layer.
    answer(QMessageBox::Yes);
    Edit(other);
    EXPECT_EQ(Scene(scene).layers.front()->type, EffectType::Matrix2D);
    EXPECT_NE(std::tie(Scene(scene).preview.sheet, Scene(scene).preview.number), std::tie(icon.sheet, icon.number));
}

TEST_F(Editors, ASceneThatPlaysGoesOnAsItWasEdited) {
    AddMatrix({2, 2}, 0);
    const int scene = AddScene("Scene", kRed);
    project.playback.PlayScene(scene);
    // The cancelled round comes first, because the kept one leaves the scene green and red could
    // no longer be seen.
    for (const bool keep : {false, true}) {
        Edit(scene);
        Pick(kGreen);
        Press("Ok");
        Press(keep ? "Ok" : "Cancel");
        Tick();
        EXPECT_EQ(Sent(0), keep ? kGreen : kRed);
    }
    EXPECT_EQ(Playing(), "Scene");
}

TEST_F(Editors, BeatsMoveWhatTheSceneShows) {
    constexpr int kLamp = 100;
    AddMatrix({2, 2}, 0);
    auto steps = std::make_unique<CStepEffect>();
    steps->beatMode = BeatMode::Beat;
    for (const QRgb color : {kRed, kBlue}) {
        // New steps go behind the last row; for the empty effect that row is 0 - 1 = -1. Only the
        // new row is then selected, so painting leaves the earlier step alone.
        steps->NewStep(steps->GetRowCount() - 1, nullptr);
        steps->ClearSelection();
        steps->SelectRow(steps->GetRowCount() - 1);
        steps->PaintSelectedSteps({0, 0, 2, 2}, QColor(color), {}, {2, 2});
        // The lamp is a channel away from the pixels, with 50 in the red step and 200 in the blue
        // one. It shows that static levels change together with the picture.
        steps->GetRowStep(steps->GetRowCount() - 1)->SetLevel(0, kLamp, color == kRed ? 50 : 200);
    }
    const int scene = AddScene("Scene", kRed);
    Scene(scene).layers.front() = std::move(steps);
    Edit(scene);
    Tick();
    EXPECT_EQ(Level(kLamp), 50);
    editing->OnNewBeat();
    Tick();
    EXPECT_EQ(Level(kLamp), 50) << "the step that is edited stays lit";
    // Without the step editor the scene itself plays. It begins with the red step, and the next
    // beat moves it to the blue one.
    Press("Cancel");
    Tick();
    EXPECT_EQ(Shown(0, 0), kRed);
    editing->OnNewBeat();
    Tick();
    EXPECT_EQ(Shown(0, 0), kBlue);
    EXPECT_EQ(Level(kLamp), 200);
}

TEST_F(Editors, WhatWillWaitForBeatsMovesInItsEditor) {
    for (const Kind kind : {kShapes, kGif}) {
        EditNew(kind);
        if (kind == kGif) {
            AnswerFile(MakeMedia("moving.gif", {"-f", "lavfi", "-i", "testsrc=s=12x8:d=3:r=5"}));
            OpenTab(Dialog(), "...");
            Press("Open");
        }
        Press("BPM");
        // The test sends no beat at all, yet the picture has to move in the editor, which must
        // therefore keep its own time.
        EXPECT_TRUE(Edited().IsBeatDriven());
        QSet<QByteArray> pictures;
        EXPECT_TRUE(TickUntil([&] {
            const QImage &shown = project.frames.frameImages[0];
            // QByteArray copies the bytes, so a picture stays in the set after the frame is
            // overwritten. More than five different ones prove a movement and not just a first
            // change.
            pictures.insert({reinterpret_cast<const char *>(shown.constBits()), int(shown.sizeInBytes())});
            return pictures.size() > 5;
        })) << kind;
        Press("Cancel");
        Press("Cancel");
    }
}

TEST_F(Editors, AnEffectFillsAMatrixThatIsMovedMeanwhile) {
    AddMatrix({4, 3}, 0);
    // Starts in the next universe, so the two matrices share no channels.
    AddMatrix({4, 3}, kUniverseChannels);
    EditNew(kColor);
    Pick(kGreen);
    for (int move = 0; move < 3; ++move) {
        // Each move lifts the second matrix by two rows, six in all, which changes the area that
        // the effect has to cover. The bottom right pixel of both matrices must still be lit.
        project.Layout().matrices.At(1)->viewOffsetY -= 2 * project.Layout().cells.Pitch().y();
        FollowMatrices();
        Tick();
        EXPECT_NE(Shown(3, 2, 0), 0u);
        EXPECT_NE(Shown(3, 2, 1), 0u);
    }
}

TEST_F(Editors, TheLastButtonOpensTheEditorOfTheLayersOwnKind) {
    AddVolume({3, 3}, 4);
    const int scene = AddScene("Scene", kRed);
    for (const EffectType type : {EffectType::Steps, EffectType::Broadcast, EffectType::Matrix3D, EffectType::Text}) {
        Scene(scene).layers.front() = MakeEffect(type);
        Edit(scene);
        Press("Cancel");
        ClickInGrid(kStepsOrSpace);
        // Steps, Broadcast and Matrix3D each get their own kind back. A text layer has a button of
        // its own, so for it the last button offers the 3D matrix, as this layout is a volume.
        EXPECT_EQ(Edited().type, type == EffectType::Text ? EffectType::Matrix3D : type);
        Dialog().close();
    }
}

TEST_F(Editors, WhatACancelledEditHasTriedOutStaysInNoOtherWindow) {
    AddMatrix({2, 2}, 0);
    const int scene = AddScene("Scene", kRed);
    struct CTimeLine : CMapperWindow {
        explicit CTimeLine(const CMatrixScene &scene) : scene(scene) {}
        void ProjectEdited() override {
            shown = static_cast<const CColorEffect &>(*scene.layers.front()).color.rgb() & 0xFFFFFF;
        }
        // A reference, so Cancel must restore this same scene object and not put a new one
        // elsewhere.
        const CMatrixScene &scene;
        QRgb shown = 0;
    } timeLine(Scene(scene));
    mainWindow.Windows().Add(timeLine);
    Edit(scene);
    Pick(kGreen);
    Press("Ok");
    // The test reports the edit here itself. After Cancel it doesn't, so the red below proves that
    // the program told its windows.
    timeLine.ProjectEdited();
    EXPECT_EQ(timeLine.shown, kGreen);
    Press("Cancel");
    EXPECT_EQ(timeLine.shown, kRed);
    // The window is local to this test and has to leave the list before it is destroyed.
    mainWindow.Windows().Remove(timeLine);
}

TEST_F(Editors, StaticLevelsGoOutWhileTheyAreEditedAndNotAfterwards) {
    struct : CMapperWindow {
        void HighlightMatrix(int index) override { shown << index; }
        QVector<int> shown;
    } view;
    mainWindow.Windows().Add(view);
    // The plain matrix comes first and gets index 0, the heads index 1. That is why opening the
    // levels highlights 1 and leaving them sends -1, once for each of the two rounds.
    AddMatrix({2, 2}, 100);
    AddHeads();
    const int scene = AddScene("Scene", kRed);
    Edit(scene);
    Press("Cancel");
    EXPECT_EQ(Level(kDimmer), 255);
    for (const bool keep : {false, true}) {
        Press("DMX Levels");
        Set(Slider("Shutter"), 77);
        Tick();
        // The slider works on all heads, so it is checked on the last one, channel 3 * 7 + 6 = 27.
        EXPECT_EQ(Level(3 * kHeadChannels + kShutter), 77);
        CheckFit("levels");
        Press("Matrix");
        Press(keep ? "Ok" : "Cancel");
        // Cancel must put the shutter back to 0. This round comes first, since the other leaves 77
        // in the scene.
        EXPECT_EQ(Level(kShutter), keep ? 77 : 0);
    }
    EXPECT_EQ(view.shown, (QVector<int>{1, -1, 1, -1}));
    Press("Ok");
    Tick();
    EXPECT_TRUE(IsDark());
    project.playback.PlayScene(scene);
    Tick();
    EXPECT_EQ(Level(kShutter), 77);
    mainWindow.Windows().Remove(view);
}

TEST_F(Editors, GradientPegsTimesAndLoop) {
    EditNew(kColor);
    const auto &gradient = Edited<CGradientEffect>();
    const auto type = [this](int ms) { emit The<CDurationEdit>().timeChanged(ms); };
    type(0);
    // A length of zero isn't allowed; 40 ms is the shortest.
    EXPECT_EQ(gradient.length, 40);
    type(4000);
    Click(Visible<QAbstractButton>(Dialog(), [](auto &button) { return button.toolTip().startsWith("Add\n"); }));
    Pick(kGreen);
    // With a peg selected the time means its place: 1000 of 4000 ms is 0.25. The 4000 that follows
    // would be 1, where the last peg lies, so it is refused and peg and time stay as they were.
    type(1000);
    type(4000);
    ASSERT_EQ(gradient.pegs.size(), 3u);
    EXPECT_EQ(gradient.pegs[1].position, 0.25);
    EXPECT_EQ(The<CDurationEdit>().GetTime(), 1000);
    Press("Space");
    Press("Loops");
    Press("Fade");
    ClickInGrid(0, "types");
    Tick();
    EXPECT_EQ(Shown(8, 0), kGreen) << "it stands, and holds its colour from the middle on";
    EXPECT_EQ(gradient.pegs[2].color, QColor(Qt::black));
    ClickInGrid(2, "shapes");
    constexpr int kDownRight = 6;
    Click(The<CDirectionPad>(), The<CDirectionPad>().ZoneOf(kDownRight).center());
    EXPECT_EQ(gradient.shape, GradientShape::Conical);
    EXPECT_EQ(gradient.direction, GradientDirection::DownRight);
    // The first press takes the added peg away without a question. The second finds only the two
    // ends, asks, and leaves a fresh pair whose last peg is white instead of black.
    Press("Remove");
    AnswerYes();
    Press("Remove");
    ASSERT_EQ(gradient.pegs.size(), 2u);
    EXPECT_EQ(gradient.pegs[1].color, QColor(Qt::white));
}

TEST_F(Editors, FlatPatternsKeepTheirControlsInStep) {
    AddMatrix({40, 8}, 0);
    EditNew(kShapes);
    const auto &flat = Edited<C2DMatrixEffect>();
    const auto choose = [this](FlatPattern pattern) { ClickInGrid(int(pattern)), Tick(); };
    // The first entry names the pair type and the others are converted to it. Each pattern must
    // offer its own number of colours.
    for (const auto &[pattern, colors] : {std::pair(FlatPattern::Fountain, 2),
                                          {FlatPattern::Circles, 2},
                                          {FlatPattern::Ellipse, 3},
                                          {FlatPattern::Checkerboard, 4}}) {
        choose(pattern);
        EXPECT_EQ(The<CColorChooser>().NbColors(), colors);
    }
    Press("Dynamic");
    EXPECT_FALSE(flat.pattern.fade);
    choose(FlatPattern::Wave);
    Set(Slider("Size"), 20);
    Set(Slider("Fade"), 8);
    // The fade can't be wider than half the pattern: with the size lowered from 20 to 6 the 8
    // shrinks to 3.
    Set(Slider("Size"), 6);
    EXPECT_EQ(flat.pattern.fadeSize, 3);
    ClickArrow(Direction::Up);
    EXPECT_TRUE(flat.vertical && flat.pattern.sens);
    choose(FlatPattern::Circles);
    // Circles has no arrow at the lower edge of the pad. The direction set by Up before must
    // survive a click there.
    Click(The<CDirectionPad>(), PlaceIn(The<CDirectionPad>(), 0.5, 0.9));
    EXPECT_TRUE(flat.pattern.sens) << "there is no arrow";
    Click(The<CColorChooser>(), PlaceIn(The<CColorChooser>(), 0.97, 0.5));  // the plus behind the colours
    Pick(kGreen);
    Press("BPM");
    EXPECT_EQ(flat.pattern.colorCount, 5);
    EXPECT_EQ(flat.pattern.colors[0], QColor(kGreen));
    Press("Cancel");
    ClickInGrid(kShapes);
    EXPECT_TRUE(Edited().IsBeatDriven()) << "a new one goes on from the last";
    EXPECT_EQ(The<CColorChooser>().NbColors(), 5);
}

TEST_F(Editors, SpatialPatternsShowFacesWhereTheyTravel) {
    AddVolume({3, 3}, 5);
    EditNew(kStepsOrSpace);
    const auto &space = Edited<C3DMatrixEffect>();
    // The volume is 3 by 3 with 5 stages; the size goes up to the longest side, so a pattern can
    // fill the depth as well.
    EXPECT_EQ(Slider("Size").Slider().Maximum(), 5);
    ClickInGrid(int(SpacePattern::Headlight));
    CheckFit("faces");
    ClickInGrid(int(SpaceDirection::Up), "faces");
    EXPECT_EQ(space.direction, SpaceDirection::Up);
    EXPECT_TRUE(space.pattern.sens);
    Set(Slider("Size"), 5);
    // The headlight travels between the stages, so at some time the last stage, 4, must differ
    // from stage 0.
    EXPECT_TRUE(TickUntil([this] { return Shown(1, 1, 4) != Shown(1, 1, 0); }));
    ClickInGrid(int(SpacePattern::Circles), "patterns");
    ClickArrow(Direction::Right);
    EXPECT_EQ(space.direction, SpaceDirection::ToLastStage);
    EXPECT_FALSE(space.pattern.sens);
}

TEST_F(Editors, TextStyleAndDirection) {
    EditNew(kText);
    const auto &text = Edited<CTextEffect>();
    Press("Bold");
    Press("Italic");
    The<QSpinBox>().setValue(5);
    QFontComboBox &families = The<QFontComboBox>();
    // The next family in the list, going back to the first after the last one. This way the choice
    // differs from the current one wherever the list has at least two.
    families.setCurrentIndex((families.currentIndex() + 1) % families.count());
    EXPECT_EQ(text.font, QFont(families.currentFont().family(), 5, QFont::Bold, true));
    // The slider gives only the amount, and the sign comes from the mode: 1 is kept as -1 for Left
    // and 3 as -3 for Still, but 2 as 2 for Up. A second click on Up stops the movement.
    for (const auto &[arrow, mode, offset] : {std::tuple(Direction::Left, TextMode::Left, -1),
                                              {Direction::Up, TextMode::Up, 2},
                                              {Direction::Up, TextMode::Still, -3}}) {
        ClickArrow(arrow);
        Set(Slider("Offset"), std::abs(offset));
        EXPECT_EQ(text.mode, mode);
        EXPECT_EQ(text.offset, offset);
    }
}

TEST_F(Editors, APictureAndAPartOfIt) {
    EditNew(kPicture);
    AnswerFile(WritePicture());
    Press("Open");
    EXPECT_TRUE(TickUntil([this] { return Shown(0, 0) == kRed && Shown(11, 0) == kBlue; }));
    Press("Select");
    CSelectAreaCtrl &viewer = The<CSelectAreaCtrl>();
    // Marks 100 by 100 pixels near the right edge, within the blue half. The part is stretched
    // over the matrix, so even its first pixel turns blue; pressing Select again brings the whole
    // picture back.
    Drag(&viewer, {viewer.width() - 150, 200}, {viewer.width() - 50, 300});
    EXPECT_TRUE(TickUntil([this] { return Shown(0, 0) == kBlue; }));
    CheckFit("picture");
    Press("Select");
    EXPECT_TRUE(TickUntil([this] { return Shown(0, 0) == kRed; }));
}

TEST_F(Editors, ACorrectedPictureIsReadWhenItIsChosenAgainThoughTheOldOnePlays) {
    const QString file = WritePicture();
    const auto open = [&] {
        AnswerFile(file);
        Press("Open");
    };
    const int scene = EditNew(kPicture);
    open();
    ASSERT_TRUE(TickUntil([this] { return Shown(0, 0) == kRed; }));
    Press("Ok + Close");
    project.playback.PlayScene(scene);
    ASSERT_TRUE(TickUntil([this] { return Shown(0, 0) == kRed; }));

    QImage corrected(40, 20, QImage::Format_RGB32);
    corrected.fill(QColor(kGreen));
    // Written to the same path while the scene plays the old picture. Choosing the file again must
    // read it anew, not reuse what is loaded for the show.
    ASSERT_TRUE(corrected.save(file));
    Edit(scene);
    open();
    EXPECT_TRUE(TickUntil([this] { return Shown(0, 0) == kGreen; }));
    Press("Ok + Close");
    Tick(200);
    EXPECT_EQ(Shown(0, 0), kGreen);
}

TEST_F(Editors, AnAnimationFromTheLibraryOrFromAnywhere) {
    const QString red = MakeMedia("red.gif", {"-f", "lavfi", "-i", "color=red:s=16x16:d=0.2"});
    // The folder is filled before the editor opens, because the editor has a tab for it, named
    // "Other".
    QDir().mkpath("System/Tavron/Anim/Other");
    QFile::copy(red, "System/Tavron/Anim/Other/a.gif");
    const int scene = EditNew(kGif);
    OpenTab(Dialog(), "...");
    AnswerFile(red);
    Press("Open");
    EXPECT_TRUE(TickUntil([this] { return qRed(Shown(0, 0)) > 200; }));
    // Done twice, as going back to "..." must bring the own file back after one from the library
    // was chosen. Choosing a thumbnail sets the speed from 90 to 50.
    for (int time = 0; time < 2; ++time) {
        OpenTab(Dialog(), "...");
        EXPECT_EQ(Edited<CGifEffect>().file, red);
        Set(Slider("Speed"), 90);
        OpenTab(Dialog(), "Other");
        Click(The<CFileThumb>());
        EXPECT_EQ(Edited<CGifEffect>().speed, 50);
        EXPECT_TRUE(Edited<CGifEffect>().file.endsWith("a.gif"));
    }
    // A double click chooses and confirms at once: the dialog closes and the layer is named after
    // the file.
    QTest::mouseDClick(&The<CFileThumb>(), Qt::LeftButton);
    EXPECT_FALSE(IsOpen());
    EXPECT_EQ(Scene(scene).layers.front()->name, "a.gif");
}

TEST_F(Editors, AVideoShorterThanASecondKeepsItsLengthAndItsMarks) {
    const QString file = MakeMedia("short.avi", Greys(0.8));
    const int scene = EditNew(kVideo);
    AnswerFile(file);
    Press("Open");
    Press("Ok");  // before it has a picture
    // The length of 0.8 s must be known as 800 ms even though Ok came before a picture was read.
    // Counting in whole seconds would lose it.
    EXPECT_EQ(static_cast<CVideoEffect &>(*Scene(scene).layers.front()).stop, 800);

    ClickInGrid(kVideo);
    CVideoSlider &slider = The<CVideoSlider>();
    ASSERT_TRUE(TickUntil([&] { return slider.isEnabled(); }));
    // The start mark is dragged from the left end to the middle, which is about 400 of 800 ms; the
    // tolerance allows for the margins of the slider.
    Drag(&slider, {24, slider.height() - 10}, {slider.width() / 2, slider.height() - 10});
    EXPECT_NEAR(Edited<CVideoEffect>().start, 400, 5);
    emit The<CDurationEdit>().timeChanged(600);
    EXPECT_EQ(Edited<CVideoEffect>().start, 600);
    EXPECT_TRUE(TickUntil([this] { return FrameShown(qRed(Shown(0, 0))) >= 15; }));
    // A quarter of the width is about 200 ms, before the start mark at 600. While held, the video
    // shows that place; once released, it must return to the marked part.
    const QPoint nearStart(slider.width() / 4, 45);
    QTest::mousePress(&slider, Qt::LeftButton, {}, nearStart);
    Tick(200);
    EXPECT_LT(slider.Value(), 300) << "while it is held";
    QTest::mouseRelease(&slider, Qt::LeftButton, {}, nearStart);
    EXPECT_TRUE(TickUntil([&] { return slider.Value() >= 600; }));
    Press("Select");
    EXPECT_TRUE(Edited<CVideoEffect>().part.IsValid());
    CheckFit("video");
}

TEST_F(Editors, TheLightStaysWhileAFileIsReadForTheEditorOrForTheShow) {
    const auto makeFile = [](Kind kind, const QString &color) {
        // The large frames make reading take a while, which is when the light could fail. A
        // picture is a video of 0.04 s, one frame at 25 a second.
        return MakeMedia(
            color + (kind == kVideo ? ".avi" : ".png"),
            {"-f", "lavfi", "-i", "color=" + color + ":s=1920x1080:r=25", "-t", kind == kVideo ? "2" : "0.04"});
    };
    // Compressed colours are not exact, so a clear lead of one channel is enough.
    const auto isRed = [this] { return qRed(Shown(0, 0)) > 200 && qBlue(Shown(0, 0)) < 50; };
    const auto isBlue = [this] { return qBlue(Shown(0, 0)) > 200 && qRed(Shown(0, 0)) < 50; };
    const auto expectOnly = [this](const auto &isLight, const char *after) {
        QStringList others;
        // Waits in real time too, twelve times 25 ms, because the files are read meanwhile. The
        // wrong colours are collected so that a failure names them.
        for (int tick = 0; tick < 12; ++tick) {
            Tick();
            if (!isLight()) {
                others << QColor(Shown(0, 0)).name();
            }
            QTest::qWait(25);
        }
        EXPECT_EQ(others.join(' '), "") << after;
    };
    for (const Kind kind : {kVideo, kPicture}) {
        project.playback.Clear();
        const int scene = EditNew(kind);
        AnswerFile(makeFile(kind, "red"));
        Press("Open");
        ASSERT_TRUE(TickUntil(isRed));
        Press("Ok + Close");
        project.playback.PlayScene(scene);
        ASSERT_TRUE(TickUntil(isRed));

        for (const char *leave : {"Ok", "Cancel"}) {
            // Called directly instead of through Edit, so that the ticks also fall in the time in
            // which the dialog opens. Both presses leave one page each, and in the last round
            // there may be nothing left to leave.
            dock->Panel().editScene(scene);
            for (const char *after : {"opening", "its page", "the editor"}) {
                expectOnly(isRed, after);
                if (IsOpen()) {
                    Press(leave);
                }
            }
        }
        dock->Panel().editScene(scene);
        AnswerFile(makeFile(kind, "blue"));
        Press("Open");
        ASSERT_TRUE(TickUntil(isBlue));
        Press("Ok + Close");
        expectOnly(isBlue, "another file");
    }
}

TEST_F(Editors, ShadersByPageAndThoseThatHear) {
    EditNew(kGraphics);
    const auto &shader = Edited<CShaderEffect>();
    EXPECT_EQ(The<QTabWidget>().currentIndex(), 1);
    OpenTab(Dialog(), "B and W");
    Press("Next");
    ClickInGrid(3);
    // Next leads from page 0 to page 1, and the fourth button there is shader 3 of that page.
    EXPECT_EQ(shader.shaderNumber, ShaderCategories()[0].pages[1].shaders[3]);
    EXPECT_TRUE(TickUntil([this] { return !IsDark(); }));

    // With the box ticked the grid offers the shaders that react to sound. It is cleared again
    // below, before one that uses a colour is looked for.
    The<QCheckBox>().click();
    ASSERT_GT(The<OLButtonsWnd>().Count(), 0);
    ClickInGrid(0);
    Click(Called<QPushButton>(Dialog(), "sound"));
    EXPECT_TRUE(shader.IsSoundShader() && shader.UsesSound());

    The<QCheckBox>().click();
    // Clicks at least the first button, even if the current shader uses the colour already, and
    // goes on until the chosen one does. The page must contain such a shader, or the numbers run
    // past its buttons.
    for (int button = 0; !GetShaderTraits(shader.shaderNumber).usesColor1 || button == 0; ++button) {
        ClickInGrid(button);
    }
    AnswerColor(kGreen);
    Click(The<CColorChooser>(), The<CColorChooser>().CellRect(0).center());
    EXPECT_EQ(shader.color1, QColor(kGreen));
    EXPECT_FALSE(shader.UsesSound());
}

TEST_F(Editors, ParticlesFollowTheMouseAndTheirType) {
    EditNew(kParticles);
    const auto &particles = Edited<CParticlesEffect>();
    CEffectView &view = The<CEffectView>();
    Drag(&view, {150, 150}, {299, 150});
    EXPECT_NEAR(particles.emitter.x(), 30, 1);
    QTest::mousePress(&view, Qt::RightButton, {}, {100, 100});
    // QTest::mouseMove takes no button, so the event is built by hand to say that the right one is
    // held.
    QMouseEvent move(QEvent::MouseMove, QPoint(100, 125), Qt::NoButton, Qt::RightButton, {});
    QApplication::sendEvent(&view, &move);
    QTest::mouseRelease(&view, Qt::RightButton);
    EXPECT_FLOAT_EQ(particles.zoom, 32.5f);
    // A turn of 12000 is a hundred notches of 120, far more than needed, so the zoom ends at its
    // limit of 10.
    QWheelEvent wheel({}, {}, {}, {0, 12000}, {}, {}, Qt::NoScrollPhase, false);
    QApplication::sendEvent(&view, &wheel);
    EXPECT_EQ(particles.zoom, 10);
    Click(Visible<CFileThumb>(Dialog(), [](auto &thumb) { return thumb.File().endsWith("/P10.png"); }));
    EXPECT_TRUE(particles.spriteFile.endsWith("/P10.png"));
    Pick(kBlue);
    EXPECT_EQ(particles.colors[0], QColor(kBlue));

    OpenTab(Dialog(), "Parameters");
    ::Choose(The<QComboBox>(), "Spiral");
    // The controls must keep their values through a change of theme. Choosing the type has also
    // put the emitter, which was dragged to about 30, back to the origin.
    emit Theme().changed();
    EXPECT_EQ(Slider("Speed", 1).Value(), 50);
    EXPECT_EQ(particles.emitter, QVector3D());
    Set(Slider("Opening"), 30);
    EXPECT_EQ(particles.opening, 30);
    CheckFit("parameters");
}

TEST_F(Editors, KeyFramesAreEditedInTheirTable) {
    EditNew(kObjects);
    const auto &objects = Edited<C3DObjectEffect>();
    const std::vector<Transformation> &frames = objects.sequence.transformations;
    CKeyFrameTable &table = The<CKeyFrameTable>();
    const auto open = [&](int row, int column) {
        // Cells are found and clicked in the coordinates of the viewport, not of the table, whose
        // headers lie outside it.
        const QPoint cell = table.visualRect(table.model()->index(row, column)).center();
        Click(*table.viewport(), cell);
        QTest::mouseDClick(table.viewport(), Qt::LeftButton, {}, cell);
    };
    ::Choose(The<QComboBox>(), "#2");
    Press("Pause");
    open(0, CKeyFrameTable::kPosition);
    QSpinBox &x = *The<CSpinBoxVectorEdit>().findChild<QSpinBox *>();
    x.stepUp();
    // Return must end the edit of the cell only. If the dialog heard it too, it would close, which
    // the next check rules out.
    QTest::keyClick(&x, Qt::Key_Return);
    ASSERT_TRUE(IsOpen());
    Tick(200);
    // One step up moves x from -10 to -9 and leaves the other two alone.
    EXPECT_EQ(objects.sequence.Pose().position, QVector3D(-9, -10, 0));
    AnswerColor(kGreen);
    open(0, CKeyFrameTable::kColor);
    EXPECT_EQ(objects.sequence.Pose().color, QColor(kGreen));
    open(1, CKeyFrameTable::kDuration);
    The<CClockEdit>().SetMSecs(5000);
    QTest::keyClick(The<CClockEdit>().findChild<QSpinBox *>(), Qt::Key_Return);
    EXPECT_EQ(frames[1].duration, 5000);
    CheckFit("frames");
    The<QCheckBox>().click();
    EXPECT_EQ(frames[0].duration, 0);

    // The new frame goes behind the selected one and copies it, hence the green in row 1.
    table.selectRow(0);
    Press("Add");
    EXPECT_EQ(frames[1].color, QColor(kGreen));
    for (int i = 0; i < 3; ++i) {
        table.selectRow(0);
        Press("Remove");
    }
    EXPECT_EQ(frames.size(), 1u);
    Press("Pyramid");
    EXPECT_EQ(objects.objectKind, ObjectKind::Pyramid);
}

TEST_F(Editors, StepsArePaintedTimedCutAndPlayed) {
    AddHeads();
    CMatrixSelection &lastTwo = AddSelection({QRect(2, 0, 2, 1)});
    const int scene = EditNew(kStepsOrSpace);
    const auto &steps = Edited<CStepEffect>().Steps();
    Press("Add");
    Pick(kRed);
    // The second step begins as a copy of the first, so it is red everywhere until the last two
    // heads turn blue. The shutter is set on these two in this step only.
    Press("Add");
    Choose(lastTwo);
    dock->RefreshScenes();
    Pick(kBlue);
    Press("Channels");
    Set(Slider("Shutter"), 200);
    const int lastShutter = 3 * kHeadChannels + kShutter;
    for (const int row : {0, 1}) {
        ClickStep(row);
        Tick();
        EXPECT_EQ(Shown(0, 0), kRed);
        EXPECT_EQ(Shown(3, 0), row == 0 ? kRed : kBlue);
        EXPECT_EQ(Level(kShutter), 0);
        // Channel 27 is 0 in step 0 and 200 in step 1. The slider must follow the chosen row, too.
        EXPECT_EQ(Level(lastShutter), row * 200);
        EXPECT_EQ(Slider("Shutter").Value(), row * 200);
    }

    // Row 1 was clicked last, so Shift extends the selection to both rows and the hold time
    // applies to both. A hold of 0 still takes 40 ms, thus the cycle of two lasts 80.
    ClickStep(0, Qt::ShiftModifier);
    Answer([](QDialog &dialog) {
        Beside<CClockEdit>(dialog, "Hold time").SetMSecs(0);
        dialog.accept();
    });
    Press("Time");
    EXPECT_EQ(Edited<CStepEffect>().CycleDuration(), 80);
    Press("Cut");
    EXPECT_EQ(steps.Count(), 0);
    Press("Paste");
    ASSERT_EQ(steps.Count(), 2);
    ASSERT_TRUE(QTest::qWaitForWindowActive(&Dialog(), kPatienceMs));
    Press("Color");
    for (const int row : {0, 1}) {
        ClickStep(row, row ? Qt::ShiftModifier : Qt::NoModifier);
    }
    Choose(project.choices.WholeSelection());
    const auto first = [&steps](int step) { return steps.At(step)->image.pixelColor(0, 0); };
    for (const QRgb color : {kGreen, kBlue}) {
        Click(The<CColorPicker>(), {1, 1});  // where nothing is: the hand comes down once for each colour
        Pick(color);
    }
    // Two picks make two entries in the history. From blue, undo gives green and then red, redo
    // gives green, and another undo red; both selected steps must change together.
    for (const auto &[key, color] :
         {std::pair(Qt::Key_Z, kGreen), {Qt::Key_Z, kRed}, {Qt::Key_Y, kGreen}, {Qt::Key_Z, kRed}}) {
        QTest::keyClick(&The<CStepsTable>(), key, Qt::ControlModifier);
        EXPECT_EQ(first(0), QColor(color));
        EXPECT_EQ(first(1), QColor(color));
    }
    Choose(lastTwo);
    CStepsTable &table = The<CStepsTable>();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&Dialog(), kPatienceMs));
    // Both rounds cut the two steps, so none is left. The first brings them back by pasting, the
    // second by undoing the cut.
    for (const auto bringBack : {Qt::Key_V, Qt::Key_Z}) {
        ClickStep(0);
        ClickStep(1, Qt::ShiftModifier);
        for (const auto &[key, left] : {std::pair(Qt::Key_X, 0), {bringBack, 2}}) {
            QTest::keyClick(&table, key, Qt::ControlModifier);
            ASSERT_EQ(steps.Count(), left);
        }
    }
    QTest::mouseDClick(&table, Qt::LeftButton, {}, table.CellRect(1, CStepsTable::kHold).center());
    The<CClockEdit>().SetMSecs(2000);
    CheckFit("steps");
    Press("Play");
    // The first step is over after 40 ms and the second holds for 2000, so after 500 ms the last
    // head is blue.
    Tick(500);
    EXPECT_EQ(steps.At(1)->wait, 2000);
    EXPECT_EQ(Shown(3, 0), kBlue);
    Press("Ok + Close");

    project.playback.PlayScene(scene);
    // In the played scene 25 ms still lie within the first step, and 125 ms are in the second. The
    // pixel is read at channel 3 * 7 + 3 = 24.
    Tick();
    EXPECT_EQ(Sent(3 * kHeadChannels + kPixel), kRed);
    Tick(100);
    EXPECT_EQ(Sent(3 * kHeadChannels + kPixel), kBlue);
    EXPECT_EQ(Level(lastShutter), 200);
}

TEST_F(Editors, CurvesAndMovementsBecomeGroupsThatAreEditedInPlace) {
    AddHeads();
    EditNew(kStepsOrSpace);
    const auto &effect = Edited<CStepEffect>();
    const auto switchShutter = [this] {
        TickOf(Dialog(), "Shutter").click();
        QApplication::processEvents();
    };
    Press("Add");
    Press("Curve");
    switchShutter();
    Set(Slider("Phasing"), 25);
    Set(Slider("Lag"), 30);
    ClickInGrid(int(CurveShape::Triangle));
    // Ten samples in 500 ms are 50 ms each. The level tried here must be the one in the finished
    // step.
    Tick(500);  // ten samples
    const int tried = Level(kHeadChannels + kShutter);
    CheckFit("curve");
    switchShutter();
    EXPECT_EQ(Level(kHeadChannels + kShutter), 0);
    switchShutter();
    Press("Ok");
    quint8 made = 0;
    // One plain step comes first, so sample 10 of the curve lies at 1 + 10 = 11.
    ASSERT_TRUE(effect.Steps().At(1 + 10)->GetLevel(0, kHeadChannels + kShutter, made));
    EXPECT_EQ(made, tried);

    Press("Pan / Tilt");
    Answer([](QDialog &dialog) { Click(Button(dialog, "3")); });
    Press("Circle");
    Set(Slider("Steps"), 3);
    Set(Slider("Pan"), 10);
    Press("Switch direction");
    Press("Play");
    Tick();
    EXPECT_NEAR(Level(kPan), 10, 2);
    Press("Select starting point");
    Click(The<CPanTiltGrid>(), {128, 256 - 213});
    Press("Ok");
    // The plain step, the movement and the curve make one row each, however many steps a group
    // holds. The movement went in before the curve, as row 1.
    ASSERT_EQ(effect.GetRowCount(), 3);
    const auto &movement = static_cast<const CPanTiltEffect &>(*effect.GetRowStep(1)->group);
    EXPECT_EQ(movement.shape.path.size(), 12);
    EXPECT_EQ(movement.start, 3);
    EXPECT_TRUE(movement.backwards);
    CheckFit("groups");

    ClickStep(1);
    Pick(kRed);
    // A click with Ctrl also takes the row out of the selection.
    for (const bool keep : {false, true}) {
        ClickStep(1);
        // Opens the curve, which is cancelled, and so the same selection then serves for the
        // movement in row 1. Changing one group must leave the other and the red picked above as
        // they are; 10000 ms is the length that the movement had.
        ClickStep(2, Qt::ControlModifier);
        Press("Cancel");
        ClickStep(1, Qt::ControlModifier);
        The<CClockEdit>().SetMSecs(4000);
        CheckFit("movement");
        Press(keep ? "Ok" : "Cancel");
        ASSERT_EQ(effect.GetRowCount(), 3);
        EXPECT_EQ(effect.GetRowStep(1)->group->length, keep ? 4000 : 10000);
        EXPECT_EQ(effect.GetRowStep(2)->group->kind, PresetKind::Curve);
        EXPECT_EQ(effect.GetRowStep(1)->image.pixel(0, 0) & RGB_MASK, kRed);
    }
}

TEST_F(Editors, AMovementThatIsSlowedStaysOnItsHeadsAndKeepsItsTime) {
    AddHeads();
    const CStepEffect &effect = EditCircleOfFirstTwo();

    ClickStep(0, Qt::ControlModifier);
    The<CClockEdit>().SetMSecs(8000);
    Press("Ok");
    EXPECT_EQ(effect.CycleDuration(), 8000);
    // Slowing makes the steps of the movement anew while the whole selection is chosen, so they
    // must take their heads from the old steps.
    ExpectFirstTwoMove(effect);

    Press("Add");
    ClickStep(0);
    ClickStep(1, Qt::ShiftModifier);
    Answer([](QDialog &dialog) {
        Beside<CClockEdit>(dialog, "Hold time").SetMSecs(600);
        dialog.accept();
    });
    Press("Time");
    // The hold time of 600 ms reaches the plain step only; the movement keeps its 8000.
    EXPECT_EQ(effect.CycleDuration(), 8000 + 600);
}

TEST_F(Editors, AHeadThatStandsStillWithinAMovementDoesSoAfterThatWasSlowed) {
    AddHeads();
    CMatrixSelection &second = AddSelection({QRect(1, 0, 1, 1)});
    EditNew(kStepsOrSpace);
    const auto &effect = Edited<CStepEffect>();
    Press("Pan / Tilt");
    Answer([](QDialog &dialog) { Click(Button(dialog, "3")); });
    Press("Circle");
    Press("Ok");
    Choose(second);
    dock->RefreshScenes();
    ClickStep(0);
    Press("Channels");
    // Sets the pan of the second head to a fixed 7 in all steps of the group. The level 7 has
    // nothing to do with that head's first channel, which is 7 as well.
    Set(Slider("Pan"), 7);

    ClickStep(0, Qt::ControlModifier);
    The<CClockEdit>().SetMSecs(8000);
    Press("Ok");
    EXPECT_EQ(effect.CycleDuration(), 8000);
    // All steps are checked, since the slower movement may have made new ones between the old. The
    // first head must still move, so its pan must not be 7.
    for (const auto &step : effect.Steps()) {
        quint8 still = 0, moved = 0;
        step->GetLevel(0, kHeadChannels + kPan, still);
        step->GetLevel(0, kPan, moved);
        ASSERT_EQ(still, 7);
        ASSERT_NE(moved, 7);
    }
}

TEST_F(Editors, WhatIsUndoneAfterAMatrixWasMovedLiesOnItsCells) {
    AddMatrix({4, 3}, 0);
    AddMatrix({4, 3}, kUniverseChannels);
    CMatrixSelection &second = AddSelection({{0, 0, 4, 3}}, 1);
    EditNew(kStepsOrSpace);
    Press("Add");
    Pick(kRed);
    Choose(second);
    dock->RefreshScenes();
    // A press on an empty place of the picker separates the colours in the history. Without it,
    // green and blue could count as one change, and undo would skip green.
    Click(The<CColorPicker>(), {1, 1});  // where nothing is
    Pick(kGreen);
    Press("Copy");
    Click(The<CColorPicker>(), {1, 1});
    Pick(kBlue);
    for (int move = 0; move < 2; ++move) {
        // The matrix goes four cells to the left each time and lies below the first one, so the
        // cells kept in the history and in the copy no longer match its new place.
        project.Layout().matrices.At(1)->viewOffsetX -= 4 * project.Layout().cells.Pitch().x();
        project.Layout().matrices.At(1)->viewOffsetY = 3 * project.Layout().cells.Pitch().y();
        FollowMatrices();
    }
    ASSERT_TRUE(QTest::qWaitForWindowActive(&Dialog(), kPatienceMs));
    // Undo gives green, redo blue, and the pasted step green again, as it was copied before the
    // blue. The first matrix stays red throughout.
    for (const auto &[key, color] : {std::pair(Qt::Key_Z, kGreen), {Qt::Key_Y, kBlue}, {Qt::Key_V, kGreen}}) {
        QTest::keyClick(&The<CStepsTable>(), key, Qt::ControlModifier);
        if (key == Qt::Key_V) {
            ClickStep(1);
        }
        Tick();
        for (int column = 0; column < 4; ++column) {
            EXPECT_EQ(Shown(column, 1, 0), kRed) << column << " key " << key;
            EXPECT_EQ(Shown(column, 1, 1), color) << column << " key " << key;
        }
    }
}

TEST_F(Editors, AMovementThatIsSlowedWhileAMatrixIsMovedStaysOnItsHeads) {
    AddHeads();
    AddMatrix({4, 3}, kUniverseChannels);
    const CStepEffect &effect = EditCircleOfFirstTwo();
    ClickStep(0, Qt::ControlModifier);
    The<CClockEdit>().SetMSecs(8000);
    // Moves the matrix while the movement's editor is open, so the heads noted on opening have to
    // be followed to their new cells.
    project.Layout().matrices.At(1)->viewOffsetX += 3 * project.Layout().cells.Pitch().x();
    FollowMatrices();
    Press("Ok");
    ExpectFirstTwoMove(effect);
}

TEST_F(Editors, TheSelectionFromBeforeComesBackHoweverAMovementsEditorEnds) {
    AddHeads();
    AddMatrix({4, 3}, kUniverseChannels);
    EditCircleOfFirstTwo();
    const int scene = project.content.scenes.Count() - 1, other = AddScene("Other", kRed);
    const auto endAll = [this] { QTest::keyClick(&Dialog(), Qt::Key_Return); };
    // Return closes the scene with the movement in it; the cases below open it again from there.
    endAll();
    CMatrixSelection &whole = project.choices.WholeSelection(), &last = AddSelection({QRect(3, 0, 1, 1)}),
                     &wall = AddSelection({QRect(0, 0, 4, 3)}, 1);
    const auto drag = [this] {
        project.Layout().matrices.At(1)->viewOffsetX += 3 * project.Layout().cells.Pitch().x();
        FollowMatrices();
    };
    const struct {
        const char *name;
        CMatrixSelection &before;
        std::function<void()> end;
        // The selection expected at the end. It is usually the one from before, but a choice made
        // meanwhile wins, and after a drag the whole selection takes over.
        const CMatrixSelection &after;
    } cases[] = {
        {"ok", whole, [this] { Press("Ok"); }, whole},
        {"cancel", last, [this] { Press("Cancel"); }, last},
        {"with the scene", last, endAll, last},
        {"another scene", last, [&] { Edit(other); }, last},
        {"another project", last, [this] { editing->ProjectClosing(); }, last},
        {"another was chosen", last, [&] { ChooseSelection(wall), Press("Cancel"); }, wall},
        {"a wall was dragged", last, [&] { drag(), Press("Ok"); }, whole},
    };
    for (const auto &c : cases) {
        SCOPED_TRACE(c.name);
        Edit(scene);
        ChooseSelection(c.before);
        // Opens the movement, whose editor chooses the heads it moves. That must not remain chosen
        // when the editor ends, whichever way it does.
        ClickStep(0, Qt::ControlModifier);
        c.end();
        EXPECT_TRUE(project.choices.Selection().IsSame(c.after));
        // Some of the endings leave the scene open. It is closed so that each case starts from the
        // saved scene.
        if (IsOpen()) {
            endAll();
        }
        ASSERT_FALSE(IsOpen());
        ExpectFirstTwoMove(static_cast<const CStepEffect &>(*Scene(scene).layers.front()));
    }
}

TEST_F(Editors, RowsAreChosenWithTheMouseAndKeysEndOnlyTheEditOfATime) {
    EditNew(kStepsOrSpace);
    for (int i = 0; i < 4; ++i) {
        Press("Add");
    }
    CStepsTable &table = The<CStepsTable>();
    const auto cell = [&](int row) { return table.CellRect(row, CStepsTable::kFade).center(); };
    Drag(&table, cell(3), cell(2));
    // The selection keeps the order in which the rows were touched.
    EXPECT_EQ(table.Selection(), (QVector<int>{3, 2}));
    ClickStep(0, Qt::ShiftModifier);
    // Shift has extended 3, 2 down to row 0, and Ctrl takes row 1 out again. Copying and removing
    // these three leaves one of four, and pasting makes it four again.
    ClickStep(1, Qt::ControlModifier);
    EXPECT_EQ(table.Selection(), (QVector<int>{3, 2, 0}));
    Press("Copy");
    Press("Remove");
    Press("Paste");
    const auto &steps = Edited<CStepEffect>().Steps();
    ASSERT_EQ(steps.Count(), 4);

    // A hold time that marks the first step, so that it can be found after it was moved. Dragging
    // with Shift moves the row instead of selecting others.
    steps.At(0)->wait = 100;
    QTest::mousePress(&table, Qt::LeftButton, Qt::ShiftModifier, cell(0));
    for (const int row : {1, 2}) {  // what a hand slips at first isn't heard
        QMouseEvent move(QEvent::MouseMove, cell(row), Qt::NoButton, Qt::LeftButton, Qt::ShiftModifier);
        QApplication::sendEvent(&table, &move);
    }
    QTest::mouseRelease(&table, Qt::LeftButton);
    EXPECT_EQ(steps.At(2)->wait, 100);
    EXPECT_EQ(table.Selection(), QVector<int>{2});

    // Escape drops the new time and Return keeps it, but limited: of the 50 minutes typed 43
    // remain, 2580000 ms. In both cases the dialog must stay open.
    for (const auto &[key, fade] : {std::pair(Qt::Key_Escape, 0), {Qt::Key_Return, 43 * 60'000}}) {
        QTest::mouseDClick(&table, Qt::LeftButton, {}, cell(1));
        The<CClockEdit>().SetMSecs(50 * 60'000);
        QTest::keyClick(The<CClockEdit>().findChild<QSpinBox *>(), key);
        ASSERT_TRUE(IsOpen());
        EXPECT_EQ(steps.At(1)->fade, fade);
    }
}

TEST_F(Editors, ACurveFollowsTheSelectionAndGroupsLikeChannels) {
    using ChannelType::Blue, ChannelType::Green, ChannelType::Red;
    AddMatrix({2, 1}, 100);
    // The bar has a dimmer on channel 0 and two pixels on 1 to 3 and 4 to 6, so green is on
    // channels 2 and 5.
    CMatrix &bar = AddMatrix(
        {1, 1}, 0,
        MakeProfile(
            {{ChannelType::Dimmer}, {Red, {0}}, {Green, {0}}, {Blue, {0}}, {Red, {1}}, {Green, {1}}, {Blue, {1}}},
            {{0, 0}, {1, 0}}));
    bar.outputKind = OutputKind::Dimmer;
    project.UpdatePatch();
    CMatrixSelection &onBar = AddSelection({QRect(0, 0, 2, 1)}, 1), &onPixels = AddSelection({QRect(0, 0, 2, 1)});
    EditNew(kStepsOrSpace);
    Choose(onPixels);
    dock->RefreshScenes();
    EXPECT_FALSE(Button(Dialog(), "Curve").isEnabled()) << "pixels have no other channels";
    Choose(onBar);
    dock->RefreshScenes();
    Press("Curve");
    Choose(onPixels);
    dock->RefreshScenes();
    EXPECT_EQ(The<CCurveChannelTable>().rowCount(), 0) << "red, green and blue carry the first matrix's pixels";
    // Changes the curve while it has no channels to act on; that must do no harm, and the channels
    // return with the selection.
    Set(Slider("Ampli"), 100);
    Choose(onBar);
    dock->RefreshScenes();
    ASSERT_EQ(The<CCurveChannelTable>().rowCount(), 3);
    TickOf(Dialog(), "Green").click();
    QApplication::processEvents();
    // Without amplitude only the offset is left, so the level is 90 at any time. It must reach the
    // green of both pixels and leave red on channel 1 dark.
    Set(Slider("Ampli"), 0);
    Set(Slider("Offset"), 90);
    Tick();
    EXPECT_NEAR(Level(2), 90, 1);
    EXPECT_EQ(Level(5), Level(2));
    EXPECT_EQ(Level(1), 0);
}

TEST_F(Editors, APathGetsAndLosesPointsAndSixteenBitHeadsHaveFineSliders) {
    const auto head = MakeProfile({{ChannelType::Pan}, {ChannelType::Pan}, {ChannelType::Tilt}, {ChannelType::Tilt}});
    for (int channel = 0; channel < 4; ++channel) {
        CProfileChannel &half = *head->GetChannel(channel);
        (channel % 2 ? half.lsb : half.msb) = true;
        // Flipping the last bit pairs 0 with 1 and 2 with 3. The even channel is the coarse half
        // and the odd one the fine half.
        half.pairIndex = channel ^ 1;
    }
    head->UpdateDerived();
    AddMatrix({1, 1}, 0, head);
    EditNew(kStepsOrSpace);
    Press("Pan / Tilt");
    CheckFit("fine");
    CPanTiltGrid &grid = The<CPanTiltGrid>();
    Press("Add");
    Click(grid, {200, 40});
    Click(grid, {40, 40});
    Press("Remove");
    Click(grid, {200, 40});
    Press("Move");
    const int pan = grid.Position().x();
    Drag(&grid, {128, 128}, {138, 128});
    // One pixel of the grid is 256 positions of a sixteen-bit head, so ten pixels to the right are
    // 2560.
    EXPECT_NEAR(grid.Position().x(), pan + 2560, 10);
    Set(Slider("Pan (fine)"), 33);
    Press("Ok");
    const CEffectStep &first = *Edited<CStepEffect>().Steps().At(0);
    // Two points were added and one was taken away, so the five left mean that the shape began
    // with four.
    EXPECT_EQ(static_cast<const CPanTiltEffect *>(first.group)->shape.controls.size(), 5);
    EXPECT_EQ(Level(1), 33);
}

TEST_F(Editors, AStepIsPaintedThroughTheShapeOfTheSelection) {
    AddMatrix({20, 10}, 0);
    CMatrixSelection &disc = AddSelection({QRect(10, 0, 10, 10)});
    disc.shape = 1;
    Choose(disc);
    EditNew(kStepsOrSpace);
    Press("Add");
    Pick(kGreen);
    Tick();
    // Pixel (15, 5) is in the middle of the disc. (10, 0) lies in its rectangle but outside the
    // round shape, and (5, 5) outside the rectangle, so both stay dark.
    EXPECT_EQ(Shown(15, 5), kGreen);
    EXPECT_EQ(Shown(10, 0), 0u);
    EXPECT_EQ(Shown(5, 5), 0u);
}

TEST_F(Editors, AShapeIsWhatDiffersFromThePickedColor) {
    CPictureColorWnd window(WritePicture(), nullptr);
    window.resize(600, 1);  // its dock can be low
    window.show();
    CPictureWnd &picture = Control<CPictureWnd>(window), &preview = Control<CPictureWnd>(window, 1);
    EXPECT_GE(picture.height(), 100);
    const auto isKept = [&](int quarter) {
        // Kept parts are white in the preview. At mid height, quarter 1 lies in the red half of
        // the picture and quarter 3 in the blue one.
        return preview.grab().toImage().pixel(preview.width() * quarter / 4, preview.height() / 2) ==
               qRgb(255, 255, 255);
    };
    EXPECT_TRUE(isKept(1) && !window.Color().isValid());
    Click(picture, {picture.width() / 4, picture.height() / 2});
    ::Choose(Control<QComboBox>(window), "10 %");
    EXPECT_EQ(window.Color(), QColor(kRed));
    EXPECT_EQ(window.GetTolerance(), 10);
    // With red picked and 10 % tolerance the left half drops out and the blue half remains. Before
    // the click no colour was set and the red half was kept, too.
    EXPECT_TRUE(!isKept(1) && isKept(3));
    KeepPicture(window, "shape");
}
