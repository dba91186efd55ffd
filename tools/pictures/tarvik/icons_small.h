/*
 * Shares the three small icon lists with the table of strips.
 */
#pragma once

#include "tools/pictures/tarvik/icons.h"

extern const std::vector<Icon> kIcons16;
extern const std::vector<Icon> kIcons24;
extern const std::vector<Icon> kIcons32;
