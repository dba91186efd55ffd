#pragma once

#include "common/files/settings_records.h"

class CDeviceManager;

/// Keeps the network socket of the interfaces open where its card is now.
class CDeviceCard {
public:
    /// Address and card are in the program's settings.
    CDeviceCard(CDeviceManager &devices, QString &address, LinkCard &card)
        : devices(devices), address(address), card(card) {}

    /// False while the computer has no such network.
    bool KeepOpen();

private:
    CDeviceManager &devices;
    QString &address;
    LinkCard &card;
    bool isAway = false, wasThere = false;
};
