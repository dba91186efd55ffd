#pragma once

#include "tarvik/model/forward.h"

class ShowContent;

// Section "VNFadingButs".

void WriteFadingButtons(CTarvikFile &file, const ShowContent &content);
void ReadFadingButtons(CTarvikFile &file, ShowContent &content);  // after the pages
