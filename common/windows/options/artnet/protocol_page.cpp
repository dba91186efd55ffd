/*
 * Lays out the frame of a protocol's page, the interface row above the tabs, and passes the row's
 * and the button's signals on as its own. It doesn't connect anything itself. A derived page hands
 * over its two tabs with SetTabs and reacts to connectWanted.
 */
#include "common/windows/options/artnet/protocol_page.h"

#include <QTabWidget>

#include "common/widgets/form.h"
#include "common/windows/options/links/interface_row.h"

namespace {

constexpr int kConnectSize = 32;

}  // namespace

CProtocolPage::CProtocolPage(QString &address) : tabs(new QTabWidget) {
    QPushButton *connectButton = Form::PictureButton(Pic::Refresh, kConnectSize);
    interfaceRow = new CInterfaceRow(address, connectButton);
    connect(connectButton, &QPushButton::clicked, this, &CProtocolPage::connectWanted);
    connect(interfaceRow, &CInterfaceRow::addressChosen, this, &CProtocolPage::addressChosen);

    auto *column = new QVBoxLayout(this);
    column->setSpacing(0);
    column->addWidget(interfaceRow, 0, Qt::AlignRight);
    column->addWidget(tabs, 1);
}

void CProtocolPage::SetTabs(QWidget *output, QWidget *input) {
    // The titles are left empty here because the function below sets them by index, so output has
    // to be added first.
    tabs->addTab(output, {});
    tabs->addTab(input, {});
    Form::Follow(this, [this] {
        tabs->setTabText(0, Translate(Text::Output));
        tabs->setTabText(1, Translate(Text::Input));
    });
}

void CProtocolPage::Refresh() {
    interfaceRow->Refresh();
}
