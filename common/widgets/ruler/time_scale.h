#pragma once

#include <QTimer>
#include <QWidget>

#include "common/widgets/ruler/marker_list.h"
#include "common/widgets/ruler/zoom_bar.h"

/// The ruler above a time line: from top to bottom the bar that chooses what is in view, the markers, and the scale
/// with the cursor. The time line below draws its blocks with the same View(). Times are milliseconds.
class CTimeScaleCtrl : public QWidget {
    Q_OBJECT

public:
    explicit CTimeScaleCtrl(QWidget *parent = nullptr);

    const CTimeView &View() const { return view; }
    /// No more than a day.
    void SetLength(int ms);
    void SetZoom(int percent);
    /// By a part of what is shown; backwards when negative.
    void Page(double part);
    /// What a file keeps; see CTimeView::Restore.
    void RestoreView(int pos, int start, int share);

    int Pos() const { return pos; }
    void SetPos(int ms, bool notify);
    /// The place while the time line plays: the page turns before the cursor leaves it.
    void FollowPos(int ms);
    /// Brings a time to the middle, unless it is in view.
    void ShowTime(int ms);

    const CMarkerList &Markers() const { return markers; }
    /// Replaces the markers, after loading or undoing.
    void SetMarkers(TimeMarkers newMarkers);
    void AddMarker(int ms);
    void RemoveSelectedMarkers();
    /// Typed times don't change the order until SortMarkers.
    void SetCurrentMarkerTime(int ms);
    void SortMarkers();
    void SelectMarkerAt(int index);
    void ClearSelection();
    /// From the selected marker, or from the cursor. False when there is none on that side.
    bool NextMarker(bool fromCursor = false);
    bool PrevMarker(bool fromCursor = false);
    /// Where a "go on" leads; null at the end.
    CTimeMarker *MarkerAfterCursor() const { return markers.After(pos); }

    /// The user's lock, kept with the time line. It wins over SetMarkersMovable.
    void SetMarkersLocked(bool locked) { markersLocked = locked; }
    /// Not while the time line plays.
    void SetMarkersMovable(bool movable) { markersMovable = movable; }

signals:
    /// Another part is in view.
    void timeChanged();
    void posChanged();
    /// Also when posChanged isn't emitted.
    void cursorMoved();
    /// The user holds the cursor, and lets it go.
    void posLock();
    void posUnlock();
    /// The current marker has another time; show is false when the time was typed.
    void markerChanged(bool show);
    /// Markers were moved, so their order may have changed.
    void timeMarkerChanged();
    void selChanged(bool selected, bool byMouse);
    /// The Delete key now means markers.
    void markerPicked();
    /// They are deleted when the signal returns: drop references to them.
    void markersRemoved(const QVector<CTimeMarker *> &removed);
    void undoPoint();
    /// What belongs to the document has changed.
    void edited();

protected:
    void paintEvent(QPaintEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;

private:
    enum class Drag { None, Cursor, Markers };

    void PressMarker(CTimeMarker *marker, bool add);
    void DragCursor(int x);
    void DragMarkers(int x);
    void ScrollOn();
    void StopScrolling();
    bool PickMarker(CTimeMarker *marker);
    void ViewChanged();

    QRect MarkerRect(const CTimeMarker &marker) const;
    CTimeMarker *MarkerAt(const QPoint &point) const;
    void PaintTicks(QPainter &painter) const;
    void PaintMarkers(QPainter &painter) const;

    CTimeView view;
    CZoomBar bar{*this, view};
    CMarkerList markers;
    int pos = 0;
    bool markersLocked = false;
    bool markersMovable = true;

    Drag drag = Drag::None;
    int pressX = 0;
    int lastX = 0;
    QVector<int> pressTimes;  // of the selected markers
    bool markersMoved = false;
    QTimer scrollTimer;  // turns pages while the cursor is held at an edge
    int scrollWay = 0;   // -1 back, 1 on
};
