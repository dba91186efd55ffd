#include "common/devices/device_card.h"

#include "common/devices/device_manager.h"
#include "common/network/link_card.h"
#include "common/network/network_addresses.h"

bool CDeviceCard::KeepOpen() {
    FollowCard(address, card, !wasThere);
    if (!HasLocalAddress(address)) {
        isAway = true;
        return false;
    }
    // A socket that was open before its address went is opened anew: the card may be another one to the system.
    if (isAway || !devices.IsNetworkSocketOpen() || devices.LocalAddress() != address) {
        isAway = !devices.OpenNetworkSocket(address);
    }
    wasThere = wasThere || !isAway;
    return !isAway;
}
