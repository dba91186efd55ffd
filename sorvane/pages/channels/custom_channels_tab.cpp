/*
 * Shows the user's own faders, whose records lie in the store. The strips are built once, one for
 * each slot, and Refresh fills them from the page that is shown, so it has to run after a change
 * of page, selection or record. Faders and state buttons act on the shared channel levels; these
 * report back through FollowLevels, which brings the on flags of the records up to date.
 */
#include "sorvane/pages/channels/custom_channels_tab.h"

#include "sorvane/pages/controls/basic_controls.h"
#include "sorvane/pages/controls/layouts.h"
#include "sorvane/pages/controls/look.h"
#include "sorvane/pages/controls/slider_ctrl.h"
#include "sorvane/pages/controls/zone_bar.h"

namespace sorvane {
namespace {

CButton *NewHeadButton(Icon icon, const QString &name, QWidget *parent) {
    auto *button = new CButton(icon, ControlSize(), name, parent);
    button->setFixedSize(OfWidth(0.14), ControlSize() * 6 / 5);
    return button;
}

}  // namespace

CCustomChannelsTab::CCustomChannelsTab(CRemote &link, QWidget *parent)
    : QWidget(parent),
      remote(link),
      title(new CPageTitle(this)),
      hint(NewCaption(tr("Add a fader with +,\nthen hold its icon to choose its channels."), this)) {
    auto *head = Row({});
    for (int i = 0; i < kChannelPages; ++i) {
        head->addWidget(NewPageButton(i));
    }
    CButton *add = NewHeadButton(Icon::Add, tr("Add fader"), this);
    CButton *remove = NewHeadButton(Icon::Remove, tr("Remove fader"), this);
    head->addWidget(add);
    head->addWidget(remove);
    connect(add, &CButton::pressed, this, &CCustomChannelsTab::AddChannel);
    connect(remove, &CButton::pressed, this, &CCustomChannelsTab::RemoveChannel);
    connect(&remote.channels, &CChannelLevels::changed, this, &CCustomChannelsTab::FollowLevels);

    // Hint and strips share one row. Hidden widgets take no room there, so the hint fills an empty
    // page.
    hint->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    auto *faders = Row({{hint, 1}});
    for (int slot = 0; slot < kChannelsPerPage; ++slot) {
        faders->addWidget(NewStrip(slot), 1);
    }
    const QMargins margins = QMargins() + Margin() / 2;
    setLayout(Column({Padded(head, margins), title, {Padded(faders, margins), 1}}));
    // Comes last because it needs the page buttons, the strips, the title and the hint.
    Refresh();
}

CButton *CCustomChannelsTab::NewPageButton(int index) {
    // Refresh finds the buttons by position, so they must be made in the order of their pages.
    CButton *button = pageButtons.emplace_back(NewHeadButton(Icon::None, tr("Page %1").arg(index + 1), this));
    button->EnableEditButton();
    connect(button, &CButton::pressed, this, [this, index] { ShowPage(index); });
    connect(button, &CButton::editButton, this, [this, index] {
        // The page is shown first, so that the one being edited is also the current one.
        ShowPage(index);
        emit editPage(index);
    });
    return button;
}

QWidget *CCustomChannelsTab::NewStrip(int slot) {
    auto *fader = new CSliderCtrl(OfWidth(0.14), SliderColor::Grey, tr("Fader %1").arg(slot + 1), this);
    CButton *state = NewHeadButton(Icon::None, tr("Fader %1 on").arg(slot + 1), this);
    QWidget *panel = Panel(Column({{fader, 1}, Row({state})}, Margin() / 2), this);
    strips.push_back({panel, fader, state});
    fader->IconButton()->EnableEditButton();
    // The handlers keep the slot and not the record, since Record looks it up in the page shown at
    // the time. That lets one strip serve all pages.
    connect(fader->IconButton(), &CButton::pressed, this, [this, slot] { Select(slot); });
    connect(fader->IconButton(), &CButton::editButton, this, [this, slot] {
        Select(slot);
        emit editChannel(page, slot);
    });
    connect(fader, &CSliderCtrl::valueChanged, this, [this, slot](int level) {
        // Selecting refreshes the whole tab, which a drag needs once at most and not at each step.
        if (slot != selected) {
            Select(slot);
        }
        remote.channels.SetLevels(Record(slot).channels, level);
    });
    connect(state, &CButton::pressed, this, [this, slot] {
        Select(slot);
        // The record's flag is not set here; it follows from the levels in FollowLevels or
        // Refresh.
        remote.channels.Switch(Record(slot).channels, !Record(slot).on);
    });
    return panel;
}

void CCustomChannelsTab::ShowPage(int newPage) {
    page = newPage;
    Select(-1);
}

/// The looks may have been edited, or belong to another peer by now.
void CCustomChannelsTab::showEvent(QShowEvent *) {
    Refresh();
}

void CCustomChannelsTab::AddChannel() {
    for (int slot = 0; slot < kChannelsPerPage; ++slot) {
        // Takes the first free slot: with 0 and 2 in use, the new fader gets 1. Slots in use are
        // already true and stay so, and on a full page nothing happens.
        if (!std::exchange(Record(slot).used, true)) {
            return ShowPage(page);
        }
    }
}

void CCustomChannelsTab::RemoveChannel() {
    if (selected >= 0) {
        // Only the mark is cleared, so a fader added in this slot later has its former icon, name
        // and channels again. ShowPage then drops the selection, and a second press removes
        // nothing.
        Record(selected).used = false;
        ShowPage(page);
    }
}

void CCustomChannelsTab::Select(int slot) {
    selected = slot;
    Refresh();
}

/// The grid, the peer or another remote may have let go what a fader holds.
void CCustomChannelsTab::FollowLevels() {
    // Goes through all pages, not just the one shown.
    bool isChanged = false;
    for (auto &records : remote.store.customChannels) {
        for (CustomChannel &record : records) {
            // A statement of its own, so that every record is updated even after a first change
            // was found.
            const bool wasOn = std::exchange(record.on, remote.channels.AreOn(record.channels, record.on));
            isChanged = isChanged || record.on != wasOn;
        }
    }
    if (isChanged) {
        Refresh();
    }
}

void CCustomChannelsTab::Refresh() {
    const CDataStore &store = remote.store;
    for (int i = 0; i < kChannelPages; ++i) {
        pageButtons[size_t(i)]->SetPixmap(ZonePicture(store, store.GetChannelPage(i), i, i == page));
        pageButtons[size_t(i)]->SetChosen(i == page);
    }
    const ZoneCustom look = store.GetChannelPage(page);
    // The name shows only while the look applies; otherwise the title is emptied.
    title->SetText(store.Applies(look) ? look.name : QString());

    bool isEmpty = true;
    for (int slot = 0; slot < kChannelsPerPage; ++slot) {
        CustomChannel &record = Record(slot);
        const Strip &strip = strips[size_t(slot)];
        record.on = remote.channels.AreOn(record.channels, record.on);
        strip.panel->setVisible(record.used);
        // A hidden strip keeps its old contents until its slot is used again.
        if (!record.used) {
            continue;
        }
        isEmpty = false;
        strip.fader->SetHead(Picture(record.icon), record.name);
        strip.fader->SetType(slot == selected ? SliderColor::Blue : SliderColor::Grey);
        // The limits may be stored either way round: 200 and 50 give a range from 50 to 200.
        strip.fader->SetRange(std::min(record.minimum, record.maximum), std::max(record.minimum, record.maximum));
        strip.stateButton->SetIcon(record.on ? Icon::CheckGreen : Icon::CheckGrey);
        strip.stateButton->SetChosen(record.on);
    }
    hint->setVisible(isEmpty);
}

}  // namespace sorvane
