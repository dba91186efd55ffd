#pragma once

#include <QObject>
#include <QSet>

#include "common/network/network_addresses.h"
#include "sorvane/link/net/session.h"

namespace sorvane {

/// Looks for devices and programs on one network interface or on one after the other, keeps the list of those that
/// answer, and connects to the one of the last run or to the one that the user chooses. While there is none, it looks
/// again and again, and after a long silence it looks whether the peer is back at another address.
class CDiscovery : public QObject {
    Q_OBJECT

public:
    CDiscovery(CDataStore &store, CLinks &links, CSession &session);

    /// Reads the interfaces that there are now, and chooses that of the settings, or else the first.
    void RefreshInterfaces();
    std::function<QVector<NetworkInterface>()> listInterfaces = ListNetworkInterfaces;
    const QVector<NetworkInterface> &Interfaces() const { return interfaces; }
    int ChosenInterface() const { return chosenInterface; }
    /// Also looks there.
    void ChooseInterface(int index);

    /// On the interface of the last run while it exists, else on all. Who had a desk then gets no other program, unless
    /// he searches himself or chooses it. A device or another desk stands in for the desk until that answers; for a
    /// device anybody does. Desks are told apart by their addresses, so one that has moved is taken for another one,
    /// but only for some minutes.
    void Start();
    void RefreshCurNi();
    void RefreshAllNi();
    /// Asks the address in the store alone, for networks that carry no broadcasts.
    void UpdateSingleIp();
    /// Tells the device, and looks again once its slaves have followed.
    void SwitchMasterSignal();
    void Advance(int elapsedMs);

    /// Sorted by serial.
    const QVector<Peer> &Peers() const { return peers; }
    /// -1 for none.
    int Selected() const;
    bool IsSearching() const { return window.IsRunning(); }
    /// From then on it is the one that is looked for.
    void Choose(int index);

    void OnAnswer(const QJsonObject &content, const QString &address, bool isLocal);

signals:
    /// The last moment to put what the user has typed into the store.
    void starting();
    void peersChanged();
    void interfacesChanged();

private:
    void SearchAgain();
    /// For the user.
    void Begin(int interface, bool singleAddress = false);
    void Search(int interface, bool singleAddress = false);
    void Call(const QStringList &targets);
    void EndWindow();
    void Connect(int index);
    /// Asks who else is there, and whether the one is back for which the current peer stands in.
    void CallBesidePeer();
    void AdvanceHome(int elapsedMs);
    bool HadDesk() const;
    /// Whether it is the one of the settings.
    bool IsHome(const Peer &found) const;
    bool IsWanted(const Peer &found) const;
    bool Add(const Peer &peer);
    int IndexOfLastPeer() const;

    CDataStore &store;
    CLinks &links;
    CSession &session;
    QVector<NetworkInterface> interfaces;
    int chosenInterface = 0, searchedInterface = 0;
    bool scansAll = false;
    bool isUnasked = false;  ///< nobody has started this search
    bool leavesDevices = false;
    bool asksOne = false;  ///< at the address that the user has entered
    CCountdown window, nextSearch, nextCall;
    int withAnotherMs = 0;  ///< desk than that of the settings
    QVector<Peer> peers;
    /// Where others are beside the current peer, or beside the desk for which a device stands in. Programs share their
    /// serials, so a desk that is back at another address is told from these alone.
    QSet<QString> neighbours;
    /// The last call, with the serial of the settings. Who does so beside the current peer isn't that one at another
    /// address.
    QSet<QString> answered;
};

}  // namespace sorvane
