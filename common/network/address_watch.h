#pragma once

#include <QTimer>
#include <functional>
#include <map>
#include <vector>

#include "common/base/connection.h"
#include "common/files/settings_records.h"

/// Tells links when the address of this computer that they use appears and when it goes: a network may come up after
/// the program, and cables are pulled. Where the network gives the same card another address, the link goes along. One
/// that hasn't been anywhere since the start takes what stands for its card.
class CAddressWatch : public QObject {
public:
    using Change = std::function<void(bool isHere)>;

    CAddressWatch();

    /// Takes the place of what the link followed before. FollowCard has led it to its address. Both belong to the
    /// settings, which learn of another address before the link does; they outlive the watch.
    void Follow(Connection link, QString &address, LinkCard &card, Change change);
    void Forget(Connection link) { links.erase(link); }
    void ForgetAll() { links.clear(); }
    /// Leads the links to the addresses that the user has chosen in the settings meanwhile.
    void FollowChoices() { Look(true); }

private:
    void Look(bool withChoices);

    struct Link {
        QString &address;
        LinkCard &card;
        QString known;  // what the address is since the last look
        bool isHere, wasHere;
        Change change;
    };
    static void Look(Link &link, std::vector<std::pair<Change, bool>> &changes);

    std::map<Connection, Link> links;
    QTimer timer;
};
