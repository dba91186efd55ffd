/*
 * Weak playback bodies: Start refuses and ComputeDuration leaves the duration alone.
 */
#include "tarvik/model/scene_playback.h"

// See unfinished_pages.cpp.

__attribute__((weak)) bool CScenePlayback::Start(int, int, StartFlags) {
    return false;
}
__attribute__((weak)) void CScenePlayback::ComputeDuration() {}
