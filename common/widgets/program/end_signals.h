#pragma once

#include <functional>

/// Whoever ends the program from outside (the system that shuts down, a terminal) has its work rescued first. Then its
/// windows close as their crosses do, in order, and the user may still call the end off. Call it once.
void CloseWindowsOnEndSignals();
/// Takes over what editors hold, and writes what is unsaved. It comes before any question, since the screen may go at
/// the same moment, and the program with it; or it has gone already.
void SetRescue(std::function<void()> rescue);
/// While that runs nobody can be asked: each question stays unanswered.
bool IsRescuing();
/// Whether the windows are being closed for that reason. Nobody may be there then who knows a password.
bool IsToldToEnd();
/// Property of a dialog that can't close yet since something is being written: the program ends after it.
inline constexpr char kIsWriting[] = "isWriting";
