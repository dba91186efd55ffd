#pragma once

#include "common/windows/options/artnet/artnet_setup.h"
#include "common/windows/options/artnet/protocol_page.h"

class CArtNetInputTab;
class CArtNetOutputTab;

/// All of Art-Net. Only the two names of the input wait for Apply.
class CArtNetPage : public CProtocolPage {
    Q_OBJECT

public:
    /// `outputChoice` is the program's own way of switching the output on; it joins the output tab. Whenever it has
    /// started Art-Net, it calls Refresh.
    CArtNetPage(const ArtNetSetup &setup, QWidget *outputChoice);

    void Apply() override;
    std::vector<const QWidget *> WaitingParts() const override;
    void Refresh() override;

signals:
    void nodesListed(int count);

private:
    CArtNetOutputTab *outputTab;
    CArtNetInputTab *inputTab;
};
