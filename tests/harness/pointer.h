#pragma once

#include <QPoint>
#include <QString>

/// The real pointer and keyboard of the test's own display. What the program does to the pointer counts too: a widget
/// that hides it and puts it elsewhere is tested as a user moves it. Each call returns once the program had time for
/// it.
class CPointer {
public:
    static void MoveTo(const QPoint &global);
    static void MoveBy(const QPoint &way);
    static void Press();
    static void Release();
    /// Press, move and release come from outside: a drag has an event loop of its own, in which the test would wait.
    static void DragTo(const QPoint &global);
    /// Named as xdotool does: "shift".
    static void HoldKey(const QString &key);
    static void LetGoKey(const QString &key);
};
