/*
 * Shows what the link knows: the servers, the remote address and whether it is connected.
 * ShowStatus reads all of it anew at each statusChanged, so the window keeps no state of its own
 * beyond its widgets. A choice in the list goes straight to the link, while the button just emits
 * refresh for whoever is connected to it.
 */
#include "quorbel/windows/connect_wnd.h"

#include <QComboBox>
#include <QLineEdit>

#include "common/base/texts.h"
#include "common/widgets/bars/title_strip.h"
#include "quorbel/link/panel_link.h"
#include "quorbel/widgets/skin_manager.h"

CConnectWnd::CConnectWnd(CPanelLink &panelLink, QWidget *parent)
    : CLiveToolWnd(parent), link(panelLink), servers(new QComboBox(this)), status(new QLabel(this)) {
    setFixedHeight(140);
    servers->setFocusPolicy(Qt::NoFocus);  // a stray arrow key would leave the desk
    // This signal also comes when the code changes the index, which is why ShowStatus blocks it.
    connect(servers, qOverload<int>(&QComboBox::currentIndexChanged), &link, &CPanelLink::ChooseServer);
    connect(&link, &CPanelLink::statusChanged, this, &CConnectWnd::ShowStatus);

    auto *serverRow = new QHBoxLayout;
    serverRow->setSpacing(10);
    serverRow->addWidget(NewSign("Serial"));
    serverRow->addWidget(servers, 1);
    auto *rows = new QVBoxLayout;
    rows->setSpacing(10);
    rows->addLayout(serverRow);
    rows->addLayout(NewAddressRow());
    auto *middle = new QHBoxLayout;
    middle->setContentsMargins(10, 10, 10, 10);
    middle->addStretch();
    middle->addLayout(rows);
    middle->addStretch();
    middle->addWidget(status);
    middle->addStretch();
    auto *layout = new QVBoxLayout(this);
    layout->setContentsMargins(0, 0, 0, 0);
    layout->setSpacing(0);
    layout->addWidget(new CTitleWnd(Translate(Text::Parameters), this));
    layout->addStretch();
    layout->addLayout(middle);
    layout->addStretch();
    // Last, since it writes into the address fields, which NewAddressRow creates.
    ShowStatus();
}

QLabel *CConnectWnd::NewSign(const char *picture) {
    auto *sign = new QLabel(this);
    sign->setPixmap(CSkinManager::Picture(picture));
    return sign;
}

QLayout *CConnectWnd::NewAddressRow() {
    auto *row = new QHBoxLayout;
    row->setSpacing(4);
    row->addWidget(NewSign("IP"));
    row->addSpacing(6);
    // A reference to the pointer, so that the loop fills the array itself. Comparing its address
    // with the first one's puts a dot before each field but the first: four fields, three dots.
    for (QLineEdit *&field : fields) {
        if (&field != &fields.front()) {
            row->addWidget(new QLabel(QStringLiteral("."), this));
        }
        field = new QLineEdit(this);
        field->setAlignment(Qt::AlignCenter);
        field->setFixedWidth(40);
        field->setReadOnly(true);
        field->setFocusPolicy(Qt::NoFocus);
        row->addWidget(field);
    }
    row->addSpacing(6);
    QPushButton *button = NewButton(32, 32);
    button->setIcon(CSkinManager::Picture(Icon32::Refresh));
    button->setToolTip(Translate(Text::Update));
    connect(button, &QPushButton::clicked, this, &CConnectWnd::refresh);
    row->addWidget(button);
    return row;
}

void CConnectWnd::ShowStatus() {
    // Refilling would otherwise look like a choice: clear() signals index -1 and addItems() index
    // 0, so the link would be told to take the first server whenever the list changed.
    const QSignalBlocker filling(servers);
    QStringList labels, shown;
    for (const CPanelLink::Server &server : link.Servers()) {
        labels << server.label;
    }
    for (int i = 0; i < servers->count(); ++i) {
        shown << servers->itemText(i);
    }
    if (labels != shown) {  // else an open list would close
        servers->clear();
        servers->addItems(labels);
    }
    // Needed after a refill, which leaves the first entry selected, and also when the labels are
    // the same but the link has moved to another server.
    servers->setCurrentIndex(link.ChosenServer());
    const QStringList parts = link.RemoteAddress().toString().split('.');
    for (size_t i = 0; i < fields.size(); ++i) {
        // value() gives an empty string for a part that is not there, so without an address the
        // fields are blank.
        fields[i]->setText(parts.value(int(i)));
    }
    status->setPixmap(CSkinManager::Picture(link.IsConnected() ? "ConnectOk" : "ConnectLost"));
    // The list's text names the connected server because the index was set above.
    status->setToolTip(link.IsConnected() ? servers->currentText() : Translate(Text::Disconnected));
}
