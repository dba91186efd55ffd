#include "tests/standin/json_sockets.h"

#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <QJsonDocument>
#include <stdexcept>

namespace {

constexpr int kPollMs = 20;

sockaddr_in SocketAddress(const CJsonSockets::Address &address) {
    sockaddr_in result = {};
    result.sin_family = AF_INET;
    result.sin_port = htons(address.port);
    result.sin_addr.s_addr = htonl(QHostAddress(address.host).toIPv4Address());
    return result;
}

}  // namespace

CJsonSockets::~CJsonSockets() {
    isEnding = true;
    if (thread.joinable()) {
        thread.join();
    }
    for (const int descriptor : descriptors) {
        close(descriptor);
    }
}

int CJsonSockets::Listen(const Address &own, Handler handler) {
    const int descriptor = descriptors.emplace_back(socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0)), yes = 1;
    handlers.push_back(std::move(handler));
    setsockopt(descriptor, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof(yes));
    const sockaddr_in address = SocketAddress(own);
    if (bind(descriptor, reinterpret_cast<const sockaddr *>(&address), sizeof(address)) != 0) {
        throw std::runtime_error("Can't listen at " + own.host.toStdString() + ":" + std::to_string(own.port));
    }
    return int(descriptors.size()) - 1;
}

void CJsonSockets::Start() {
    thread = std::thread(&CJsonSockets::Run, this);
}

void CJsonSockets::Send(int socket, const QByteArray &bytes, const Address &to) const {
    const sockaddr_in address = SocketAddress(to);
    sendto(descriptors[size_t(socket)], bytes.constData(), size_t(bytes.size()), 0,
           reinterpret_cast<const sockaddr *>(&address), sizeof(address));
}

QByteArray CJsonSockets::Text(int typ, const QJsonObject &content) {
    const QByteArray head = "{\"typ\":" + QByteArray::number(typ);
    return content.isEmpty() ? head + "}"
                             : head + ",\"content\":" + QJsonDocument(content).toJson(QJsonDocument::Compact) + "}";
}

void CJsonSockets::Run() {
    std::vector<pollfd> waits;
    for (const int descriptor : descriptors) {
        waits.push_back({descriptor, POLLIN, 0});
    }
    std::vector<char> buffer(65536);
    while (!isEnding) {
        poll(waits.data(), waits.size(), kPollMs);
        for (size_t i = 0; i < waits.size(); ++i) {
            sockaddr_in from = {};
            socklen_t length = sizeof(from);
            const ssize_t size = recvfrom(waits[i].fd, buffer.data(), buffer.size(), MSG_DONTWAIT,
                                          reinterpret_cast<sockaddr *>(&from), &length);
            if (size < 0) {
                continue;
            }
            const QByteArray bytes(buffer.data(), int(size));
            const QJsonObject object = QJsonDocument::fromJson(bytes).object();
            const std::lock_guard lock(mutex);
            handlers[i]({{QHostAddress(ntohl(from.sin_addr.s_addr)).toString(), ntohs(from.sin_port)},
                         bytes,
                         object["typ"].toInt(),
                         object["content"].toObject()});
        }
    }
}
