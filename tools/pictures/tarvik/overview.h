#pragma once

#include <QString>

/// For whoever draws: the icons of each strip beside each other, numbered, on the grounds of each skin, at their size
/// and enlarged. "overview_16.png" and so on.
void DrawOverviews(const QString &pictures, const QString &folder);
