#pragma once

#include "tarvik/model/forward.h"

class ShowContent;

// Shows of the light edition. The desk reads them and never writes them. Their patch is read by ReadPatch.

bool IsLightShow(CTarvikFile &file);  // whatever it is called

void ReadLightScenes(CTarvikFile &file, ShowContent &content);  // scenes and programs; after the patch
void ReadLightParams(CTarvikFile &file, ShowContent &content);  // after the scenes
