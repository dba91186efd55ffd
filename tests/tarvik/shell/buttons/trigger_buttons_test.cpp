/*
 * Drives the editor of trigger buttons on the real desk window with clicks and keys, then compares
 * the button's data with what was there before. SetUp writes a show to a file and lets the desk
 * open it, so the tests work on loaded data. Edit opens the editor, the small helpers act on its
 * widgets, and Return, Escape or Cancel ends it. Dialogs that come up on the way are answered by
 * the user object, which has to be told its answers before the step that opens them.
 */
#include <QTabWidget>
#include <QTableView>
#include <QTemporaryDir>

#include "common/base/password.h"
#include "common/timeline/blocks.h"
#include "common/widgets/times/duration_edit.h"
#include "tarvik/shell/tarvik.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/pages/page_wnd.h"
#include "tarvik/windows/pages/pages_wnd.h"
#include "tarvik/windows/timeline/time_line_wnd.h"
#include "tests/common/support/dialog_user.h"
#include "tests/common/support/form_user.h"
#include "tests/common/support/playground.h"
#include "tests/tarvik/support/show_builder.h"

namespace {

enum Table { kScenes, kButtons };
// The values are the column numbers that ClickCell receives, so their order has to match the
// tables.
enum Cell { kTick, kName, kAction };

/// Two pages; on the first the buttons "Before", "Edited" and "After". Two time lines with markers.
void FillShow(ShowBuilder &desk) {
    CFixture &par = desk.AddFixture(GenericProfile::Rgb, 0, 0);
    for (const auto &[name, page] : {std::pair("Red", 0), {"Green", 1}, {"Blue", 1}}) {
        desk.AddStep(desk.AddScene(name, page), 0, 1000, {{par, {255, 0, 0}}});
    }
    desk.Page(0).name = "One";
    desk.Page(1).name = "Two";
    for (const char *name : {"Before", "Edited", "After"}) {
        desk.Page().AddTriggerButton(name);
    }
    auto &timeLines = desk.show.Content().timeLineSet.timeLines;
    timeLines.resize(2);
    for (const char *name : {"Intro", "Finale"}) {
        for (CTimeLineData &timeLine : timeLines) {
            CTimeMarkerData &marker = timeLine.markers.emplace_back();
            // The size already counts the new marker: Intro gets 1000 and Finale 2000, the same on
            // both time lines.
            marker.time = 1000 * int(timeLine.markers.size());
            marker.name = name;
        }
    }
}

void ClickCell(QTableView &table, int row, int column) {
    const QModelIndex cell = table.model()->index(row, column);
    // A cell that is scrolled out of view has its rectangle outside the viewport, and the click
    // would miss it.
    table.scrollTo(cell);
    QTest::mouseClick(table.viewport(), Qt::LeftButton, {}, table.visualRect(cell).center());
}

/// In the trigger dialog.
Answer GiveKey(Qt::Key key) {
    return [key](QDialog &dialog) {
        dialog.findChild<QTabWidget *>()->setCurrentIndex(0);
        QTest::keyClick(&dialog, key);
        dialog.accept();
    };
}

/// The whole desk in this process.
class TriggerButtons : public testing::Test {
protected:
    void SetUp() override {
        playground.Reset();
        const QString path = folder.filePath("Evening.ol3");
        {
            // The builder lives only in this block. The desk made after it gets the show from the
            // file alone.
            ShowBuilder builder;
            FillShow(builder);
            builder.show.saver.Save(path, {}, {});
            ASSERT_TRUE(builder.show.saver.Wait().ok);
        }
        desk.emplace();
        // With both pages off, ShowWizard brings up the desk without waiting for anybody to press
        // a key.
        desk->options.wizard.showStartPage = desk->options.wizard.showDevicesPage = false;
        desk->startRoad.ShowWizard();
        ASSERT_TRUE(QTest::qWaitFor([this] { return desk->isVisible() && desk->state.started; }, 20000));
        ASSERT_TRUE(QTest::qWaitForWindowExposed(&*desk));
        desk->file.OpenNamed(path);
        // Two pages are the sign that the saved show has arrived. Looking up the button earlier
        // could find one of the show that is being replaced.
        ASSERT_TRUE(QTest::qWaitFor([] { return GetShow()->Content().pages.Count() == 2; }, 20000));
        // Index 1 is "Edited", between its two neighbours. The show owns it, so the pointer holds
        // only while this show is open.
        button = Page().buttons.At(1);
    }
    void TearDown() override {
        // The desk goes first; then skin 1 is put back for the next test, since one here loads
        // another skin.
        desk.reset();
        CSkinManager::Load(1);
    }

    static CPage &Page(int index = 0) { return *GetShow()->Content().pages.At(index); }
    QWidget &Window() { return *desk->findChild<CPagesWnd *>(); }
    CPageWnd &Grid() { return *desk->findChild<CPageWnd *>(); }
    void ClickButton(Qt::KeyboardModifiers keys) {
        const QSize cell(CPageButtons::kCellWidth, CPageButtons::kCellHeight);
        // Column and row count cells, not pixels: column 2, row 1 gives the corner (2 x width, 1 x
        // height), and the click lands in the middle of that cell.
        const QPoint corner(button->button.column * cell.width(), button->button.row * cell.height());
        QTest::mouseClick(&Grid(), Qt::LeftButton, keys, QRect(corner, cell).center());
    }
    void Edit() {
        ClickButton(Qt::ControlModifier);
        ASSERT_TRUE(IsOpen());
    }
    bool IsOpen() const { return desk->state.pagesMode == PagesMode::ButtonEditor; }
    // Keys go to the name field, so a letter changes the name, while Return and Escape reach the
    // editor from there.
    void Key(Qt::Key key) { QTest::keyClick(&Beside<QLineEdit>(Window(), "Name"), key); }
    void Push(const QString &words) { Button(Window(), words).click(); }
    void ClickTarget(int page, Table table, int row, Cell cell) {
        Control<QTabWidget>(Window()).setCurrentIndex(page);
        ClickCell(Called<QTableView>(Window(), table == kScenes ? "scenes" : "buttons"), row, cell);
    }
    QString Summary(const QString &title) { return Group(Window(), title).findChild<QLabel *>()->text(); }
    QComboBox &Markers() { return Control<QComboBox>(Group(Window(), "Go")); }

    /// All that the editor can change.
    QString Describe() const {
        const ButtonLook &look = button->button;
        QString text;
        // Of the targets only the number is written. One more tick changes the text, but another
        // action for the same target doesn't.
        QDebug(&text) << button->name << button->password << button->mode << button->releaseAll << look.size
                      << look.color << look.displayInfos << look.defaultPicture << button->playInCurPage << button->go
                      << button->pause << button->markerIndex << button->triggers.GetText()
                      << button->timeTrigger.hasStart << button->scenes.size() << button->buttons.size();
        return text;
    }

    QTemporaryDir folder;
    std::optional<Tarvik> desk;
    CTriggerButtonData *button = nullptr;
    CUser user;
};

}  // namespace

TEST_F(TriggerButtons, CancelAsksAfterEveryKindOfChangeAndNoKeepsNothing) {
    // Gives the button a password and a colour that isn't the usual one, so that going back to the
    // usual state counts as a change.
    button->password = ProtectPassword("old");
    button->button.color = Qt::red;
    // The changes build on each other, because the Yes at the end of a round keeps what was done.
    // The later checks rely on their sum.
    const std::function<void()> changes[] = {
        [this] { Key(Qt::Key_X); },
        [this] { Beside<QAbstractButton>(Window(), "Name").click(); },  // the usual colour
        [this] { Push("Remove"); },
        [this] { QTest::keyClicks(&Beside<QLineEdit>(Window(), "Password"), "new"); },
        [this] { Choose(Beside<QComboBox>(Window(), "Mode"), "On / Off"); },
        [this] { Choose(Beside<QComboBox>(Window(), "Size"), "1x3"); },
        [this] { Push("Release All"); },
        [this] { Push("Display info"); },
        [this] { Push("Default Picture"); },
        [this] { Push("Trigger only in current tab"); },
        [this] { Push("Pause"); },
        [this] {
            Push("Marker :");
            Choose(Markers(), "Finale");
        },
        [this] { Push("Time :"); },
        [this] { ClickTarget(1, kScenes, 0, kTick); },
        [this] { ClickTarget(0, kButtons, 0, kTick); },
        [this] {
            user.Will({GiveKey(Qt::Key_F5)});
            Push("[...]");
        },
    };
    for (const auto &change : changes) {
        SCOPED_TRACE(&change - changes);
        // Taken anew in each round, as the round before has left its change in the button.
        const QString before = Describe();
        Edit();
        Key(Qt::Key_Escape);  // without a question
        Edit();
        // Confirming without a change must write back exactly what was read, or opening the editor
        // would already alter a button.
        Key(Qt::Key_Return);
        EXPECT_EQ(Describe(), before);
        // No has to come first: it leaves the button as it was, so that Yes then applies the same
        // change to the same state.
        for (const auto answer : {QMessageBox::No, QMessageBox::Yes}) {
            Edit();
            change();
            user.Will({Press(answer)});
            Push("Cancel");
            ASSERT_TRUE(user.WaitUntilDone() && !IsOpen());
            // One comparison covers both answers: after No the texts must be equal, after Yes they
            // must differ.
            EXPECT_EQ(Describe() == before, answer == QMessageBox::No);
        }
    }
    EXPECT_TRUE(MatchesPassword("new", button->password) && IsProtectedPassword(button->password));
    EXPECT_EQ(button->button.size, 7);
    // The triggers point to a time trigger. After all the accepted edits this has to be the
    // button's own, not that of a copy which may be gone.
    EXPECT_EQ(button->triggers.timeTrigger, &button->timeTrigger);
}

TEST_F(TriggerButtons, TargetsRunInTheOrderOfTheTicksAndAreListedInThatOfTheShow) {
    Edit();
    // The row is Blue, the second scene of page "Two". The first click on its action gives Stop.
    ClickTarget(1, kScenes, 1, kAction);  // ticks it too
    ClickTarget(1, kScenes, 0, kTick);
    ClickTarget(0, kScenes, 0, kAction);
    ClickTarget(0, kScenes, 0, kTick);
    ClickTarget(0, kScenes, 0, kTick);  // it is still one to stop
    // A click on the name doesn't tick the row, which is why the summary of triggers is still
    // empty.
    ClickTarget(0, kButtons, 1, kName);
    EXPECT_EQ(Summary("Triggers"), "");
    ClickTarget(0, kButtons, 1, kTick);
    EXPECT_EQ(Summary("Scenes"), "- One / Red : Stop\n- Two / Green : Play\n- Two / Blue : Stop");
    EXPECT_EQ(Summary("Triggers"), "- One / After : Play");

    // The scene Blue is forgotten while the editor is open, and the editor must drop it from its
    // list at once.
    GetShow()->pages.ForgetScene(*Page(1).scenes.At(1), &Page(1), false);
    EXPECT_EQ(Summary("Scenes"), "- One / Red : Stop\n- Two / Green : Play");
    Key(Qt::Key_Return);
    ASSERT_EQ(button->scenes.size(), 2u);
    // The ticks came as Blue, Green, Red. Without Blue, Green is the first to run, although the
    // summary lists Red before it.
    EXPECT_EQ(button->scenes[0].target, Page(1).scenes.At(0));
    ClickButton({});
    EXPECT_TRUE(GetShow()->playback.IsScenePlaying(Page(1).scenes.At(0)));
}

TEST_F(TriggerButtons, OneThatIsOnTakesPressesInItsNewMode) {
    button->mode = CTriggerButtonData::OnOff;
    ClickButton({});
    // The button has to be on before its mode changes; otherwise the last press would show nothing
    // about a leftover state.
    ASSERT_TRUE(Page().buttonsOn.contains(button));
    Edit();
    Choose(Beside<QComboBox>(Window(), "Mode"), "Start / Stop");
    ClickTarget(0, kScenes, 0, kTick);
    Key(Qt::Key_Return);
    // This press must start the scene in the new mode. Taken as the second half of On / Off, it
    // would only switch the button off.
    ClickButton({});
    EXPECT_TRUE(GetShow()->playback.IsScenePlaying(Page().scenes.At(0)));
}

TEST_F(TriggerButtons, ItGoesToATimeOrAMarkerAndKeepsThatOfAnotherTimeLine) {
    const auto marker = [this] { return std::pair(button->timeLineIndex, button->markerIndex); };
    // The marker belongs to the second time line, while the editor lists those of the first.
    // Changing only the name must not replace the pair (1, 0).
    button->timeLineIndex = 1;
    button->markerIndex = 0;
    Edit();
    Key(Qt::Key_X);
    Key(Qt::Key_Return);
    EXPECT_EQ(marker(), std::pair(1, 0));

    Edit();
    Choose(Markers(), "Finale");
    Key(Qt::Key_Return);
    EXPECT_EQ(marker(), std::pair(0, 1));
    EXPECT_EQ(button->timeMarker, desk->Windows().timeLine->Markers().at(1));

    Edit();
    EXPECT_EQ(Markers().currentText(), "Finale");
    Push("Time :");
    EXPECT_FALSE(Markers().isEnabled());
    Control<CDurationEdit>(Window()).SetTime(3600000);
    Key(Qt::Key_Return);
    EXPECT_TRUE(button->go && !button->timeMarker);
    EXPECT_EQ(button->goTime, 3600000);
    // A plain time clears the marker completely: both indexes become -1 and the pointer is null.
    EXPECT_EQ(marker(), std::pair(-1, -1));

    // The chosen marker goes with its time line while the editor is open.
    Edit();
    Push("Marker :");
    EXPECT_EQ(Markers().currentText(), "Intro") << "a tick without a marker would be lost";
    // Takes the markers away under the open editor. Return must then store neither a pointer to
    // the lost marker nor a jump without a goal.
    desk->Windows().timeLine->ShowClosing();
    Key(Qt::Key_Return);
    EXPECT_FALSE(button->go || button->timeMarker);
}

TEST_F(TriggerButtons, TheShortcutsDialogListsAndEditsAllTriggers) {
    ChannelTrigger &channel = *GetShow()->Content().channelTriggers.Append(std::make_unique<ChannelTrigger>());
    // Addresses count from 0, so 4 is listed below as "@5".
    channel.address = 4;
    channel.triggers.midiIn.kind = CMidiTrigger::Note;
    button->triggers.saTrigger = {3, 0, 12};
    const Answer lookAndEdit = [](QDialog &dialog) {
        auto &tabs = Control<QTabWidget>(dialog);
        const auto table = [&tabs](int tab) -> QTableView & {
            // The table is reached as the current widget, so its tab has to be selected first. A
            // tab that holds no table makes the cast throw.
            tabs.setCurrentIndex(tab);
            return dynamic_cast<QTableView &>(*tabs.currentWidget());
        };
        const auto row = [&table](int tab, int number) {
            const QAbstractItemModel &model = *table(tab).model();
            QStringList cells;
            for (int column = 0; column < model.columnCount(); ++column) {
                cells += model.index(number, column).data().toString();
            }
            return cells.join('|');
        };
        std::vector<int> counts;
        for (int tab = 0; tab < tabs.count(); ++tab) {
            counts.push_back(table(tab).model()->rowCount());
        }
        EXPECT_EQ(counts, std::vector({28, 28 + 2 + 1, 4, 9, 1, 8, 2}));
        EXPECT_EQ(row(3, 8), "Finale||||||");
        EXPECT_EQ(row(6, 1), "Channel U1 @5|N68|");
        // Neither of these two clicks may open a trigger dialog. If one did, it would use up the
        // F7 meant for the button, and the later keys would go to the wrong rows.
        ClickCell(table(5), 6, 0);  // a name
        ClickCell(table(5), 4, 1);  // a section
        ClickCell(table(5), 6, 3);
        // The new key shows in the row as soon as the inner dialog closes; 3 and 12 come from the
        // trigger set above.
        EXPECT_EQ(row(5, 6), "One - Edited|F7||||3|12");
        ClickCell(table(6), 1, 1);
        ClickCell(table(3), 8, 1);
        Button(dialog, "Close").click();
    };
    const CLineEditor &editor = static_cast<CTimeLineWnd &>(*desk->Windows().timeLine).Pane().parts.editor;
    // Both must be clean before the dialog opens, or the checks at the end would prove nothing.
    EXPECT_FALSE(desk->state.triggerChanges.HasUnsaved() || editor.CanUndo());
    // The first answer handles the list itself. The clicks inside it open further dialogs, which
    // take the others in turn: F7 for the button, F8 for the channel, F9 for the marker.
    user.Will({lookAndEdit, GiveKey(Qt::Key_F7), GiveKey(Qt::Key_F8), GiveKey(Qt::Key_F9)});
    desk->commands[Command::ShortCuts].trigger();
    EXPECT_EQ(button->triggers.shortCut, "F7");
    EXPECT_EQ(channel.triggers.shortCut, "F8");
    EXPECT_TRUE(desk->state.triggerChanges.HasUnsaved()) << "those of channels have a file of their own";
    EXPECT_TRUE(editor.CanUndo()) << "that of a marker can be taken back";
}

TEST_F(TriggerButtons, TheTouchSkinHasNoPasswordFieldAndKeepsThePassword) {
    button->password = ProtectPassword("old");
    CSkinManager::Load(2);
    Edit();
    // The lookup throws when there is no such field, and that is the proof of its absence.
    EXPECT_ANY_THROW(Beside<QLineEdit>(Window(), "Password"));
    Key(Qt::Key_Return);
    EXPECT_TRUE(!IsOpen() && MatchesPassword("old", button->password));
}
