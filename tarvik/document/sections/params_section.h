#pragma once

#include "tarvik/model/forward.h"

class ShowContent;

// Section "VNParams": the settings of the show, position presets, Art-Net nodes and live levels.

void WriteParams(CTarvikFile &file, const CShow &show);
void ReadParams(CTarvikFile &file, ShowContent &content);  // after patch and pages, which it refers to
