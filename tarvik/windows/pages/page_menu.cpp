/*
 * Builds a fresh context menu for each right click and fills it with entries that act on the show
 * later. An entry holds a copy of the button and asks it for its scene, effect or command again
 * when chosen, so an object that has gone by then makes it do nothing. Simple changes run through
 * OnScene or OnCommand, which also mark the show as changed and repaint the button. Entries that
 * alter places or sizes have the window lay out its buttons again. Check marks show the state at
 * the time the menu was built.
 */
#include "tarvik/windows/pages/page_menu.h"

#include <QMenu>

#include "common/base/texts.h"
#include "common/widgets/modal_boxes.h"
#include "tarvik/document/fading/fade_side.h"
#include "tarvik/document/show.h"
#include "tarvik/effects/effect_scene.h"
#include "tarvik/effects/kinds/matrix_video_effect.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/pages/page.h"
#include "tarvik/model/pages/trigger_button_data.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/desk_windows.h"
#include "tarvik/windows/fading_window.h"
#include "tarvik/windows/main_wnd.h"
#include "tarvik/windows/pages/dialogs/scenes_list_dlg.h"
#include "tarvik/windows/pages/effect_order.h"
#include "tarvik/windows/pages/page_wnd.h"
#include "tarvik/windows/pages/scene_copies.h"
#include "tarvik/windows/pages/scene_uses.h"
#include "tarvik/windows/time_line_window.h"

namespace {

constexpr int kNeutral = 50;  // speed and dimmer of a scene

}  // namespace

// --- Building blocks

QMenu *CPageMenu::NewMenu() {
    // The menu is shown with popup, which returns at once, so nobody is left to delete it. It
    // deletes itself on closing, and the window as its parent deletes it if the window goes first.
    auto *menu = new QMenu(&window);
    menu->setAttribute(Qt::WA_DeleteOnClose);
    return menu;
}

QMenu &CPageMenu::SubMenu(QMenu &menu, Text text, SkinPicture icon) {
    QMenu &subMenu = *menu.addMenu(Translate(text));
    subMenu.setIcon(CSkinManager::Picture(icon));
    return subMenu;
}

QAction &CPageMenu::Add(QMenu &menu, const QString &text, SkinPicture icon, const Action &action) {
    // Qt takes a single ampersand in a menu text as the mark of a shortcut key and hides it.
    // Doubled, it is shown: a page named "Rock & Pop" goes in as "Rock && Pop" and reads as it was
    // typed.
    QAction &entry = *menu.addAction(QString(text).replace('&', QLatin1String("&&")), action);
    entry.setIcon(CSkinManager::Picture(icon));
    return entry;
}

QAction &CPageMenu::Add(QMenu &menu, Text text, SkinPicture icon, const Action &action) {
    return Add(menu, Translate(text), icon, action);
}

void CPageMenu::AddCheck(QMenu &menu, const QString &text, bool isChecked, const Action &action) {
    QAction &entry = Add(menu, text, {}, action);
    entry.setCheckable(true);
    entry.setChecked(isChecked);
}

// Adds one checkable entry for each choice and ticks the one whose value equals `current`. If
// `current` is not among the values, none is ticked, which AddRelease relies on for its list mode.
void CPageMenu::AddChoices(QMenu &menu, std::initializer_list<Choice> choices, int current,
                           const std::function<void(int)> &choose) {
    for (const Choice &choice : choices) {
        // Both are captured by copy, because the entry is chosen long after this call and its
        // arguments have gone.
        AddCheck(menu, Translate(choice.text), choice.value == current, [choose, choice] { choose(choice.value); });
    }
}

// Wraps a change to a scene into an action for a menu entry. The button and the change are copied
// into it, and the scene is looked up when the action runs; without one, neither the show is
// marked as changed nor anything repainted. It serves effect buttons too, since their effect
// scenes are reached through GetScene as well.
CPageMenu::Action CPageMenu::OnScene(const PageButton &button, const Change<CScene> &change) {
    return [=] {
        if (CScene *scene = button.GetScene()) {
            change(*scene);
            GetDesk().state.showChanges.Add();
            window.Redraw(button);
        }
    };
}

// The same for trigger buttons: the command is looked up when the action runs, and a missing one
// leaves the show unmarked.
CPageMenu::Action CPageMenu::OnCommand(const PageButton &button, const Change<CTriggerButtonData> &change) {
    return [=] {
        if (CTriggerButtonData *command = button.GetCommand()) {
            change(*command);
            GetDesk().state.showChanges.Add();
            window.Redraw(button);
        }
    };
}

// --- The menus

void CPageMenu::Open(const PageButton &button, const QPoint &globalPosition) {
    QMenu *menu = NewMenu();
    // The window's signal is emitted with the copy of the button held by the entry, so a new
    // layout in the meantime can't pull it away.
    Add(*menu, Text::Edit, Icon16::Edit, [this, button] { emit window.editWanted(button); });
    if (button.kind == PageButton::Scene) {
        AddSceneEntries(*menu, button);
        AddFadeLists(*menu, button);
        AddTimeLines(*menu, button);
    } else if (button.kind == PageButton::Effect) {
        AddEffectEntries(*menu, button);
    } else {
        AddCommandEntries(*menu, button);
    }
    // This returns while the menu is still open. Whatever the entries captured must therefore be a
    // copy or outlive the menu.
    menu->popup(globalPosition + QPoint(5, 5));
}

void CPageMenu::OpenForPage(const QPoint &globalPosition) {
    QMenu *menu = NewMenu();
    // These actions belong to the main window and are only lent to the menu: adding an existing
    // QAction doesn't hand over ownership, so they survive when the menu deletes itself. An action
    // that doesn't exist is left out.
    const auto addShared = [menu](SharedAction action) {
        if (QAction *shared = GetMainWnd().Action(action)) {
            menu->addAction(shared);
        }
    };
    addShared(SharedAction::AddScene);
    if (!window.ShowsEffects()) {
        addShared(SharedAction::AddTrigger);
    }
    menu->addSeparator();
    for (const SharedAction release :
         {SharedAction::ReleaseScenes, SharedAction::ReleaseEffects, SharedAction::ReleaseLive,
          SharedAction::ReleaseCommands, SharedAction::ReleaseAll}) {
        addShared(release);
    }
    if (window.ShowsEffects()) {
        menu->addSeparator();
        // The question comes first because all effect buttons would move. The columns are counted
        // after the answer, so a window resized meanwhile gets the right number, and the layout
        // follows once the places are new.
        Add(*menu, Text::RearrangeEffects, {}, [this] {
            if (!AskToGoOn(&window, Translate(Text::Effects), Translate(Text::ButtonsWouldMove))) {
                return;
            }
            ArrangeEffects(window.ColumnCount());
            GetDesk().state.showChanges.Add();
            window.LayoutButtons();
        });
    }
    menu->popup(globalPosition + QPoint(5, 5));
}

void CPageMenu::AddSceneEntries(QMenu &menu, const PageButton &button) {
    // The references are good for building the menu only. No entry may capture them; each asks the
    // button again.
    const CScene &scene = *button.GetScene();
    CPage &page = *button.GetPage();
    // Shared by the plain duplicate, which passes the scene's own page, and by the submenu of
    // tabs, which passes the chosen one. It is copied into those entries together with the button.
    const auto duplicateTo = [this, button](CPage &target) {
        if (const CScene *source = button.GetScene()) {
            copies.Duplicate(*source, target);
        }
    };
    Add(menu, Text::Remove, Icon16::Remove, [=] { Remove(button); });
    AddDefaults(menu, button);
    Add(menu, Text::Duplicate, Icon16::Copy, [=] {
        if (CPage *own = button.GetPage()) {
            duplicateTo(*own);
        }
    });
    // Scenes with a video get no duplicate with an offset to other fixtures.
    if (!scene.Video()) {
        Add(menu, Text::DuplicateToFixtures, Icon16::Copy, [=] {
            if (CScene *source = button.GetScene()) {
                copies.AskOffset(*source);
            }
        });
    }
    // The tick is the opposite of the flag. With playInCurPage true the scene's triggers work on a
    // hidden page too, so the entry is unticked; choosing it sets the flag to false and limits
    // them to the shown tab.
    AddCheck(menu, Translate(Text::TriggerOnlyInCurrentTab), !scene.playInCurPage,
             OnScene(button, [](CScene &changed) { changed.playInCurPage = !changed.playInCurPage; }));
    AddCheck(menu, Translate(Text::DisplayInfo), scene.button.displayInfos,
             OnScene(button, [](CScene &changed) { changed.button.displayInfos = !changed.button.displayInfos; }));
    AddSizes(menu, button);
    AddPriority(menu, button);
    AddRelease(menu, button);
    AddBeats(menu, button);
    // With a single page there is no other tab to copy or move to. Anything added below this line
    // is missing in such a show.
    if (GetShow()->Content().pages.Count() < 2) {
        return;
    }
    AddPages(SubMenu(menu, Text::DuplicateToTab), &page, duplicateTo);
    // A running scene isn't offered for moving to another page.
    if (!button.IsRunning()) {
        AddPages(SubMenu(menu, Text::MoveToTab), &page, [this, button](CPage &target) {
            if (CScene *moved = button.GetScene()) {
                copies.MoveTo(*moved, target);
            }
        });
    }
}

void CPageMenu::AddFadeLists(QMenu &menu, const PageButton &button) {
    // Without a fading window there is nothing to drop the scene into, and the submenu is left
    // out.
    CFadingWindow *const fading = GetMainWnd().Windows().fading;
    if (!fading) {
        return;
    }
    QMenu &lists = SubMenu(menu, Text::DropSceneIntoFading);
    for (const auto &[name, side] : {std::pair(Text::FadeOut, &kFadeOut), std::pair(Text::FadeIn, &kFadeIn)}) {
        // `side` is captured with an initialiser because C++17 lambdas can't capture a structured
        // binding by its name alone. It is the address of one of the two constants, so it stays
        // valid while the menu is open.
        Add(lists, name, {}, [fading, button, side = side] {
            if (GetMainWnd().Lock().CheckLock(kLockFading) && button.GetScene()) {
                fading->AddScene(*button.GetScene(), *side);
            }
        });
    }
}

void CPageMenu::AddTimeLines(QMenu &menu, const PageButton &button) {
    CTimeLineWindow *const timeLine = GetMainWnd().Windows().timeLine;
    if (!timeLine) {
        return;
    }
    QMenu &lines = SubMenu(menu, Text::DropSceneToTimeline);
    const QStringList names = timeLine->SceneLineNames();
    // Runs one step past the names to add an entry for a new line. With two lines the entries pass
    // 0, 1 and -1, and the third has no name in the list, so it takes the text for "new".
    for (int i = 0; i <= names.size(); ++i) {
        const int line = i < names.size() ? i : -1;
        Add(lines, names.value(i, Translate(Text::New)), {}, [=] {
            if (CScene *scene = button.GetScene()) {
                timeLine->AddSceneBlock(*button.GetPage(), *scene, line);
            }
        });
    }
}

void CPageMenu::AddEffectEntries(QMenu &menu, const PageButton &button) {
    // An effect button offers no beat or release modes and no copying to tabs, unlike a scene on a
    // page.
    const CEffectScene &scene = *button.GetEffect();
    Add(menu, Text::Remove, Icon16::Remove, [=] { Remove(button); });
    AddDefaults(menu, button);
    Add(menu, Text::Duplicate, Icon16::Copy, [=] {
        if (const CEffectScene *source = button.GetEffect()) {
            copies.Duplicate(*source);
        }
    });
    AddSizes(menu, button);
    AddPriority(menu, button);
    // A scene may have no effect at all, so the pointer is tested before each of the two uses
    // below.
    const CEffect *effect = scene.FirstEffect();
    if (effect && effect->IsMatrixEffect()) {
        // The cast is allowed only after IsMatrixEffect has said yes. The value is read now for
        // the tick, while the entry turns over whatever is set when it is chosen.
        const bool applies = static_cast<const CMatrixColorEffect *>(effect)->appliesToSelection;
        AddCheck(menu, Translate(Text::ApplySelected), applies, OnScene(button, [](CScene &changed) {
                     auto *matrixEffect = static_cast<CMatrixColorEffect *>(changed.effects.At(0));
                     matrixEffect->appliesToSelection = !matrixEffect->appliesToSelection;
                 }));
    }
    // Offered while the effect runs, and for every page, since effects lie on none of them and
    // nothing has to be left out.
    if (effect && button.IsRunning()) {
        AddPages(SubMenu(menu, Text::GenerateSceneInTab), nullptr, [button](CPage &page) {
            const CEffectScene *source = button.GetEffect();
            // What is converted is the playing scene found for this button, not the button's own.
            // It is looked up again because the effect may have ended while the menu was open.
            CEffectScene *running = source ? GetShow()->effectPlayback.FindPlayingEffectScene(*source) : nullptr;
            if (running && GetMainWnd().Lock().CheckLock(kLockAddButtons)) {
                GetMainWnd().ConvertEffectToScene(page, *running);
            }
        });
    }
}

void CPageMenu::AddCommandEntries(QMenu &menu, const PageButton &button) {
    const CTriggerButtonData &command = *button.GetCommand();
    Add(menu, Text::Remove, Icon16::Remove, [=] { Remove(button); });
    AddCheck(menu, Translate(Text::TriggerOnlyInCurrentTab), !command.playInCurPage,
             OnCommand(button, [](CTriggerButtonData &changed) { changed.playInCurPage = !changed.playInCurPage; }));
    AddCheck(menu, Translate(Text::DisplayInfo), command.button.displayInfos,
             OnCommand(button, [](CTriggerButtonData &changed) {
                 changed.button.displayInfos = !changed.button.displayInfos;
             }));
    AddSizes(menu, button);
    menu.addSeparator();
    // The place in this array is the number stored in the command's mode, so the order must not
    // change.
    const QString modes[] = {Translate(Text::StartStop), Translate(Text::OnOff), Translate(Text::AutoRelease)};
    for (int mode = 0; mode < 3; ++mode) {
        AddCheck(menu, modes[mode], command.mode == mode,
                 OnCommand(button, [this, button, mode](CTriggerButtonData &changed) {
                     // The mode is set through the page instead of written to the field, and the
                     // window is told to compare what runs with what it shows. The page can be
                     // used unchecked because OnCommand has just found the command on it.
                     button.GetPage()->SetButtonMode(changed, mode);
                     window.PlayingChanged();
                 }));
    }
}

// --- Settings that several buttons have

void CPageMenu::AddDefaults(QMenu &menu, const PageButton &button) {
    // Both defaults go through the live controls rather than straight into the scene's fields, the
    // same way triggers set them.
    Add(menu, Text::DefaultSpeed, Icon16::Tick,
        OnScene(button, [](CScene &scene) { GetMainWnd().Live().SetSceneSpeed(scene, kNeutral); }));
    Add(menu, Text::DefaultDimmer, Icon16::Tick,
        OnScene(button, [](CScene &scene) { GetMainWnd().Live().SetSceneDimmer(scene, kNeutral); }));
}

void CPageMenu::AddSizes(QMenu &menu, const PageButton &button) {
    QMenu &sizes = SubMenu(menu, Text::Size, Icon16::Size);
    const int current = button.Look()->size;
    for (const ButtonSize &offered : ButtonSizes()) {
        // A new size changes which cells the button covers, so MakeRoom lays the page out again; a
        // repaint in the old place would not do.
        AddCheck(sizes, offered.name, offered.size == current, [this, button, size = offered.size] {
            if (ButtonLook *look = button.Look()) {
                look->size = size;
                GetDesk().state.showChanges.Add();
                window.MakeRoom(button);
            }
        });
    }
}

void CPageMenu::AddPriority(QMenu &menu, const PageButton &button) {
    // The values are the numbers stored in the scene: 1 lets the latest action win, 0 the highest
    // value.
    AddChoices(SubMenu(menu, Text::Priority, Icon16::Priority),
               {{Text::LatestAction, 1}, {Text::HighestTakesPriority, 0}}, button.GetScene()->priority,
               [=](int priority) { OnScene(button, [=](CScene &scene) { scene.priority = priority; })(); });
}

void CPageMenu::AddRelease(QMenu &menu, const PageButton &button) {
    QMenu &releases = SubMenu(menu, Text::ReleaseMode, Icon16::ReleaseMode);
    const int current = int(button.GetScene()->release);
    // The four numbers are cast straight to Release and must match its values. The list mode
    // stands apart below, because choosing it opens a dialogue first.
    AddChoices(
        releases, {{Text::None, 0}, {Text::IfIdenticalChannels, 1}, {Text::ReleaseAuto, 2}, {Text::ReleaseAll, 3}},
        current, [=](int release) { OnScene(button, [=](CScene &scene) { scene.release = Release(release); })(); });
    AddCheck(releases, Translate(Text::ReleaseList), current == int(Release::List),
             OnScene(button, [this, button](CScene &scene) {
                 // Nothing changes in the mode when the dialogue returns false. An accepted list
                 // without scenes becomes no release at all, so list mode is never set here with
                 // nothing in it.
                 if (CScenesListDlg::EditReleaseList(*button.GetPage(), scene, &window)) {
                     scene.release = scene.releaseScenes.isEmpty() ? Release::Nothing : Release::List;
                 }
             }));
}

void CPageMenu::AddBeats(QMenu &menu, const PageButton &button) {
    // No entry stands for BeatMode::None. With mode 3 set, choosing 2 changes it to 2, and
    // choosing 2 once more leaves none.
    AddChoices(SubMenu(menu, Text::BeatMode, Icon16::BeatMode),
               {{Text::BeatOnSteps, 1},
                {Text::BeatWithFadeAndHold, 2},
                {Text::LoopsOnBeat, 3},
                {Text::RestartOnBeat, 4},
                {Text::BeatOnOff, 5}},
               int(button.GetScene()->beatMode), [=](int mode) {
                   OnScene(button, [=](CScene &scene) {
                       // The checked one again takes it away.
                       scene.beatMode = scene.beatMode == BeatMode(mode) ? BeatMode::None : BeatMode(mode);
                   })();
               });
}

void CPageMenu::AddPages(QMenu &menu, const CPage *without, const std::function<void(CPage &)> &choose) {
    const OwnedList<CPage> &pages = GetShow()->Content().pages;
    for (int i = 0; i < pages.Count(); ++i) {
        if (pages.At(i) == without) {
            continue;
        }
        // The entry keeps the page's number instead of a pointer, which could dangle after a page
        // was removed. If there is no page under that number any more, nothing happens.
        Add(menu, pages.At(i)->name, {}, [choose, i] {
            if (CPage *page = GetShow()->Content().pages.At(i)) {
                choose(*page);
            }
        });
    }
}

// Removes the object behind a button after asking. The desk goes on during the question, so the
// button is checked once more before anything is removed by its number.
void CPageMenu::Remove(const PageButton &button) {
    if (GetDesk().state.standAloneOpen && (button.kind == PageButton::Scene || button.kind == PageButton::Effect)) {
        ShowInformation(&window, button.Name(), Translate(Text::CloseStandAloneFirst));
        return;
    }
    // Kept as an identity of the object: after the question the address is compared, never
    // followed.
    const ButtonLook *const look = button.Look();
    const CTriggerButtonData *command = button.GetCommand();
    const QString uses = command ? UsesOfButton(*command) : UsesOfScenes({button.GetScene()});
    // The name comes first and its uses below. Without uses the text would end in a line break,
    // which trimmed takes off.
    const QString things = (NameThings({}, {button.Name()}) + '\n' + uses).trimmed();
    // The lock is tested first, so while it refuses, the question isn't even shown.
    if (!GetMainWnd().Lock().CheckLock(kLockAddButtons) || !AskToRemove(&window, things)) {
        return;
    }
    CShow &show = *GetShow();
    // The removal below goes by index. If another scene had taken this number or another page were
    // current, the wrong one would be removed.
    if (button.GetPage() != show.Content().currentPage || button.Look() != look) {
        return;  // the show has gone on meanwhile
    }
    if (button.kind == PageButton::Scene) {
        show.pages.RemoveScene(button.index);
    } else if (button.kind == PageButton::Effect) {
        show.effectPlayback.RemoveEffectScene(button.index);
    } else {
        show.pages.RemoveTriggerButton(button.index, nullptr);
    }
    // Reached only after a removal; every earlier return leaves the show unmarked and the layout
    // as it was.
    GetDesk().state.showChanges.Add();
    window.LayoutButtons();
}
