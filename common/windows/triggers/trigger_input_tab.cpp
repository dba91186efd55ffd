/*
 * Stacks the MIDI, serial and DMX boxes, which the constructor fills from the set, and writes what
 * they hold back into a set with Apply.
 */
#include "common/windows/triggers/trigger_input_tab.h"

#include <QCheckBox>
#include <QLineEdit>
#include <QVBoxLayout>

#include "common/windows/triggers/dmx_trigger_box.h"
#include "common/windows/triggers/midi_trigger_box.h"
#include "common/windows/triggers/serial_text_box.h"

CTriggerInputTab::CTriggerInputTab(const CTriggerSet &set, const TriggerSurroundings &surroundings)
    : midi(new CMidiTriggerBox(set, CMidiTriggerBox::In)),
      serial(new CSerialTextBox(set.rs232In)),
      dmx(new CDmxTriggerBox(set, surroundings)) {
    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(4, 4, 4, 4);
    column->addWidget(midi);
    column->addWidget(serial);
    column->addWidget(dmx);
    serial->setVisible(!set.valueTrigger);  // a text has no level
    column->addStretch();
}

// The serial box is read even while it is hidden, so it has to hold the set's text from the
// constructor on.
void CTriggerInputTab::Apply(CTriggerSet &set) const {
    set.midiIn = midi->Result();
    set.midiFeedBack = midi->feedBack->isChecked();
    set.rs232In = serial->text->text();
    set.dmxIn = dmx->Result();
}
