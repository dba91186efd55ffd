#pragma once

#include <QtNetwork/QHostAddress>
#include <memory>

#include "common/dmx/dmx_engine.h"
#include "grelmo/project/forward.h"
#include "grelmo/project/settings/dmx_settings.h"

class CArtNetManager;
class CsACNManager;

/// The mapper's DMX thread: interfaces, Art-Net and sACN, each as the settings say, and input from all three. All
/// functions belong to the GUI thread, and none waits for longer than a frame takes to send.
class CDmxThread : public DmxEngine {
    Q_OBJECT

public:
    static constexpr int kPeriodMs = 25, kLowRatePeriodMs = 200;

    /// `sink` hears of changed input on the DMX thread.
    CDmxThread(CDeviceManager &devices, DmxInputSink &sink, bool lowRate = false, QObject *parent = nullptr);
    ~CDmxThread() override;

    /// Once in each tick: the levels, which universes are in use, and the settings; the thread only knows copies. A
    /// project without DMX output has an empty store, which puts out what the project before it left lit.
    void HandOver(const CUniverseStore &universes, const DmxSettings &settings);
    /// When a project was made or opened. Until then nothing goes to the network.
    void SetUniverses(int count);

    // The managers must outlive the thread, or be taken away with null. Their input counts from then on.
    void SetArtNetManager(CArtNetManager *manager);
    void SetSacnManager(CsACNManager *manager);
    // Off at first. On return from switching off, no frame is on its way.
    void SetArtNetOutput(bool on);
    void SetSacnOutput(bool on);

    UniverseBank &Input() { return input; }

protected:
    void EndPass(int lastPassMs) override;

private:
    struct Shared;
    CDmxThread(std::unique_ptr<Shared> shared, CDeviceManager &devices, DmxInputSink &sink, int periodMs,
               QObject *parent);
    void SendSacn(int lastPassMs);
    void OnArtDmxReceived(int subnet, int port, int length);
    void OnSACNPacketReceived(int universe, const quint8 *levels, int count);

    const std::unique_ptr<Shared> shared;  // with the thread
    DmxSettings settings;
    QHostAddress unicastAddress;
    CArtNetManager *artNet = nullptr;
    CsACNManager *sacn = nullptr;
    bool isArtNetOn = false, isSacnOn = false;
};
