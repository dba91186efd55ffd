/*
 * Joins the output and input tabs into one page and routes their signals: the connect button leads
 * to the output tab, while a start or a switch of the input comes back to Refresh, which brings
 * the interface row and the node list up to date.
 */
#include "common/windows/options/artnet/artnet_page.h"

#include "common/windows/options/artnet/artnet_input_tab.h"
#include "common/windows/options/artnet/artnet_output_tab.h"

CArtNetPage::CArtNetPage(const ArtNetSetup &setup, QWidget *outputChoice)
    : CProtocolPage(setup.address),
      outputTab(new CArtNetOutputTab(setup, outputChoice)),
      inputTab(new CArtNetInputTab(setup)) {
    SetTabs(outputTab, inputTab);
    // With the page as context, the function is no longer called once the page is gone.
    connect(this, &CProtocolPage::addressChosen, this, setup.addressChosen);
    connect(this, &CProtocolPage::connectWanted, outputTab, &CArtNetOutputTab::Reconnect);
    connect(outputTab, &CArtNetOutputTab::nodesListed, this, &CArtNetPage::nodesListed);
    connect(outputTab, &CArtNetOutputTab::started, this, &CArtNetPage::Refresh);
    connect(inputTab, &CArtNetInputTab::switched, this, &CArtNetPage::Refresh);
}

void CArtNetPage::Apply() {
    inputTab->ApplyNames();
}

std::vector<const QWidget *> CArtNetPage::WaitingParts() const {
    return inputTab->NameFields();
}

// A start may have asked the user for another interface, and the first one makes the manager.
void CArtNetPage::Refresh() {
    CProtocolPage::Refresh();
    outputTab->FillNodeList();
}
