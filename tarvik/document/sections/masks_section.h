#pragma once

#include "tarvik/model/forward.h"

class ShowContent;

// Section "VNMasks".

void WriteMasks(CTarvikFile &file, const ShowContent &content);
void ReadMasks(CTarvikFile &file, ShowContent &content);

// Channels with levels, each an element below the current one, which stays current.

void WriteChannels(CTarvikFile &file, const char *element, const std::vector<Mask::Channel> &channels);
void ReadChannels(CTarvikFile &file, const char *element, std::vector<Mask::Channel> &channels,
                  const ShowContent &content);
