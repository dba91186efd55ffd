/*
 * Sends clicks, keys, drops and ticks to docks, panels, views and outputs, then checks what comes
 * of them: colours sent to the matrix, places of buttons, the current selection, pixels of
 * recordings and output windows. The fixture is itself a test project, so scenes and matrices
 * added through its helpers are the ones the widgets work on. Where a dialog will open, its answer
 * is given ahead of the call that opens it. The last two tests do without the fixture and set up
 * their own project.
 */
#include <gtest/gtest.h>

#include <QCheckBox>
#include <QDropEvent>
#include <QMenu>
#include <QMimeData>
#include <QProcess>
#include <QTemporaryDir>
#include <QTest>

#include "grelmo/windows/output/video_output.h"
#include "grelmo/windows/output/video_outputs.h"
#include "grelmo/windows/scenes/dock_scenes_wnd.h"
#include "grelmo/windows/scenes/scenes_wnd.h"
#include "grelmo/windows/transitions/transitions_wnd.h"
#include "grelmo/windows/views/dock_matrix_view_wnd.h"
#include "grelmo/windows/views/matrix_view.h"
#include "grelmo/windows/views/tools/flat_view_tools.h"
#include "tests/common/support/dialog_user.h"
#include "tests/grelmo/support/test_project.h"

namespace {

constexpr int kPatienceMs = 30000;

// GoogleTest builds a new fixture for each test, so every one of these starts with a single 9 by 9
// matrix and nothing left over from the test before.
class Docks : public testing::Test, public CTestProject {
protected:
    Docks() {
        CSkinManager::Load();
        AddMatrix({9, 9}, 0);
    }

    CUser user;
};

/// The pixels of one frame, three bytes each, as FFmpeg's own program reads them.
QByteArray DecodeFrame(const QString &file, int frame) {
    QProcess ffmpeg;
    // The fps filter comes first, so the index counts steps of 40 ms from 0, whatever the file's
    // own timing. The comma inside eq() is escaped because a bare one would end the filter. With
    // "-v error" a good run prints nothing, which the check on standard error relies on.
    ffmpeg.start("ffmpeg", {"-v", "error", "-i", file, "-vf", QString("fps=25,select=eq(n\\,%1)").arg(frame),
                            "-frames:v", "1", "-f", "rawvideo", "-pix_fmt", "rgb24", "-"});
    ffmpeg.waitForFinished(kPatienceMs);
    EXPECT_EQ(ffmpeg.readAllStandardError(), QByteArray());
    return ffmpeg.readAllStandardOutput();
}

}  // namespace

TEST_F(Docks, AColorControlLightsTheMatrixAndFollowsTheWheel) {
    CDockScenesWnd dock(nullptr);
    dock.resize(600, 500);
    dock.show();
    ASSERT_TRUE(QTest::qWaitForWindowExposed(&dock));
    CScenesWnd &panel = dock.Panel();
    ASSERT_TRUE(panel.AddColorPicker());
    const QRect body = CButtonPanel::BodyOf(panel.ButtonRect(0));
    // The click goes to the native window and not straight to the panel, so Qt itself has to find
    // the widget under the point; hence the mapping to the dock's coordinates.
    const auto click = [&](const QPoint &point) {
        QTest::mouseClick(dock.windowHandle(), Qt::LeftButton, {}, panel.mapTo(&dock, point));
        Advance(100);
    };
    const QPoint corner = body.topLeft() + QPoint(4, 4);

    // A colour chosen while the control is off lights nothing. It is kept, though: the click on
    // the corner then switches the control on in that red.
    click({body.right() - 60, body.center().y()});
    EXPECT_TRUE(IsDark());
    click(corner);
    EXPECT_EQ(qRed(Sent(0)), 255);
    EXPECT_LT(qBlue(Sent(0)), 40);
    // Now the control is on, so the opposite side of the wheel shows at once, without another
    // click on the corner.
    click({body.left() + 30, body.center().y()});
    EXPECT_LT(qRed(Sent(0)), 40);
    EXPECT_GT(qBlue(Sent(0)), 240);
    click(corner);
    EXPECT_TRUE(IsDark());
}

TEST_F(Docks, ScenesThatPlayFollowAnEditedTransition) {
    CTransition &way = AddTransition(1000);
    project.choices.SetCurrentTransition(&way);
    project.playback.PlayScene(AddScene("Red", Qt::red));
    // Stops partway, 500 into a transition of 1000, so that a restart would show as a changed
    // share.
    Advance(500);
    const CSceneRenderer &item = *project.playSlots.At(0)->Top();
    const float share = item.Share();
    const bool before = way.reverse;
    user.Will({[](QDialog &dialog) {
        dialog.findChild<QCheckBox *>()->click();
        dialog.accept();
    }});
    CTransitionsWnd().EditTransition(0);
    EXPECT_NE(way.reverse, before);
    // The playing item has a transition of its own to read from, so the edit has to reach that one
    // as well as the project's.
    EXPECT_EQ(item.transition.reverse, way.reverse);
    EXPECT_FLOAT_EQ(item.Share(), share) << "it runs on from where it is";
}

TEST_F(Docks, ButtonsAreAlignedOnlyWhenTheUserAgrees) {
    for (const char *name : {"One", "Two"}) {
        AddScene(name, Qt::red);
    }
    CScenesWnd panel;
    panel.resize(700, 300);
    panel.Relayout();
    panel.ClearPositions();  // asks nothing: they stand so already
    Scene(1).look.column = 3;
    // Cancel has to come first: it leaves the button in column 3, so there is still something to
    // ask about in the second round. After Ok the buttons would stand in order and no dialog would
    // open.
    for (const auto answer : {QMessageBox::Cancel, QMessageBox::Ok}) {
        user.Will({Press(answer)});
        panel.ClearPositions();
        EXPECT_EQ(Scene(1).look.column, answer == QMessageBox::Ok ? 1 : 3);
    }
}

TEST_F(Docks, ADroppedButtonTakesAFreePlaceOrSwapsWithOneOfItsShape) {
    constexpr int kTwoByOne = 2;
    // Places are in cells. Each round starts with Dragged at (0, 0), Other at (1, 0) and Wide from
    // (2, 0) on, so the last two rows expect that nothing has moved.
    const struct {
        QPoint drop;
        QPoint dragged, other;  // afterwards
    } cells[] = {
        {{1, 1}, {1, 1}, {1, 0}},
        {{1, 0}, {1, 0}, {0, 0}},
        {{2, 0}, {0, 0}, {1, 0}},  // half of the wide one
        {{4, 1}, {0, 0}, {1, 0}},  // the cell doesn't fit
    };
    for (const char *name : {"Dragged", "Other", "Wide"}) {
        AddScene(name, Qt::red);
    }
    Scene(2).look.size = kTwoByOne;
    CScenesWnd panel;
    panel.resize(700, 300);
    QMimeData data;
    data.setData(CScenesWnd::kDragFormat, {});
    for (const auto &test : cells) {
        for (int scene = 0; scene < 3; ++scene) {
            // A place of -1 lets Relayout seat the button afresh, which undoes the drop of the
            // round before.
            Scene(scene).look.column = Scene(scene).look.row = -1;
        }
        panel.Relayout();
        // The drag data is the same in each round; the selection tells which button is moved.
        panel.Select(0);
        const QRect first = panel.ButtonRect(0);
        // Button 0 stands in cell (0, 0) and is one cell large, so (1, 1) means one width to the
        // right and one height down from its centre.
        const QPoint way(test.drop.x() * first.width(), test.drop.y() * first.height());
        QDragEnterEvent enter(first.center() + way, Qt::MoveAction, &data, Qt::LeftButton, {});
        QDropEvent drop(first.center() + way, Qt::MoveAction, &data, Qt::LeftButton, {});
        QCoreApplication::sendEvent(&panel, &enter);
        QCoreApplication::sendEvent(&panel, &drop);
        EXPECT_EQ(GetButtonRect(Scene(0).look).topLeft(), test.dragged);
        EXPECT_EQ(GetButtonRect(Scene(1).look).topLeft(), test.other);
    }
}

TEST_F(Docks, KeysInAFloatingDockReachTheMainWindowOnce) {
    struct : QWidget {
        void keyPressEvent(QKeyEvent *) override { presses++; }
        int presses = 0;
    } window;
    CDockScenesWnd dock(&window);
    QTest::keyClick(&dock.Panel(), Qt::Key_A);
    // Qt passes an unhandled key up through the parents only as far as the window. A floating dock
    // is a window itself, so it must hand the key on; doing so while docked too would make three
    // presses.
    dock.setFloating(true);
    QTest::keyClick(&dock.Panel(), Qt::Key_A);
    EXPECT_EQ(window.presses, 2);
}

TEST_F(Docks, ARecordingShowsTheMatrixThoughTheViewIsHidden) {
    constexpr int kWidth = 400, kHeight = 300;
    const QTemporaryDir folder;
    project.playback.PlayScene(AddScene("Red", Qt::red));
    Advance(100);
    for (const char *name : {"show.avi", "show.mp4", "show.unknown"}) {
        SCOPED_TRACE(name);
        {
            // The view is never shown, and its block ends before the file is decoded, so the
            // recorder is gone by then.
            CMatrixView view;
            view.camera.size = {200, 150};
            view.camera.Fit(project.Layout(), true);
            // A folder that doesn't exist makes the start fail with an error text; the same
            // recorder must still be able to start afterwards.
            EXPECT_FALSE(view.recorder.Start(folder.filePath("none/show.avi"), {}, {200, 150}, 25));
            EXPECT_FALSE(view.recorder.TakeError().isEmpty());
            ASSERT_TRUE(view.recorder.Start(folder.filePath(name), {kWidth, kHeight}, {200, 150}, 25));
            // The picture that is ordered in one tick is written in a later one, so the third order follows two frames.
            int orders = 0;
            const auto makeOrder = [&] {
                orders++;
                return view.MakeOrder();
            };
            ASSERT_TRUE(QTest::qWaitFor(
                [&] {
                    // 40 ms is one frame at 25 frames a second. The condition drives the recorder
                    // itself, while qWaitFor handles events between the calls.
                    view.recorder.Tick(40, makeOrder);
                    return orders >= 3;
                },
                kPatienceMs));
        }
        const QByteArray pixels = DecodeFrame(folder.filePath(name), 1);
        ASSERT_EQ(pixels.size(), kWidth * kHeight * 3);
        const auto at = [&](int x, int y) {
            // Rows follow each other without padding: the middle, (200, 150), starts at byte (150
            // * 400 + 200) * 3 = 180600.
            const int i = (y * kWidth + x) * 3;
            return qRgb(quint8(pixels[i]), quint8(pixels[i + 1]), quint8(pixels[i + 2]));
        };
        // The tolerances leave room for what lossy encoding does to the colours. The middle shows
        // the matrix, the corner the background of the view.
        EXPECT_TRUE(IsNear(at(kWidth / 2, kHeight / 2), qRgb(255, 0, 0), 25));
        EXPECT_TRUE(IsNear(at(10, 10), CSkinManager::Color(SkinColor::View).rgb(), 8));
    }
}

TEST_F(Docks, TheOutputOfAllMatricesStaysThatWhenOneIsAdded) {
    QWidget window;
    QMenu menu(&window);
    CDockMatrixViewWnd dock(&window);
    auto *outputs = new CVideoOutputs(menu, dock);
    const auto openOutputs = [] {
        QWidgetList open;
        for (QWidget *widget : QApplication::topLevelWidgets()) {
            if (qobject_cast<CVideoOutput *>(widget)) {
                open << widget;
            }
        }
        return open;
    };
    PlayOn(AddSelection({{0, 0, 9, 9}}), AddScene("Red", Qt::red));
    outputs->SwitchOutput(1);
    // Comes after the output was opened, as the test is about an output that is already running.
    AddMatrix({9, 9}, 300);
    Advance(100);
    ASSERT_EQ(openOutputs().size(), 1);
    const QImage shown = openOutputs().front()->grab().toImage();
    EXPECT_TRUE(IsNear(shown.pixel(shown.width() / 4, shown.height() / 2), qRgb(255, 0, 0)));
    outputs->SwitchOutput(2);
    EXPECT_TRUE(openOutputs().isEmpty());
}

TEST(MatrixView, TheArrowsMoveTheViewOfAVolumeThoughASelectionIsCurrent) {
    CSkinManager::Load();
    CTestProject test;
    test.AddVolume({4, 4}, 3);
    test.Choose(test.AddSelection({{0, 0, 2, 2}}));
    CMatrixView view;
    view.resize(300, 300);
    const QPoint corner = view.rect().bottomRight();  // there lies the pad
    QTest::mouseClick(&view, Qt::LeftButton, {}, corner - QPoint(24, 24));
    const QPoint leftArrow = corner - QPoint(100, 60);
    // Pressed and not clicked: the button has to be still down when Tick runs.
    QTest::mousePress(&view, Qt::LeftButton, {}, leftArrow);
    view.Tick(25);
    EXPECT_GT(view.camera.centre.x(), 0);
}

TEST(MatrixView, AClickOnTheWallSelectsAllOfIt) {
    CSkinManager::Load();
    CTestProject test;
    test.AddMatrix({9, 9}, 0);
    // Makes a small selection current first; otherwise the check at the end could hold without the
    // click.
    test.Choose(test.AddSelection({{0, 0, 2, 2}}));
    CMatrixView view;
    view.SetTools(*new CFlatViewTools(view));
    view.resize(300, 300);
    view.show();
    view.camera.Fit(test.project.Layout(), false);
    QTest::mouseClick(&view, Qt::LeftButton, {}, view.rect().center());
    CCurrentChoices &choices = GetProject()->choices;
    // Compares addresses: it must be the whole selection itself, not another one with the same
    // cells.
    EXPECT_EQ(&choices.Selection(), &choices.WholeSelection());
}
