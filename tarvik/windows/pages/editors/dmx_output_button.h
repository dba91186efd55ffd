#pragma once

#include "tarvik/widgets/panels/skin_tool_bar.h"

/// Switches whether edited levels reach the DMX output, and blinks while they don't.
class CDmxOutputButton : public CSkinButton {
    Q_OBJECT

public:
    CDmxOutputButton();

    /// Reads the switch again, which the edit mode and other editors change too.
    void Refresh();
    void Tick(int elapsedMs);

signals:
    void refreshed(bool isOn);  ///< the editor turns red while it is off

private:
    int blinkMs = 0;
    bool isLit = false;
};
