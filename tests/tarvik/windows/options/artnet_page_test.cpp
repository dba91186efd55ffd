/*
 * Works the Art-Net page of the options dialog and checks the nodes, their ports and the stored
 * input settings. Describe() fills in the dialog of a virtual node, while Detect() puts a node
 * into the shared artNet object without any dialog. Ports() then sums up a node as
 * address>universe pairs, both counted from zero. No artNet object exists until the first node is
 * added, so tests add one before they read it.
 */
#include <QListWidget>

#include "tests/tarvik/windows/options/options_desk.h"

namespace {

struct ArtNetPage : OptionsDesk {
    /// Goes through the dialog of a virtual node.
    void Describe(const QString &action, const QString &address, int firstUniverse, int ports) {
        // The answer is queued before the click, because the dialog holds up the click until it is
        // closed.
        boxes.Then([=](QDialog &box) {
            Beside<QLineEdit>(box, "IP Address").setText(address);
            Choose(Beside<QComboBox>(box, "DMX Universe"), QString("DMX Universe %1").arg(firstUniverse));
            Choose(Beside<QComboBox>(box, "Ports"), QString::number(ports));
            box.accept();
        });
        Button(page, action).click();
        // The first entry belongs to the node dialog itself, so `said` is empty unless further
        // boxes appeared.
        said = boxes.Said().mid(1).join(" | ");
    }
    /// Address and universe of each port.
    QString Ports(int node) const {
        QStringList ports;
        for (const CArtNetPort &port : artNet->GetNode(node).ports) {
            ports += QString("%1>%2").arg(port.address).arg(port.universe);
        }
        return ports.join(' ');
    }
    void Detect(const QString &name) {
        CArtNetNode node(0, QHostAddress("2.0.0.5"), name, name, false);
        node.ports += CArtNetPort();
        artNet->AddNode(node);
    }

    QWidget &page = Open(COptionsDlg::ArtNet);
    QString said;
};

}  // namespace

TEST_F(ArtNetPage, AnEditedNodeKeepsTheUniversesOfItsPortsAndIsNeverADouble) {
    Describe("Add virtual node", "002.000.000.010", 31, 4);
    EXPECT_EQ(artNet->GetNode(0).address, QHostAddress("2.0.0.10"));
    // Universe 31 is address 30. Addresses stay within their block of 16, so 31 is followed by 16
    // and not 32. The show has four universes, and each address starts on its remainder by four:
    // 30 gives 2, 31 gives 3.
    EXPECT_EQ(Ports(0), "30>2 31>3 16>0 17>1");
    Choose(Beside<QComboBox>(page, "Port"), "#2");
    Detect("Late");  // doesn't take the user's choice away
    Choose(Beside<QComboBox>(page, "Software Universe"), "DMX Universe 2");
    EXPECT_TRUE(desk.desk.state.showChanges.HasUnsaved());

    Describe("Edit", "2.0.0.10", 32, 2);
    // Universes follow the address and not the place in the list. Address 31 was the second port,
    // set to universe 1 by hand, and keeps that as the first one, where a new port would get 3.
    EXPECT_EQ(Ports(0), "31>1 16>0");
    Describe("Edit", "2.0.0.10", 32, 2);
    EXPECT_EQ(said, "") << "it is no double of itself";

    Describe("Add virtual node", "2.0.0.10", 32, 2);
    EXPECT_EQ(said, "A node with the same parameters alreay exists");
    Describe("Add virtual node", "2.0.0.11", 32, 2);
    // The node just added is the chosen one, so this tries to give it the address of node 0. The
    // refusal leaves it at 2.0.0.11.
    Describe("Edit", "2.0.0.10", 32, 2);
    EXPECT_EQ(said, "A node with the same parameters alreay exists");
    ASSERT_EQ(artNet->GetNbNodes(), 3);
    EXPECT_EQ(artNet->GetNode(2).address, QHostAddress("2.0.0.11"));
}

TEST_F(ArtNetPage, PortsWithOneAddressHaveOneUniverse) {
    Describe("Add virtual node", "2.0.0.10", 1, 2);
    CArtNetNode node = artNet->GetNode(0);
    node.ports += node.ports[0];
    artNet->SetNode(0, node);
    Detect("Other");  // the list is filled again
    Choose(Beside<QComboBox>(page, "Port"), "#3");
    Choose(Beside<QComboBox>(page, "Software Universe"), "DMX Universe 4");
    // Ports #1 and #3 share address 0, so the choice made for #3 also moves #1, while address 1
    // stays as it was.
    EXPECT_EQ(Ports(0), "0>3 1>1 0>3");
    EXPECT_EQ(Beside<QComboBox>(page, "Port").currentText(), "#3");
    Choose(Beside<QComboBox>(page, "Port"), "#1");
    EXPECT_EQ(Beside<QComboBox>(page, "Software Universe").currentText(), "DMX Universe 4");
}

TEST_F(ArtNetPage, ANodeNeedsAWholeAddress) {
    boxes.Then([](QDialog &box) {
        Beside<QLineEdit>(box, "IP Address").setText("2.0.0.299");
        // accept() leaves the box open when the address is refused, so reject() has to end it.
        // Otherwise the click on the page would not return.
        QTimer::singleShot(0, &box, [&box] {
            box.accept();
            EXPECT_TRUE(box.isVisible());
            box.reject();
        });
    });
    Button(page, "Add virtual node").click();
    EXPECT_TRUE(NextBox().contains("is no address"));
    EXPECT_FALSE(artNet);
    EXPECT_FALSE(desk.desk.state.showChanges.HasUnsaved());
}

TEST_F(ArtNetPage, WithoutANodeTheInterfacesPlayAndTheNextOneFindsTheModeAsItWas) {
    EXPECT_FALSE(Button(page, "ArtNet").isEnabled());
    Describe("Add virtual node", "2.0.0.10", 1, 1);
    Button(page, "ArtNet").click();
    EXPECT_EQ(options.dmxMode, CAppSettings::ArtNet);

    Button(page, "Remove").click();
    EXPECT_TRUE(Button(page, "Device").isChecked());
    EXPECT_FALSE(Beside<QComboBox>(page, "Software Universe").isEnabled());
    // A new node is enough to bring Art-Net back, without another click on the mode.
    Describe("Add virtual node", "2.0.0.10", 1, 1);
    EXPECT_EQ(options.dmxMode, CAppSettings::ArtNet);
    EXPECT_TRUE(Button(page, "ArtNet").isChecked());
}

TEST_F(ArtNetPage, KeptNodesSurviveANewConnection) {
    Describe("Add virtual node", "2.0.0.10", 1, 1);
    Detect("Found");
    artNet->StartPolling();
    Button(page, "Keep Node configuration").click();
    EXPECT_FALSE(artNet->IsPolling()) << "nothing else joins them";
    EXPECT_FALSE(Button(page, "Refresh Art-Net Nodes").isEnabled());
    // Cleared here so that the 2 at the end counts only the polls asked for from now on.
    polls = 0;
    Control<QPushButton>(page).click();
    EXPECT_EQ(artNet->GetNbNodes(), 2);
    Button(page, "Keep Node configuration").click();
    EXPECT_EQ(artNet->GetNbNodes(), 1) << "the other one has to answer again";
    EXPECT_EQ(polls, 2);
}

TEST_F(ArtNetPage, InputPortsKeepTheirUniversesAndNamesWaitForApply) {
    ShowTab(1);
    Choose(Beside<QComboBox>(page, "Ports"), "16");
    Choose(Beside<QComboBox>(page, "Port"), "#3");
    Choose(Beside<QComboBox>(page, "SubNet"), "0x01");
    EXPECT_EQ(Beside<QLineEdit>(page, "ArtNet Universe").text(), "0x02");
    // Subnet 1 and port index 2 make 1 * 16 + 2 = 18, shown as 19 because names count from one.
    EXPECT_EQ(Beside<QLineEdit>(page, "DMX Universe").text(), "DMX Universe 19");
    Choose(Beside<QComboBox>(page, "Software Universe"), "DMX Universe 4");
    Choose(Beside<QComboBox>(page, "Port"), "#9");
    EXPECT_EQ(Beside<QComboBox>(page, "Software Universe").currentIndex(), -1) << "the show has only four";
    Choose(Beside<QComboBox>(page, "Ports"), "2");
    const ArtNetInSettings &input = options.artNetIn;
    // With two ports left, the entries for #3 and #9 still hold 3 and 8, so they are there again
    // when the number is raised.
    EXPECT_EQ(QVector<int>(
                  {input.subNet, input.portCount, input.portUniverse[0], input.portUniverse[2], input.portUniverse[8]}),
              QVector<int>({1, 2, 0, 3, 8}));

    Beside<QLineEdit>(page, "Short Name").setText("Booth");
    EXPECT_NE(input.shortName, "Booth");
    // This switch also applies the page, and the typed name reaches the settings with it.
    Button(page, "OFF").click();
    EXPECT_TRUE(input.enabled);
    EXPECT_EQ(input.shortName, "Booth");
}
