#pragma once

#include <QObject>
#include <functional>

#include "common/network/sp_messages.h"
#include "common/widgets/later_question.h"

struct TimeLineParts;
struct TriggerEvent;

/// What triggers and remote controls ask of a time line.
class COutsideCommands : public QObject {
    Q_OBJECT

public:
    explicit COutsideCommands(TimeLineParts &parts) : parts(parts) {}

    /// Runs each command of the transport that the event fires, and then selects the first marker that it fires.
    void FireTrigger(const TriggerEvent &event);
    void OnRemoteCommand(const SpTimeLine &command);
    /// What remote controls are told.
    SpTimeLine RemoteState() const;

    /// For requests that may come from a socket or a timer: at once if playing isn't locked, else later, when the
    /// password has been given. What comes while it is asked for is dropped.
    void WhenAllowed(std::function<void()> request);
    /// What played when its file was saved plays on. While the program starts it asks for no password, since after a
    /// crash nobody may be there who knows it.
    void GoOn();

private:
    void FirePlay(const TriggerEvent &event);
    void RunRemoteCommand(const SpTimeLine &command);

    TimeLineParts &parts;
    CLaterQuestion password;
};
