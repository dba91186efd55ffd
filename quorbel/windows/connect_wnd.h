#pragma once

#include <array>

#include "quorbel/windows/live_tool_wnd.h"

class CPanelLink;
class QComboBox;
class QLabel;
class QLineEdit;

/// The servers that have answered, the address that the panel talks to, and whether the link is alive.
class CConnectWnd : public CLiveToolWnd {
    Q_OBJECT

public:
    CConnectWnd(CPanelLink &link, QWidget *parent);

signals:
    void refresh();

private:
    QLayout *NewAddressRow();
    QLabel *NewSign(const char *picture);
    void ShowStatus();

    CPanelLink &link;
    QComboBox *servers;
    std::array<QLineEdit *, 4> fields{};
    QLabel *status;
};
