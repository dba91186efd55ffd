#include "common/windows/devices/get_ni_dlg.h"

#include <QBoxLayout>
#include <QLabel>

#include "common/base/texts.h"
#include "common/widgets/theme.h"
#include "common/windows/devices/interface_combo.h"

CGetNiDlg::CGetNiDlg(const QString &title, QWidget *parent)
    : CEntryDlg(title, parent), interfaces(new CInterfaceCombo) {
    interfaces->Fill({});
    interfaces->setCurrentIndex(0);
    layout()->setContentsMargins(10, 10, 10, 10);
    Content().addWidget(new QLabel(Translate(Text::SelectNetworkInterface) + " :"));
    Content().addWidget(interfaces);
    Content().addStretch();
    constexpr int kWindowButtons = 110;
    QFont titleFont = font();
    titleFont.setBold(true);
    Content().addStrut(QFontMetrics(titleFont).horizontalAdvance(title) + kWindowButtons);
}

QString CGetNiDlg::GetAddress() const {
    return interfaces->Address();
}
