/*
 * Joins DmxEngine to what the windows decide and to the recorder, through one CState. HandOver
 * gives the frame to the engine and stores the settings, which the engine fetches through the
 * callback from the constructor. EndPass reports network input and lets the recorder look at the
 * input bank. Whether Art-Net nodes were found is noted at once but reaches the settings with the
 * next HandOver.
 */
#include "tarvik/engine/dmx_thread.h"

#include <algorithm>
#include <array>

#include "common/dmx/artnet_output.h"
#include "common/dmx/network_input.h"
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
        // Worked out at each call, so merging returns when a recording ends, without a new
        // HandOver.
        now.mergeInput = !recorder.IsRecording();
        return now;
    }
    void SetSettings(const DmxPassSettings &next) {
        const std::lock_guard<std::mutex> guard(lock);
        settings = next;
    }

    // Must stay before networkInput and recorder, which are built with a reference to it: members
    // are made in the order of their declaration.
    UniverseBank input;
    CNetworkInput networkInput{input};
    CDmxRecorder recorder;
    std::array<std::atomic<bool>, kMaxUniverses> isUniverseUsed{};

    // Only for the windows' thread.
    ArtNetInSettings artNetIn;
    bool nodesFound = false;

private:
    DmxInputSink &target;
    std::mutex lock;
    DmxPassSettings settings;
};

// The state has to exist before the base class, which is given references into it, but a member is
// made after the base. So this constructor makes the state and passes it to the other one.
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
    // The state is destroyed before the base class, whose passes use it, so they have to end here.
    Stop();
}

void CDmxThread::HandOver(const Layer &levels, const std::vector<quint8> &universeUsed, const CAppSettings &settings,
                          bool editMode) {
    if (!levels.empty()) {
        SetDmxFrame(levels.front().data(), int(levels.size()));
    }
    for (size_t universe = 0; universe < std::min(universeUsed.size(), state->isUniverseUsed.size()); ++universe) {
        state->isUniverseUsed[universe] = universeUsed[universe] != 0;
    }

    DmxPassSettings pass;
    // Without nodes the interfaces are served even in ArtNet mode, and Art-Net is off. With nodes,
    // ArtNet mode turns the interfaces off and Interfaces mode turns Art-Net off.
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
        // The range comes first, because the number indexes isUniverseUsed, which has
        // kMaxUniverses entries.
        return universe >= 0 && universe < kMaxUniverses && state->isUniverseUsed[size_t(universe)];
    }));
    connect(artNet, &CArtNetManager::artDmx, this, &CDmxThread::OnArtDmxReceived);
}

void CDmxThread::OnArtNodeDetected() {
    if (state->nodesFound || !artNet || !artNet->IsAnyThere()) {
        return;
    }
    state->nodesFound = true;
    if (!IsOutputRunning()) {
        StartOutput();
    }
}

void CDmxThread::OnArtNetLost() {
    state->nodesFound = false;
}

void CDmxThread::OnArtDmxReceived(int subnet, int port, int length) {
    state->networkInput.TakeArtDmx(state->artNetIn, subnet, port, artNet->Received(), length);
}

void CDmxThread::EndPass(int lastPassMs) {
    // Before the recorder's Pass, which may end the recording: UniverseChanged then still holds
    // back the changes of that last pass.
    state->networkInput.Report(*state);
    state->recorder.Pass(lastPassMs);
}

UniverseBank &CDmxThread::Input() {
    return state->input;
}

CDmxRecorder &CDmxThread::Recorder() {
    return state->recorder;
}
