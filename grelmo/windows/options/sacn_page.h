#pragma once

#include "common/windows/options/artnet/protocol_page.h"

class CAddressEdit;
class COnOffButton;
class NetworkOutputs;

/// All of sACN, in a tab each for output and input. Everything acts at once but the unicast address, which is taken
/// when it has been typed in.
class CsACNPage : public CProtocolPage {
public:
    explicit CsACNPage(NetworkOutputs &networks);

    void Apply() override { ApplyIp(); }
    void Refresh() override;

private:
    QWidget *NewOutputTab();
    QWidget *NewInputTab();
    COnOffButton *NewSwitch(bool &isOn);
    void ShowAddress();
    void ApplyIp();
    void Restart();

    NetworkOutputs &networks;
    COnOffButton *outputSwitch;
    CAddressEdit *address;
};
