#pragma once

#include "common/windows/options/commands_page.h"

// The pages that are only a table of what the mapper has.

COptionPage *NewCommandsPage();
COptionPage *NewLockPage();

/// The page of sound and MIDI has them too.
CommandGroup BeatCommands();
bool EditCommandTrigger(CTriggerSet &triggers, QWidget *parent);
