#pragma once

#include <QObject>

#include "sorvane/link/net/session.h"

namespace sorvane {

/// The transport of a program's time line.
class CTimeLineControl : public QObject {
    Q_OBJECT

public:
    /// Names one of the six buttons.
    using Button = bool SpTimeLine::*;

    explicit CTimeLineControl(CSession &session) : session(session) {}

    /// Only `play` and `pause` last; the others are presses.
    const SpTimeLine &State() const { return state; }
    /// Play does nothing while it plays, pause and stop nothing while it doesn't.
    void Press(Button button);
    void Report(const SpTimeLine &reported);

signals:
    void changed();

private:
    CSession &session;
    SpTimeLine state;
};

}  // namespace sorvane
