#pragma once

#include "common/base/color_math.h"

/// The colours that users save beside the pickers; kept in the settings. Number 0 to 15.
constexpr int kSavedColors = 16;
Rgbw GetSavedColor(int n);
void SaveColor(int n, const Rgbw &color);
