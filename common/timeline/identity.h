#pragma once

#include <QtCore/QtGlobal>
#include <atomic>

/// Tells the copies of a thing, as undo points make them, from others that look the same.
class CIdentity {
public:
    bool operator==(const CIdentity &other) const { return number == other.number; }

private:
    static inline std::atomic<quint64> last{0};

    quint64 number = ++last;
};
