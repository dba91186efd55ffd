/*
 * Works the pages window as a user does, with clicks, context menus and shift-drags on the button
 * grid, and checks where buttons, scenes, effects and pages end up. Choose opens the menu of a
 * cell and follows a path of entries; if an entry opens a modal dialog, the answer has to be given
 * to user.Will beforehand, because the call returns only after the dialog has closed. Two orders
 * are kept apart: PlaceOf tells the cell of a button, Order the place of scenes in the list of
 * their page.
 */
#include <QCheckBox>
#include <QComboBox>
#include <QLineEdit>
#include <QMenu>
#include <QMessageBox>
#include <QPushButton>

#include "common/base/texts.h"
#include "tarvik/effects/kinds/pan_tilt_effect.h"
#include "tarvik/effects/kinds/preset_effect.h"
#include "tarvik/widgets/tabs/vn_tabs_wnd.h"
#include "tarvik/windows/option_fields.h"
#include "tarvik/windows/pages/dialogs/add_scene_dlg.h"
#include "tarvik/windows/pages/dialogs/offset_scene_dlg.h"
#include "tarvik/windows/pages/dialogs/page_options_dlg.h"
#include "tarvik/windows/pages/dialogs/scenes_list_dlg.h"
#include "tarvik/windows/pages/effect_order.h"
#include "tests/common/support/dialog_user.h"
#include "tests/common/support/form_user.h"
#include "tests/harness/pointer.h"
#include "tests/tarvik/windows/pages/pages_fixture.h"

namespace {

QPoint PlaceOf(const CScene &scene) {
    return {scene.button.column, scene.button.row};
}

class Arranging : public PagesWindow {
protected:
    Arranging() { LoadTranslations(":/Tarvik/Resources/"); }

    // Returns null if the click brings up no menu. The click must return while the menu is up, so
    // this works only with a menu that is shown without blocking.
    QMenu *OpenMenu(const QPoint &point) {
        QTest::mouseClick(&Grid(), Qt::RightButton, {}, point);
        return qobject_cast<QMenu *>(QApplication::activePopupWidget());
    }
    static QAction *Entry(QMenu *menu, const QString &text) {
        for (QAction *action : menu->actions()) {
            if (action->text() == text) {
                return action;
            }
        }
        return nullptr;
    }
    /// Opens the menu and chooses an entry of it, or of one of its submenus.
    bool Choose(const QPoint &point, const QStringList &path) {
        QMenu *menu = OpenMenu(point);
        QAction *entry = nullptr;
        for (const QString &text : path) {
            // One level per text: for "Size", "2x2" the first round leaves the submenu in menu and
            // the second finds the entry there. A text that isn't found makes both pointers null,
            // and the rest of the path can't revive them.
            entry = menu ? Entry(menu, text) : nullptr;
            menu = entry ? entry->menu() : nullptr;
        }
        if (entry) {
            entry->trigger();
        }
        // Triggering an action from code doesn't close the menu, and an open popup would take the
        // next click.
        if (QWidget *open = QApplication::activePopupWidget()) {
            open->close();
        }
        // Tells that the path was found, not that the entry did anything.
        return entry;
    }
    void Drag(const QPoint &from, const QPoint &to) {
        CPointer::MoveTo(Grid().mapToGlobal(from));
        CPointer::HoldKey("shift");
        CPointer::DragTo(Grid().mapToGlobal(to));
        CPointer::LetGoKey("shift");
    }
    /// Of the scenes in the list of their page.
    std::string Order() {
        QStringList names;
        for (const auto &scene : desk.Page().scenes) {
            names << scene->name;
        }
        return names.join(' ').toStdString();
    }

    CUser user;
};

}  // namespace

TEST_F(Arranging, NewButtonsTakeFreeCellsAndLargerOnesMakeRoom) {
    CScene &placed = AddRed("Placed"), &first = AddRed("First"), &second = AddRed("Second");
    placed.button.column = 1;
    placed.button.row = 0;
    Open();
    EXPECT_EQ(PlaceOf(first), QPoint(0, 0));
    EXPECT_EQ(PlaceOf(second), QPoint(2, 0));
    // At 2x2 the button covers columns 0 and 1 of two rows, so Placed has to leave column 1;
    // column 2 is taken by Second, which leaves column 3.
    ASSERT_TRUE(Choose(Cell(0), {"Size", "2x2"}));
    EXPECT_EQ(first.button.size, 3);
    EXPECT_EQ(PlaceOf(first), QPoint(0, 0));
    EXPECT_EQ(PlaceOf(placed), QPoint(3, 0));
    EXPECT_EQ(PlaceOf(second), QPoint(2, 0));
}

TEST_F(Arranging, AFullPageScrollsToANewButton) {
    for (int i = 0; i < 100; ++i) {
        AddRed("Scene");
    }
    Open();
    const CScene &added = AddRed("New");
    window->RefreshButtons();
    const QPoint place = Cell(added.button.column, added.button.row);
    // The visible region leaves out what the scroll area cuts off, so this holds only once the
    // grid has scrolled, which may happen after the call.
    EXPECT_TRUE(QTest::qWaitFor([&] { return Grid().visibleRegion().contains(place); }));
}

TEST_F(Arranging, ADamagedPlaceIsReplaced) {
    CScene &lost = AddRed("Lost");
    lost.button.column = 100000000;
    lost.button.row = 3;
    Open();
    EXPECT_EQ(PlaceOf(lost), QPoint(0, 0));
    EXPECT_LT(Grid().width(), 2000);
}

TEST_F(Arranging, MenuEntriesChangeTheirScene) {
    CScene &scene = AddRed("A");
    AddRed("Other", 1);
    Open();
    // The rows work on one scene in turn. Choosing Loops on Beat a second time switches it off
    // again. The move to the other tab stands last, because the scene has left Cell(0) afterwards;
    // Other has index 0 there, so the scene gets 1.
    struct {
        QStringList path;
        std::function<int()> value;
        int expected;
    } const cases[] = {
        {{"Priority", "Highest takes priority (HTP)"}, [&] { return scene.priority; }, 0},
        {{"Release Mode", "Release All"}, [&] { return int(scene.release); }, 3},
        {{"Beat Mode", "Loops on Beat"}, [&] { return int(scene.beatMode); }, 3},
        {{"Beat Mode", "Loops on Beat"}, [&] { return int(scene.beatMode); }, 0},
        {{"Display info"}, [&] { return int(scene.button.displayInfos); }, 0},
        {{"Trigger only in current tab"}, [&] { return int(scene.playInCurPage); }, 0},
        {{"Move to tab", "Page 2"}, [&] { return desk.Page(1).scenes.IndexOf(&scene); }, 1},
    };
    for (const auto &row : cases) {
        // Cleared before each choice, so the unsaved mark is due to this entry alone.
        wired.state.showChanges.SetSaved();
        EXPECT_TRUE(Choose(Cell(0), row.path)) << row.path.join('/').toStdString();
        EXPECT_EQ(row.value(), row.expected) << row.path.join('/').toStdString();
        EXPECT_TRUE(wired.state.showChanges.HasUnsaved());
    }
}

TEST_F(Arranging, ATriggerButtonThatIsOnGoesOffWithItsMode) {
    CScene &scene = AddRed("A");
    CTriggerButtonData &button = AddButton("In turn", CTriggerButtonData::OnOff, {&scene});
    Open();
    Click(Cell(1));
    ASSERT_TRUE(Choose(Cell(1), {"Start / Stop"}));
    EXPECT_FALSE(desk.Page().buttonsOn.contains(&button));
    // Ends what the first click started, so that Plays can only be true through the press below.
    desk.show.pages.ReleaseScenes();
    Tick();
    Click(Cell(1));
    EXPECT_TRUE(Plays(scene)) << "it takes presses in its new mode";
}

TEST_F(Arranging, ARunningSceneStaysOnItsPageAndALivePanelHasNoMenu) {
    AddRed("A");
    AddRed("Other", 1);
    Open();
    Click(Cell(0));
    EXPECT_FALSE(Choose(Cell(0), {"Move to tab", "Page 2"}));
    desk.options.windowParams.livePanel = true;
    EXPECT_FALSE(OpenMenu(Cell(0)));
    EXPECT_FALSE(OpenMenu(Cell(4, 5)));
}

TEST_F(Arranging, ScenesAreCopiedAndRemovedAfterAQuestion) {
    AddRed("A");
    Open();
    user.Will({[](QDialog &dialog) {
        EXPECT_EQ(dialog.findChild<QLineEdit *>()->text(), "A");
        dialog.findChild<QLineEdit *>()->setText("B");
        QTest::keyClick(&dialog, Qt::Key_Return);
    }});
    ASSERT_TRUE(Choose(Cell(0), {"Duplicate"}));
    ASSERT_EQ(desk.Page().scenes.Count(), 2);
    EXPECT_EQ(desk.Page().scenes.At(1)->name, "B");
    Click(Cell(1));
    EXPECT_EQ(desk.Output(0, 0), 255);
    Click(Cell(1));
    Tick(2);

    // A now has two users besides its own page, a fading button and a trigger button on the second
    // page; the question has to name both before A goes.
    CFadingButton &button = *desk.show.Content().fadingButtons.Append(std::make_unique<CFadingButton>());
    button.name = "Sunset";
    button.fadeIn = {{&desk.Page(), desk.Page().scenes.At(0)}};
    CTriggerButtonData &trigger = desk.Page(1).AddTriggerButton("Evening");
    trigger.scenes.resize(1);
    trigger.scenes[0].target = desk.Page().scenes.At(0);
    user.Will({[](QDialog &dialog) {
        const QString question = static_cast<QMessageBox &>(dialog).text();
        EXPECT_TRUE(question.contains("'Sunset'") && question.endsWith("'Evening'")) << question.toStdString();
        QTest::keyClick(&dialog, Qt::Key_Escape);
    }});
    ASSERT_TRUE(Choose(Cell(0), {"Remove"}));
    EXPECT_EQ(desk.Page().scenes.Count(), 2);
    user.Will({[](QDialog &dialog) { static_cast<QMessageBox &>(dialog).button(QMessageBox::Yes)->click(); }});
    ASSERT_TRUE(Choose(Cell(0), {"Remove"}));
    ASSERT_EQ(desk.Page().scenes.Count(), 1);
    EXPECT_EQ(desk.Page().scenes.At(0)->name, "B");
}

TEST_F(Arranging, AMoveThatEndsLinksBetweenScenesNamesThemFirst) {
    AddRed("Other", 1);
    CScene &alone = AddRed("Alone"), &jumps = AddRed("Jumps"), &target = AddRed("Target");
    jumps.jumpMode = Jump::Target;
    jumps.jumpTarget = &target;
    Open();
    // No answer is queued, as Alone has no links to lose. The others keep their cells, so Target
    // is still at Cell(2).
    ASSERT_TRUE(Choose(Cell(0), {"Move to tab", "Page 2"}));
    EXPECT_EQ(desk.show.pages.PageOf(alone), &desk.Page(1)) << "without a question";
    // No comes first: it leaves Target in its cell for the second round, in which Yes moves it and
    // clears the jump.
    for (const auto button : {QMessageBox::No, QMessageBox::Yes}) {
        user.Will({[button](QDialog &dialog) {
            EXPECT_TRUE(static_cast<QMessageBox &>(dialog).text().endsWith("'Jumps'"));
            static_cast<QMessageBox &>(dialog).button(button)->click();
        }});
        ASSERT_TRUE(Choose(Cell(2), {"Move to tab", "Page 2"}));
        EXPECT_EQ(jumps.jumpTarget, button == QMessageBox::No ? &target : nullptr);
    }
    EXPECT_EQ(desk.show.pages.PageOf(target), &desk.Page(1));
}

TEST_F(Arranging, ACopyNamesOnlyScenesOfItsTab) {
    CScene &intro = AddRed("Intro"), &song = AddRed("Song");
    AddRed("Other", 1);
    intro.jumpMode = Jump::Target;
    intro.jumpTarget = &song;
    intro.release = ::Release::List;
    intro.releaseScenes = {&song};
    intro.inFadeInList = intro.checkedIn = true;
    Open();
    const auto accept = [](QDialog &dialog) { QTest::keyClick(&dialog, Qt::Key_Return); };
    user.Will({accept});
    desk.Page(1).name = "R&B";
    ASSERT_TRUE(Choose(Cell(0), {"Duplicate to tab", "R&&B"})) << "one & would underline the B";
    const CScene &there = *desk.Page(1).scenes.At(1);
    // Song stays on the first page, so the jump and the release list of the copy would point to
    // another tab; they are dropped and their modes go back to Stop and Nothing.
    EXPECT_EQ(there.jumpMode, Jump::Stop);
    EXPECT_FALSE(there.jumpTarget) << "it would outlive its target";
    EXPECT_EQ(there.release, ::Release::Nothing);
    EXPECT_FALSE(there.inFadeInList || there.checkedIn);

    user.Will({accept});
    ASSERT_TRUE(Choose(Cell(0), {"Duplicate"}));
    const CScene &beside = *desk.Page().scenes.At(2);
    EXPECT_EQ(beside.jumpTarget, &song);
    EXPECT_EQ(beside.releaseScenes, QVector<CScene *>{&song});
}

TEST_F(Arranging, ACancelledReleaseListStaysAsItWas) {
    CScene &scene = AddRed("A"), &b = AddRed("B");
    AddRed("C");
    Open();
    // Escape goes first: if the cancelled tick were kept, the click in the second round would take
    // B off again and the last check would fail.
    for (const Qt::Key key : {Qt::Key_Escape, Qt::Key_Return}) {
        user.Will({[key](QDialog &dialog) {
            EXPECT_EQ(Control<QTableWidget>(dialog).rowCount(), 2) << "not the scene itself";
            TickOf(dialog, "B").click();
            QTest::keyClick(&dialog, key);
        }});
        ASSERT_TRUE(Choose(Cell(0), {"Release Mode", "Release List"}));
        const bool accepted = key == Qt::Key_Return;
        EXPECT_EQ(scene.releaseScenes, accepted ? QVector<CScene *>{&b} : QVector<CScene *>());
        EXPECT_EQ(scene.release, accepted ? Release::List : Release::Nothing);
    }
}

TEST_F(Arranging, ACopyForOtherFixturesTakesTheLevelsAlong) {
    CFixture &other = desk.AddFixture(GenericProfile::Rgb, 1, 30), &third = desk.AddFixture(GenericProfile::Rgb, 0, 99);
    desk.AddFixture(GenericProfile::Rgb, 0, 200);
    AddRed("A");
    Open();
    ASSERT_TRUE(Choose(Cell(0), {"Duplicate to fixtures"}));
    auto *dialog = window->findChild<COffsetSceneDlg *>();
    ASSERT_TRUE(dialog);
    // A range is first universe, first channel, last universe, last channel: an RGB fixture at 0
    // takes channels 0 to 2.
    EXPECT_EQ(dialog->Source(), (ChannelRanges{{0, 0, 0, 2}}));
    EXPECT_EQ(dialog->Target(), (ChannelRanges{{-1, -1, -1, -1}})) << "nothing is selected";
    desk.Select({&other, &third});
    window->RefreshEditor();
    // Sorted by universe, although the fixture in universe 1 was given first: channel 99 gives 99
    // to 101, channel 30 gives 30 to 32.
    EXPECT_EQ(dialog->Target(), (ChannelRanges{{0, 99, 0, 101}, {1, 30, 1, 32}}));
    QTest::keyClick(dialog, Qt::Key_Return);
    ASSERT_EQ(desk.Page().scenes.Count(), 2);
    Click(Cell(1));
    EXPECT_EQ(desk.Output(1, 30), 255);
    EXPECT_EQ(desk.Output(0, 99), 255);
    EXPECT_EQ(desk.Output(0, 200), 0) << "it lies between them, but isn't selected";
    EXPECT_EQ(desk.Output(0, 0), 0);

    ASSERT_TRUE(Choose(Cell(0), {"Duplicate to fixtures"}));
    window->ShowClosing();
    // Objects given to deleteLater go when an event loop runs; this delivers it at once, so the
    // search below sees the result.
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    EXPECT_FALSE(window->findChild<COffsetSceneDlg *>()) << "it would outlive its scene";
}

TEST_F(Arranging, DraggedButtonsMoveOrChangePlaces) {
    CScene &a = AddRed("A"), &b = AddRed("B"), &wide = AddRed("Wide");
    wide.button.size = 2;
    Open();
    Drag(Cell(0), Cell(1));
    EXPECT_EQ(PlaceOf(a), QPoint(1, 0));
    EXPECT_EQ(PlaceOf(b), QPoint(0, 0));
    // Cell(0) holds B by now. Seven pixels into the next column still count as the button there,
    // so the two change places; the next test uses five pixels for the gap between buttons.
    Drag(Cell(0), {CPageButtons::kCellWidth + 7, Cell(1).y()});  // near its side
    EXPECT_EQ(PlaceOf(a), QPoint(0, 0));
    EXPECT_EQ(PlaceOf(b), QPoint(1, 0));
    Drag(Cell(2), Cell(1, 2));
    EXPECT_EQ(PlaceOf(wide), QPoint(1, 2));
    Drag(Cell(1, 2), Cell(1, 0));
    EXPECT_EQ(PlaceOf(wide), QPoint(1, 2)) << "it would cover half a button";
    EXPECT_EQ(Order(), "A B Wide") << "only the edge between two changes it";
    mainWnd.locked = {kLockMoveButtons};
    Drag(Cell(0), Cell(4, 4));
    EXPECT_EQ(PlaceOf(a), QPoint(0, 0));
}

TEST_F(Arranging, ACueIsInsertedBetweenTwoOthersOnAFullPage) {
    std::vector<CScene *> cues;
    for (int i = 0; i < 12; ++i) {
        cues.push_back(&AddRed(QString::number(i)));
        cues.back()->button.column = i % 3;
        cues.back()->button.row = i / 3;
    }
    // It was moved about: 5 changed places with 7.
    std::swap(cues[5]->button, cues[7]->button);
    Open();
    const auto dragTo = [this](const CScene &cue, const QPoint &edge) {
        Drag(Cell(PlaceOf(cue).x(), PlaceOf(cue).y()), edge);
    };
    const int width = CPageButtons::kCellWidth;
    // The right edge of column 0. In the list cue 11 goes right before 4, its new neighbour, and
    // the others keep their order. On the grid they move on by one cell from there, so 4 goes to
    // column 2, cue 7 to the start of row 2 and 10 into the cell that 11 has left.
    dragTo(*cues[11], {width - 5, Cell(0, 1).y()});  // between 3 and 4
    EXPECT_EQ(Order(), "0 1 2 3 11 4 5 6 7 8 9 10");
    EXPECT_EQ(PlaceOf(*cues[11]), QPoint(1, 1));
    EXPECT_EQ(PlaceOf(*cues[7]), QPoint(0, 2)) << "it has moved on";
    EXPECT_EQ(PlaceOf(*cues[10]), QPoint(2, 3)) << "no row more";
    // The left edge of column 1 means the same gap. The list has 5 before 6 where the grid shows
    // 7, and the cue goes before its right neighbour, 6.
    dragTo(*cues[0], {width + 5, Cell(0, 2).y()});  // between 7 and 6
    EXPECT_EQ(Order(), "1 2 3 11 4 5 0 6 7 8 9 10");
    dragTo(*cues[1], {3 * width - 5, Cell(0, 3).y()});  // behind the last one
    EXPECT_EQ(Order(), "2 3 11 4 5 0 6 7 8 9 10 1");
}

TEST_F(Arranging, EffectsAreArrangedByKind) {
    CEffectPlayback &effects = desk.show.effectPlayback;
    const auto add = [&](std::unique_ptr<CEffect> effect) -> CEffectScene & {
        CEffectScene &scene = effects.NewEffectScene();
        scene.effects.Append(std::move(effect));
        return scene;
    };
    CEffectScene &movement = add(std::make_unique<CPanTiltEffect>());
    CEffectScene &first = add(std::make_unique<CPresetEffect>()), &second = add(std::make_unique<CPresetEffect>());
    CEffectScene &third = add(std::make_unique<CPresetEffect>());
    first.button.size = 2;
    // Three columns: first takes two, second the remaining one, and third starts a new row. The
    // movement was created first, but is of another kind and gets a row of its own below.
    ArrangeEffects(3);
    EXPECT_EQ(PlaceOf(first), QPoint(0, 0));
    EXPECT_EQ(PlaceOf(second), QPoint(2, 0));
    EXPECT_EQ(PlaceOf(third), QPoint(0, 1));
    EXPECT_EQ(PlaceOf(movement), QPoint(0, 2));
}

// --- Tabs

TEST_F(Arranging, PagesComeAndGoWithTheirTabs) {
    desk.Page(2);
    AddRed("Plays", 1);
    CPagesWnd &pages = Open();
    CHTabsWnd &tabs = *pages.findChild<CHTabsWnd *>();
    // Three pages and four tabs: the first tab belongs to no page, so page i is at tab i + 1, and
    // CurrentPage counts like the tabs.
    ASSERT_EQ(tabs.Count(), 4);
    EXPECT_EQ(pages.CurrentPage(), 1);
    CPage &second = desk.Page(1), &third = desk.Page(2);
    desk.show.Content().groups.At(0)->linkedPage = 1;
    CScene *const start = second.scenes.At(0);
    desk.show.Content().saDefaultScenes = {nullptr, start};

    // Moves the second page from index 1 to 2. What is kept by page index, here the default scenes
    // and the linked page of a group, has to move along with it.
    emit tabs.tabDropped(2, 3);
    EXPECT_EQ(desk.show.Content().saDefaultScenes[2], start);
    EXPECT_EQ(&desk.Page(2), &second);
    EXPECT_EQ(desk.show.Content().currentPage, &second);
    EXPECT_EQ(desk.show.Content().groups.At(0)->linkedPage, 2);

    Click(Cell(0));
    // Tab 3 is the second page now, and its scene has just been started, so it can't be closed;
    // tab 2 is the third page, which is idle.
    tabs.CloseTab(3, false);
    EXPECT_EQ(tabs.Count(), 4) << "it plays";
    tabs.CloseTab(2, false);
    EXPECT_EQ(desk.show.Content().pages.Count(), 2);
    EXPECT_LT(desk.show.Content().pages.IndexOf(&third), 0);

    ASSERT_TRUE(tabs.AddTab("New"));
    emit tabs.tabAdded();
    EXPECT_EQ(desk.show.Content().currentPage->name, "New");
    EXPECT_EQ(pages.CurrentPage(), 3);
}

TEST_F(Arranging, PageOptionsGoToTheTab) {
    CPagesWnd &pages = Open();
    CHTabsWnd &tabs = *pages.findChild<CHTabsWnd *>();
    desk.Page().displayMode = 2;
    user.Will({[](QDialog &dialog) {
        Beside<QLineEdit>(dialog, "Name").setText("Front");
        Control<CPicturePathEdit>(dialog).findChild<QLineEdit *>()->setText("/nowhere.png");
        Button(dialog, "Image").click();
        QTest::keyClick(&dialog, Qt::Key_Return);
    }});
    emit tabs.doubleClicked(1);
    EXPECT_EQ(tabs.Name(1), "Front");
    EXPECT_EQ(desk.Page().picture, "/nowhere.png");
    EXPECT_EQ(desk.Page().displayMode, 2);
    EXPECT_TRUE(desk.Page().drawPicture) << "the disk with it may be away";
    // No checks follow: the calls only have to return, even for tab 7, which doesn't exist.
    user.Will({[](QDialog &dialog) { dialog.reject(); }});
    emit tabs.doubleClicked(0);
    emit tabs.doubleClicked(7);
}

TEST_F(Arranging, ANewSceneTakesAtMostOneDynamicEffect) {
    auto &running = desk.show.Content().runningEffectScenes;
    const auto add = [&](std::unique_ptr<CEffect> effect, const QString &name) {
        running.Append(std::make_unique<CEffectScene>(name))->effects.Append(std::move(effect));
    };
    add(std::make_unique<CPresetEffect>(), "Static");
    add(std::make_unique<CPanTiltEffect>(), "Up & down");
    add(std::make_unique<CPanTiltEffect>(), "Line");
    CAddSceneDlg dialog(running.At(1), nullptr);
    EXPECT_EQ(dialog.Name(), "Scene 1");
    EXPECT_EQ(dialog.DynamicEffect(), running.At(1));
    for (QCheckBox *box : dialog.findChildren<QCheckBox *>()) {
        // Up & down is chosen from the start and isn't clicked, so ticking Line has to replace it.
        // The other clicks take in Static and the live levels. Qt shows a doubled & in a label as
        // a single one.
        if (box->text() != "Up && down") {
            box->click();
        }
    }
    EXPECT_TRUE(dialog.WithLiveLevels());
    EXPECT_EQ(dialog.DynamicEffect(), running.At(2));
    EXPECT_EQ(dialog.StaticEffects(), QVector<CEffectScene *>{running.At(0)});
    // Takes Line out of the running effects; the dialog must look there again instead of handing
    // out its old pointer.
    running.Take(2);
    EXPECT_EQ(dialog.DynamicEffect(), nullptr) << "it ended while the dialog was open";
}
