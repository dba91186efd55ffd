/*
 * Gives the live and scene controls empty bodies: a call returns at once, reads none of its
 * arguments and changes neither show nor desk.
 */
#include "tarvik/shell/live_controls.h"

void CLiveControls::SetBlackOut(bool, bool) {}
void CLiveControls::SetBeamOn(bool, bool) {}
void CLiveControls::SetPause(bool, bool) {}
void CLiveControls::SetDimmer(int, bool) {}
void CLiveControls::SetSpeed(int, bool) {}
void CLiveControls::SetPhasing(int) {}
void CLiveControls::SetLiveColorOn(bool) {}
void CLiveControls::SetLiveColor(int, int, int) {}
void CLiveControls::SetLiveWhite(int) {}
// The scene is taken by reference but stays as it is.
void CLiveControls::SetScenePause(CScene &, bool) {}
void CLiveControls::SetSceneBlackOut(CScene &, bool) {}
void CLiveControls::SetSceneBeamOn(CScene &, bool) {}
void CLiveControls::SetSceneSpeed(CScene &, int) {}
void CLiveControls::SetSceneDimmer(CScene &, int) {}
void CLiveControls::SetScenePhasing(CScene &, int) {}
