#pragma once

#include "common/base/connection.h"
#include "grelmo/project/output/frames.h"
#include "grelmo/windows/mapper_window.h"
#include "grelmo/windows/options/options_dlg.h"

struct CDeviceRecord;
class CDMXLevelsDlg;
class CVSliderWnd;
class Grelmo;

/// Opens the windows beside the docks. The button of the dimmer tells when the stage is dark because of it.
class CToolWindows : public CMapperWindow {
public:
    explicit CToolWindows(Grelmo &mapper) : mapper(mapper) {}

    void DmxLevels();  // opens or closes the monitor
    void ShowDimmer();
    void OnOptions() { ShowOptions(COptionsDlg::General); }
    void ShowOptionsOf(Connection connection);
    void About();

    static bool HasManual();
    void StartManual();

    void TimerTick(int elapsedMs) override;

private:
    void ShowOptions(COptionsDlg::Row row);
    void OnPortsChanged(const CDeviceRecord &record);

    Grelmo &mapper;
    // The main window's children, from their first use on
    CDMXLevelsDlg *levels = nullptr;
    CVSliderWnd *dimmer = nullptr;
    int shownDimmer = kFullIntensity;  // on its button
};
