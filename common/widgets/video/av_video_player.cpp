/*
 * Paints whatever frame the CAvVideoManager holds at the moment. New frames ask for a repaint, as
 * do the end of the video, Close, Stop and a new display mode, which may change the picture
 * without a new frame.
 */
#include "common/widgets/video/av_video_player.h"

#include <QPainter>

CAvVideoPlayer::CAvVideoPlayer(QWidget *parent) : OLVideoPlayer(parent) {
    setAttribute(Qt::WA_OpaquePaintEvent);
    connect(&video, &CAvVideoManager::frameChanged, this, qOverload<>(&QWidget::update));
    connect(&video, &CAvVideoManager::finished, this, [this] {
        update();
        emit finished();
    });
}

void CAvVideoPlayer::Close() {
    video.StopAndClose();
    update();
}

void CAvVideoPlayer::Stop() {
    video.Stop();
    update();
}

void CAvVideoPlayer::SetDisplayMode(int mode) {
    OLVideoPlayer::SetDisplayMode(mode);
    update();
}

void CAvVideoPlayer::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    // Qt erases nothing under WA_OpaquePaintEvent, so this must cover the whole widget, also
    // without a picture.
    painter.fillRect(rect(), Qt::black);
    const QImage &picture = video.GetFrame();
    if (!picture.isNull()) {
        painter.drawImage(PlacePicture(rect(), picture.size(), GetDisplayMode()), picture);
    }
}
