/*
 * Accepts trigger outputs and values and does nothing with them.
 */
#include "tarvik/shell/trigger_output.h"

void CTriggerOutput::SendTriggerOutput(const CTriggerSet &, bool) {}
void CTriggerOutput::SendTriggerValue(const CTriggerSet &, int, int, int) {}
