#include "tarvik/engine/dmx_thread.h"

#include <algorithm>
#include <array>

#include "common/dmx/artnet_output.h"
#include "common/network/artnet_manager.h"
#include "tarvik/model/settings/app_settings.h"

/// What the windows' thread and the DMX thread share.
class CDmxThread::CState : public DmxInputSink {
public:
    CState(int universeCount, DmxInputSink &target) : input(universeCount), recorder(input), target(target) {}

    // What is recorded fires no triggers.
    void UniverseChanged(int universe) override {
        if (!recorder.IsRecording()) {
            target.UniverseChanged(universe);
        }
    }
    void Buttons(const quint8 state[3], bool onRequest) override { target.Buttons(state, onRequest); }
    void Text(const QString &text) override { target.Text(text); }

    DmxPassSettings Settings() {
        const std::lock_guard<std::mutex> guard(lock);
        DmxPassSettings now = settings;
        now.mergeInput = !recorder.IsRecording();
        return now;
    }
    void SetSettings(const DmxPassSettings &next) {
        const std::lock_guard<std::mutex> guard(lock);
        settings = next;
    }

    /// Keeps the levels until the next pass has reported them, so that a short flash isn't overwritten unseen.
    void TakeArtDmx(int universe, const quint8 *levels, int length) {
        const std::lock_guard<std::mutex> guard(lock);
        if (artNetChanged[size_t(universe)]) {
            return;
        }
        input.Set(universe, levels, length);
        artNetChanged[size_t(universe)] = anyArtNetChange = true;
    }
    void ReportArtDmx() {
        if (!anyArtNetChange) {
            return;
        }
        std::array<bool, kMaxUniverses> changed{};
        {
            const std::lock_guard<std::mutex> guard(lock);
            changed.swap(artNetChanged);
            anyArtNetChange = false;
        }
        for (int universe = 0; universe < input.Count(); universe++) {
            if (changed[size_t(universe)]) {
                UniverseChanged(universe);
            }
        }
    }
    void ForgetArtDmx() {
        const std::lock_guard<std::mutex> guard(lock);
        artNetChanged.fill(false);
        anyArtNetChange = false;
    }

    UniverseBank input;
    CDmxRecorder recorder;
    std::array<std::atomic<bool>, kMaxUniverses> used{};

    // Only for the windows' thread.
    ArtNetInSettings artNetIn;
    bool nodesFound = false;

private:
    DmxInputSink &target;
    std::mutex lock;
    DmxPassSettings settings;
    std::array<bool, kMaxUniverses> artNetChanged{};
    std::atomic<bool> anyArtNetChange{false};
};

CDmxThread::CDmxThread(CDeviceManager &devices, int universeCount, DmxInputSink &sink, QObject *parent)
    : CDmxThread(std::make_unique<CState>(std::min(universeCount, kMaxUniverses), sink), devices,
                 std::min(universeCount, kMaxUniverses), parent) {}

CDmxThread::CDmxThread(std::unique_ptr<CState> shared, CDeviceManager &devices, int universeCount, QObject *parent)
    : DmxEngine(
          devices, shared->input, universeCount, kPeriodMs, [state = shared.get()] { return state->Settings(); },
          *shared, parent),
      state(std::move(shared)) {
    SetUniverseCount(universeCount);
}

CDmxThread::~CDmxThread() {
    Stop();
}

void CDmxThread::HandOver(const Layer &levels, const std::vector<quint8> &universeUsed, const CAppSettings &settings,
                          bool editMode) {
    if (!levels.empty()) {
        Output().SetAll(levels.front().data(), int(levels.size()));
    }
    for (size_t universe = 0; universe < std::min(universeUsed.size(), state->used.size()); universe++) {
        state->used[universe] = universeUsed[universe] != 0;
    }

    DmxPassSettings pass;
    const bool artNetCounts = state->nodesFound;
    pass.devices = !artNetCounts || settings.dmxMode != CAppSettings::ArtNet;
    pass.artNet = artNetCounts && settings.dmxMode != CAppSettings::Interfaces;
    pass.pollButtons = settings.saTriggers && !editMode;
    pass.artNetByUniverse = settings.artNetOut.allUniverses;
    pass.artNetSync = settings.artNetOut.syncPacket;
    pass.artNetPeriodMs = settings.artNetOut.period;
    state->SetSettings(pass);
    state->artNetIn = settings.artNetIn;
}

void CDmxThread::SetArtNetManager(CArtNetManager *manager) {
    if (artNet) {
        artNet->disconnect(this);
    }
    artNet = manager;
    if (!artNet) {
        SetArtNet({});
        return;
    }
    SetArtNet(MakeArtNetSender(*artNet, [state = state.get()](int universe) {
        return universe >= 0 && universe < kMaxUniverses && state->used[size_t(universe)];
    }));
    connect(artNet, &CArtNetManager::artDmx, this, &CDmxThread::OnArtDmxReceived);
}

void CDmxThread::OnArtNodeDetected() {
    if (state->nodesFound || !artNet || artNet->GetNbNodes() == 0) {
        return;
    }
    state->nodesFound = true;
    if (!IsOutputRunning()) {
        StartOutput();
    }
}

void CDmxThread::OnArtDmxReceived(int subnet, int port, int length) {
    const ArtNetInSettings &settings = state->artNetIn;
    if (!settings.enabled || subnet != settings.subNet || port < 0 || port >= ArtNetInSettings::kPorts) {
        return;
    }
    const int universe = settings.portUniverse[size_t(port)];
    if (universe >= 0 && universe < state->input.Count()) {
        state->TakeArtDmx(universe, artNet->Received(), length);
    }
}

void CDmxThread::EndPass(int lastPassMs) {
    if (state->recorder.IsRecording()) {
        state->ForgetArtDmx();
        state->recorder.Pass(lastPassMs);
    } else {
        state->ReportArtDmx();
    }
}

UniverseBank &CDmxThread::Input() {
    return state->input;
}

CDmxRecorder &CDmxThread::Recorder() {
    return state->recorder;
}
