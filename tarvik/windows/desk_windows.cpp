/*
 * Takes a closing window out of the desk's list and gathers those level windows that exist at the
 * moment.
 */
#include "tarvik/windows/desk_windows.h"

#include "tarvik/windows/fading_window.h"
#include "tarvik/windows/fixtures_window.h"
#include "tarvik/windows/pages_window.h"
#include "tarvik/windows/presets_window.h"
#include "tarvik/windows/time_line_window.h"

void CDeskWindows::Remove(CDeskWindow &window) {
    all.removeAll(&window);
    if (fixtures == &window) {
        fixtures = nullptr;
    }
    if (pages == &window) {
        pages = nullptr;
    }
    if (fading == &window) {
        fading = nullptr;
    }
    if (timeLine == &window) {
        timeLine = nullptr;
    }
    if (presets == &window) {
        presets = nullptr;
    }
    if (cursors == &window) {
        cursors = nullptr;
    }
}

QVector<CLevelsWindow *> CDeskWindows::LevelsWindows() const {
    // Either pointer may be null, so the nulls are dropped afterwards. The order stays, presets
    // before cursors; with only the cursors open the list has one entry.
    QVector<CLevelsWindow *> windows{presets, cursors};
    windows.removeAll(nullptr);
    return windows;
}
