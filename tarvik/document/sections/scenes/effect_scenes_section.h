#pragma once

#include "tarvik/model/forward.h"

class ShowContent;

// Section "VNEffScenes".

void WriteEffectScenes(CTarvikFile &file, const ShowContent &content);
void ReadEffectScenes(CTarvikFile &file, ShowContent &content);  // after patch and groups
