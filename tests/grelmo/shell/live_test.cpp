/*
 * Drives the whole program as its user would, with clicks, drags, keys, menus, MIDI, DMX and
 * datagrams, and reads the result from the frame of the first matrix. The fixture Live starts the
 * program, stops its ticker and adds two scenes. From then on Advance is what moves time, and the
 * helpers for clicks and menus end with a tick so that Shown sees their effect. Answers to modal
 * dialogs are handed to user.Will before the step that opens the dialog, as that step returns only
 * when it is closed. The last test checks the shortcut scripts without the program.
 */
#include <gtest/gtest.h>

#include <QCheckBox>
#include <QDir>
#include <QMenu>
#include <QProcess>
#include <QScreen>
#include <QScrollArea>
#include <QSignalSpy>
#include <QSpinBox>
#include <QTabWidget>
#include <QTableView>
#include <QTemporaryDir>
#include <QUdpSocket>

#include "common/widgets/numbers/beat_widgets.h"
#include "common/widgets/program/window_places.h"
#include "common/windows/shell/unattended.h"
#include "common/windows/shortcuts/shortcut_scripts.h"
#include "common/windows/triggers/trigger_dlg.h"
#include "grelmo/effects/basic/color_effect.h"
#include "grelmo/effects/patterns/2d_matrix_effect.h"
#include "grelmo/effects/steps/step_effect.h"
#include "grelmo/engine/dmx_thread.h"
#include "grelmo/shell/grelmo.h"
#include "grelmo/widgets/buttons/blend_modes_wnd.h"
#include "grelmo/widgets/buttons/icon_buttons.h"
#include "grelmo/widgets/sliders/round_slider.h"
#include "grelmo/widgets/tabs_wnd.h"
#include "grelmo/windows/beat/bpm_button.h"
#include "grelmo/windows/beat/dock_bpm_wnd.h"
#include "grelmo/windows/beat/spectrograph.h"
#include "grelmo/windows/calendar/sa_day_selector.h"
#include "grelmo/windows/calendar/sa_pie_chart_selector.h"
#include "grelmo/windows/main_wnd.h"
#include "grelmo/windows/matrices/view_options_dlg.h"
#include "grelmo/windows/output/video_output.h"
#include "grelmo/windows/scenes/dock_scenes_wnd.h"
#include "grelmo/windows/scenes/editor/edit_scene_dlg.h"
#include "grelmo/windows/scenes/scenes_wnd.h"
#include "grelmo/windows/selections/dock_selections_wnd.h"
#include "grelmo/windows/selections/live_selections_wnd.h"
#include "grelmo/windows/selections/picture_color_wnd.h"
#include "grelmo/windows/selections/selections_wnd.h"
#include "grelmo/windows/timeline/dock_time_line_wnd.h"
#include "grelmo/windows/transitions/dock_play_transition_wnd.h"
#include "grelmo/windows/transitions/transitions_wnd.h"
#include "grelmo/windows/triggers/dock_triggers_wnd.h"
#include "grelmo/windows/triggers/edit_trigger_dlg.h"
#include "grelmo/windows/triggers/triggers_wnd.h"
#include "grelmo/windows/views/dock_matrix_view_wnd.h"
#include "grelmo/windows/views/matrix_view.h"
#include "tests/common/support/dialog_user.h"
#include "tests/common/support/form_user.h"
#include "tests/common/support/loopback.h"
#include "tests/common/support/playground.h"
#include "tests/common/support/widget_drag.h"
#include "tests/grelmo/shell/wait_for_docks.h"
#include "tests/grelmo/support/test_project.h"

namespace {

// An upper limit for waits. They return as soon as their condition holds, so its length costs time
// only when something fails.
constexpr int kPatienceMs = 30000;
// qRgb sets the alpha to 255, and the pixels of the frame are compared whole, alpha included.
constexpr QRgb kBlack = qRgb(0, 0, 0), kRed = qRgb(255, 0, 0), kBlue = qRgb(0, 0, 255);
// Places in the scene list: the default project brings the first scene, and SetUp appends the
// other two in this order.
enum Scene { BlackOut, Red, Blue };

// Waits for the first visible child of this class at any depth. The dynamic_cast also accepts
// derived classes and needs no meta object of their own. It throws when none comes, so callers get
// a valid reference; the parent itself is not searched.
template <class Widget>
Widget &Find(QObject &parent) {
    Widget *found = nullptr;
    const auto isThere = [&] {
        for (QWidget *widget : parent.findChildren<QWidget *>()) {
            found = dynamic_cast<Widget *>(widget);
            if (found && found->isVisible()) {
                return true;
            }
        }
        return false;
    };
    if (!QTest::qWaitFor(isThere, kPatienceMs)) {
        throw std::runtime_error(typeid(Widget).name());
    }
    return *found;
}

/// The whole mapper with the default matrix and the scenes Red and Blue. Time passes only when the test says so.
struct Live : testing::Test {
    void SetUp() override {
        playground.Reset();
        mapper = std::make_unique<Grelmo>();
        // The options are set between construction and start, so that the start already goes by
        // them.
        mapper->options.wizard = {false, false};
        mapper->options.dmx.artNet = false;
        mapper->startRoad.ShowWizard();
        // The start goes on in the event loop, so it has to be awaited, and so have the window and
        // its docks, before anything can be clicked by its position.
        ASSERT_TRUE(QTest::qWaitFor([this] { return mapper->isStarted; }, kPatienceMs));
        ASSERT_TRUE(QTest::qWaitForWindowExposed(mapper.get()));
        ASSERT_TRUE(WaitForDocks(The<CMatrixView>()));
        mapper->ticker.Stop();
        for (const auto &[name, color] : {std::pair("Red", kRed), std::pair("Blue", kBlue)}) {
            auto layer = std::make_unique<CColorEffect>();
            layer->color = color;
            Content().scenes.Append(std::make_unique<CMatrixScene>(name))->layers.push_back(std::move(layer));
        }
        // The scenes went straight into the content. The panel has to lay out their buttons before
        // a click can find them.
        The<CScenesWnd>().Relayout();
    }
    void TearDown() override { mapper.reset(); }

    template <class Widget>
    Widget &The() {
        return Find<Widget>(*mapper);
    }
    ProjectContent &Content() { return mapper->project.content; }
    CCurrentChoices &Choices() { return mapper->project.choices; }
    // This is the computed frame, not the window. It follows a change only once a tick has passed.
    QRgb Shown(int x, int y) { return mapper->project.frames.frameImages[0].pixel(x, y); }

    // Goes in steps of 25 ms and rounds up, so 60 ms become 75. Events are handled once after the
    // last tick; what they cause in the light needs a further call.
    void Advance(int ms) {
        for (; ms > 0; ms -= 25) {
            mapper->ticker.Tick(25);
        }
        QCoreApplication::processEvents();
    }

    // The index counts the buttons of the panel, which must be visible. The click takes 25 ms, and
    // tests that measure fades count them in.
    template <class Panel>
    void Click(int index, Qt::MouseButton button = Qt::LeftButton, Qt::KeyboardModifiers keys = {}) {
        Panel &panel = The<Panel>();
        QTest::mouseClick(&panel, button, keys, panel.ButtonRect(index).center());
        Advance(25);
    }
    // Works on the popup that is open right now, so the right click must have come just before. A
    // failed check leaves this helper but not the test.
    static void ChooseInMenu(const QString &text) {
        auto *menu = qobject_cast<QMenu *>(QApplication::activePopupWidget());
        ASSERT_TRUE(menu);
        for (QAction *entry : menu->findChildren<QAction *>()) {
            if (entry->text() == text) {
                // The menu goes first, because the action may open a dialog with its own event
                // loop, and an open popup would take that dialog's input.
                menu->hide();
                return entry->trigger();
            }
        }
        FAIL() << text.toStdString();
    }
    template <class Panel>
    void Menu(int index, const QString &entry) {
        Click<Panel>(index, Qt::RightButton);
        ChooseInMenu(entry);
        Advance(25);
    }
    // The dock is looked up by its object name and must exist. The button is the one with this
    // text.
    void Title(const char *dock, const QString &command) {
        Button(*mapper->findChild<QDockWidget *>(dock), command).click();
        Advance(25);
    }

    QPoint CellOnScreen(double column, double row) {
        const CMatrixLayout &layout = Content().layout;
        // The tenth moves the point off the border between two cells and into the wanted one. The
        // horizontal pitch serves both directions. Fractions of a cell are allowed.
        const QPointF inMatrix = QPointF(column, row) * layout.cells.Pitch().x() + QPointF(0.1, 0.1);
        const QPointF corner = PlaneRectOf(*layout.matrices.At(0), layout.cells).topLeft();
        return The<CMatrixView>().camera.PlaneToScreen(corner + inMatrix).toPoint();
    }
    /// Through the window, so that the application knows the keys too.
    void DrawBand(const QRect &cells, Qt::KeyboardModifiers keys = {}) {
        CMatrixView &view = The<CMatrixView>();
        // The zoom has to be set before the cells are turned into screen points, as it moves them.
        view.camera.SetZoom(7);
        // right() and bottom() of a QRect name the last cell inside it, so {5, 5, 10, 4} is drawn
        // from cell (5, 5) to cell (14, 8).
        const QPoint to = CellOnScreen(cells.right(), cells.bottom());
        QTest::mousePress(mapper->windowHandle(), Qt::LeftButton, keys,
                          view.mapTo(mapper.get(), CellOnScreen(cells.left(), cells.top())));
        // Sent to the view itself and therefore in its own coordinates, while press and release go
        // through the window and are mapped to it.
        QMouseEvent move(QEvent::MouseMove, to, Qt::NoButton, Qt::LeftButton, keys);
        QCoreApplication::sendEvent(&view, &move);
        QTest::mouseRelease(mapper->windowHandle(), Qt::LeftButton, {}, view.mapTo(mapper.get(), to));
    }
    QRect CurrentArea(size_t area = 0) { return Choices().Selection().areaLists.at(area).at(0).GetRect(); }

    // The new button is the last in the list. Only its first entry is filled in here.
    CTriggerButtonData &AddButton(int scene, CTriggerEntry::Type type) {
        Title("Triggers", "Add");
        CTriggerButtonData &button = *Content().triggerButtons.At(Content().triggerButtons.Count() - 1);
        button.entries[0].scene = Content().scenes.At(scene);
        button.entries[0].type = type;
        return button;
    }
    /// Each day between these hours.
    void AddSchedule(int scene, int from, int to) {
        // The calendar begins on 1 May 2040, and ShownAt asks for days of that same month, so the
        // real date doesn't matter.
        CTimeTrigger &calendar = AddButton(scene, CTriggerEntry::Type::Start).timeTrigger;
        calendar.repeat = calendar.hasStart = calendar.releaseTime = true;
        calendar.startDate = {2040, 5, 1};
        calendar.startTime = {from, 0};
        calendar.endTime = {to, 0};
        calendar.days.fill(true);
        calendar.months.fill(true);
    }
    QRgb ShownAt(int day, int hour) {
        // The player is told the time and doesn't read a clock, so hours pass without waiting.
        The<CDockTriggersWnd>().player.CheckCalendars({{2040, 5, day}, {hour, 0}});
        Advance(25);
        return Shown(0, 0);
    }
    // Sets just the first channel of the universe. The inputs have to be told that it changed, and
    // the tick lets them act on it.
    void SendDmx(int universe, quint8 firstLevel) {
        mapper->dmxThread->Input().Set(universe, &firstLevel, 1);
        mapper->triggerInputs.UniverseChanged(universe);
        Advance(25);
    }

    const QDir folder{playground.Path()};
    CUser user;
    std::unique_ptr<Grelmo> mapper;
};

}  // namespace

TEST_F(Live, BandsBecomeSelectionsOnWhichScenesPlay) {
    const QRect first(5, 5, 10, 4), second(30, 30, 3, 3);
    DrawBand(first);
    DrawBand(second, Qt::ControlModifier);
    EXPECT_EQ(CurrentArea(0), first);
    EXPECT_EQ(CurrentArea(1), second);
    Click<CScenesWnd>(Red);
    // Cells on both sides of the borders: columns 5 to 14 and rows 5 to 8 are lit, so (4, 5) and
    // (14, 9) stay dark, while (31, 31) proves that the second band counts too.
    EXPECT_EQ(std::vector({Shown(4, 5), Shown(5, 5), Shown(14, 8), Shown(14, 9), Shown(31, 31)}),
              std::vector({kBlack, kRed, kRed, kBlack, kRed}));

    // A click on the chosen live selection leaves it for the whole wall, and the next click takes
    // it up again with both of its areas.
    Click<CLiveSelectionsWnd>(0);
    EXPECT_EQ(&Choices().Selection(), &Choices().WholeSelection());
    Click<CLiveSelectionsWnd>(0);
    EXPECT_EQ(CurrentArea(1), second);
    Title("Selections", "Add");
    EXPECT_TRUE(The<CLiveSelectionsWnd>().ButtonRect(0).isNull()) << "it is a saved one now";
    Title("Selections", "Stop");
    EXPECT_EQ(Shown(5, 5), kBlack);

    Menu<CSelectionsWnd>(0, "Merge");
    Click<CScenesWnd>(Blue);
    EXPECT_EQ(Choices().Selection().AreaCount(), 1);
    // Merging makes one area of the two bands but not the rectangle around them: (20, 20) lies
    // between them and stays dark.
    EXPECT_EQ(std::vector({Shown(5, 5), Shown(20, 20), Shown(31, 31)}), std::vector({kBlue, kBlack, kBlue}));

    // The band is now something other than the saved selection, so saving it there asks before it
    // replaces the old areas.
    DrawBand(second);
    user.Will({Press(QMessageBox::Yes)});
    Menu<CSelectionsWnd>(0, "Save");
    EXPECT_TRUE(Content().selections.At(0)->IsSame(Choices().Selection()));
    user.Will({TypeAndAccept("Corner")});
    Menu<CSelectionsWnd>(0, "Edit");
    EXPECT_EQ(Content().selections.At(0)->name, "Corner");
    Click<CSelectionsWnd>(0);
    Click<CSelectionsWnd>(0);
    ASSERT_EQ(&Choices().Selection(), Content().selections.At(0));
    user.Will({Press(QMessageBox::Yes)});
    Menu<CSelectionsWnd>(0, "Remove");
    EXPECT_EQ(&Choices().Selection(), &Choices().WholeSelection());
    EXPECT_EQ(Shown(5, 5), kBlue) << "what plays goes on";
}

TEST_F(Live, MarkersCatchTheBandAndTheBackgroundStaysWithTheMatrix) {
    DrawBand({10, 10, 5, 5});
    Title("View", "Marker");
    QTest::mouseClick(&The<CMatrixView>(), Qt::RightButton, {}, CellOnScreen(2, 2));
    ChooseInMenu("Add Marker");
    // The rectangle is made from two corners, so its last column is 24 and its last row 40.
    DrawBand({QPoint(2, 2), QPoint(24, 40)});
    EXPECT_EQ(CurrentArea().right(), 24);
    CMatrixView &view = The<CMatrixView>();
    // The drag ends six pixels to the left of column 9.6 and still has to be caught by column 10,
    // where the first band begins.
    Drag(&view, CellOnScreen(40, 2), CellOnScreen(9.6, 40) - QPoint(6, 0));
    EXPECT_EQ(CurrentArea().left(), 10) << "at the border of the first band";

    // Twice as wide as high, so that the later drag with Shift can tell whether the proportions
    // are kept.
    ASSERT_TRUE(QImage(40, 20, QImage::Format_RGB32).save("back.png"));
    ViewBackground &background = Content().view.background;
    background.fit = false;
    ASSERT_TRUE(view.SetBackgroundPicture("back.png"));
    view.EnableBackgroundPicture(true);
    const QRect placed = background.rect;
    EXPECT_EQ(placed.size(), QSize(view.width() / 2, view.height() / 2));
    Drag(&view, placed.bottomRight() - QPoint(5, 5), placed.bottomRight(), Qt::ShiftModifier);
    // With Shift the height follows the picture's 40 to 20 and becomes half of the width, not what
    // the mouse alone would give.
    EXPECT_EQ(background.rect.bottom(), placed.top() + placed.width() / 2);
    Drag(&view, placed.topLeft(), {view.width(), view.height()});
    // A rectangle turned inside out would have its left side beyond its right one, and isValid
    // would be false.
    EXPECT_TRUE(background.rect.isValid()) << "dragged over the opposite corner";

    const QRectF inPlane = view.MakeOrder().pictureRect;
    view.camera.SetZoom(5);
    view.camera.centre += QPointF(1, 2);
    // The rectangle is given in the plane of the matrices. Zooming and moving the camera must not
    // change it there; the small tolerance is for rounding.
    EXPECT_LT((view.MakeOrder().pictureRect.topLeft() - inPlane.topLeft()).manhattanLength(), 0.1);
}

TEST_F(Live, ShapesComeFromPicturesAndGoWithoutShiftingOthers) {
    QImage leftHalf(20, 20, QImage::Format_ARGB32);
    leftHalf.fill(Qt::transparent);
    // The painter is a temporary that ends with this statement, so the image is finished when it
    // is saved.
    QPainter(&leftHalf).fillRect(0, 0, 10, 20, Qt::green);
    ASSERT_TRUE(leftHalf.save("half.png"));
    auto &dock = The<CDockSelectionsWnd>();
    // The menu opens on the press of the right button, so no release follows. The panel is looked
    // up again at each press, as it is seen only while the shapes are open.
    const auto press = [&dock](int shape, Qt::MouseButton button) {
        auto &shapes = Find<OLButtonsWnd>(dock);
        QTest::mouseEvent(button == Qt::RightButton ? QTest::MousePress : QTest::MouseClick, &shapes, button, {},
                          shapes.ButtonRect(shape).center());
    };
    // The button that opens a picture stands behind the shapes. The first picture takes place 20
    // and moves it to 21, where the second pass presses it.
    for (const int open : {20, 21}) {
        Title("Selections", "Shape");
        press(open, Qt::RightButton);
        EXPECT_FALSE(QApplication::activePopupWidget()) << "Open can't be removed";
        user.Will({TypeAndAccept(folder.filePath("half.png"))});
        press(open, Qt::LeftButton);
        QTest::mouseClick(&Button(dock, "Ok"), Qt::LeftButton);
        DrawBand({0, 0, 20, 20});
        Title("Selections", "Add");
    }
    Title("Selections", "Shape");
    // The first of the two pictures goes, and the second one moves up from 21 to 20. A selection
    // that uses the second must follow it.
    press(20, Qt::RightButton);
    user.Will({Press(QMessageBox::Yes)});
    ChooseInMenu("Remove");
    press(0, Qt::LeftButton);
    EXPECT_EQ(Content().selections.At(0)->shape, 0);
    Click<CSelectionsWnd>(1);
    Click<CScenesWnd>(Red);
    // The second selection still has its picture: of its 20 columns the left ten are lit and the
    // others dark.
    EXPECT_EQ(std::vector({Shown(5, 5), Shown(15, 5)}), std::vector({kRed, kBlack}));

    Title("Selections", "Shape");
    // Loading a project while the shapes are open has to bring back the list of selections.
    dock.ProjectLoaded(true);
    EXPECT_TRUE(The<CSelectionsWnd>().isVisible()) << "not the shapes of the project before";
}

TEST_F(Live, AnAddedButtonIsSeen) {
    const auto check = [this](const char *window, const CButtonPanel &panel, const auto &list) {
        // Sixty more buttons don't fit into the panel, so it has to scroll to show the last one.
        for (int i = 0; i < 60; ++i) {
            Title(window, "Add");
        }
        const auto isSeen = [&panel](int button) {
            // visibleRegion leaves out what the scroll area cuts off. The lower right corner of
            // the button's body shows that it is seen down to its end.
            return panel.visibleRegion().contains(CButtonPanel::BodyOf(panel.ButtonRect(button)).bottomRight());
        };
        // Scrolling may need events that haven't been handled yet, hence the wait.
        EXPECT_TRUE(QTest::qWaitFor([&] { return isSeen(list.Count() - 1); })) << window;
        // If the first button were still in sight, the panel would have had room for everything
        // and the check above would show nothing.
        EXPECT_FALSE(isSeen(0)) << window << " has room for all";
    };
    check("Effects", The<CScenesWnd>(), Content().scenes);
    check("Transitions", The<CTransitionsWnd>(), Content().transitions);
}

TEST_F(Live, AltOpensNoTriggersWhereEditingIsLocked) {
    AddButton(Red, CTriggerEntry::Type::Start);
    mapper->options.SetLockPassword("backstage");
    mapper->options.LockFlag(kLockEditButtons) = true;
    // With editing locked, Alt and a click ask for the password. Each of the four clicks below
    // needs one refusal.
    const Answer refuse = [](QDialog &dialog) {
        EXPECT_EQ(dialog.windowTitle(), "Lock");
        dialog.reject();
    };
    user.Will({refuse, refuse, refuse, refuse});
    Click<CTriggersWnd>(0, Qt::LeftButton, Qt::AltModifier);
    Click<CScenesWnd>(Red, Qt::LeftButton, Qt::AltModifier);
    Click<CTransitionsWnd>(0, Qt::LeftButton, Qt::AltModifier);
    QTest::mouseClick(&Button(*mapper->findChild<QDockWidget *>("Slider"), "Pause"), Qt::LeftButton, Qt::AltModifier);
    // After the refusals nothing of the ordinary click may happen either: no pause and no playing
    // scene.
    EXPECT_FALSE(mapper->project.playback.transitionsPaused);
    EXPECT_FALSE(mapper->project.playSlots.HasItems());
}

TEST_F(Live, AllOfTheMatrixIsSeenBesideAnEditorAndThenAsBefore) {
    CMatrixView &view = The<CMatrixView>();
    // Computes from the camera where the first matrix lies on the screen now, so each call follows
    // zoom and movement of the view.
    const auto matrix = [&] {
        const CMatrix &first = *Content().layout.matrices.At(0);
        const QPoint corner = CellOnScreen(0, 0), end = CellOnScreen(first.width, first.height);
        return QRect(view.mapToGlobal(corner), view.mapToGlobal(end));
    };
    const QRect before = matrix();
    const auto check = [&](QDialog &editor) {
        ASSERT_TRUE(QTest::qWaitForWindowExposed(&editor, kPatienceMs));
        EXPECT_FALSE(matrix().intersects(editor.frameGeometry()));
        // Moves the editor over the right half of the view. The matrix has to give way again, and
        // as the move arrives through events, that is awaited.
        editor.move(view.mapToGlobal(QPoint(view.width() / 2, 0)));
        EXPECT_TRUE(QTest::qWaitFor([&] { return !matrix().intersects(editor.frameGeometry()); }));
        // Giving way must not push the matrix out of the view.
        EXPECT_TRUE(QRect(view.mapToGlobal(QPoint()), view.size()).contains(matrix()));
        editor.close();
        // Closing the editor brings the camera back exactly to where it was before.
        EXPECT_EQ(matrix(), before);
    };
    Menu<CScenesWnd>(Red, "Edit");
    check(The<CEditSceneDlg>());
    Title("View", "Options");
    check(The<CViewOptionsDlg>());

    // Two editors are open at once here. Closing the second must not restore the view, because the
    // first still covers part of it.
    Menu<CScenesWnd>(Red, "Edit");
    auto &editor = The<CEditSceneDlg>();
    ASSERT_TRUE(QTest::qWaitForWindowExposed(&editor, kPatienceMs));
    editor.move(view.mapToGlobal(QPoint(view.width() / 2, 0)));
    Title("View", "Options");
    The<CViewOptionsDlg>().close();
    EXPECT_TRUE(QTest::qWaitFor([&] { return !matrix().intersects(editor.frameGeometry()); })) << "it is still open";
}

TEST_F(Live, AFadeRunsInItsTimeOrByHand) {
    Click<CScenesWnd>(Red);
    user.Will({[](QDialog &editor) {
        auto &seconds = Control<QSpinBox>(editor);
        seconds.setValue(1);
        // setValue alone doesn't count as the end of an edit, so the signal is given by hand. The
        // transition then lasts one second.
        emit seconds.editingFinished();
        editor.accept();
    }});
    Menu<CTransitionsWnd>(0, "Edit");
    Click<CTransitionsWnd>(0);
    EXPECT_EQ(Shown(0, 0), kRed) << "choosing it changes nothing";
    Click<CScenesWnd>(BlackOut);
    // With the 25 ms of the click this makes 500 of 1000 ms, half of the way: red is at 127.
    Advance(475);
    auto &slider = The<CCustomHSlider>();
    EXPECT_NEAR(qRed(Shown(0, 0)), 127, 4);
    Title("Slider", "Pause");
    // During the pause time passes without moving the light, even for twice the length of the
    // fade.
    Advance(2000);
    EXPECT_NEAR(qRed(Shown(0, 0)), 127, 4);
    The<CDockPlayTransitionWnd>().PlayBack();  // red has kept its end of the slider, the right one
    Advance(500);
    EXPECT_EQ(Shown(0, 0), kBlack);

    // Held, the next one waits for the fader of a controller.
    CMidiTrigger &fader = mapper->options.transitionTriggers.slider.midiIn;
    fader = {0, 7, 0, 100, false, CMidiTrigger::Controller};
    Title("Slider", "Pause");
    Click<CScenesWnd>(Blue);
    Advance(500);
    EXPECT_EQ(Shown(0, 0), kBlack);
    emit mapper->midiIn.controlChange(0, 7, 25);
    Advance(500);
    // The fader's range is 0 to 100, so 25 is a quarter of the way, and a quarter of 255 is about
    // 64.
    EXPECT_NEAR(qBlue(Shown(0, 0)), 64, 4);
    emit mapper->midiIn.controlChange(0, 7, 100);
    Advance(50);
    EXPECT_EQ(Shown(0, 0), kBlue);
    // The pause ends by itself when the fader has brought the scene to its end.
    EXPECT_FALSE(mapper->project.playback.transitionsPaused);
    // The next one comes in as the fader goes back: each scene keeps its end.
    Title("Slider", "Pause");
    Click<CScenesWnd>(Red);
    Advance(50);
    // Blue has come in at the right end. Red belongs to the left one and grows as the level falls:
    // at 75 it has 255 * 25 / 100 = 63.
    EXPECT_EQ(slider.Value(), 100);
    for (const int level : {100, 75, 0}) {
        emit mapper->midiIn.controlChange(0, 7, level);
        Advance(50);
        EXPECT_NEAR(qRed(Shown(0, 0)), 255 * (100 - level) / 100, 4);
    }
    const QImage drawn = slider.grab().toImage();
    // Half of the height is the distance of the handle's middle from the end, so this is where its
    // colour is looked up and where it is gripped.
    const int inset = drawn.height() / 2;
    EXPECT_EQ(drawn.pixelColor(slider.Value() > 0 ? drawn.width() - inset : inset, inset),
              CSkinManager::Color(SkinColor::TopScene))
        << "at its end the scene has the colour of its button";
    QTest::mouseClick(&slider, Qt::LeftButton, {}, {inset, inset});
    EXPECT_EQ(Button(*mapper->findChild<QDockWidget *>("Slider"), "Pause").icon().pixmap(32).toImage(),
              QIcon(CSkinManager::Picture(Icon32::Pause)).pixmap(32).toImage())
        << "nothing is halted there";

    // A hand takes the handle where it stands, and moves it a moment later.
    for (const auto &[scene, light] : {std::pair(Blue, kBlue), {Blue, kRed}, {Blue, kBlue}}) {
        Title("Slider", "Pause");
        Click<CScenesWnd>(scene);
        Advance(50);
        // The scenes take turns at the two ends. The handle is gripped at the end where it stands
        // and pulled to the other one.
        const bool isRight = slider.Value() > 0;
        const QPoint handle(isRight ? drawn.width() - inset : inset, inset);
        QTest::mousePress(&slider, Qt::LeftButton, {}, handle);
        Advance(50);
        // Twice the width leads far beyond the slider, so the handle gets to the end for certain.
        Drag(&slider, handle, handle + QPoint(isRight ? -2 : 2, 0) * drawn.width());
        Advance(50);
        EXPECT_EQ(Shown(0, 0), light);
    }

    // Stopped while it comes in, the handle goes back from where it is.
    Title("Selections", "Stop");
    EXPECT_FALSE(slider.isEnabled());
    Click<CScenesWnd>(Red);
    Advance(275);
    // 25 ms of the click and 275 more are 300 of 1000 ms, so the value is 30.
    EXPECT_EQ(slider.Value(), 30);
    Click<CScenesWnd>(Red);
    Advance(75);
    // The second click stops the scene. After 25 + 75 ms the handle has gone back from 30 to 20
    // and hasn't jumped to an end.
    EXPECT_EQ(slider.Value(), 20);
    user.Will({Press(QMessageBox::Yes)});
    // The transition is removed while it is still bringing the scene out. The scene must get to
    // its end all the same and not hang.
    Menu<CTransitionsWnd>(0, "Remove");
    Advance(300);
    EXPECT_FALSE(mapper->project.playSlots.HasItems());

    Click<CTransitionsWnd>(0);
    Click<CScenesWnd>(Red);
    Advance(2100);
    ASSERT_TRUE(slider.isEnabled());
    SpTimeLine command;
    command.play = true;
    GetMainWnd().timeLine->OnRemoteCommand(command);
    EXPECT_FALSE(slider.isEnabled()) << "the time line has its own fades";
    // A fader at rest may waver by a step. That must not take over a scene that has come in
    // already.
    for (const int level : {1, 0}) {
        emit mapper->midiIn.controlChange(0, 7, level);
        Advance(50);
        EXPECT_EQ(Shown(0, 0), kRed) << "the fader only trembles";
    }
    Title("Slider", "Pause");
    Click<CScenesWnd>(Blue);
    Advance(2100);
    EXPECT_EQ(Shown(0, 0), kBlue) << "nobody could let it in";
    The<CDockTimeLineWnd>().StopAll();
    Click<CScenesWnd>(Red);
    Advance(2100);
    EXPECT_EQ(Shown(0, 0), kBlack) << "now they wait again";
}

TEST_F(Live, AFaderMixesOneSceneAfterAnotherAlsoBesideATimeLine) {
    CTriggerSet &triggers = mapper->options.transitionTriggers.slider;
    triggers.midiIn = {0, 7, 0, 100, false, CMidiTrigger::Controller};
    // Like the MIDI range above, it runs from 0 to 100, so for both faders the level is a
    // percentage of the way.
    triggers.dmxIn = {0, 0, 0, 0, 100, CDmxTrigger::Scale};
    const std::pair<const char *, std::function<void(int)>> faders[] = {
        {"MIDI", [this](int level) { emit mapper->midiIn.controlChange(0, 7, level); }},
        {"DMX", [this](int level) { SendDmx(0, quint8(level)); }},
    };
    Click<CTransitionsWnd>(0);
    Click<CScenesWnd>(Red);
    Advance(2100);
    for (const bool isBeside : {false, true}) {
        SpTimeLine command;
        // The same command serves both passes: without play it leaves the time line at rest, with
        // play it runs beside the faders.
        command.play = isBeside;
        GetMainWnd().timeLine->OnRemoteCommand(command);
        for (const auto &[name, moveTo] : faders) {
            // Each scene keeps its end of the way.
            for (const int scene : {Blue, Red}) {
                Click<CScenesWnd>(scene);
                const int end = scene == Blue ? 0 : 100;
                // Goes to and fro, gets to the scene's own end in the middle of it and leaves it
                // again, so a transition that counts as over must still follow the fader.
                for (const int level : {40, 60, end, 50, 100 - end, 50, end}) {
                    moveTo(level);
                    Advance(50);
                    // Red has the upper end and Blue the lower one, so the share of red equals the
                    // level whichever of the two is coming in: 255 * 40 / 100 = 102.
                    EXPECT_NEAR(qRed(Shown(0, 0)), 255 * level / 100, 4) << name << " " << isBeside << " " << scene;
                }
            }
        }
    }
}

TEST_F(Live, TheSliderStaysWithWhatWasPressedLastWhateverPlaysElsewhere) {
    Content().scenes.Append(std::make_unique<CMatrixScene>("Steps"))->layers.push_back(std::make_unique<CStepEffect>());
    The<CScenesWnd>().Relayout();
    const int steps = Content().scenes.Count() - 1;
    CPlayback &playback = mapper->project.playback;
    CTriggerButtonData &button = AddButton(Red, CTriggerEntry::Type::StartAndStop);
    DrawBand({8, 0, 2, 2});
    // The button gets areas of its own, two cells wide at column 8. The band drawn for the clicks
    // below doesn't touch them.
    button.entries[0].selection.CopyAreas(Choices().Selection());
    Click<CTransitionsWnd>(0);
    Click<CScenesWnd>(steps);  // these play over the whole wall
    DrawBand({0, 0, 5, 5});
    // The enum is turned into int because the elements of a braced list must have one type.
    for (const int scene : {int(Red), int(Blue), steps}) {
        Click<CScenesWnd>(scene);
        Advance(500);
        const CTransition *driven = Choices().playingTransition;
        // Compared by address: the slider has to drive the very transition of the scene that was
        // clicked last.
        ASSERT_EQ(driven, &playback.ItemOf(*Content().scenes.At(scene))->transition) << scene;
        // The first press starts the button's scene elsewhere and the second stops it. Neither may
        // take the slider away.
        for (const char *deed : {"start", "stop"}) {
            Click<CTriggersWnd>(0);
            Advance(100);
            EXPECT_EQ(Choices().playingTransition, driven) << scene << " " << deed;
        }
    }
}

TEST_F(Live, TheSliderLetsInStepsThatAButtonBringsOverOthersDuringAPause) {
    Content().scenes.Append(std::make_unique<CMatrixScene>("Steps"))->layers.push_back(std::make_unique<CStepEffect>());
    The<CScenesWnd>().Relayout();
    const int steps = Content().scenes.Count() - 1;
    AddButton(steps, CTriggerEntry::Type::Start);
    Click<CTransitionsWnd>(0);
    Click<CScenesWnd>(steps);
    Click<CScenesWnd>(Blue);
    DrawBand({0, 0, 5, 5});
    Click<CScenesWnd>(Red);
    Advance(2100);
    Title("Slider", "Pause");
    // The steps already play below on the whole wall. The button now brings them up on the small
    // selection while transitions are held.
    Click<CTriggersWnd>(0);
    Advance(100);
    const CSceneRenderer &item = *mapper->project.playback.ItemOf(*Content().scenes.At(steps));
    // Share is 0 as long as the scene waits and 1 once it has come in fully.
    EXPECT_EQ(item.Share(), 0) << "they wait";
    Title("Slider", "Play");
    Advance(2100);
    EXPECT_EQ(item.Share(), 1);
}

TEST_F(Live, ASecondPressEndsThePauseOfTheTransitions) {
    Click<CTransitionsWnd>(0);
    Click<CScenesWnd>(Red);
    Advance(2100);
    // Starts a pause, switches a scene, waits for longer than the fade and presses again. It
    // returns whether the pause is still there after that.
    const auto pauseFor = [this](int scene) {
        Title("Slider", "Pause");
        EXPECT_TRUE(mapper->project.playback.transitionsPaused);
        Click<CScenesWnd>(scene);
        Advance(2100);
        Title("Slider", "Pause");
        return mapper->project.playback.transitionsPaused;
    };
    // A cut has nothing to halt, yet the second press must end the pause and not begin another.
    Content().transitions.At(0)->duration = 0;
    EXPECT_FALSE(pauseFor(Blue)) << "during a cut";
    Content().transitions.At(0)->duration = 2000;
    // A time line lets transitions run in spite of the pause. Here too the fade is over when the
    // second press comes.
    SpTimeLine command;
    command.play = true;
    GetMainWnd().timeLine->OnRemoteCommand(command);
    EXPECT_FALSE(pauseFor(Red)) << "beside a time line";
}

TEST_F(Live, PauseHaltsAFadeBesideATimeLineUntilItIsPressedAgain) {
    Click<CTransitionsWnd>(0);
    Title("Slider", "Pause");  // it rests while a time line plays
    SpTimeLine command;
    command.play = true;
    GetMainWnd().timeLine->OnRemoteCommand(command);
    for (const int scene : {Blue, Red}) {
        Click<CScenesWnd>(scene);
        Advance(1000);
        // The press meets a fade that is half over. It has to halt that fade, although a pause had
        // been chosen before the time line began.
        Title("Slider", "Pause");
        Advance(2100);
        EXPECT_NEAR(scene == Blue ? qBlue(Shown(0, 0)) : qRed(Shown(0, 0)), 127, 8);
        Title("Slider", "Pause");
        // Together with the first half this is longer than the fade, so the scene must have got to
        // its end.
        Advance(1100);
        EXPECT_EQ(Shown(0, 0), scene == Blue ? kBlue : kRed);
    }
}

TEST_F(Live, EachSelectionKeepsItsTransitionAndTheTopSceneBlends) {
    // The two ranges don't overlap: 50 chooses the first transition and 150 the second, while 0
    // lies in neither and leaves the choice alone.
    Content().transitions.At(0)->triggers.dmxIn = {0, 0, 0, 10, 99, CDmxTrigger::Scale};
    Content().transitions.At(1)->triggers.dmxIn = {0, 0, 0, 100, 199, CDmxTrigger::Scale};
    SendDmx(0, 50);
    ASSERT_EQ(Choices().Transition(), Content().transitions.At(0)) << "the other's range is left alone";
    Click<CScenesWnd>(Red);
    DrawBand({0, 0, 5, 5});
    // A band is chosen now, so this transition belongs to it and the whole wall keeps the first
    // one.
    SendDmx(0, 150);
    Click<CScenesWnd>(Blue);
    Advance(2100);

    auto &modes = The<CBlendModesWnd>();
    // The first click on the mode lets red through below blue, which gives magenta. The second
    // takes it back, and blue covers red again.
    for (const QRgb expected : {qRgb(255, 0, 255), kBlue}) {
        QTest::mouseClick(&modes, Qt::LeftButton, {}, modes.ButtonRect(9).center());
        SendDmx(0, 0);
        EXPECT_EQ(Shown(1, 1), expected);
    }
    QTest::mouseClick(&The<CMatrixView>(), Qt::LeftButton, {}, {1, 1});
    // The click leaves the band, and the transition that was chosen for the whole wall is back.
    EXPECT_EQ(Choices().Transition(), Content().transitions.At(0));
}

TEST_F(Live, EverySourceFiresAButtonOnceForEachPress) {
    // One button gets a trigger for each source. It starts and stops its scene in turn, so a
    // source that fired twice for one press would leave the light as it was.
    CTriggerSet &set = AddButton(Red, CTriggerEntry::Type::StartAndStop).triggers;
    set.SetShortCut("F5");
    set.midiIn = {2, 60, 64, 127, false, CMidiTrigger::Note};
    set.rs232In = "go";
    set.dmxIn = {254, 0, 100, 0, 0, CDmxTrigger::Level};
    set.saTrigger = {0, 0, 5};
    // A floating dock is a window of its own, and the key has to find its way from there as well.
    The<CDockSelectionsWnd>().setFloating(true);
    const quint8 contact[3] = {0, 0, 5};
    const std::pair<const char *, std::function<void()>> sources[] = {
        {"click", [&] { Click<CTriggersWnd>(0); }},
        {"key", [&] { QTest::keyClick(&The<CMatrixView>(), Qt::Key_F5); }},
        {"key in a floating dock", [&] { QTest::keyClick(&The<CSelectionsWnd>(), Qt::Key_F5); }},
        {"second start", [&] { mapper->HandleMessage("-F5"); }},
        {"note", [&] { emit mapper->midiIn.noteOn(2, 60, 90); }},
        {"serial", [&] { emit mapper->serial.message("go"); }},
        {"text of an interface", [&] { mapper->triggerInputs.Text("go"); }},
        {"contact", [&] { mapper->triggerInputs.Buttons(contact, false); }},
        {"DMX",
         [&] {
             // Over the threshold of 100 and back below it is one press. Without the way back the
             // next one couldn't cross it again.
             SendDmx(254, 200);
             SendDmx(254, 0);
         }},
    };
    for (const auto &[name, fire] : sources) {
        for (const QRgb expected : {kRed, kBlack}) {
            fire();
            Advance(50);
            // What a source reports may be dispatched only after a tick. The second call lets it
            // reach the frame.
            Advance(50);
            EXPECT_EQ(Shown(0, 0), expected) << name;
        }
    }

    // The dialog learns instead, and a command keeps its trigger.
    mapper->options.timeLineTriggers.go.rs232In = "stop";
    // Two notes arrive while the dialog listens, and the later one stays. The text is taken by a
    // command of the time line already, so a message box comes, for which the second answer is
    // meant.
    user.Will({[this](QDialog &dialog) {
                   emit mapper->midiIn.noteOn(2, 60, 90);
                   emit mapper->midiIn.noteOn(3, 61, 90);
                   emit mapper->serial.message("stop");
                   dialog.accept();
               },
               Press(QMessageBox::Ok)});
    Menu<CTriggersWnd>(0, "Triggers");
    // The note would have started the button's scene. While the dialog listens, it must not.
    EXPECT_EQ(Shown(0, 0), kBlack);
    EXPECT_EQ(set.midiIn.number, 61);
    // The text of the command was not taken over.
    EXPECT_EQ(set.rs232In, "");
}

TEST_F(Live, ALetterOfAnotherScriptPlaysItsOwnSceneAlone) {
    Content().scenes.At(Red)->triggers.SetShortCut("ф");
    Content().scenes.At(Blue)->triggers.SetShortCut("a");
    // Key 38 carries the Latin a and the Cyrillic ф, depending on the layout. The letter that was
    // typed has to win over the place of the key, or Blue would play too.
    mapper->triggerInputs.PressKey({QEvent::KeyPress, QChar(u'Ф').unicode(), {}, 38, 0, 0, "ф"});
    EXPECT_TRUE(mapper->project.playback.IsScenePlaying(*Content().scenes.At(Red)));
    EXPECT_FALSE(mapper->project.playback.IsScenePlaying(*Content().scenes.At(Blue)));
}

TEST_F(Live, KeysBelongToTheShowInWindowsThatHaveNoUseForThem) {
    Content().scenes.At(Red)->triggers.SetShortCut("PgDown");
    CVideoOutput output(0);
    output.ShowOutput();
    // The dimmer opens as a popup. It stays first in the list below, as an open popup would take
    // the keys meant for the other windows.
    mapper->commands[Command::Dimmer].trigger();
    QWidget *dimmer = QApplication::activePopupWidget();
    ASSERT_TRUE(dimmer);
    bool plays = false;
    // A scroll area would use this key for itself, but here it belongs to the scene. Each press
    // must turn the scene on or off, in whichever window it comes.
    for (QWidget *window : {dimmer, static_cast<QWidget *>(&output), static_cast<QWidget *>(&The<QScrollArea>())}) {
        QTest::keyClick(window, Qt::Key_PageDown);
        Advance(1000);
        plays = !plays;
        EXPECT_EQ(Shown(0, 0), plays ? kRed : kBlack) << window->metaObject()->className();
        dimmer->close();
    }
}

TEST_F(Live, AnOutputOnlyStandsInWhileItsScreenIsMissing) {
    CWindowPlaces places(qApp);
    for (const bool maximized : {false, true}) {
        VideoOutputParams &params = mapper->options.VideoOutput(0);
        // The place begins at 5000 and thus on no screen that is there. The output has to appear
        // on an existing one instead.
        params = {!maximized, true, maximized, {5000, 20, 400, 300}, VideoOutputParams::Adjust};
        CVideoOutput output(0);
        output.ShowOutput();
        ASSERT_TRUE(QTest::qWaitForWindowExposed(&output));
        EXPECT_TRUE(output.screen()->geometry().contains(output.geometry()));
        EXPECT_FALSE(output.isMaximized()) << "it would cover the program";
        output.StoreGeometry();
        // Storing must not write the makeshift place over the wanted one, which counts again when
        // the screen is back.
        EXPECT_EQ(params.rect, QRect(5000, 20, 400, 300));
    }
}

TEST_F(Live, AnOutputOfSinglePixelsGrowsWithItsMatrix) {
    mapper->options.VideoOutput(0).dvi = true;
    CVideoOutput output(0);
    output.ShowOutput();
    ASSERT_TRUE(QTest::qWaitForWindowExposed(&output));
    CMatrix &matrix = *Content().layout.matrices.At(0);
    matrix.width += 300;
    GetProject()->UpdateMatrices();
    EXPECT_TRUE(QTest::qWaitFor([&] {
        // A window gets its new size through events, so the output is refreshed until the size
        // matches the matrix, one window pixel for each of its pixels.
        output.Refresh();
        return output.size() == matrix.Size();
    }));
}

TEST_F(Live, AnOutputThatBecomesOneOfSinglePixelsStaysWhereItIs) {
    const QPoint place(300, 200);
    CMatrix &matrix = *Content().layout.matrices.At(0);
    // A window that moves when its frame goes may do so only now and then, so this is repeated.
    // Each round begins with default parameters and a framed window.
    for (int round = 0; round < 5; ++round) {
        mapper->options.VideoOutput(0) = {};
        CVideoOutput output(0);
        output.ShowOutput();
        ASSERT_TRUE(QTest::qWaitForWindowExposed(&output));
        output.setGeometry({place, QSize(400, 300)});
        ASSERT_TRUE(QTest::qWaitFor([&] { return output.geometry().topLeft() == place; }));
        QTest::mouseClick(&output, Qt::RightButton);
        ChooseInMenu("DVI");
        ASSERT_TRUE(QTest::qWaitFor([&] { return output.windowFlags().testFlag(Qt::FramelessWindowHint); }));
        // Changing the window flags hides a window and shows it anew, so it has to be awaited a
        // second time.
        ASSERT_TRUE(QTest::qWaitForWindowExposed(&output));
        matrix.width += 20;
        GetProject()->UpdateMatrices();
        ASSERT_TRUE(QTest::qWaitFor([&] {
            output.Refresh();
            return output.size() == matrix.Size();
        }));
        // Leaves the window system real time for a late move, which would otherwise come after the
        // check.
        QTest::qWait(300);
        EXPECT_EQ(output.geometry(), QRect(place, matrix.Size())) << round;
    }
}

TEST_F(Live, TheOutputOfAllMatricesKeepsItsPlaceWhenOneIsAdded) {
    const QRect placeOfAll(40, 60, 300, 200), placeOfSecond(400, 90, 220, 160);
    // The place is stored only when the window has really taken it, or an earlier geometry would
    // be kept.
    const auto place = [](CVideoOutput &output, const QRect &rect) {
        output.ShowOutput();
        ASSERT_TRUE(QTest::qWaitForWindowExposed(&output));
        output.setGeometry(rect);
        EXPECT_TRUE(QTest::qWaitFor([&] { return output.geometry() == rect; }));
        output.StoreGeometry();
    };
    // With one matrix, number 1 is the output of all of them. Once a second matrix is there, 1
    // belongs to that and 2 to all.
    CVideoOutput all(1);
    place(all, placeOfAll);
    Content().layout.matrices.Append(
        std::make_unique<CMatrix>("Second", PatchKind::Grid, QSize(4, 4), CreateRgbProfile()));
    GetProject()->UpdateMatrices();
    CVideoOutput second(1);
    place(second, placeOfSecond);
    // This window was opened as number 1 but has to store its place under 2 now, or it would
    // overwrite that of the second matrix.
    all.StoreGeometry();
    for (const auto &[number, size] : {std::pair(1, placeOfSecond.size()), std::pair(2, placeOfAll.size())}) {
        CVideoOutput again(number);
        again.ShowOutput();
        ASSERT_TRUE(QTest::qWaitForWindowExposed(&again));
        EXPECT_EQ(again.size(), size) << number;
    }
}

TEST_F(Live, AnOutputWindowSharesTheShortcutsOfTheMenus) {
    The<CDockMatrixViewWnd>().switchVideoOutput();
    CVideoOutput *output = nullptr;
    for (QWidget *window : QApplication::topLevelWidgets()) {
        // Keeps the first output that is found. The cast gives null for other windows.
        output = output ? output : qobject_cast<CVideoOutput *>(window);
    }
    ASSERT_TRUE(output);
    output->activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(output));
    // Counts how often the command fires. The key may reach it from the output or from the main
    // window, but one press must count once.
    QSignalSpy saves(&mapper->commands[Command::Save], &QAction::triggered);
    user.Will({kCancel});
    // Making room for the dialog, the output gets another window before the key is let go.
    QTest::keyPress(output->windowHandle(), Qt::Key_S, Qt::ControlModifier);
    QTest::keyRelease(output->windowHandle(), Qt::Key_S, Qt::ControlModifier);
    EXPECT_EQ(saves.count(), 1);
}

TEST_F(Live, TheLampsShowWhatPlays) {
    // A lamp on a MIDI pad: the note is its number, and the pads below differ in nothing else.
    const auto pad = [](quint8 number) { return CMidiTrigger{0, number, 1, 127, false, CMidiTrigger::Note}; };
    std::set<int> lit;
    QObject::connect(&mapper->midiOut, &CMidiOutManager::sent, [&lit](const std::vector<unsigned char> &message) {
        // The second byte of the message is the note and the third its strength, where 0 puts the
        // lamp out. The set thus holds the lamps that are lit now.
        message[2] > 0 ? void(lit.insert(message[1])) : void(lit.erase(message[1]));
    });
    Content().scenes.At(Red)->triggers.midiOut = pad(1);
    Content().transitions.At(0)->triggers.midiOut = pad(2);
    Choices().SetCurrentTransition(nullptr);
    // Saved while nothing plays, for the case below in which another project takes over from a lit
    // lamp.
    ASSERT_TRUE(mapper->project.files.SaveNow(folder.filePath("Pads.ol4")).ok);

    Click<CScenesWnd>(Red);
    ASSERT_TRUE(mapper->project.files.SaveNow(folder.filePath("Playing.ol4")).ok);
    Title("Effects", "Release All");
    Advance(50);
    ASSERT_TRUE(mapper->filedProject.Read(folder.filePath("Playing.ol4")).ok);
    // The file was saved while Red played, so reading it starts the scene again and its lamp with
    // it. The release before had put the lamp out.
    EXPECT_EQ(lit, std::set{1}) << "it plays on as it was saved";
    Title("Effects", "Release All");
    Advance(50);
    Choices().SetCurrentTransition(nullptr);

    const std::pair<const char *, std::function<void()>> cases[] = {
        {"release", [this] { Title("Effects", "Release All"); }},
        {"another project", [this] { mapper->filedProject.Read(folder.filePath("Pads.ol4")); }},
        {"a new one", [this] { mapper->filedProject.Clear(false); }},
    };
    for (const auto &[name, act] : cases) {
        Click<CScenesWnd>(Red);
        EXPECT_EQ(lit, std::set{1}) << name;
        // Lights the second lamp too, so each case begins with both a scene and a transition that
        // are shown on the pads.
        Choices().SetCurrentTransition(Content().transitions.At(0));
        act();
        Choices().SetCurrentTransition(nullptr);
        Advance(50);
        EXPECT_EQ(lit, std::set<int>()) << name;
    }
}

TEST_F(Live, ALiveSelectionThatHasEndedGoesWhenItIsPressedThoughATimeLinePlays) {
    DrawBand({5, 5, 10, 4});
    Click<CScenesWnd>(Red);
    Click<CLiveSelectionsWnd>(0);
    Button(The<CDockTimeLineWnd>(), "Play").click();
    // The scene ends behind the back of the user. While the time line plays, the list isn't
    // tidied, so the empty selection still has its button.
    mapper->project.playback.StopEverywhere(*Content().scenes.At(Red));
    Advance(50);
    const auto &live = The<CLiveSelectionsWnd>();
    ASSERT_FALSE(live.ButtonRect(0).isNull()) << "the list rests meanwhile";
    Click<CLiveSelectionsWnd>(0);
    // A button that is gone has a null rectangle. The press itself has to remove it, without
    // waiting for the time line to stop.
    EXPECT_TRUE(live.ButtonRect(0).isNull());
}

TEST_F(Live, ATriggerButtonLightsTheLampOfASelectionThatWasAddedWhereTheUserIs) {
    int level = 0;
    // Keeps the strength of the last message, which is above 0 when the lamp was last told to
    // light up.
    QObject::connect(&mapper->midiOut, &CMidiOutManager::sent,
                     [&level](const std::vector<unsigned char> &message) { level = message[2]; });
    DrawBand({5, 5, 10, 4});
    Title("Selections", "Add");
    Content().selections.At(0)->triggers.midiOut = {0, 3, 1, 127, false, CMidiTrigger::Note};
    AddButton(Red, CTriggerEntry::Type::Start);
    Click<CTriggersWnd>(0);
    EXPECT_GT(level, 0);
}

TEST_F(Live, TheFirstScenesKeepTheirPlacesWhenTheListGetsLong) {
    CScenesWnd &panel = The<CScenesWnd>();
    std::vector<QRect> places;
    // Goes on until the panel is higher than the area that shows it, which is when a scroll bar
    // would come and could push the buttons about.
    for (int scenes = Content().scenes.Count(); panel.height() <= panel.parentWidget()->height(); ++scenes) {
        // Ends the loop if the panel never grows.
        ASSERT_LT(scenes, 100);
        panel.AddScene();
        QCoreApplication::processEvents();
        for (size_t i = 0; i < places.size(); ++i) {
            EXPECT_EQ(panel.ButtonRect(int(i)), places[i]) << "of " << scenes + 1;
        }
        // Each round adds the place of one more button and then holds all places noted so far
        // against the next layout.
        places.push_back(panel.ButtonRect(int(places.size())));
    }
}

TEST_F(Live, ScenesInTurnNeverEndInTheDark) {
    CTriggerSet *sets[] = {&Content().scenes.At(Red)->triggers, &Content().scenes.At(Blue)->triggers};
    // Both scenes get a trigger of each kind, and the two differ just in the number or the key, so
    // every source can name either of them.
    for (int i = 0; i < 2; ++i) {
        sets[i]->SetShortCut(i == 0 ? "F5" : "F6");
        sets[i]->midiIn = {2, quint8(60 + i), 64, 127, false, CMidiTrigger::Note};
        sets[i]->rs232In = QString::number(i);
        sets[i]->saTrigger = {0, 0, quint8(5 + i)};
    }
    const std::pair<const char *, std::function<void(int)>> sources[] = {
        {"click", [&](int i) { Click<CScenesWnd>(Red + i); }},
        {"key", [&](int i) { QTest::keyClick(&The<CMatrixView>(), i == 0 ? Qt::Key_F5 : Qt::Key_F6); }},
        {"note", [&](int i) { emit mapper->midiIn.noteOn(2, 60 + i, 90); }},
        {"serial", [&](int i) { emit mapper->serial.message(QString::number(i)); }},
        {"contact",
         [&](int i) {
             const quint8 contact[3] = {0, 0, quint8(5 + i)};
             mapper->triggerInputs.Buttons(contact, false);
         }},
    };
    for (const bool onOff : {true, false}) {
        sets[0]->onOff = sets[1]->onOff = onOff;
        for (const auto &[name, fire] : sources) {
            // Each press brings the one that isn't on top. It has to replace the other in one go,
            // so the light is never black between them.
            for (const int i : {0, 1, 0, 1, 0}) {
                fire(i);
                Advance(25);  // what an interface reports is dispatched after the tick
                Advance(25);
                EXPECT_EQ(Shown(0, 0), i == 0 ? kRed : kBlue) << name;
            }
            // Each source begins with nothing playing, as the last press of the one before has
            // left Red on.
            mapper->project.playback.QueueReleaseAll();
            Advance(25);
        }
    }

    // A held note and a fader switch theirs on and off, however often they say so.
    CTriggerSet &red = *sets[0];
    using Message = void (CMidiInManager::*)(uchar, uchar, uchar);
    // A note has separate messages for down and up, a controller uses the same one for both. The
    // values repeat themselves, so a scene that toggled at each message would be found out.
    const std::tuple<int, Message, Message, std::vector<int>> held[] = {
        {CMidiTrigger::Note, &CMidiInManager::noteOn, &CMidiInManager::noteOff, {90, 90, 0, 0, 90, 0}},
        {CMidiTrigger::Controller,
         &CMidiInManager::controlChange,
         &CMidiInManager::controlChange,
         {63, 64, 100, 110, 100, 0}}};
    red.autoRelease = true;
    // With the lower end of 64 this makes a window: 63 is still too low, 110 already too high, and
    // both mean off.
    red.midiIn.high = 100;
    for (const auto &[kind, up, down, values] : held) {
        red.midiIn.kind = kind;
        for (const int value : values) {
            (mapper->midiIn.*(value > 0 ? up : down))(2, 60, uchar(value));
            Advance(50);
            EXPECT_EQ(Shown(0, 0), value >= 64 && value <= 100 ? kRed : kBlack) << kind << " " << value;
        }
    }

    // A level holds its scene: more of it changes nothing, also while the scene goes.
    sets[1]->dmxIn = {0, 0, 100, 0, 0, CDmxTrigger::Level};
    Click<CTransitionsWnd>(0);
    // Both levels lie above the threshold of 100. The second must not count as another press and
    // stop the scene.
    SendDmx(0, 200);
    SendDmx(0, 210);
    Advance(2000);
    EXPECT_EQ(Shown(0, 0), kBlue);
    SendDmx(0, 90);
    SendDmx(0, 80);
    Advance(500);
    // About 550 of 2000 ms have passed since the level fell below 100. The second, lower level
    // must neither start the fade anew nor turn it round.
    EXPECT_NEAR(qBlue(Shown(0, 0)), 190, 10) << "it fades out";
    // The level rises again while the scene is still on its way out, and has to bring it back.
    SendDmx(0, 110);
    Advance(2000);
    EXPECT_EQ(Shown(0, 0), kBlue);
}

TEST_F(Live, TheCalendarStartsAndStopsThoughTheButtonStillFlashes) {
    CTimeTrigger &calendar = AddButton(Red, CTriggerEntry::Type::StartAndStop).timeTrigger;
    user.Will({[](QDialog &dialog) {
        OpenTab(dialog, "Time");
        Button(dialog, "Start schedule :").click();
        Button(dialog, "Repeat every year").click();
        auto &months = Called<CSaPieChartSelector>(dialog, "months");
        QTest::mouseClick(&months, Qt::LeftButton, {}, PlaceIn(months, 0.9, 0.55));  // April begins at the right
        auto &days = Control<CSaDaySelector>(dialog);
        // The first click sets the day of the start, the square switches over to the end, and the
        // last one sets that day. The order matters, since both are chosen on the same field.
        for (const QRect &place :
             {CSaDaySelector::DayRect(24), CSaDaySelector::SquareOf(false), CSaDaySelector::DayRect(4)}) {
            QTest::mouseClick(&days, Qt::LeftButton, {}, place.center());
        }
        dialog.accept();
    }});
    Menu<CTriggersWnd>(0, "Triggers");
    // The months begin with 0, so index 3 is April, which the click has switched off, and March is
    // still on.
    EXPECT_EQ(std::tuple(calendar.months[2], calendar.months[3], calendar.dayStart, calendar.dayStop),
              std::tuple(true, false, 24, 4));

    calendar.repeat = false;
    calendar.hasEnd = true;
    for (const bool isLitByHand : {false, true}) {
        // Each pass has a day of its own, so the second schedule hasn't run yet when its turn
        // comes.
        const QDateTime start({2040, 5, isLitByHand ? 2 : 1}, {20, 0});
        calendar.startDate = calendar.endDate = start.date();
        calendar.startTime = start.time();
        calendar.endTime = start.time().addSecs(60);
        // One second before the start, at the start, and when the minute is over.
        for (const auto &[seconds, expected] : {std::pair(-1, kBlack), {0, kRed}, {60, kBlack}}) {
            The<CDockTriggersWnd>().player.CheckCalendars(start.addSecs(seconds));
            Advance(25);
            EXPECT_EQ(Shown(0, 0), expected) << seconds;
            if (isLitByHand && seconds < 0) {
                // The button is pressed a second early. As it stops what it has started, a start
                // by the calendar that merely pressed it again would turn the light off.
                Click<CTriggersWnd>(0);
                EXPECT_EQ(Shown(0, 0), kRed);
            }
        }
    }
}

TEST_F(Live, AProjectThatComesLatePlaysWhatItsCalendarHasBegun) {
    CTimeTrigger &calendar = AddButton(Red, CTriggerEntry::Type::Start).timeTrigger;
    // Began an hour ago and ends in another one, by the real clock, since here the program itself
    // looks at the time.
    const QDateTime start = QDateTime::currentDateTime().addSecs(-3600), end = start.addSecs(7200);
    calendar.hasStart = calendar.hasEnd = true;
    std::tie(calendar.startDate, calendar.startTime) = std::pair(start.date(), start.time());
    std::tie(calendar.endDate, calendar.endTime) = std::pair(end.date(), end.time());
    const QString path = folder.filePath("House.ol4");
    // Saving runs in the background. Wait has to follow, or the file might not be complete when it
    // is looked for.
    mapper->project.files.Save(path, {}, {}, true);
    ASSERT_TRUE(mapper->project.files.Wait().ok);

    // With nothing unsaved, opening can go on without a question, which nobody here would answer.
    mapper->state.changes.SetSaved();
    mapper->file.OpenFirst({});
    Advance(1000);
    mapper->file.OpenWhenItComes(path);
    // The program looks for the file at intervals. Ten milliseconds spare the test the usual wait.
    mapper->file.findChild<QTimer *>()->setInterval(10);
    ASSERT_TRUE(QTest::qWaitFor([&] { return mapper->file.Path() == path; }, kPatienceMs));
    Advance(1050);
    EXPECT_EQ(Shown(0, 0), kRed);
    EXPECT_FALSE(mapper->state.changes.HasUnsaved()) << "nobody has changed anything";
}

TEST_F(Live, ScenesOfTheCalendarLieAfterARestartWhereTheyLayBefore) {
    // Saves what plays, opens the file again as a start of the program would, and then asks for
    // the light at the given time. During the opening nobody can answer questions, which the guard
    // tells the program.
    const auto restart = [&](int day, int hour) {
        const QString path = folder.filePath("House.ol4");
        mapper->project.files.Save(path, {}, {}, true);
        EXPECT_TRUE(mapper->project.files.Wait().ok);
        const CUnattended unattended;
        mapper->file.OpenFirst(path);
        return ShownAt(day, hour);
    };
    AddSchedule(Red, 10, 22);
    EXPECT_EQ(ShownAt(1, 10), kRed);
    Click<CScenesWnd>(Blue);
    // Blue was clicked after the schedule had begun at 10, so at 12 on the same day it still lies
    // above Red.
    EXPECT_EQ(restart(1, 12), kBlue) << "a hand has played it over the other one";
    // On the next day the schedule has begun again at 10, later than the click, so now Red lies
    // above.
    EXPECT_EQ(restart(2, 11), kRed) << "it has begun anew since";

    CTimeTrigger &summer = Content().triggerButtons.At(0)->timeTrigger;
    summer.repeat = false;
    summer.hasEnd = true;
    summer.endDate = {2040, 8, 31};
    Click<CScenesWnd>(Blue);
    EXPECT_EQ(restart(3, 9), kRed) << "it lights each day";

    AddSchedule(Blue, 14, 20);
    EXPECT_EQ(ShownAt(3, 14), kBlue);
    mapper->project.playback.StopEverywhere(*Content().scenes.At(Red));
    // Both schedules are running at 15. Blue began at 14 and Red at 10, so Blue comes out on top,
    // although Red is started afresh here.
    EXPECT_EQ(restart(3, 15), kBlue) << "the one that begins later lies on top";
}

TEST_F(Live, AScheduleThatEndedDuringAPowerCutHasEndedWhatAHandHadStartedBeforeIt) {
    const QString path = folder.filePath("House.ol4");
    AddSchedule(Red, 10, 18);
    mapper->project.files.Save(path, {}, {}, true);
    ASSERT_TRUE(mapper->project.files.Wait().ok);
    const CUnattended unattended;
    mapper->file.OpenFirst(path);
    // Changes are now saved by themselves, at a short interval, so the file follows what plays
    // without a command.
    mapper->options.autoSave = true;
    mapper->file.findChild<QTimer *>()->setInterval(10);
    const auto isSaved = [this] { return !mapper->state.changes.HasUnsaved(); };

    EXPECT_EQ(ShownAt(1, 9), kBlack);
    Click<CScenesWnd>(Red);
    ASSERT_TRUE(QTest::qWaitFor(isSaved, kPatienceMs));
    // The scene plays already when its schedule begins. From here on it belongs to the calendar
    // too.
    EXPECT_EQ(ShownAt(1, 10), kRed);
    // There is a change that the file lacks, but none that a user would have to be asked about.
    EXPECT_FALSE(mapper->state.changes.HasUnsavedWork()) << "nobody is asked about what the calendar does";
    ASSERT_TRUE(QTest::qWaitFor(isSaved, kPatienceMs));
    // Opening the file without any farewell stands for the power cut: what counts is just what was
    // saved by itself.
    mapper->file.OpenFirst(path);
    // The end at 18 was missed. The scene was on when the file was saved, but it must not come
    // back after its time.
    EXPECT_EQ(ShownAt(1, 20), kBlack);
}

TEST_F(Live, TheButtonEditorTakesClicksAndCancelForgetsWhatIsGone) {
    DrawBand({0, 0, 5, 5});
    Title("Selections", "Add");
    Click<CSelectionsWnd>(0);
    CTriggerButtonData &other = AddButton(Blue, CTriggerEntry::Type::Start);
    CTriggerButtonData &button = AddButton(BlackOut, CTriggerEntry::Type::Stop);
    Menu<CTriggersWnd>(1, "Edit");
    auto &editor = The<CEditTriggerDlg>();
    // While the editor is open, another project can't be opened, since the button being edited
    // would vanish with the old one.
    EXPECT_FALSE(mapper->commands[Command::Open].isEnabled());
    // Refusing the import leaves the entry as it was, and agreeing takes over the scene of the
    // other button.
    for (const auto &[answer, scene] : {std::pair(QMessageBox::No, BlackOut), {QMessageBox::Yes, Blue}}) {
        user.Will({Press(answer)});
        Button(editor, "Import").click();
        ChooseInMenu(other.name);
        EXPECT_EQ(button.entries[0].scene, Content().scenes.At(scene));
    }
    auto &tabs = Find<CTabsWnd>(editor);
    // One tab's width to the right of the first is the place that adds an entry.
    QTest::mouseClick(&tabs, Qt::LeftButton, {}, tabs.TabRect(0).center() + QPoint(tabs.TabRect(0).width(), 0));
    // Clicks in the panels now fill in the new entry: its scene, its selection and, with the right
    // button, the transition for fading out. Nothing may play by this.
    Click<CScenesWnd>(Red);
    Click<CSelectionsWnd>(0);
    Click<CTransitionsWnd>(1, Qt::RightButton);
    EXPECT_FALSE(mapper->project.playSlots.HasItems());
    Find<CSizeButton>(editor).sizeCode = 3;
    // The editor isn't modal, so the answer is carried out on it directly and not kept for a
    // dialog to come.
    TypeAndAccept("Both")(editor);
    EXPECT_TRUE(mapper->commands[Command::Open].isEnabled());
    ASSERT_EQ(button.entries.size(), 2u);
    // The import copied the entry, so adding one here leaves the other button with its single one.
    EXPECT_EQ(std::tuple(button.name, button.look.size, other.entries.size()), std::tuple("Both", 3, 1u));
    EXPECT_EQ(button.entries[1].fadeOut, Content().transitions.At(1));

    Menu<CTriggersWnd>(1, "Edit");
    Click<CScenesWnd>(BlackOut);
    // The transition goes while the editor is open. Cancelling brings back the old entries, but
    // the pointer to what no longer exists must be null and not return with them.
    mapper->project.editing.RemoveTransition(1);
    The<CEditTriggerDlg>().reject();
    EXPECT_EQ(button.entries[1].fadeOut, nullptr);
    Click<CTriggersWnd>(1);
    // The first entry plays Blue on the whole wall, the second Red on the cells 0 to 4. The click
    // on BlackOut was forgotten with the cancel.
    EXPECT_EQ(std::vector({Shown(1, 1), Shown(20, 20)}), std::vector({kRed, kBlue}));
    EXPECT_TRUE(mapper->project.playback.IsScenePlaying(*Content().scenes.At(Blue))) << "the panel shows all matrices";

    user.Will({TypeAndAccept("Renamed"), Press(QMessageBox::Yes)});
    Menu<CTriggersWnd>(0, "Rename");
    Menu<CTriggersWnd>(1, "Remove");
    Advance(1100);  // its flash ends without it
    ASSERT_EQ(Content().triggerButtons.Count(), 1);
    EXPECT_EQ(other.name, "Renamed");
}

TEST_F(Live, AnotherButtonOrASaveKeepsWhatTheButtonEditorShows) {
    AddButton(Red, CTriggerEntry::Type::Start);
    AddButton(Blue, CTriggerEntry::Type::Start);
    const OwnedList<CTriggerButtonData> &buttons = Content().triggerButtons;
    // The panel of the editor is looked up at each call, because another button may have come into
    // it meanwhile.
    const auto type = [this](const QString &name) {
        Find<QLineEdit>(The<CEditTriggerDlg>()).setText(name);
        Find<CSizeButton>(The<CEditTriggerDlg>()).sizeCode = 3;
    };
    Menu<CTriggersWnd>(0, "Edit");
    type("First");
    // The press on another button moves the editor there. What was typed for the first one has to
    // be taken over first.
    Click<CTriggersWnd>(1);
    EXPECT_EQ(std::pair(buttons.At(0)->name, buttons.At(0)->look.size), std::pair(QString("First"), 3));
    // The first button has grown, so the panel must have been laid out again.
    EXPECT_FALSE(The<CTriggersWnd>().ButtonRect(0).intersects(The<CTriggersWnd>().ButtonRect(1)));

    type("Second");
    user.Will({TypeAndAccept(folder.filePath("Evening"))});
    // Saving takes in what the editor shows. The cancel after it goes back to that state and not
    // to the one from before the editor was opened.
    mapper->commands[Command::Save].trigger();
    type("Third");
    The<CEditTriggerDlg>().reject();
    EXPECT_EQ(buttons.At(1)->name, "Second");
    // No answer has been prepared. A question about unsaved changes would have nobody to close it.
    mapper->HandleMessage(folder.filePath("Evening.ol4"));  // nothing is left to ask for
    EXPECT_EQ(buttons.At(1)->name, "Second");
}

TEST_F(Live, EscapeAndTheCrossAskBeforeAnEditorLosesWork) {
    DrawBand({0, 0, 5, 5});
    Title("Selections", "Add");
    AddButton(Red, CTriggerEntry::Type::Start);
    struct Editor {
        std::function<void()> open;
        // A reference to the name in the project, so the loop sees at once what an editor has
        // written.
        QString &name;
    };
    const Editor editors[] = {{[this] { Menu<CSelectionsWnd>(0, "Edit"); }, Content().selections.At(0)->name},
                              {[this] { Menu<CTransitionsWnd>(0, "Edit"); }, Content().transitions.At(0)->name},
                              {[this] { Menu<CTriggersWnd>(0, "Edit"); }, Content().triggerButtons.At(0)->name}};
    for (const Editor &editor : editors) {
        const QString before = editor.name;
        for (const bool byKey : {true, false}) {
            const auto leave = [byKey](QDialog &dialog) {
                Find<QLineEdit>(dialog).setText("Mine");
                // The cast gives both branches the same type, void.
                byKey ? QTest::keyClick(&dialog, Qt::Key_Escape) : void(dialog.close());
            };
            for (const auto answer : {QMessageBox::No, QMessageBox::Yes}) {
                // The answer Yes of an earlier pass has left its name behind.
                editor.name = before;
                // Compared by address. The first two editors block until they are closed, so how
                // to leave them must be prepared before they open; the last one returns at once
                // and is left afterwards.
                const bool isModal = &editor != &editors[2];
                if (isModal) {
                    user.Will({leave});
                }
                user.Will({Press(answer)});
                editor.open();
                if (!isModal) {
                    leave(The<CEditTriggerDlg>());
                }
                // Yes keeps the typed name and No gives it up, whether the editor was left by the
                // key or by its cross.
                EXPECT_EQ(editor.name, answer == QMessageBox::Yes ? "Mine" : before) << byKey;
            }
        }
    }
}

TEST_F(Live, ReturnKeepsWhatWasToBeRemovedOrReplaced) {
    DrawBand({0, 0, 5, 5});
    Title("Selections", "Add");
    // Another band is current, so saving it over the stored selection would change something.
    DrawBand({0, 0, 9, 9});
    AddButton(Red, CTriggerEntry::Type::Start);
    Content().layout.matrices.At(0)->name = "Wall";
    Content().scenes.At(Red)->layers[0]->name = "Glow";
    QImage shape(4, 4, QImage::Format_RGB32);
    shape.fill(Qt::red);
    ASSERT_TRUE(shape.save("shape.png") && mapper->project.editing.AddCustomShape("shape.png", {}, 0));
    auto &timeLine = The<CDockTimeLineWnd>();
    Content().timeLines.timeLines[0].name = "Show";
    // The tab bar has to take over the new name, which the question is to mention.
    timeLine.ProjectLoaded(false);
    // The name that the question must contain, and the command that leads to it.
    const struct {
        QString name;
        std::function<void()> remove;
    } commands[] = {
        {"Red", [this] { Menu<CScenesWnd>(Red, "Remove"); }},
        {"Selection #1", [this] { Menu<CSelectionsWnd>(0, "Remove"); }},
        {"Selection #1", [this] { Menu<CSelectionsWnd>(0, "Save"); }},
        {Content().transitions.At(0)->name, [this] { Menu<CTransitionsWnd>(0, "Remove"); }},
        {"Trigger #1", [this] { Menu<CTriggersWnd>(0, "Remove"); }},
        {"Wall", [this] { mapper->matrixCommands->RemoveMatrix(0); }},
        {"Show", [&] { timeLine.TabBar().CloseTab(0, true); }},
        {"Custom shape #1",
         [this] {
             Title("Selections", "Shape");
             auto &shapes = Find<OLButtonsWnd>(The<CDockSelectionsWnd>());
             QTest::mousePress(&shapes, Qt::RightButton, {}, shapes.ButtonRect(CShapes::kBuiltIn).center());
             ChooseInMenu("Remove");
         }},
        {"Glow",
         [this] {
             Menu<CScenesWnd>(Red, "Edit");
             The<CEditSceneDlg>().findChild<CTabsWnd *>()->CloseTab(0, true);
         }},
    };
    // The whole project as bytes of a file, so that a loss anywhere in it shows, and not just in
    // the list concerned.
    const auto present = [this] {
        const QString file = folder.filePath("Present.ol4");
        EXPECT_TRUE(mapper->project.files.SaveNow(file).ok);
        QFile written(file);
        EXPECT_TRUE(written.open(QIODevice::ReadOnly));
        return written.readAll();
    };
    const QByteArray before = present();
    for (const auto &command : commands) {
        // Return presses the default button of the box, which must be the one that changes
        // nothing.
        user.Will({[&command](QDialog &box) {
            EXPECT_TRUE(static_cast<QMessageBox &>(box).text().contains(command.name)) << command.name.toStdString();
            QTest::keyClick(&box, Qt::Key_Return);
        }});
        command.remove();
        // Compared inside EXPECT_TRUE, so that a failure tells the name and not the contents of
        // two files.
        EXPECT_TRUE(present() == before) << command.name.toStdString();
    }
    EXPECT_FALSE(mapper->project.shapes.At(CShapes::kBuiltIn).isNull());
}

TEST_F(Live, BeatsStepTheScenesAndKeepTheirTempo) {
    auto pattern = std::make_unique<C2DMatrixEffect>();
    pattern->beatMode = BeatMode::Beat;
    Content().scenes.At(Red)->layers[0] = std::move(pattern);
    Click<CScenesWnd>(Red);
    auto &dock = The<CDockBPMWnd>();
    const QSignalSpy beats(&dock.beats, &CBeatControl::beat);
    auto &tempo = The<CBeatFrequencyCtrl>();
    Button(dock, "Manual").click();
    tempo.setValue(128);
    QTest::keyClick(mapper.get(), Qt::Key_U);
    // At 128 beats a minute one comes every 468.75 ms, which falls between the ticks of 25 ms. The
    // 128th is due at 60000 ms and the next at 60468.75, so 60100 ms must give exactly 128.
    for (int ms = 0; ms < 60100; ms += 25) {
        dock.AdvanceTime(25);
    }
    EXPECT_EQ(beats.count(), 128) << "its period is no whole number of ticks";

    qint64 clock = 0;
    // The taps are measured with this clock, which the test moves by itself, so the tempo doesn't
    // depend on how fast the test runs.
    dock.beats.now = [&clock] { return clock; };
    const QImage &frame = mapper->project.frames.frameImages[0];
    for (int tap = 0; tap < 4; ++tap) {
        const QImage before = frame.copy();
        QTest::mouseClick(&The<CBPMButton>(), Qt::LeftButton);
        // Taps 600 ms apart make 60000 / 600 = 100 beats a minute.
        clock += 600;
        Advance(25);
        const QImage stepped = frame.copy();
        Advance(575);
        // The tap steps the pattern at once, and the rest of the 600 ms brings no second step: a
        // beat of the tempo just found must not come on top of the taps.
        EXPECT_TRUE(stepped != before && frame == stepped) << tap;
    }
    EXPECT_EQ(tempo.value(), 100);
    // With no more taps the tempo falls to 0, while the one that was found stays in the options
    // for the next start.
    Advance(4000);
    EXPECT_EQ(tempo.value(), 0);
    CBeatControl afterRestart;
    EXPECT_EQ(std::pair(afterRestart.Source(), mapper->options.beat.bpm), std::pair(kBpmManual, 100));

    mapper->options.beatTriggers.slider.SetShortCut("T");
    mapper->options.beatTriggers.slider.value = 90;
    // The shortcut sets its value of 90, and pressed again it sets 0.
    for (const int expected : {90, 0}) {
        QTest::keyClick(mapper.get(), Qt::Key_T);
        EXPECT_EQ(std::pair(tempo.value(), dock.beats.Source()), std::pair(expected, kBpmManual));
    }

    mapper->options.beatTriggers.onOff.SetShortCut("U");
    for (int press = 0; press < 2; ++press) {
        const bool wasOn = mapper->options.beat.enabled;
        // The key switches the beat without any setting. Given as a shortcut as well, it still has
        // to count once.
        QTest::keyClick(mapper.get(), Qt::Key_U);
        EXPECT_NE(mapper->options.beat.enabled, wasOn) << "its own key doesn't switch it twice";
    }

    const int before = beats.count();
    // Both kinds of beat come for each of the two sources, but just the chosen one counts. That
    // makes two beats and not four.
    for (const char *source : {"Midi Time Clock", "Timeline"}) {
        Button(dock, source).click();
        emit mapper->midiIn.timeClock();
        mapper->Beat(kBpmTimeLine);
    }
    EXPECT_EQ(beats.count(), before + 2);

    QTest::keyClick(mapper.get(), Qt::Key_U);
    Button(dock, "FFT").click();
    QCoreApplication::processEvents();
    auto &graph = The<CSpectrograph>();
    // The drag ends far outside the graph, on its right. The upper frequency has to stop at 4000
    // Hz, and the lower one stays below it.
    Drag(&graph, {graph.width() / 10, 5}, {2 * graph.width(), 5});
    EXPECT_EQ(mapper->options.beat.highHz, 4000);
    EXPECT_NEAR(mapper->options.beat.lowHz, 3240, 40);
}

TEST_F(Live, RemoteControlsPlayAndHearAndNonsenseChangesNothing) {
    AddButton(Blue, CTriggerEntry::Type::Start);
    The<CScenesWnd>().AddColorPicker();
    // A reference to the option, so the dialog below can change the address while the server runs.
    QString &address = mapper->options.localAddresses.remoteServer = LoopbackAddress(3);
    mapper->commands[Command::RemoteServer].trigger();
    ASSERT_EQ(mapper->commands[Command::RemoteServer].text(), Translate(Text::StopSmartphonesServer));
    user.Will({[&address](QDialog &options) {
        address = LoopbackAddress();  // as its lists do; the running server follows
        options.accept();
    }});
    mapper->commands[Command::Options].trigger();
    QUdpSocket client;
    ASSERT_TRUE(client.bind(QHostAddress(LoopbackAddress(2)), kSpClientPort));
    const auto say = [&client](const QByteArray &text) {
        client.writeDatagram(text, QHostAddress(LoopbackAddress()), kSpServerPort);
    };
    // Lets time pass, so that the program sends, and takes one datagram at each turn. Those
    // without the text are dropped; with none waiting, the read gives a negative number.
    const auto hears = [&](const char *text) {
        return QTest::qWaitFor(
            [&] {
                Advance(25);
                QByteArray datagram(2000, 0);
                return client.readDatagram(datagram.data(), datagram.size()) > 0 && datagram.contains(text);
            },
            kPatienceMs);
    };
    const auto shows = [this](QRgb color) {
        // The comma lets a tick pass before each look at the frame.
        return QTest::qWaitFor([&] { return Advance(25), Shown(0, 0) == color; }, kPatienceMs);
    };
    say(R"({"typ":25})");
    say(R"({"typ":6})");
    ASSERT_TRUE(hears(R"("n":"Trigger #1","id":1)"));
    say(R"({"typ":20})");

    for (const char *type : {"8", "9"}) {
        // Numbers begin with 1, so 0 is too low, and 5 lies behind the four scenes and the one
        // button. The lowest int can't be made smaller by one, and the last three are no int at
        // all.
        for (const char *id : {"0", "5", "-2147483648", "1e99", "\"x\"", "[]"}) {
            say(QByteArray(R"({"typ":)") + type + R"(,"content":{"s":true,"id":)" + id + "}}");
        }
    }
    say("{\"typ\":8,\"content\":{\xFF");
    say(R"({"typ":23,"content":7})");
    // Datagrams are handled in turn, so once this last one has shown its effect, the bad ones
    // before it have been dealt with. Only then does it mean something that nothing plays.
    say(R"({"typ":11,"content":{"dim":-5}})");
    ASSERT_TRUE(QTest::qWaitFor([this] { return mapper->project.masterDimmer == 0; }, kPatienceMs));
    EXPECT_FALSE(mapper->project.playSlots.HasItems());
    const auto dimmerIs = [this](int percent) {
        return QTest::qWaitFor([&] { return mapper->project.masterDimmer == percent; }, kPatienceMs);
    };
    // The remote side has 50 as its middle and the program 100, so the value counts double: 30
    // becomes 60.
    say(R"({"typ":11,"content":{"dim":50}})");
    EXPECT_TRUE(dimmerIs(100)) << "the middle is neutral";
    say(R"({"typ":11,"content":{"bo":true,"hold":true,"dim":30}})");
    EXPECT_TRUE(hears(R"("bo":true,"next":false,"prev":false,"white":false,"hold":false,"dim":30)"))
        << "the client would show a pause that the mapper doesn't have";
    // The blackout wins over the 30 sent along with it.
    EXPECT_TRUE(dimmerIs(0));
    say(R"({"typ":11,"content":{"dim":30}})");
    EXPECT_TRUE(dimmerIs(60));
    say(R"({"typ":12,"content":{"univ":0,"chan":5,"level":99,"s":true}})");
    EXPECT_TRUE(hears(R"({"typ":13,"content":{"universe":0,"channels":[]}})")) << "no channel is held here";

    // Scene 2 of the remote side is the one at index 1, as its numbers are one higher.
    say(R"({"typ":8,"content":{"id":2,"s":true}})");
    EXPECT_TRUE(shows(kRed));
    say(R"({"typ":9,"content":{"id":1,"s":true}})");
    EXPECT_TRUE(shows(kBlue));
    // A part of a colour beyond 255 is brought down to 255 and doesn't wrap round.
    say(R"({"typ":10,"content":{"color":{"r":0,"g":999,"b":0},"s":true}})");
    EXPECT_TRUE(shows(qRgb(0, 255, 0)));
    const QByteArray colorOff = R"({"typ":10,"content":{"color":{"r":0,"g":0,"b":0},"s":false}})";
    say(colorOff);
    EXPECT_TRUE(shows(kBlue));
    // The number of the last scene, which is the colour picker that was added above. It shows the
    // green from before, as the zeros sent when it was turned off are not taken as black.
    say(R"({"typ":8,"content":{"s":true,"id":)" + QByteArray::number(mapper->project.content.scenes.Count()) + "}}");
    EXPECT_TRUE(shows(qRgb(0, 255, 0))) << "the colour counts only while it is on";
    say(colorOff);
    EXPECT_TRUE(shows(kBlue));

    Click<CScenesWnd>(BlackOut);
    EXPECT_TRUE(hears(R"({"typ":8,"content":{"id":1,)"));
    mapper->project.masterDimmer = 73;
    // Half of 73 is 36.5, which is sent as 37.
    EXPECT_TRUE(hears(R"("dim":37)"));
    say(R"({"typ":11,"content":{"bo":true,"dim":37}})");
    EXPECT_TRUE(dimmerIs(0));
    say(R"({"typ":11,"content":{"dim":37}})");
    // Twice 37 would be 74. The same 37 coming back after the blackout has to restore the value
    // that it stood for.
    EXPECT_TRUE(dimmerIs(73)) << "and not what it was rounded to";
    mapper->commands[Command::RemoteServer].trigger();
    EXPECT_FALSE(mapper->remote.IsRunning());
}

TEST_F(Live, TheShortcutsDialogEditsItsRows) {
    user.Will({[](QDialog &dialog) {
                   OpenTab(dialog, "Effects");
                   auto &table = Control<QTableView>(dialog);
                   // Only one answer for a triggers dialog is prepared, and row 2 needs it. The
                   // click on row 0 leaves its cell empty.
                   for (const int row : {0, 2}) {
                       const QModelIndex cell = table.model()->index(row, 1);
                       QTest::mouseClick(table.viewport(), Qt::LeftButton, {}, table.visualRect(cell).center());
                       EXPECT_EQ(cell.data().toString(), row == 0 ? "" : "F7");
                   }
                   dialog.accept();
               },
               [](QDialog &triggers) {
                   OpenTab(triggers, "Shortcuts");
                   QTest::keyClick(&triggers, Qt::Key_F7);
                   triggers.accept();
               }});
    mapper->commands[Command::ShortCuts].trigger();
    // A second start of the program passes the key on like this, so the new shortcut must already
    // be in force for the scene.
    mapper->HandleMessage("-F7");
    Advance(25);
    EXPECT_EQ(Shown(0, 0), kRed);
}

TEST(ShortcutScripts, StartTheProgramWhateverItsFolderIsCalled) {
    const QTemporaryDir folder;
    // Quotes, a blank and a dollar sign with brackets all mean something to a shell, so the
    // scripts have to quote the path with care.
    const QString program = folder.filePath("it's $(x) \"here\"");
    // The program is a link to echo, which prints its arguments and so shows what the script hands
    // over. The folder a/b doesn't exist yet and has to be made.
    ASSERT_TRUE(QFile::link("/bin/echo", program) && WriteShortcutScripts(folder.filePath("a/b"), program));
    EXPECT_EQ(QDir(folder.filePath("a/b")).entryList(QDir::Files).size(), 48);
    QProcess script;
    script.start(folder.filePath("a/b/Z.sh"), QStringList());
    ASSERT_TRUE(script.waitForFinished(kPatienceMs));
    // The script for a key passes that key with a dash before it, the form that HandleMessage
    // takes from a second start.
    EXPECT_EQ(script.readAllStandardOutput(), "-Z\n");
    // Z.sh is a file, so no folder can be made below it, and the failure has to be reported.
    EXPECT_FALSE(WriteShortcutScripts(folder.filePath("a/b/Z.sh/below"), program));
}
