/*
 * Runs a drag of a page button and shows where it would land. Start keeps a copy of the button and
 * blocks until the drag ends; Move, Leave and Drop are for the window's drag events meanwhile.
 * Move works out the mark, either an edge between buttons or a free or exchangeable place, and
 * Drop passes it to CPageButtons.
 */
#include "tarvik/windows/pages/buttons/page_drag.h"

#include <QDrag>
#include <QDropEvent>
#include <QMimeData>
#include <QWidget>

#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/main_wnd.h"

namespace {

// The table below is indexed by PageButton::Kind, so its order has to follow that enum.
struct Kind {
    const char *mime;
    ButtonPiece tile;  // what hangs at the mouse
};
// By kind of button.
constexpr Kind kKinds[] = {{kSceneDragFormat, ButtonPiece::SceneCover},
                           {"vn-effectbut", ButtonPiece::Effect},
                           {"vn-triggerbut", ButtonPiece::TriggerCover}};

}  // namespace

void CPageDrag::Start(const PageButton &button, const QPoint &pressed) {
    dragged = button;
    const Kind &kind = kKinds[button.kind];
    auto *data = new QMimeData;
    data->setData(kind.mime, {});
    auto *drag = new QDrag(&window);  // Qt deletes it
    drag->setMimeData(data);
    drag->setPixmap(CSkinManager::Picture(kind.tile));
    drag->setHotSpot(pressed - button.rect.topLeft());
    isOver = true;
    window.update();
    drag->exec(Qt::MoveAction);
    // Also clears the mark when the drag was given up or ended elsewhere.
    Leave();
}

QRect CPageDrag::TargetAt(const QPoint &point) const {
    const int width = CPageButtons::kCellWidth, height = CPageButtons::kCellHeight;
    // Rounds down to the cell: a point at 300, 70 gives the one at 280, 60.
    const QRect cell(point.x() / width * width, point.y() / height * height, width, height);
    return window.rect().contains(cell) ? QRect(cell.topLeft(), dragged.rect.size()) : QRect();
}

bool CPageDrag::Move(const QDropEvent &event) {
    // Buttons of another program aren't on this page.
    if (event.source() != &window || !event.mimeData()->hasFormat(kKinds[dragged.kind].mime)) {
        return false;
    }
    const QRect target = TargetAt(event.pos());
    // An edge goes before the cell under the mouse.
    QRect next = buttons.EdgeAt(dragged, event.pos());
    if (next.isNull() && target.isValid() && buttons.CanMove(dragged, target)) {
        next = target;
    }
    if (!isOver || next != mark) {
        isOver = true;
        mark = next;
        window.update();
    }
    return true;
}

void CPageDrag::Leave() {
    if (isOver) {
        isOver = false;
        mark = {};
        window.update();
    }
}

bool CPageDrag::Drop(const QDropEvent &event) {
    // Copied, because Leave clears the mark.
    const QRect target = Move(event) ? mark : QRect();
    Leave();
    if (!target.isValid() || !GetMainWnd().Lock().CheckLock(kLockMoveButtons) || !dragged.Look()) {
        return false;
    }
    // An edge is a strip of 12 pixels, so a mark as large as the button is a cell to move to.
    if (target.size() == dragged.rect.size()) {
        return buttons.Move(dragged, target);
    }
    buttons.Insert(dragged, target);
    return true;
}
