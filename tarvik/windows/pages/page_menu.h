/*
 * Declares the builder of the right-click menus of the page window. One public call makes the menu
 * for a button, the other the menu for the free space beside the buttons; the private helpers add
 * entries and turn changes into actions. No menu is kept here: each runs on after the call that
 * opened it has returned.
 */
#pragma once

#include <functional>
#include <initializer_list>

#include "common/base/texts.h"
#include "tarvik/widgets/skin_pictures.h"
#include "tarvik/windows/pages/buttons/page_buttons.h"

class CPageWnd;
class CSceneCopies;
class QAction;
class QMenu;
class QWidget;

/// What a right click offers on a button or beside all of them. Each entry looks for its object when it is chosen: the
/// show goes on while the menu is open.
class CPageMenu {
public:
    // Both are held by reference and used by entries chosen later, so they must outlive this
    // object and its open menus.
    CPageMenu(CPageWnd &window, CSceneCopies &copies) : window(window), copies(copies) {}

    void Open(const PageButton &button, const QPoint &globalPosition);
    void OpenForPage(const QPoint &globalPosition);

private:
    // One line of a group of which at most one is ticked; `value` is the number that the model
    // stores.
    struct Choice {
        Text text;
        int value;
    };
    using Action = std::function<void()>;
    // A change to an object that has already been found, so it takes a reference and needn't test
    // for null.
    template <class Object>
    using Change = std::function<void(Object &)>;

    QMenu *NewMenu();
    // The submenu belongs to the menu it is added to and goes with it.
    static QMenu &SubMenu(QMenu &menu, Text text, SkinPicture icon = {});
    static QAction &Add(QMenu &menu, const QString &text, SkinPicture icon, const Action &action);
    static QAction &Add(QMenu &menu, Text text, SkinPicture icon, const Action &action);
    static void AddCheck(QMenu &menu, const QString &text, bool isChecked, const Action &action);
    static void AddChoices(QMenu &menu, std::initializer_list<Choice> choices, int current,
                           const std::function<void(int)> &choose);

    void AddSceneEntries(QMenu &menu, const PageButton &button);
    void AddFadeLists(QMenu &menu, const PageButton &button);
    void AddTimeLines(QMenu &menu, const PageButton &button);
    void AddEffectEntries(QMenu &menu, const PageButton &button);
    void AddCommandEntries(QMenu &menu, const PageButton &button);

    void AddDefaults(QMenu &menu, const PageButton &button);
    void AddSizes(QMenu &menu, const PageButton &button);
    void AddPriority(QMenu &menu, const PageButton &button);
    void AddRelease(QMenu &menu, const PageButton &button);
    void AddBeats(QMenu &menu, const PageButton &button);
    /// One entry for each page but `without`.
    static void AddPages(QMenu &menu, const CPage *without, const std::function<void(CPage &)> &choose);

    // The actions returned hold `this` and a copy of the button, and may run at any time until the
    // menu closes.
    Action OnScene(const PageButton &button, const Change<CScene> &change);
    Action OnCommand(const PageButton &button, const Change<CTriggerButtonData> &change);
    void Remove(const PageButton &button);

    CPageWnd &window;
    CSceneCopies &copies;
};
