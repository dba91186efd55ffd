#pragma once

#include <QScopedValueRollback>

/// While one lives, the program acts by itself, as a schedule does: what it starts asks for no password, since nobody
/// may be there to give it. GUI thread only.
class CUnattended {
public:
    static bool IsActive() { return isActive; }

private:
    static inline bool isActive = false;
    const QScopedValueRollback<bool> active{isActive, true};
};
