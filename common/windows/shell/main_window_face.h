#pragma once

#include <QtCore/QtGlobal>

#include "common/windows/shell/shell_faces.h"

/// An object that stands in where nobody else does.
template <class Face>
Face &Silent() {
    static Face face;
    return face;
}

/// What the windows of desk and mapper alike ask of the main window. What nobody overrides does nothing and allows
/// everything, so a window also works by itself in a test.
class CMainWindowFace {
public:
    CMainWindowFace() = default;
    virtual ~CMainWindowFace() = default;
    Q_DISABLE_COPY(CMainWindowFace)

    virtual UserLock &Lock() { return Silent<UserLock>(); }  // takes a LockFeature of the program
    virtual TriggerEditing &Triggers() { return Silent<TriggerEditing>(); }
    virtual TriggerOutput &Feedback() { return Silent<TriggerOutput>(); }
    /// Saves the user's work, if he wants that and it changed. May ask for a file name.
    virtual void AutoSave() {}
};

/// Publishes the main window for as long as it lives.
template <class MainWindow>
class CPublishedWindow {
public:
    explicit CPublishedWindow(MainWindow &window) { current = &window; }
    ~CPublishedWindow() { current = nullptr; }
    Q_DISABLE_COPY(CPublishedWindow)

    /// A silent one while none is published.
    static MainWindow &Current() { return current ? *current : Silent<MainWindow>(); }

private:
    static inline MainWindow *current = nullptr;
};
