#pragma once

#include "common/windows/levels/levels_dlg.h"
#include "grelmo/windows/mapper_window.h"

/// The levels that go out on one universe. It edits nothing.
class CDMXLevelsDlg : public CLevelsDlg, public CMapperWindow {
public:
    explicit CDMXLevelsDlg(QWidget *mainWindow);

    void TimerTick(int /*elapsedMs*/) override { RefreshLevels(); }

private:
    void RefreshLevels();
};
