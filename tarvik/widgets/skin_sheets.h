#pragma once

#include <QString>

/// Style sheet n of a skin, 0 to 11; empty beyond. Widgets need one where Qt's own parts have to take the skin's
/// colours.
QString GetSkinSheet(int skin, int n);
