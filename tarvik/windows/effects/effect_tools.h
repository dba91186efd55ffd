#pragma once

#include <vector>

#include "tarvik/widgets/skin_pictures.h"

/// The buttons of the effects window that belong to the kind of effect, from left to right.
enum class EffectTool {
    ApplyToSelection,
    Open,
    Options,
    Loop,
    Select,
    Play,
    Record,
    Stop,
    SwitchDirection,
    DefaultMode,
    StartMode,
    MoveMode,
    AddMode,
    RemoveMode,
    Count
};

/// How an editor wants one of them shown.
struct EffectToolState {
    EffectTool tool;
    bool checked = false;
    bool enabled = true;
    SkinPicture icon = {};  ///< none for the tool's own
};
using EffectTools = std::vector<EffectToolState>;
