#pragma once

#include "tarvik/engine/3d_manager.h"
#include "tarvik/windows/main_wnd.h"

class CDeviceLinks;
class CMainActions;
class CTicker;

/// Starts the external visualiser, sends it the patch and feeds it the output levels.
class CVisualiserLink : public QObject, public SwitchedLink {
    Q_OBJECT

public:
    CVisualiserLink(CDeviceLinks &links, CMainActions &actions, CTicker &ticker);

    void Start3DLink();
    void Stop3DLink();
    void On3DLink();  // one or the other
    bool IsRunning() const override { return isOn; }
    void SetRunning(bool on) override { on ? Start3DLink() : Stop3DLink(); }

    /// Also after another show was opened, or the patch changed.
    void Send3DPatch();

private:
    void FeedLevels(bool on);

    CDeviceLinks &links;
    CMainActions &actions;
    CTicker &ticker;
    C3DManager manager;
    bool isOn = false;
};
