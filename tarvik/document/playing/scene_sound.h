#pragma once

#include "tarvik/model/forward.h"

class CSoundPlayer;

/// The sound that a scene brings along. Only one plays at a time: that of the scene that started last.
class CSceneSound {
public:
    explicit CSceneSound(CSoundPlayer &player) : player(player) {}
    Q_DISABLE_COPY(CSceneSound)

    void Start(const CScene &scene);  // nothing when its file doesn't exist
    void Stop();
    bool Plays(const CScene &scene) const { return playing == &scene; }

private:
    CSoundPlayer &player;
    const CScene *playing = nullptr;  // only compared: it may be gone
};
