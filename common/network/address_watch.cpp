#include "common/network/address_watch.h"

#include "common/network/network_addresses.h"

namespace {

constexpr int kLookMs = 2000;

}  // namespace

CAddressWatch::CAddressWatch() {
    connect(&timer, &QTimer::timeout, this, &CAddressWatch::Look);
}

void CAddressWatch::Follow(Connection link, const QString &address, Change change) {
    links[link] = {address, HasLocalAddress(address), std::move(change)};
    timer.start(kLookMs);
}

void CAddressWatch::Look() {
    std::vector<std::pair<Change, bool>> changes;  // which may follow others
    for (auto &[connection, link] : links) {
        const bool isHere = HasLocalAddress(link.address);
        if (std::exchange(link.isHere, isHere) != isHere) {
            changes.emplace_back(link.change, isHere);
        }
    }
    for (const auto &[change, isHere] : changes) {
        change(isHere);
    }
}
