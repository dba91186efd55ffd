/*
 * Collects levels from the network and tells a sink later which universes have changed. Take
 * stores the levels before it raises the marks, and Report lowers each mark before its call, so
 * several packets for one universe between two reports give one call.
 */
#include "common/dmx/network_input.h"

#include "common/dmx/dmx_engine.h"
#include "common/files/settings_records.h"

CNetworkInput::CNetworkInput(UniverseBank &input) : input(input), changed(size_t(input.Count())) {}

void CNetworkInput::Take(int universe, const quint8 *levels, int length) {
    if (universe < 0 || universe >= input.Count()) {
        return;
    }
    input.Set(universe, levels, length);
    changed[size_t(universe)] = true;
    anyChanged = true;
}

void CNetworkInput::TakeArtDmx(const ArtNetInSettings &settings, int subnet, int port, const quint8 *levels,
                               int length) {
    const int ports = std::min(settings.portCount, ArtNetInSettings::kPorts);
    if (settings.enabled && subnet == settings.subNet && port >= 0 && port < ports) {
        Take(settings.portUniverse[size_t(port)], levels, length);
    }
}

void CNetworkInput::Report(DmxInputSink &sink) {
    // Lowered before the marks are looked through: a packet that comes meanwhile raises it again,
    // so the next Report doesn't miss it.
    if (!anyChanged.exchange(false)) {
        return;
    }
    for (size_t universe = 0; universe < changed.size(); ++universe) {
        if (changed[universe].exchange(false)) {
            sink.UniverseChanged(int(universe));
        }
    }
}
