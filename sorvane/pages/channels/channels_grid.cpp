/*
 * Shows held levels as cells and edits one of them with a popup fader. A press notes the universe
 * and channel, and the popup's signals are then applied to that pair: movement tries a level, OK
 * holds it, Off releases the channel and Escape ends the trial.
 */
#include "sorvane/pages/channels/channels_grid.h"

#include <QMouseEvent>

#include "sorvane/pages/channels/channel_slider.h"
#include "sorvane/pages/controls/look.h"

namespace sorvane {

CChannelsGrid::CChannelsGrid(CChannelLevels &channels, QWidget *parent)
    : CChannelCells(parent), levels(channels), popup(new CChannelSlider(this)) {
    // A child is shown along with its parent unless it was hidden explicitly.
    popup->hide();
    connect(&levels, &CChannelLevels::changed, this, qOverload<>(&QWidget::update));
    connect(popup, &CChannelSlider::moved, this,
            [this](int level) { levels.Try(editedUniverse, editedChannel, level); });
    connect(popup, &CChannelSlider::ok, this, [this](int level) { levels.Hold(editedUniverse, editedChannel, level); });
    connect(popup, &CChannelSlider::off, this,
            [this](int level) { levels.Release(editedUniverse, editedChannel, level); });
    connect(popup, &CChannelSlider::cancelled, &levels, &CChannelLevels::EndTrial);
}

CChannelCells::Face CChannelsGrid::FaceOf(int channel) const {
    // With the master off, held channels read as off too.
    if (!levels.IsMasterOn() || !levels.IsHeld(Universe(), channel)) {
        return {0, tr("Off"), kOffColor};
    }
    const int level = levels.Level(Universe(), channel);
    return {level, QString::number(level), kOnColor};
}

void CChannelsGrid::mousePressEvent(QMouseEvent *event) {
    const int channel = ChannelAt(event->pos());
    if (popup->isVisible() || channel < 0) {
        return;
    }
    // A copy, so turning to another universe doesn't divert an open fader.
    editedUniverse = Universe();
    editedChannel = channel;
    popup->Open(channel, levels.Level(editedUniverse, channel));
}

}  // namespace sorvane
