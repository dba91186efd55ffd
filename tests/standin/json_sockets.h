#pragma once

#include <QHostAddress>
#include <QJsonObject>
#include <atomic>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

/// The sockets of a stand-in that speaks JSON over UDP, one whole message in a datagram, served by a thread of its own.
class CJsonSockets {
public:
    struct Address {
        QString host;
        quint16 port = 0;

        bool operator==(const Address &other) const { return host == other.host && port == other.port; }
    };
    struct Message {
        Address from;
        QByteArray bytes;
        int typ = 0;
        QJsonObject content;
    };
    using Handler = std::function<void(const Message &)>;

    ~CJsonSockets();

    /// Before `Start`. Returns the number of the socket; throws std::runtime_error when the address can't be used.
    int Listen(const Address &own, Handler handler);
    void Start();
    void Send(int socket, const QByteArray &bytes, const Address &to) const;
    /// "typ" stands first, since some clients read the members in order.
    static QByteArray Text(int typ, const QJsonObject &content = {});

    std::mutex mutex;  ///< held while a handler runs

private:
    void Run();

    std::vector<int> descriptors;
    std::vector<Handler> handlers;
    std::atomic<bool> isEnding{false};
    std::thread thread;
};
