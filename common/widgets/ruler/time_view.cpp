/*
 * Turns a thumb on a bar into a span of time and a pixel grid for it. Changes to the thumb are
 * stored as fractions of the bar in chosenStart and chosenShare; PlaceThumb rounds them to pixels,
 * and Update derives the start, the shown length and the tick step from those. Show goes the other
 * way: it sets the start and lets the thumb follow. Until SetWidth has given a width, SetZoom and
 * Restore only store what they are told.
 */
#include "common/widgets/ruler/time_view.h"

#include <QtGlobal>

#include "common/timeline/records.h"

void CTimeView::SetWidth(int newWidth) {
    newWidth = qMax(kMinThumb, newWidth);
    if (newWidth == width) {
        return;
    }
    width = newWidth;
    PlaceThumb();
}

void CTimeView::SetLength(int ms) {
    length = qMax(0, ms);
    SetZoom(zoom);
}

void CTimeView::SetZoom(int percent) {
    zoom = qBound(0, percent, 100);
    if (width == 0) {
        chosenShare = zoom / 100.0;
        return;
    }
    // PlaceThumb works the zoom out again from whole pixels: at width 160, zoom 0 gives a thumb of
    // 61, which would read back as 1.
    const int kept = zoom;
    SetThumb(thumbLeft, kMinThumb + 1 + (width - kMinThumb - 1) * zoom / 100);
    zoom = kept;  // not what rounding makes of it
}

void CTimeView::Restore(int newStart, int share) {
    const bool valid = share > 0 && newStart >= 0;
    chosenStart = valid ? newStart / 1000.0 : 0;
    chosenShare = valid ? share / 1000.0 : 1;
    zoom = int(qMin(1.0, chosenShare) * 100);
    if (width > 0) {
        PlaceThumb();
    }
}

void CTimeView::MoveThumb(int left) {
    SetThumb(left, thumbWidth);
}

void CTimeView::SetThumbLeft(int x) {
    const int right = ThumbRight();
    // The right end stays, so the left one stops 60 pixels before it: with the right end at 199, x
    // = 180 gives left 139 and a thumb of 61.
    const int left = qBound(0, x, qMax(0, right - kMinThumb));
    SetThumb(left, right - left + 1);
}

void CTimeView::SetThumbRight(int x) {
    SetThumb(thumbLeft, qBound(thumbLeft + kMinThumb, x, width - 1) - thumbLeft + 1);
}

void CTimeView::SetThumb(int left, int newWidth) {
    chosenStart = double(left) / qMax(1, width);
    chosenShare = double(newWidth) / qMax(1, width);
    PlaceThumb();
}

void CTimeView::PlaceThumb() {
    // The chosen fractions stay as they are, so a thumb widened on a narrow bar gets its share
    // back: 0.1 is 60 at width 300, but 100 at width 1000.
    thumbWidth = qBound(kMinThumb, qRound(chosenShare * width), qMax(kMinThumb, width));
    thumbLeft = qBound(0, qRound(chosenStart * width), qMax(0, width - thumbWidth));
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
    // The thumb only follows, in whole pixels; storing its place keeps a later PlaceThumb from
    // returning to the old one.
    thumbLeft = qBound(0, int(qint64(start) * track / qMax(1, length)), qMax(0, width - thumbWidth));
    chosenStart = double(thumbLeft) / width;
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
    // Each division of a step gets whole pixels, and start is rounded down to a division, so that
    // ticks fall on exact pixels.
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
