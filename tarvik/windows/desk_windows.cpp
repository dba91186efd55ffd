#include "tarvik/windows/desk_windows.h"

#include "tarvik/windows/pages_window.h"
#include "tarvik/windows/time_line_window.h"

void CDeskWindows::Remove(CDeskWindow &window) {
    all.removeAll(&window);
    if (pages == &window) {
        pages = nullptr;
    }
    if (timeLine == &window) {
        timeLine = nullptr;
    }
    if (selectionOwner == &window) {
        selectionOwner = nullptr;
    }
}
