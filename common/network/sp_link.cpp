#include "common/network/sp_link.h"

#include "common/network/sp_protocol.h"

namespace {

constexpr int kMaxMessageBytes = 1024 * 1024;
constexpr size_t kMaxSenders = 64;

}  // namespace

void SpReassembler::Message::Append(const QByteArray &piece) {
    text += piece;
    for (const char letter : piece) {
        if (isEscaped) {
            isEscaped = false;
        } else if (inString) {
            isEscaped = letter == '\\';
            inString = letter != '"';
        } else {
            inString = letter == '"';
            depth += letter == '{' ? 1 : letter == '}' ? -1 : 0;
        }
    }
}

std::optional<QByteArray> SpReassembler::Feed(const QByteArray &datagram, const QHostAddress &from) {
    if (!datagram.endsWith(kSpPieceMark)) {
        return datagram;
    }
    const QByteArray piece = datagram.chopped(int(sizeof(kSpPieceMark)) - 1);
    const quint32 sender = from.toIPv4Address();
    // The server never begins a later piece like this, so the end of the last message was lost.
    if (piece.startsWith("{\"typ\"")) {
        messages.erase(sender);
    }
    if (messages.size() >= kMaxSenders && messages.count(sender) == 0) {
        messages.clear();
    }
    if (messages.count(sender) == 0 && !piece.startsWith('{')) {
        return {};  // of a message whose beginning was lost
    }
    Message &message = messages[sender];
    if (piece.startsWith(",{") && message.text.endsWith(piece)) {
        return {};  // the same entries again: the network has doubled the datagram
    }
    message.Append(piece);
    if (message.depth > 0 && message.text.size() <= kMaxMessageBytes) {
        return {};
    }
    const Message done = std::move(message);
    messages.erase(sender);
    return done.depth == 0 ? std::optional(done.text) : std::nullopt;
}
