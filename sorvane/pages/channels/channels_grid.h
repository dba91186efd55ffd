#pragma once

#include "sorvane/link/control/channel_levels.h"
#include "sorvane/pages/channels/channel_cells.h"

namespace sorvane {

class CChannelSlider;

/// The levels at which channels are held. A tap opens a fader for the channel, which acts while it moves.
class CChannelsGrid : public CChannelCells {
    Q_OBJECT

public:
    CChannelsGrid(CChannelLevels &levels, QWidget *parent);

protected:
    Face FaceOf(int channel) const override;
    void mousePressEvent(QMouseEvent *event) override;

private:
    CChannelLevels &levels;
    CChannelSlider *popup;
    int editedUniverse = 0, editedChannel = 0;
};

}  // namespace sorvane
