/*
 * Shows the show's fading buttons as cells of a grid and turns mouse input into a selection, a
 * menu or a drag. Each button keeps its own slot in `position`; its index in the list is another
 * number, and IndexAtSlot leads from slot to index. Slots run row by row over as many columns as
 * the width allows, so a resize moves the cells while valid slots stay as they are. Adding, the
 * menu and a drop end in Changed(), which marks the show as changed, puts the slots in order and
 * refreshes lamps and picture.
 */
#include "tarvik/windows/fading/fading_buttons_wnd.h"

#include <QDrag>
#include <QDropEvent>
#include <QMimeData>
#include <QPainter>

#include "common/base/texts.h"
#include "common/widgets/modal_boxes.h"
#include "common/widgets/popup_menu.h"
#include "tarvik/document/fading/fade_side.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/main_wnd.h"

namespace {

constexpr char kDragFormat[] = "vn-fadingbut";
constexpr int kLeastWidth = 220;
constexpr int kMostSlots = 10000;  // a damaged show can place a button anywhere

// Within a button.
constexpr QRect kPlayIcon(5, 14, 32, 32);
constexpr QMargins kTextMargins(40, 0, 10, 0);

OwnedList<CFadingButton> &Buttons() {
    return GetShow()->Content().fadingButtons;
}

// If two buttons claim one slot, the lower index wins; LayoutButtons relies on that to find the
// duplicate. A negative slot gives -1 at once, so the result of SlotAt can be passed in unchecked.
int IndexAtSlot(int slot) {
    for (int i = 0; slot >= 0 && i < Buttons().Count(); ++i) {
        if (Buttons().At(i)->position == slot) {
            return i;
        }
    }
    return -1;
}

// The search ends because n buttons hold at most n different slots: the result is never above the
// number of buttons.
int FirstFreeSlot() {
    int slot = 0;
    while (IndexAtSlot(slot) >= 0) {
        ++slot;
    }
    return slot;
}

QString AskName(QWidget *parent, Text title, const QString &name) {
    return AskText(parent, Translate(title), Translate(Text::Name) + QLatin1String(" :"), name);
}

}  // namespace

CFadingButtonsWnd::CFadingButtonsWnd(QWidget *parent) : QWidget(parent) {
    // Qt then does not clear the background, so paintEvent has to fill the whole rectangle itself.
    setAttribute(Qt::WA_OpaquePaintEvent);
    setMinimumWidth(kLeastWidth);
    setAcceptDrops(true);
}

// --- The grid

int CFadingButtonsWnd::ColumnCount() const {
    // At least 1, since RectOf divides by it. A width of 650 gives 650 / 200 = 3 columns.
    return std::max(width() / kCell.width(), 1);
}

// With 3 columns, slot 4 is column 1 of row 1, so its cell starts at (200, 60).
QRect CFadingButtonsWnd::RectOf(int slot) const {
    return {QPoint(slot % ColumnCount() * kCell.width(), slot / ColumnCount() * kCell.height()), kCell};
}

int CFadingButtonsWnd::SlotAt(const QPoint &point) const {
    const int slot = point.y() / kCell.height() * ColumnCount() + point.x() / kCell.width();
    // The division alone would run on into the next row: at a width of 650, the point (620, 10)
    // gives slot 3, whose cell starts at (0, 60). It does not contain the point, so the answer is
    // -1. A cell cut off by the edge of the widget is refused as well.
    return RectOf(slot).contains(point) && rect().contains(RectOf(slot)) ? slot : -1;
}

void CFadingButtonsWnd::LayoutButtons() {
    int bottom = 0;
    for (int i = 0; i < Buttons().Count(); ++i) {
        // A reference into the show: the new slot is stored with the button.
        int &slot = Buttons().At(i)->position;
        // A negative slot is caught here too, as IndexAtSlot gives -1 and not i. Of two buttons in
        // slot 5, the first in the list stays and the second moves to the lowest free slot.
        if (slot >= kMostSlots || IndexAtSlot(slot) != i) {
            slot = FirstFreeSlot();
        }
        // QRect::bottom() is the last row of pixels inside, hence the 1: slot 4 in 3 columns gives
        // 119 + 1 = 120.
        bottom = std::max(bottom, RectOf(slot).bottom() + 1);
    }
    setMinimumHeight(bottom);
    update();
}

void CFadingButtonsWnd::resizeEvent(QResizeEvent *) {
    LayoutButtons();
}

void CFadingButtonsWnd::RefreshSelection() {
    // Whether a setup is checked is worked out anew for each button, here and in PaintButton; no
    // state is kept that could go stale.
    for (const auto &button : Buttons()) {
        GetMainWnd().Feedback().SendTriggerOutput(button->triggers, IsSetupChecked(*button));
    }
    update();
}

void CFadingButtonsWnd::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    painter.fillRect(rect(), CSkinManager::Color(SkinColor::Panel));
    // Empty cells appear only during a drag, for whole rows: 3 columns at a height of 150 give 3 *
    // 2 = 6 slots. The buttons are painted over them afterwards.
    for (int slot = 0; isDragOver && slot < ColumnCount() * (height() / kCell.height()); ++slot) {
        painter.drawPixmap(RectOf(slot).topLeft(), CSkinManager::Picture(ButtonPiece::FadingEmptyCell));
    }
    painter.setFont(QFont(QStringLiteral("Arial"), 9));
    painter.setPen(CSkinManager::Color(SkinColor::Text));
    for (const auto &button : Buttons()) {
        PaintButton(painter, *button);
    }
    // Drawn last, so that it also shows on a cell that holds a button.
    if (dropSlot >= 0) {
        painter.drawPixmap(RectOf(dropSlot).topLeft(), CSkinManager::Picture(ButtonPiece::FadingDropMark));
    }
}

void CFadingButtonsWnd::PaintButton(QPainter &painter, const CFadingButton &button) const {
    const QRect cell = RectOf(button.position);
    painter.drawPixmap(cell.topLeft(), CSkinManager::Picture(IsSetupChecked(button) ? ButtonPiece::FadingSelected
                                                                                    : ButtonPiece::Fading));
    painter.drawPixmap(cell.topLeft() + kPlayIcon.topLeft(), CSkinManager::Picture(Icon32::Play));
    const CTriggerSet &set = button.triggers;
    const bool showsTriggers = !set.shortCut.isEmpty() || set.midiIn.kind > 0 || set.dmxIn.kind > 0;
    painter.drawText(cell.marginsRemoved(kTextMargins), Qt::AlignCenter,
                     showsTriggers ? QString(button.name + '\n' + set.GetText()) : button.name);
}

// --- Changing the buttons

void CFadingButtonsWnd::Changed() {
    GetDesk().state.showChanges.Add();
    LayoutButtons();
    RefreshSelection();
}

void CFadingButtonsWnd::AddButton() {
    const QString name = AskName(this, Text::Name, Translate(Text::New));
    if (name.isEmpty()) {
        return;
    }
    CFadingButton &button = *Buttons().Append(std::make_unique<CFadingButton>());
    button.name = name;
    StoreSetup(button);
    Changed();
}

void CFadingButtonsWnd::ShowButtonMenu(int index, const QPoint &globalPosition) {
    QMenu *menu = NewPopupMenu(this);
    // `change` returns whether it altered anything, and only then does Changed() run. The button
    // is looked up by its index when the action fires, not when the menu is built, and a null
    // result does nothing.
    const auto add = [=](Icon16 icon, Text text, const std::function<bool(CFadingButton &)> &change) {
        menu->addAction(CSkinManager::Picture(icon), Translate(text), this, [=] {
            CFadingButton *button = Buttons().At(index);
            if (button && change(*button)) {
                Changed();
            }
        });
    };
    const auto name = [](const CFadingButton &button) { return NameThings({}, {button.name}); };
    add(Icon16::Rename, Text::Rename, [this](CFadingButton &button) {
        const QString typed = AskName(this, Text::Rename, button.name);
        // An empty answer keeps the old name and counts as no change.
        button.name = typed.isEmpty() ? button.name : typed;
        return !typed.isEmpty();
    });
    add(Icon16::Save, Text::Save, [this, name](CFadingButton &button) {
        const bool isWanted = AskToReplace(this, name(button));
        if (isWanted) {
            StoreSetup(button);
        }
        return isWanted;
    });
    add(Icon16::Remove, Text::Remove, [this, name](CFadingButton &button) {
        // The index is looked up after the question has been answered. After Take, the reference
        // `button` must not be used any more.
        return AskToRemove(this, name(button)) && Buttons().Take(Buttons().IndexOf(&button));
    });
    add(Icon16::Triggers, Text::Triggers,
        [this](CFadingButton &button) { return GetMainWnd().Triggers().EditTrigger(button.triggers, this); });
    PopUpBeside(*menu, globalPosition);
}

void CFadingButtonsWnd::mousePressEvent(QMouseEvent *event) {
    const int slot = SlotAt(event->pos());
    const int index = IndexAtSlot(slot);
    if (index < 0) {
        return;
    }
    const QPoint within = event->pos() - RectOf(slot).topLeft();
    // The order decides: the trigger editor gets the first chance at a click, then the right
    // button opens the menu, even with Shift held. What remains is a drag with Shift, or else a
    // selection.
    if (GetMainWnd().Triggers().EditTriggerOnAlt(Buttons().At(index)->triggers)) {
        update();
    } else if (event->button() == Qt::RightButton) {
        ShowButtonMenu(index, event->globalPos());
    } else if (event->modifiers() & Qt::ShiftModifier) {
        Drag(index, within);
    } else {
        // The icon covers x 5 to 36 and y 14 to 45 of the cell; a press there asks for play as
        // well.
        emit buttonSelected(index, kPlayIcon.contains(within));
    }
}

// --- Dragging

void CFadingButtonsWnd::Drag(int index, const QPoint &pressed) {
    // The mime data is empty, so the button travels in this member. It has to be set before
    // exec(), which returns only when the drag is over and runs the drag and drop handlers
    // meanwhile.
    dragged = index;
    auto *data = new QMimeData;
    data->setData(kDragFormat, {});
    auto *drag = new QDrag(this);  // Qt deletes it
    drag->setMimeData(data);
    drag->setPixmap(CSkinManager::Picture(ButtonPiece::Fading));
    drag->setHotSpot(pressed);
    drag->exec(Qt::MoveAction);
    dragged = -1;
    ShowDrag(false, -1);
}

void CFadingButtonsWnd::ShowDrag(bool isOver, int slot) {
    isDragOver = isOver;
    dropSlot = isOver ? slot : -1;
    update();
}

void CFadingButtonsWnd::dragEnterEvent(QDragEnterEvent *event) {
    dragMoveEvent(event);
}

void CFadingButtonsWnd::dragMoveEvent(QDragMoveEvent *event) {
    // The format alone is not enough: without a drag begun in this widget, `dragged` is -1 and
    // there is no button to move.
    ShowDrag(dragged >= 0 && event->mimeData()->hasFormat(kDragFormat), SlotAt(event->pos()));
    event->setDropAction(Qt::MoveAction);
    event->setAccepted(isDragOver);
}

void CFadingButtonsWnd::dragLeaveEvent(QDragLeaveEvent *) {
    ShowDrag(false, -1);
}

void CFadingButtonsWnd::dropEvent(QDropEvent *event) {
    // Only the marks are cleared; `dragged` is still needed below and is reset in Drag() after
    // exec() returns.
    ShowDrag(false, -1);
    CFadingButton *button = Buttons().At(dragged);
    const int slot = SlotAt(event->pos());
    event->setAccepted(button && slot >= 0);
    if (!event->isAccepted()) {
        return;
    }
    // An occupied cell means a swap: from slot 2 onto slot 5, the other button goes to 2 and the
    // dragged one to 5. The other has to be moved first, while the old position can still be read.
    if (CFadingButton *other = Buttons().At(IndexAtSlot(slot))) {
        other->position = button->position;
    }
    button->position = slot;
    Changed();
}
