/*
 * Keeps the list of cards in step with the channels of the host's profile and carries out the
 * changes to them. Commands, drags and drops turn a place between cards into a channel position,
 * check for room, and then go through Edit. Edit changes the mode, rebuilds the cards with
 * ListCards and tells the host. Positions are worked out before Edit, since afterwards the cards
 * are numbered anew.
 */
#include "common/windows/profiles/channels/profile_channels_wnd.h"

#include <QMimeData>
#include <QMouseEvent>
#include <QSet>

#include "common/base/texts.h"
#include "common/base/universe.h"
#include "common/profiles/profile.h"
#include "common/widgets/modal_boxes.h"
#include "common/windows/profiles/channels/channels_list.h"
#include "common/windows/profiles/channels/profile_channel_ctrl.h"

namespace {

constexpr int kCardWidth = 112;

/// Calls `visit(target, targetIndex)` for the channel, if there is one, and for each of its presets.
template <class Visit>
void ForEachTarget(std::optional<CProfileChannel> &channel, const Visit &visit) {
    if (!channel) {
        return;
    }
    visit(channel->target, channel->targetIndex);
    for (const auto &preset : channel->presets) {
        visit(preset->target, preset->targetIndex);
    }
}

}  // namespace

CProfileChannelsWnd::CProfileChannelsWnd(CProfileHost &editor, const ChannelsLook &programLook, QWidget *parent)
    : CCardList(Qt::Horizontal, kCardWidth, programLook.dragFormat, parent), host(editor), look(programLook) {}

CCard *CProfileChannelsWnd::NewCard() {
    return host.NewChannelCtrl(*this);
}

void CProfileChannelsWnd::ShowProfile(bool groupRgb) {
    groupsRgb = groupRgb;
    current = -1;
    // The clipboard outlives a change of profile, but its target indexes belong to the former one.
    ForEachTarget(clipboard, [](CProfileChannel *, int &index) { index = -1; });
    ListCards();
    ScrollToCard(0);
}

void CProfileChannelsWnd::ListCards() {
    cardChannels.clear();
    QSet<int> seenTypes;
    for (int index = 0; index < host.Profile().GetChannelCount(); ++index) {
        const int type = host.Profile().GetChannel(index)->type;
        // Grouped channels get a card only for the first of their type: red, green, blue, red,
        // green, blue, dimmer gives cards for 0, 1, 2 and 6. If the current channel loses its card
        // this way, nothing is current any more.
        if (!IsGrouped(index) || !seenTypes.contains(type)) {
            cardChannels.push_back(index);
        } else if (index == current) {
            current = -1;
        }
        if (IsGrouped(index)) {
            seenTypes.insert(type);
        }
    }
    Refresh();
    emit currentChanged();
}

bool CProfileChannelsWnd::IsGrouped(int index) const {
    const CProfileChannel &channel = *host.Profile().GetChannel(index);
    return groupsRgb && IsRgbType(channel.type) && !channel.lsb;
}

const CProfileChannel *CProfileChannelsWnd::Current() const {
    return host.Profile().GetChannel(current);
}

/// What follows a card of grouped channels follows all of them.
int CProfileChannelsWnd::PositionOf(int place) const {
    // With cards for the channels 0, 1, 2 and 6 of seven, place 3 is position 6 and place 4,
    // behind the last card, is position 7.
    return place < CardCount() ? ChannelOf(place) : host.Profile().GetChannelCount();
}

int CProfileChannelsWnd::PlaceBehindCurrent() const {
    // The search relies on cardChannels being in ascending order, as ListCards builds it.
    const auto behind = std::upper_bound(cardChannels.begin(), cardChannels.end(), current);
    return current < 0 ? CardCount() : int(behind - cardChannels.begin());
}

// --- Changes

void CProfileChannelsWnd::Edit(Beams beams, const std::function<void(CModeEditor &)> &change) {
    // ForChange comes before any pointer is taken, as it may put a copy in the profile's place.
    // During the change, the current channel and the clipboard's targets are held as pointers,
    // because indexes shift: with channel 4 current, an insertion at 2 makes it 5. Afterwards they
    // become indexes again.
    CProfileChannelList &mode = *host.ForChange().Mode();
    const CProfileChannel *selected = mode.At(current);
    ForEachTarget(clipboard, [&mode](CProfileChannel *&target, int index) { target = mode.At(index); });

    CModeEditor editor(mode, *look.policy);
    change(editor);
    const int beamCount = beams == Beams::Assign ? editor.AssignBeamsByType() : 1;

    ForEachTarget(clipboard, [&mode](CProfileChannel *target, int &index) { index = mode.IndexOf(target); });
    current = mode.IndexOf(selected);
    ListCards();
    // The host is told last, when the current index and the cards already fit the changed mode.
    host.ChannelsChanged(std::min(beamCount, CProfileHost::kMostBeams));
}

bool CProfileChannelsWnd::HasRoomFor(int more) {
    // A change that adds nothing passes even in a full profile. The warning is shown here, so
    // callers just give up.
    if (more <= 0 || host.Profile().GetChannelCount() + more <= kUniverseChannels) {
        return true;
    }
    ShowWarning(this, Translate(Text::Error), Translate(Text::ProfileIsFull).arg(kUniverseChannels));
    return false;
}

void CProfileChannelsWnd::ShowAdded(int position, int count) {
    // This finds the first card past the added channels; the one before it is scrolled into view.
    // Where added channels are grouped into an earlier card, that is the nearest card before the
    // end.
    const auto behind = std::lower_bound(cardChannels.begin(), cardChannels.end(), position + count);
    ScrollToCard(int(behind - cardChannels.begin()) - 1);
}

void CProfileChannelsWnd::Add(int type, int times) {
    AddAt(PlaceBehindCurrent(), type, times);
}

void CProfileChannelsWnd::AddAt(int place, int type, int times) {
    const int position = PositionOf(place);
    // A group adds several channels at a time: with three members, the second round starts at
    // position + 3.
    const int members = int(GetMemberTypes(type).size());
    if (!HasRoomFor(members * times)) {
        return;
    }
    Edit(Beams::Assign, [=](CModeEditor &editor) {
        for (int i = 0; i < times; ++i) {
            editor.Add(position + i * members, type);
        }
    });
    ShowAdded(position, members * times);
}

/// The ranges are what takes long to enter; a single one came with the channel.
bool CProfileChannelsWnd::MayRemove(const CProfileChannel &channel) {
    QStringList ranges;
    for (const auto &preset : channel.presets) {
        ranges += preset->name;
    }
    return ranges.size() < 2 || AskToRemove(this, NameThings(Translate(Text::Channel), {channel.name}) + '\n' +
                                                      NameThings(Translate(Text::Presets), ranges));
}

void CProfileChannelsWnd::Remove(int index) {
    const CProfileChannel *channel = host.Profile().GetChannel(index);
    if (channel && MayRemove(*channel)) {
        Edit(Beams::Keep, [index](CModeEditor &editor) { editor.Remove(index); });
    }
}

void CProfileChannelsWnd::SetType(int index, int type) {
    // Nothing happens without a current channel, or for a group, which stands for several types.
    if (index >= 0 && !FindChannelGroup(type)) {
        Edit(Beams::Keep, [=](CModeEditor &editor) { editor.SetType(index, type); });
    }
}

void CProfileChannelsWnd::SetSixteenBit(int index, bool on) {
    if (HasRoomFor(on ? 1 : 0)) {
        Edit(Beams::Assign, [=](CModeEditor &editor) { editor.SetSixteenBit(index, on); });
    } else {
        // The click has already flipped the check box, so the card is loaded again to show the
        // real state.
        Refresh();
    }
}

void CProfileChannelsWnd::Copy() {
    if (Current()) {
        clipboard = *Current();
    }
}

void CProfileChannelsWnd::Paste() {
    const int position = PositionOf(PlaceBehindCurrent());
    if (clipboard && HasRoomFor(1)) {
        // The clipboard is read inside the function, when Edit has already pointed its targets
        // into the mode being changed.
        Edit(Beams::Assign, [&](CModeEditor &editor) { editor.InsertCopy(position, *clipboard); });
        ShowAdded(position, 1);
    }
}

void CProfileChannelsWnd::Import(CProfileChannelList &source, const QVector<bool> &chosen) {
    const int position = host.Profile().GetChannelCount();
    const int count = chosen.count(true);
    if (count == 0 || !HasRoomFor(count)) {
        return;
    }
    Edit(Beams::Keep, [&](CModeEditor &editor) { editor.Import(source, chosen); });
    ShowAdded(position, count);

    int beams = 1;  // or the new channels would lose those that they drive
    for (int index = position; index < position + count; ++index) {
        for (const int beam : host.Profile().GetChannel(index)->beams) {
            // Beams count from 0, so a channel that drives beam 3 calls for 4 beams. Edit has
            // reported only 1, which this second call corrects.
            beams = std::max(beams, beam + 1);
        }
    }
    host.ChannelsChanged(std::min(beams, CProfileHost::kMostBeams));
}

bool CProfileChannelsWnd::SetRgbCells(int cells) {
    const CProfileChannelList &mode = *host.Profile().Mode();
    const auto leaving = std::count_if(mode.begin(), mode.end(), [](const auto &one) { return IsRgbType(one->type); });
    // The present RGB channels make room for the new ones: going from 6 such channels to 4 cells
    // takes 12 - 6 = 6 more. Fewer cells give a negative number, which passes.
    if (!HasRoomFor(3 * cells - int(leaving))) {
        return false;
    }
    Edit(Beams::Keep, [cells](CModeEditor &editor) { editor.SetRgbCells(cells); });
    return true;
}

// --- The mouse

void CProfileChannelsWnd::OnPressed(int card, const QMouseEvent &event) {
    // This has to be set before the signals, whose receivers ask for the current channel. A press
    // beside the cards clears it.
    current = card < 0 ? -1 : ChannelOf(card);
    viewport()->update();
    emit currentChanged();
    if (card >= 0 && event.button() == Qt::RightButton) {
        emit menuWanted(event.globalPos());
    }
}

QPixmap CProfileChannelsWnd::DragPicture(int card) const {
    return look.Icon(host.Profile().GetChannel(ChannelOf(card))->type);
}

void CProfileChannelsWnd::OnDragged(int card, int place, bool withCtrl) {
    const int index = ChannelOf(card);
    const int position = PositionOf(place);
    // A channel with a pair is moved even with Ctrl.
    if (withCtrl && !host.Profile().GetChannel(index)->pair) {
        if (HasRoomFor(1)) {
            // The channel is looked up inside the function, because Edit may have replaced the
            // profile by a copy.
            Edit(Beams::Keep,
                 [&](CModeEditor &editor) { editor.InsertCopy(position, *host.Profile().GetChannel(index)); });
        }
    } else if (place != card && place != card + 1) {
        Edit(Beams::Keep, [=](CModeEditor &editor) { editor.Move(index, position); });
    }
}

void CProfileChannelsWnd::OnDropped(const QMimeData &data, int place, bool withCtrl) {
    const std::optional<int> type = CChannelsList::FromDragData(data.data(look.dragFormat));
    if (type && !withCtrl) {
        AddAt(place, *type, 1);
    } else if (type && place > 0 && !FindChannelGroup(*type)) {
        Edit(Beams::Assign, [&](CModeEditor &editor) { editor.SetType(ChannelOf(place - 1), *type); });
    }
}
