#pragma once

#include "common/files/vn_file.h"

enum class EffectType;

/// A file that holds effects: the effect library, and the show file below it.
class CEffectsFile : public CVNFile {
public:
    CEffectsFile();

    /// Adds "VNEffect" to the current element and goes there: the attributes that follow are the effect's.
    void AddEffect(EffectType type);

    /// Adds a list to the effect, "VNEParams" for instance, and goes there.
    void AddEffectElement(std::string_view name, int count);
    /// Adds an entry to that list and goes there.
    void AddEffectParam(std::string_view name);

    /// Makes the current element the effect to which lists are added.
    void EnterEffect() { effect = CurrentElement(); }
    void SelectEffect() { GoTo(effect); }

private:
    ElementRef effect, list;
};
