/*
 * Lays out the faders beside a universe selector and a page selector, and passes their choices on
 * to CDmxChannelsWnd, which holds the faders. The channels driven by effects are kept there too,
 * in its driven list, which this window fills and empties.
 */
#include "tarvik/windows/levels/cursors_wnd.h"

#include <QBoxLayout>

#include "common/widgets/numbers/get_nb_channels_ctrl.h"
#include "common/widgets/numbers/universe_selector.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/widgets/tabs/vn_scroll_area.h"
#include "tarvik/windows/levels/dmx_channels_wnd.h"

CCursorsWnd::CCursorsWnd(QWidget *parent) : QWidget(parent), channels(new CDmxChannelsWnd(this)) {
    auto *area = new CVNScrollArea(this);
    area->setFrameShape(QFrame::NoFrame);
    area->setWidgetResizable(true);
    area->setWidget(channels);

    auto *universes = new CSelUniverseCtrl(false, GetShow()->UniverseCount(), kMaxUniverses, this);
    connect(universes, &CSelUniverseCtrl::universeChanged, channels, &CDmxChannelsWnd::SetUniverse);
    connect(universes, &CSelUniverseCtrl::buttonPressed, this, &CCursorsWnd::optionsWanted);

    auto *pages = new CGetNbChannelsCtrl(GetOptions()->nbChannels, CSkinManager::Picture(Icon16::Fader), this);
    // The connection below tells only of later changes, so the first page is set here by hand.
    channels->SetChannels(0, pages->PageSize());
    connect(pages, &CGetNbChannelsCtrl::pageChanged, this, [this, pages](int first, int count) {
        GetOptions()->nbChannels = pages->PageSize();  // not that of a last page that is short
        channels->SetChannels(first, count);
    });

    auto *side = new QVBoxLayout;
    side->addWidget(universes);
    side->addStretch();
    side->addWidget(pages);
    auto *row = new QHBoxLayout(this);
    row->setContentsMargins(0, 0, 0, 0);
    row->setSpacing(0);
    row->addWidget(area, 1);
    row->addLayout(side);
}

void CCursorsWnd::ShowEffectChannels(const EffectChannels &driven) {
    // The same channels may be reported again; they are listed once.
    if (!channels->driven.contains(driven)) {
        channels->driven.append(driven);
    }
}

void CCursorsWnd::ClearEffectChannels() {
    channels->driven.clear();
}

// The marks of effect channels don't outlast the edit mode.
void CCursorsWnd::EditModeChanged(bool on) {
    if (!on) {
        ClearEffectChannels();
    }
}

void CCursorsWnd::TimerTick(int) {
    // Refresh also sends levels to outside controls, so these too get no new values while the tool
    // is hidden.
    if (isVisible()) {
        channels->Refresh();
    }
}
