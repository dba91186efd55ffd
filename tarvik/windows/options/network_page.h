#pragma once

#include <vector>

#include "common/widgets/form.h"
#include "common/windows/options/option_page.h"
#include "tarvik/widgets/skin_pictures.h"

class CSerialBox;
class CServerPorts;
class SwitchedLink;
struct DeskEngine;

/// The network interface of each link and whether the link runs, the remote-control server, and the serial ports.
class CNetworkPage : public COptionPage {
public:
    explicit CNetworkPage(const DeskEngine &engine);

    void Apply() override;
    std::vector<const QWidget *> WaitingParts() const override;
    void Refresh() override;

private:
    struct Link {
        QString &address;
        bool *needsRestart;  // set by a new address; null for a link without such a mark
        Icon32 runningIcon, stoppedIcon;
        std::function<bool()> isRunning;
    };

    QVBoxLayout *NewLinkColumn(const Link &link);
    QPushButton *NewSwitch(SwitchedLink &link, Text start, Text stop);
    QWidget *NewServerGroup();

    CServerPorts *serverPorts;
    QCheckBox *startsServer;
    CSerialBox *serial;
    std::vector<std::function<void()>> refreshers;  // each shows one state
};
