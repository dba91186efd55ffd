#pragma once

#include "common/widgets/editors/time_ticks.h"

/// Which part of a time line is in view, and where a time lies in it. The part is chosen with a thumb on a bar as wide
/// as the view: its place is the start, its width the zoom. Times are milliseconds, places pixels.
class CTimeView {
public:
    static constexpr int kMinThumb = 60;

    /// The thumb keeps its share of the bar.
    void SetWidth(int newWidth);
    int Width() const { return width; }
    void SetLength(int ms);
    int Length() const { return length; }

    /// 100 shows everything, 0 as little as possible.
    void SetZoom(int percent);
    int Zoom() const { return zoom; }

    // As files keep the view, in thousandths of the bar. Without a width, everything is shown.
    void Restore(int start, int share);
    int StartShare() const { return Share(thumbLeft); }
    int WidthShare() const { return Share(thumbWidth); }

    int ThumbLeft() const { return thumbLeft; }
    int ThumbRight() const { return thumbLeft + thumbWidth - 1; }
    void MoveThumb(int left);
    void SetThumbLeft(int x);
    void SetThumbRight(int x);

    /// By a part of what is shown; backwards when negative. At least by one pixel of the bar.
    void Page(double part);
    /// Whether there is more to see, on for a positive way or back.
    bool HasMore(int way) const { return way > 0 ? ThumbRight() < width - 1 : thumbLeft > 0; }
    /// Brings a time to the middle, unless it is in view.
    void Show(int ms);

    int Start() const { return start; }
    int End() const { return TimeAt(width - 1); }
    bool Contains(int ms) const { return ms >= start && ms <= End(); }
    int ToX(int ms) const;
    /// A whole frame.
    int TimeAt(int x) const;

    const TickStep &Step() const { return step; }
    /// Of one step; 0 as long as there is nothing to show.
    int StepPixels() const { return stepPixels; }

private:
    int Share(int pixels) const { return width > 0 ? pixels * 1000 / width : 0; }
    void SetThumb(int left, int newWidth);
    void PlaceThumb();
    void Update();

    int width = 0;
    int length = 900000;
    int zoom = 100;
    int thumbLeft = 0;
    int thumbWidth = 0;
    double chosenStart = 0, chosenShare = 1;  // of the bar, also while it is too narrow for that thumb

    int start = 0;
    int shown = 0;
    TickStep step{1000, 5};
    int stepPixels = 0;
};
