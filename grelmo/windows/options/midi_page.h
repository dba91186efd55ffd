#pragma once

#include "common/windows/options/option_page.h"

class CBpmRange;
class CMidiBox;
struct OptionsHost;

/// Sound devices, MIDI ports and time code, and the triggers and range of the beat clock.
class CMidiPage : public COptionPage {
public:
    explicit CMidiPage(const OptionsHost &host);

    void Apply() override;
    std::vector<const QWidget *> WaitingParts() const override;

private:
    QWidget *NewBeatGroup();

    CMidiBox *midi;
    CBpmRange *tempoRange;
};
