#pragma once

#include "common/base/tick_timer.h"

class CSceneEditing;
class Grelmo;

/// The mapper's heartbeat: all that happens every 25 ms, in its order. The light comes first, the views after it.
class CTickRunner {
public:
    explicit CTickRunner(Grelmo &mapper) : mapper(mapper), timer([this](int elapsedMs) { Tick(elapsedMs); }) {}

    void Start() { timer.Start(); }
    void Stop() { timer.Stop(); }
    /// For whoever works longer than a tick: runs one if it is due.
    void Breathe() { timer.Breathe(); }

    void Tick(int elapsedMs);

    CSceneEditing *sceneEditing = nullptr;  // not owned; while its editor is open, that plays in place of the project

private:
    Grelmo &mapper;
    CTickTimer timer;
};
