#pragma once

#include <QString>

class CProfilePreset;

/// Sets the type, name, picture and details of a new preset from the word that an old text profile has for it, such as
/// "gobo3_rotate" or "light_blue". The type stays undefined for an unknown word.
void GuessPreset(const QString &word, int channelType, CProfilePreset &preset);
