#pragma once

#include <memory>

#include "common/windows/devices/network_links.h"
#include "grelmo/windows/mapper_window.h"
#include "grelmo/windows/options/options_host.h"

class CDmxThread;
class CsACNManager;
class CStatusIcons;

/// Makes the Art-Net and sACN managers when they are first needed, and starts them on the chosen network interface. One
/// that fails asks for another interface once; then it shows an error. The Art-Net nodes come and go with the project.
class CNetworkOutputs : public NetworkOutputs, public CMapperWindow {
public:
    CNetworkOutputs(QWidget &window, CStatusIcons &icons);
    ~CNetworkOutputs() override;

    /// Before all else. It has to outlive Close.
    void SetThread(CDmxThread &dmxThread) { thread = &dmxThread; }
    /// Those whose output or input is switched on.
    void StartWanted();
    void Close();

    CArtNetManager *ArtNet() override { return artNet.get(); }
    void RestartArtNet(bool poll) override;
    void RestartSacn() override;
    void Switched(Connection protocol, bool on) override;

    /// After a project file was opened.
    void TakeProjectNodes();
    void StoreView() override;

    CNetworkLinks links;  ///< also for the mapper's other links

private:
    bool Open(const CNetworkLinks::Link &link);
    void SwitchedOff(Connection protocol);
    void CreateArtNetManager();
    void FindNodes(bool anew);
    void ShowMissingNodes();

    CStatusIcons &icons;
    CDmxThread *thread = nullptr;
    std::unique_ptr<CArtNetManager> artNet;
    QString artNetAddress;  // on which it is open
    std::unique_ptr<CsACNManager> sacn;
};
