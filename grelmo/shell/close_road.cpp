/*
 * Shuts the mapper down in one pass. Close first asks whether it may go, then stops what runs,
 * collects the settings while windows and links still have them, and closes the links before the
 * settings are written.
 */
#include "grelmo/shell/close_road.h"

#include <QDebug>

#include "common/devices/stored_devices.h"
#include "common/widgets/program/window_places.h"
#include "grelmo/engine/dmx_thread.h"
#include "grelmo/shell/grelmo.h"

bool CCloseRoad::Close() {
    if (!mapper.isStarted) {
        mapper.devices.ClearDeviceLists();
        SaveSettings();
        return true;
    }
    const COpenFile::CDeed deed(mapper.file);
    // Nothing has been stopped yet, so the mapper can simply go on after a refusal. While it is
    // busy, the file isn't asked at all.
    if (mapper.IsBusy() || !mapper.file.MayLeave()) {
        return false;
    }
    mapper.isStarted = false;
    mapper.ticker.Stop();
    mapper.lateDevices.Stop();
    mapper.settingsKeeper.Stop();
    mapper.triggerInputs.Stop();
    mapper.remote.SetRunning(false);
    mapper.dmxThread->Stop();
    mapper.project.files.Wait();
    // Has to come before EndLinks, which stops the serial link and clears the device lists that
    // are read here.
    StoreSettings();
    mapper.layouts.SaveLayout();
    mapper.project.shapes.SaveCustomShapes();
    // Two rounds, so that every window has heard of the project's end before the first one hears
    // of the program's.
    mapper.Windows().ForEach(&CMapperWindow::ProjectClosing);
    mapper.Windows().ForEach(&CMapperWindow::ProgramClosing);
    EndLinks();
    SaveSettings();
    return true;
}

void CCloseRoad::StoreSettings() {
    COptionsStore &options = mapper.options;
    const SerialSettings &serial = mapper.serial.settings;
    options.rs232 = {serial.baud, serial.dataBits, serial.parity, serial.stopBits};
    options.midiIn = mapper.midiInChoices.Switches();
    options.midiOut = mapper.midiOutChoices.Switches();
    options.serialPorts = mapper.serial.Switches();
    if (!CWindowPlaces::StandsIn(mapper)) {
        options.geometry = mapper.isMaximized() ? QRect() : mapper.geometry();  // none: it opens maximised
    }
    StorePortSettings(mapper.devices, options.deviceConfigs);
    mapper.Windows().ForEach(&CMapperWindow::StorePlaces);
}

void CCloseRoad::EndLinks() {
    mapper.networks.Close();
    mapper.serial.Stop();
    mapper.midiWatch.Stop();
    mapper.midiIn.CloseDevices();
    mapper.midiOut.CloseDevices();
    mapper.devices.ClearDeviceLists();
}

void CCloseRoad::SaveSettings() {
    // A failure is only logged and doesn't hold up the closing.
    if (QString error; !mapper.options.Save(&error)) {
        qDebug().noquote() << "The settings can't be saved:" << error;
    }
}
