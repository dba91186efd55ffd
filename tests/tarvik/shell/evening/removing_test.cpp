/*
 * Checks that each command which removes something asks first, names the thing in its question,
 * keeps it on Return and removes exactly one on Yes. A table holds, for each kind of thing, how to
 * set it up, how to remove it by way of the user interface and how to count it. One loop at the
 * end runs the same steps over all rows. The rows share one desk and run in order, so each finds
 * what the earlier ones have left. The helpers above the table stand in for the user's hand on
 * menus, actions and tabs.
 */
#include <QMenu>

#include "common/widgets/bars/tab_strip.h"
#include "tarvik/document/fading_button.h"
#include "tarvik/effects/matrix.h"
#include "tarvik/model/fixtures/custom_channel.h"
#include "tarvik/windows/fading_window.h"
#include "tarvik/windows/fixtures/fixtures_wnd.h"
#include "tarvik/windows/fixtures/subgroups/sub_group_view.h"
#include "tarvik/windows/live/commands/custom_channel_wnd.h"
#include "tarvik/windows/live/commands/live_commands_wnd.h"
#include "tarvik/windows/scenes/edit_scene_wnd.h"
#include "tests/common/support/form_user.h"
#include "tests/tarvik/shell/evening/desk_evening.h"

namespace {

struct Removing : DeskEvening {
    // Throws instead of returning null, so that the rows can use the result at once. GoogleTest
    // reports the exception with the class name as a failure, and the remaining rows don't run.
    QWidget &Window(const char *className) {
        QWidget *window = user->Find(className);
        if (!window) {
            throw std::runtime_error(className);
        }
        return *window;
    }
    // The menu has to be open when the click returns, since it is looked up right after. The entry
    // is found by its translated text, so the test doesn't depend on the language.
    static void Choose(QWidget &where, const QPoint &place, Text entry) {
        QTest::mouseClick(&where, Qt::RightButton, {}, place);
        auto *menu = qobject_cast<QMenu *>(QApplication::activePopupWidget());
        ASSERT_TRUE(menu);
        for (QAction *action : menu->actions()) {
            if (action->text() == Translate(entry)) {
                // An open popup holds the mouse and the keyboard. It goes first, as the action may
                // bring up a question that needs them.
                menu->close();
                return action->trigger();
            }
        }
        FAIL() << "no such entry";
    }
    // Takes the first action with that text. A disabled one would do nothing when triggered, and
    // the failure would show only in the counts.
    static void Do(QWidget &window, Text command) {
        for (QAction *action : window.findChildren<QAction *>()) {
            if (action->text() == Translate(command)) {
                return action->trigger();
            }
        }
        FAIL() << "no such command";
    }
    void CloseTab(const char *window, int index) { Window(window).findChild<CTabStrip *>()->CloseTab(index, true); }

    // Answers have to be laid in before the command runs: it returns only after its question is
    // closed, so there is no later moment for it.
    CBoxAnswers boxes;
};

}  // namespace

TEST_F(Removing, EachCommandNamesWhatGoesAndReturnKeepsIt) {
    // Kept as a reference for the whole test, so no row may open another show.
    ShowContent &content = desk->document.Content();
    const auto scenes = [&] { return content.pages.At(0)->scenes.Count(); };
    // Tab 0 comes before the pages. So tab 1 shows page 0, and tab 2, which the row for pages
    // closes, is page 1.
    const auto showPage = [&] { desk->windows.pages->SetCurrentPage(1); };

    const struct {
        const char *name;
        // Read while the table is built, before any row has run. A thing that is made only in
        // prepare therefore needs its name written out here.
        QString thing;  // as the question has to name it
        std::function<void()> prepare;
        // Called twice after a single prepare, so it has to work again after the first question
        // was declined.
        std::function<void()> remove;
        std::function<int()> count;
    } commands[] = {
        {"fixtures", content.fixtures.At(content.fixtures.Count() - 1)->name,
         [&] {
             Select(false);
             // Narrows the selection to one fixture. With more of them the count would fall by
             // more than one.
             content.currentGroup->selectedFixtures = {content.fixtures.At(content.fixtures.Count() - 1)};
         },
         [&] { static_cast<CFixturesWnd &>(Window("CFixturesWnd")).DeleteSelection(); },
         [&] { return content.fixtures.Count(); }},
        {"matrix", content.matrices.At(0)->Fixtures().first()->name, [&] { Select(true); },
         [&] { static_cast<CFixturesWnd &>(Window("CFixturesWnd")).DeleteSelection(); },
         [&] { return content.matrices.Count(); }},
        {"group", "Group 1",
         [&] {
             Select(false);
             Do(Window("CFixturesWnd"), Text::AddToNewGroup);
             // Named in the model, of which the window knows nothing. ShowLoaded then brings the
             // name to the tabs, and so it is in the rows below that load a window again.
             content.currentGroup->name = "Group 1";
             desk->windows.fixtures->ShowLoaded();
         },
         [&] { CloseTab("CGroupTabs", 1); }, [&] { return content.groups.Count(); }},
        {"scene", content.pages.At(0)->scenes.At(0)->name, showPage,
         [&] {
             // The point has to hit the button of the first scene, whose name the question is
             // checked for.
             Choose(Window("CPageWnd"), {20, 20}, Text::Remove);
         },
         scenes},
        {"page", content.pages.At(1)->name, showPage, [&] { CloseTab("CPagesWnd", 2); },
         [&] { return content.pages.Count(); }},
        {"sub-group", "Left",
         [&] {
             Select(false);
             // Made from the selection, so the line before has to come first.
             content.currentGroup->NewSubGroupFromSelection()->name = "Left";
             desk->windows.fixtures->ShowLoaded();
             Do(Window("CFixturesWnd"), Text::SubGroups);
             auto &board = static_cast<CSubGroupView &>(Window("CSubGroupView"));
             // The click makes the sub-group the active one, which is what RemoveActive works on.
             QTest::mouseClick(&board, Qt::LeftButton, {}, board.ButtonRect(0).center());
         },
         [&] { static_cast<CSubGroupView &>(Window("CSubGroupView")).RemoveActive(); },
         [&] { return content.currentGroup->subGroups.Count(); }},
        {"fading button", "Song",
         [&] {
             content.fadingButtons.Append(std::make_unique<CFadingButton>())->name = "Song";
             // The tool has to be in front before its window is filled and clicked.
             ShowTool(CToolTabs::Fading);
             desk->windows.fading->ShowLoaded();
         },
         [&] {
             Choose(Window("CFadingButtonsWnd"), {20, 20}, Text::Remove);
         },
         [&] { return content.fadingButtons.Count(); }},
        {"fader", "Fog",
         [&] {
             content.customChannels.Append(std::make_unique<CCustomChannel>(CCustomChannel::Dmx))->name = "Fog";
             ShowTool(CToolTabs::Commands);
             static_cast<CLiveCommandsWnd &>(Window("CLiveCommandsWnd")).ShowLoaded();
         },
         [&] { emit static_cast<CCustomChannelWnd &>(Window("CCustomChannelWnd")).remove(); },
         [&] { return content.customChannels.Count(); }},
        {"triggers", Translate(Text::PresetAndChannelTriggers),
         [&] { desk->document.triggers.AddChannelTrigger(0, 1).SetShortCut("A"); },
         [&] { Run(Command::ResetTriggers); }, [&] { return content.channelTriggers.Count(); }},
        {"mask", "Front",
         [&] {
             desk->document.masks.AddMask("Front");
             EditScene(*this);
             // Brings up the masks, whose window is looked for by the remove step. The mask was
             // added before the editor opened, so it is in the list from the start.
             static_cast<CEditSceneWnd &>(Window("CEditSceneWnd")).TabChosen(1);
         },
         [&] { Button(Window("CMasksWnd"), Translate(Text::Remove)).click(); }, [&] { return content.masks.Count(); }},
    };
    for (const auto &row : commands) {
        SCOPED_TRACE(row.name);
        row.prepare();
        // Takes away what earlier boxes have said, those of prepare included, so that the check
        // below sees this row's question only.
        boxes.Said();
        const int before = row.count();
        // Return presses the default button, so this fails if a question offers removal as its
        // default.
        boxes.Then([](QDialog &box) { QTest::keyClick(&box, Qt::Key_Return); });
        row.remove();
        EXPECT_EQ(row.count(), before);
        EXPECT_TRUE(boxes.Said().join(' ').contains(row.thing));
        boxes.Press(QMessageBox::Yes);
        row.remove();
        EXPECT_EQ(row.count(), before - 1);
        // No answer may be left over: one that remains would mean that a question didn't come, and
        // it would go to the next row's box.
        EXPECT_TRUE(boxes.IsDone());
    }
}
