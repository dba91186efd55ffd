#pragma once

#include "common/dmx/dmx_engine.h"
#include "tarvik/engine/dmx_recorder.h"
#include "tarvik/model/forward.h"

class CArtNetManager;

/// The desk's DMX thread: the output mode of the settings, Art-Net as soon as there is a node, Art-Net input, and the
/// recording of DMX input. All functions belong to the GUI thread.
class CDmxThread : public DmxEngine {
    Q_OBJECT

public:
    static constexpr int kPeriodMs = 25;

    /// `sink` hears of changed input on the DMX thread, but not while it is being recorded.
    CDmxThread(CDeviceManager &devices, int universeCount, DmxInputSink &sink, QObject *parent = nullptr);
    ~CDmxThread() override;

    /// Once in each tick: the merged levels of all universes, whether something is patched there, and the settings,
    /// which the thread only knows as a copy.
    void HandOver(const Layer &levels, const std::vector<quint8> &universeUsed, const CAppSettings &settings,
                  bool editMode);

    /// The manager must outlive the thread, or be taken away with null.
    void SetArtNetManager(CArtNetManager *manager);
    /// While there is no node, and after Art-Net has lost its network, the interfaces are served whatever the output
    /// mode.
    void OnArtNodeDetected();
    void OnArtNetLost();
    bool areInterfacesInUse = false;  // the start found some

    UniverseBank &Input();
    CDmxRecorder &Recorder();

protected:
    void EndPass(int lastPassMs) override;

private:
    class CState;
    CDmxThread(std::unique_ptr<CState> state, CDeviceManager &devices, int universeCount, QObject *parent);
    void OnArtDmxReceived(int subnet, int port, int length);

    const std::unique_ptr<CState> state;  // shared with the thread
    CArtNetManager *artNet = nullptr;
};
