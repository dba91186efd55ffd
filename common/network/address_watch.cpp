/*
 * Looks every two seconds whether the followed addresses are on this machine, and calls a link's
 * callback when its address comes, goes or is replaced. One look collects the changes of the links
 * first and calls back afterwards.
 */
#include "common/network/address_watch.h"

#include "common/network/link_card.h"
#include "common/network/network_addresses.h"

namespace {

constexpr int kLookMs = 2000;

}  // namespace

CAddressWatch::CAddressWatch() {
    connect(&timer, &QTimer::timeout, this, [this] { Look(false); });
}

void CAddressWatch::Follow(Connection link, QString &address, LinkCard &card, Change change) {
    // Erased first, because insert would leave an existing entry as it is.
    links.erase(link);
    const bool isHere = HasLocalAddress(address);
    // The state found here is the starting point and isn't reported; the callback hears only of
    // later changes.
    links.insert({link, {address, card, address, isHere, isHere, std::move(change)}});
    timer.start(kLookMs);
}

void CAddressWatch::Look(bool withChoices) {
    std::vector<std::pair<Change, bool>> changes;  // which may follow others
    for (auto &[connection, link] : links) {
        if (withChoices || link.address == link.known) {  // else the user is still choosing
            Look(link, changes);
        }
    }
    // Called after the walk over the links, since a callback that calls Follow erases and inserts
    // entries.
    for (const auto &[change, isHere] : changes) {
        change(isHere);
    }
}

void CAddressWatch::Look(Link &link, std::vector<std::pair<Change, bool>> &changes) {
    FollowCard(link.address, link.card, !link.wasHere);
    const bool isOther = std::exchange(link.known, link.address) != link.address;
    const bool isHere = HasLocalAddress(link.address), was = std::exchange(link.isHere, isHere);
    link.wasHere = link.wasHere || isHere;
    // An address replaced by another that is also here tells false, then true. One that vanishes
    // tells false alone, and a swap between two absent ones tells nothing.
    if (was && (isOther || !isHere)) {
        changes.emplace_back(link.change, false);
    }
    if (isHere && (isOther || !was)) {
        changes.emplace_back(link.change, true);
    }
}
