/*
 * Takes the desk down in a fixed order, or leaves it open when it is busy or the open file may not
 * be left. Close() first lets the saver finish and stops playing, timers and the DMX thread. Only
 * then are the settings collected, the links ended and the options written to disk.
 */
#include "tarvik/shell/close_road.h"

#include <QScreen>

#include "common/base/texts.h"
#include "common/network/artnet_manager.h"
#include "common/widgets/modal_boxes.h"
#include "common/widgets/program/window_places.h"
#include "tarvik/engine/dmx_thread.h"
#include "tarvik/shell/tarvik.h"
#include "tarvik/windows/pages_window.h"
#include "tarvik/windows/time_line_window.h"

bool CCloseRoad::Close() {
    if (!desk.state.started) {
        desk.devices.ClearDeviceLists();
        SaveSettings();
        return true;
    }
    const COpenFile::CDeed deed(desk.file);
    // A busy desk is turned down before MayLeave() is called at all.
    if (desk.state.busy || !desk.file.MayLeave()) {
        return false;
    }
    desk.document.saver.Wait();
    if (desk.windows.timeLine) {
        desk.windows.timeLine->StopPlaying();
    }
    desk.dialogs.CloseStandAlone();
    desk.ticker.Stop();
    desk.lateDevices.Stop();
    desk.settingsKeeper.Stop();
    desk.dmxThread->Stop();
    // Must come before EndLinks(), since it reads the serial port, the MIDI choices and the device
    // links that are shut down there.
    StoreSettings();
    EndLinks();
    SaveSettings();
    return true;
}

/// An unwritable folder doesn't keep the desk from closing, but its user knows why the next start forgets his settings.
void CCloseRoad::SaveSettings() {
    QString error;
    const bool isSaved = desk.options.Save(&error);
    // Cleared even if saving failed, so a further Close() takes the short path and doesn't stop
    // threads and links again.
    desk.state.started = false;
    if (!isSaved) {
        ShowError(&desk, Translate(Text::Error), Translate(Text::CannotSave) + '\n' + error);
    }
}

void CCloseRoad::StoreSettings() {
    COptionsStore &options = desk.options;
    const SerialSettings &serial = desk.serial.settings;
    options.rs232.baudRate = serial.baud;
    options.rs232.byteSize = serial.dataBits;
    options.rs232.parity = serial.parity;
    options.rs232.stopBits = serial.stopBits;
    options.midiIn = desk.midiInChoices.Switches();
    options.midiOut = desk.midiOutChoices.Switches();
    options.serialPorts = desk.serial.Switches();
    if (!CWindowPlaces::StandsIn(desk)) {
        QRect normal = desk.normalGeometry();
        // The fallback is four fifths of the screen, centred: 1920 x 1080 gives 1536 x 864.
        if (!normal.isValid()) {  // it has always been maximised
            normal.setSize(desk.screen()->size() * 4 / 5);
            normal.moveCenter(desk.screen()->geometry().center());
        }
        normal = CWindowPlaces::OnScreen(*desk.screen(), normal);
        // A maximised or minimised window stores its normal rectangle, so that the screen-filling
        // or iconised one doesn't become its size at the next start.
        options.geometry = desk.isMaximized() || desk.isMinimized() ? normal : desk.geometry();
    }
    if (desk.windows.pages) {
        options.windowParams.currentPage = desk.windows.pages->CurrentPage();
    }
    if (desk.tools) {
        desk.tools->StorePlaces();
    }
    desk.panes.StoreSizes();
    desk.beats.StorePlace();
    desk.windows.ForEach(&CDeskWindow::StorePlaces);
    desk.links.StoreDeviceConfigs();
}

void CCloseRoad::EndLinks() {
    desk.remote.StopSpServer();
    desk.visualiser.Stop3DLink();
    desk.links.Close();
    desk.serial.Stop();
    desk.midiWatch.Stop();
    desk.midiIn.CloseDevices();
    desk.midiOut.CloseDevices();
    desk.devices.ClearDeviceLists();
}
