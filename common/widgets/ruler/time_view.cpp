#include "common/widgets/ruler/time_view.h"

#include <QtGlobal>

#include "common/timeline/records.h"

void CTimeView::SetWidth(int newWidth) {
    newWidth = qMax(kMinThumb, newWidth);
    if (newWidth == width) {
        return;
    }
    const int startShare = width > 0 ? thumbLeft : pendingStart;
    const int widthShare = width > 0 ? thumbWidth : pendingShare;
    const int whole = width > 0 ? width : 1000;
    width = newWidth;
    SetThumb(int(qint64(startShare) * width / whole), int(qint64(widthShare) * width / whole));
}

void CTimeView::SetLength(int ms) {
    length = qMax(0, ms);
    SetZoom(zoom);
}

void CTimeView::SetZoom(int percent) {
    zoom = qBound(0, percent, 100);
    if (width == 0) {
        pendingShare = zoom * 10;
        return;
    }
    const int kept = zoom;
    SetThumb(thumbLeft, kMinThumb + 1 + (width - kMinThumb - 1) * zoom / 100);
    zoom = kept;  // not what rounding makes of it
}

void CTimeView::Restore(int newStart, int share) {
    const bool valid = share > 0 && newStart >= 0;
    pendingStart = valid ? newStart : 0;
    pendingShare = valid ? share : 1000;
    zoom = qMin(100, pendingShare / 10);
    if (width > 0) {
        SetThumb(pendingStart * width / 1000, pendingShare * width / 1000);
    }
}

void CTimeView::MoveThumb(int left) {
    SetThumb(left, thumbWidth);
}

void CTimeView::SetThumbLeft(int x) {
    const int right = ThumbRight();
    const int left = qBound(0, x, qMax(0, right - kMinThumb));
    SetThumb(left, right - left + 1);
}

void CTimeView::SetThumbRight(int x) {
    SetThumb(thumbLeft, qBound(thumbLeft + kMinThumb, x, width - 1) - thumbLeft + 1);
}

void CTimeView::SetThumb(int left, int newWidth) {
    thumbWidth = qBound(kMinThumb, newWidth, qMax(kMinThumb, width));
    thumbLeft = qBound(0, left, qMax(0, width - thumbWidth));
    const int track = width - kMinThumb;
    zoom = track > 0 ? (thumbWidth - kMinThumb) * 100 / track : 100;
    Update();
}

void CTimeView::Page(double part) {
    int way = int((thumbWidth - kMinThumb) * part);
    if (way == 0) {
        way = part < 0 ? -1 : 1;
    }
    MoveThumb(thumbLeft + way);
}

void CTimeView::Show(int ms) {
    if (stepPixels == 0 || (ms > start && ms < End())) {
        return;
    }
    // Not by way of the thumb: while little is shown, one pixel of the bar is a long way.
    start = qMax(0, qMin(ms - shown / 2, length - shown));
    start -= start % (step.ms / step.divisions);
    const int track = width - kMinThumb;
    thumbLeft = qBound(0, int(qint64(start) * track / qMax(1, length)), qMax(0, width - thumbWidth));
}

void CTimeView::Update() {
    const int track = width - kMinThumb;
    // A view that is a little smaller than the thumb says leaves room for steps of whole pixels.
    const int covered = qMin(thumbWidth, width - 5) - kMinThumb;
    if (covered > 0 && track > 0) {
        shown = int(qint64(length) * qMin(covered, track) / track);
    } else {
        shown = track > 0 ? length / track : length;
    }
    step = ChooseTickStep(shown, false);
    stepPixels = shown > 0 ? int(qint64(width) * step.ms / shown) : 0;
    stepPixels -= stepPixels % step.divisions;
    start = track > 0 ? int(qint64(length) * thumbLeft / track) : 0;
    start -= start % (step.ms / step.divisions);
}

int CTimeView::ToX(int ms) const {
    return int((qint64(ms) - start) * stepPixels / step.ms);
}

int CTimeView::TimeAt(int x) const {
    if (stepPixels == 0) {
        return 0;
    }
    const int ms = int(start + qint64(x) * step.ms / stepPixels);
    return WholeTimeSteps(ms);
}
