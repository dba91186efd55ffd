#pragma once

#include "tarvik/model/forward.h"

struct TimeLineParts;

// While a time line records, what the user starts and stops on the pages becomes blocks at its cursor. Otherwise these
// do nothing.

void RecordSceneStart(TimeLineParts &parts, CPage &page, CScene &scene);
void RecordSceneStop(TimeLineParts &parts, const CScene &scene);
/// What still plays then lasts as long as its scene does by itself.
void EndRecording(TimeLineParts &parts);
