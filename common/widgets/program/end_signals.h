#pragma once

#include <functional>

/// Whoever ends the program from outside (the system that shuts down, a terminal) closes its windows as their crosses
/// do: in order, and with a question if work would be lost. Where nobody answers, all of them go. Call it once.
void CloseWindowsOnEndSignals();
/// What comes before any question, since the screen may go at the same moment, and the program with it.
void SetRescue(std::function<void()> rescue);
/// Whether the windows are being closed for that reason. Nobody may be there then who knows a password.
bool IsToldToEnd();
/// Property of a dialog that can't close yet since something is being written: the program ends after it.
inline constexpr char kIsWriting[] = "isWriting";
