/*
 * Shows the lines and turns mouse gestures and drops into changes made through the line editor. A
 * press selects and then starts a block drag, a rubber band or a menu; moves feed whichever is
 * active; EndGesture closes it and commits if a drag has moved. Drag and band are optional
 * members, and their presence is the state of the gesture. Painting is left to CLinePainter, with
 * the drop place, cursor and band laid on top. Signals from editor, scale, library and transport
 * trigger repaints as narrow as the change allows.
 */
#include "common/windows/timeline/lines/time_line_ctrl.h"

#include <QMenu>
#include <QMouseEvent>
#include <QToolTip>

#include "common/base/texts.h"
#include "common/base/tick_timer.h"
#include "common/widgets/frame.h"
#include "common/widgets/theme.h"
#include "common/windows/timeline/bars/small_parts.h"
#include "common/windows/timeline/editing/block_commands.h"
#include "common/windows/timeline/lines/line_painter.h"
#include "common/windows/timeline/time_line_parts.h"

namespace {

constexpr int kHandlePixels = 5;

}  // namespace

CTimeLineCtrl::CTimeLineCtrl(TimeLineParts &parts, CBlockCommands &commands, QWidget *parent)
    : QWidget(parent), parts(parts), commands(commands) {
    setAcceptDrops(true);
    setMouseTracking(true);
    // Qt then does not clear the background first, so paintEvent has to cover the whole area,
    // which the painter's ground fill does.
    setAttribute(Qt::WA_OpaquePaintEvent);

    paintTimer.setSingleShot(true);
    // Switching updates back on makes Qt repaint the widget, so whatever changed in between
    // appears at once.
    connect(&paintTimer, &QTimer::timeout, this, [this] { setUpdatesEnabled(true); });

    const auto redraw = [this] { update(); };
    connect(&parts.editor, &CLineEditor::linesChanged, this, redraw);
    connect(&parts.editor, &CLineEditor::lineUpdated, this, &CTimeLineCtrl::RedrawLine);
    connect(&parts.editor, &CLineEditor::committed, this, redraw);
    connect(&parts.scale, &CTimeScaleCtrl::markerChanged, this, redraw);
    connect(&parts.scale, &CTimeScaleCtrl::selChanged, this, redraw);
    connect(&parts.library, &CMediaLibrary::factsKnown, this, &CTimeLineCtrl::RedrawMedia);
    connect(&parts.library, &CMediaLibrary::waveKnown, this, &CTimeLineCtrl::RedrawMedia);
    connect(&parts.scale, &CTimeScaleCtrl::cursorMoved, this, &CTimeLineCtrl::MoveCursor);
    connect(&parts.scale, &CTimeScaleCtrl::timeChanged, this, [this] {
        MoveCursor();
        update();
    });
    // A key may delete what the mouse holds, and a trigger may start the time line.
    connect(&parts.editor, &CLineEditor::selectionChanged, this, [this] {
        drag.reset();
        update();
    });
    connect(&parts.transport, &CTransport::stateChanged, this, [this] {
        // The gesture must end before the widget is disabled, because a disabled widget would not
        // get the mouse release that normally commits the drag.
        if (!this->parts.transport.IsEditable()) {
            EndGesture();
        }
        setEnabled(this->parts.transport.IsEditable());
    });
}

const CTimeView &CTimeLineCtrl::View() const {
    return parts.scale.View();
}

LineRow CTimeLineCtrl::RowAt(const QPoint &point) const {
    return ::RowAt(parts.editor.Lines(), width(), point);
}

int CTimeLineCtrl::TimeAt(int x) const {
    // The view may reach to the left of zero, but nothing is placed at a negative time.
    return std::max(View().TimeAt(x), 0);
}

std::optional<int> CTimeLineCtrl::TimeAtMouse() const {
    const QPoint point = mapFromGlobal(QCursor::pos());
    return visibleRegion().contains(point) ? std::optional(TimeAt(point.x())) : std::nullopt;
}

// Holds back painting for one tick, so that several changes show up together. A further call
// before the timer fires starts the wait again.
void CTimeLineCtrl::PaintWithNextTick() {
    setUpdatesEnabled(false);
    paintTimer.start(CTickTimer::kTickMs);
}

void CTimeLineCtrl::Paste() {
    CLineEditor &editor = parts.editor;
    if (!editor.CanPaste() || !parts.MayEdit()) {
        return;
    }
    // Pastes where the mouse was last pressed, not where it is now, since the pointer has moved on
    // to the menu by then. Below the last line there is no row, and nothing happens.
    if (CTimeLine *line = RowAt(pressPoint).line) {
        editor.Paste(TimeAt(pressPoint.x()), *line);
        editor.Commit();
        emit blockPicked();
    }
}

// --- Painting

void CTimeLineCtrl::MoveCursor() {
    // Only the old and the new cursor column are repainted, which keeps playback cheap. When the
    // cursor stays within the same pixel nothing is repainted.
    const int before = std::exchange(cursorX, View().ToX(parts.scale.Pos()));
    if (before != cursorX && isVisible()) {
        update(before, 0, 1, height());
        update(cursorX, 0, 1, height());
    }
}

/// The start of the current block is marked on all lines.
void CTimeLineCtrl::RedrawLine(const CTimeLine &line) {
    if (&line == parts.editor.Selection().Current().line) {
        return update();
    }
    for (const LineRow &row : LineRows(parts.editor.Lines(), width())) {
        if (row.line == &line) {
            // One pixel more than the row, because the painter draws the row's lower frame there.
            update(row.rect.adjusted(0, 0, 0, 1));
        }
    }
}

void CTimeLineCtrl::RedrawMedia() {
    for (const auto &line : parts.editor.Lines()) {
        if (line->IsMedia()) {
            RedrawLine(*line);
        }
    }
}

void CTimeLineCtrl::paintEvent(QPaintEvent *event) {
    QPainter painter(this);
    CLinePainter(painter, parts, event->rect()).Paint(size());
    // The order decides what covers what: the cursor lies over lines and drop place, the band over
    // everything. A null drop rectangle fills nothing.
    painter.fillRect(dropRect, parts.look.Color(LineCol::DropPlace));
    painter.fillRect(cursorX, 1, 1, height(), Qt::red);
    if (band && band->isValid()) {
        painter.drawPixmap(*band, parts.look.Picture(LinePic::RubberBand));
        DrawFrame(painter, *band, parts.look.Color(LineCol::RubberBand));
    }
}

// --- The mouse

CBlockDrag::Part CTimeLineCtrl::PartAt(const LineRow &row, const CTimeBlock &block, int x) const {
    const QRect rect = BlockRect(View(), row.rect, block);
    // A start out of view has no handle, because the visible left edge is then only where the view
    // cuts the block. With the edge at x 100, positions up to 105 take the start. In a block
    // narrower than both handles the start wins.
    if (block.start > View().Start() && x <= rect.left() + kHandlePixels) {
        return CBlockDrag::Part::Start;
    }
    // A block without an end reaches to the edge of the view and can be grabbed there to give it
    // one.
    const bool showsEnd = !block.HasEnd() || block.stop < View().End();
    return showsEnd && x >= rect.right() - kHandlePixels ? CBlockDrag::Part::End : CBlockDrag::Part::Whole;
}

void CTimeLineCtrl::mousePressEvent(QMouseEvent *event) {
    Theme().ReturnFocus();  // what is being typed belongs to the block that was selected until now
    // Another button may still hold a drag or band; its changes are committed before a new gesture
    // begins.
    EndGesture();
    pressPoint = event->pos();
    const bool adds = event->modifiers().testFlag(Qt::ControlModifier);
    const bool wantsMenu = event->button() == Qt::RightButton;
    const LineRow row = RowAt(pressPoint);
    CTimeBlock *const block = BlockAt(View(), row, pressPoint);
    if (!block) {
        if (!adds) {
            parts.editor.Select({});
        }
        if (wantsMenu) {
            ShowLineMenu(event->globalPos());
        } else {
            // An empty rectangle marks the band as begun. It stays invalid, and so unpainted,
            // until the mouse has moved both across and down.
            band = QRect();
        }
        return;
    }
    PressBlock(row, *block, adds);
    emit blockPicked(wantsMenu);
    // A press with Ctrl may just have deselected the block, and then there is neither a menu nor a
    // drag.
    if (!parts.editor.Selection().Contains(block)) {
        return;
    }
    if (wantsMenu) {
        QMenu &menu = *NewPopupMenu(this);
        commands.FillMenu(menu);
        PopUpBeside(menu, event->globalPos());
    } else if (!parts.editor.options.lock) {
        // Must come after the selection is made, because a change of selection drops the current
        // drag.
        drag.emplace(parts.editor, parts.scale, PartAt(row, *block, pressPoint.x()), pressPoint.x());
    }
}

void CTimeLineCtrl::PressBlock(const LineRow &row, CTimeBlock &block, bool adds) {
    // Worked out on a copy and handed over in one go, so the editor sees only the final selection.
    CBlockSelection selection = parts.editor.Selection();
    const bool wasSelected = selection.Contains(&block);
    // Pressing a block that is already selected keeps the others, so that several blocks can be
    // dragged together. Only a press on an unselected block without Ctrl starts afresh.
    if (!wasSelected && !adds) {
        selection.Clear();
    }
    if (wasSelected && adds) {
        selection.Remove(&block);
    } else {
        selection.Add({&block, row.line});
    }
    parts.editor.Select(selection);
}

void CTimeLineCtrl::mouseMoveEvent(QMouseEvent *event) {
    const QPoint point = event->pos();
    if (band) {
        const QPoint way = point - pressPoint;
        // The band may be pulled in any direction. Pressed at 100, 50 and moved to 60, 80 it
        // starts at 60, 50 and measures 40 by 30.
        band = QRect(std::min(point.x(), pressPoint.x()), std::min(point.y(), pressPoint.y()), std::abs(way.x()),
                     std::abs(way.y()));
        update();
    } else if (drag) {
        // Noted for EndGesture, so that a mere click leaves nothing to commit.
        hasMoved = true;
        // Outside the rows the line is null, while the time position still follows the mouse.
        drag->MoveTo(point.x(), RowAt(point).line);
    } else if (!event->buttons()) {
        Hover(point);
    }
}

void CTimeLineCtrl::Hover(const QPoint &point) {
    const LineRow row = RowAt(point);
    const CTimeBlock *const block = BlockAt(View(), row, point);
    if (block && PartAt(row, *block, point.x()) != CBlockDrag::Part::Whole) {
        return setCursor(Qt::SizeHorCursor);
    }
    unsetCursor();
    if (block) {
        // The rectangle makes Qt hide the tip as soon as the mouse leaves this block, even though
        // it is still over the same widget.
        QToolTip::showText(mapToGlobal(point), block->AsMedia() ? block->AsMedia()->media.file : block->label, this,
                           BlockRect(View(), row.rect, *block));
    }
}

void CTimeLineCtrl::mouseReleaseEvent(QMouseEvent *event) {
    // A click that never opened the band has an invalid rectangle and selects nothing.
    if (band && band->isValid()) {
        SelectInBand(event->modifiers().testFlag(Qt::ControlModifier));
    }
    EndGesture();
}

void CTimeLineCtrl::SelectInBand(bool toggles) {
    CBlockSelection selection = parts.editor.Selection();
    // Goes through the blocks in view that the band touches, even partly. Unselected ones are
    // added; with Ctrl held at the release, selected ones are taken out instead.
    for (const LineRow &row : LineRows(parts.editor.Lines(), width())) {
        for (const auto &block : row.line->blocks) {
            if (!BlockRect(View(), row.rect, *block).intersects(*band)) {
                continue;
            }
            if (!selection.Contains(block.get())) {
                selection.Add({block.get(), row.line});
            } else if (toggles) {
                selection.Remove(block.get());
            }
        }
    }
    parts.editor.Select(selection);
    emit blockPicked();
}

// May be called at any time, also with no gesture under way. Band and moved flag are cleared as
// they are read, so a second call neither repaints nor commits again.
void CTimeLineCtrl::EndGesture() {
    drag.reset();
    if (std::exchange(band, std::nullopt)) {
        update();
    }
    if (std::exchange(hasMoved, false)) {
        parts.editor.Commit();
    }
}

void CTimeLineCtrl::ShowLineMenu(const QPoint &globalPoint) {
    // The time is fixed when the menu opens, so the marker lands where the user pressed, whatever
    // happens to the view meanwhile.
    const int ms = TimeAt(pressPoint.x());
    QMenu &menu = *NewPopupMenu(this);
    // Receivers put their entries above the ones added here. The line is null when the press was
    // below the last line.
    emit lineMenuOpening(menu, RowAt(pressPoint).line, ms);
    menu.addAction(parts.look.Picture(LinePic::SmallAdd), Translate(Text::AddMarker), this, [this, ms] {
        // The right to edit is asked for when the entry is chosen, not when the menu opens.
        if (parts.MayEdit()) {
            parts.scale.AddMarker(ms);
        }
    });
    if (parts.editor.CanPaste()) {
        menu.addAction(parts.look.Picture(LinePic::SmallPaste), Translate(Text::Paste), this, &CTimeLineCtrl::Paste);
    }
    PopUpBeside(menu, globalPoint);
}

// --- Dropping

CTimeBlock *CTimeLineCtrl::EmptyBlockAt(const QPoint &point, CTimeBlock::Kind kind) const {
    CTimeBlock *const block = BlockAt(View(), RowAt(point), point);
    // Only an empty block of the same kind as the dragged one can take it in.
    return block && block->IsEmpty() && block->kind == kind ? block : nullptr;
}

/// An empty block, or the room up to the next block. Invalid where nothing can be dropped.
QRect CTimeLineCtrl::DropRectAt(const QPoint &point, CTimeBlock::Kind kind) const {
    const LineRow row = RowAt(point);
    if (!row.line || row.line->kind != kSceneTrack) {
        return {};
    }
    if (const CTimeBlock *empty = EmptyBlockAt(point, kind)) {
        return BlockRect(View(), row.rect, *empty);
    }
    // The room begins at the mouse and ends before the nearest block that starts there or further
    // right. At x 50 with blocks at 80 and 120 it ends at 79. A block starting exactly at the
    // mouse leaves a width of zero, which makes the result invalid.
    QRect room(QPoint(point.x(), row.rect.top() + 1), row.rect.bottomRight());
    for (const auto &block : row.line->blocks) {
        const QRect rect = BlockRect(View(), row.rect, *block);
        // Blocks out of view have null rectangles, whose left edge of 0 must not limit the room.
        if (rect.isValid() && rect.left() >= point.x()) {
            room.setRight(std::min(room.right(), rect.left() - 1));
        }
    }
    return room;
}

void CTimeLineCtrl::ShowDropRect(const QRect &rect) {
    // Both the old and the new place are repainted. An invalid rectangle is stored as a null one,
    // so that paintEvent draws nothing.
    update(std::exchange(dropRect, rect.isValid() ? rect : QRect()));
    update(dropRect);
}

void CTimeLineCtrl::dragEnterEvent(QDragEnterEvent *event) {
    event->setAccepted(parts.blocks.FromDrag(*event) != nullptr);
}

void CTimeLineCtrl::dragMoveEvent(QDragMoveEvent *event) {
    const std::unique_ptr<CTimeBlock> block = parts.blocks.FromDrag(*event);
    ShowDropRect(block ? DropRectAt(event->pos(), block->kind) : QRect());
    event->setDropAction(Qt::MoveAction);
    // Accepted by what is dragged, not by where it is. The marked place tells the user whether it
    // fits, and dropEvent checks the place again.
    event->setAccepted(block != nullptr);
}

void CTimeLineCtrl::dragLeaveEvent(QDragLeaveEvent *) {
    ShowDropRect({});
}

void CTimeLineCtrl::dropEvent(QDropEvent *event) {
    // Taken away first, so that no mark remains when the drop is refused below.
    ShowDropRect({});
    const QPoint point = event->pos();
    std::unique_ptr<CTimeBlock> block = parts.blocks.FromDrag(*event);
    // A valid drop place also guarantees a scene line under the mouse, which the code below relies
    // on when it dereferences the row's line. The right to edit is asked for last, only for a drop
    // that could succeed.
    if (!block || !DropRectAt(point, block->kind).isValid() || !parts.MayEdit()) {
        return event->ignore();
    }
    CLineEditor &editor = parts.editor;
    CTimeLine &line = *RowAt(point).line;
    if (CTimeBlock *empty = EmptyBlockAt(point, block->kind)) {
        editor.ReplaceBlock(line, *empty, std::move(block));
    } else {
        block->start = TimeAt(point.x());
        // A dragged block without a length of its own gets the editor's length for new blocks.
        if (block->length <= 0) {
            block->length = editor.NewBlockLength();
        }
        editor.AddBlock(line, std::move(block));
    }
    editor.Commit();
    event->setDropAction(Qt::MoveAction);
    event->accept();
}
