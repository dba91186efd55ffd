#pragma once

#include "common/windows/options/options_frame.h"

struct OptionsHost;

/// The one place where the mapper's settings are edited.
class COptionsDlg : public COptionsFrame {
public:
    enum Row { General, Devices, AudioMidi, ArtNet, Sacn, Network, Commands, Lock };

    COptionsDlg(const OptionsHost &host, Row firstRow, QWidget *parent = nullptr);
};
