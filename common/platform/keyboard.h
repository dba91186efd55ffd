#pragma once

#include <QtGlobal>

/// Whether the key is down right now, as the X server knows it; false where there is none. The code is the native one
/// of a key event. It waits for the server's answer.
bool IsKeyDown(quint32 scanCode);

/// What a key types without Shift in the user's layout with Latin letters, whichever he has switched to: an upper-case
/// letter or another ASCII character, 0 for none. Where he has no such layout, the American one counts. It waits too.
char LatinKey(quint32 scanCode);
