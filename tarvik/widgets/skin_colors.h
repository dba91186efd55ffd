#pragma once

#include <QColor>

#include "tarvik/widgets/color_names.h"

/// Names and values stand in resources/tarvik/colors.txt.
QColor GetSkinColor(int skin, SkinColor name);
