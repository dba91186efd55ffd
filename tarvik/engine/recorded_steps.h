#pragma once

#include "common/devices/device_record.h"
#include "tarvik/engine/dmx_recorder.h"

/// What the settings want recorded: the universes of the Art-Net input when that is on, else those that the interfaces
/// take in.
RecordPlan MakeRecordPlan(const CAppSettings &settings, const QList<DeviceRef> &interfaces, int universeCount);

/// Adds them to the scene, with the levels of the fixtures that are patched there. `timeAsFade`: the steps fade for
/// their time, else they wait.
void AddRecordedSteps(CScene &scene, const std::vector<RecordedStep> &steps, bool timeAsFade);
