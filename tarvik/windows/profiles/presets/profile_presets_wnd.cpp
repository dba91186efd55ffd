/*
 * Carries out the commands on a channel's presets and keeps the selection fitting to them. Each
 * command changes the presets editor first and then calls Select() or Refresh(), so the cards show
 * the finished state. The selection consists of indexes, so whatever inserts, moves or removes a
 * preset has to set or renumber it. Insertions report whether there was room, and ShowInserted()
 * turns that into a new selection or a warning.
 */
#include "tarvik/windows/profiles/presets/profile_presets_wnd.h"

#include <QMouseEvent>

#include "common/base/texts.h"
#include "common/widgets/modal_boxes.h"
#include "tarvik/widgets/picture_cache.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/presets/lists/presets_list.h"
#include "tarvik/windows/profiles/presets/profile_preset_ctrl.h"

namespace {

constexpr int kRowHeight = 61;

}  // namespace

CProfilePresetsWnd::CProfilePresetsWnd(const CProfile &profile, const CProfileChannel &channel, QWidget *parent)
    : CCardList(Qt::Vertical, kRowHeight, QLatin1String(PresetEntry::kDragFormat), parent), presets(profile, channel) {}

CCard *CProfilePresetsWnd::NewCard() {
    return new CProfilePresetCtrl(*this);
}

QColor CProfilePresetsWnd::DropColor() const {
    return CSkinManager::Color(SkinColor::PanelLight);
}

void CProfilePresetsWnd::SetShowParams(bool show) {
    showsParams = show;
    Refresh();
}

// May be handed the selection itself, as DeletePreset() does. The signal comes last, when the
// cards are up to date.
void CProfilePresetsWnd::Select(const QVector<int> &indexes) {
    selection = indexes;
    Refresh();
    emit selChanged();
}

// The insertion has already happened as the second argument was worked out, so the position is
// valid here. The result lets Paste() stop at the first failure.
bool CProfilePresetsWnd::ShowInserted(int position, bool hadRoom) {
    if (!hadRoom) {
        Select({});
        ShowWarning(this, Translate(Text::Error), Translate(Text::CannotInsertPreset));
        return false;
    }
    Select({position});
    ScrollToCard(position);
    return true;
}

// --- Commands

void CProfilePresetsWnd::AddPreset(const PresetEntry &entry) {
    // With 4 and then 1 selected, the new preset goes to 2; with nothing selected among five, to
    // 5, the top.
    const int position = selection.isEmpty() ? presets.Count() : selection.last() + 1;
    ShowInserted(position, presets.Add(position, entry));
}

void CProfilePresetsWnd::UpdateSelected(const PresetEntry &entry) {
    for (const int index : qAsConst(selection)) {
        presets.Restyle(index, entry);
    }
    Refresh();
}

void CProfilePresetsWnd::RemoveSelected() {
    // From the highest down, since removing one shifts those above it: 1, 4, 2 are removed as 4,
    // 2, 1.
    std::sort(selection.begin(), selection.end(), std::greater());
    for (const int index : qAsConst(selection)) {
        presets.Remove(index);
    }
    Select({});
}

void CProfilePresetsWnd::DeletePreset(int index) {
    presets.Remove(index);
    selection.removeOne(index);
    for (int &selected : selection) {
        // The comparison counts as 0 or 1: after preset 2 is deleted, a selection of 1 and 5
        // becomes 1 and 4.
        selected -= selected > index;
    }
    Select(selection);
}

void CProfilePresetsWnd::Copy() {
    clipboard.clear();
    // Goes through the presets, not the selection, because the clipboard is kept in their order
    // and not in that of the presses.
    for (int index = 0; index < presets.Count(); ++index) {
        if (selection.contains(index)) {
            clipboard.push_back(presets.At(index));
        }
    }
}

void CProfilePresetsWnd::Paste(bool reversed) {
    for (size_t i = 0; i < clipboard.size(); ++i) {
        // Counted anew in each round, as the one before has added a preset. What was pasted before
        // the room ran out stays.
        const int top = presets.Count();
        if (!ShowInserted(top, presets.InsertCopy(top, clipboard[reversed ? clipboard.size() - 1 - i : i]))) {
            return;
        }
    }
}

// --- The mouse

void CProfilePresetsWnd::OnPressed(int card, const QMouseEvent &event) {
    // With Ctrl a card is added, and one that is selected already stays so. Without Ctrl, a press
    // with a negative card empties the selection.
    QVector<int> chosen = event.modifiers().testFlag(Qt::ControlModifier) ? selection : QVector<int>();
    if (card >= 0 && !chosen.contains(card)) {
        chosen.append(card);
    }
    Select(chosen);
}

QPixmap CProfilePresetsWnd::DragPicture(int card) const {
    return GetPresetPixmap(presets.At(card), CProfilePresetCtrl::kPictureSize);
}

void CProfilePresetsWnd::OnDragged(int card, int place, bool withCtrl) {
    // The place is a gap counted with the dragged card still in the list. Card 1 dropped at 4 ends
    // up at 3, and places 1 and 2 both leave it where it is.
    const int position = place > card ? place - 1 : place;
    if (withCtrl) {
        ShowInserted(place, presets.InsertCopy(place, presets.At(card)));
    } else if (position != card) {
        ShowInserted(position, presets.Move(card, position));
    }
}

void CProfilePresetsWnd::OnDropped(const QMimeData &data, int place, bool withCtrl) {
    const std::optional<PresetEntry> entry = PresetEntry::FromDragData(data);
    if (entry && !withCtrl) {
        ShowInserted(place, presets.Add(place, *entry));
    } else if (entry && place > 0) {
        // With Ctrl the preset just below the gap takes the new look. Place 0 has none below it,
        // so nothing happens there.
        presets.Restyle(place - 1, *entry);
        Refresh();
    }
}
