#pragma once

#include <QtGlobal>

/// While it lives the show stands still and the output is dark, but for one fixture at full: the user sees which lamp
/// on the stage that is.
class CLampFinder {
public:
    CLampFinder();
    ~CLampFinder();
    Q_DISABLE_COPY(CLampFinder)

    static constexpr int kStepMs = 120;  // when it goes from lamp to lamp

    /// Also where nothing is patched yet.
    void Light(int universe, int address, int channels);
};
