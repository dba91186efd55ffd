#pragma once

#include "tarvik/document/reports.h"

class CPatchCopy;

/// False while something plays on a fixture that is to go, or while an effect is edited that would lose its fixtures or
/// their profile.
bool CanApplyPatch(const CShow &show, const CPatchCopy &patch);
/// Ends at once what plays on a fixture that is to go.
void StopWhatIsInTheWay(CShow &show, const CPatchCopy &patch);

/// Makes the show's patch what the copy says; scenes, masks and triggers follow the fixtures that move. "General" must
/// be the current group. What is new lies in the corner of the views. The copy is used up.
PatchNews ApplyPatch(CShow &show, CPatchCopy &patch);
