#pragma once

#include <functional>

#include "tarvik/model/forward.h"

class ShowContent;

// Section "VNPatch": profiles, matrices and fixtures.

void WritePatch(CTarvikFile &file, const ShowContent &content, const std::function<void()> &breathe);

/// The same section for the 3D view, in a document of its own. Clears the fixtures' `updated` flags.
void Write3DPatch(CTarvikFile &file, ShowContent &content);

/// Reads shows of the light edition, too. False when a fixture lies beyond the desk's universes. The settings then ask
/// for more, from the next start on.
bool ReadPatch(CTarvikFile &file, ShowContent &content);
