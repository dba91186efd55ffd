#pragma once

#include <QMap>
#include <QStringList>

#include "tests/standin/interface_model.h"
#include "tests/standin/interface_wire.h"

/// The numbered blocks that say who an interface is and how it is set up. A block is read under an odd number and
/// written under the even one before it.
class CInterfaceSettings {
public:
    CInterfaceSettings(const InterfaceModel &model, const QString &address, int serial);

    /// False for a request that the interface doesn't understand and leaves unanswered.
    bool Take(const Wire::Packet &request, Wire::Packet &answer, QStringList &complaints);

    QByteArray Block(int readNumber) const { return blocks.value(readNumber); }
    void SetBlock(int readNumber, const QByteArray &bytes) { blocks[readNumber] = bytes; }
    QString Address() const;
    void SetAddress(const QString &address);
    bool IsInput(int port) const;
    /// Levels that a desk sends for each port at a time.
    int LevelCount() const { return 2 * dmx[1] + 2; }

    std::array<quint8, 3> dmx{33, 255, 17};  ///< use of the ports, half the channels less one, options
    int portMode = -1;                       ///< as last set by a desk; -1 before
    QByteArray portChannels;                 ///< as sent with the port mode

    /// How a wireless interface was told to work; all empty before.
    struct Wireless {
        bool isAccessPoint = false;
        QByteArray network, password;
        int security = 0;  ///< 0 none, 1 WEP, 2 WPA
        int keyIndex = 0;
        bool dhcp = false;
        QByteArray address, mask, gateway;
    } wireless;

    /// All that a desk has set, in words.
    QStringList Describe() const;

private:
    bool TakeWireless(int number, const QByteArray &bytes);

    const InterfaceModel &model;
    QMap<int, QByteArray> blocks;
};
