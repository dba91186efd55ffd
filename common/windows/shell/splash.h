#pragma once

#include <QString>

void SetSplashPicture(const QString &path);
/// Writes what is being done on the splash screen, which the first call opens. Shows at once, since callers are busy,
/// and lets nothing else happen meanwhile.
void ShowSplashMessage(const QString &text);
void CloseSplash();
