#pragma once

#include "common/devices/device_config.h"
#include "common/widgets/form.h"

/// Edits the timing of an interface's DMX signal, in microseconds and milliseconds in place of its codes.
class CTimingBox : public QGroupBox {
public:
    CTimingBox();

    void ShowTiming(const std::optional<DmxTiming> &timing);
    /// Empty while a list shows nothing; the button is disabled then.
    std::optional<DmxTiming> Timing() const;

    QPushButton *const applyButton;

private:
    std::array<QComboBox *, 4> lists;
};
