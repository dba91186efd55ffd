#include "common/widgets/pictures/effect_video_player.h"

#include <QPainter>

#include "common/media/picture_place.h"

CEffectVideoPlayer::CEffectVideoPlayer(QWidget *parent) : CSelectAreaCtrl(parent) {
    connect(&video, &CAvVideoManager::frameChanged, this, qOverload<>(&QWidget::update));
}

QImage CEffectVideoPlayer::SelectedImage(const QSize &size) const {
    return Part().Fit(video.GetFrame(), size);
}

void CEffectVideoPlayer::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    painter.fillRect(rect(), Qt::black);
    const QImage &frame = video.GetFrame();
    if (!frame.isNull()) {
        painter.drawImage(PlacePicture(rect(), frame.size(), kKeepRatio), frame);
    }
    PaintArea(painter);
}
