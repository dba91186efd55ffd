#pragma once

#include <QPointer>

#include "common/devices/device_manager.h"
#include "common/dmx/output_pause.h"
#include "common/windows/standalone/sa_host.h"

class CSaSession;

/// The interfaces of a stand-alone session: which is being prepared, and the rules that hold between their
/// configurations. Without any interface, a default configuration is prepared.
class CSaDevices {
public:
    enum IoMode { kOneOutput, kTwoOutputs, kOutputAndInput };
    enum class Sync { Default, Desynchronized, Ltp };

    explicit CSaDevices(CSaSession &session);
    Q_DISABLE_COPY(CSaDevices)

    void Start();
    void Stop();
    /// Takes the host's list anew. Interfaces that it didn't know are asked for their settings.
    void Relist();

    const QList<DeviceRef> &List() const { return list; }
    const DeviceRef &Current() const { return current; }  ///< null for none
    void Choose(int row);
    bool IsReading() const { return reads > 0; }
    bool IsAnyOpen() const;
    /// All that are open are of the older kind, without clock and settings.
    bool AreAllOld() const;
    /// Whether the areas and the schedule may be among the modes.
    bool AllHaveAreas() const;
    /// Whether "Zones" is a mode of this interface. Without one, everything is offered.
    bool HasAreasMode(const DeviceRef &record) const;

    // The current interface. Without one, everything is offered.

    CSaConfig &Config() { return current ? current->saConfig : defaultConfig; }
    const CSaConfig &DefaultConfig() const { return defaultConfig; }
    bool IsEditable() const;
    bool HasSettings() const;
    bool Has(bool CDeviceRecord::*feature) const { return !current || (*current).*feature; }
    int LineCount() const { return current ? int(current->portCount) : 2; }
    bool IsMergeOnly() const { return current && current->mergeOnly; }
    int ContactCodes() const;  ///< the highest one

    void SetIoMode(int mode);
    void SetUniverse(int line, int universe);
    void SetSlave(bool isSlave);
    void SetSync(Sync sync);  ///< of all interfaces
    void KeepOneMaster();     ///< the first one, if there is none
    /// The scenes in the interfaces don't fit their configuration any more, so it can't be written alone.
    void OutdateScenes();
    void FitChannelCounts();  ///< after the patch has changed
    /// No function of any interface keeps a contact code that starts a scene.
    void FreeContactsOfScenes();
    void ReadClock();

    /// While it is on the interfaces get no levels, and begin to play by themselves.
    bool IsSaModeOn() const { return saMode != nullptr; }
    void SwitchSaMode();

    /// Talks to an interface while it gets no levels. `then` runs unless the context is gone.
    template <class Work, class Then>
    void Ask(const DeviceRef &record, Work work, QObject *context, Then then) {
        AskPaused(host.devices, host.output, record, work, [guard = QPointer(context), then](const auto &result) {
            if (guard) {
                then(result);
            }
        });
    }

    bool allowsConfigOnly = true;
    CSummerDates summerDates;  ///< that the interfaces get

private:
    void Prepare(const DeviceRef &record);
    void ProposeRange(CSaConfig &config) const;
    void Read(const DeviceRef &record);
    void Fit(CSaConfig &config) const;
    std::vector<CSaConfig *> ConfigsWithSettings();

    CSaSession &session;
    SaHost &host;
    QList<DeviceRef> list;
    QList<DeviceRef> known;  ///< were asked since the start
    DeviceRef current;
    CSaConfig defaultConfig;
    /// The universes for an image of frames: those that the show uses, now and when the window was open before.
    std::pair<int, int> usedRange, oldRange;
    int reads = 0;
    QMetaObject::Connection listWatch;
    std::unique_ptr<COutputPause> saMode;
};

/// "Device #1 : " and its model, or why it isn't there.
QString SaDeviceText(const CDeviceRecord &record, int row);
/// For a virtual interface: its image of frames holds the universes of its lines.
void FitArtNetRange(CDeviceRecord &record);
