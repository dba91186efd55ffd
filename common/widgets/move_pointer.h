#pragma once

class QPoint;

/// Puts the mouse pointer at a place of the screen. False where no program may do so, as natively under Wayland.
bool MovePointer(const QPoint &place);
