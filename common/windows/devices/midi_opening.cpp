/*
 * Opens the inputs and then the outputs, even when the inputs fail; when both complain, the box
 * shows only the inputs' text.
 */
#include "common/windows/devices/midi_opening.h"

#include "common/midi/midi_in_manager.h"
#include "common/midi/midi_out_manager.h"
#include "common/widgets/modal_boxes.h"

void OpenMidiPorts(CMidiInManager &in, CMidiOutManager &out, QWidget *parent) {
    QString inError, outError;
    in.OpenDevices(&inError);
    out.OpenDevices(&outError);
    if (!inError.isEmpty() || !outError.isEmpty()) {
        ShowError(parent, QStringLiteral("Error. Aborting"), inError.isEmpty() ? outError : inError);
    }
}
