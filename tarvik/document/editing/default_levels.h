#pragma once

#include "tarvik/model/forward.h"

/// Brings fixtures to the levels that their profile or the user gave them as default.
class CDefaultLevels {
public:
    explicit CDefaultLevels(CShow &show) : show(show) {}
    Q_DISABLE_COPY(CDefaultLevels)

    void ApplyDefaultLevels();                    // the profile's, on the selected fixtures
    void ApplyDefaultPresets(CFixture &fixture);  // the fixture's own

private:
    void ApplyProfile(CFixture &fixture);
    void SetLevel(CFixture &fixture, const CProfileChannel *channel, quint8 level);

    CShow &show;
};
