#pragma once

#include "common/windows/timeline/bars/time_line_bar.h"

class CBlockCommands;
class CTimeBlock;

/// The start, the end and the length of the current block, and what can be done to the selected ones.
class CBlockBar : public CTimeLineBar {
    Q_OBJECT

public:
    CBlockBar(TimeLineParts &parts, CBlockCommands &commands);

protected:
    void ShowState() override;

private:
    CHMSMsTimeEdit *AddBlockTime(Text label, void (*set)(CTimeBlock &block, int ms));
    void ShowMediaButtons(const CTimeBlock *block, bool isEditable);

    QToolButton *remove, *color;
    QToolButton *beats = nullptr, *loop = nullptr;  // where the look has them
    CHMSMsTimeEdit *start, *end, *length;
};
