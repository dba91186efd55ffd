/*
 * Moves a link's address when the network changes, and keeps in the record what was chosen, what
 * was set last and on which card. An address that differs from link.address was set by somebody
 * else and starts the record anew, unless it is a loopback without any network. A choice once made
 * survives the moves, so the link returns to it when that address is back.
 */
#include "common/network/link_card.h"

#include <QHostAddress>
#include <algorithm>

#include "common/network/network_addresses.h"

namespace {

/// Empty when the card has none, or several to choose from.
QString OnlyAddressOf(const QString &card, const QVector<NetworkInterface> &all) {
    QString only;
    for (const NetworkInterface &entry : all) {
        if (entry.name == card) {
            if (!only.isEmpty()) {
                return {};
            }
            only = entry.address;
        }
    }
    return only;
}

/// The card with this address and no other. Empty also while its cable is out.
QString CardOf(const QString &address, const QVector<NetworkInterface> &all) {
    const int index = FindNetworkInterface(all, address);
    return index >= 0 && OnlyAddressOf(all[index].name, all) == address ? all[index].name : QString();
}

bool IsLoopback(const NetworkInterface &entry) {
    return entry.kind == NetworkInterface::Loopback;
}

/// The card in the same network, or the only one there is; with `takesFirst`, the first one.
QString StandInFor(const QString &address, const QVector<NetworkInterface> &all, bool takesFirst) {
    QStringList others;
    for (const NetworkInterface &entry : all) {
        if (IsLoopback(entry)) {
            continue;
        }
        const quint32 mask = QHostAddress(entry.netmask).toIPv4Address();
        if (((QHostAddress(entry.address).toIPv4Address() ^ QHostAddress(address).toIPv4Address()) & mask) == 0) {
            return entry.address;
        }
        others += entry.address;
    }
    // value(0) is empty when there was nothing but the loopback.
    return others.size() == 1 || takesFirst ? others.value(0) : QString();
}

}  // namespace

void FollowCard(QString &address, LinkCard &link, bool takesAny) {
    if (address.isEmpty()) {
        return;
    }
    const bool isLoopback = QHostAddress(address).isLoopback();
    if (link.address != address) {
        const QVector<NetworkInterface> all = ListNetworkInterfaces();
        if (isLoopback && std::all_of(all.begin(), all.end(), IsLoopback)) {
            // The rest of the record stays, so the loopback isn't taken for a choice.
            link.address = address;  // the only choice
        } else {
            link = {address, address, {}};
        }
    }
    const bool isChosenHere = HasLocalAddress(link.chosen);
    if (isChosenHere && address == link.chosen && !link.card.isEmpty()) {
        return;
    }
    const QVector<NetworkInterface> all = ListNetworkInterfaces();
    if (isChosenHere) {
        address = link.chosen;
        // When the card has several addresses, it isn't clear which one to follow later, so the
        // earlier entry stays.
        if (const QString card = CardOf(address, all); !card.isEmpty()) {
            link.card = card;
        }
    } else if (const QString other = OnlyAddressOf(link.card, all); !other.isEmpty()) {
        address = other;
    } else if (isLoopback || (takesAny && !HasLocalAddress(address))) {
        if (const QString other = StandInFor(link.chosen, all, isLoopback); !other.isEmpty()) {
            address = other;
            link.chosen = link.chosen.isEmpty() ? other : link.chosen;
        }
    }
    // By this the next call knows that the move was its own.
    link.address = address;
}
