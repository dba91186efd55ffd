/*
 * Starts the sound file of a scene once its disk answers: Start queues the scene, and a 5 ms timer
 * calls Open until the file is known to exist and the player has prepared it. The newest entry
 * goes first; if its file is missing, it is removed and the next round tries the one before. The
 * flag isThere speaks only of the last entry, so it must be cleared whenever another may become
 * last.
 */
#include "tarvik/document/playing/scene_sound.h"

#include <QtCore/QFileInfo>

#include "common/base/erase_if.h"
#include "common/media/sound_player.h"
#include "tarvik/model/scenes/scene.h"

namespace {

constexpr int kAskAgainMs = 5;

}  // namespace

CSceneSound::CSceneSound(CSoundPlayer &player) : player(player) {
    timer.setInterval(kAskAgainMs);
    QObject::connect(&timer, &QTimer::timeout, &timer, [this] { Open(); });
}

void CSceneSound::Start(const CScene &scene) {
    Drop(scene);
    waiting.push_back({&scene, scene.soundFile});
    isThere = false;
    timer.start();
    Open();
}

void CSceneSound::Open() {
    if (waiting.empty()) {
        timer.stop();
        look.Forget();
        return;
    }
    const Waiting last = waiting.back();
    const auto isFile = [file = last.file] { return QFileInfo(file).isFile(); };
    if (!isThere && !look.Prepare(last.file, isFile)) {
        return;
    }
    isThere = isThere || look.Take(last.file, isFile);
    if (!isThere) {  // the player would remember that, also when it has come
        waiting.pop_back();
        return;
    }
    OLSoundPlayer &sound = player.BackEnd();
    if (!sound.Prepare(last.file)) {
        return;
    }
    if (sound.Load(last.file)) {
        sound.Play();
        playing = last.scene;
    }
    // Older entries go too, or they would replace the newest sound later. The next timeout finds
    // the list empty and stops the timer.
    waiting.clear();
}

void CSceneSound::End(const CScene &scene) {
    Drop(scene);
    if (playing == &scene) {
        player.BackEnd().Stop();
        playing = nullptr;
    }
}

void CSceneSound::Stop() {
    waiting.clear();
    player.BackEnd().Stop();
    playing = nullptr;
}

void CSceneSound::Drop(const CScene &scene) {
    if (EraseIf(waiting, [&scene](const Waiting &entry) { return entry.scene == &scene; })) {
        isThere = false;  // another one may be the last now
    }
}
