#pragma once

#include <QChar>

/// Whether the key is down right now, as the X server knows it; false where there is none. The code is the native one
/// of a key event. It waits for the server's answer.
bool IsKeyDown(quint32 scanCode);

/// A letter of Greek, Russian and the like.
bool IsOfOtherScript(QChar letter);

/// What a key types without Shift in the user's layout with Latin letters, or in the one of another script, whichever
/// he has switched to: a capital letter or another character, null for none. Where no layout is Latin, the American one
/// counts. It waits too.
QChar KeyOfScript(quint32 scanCode, bool isLatin);
