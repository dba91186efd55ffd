#pragma once

#include <functional>

#include "tarvik/model/forward.h"

class CFixtureIds;
class ShowContent;

// Element "VNSteps" of a scene. The cursor is on the scene's element and stays there.

/// `breathe` is called between steps.
void WriteSteps(CTarvikFile &file, const CScene &scene, const std::function<void()> &breathe);
void ReadSteps(CTarvikFile &file, CScene &scene, const ShowContent &content, const CFixtureIds &fixtures);
