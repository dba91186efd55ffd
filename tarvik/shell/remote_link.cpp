/*
 * Keeps the references it is built with; starting, stopping, sending and ticking do nothing, and
 * the queries return default values.
 */
#include "tarvik/shell/remote_link.h"

CRemoteLink::CRemoteLink(CDeskWindows &deskWindows, CDeviceLinks &deviceLinks, CMainActions &mainActions,
                         QWidget &mainWindow)
    : windows(deskWindows), links(deviceLinks), actions(mainActions), window(mainWindow) {}
CRemoteLink::~CRemoteLink() = default;
void CRemoteLink::StartSpServer() {}
void CRemoteLink::StopSpServer() {}
void CRemoteLink::OnSpServer() {}
void CRemoteLink::SendCommands() {}
void CRemoteLink::SendColor() {}
void CRemoteLink::Tick() {}
// The list is empty, as are those of triggers and held channels.
QVector<SpScene> CRemoteLink::Scenes() {
    return {};
}
QVector<SpScene> CRemoteLink::Triggers() {
    return {};
}
SpColor CRemoteLink::Color() {
    return {};
}
SpCommand CRemoteLink::Command() {
    return {};
}
QVector<SpChannel> CRemoteLink::HeldChannels() {
    return {};
}
bool CRemoteLink::HasPages() {
    // Empty braces make a bool false.
    return {};
}
