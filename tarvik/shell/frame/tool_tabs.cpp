/*
 * Keeps the tools in one tabbed panel and moves each between the panel, a floating window and a
 * hidden place in the main window. A tab's number is also its index in entries, and current is the
 * entry in the panel, or -1. Clicks, detaching and attaching all end in Show, which empties the
 * panel before it fills it again. Show itself checks no lock: OnTabChanged does so for clicks and
 * FreeTab for automatic choices. Restore reads the places of floating tools from the options, and
 * StorePlaces writes them back.
 */
#include "tarvik/shell/frame/tool_tabs.h"

#include <QMainWindow>
#include <QPushButton>
#include <algorithm>

#include "common/base/nth.h"
#include "common/base/texts.h"
#include "common/widgets/program/floating_keys.h"
#include "common/widgets/program/window_places.h"
#include "tarvik/model/access.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/widgets/tabs/tool_wnd.h"
#include "tarvik/widgets/tabs/tools_wnd.h"
#include "tarvik/widgets/window_utils.h"
#include "tarvik/windows/main_wnd.h"

namespace {

// Indexed by Tool, not by tab, so it has to keep the order of that enum.
constexpr Text kTabTexts[CToolTabs::kTools] = {Text::Presets, Text::Cursors, Text::Commands, Text::Fade,
                                               Text::Timeline};

}  // namespace

CToolTabs::CToolTabs(QMainWindow &mainWindow, CToolsWnd &toolsPanel) : window(mainWindow), panel(toolsPanel) {
    connect(panel.tabs, &CVTabsWnd::tabChanged, this, &CToolTabs::OnTabChanged);
    connect(panel.tabs, &CVTabsWnd::tabDetached, this, &CToolTabs::OnTabDetached);
    // The button shows only while the current tool has an add function, and EmptyPanel hides it
    // again, so both the index and the function are there when it is clicked.
    connect(panel.button, &QPushButton::clicked, this, [this] { entries[size_t(current)].add(); });
    panel.button->hide();
    if (const CWindowPlaces *places = CWindowPlaces::Shared()) {
        connect(places, &CWindowPlaces::changed, this, [this] {
            // Other changes of the screens leave the panel alone: Restore runs only when the
            // stored place of a waiting tool can be seen again.
            if (std::any_of(entries.begin(), entries.end(), [](const Entry &entry) {
                    return entry.awaitsScreen && IsRectOnScreen(GetOptions()->toolWindows[size_t(entry.tool)]);
                })) {
                Restore();
            }
        });
    }
}

void CToolTabs::AddTool(Tool tool, QWidget &widget, std::function<void()> shown, std::function<void()> add) {
    // The entry and its tab are added together, which keeps their numbers equal. Tab and tool may
    // differ: without Cursors, Commands is tab 1 but tool 2.
    entries.push_back({tool, &widget, std::move(shown), std::move(add), {}});
    panel.tabs->AddTab(Nth(Icon32::PresetsTool, tool), Nth(Icon32::PresetsToolIdle, tool), Translate(kTabTexts[tool]));
    widget.hide();
}

// A locked tool isn't shown before somebody gives the password; it may float all the same, where it was left.
void CToolTabs::Restore() {
    const auto &places = GetOptions()->toolWindows;
    for (int tab = 0; tab < int(entries.size()); ++tab) {
        Entry &entry = entries[size_t(tab)];
        const QRect place = places[size_t(entry.tool)];
        // A second call leaves windows that already float where the user has put them.
        if (entry.floating) {
            continue;
        }
        // A valid place off the screens makes the tool wait behind its tab. An invalid one means
        // that it wasn't floating when the places were stored.
        entry.awaitsScreen = place.isValid() && !IsRectOnScreen(place);
        if (IsRectOnScreen(place)) {
            Float(tab);
            CWindowPlaces::Restore(*entry.floating, place);
        }
    }
    // Comes last, because Float may have taken the current tool out of the panel.
    RestoreFront();
}

void CToolTabs::RestoreFront() {
    Show(FreeTab(GetOptions()->windowParams.currentTab));
}

void CToolTabs::StorePlaces() const {
    COptionsStore &options = *GetOptions();
    // Without a current tool, 0 is stored instead of -1.
    options.windowParams.currentTab = std::max(CurrentTool(), 0);
    for (const Entry &entry : entries) {
        // A waiting tool doesn't float, so ToolRect would give an empty rectangle and wipe out the
        // place that it waits for.
        if (!entry.awaitsScreen) {
            options.toolWindows[size_t(entry.tool)] = ToolRect(entry.tool);
        }
    }
}

void CToolTabs::OnTabChanged(int tab) {
    if (tab < 0 || tab >= int(entries.size())) {
        return;
    }
    // The sum needs the lock features of the tools to follow each other in the order of Tool. When
    // the check fails, the tab strip goes back to the current tool, or to none, and the panel
    // stays as it was.
    if (!GetMainWnd().Lock().CheckLock(kLockPresets + entries[size_t(tab)].tool)) {
        current < 0 ? panel.tabs->LeaveAll() : panel.tabs->SetTabVisible(current, true);
        panel.tabs->EndDetach();
        return;
    }
    Show(tab);
}

/// Tools that nobody shows wait in the main window.
void CToolTabs::EmptyPanel() {
    if (QWidget *former = panel.TakeContent()) {
        former->hide();
        former->setParent(&window);
    }
    current = -1;
    panel.button->hide();
}

void CToolTabs::Show(int tab) {
    EmptyPanel();
    if (tab < 0) {
        panel.tabs->LeaveAll();
        // The panel disappears only when every tool floats. If the rest are merely locked, it
        // stays, so that their tabs can still be clicked.
        panel.setHidden(std::all_of(entries.begin(), entries.end(), [](const Entry &entry) { return entry.floating; }));
        return;
    }
    current = tab;
    const Entry &entry = entries[size_t(tab)];
    panel.SetContent(entry.widget, {}, Qt::ScrollBarAsNeeded);
    entry.widget->show();
    panel.tabs->SetTabVisible(tab, true);
    panel.tabs->EndDetach();
    panel.button->setVisible(bool(entry.add));
    panel.show();
    // Runs last, when the tool is already current and visible.
    if (entry.shown) {
        entry.shown();
    }
}

/// That of the wanted tool, else the first one that neither floats nor is locked; -1 when there is none.
int CToolTabs::FreeTab(int wantedTool) const {
    // The loop runs backwards, so this ends as the lowest free tab: with tab 0 floating and tabs 1
    // and 2 free, it is 1. A wanted tool of -1 matches nothing and so asks for just that.
    int first = -1;
    for (int tab = int(entries.size()) - 1; tab >= 0; tab--) {
        const Entry &entry = entries[size_t(tab)];
        if (entry.floating || GetMainWnd().Lock().IsLocked(kLockPresets + entry.tool)) {
            continue;
        }
        if (entry.tool == wantedTool) {
            return tab;
        }
        first = tab;
    }
    return first;
}

void CToolTabs::OnTabDetached(int tab) {
    Float(tab);
    // If the detached tool was the current one, Float has set current to -1 and the first free
    // tool takes its place. Otherwise the current one is shown again.
    Show(current < 0 ? FreeTab() : current);
}

void CToolTabs::Float(int tab) {
    Entry &entry = entries[size_t(tab)];
    if (entry.floating) {
        return;
    }
    // The panel has to let go of the widget before the floating window takes it.
    if (tab == current) {
        EmptyPanel();
    }
    entry.awaitsScreen = false;
    entry.floating = new CToolWnd(&window);
    PassKeysToParent(*entry.floating);
    // Captures the tab number rather than the entry, since a reference into the vector would break
    // when it grows.
    connect(entry.floating, &CToolWnd::attach, this, [this, tab] { OnAttach(tab); });
    entry.floating->SetContent(entry.widget, CToolWnd::Kind(entry.tool), {}, Qt::ScrollBarAsNeeded);
    entry.widget->show();
    panel.tabs->SetTabVisible(tab, false);
}

void CToolTabs::OnAttach(int tab) {
    Entry &entry = entries[size_t(tab)];
    if (!entry.floating) {
        return;
    }
    // Taken out first, or the widget would be deleted together with the window that holds it.
    entry.floating->TakeContent();
    // Deleted later because this runs inside a signal of that same window. The pointer is cleared
    // by hand, as it would stay set until then and the tool would still count as floating.
    entry.floating->deleteLater();
    entry.floating = nullptr;
    Show(tab);
}

void CToolTabs::ApplyLockToWindows() {
    // An unlocked current tool stays in front. With none, the new options may have freed one.
    if (current < 0 || GetMainWnd().Lock().IsLocked(kLockPresets + entries[size_t(current)].tool)) {
        Show(FreeTab());
    }
}

int CToolTabs::CurrentTool() const {
    return current < 0 ? -1 : entries[size_t(current)].tool;
}

QRect CToolTabs::ToolRect(int tool) const {
    for (const Entry &entry : entries) {
        if (entry.tool == tool && entry.floating) {
            return CWindowPlaces::PlaceOf(*entry.floating);
        }
    }
    // An empty rectangle stands for a tool that doesn't float, and StorePlaces stores it as such.
    return {};
}

void CToolTabs::Retranslate() {
    for (int tab = 0; tab < int(entries.size()); ++tab) {
        const Entry &entry = entries[size_t(tab)];
        panel.tabs->SetTabToolTip(tab, Translate(kTabTexts[entry.tool]));
        if (entry.floating) {
            entry.floating->Retranslate();
        }
    }
}
