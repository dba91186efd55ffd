/*
 * Builds a private network out of namespaces, with a bridge as the switch. Enter moves the test
 * into its namespace and creates the bridge; AddComputer needs that bridge to attach another
 * namespace by a veth pair. Plug later switches the bridge's side of such a pair. All of them hand
 * their settings to Configure, which runs ip in the namespace of the calling thread.
 */
#include "tests/harness/network.h"

#include <fcntl.h>
#include <sched.h>
#include <unistd.h>

#include <QFile>
#include <QProcess>
#include <cstring>
#include <stdexcept>
#include <thread>

namespace {

[[noreturn]] void Fail(const std::string &what) {
    throw std::runtime_error("No network for this test: " + what + ": " + strerror(errno));
}

void Write(const char *path, const QByteArray &text) {
    QFile file(path);
    if (!file.open(QIODevice::WriteOnly | QIODevice::Unbuffered) || file.write(text) != text.size()) {
        Fail(path);
    }
}

}  // namespace

void TestNetwork::Configure(const QString &lines) {
    QProcess ip;
    ip.setProcessChannelMode(QProcess::MergedChannels);
    ip.start("ip", {"-batch", "-"});
    ip.write(lines.toUtf8());
    // The end of input ends the batch; otherwise ip would wait for more lines until the wait times
    // out.
    ip.closeWriteChannel();
    if (!ip.waitForFinished() || ip.exitCode() != 0) {
        throw std::runtime_error("No network for this test: " + ip.readAll().toStdString());
    }
}

void TestNetwork::Enter() {
    if (unshare(CLONE_NEWNET) != 0) {
        // An ordinary user may do the same inside a user namespace, where he counts as root.
        const QByteArray user = QByteArray::number(getuid()), group = QByteArray::number(getgid());
        // The ids are read beforehand, since inside the new namespace they are unmapped until the
        // maps below are written.
        if (unshare(CLONE_NEWUSER | CLONE_NEWNET) != 0) {
            Fail("unshare");
        }
        // The kernel refuses an ordinary user's gid_map until setgroups is denied.
        Write("/proc/self/setgroups", "deny");
        // For user 1000 this is "0 1000 1": one id, 1000 outside and 0 inside.
        Write("/proc/self/uid_map", "0 " + user + " 1");
        Write("/proc/self/gid_map", "0 " + group + " 1");
    }
    Configure(
        "link set lo up\n"
        "link add lan type bridge mcast_snooping 0\n"
        "address add 10.0.0.1/24 broadcast 10.0.0.255 dev lan\n"
        "link set lan up\n"
        "route add default dev lan\n");
}

int TestNetwork::AddComputer(QString *address) {
    static int computers = 1;
    const int number = ++computers;
    *address = QStringLiteral("10.0.0.%1").arg(number);
    const QString port = QStringLiteral("port%1").arg(number);

    // A namespace belongs to the thread that makes it, so a short-lived thread makes it and leaves it behind as a file.
    int network = -1;
    std::string fault;
    // An exception that left the thread would end the whole program, so its text is carried out in
    // `fault`.
    std::thread([&] {
        try {
            if (unshare(CLONE_NEWNET) != 0) {
                Fail("unshare");
            }
            // The process id stands for the main thread's namespace, where the peer must land to
            // reach the bridge.
            Configure(QStringLiteral("link set lo up\n"
                                     "link add eth0 type veth peer name %1 netns %2\n"
                                     "address add %3/24 broadcast 10.0.0.255 dev eth0\n"
                                     "link set eth0 up\n"
                                     "route add default dev eth0\n")
                          .arg(port)
                          .arg(getpid())
                          .arg(*address));
            // The open file keeps the namespace alive after its thread ends; /proc/self would name
            // the main thread's instead.
            network = open("/proc/thread-self/ns/net", O_RDONLY | O_CLOEXEC);
        } catch (const std::exception &error) {
            fault = error.what();
        }
    }).join();
    if (network < 0) {
        throw std::runtime_error(fault);
    }
    Configure(QStringLiteral("link set %1 master lan up\n").arg(port));
    return network;
}

void TestNetwork::Plug(const QString &address, bool isIn) {
    Configure(QStringLiteral("link set port%1 %2\n").arg(address.section('.', 3)).arg(isIn ? "up" : "down"));
}
