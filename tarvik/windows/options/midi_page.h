#pragma once

#include "common/windows/options/option_page.h"

class CBpmRange;
class CMidiBox;
class COnOffButton;
class QGridLayout;
struct DeskEngine;

/// Sound devices, MIDI ports and the beat clock. Ports, time code and the range of the tempo wait for Apply.
class CMidiPage : public COptionPage {
public:
    explicit CMidiPage(const DeskEngine &engine);

    void Apply() override;
    std::vector<const QWidget *> WaitingParts() const override;
    void Refresh() override;

private:
    QWidget *NewBeatGroup();
    void AddBeatSources(QGridLayout *grid);

    CMidiBox *midi;
    COnOffButton *beatOnOff;
    CBpmRange *tempoRange;
};
