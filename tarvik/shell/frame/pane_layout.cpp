/*
 * Arranges the fixtures, the pages and the tools in two nested splitters, side by side or one
 * above the other, and strips the window down for the live panel. SetPanes must come before Apply,
 * which builds the splitters; a change of arrangement builds them anew around the same panes. The
 * arrangement, the sizes and the two window modes live in the options, and the methods here bring
 * the window in line with them. Changes of window flags go through SetWindowFlag, which restores
 * what Qt loses with them.
 */
#include "tarvik/shell/frame/pane_layout.h"

#include <QApplication>
#include <QBoxLayout>
#include <QMainWindow>
#include <QMenuBar>
#include <QToolBar>
#include <QWindow>
#include <numeric>

#include "common/widgets/theme.h"
#include "tarvik/model/access.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/shell/frame/main_actions.h"
#include "tarvik/widgets/panels/vn_split_bar.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/widgets/tabs/tools_wnd.h"
#include "tarvik/windows/main_wnd.h"

namespace {

/// Until the user moves the handles. Larger than any screen, so that they count as shares.
struct Shares {
    int fixtures, rest, pages, tools;
};
// QSplitter scales sizes to the room it has: 30000 and 50000 give the fixtures three eighths of
// the width, as far as minimum sizes allow.
constexpr Shares kSideBySide{30000, 50000, 53900, 65200};
constexpr Shares kOneAboveTheOther{28000, 72000, 46000, 54000};

// The settings hold the sizes of the panes in both arrangements: first of the one in use, then of the other.
constexpr int kPanes = 2;

/// A list that was never stored reads back as one 0.
void ApplySizes(QSplitter &splitter, const QVector<int> &stored) {
    // Sizes are taken only if there is one for each pane and their sum isn't 0; otherwise the
    // splitter keeps its shares. From 300, 500, 0, 0 it takes 300 and 500. If a pane is missing,
    // the number doesn't match and nothing is applied.
    const QList<int> sizes = stored.mid(0, kPanes).toList();
    if (sizes.size() == splitter.count() && std::accumulate(sizes.begin(), sizes.end(), 0) > 0) {
        splitter.setSizes(sizes);
    }
}

void StoreSizesOf(const QSplitter &splitter, QVector<int> &stored) {
    QVector<int> sizes = splitter.sizes().toVector();
    // Fills up with 0 when a pane is missing, so that the sizes of the other arrangement always
    // begin at index 2.
    sizes.resize(kPanes);
    stored = sizes + stored.mid(kPanes);
}

void ChangeArrangement(QVector<int> &stored) {
    // Swaps the two pairs: 300, 500, 400, 200 becomes 400, 200, 300, 500. If there is no second
    // pair yet, two zeros come first, which ApplySizes turns down, so the new arrangement starts
    // with the default shares.
    const QVector<int> other = stored.mid(kPanes);
    stored = (other.isEmpty() ? QVector<int>(kPanes) : other) + stored.mid(0, kPanes);
}

}  // namespace

CPaneLayout::CPaneLayout(QMainWindow &mainWindow, CMainActions &mainActions)
    : window(mainWindow), actions(mainActions) {
    connect(&Theme(), &CTheme::changed, this, &CPaneLayout::ApplySkin);
}

void CPaneLayout::SetPanes(QWidget *fixturesPane, QWidget *pagesPane, CToolsWnd *toolsPane) {
    fixtures = fixturesPane;
    pages = pagesPane;
    tools = toolsPane;
}

void CPaneLayout::Apply() {
    Rebuild();
    ApplyLivePanel();
}

/// The outer splitter holds the fixtures and the rest, the inner one the pages and the tools.
void CPaneLayout::Rebuild() {
    const auto &params = GetOptions()->windowParams;
    const Qt::Orientation orientation = params.sideBySide ? Qt::Horizontal : Qt::Vertical;
    // Taking the widget out hands it to this method; setCentralWidget would otherwise dispose of
    // it. It is null the first time, which the delete at the end allows.
    QWidget *former = window.takeCentralWidget();

    outer = new QSplitter(orientation);
    inner = new QSplitter(orientation);
    if (fixtures) {
        outer->addWidget(fixtures);
    }
    outer->addWidget(inner);
    if (pages) {
        inner->addWidget(pages);
    }
    if (tools) {
        auto *side = new QWidget;
        auto *layout = new QBoxLayout(params.sideBySide ? QBoxLayout::LeftToRight : QBoxLayout::TopToBottom, side);
        layout->setContentsMargins(0, 0, 0, 0);
        layout->setSpacing(0);
        layout->setSizeConstraint(QLayout::SetMaximumSize);  // only the bar is left while all tools float
        auto *splitBar = new CVNSplitBar(side);
        splitBar->SetVertical(params.sideBySide);
        if (params.sideBySide) {
            splitBar->setFixedWidth(splitBar->minimumWidth());
        } else {
            splitBar->setFixedHeight(splitBar->minimumHeight());
        }
        // Rebuild deletes the very bar that sends this signal. The queued call lets the bar finish
        // its own handling first.
        connect(splitBar, &CVNSplitBar::vnSplitPressed, this, &CPaneLayout::OnVnSplitPressed, Qt::QueuedConnection);
        layout->addWidget(splitBar);
        layout->addWidget(tools, 1);
        inner->addWidget(side);
    }
    for (QSplitter *splitter : {outer.data(), inner.data()}) {
        splitter->setChildrenCollapsible(false);
    }
    ApplySkin();
    window.setCentralWidget(outer);
    const Shares &shares = params.sideBySide ? kSideBySide : kOneAboveTheOther;
    // The default shares come first and hold wherever ApplySizes finds no usable sizes.
    outer->setSizes({shares.fixtures, shares.rest});
    inner->setSizes({shares.pages, shares.tools});
    ApplySizes(*outer, params.outerSplitterSizes);
    ApplySizes(*inner, params.innerSplitterSizes);
    delete former;  // the panes have left it
}

void CPaneLayout::ApplySkin() {
    for (QSplitter *splitter : {outer.data(), inner.data()}) {
        // Both are null until the first Rebuild, and the theme may change before that.
        if (splitter) {
            splitter->setStyleSheet(CSkinManager::StyleSheet(SkinSheet::Splitter));
            splitter->setHandleWidth(CSkinManager::SplitterHandle());
        }
    }
}

void CPaneLayout::StoreSizes() const {
    auto &params = GetOptions()->windowParams;
    if (outer && inner) {
        StoreSizesOf(*outer, params.outerSplitterSizes);
        StoreSizesOf(*inner, params.innerSplitterSizes);
    }
}

void CPaneLayout::OnVnSplitPressed(bool vertical) {
    auto &params = GetOptions()->windowParams;
    // QSplitter reports 0 for a hidden pane, and storing that would lose the size the user had
    // chosen.
    if (!params.livePanel) {  // which hides the fixtures
        StoreSizes();
    }
    params.sideBySide = !vertical;
    // Must go together with the change of `sideBySide`: the first pair always belongs to the
    // arrangement in use, and Rebuild reads it as such.
    ChangeArrangement(params.outerSplitterSizes);
    ChangeArrangement(params.innerSplitterSizes);
    Rebuild();
}

bool CPaneLayout::MayLeaveLivePanel() {
    // The lock is asked only while the live panel is on, so entering it is always possible.
    return !GetOptions()->windowParams.livePanel || GetMainWnd().Lock().CheckLock(kLockLivePanel);
}

void CPaneLayout::OnLivePanel() {
    if (MayLeaveLivePanel()) {
        bool &livePanel = GetOptions()->windowParams.livePanel;
        livePanel = !livePanel;
    }
    // Needed after a refusal too: the click has already toggled the checkable action, and this
    // sets its mark back to the real state.
    ApplyLivePanel();
}

void CPaneLayout::ApplyLivePanel() {
    const bool livePanel = GetOptions()->windowParams.livePanel;
    actions[Command::LivePanel].setChecked(livePanel);
    actions[Command::StayOnTop].setChecked(GetOptions()->stayOnTop);
    window.menuBar()->setHidden(livePanel);
    actions.ToolBar().setHidden(livePanel);
    if (fixtures) {
        fixtures->setHidden(livePanel);
    }
    if (tools) {
        // The parent is the widget Rebuild puts around the split bar and the tools, so both vanish
        // together. An option can keep them in the live panel.
        tools->parentWidget()->setHidden(livePanel && !GetOptions()->lockFlags[COptionsStore::kToolsInLivePanel]);
    }
    SetWindowFlag(Qt::FramelessWindowHint, livePanel);
    if (pages) {
        pages->updateGeometry();
    }
}

void CPaneLayout::OnStayOnTop() {
    bool &stayOnTop = GetOptions()->stayOnTop;
    stayOnTop = !stayOnTop;
    actions[Command::StayOnTop].setChecked(stayOnTop);
    SetWindowFlag(Qt::WindowStaysOnTopHint, stayOnTop);
}

/// Changing a flag hides a window.
void CPaneLayout::SetWindowFlag(Qt::WindowType flag, bool on) {
    // Leaves the window alone when nothing changes, which spares it being hidden and shown again
    // on every Apply.
    if (window.windowFlags().testFlag(flag) == on) {
        return;
    }
    // Both are read before the flag is set, because that hides the window. One that wasn't visible
    // yet stays hidden and takes the flag along to its first show.
    const bool visible = window.isVisible();
    const Qt::WindowStates state = window.windowState();
    window.setWindowFlag(flag, on);
    if (visible) {
        window.setWindowState(state);
        window.show();
        RaiseDialogs();
        window.activateWindow();
        QApplication::setActiveWindow(&window);  // Qt hears nothing when the system has left the keyboard there
    }
}

/// The window is a new one for the system: open dialogs would fall behind it.
void CPaneLayout::RaiseDialogs() {
    const auto widgets = window.findChildren<QWidget *>();
    for (QWidget *dialog : widgets) {
        // Modal dialogs are left alone. The test for visibility also matters for the next lines: a
        // top-level widget that is shown has a window handle, while one never shown may have none.
        if (dialog->isWindow() && dialog->isVisible() && !dialog->isModal()) {
            dialog->hide();
            // Ties the dialog to the new system window of the main window while it is hidden, so
            // that showing it puts it in front again.
            dialog->windowHandle()->setTransientParent(window.windowHandle());
            dialog->show();
        }
    }
}

void CPaneLayout::Maximize() {
    // Changing the window size falls under the same lock as leaving the live panel, though the
    // panel itself stays on.
    if (!MayLeaveLivePanel()) {
        return;
    }
    if (window.isMaximized()) {
        window.showNormal();
    } else {
        window.showMaximized();
    }
}

void CPaneLayout::Minimize() {
    // A locked live panel can't be put out of sight this way either.
    if (MayLeaveLivePanel()) {
        window.showMinimized();
    }
}
