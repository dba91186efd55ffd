#pragma once

#include "common/windows/options/devices/device_tab.h"
#include "common/windows/options/option_page.h"

class COutputPause;
class QListWidget;
class QTabWidget;

/// Lists the DMX interfaces, and shows the settings of the chosen one in tabs: "DMX", "Ethernet" and those that a
/// program adds. The list follows as interfaces fail and return; the tabs stay empty until the chosen one has answered.
class CInterfacesPage : public COptionPage {
public:
    explicit CInterfacesPage(const DeviceSetup &setup);
    ~CInterfacesPage() override;

    void InsertTab(int place, CDeviceTab *tab, const QString &title);
    void Refresh() override { RefreshDevices(); }

private:
    void RefreshDevices();
    QString RowText(int row) const;
    void SelectDevice(const DeviceRef &record);
    void ShowDevice(const ChosenDevice &device);
    void UpdateFirmware();

    const DeviceSetup setup;
    QListWidget *list;
    QTabWidget *tabWidget;
    std::vector<CDeviceTab *> tabs;
    QList<DeviceRef> records;  // by row
    DeviceRef current;
    bool wasOpen = false;  // when it was chosen
    int choices = 0;       // tells an answer to an earlier choice
    CFirmwareUpdate *firmwareUpdate = nullptr;
    DeviceRef updated;  // gets the firmware
    std::unique_ptr<COutputPause> firmwarePause;
};
