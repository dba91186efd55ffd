#pragma once

#include "tarvik/model/forward.h"

class ShowContent;

// Section "VNTimeShow": the time lines.

void WriteTimeShow(CTarvikFile &file, const ShowContent &content);
void ReadTimeShow(CTarvikFile &file, ShowContent &content);  // after the pages

/// The time lines of another show: in the place of those that are there, or each one after the end of its like.
void ImportTimeShow(CTarvikFile &file, ShowContent &content, bool append);
