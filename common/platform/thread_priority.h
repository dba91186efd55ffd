#pragma once

/// Lets the calling thread run before all ordinary threads of the machine, for work that is short and must be on time.
/// Where the user may not do that, nothing changes.
void RunBeforeOthers();
/// Lets the calling thread, and those that it starts, wait where all others of the machine have enough to do.
void RunAfterOthers();
