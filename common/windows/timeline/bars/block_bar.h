#pragma once

#include "common/windows/timeline/bars/time_line_bar.h"

class CBlockCommands;
class CTimeBlock;

/// The start, the end and the length of the current block, and what can be done to the selected ones. Its second column
/// is free for a program's own buttons.
class CBlockBar : public CTimeLineBar {
    Q_OBJECT

public:
    CBlockBar(TimeLineParts &parts, CBlockCommands &commands);

protected:
    void ShowState() override;

private:
    CHMSMsTimeEdit *AddBlockTime(Text label, void (*set)(CTimeBlock &block, int ms));

    QToolButton *remove, *color;
    CHMSMsTimeEdit *start, *end, *length;
};
