/*
 * Edits one custom fader in the store: its limits, the channels it drives, its name and its icon.
 * LoadChannel points at the fader and copies it into the controls, and Store writes them back
 * through the same pointer. If the fader is on at that time, the channels it gave up are switched
 * off unless another fader that is on still uses them.
 */
#include "sorvane/pages/editors/edit_channel_tab.h"

#include "sorvane/pages/channels/channel_cells.h"
#include "sorvane/pages/channels/channels_grid_tab.h"
#include "sorvane/pages/controls/basic_controls.h"
#include "sorvane/pages/controls/layouts.h"
#include "sorvane/pages/controls/look.h"
#include "sorvane/pages/editors/look_panel.h"

namespace sorvane {
namespace {

/// Without those of the faders that are on.
ChannelSelection Unused(ChannelSelection channels, const CDataStore &store) {
    for (const auto &page : store.customChannels) {
        for (const CustomChannel &fader : page) {
            for (size_t universe = 0; fader.used && fader.on && universe < kUniverses; ++universe) {
                channels[universe] &= ~fader.channels[universe];
            }
        }
    }
    return channels;
}

}  // namespace

CEditChannelTab::CEditChannelTab(CRemote &remote, QWidget *parent)
    : CEditorTab(remote, parent),
      minimum(new CValueEdit(0, 255, tr("Lowest level"), this)),
      maximum(new CValueEdit(0, 255, tr("Highest level"), this)),
      picker(new CChannelsWnd(this)) {
    customSwitch->hide();
    const auto captioned = [this](QWidget *edit) {
        return Column({edit, NewCaption(edit->toolTip(), this)}, Fitted(4));
    };
    QLayout *range = Row({captioned(minimum), captioned(maximum)}, Margin());
    AddPanel(Icon::Channels, tr("Range and channels"),
             Panel(Column({range, {new CChannelsGridTab(picker, this), 1}}, Margin() / 2), this));
    AddPanel(Icon::Camera, tr("Name and picture"), lookPanel);
}

void CEditChannelTab::LoadChannel(int page, int slot) {
    fader = &remote.store.customChannels[size_t(page)][size_t(slot)];
    lookPanel->Load(fader->name, fader->icon, std::nullopt);
    minimum->SetValue(fader->minimum, false);
    maximum->SetValue(fader->maximum, false);
    picker->selection = fader->channels;
    // Comes last, since Begin records the loaded controls as the state to compare with.
    Begin(tr("Edit fader"));
}

QVariantList CEditChannelTab::Held() const {
    QVariantList held{lookPanel->Held(), minimum->GetValue(), maximum->GetValue()};
    for (const auto &universe : picker->selection) {
        // As a string with one digit for a channel, the selection can be compared inside a
        // QVariant.
        held << QString::fromStdString(universe.to_string());
    }
    return held;
}

void CEditChannelTab::Store() {
    fader->name = lookPanel->Name();
    fader->icon = lookPanel->ChosenIcon();
    fader->minimum = quint8(minimum->GetValue());
    fader->maximum = quint8(maximum->GetValue());
    // The new selection must be in the store before Unused runs, as this fader counts among those
    // that are on: going from channels 1 to 3 to channels 2 to 4 leaves just 1 to switch off, if
    // no other such fader holds it.
    const ChannelSelection former = std::exchange(fader->channels, picker->selection);
    if (fader->on) {
        remote.channels.Switch(Unused(former, remote.store), false);
    }
}

}  // namespace sorvane
