#pragma once

#include <functional>

#include "tarvik/model/forward.h"

class ShowContent;

// Section "VNPages": the pages with their scenes and trigger buttons.

/// Numbers pages and scenes first; the sections after this one rely on it. `breathe` is called between scenes and
/// steps.
void WritePages(CTarvikFile &file, ShowContent &content, const std::function<void()> &breathe);
void ReadPages(CTarvikFile &file, ShowContent &content);  // after masks and patch
