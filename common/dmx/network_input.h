#pragma once

#include <QtGlobal>
#include <atomic>
#include <vector>

class DmxInputSink;
class UniverseBank;
struct ArtNetInSettings;

/// Levels that come in over Art-Net or sACN. The GUI thread, whose sockets receive them, writes them into the input
/// universes at once, so the newest frame is never lost; the DMX thread reports each changed universe once in a pass.
class CNetworkInput {
public:
    explicit CNetworkInput(UniverseBank &input);

    /// Universes outside the bank are ignored. Channels beyond `length` keep their levels.
    void Take(int universe, const quint8 *levels, int length);
    /// The same for what CArtNetManager::artDmx tells, if the settings lead that port to a universe.
    void TakeArtDmx(const ArtNetInSettings &settings, int subnet, int port, const quint8 *levels, int length);

    /// On the DMX thread.
    void Report(DmxInputSink &sink);

private:
    UniverseBank &input;
    std::vector<std::atomic<bool>> changed;  // by universe
    std::atomic<bool> anyChanged = false;
};
