#pragma once

#include <QtCore/QStringList>

#include "tarvik/model/forward.h"

class ShowContent;

// Section "VNTimeShow": the time lines.

void WriteTimeShow(CTarvikFile &file, const ShowContent &content);
void ReadTimeShow(CTarvikFile &file, ShowContent &content);  // after the pages

/// Adds the time lines of another show, or puts them in the place of those that are there. Their blocks play this
/// show's scenes of the same names. Returns the names that it doesn't have: what has their numbers plays instead.
QStringList ImportTimeShow(CTarvikFile &file, ShowContent &content, bool append);
