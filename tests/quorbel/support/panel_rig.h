#pragma once

#include <QJsonDocument>

#include "quorbel/link/live_state.h"
#include "quorbel/link/panel_link.h"

/// The panel's link and state on a network that a test plays by hand.
struct PanelRig : PanelSocket {
    static constexpr const char *kDesk = "10.0.0.5";

    PanelRig() { link.SetSearchAddress(QHostAddress("10.0.0.255")); }

    bool Bind(quint16 wanted) override {
        port = wanted;
        return true;
    }
    void Send(const QByteArray &datagram, const QHostAddress &to, quint16 toPort) override {
        last = datagram;
        sent << QString("%1>%2:%3").arg(Last()["typ"].toInt()).arg(to.toString()).arg(toPort);
    }

    /// On the port that was opened last, or on that of the desks, which is open beside it.
    void Hear(const QByteArray &datagram, const char *from = kDesk, quint16 toPort = 0) {
        link.OnDatagram(datagram, QHostAddress(from), toPort ? toPort : port);
    }
    void Announce(const QByteArray &serial, const char *from, quint16 toPort = 0) {
        Hear(R"({"typ":15,"content":{"serial":")" + serial + R"("}})", from, toPort);
    }
    /// Entries are JSON objects with commas between; `more` begins with one.
    void HearState(const QByteArray &scenes, const QByteArray &programs, const QByteArray &more = {}, int typ = 7,
                   const QHostAddress &from = QHostAddress(kDesk)) {
        Hear("{\"typ\":" + QByteArray::number(typ) + R"(,"content":{"scn":{"typ":8,"content":[)" + scenes +
                 R"(]},"prg":{"typ":9,"content":[)" + programs + "]}" + more + "}}",
             from.toString().toUtf8());
    }
    /// `sent` is how many datagrams the desk has sent, if it counts them.
    void Echo(int sent = 0) { Hear(R"({"typ":1,"content":{"sent":)" + QByteArray::number(sent) + "}}"); }
    /// Scenes 1 and 4, and the programmes 1 and 2.
    void Join(const QByteArray &more = {}) {
        link.Refresh();
        Sent(350);  // looks for devices first
        Announce("0000", kDesk);
        HearState(R"({"n":"Red","id":1,"a":0},{"n":"Blue","id":4,"a":0})", R"({"n":"A","id":1},{"n":"B","id":2})",
                  more);
        sent.clear();
    }
    /// What leaves in that time, as "kind>address:port".
    QString Sent(int ms = 25) {
        for (; ms > 0; ms -= 25) {
            link.Advance(25);
        }
        return std::exchange(sent, {}).join(' ');
    }
    QJsonDocument Last() const { return QJsonDocument::fromJson(last); }
    QByteArray LastContent() const {
        return QJsonDocument(Last()["content"].toObject()).toJson(QJsonDocument::Compact);
    }
    /// Active ones in brackets.
    QString Shown(int area) const {
        QStringList names;
        for (const SceneEntry &entry : state.Buttons(area)) {
            names << (entry.active ? '[' + entry.name + ']' : entry.name);
        }
        return names.join(' ');
    }

    quint16 port = 0;
    QStringList sent;
    QByteArray last;
    CPanelLink link{*this};
    CLiveState state{link};
};
