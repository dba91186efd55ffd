/*
 * Lays out buttons on a grid of cells, paints them and lets the user drag them. Relayout reads the
 * places that a subclass hands out through PlaceOf and fills rects, on which painting, hit tests
 * and drops rely; so a change of places has to be followed by Relayout. A press sets the selected
 * button, on which the drag, the size menu and the commands then act. While a drag is on,
 * isDragging and dropRect tell paintEvent to show the cells and the target.
 */
#include "grelmo/windows/panels/button_panel.h"

#include <QDrag>
#include <QDragEnterEvent>
#include <QMenu>
#include <QMimeData>
#include <QPainter>
#include <QScrollArea>
#include <QToolTip>

#include "common/base/texts.h"
#include "common/widgets/modal_boxes.h"
#include "grelmo/project/settings/options_store.h"
#include "grelmo/widgets/buttons/icon_buttons.h"
#include "grelmo/windows/main_wnd.h"

namespace {

constexpr int kRadius = 4;
constexpr QRgb kEmptyCell = 0xA0A0A0;

}  // namespace

CButtonPanel::CButtonPanel(const QSize &cell, const QString &dragFormat, QWidget *parent)
    : QWidget(parent), cell(cell), dragFormat(dragFormat) {
    setAcceptDrops(true);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
}

QSize CButtonPanel::SizeOf(int index) const {
    return GetButtonSize(PlaceOf(index).size, cell.width(), cell.height());
}

QPoint CButtonPanel::CornerOf(int column, int row) const {
    constexpr int kFarthest = 10000;  // cells; files may say anything
    // Limited before the product, which could overflow otherwise: with cells 50 wide, column
    // 2000000000 counts as 10000 and gives x = 500005.
    return {std::min(column, kFarthest) * cell.width() + kGap, std::min(row, kFarthest) * cell.height() + kGap};
}

QRect CButtonPanel::ButtonRect(int index) const {
    // The list may have changed since the last Relayout, so the index has to fit both the list and
    // rects.
    return index >= 0 && index < Count() && size_t(index) < rects.size() ? rects[size_t(index)] : QRect();
}

int CButtonPanel::ButtonAt(const QPoint &point) const {
    for (int i = 0; i < Count(); ++i) {
        if (ButtonRect(i).contains(point)) {
            return i;
        }
    }
    return -1;
}

void CButtonPanel::Relayout() {
    rects.assign(size_t(Count()), {});
    std::vector<int> tooWide;
    int bottom = kGap;
    for (int i = 0; i < Count(); ++i) {
        GridButton &button = PlaceOf(i);
        // A negative column or row means no place yet. The one found is written to the button
        // itself, so the next Relayout keeps it.
        if (button.column < 0 || button.row < 0) {
            PlaceBehindLast(button);
        }
        const QRect rect(CornerOf(button.column, button.row), SizeOf(i));
        // right() is the last pixel inside: a button at x = 5 that is 100 wide ends at 104 and
        // needs a panel of at least 110.
        if (rect.right() + kGap < width()) {
            rects[size_t(i)] = rect;
            bottom = std::max(bottom, rect.bottom() + 1);
        } else {
            tooWide.push_back(i);
        }
    }
    Flow(tooWide, bottom);

    QSize needed(0, 0);
    for (const QRect &rect : rects) {
        // In width just the widest single button counts, so the panel can get narrow and let the
        // others flow. In height everything counts, also what has flowed.
        needed = needed.expandedTo({rect.width() + kGap, rect.bottom() + 1 + kGap});
    }
    setMinimumSize(needed);
    LaidOut();
    update();
}

void CButtonPanel::ShowAdded() {
    Relayout();
    const auto scroll = [this] {
        // In a scroll area the panel's parent is the viewport, and the area comes one step above
        // that.
        if (auto *area = qobject_cast<QScrollArea *>(parentWidget()->parentWidget())) {
            const QRect added = ButtonRect(Count() - 1);
            area->ensureVisible(added.center().x(), added.center().y(), added.width() / 2, added.height() / 2);
        }
    };
    QMetaObject::invokeMethod(this, scroll, Qt::QueuedConnection);  // the panel has yet to grow
}

// Finds the last placed button in reading order and goes right behind it: after one in row 2,
// column 3 that is 2 cells wide comes column 5. The first button of all gets row 0, column 0. The
// panel's width isn't looked at here, since Relayout lets a button flow that ends up too far
// right.
void CButtonPanel::PlaceBehindLast(GridButton &button) const {
    const GridButton *last = nullptr;
    for (int i = 0; i < Count(); ++i) {
        const GridButton &other = PlaceOf(i);
        if (other.row >= 0 && other.column >= 0 &&
            (!last || std::tie(other.row, other.column) >= std::tie(last->row, last->column))) {
            last = &other;
        }
    }
    button.row = last ? last->row : 0;
    button.column = last ? last->column + ButtonCells(last->size).width() : 0;
    // A tall button of a row above may reach down here.
    for (int i = 0; i < Count(); ++i) {
        if (&PlaceOf(i) != &button && !ButtonCellsFree(PlaceOf(i), button)) {
            button.column++;
            // After a step to the right, a button that was checked before may be in the way, so
            // the loop starts over; ++i makes this 0.
            i = -1;
        }
    }
}

void CButtonPanel::Flow(const std::vector<int> &buttons, int top) {
    QPoint corner(kGap, top);
    int lineHeight = 0;
    for (const int i : buttons) {
        const QSize size = SizeOf(i);
        // With a width of 300, buttons 100 wide get x = 5 and 105; a third would need 205 + 100 +
        // 5 = 310 and starts a new line. A button wider than the panel stays where it is at the
        // start of a line, as the line's height is still 0 then.
        if (corner.x() + size.width() + kGap > width()) {
            corner = {kGap, corner.y() + std::exchange(lineHeight, 0)};
        }
        rects[size_t(i)] = QRect(corner, size);
        corner.rx() += size.width();
        lineHeight = std::max(lineHeight, size.height());
    }
}

void CButtonPanel::ClearPositions() {
    std::vector<GridButton> before;
    for (int i = 0; i < Count(); ++i) {
        before.push_back(PlaceOf(i));
        // All places are cleared before Relayout, so that each button is put behind those ahead of
        // it in the list and not behind an old place.
        PlaceOf(i).column = PlaceOf(i).row = -1;
    }
    Relayout();
    bool hasMoved = false;
    for (int i = 0; i < Count(); ++i) {
        const GridButton &old = before[size_t(i)], &now = PlaceOf(i);
        hasMoved |= std::tie(old.column, old.row) != std::tie(now.column, now.row);
    }
    if (!hasMoved) {
        return;
    }
    // The user sees behind the question what he would get.
    if (AskToGoOn(this, Translate(Text::Warning), Translate(Text::ButtonsWouldMove))) {
        // The new places are already in the buttons, so agreeing only has to mark the project as
        // changed.
        GetMainWnd().SetModified();
        return;
    }
    // The list may have another length once the question is answered, so only indices that are in
    // both are restored.
    for (int i = 0; i < std::min(Count(), int(before.size())); ++i) {
        PlaceOf(i) = before[size_t(i)];
    }
    Relayout();
}

void CButtonPanel::ResolveOverlaps() {
    std::vector<const GridButton *> all;
    for (int i = 0; i < Count(); ++i) {
        // Pointers, not copies: a button that has been moved counts at its new place when the next
        // one looks for room.
        all.push_back(&PlaceOf(i));
    }
    for (int i = 0; Selected() >= 0 && i < Count(); ++i) {
        if (i != selected && !ButtonCellsFree(PlaceOf(i), PlaceOf(selected))) {
            // A panel narrower than one cell would give 0 columns, hence at least 1.
            PlaceButton(PlaceOf(i), all, std::max(1, width() / cell.width()), false);
        }
    }
    Relayout();
}

void CButtonPanel::AddSizeMenu(QMenu &menu) {
    FillSizeMenu(*menu.addMenu(CSkinManager::Picture(Icon16::Size), Translate(Text::Size)), PlaceOf(selected).size,
                 [this](int size) {
                     // Asked when a size is chosen, not when the menu is built, since the selected
                     // button may be gone by then.
                     if (GetMainWnd().Lock().CheckLock(kLockEditButtons) && Selected() >= 0) {
                         PlaceOf(selected).size = size;
                         ResolveOverlaps();
                         GetMainWnd().SetModified();
                     }
                 });
}

void CButtonPanel::AddCommand(QMenu &menu, SkinPicture icon, const QString &text, LockFeature lock,
                              const std::function<void()> &command) {
    menu.addAction(CSkinManager::Picture(icon), text, this, [this, lock, command] {
        if (GetMainWnd().Lock().CheckLock(lock) && Selected() >= 0) {
            command();
        }
    });
}

QRect CButtonPanel::BodyOf(const QRect &button) {
    // As each button gives up the gap on all sides, the bodies of two neighbours are 10 pixels
    // apart.
    return button.adjusted(kGap, kGap, -kGap, -kGap);
}

void CButtonPanel::DrawButton(QPainter &painter, const QRect &body, const QColor &color) {
    painter.setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform);
    painter.setPen(QPen(color.darker(200), 2));
    painter.setBrush(color);
    painter.drawRoundedRect(body, kRadius, kRadius);
    // What a subclass draws next with this painter is then not filled by accident.
    painter.setBrush(Qt::NoBrush);
}

void CButtonPanel::PaintCells(QPainter &painter) const {
    for (int row = 0; row < height() / cell.height(); ++row) {
        for (int column = 0; column < width() / cell.width(); ++column) {
            DrawButton(painter, BodyOf({CornerOf(column, row), cell}), kEmptyCell);
        }
    }
}

void CButtonPanel::paintEvent(QPaintEvent *event) {
    QPainter painter(this);
    painter.fillRect(event->rect(), CSkinManager::Color(SkinColor::Panel));
    PaintGround(painter);
    if (isDragging) {
        PaintCells(painter);
    }
    for (int i = 0; i < Count(); ++i) {
        if (ButtonRect(i).intersects(event->rect())) {
            PaintButton(painter, i, ButtonRect(i));
        }
    }
    if (dropRect.isValid()) {
        // Painted last and half transparent, so that a button that would be swapped still shows
        // through.
        painter.setOpacity(0.5);
        DrawButton(painter, BodyOf(dropRect), Qt::white);
    }
}

bool CButtonPanel::event(QEvent *event) {
    if (event->type() != QEvent::ToolTip) {
        return QWidget::event(event);
    }
    const auto &help = static_cast<const QHelpEvent &>(*event);
    const int button = ButtonAt(help.pos());
    // Beside the buttons the text is empty, which hides the tip. The rectangle makes Qt hide it as
    // soon as the pointer leaves the button.
    QToolTip::showText(help.globalPos(), button < 0 ? QString() : NameOf(button), this, ButtonRect(button));
    return true;
}

void CButtonPanel::resizeEvent(QResizeEvent *) {
    // The width decides which buttons keep their place and which flow.
    Relayout();
}

void CButtonPanel::mousePressEvent(QMouseEvent *event) {
    // Set before Pressed, which may start a drag or a menu for this button; -1 beside all buttons.
    selected = ButtonAt(event->pos());
    Pressed(*event);
}

void CButtonPanel::MoveTo(int index, const QRect &rect) {
    // The reverse of CornerOf: the division drops the gap, so with cells 50 wide, a left edge of
    // 105 gives column 2.
    PlaceOf(index).column = rect.left() / cell.width();
    PlaceOf(index).row = rect.top() / cell.height();
}

void CButtonPanel::StartDrag(const QPoint &press) {
    const QRect body = BodyOf(ButtonRect(selected));
    QPixmap picture(body.size());
    picture.fill(CSkinManager::Color(SkinColor::Panel));
    QPainter painter(&picture);
    DrawButton(painter, picture.rect().adjusted(1, 1, -1, -1), ColorOf(selected));
    painter.end();

    auto *drag = new QDrag(this);
    drag->setMimeData(new QMimeData);
    // The format alone marks the drag, without data: which button moves is known from selected.
    drag->mimeData()->setData(dragFormat, {});
    drag->setPixmap(picture);
    drag->setHotSpot(press - body.topLeft());
    ShowDrag(true);
    // Blocks until the drag is over, so dropEvent runs within this call.
    drag->exec(Qt::MoveAction);
    ShowDrag(false);
}

void CButtonPanel::ShowDrag(bool on, const QRect &target) {
    if (on != isDragging || target != dropRect) {
        isDragging = on;
        dropRect = target;
        update();
    }
}

QRect CButtonPanel::DropRectAt(const QPoint &point) const {
    QRect target(CornerOf(point.x() / cell.width(), point.y() / cell.height()), cell);
    // Only the cell under the pointer must lie inside the panel. A larger button may stick out on
    // the right, and Relayout then lets it flow.
    if (Selected() < 0 || !rect().contains(target.bottomRight())) {
        return {};
    }
    target.setSize(SizeOf(selected));
    for (int i = 0; i < Count(); ++i) {
        if (i != selected && ButtonRect(i).intersects(target)) {
            // A swap needs the same corner and the same size; a partial overlap gives no target.
            return ButtonRect(i) == target ? target : QRect();
        }
    }
    return target;
}

void CButtonPanel::dragEnterEvent(QDragEnterEvent *event) {
    event->setAccepted(event->mimeData()->hasFormat(dragFormat));
    ShowDrag(event->isAccepted());
}

void CButtonPanel::dragMoveEvent(QDragMoveEvent *event) {
    ShowDrag(true, DropRectAt(event->pos()));
    event->setDropAction(Qt::MoveAction);
    event->accept();
}

void CButtonPanel::dragLeaveEvent(QDragLeaveEvent *) {
    ShowDrag(false);
}

void CButtonPanel::dropEvent(QDropEvent *event) {
    // This clears dropRect, so the target is worked out again from the position of the drop.
    ShowDrag(false);
    const QRect target = GetMainWnd().Lock().CheckLock(kLockMoveButtons) ? DropRectAt(event->pos()) : QRect();
    if (!target.isValid()) {
        event->ignore();
        return;
    }
    // Buttons that had flowed stay where the user sees them.
    for (int i = 0; i < Count(); ++i) {
        // ButtonRect still gives the old layout until Relayout, so in a swap the other button gets
        // the place that the selected one had.
        MoveTo(i, i == selected ? target : ButtonRect(i) == target ? ButtonRect(selected) : ButtonRect(i));
    }
    Relayout();
    GetMainWnd().SetModified();
    event->setDropAction(Qt::MoveAction);
    event->accept();
}
