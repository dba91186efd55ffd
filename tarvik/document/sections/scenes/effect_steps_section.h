#pragma once

#include <functional>
#include <memory>

#include "tarvik/model/forward.h"

class CFixtureIds;
class ShowContent;

// Steps that an effect made: the file holds the effect, and reading it makes them again. The cursor is on the element
// "VNStep" and stays there.

/// `step`: the first one of the effect.
void WriteEffectStep(CTarvikFile &file, const CStepRenderer &step, const std::function<void()> &breathe);
/// Adds the steps to the scene; none for an effect that is unknown or has lost its matrix.
void ReadEffectStep(CTarvikFile &file, CScene &scene, const ShowContent &content, const CFixtureIds &fixtures);

/// "VNStepFixts" below the current element: the levels of fixtures and single channels, into an empty step.
void ReadStepFixtures(CTarvikFile &file, CStepRenderer &step, const CFixtureIds &fixtures);

/// "VNEffect" below the current element, with the parameters alone. Null, and the cursor stays, for none or an unknown
/// one; else it ends on "VNEffect".
std::unique_ptr<CEffect> ReadEffect(CTarvikFile &file);

// The fixtures and heads that an effect plays on, below its element, where the cursor is and stays.

void WriteEffectFixtures(CTarvikFile &file, const CEffect &effect, const std::function<void()> &breathe);
void ReadEffectFixtures(CTarvikFile &file, CEffect &effect, const ShowContent &content, const CFixtureIds &fixtures);
