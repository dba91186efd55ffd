#pragma once

#include <QTimer>
#include <vector>

#include "common/media/files/opened_ahead.h"
#include "tarvik/model/forward.h"

class CSoundPlayer;

/// The sound that a scene brings along. Only one plays at a time: that of the scene that started last. It follows once
/// its disk is awake; no light waits for that.
class CSceneSound {
public:
    explicit CSceneSound(CSoundPlayer &player);
    Q_DISABLE_COPY(CSceneSound)

    void Start(const CScene &scene);  // nothing when its file doesn't exist
    void End(const CScene &scene);    // nothing when another one plays
    void Stop();
    bool Plays(const CScene &scene) const { return playing == &scene; }

private:
    struct Waiting {
        const CScene *scene;
        QString file;
    };

    void Open();
    void Drop(const CScene &scene);

    // Scenes are only compared: they may be gone.
    CSoundPlayer &player;
    const CScene *playing = nullptr;
    std::vector<Waiting> waiting;  // for the disk, the last one first: its file may not exist
    COpenedAhead<bool> look;       // whether it does
    bool isThere = false;
    QTimer timer;
};
