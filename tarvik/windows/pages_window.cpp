/*
 * Brings the page's list of lit buttons up to date before the button's command runs, with
 * StartStop buttons kept out of it.
 */
#include "tarvik/windows/pages_window.h"

#include "tarvik/model/page.h"

void CPagesWindow::PressButton(CPage &page, CTriggerButtonData &button, bool on) {
    if (button.mode == CTriggerButtonData::OnOff) {
        on = !page.buttonsOn.contains(&button);
    }
    page.buttonsOn.removeOne(&button);
    if (on && button.mode != CTriggerButtonData::StartStop) {
        page.buttonsOn.append(&button);
    }
    page.RunCommand(button, on, false);
}
