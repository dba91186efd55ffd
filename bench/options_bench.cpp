// floor: tarvik_windows tarvik_support resources_tarvik

#include <QApplication>
#include <QTemporaryDir>

#include "bench/limits.h"
#include "common/files/settings_keeper.h"
#include "common/midi/midi_in_manager.h"
#include "common/midi/midi_out_manager.h"
#include "common/serial/rs232_manager.h"
#include "tarvik/engine/dmx_thread.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/widgets/skin_theme.h"
#include "tarvik/windows/options/options_dlg.h"
#include "tests/common/support/no_usb_bus.h"
#include "tests/tarvik/support/show_builder.h"

namespace {

// Times two things the options cost the interface: showing a page of the dialog for the first
// time, and the regular keeping of the settings. The first needs a whole engine of devices,
// thread, MIDI and serial managers behind the dialog, built with a bus from the test support and
// empty port choices. Both run beside a desk of 128 universes.
constexpr int kUniverses = 128;

// The thread needs somewhere to report its input; here it is dropped.
struct Silence : DmxInputSink {
    void UniverseChanged(int) override {}
    void Buttons(const quint8 *, bool) override {}
    void Text(const QString &) override {}
};

/// The tick waits while a page is built and painted for the first time. The argument is its row.
void FirstLookAtAnOptionsPage(benchmark::State &state) {
    const ShowBuilder desk(kUniverses);
    LoadTranslations(":/Tarvik/Resources/");
    CSkinManager::Load(1);
    SetTheme(&GetSkinTheme());
    NoBus bus;
    CDeviceManager devices(DeviceManagerOptions::ForDesk(), TestDeviceKeys(), bus, nullptr);
    Silence silence;
    // Declared after the devices and the sink that it is given, so it is destroyed before them.
    CDmxThread thread(devices, kUniverses, silence);
    MidiPortChoices inChoices, outChoices;
    CMidiInManager midiIn(inChoices);
    CMidiOutManager midiOut(outChoices);
    CRS232Manager serial;
    std::optional<COptionsDlg> dialog;
    for (auto _ : state) {
        state.PauseTiming();
        // Replaces the dialog of the last round while the clock stands. A dialog that had already
        // shown the page would no longer have to build it.
        dialog.emplace(DeskEngine{devices, thread, midiIn, midiOut, serial}, -1);
        dialog->show();
        // Paints the dialog itself before the clock goes on, so only the page is timed.
        QApplication::processEvents();
        state.ResumeTiming();
        dialog->ShowPage(int(state.range(0)));
        // Painting happens in the event loop, so without this only the building would be timed.
        QApplication::processEvents();
    }
    // The dialog must go before the theme is taken away and before the engine parts it refers to.
    dialog.reset();
    SetTheme(nullptr);
    LimitTime(state, 25);
}
BENCHMARK(FirstLookAtAnOptionsPage)
    ->ArgName("page")
    ->DenseRange(COptionsDlg::General, COptionsDlg::Lock)
    ->Unit(benchmark::kMillisecond);

/// The interface waits for this each second; only what has changed is written, by a worker.
void SettingsOfASecond(benchmark::State &state) {
    const ShowBuilder desk(kUniverses);
    const QTemporaryDir folder;
    COptionsStore options(folder.path());
    options.Load();
    CSettingsKeeper keeper;
    for (auto _ : state) {
        // Nothing changes the options between rounds, so this is the cost of an ordinary second in
        // which there is nothing new.
        options.Keep(keeper);
    }
    LimitTime(state, 2);
}
BENCHMARK(SettingsOfASecond)->Unit(benchmark::kMillisecond);

}  // namespace
