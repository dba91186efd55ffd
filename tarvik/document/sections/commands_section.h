#pragma once

#include "tarvik/model/forward.h"

class ShowContent;

// Section "VNCommands": the live commands window and the custom channels.

void WriteCommands(CTarvikFile &file, const ShowContent &content);
void ReadCommands(CTarvikFile &file, ShowContent &content);  // after the pages
