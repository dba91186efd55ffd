#pragma once

#include <map>
#include <vector>

#include "tests/common/support/mutator.h"
#include "tests/harness/program.h"

/// Sends mutated datagrams to the UDP ports of a running program, all ports at once and no faster than it reads them.
/// The test fails when one is dropped unread, when the program stops reading, and when it has a port that gets nothing.
class CFlood {
public:
    using Make = std::function<QByteArray(CMutator &)>;
    using Send = std::function<void(const QByteArray &)>;

    explicit CFlood(CProgramUnderTest &program);
    ~CFlood();
    Q_DISABLE_COPY(CFlood)

    void Add(quint16 port, const Make &make, const Send &send);
    /// From the test's own address, where the stand-ins are.
    void Add(quint16 port, const Make &make);
    /// From many remote controls that come and leave, since a single one is heard only so often in a second.
    void AddRemoteControls(quint16 port);
    /// Returns when all was read.
    void Run();

    // What the programs hear, mutated.
    static QByteArray ArtNet(CMutator &mutator);
    static QByteArray Sacn(CMutator &mutator);
    static QByteArray OfInterface(CMutator &mutator);
    static QByteArray OfRemoteControl(CMutator &mutator);
    static QByteArray OfServer(CMutator &mutator);

    /// Unchanged: two scenes and a trigger button, none of which plays.
    static QByteArray ServerState();

private:
    struct Target {
        quint16 port;
        Make make;
        Send send;
        int sent = 0;
    };
    struct Socket {
        int waitingBytes = 0, dropped = 0;
    };

    std::map<quint16, Socket> Sockets() const;
    void SendFrom(int descriptor, quint32 from, quint16 port, const QByteArray &datagram) const;

    CProgramUnderTest &program;
    int table = -1;                 // the kernel's list of its sockets
    int inside = -1, outside = -1;  // on its computer, and on the test's
    std::vector<Target> targets;
};
