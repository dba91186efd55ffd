#include "common/windows/devices/get_ni_dlg.h"

#include <QBoxLayout>
#include <QLabel>

#include "common/base/texts.h"
#include "common/widgets/countdown.h"
#include "common/widgets/theme.h"
#include "common/windows/devices/interface_combo.h"

CGetNiDlg::CGetNiDlg(const QString &title, QWidget *parent)
    : CEntryDlg(title, parent), interfaces(new CInterfaceCombo), countdown(new CCountdown) {
    interfaces->Fill({});
    interfaces->setCurrentIndex(0);
    layout()->setContentsMargins(10, 10, 10, 10);
    Content().addWidget(new QLabel(Translate(Text::SelectNetworkInterface) + " :"));
    Content().addWidget(interfaces);
    Content().addWidget(countdown);
    Content().addStretch();
    constexpr int kWindowButtons = 110;
    QFont titleFont = font();
    titleFont.setBold(true);
    Content().addStrut(QFontMetrics(titleFont).horizontalAdvance(title) + kWindowButtons);
    connect(countdown, &CCountdown::over, this, [this] { done(NobodyThere); });
}

void CGetNiDlg::showEvent(QShowEvent *event) {
    countdown->Start();
    CEntryDlg::showEvent(event);
}

QString CGetNiDlg::GetAddress() const {
    return interfaces->Address();
}

bool CGetNiDlg::HasChoice() const {
    return interfaces->count() > 1;
}
