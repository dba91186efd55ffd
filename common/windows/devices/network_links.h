#pragma once

#include <functional>

#include "common/network/address_watch.h"

class CErrorIcons;
class QWidget;

enum class LinkState { Open, Cancelled, Failed };

/// Opens a link at the address that the settings hold for it, or where its card is now. When that fails, the user
/// chooses another one, once. The question answers itself when the computer gets the address meanwhile, and goes on
/// with the first card while nobody is there.
LinkState OpenNetworkLink(QString &address, LinkCard &card, const QString &title, QWidget *parent,
                          const std::function<bool(const QString &address)> &open);

/// Opens the links that need one of the computer's network interfaces, shows which of them fail, and lets them follow
/// their address.
class CNetworkLinks {
public:
    struct Link {
        Connection connection;
        QString &address;  // both in the settings
        LinkCard &card;
        QString title;  // of the question for another address
        std::function<bool(const QString &address)> open;
        std::function<void(bool isOpen)> changed = {};  // since its address has appeared or gone; without it it stays
        int ownPort = 0;                                // that it shares with no other program
    };

    CNetworkLinks(QWidget &window, CErrorIcons &errors) : window(window), errors(errors) {}

    /// The icons know the result, unless the user cancelled.
    LinkState Open(const Link &link);
    void StopFollowing(Connection connection) { addresses.Forget(connection); }
    void StopFollowing() { addresses.ForgetAll(); }
    /// Those that run go to the addresses that the user has chosen for them meanwhile.
    void FollowChoices() { addresses.FollowChoices(); }

private:
    QWidget &window;
    CErrorIcons &errors;
    CAddressWatch addresses;
};
