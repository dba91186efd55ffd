#pragma once

#include <QMap>

#include "tests/standin/json_sockets.h"

/// What a stand-alone device holds. It starts as a master with two ports and three scenes in each of two zones.
struct JsonDeviceState {
    struct Button {
        QString name;
        int zone, id;
        bool on = false;
    };

    /// 0 for none.
    int Playing(int zone) const;
    /// The messages of one kind that it has heard, as they came.
    QByteArrayList Heard(int typ) const;

    QString serial = QStringLiteral("12"), name = QStringLiteral("Foyer");
    bool isMaster = true, signal = false;  ///< with a signal and no master, it is a linked slave and obeys nobody
    bool isSilent = false;
    std::vector<Button> scenes = {{"Sunrise", 0, 1},      {"Noon", 0, 2},     {"Caf\u00e9 {late}", 0, 5},
                                  {"Garden green", 1, 1}, {"Fountain", 1, 2}, {"Night", 1, 3}};
    std::vector<Button> triggers = {{"Door bell", 0, 1}};
    QMap<int, QJsonObject> colors, commands;  ///< by zone
    QMap<int, QMap<int, int>> channels;       ///< the held levels, by universe and channel
    QJsonObject clock = {{"hour", 14}, {"minute", 43}, {"second", 25}, {"year", 2022}, {"month", 5}, {"day", 23}};
    /// With "universe3" and "universe4" it has four ports.
    QJsonObject node = {{"shortname", "Foyer"}, {"longname", "Foyer and garden"},
                        {"ip", "10.0.0.77"},    {"mask", "255.0.0.0"},
                        {"subnet", 2},          {"universe", 4},
                        {"universe2", 5},       {"config", 3},
                        {"dhcp", false}};
    int reboots = 0, signalSwitches = 0;
    std::vector<CJsonSockets::Message> heard;
    QVector<int> missed;  ///< kinds of the messages that came while it was silent
};

/// A stand-alone device with the JSON link, for the remote controller and the live panel alike. One scene plays in
/// each zone. Its address must belong to this machine.
class CJsonDevice {
public:
    /// `searchAddress` is where clients look for devices, if that isn't `address`: the broadcast address of their
    /// network, or their own when it is a loopback address. Throws std::runtime_error when one can't be used.
    explicit CJsonDevice(const QString &address, const QString &searchAddress = {}, JsonDeviceState state = {});

    /// Looks at it or changes it while its thread keeps away.
    template <class Task>
    auto With(Task task) {
        const std::lock_guard lock(sockets.mutex);
        return task(state);
    }
    JsonDeviceState State() {
        return With([](const JsonDeviceState &now) { return now; });
    }

    /// As with the buttons on its front. Id 0 ends the zone.
    void Press(int zone, int id, bool on);
    /// The states of all its buttons in one message.
    void TellList();
    /// Anything, to all clients.
    void Tell(const QByteArray &datagram);
    void RegisterAt(const QString &relayAddress);

private:
    using Address = CJsonSockets::Address;
    using Message = CJsonSockets::Message;

    void Handle(const Message &message);
    void Obey(const Message &message, const Address &client);
    void Configure(const Message &message, const Address &client);
    void Switch(bool isScene, const QJsonObject &request);
    void Hold(int universe, int channel, int level, bool held);
    void SendToClients(const QByteArray &datagram, const Address &except = {});
    QJsonObject Announcement() const;
    QJsonObject Lists() const;
    QJsonObject WholeState() const;

    JsonDeviceState state;
    std::vector<Address> clients, introduced;
    CJsonSockets sockets;  ///< last, so that its thread ends first
};
