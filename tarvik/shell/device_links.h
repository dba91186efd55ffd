/*
 * Declares the object that holds the Art-Net manager and refers to the window, devices and error
 * icons it works with. The manager is owned here; the three references must outlive the object.
 */
#pragma once

#include <QObject>
#include <memory>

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
    // Not defaulted in the header, where CArtNetManager is only forward declared.
    ~CDeviceLinks() override;

    /// Before Art-Net can start.
    void SetThread(CDmxThread &thread);

    QString ChooseNetworkInterface(const QString &title, QWidget *parent) override;
    void StartArtNet(bool poll) override;
    void Error(int type, bool on) override;

    void StoreDeviceConfigs();
    void UpdateDmxInputState();
    void CreateArtNetManager();
    void RestartArtNet(bool poll);
    // Null while there is no manager, so callers must check. Ownership stays here.
    CArtNetManager *ArtNet() const { return artNet.get(); }
    void Close();

signals:
    void artNodeDetected();  // a change of the node list was processed

private:
    void OnArtNodeDetected();

    QWidget &window;
    CDeviceManager &devices;
    CErrorIcons &errors;
    CDmxThread *thread = nullptr;
    std::unique_ptr<CArtNetManager> artNet;
    bool startedByUser = false;
};
