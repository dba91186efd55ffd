#pragma once

#include "common/media/video_manager.h"
#include "common/widgets/pictures/select_area.h"

/// Shows a video as large as fits, on which an area can be marked.
class CEffectVideoPlayer : public CSelectAreaCtrl {
public:
    explicit CEffectVideoPlayer(QWidget *parent = nullptr);

    CAvVideoManager &Video() { return video; }
    /// What lies inside the outline, or the whole frame without one, at that size. Null while there is no frame.
    QImage SelectedImage(const QSize &size) const;

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    CAvVideoManager video;
};
