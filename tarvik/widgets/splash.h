#pragma once

#include <QString>

/// Writes what is being done on the splash screen, which the first call opens. Shows at once: callers are busy.
void ShowSplashMessage(const QString &text);
void CloseSplash();
