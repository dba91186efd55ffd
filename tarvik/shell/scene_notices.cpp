/*
 * Each notice takes its page and its scene or button, and returns without acting.
 */
#include "tarvik/shell/scene_notices.h"

void CSceneNotices::SceneStarted(CPage &, CScene &) {}
void CSceneNotices::SceneEnding(CPage &, CScene &) {}
void CSceneNotices::SceneEnded(CPage &, CScene &) {}
void CSceneNotices::CommandRun(CPage &, CTriggerButtonData &, bool) {}
