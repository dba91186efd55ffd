/*
 * Sends keys to whatever has the focus and checks what they reach: a number field, a scene's
 * shortcut or a command such as Delete. The fixture takes the desk with its show, activates the
 * window and selects the fixtures outside the matrix. Its helpers press keys, pass time and look
 * up whether a scene on the first page plays.
 */
#include <QAbstractSpinBox>
#include <QMenu>

#include "common/widgets/program/floating_keys.h"
#include "tarvik/windows/fixtures/view/fixtures_view.h"
#include "tests/tarvik/shell/box_answers.h"
#include "tests/tarvik/shell/evening/desk_evening.h"

namespace {

/// The keyboard, as the operator has it: a key goes to whatever has the focus.
struct Keyboard : DeskEvening {
    void SetUp() override {
        DeskEvening::SetUp();
        desk->activateWindow();
        ASSERT_TRUE(QTest::qWaitForWindowActive(desk.get(), 60000));
        Select(false);
    }

    void Key(int key, Qt::KeyboardModifiers modifiers = {}) {
        // A shortcut is heard in the active window alone, and a box that has just closed may still be that.
        ASSERT_TRUE(QTest::qWaitFor([] { return QApplication::activeWindow() != nullptr; }, 60000));
        // Nothing may have the focus, and then the desk itself gets the key.
        QWidget *focus = QApplication::focusWidget();
        QTest::keyClick(focus ? focus : desk.get(), Qt::Key(key), modifiers);
    }
    CPageWnd &Pages() { return *desk->findChild<CPageWnd *>(); }
    QPoint CellOf(int scene) {
        return {scene * CPageButtons::kCellWidth + CPageButtons::kCellWidth / 2, CPageButtons::kCellHeight / 2};
    }
    void Pass() {
        for (int tick = 0; tick < 4; ++tick) {
            desk->ticker.Tick(kTickMs);
        }
    }
    // Passes 100 ms before it looks, so that a key or a closed box can take effect. Each call
    // therefore moves the desk's time on.
    bool Plays(int scene) {
        Pass();
        return Page().FindEntry(Page().scenes.At(scene)) != nullptr;
    }
    CPage &Page() { return *desk->document.Content().pages.At(0); }
};

}  // namespace

TEST_F(Keyboard, IsTheShowsAgainAfterANumberWasTypedAnywhere) {
    std::set<std::string> fields;
    for (const CToolTabs::Tool tool :
         {CToolTabs::Presets, CToolTabs::Cursors, CToolTabs::Commands, CToolTabs::Fading, CToolTabs::TimeLine}) {
        ShowTool(tool);
        Pass();
        QCoreApplication::processEvents();
        for (auto *field : desk->findChildren<QAbstractSpinBox *>()) {
            const std::string name = field->parentWidget()->metaObject()->className();
            const bool isOffered = field->isVisible() && field->isEnabled() && field->focusPolicy() != Qt::NoFocus;
            // One field is tried for each tool and class of parent. The name is noted only for a
            // field that is offered, so a hidden one doesn't keep a later visible one from its
            // turn.
            if (!isOffered || !fields.insert(std::to_string(tool) + name).second) {
                continue;
            }
            for (const Qt::Key end : {Qt::Key_Return, Qt::Key_Tab}) {
                field->setFocus(Qt::MouseFocusReason);
                Key(Qt::Key_1);
                for (int unit = 0; unit < 4 && TypedField(); ++unit) {  // a time has several
                    Key(end);
                }
                EXPECT_EQ(TypedField(), nullptr) << name << (end == Qt::Key_Tab ? " Tab" : " Return");
                ASSERT_FALSE(Plays(0));
                Key(Qt::Key_A);
                EXPECT_TRUE(Plays(0)) << name;
                // The second press and ReleaseScenes bring the page back to rest, which the next
                // round asserts before it presses A.
                Key(Qt::Key_A);
                Page().ReleaseScenes();
                Pass();
            }
        }
    }
    // Without this the test would pass even if no field had been found.
    EXPECT_GE(fields.size(), 4u);
}

TEST_F(Keyboard, DeleteTakesWhatWasClickedLastAndNeverThePlanInPassing) {
    CBoxAnswers boxes;
    auto *plan = desk->findChild<CFixturesView *>();
    // The click gives the plan its turn but may change the selection, so Select(false) follows
    // each time.
    const auto clickPlan = [plan] { QTest::mouseClick(plan, Qt::LeftButton, {}, QPoint(2, 2)); };
    const int fixtures = desk->document.Content().fixtures.Count();

    clickPlan();
    Select(false);
    QTest::mouseClick(&Pages(), Qt::LeftButton, {}, CellOf(0));  // a scene in mind
    Key(Qt::Key_Delete);
    EXPECT_EQ(boxes.Said(), QStringList());

    EditScene(*this);
    CScene &scene = *Page().scenes.At(0);
    const int steps = scene.steps.Count();
    clickPlan();
    Select(false);
    Key(Qt::Key_Delete);  // a step in mind
    EXPECT_EQ(boxes.Said(), QStringList());
    EXPECT_EQ(scene.steps.Count(), steps - 1);
    Key(Qt::Key_Z, Qt::ControlModifier);
    EXPECT_EQ(scene.steps.Count(), steps);
    EXPECT_EQ(desk->document.Content().fixtures.Count(), fixtures);
    // Ends the scene editor, so that Delete no longer means a step.
    Key(Qt::Key_Return);

    clickPlan();
    Select(false);
    // The answer is set before the key, since the box opens and closes within Key. Cancel leaves
    // the fixtures in the show.
    boxes.Cancel();
    Key(Qt::Key_Delete);
    EXPECT_EQ(boxes.Said().size(), 1) << "here the fixtures are meant";
}

TEST_F(Keyboard, AFlashEndsWhenAMenuOrADialogTakesItAway) {
    // With this the scene plays only as long as its key is held.
    Page().scenes.At(0)->triggers[CScene::StartTrigger].autoRelease = true;
    QMenu menu(desk.get());
    menu.addAction("Entry");
    QDialog dialog(desk.get());
    dialog.setModal(true);
    for (QWidget *taker : std::initializer_list<QWidget *>{&menu, &dialog}) {
        QTest::keyPress(desk.get(), Qt::Key_A);
        ASSERT_TRUE(Plays(0));
        taker->show();
        EXPECT_FALSE(Plays(0)) << taker->metaObject()->className();
        taker->hide();
        // The key comes up after the scene has already ended, which must not start it again.
        QTest::keyRelease(desk.get(), Qt::Key_A);
        EXPECT_FALSE(Plays(0));
    }
}
