/*
 * Paints the ruler and turns the mouse into moves of the cursor, the markers or the zoom bar.
 * Times and pixels are converted by the one view that the bar works on too, and the methods that
 * change it end in ViewChanged, which repaints and tells the time line. A press decides what is
 * dragged, moves act on that, and the release sorts the markers and reports what was done. While
 * the cursor is held at an edge, a timer turns the pages instead of the mouse.
 */
#include "common/widgets/ruler/time_scale.h"

#include <QMouseEvent>
#include <QPainter>
#include <algorithm>

#include "common/widgets/theme.h"

namespace {

constexpr int kHeight = 61;
constexpr int kMarkerTop = 17;
constexpr int kMarkerSize = 16;
constexpr int kMarkerLineTop = 25;
constexpr int kLowerTop = 37;
constexpr int kCursorReach = 12;  // to either side
constexpr int kLabelGap = 4;
constexpr int kScrollMs = 50;
constexpr double kScrollPart = 0.003;  // of the width, at each turn
constexpr double kEdgePart = 0.03;
constexpr double kPagePart = 0.9;

// The painter must already have the font of the labels, and `step` must be above 0 or the loop
// doesn't end.
int WidestLabel(const QPainter &painter, int from, int to, int step) {
    int widest = 0;
    for (int ms = from; ms <= to; ms += step) {
        widest = qMax(widest, painter.fontMetrics().horizontalAdvance(TickText(ms)));
    }
    return widest + kLabelGap;
}

}  // namespace

CTimeScaleCtrl::CTimeScaleCtrl(QWidget *parent) : QWidget(parent) {
    setFixedHeight(kHeight);
    scrollTimer.setInterval(kScrollMs);
    connect(&scrollTimer, &QTimer::timeout, this, &CTimeScaleCtrl::ScrollOn);
}

void CTimeScaleCtrl::ViewChanged() {
    update();
    emit timeChanged();
}

void CTimeScaleCtrl::SetLength(int ms) {
    view.SetLength(qMin(ms, kLongestTimeLineMs));
    // Held against the length that the view has now. Listeners get only timeChanged for it, not
    // posChanged.
    pos = qMin(pos, view.Length());
    ViewChanged();
}

void CTimeScaleCtrl::SetZoom(int percent) {
    view.SetZoom(percent);
    ViewChanged();
}

void CTimeScaleCtrl::Page(double part) {
    view.Page(part);
    ViewChanged();
}

void CTimeScaleCtrl::RestoreView(int newPos, int start, int share) {
    pos = newPos;
    view.Restore(start, share);
    ViewChanged();
}

void CTimeScaleCtrl::SetPos(int ms, bool notify) {
    // Stores the new time and gets the old one, so that both strips can be repainted. Nothing is
    // bounded here; the mouse handlers do that before they call.
    const int from = view.ToX(std::exchange(pos, ms)), to = view.ToX(ms);
    if (from != to && isVisible()) {
        update(from - kCursorReach, kLowerTop, 2 * kCursorReach, height());
        update(to - kCursorReach, kLowerTop, 2 * kCursorReach, height());
    }
    // Sent even if the cursor stays on the same pixel, since its time may still differ.
    emit cursorMoved();
    if (notify) {
        emit posChanged();
    }
}

void CTimeScaleCtrl::FollowPos(int ms) {
    SetPos(ms, false);
    // At a width of 1000 the page turns once the cursor reaches 970. It moves on by 0.9 of what is
    // shown, so the cursor is then near 70, unless the end comes first.
    if (view.ToX(pos) >= width() * (1 - kEdgePart) && view.HasMore(1)) {
        Page(kPagePart);
    }
}

void CTimeScaleCtrl::ShowTime(int ms) {
    if (!view.Contains(ms)) {
        view.Show(ms);
        ViewChanged();
    }
}

void CTimeScaleCtrl::SetMarkers(TimeMarkers newMarkers) {
    markers.markers = std::move(newMarkers);
    // The old markers are already deleted here while the selection still points to them, so
    // nothing may use it before this.
    markers.Reset();
    update();
}

void CTimeScaleCtrl::AddMarker(int ms) {
    markers.Add(ms);
    update();
    emit undoPoint();
}

void CTimeScaleCtrl::RemoveSelectedMarkers() {
    if (!markers.Current()) {
        return;
    }
    // A copy, because TakeSelected empties the selection.
    const QVector<CTimeMarker *> removed = markers.Selection();
    // Owns the markers until this method returns, so the pointers in `removed` hold during the
    // signals. A slot that runs later, through a queued connection, would find them deleted.
    const TimeMarkers alive = markers.TakeSelected();
    update();
    emit markersRemoved(removed);
    emit selChanged(false, false);
    emit undoPoint();
    emit edited();
}

void CTimeScaleCtrl::SetCurrentMarkerTime(int ms) {
    if (CTimeMarker *marker = markers.Current()) {
        marker->time = ms;
        update();
        emit markerChanged(false);
    }
}

void CTimeScaleCtrl::SortMarkers() {
    markers.Sort();
}

void CTimeScaleCtrl::SelectMarkerAt(int index) {
    if (index >= 0 && index < int(markers.markers.size())) {
        PickMarker(markers.markers[index].get());
    }
}

void CTimeScaleCtrl::ClearSelection() {
    markers.ClearSelection();
    update();
}

bool CTimeScaleCtrl::NextMarker(bool fromCursor) {
    const CTimeMarker *from = fromCursor ? nullptr : markers.Current();
    // Without a selected marker the cursor counts. Only markers more than one time step beyond it
    // are found, so one right at the cursor is passed over.
    return PickMarker(markers.After(from ? from->time : pos + kTimeStepMs));
}

bool CTimeScaleCtrl::PrevMarker(bool fromCursor) {
    const CTimeMarker *from = fromCursor ? nullptr : markers.Current();
    return PickMarker(markers.Before(from ? from->time : pos - kTimeStepMs));
}

bool CTimeScaleCtrl::PickMarker(CTimeMarker *marker) {
    if (!marker) {
        return false;
    }
    markers.Select(marker, true);
    ShowTime(marker->time);
    update();
    emit markerPicked();
    emit selChanged(true, false);
    return true;
}

// --- Mouse

void CTimeScaleCtrl::PressMarker(CTimeMarker *marker, bool add) {
    // Pressing a selected marker without Ctrl leaves the selection alone, so that the whole group
    // can be dragged. With Ctrl it is taken out, and the selection may then be empty.
    if (!markers.IsSelected(marker)) {
        markers.Select(marker, !add);
    } else if (add) {
        markers.Unselect(marker);
    }
    // One time for each selected marker, in the same order: DragMarkers pairs them by index.
    pressTimes.clear();
    for (const CTimeMarker *selected : markers.Selection()) {
        pressTimes << selected->time;
    }
    markersMoved = false;
    update();
    emit markerPicked();
    emit selChanged(markers.Current() != nullptr, true);
}

void CTimeScaleCtrl::mousePressEvent(QMouseEvent *event) {
    pressX = lastX = event->pos().x();
    if (event->pos().y() < CZoomBar::kHeight) {
        drag = Drag::None;
        bar.Press(pressX);
        return;
    }
    if (CTimeMarker *marker = MarkerAt(event->pos())) {
        drag = Drag::Markers;
        PressMarker(marker, event->modifiers() & Qt::ControlModifier);
        return;
    }
    if (markers.Current()) {
        ClearSelection();
        emit selChanged(false, true);
    }
    drag = Drag::Cursor;
    // Before SetPos, so that the lock is known when posChanged arrives.
    emit posLock();
    SetPos(qBound(0, view.TimeAt(qMax(0, pressX)), view.Length()), true);
}

void CTimeScaleCtrl::mouseMoveEvent(QMouseEvent *event) {
    const int x = event->pos().x();
    switch (drag) {
        case Drag::Cursor:
            DragCursor(x);
            break;
        case Drag::Markers:
            DragMarkers(x);
            break;
        case Drag::None:
            if (bar.Move(x)) {
                ViewChanged();
            }
            break;
    }
    // Only after the handlers, as DragCursor compares with the place before: paging forwards, a
    // move from 990 to 985 gives -5 and stops it.
    lastX = x;
}

void CTimeScaleCtrl::DragCursor(int x) {
    if (scrollWay != 0) {
        // Until the mouse turns back, the pages turn and the cursor stays at the edge.
        if ((x - lastX) * scrollWay < 0) {
            StopScrolling();
        }
        return;
    }
    SetPos(qBound(0, view.TimeAt(qMax(0, x)), view.Length()), true);
    const int cursor = view.ToX(pos);
    // At a width of 1000 the edges are up to 30 and from 970. Where the view has nothing more on
    // that side, the cursor keeps following the mouse.
    const int way = cursor <= width() * kEdgePart ? -1 : cursor >= width() * (1 - kEdgePart) ? 1 : 0;
    if (way != 0 && view.HasMore(way)) {
        scrollWay = way;
        scrollTimer.start();
        // The first turn comes at once, not after the timer's interval.
        ScrollOn();
    }
}

void CTimeScaleCtrl::StopScrolling() {
    scrollWay = 0;
    scrollTimer.stop();
}

void CTimeScaleCtrl::ScrollOn() {
    if (!view.HasMore(scrollWay)) {
        // The rest of the way is the mouse's again.
        StopScrolling();
        SetPos(qBound(0, view.TimeAt(qMax(0, lastX)), view.Length()), true);
        return;
    }
    // Both ends count, so a thumb whose ends share a pixel is 1 wide and the division below holds.
    const int thumb = view.ThumbRight() - view.ThumbLeft() + 1;
    // The shorter the thumb, the larger the part of a page: at a width of 1000, a thumb of 100
    // gives 0.03 and one of 500 gives 0.006.
    Page(scrollWay * width() * kScrollPart / thumb);
    const double edge = scrollWay > 0 ? 1 - kEdgePart : kEdgePart;
    // Sends no posChanged while pages turn; mouseReleaseEvent makes up for it.
    SetPos(qBound(0, view.TimeAt(int(width() * edge)), view.Length()), false);
}

void CTimeScaleCtrl::DragMarkers(int x) {
    const QVector<CTimeMarker *> &selection = markers.Selection();
    // A click without a move changes nothing. After a move, coming back to the pressed pixel still
    // counts, so the markers can return to their old times.
    if (markersLocked || !markersMovable || selection.isEmpty() || (x == pressX && !markersMoved)) {
        return;
    }
    markersMoved = true;
    const auto [first, last] = std::minmax_element(pressTimes.begin(), pressTimes.end());
    // Reckoned from the times at the press, not from the last move, so rounding to pixels doesn't
    // add up. The marker selected last leads.
    const int wanted = view.TimeAt(view.ToX(pressTimes.last()) + x - pressX) - pressTimes.last();
    // With markers at 200 and 500 and a length of 1000, the way is held between -200 and 500. The
    // qMax matters when a marker lies beyond the length: the upper limit then can't fall below the
    // lower one, and no marker gets a negative time.
    const int way = qBound(-*first, wanted, qMax(-*first, view.Length() - *last));  // they stop at an edge together
    for (int i = 0; i < selection.size(); ++i) {
        selection[i]->time = pressTimes[i] + way;
    }
    update();
    emit markerChanged(true);
}

void CTimeScaleCtrl::mouseReleaseEvent(QMouseEvent *) {
    const Drag ended = drag;
    // Ended before any signal is sent; `ended` keeps what the rest needs.
    drag = Drag::None;
    const bool wasZoomed = bar.Release();
    if (ended == Drag::Cursor) {
        emit posUnlock();
    }
    if (ended == Drag::Markers && markersMoved) {
        markersMoved = false;
        // Before the signals, so that listeners find the new order.
        markers.Sort();
        emit timeMarkerChanged();
        emit undoPoint();
    }
    if (ended == Drag::Cursor || wasZoomed) {
        emit edited();
    }
    // The pages turned without posChanged, so the final place is told now.
    if (scrollWay != 0) {
        StopScrolling();
        emit posChanged();
    }
}

void CTimeScaleCtrl::resizeEvent(QResizeEvent *) {
    view.SetWidth(width());
    ViewChanged();
}

// --- Painting

QRect CTimeScaleCtrl::MarkerRect(const CTimeMarker &marker) const {
    // An empty rectangle contains no point, so MarkerAt can't hit a marker out of view, and
    // PaintMarkers skips it.
    if (!view.Contains(marker.time)) {
        return {};
    }
    return QRect(view.ToX(marker.time) - kMarkerSize / 2, kMarkerTop, kMarkerSize, kMarkerSize);
}

CTimeMarker *CTimeScaleCtrl::MarkerAt(const QPoint &point) const {
    for (const auto &marker : markers.markers) {
        if (MarkerRect(*marker).contains(point)) {
            return marker.get();
        }
    }
    return nullptr;
}

void CTimeScaleCtrl::paintEvent(QPaintEvent *) {
    const CTheme &theme = Theme();
    QPainter painter(this);
    painter.fillRect(rect(), theme.Color(Col::RulerBack));
    const QRect lower = rect().adjusted(0, kLowerTop, 0, 0);
    QLinearGradient gradient(lower.topLeft(), lower.bottomLeft());
    gradient.setColorAt(0, theme.Color(Col::RulerLowerTop));
    gradient.setColorAt(1, theme.Color(Col::RulerLowerBottom));
    painter.fillRect(lower, gradient);
    painter.fillRect(0, kLowerTop, width(), 1, theme.Color(Col::RulerLines));
    painter.fillRect(0, 0, 1, height(), theme.Color(Col::RulerLines));
    painter.fillRect(0, height() - 1, width(), 1, theme.Color(Col::RulerTicks));
    bar.Paint(painter);
    // PaintTicks divides by this.
    if (view.StepPixels() == 0) {
        return;
    }
    PaintTicks(painter);
    PaintMarkers(painter);
    // Last, so that the cursor lies over ticks and markers.
    painter.drawPixmap(view.ToX(pos) - 10, height() - 23, theme.Picture(Pic::RulerCursor));
}

void CTimeScaleCtrl::PaintTicks(QPainter &painter) const {
    const TickStep &step = view.Step();
    const int pixels = view.StepPixels();
    const int bottom = height() - 1;
    painter.setPen(Theme().Color(Col::RulerTicks));
    painter.setFont(QFont(QStringLiteral("Arial"), 7));
    // Rounded down to a whole step, so the tick left of the view is drawn too: its small ticks and
    // label may reach in. A start of 2300 with steps of 1000 gives 2000.
    const int first = view.Start() - view.Start() % step.ms;
    // If the widest label needs 90 pixels and a step has 40, this is 1 + 2, a label at every third
    // step.
    const int labelStep = step.ms * (1 + WidestLabel(painter, first, view.End() + step.ms, step.ms) / pixels);
    // Goes one step past the right edge, as labels are centred on their ticks and reach back to
    // the left.
    for (int ms = first; view.ToX(ms) < width() + pixels; ms += step.ms) {
        const int x = view.ToX(ms);
        const QRect label(x - pixels / 2, kLowerTop + 2, pixels, bottom - 8 - kLowerTop);
        // Counted from time 0 and not from the left edge, so labels keep to the same times while
        // the view moves.
        if (ms > 0 && ms <= kLongestTimeLineMs && ms % labelStep == 0) {
            painter.drawText(label, Qt::AlignCenter | Qt::TextDontClip, TickText(ms));
        }
        painter.drawLine(x, bottom - 5, x, bottom);
        for (int i = 1; i < step.divisions; ++i) {
            // Multiplied first to spread the remainder: 50 pixels in 4 parts give 12, 25 and 37.
            const int small = x + i * pixels / step.divisions;
            painter.drawLine(small, bottom - 3, small, bottom);
        }
    }
}

void CTimeScaleCtrl::PaintMarkers(QPainter &painter) const {
    const CTheme &theme = Theme();
    for (const auto &marker : markers.markers) {
        const QRect icon = MarkerRect(*marker);
        if (icon.isNull()) {
            continue;
        }
        const bool selected = markers.IsSelected(marker.get());
        const int x = view.ToX(marker->time);
        painter.setPen(QPen(theme.Color(selected ? Col::MarkerSelected : Col::Marker), 1, Qt::DashLine, Qt::SquareCap,
                            Qt::BevelJoin));
        // Starts at half the height of the icon, which is drawn afterwards and covers that end.
        painter.drawLine(x, kMarkerLineTop, x, height() - 1);
        const Pic picture = marker->pause ? (selected ? Pic::PauseMarkerSelected : Pic::PauseMarker)
                                          : (selected ? Pic::MarkerSelected : Pic::Marker);
        painter.drawPixmap(icon.topLeft(), theme.Picture(picture));
    }
}
