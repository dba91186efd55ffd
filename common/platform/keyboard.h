#pragma once

#include <QtGlobal>

/// Whether the key is down right now, as the X server knows it; false where there is none. The code is the native one
/// of a key event. It waits for the server's answer.
bool IsKeyDown(quint32 scanCode);
