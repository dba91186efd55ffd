#pragma once

#include <QPointer>
#include <memory>

#include "common/dmx/dmx_engine.h"

/// Keeps levels away from one interface, or from all, for as long as it lives. Pauses may overlap: an interface gets
/// levels again when the last one that concerns it has ended. GUI thread only.
class COutputPause {
public:
    COutputPause(DmxEngine &output, DeviceRef orAll);
    ~COutputPause() { End(); }
    Q_DISABLE_COPY(COutputPause)

    void End();  ///< before its time

private:
    QPointer<DmxEngine> engine;  // null once the pause is over
    const DeviceRef record;
};

/// CDeviceManager::Ask with the interface's output paused; the others play on. `then` runs just before the pause ends,
/// so that what it writes into the record holds for the very next frame. It also runs when the window that asked is
/// gone, and it must not wait for the user.
template <class Work, class Then>
void AskPaused(CDeviceManager &devices, DmxEngine &output, const DeviceRef &record, Work work, Then then) {
    // Ended by hand, as the last copy of a job may be dropped on the interface's thread.
    const auto pause = std::make_shared<COutputPause>(output, record);
    devices.Ask(record, work, &output, [pause, then](const auto &result) {
        then(result);
        pause->End();
    });
}
