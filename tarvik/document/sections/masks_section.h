#pragma once

#include "tarvik/model/forward.h"

class ShowContent;

// Section "VNMasks".

void WriteMasks(CTarvikFile &file, const ShowContent &content);
void ReadMasks(CTarvikFile &file, ShowContent &content);
