/*
 * Assembles the common wizard frame from this program's look, its stored settings and three pages:
 * start, devices and warnings. The pages share no pointers to one another; what one of them
 * chooses reaches the others through the options.
 */
#include "grelmo/windows/wizard/wizard_dlg.h"

#include "common/windows/devices/wizard_warning_wnd.h"
#include "grelmo/project/settings/branding.h"
#include "grelmo/project/settings/options_store.h"
#include "grelmo/widgets/skin_manager.h"
#include "grelmo/windows/main_wnd.h"
#include "grelmo/windows/wizard/wizard_devices_wnd.h"
#include "grelmo/windows/wizard/wizard_start_wnd.h"

namespace {

constexpr QSize kSize(740, 500);

CWizardFrame::Look MapperLook() {
    return {kSize,
            CSkinManager::Color(SkinColor::Wizard),
            CSkinManager::Color(SkinColor::Text),
            ProductName(),
            GetBranding().version,
            CSkinManager::Picture(Icon52::Previous),
            CSkinManager::Picture(Icon52::Next),
            CSkinManager::Picture(Icon52::Help),
            CSkinManager::Picture(Icon52::Close)};
}

WizardSettings MapperSettings() {
    auto &wizard = GetOptions()->wizard;
    return {wizard.showStartPage, wizard.showDevicesPage, wizard.useUsb, wizard.useEthernet};
}

}  // namespace

CWizardDlg::CWizardDlg(CDeviceManager &devices, CMidiInManager &midiIn, CMidiOutManager &midiOut, QWidget *parent)
    : CWizardFrame(MapperLook(), MapperSettings(), parent) {
    // The warning page is given the same device address option that the start page reads again
    // whenever it is shown.
    SetPages(
        new CWizardStartWnd, new CWizardDevicesWnd(MapperSettings(), devices, midiIn, midiOut),
        new CWizardWarningWnd(CSkinManager::Picture(CommonPicture::Warning), GetOptions()->localAddresses.devices));
}

// The manual is opened by the main window, so the wizard relies on GetMainWnd here.
void CWizardDlg::OpenManual() {
    GetMainWnd().StartManual();
}
