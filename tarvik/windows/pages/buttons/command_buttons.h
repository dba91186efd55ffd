#pragma once

#include <QObject>

#include "common/widgets/later_question.h"
#include "tarvik/model/forward.h"

class QWidget;

/// How long trigger buttons are on: for a second, until the next press, or while they are held. What they do then is
/// the page's business. A page that isn't shown works in the same way.
class CCommandButtons : public QObject {
    Q_OBJECT

public:
    /// Passwords are asked over the window, and a moment later: presses come from sockets and the tick too.
    explicit CCommandButtons(QWidget &window);

    /// A press with the mouse or by a trigger. A button that works in turn goes the other way, whatever `on` says.
    void Press(CPage &page, CTriggerButtonData &button, bool on);
    /// Wants this very state. `withListed`: the buttons that it lists run too.
    void Run(CPage &page, CTriggerButtonData &button, bool on, bool withListed) {
        RunUnlocked(page, button, on, withListed, false);
    }

    /// Buttons that have nothing left to switch off are off: after a scene has ended, or with null the time line.
    void ReleaseOnOffButtons(const CScene *scene);

signals:
    /// Others are on now.
    void changed();

private:
    /// `isHeld`: plays only while it is held, which it no longer is after a question.
    void RunUnlocked(CPage &page, CTriggerButtonData &button, bool on, bool withListed, bool isHeld);
    void RunWhenUnlocked(const CTriggerButtonData &button, bool on, bool withListed, bool isHeld);
    /// Whether the button is on once all scenes that are over have ended.
    static bool EndScenesAndCheck(const CPage &page, CTriggerButtonData &button);
    /// Also for a moment, when one is told to stop its scenes. By a schedule or another button, it may then release no
    /// others.
    void TurnOn(CPage &page, CTriggerButtonData &button, bool mayRelease);
    void SwitchOff(CPage &page, CTriggerButtonData &button);
    void EndMark(const CTriggerButtonData *button);

    QWidget &window;
    CLaterQuestion password;
};
