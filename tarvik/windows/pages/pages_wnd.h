/*
 * Joins a Qt widget with the CPagesWindow interface, through which the program switches pages,
 * runs trigger buttons, opens editors and reports what happens in the show. Most calls are passed
 * on: running buttons to commands, trigger events to triggers, and what is to be seen to page or
 * editors. The shared state is currentTab, which only SetCurrentPage changes, so other code should
 * go through it to keep show, strip and grid together.
 */
#pragma once

#include <QWidget>

#include "tarvik/windows/pages/buttons/command_buttons.h"
#include "tarvik/windows/pages/buttons/page_buttons.h"
#include "tarvik/windows/pages/calendar_triggers.h"
#include "tarvik/windows/pages/page_triggers.h"
#include "tarvik/windows/pages_window.h"

// Used here only as pointers and a reference, so whoever works with Editors() must include the
// full type.
class CEditorStack;
class CPageWnd;
class CVNTabsWnd;

/// The pages of the show: a tab for the effect scenes, one for each page, and the buttons of the current one below.
/// While a button is edited, its editor takes their place.
class CPagesWnd : public QWidget, public CPagesWindow {
    Q_OBJECT

public:
    explicit CPagesWnd(QWidget *parent = nullptr);

    void SetCurrentPage(int tab) override;
    int CurrentPage() const override { return currentTab; }
    void RefreshButtons() override;
    void RefreshEditor() override;
    int ColumnCount() const override;
    void UpdateTabs() override;

    void RunButton(CPage &page, CTriggerButtonData &button, bool on, bool withListed) override;
    void PressButton(CPage &page, CTriggerButtonData &button, bool on) override;
    // Null takes the place of the scene that SceneEnded passes, as no single scene has ended.
    void TimeLineStopped() override { commands.ReleaseOnOffButtons(nullptr); }

    // The index counts within the page shown now. Edit looks the button up before it opens
    // anything.
    void EditScene(int index) override { Edit({PageButton::Scene, currentTab - 1, index, {}}); }
    void EditEffectScene(int index) override { Edit({PageButton::Effect, 0, index, {}}); }
    bool KeyPressed(int key, bool ctrl) override;
    CEditorStack &Editors() { return *editors; }

    void ShowWarnings(const QList<QAction *> &warnings) override;
    void StartTimer() override { calendar.Start(); }

    // What the desk tells
    void ShowClosing() override;
    void ShowLoaded() override;
    void LanguageChanged() override;
    void TimerTick(int elapsedMs) override;
    void FireTrigger(const TriggerEvent &event) override { triggers.Fire(event); }
    void LiveValuesChanged() override;
    void SceneStarted(CPage &page, CScene &scene) override;
    void SceneEnding(CPage &page, CScene &scene) override;
    void SceneEnded(CPage &page, CScene &scene) override;
    void PlaybackChanged(const TickResult &result) override;
    void ViewsOutdated(Views views) override;
    void SceneGone(CScene &scene) override;

protected:
    void resizeEvent(QResizeEvent *event) override;

private:
    QWidget *NewWindowButtons();
    QStringList TabNames() const;
    void AddPage();
    void ClosePage(int tab);
    void SwapPages(int from, int to);
    void EditOptions(int tab);
    void Edit(const PageButton &button);
    void ShowButtons();

    // Must stay above calendar, which is constructed with it.
    CCommandButtons commands;
    CCalendarTriggers calendar;
    CPageTriggers triggers{*this};
    CVNTabsWnd *tabs;
    // Has no value until the constructor's body makes the grid.
    CPageWnd *page;
    QWidget *buttonsView;  // the tabs and the page
    CEditorStack *editors;
    QWidget *windowButtons;  // for a window without a frame
    int currentTab = 0;
};
