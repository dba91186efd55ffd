#pragma once

#include "tarvik/model/forward.h"

class ShowContent;

// Element "VNSteps" of a scene. The cursor is on the scene's element and stays there.

void WriteSteps(CTarvikFile &file, const CScene &scene);
void ReadSteps(CTarvikFile &file, CScene &scene, const ShowContent &content);

// The fixtures and heads that an effect plays on, below the effect's element, where the cursor is.

void WriteEffectFixtures(CTarvikFile &file, const CEffect &effect);
void ReadEffectFixtures(CTarvikFile &file, CEffect &effect, const ShowContent &content);
