#pragma once

#include "common/windows/levels/dmx_levels_wnd.h"
#include "common/windows/levels/levels_dlg.h"
#include "tarvik/model/forward.h"
#include "tarvik/windows/desk_window.h"

/// The desk's monitor: what leaves in one universe, and by the colour of each channel's number what drives it. A press
/// on a channel keeps live levels away from it, or lets them through again.
class CDMXLevelsDlg : public CLevelsDlg, public CDeskWindow {
public:
    explicit CDMXLevelsDlg(QWidget *mainWindow);

    /// An interface has merged its input into a universe: these levels left, and are shown for as long as more come.
    void OnUniverseMerged(int universe, const Levels &levels);

    void TimerTick(int elapsedMs) override;

private:
    void CreateLayout();
    void RefreshLevels();
    CDMXLevelsWnd::Marks GetMarks() const;

    Levels merged{};
    int mergedMsLeft = 0;
};
