#pragma once

#include <QScopedValueRollback>

/// While one lives, the program acts by itself, as a schedule does: what it starts asks for no password, since nobody
/// may be there to give it, and the calendar of a show that it opens goes on as at a start. GUI thread only.
class CUnattended {
public:
    static bool IsActive() { return isActive; }

private:
    static inline bool isActive = false;
    const QScopedValueRollback<bool> active{isActive, true};
};
