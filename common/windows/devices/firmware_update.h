#pragma once

#include <QObject>
#include <QPointer>

#include "common/base/texts.h"
#include "common/devices/firmware/firmware_updater.h"
#include "common/windows/devices/firmware_version_dlg.h"

class CDeviceManager;
class CFirmwareWnd;

/// Leads the user through the firmware update of an interface: asks, shows the progress and the result. The update runs
/// beside the windows, which stay alive.
class CFirmwareUpdate : public QObject {
    Q_OBJECT

public:
    struct Program {
        QString name;                                    ///< in titles
        QString animations;                              ///< the folder of the pictures of the cable; ends with "/"
        std::vector<FirmwareModel> ftdi = {}, usb = {};  ///< to choose from when an interface can't tell its model
        /// One on the network that waits for its firmware counts as the usual model, and the user is asked first.
        bool asksOnNetwork = true;
    };
    /// The window is the parent of all that is shown.
    CFirmwareUpdate(CDeviceManager &devices, const Program &program, QWidget *window);

    /// Ignored while another update runs.
    void Start(const DeviceRef &record);
    bool IsBusy() const { return record != nullptr; }

signals:
    void started();  ///< nothing asks any more; the interface gets its firmware
    void ended();    ///< the user has seen the result

private:
    void QueryType();
    void OnTypeKnown(bool known);
    bool ChooseModel(const std::vector<FirmwareModel> &models);
    bool Confirm(Text question);
    void Run();
    void ShowProgress(const FirmwareProgress &progress);
    void ShowResult(const FirmwareResult &result);
    void OpenWindow(const QString &text);
    void CloseWindow();

    CDeviceManager &devices;
    const Program program;
    QWidget *const window;
    DeviceRef record;  // of the update that runs; null between two
    QPointer<CFirmwareWnd> progressWindow;
    FirmwareProgress::Picture shownPicture = FirmwareProgress::NoPicture;
};
