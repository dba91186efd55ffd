#pragma once

class CMidiInManager;
class CMidiOutManager;
class QWidget;

/// Lists the MIDI ports anew and opens the wanted ones. What the MIDI system complains of is shown in a box.
void OpenMidiPorts(CMidiInManager &in, CMidiOutManager &out, QWidget *parent);
