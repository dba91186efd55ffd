/*
 * The bodies are empty: a call returns at once and changes nothing.
 */
#include "tarvik/shell/scene_adder.h"

void CSceneAdder::AddScene() {}
void CSceneAdder::AddTrigger() {}
void CSceneAdder::ConvertEffectToScene(CPage &, CEffectScene &) {}
