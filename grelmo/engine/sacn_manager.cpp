/*
 * Opens one UDP end point for both ways: levels to send go through a single reused packet, and
 * datagrams that arrive are parsed and passed on as a signal. Start begins with Stop, so it can be
 * called again with other settings. Only the sending thread touches `packet` and `sequence`;
 * priority and preview are atomics that it reads for each packet.
 */
#include "grelmo/engine/sacn_manager.h"

#include "grelmo/project/output/universe_store.h"

CsACNManager::CsACNManager(const QUuid &source, QObject *parent) : QObject(parent), packet(source) {
    for (int universe = 0; universe < kUniverses; ++universe) {
        groups.push_back(SacnGroup(universe));
    }
    connect(&endpoint, &CUdpEndpoint::datagram, this, &CsACNManager::OnDatagram);
}

bool CsACNManager::Start(int inputUniverse, const QString &address, bool inputOn, bool inputMulticast) {
    Stop();
    const bool joins = inputOn && inputMulticast;
    if (address.isEmpty() || (joins && (inputUniverse < 0 || inputUniverse >= kSacnUniverses))) {
        return false;
    }
    if (!endpoint.Open(address, kSacnPort) || (joins && !endpoint.JoinGroup(SacnGroup(inputUniverse)))) {
        Stop();
        return false;
    }
    listening = inputOn;
    started = true;
    return true;
}

void CsACNManager::Stop() {
    started = listening = false;
    endpoint.Close();
}

void CsACNManager::SendMulticast(int universe, const quint8 *levels) {
    // The cast turns a negative universe into a huge number, so one test covers both ends.
    if (size_t(universe) < groups.size()) {
        SendUnicast(universe, groups[size_t(universe)], levels);
    }
}

void CsACNManager::SendUnicast(int universe, const QHostAddress &to, const quint8 *levels) {
    packet.SetFrame(sequence, priority, preview);
    packet.SetLevels(universe, levels);
    endpoint.Send(packet.Data(), CSacnPacket::kSize, to, kSacnPort);
}

void CsACNManager::OnDatagram(const QByteArray &data) {
    if (const std::optional<SacnLevels> received = listening ? ParseSacnPacket(data) : std::nullopt) {
        emit packetReceived(received->universe, received->levels, received->count);
    }
}
