#pragma once

/// Lets the calling thread run before all ordinary threads of the machine, for work that is short and must be on time.
/// Where the user may not do that, nothing changes.
void RunBeforeOthers();
