#pragma once

#include <array>
#include <memory>
#include <vector>

#include "tests/standin/boot_loader.h"
#include "tests/standin/interface_settings.h"
#include "tests/standin/show_memory.h"

/// Plays an interface that hangs on the network: takes the datagrams of a desk and gives the answers, without a socket
/// and without a clock of its own. What a real one couldn't make sense of is noted in `complaints`.
class CWiredInterface {
public:
    struct Frame {
        qint64 timeUs;
        int port;  ///< from 0
        QByteArray levels;
    };

    CWiredInterface(const InterfaceModel &model, const QString &address, int serial);

    /// `toAll` tells a broadcast from a datagram for this interface alone.
    std::vector<QByteArray> Take(const QByteArray &datagram, const QString &sender, bool toAll, qint64 timeUs);
    /// What the interface tells its desk by itself.
    std::vector<QByteArray> News(qint64 timeUs);

    void SetButtons(quint8 first, quint8 second, quint8 third);
    void SendText(const QByteArray &text);
    /// As it is, without a packet around it.
    void SendBare(const QByteArray &bytes) { news.push_back(bytes); }
    void SetInput(int port, const QByteArray &levels) { inputs[size_t(port)] = levels; }
    /// As after a firmware update that was broken off.
    void StartBootCode(qint64 timeUs);
    /// As after a moment without power: it hears nothing for `restartMs`, and has forgotten its desk.
    void Restart(qint64 timeUs);

    bool IsInBootCode() const { return boot != nullptr; }
    /// The last whole image that was loaded.
    const QByteArray &Firmware() const { return firmware; }

    CInterfaceSettings settings;
    CShowMemory memory;
    std::array<QByteArray, 4> outputs;  ///< the levels on its sockets
    std::vector<Frame> frames;          ///< all that have arrived
    bool keepsFrames = true;
    bool hasDesk = false;          ///< between a desk's hello and its goodbye
    bool isStreaming = false;      ///< it sends what arrives at its inputs
    bool echoesLength = false;     ///< its bare answers carry the length of the request's payload, as old firmware does
    bool refusesSettings = false;  ///< it answers what is written to its settings with an error, and keeps nothing
    int restartMs = 50;
    int asked = 0;  ///< packets for it alone
    int calls = 0;  ///< packets for all
    int eraseMs = 0;
    int repeats = 0;      ///< commands that came again and were answered without being done twice
    int resetEchoes = 0;  ///< "RESET" came back from a desk
    QStringList complaints;

private:
    std::vector<QByteArray> TakeInBootCode(const QByteArray &datagram, bool toAll, qint64 timeUs);
    bool TakeFirmware(const Wire::Packet &request, QByteArray &answer, qint64 timeUs);
    bool TakeSettings(const Wire::Packet &request, Wire::Packet &answer, qint64 timeUs);
    bool TakeLevels(const Wire::Packet &request, QByteArray &answer, qint64 timeUs);
    bool TakeStream(const Wire::Packet &request);
    void Tell(quint8 group, int port, const QByteArray &payload);

    const InterfaceModel &model;
    std::unique_ptr<CBootLoader> boot;
    QByteArray firmware;
    std::array<QByteArray, 4> inputs;
    std::array<quint8, 3> buttons{};
    std::vector<QByteArray> news;
    QByteArray lastCommand;
    std::vector<QByteArray> lastAnswers;
    quint8 newsSequence = 0;
    qint64 deafUntilUs = 0;
    qint64 nextInputUs = 0;
};
