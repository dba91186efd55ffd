#pragma once

#include <QTimer>
#include <functional>
#include <map>

#include "common/base/connection.h"

/// Tells links when the address of this computer that they use appears and when it goes: a network may come up after
/// the program, and cables are pulled.
class CAddressWatch : public QObject {
public:
    using Change = std::function<void(bool isHere)>;

    CAddressWatch();

    /// Takes the place of what the link followed before.
    void Follow(Connection link, const QString &address, Change change);
    void Forget(Connection link) { links.erase(link); }
    void ForgetAll() { links.clear(); }

private:
    void Look();

    struct Link {
        QString address;
        bool isHere;
        Change change;
    };
    std::map<Connection, Link> links;
    QTimer timer;
};
