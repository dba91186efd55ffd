#pragma once

#include "tarvik/document/editing/edit_levels.h"

/// Spreads a position over the selected fixtures: each one so many coarse steps from the one before it.
struct Fan {
    int pan = 0, tilt = 0;
    int reference = 0;  // index of the selected fixture that gets the first value

    bool IsOn() const { return pan != 0 || tilt != 0; }
};

/// Positions applied to the selected fixtures. `channel` is 0 for pan and 1 for tilt; `subChannel` counts the pan or
/// tilt channels of one head.
class CPanTiltEdit {
public:
    explicit CPanTiltEdit(CShow &show) : show(show) {}
    Q_DISABLE_COPY(CPanTiltEdit)

    void SetPanTilt(const PanTilt &position, const Fan &fan, Heads heads);
    void SetHeadPanTilt(int head, const PanTilt &position, const Fan &fan, Heads heads);
    void SetPanTiltChannel(int channel, int subChannel, quint8 level, quint8 fine, int offset, int reference,
                           Heads heads);
    void SetHeadPanTiltChannel(int head, int channel, int subChannel, quint8 level, quint8 fine, int offset,
                               int reference, Heads heads);

    void RecordPanTiltChannel(int channel, int subChannel, quint8 level, quint8 fine, Heads heads);
    void RecordHeadPanTiltChannel(int head, int channel, int subChannel, quint8 level, quint8 fine, Heads heads);
    void ReleasePanTiltChannel(int channel, int subChannel, Heads heads);  // any other channel: all of them
    void ReleaseHeadPanTiltChannel(int head, int channel, int subChannel, Heads heads);

    /// Preview of the pan/tilt effect editor: only into the levels of the edited scene.
    void SetPanTiltFan(const PanTilt &position, const Fan &fan);

private:
    void Apply(Heads heads, SelectionEdit edit);
    void SetChannel(int head, int axis, int subChannel, quint8 level, quint8 fine, int offset, int reference,
                    Heads heads);
    void Record(int head, int axis, int subChannel, quint8 level, quint8 fine, Heads heads);
    void Release(int head, int channel, int subChannel, Heads heads);

    CShow &show;
};
