#pragma once

#include <functional>

// The owner of a desk can lock parts of it with a password. Protected actions ask here first; the main window, which
// knows the locks and asks for the password, answers.

/// False when the action must not go on. Without an answer from a main window everything is allowed.
bool CheckLock(int feature);

void SetLockCheck(std::function<bool(int feature)> check);
