#pragma once

#include <gtest/gtest.h>

#include <QDeadlineTimer>
#include <QDir>
#include <QNetworkDatagram>
#include <QNetworkInterface>
#include <QThread>
#include <QUdpSocket>

#include "grelmo/project/settings/options_store.h"
#include "tests/grelmo/support/test_project.h"
#include "tests/harness/program.h"

enum MouseButton { kLeft = 1, kRight = 3, kWheelDown = 5 };

/// Where a protocol keeps what the test looks at, and the first universe's number.
struct Protocol {
    quint16 port;
    const char *group;
    int universeAt;
    QByteArray firstUniverse;
    int levelsAt;
};
inline const Protocol kArtNet{6454, "", 14, QByteArray("\0\0", 2), 18};
inline const Protocol kSacn{5568, "239.255.0.1", 113, QByteArray("\0\1", 2), 126};

/// Whether a packet of the first universe comes, from now on, that is as wanted.
inline bool Arrives(const Protocol &protocol, const std::function<bool(const QByteArray &packet)> &isWanted,
                    int timeoutMs = 30000) {
    QUdpSocket socket;
    EXPECT_TRUE(socket.bind(QHostAddress::AnyIPv4, protocol.port, QUdpSocket::ShareAddress));
    for (const QNetworkInterface &card : QNetworkInterface::allInterfaces()) {
        if (*protocol.group) {
            socket.joinMulticastGroup(QHostAddress(protocol.group), card);
        }
    }
    for (const QDeadlineTimer end(timeoutMs); !end.hasExpired();) {
        if (!socket.hasPendingDatagrams()) {
            QThread::msleep(5);  // Qt's own waiting closes a socket that couldn't join the group on one of the cards
            continue;
        }
        const QByteArray packet = socket.receiveDatagram().data();
        if (packet.size() == protocol.levelsAt + 512 && packet.mid(protocol.universeAt, 2) == protocol.firstUniverse &&
            isWanted(packet)) {
            return true;
        }
    }
    return false;
}

/// The mapper on a computer of its own, and what its user does there again and again.
struct MapperProgram : testing::Test {
    /// A new project, with what `fill` adds.
    void WriteProject(const QString &name, const std::function<void(CTestProject &)> &fill) {
        CTestProject made;
        made.project.Reset(false, true);
        fill(made);
        const QString before = QDir::currentPath();
        QDir::setCurrent(mapper.Home());  // previews go there
        ASSERT_TRUE(made.project.files.SaveNow(name).ok);
        QDir::setCurrent(before);
    }

    /// A new project in which a red scene plays.
    void WriteRedProject(const QString &name) {
        WriteProject(name, [](CTestProject &red) { red.project.playback.PlayScene(red.AddScene("Red", Qt::red)); });
    }

    void Configure(const std::function<void(COptionsStore &)> &change) {
        COptionsStore options(mapper.Folder());
        options.Load();
        change(options);
        ASSERT_TRUE(options.Save());
    }

    void Press(std::initializer_list<const char *> controls) {
        for (const char *control : controls) {
            mapper.Press(control);
        }
    }
    /// Presses it with Ctrl held: what it adds opens in its editor.
    void AddAndEdit(const QString &dock) {
        mapper.Display().Tool({"keydown", "ctrl"});
        mapper.Press(dock + "/Add");
        mapper.Display().Tool({"keyup", "ctrl"});
    }

    bool IsShown(const QString &title) { return mapper.Display().IsShown(title); }

    /// With the mouse: the question that may follow the wizard would take a Return too.
    void GoThroughWizard() {
        ASSERT_TRUE(Until([this] { return IsShown("^Grelmo - "); },
                          [this] {
                              if (const QRect next = mapper.Find("CWizardFrame/Next", 0); !next.isNull()) {
                                  mapper.Display().Click(next.center());
                              }
                          }));
    }

    void ChooseNetworkCard(const QString &title) {
        ASSERT_NE(mapper.WaitForWindow(title), 0u);
        mapper.Display().Key("Return");
        ASSERT_TRUE(Until([&] { return !IsShown(title); }));
    }

    CProgramUnderTest mapper{"Grelmo"};
};
