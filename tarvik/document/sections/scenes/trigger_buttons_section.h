#pragma once

#include "tarvik/model/forward.h"

class ShowContent;

// Element "VNTriggerButtons" of a page. The cursor is on the page's element and stays there.

void WriteTriggerButtons(CTarvikFile &file, const CPage &page);
void ReadTriggerButtons(CTarvikFile &file, CPage &page);

/// Finds the scenes and buttons that buttons act on, once all pages are read. Links that name nothing go.
void ResolveTriggerButtonRefs(ShowContent &content);
