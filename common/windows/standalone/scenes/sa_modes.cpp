/*
 * Shows the host's list of modes as a strip of slots and edits it by menu and by drag. `Stored`
 * reads the host's list without duplicates and codes out of range, `Shown` also leaves out what
 * isn't offered, and `Store` pads the list and writes it back. Slot numbers refer to `Shown`,
 * while edits look up the mode's code in `Stored`, so modes that are out of sight survive them.
 * `dragged` and `dropTarget` hold the state of a drag and are -1 outside one.
 */
#include "common/windows/standalone/scenes/sa_modes.h"

#include <QDrag>
#include <QDropEvent>
#include <QMimeData>
#include <QPainter>
#include <QToolTip>

#include "common/base/erase_if.h"
#include "common/base/nth.h"
#include "common/base/texts.h"
#include "common/widgets/popup_menu.h"

namespace {

constexpr char kDragFormat[] = "vn-samode";

// By code.
constexpr Text kNames[] = {
    Text::Scenes, Text::Pages, Text::Colors, Text::Speed, Text::Dimmer, Text::Zones, Text::ScheduleActivation};

bool Holds(const std::vector<quint8> &modes, quint8 mode) {
    return std::find(modes.begin(), modes.end(), mode) != modes.end();
}

}  // namespace

CSaModes::CSaModes(SaHost &settings, int size, int slotGap, QWidget *parent)
    : QWidget(parent), host(settings), slotSize(size), gap(slotGap) {
    setAcceptDrops(true);
    SetOffered(false, false);
}

void CSaModes::SetOffered(bool hasAreas, bool hasSchedule) {
    offered = {kScenesMode, kAreasMode, kPagesMode, kColorsMode, kSpeedMode, kDimmerMode, kScheduleMode};
    EraseIf(offered,
            [=](quint8 mode) { return (mode == kAreasMode && !hasAreas) || (mode == kScheduleMode && !hasSchedule); });
    // The last slot has no gap after it: 5 slots of 32 with gaps of 4 are 5 * 36 - 4 = 176 wide.
    setFixedSize(int(offered.size()) * (slotSize + gap) - gap, slotSize);
    update();
}

// The list

/// Each mode once, without gaps.
std::vector<quint8> CSaModes::Stored() const {
    std::vector<quint8> modes;
    const std::vector<quint8> codes = host.Modes();
    for (const quint8 mode : codes) {
        // Only codes below the length of the list count as modes, so a list {2, 2, 255, 0} of
        // length 4 gives {2, 0}.
        if (mode < codes.size() && !Holds(modes, mode)) {
            modes.push_back(mode);
        }
    }
    return modes;
}

void CSaModes::Store(std::vector<quint8> modes) {
    // The host's list keeps its length: after a removal, the place that is freed at the end is
    // filled with `kNoMode`.
    modes.resize(host.Modes().size(), kNoMode);
    host.SetModes(modes);
    update();
}

std::vector<quint8> CSaModes::Shown() const {
    std::vector<quint8> modes = Stored();
    EraseIf(modes, [this](quint8 mode) { return !Holds(offered, mode); });
    return modes;
}

// Slots

QPixmap CSaModes::PictureOf(quint8 mode) const {
    return host.Picture(Nth(SaPic::ScenesMode, mode));
}

QRect CSaModes::SlotRect(int slot) const {
    return {slot * (slotSize + gap), 0, slotSize, slotSize};
}

int CSaModes::SlotAt(const QPoint &point) const {
    // The division also counts a gap to the slot before it, so the rectangle has the last word:
    // with slots of 32 and gaps of 4, x = 34 gives slot 0, which ends at 31, and the result is -1.
    // A small negative x rounds to slot 0 and is turned down in the same way.
    const int slot = point.x() / (slotSize + gap);
    return slot < int(offered.size()) && SlotRect(slot).contains(point) ? slot : -1;
}

void CSaModes::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    const std::vector<quint8> modes = Shown();
    for (size_t i = 0; i < offered.size(); ++i) {
        const int slot = int(i);
        // With every offered mode in use, `i` doesn't reach `modes.size()`, so no slot invites to
        // add.
        const QPixmap picture = i < modes.size()    ? PictureOf(modes[i])
                                : i == modes.size() ? host.Picture(SaPic::AddMode)
                                                    : QPixmap();
        PaintSlot(painter, slot, SlotRect(slot), picture, slot == dragged || slot == dropTarget);
    }
}

bool CSaModes::event(QEvent *event) {
    if (event->type() == QEvent::ToolTip) {
        const auto &help = *static_cast<QHelpEvent *>(event);
        const std::vector<quint8> modes = Shown();
        // For a point between slots, -1 turns into the largest `size_t` and fails the comparison
        // below. The text is then empty, which hides the tip.
        const size_t slot = size_t(SlotAt(help.pos()));
        QToolTip::showText(help.globalPos(), slot < modes.size() ? Translate(kNames[modes[slot]]) : QString(), this,
                           SlotRect(int(slot)));
    }
    // The panel below has a menu of its own.
    return event->type() == QEvent::ToolTip || event->type() == QEvent::ContextMenu || QWidget::event(event);
}

void CSaModes::mousePressEvent(QMouseEvent *event) {
    const std::vector<quint8> modes = Shown();
    const int slot = SlotAt(event->pos());
    if (slot < 0) {
        return;
    }
    // A free slot opens its menu with any mouse button. On a shown mode, the right button offers
    // removal only while another one is shown, so the strip doesn't run empty this way; other
    // buttons start a drag at once.
    if (slot >= int(modes.size())) {
        OfferToAdd(event->globalPos());
    } else if (event->button() != Qt::RightButton) {
        Drag(slot);
    } else if (modes.size() > 1) {
        OfferToRemove(modes[size_t(slot)], event->globalPos());
    }
}

void CSaModes::OfferToAdd(const QPoint &screenPoint) {
    QMenu *menu = NewPopupMenu(this);
    for (const quint8 mode : offered) {
        if (!Holds(Stored(), mode)) {
            menu->addAction(PictureOf(mode), Translate(kNames[mode]), this, [this, mode] {
                // The list is read again when the action runs, so that whatever changed while the
                // menu was open isn't overwritten.
                std::vector<quint8> modes = Stored();
                modes.push_back(mode);
                Store(modes);
            });
        }
    }
    PopUpBeside(*menu, screenPoint);
}

void CSaModes::OfferToRemove(quint8 mode, const QPoint &screenPoint) {
    QMenu *menu = NewPopupMenu(this);
    menu->addAction(host.Picture(SaPic::Remove), Translate(Text::Remove), this, [this, mode] {
        std::vector<quint8> modes = Stored();
        EraseIf(modes, [mode](quint8 other) { return other == mode; });
        Store(modes);
    });
    PopUpBeside(*menu, screenPoint);
}

// Drag and drop

void CSaModes::Drag(int slot) {
    auto *data = new QMimeData;
    // The data is empty because the slot stays in `dragged`. Another strip has -1 there, so its
    // `dragEnterEvent` refuses this drag.
    data->setData(kDragFormat, {});
    auto *drag = new QDrag(this);
    drag->setMimeData(data);
    drag->setPixmap(PictureOf(Shown()[size_t(slot)]));
    dragged = slot;
    update();
    // Returns when the drag is over, after `dropEvent` has run. `dragged` must therefore be set
    // before, and is cleared only after, whether or not anything was dropped.
    drag->exec(Qt::MoveAction);
    dragged = dropTarget = -1;
    update();
}

void CSaModes::dragEnterEvent(QDragEnterEvent *event) {
    event->setAccepted(dragged >= 0 && event->mimeData()->hasFormat(kDragFormat));
}

void CSaModes::dragMoveEvent(QDragMoveEvent *event) {
    dropTarget = SlotAt(event->pos());
    event->setAccepted(dropTarget >= 0);
    update();
}

void CSaModes::dragLeaveEvent(QDragLeaveEvent *) {
    dropTarget = -1;
    update();
}

// Two modes change places; one that is dropped on an empty slot goes last.
void CSaModes::dropEvent(QDropEvent *event) {
    const std::vector<quint8> shown = Shown();
    if (dragged < 0 || dropTarget < 0) {
        return;
    }
    std::vector<quint8> modes = Stored();
    // Slots count the shown modes only, so their places in the stored list are found by code: if
    // {0, 1, 3} is stored and 1 isn't offered, slot 1 holds mode 3, at place 2.
    const auto placeOf = [&](int slot) { return std::find(modes.begin(), modes.end(), shown[size_t(slot)]); };
    if (dropTarget < int(shown.size())) {
        std::iter_swap(placeOf(dragged), placeOf(dropTarget));
    } else {
        // Goes behind the hidden modes as well, and the others keep their order: {0, 2, 3} with 0
        // dragged becomes {2, 3, 0}.
        std::rotate(placeOf(dragged), placeOf(dragged) + 1, modes.end());
    }
    Store(modes);
    event->accept();
}
