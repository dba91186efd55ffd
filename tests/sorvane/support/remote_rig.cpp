/*
 * Steps a remote controller's clock by hand and waits on the real event loop for network traffic,
 * so controller time passes only in Pass. The constructor must run before a search, since it
 * replaces the listed network interfaces with a loopback address.
 */
#include "tests/sorvane/support/remote_rig.h"

CRemoteRig::CRemoteRig(sorvane::CRemote &remote) : remote(remote) {
    NetworkInterface interface;
    interface.address = LoopbackAddress(1);
    interface.display = "wlan0 : 192.168.100.200";
    remote.discovery.listInterfaces = [interface] { return QVector<NetworkInterface>{interface}; };
    remote.discovery.RefreshInterfaces();
}

void CRemoteRig::Pass(int ms) {
    // Runs whole steps, so a span that is no multiple of kStepMs is rounded up; zero does nothing.
    for (; ms > 0; ms -= sorvane::CRemote::kStepMs) {
        remote.Advance(sorvane::CRemote::kStepMs);
    }
}

void CRemoteRig::Connect(int peers) {
    remote.discovery.RefreshAllNi();
    ASSERT_TRUE(Until([&] { return remote.discovery.Peers().size() == peers; }));
    Pass(500);
    ASSERT_TRUE(Until([this] { return !remote.session.IsLoading(); }));
    Pass(200);  // asks for the held channels
}

void CRemoteRig::Flush(int count) {
    Pass(200 * count);
    // The device answers in order, and a ping with the very same bytes.
    static int mark = 0;
    // A new number for each call keeps a late echo of an earlier ping from ending this wait.
    const int awaited = ++mark;
    bool isEchoed = false;
    QObject listener;
    QObject::connect(&remote.links, &sorvane::CLinks::received, &listener,
                     [&](const SpMessage &message) { isEchoed = isEchoed || message.content["mark"] == awaited; });
    remote.session.Send(SpKind::Ping, SpObject({SpMember("mark", awaited)}));
    ASSERT_TRUE(Until([&] { return isEchoed; }));
}
