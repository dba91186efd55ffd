/*
 * Draws the current video frame over black with the marked area on top, and hands each new frame's
 * size to the base class before it asks for a repaint.
 */
#include "common/widgets/pictures/effect_video_player.h"

#include <QPainter>

CEffectVideoPlayer::CEffectVideoPlayer(QWidget *parent) : CSelectAreaCtrl(parent) {
    connect(&video, &CAvVideoManager::frameChanged, this, [this] {
        SetPictureSize(video.GetFrame().size());
        update();
    });
}

QImage CEffectVideoPlayer::SelectedImage(const QSize &size) const {
    return Part().Fit(video.GetFrame(), size);
}

void CEffectVideoPlayer::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    painter.fillRect(rect(), Qt::black);
    painter.drawImage(PicturePlace(), video.GetFrame());
    PaintArea(painter);
}
