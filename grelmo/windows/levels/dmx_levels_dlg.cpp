/*
 * Shows the output levels of one universe in a grid, beside the controls for the universe and the
 * number of rows. The grid gets its levels on every timer tick, and at once when the base class
 * signals shownChanged.
 */
#include "grelmo/windows/levels/dmx_levels_dlg.h"

#include <QSpinBox>

#include "common/widgets/numbers/universe_selector.h"
#include "common/windows/levels/dmx_levels_wnd.h"
#include "grelmo/project/access.h"
#include "grelmo/project/project.h"
#include "grelmo/project/settings/options_store.h"

namespace {

constexpr QSize kLeastSize(500, 450);
constexpr QSize kFirstSize(860, 500);  // large enough for the numbers
constexpr int kGap = 10;

}  // namespace

CDMXLevelsDlg::CDMXLevelsDlg(QWidget *mainWindow)
    : CLevelsDlg(GetOptions()->nbDmxRows, kUniverses, kUniverses, mainWindow) {
    auto *side = new QVBoxLayout;
    side->setSpacing(kGap);
    side->addWidget(universes);
    side->addStretch();
    side->addWidget(rowsLabel);
    side->addWidget(rowsBox);

    auto *row = new QHBoxLayout(this);
    row->setContentsMargins(kGap, kGap, kGap, kGap);
    row->setSpacing(kGap);
    row->addWidget(grid, 1);
    row->addLayout(side);
    setMinimumSize(kLeastSize);
    resize(kFirstSize);
    connect(this, &CLevelsDlg::shownChanged, this, &CDMXLevelsDlg::RefreshLevels);
}

void CDMXLevelsDlg::RefreshLevels() {
    // Ticks may come while the window is hidden; there is nothing to draw then.
    if (isVisible()) {
        // The universes lie one after another in the output: with 512 channels in each, universe 2
        // begins at index 1024.
        grid->SetLevels(&GetProject()->universes.output[size_t(Universe() * kUniverseChannels)]);
    }
}
