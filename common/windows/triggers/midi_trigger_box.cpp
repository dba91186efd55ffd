/*
 * Lets the user choose the MIDI message that a set waits for or sends, with one class for both
 * directions. ShowKind fills the fields from a stored copy of the message, Learn puts a received
 * one in their place, and Result turns them back into a message. The low field has two uses: the
 * start of a controller's range, or the velocity of a note that is sent. Channels count from 0 in
 * the message and from 1 on screen.
 */
#include "common/windows/triggers/midi_trigger_box.h"

#include <QButtonGroup>
#include <QCheckBox>
#include <QGridLayout>
#include <QLabel>

#include "common/base/texts.h"
#include "common/widgets/numbers/number_box.h"
#include "common/windows/triggers/following_box.h"

CMidiTriggerBox::CMidiTriggerBox(const CTriggerSet &set, Direction direction)
    : CTriggerKindBox(Translate(Text::MidiTrigger),
                      {Text::NoMidiTrigger, Text::MidiNote, Text::MidiCtrlChange, Text::MidiProgChange}),
      trigger(direction == In ? set.midiIn : set.midiOut),
      unset(set.Unset().midiIn),
      direction(direction),
      channel(AddNumber(Text::Channel, 1, 16)),
      number(AddNumber(Text::Value, 0, 127)),
      low(new CNumberBox),
      high(nullptr),
      lowLabel(AddField(Text::Min, low)) {
    // Low is made by hand because its label is needed later, when Min turns into Velocity. Max is
    // added only now so that it comes after Min.
    low->setRange(0, 127);
    high = AddNumber(Text::Max, 0, 127);

    const bool hasFeedBack = direction == In && set.hasOutput;
    grid->addWidget(NewTriggerPicture(Pic::MidiPlug), 0, 0, hasFeedBack ? 3 : 4, 1);
    int row = 4;
    if (direction == In) {
        feedBack = new QCheckBox(Translate(Text::Feedback));
        feedBack->setChecked(set.midiFeedBack);
        grid->addWidget(feedBack, 3, 0);
        feedBack->setVisible(hasFeedBack);
        autoRelease = new QCheckBox(Translate(Text::MidiAutoRelease));
        autoRelease->setChecked(trigger.autoRelease);
        grid->addWidget(autoRelease, row++, 0, 1, 4);
        autoRelease->setVisible(!set.valueTrigger);
    }
    if (set.inList) {
        following = new CFollowingBox(set.listIndex, true);
        grid->addWidget(following, row, 1, 1, 3);
    }
    Choose(trigger.kind);
    // Comes last, since choosing a kind fills the fields that this has to empty.
    if (direction == Out && set.midiFeedBack) {
        SetEditable(false);
    }
}

void CMidiTriggerBox::ShowKind(int kind) {
    using Number = std::optional<int>;
    const bool isSet = kind != CMidiTrigger::None;
    const bool isRange = kind == CMidiTrigger::Controller;
    const bool isVelocity = direction == Out && kind == CMidiTrigger::Note;

    Show(channel, isSet ? Number(trigger.channel + 1) : std::nullopt);
    Show(number, isSet ? Number(trigger.number) : std::nullopt);
    // A stored velocity of 0 is shown as 1, because MIDI takes a note-on with velocity 0 for a
    // note-off.
    Show(low, isRange ? Number(trigger.low) : isVelocity ? Number(qMax(1, int(trigger.low))) : std::nullopt);
    Show(high, isRange ? Number(trigger.high) : std::nullopt);
    lowLabel->setText(TriggerLabelText(isVelocity ? Text::Velocity : Text::Min));
    if (autoRelease) {
        autoRelease->setEnabled(kind == CMidiTrigger::Note);
    }
}

void CMidiTriggerBox::Learn(int kind, int learnedChannel, int learnedNumber) {
    // Choosing the same kind again would put the stored low and high back over what the user
    // typed.
    if (kind != Kind()) {
        Choose(kind);
    }
    channel->setValue(learnedChannel + 1);
    number->setValue(learnedNumber);
}

void CMidiTriggerBox::SetEditable(bool on) {
    for (QAbstractButton *kind : kinds->buttons()) {
        kind->setEnabled(on);
    }
    if (on) {
        Choose(Kind());
    } else {
        for (QSpinBox *field : {channel, number, low, high}) {
            Show(field, std::nullopt);
        }
    }
    if (following) {
        following->SetEditable(on);
    }
}

CMidiTrigger CMidiTriggerBox::Result() const {
    const int kind = Kind();
    if (kind == CMidiTrigger::None) {
        return unset;
    }
    // What the chosen kind doesn't use stays as stored: a program change keeps its low and high.
    CMidiTrigger result = trigger;
    result.kind = kind;
    result.channel = quint8(channel->value() - 1);
    result.number = quint8(number->value());
    if (kind == CMidiTrigger::Controller) {
        // A range from 80 to 20 gives the unset message, one from 20 to 20 counts.
        if (high->value() < low->value()) {
            return unset;
        }
        result.low = quint8(low->value());
        result.high = quint8(high->value());
    } else if (kind == CMidiTrigger::Note && direction == Out) {
        result.low = quint8(low->value());
    } else if (kind == CMidiTrigger::Note) {
        result.autoRelease = autoRelease->isChecked();
    }
    return result;
}
