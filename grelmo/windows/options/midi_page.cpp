/*
 * Its parts take effect in two ways: a chosen sound device is stored and announced at once, and
 * triggers are edited directly through EditCommandTrigger, while the MIDI box and the tempo range
 * hold their values until Apply.
 */
#include "grelmo/windows/options/midi_page.h"

#include <QAudioDeviceInfo>
#include <QGridLayout>

#include "common/platform/audio_devices.h"
#include "common/windows/options/commands_page.h"
#include "common/windows/options/links/audio_box.h"
#include "common/windows/options/links/bpm_range.h"
#include "common/windows/options/links/midi_box.h"
#include "grelmo/project/settings/options_store.h"
#include "grelmo/windows/options/options_host.h"
#include "grelmo/windows/options/table_pages.h"

namespace {

/// Whoever uses sound takes the device from the settings when he hears that they changed.
AudioWay StoredWay(QAudio::Mode mode, QString &name) {
    // The callback keeps a reference to name, so the caller has to pass a string that lives in the
    // options store, not a local one.
    return {FindAudioDevice(mode, name).deviceName(), [&name](const QAudioDeviceInfo &device) {
                name = device.deviceName();
                AnnounceOptions();
            }};
}

TimeCodeChoices StoredTimeCode() {
    auto &timeCode = GetOptions()->midiTimeCode;
    return {timeCode.in, timeCode.out, timeCode.rate};
}

}  // namespace

CMidiPage::CMidiPage(const OptionsHost &host)
    : midi(new CMidiBox(host.midiIn, host.midiOut, StoredTimeCode())),
      tempoRange(new CBpmRange(GetOptions()->beat.minBpm, GetOptions()->beat.maxBpm, GetOptions()->beat.bpm)) {
    auto &names = GetOptions()->audioDevices;
    Form::Stack(
        this, {NewAudioGroup(StoredWay(QAudio::AudioInput, names.input), StoredWay(QAudio::AudioOutput, names.output)),
               midi, NewBeatGroup()});
}

QWidget *CMidiPage::NewBeatGroup() {
    auto *grid = new QGridLayout;
    // The buttons get the stored trigger sets themselves, so the temporary group may go once the
    // loop is over.
    for (const CommandGroup::Command &command : BeatCommands().commands) {
        Form::AddRow(grid, command.name, NewTriggerButton(*command.triggers, EditCommandTrigger));
    }
    grid->addWidget(tempoRange, grid->rowCount(), 0, 1, 2);
    grid->setColumnStretch(1, 1);
    return Form::Group(Text::Bpm, grid);
}

void CMidiPage::Apply() {
    midi->Apply();
    tempoRange->Apply();
    AnnounceOptions();
}

std::vector<const QWidget *> CMidiPage::WaitingParts() const {
    // Sound devices and triggers are left out, as they do not depend on Apply.
    return {midi, tempoRange};
}
