#pragma once

#include "tarvik/model/forward.h"

// What the scene editor does to the steps of a scene. A row is a step, or a run of steps that one effect made; new
// steps go behind it, or to the start for -1. The caller recomputes the scene's lengths.

/// A step without any length would never be seen: it holds for the shortest time instead.
void SetStepTimes(CStepRenderer &step, int fade, int wait);

/// Into the show's clipboard, with their effects and the channels that the scene controls.
void CopySelectedSteps(const CScene &scene);
void PasteCopiedSteps(CScene &scene, int row);
void InsertStepsOf(const CScene &source, CScene &scene, int row);

/// The selected steps forget the effects that made them.
void DetachSelectedSteps(CScene &scene);
/// Over what the selected steps hold.
void CopyLiveToSelectedSteps(CScene &scene);
