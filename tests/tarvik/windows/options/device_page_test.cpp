/*
 * Tests the device page against simulated interfaces that answer over loopback. OpenWith() sets up
 * the rack, searches it, starts output and opens the page; it has to run first, since it also sets
 * `record`. Applying a setting sends a request and pauses output to that interface, and the record
 * changes only after a good answer. Tests therefore wait with IsAnswered() or Soon(), then compare
 * the simulated interface, the record and the text of the page.
 */
#include <QListWidget>
#include <QSignalSpy>
#include <QSpinBox>

#include "tests/common/support/loopback.h"
#include "tests/standin/interface_rack.h"
#include "tests/tarvik/windows/options/options_desk.h"

namespace {

// The values are the positions of the tabs as ShowTab() takes them, so they must stay in the
// dialog's order.
enum Tab { kDmxTab, kWifiTab, kEthernetTab };

struct DevicePage : OptionsDesk {
    // After each test, whatever an interface complained about makes the test fail. The rack is a
    // member and still alive in this body.
    ~DevicePage() override {
        for (int i = 0; i < rack.Count(); ++i) {
            EXPECT_EQ(rack.With(i, [](CWiredInterface &it) { return it.complaints.join(", "); }), "");
        }
    }

    /// Interfaces of these models, and the page once the first one has answered.
    QWidget &OpenWith(std::initializer_list<const char *> models, Tab tab) {
        for (const char *model : models) {
            // The first interface gets address 2 and the next one 3. The search plan below counts
            // the same way and has to match.
            rack.Add(LoopbackAddress(rack.Count() + 2), FindInterfaceModel(model));
        }
        EXPECT_TRUE(devices.OpenNetworkSocket(LoopbackAddress()));
        DeviceSearchPlan plan;
        for (int i = 0; i < rack.Count(); ++i) {
            plan.addresses += LoopbackAddress(i + 2);
        }
        // The spy is connected before the search starts, so even a very quick end isn't missed.
        QSignalSpy finished(&devices, &CDeviceManager::searchFinished);
        devices.StartSearch(plan);
        EXPECT_TRUE(finished.wait(60000));
        devices.AssignUniverses(4);
        record = devices.OpenList().value(0);
        thread.StartOutput();
        QWidget &page = Open(COptionsDlg::Devices);
        // Opening the page already sends a request. Waiting here keeps its pause from being taken
        // for one that a test causes.
        EXPECT_TRUE(IsAnswered());
        ShowTab(tab);
        return page;
    }
    // `pauses` returns to 0 after a good answer and after a failed one, so this tells only that
    // the request is over. What came of it has to be checked separately.
    bool IsAnswered() {
        return Soon([this] { return record->pauses == 0; });
    }
    QString Row(int row) {
        return dialog->findChild<QTabWidget *>()->parent()->findChild<QListWidget *>()->item(row)->text();
    }
    CInterfaceSettings Settings() {
        // The settings are returned as a copy, so a test must call this again to see later
        // changes.
        return rack.With(0, [](CWiredInterface &it) { return it.settings; });
    }
    int Frames(int number) {
        return rack.With(number, [](CWiredInterface &it) { return int(it.frames.size()); });
    }

    CInterfaceRack rack{LoopbackAddress()};
    DeviceRef record;
};

}  // namespace

TEST_F(DevicePage, PortsAndTimingReachTheInterfaceAndThenTheRecord) {
    QWidget &page = OpenWith({"OLSA E PRO"}, kDmxTab);
    EXPECT_EQ(Beside<QLineEdit>(page, "Version").text(), "2.5.4.0");
    EXPECT_EQ(Beside<QComboBox>(page, "Break").currentText(), "97 us");
    Choose(Called<QComboBox>(page, "universe A"), "DMX Universe 3");
    Choose(Beside<QComboBox>(page, "DMX B"), "In");
    Beside<QSpinBox>(page, "DMX B").setValue(300);
    // The page has several Apply buttons, so the group picks the right one.
    Button(Group(page, "DMX"), "Apply").click();
    // The request has only been sent, so the record still has the old universe.
    EXPECT_EQ(int(record->ports[0].universe), 0);
    ASSERT_TRUE(IsAnswered());
    // The last two bytes are the 300 channels of port B, 0x012c = 256 + 44. Port A keeps 0x0200 =
    // 512.
    EXPECT_EQ(Settings().Describe()[0], "ports: mode 0x41, input channels 02 00 01 2c");
    EXPECT_EQ(Row(0),
              "Device #1 : " + LoopbackAddress(2) + " | OLSA E PRO | A Out B In | DMX Universe #3 | DMX Universe #2");
    EXPECT_EQ(portChanges, 1);

    Button(page, "Default").click();
    Choose(Beside<QComboBox>(page, "Period"), "29 ms");
    Button(Group(page, "Speed"), "Apply").click();
    ASSERT_TRUE(IsAnswered());
    EXPECT_EQ(Settings().Describe()[1], "timing: 00 55 02 00");
}

TEST_F(DevicePage, AWriteThatFailsIsToldAndChangesNoRecord) {
    QWidget &page = OpenWith({"OLSA E PRO"}, kEthernetTab);
    // The interface still answers, but turns down each write, so the page gets a refusal and not a
    // timeout.
    rack.With(0, [](CWiredInterface &it) { return it.refusesSettings = true; });
    Button(page, "Node sACN").click();
    Button(Group(page, "Node :"), "Apply").click();
    EXPECT_EQ(NextBox(), "Writing Node Config Failed");
    EXPECT_EQ(record->nodeMode, 0);
    EXPECT_TRUE(Button(page, "Node sACN").isChecked() && Button(page, "Node sACN").isEnabled()) << "for another try";

    ShowTab(kDmxTab);
    Button(Group(page, "Speed"), "Apply").click();
    EXPECT_EQ(NextBox(), "Writing Speed Config Failed");
    Choose(Beside<QComboBox>(page, "DMX A"), "In");
    Button(Group(page, "DMX"), "Apply").click();
    // Destroying the dialog makes `page` a dangling reference, so from here on only the box, the
    // record and the counters are read.
    dialog.reset();  // the user doesn't wait
    EXPECT_EQ(NextBox(), "Writing DMX Config Failed");
    EXPECT_EQ(int(record->ports[0].mode), kPortOutput);
    EXPECT_EQ(portChanges, 0);
    EXPECT_TRUE(IsAnswered());
}

TEST_F(DevicePage, OthersGetEveryFrameWhileOneTakesItsTime) {
    QWidget &page = OpenWith({"OLSA E PRO", "OLSA E PRO"}, kDmxTab);
    CableFaults faults;
    faults.isDead = true;
    rack.SetFaults(0, faults);
    Choose(Called<QComboBox>(page, "universe A"), "DMX Universe 4");
    Button(Group(page, "DMX"), "Apply").click();
    EXPECT_FALSE(Group(page, "DMX").isEnabled());
    dialog.reset();
    for (int pass = 1; pass <= 10; ++pass) {
        // The test drives the output by hand. A pass sends one frame for each of two ports, so the
        // count must be 2, 4 and so on up to 20. A pass held up by the dead interface would break
        // that row.
        thread.Pass(25);
        ASSERT_TRUE(Soon([&] { return Frames(1) == 2 * pass; }));
    }
    rack.SetFaults(0, {});  // it hears the request when that is repeated
    ASSERT_TRUE(IsAnswered());
    EXPECT_EQ(int(record->ports[0].universe), 3) << "also with the dialog gone";
    // While its request was open, the first interface got no frame at all. One pass after the
    // answer brings its two.
    EXPECT_EQ(Frames(0), 0);
    thread.Pass(25);
    EXPECT_TRUE(Soon([&] { return Frames(0) == 2; }));
}

TEST_F(DevicePage, AFirmwareUpdateHoldsTheDialogAndAFailedOneCanBeRepeated) {
    QWidget &page = OpenWith({"KELDA-E 512", "OLSA E PRO"}, kDmxTab);
    // The answer to the question is prepared before the click, as the question appears during it.
    // Cancelled, the update must not even pause the output.
    boxes.Cancel();
    Button(page, "Update Firmware").click();
    EXPECT_EQ(int(record->pauses), 0);

    boxes.Press(QMessageBox::Ok);
    Button(page, "Update Firmware").click();
    EXPECT_EQ(int(record->pauses), 1);
    // Closing is refused while the update runs, so the page stays in sight until its result is
    // known.
    page.close();
    EXPECT_TRUE(page.isVisible());
    EXPECT_TRUE(Soon([&] { return Button(page, "Update Firmware").isEnabled() && record->pauses == 0; }));
    EXPECT_EQ(boxes.Said().size(), 3) << "two questions and the result";
    EXPECT_TRUE(Row(0).contains("KELDA-E 512") && record->IsOpen()) << "it stays chosen, and plays";
}

TEST_F(DevicePage, NameAndNodeAreWrittenAndReadBack) {
    QWidget &page = OpenWith({"OLSA E PRO"}, kEthernetTab);
    EXPECT_EQ(Beside<QLineEdit>(page, "Name").text(), "Interface1");
    Beside<QLineEdit>(page, "Name").setText("Stage left");
    Beside<QPushButton>(page, "Name").click();
    ASSERT_TRUE(IsAnswered());
    // The space is dropped on the way, so the name arrives as one word.
    EXPECT_EQ(Settings().Describe()[3], "name: Stageleft");

    const auto applyNode = [&] {
        Button(Group(page, "Node :"), "Apply").click();
        EXPECT_TRUE(IsAnswered());
        return Settings().Describe()[4];
    };
    Button(page, "Node sACN").click();
    EXPECT_EQ(applyNode(), "node: Short, Long, 04 00 01 00");
    Button(page, "Node ArtNet").click();
    Choose(Beside<QComboBox>(page, "SubNet"), "0x02");
    Choose(Beside<QComboBox>(page, "DMX Universe"), "0x0F");
    // The second port is left without a universe and goes out as ff. Before it stand the subnet 02
    // and the first port's 0f.
    Choose(Beside<QComboBox>(page, "DMX Universe", 1), "");
    EXPECT_EQ(applyNode(), "node: Short, Long, 03 02 0f ff");

    Button(page, "Reboot").click();
    // Both states are awaited in turn. Checking only the button could succeed before the restart
    // had begun.
    EXPECT_TRUE(Soon([&] { return Row(0) == "Device #1 : Disconnected"; }));
    ASSERT_TRUE(Soon([&] { return Button(page, "Reboot").isEnabled(); })) << "it comes back by itself";
    // The value is shown again after the restart, so the setting has outlasted it.
    EXPECT_EQ(Beside<QComboBox>(page, "DMX Universe").currentText(), "0x0F");
    EXPECT_EQ(int(record->pauses), 0);
}

TEST_F(DevicePage, OnlyAWholeAddressIsSentAndThereTheInterfaceIsFoundAgain) {
    QWidget &page = OpenWith({"OLSA E PRO", "MARVO-E 1024"}, kEthernetTab);
    // These are a number above 255, three parts only, an open end, an empty part and no text at
    // all. Each one gets a message, and nothing is sent.
    for (const char *wrong : {"127.0.0.299", "127.0.0", "127.0.0.", "127..0.1", ""}) {
        Beside<QLineEdit>(page, "IP").setText(wrong);
        Button(page, "Apply").click();
        EXPECT_TRUE(NextBox().contains("is no address")) << wrong;
    }
    Beside<QLineEdit>(page, "IP").setText(LoopbackAddress(3));
    Button(page, "Apply").click();
    EXPECT_EQ(NextBox(), LoopbackAddress(3) + " is the address of another interface.");
    EXPECT_EQ(Settings().Address(), LoopbackAddress(2));

    // The last part is written as 010 and has to be read as decimal 10, not as octal 8.
    Beside<QLineEdit>(page, "IP").setText(LoopbackAddress(9).chopped(1) + "010");
    Button(page, "Apply").click();
    // The interface is found at its new address and keeps the first row, so the choice in the list
    // still means the same one.
    EXPECT_TRUE(Soon([&] { return Row(0).contains(LoopbackAddress(10) + " | OLSA E PRO"); }));
    EXPECT_TRUE(Row(1).contains("MARVO-E 1024"));
    EXPECT_EQ(Settings().Address(), LoopbackAddress(10));
    EXPECT_TRUE(Soon([&] { return Beside<QLineEdit>(page, "Name").text() == "Interface1"; }));
    EXPECT_EQ(Beside<QLineEdit>(page, "IP").text(), LoopbackAddress(10));
}

TEST_F(DevicePage, AWirelessInterfaceJoinsNoNetworkWithHalfItsSettings) {
    // This is set before the page opens, so that neither WEP nor WPA is chosen when the password
    // is typed.
    options.wireless.security = 0;
    QWidget &page = OpenWith({"VNSA WIFI"}, kWifiTab);
    Button(page, "Network :").click();
    Called<QLineEdit>(page, "network name").setText("Club");
    Called<QCheckBox>(page, "network has password").click();
    Called<QLineEdit>(page, "network password").setText("123456789");
    Button(page, "Apply").click();
    EXPECT_EQ(NextBox(), "Choose WEP or WPA for this password");

    Choose(Beside<QComboBox>(page, "Type"), "WEP");
    Choose(Beside<QComboBox>(page, "Key index"), "3");
    Button(page, "Apply").click();
    // The password has nine characters so far. The A added below makes it ten, and it is a valid
    // hexadecimal digit.
    EXPECT_EQ(NextBox(), "Password must contain 10 hexadecimal characters");

    Called<QLineEdit>(page, "network password").setText("123456789A");
    // From here on the typed addresses count: the gateway is checked, and the interface is later
    // found at the IP entered below.
    Button(page, "DHCP").click();
    Beside<QLineEdit>(page, "Gateway").setText("192.168.0.256");
    Button(page, "Apply").click();
    EXPECT_TRUE(NextBox().contains("is no address"));
    // A refusal must change neither the stored options nor the interface, although name and
    // password were already valid.
    EXPECT_EQ(options.wireless.gateway, "192.168.0.1");
    EXPECT_EQ(Settings().wireless.network, "");

    Beside<QLineEdit>(page, "Gateway").setText("192.168.0.254");
    Beside<QLineEdit>(page, "IP").setText(LoopbackAddress(10));
    Button(page, "Apply").click();
    // Apply stays locked while the interface changes networks and is released once the search has
    // found it at the new address.
    EXPECT_FALSE(Button(page, "Apply").isEnabled());
    ASSERT_TRUE(Soon([&] { return Row(0) == "Device #1 : Disconnected"; }));
    EXPECT_EQ(Settings().Describe()[2], "joins \"Club\", security 1, key 3, " + LoopbackAddress(10));
    EXPECT_EQ(Settings().wireless.password, "123456789A");
    EXPECT_EQ(Settings().wireless.gateway, "192.168.0.254");
    EXPECT_TRUE(Soon([&] { return Button(page, "Apply").isEnabled(); })) << "it is found in its new network";
    EXPECT_EQ(record->address.toString(), LoopbackAddress(10));
}

TEST_F(DevicePage, AWirelessInterfaceBecomesAnAccessPoint) {
    QWidget &page = OpenWith({"VNSA WIFI"}, kWifiTab);
    QLineEdit &key = Called<QLineEdit>(page, "access point password");
    key.clear();
    // The text is typed because setText() would bypass a validator. The letters x, y and z are not
    // hexadecimal and are dropped, which leaves abc123, four characters short.
    QTest::keyClicks(&key, "abcxyz123");
    Button(page, "Apply").click();
    EXPECT_EQ(NextBox(), "Password must contain 10 hexadecimal characters");
    // Only the first four of these six digits fit, since the field stops at ten characters. That
    // gives abc1234567.
    QTest::keyClicks(&key, "456789");
    Button(page, "Apply").click();
    ASSERT_TRUE(Soon([&] { return Row(0) == "Device #1 : Disconnected"; }));
    EXPECT_TRUE(Soon([&] { return Button(page, "Apply").isEnabled(); }));
    EXPECT_TRUE(Settings().wireless.isAccessPoint);
    EXPECT_EQ(Settings().wireless.password, "abc1234567");
}
