#pragma once

#include <set>

#include "grelmo/project/output/universe_store.h"

/// Lights single fixtures and whole universes while a rig is patched and the show rests. At its end the levels are
/// again what they were.
class CTestOutput {
public:
    explicit CTestOutput(CUniverseStore &universes);
    ~CTestOutput() { End(); }
    Q_DISABLE_COPY(CTestOutput)

    /// Before the patch changes that plays. Nothing is lit from here on.
    void End();

    /// These channels (absolute) at full, all others of the patch's universes dark.
    void Light(int channel, int count);
    /// From the patch's first universe on, and all that was lit here.
    void Darken();

    void ToggleUniverse(int universe);
    void ClearUniverses();
    bool IsHighlighted(int universe) const { return highlighted.count(universe) > 0; }
    /// While universes are highlighted, the others step back.
    bool IsShown(int universe) const { return highlighted.empty() || IsHighlighted(universe); }

    int firstUniverse = 0;  // of the patch

private:
    void Fill(int channel, int count, quint8 level);

    CUniverseStore &universes;
    std::set<int> highlighted;
    int litChannel = 0, litCount = 0;
    bool hasEnded = false;
};
