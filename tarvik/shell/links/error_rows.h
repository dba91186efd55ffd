#pragma once

#include "common/windows/shell/error_icons.h"

/// The desk's error icons. They show only while their connection fails.
std::vector<CErrorIcons::Row> DeskErrorRows();
