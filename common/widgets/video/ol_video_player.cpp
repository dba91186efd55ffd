/*
 * Takes all the room a layout offers and reports right mouse presses through showMenu, in the
 * widget's own coordinates.
 */
#include "common/widgets/video/ol_video_player.h"

#include <QMouseEvent>

OLVideoPlayer::OLVideoPlayer(QWidget *parent) : QWidget(parent) {
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
}

void OLVideoPlayer::mousePressEvent(QMouseEvent *event) {
    if (event->button() == Qt::RightButton) {
        emit showMenu(event->localPos().toPoint());
    }
}
