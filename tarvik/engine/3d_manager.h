#pragma once

#include <QTimer>
#include <array>

#include "common/network/udp_endpoint.h"

/// The link to the program that draws the patched fixtures with the levels of the desk. It announces itself, gets the
/// patch, and then levels for as long as it runs.
class C3DManager : public QObject {
    Q_OBJECT

public:
    static constexpr quint16 kDeskPort = 8021, kVisualiserPort = 8022;

    C3DManager();

    /// On an address of this computer.
    bool Open(const QString &localAddress);
    void Close();
    bool IsOpen() const { return endpoint.IsOpen(); }

    void SendText(int first, int second, int third);
    void SendClose();
    /// Goes out piece by piece while the program does other things. A newer patch takes the place of one on its way.
    void SendPatch(const QByteArray &text);
    /// Nothing while the visualiser doesn't run.
    void SendLevels(int universe, const quint8 *levels);

signals:
    void sendIp();                 // it wants to know who the desk is
    void sendPatch();              // it wants the patch
    void runningChanged(bool on);  // it wants levels, or no more
    void close();                  // it was closed

private:
    void HandleMessage(const QByteArray &message, const QHostAddress &from);
    void SetRunning(bool on);
    void Send(const QByteArray &message);
    void SendNextPiece();

    CUdpEndpoint endpoint;
    QHostAddress target;
    bool isRunning = false;

    QByteArray patch;
    int nextPiece = 0;
    QTimer pieceTimer;
    std::array<char, 514> levelMessage{};
};
