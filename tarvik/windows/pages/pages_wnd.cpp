/*
 * Builds the tabs, the grid of buttons and the editor stack that takes their place, and carries
 * calls between them, the show and the desk. Tab 0 holds the effect scenes and tab n the page n -
 * 1, so indexes shift by one wherever tabs meet pages. A change of tab goes through
 * SetCurrentPage, which brings show, strip and grid into line but returns at once while an editor
 * is open. ShowButtons catches up when the stack is left. What starts or ends in the show only
 * marks the grid, which acts on it at a later tick.
 */
#include "tarvik/windows/pages/pages_wnd.h"

#include <QAction>
#include <QToolButton>
#include <QVBoxLayout>

#include "common/base/texts.h"
#include "common/widgets/bars/tool_button_style.h"
#include "common/widgets/modal_boxes.h"
#include "common/windows/shell/unattended.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/fixtures/group.h"
#include "tarvik/model/pages/page.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/widgets/panels/skin_tool_bar.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/widgets/tabs/vn_tabs_wnd.h"
#include "tarvik/windows/desk_windows.h"
#include "tarvik/windows/main_wnd.h"
#include "tarvik/windows/pages/dialogs/page_options_dlg.h"
#include "tarvik/windows/pages/editors/button_editors.h"
#include "tarvik/windows/pages/editors/editor_stack.h"
#include "tarvik/windows/pages/page_scroll_area.h"
#include "tarvik/windows/pages/scene_uses.h"

namespace {

/// The scene editor has its width, and two lines of buttons stay in sight, whatever the panes around need.
constexpr QSize kLeastSize(380, 160);
// Side of the window buttons and of the warning icons, and also the height of the gap that
// ShowWarnings puts between them.
constexpr int kWindowButton = 32;

// Looks the show up at each call, so nothing here holds on to the content of a show that has been
// replaced.
ShowContent &Content() {
    return GetShow()->Content();
}

}  // namespace

// Members are built in the order of their declaration, so commands is ready when calendar takes
// it. TabNames() already reads the show's pages here, so a show must exist before this window is
// made.
CPagesWnd::CPagesWnd(QWidget *parent)
    : QWidget(parent),
      commands(*this),
      calendar(commands, this),
      triggers(*this),
      tabs(new CVNTabsWnd(TabNames(), true, kLockAddButtons, this)),
      buttonsView(new QWidget(this)),
      editors(new CEditorStack(this)),
      windowButtons(NewWindowButtons()) {
    setMinimumSize(kLeastSize);
    auto *area = new CPageScrollArea(this);
    page = new CPageWnd(commands, area);
    area->setFrameShape(QFrame::NoFrame);
    // The area then stretches the grid to its own width, and the grid can fit its columns to the
    // room there is.
    area->setWidgetResizable(true);
    area->setWidget(page);

    auto *below = new QHBoxLayout;
    below->addWidget(area, 1);
    below->addWidget(windowButtons);
    auto *column = new QVBoxLayout(buttonsView);
    column->setContentsMargins(0, 0, 0, 0);
    column->setSpacing(0);
    column->addWidget(tabs);
    column->addLayout(below, 1);
    auto *views = new QVBoxLayout(this);
    views->setContentsMargins(0, 0, 0, 0);
    views->addWidget(buttonsView);
    views->addWidget(editors);
    // Both views sit in the same layout, where a hidden widget takes no room. One of them has to
    // be hidden at a time: the handler of entered and ShowButtons swap them.
    editors->hide();

    // The effects and the first page stay where they are.
    tabs->tabs->SetFirstMovable(2);
    tabs->tabs->SetFirstClosable(2);
    tabs->tabs->SetDragEnabled(true);
    // Names what else is affected when a page is closed. Tab 2, the first that can be closed, is
    // the page at index 1. The page is used without a null check, so the strip may ask only about
    // tabs that have one.
    tabs->tabs->alsoGoes = [](int tab) {
        QVector<CScene *> scenes;
        for (const auto &scene : Content().pages.At(tab - 1)->scenes) {
            scenes.append(scene.get());
        }
        return UsesOfScenes(scenes);
    };
    // Set before the connection below is made, so restoring the option does not write it back.
    tabs->SetTabsVisible(GetOptions()->windowParams.pagesTabs);
    connect(tabs, &CVNTabsWnd::visibleChanged, [](bool visible) { GetOptions()->windowParams.pagesTabs = visible; });
    connect(tabs->tabs, &CTabStrip::tabChanged, this, &CPagesWnd::SetCurrentPage);
    connect(tabs->tabs, &CTabStrip::tabAdded, this, &CPagesWnd::AddPage);
    connect(tabs->tabs, &CTabStrip::tabClosed, this, &CPagesWnd::ClosePage);
    connect(tabs->tabs, &CTabStrip::tabDropped, this, &CPagesWnd::SwapPages);
    connect(tabs->tabs, &CTabStrip::doubleClicked, this, &CPagesWnd::EditOptions);
    connect(&commands, &CCommandButtons::changed, page, &CPageWnd::PlayingChanged);
    connect(page, &CPageWnd::editWanted, this, &CPagesWnd::Edit);
    // ensureVisible() takes a point and margins around it, so the centre with half the size brings
    // the whole button into sight. A button 100 wide at x = 200 has its centre at 249, and a
    // margin of 50 covers 199 to 299.
    connect(page, &CPageWnd::buttonAdded, area, [area](const QRect &place) {
        area->ensureVisible(place.center().x(), place.center().y(), place.width() / 2, place.height() / 2);
    });
    connect(editors, &CEditorStack::entered, this, [this] {
        buttonsView->hide();
        editors->show();
    });
    connect(editors, &CEditorStack::left, this, &CPagesWnd::ShowButtons);
    // Has to come last: it ends in SetCurrentPage, which uses page, and page gets its value only
    // in this body.
    UpdateTabs();
}

// Runs from the initializer list, before page has a value, so it may use this window only as a
// parent and as the context of connections.
QWidget *CPagesWnd::NewWindowButtons() {
    struct Button {
        Icon32 icon;
        Text tip;
        std::function<void()> run;
    };
    const Button kButtons[] = {
        {Icon32::Close, Text::Close, [] { GetMainWnd().Close(); }},
        {Icon32::Maximize, Text::Maximize, [] { GetMainWnd().Maximize(); }},
        {Icon32::Minimize, Text::Minimize, [] { GetMainWnd().Minimize(); }},
        {Icon32::LeaveLivePanel, Text::LeaveLivePanel,
         [] {
             // Without such an action the click does nothing.
             if (QAction *livePanel = GetMainWnd().Action(SharedAction::LivePanel)) {
                 livePanel->trigger();
             }
         }},
    };
    auto *box = new QWidget(this);
    auto *column = new QVBoxLayout(box);
    column->setContentsMargins(0, 10, 10, 10);
    column->setSpacing(10);
    for (const Button &row : kButtons) {
        auto *button = new CSkinButton(row.icon, row.tip, kWindowButton, kWindowButton);
        // The connection keeps its own copy of the function, so it goes on working after the local
        // table is gone.
        connect(button, &QToolButton::clicked, this, row.run);
        column->addWidget(button);
    }
    // The stretch must stay the last item of the column, because ShowWarnings counts back from the
    // end to find its place.
    column->addStretch();
    // Stays hidden until resizeEvent finds the live panel option set.
    box->hide();
    return box;
}

/// Without a tool bar, the column of buttons tells that the output is muted.
void CPagesWnd::ShowWarnings(const QList<QAction *> &warnings) {
    auto *column = static_cast<QVBoxLayout *>(windowButtons->layout());
    // With four buttons and the stretch there are five items, so the gap goes to index 4, the
    // warnings follow from 5 on, and the stretch stays last. A second call would add another gap
    // and another set of buttons.
    int place = column->count() - 1;  // before the free room
    column->insertSpacing(place++, kWindowButton);
    for (QAction *warning : warnings) {
        auto *button = new QToolButton(windowButtons);
        button->setDefaultAction(warning);
        button->setFocusPolicy(Qt::NoFocus);
        button->setIconSize({kWindowButton, kWindowButton});
        UseToolButtonStyle(button);
        // Each button's handler looks at the whole list, so the background comes out right
        // whichever warning changed. The list is captured by value because the handler outlives
        // this call.
        const auto show = [this, button, warning, warnings] {
            // A warning that cannot be checked shows whenever its action is visible, one that can
            // be checked only while it is.
            button->setVisible(warning->isVisible() && (!warning->isCheckable() || warning->isChecked()));
            // What can be checked keeps the stage dark.
            const bool isDark = std::any_of(warnings.begin(), warnings.end(), [](auto *it) { return it->isChecked(); });
            QPalette colors;
            colors.setColor(QPalette::Window, CSkinManager::Color(SkinColor::Alarm));
            windowButtons->setPalette(isDark ? colors : QPalette());
            windowButtons->setAutoFillBackground(isDark);
        };
        connect(warning, &QAction::changed, button, show);
        // The signal reports later changes only, so the present state has to be applied once by
        // hand.
        show();
        column->insertWidget(place++, button);
    }
}

void CPagesWnd::resizeEvent(QResizeEvent *event) {
    QWidget::resizeEvent(event);
    // With its frame the window gains and loses height.
    windowButtons->setVisible(GetOptions()->windowParams.livePanel);
}

// --- Tabs

QStringList CPagesWnd::TabNames() const {
    QStringList names{Translate(Text::Effects)};
    for (const auto &shown : Content().pages) {
        names += shown->name;
    }
    return names;
}

void CPagesWnd::SetCurrentPage(int tab) {
    // Leaves currentTab alone during editing, so ShowButtons can return to the same tab.
    if (editors->Front()) {
        return;
    }
    // With three pages the valid tabs are 0 to 3, so 7 becomes 3 and -1 becomes 0.
    currentTab = qBound(0, tab, Content().pages.Count());
    // The show is given a page index even on the effects tab: tabs 0 and 1 both give index 0.
    GetShow()->pages.SetCurrentPage(std::max(currentTab - 1, 0));
    tabs->tabs->SetCurrent(currentTab);
    if (ShowsEffects()) {
        page->ShowEffects();
    } else {
        page->ShowPage();
    }
    if (QAction *addTrigger = GetMainWnd().Action(SharedAction::AddTrigger)) {
        addTrigger->setEnabled(!ShowsEffects());
    }
}

void CPagesWnd::UpdateTabs() {
    tabs->tabs->SetTabs(TabNames());
    // Goes to the first page, or to the effects when there is no page: three tabs give 1, a single
    // one gives 0. With an editor open only the names change.
    SetCurrentPage(std::min(1, tabs->tabs->Count() - 1));
}

void CPagesWnd::LanguageChanged() {
    // Only the effects tab has a translated name; the others come from the show.
    tabs->tabs->SetName(0, TabNames().first());
    editors->FollowFront();
}

void CPagesWnd::AddPage() {
    GetShow()->pages.AddPage(Translate(Text::New), true);
    GetDesk().state.showChanges.Add();
    SetCurrentPage(tabs->tabs->Current());
}

void CPagesWnd::ClosePage(int tab) {
    // The tab the strip has gone to is noted before the show is changed.
    const int next = tabs->tabs->Current();
    if (GetShow()->pages.RemovePage(tab - 1)) {
        GetDesk().state.showChanges.Add();
        SetCurrentPage(next);
    } else {
        // Rebuilding the strip from the show also selects the first page, not the tab that was to
        // be closed.
        UpdateTabs();  // it plays: its tab comes back
    }
}

void CPagesWnd::SwapPages(int from, int to) {
    // A tab dropped from 3 to 2 swaps pages 2 and 1, and tab 2 becomes the current one.
    GetShow()->pages.SwapPages(from - 1, to - 1);
    GetDesk().state.showChanges.Add();
    SetCurrentPage(to);
}

void CPagesWnd::EditOptions(int tab) {
    ShowContent &content = Content();
    CPage *edited = content.pages.At(tab - 1);
    // For tab 0 a null page is expected and stands for the effects, which relies on At(-1) giving
    // null. For a higher tab it means that there is no such page.
    if ((tab > 0 && !edited) || !GetMainWnd().Lock().CheckLock(kLockEditButtons)) {
        return;
    }
    // The effects have no name to edit, hence the null pointer. A page's name is read again after
    // the dialog, which has to write it through this pointer.
    const PageOptions options =
        edited ? PageOptions{&edited->name, edited->triggers, edited->picture, edited->displayMode, edited->drawPicture}
               : PageOptions{nullptr, content.effectsTriggerSet, content.effectsPicturePath, content.effectsPictureMode,
                             content.effectsPictureOn};
    const CModalGuard guard;
    if (CPageOptionsDlg(options, this).exec() != QDialog::Accepted) {
        return;
    }
    if (edited) {
        tabs->tabs->SetName(tab, edited->name);
        for (const auto &scene : edited->scenes) {
            GetMainWnd().Windows().ForEach(&CDeskWindow::SceneRenamed, *scene);  // windows name its page too
        }
    }
    GetDesk().state.showChanges.Add();
    page->update();
}

// --- Editors

void CPagesWnd::Edit(const PageButton &button) {
    // The show goes on while the password is asked: the button is looked at afterwards.
    if (editors->Front() || !CEditorStack::MayEdit() || !button.Look()) {
        return;
    }
    // The current page may have changed during the question as well. Effect scenes lie on no page,
    // so they are left out of this test.
    if (button.kind != PageButton::Effect && button.GetPage() != Content().currentPage) {
        return;
    }
    if (button.kind == PageButton::Scene && !CanEditScene(*button.GetScene(), this)) {
        return;
    }
    // Without an editor for this button the grid just stays. Otherwise the stack's entered signal
    // hides it, so nothing is switched here.
    if (std::unique_ptr<CPageEditor> editor = NewEditor(button)) {
        editors->Open(std::move(editor));
    }
}

void CPagesWnd::ShowButtons() {
    page->MakeRoomForResized();
    editors->hide();
    buttonsView->show();
    // Takes effect only because the stack is empty by now; with an editor still in front it would
    // return and leave the grid as it was.
    SetCurrentPage(currentTab);
    page->SelectionChanged();
    GetDesk().ViewsOutdated(View::PresetValues | View::ChannelValues | View::EditMarks);  // the live levels again
    GetMainWnd().ScenesChanged();
    GetMainWnd().AutoSave();
}

bool CPagesWnd::KeyPressed(int key, bool ctrl) {
    return editors->Front() && editors->Front()->KeyPressed(key, ctrl);
}

// --- What others want

void CPagesWnd::RefreshButtons() {
    page->LayoutButtons();
}

// Reaches the grid, not the editor stack, in spite of its name.
void CPagesWnd::RefreshEditor() {
    page->SelectionChanged();
}

int CPagesWnd::ColumnCount() const {
    return page->ColumnCount();
}

void CPagesWnd::RunButton(CPage &own, CTriggerButtonData &button, bool on, bool withListed) {
    commands.Run(own, button, on, withListed);
}

void CPagesWnd::PressButton(CPage &own, CTriggerButtonData &button, bool on) {
    commands.Press(own, button, on);
}

// --- What the desk tells

void CPagesWnd::ShowLoaded() {
    UpdateTabs();
    // By now UpdateTabs has set the current page, and only an unattended run lets the calendar go
    // on by itself.
    if (CUnattended::IsActive()) {
        calendar.Resume();
    }
}

// Must be called while the show still exists, since leaving the editor stack leads to ShowButtons,
// which reads the show's pages.
void CPagesWnd::ShowClosing() {
    editors->CloseAll();  // they hold the show's scenes
    page->ShowClosing();
}

void CPagesWnd::TimerTick(int elapsedMs) {
    // Either the front editor or the grid gets the tick, never both.
    if (CPageEditor *editor = editors->Front()) {
        editor->Tick(elapsedMs);
    } else {
        page->Tick();
    }
}

void CPagesWnd::LiveValuesChanged() {
    page->RedrawSliders();
}

// Only sets a flag, so ten scenes that start between two ticks do not cause ten updates.
void CPagesWnd::SceneStarted(CPage &, CScene &) {
    page->PlayingChanged();
}

void CPagesWnd::SceneEnding(CPage &, CScene &) {
    page->PlayingChanged();
}

void CPagesWnd::SceneEnded(CPage &, CScene &scene) {
    if (!scene.beatArmed) {  // else it is only dark until the next beat
        commands.ReleaseOnOffButtons(&scene);
    }
    page->PlayingChanged();
}

void CPagesWnd::PlaybackChanged(const TickResult &) {
    page->PlayingChanged();
}

// The two flags are independent and may come together. CSceneCopies reports PageButtons after
// adding a copy to a page, which leads to a new layout here.
void CPagesWnd::ViewsOutdated(Views views) {
    if (views.testFlag(View::PageButtons)) {
        RefreshButtons();
    }
    if (views.testFlag(View::Selection)) {
        RefreshEditor();
    }
}

void CPagesWnd::SceneGone(CScene &scene) {
    page->SceneGone(scene);
}
