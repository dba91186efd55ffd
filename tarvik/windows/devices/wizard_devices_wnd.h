#pragma once

#include <QWidget>

#include "common/devices/device_record.h"

class CDeviceManager;
class CDeviceScan;
class CDeviceTable;
class CFirmwareUpdate;
class CInterfaceCombo;
class CMidiInManager;
class CMidiOutManager;
class CMidiPortsWnd;
class CUniverseCountCombo;
class QGroupBox;
class QLabel;

/// The wizard's second page: the search for interfaces, line by line, then what it found, with universes, networks and
/// MIDI ports to choose.
class CWizardDevicesWnd : public QWidget {
    Q_OBJECT

public:
    CWizardDevicesWnd(int openMode, CDeviceManager &devices, CMidiInManager &midiIn, CMidiOutManager &midiOut,
                      QWidget *parent = nullptr);

    void OpenDevices();  ///< starts the search; opened tells its end
    void Reset();        ///< closes all that was found
    void FillNetworkCombos();
    /// Writes the choices into the settings, opens the MIDI ports and closes the interfaces that aren't wanted.
    void Apply();
    bool InterfacesOpened() const { return interfacesOpened; }

    CDeviceScan &Scan() { return *scan; }

signals:
    void opened(bool found);
    void lockWizard();      ///< an interface gets new firmware
    void programMustEnd();  ///< it has it
private:
    void BuildSettingsRow();
    void ShowResults(bool show);
    void Retranslate();
    bool OpenNetwork();
    void AddStatusLine(const QString &line);
    void OnScanned(bool found);
    void AfterScan();
    void StoreDeviceSelection();
    void OnUpdateWanted(const DeviceRef &record);

    const int openMode;
    CDeviceManager &devices;
    CDeviceScan *scan;
    CFirmwareUpdate *firmwareUpdate;

    QGroupBox *searchBox;
    QLabel *searchLabel;
    QGroupBox *settingsRow;
    CUniverseCountCombo *universeCounts;
    CInterfaceCombo *devicesInterface, *artNetInterface;
    CDeviceTable *table;
    QWidget *midiRow;
    CMidiPortsWnd *midiInputs, *midiOutputs;
    bool interfacesOpened = false;
};
