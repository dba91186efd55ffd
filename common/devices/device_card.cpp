#include "common/devices/device_card.h"

#include "common/devices/device_manager.h"
#include "common/network/link_card.h"
#include "common/network/network_addresses.h"

bool CDeviceCard::KeepOpen() {
    const QString before = address;
    FollowCard(address, card, !wasThere);
    if (!HasLocalAddress(address)) {
        isAway = true;
        return false;
    }
    // A socket that was open before its address went is opened anew: the card may be another one to the system.
    if (isAway || address != before || !devices.IsNetworkSocketOpen()) {
        isAway = !devices.OpenNetworkSocket(address);
    }
    wasThere = wasThere || !isAway;
    return !isAway;
}
