/*
 * Starts the real mapper program on a network of its own and checks that its light gets through
 * while addresses and cables come and go. The fixture stores a project in which red plays and the
 * options for it, so a test has to make its own changes before it starts the program. Light is
 * looked for in three places: the levels that the rack's interfaces took, the Art-Net and sACN
 * packets, and the answer that a remote gets. Mostly a test takes something away, waits until the
 * program has noticed, gives it back and looks at the outputs again.
 */
#include "tests/grelmo/program/mapper_program.h"
#include "tests/harness/address.h"
#include "tests/harness/wire.h"
#include "tests/standin/interface_rack.h"
#include "tests/tarvik/program/remote.h"

namespace {

/// A mapper that plays red on everything that hangs on its network.
struct NetworkedMapper : MapperProgram {
    NetworkedMapper() {
        // This interface becomes number 0 of the rack, whose outputs the checks read. The rack is
        // already built here, though it is declared last, because members are built before the
        // constructor's body runs.
        rack.Add(TestNetwork::kTestAddress);
        WriteRedProject("Evening.ol4");
        // A test's own Configure loads what is stored here and changes only what it names, so the
        // rest of these options still holds for it.
        Configure([this](COptionsStore &options) {
            options.wizard.showStartPage = options.wizard.showDevicesPage = false;
            options.wizard.useEthernet = true;
            options.devicesOpen = {{"E00001", true}};
            // With all four addresses known, no window has to ask for a network card. The test
            // that empties them gets four such questions.
            options.localAddresses = {mapper.Address(), mapper.Address(), mapper.Address(), mapper.Address()};
            options.dmx.sacn = options.dmx.artNetOut.allUniverses = true;
            options.remoteServer.startsWithProgram = true;
        });
    }

    // Asks for the remote server at the mapper's first address, so after ChangeAddress a test uses
    // ExpectNetworkOutputs instead.
    void ExpectAllOutputs() {
        ExpectNetworkOutputs();
        EXPECT_TRUE(AnswersRemotes(mapper.Address()));
    }

    // Forgets the levels that the interface took before, so that only light sent from now on
    // counts. Red is a pixel's first channel, so a first level of 255 shows the scene, both at the
    // interface and in the packets.
    void ExpectNetworkOutputs() {
        rack.With(0, [](CWiredInterface &interface) { interface.outputs = {}; });
        EXPECT_TRUE(Until([this] {
            // An output that is still empty doesn't start with 0xFF, so this goes on waiting after
            // the clearing above.
            return rack.With(0, [](const CWiredInterface &it) { return it.outputs[0].startsWith('\xFF'); });
        }));
        for (const Protocol *protocol : {&kArtNet, &kSacn}) {
            EXPECT_TRUE(Arrives(*protocol, [protocol](const QByteArray &packet) {
                return packet[protocol->levelsAt] == '\xFF';
            })) << protocol->port;
        }
    }

    /// As when the network gives its card another one.
    void ChangeAddress() {
        mapper.OnItsComputer([this] {
            TestNetwork::Configure("address del " + mapper.Address() +
                                   "/24 dev eth0\naddress add 10.0.0.99/24 broadcast 10.0.0.255 dev eth0\n");
        });
    }

    /// Whether it says that it takes levels.
    bool AnswersPolls() {
        QUdpSocket desk;
        EXPECT_TRUE(desk.bind(QHostAddress(TestNetwork::kTestAddress), 6454));
        // An ArtPoll, whose opcode 0x2000 goes out with its low byte first; the reply's is 0x2100.
        // Both literals need their length given, since without it the array would end at the zero
        // behind "Art-Net".
        desk.writeDatagram(QByteArray("Art-Net\0\x00\x20\0\x0E\x06\0", 14), QHostAddress(mapper.Address()), 6454);
        // Other datagrams are passed over, and each one starts the second of waiting anew. The
        // answer is no only when nothing has come for a whole second.
        while (desk.waitForReadyRead(1000)) {
            if (desk.receiveDatagram().data().startsWith(QByteArray("Art-Net\0\x00\x21", 10))) {
                return true;
            }
        }
        return false;
    }

    CInterfaceRack rack{"10.0.0.255"};
};

}  // namespace

TEST_F(NetworkedMapper, StartsItsOutputsAndTheRemoteServerWhenTheNetworkComes) {
    TakeAddress(mapper);
    mapper.Start({"Evening.ol4"});
    // The program starts without an address and has to stop at this window. Nothing is pressed
    // afterwards: the address alone must bring it to its main window.
    ASSERT_NE(mapper.WaitForWindow("^Device"), 0u);
    GiveAddress(mapper);
    ASSERT_NE(mapper.WaitForWindow("^Grelmo - Evening"), 0u) << mapper.Output().toStdString();
    ExpectAllOutputs();
    EXPECT_FALSE(AnswersPolls()) << "its input is off";

    // The picture of the working button is what the next one is compared with. The address may
    // come back only when the picture has changed; otherwise the program might never have noticed
    // the loss, and the outputs would prove nothing about starting again.
    const QImage works = mapper.PictureOf("tools/Art-Net");
    TakeAddress(mapper);
    ASSERT_TRUE(Until([&] { return mapper.PictureOf("tools/Art-Net") != works; }));
    GiveAddress(mapper);
    ExpectAllOutputs();
    ASSERT_EQ(mapper.Close(), 0);

    // The wizard waits for the card of last time, and forgets it for no other.
    Configure([](COptionsStore &options) {
        options.wizard.showStartPage = true;
        options.dmx.artNetIn.enabled = true;
    });
    TakeAddress(mapper);
    mapper.Start({"Evening.ol4"});
    ASSERT_NE(mapper.WaitForWindow("^Grelmo$"), 0u);
    GiveAddress(mapper);
    // The entry must carry the stored address before anything in the wizard is pressed.
    ASSERT_FALSE(mapper.Find("CWizardStartWnd/eth0 : " + mapper.Address()).isNull());
    GoThroughWizard();
    ExpectAllOutputs();
    EXPECT_TRUE(Until([this] { return AnswersPolls(); }));
    EXPECT_EQ(mapper.Close(), 0);
}

/// Input and output share their links.
TEST_F(NetworkedMapper, ItsOutputsFollowTheNetworkAlsoWhenTheirInputWasSwitchedOff) {
    Configure([](COptionsStore &options) { options.dmx.artNetIn.enabled = options.dmx.sacnIn.enabled = true; });
    mapper.Start({"Evening.ol4"});
    ASSERT_NE(mapper.WaitForWindow("^Grelmo - Evening"), 0u) << mapper.Output().toStdString();
    // Shows that the input runs before it is switched off. Without this, the missing answer
    // further down could just as well come from an input that never started.
    EXPECT_TRUE(Until([this] { return AnswersPolls(); }));
    Press({"tools/Options", "COptionsDlg/QListWidget/Art-Net", "CMapperArtNetPage/Input", "CArtNetInputTab/ON",
           "COptionsDlg/QListWidget/sACN", "CsACNPage/Input", "CsACNPage/ON"});
    EXPECT_FALSE(AnswersPolls());
    ChangeAddress();
    ExpectNetworkOutputs();
    EXPECT_EQ(mapper.Close(), 0);
}

/// Its address is a fixed one.
TEST_F(NetworkedMapper, PlaysArtNetHoweverLateTheSwitchIsOn) {
    // Leaves Art-Net as the only output that this test looks at.
    Configure([](COptionsStore &options) { options.wizard.useEthernet = options.dmx.sacn = false; });
    // Unplugged before the start, so the main window has to open while nothing can be sent.
    TestNetwork::Plug(mapper.Address(), false);
    mapper.Start({"Evening.ol4"});
    ASSERT_NE(mapper.WaitForWindow("^Grelmo - Evening"), 0u) << mapper.Output().toStdString();
    const auto isRed = [](const QByteArray &packet) { return packet[kArtNet.levelsAt] == '\xFF'; };
    TestNetwork::Plug(mapper.Address(), true);
    EXPECT_TRUE(Arrives(kArtNet, isRed));

    const QImage works = mapper.PictureOf("tools/Art-Net");
    TestNetwork::Plug(mapper.Address(), false);
    EXPECT_TRUE(Until([&] { return mapper.PictureOf("tools/Art-Net") != works; }));
    TestNetwork::Plug(mapper.Address(), true);
    EXPECT_TRUE(Arrives(kArtNet, isRed));
    EXPECT_EQ(mapper.Close(), 0);
}

TEST_F(NetworkedMapper, OffersWhatTheTypesOfInterfacesAllow) {
    static constexpr InterfaceModel kNewer{"TAVRON-E 128", {14, 0, 0, 0}, 2, 14, true, 2000};
    const std::pair<const char *, const InterfaceModel &> others[] = {
        {"10.0.0.51", FindInterfaceModel("OLSA 512")},
        {"10.0.0.52", FindInterfaceModel("TAVRON-E 255")},
        {"10.0.0.53", kNewer},
    };
    // These follow the fixture's interface and so become numbers 1, 2 and 3 of the rack: the one
    // put into its boot code below is the OLSA 512 at 10.0.0.51. Each needs its address on the
    // test's side as well.
    for (const auto &[address, model] : others) {
        TestNetwork::Configure(QString("address add %1/24 dev lan\n").arg(address));
        rack.Add(address, model);
    }
    // It waits for its firmware, as after an update that was broken off, and can't tell its type.
    rack.With(1, [](CWiredInterface &interface) { interface.StartBootCode(0); });
    Configure([](COptionsStore &options) { options.wizard.showDevicesPage = true; });
    mapper.Start({"Evening.ol4"});
    mapper.Press("CDeviceTable[0,5]");
    EXPECT_NE(mapper.WaitForWindow("^Update Firmware"), 0u) << mapper.SavedPicture();
    mapper.Press("CFirmwareVersionDlg/Cancel");
    GoThroughWizard();

    // Where an address is shown, the network settings can be edited.
    Press({"tools/Options", "COptionsDlg/QListWidget[1,0]"});
    // The universes run on from row to row, #3 and #4 and then #5 and #6. Only the second of these
    // rows is expected to show an address.
    for (const char *row : {"Device #3 : TAVRON-E 255 | AB Out | DMX Universe #3 | DMX Universe #4",
                            "Device #4 : 10.0.0.53 | TAVRON-E 128 | AB Out | DMX Universe #5 | DMX Universe #6"}) {
        EXPECT_FALSE(mapper.Find(row).isNull()) << row;
    }
    EXPECT_EQ(mapper.Close(), 0);
    // The addresses were added by this test alone, so it also takes them off the card again.
    for (const auto &other : others) {
        TestNetwork::Configure(QString("address del %1/24 dev lan\n").arg(other.first));
    }
}

TEST_F(NetworkedMapper, TakesTheFirstNetworkThatComesWhereThereWasNoChoice) {
    Configure([](COptionsStore &options) { options.localAddresses = {}; });
    TakeAddress(mapper);
    mapper.Start({"Evening.ol4"});
    for (const char *question : {"^Device", "^ArtNet", "^sACN", "^Start Smartphones server"}) {
        ChooseNetworkCard(question);  // "Localhost" is all that it offers
    }
    // No question is answered a second time: the outputs have to move from "Localhost" to the new
    // address by themselves.
    GiveAddress(mapper);
    ExpectAllOutputs();
    EXPECT_EQ(mapper.Close(), 0);
}

TEST_F(NetworkedMapper, ComesToLightWithoutAHandWhateverIsLateOrMoved) {
    Configure([this](COptionsStore &options) {
        // The program is started without a file below, so it has to find the show through this
        // path.
        options.lastShow.path = mapper.Home() + "/Evening.ol4";
        options.dmx.artNetOut.allUniverses = false;
    });
    const auto start = [this] {
        mapper.Start();
        ASSERT_NE(mapper.WaitForWindow("^Grelmo - Evening"), 0u) << mapper.Output().toStdString();
    };
    // Clears the levels first, as ExpectNetworkOutputs does, so light from before the last fault
    // or start can't count.
    const auto lights = [this] {
        rack.With(0, [](CWiredInterface &interface) { interface.outputs = {}; });
        return Until([this] {
            return rack.With(0, [](const CWiredInterface &it) { return it.outputs[0].startsWith('\xFF'); });
        });
    };
    CableFaults off;
    off.isDead = true;
    // Dead before the start and mended only when the main window is there, so the program has to
    // open without the interface and find it later.
    rack.SetFaults(0, off);
    start();
    rack.SetFaults(0, {});
    EXPECT_TRUE(lights());
    const QImage works = mapper.PictureOf("tools/Art-Net");
    {
        // The node lives only inside these braces. Its end is what has to change the button's
        // picture afterwards.
        const CWire node;
        EXPECT_TRUE(node.WaitForLevel(0, 255)) << "it wasn't there at the start";
    }
    EXPECT_TRUE(Until([&] { return mapper.PictureOf("tools/Art-Net") != works; })) << "it is gone";
    mapper.Kill();

    // The computer's card has another address, and nobody answers the wizard.
    Configure([](COptionsStore &options) { options.wizard.showStartPage = options.wizard.showDevicesPage = true; });
    ChangeAddress();
    start();
    EXPECT_TRUE(lights());
    const CWire node;
    EXPECT_TRUE(node.WaitForLevel(0, 255));
    EXPECT_TRUE(AnswersRemotes("10.0.0.99"));
    EXPECT_EQ(mapper.Close(), 0);
}
