#include "common/windows/devices/firmware_update.h"

#include <QMessageBox>

#include "common/base/texts.h"
#include "common/devices/device_manager.h"
#include "common/widgets/modal_boxes.h"
#include "common/widgets/theme.h"
#include "common/windows/devices/firmware_wnd.h"

namespace {

// For interfaces that don't say what they are.
constexpr int kWirelessType = 11;
constexpr int kWiredType = 15;

}  // namespace

CFirmwareUpdate::CFirmwareUpdate(CDeviceManager &deviceManager, const Program &ownProgram, QWidget *parentWindow)
    : QObject(parentWindow), devices(deviceManager), program(ownProgram), window(parentWindow) {}

void CFirmwareUpdate::Start(const DeviceRef &device) {
    if (record || !device) {
        return;
    }
    record = device;
    const int kind = record->kind;
    if (!record->lost) {
        Confirm(kind == kFtdiDevice ? Text::UpdateFirmwareQuestion : Text::UpdateFirmware) ? Run() : record.reset();
        return;
    }
    switch (kind) {
        case kFtdiDevice:
            OnTypeKnown(false);
            break;
        case kWirelessDevice:
            record->typeCode = kWirelessType;
            OnTypeKnown(true);
            break;
        default:
            QueryType();
    }
}

void CFirmwareUpdate::QueryType() {
    OpenWindow(Translate(Text::DetectingDeviceType));
    StartTypeQuery(devices, record, this, [this](bool known) {
        CloseWindow();
        OnTypeKnown(known);
    });
}

void CFirmwareUpdate::OnTypeKnown(bool known) {
    bool goesOn = true;
    if (record->IsNetwork() && program.asksOnNetwork) {
        if (!known) {
            record->typeCode = kWiredType;
        }
        goesOn = Confirm(Text::UpdateFirmware);
    } else if (!known) {
        goesOn = ChooseModel(record->kind == kFtdiDevice ? program.ftdi : program.usb);
    }
    goesOn ? Run() : record.reset();
}

bool CFirmwareUpdate::ChooseModel(const std::vector<FirmwareModel> &models) {
    const CModalGuard guard;
    CFirmwareVersionDlg dialog(models, window);
    if (dialog.exec() != QDialog::Accepted) {
        return false;
    }
    record->typeCode = dialog.GetDeviceType();
    return true;
}

bool CFirmwareUpdate::Confirm(Text question) {
    return AskToGoOn(window, program.name, Translate(question));
}

void CFirmwareUpdate::Run() {
    emit started();
    OpenWindow(QStringLiteral("..."));
    StartFirmwareUpdate(
        devices, record, {}, this, [this](const FirmwareProgress &progress) { ShowProgress(progress); },
        [this](const FirmwareResult &result) { ShowResult(result); });
}

void CFirmwareUpdate::ShowProgress(const FirmwareProgress &progress) {
    if (!progressWindow) {
        return;
    }
    if (progress.picture == shownPicture) {
        progressWindow->SetText(TranslateMessage(progress.text));  // the animation goes on while the seconds count
        return;
    }
    shownPicture = progress.picture;
    if (shownPicture == FirmwareProgress::NoPicture) {
        progressWindow->SetFinished();
        progressWindow->SetText(TranslateMessage(progress.text));
        return;
    }
    const bool unplug = shownPicture == FirmwareProgress::UnplugCable;
    progressWindow->SetMessage(program.animations + (unplug ? "UnplugUSB.gif" : "PlugUSB.gif"),
                               TranslateMessage(progress.text));
}

void CFirmwareUpdate::ShowResult(const FirmwareResult &result) {
    CloseWindow();
    (result.isDone ? ShowInformation : ShowError)(
        window, program.name,
        result.isDone ? Translate(Text::ReconnectUpdatedDevice) : TranslateMessage(result.Message()));
    record.reset();
    emit ended();
}

void CFirmwareUpdate::OpenWindow(const QString &text) {
    progressWindow = new CFirmwareWnd(window);
    shownPicture = FirmwareProgress::NoPicture;
    progressWindow->SetText(text);
    progressWindow->show();
}

void CFirmwareUpdate::CloseWindow() {
    delete progressWindow;
}
