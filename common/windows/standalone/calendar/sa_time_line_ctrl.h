#pragma once

#include <QWidget>

#include "common/windows/standalone/calendar/sa_period.h"

class CSaTimeScaleCtrl;

/// One row of the stand-alone calendar: when the scenes of one area play.
class CSaTimeLineCtrl : public QWidget {
public:
    CSaTimeLineCtrl(CSaSession &session, int area, const CSaTimeScaleCtrl &scale);

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    const CSaSession &session;
    const int area;
    const CSaTimeScaleCtrl &scale;
    std::vector<SaBlock> blocks;
    std::optional<SaPeriod> periodOfBlocks;  ///< nothing once the scenes have changed
};
