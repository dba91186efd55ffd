/*
 * Builds two pages of sample widgets: one with tab bars, tool bars, split bars and panels in
 * several states, the other with the help dialog alone. MakeToolBar supplies the same twelve
 * buttons for the lying, the cut off and the upright bar. Both page functions return a widget
 * without a parent, so the caller has to delete it; what is put into the layouts goes with the
 * page.
 */
#include <QBoxLayout>
#include <QLabel>
#include <QToolButton>

#include "common/base/nth.h"
#include "common/widgets/bars/tool_bar.h"
#include "pages.h"
#include "tarvik/widgets/panels/caption_wnd.h"
#include "tarvik/widgets/panels/custom_group_box.h"
#include "tarvik/widgets/panels/help_dlg.h"
#include "tarvik/widgets/panels/tool_bar_drag_drop.h"
#include "tarvik/widgets/panels/tool_bar_spacer.h"
#include "tarvik/widgets/panels/vn_split_bar.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/widgets/tabs/tools_wnd.h"
#include "tarvik/widgets/tabs/vn_tabs_wnd.h"

namespace {

CCustomToolBar *MakeToolBar(bool vertical) {
    auto *bar = new CCustomToolBar(vertical, vertical ? 64 : 32);
    for (int i = 0; i < 12; ++i) {
        auto *button = new QToolButton;
        button->setFixedSize(32, 32);
        button->setIconSize({24, 24});
        button->setIcon(CSkinManager::Picture(Nth(Icon24::Chaser, i)));
        button->setCheckable(true);
        button->setChecked(i == 2);
        button->setEnabled(i != 4);
        // A separator comes behind the first six.
        const int place = i + (i < 6 ? 0 : vertical ? 2 : 1);
        // Upright, two buttons share a row: button 5 goes to row 2, column 1, and button 6, moved
        // on to place 8, to row 4, column 0, so row 3 stays free. Lying, button 6 goes to column 7
        // and column 6 stays free.
        vertical ? bar->AddItem(button, place / 2, place % 2) : bar->AddItem(button, 0, place);
    }
    // Fills the gap left by the loop, so both have to change together.
    vertical ? bar->AddSeparator(3, 0, 1, 2) : bar->AddSeparator(0, 6);
    return bar;
}

}  // namespace

QWidget *MakeBarsPage() {
    auto *page = new QWidget;
    page->resize(900, 600);
    auto *column = new QVBoxLayout(page);

    for (const bool bandAtBottom : {true, false}) {
        auto *tabs = new CVNTabsWnd({"General", "Moving heads"}, bandAtBottom, 0);
        tabs->tabs->AddTab("Stage left", CSkinManager::Picture(Icon16::Stop));
        tabs->tabs->AddTab("Stage right");
        tabs->tabs->SetCurrent(1);
        column->addWidget(tabs);
    }
    auto *narrow = new CVNTabsWnd(QStringList{"Moving heads", "Wash lights", "Strobes"}, true, 0);
    narrow->setFixedWidth(220);
    column->addWidget(narrow);
    auto *hidden = new CVNTabsWnd({"General"}, true, 0);
    hidden->SetTabsVisible(false);
    column->addWidget(hidden);

    column->addWidget(MakeToolBar(false));
    auto *cut = MakeToolBar(false);
    // Twelve buttons of 32 pixels need at least 384, so this bar can't show them all.
    cut->setFixedWidth(250);
    column->addWidget(cut);
    auto *flat = new CVNSplitBar;
    flat->SetVertical(false);
    column->addWidget(flat);

    auto *row = new QHBoxLayout;
    // The stretch gives this row the height that is left over; the upright bar alone has six rows
    // of buttons, 192 pixels.
    column->addLayout(row, 1);
    auto *tools = new CToolsWnd;
    for (int i = 0; i < 5; ++i) {
        tools->tabs->AddTab(Nth(Icon32::PresetsTool, i), Nth(Icon32::PresetsToolIdle, i), {});
    }
    tools->SetContent(new QLabel("Presets"), Qt::AlignCenter, Qt::ScrollBarAsNeeded);
    row->addWidget(tools);
    row->addWidget(new CVNSplitBar);
    row->addWidget(MakeToolBar(true));
    row->addWidget(new CCaptionWnd);
    auto *box = new CCustomGroupBox("Direction");
    auto *content = new QVBoxLayout;
    auto *handle = new CToolBarDragDrop(1, "Master");
    handle->SetPixmap(CSkinManager::Picture(Icon16::Stop));
    content->addWidget(handle);
    content->addWidget(new CToolBarSpacer("Stage left"));
    box->AddLayout(content, true);
    row->addWidget(box);
    return page;
}

QWidget *MakeHelpPage() {
    auto *help = new CScrollHelpDlg;
    // Makes the dialog a plain widget. This has to come before it is shown, as setWindowFlags
    // hides a visible widget.
    help->setWindowFlags(Qt::Widget);
    return help;
}
