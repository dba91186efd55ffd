#pragma once

#include "tarvik/model/forward.h"

/// The masks of the show and the one that is being edited.
class CMasks {
public:
    explicit CMasks(CShow &show) : show(show) {}
    Q_DISABLE_COPY(CMasks)

    void AddMask(const QString &name);
    void RemoveMask(int index);  // also from the scenes that use it

    void SetCurrentMask(Mask *mask);  // the mask layer shows it; null for none

    // The channels of the current mask; nothing without one.
    void SetMaskChannel(int universe, int address, quint8 level);
    void ReleaseMaskChannel(int universe, int address);

private:
    CShow &show;
};
