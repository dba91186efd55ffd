/*
 * Shows the strips of a patch on a grid and lets the mouse draw, address, pick and move them, or
 * fit a background picture. At most one of the modes drawing, addressing and background editing is
 * on, since each one begins by ending the last; without a mode, presses pick strips. A press
 * chooses the kind of drag, moves carry it out, and the release settles the cells and adds the
 * undo point. Painting reads the same mode state, and a lit test fixture overrides it and blocks
 * presses.
 */
#include "grelmo/windows/patch/strips/strip_matrix_view.h"

#include <QMouseEvent>
#include <QPainter>

#include "common/media/read_picture.h"
#include "common/widgets/frame.h"
#include "grelmo/patch/test_output.h"
#include "grelmo/widgets/skin_manager.h"
#include "grelmo/windows/patch/parts/patch_controls.h"
#include "grelmo/windows/patch/strips/strip_painter.h"

namespace {

constexpr int kHandleSize = 20;
// The order counts: on a small picture the handles overlap, and the first hit wins, so Left and
// Right come last.
constexpr RectPart kHandles[] = {RectPart::TopLeft, RectPart::Top,         RectPart::TopRight, RectPart::BottomLeft,
                                 RectPart::Bottom,  RectPart::BottomRight, RectPart::Left,     RectPart::Right};

}  // namespace

CStripMatrixView::CStripMatrixView(CStripPatch &edited, const CTestOutput &testOutput, QWidget *parent)
    : QWidget(parent),
      patch(edited),
      output(testOutput),
      background(QPixmap::fromImage(ReadPicture(patch.backgroundFile))) {
    // Qt no longer clears the background, so paintEvent has to cover the whole area it is given.
    setAttribute(Qt::WA_OpaquePaintEvent);
    setFocusPolicy(Qt::ClickFocus);
    Refresh();
}

void CStripMatrixView::Refresh() {
    drag = Drag::None;  // what it held may be gone
    setFixedSize(patch.Area());
    update();
}

void CStripMatrixView::Zoom(int steps) {
    // Taken before the patch zooms, because the unfinished drawing needs the old size to scale its
    // points.
    const int oldCellSize = patch.CellSize();
    patch.Zoom(steps);
    if (drawing) {
        drawing->Rescale(oldCellSize);
    }
    Refresh();
}

bool CStripMatrixView::IsShown(const CStrip &strip) const {
    return output.IsShown(strip.channel / kUniverseChannels);
}

// --- Modes

void CStripMatrixView::BeginDrawing(int cellCount, bool growing) {
    EndMode();
    drawing.emplace(patch, cellCount, growing);
    emit modeChanged();
}

void CStripMatrixView::BeginAddressing(bool perUniverse) {
    EndMode();
    addressing.emplace(patch, perUniverse);
    emit modeChanged();
}

void CStripMatrixView::SetBackgroundPicture(const QString &file) {
    EndMode();
    background = QPixmap::fromImage(ReadPicture(file));
    // A picture that cannot be read leaves a null pixmap: its path is not kept and no editing
    // begins. A valid rectangle from before is used again; otherwise the picture starts at the top
    // left with a quarter of the view's width and height, such as 200 x 100 in a view of 800 x
    // 400.
    editsBackground = !background.isNull();
    patch.backgroundFile = editsBackground ? file : QString();
    if (!patch.backgroundRect.isValid()) {
        patch.backgroundRect = {QPoint(), size() / 4};
    }
    emit modeChanged();
}

// Finishes what is under way and leaves the mode; without a mode it sends no signal. A drawing
// without points is simply dropped.
void CStripMatrixView::EndMode() {
    if (!drawing && !addressing && !editsBackground) {
        return;
    }
    if (drawing && drawing->HasPoints()) {
        drawing->Finish();
    } else if (addressing) {
        addressing->Finish();
    }
    drawing.reset();
    addressing.reset();
    editsBackground = false;
    emit modeChanged();
}

void CStripMatrixView::ShowLit(std::optional<Lit> fixture) {
    // Between lit and unlit every strip changes its look, so the whole view is repainted. From one
    // fixture to the next, only the strips of the old and the new one are. Their indexes must be
    // valid in patch.strips.
    if (!lit || !fixture) {
        update();
    }
    for (const std::optional<Lit> &changed : {std::exchange(lit, fixture), fixture}) {
        if (changed) {
            update(patch.strips[size_t(changed->strip)].Bounds());
        }
    }
}

void CStripMatrixView::ShowUsedArea(bool on) {
    showsUsedArea = on;
    update();
}

// --- Mouse

void CStripMatrixView::mousePressEvent(QMouseEvent *event) {
    if (lit || drag != Drag::None) {
        return;
    }
    pressPoint = lastPoint = event->pos();
    hasMoved = false;
    update();
    if (drawing) {
        PressToDraw(*event);
    } else if (editsBackground) {
        const RectPart *hit = std::find_if(std::begin(kHandles), std::end(kHandles),
                                           [this](RectPart part) { return HandleRect(part).contains(pressPoint); });
        handle = hit == std::end(kHandles) ? RectPart::Outside : *hit;
        drag = Drag::Handle;
    } else if (addressing) {
        PressToAddress();
    } else {
        PressToPick(event->modifiers());
    }
}

// The right button ends the strip at this point. Any other button adds a point, which can be
// dragged until the release. If no point can be added, the drawing ends as well, with an undo
// point, and the warning comes after the mode has been left.
void CStripMatrixView::PressToDraw(const QMouseEvent &event) {
    const bool ends = event.button() == Qt::RightButton;
    if (ends) {
        drawing->Finish(pressPoint);
    } else if (drawing->AddPoint(pressPoint)) {
        drag = Drag::NewPoint;
        return;
    } else {
        patch.AddUndoPoint();
    }
    drawing.reset();
    emit modeChanged();
    if (!ends) {
        WarnOfNoFreeAddress(this);
    }
}

void CStripMatrixView::PressToAddress() {
    for (size_t i = 0; i < patch.strips.size(); ++i) {
        // Only the grip of a strip's first cell counts, and one press addresses at most one strip.
        // After the last strip, EndMode finishes the addressing.
        if (IsShown(patch.strips[i]) && patch.strips[i].GripRect(0).contains(pressPoint)) {
            addressing->AddressStrip(int(i));
            break;
        }
    }
    if (addressing->IsComplete()) {
        EndMode();
    }
}

void CStripMatrixView::PressToPick(Qt::KeyboardModifiers keys) {
    const bool whole = picksWholeStrips || keys.testFlag(Qt::ShiftModifier);
    // The member serves as the loop index because a cell drag needs it afterwards. Without a hit
    // it ends past the last strip, but then the drag is a Band, which does not use it.
    for (heldStrip = 0; heldStrip < patch.strips.size(); ++heldStrip) {
        if (CStrip &strip = patch.strips[heldStrip]; IsShown(strip) && strip.HitTest(pressPoint, whole)) {
            drag = whole ? Drag::Strips : Drag::Cell;
            emit stripPicked(strip.channel);
            return;
        }
    }
    // With Ctrl, the band adds to the selection instead of starting a new one.
    if (!keys.testFlag(Qt::ControlModifier)) {
        patch.ClearSelection();
    }
    drag = Drag::Band;
}

void CStripMatrixView::mouseMoveEvent(QMouseEvent *event) {
    // lastPoint advances even when nothing is dragged. Strips move by the difference, while new
    // points, handles and cells follow the position itself.
    const QPoint way = event->pos() - std::exchange(lastPoint, event->pos());
    if (drag == Drag::None || way.isNull()) {
        return;
    }
    const bool shift = event->modifiers().testFlag(Qt::ShiftModifier);
    if (drag == Drag::NewPoint) {
        drawing->DragPoint(lastPoint);
    } else if (drag == Drag::Handle) {
        DragHandle(shift);
    } else if (drag == Drag::Cell) {
        patch.strips[heldStrip].MoveCurrentCell(lastPoint,
                                                {curved, shift, event->modifiers().testFlag(Qt::ControlModifier)});
    } else if (drag == Drag::Strips) {
        for (CStrip *strip : patch.Selected()) {
            strip->Translate(way);
        }
    }
    // Lets the release tell a drag from a click, which must not add an undo point.
    hasMoved = true;
    update();
}

void CStripMatrixView::mouseReleaseEvent(QMouseEvent *) {
    const Drag ended = std::exchange(drag, Drag::None);
    update();
    if (ended == Drag::Band) {
        for (CStrip &strip : patch.strips) {
            // Strips of universes that are not shown cannot be caught by the band.
            if (IsShown(strip) && Band().isValid()) {
                strip.SelectInRect(Band(), picksWholeStrips);
            }
        }
    } else if (ended != Drag::Cell && ended != Drag::Strips) {
        // New points and handles end here, without an undo point or a signal.
        return;
    } else if (hasMoved) {
        // The cells are brought up to date first, and then the selected strips are pushed back
        // inside the area, so the undo point holds the settled state. A mere click skips all this
        // but still emits selectionMoved.
        if (ended == Drag::Cell) {
            patch.strips[heldStrip].UpdateCells();
        }
        for (CStrip *strip : patch.Selected()) {
            strip->KeepInside(patch.Area());
        }
        patch.AddUndoPoint();
    }
    emit selectionMoved();
}

QRect CStripMatrixView::HandleRect(RectPart part) const {
    const QRect &picture = patch.backgroundRect;
    const RectEdges &edges = EdgesOf(part);
    const auto along = [](bool atStart, bool atEnd, int start, int end) {
        // QRect's end is its last pixel, hence the + 1. For a picture from 0 to 99 the handles
        // start at 0, 39 and 80.
        return atStart ? start : atEnd ? end + 1 - kHandleSize : (start + end - kHandleSize) / 2;
    };
    return {along(edges.left, edges.right, picture.left(), picture.right()),
            along(edges.top, edges.bottom, picture.top(), picture.bottom()), kHandleSize, kHandleSize};
}

void CStripMatrixView::DragHandle(bool keepsProportions) {
    QRect &picture = patch.backgroundRect;
    const RectEdges &edges = EdgesOf(handle);
    DragEdges(picture, handle, {qBound(0, lastPoint.x(), width() - 1), qBound(0, lastPoint.y(), height() - 1)});
    // Only corners keep the proportions, with the height following the width: a 400 x 300
    // background in a picture 200 wide gives `high` 150. A top corner moves the top edge, not
    // above 0, and a bottom corner the bottom edge, so the opposite edge stays in place. Handles
    // exist only with a loaded background, so its width is not 0.
    if (keepsProportions && (edges.left || edges.right) && (edges.top || edges.bottom)) {
        const int high = background.height() * picture.width() / background.width();
        edges.top ? picture.setTop(std::max(0, picture.bottom() - high)) : picture.setBottom(picture.top() + high);
    }
}

// --- Painting

void CStripMatrixView::paintEvent(QPaintEvent *event) {
    QPainter painter(this);
    if (showsUsedArea) {
        // The colour fills everything first, and the grid is then clipped to the used area, so the
        // colour remains visible around it.
        painter.fillRect(event->rect(), CSkinManager::Color(SkinColor::Queued));
        painter.setClipRect(patch.UsedArea());
    }
    PaintGrid(painter, event->rect());
    // Strips, handles and frame may lie outside the used area and must not be clipped.
    painter.setClipping(false);
    if (editsBackground) {
        // While edited, the picture lies above the grid lines; otherwise PaintGrid puts it below
        // them.
        painter.drawPixmap(patch.backgroundRect, background);
        for (const RectPart part : kHandles) {
            DrawBox(painter, HandleRect(part), Qt::white, Qt::black);
        }
    }
    PaintStrips(painter, event->rect());
    if (drag == Drag::Band) {
        painter.setPen(Qt::white);
        painter.drawRect(Band());
    }
    DrawFrame(painter, rect(), CSkinManager::Color(SkinColor::Outline));
}

void CStripMatrixView::PaintGrid(QPainter &painter, const QRect &area) const {
    painter.fillRect(area, CSkinManager::Color(SkinColor::Panel));
    if (!background.isNull() && !editsBackground) {
        painter.drawPixmap(patch.backgroundRect, background);
    }
    const QColor line = CSkinManager::Color(SkinColor::Outline);
    const int size = patch.CellSize();
    // Starts at the last grid line at or before the area, so a partial repaint hits the same
    // lines: with cells of 16 and a left edge of 37, x begins at 32.
    for (int x = area.left() / size * size; x <= area.right(); x += size) {
        painter.fillRect(x, area.top(), 1, area.height(), line);
    }
    for (int y = area.top() / size * size; y <= area.bottom(); y += size) {
        painter.fillRect(area.left(), y, area.width(), 1, line);
    }
}

void CStripMatrixView::PaintStrips(QPainter &painter, const QRect &area) const {
    CStripPainter strips(painter, area, patch.CellSize());
    for (int i = 0; i < int(patch.strips.size()); ++i) {
        const CStrip &strip = patch.strips[size_t(i)];
        // Lit comes first and addressing second, and both draw strips of hidden universes too.
        // Only the strip with the lit fixture gets a real end cell; the others get 0, so nothing
        // on them is lit.
        if (lit) {
            strips.DrawHighlighted(strip, lit->firstCell, lit->strip == i ? lit->endCell : 0);
        } else if (addressing) {
            // Both numbers are shown counting from 1. With 512 channels in a universe, channel
            // 1030 reads 3 by universe and 7 by address; strips not yet addressed stay without a
            // number.
            const int number =
                addressing->perUniverse ? strip.channel / kUniverseChannels : strip.channel % kUniverseChannels;
            strips.DrawAddressing(strip, addressing->IsAddressed(i) ? QString::number(number + 1) : QString());
        } else if (IsShown(strip)) {
            strips.Draw(strip);
        }
    }
}
