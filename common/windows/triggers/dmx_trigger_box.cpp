/*
 * Lets the user choose, or learn from a moved fader, which DMX channel fires a trigger set.
 * ShowKind fills the fields from a stored copy of the trigger, Learn overwrites them with what
 * came in, and Result reads them back. Universes and channels count from 0 in the trigger and in
 * the fader numbers, but from 1 on screen. Learn and Follow share the fader watch, in which each
 * universe takes a block of kUniverseChannels numbers.
 */
#include "common/windows/triggers/dmx_trigger_box.h"

#include <QCheckBox>
#include <QComboBox>
#include <QGridLayout>
#include <QLabel>
#include <QSpinBox>

#include "common/base/texts.h"
#include "common/base/universe.h"
#include "common/windows/triggers/following_box.h"

CDmxTriggerBox::CDmxTriggerBox(const CTriggerSet &set, const TriggerSurroundings &surroundings)
    : CTriggerKindBox(QStringLiteral("DMX"), {Text::NoDmxTrigger, Text::DmxLevel, Text::DmxScale}),
      program(surroundings),
      trigger(set.dmxIn),
      unset(set.Unset().dmxIn),
      universe(new QComboBox),
      faders(surroundings.universes * kUniverseChannels) {
    for (int i = 0; i < program.universes; ++i) {
        universe->addItem(QStringLiteral("%1 %2").arg(Translate(Text::DmxUniverse)).arg(i + 1));
        // Notes where the faders stand now. Otherwise the watch would believe the first one it
        // saw, and the first Learn would pick channel 1 whether it moved or not.
        Follow(i);
    }
    AddField(Text::DmxUniverse, universe);
    channel = AddNumber(Text::Channel, 1, kUniverseChannels);
    level = AddNumber(Text::Value, 0, 255);
    low = AddNumber(Text::Min, 0, 255);
    high = AddNumber(Text::Max, 0, 255);

    grid->addWidget(NewTriggerPicture(Pic::Dmx), 0, 0, 4, 1);
    auto *learns = new QCheckBox(Translate(Text::GetDmxInTriggers));
    learns->setChecked(program.learnsDmx);
    connect(learns, &QCheckBox::toggled, this, [this](bool on) { program.learnsDmx = on; });
    grid->addWidget(learns, 4, 0, 1, 2);
    if (set.inList) {
        following = new CFollowingBox(set.listIndex, false);
        grid->addWidget(following, 5, 1, 1, 3);
    }
    Choose(trigger.kind);
}

// Null for a universe that the program doesn't have; Learn then reports no move and Follow does
// nothing.
const quint8 *CDmxTriggerBox::Levels(int one) const {
    return one >= 0 && one < program.universes ? program.dmxInput(one) : nullptr;
}

void CDmxTriggerBox::ShowKind(int kind) {
    using Number = std::optional<int>;
    const bool isSet = kind != CDmxTrigger::None;
    const bool isRange = kind == CDmxTrigger::Scale;

    universe->setEnabled(isSet);
    universe->setCurrentIndex(isSet ? trigger.universe : -1);
    Show(channel, isSet ? Number(trigger.channel + 1) : std::nullopt);
    Show(level, kind == CDmxTrigger::Level ? Number(trigger.level) : std::nullopt);
    Show(low, isRange ? Number(trigger.low) : std::nullopt);
    Show(high, isRange ? Number(trigger.high) : std::nullopt);
}

bool CDmxTriggerBox::Learn(int changedUniverse) {
    const quint8 *levels = Levels(changedUniverse);
    const int moved = levels ? faders.FindMeant(changedUniverse * kUniverseChannels, levels, kUniverseChannels) : -1;
    if (moved < 0) {
        return false;
    }
    // The kind comes first, since ShowKind puts the stored trigger's numbers in the fields and
    // would wipe out the learned ones.
    if (Kind() == CDmxTrigger::None) {
        Choose(CDmxTrigger::Scale);
    }
    universe->setCurrentIndex(changedUniverse);
    channel->setValue(moved + 1);
    if (Kind() == CDmxTrigger::Level && levels[moved] > 0) {  // else a button was let go
        level->setValue(levels[moved]);
    }
    return true;
}

void CDmxTriggerBox::Follow(int changedUniverse) {
    if (const quint8 *levels = Levels(changedUniverse)) {
        faders.Follow(changedUniverse * kUniverseChannels, levels, kUniverseChannels);
    }
}

CDmxTrigger CDmxTriggerBox::Result() const {
    const int kind = Kind();
    // A Scale from 200 to 100 gives the unset trigger; one from 100 to 100 is kept.
    if (kind == CDmxTrigger::None || (kind == CDmxTrigger::Scale && high->value() < low->value())) {
        return unset;
    }
    // Starts from the stored trigger, so a Level keeps the low and high that it doesn't show.
    CDmxTrigger result = trigger;
    result.kind = kind;
    if (universe->currentIndex() >= 0) {  // else the show has fewer universes by now
        result.universe = universe->currentIndex();
    }
    result.channel = channel->value() - 1;
    if (kind == CDmxTrigger::Level) {
        result.level = quint8(level->value());
    } else {
        result.level = 0;
        result.low = quint8(low->value());
        result.high = quint8(high->value());
    }
    return result;
}
