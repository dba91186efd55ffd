#pragma once

#include "common/base/connection.h"
#include "grelmo/windows/options/options_dlg.h"

struct CDeviceRecord;
class CDMXLevelsDlg;
class CVSliderWnd;
class Grelmo;

/// Opens the windows beside the docks.
class CToolWindows {
public:
    explicit CToolWindows(Grelmo &mapper) : mapper(mapper) {}

    void DmxLevels();  // opens or closes the monitor
    void ShowDimmer();
    void OnOptions() { ShowOptions(COptionsDlg::General); }
    void ShowOptionsOf(Connection connection);
    void About();

    static bool HasManual();
    void StartManual();

private:
    void ShowOptions(COptionsDlg::Row row);
    void OnPortsChanged(const CDeviceRecord &record);

    Grelmo &mapper;
    // The main window's children, from their first use on
    CDMXLevelsDlg *levels = nullptr;
    CVSliderWnd *dimmer = nullptr;
};
