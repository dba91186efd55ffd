#pragma once

#include "tarvik/model/forward.h"

class ShowContent;

// Section "VNGroups": the groups with their views, selection, sub-groups and preset controls.

void WriteGroups(CTarvikFile &file, const ShowContent &content);
void ReadGroups(CTarvikFile &file, ShowContent &content);  // after the patch
