/*
 * Keeps references to the main window and the download manager; the methods have empty bodies, so
 * a call changes nothing.
 */
#include "tarvik/shell/tool_dialogs.h"

CToolDialogs::CToolDialogs(QWidget &mainWindow, CDownloadManager &downloadManager)
    : window(mainWindow), downloads(downloadManager) {}
void CToolDialogs::About() {}
void CToolDialogs::ShowIP() {}
void CToolDialogs::OpenManual(int) {}
void CToolDialogs::StartSorvane() {}
void CToolDialogs::UpdateSoftware() {}
void CToolDialogs::SetStandAloneLimits(const CDeviceManager &) {}
