#pragma once

#include <QObject>
#include <functional>
#include <memory>

#include "common/base/texts.h"
#include "common/network/address_watch.h"
#include "common/windows/devices/network_choice.h"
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

    /// A link that needs one of the computer's network interfaces.
    struct Link {
        QString &address;  // in the settings
        Text title;
        Connection connection;
        std::function<void(bool isOpen)> changed = {};  // since its address has appeared or gone
    };
    /// Opens it at its address. When that fails, the user chooses another one. The error icons know the result, unless
    /// the user cancelled. From then on it follows its address, unless nobody
    /// wants to know, until StopFollowing.
    LinkState OpenLink(const Link &link, const std::function<bool(const QString &address)> &open);

    void StopFollowing(Connection connection) { addresses.Forget(connection); }

    void StoreDeviceConfigs();
    /// Starts Art-Net for its input, unless that was tried before.
    void UpdateDmxInputState();
    void CreateArtNetManager();
    /// When the desk starts, not the user.
    void RestartArtNet(bool poll);
    void Close();

    // Art-Net nodes go with the show.
    void TakeShowNodes();
    void StoreShowNodes();

signals:
    void artNodeDetected();  // a change of the node list was processed

private:
    void FindNodes();
    void OnArtNodeDetected();

    QWidget &window;
    CDeviceManager &devices;
    CErrorIcons &errors;
    CDmxThread *thread = nullptr;
    CAddressWatch addresses;
    std::unique_ptr<CArtNetManager> artNet;
    bool startedByUser = false, wasStarted = false;
};
