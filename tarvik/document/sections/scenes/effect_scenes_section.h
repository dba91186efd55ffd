#pragma once

#include <functional>

#include "tarvik/model/forward.h"

class ShowContent;

// Section "VNEffScenes".

void WriteEffectScenes(CTarvikFile &file, const ShowContent &content, const std::function<void()> &breathe);
void ReadEffectScenes(CTarvikFile &file, ShowContent &content);  // after patch and groups
