#pragma once

#include <QRect>

#include "tarvik/windows/pages/buttons/page_buttons.h"

class QDropEvent;
class QWidget;

constexpr char kSceneDragFormat[] = "vn-scenebut";

/// Dragging buttons on the grid of a page. Other windows take a dragged scene too: its data names the kind, and the
/// page window knows which one is selected.
class CPageDrag {
public:
    CPageDrag(QWidget &window, CPageButtons &buttons) : window(window), buttons(buttons) {}

    /// Returns when the drag is over.
    void Start(const PageButton &button, const QPoint &pressed);

    /// For a drag over the window: where the button would land. False when it isn't one of a page.
    bool Move(const QDropEvent &event);
    void Leave();
    /// True when a button moved: the buttons have to be laid out again.
    bool Drop(const QDropEvent &event);

    bool IsOver() const { return isOver; }
    const QRect &Mark() const { return mark; }  // an edge between two others, or invalid where the button can't go

private:
    QRect TargetAt(const QPoint &point) const;

    QWidget &window;
    CPageButtons &buttons;
    PageButton dragged;
    bool isOver = false;
    QRect mark;
};
