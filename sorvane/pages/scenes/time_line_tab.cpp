/*
 * Builds a grid of buttons that press the controls of the time line and light up by its state. The
 * table kTransport drives it: the member pointer in each row names the control to press and also
 * the flag to read back. A button thus turns green for good only when `changed` reports the flag
 * as set, not because it was touched.
 */
#include "sorvane/pages/scenes/time_line_tab.h"

#include <QGridLayout>

#include "sorvane/pages/controls/layouts.h"
#include "sorvane/pages/controls/look.h"
#include "sorvane/pages/controls/tool_bar.h"

namespace sorvane {
namespace {

struct Transport {
    CTimeLineControl::Button button;
    Icon icon;
    const char *name;
};

constexpr int kColumns = 3;
constexpr Transport kTransport[] = {
    {&SpTimeLine::play, Icon::Play, "Play"},         {&SpTimeLine::pause, Icon::Pause, "Pause"},
    {&SpTimeLine::stop, Icon::Stop, "Stop"},         {&SpTimeLine::go, Icon::Go, "Go"},
    {&SpTimeLine::prev, Icon::Previous, "Previous"}, {&SpTimeLine::next, Icon::Next, "Next"},
};

}  // namespace

CTimeLineTab::CTimeLineTab(CRemote &remote, QWidget *parent) : QWidget(parent) {
    auto *bar = new CToolBar(kZones, &remote.session, this);
    bar->SetTitle(tr("Timeline"));
    auto *tiles = new QWidget(this);
    auto *grid = new QGridLayout(tiles);
    grid->setSpacing(Margin());
    CTimeLineControl &timeLine = remote.timeLine;
    for (const Transport &row : kTransport) {
        auto *button = new CButton(row.icon, (OfWidth(1) - (kColumns + 1) * Margin()) / kColumns, row.name, tiles);
        button->SetIconSize(OfWidth(0.12));
        button->SetHeldIcon(Green(row.icon));
        button->ShowName();
        // The count before adding is the new button's place: the fourth finds 3, which gives row 1
        // and column 0.
        const int place = grid->count();
        grid->addWidget(button, place / kColumns, place % kColumns);
        connect(button, &CButton::pressed, &timeLine, [&timeLine, row] { timeLine.Press(row.button); });
        connect(&timeLine, &CTimeLineControl::changed, button, [&timeLine, row, button] {
            // row.button is evaluated before .* applies it, so this reads the flag of this row's
            // control.
            const bool on = timeLine.State().*row.button;
            button->SetIcon(on ? Green(row.icon) : row.icon);
            button->SetChosen(on);
        });
    }
    Padded(grid);
    setLayout(Column({bar, kStretch, tiles, kStretch}));
}

}  // namespace sorvane
