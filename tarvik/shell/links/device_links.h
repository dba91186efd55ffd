#pragma once

#include <QObject>
#include <memory>

#include "common/windows/devices/network_links.h"
#include "tarvik/windows/main_wnd.h"

class CArtNetManager;
class CDeviceManager;
class CDmxThread;
class CErrorIcons;

/// The main window's side of interfaces and Art-Net.
class CDeviceLinks : public QObject, public DeviceLinks {
    Q_OBJECT

public:
    CDeviceLinks(QWidget &window, CDeviceManager &devices, CErrorIcons &errors);
    ~CDeviceLinks() override;

    /// Before Art-Net can start.
    void SetThread(CDmxThread &thread);

    void StartArtNet(bool poll) override;
    CArtNetManager *ArtNet() const override { return artNet.get(); }
    void ArtNetInputSwitched() override;
    void PortsChanged(const CDeviceRecord &record) override;
    void Error(Connection connection, bool on) override;

    void StoreDeviceConfigs();
    /// Starts Art-Net for its input, unless that was tried before.
    void UpdateDmxInputState();
    void CreateArtNetManager();
    /// When the desk starts, not the user.
    void RestartArtNet(bool poll);
    void Close();

    CNetworkLinks network;  ///< also for the desk's other links

    // Art-Net nodes go with the show.
    void TakeShowNodes();
    void StoreShowNodes();

private:
    void FindNodes(bool anew);
    void OnArtNodeDetected();
    void ShowMissingNodes();

    CDeviceManager &devices;
    CErrorIcons &errors;
    CDmxThread *thread = nullptr;
    std::unique_ptr<CArtNetManager> artNet;
    bool startedByUser = false, wasStarted = false;
};
