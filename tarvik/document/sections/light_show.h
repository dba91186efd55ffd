#pragma once

#include "tarvik/model/forward.h"

class ShowContent;

// Shows of the light edition. The desk reads them and never writes them. As in ReadPatch, false means that the show
// needs more universes.

bool ReadLightPatch(CTarvikFile &file, ShowContent &content);
void ReadLightScenes(CTarvikFile &file, ShowContent &content);  // scenes and programs; after the patch
void ReadLightParams(CTarvikFile &file, ShowContent &content);
