#pragma once

#include <QColor>

/// Colour n of a skin, 0 to 63; invalid beyond. The table in the body says what each is used for.
QColor GetSkinColor(int skin, int n);
