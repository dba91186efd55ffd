/*
 * Dresses the common wizard frame as the desk's. Look and settings are read from the skin, the
 * branding and the options when the dialog is built, and three pages are put in: start, interfaces
 * and warning. The pages themselves do the work.
 */
#include "tarvik/windows/devices/wizard_dlg.h"

#include "common/windows/devices/wizard_warning_wnd.h"
#include "tarvik/model/access.h"
#include "tarvik/model/settings/branding.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/devices/wizard_devices_wnd.h"
#include "tarvik/windows/devices/wizard_start_wnd.h"
#include "tarvik/windows/main_wnd.h"

namespace {

constexpr QSize kSize(720, 500);

CWizardFrame::Look DeskLook() {
    return {kSize,
            CSkinManager::Color(SkinColor::Wizard),
            CSkinManager::Skin() == 3 ? QColor(Qt::white)
                                      : CSkinManager::Color(SkinColor::Text),  // red is lost on this ground
            GetBranding().displayName,
            QString::fromLatin1(kProgramVersion),
            CSkinManager::Picture(Icon52::Previous),
            CSkinManager::Picture(Icon52::Next),
            CSkinManager::Picture(Icon52::Help),
            CSkinManager::Picture(Icon52::Close)};
}

// Picks from the options the four switches that the frame and the page of interfaces both get.
WizardSettings DeskSettings() {
    auto &wizard = GetOptions()->wizard;
    return {wizard.showStartPage, wizard.showDevicesPage, wizard.useUsb, wizard.useEthernet};
}

}  // namespace

// The kind is passed on unchanged to the page of interfaces, which puts it into its search plan as
// the open mode.
CWizardDlg::CWizardDlg(int kind, CDeviceManager &devices, CMidiInManager &midiIn, CMidiOutManager &midiOut,
                       QWidget *parent)
    : CWizardFrame(DeskLook(), DeskSettings(), parent) {
    // The arguments have a fixed order, the start page first and the warning last.
    SetPages(
        new CWizardStartWnd, new CWizardDevicesWnd(kind, DeskSettings(), devices, midiIn, midiOut),
        new CWizardWarningWnd(CSkinManager::Picture(CommonPicture::Warning), GetOptions()->localAddresses.devices));
}

void CWizardDlg::OpenManual() {
    GetMainWnd().OpenManual(0);
}
