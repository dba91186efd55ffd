#pragma once

#include <QTimer>
#include <functional>
#include <map>
#include <vector>

#include "common/base/connection.h"
#include "common/network/network_addresses.h"

/// Tells links when the address of this computer that they use appears and when it goes: a network may come up after
/// the program, and cables are pulled. Where the network gives the same card another address, the link goes along.
class CAddressWatch : public QObject {
public:
    using Change = std::function<void(bool isHere)>;

    CAddressWatch();

    /// Takes the place of what the link followed before. The address is that of the settings, which learn of another
    /// one before the link does; they outlive the watch.
    void Follow(Connection link, QString &address, Change change);
    void Forget(Connection link) { links.erase(link); }
    void ForgetAll() { links.clear(); }

private:
    void Look();

    struct Link {
        QString &address;
        QString wanted, known;  // the user's choice, and what the address is since the last look
        QString card;           // had it last
        bool isHere;
        Change change;
    };
    void Look(Link &link, const QVector<NetworkInterface> &all, std::vector<std::pair<Change, bool>> &changes);

    std::map<Connection, Link> links;
    QTimer timer;
};
