/*
 * Toggles the DMX output of the editor and shows its state as an icon. Refresh takes the state
 * from the options; Tick swaps the two icons while the output is off.
 */
#include "tarvik/windows/pages/editors/dmx_output_button.h"

#include "tarvik/model/access.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/windows/main_wnd.h"

namespace {

constexpr int kSize = 32;
constexpr int kBlinkMs = 500;

}  // namespace

CDmxOutputButton::CDmxOutputButton()
    : CSkinButton(
          Icon32::DmxOn, [] { return QString("DMX " + Translate(Text::OnOff)); }, kSize, kSize) {
    connect(this, &QToolButton::clicked, [this] {
        GetMainWnd().Editing().ToggleDmxEnable();
        Refresh();
    });
}

void CDmxOutputButton::Refresh() {
    isLit = GetOptions()->dmxEditOutput;
    blinkMs = 0;
    SetIcon(isLit ? Icon32::DmxOn : Icon32::DmxOff);
    emit refreshed(isLit);
}

void CDmxOutputButton::Tick(int elapsedMs) {
    if (GetOptions()->dmxEditOutput) {
        return;
    }
    // Time adds up over the calls, and any excess is dropped: with ticks of 40 ms the icon changes
    // at the 13th, after 520 ms.
    blinkMs += elapsedMs;
    if (blinkMs >= kBlinkMs) {
        blinkMs = 0;
        isLit = !isLit;
        SetIcon(isLit ? Icon32::DmxOn : Icon32::DmxOff);
    }
}
