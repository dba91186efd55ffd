#include "tarvik/document/playing/scene_sound.h"

#include <QtCore/QFileInfo>

#include "common/media/sound_player.h"
#include "tarvik/model/scenes/scene.h"

void CSceneSound::Start(const CScene &scene) {
    OLSoundPlayer &sound = player.BackEnd();
    if (!QFileInfo(scene.soundFile).isFile() || !sound.Load(scene.soundFile)) {
        return;
    }
    sound.Play();
    playing = &scene;
}

void CSceneSound::Stop() {
    player.BackEnd().Stop();
    playing = nullptr;
}
