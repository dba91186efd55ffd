#pragma once

#include <QString>
#include <QStringList>
#include <QVector>
#include <optional>

/// An IPv4 address of this machine, as the lists of network interfaces show it.
struct NetworkInterface {
    enum Kind { Other, Ethernet, Wireless, Loopback, Virtual };

    Kind kind = Other;
    QString name;
    QString display;  ///< "name : address"
    QString address;
    QString netmask;
};

/// Four decimal numbers up to 255 with points between, and nothing else. Zeros may stand before a number.
std::optional<quint32> ParseIpv4(const QString &text);

/// Empty for an empty text, "192.168.0.255" for an address that this machine doesn't have.
QString BroadcastAddressOf(const QString &address);
/// Empty for an address that this machine doesn't have.
QString MacAddressOf(const QString &address);
/// Whether the address lies in one of the usual private networks, or in that of Art-Net.
bool IsInUsualNetwork(quint32 address);
/// The addresses of the usual private networks, for the user to read: "name : address / name : address".
QString ListLocalAddresses();

/// One entry for each address of the running interfaces, the loopback last.
QVector<NetworkInterface> ListNetworkInterfaces();
/// -1 when no entry has the address.
int FindNetworkInterface(const QVector<NetworkInterface> &interfaces, const QString &address);

bool HasLocalAddress(const QString &address);

/// The same list as texts to choose from and the addresses at the same positions.
void FillLocalAddressLists(QStringList &labels, QStringList &addresses);
