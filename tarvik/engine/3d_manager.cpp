/*
 * Talks to the visualiser in UDP messages that begin with a type byte. Its hello leads to the
 * signals sendIp and sendPatch, and its start and stop messages switch isRunning, without which
 * SendLevels sends nothing. A patch is cut into numbered pieces: SendPatch sends the first and
 * pieceTimer the others. Bodies are shifted by kOffset, while type, piece number and universe go
 * out plain.
 */
#include "tarvik/engine/3d_manager.h"

#include <algorithm>

namespace {

enum SentType : char { kText = 2, kDeskClosed = 3, kPatchPiece = 5, kLevels = 6 };
enum ReceivedType : char { kHello = 1, kVisualiserClosed = 3, kPatchWanted = 4, kStart = 7, kStop = 8 };

constexpr int kPieceBytes = 512;
constexpr int kPieceMs = 5;     // between pieces, so that none is lost
constexpr quint8 kOffset = 85;  // added to every byte of a body; the visualiser takes it off again

char Encode(quint8 byte) {
    // Wraps at 256: 200 becomes 285 - 256 = 29.
    return char(quint8(byte + kOffset));
}

QByteArray EncodeBody(QByteArray body) {
    std::transform(body.begin(), body.end(), body.begin(), [](char byte) { return Encode(quint8(byte)); });
    return body;
}

}  // namespace

C3DManager::C3DManager() {
    connect(&endpoint, &CUdpEndpoint::datagram, this, &C3DManager::HandleMessage);
    connect(&pieceTimer, &QTimer::timeout, this, &C3DManager::SendNextPiece);
    pieceTimer.setTimerType(Qt::PreciseTimer);
    pieceTimer.setInterval(kPieceMs);
}

bool C3DManager::Open(const QString &localAddress) {
    // Ends a patch that is under way and the running state, which belong to the former address.
    Close();
    if (localAddress.isEmpty() || !endpoint.Open(localAddress, kDeskPort)) {
        return false;
    }
    target = localAddress == QLatin1String("127.0.0.1") ? QHostAddress(QHostAddress::LocalHost) : endpoint.Broadcast();
    return true;
}

void C3DManager::Close() {
    pieceTimer.stop();
    endpoint.Close();
    SetRunning(false);
}

void C3DManager::SetRunning(bool on) {
    if (isRunning != on) {
        isRunning = on;
        emit runningChanged(on);
    }
}

void C3DManager::HandleMessage(const QByteArray &message, const QHostAddress &from) {
    switch (message.isEmpty() ? 0 : message[0]) {
        case kHello:
            // The first hello narrows a broadcast to the one that sent it. A loopback target stays
            // as it is.
            if (target.toString().endsWith(QLatin1String(".255"))) {
                target = from;
            }
            emit sendIp();
            emit sendPatch();
            return;
        case kPatchWanted:
            emit sendPatch();
            return;
        case kStart:
            return SetRunning(true);
        case kStop:
            return SetRunning(false);
        case kVisualiserClosed:
            SetRunning(false);
            emit close();
            return;
        default:
            return;
    }
}

void C3DManager::Send(const QByteArray &message) {
    endpoint.Send(message, target, kVisualiserPort);
}

void C3DManager::SendText(int first, int second, int third) {
    const QString text = QStringLiteral("%1|%2|%3|%4").arg(endpoint.LocalAddress()).arg(first).arg(second).arg(third);
    Send(char(kText) + EncodeBody(text.toUtf8()));
}

void C3DManager::SendClose() {
    SetRunning(false);
    Send(QByteArray(1, char(kDeskClosed)));
}

void C3DManager::SendPatch(const QByteArray &text) {
    patch = text;
    nextPiece = 0;
    if (IsOpen()) {
        SendNextPiece();
    }
}

void C3DManager::SendNextPiece() {
    // 1300 bytes go out as pieces 0 to 2 of 512, 512 and 276 bytes; at piece 3, 1536 is past the
    // end and the timer stops. An empty patch sends nothing.
    const int first = nextPiece * kPieceBytes;
    if (first >= patch.size()) {
        pieceTimer.stop();
        patch.clear();
        return;
    }
    QByteArray message(1, char(kPatchPiece));
    message += char(nextPiece >> 8);
    message += char(nextPiece);
    Send(message + EncodeBody(patch.mid(first, kPieceBytes)));
    nextPiece++;
    // Starting a running timer begins its interval anew, so a newer patch that cuts in also gets
    // the full pause after its first piece.
    pieceTimer.start();
}

void C3DManager::SendLevels(int universe, const quint8 *levels) {
    if (!isRunning) {
        return;
    }
    levelMessage[0] = char(kLevels);
    levelMessage[1] = char(universe);
    // The caller must provide 512 levels; with type and universe they fill the 514 bytes of
    // levelMessage, which is used again for each call.
    std::transform(levels, levels + 512, levelMessage.begin() + 2, Encode);
    endpoint.Send(levelMessage.data(), int(levelMessage.size()), target, kVisualiserPort);
}
