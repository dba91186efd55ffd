/*
 * Fills the rows in which the user picks a port of a node and gives it a universe of the show.
 * ShowPorts takes a copy of the ports and rebuilds the list, and ShowPort then fills the other
 * rows from the port that is current. A new universe goes into that copy and out through
 * universeChosen, so whoever owns the node has to store it.
 */
#include "common/windows/options/artnet/artnet_port_rows.h"

#include "common/windows/options/artnet/artnet_setup.h"

namespace {

// Addresses count from 0 but are shown from 1: address 16 reads as 17.
QString NumberText(const CArtNetPort &port) {
    return QStringLiteral("%1 %2").arg(Translate(Text::DmxUniverse)).arg(port.address + 1);
}

}  // namespace

CArtNetPortRows::CArtNetPortRows(const ArtNetSetup &setup, QGridLayout *grid, QObject *parent)
    : QObject(parent), portList(new QComboBox), showUniverses(Form::UniverseList(setup.universeCount)) {
    Form::AddRow(grid, Text::Port, portList);
    if (!setup.portsInOneLine) {
        Form::AddRow(grid, Text::ArtNetUniverse, universeField = Form::Display());
        Form::AddRow(grid, Text::DmxUniverse, numberField = Form::Display());
    }
    Form::AddRow(grid, Text::SoftwareUniverse, showUniverses);

    Form::OnChosen(portList, this, [this](int) { ShowPort(); });
    Form::OnChosen(showUniverses, this, [this](int universe) {
        const int port = CurrentPort();
        // CurrentPort() gives 0 even for an empty list, so the index needs this check.
        if (port < ports.size()) {
            // The copy has to follow, or the old universe would show again when the user returns
            // to this port.
            ports[port].universe = universe;
            emit universeChosen(port, universe);
        }
    });
    // The items contain translated words, so the whole list is rebuilt. CurrentPort() is read
    // before the list is cleared, which keeps the choice.
    Form::Follow(this, [this] { ShowPorts(ports, CurrentPort()); });
}

void CArtNetPortRows::ShowPorts(const QVector<CArtNetPort> &newPorts, int current) {
    ports = newPorts;
    portList->clear();
    for (const CArtNetPort &port : qAsConst(ports)) {
        const QString number = QStringLiteral("#%1").arg(portList->count() + 1);
        portList->addItem(universeField
                              ? number
                              : QStringLiteral("%1 [ U %2 : %3 ]").arg(number, port.universeText, NumberText(port)));
    }
    // A node may now have fewer ports than before: with 2 ports, a former index of 3 falls back to
    // 0.
    portList->setCurrentIndex(current < ports.size() ? current : 0);
    portList->setEnabled(!ports.isEmpty());
    ShowPort();
}

void CArtNetPortRows::ShowPort() {
    const CArtNetPort *port = ports.isEmpty() ? nullptr : &ports.at(CurrentPort());
    showUniverses->setEnabled(port != nullptr);
    // An index of -1 leaves the box without a choice.
    showUniverses->setCurrentIndex(port ? port->universe : -1);
    if (universeField) {
        universeField->setText(port ? port->universeText : QString());
        numberField->setText(port ? NumberText(*port) : QString());
    }
}
