/*
 * Lays out, paints and operates a grid in which a button's slot number decides its cell, counted
 * along the rows. The buttons belong to the live state: a press or a drop asks it for a change,
 * and its signals lead back to Layout, which sets the height and repaints. The widget itself
 * remembers just the drag in progress, in draggedId and target, and painting shows both.
 */
#include "quorbel/windows/live_buttons_wnd.h"

#include <QDrag>
#include <QMimeData>

#include "common/media/read_picture.h"
#include "common/widgets/icon_sheet.h"
#include "common/widgets/text_lines.h"

namespace {

using ButtonSize = CSkinManager::ButtonSize;

constexpr int kGap = 4;  // around a button in its cell
constexpr int kTextMargin = 6, kTextBelowMiddle = 5;

ButtonSize SizeOfStyle(int style) {
    return style == 1 ? ButtonSize::Flat : style == 2 ? ButtonSize::Large : ButtonSize::Medium;
}

}  // namespace

CLiveButtonsWnd::CLiveButtonsWnd(int ownArea, CLiveState &liveState, const CLiveSettings &settings, QWidget *parent)
    : QWidget(parent),
      area(ownArea),
      state(liveState),
      buttonSize(SizeOfStyle(settings.buttonStyle)),
      cell(DrawnSize(CSkinManager::Picture(Face::Scene, buttonSize)) + QSize(2 * kGap, 2 * kGap)) {
    const Background &background = area == CLiveState::kPrograms ? settings.programs : settings.scenes;
    // Otherwise the picture stays null, and PaintBackground stops after the plain colour.
    if (background.isOn && !background.picture.isEmpty()) {
        picture = QPixmap::fromImage(ReadPicture(background.picture));
    }
    pictureFit = background.fit;
    setAcceptDrops(true);
    setMinimumWidth(cell.width() + 2 * kGap);
    setFont(QFont(QStringLiteral("Arial"), 11));
    connect(&state, &CLiveState::listsReplaced, this, &CLiveButtonsWnd::Layout);
    connect(&state, &CLiveState::buttonsChanged, this, &CLiveButtonsWnd::Layout);
}

// --- Cells

QRect CLiveButtonsWnd::CellRect(int slot) const {
    const int columns = Columns();
    // With 168 by 88 cells and a width of 700 there are 4 columns, so slot 6 is in column 2 of row
    // 1, at (336, 88). Without a column the division would fail, hence the null rectangle.
    return columns < 1 ? QRect() : QRect({slot % columns * cell.width(), slot / columns * cell.height()}, cell);
}

int CLiveButtonsWnd::SlotAt(const QPoint &point) const {
    const int slot = point.y() / cell.height() * Columns() + point.x() / cell.width();
    // The first test rejects the strip right of the last column: with 4 columns of 168, x = 690 in
    // the top row gives slot 4, whose cell is in the next row. The second rejects a cell that the
    // bottom edge cuts off.
    return CellRect(slot).contains(point) && rect().contains(CellRect(slot)) ? slot : -1;
}

void CLiveButtonsWnd::Layout() {
    // Slots may have gaps, so the highest one counts and not the number of buttons.
    int last = -1;
    for (const SceneEntry &entry : state.Buttons(area)) {
        last = std::max(last, entry.slot);
    }
    // bottom() is the last pixel inside, hence the 1: slot 6 in row 1 of 88 pixel cells needs 176.
    // A null cell has its bottom at -1 and so gives 0. The cap is the largest size that Qt takes.
    setMinimumHeight(last < 0 ? 0 : std::min(CellRect(last).bottom() + 1, QWIDGETSIZE_MAX));
    update();
}

void CLiveButtonsWnd::resizeEvent(QResizeEvent *) {
    // Another width can mean another number of columns, and so of rows.
    Layout();
}

// --- Painting

void CLiveButtonsWnd::paintEvent(QPaintEvent *event) {
    QPainter painter(this);
    PaintBackground(painter);
    if (draggedId) {
        // Before the buttons, which cover the cells they occupy, so just the free ones look empty.
        for (int slot = 0; slot < Columns() * (height() / cell.height()); ++slot) {
            PaintFace(painter, slot, Face::EmptyCell);
        }
    }
    painter.setPen(Qt::black);
    for (const SceneEntry &entry : state.Buttons(area)) {
        const QRect place = CellRect(entry.slot);
        if (!place.intersects(event->rect())) {
            continue;
        }
        PaintFace(painter, entry.slot, entry.active ? Face::Selected : IdleFace());
        // Adds 10 pixels to each of the four margins, so a cell of 168 by 88 leaves 148 by 68 for
        // the name.
        PaintName(painter, place.marginsRemoved(QMargins() + (kGap + kTextMargin)), entry.name);
    }
    // Last, so that it also covers a button, with its name, that is already in the cell.
    if (target >= 0) {
        PaintFace(painter, target, Face::DropTarget);
    }
}

/// In the upper part of the button; a long one takes all of it.
void CLiveButtonsWnd::PaintName(QPainter &painter, QRect room, const QString &name) const {
    const QFontMetrics metrics = fontMetrics();
    // A name too wide for one line gets as many as fit: a room 68 high with lines of 17 takes 4.
    // If just one fits, as on a flat button, the name is shortened in the middle instead.
    const int lines = metrics.horizontalAdvance(name) <= room.width() ? 1 : room.height() / metrics.height();
    if (lines > 1) {
        painter.drawText(room, Qt::AlignCenter, BreakText(name, font(), QVector<int>(lines, room.width())).join('\n'));
        return;
    }
    // Keeps the top: a room 68 high shrinks to its upper 39 pixels, in which the name is then
    // centred.
    room.setBottom(room.center().y() + kTextBelowMiddle);
    painter.drawText(room, Qt::AlignCenter, metrics.elidedText(name, Qt::ElideMiddle, room.width()));
}

void CLiveButtonsWnd::PaintBackground(QPainter &painter) const {
    painter.fillRect(rect(), CSkinManager::kWindowColor);
    if (picture.isNull()) {
        return;
    }
    // Keeping the proportions fits the picture inside the widget and leaves bars of the window
    // colour; any other remaining fit draws it at its own size, cut off at the edges if it is
    // larger.
    QRect place(QPoint(), pictureFit == Background::Stretch ? size()
                          : pictureFit == Background::KeepProportions
                              ? picture.size().scaled(size(), Qt::KeepAspectRatio)
                              : picture.size());
    place.moveCenter(rect().center());
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    painter.drawPixmap(place, picture);
}

void CLiveButtonsWnd::PaintFace(QPainter &painter, int slot, Face face) const {
    painter.drawPixmap(CellRect(slot).topLeft() + QPoint(kGap, kGap), CSkinManager::Picture(face, buttonSize));
}

// --- The mouse

void CLiveButtonsWnd::mousePressEvent(QMouseEvent *event) {
    const SceneList &list = state.Buttons(area);
    const auto pressed = std::find_if(list.begin(), list.end(), [this, event](const SceneEntry &entry) {
        return CellRect(entry.slot).contains(event->pos());
    });
    if (pressed == list.end()) {
        return;
    }
    if (event->modifiers() & Qt::ShiftModifier) {
        // Hands over the id and not the entry, since the list may change while the drag runs its
        // own event loop.
        Drag(pressed->id, event->pos() - CellRect(pressed->slot).topLeft());
    } else {
        state.Switch(area, pressed->id, !pressed->active);
    }
}

QString CLiveButtonsWnd::DragFormat() const {
    return area == CLiveState::kPrograms ? QStringLiteral("vn-progbut") : QStringLiteral("vn-scenebut");
}

void CLiveButtonsWnd::Drag(int id, const QPoint &grip) {
    auto *drag = new QDrag(this);
    drag->setMimeData(new QMimeData);
    // Carries just the format; which button it is stands in draggedId.
    drag->mimeData()->setData(DragFormat(), {});
    drag->setPixmap(CSkinManager::Picture(IdleFace(), buttonSize));
    drag->setHotSpot(grip);
    draggedId = id;
    update();
    // Returns when the drag has ended. The drag and drop events arrive in the meantime and need
    // draggedId, so it is reset just afterwards.
    drag->exec(Qt::MoveAction);
    draggedId.reset();
    // Also repaints, which takes the empty cells away again.
    SetTarget(-1);
}

void CLiveButtonsWnd::SetTarget(int slot) {
    target = slot;
    update();
}

void CLiveButtonsWnd::dragEnterEvent(QDragEnterEvent *event) {
    // draggedId is set just in the grid where the drag began, so a button cannot enter another
    // grid.
    event->setAccepted(draggedId && event->mimeData()->hasFormat(DragFormat()));
}

void CLiveButtonsWnd::dragMoveEvent(QDragMoveEvent *event) {
    // Accepted even where no cell is, with the target at -1, so the drag goes on and a drop there
    // moves nothing.
    SetTarget(SlotAt(event->pos()));
    event->setDropAction(Qt::MoveAction);
    event->accept();
}

void CLiveButtonsWnd::dragLeaveEvent(QDragLeaveEvent *) {
    SetTarget(-1);
}

void CLiveButtonsWnd::dropEvent(QDropEvent *event) {
    if (const int slot = SlotAt(event->pos()); draggedId && slot >= 0) {
        state.MoveButton(area, *draggedId, slot);
    }
    event->setDropAction(Qt::MoveAction);
    event->accept();
}
