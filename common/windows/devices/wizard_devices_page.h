#pragma once

#include <QWidget>

#include "common/devices/device_card.h"
#include "common/devices/device_manager.h"
#include "common/files/settings_records.h"
#include "common/windows/devices/firmware_update.h"
#include "common/windows/devices/wizard_frame.h"

class CDeviceScan;
class CDeviceTable;
class CMidiInManager;
class CMidiOutManager;
class CMidiPortsWnd;
class QComboBox;
class QGroupBox;
class QHBoxLayout;
class QLabel;
class QVBoxLayout;

/// The wizard's second page: the search for interfaces, line by line, then what it found, with their ports and the MIDI
/// ports to choose. Each program adds lists of its own.
class CWizardDevicesPage : public QWidget {
    Q_OBJECT

public:
    struct Setup {
        CDeviceManager &devices;
        CMidiInManager &midiIn;
        CMidiOutManager &midiOut;
        // In the program's settings
        WizardSettings wizard;
        QString &address;  ///< of the computer, through which interfaces are reached
        LinkCard &card;    ///< that has it
        std::vector<NamedSwitch> &devicesOpen;

        int mostUniverses;
        CFirmwareUpdate::Program firmware;
        std::function<QIcon(int kind)> kindPicture;
    };

    void OpenDevices();  ///< starts the search; opened tells its end
    void SearchAgain();  ///< the same without a question
    void EndSearch();    ///< what it has found so far counts
    void Reset();        ///< closes all that was found
    virtual void FillNetworkCombos() = 0;
    /// Writes the choices into the settings, opens the MIDI ports and closes the interfaces that aren't wanted.
    virtual void Apply();

    bool InterfacesOpened() const { return !setup.devices.OpenList().isEmpty(); }
    CDeviceScan &Scan() { return *scan; }

signals:
    void opened(bool found);
    void lockWizard();      ///< an interface gets new firmware
    void programMustEnd();  ///< it has it

protected:
    CWizardDevicesPage(const Setup &setup, QWidget *parent);

    void AddList(const QPixmap &picture, QComboBox *list);  ///< above the table
    void AddBelowTable(QWidget *widget);
    CDeviceTable &Table() const { return *table; }

    /// Has the ways that the user chose, but no network socket yet.
    virtual void CompletePlan(DeviceSearchPlan &plan) = 0;
    virtual void NetworkTried(bool hasFailed) = 0;
    /// Gives the interfaces that were found their order and universes.
    virtual void AfterScan() = 0;
    /// The user wants the program that knows the newer firmware of an interface.
    virtual void UpdateSoftware() = 0;

    const Setup setup;

private:
    bool IsWizardShown() const { return setup.wizard.showStartPage || setup.wizard.showDevicesPage; }
    void ShowResults(bool show);
    void Retranslate();
    void Search(const std::function<bool()> &openNetwork);
    bool OpenNetwork();
    void AddStatusLine(const QString &line);
    void OnScanned(bool found);
    void OnUpdateWanted(const DeviceRef &record);

    CDeviceCard card;
    CDeviceScan *scan;
    CFirmwareUpdate *firmwareUpdate;
    QGroupBox *searchBox;
    QLabel *searchLabel;
    QWidget *results;
    QVBoxLayout *resultsColumn;
    QHBoxLayout *lists;
    CDeviceTable *table;
    QWidget *midiRow;
    CMidiPortsWnd *midiInputs, *midiOutputs;
};
