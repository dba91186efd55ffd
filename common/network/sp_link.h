#pragma once

#include <QByteArray>
#include <QHostAddress>
#include <map>
#include <optional>

/// The clients' side of the remote-control protocol: joins the pieces of long messages, separately for each sender.
class SpReassembler {
public:
    /// The whole message when the datagram holds or completes one.
    std::optional<QByteArray> Feed(const QByteArray &datagram, const QHostAddress &from);
    void Clear() { buffers.clear(); }

private:
    std::map<quint32, QByteArray> buffers;
};
