#pragma once

#include "common/widgets/form.h"
#include "common/windows/options/option_page.h"
#include "grelmo/windows/options/options_host.h"

class CSerialBox;
class CServerPorts;

/// Every link in one row: its switch, the computer's network interface that it uses, and how it is. Both act at once.
/// Below them the ports of the remote-control server, and the serial ports.
class CNetworkPage : public COptionPage {
public:
    explicit CNetworkPage(const OptionsHost &host);

    void Apply() override;
    std::vector<const QWidget *> WaitingParts() const override;
    void Refresh() override;

private:
    struct Link {
        Form::CCaption name;
        Connection connection;
        QString &address;
        std::function<bool()> isOn;
        std::function<void(bool)> setOn;
    };

    void AddLink(QGridLayout *grid, const Link &link);
    QWidget *NewServerGroup();

    const OptionsHost host;
    std::vector<std::function<void()>> refreshers;
    CServerPorts *serverPorts = nullptr;  // both null without a server
    QCheckBox *startsServer = nullptr;
    CSerialBox *serial;
};
