/*
 * Keeps the device links, the actions and the window by reference. The start, stop and send
 * methods have empty bodies, so the link's state stays as constructed.
 */
#include "tarvik/shell/visualiser_link.h"

CVisualiserLink::CVisualiserLink(CDeviceLinks &deviceLinks, CMainActions &mainActions, QWidget &mainWindow)
    : links(deviceLinks), actions(mainActions), window(mainWindow) {}
CVisualiserLink::~CVisualiserLink() = default;
void CVisualiserLink::Start3DLink() {}
void CVisualiserLink::Stop3DLink() {}
void CVisualiserLink::On3DLink() {}
void CVisualiserLink::Send3DPatch() {}
void CVisualiserLink::SendLevels(int, const Levels &) {}
