#pragma once

#include <memory>

#include "tarvik/shell/triggers/trigger_editing.h"

/// The trigger dialog with the settings and the input of the desk.
std::unique_ptr<TriggerDialog> MakeTriggerDialog(CTriggerSet &set, QWidget *parent);
