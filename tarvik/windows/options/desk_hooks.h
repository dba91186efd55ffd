#pragma once

class CTriggerSet;
class QWidget;

// What several pages ask of the desk around them.

/// The desk's windows read the settings again.
void AnnounceOptions();
bool EditCommandTrigger(CTriggerSet &triggers, QWidget *parent);
