/*
 * Lays out the live panel: button grids for the areas in tabs, a grid for the programmes below
 * them, and a column of tools at the side. The grids are created once; when the lists of the state
 * are replaced, tabs and grids are merely shown or hidden to match. A hint label shares the
 * splitter with them. Its text follows the status of the link, while its visibility follows the
 * lists, so the two are updated by separate methods.
 */
#include "quorbel/windows/quorbel_wnd.h"

#include <QLabel>
#include <QScrollArea>
#include <QScrollBar>
#include <QSplitter>
#include <QTabBar>
#include <QTabWidget>

#include "common/base/texts.h"
#include "common/widgets/frame.h"
#include "quorbel/link/panel_link.h"
#include "quorbel/windows/connect_wnd.h"
#include "quorbel/windows/live_buttons_wnd.h"

namespace {

// A height of 700 moves the connection box below the buttons, but keeps the wide margins and the
// large colour control. At 540 the margins shrink to 5 and the control is the small one as well.
constexpr int kLowHeight = 720, kVeryLowHeight = 560;

constexpr QColor kAreaColors[CLiveState::kAreas] = {
    {200, 200, 255}, {255, 200, 255}, {255, 200, 200}, {255, 255, 200}, {200, 255, 255}};

QIcon AreaIcon(int area) {
    QPixmap square(16, 16);
    QPainter painter(&square);
    DrawBox(painter, square.rect(), kAreaColors[area], Qt::black);
    return square;
}

// Returned without a parent; the tab widget or splitter that it is added to takes ownership.
QScrollArea *NewGrid(int area, CLiveState &state, const CLiveSettings &settings) {
    auto *scroller = new QScrollArea;
    scroller->setWidgetResizable(true);
    scroller->setFocusPolicy(Qt::NoFocus);
    scroller->setWidget(new CLiveButtonsWnd(area, state, settings));
    scroller->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    // With the horizontal bar switched off, a narrower area would cut buttons off. So room is kept
    // for the frame on both sides and for the vertical bar: a grid of 300 with a frame of 1 and a
    // bar of 16 needs 318.
    scroller->setMinimumWidth(scroller->widget()->minimumWidth() + 2 * scroller->frameWidth() +
                              scroller->verticalScrollBar()->sizeHint().width());
    return scroller;
}

}  // namespace

CQuorbelWnd::CQuorbelWnd(CPanelLink &panelLink, CLiveState &liveState, const CLiveSettings &settings,
                         int availableHeight, QWidget *parent)
    : QWidget(parent),
      connection(new CConnectWnd(panelLink, this)),
      link(panelLink),
      state(liveState),
      hint(new QLabel(this)),
      tabs(new QTabWidget(this)),
      programs(NewGrid(CLiveState::kPrograms, state, settings)) {
    tabs->setDocumentMode(true);
    tabs->setFocusPolicy(Qt::NoFocus);
    tabs->tabBar()->setFocusPolicy(Qt::NoFocus);
    // A tab is made for every possible area, and RebuildAreas hides the surplus. The index of a
    // tab is thus always its area number, and the letter comes from it: area 2 is C.
    for (int area = 0; area < CLiveState::kAreas; ++area) {
        tabs->addTab(NewGrid(area, state, settings), AreaIcon(area), Translate(Text::Zone) + ' ' + QChar('A' + area));
    }
    hint->setAlignment(Qt::AlignCenter);
    hint->setWordWrap(true);
    // The label of a server goes into this text, so characters that look like markup must show as
    // they are.
    hint->setTextFormat(Qt::PlainText);
    QFont large = hint->font();
    large.setPointSize(18);
    hint->setFont(large);
    auto *splitter = new QSplitter(Qt::Vertical, this);
    splitter->setHandleWidth(4);
    splitter->setChildrenCollapsible(false);
    splitter->addWidget(hint);
    splitter->addWidget(tabs);
    splitter->addWidget(programs);
    splitter->setSizes({0, QWIDGETSIZE_MAX, QWIDGETSIZE_MAX});  // half and half

    auto *layout = new QHBoxLayout(this);
    // Judged by the height available on the screen, once, at construction; later resizing doesn't
    // move anything between the columns.
    const bool isVeryLow = availableHeight < kVeryLowHeight;
    layout->setContentsMargins(QMargins() + (isVeryLow ? 5 : 10));
    auto *buttonColumn = new QVBoxLayout;
    buttonColumn->addWidget(splitter, 1);
    QBoxLayout *toolColumn = NewToolColumn(isVeryLow);
    (availableHeight < kLowHeight ? buttonColumn : toolColumn)->addWidget(connection);
    layout->addLayout(buttonColumn, 1);
    layout->addLayout(toolColumn);
    connect(&state, &CLiveState::listsReplaced, this, &CQuorbelWnd::RebuildAreas);
    connect(&link, &CPanelLink::statusChanged, this, &CQuorbelWnd::ShowHint);
    // Both are called once by hand, because the signals connected above tell only of later
    // changes.
    RebuildAreas();
    ShowHint();
}

QBoxLayout *CQuorbelWnd::NewToolColumn(bool isSmall) {
    auto *levels = new QHBoxLayout;
    levels->addWidget(new CLevelWnd(CLevelWnd::Dimmer, state, this));
    levels->addWidget(new CLevelWnd(CLevelWnd::Speed, state, this));
    auto *column = new QVBoxLayout;
    column->addWidget(new CColorWnd(state, isSmall, this));
    column->addWidget(new CLiveToolBarWnd(state, this));
    column->addLayout(levels, 1);
    return column;
}

void CQuorbelWnd::RebuildAreas() {
    const int areas = state.AreaCount();
    const bool hasPrograms = !state.Buttons(CLiveState::kPrograms).isEmpty();
    // Starts at 1, since the first tab is hidden together with the whole tab widget when there are
    // no areas. With three areas, tabs 1 and 2 are shown and the later ones hidden.
    for (int area = 1; area < CLiveState::kAreas; ++area) {
        tabs->setTabVisible(area, area < areas);
    }
    // Returns to the first tab, so that the current page can't be one that has just been hidden.
    tabs->setCurrentIndex(0);
    tabs->tabBar()->setVisible(areas > 1);
    tabs->setVisible(areas > 0);
    programs->setVisible(hasPrograms);
    // The hint is shown only when there is nothing to press: with programmes but no areas it stays
    // hidden.
    hint->setVisible(areas == 0 && !hasPrograms);
}

void CQuorbelWnd::ShowHint() {
    // The first condition that holds wins, so the order runs from the most basic obstacle to plain
    // waiting. The connected case speaks of missing scenes, because the label is visible only
    // while there are none.
    if (!link.HasNetwork()) {
        hint->setText(Translate(Text::WaitingForNetwork));
    } else if (link.IsRefused()) {
        hint->setText(Translate(Text::NoPlaceForRemote));
    } else if (link.IsConnected()) {
        hint->setText(Translate(Text::NoScenes));
    } else if (link.IsAlone()) {
        hint->setText(Translate(Text::NobodyAnswersRemote).arg(Translate(Text::StartSmartphonesServer)));
    } else if (link.ChosenServer() < 0) {
        hint->setText(Translate(Text::SearchingForDesks));
    } else {
        // ChosenServer() can't be negative in this branch, so it is fit to index the list of
        // servers.
        hint->setText(Translate(Text::WaitingForPeer).arg(link.Servers()[link.ChosenServer()].label));
    }
}
