/*
 * Shows the MIDI message and the serial text that a set sends, filled in by the constructor, and
 * writes both back with Apply.
 */
#include "common/windows/triggers/trigger_output_tab.h"

#include <QLineEdit>
#include <QVBoxLayout>

#include "common/windows/triggers/midi_trigger_box.h"
#include "common/windows/triggers/serial_text_box.h"

CTriggerOutputTab::CTriggerOutputTab(const CTriggerSet &set)
    : midi(new CMidiTriggerBox(set, CMidiTriggerBox::Out)), serial(new CSerialTextBox(set.rs232Out)) {
    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(4, 4, 4, 4);
    column->addWidget(midi);
    column->addWidget(serial);
    // As on the input tab, a set with a value trigger offers no text.
    serial->setVisible(!set.valueTrigger);
    column->addStretch();
}

void CTriggerOutputTab::Apply(CTriggerSet &set) const {
    set.midiOut = midi->Result();
    set.rs232Out = serial->text->text();
}
