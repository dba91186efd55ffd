#pragma once

#include <functional>
#include <optional>

#include "common/profiles/editing/mode_editor.h"
#include "common/windows/profiles/card_list.h"
#include "common/windows/profiles/profile_host.h"

/// The strip with a card for each channel of the edited profile, and all that changes their list.
class CProfileChannelsWnd : public CCardList {
    Q_OBJECT

public:
    CProfileChannelsWnd(CProfileHost &host, const ChannelsLook &look, QWidget *parent);

    /// The host has another profile. With `groupRgb`, one card stands for all red channels, and so for green and blue.
    void ShowProfile(bool groupRgb = false);

    // --- Commands. New channels go behind the current one, else to the end.

    const CProfileChannel *Current() const;
    void Add(int type, int times);
    void RemoveCurrent() { Remove(current); }
    void SetCurrentType(int type) { SetType(current, type); }
    void Copy();
    bool CanPaste() const { return clipboard.has_value(); }
    void Paste();
    void Import(CProfileChannelList &source, const QVector<bool> &chosen);
    /// False, after a warning, when they don't fit into a universe.
    bool SetRgbCells(int cells);

    // --- For the cards. An index is that of a channel.

    int ChannelOf(int card) const { return cardChannels[size_t(card)]; }
    bool IsCurrent(int index) const { return index == current; }
    bool IsGrouped(int index) const;
    void Remove(int index);
    void SetSixteenBit(int index, bool on);

    CProfileHost &host;
    const ChannelsLook &look;

signals:
    void currentChanged();
    void menuWanted(const QPoint &onScreen);

protected:
    int CardCount() const override { return int(cardChannels.size()); }
    CCard *NewCard() override;
    QColor DropColor() const override { return look.dropMark; }
    void OnPressed(int card, const QMouseEvent &event) override;
    QPixmap DragPicture(int card) const override;
    void OnDragged(int card, int place, bool withCtrl) override;
    void OnDropped(const QMimeData &data, int place, bool withCtrl) override;

private:
    enum class Beams { Keep, Assign };
    void Edit(Beams beams, const std::function<void(CModeEditor &)> &change);
    bool HasRoomFor(int more);
    bool MayRemove(const CProfileChannel &channel);
    void ListCards();

    int PositionOf(int place) const;
    int PlaceBehindCurrent() const;
    void AddAt(int place, int type, int times);
    void SetType(int index, int type);
    void ShowAdded(int position, int count);

    std::vector<int> cardChannels;
    bool groupsRgb = false;
    int current = -1;
    /// Between edits its targets are held as indexes, for the profile may be replaced by a copy.
    std::optional<CProfileChannel> clipboard;
};
