#include "grelmo/engine/dmx_thread.h"

#include <algorithm>

#include "common/base/universe.h"
#include "common/dmx/artnet_output.h"
#include "common/dmx/network_input.h"
#include "common/network/artnet_manager.h"
#include "grelmo/engine/sacn_manager.h"
#include "grelmo/project/output/universe_store.h"

struct CDmxThread::Shared {
    struct PassSettings : DmxPassSettings {
        bool sacn = false;
        int sacnPeriodMs = kPeriodMs;
        bool sacnMulticast = true;
        QHostAddress sacnAddress;
        UsedUniverses used{};
    };

    /// At the start of a pass, on the DMX thread.
    const PassSettings &TakeSettings() {
        const std::lock_guard<std::mutex> guard(lock);
        return ofPass = handedOver;
    }

    UniverseBank input{kUniverses};
    CNetworkInput networkInput{input};
    std::atomic<int> universeCount = 0;

    std::mutex lock;
    PassSettings handedOver;

    std::mutex sacnLock;  // held while a frame is sent
    CsACNManager *sacnOutput = nullptr;

    // Only for the DMX thread.
    PassSettings ofPass;
    CDmxPacing sacnPacing;
};

CDmxThread::CDmxThread(CDeviceManager &devices, DmxInputSink &sink, bool lowRate, QObject *parent)
    : CDmxThread(std::make_unique<Shared>(), devices, sink, lowRate ? kLowRatePeriodMs : kPeriodMs, parent) {}

CDmxThread::CDmxThread(std::unique_ptr<Shared> state, CDeviceManager &devices, DmxInputSink &sink, int periodMs,
                       QObject *parent)
    : DmxEngine(
          devices, state->input, kUniverses, periodMs,
          [state = state.get()]() -> DmxPassSettings { return state->TakeSettings(); }, sink, parent),
      shared(std::move(state)),
      unicastAddress(settings.sacnOut.unicastAddress) {}

CDmxThread::~CDmxThread() {
    Stop();
}

void CDmxThread::HandOver(const CUniverseStore &universes, const DmxSettings &next) {
    if (next.sacnOut.unicastAddress != settings.sacnOut.unicastAddress) {
        unicastAddress = QHostAddress(next.sacnOut.unicastAddress);
    }
    settings = next;
    if (sacn) {
        sacn->SetPriority(settings.sacnOut.priority);
        sacn->SetPreview(settings.sacnOut.preview);
    }
    {
        const std::lock_guard<std::mutex> guard(shared->lock);
        Shared::PassSettings &pass = shared->handedOver;
        pass.devices = settings.devices;
        pass.pollButtons = settings.saTriggers;
        pass.artNet = settings.artNet;
        pass.artNetByUniverse = settings.artNetOut.allUniverses;
        pass.artNetSync = settings.artNetOut.syncPacket;
        pass.artNetPeriodMs = settings.artNetOut.period;
        pass.sacn = settings.sacn;
        pass.sacnPeriodMs = settings.sacnOut.period;
        pass.sacnMulticast = settings.sacnOut.multicast;
        pass.sacnAddress = unicastAddress;
        for (size_t universe = 0; universe < pass.used.size(); ++universe) {
            pass.used[universe] = universes.IsSent(universe);
        }
    }
    SetDmxFrame(universes.output.data(), kUniverses);
}

void CDmxThread::SetUniverses(int count) {
    shared->universeCount = std::clamp(count, 0, kUniverses);
    SetUniverseCount(shared->universeCount);
}

void CDmxThread::SetArtNetManager(CArtNetManager *manager) {
    if (artNet) {
        artNet->disconnect(this);
    }
    artNet = manager;
    if (artNet) {
        connect(artNet, &CArtNetManager::artDmx, this, &CDmxThread::OnArtDmxReceived);
    }
    SetArtNetOutput(isArtNetOn);
}

void CDmxThread::SetSacnManager(CsACNManager *manager) {
    if (sacn) {
        sacn->disconnect(this);
    }
    sacn = manager;
    if (sacn) {
        connect(sacn, &CsACNManager::packetReceived, this, &CDmxThread::OnSACNPacketReceived);
    }
    SetSacnOutput(isSacnOn);
}

void CDmxThread::SetArtNetOutput(bool on) {
    isArtNetOn = on;
    const auto isUsed = [state = shared.get()](int universe) { return state->ofPass.used[size_t(universe)]; };
    SetArtNet(on && artNet ? MakeArtNetSender(*artNet, isUsed) : ArtNetSender());
}

void CDmxThread::SetSacnOutput(bool on) {
    isSacnOn = on;
    const std::lock_guard<std::mutex> guard(shared->sacnLock);
    shared->sacnOutput = on ? sacn : nullptr;
}

void CDmxThread::OnArtDmxReceived(int subnet, int port, int length) {
    shared->networkInput.TakeArtDmx(settings.artNetIn, subnet, port, artNet->Received(), length);
}

void CDmxThread::OnSACNPacketReceived(int universe, const quint8 *levels, int count) {
    if (settings.sacnIn.enabled && universe == settings.sacnIn.sacnUniverse) {
        shared->networkInput.Take(settings.sacnIn.universe, levels, count);
    }
}

void CDmxThread::EndPass(int lastPassMs) {
    SendSacn(lastPassMs);
    shared->networkInput.Report(sink);
}

void CDmxThread::SendSacn(int lastPassMs) {
    const std::lock_guard<std::mutex> guard(shared->sacnLock);
    const Shared::PassSettings &pass = shared->ofPass;
    CsACNManager *manager = shared->sacnOutput;
    const int count = shared->universeCount;
    if (!pass.sacn || !manager || !manager->IsStarted() || count == 0 ||
        (!pass.sacnMulticast && pass.sacnAddress.isNull()) ||
        !shared->sacnPacing.IsDue(lastPassMs, pass.sacnPeriodMs, periodMs)) {
        return;
    }
    quint8 levels[kUniverseChannels];
    for (int universe = 0; universe < count; ++universe) {
        if (!pass.used[size_t(universe)]) {
            continue;
        }
        Frame().Get(universe, levels);
        if (pass.sacnMulticast) {
            manager->SendMulticast(universe, levels);
        } else {
            manager->SendUnicast(universe, pass.sacnAddress, levels);
        }
    }
    manager->EndFrame();
}
