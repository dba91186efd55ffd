/*
 * Floods a running desk with mutated datagrams on its Art-Net, interface, visualiser and remote
 * control ports, then checks that it still plays and closes with 0. The interface rack is the
 * witness: channel 100 has to be dark before the flood, dark again after the release, and red once
 * a remote starts the scene. DMX input can switch that scene as well, so mutated input may reach
 * playback and not just the parsers.
 */
#include "tests/common/support/flood.h"

#include <gtest/gtest.h>

#include <QTest>

#include "tests/harness/network.h"
#include "tests/standin/interface_rack.h"
#include "tests/tarvik/program/desk_program.h"
#include "tests/tarvik/program/remote.h"

namespace {

constexpr quint16 kVisualiserLink = 8021;
constexpr int kChannel = 100;  // far from those that the mutants hold

/// A scene that the input switches, and a button that starts it.
void FillShow(ShowBuilder &desk) {
    CScene &scene = desk.AddScene("Red");
    desk.AddStep(scene, 0, 1000, {{desk.AddFixture(GenericProfile::Rgb, 0, kChannel), {CDeskProgram::kRed, 0, 0}}});
    scene.triggers[CScene::StartTrigger].dmxIn.kind = CDmxTrigger::Level;
    CPage &page = desk.Page();
    page.AddTriggerButton("Go").scenes.push_back({0, 0, &page, &scene, true});
}

/// All but its farewell, which closes the port.
QByteArray OfVisualiser(CMutator &mutator) {
    // The seed is eight equal bytes of 1, 4, 7 or 8, as \10 is octal. Mutation can still turn the
    // first one into 3, hence the check after it.
    const QByteArray datagram = mutator.Bytes(QByteArray(8, mutator.OneOf("\1\4\7\10")));
    return datagram.startsWith('\3') ? QByteArray() : datagram;
}

}  // namespace

TEST(FloodedDesk, PlaysAndClosesAfterMutantsAtEveryPort) {
    CDeskProgram desk;
    desk.WriteShow("Evening.ol3", FillShow);
    desk.Configure([&desk](COptionsStore &options) {
        options.dmxMode = CAppSettings::InterfacesAndArtNet;
        options.wizard.useEthernet = options.artNetIn.enabled = options.startSpServer = options.saTriggers = true;
        auto &addresses = options.localAddresses;
        addresses.artNet = addresses.devices = addresses.remoteServer = addresses.link3D = desk.Address();
    });
    CInterfaceRack rack("10.0.0.255");
    rack.Add(TestNetwork::kTestAddress);
    const auto interfaceShows = [&rack](quint8 level) {
        const auto shows = [level](const CWiredInterface &it) {
            // An output of 100 bytes or fewer leaves mid() empty, which never matches, so even
            // level 0 needs a real frame.
            return it.outputs[0].mid(kChannel).startsWith(char(level));
        };
        return QTest::qWaitFor([&] { return rack.With(0, shows); }, 60000);
    };
    desk.StartDesk({"Evening.ol3"}, "Evening");
    ASSERT_TRUE(interfaceShows(0));
    desk.Press("QMenuBar/Options");
    desk.Press("QMenu/Start 3D");

    CFlood flood(desk);
    flood.Add(6454, CFlood::ArtNet);
    flood.Add(Wire::kDeskPort, CFlood::OfInterface);
    flood.Add(kVisualiserLink, OfVisualiser);
    flood.AddRemoteControls(8093);
    flood.Run();

    desk.Display().Key("ctrl+y");  // releases all
    EXPECT_TRUE(interfaceShows(0));
    CRemote remote(desk.Address());
    // The flood may have moved both masters, so they are set before the scene starts. At dim 50
    // its red is expected unscaled.
    remote.Say(R"({"typ":11,"content":{"dim":50,"speed":50}})");
    remote.Say(R"({"typ":8,"content":{"id":1,"a":0,"s":true}})");
    EXPECT_TRUE(interfaceShows(CDeskProgram::kRed));
    EXPECT_EQ(desk.Close(), 0);
}
