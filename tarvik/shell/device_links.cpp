/*
 * Binds the window, device manager and error icons by reference; the other methods have empty
 * bodies or return an empty string.
 */
#include "tarvik/shell/device_links.h"

#include "common/network/artnet_manager.h"

CDeviceLinks::CDeviceLinks(QWidget &mainWindow, CDeviceManager &deviceManager, CErrorIcons &errorIcons)
    : window(mainWindow), devices(deviceManager), errors(errorIcons) {}
// Defined here because the std::unique_ptr member needs the complete CArtNetManager to delete it.
CDeviceLinks::~CDeviceLinks() = default;
void CDeviceLinks::SetThread(CDmxThread &) {}
QString CDeviceLinks::ChooseNetworkInterface(const QString &, QWidget *) {
    return {};
}
void CDeviceLinks::StartArtNet(bool) {}
void CDeviceLinks::Error(int, bool) {}
void CDeviceLinks::StoreDeviceConfigs() {}
void CDeviceLinks::UpdateDmxInputState() {}
void CDeviceLinks::CreateArtNetManager() {}
void CDeviceLinks::RestartArtNet(bool) {}
void CDeviceLinks::Close() {}
void CDeviceLinks::OnArtNodeDetected() {}
