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
    void Clear() { messages.clear(); }

private:
    /// Ends where as many braces closed as opened; those inside strings don't count.
    struct Message {
        void Append(const QByteArray &piece);

        QByteArray text;
        int depth = 0;
        bool inString = false, isEscaped = false;
    };

    std::map<quint32, Message> messages;
};
