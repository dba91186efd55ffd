#pragma once

#include <QObject>

#include "sorvane/link/net/countdown.h"
#include "sorvane/link/net/links.h"

namespace sorvane {

/// Asks the relay to check, make and remove the user's account and the serials on it, and words its replies.
/// A request is named by its kind of message, and made of what the store holds.
class CRelayAccount : public QObject {
    Q_OBJECT

public:
    CRelayAccount(const CDataStore &store, CLinks &links);

    /// Whether the store has all that the request needs. The status tells what is missing.
    bool Check(SpKind request);
    /// What the user has to confirm first; empty for a request that needs no confirmation.
    QString Question(SpKind request) const;
    void Send(SpKind request, const QString &serial);
    void Advance(int elapsedMs);

    void OnReply(const SpMessage &message);

signals:
    void statusChanged(const QString &text);

private:
    QString Complaint(SpKind request) const;

    const CDataStore &store;
    CLinks &links;
    CCountdown reply;  ///< runs while one is awaited
};

}  // namespace sorvane
