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
    const SpTimeLine &State() const { return view.shown; }
    /// Play does nothing while it plays, pause and stop nothing while it doesn't.
    void Press(Button button);
    void Report(const SpTimeLine &reported);
    /// What the user has pressed, when the peer doesn't answer.
    void TakeBack();

signals:
    void changed();

private:
    CSession &session;
    SpView<SpTimeLine> view;
};

}  // namespace sorvane
