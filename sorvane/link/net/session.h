#pragma once

#include <QObject>

#include "common/network/sp_agreement.h"
#include "sorvane/link/net/countdown.h"
#include "sorvane/link/net/links.h"
#include "sorvane/link/net/peer.h"
#include "sorvane/link/net/send_queue.h"

namespace sorvane {

/// The conversation with the one chosen peer, directly or through the relay: asks for its state, paces what goes to
/// it, and notices when it falls silent.
class CSession : public QObject {
    Q_OBJECT

public:
    CSession(const CDataStore &store, CLinks &links);

    /// Leaves the peer before it.
    void Connect(const Peer &chosen, const QString &viaInterface);
    void Leave();
    /// The links are taken for a discovery: nothing is sent until `Connect` or `Resume`.
    void Suspend();
    /// The program was held up, or the computer has slept, and what is shown may be long over: nothing leaves until the
    /// peer has told its state.
    void Distrust();
    bool IsInDoubt() const { return agreement.IsInDoubt(); }
    /// It has. What the user has done meanwhile leaves now, unless it was meant for another show.
    void EndDoubt(bool isSameShow);
    /// Goes on with the same peer, if there is one.
    void Resume();
    void Advance(int elapsedMs);

    const std::optional<Peer> &CurrentPeer() const { return peer; }
    bool IsDevice() const { return peer && peer->IsDevice(); }
    bool IsOffline() const { return isOffline; }
    /// No peer has been found for some seconds.
    bool IsAlone() const { return aloneMs > kAloneMs; }
    bool IsLoading() const { return loading.IsRunning(); }
    /// The peer is there and has no room for this client. It is asked again and again.
    bool IsRefused() const { return isRefused; }
    /// There is no peer, no network card any more that leads to it, or no answer for a long time.
    bool NeedsSearch() const;
    bool IsViaRelay() const;
    bool IsPunching() const { return wantsPunching; }

    /// At once. Does nothing without a peer.
    void Send(SpKind kind, const QByteArray &content = {});
    /// In its turn; for `subject` see CSendQueue. False when the peer can't hear it now: a command never waits for the
    /// link to return, since nobody would expect its effect by then.
    bool Queue(SpKind kind, const QByteArray &content = {}, const QByteArray &subject = {});
    /// Takes back what hasn't left yet.
    void Withdraw(SpKind kind, const QByteArray &subject = {}) { queue.Drop(kind, subject); }

    bool IsFromPeer(const Route &from) const;
    /// Each datagram of the peer, whatever it holds.
    void OnDatagram() { agreement.OnDatagram(); }
    /// Asks again and again, until `OnState`.
    void RequestStateSoon() { agreement.RequestState(); }
    /// A state that comes now may be older than what the user has just done. The next one comes soon.
    bool IsAhead() const { return agreement.IsAhead(); }
    void OnState();
    void OnEcho(const QJsonObject &content);
    void OnRefused();
    /// The relay tells where the peer is.
    void OnIntroduction(const QJsonObject &content);

signals:
    /// What is shown of the peer so far is void; its state comes anew. `isOther`: it isn't the one from before.
    void connecting(bool isOther);
    void statusChanged();
    /// Once for each time that the peer has become full.
    void refused();

private:
    static constexpr int kAloneMs = 5000;

    bool OpenLink();
    void RequestState();
    void Ask(SpKind question);
    void AskRelay(bool punching);
    void AdvancePunching(int elapsedMs);
    void Tick(int elapsedMs);
    void StartLoading();
    void SetOffline(bool offline);

    const CDataStore &store;
    CLinks &links;
    std::optional<Peer> peer;
    QString interfaceAddress;
    Route route;  ///< without an address until the relay has told it
    CSendQueue queue;
    CSpAgreement agreement;
    bool isSuspended = false, isOffline = true, isRefused = false, wantsPunching = true;
    int sinceEchoMs = 0, aloneMs = 0;
    int missedMs = 0;  ///< since the last answer or search; reopening the link doesn't end it
    CCountdown loading, firstTry, secondTry, giveUpPunching;
};

}  // namespace sorvane
