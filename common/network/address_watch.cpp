#include "common/network/address_watch.h"

namespace {

constexpr int kLookMs = 2000;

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

}  // namespace

CAddressWatch::CAddressWatch() {
    connect(&timer, &QTimer::timeout, this, qOverload<>(&CAddressWatch::Look));
}

void CAddressWatch::Follow(Connection link, QString &address, Change change) {
    links.erase(link);
    const QString card = CardOf(address, ListNetworkInterfaces());
    links.insert({link, {address, address, address, card, HasLocalAddress(address), std::move(change)}});
    timer.start(kLookMs);
}

void CAddressWatch::Look() {
    const QVector<NetworkInterface> all = ListNetworkInterfaces();
    std::vector<std::pair<Change, bool>> changes;  // which may follow others
    for (auto &[connection, link] : links) {
        if (link.address == link.known) {  // else the user has just chosen another one, and the link will follow that
            Look(link, all, changes);
        }
    }
    for (const auto &[change, isHere] : changes) {
        change(isHere);
    }
}

void CAddressWatch::Look(Link &link, const QVector<NetworkInterface> &all,
                         std::vector<std::pair<Change, bool>> &changes) {
    if (HasLocalAddress(link.wanted)) {
        link.address = link.wanted;
        if (const QString card = CardOf(link.wanted, all); !card.isEmpty()) {
            link.card = card;
        }
    } else if (const QString other = OnlyAddressOf(link.card, all); !other.isEmpty()) {
        link.address = other;
    }
    const bool isOther = std::exchange(link.known, link.address) != link.address;
    const bool isHere = HasLocalAddress(link.address), wasHere = std::exchange(link.isHere, isHere);
    if (wasHere && (isOther || !isHere)) {
        changes.emplace_back(link.change, false);
    }
    if (isHere && (isOther || !wasHere)) {
        changes.emplace_back(link.change, true);
    }
}
