#pragma once

#include <QList>

#include "tarvik/windows/desk_window.h"

class QAction;

/// The window with the pages of buttons, as the rest of the desk speaks to it. Tab 0 shows the effect scenes, tab n the
/// page n - 1.
class CPagesWindow : public CDeskWindow {
public:
    virtual void SetCurrentPage(int tab) = 0;  // not under an open editor
    virtual int CurrentPage() const = 0;
    bool ShowsEffects() const { return CurrentPage() <= 0; }

    /// Scenes or trigger buttons came or went, or changed their look.
    virtual void RefreshButtons() = 0;
    /// What the present view shows of the fixture selection and of what plays.
    virtual void RefreshEditor() = 0;
    /// How many buttons stand side by side.
    virtual int ColumnCount() const { return 1; }
    /// The strip of tabs, after pages came or went.
    virtual void UpdateTabs() = 0;

    /// Another trigger button or a remote control wants this one on or off. `withListed`: the buttons that it lists,
    /// too.
    virtual void RunButton(CPage &page, CTriggerButtonData &button, bool on, bool withListed) = 0;
    /// A trigger presses a button of any page, or lets go of one that is held. A button that stays on goes off again
    /// with the next press.
    virtual void PressButton(CPage &page, CTriggerButtonData &button, bool on) = 0;

    /// Buttons that started it and have nothing else to switch off are off.
    virtual void TimeLineStopped() {}

    // Opens the editor, unless the user may not or one is open.
    virtual void EditScene(int index) = 0;  // of the current page
    virtual void EditEffectScene(int index) = 0;
    /// For the open editor. False when there is none, or it has no use for the key.
    virtual bool KeyPressed(int key, bool ctrl) = 0;

    /// Commands that tell of trouble: in the live panel they show here while they are visible, and checked if they can
    /// be.
    virtual void ShowWarnings(const QList<QAction *> &) {}

    /// The calendar triggers, once the show plays.
    virtual void StartTimer() = 0;
};
