#pragma once

#include "tarvik/model/forward.h"

class ShowContent;

// Element "VNScene" without its steps. The cursor is on the element and stays there.

void WriteScene(CTarvikFile &file, const CScene &scene, const CPage &page, const ShowContent &content);
void ReadScene(CTarvikFile &file, CScene &scene, const ShowContent &content);

// What scenes and effect scenes store alike.

void WriteLiveSettings(CTarvikFile &file, const CScene &scene);
void ReadLiveSettings(CTarvikFile &file, CScene &scene);
void WriteActiveChannels(CTarvikFile &file, const CScene &scene, const ShowContent &content);
void ReadActiveChannels(CTarvikFile &file, CScene &scene);
